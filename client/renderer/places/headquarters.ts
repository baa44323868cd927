import { HQ_FURNITURE, HQ_RUGS } from '../../../shared/town/headquarters.ts';
import { boundsOf } from '../../../shared/world/collision.ts';
import { ART_PROVIDER } from '../art-formats.ts';
import type { FrameRecord, SkinRecord } from '../art-formats.ts';
import type { Painter } from '../painters.ts';
import { fetchSceneResource } from '../scene-catalog.ts';
import { loadSprite } from '../sprite-loader.ts';
import type { DrawRecord, Picture, Stage } from '../surface.ts';

interface HeadquartersCatalog {
  reviewed?: boolean;
  provider?: string;
  furniture: Record<string, FrameRecord & Required<Pick<FrameRecord, 'pivot' | 'width' | 'height'>>>;
  sergeant: SkinRecord;
}

export interface HeadquartersArt {
  room: Picture;
  furniture: Record<string, Picture>;
  catalog: HeadquartersCatalog;
}

declare module '../surface.ts' {
  interface ArtSlots {
    headquarters?: HeadquartersArt;
  }
}

/** The skin that the keeper of the command centre wears. */
const SERGEANT = 'npc-27';
const GESTURES = 40;

/** The picture of the floor: the position of its corner, and world pixels per source pixel. */
const ROOM = { size: 512, corner: [256, 230], scale: 864 / 472 } as const;

export async function loadHeadquarters({ renderer }: { renderer?: Stage } = {}): Promise<HeadquartersArt> {
  const [room, response] = await Promise.all([
    loadSprite('/assets/warehouse-hq/room.png'),
    fetchSceneResource('/assets/headquarters-refresh-v1/catalog.json'),
  ]);
  if (!response.ok) throw new Error('โหลดมุมทำงานศูนย์บัญชาการไม่สำเร็จ');
  const catalog = (await response.json()) as HeadquartersCatalog;
  const gestures = catalog.sergeant?.gesture?.['south'];
  if (!catalog.reviewed || catalog.provider !== ART_PROVIDER || gestures?.length !== GESTURES)
    throw new Error('ภาพศูนย์บัญชาการยังไม่ผ่านตรวจ');
  const pieces = Object.entries(catalog.furniture).map(async ([key, frame]) => [key, await loadSprite(frame)] as const);
  const furniture = Object.fromEntries(await Promise.all(pieces));
  const npcs = renderer?.npcAvatar;
  if (npcs) {
    npcs.catalog.skins[SERGEANT] = catalog.sergeant;
    await npcs.prepare([{ skinId: SERGEANT }]);
  }
  return { room, furniture, catalog };
}

export function headquartersView({ world, width, height }: Stage): number | undefined {
  if (!world.headquarters) return undefined;
  return width <= 760 ? 0.72 : Math.min(0.72, Math.max(0.5, (height - 110) / 825));
}

export function drawHeadquarters({ ctx, zoom, project, headquarters }: Stage): void {
  if (!headquarters) return;
  const scale = ROOM.scale * zoom;
  const at = project(0, 0);
  const size = ROOM.size * scale;
  ctx.drawImage(headquarters.room, at.x - ROOM.corner[0] * scale, at.y - ROOM.corner[1] * scale, size, size);
  const rug = headquarters.furniture['rug'];
  for (const { x, y, width } of rug ? HQ_RUGS : []) {
    const p = project(x, y);
    const edge = width * zoom;
    ctx.drawImage(rug!, p.x - edge / 2, p.y - edge / 2, edge, edge);
  }
}

export const headquartersFurniture = (stage: Stage): DrawRecord[] =>
  stage.world.headquarters
    ? HQ_FURNITURE.map(({ key, x, y, width, footprint }) => ({
        depth: x + y,
        occluder: boundsOf(footprint),
        draw: () => drawPiece(stage, key, x, y, width),
      }))
    : [];

function drawPiece(
  { ctx, zoom, project, headquarters }: Stage,
  key: string,
  x: number,
  y: number,
  width: number,
): void {
  const image = headquarters?.furniture[key];
  const frame = headquarters?.catalog.furniture[key];
  if (!image || !frame) return;
  const scale = (width * zoom) / frame.width;
  const p = project(x, y);
  const [px, py] = frame.pivot;
  ctx.drawImage(image, p.x - px * scale, p.y - py * scale, frame.width * scale, frame.height * scale);
}

export const HEADQUARTERS: Painter = {
  art: [
    {
      slot: 'headquarters',
      when: ({ headquarters }) => headquarters,
      load: (renderer) => loadHeadquarters({ renderer }),
    },
  ],
  framing: headquartersView,
  room: { when: ({ headquarters }) => headquarters, draw: drawHeadquarters },
  standing: headquartersFurniture,
};
