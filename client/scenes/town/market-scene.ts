import { POND } from '../../../shared/items/fishing.ts';
import type { Edge, MapRecord, Point } from '../../../shared/types/world.ts';
import type { FrameRecord } from '../../renderer/art-formats.ts';
import type { Painter } from '../../renderer/painters.ts';
import { scenePointVisible } from '../../renderer/scene/culling.ts';
import { readSceneResource } from '../../renderer/scene-catalog.ts';
import { loadSprite } from '../../renderer/sprite-loader.ts';
import type { Camera, Gallery, Stage, Surface } from '../../renderer/surface.ts';
import type { NpcSkin } from '../../characters/npc-avatar.ts';
import { drawAlong, type GroundLine } from '../ground-line.ts';

/** The player market's art, and the wall around the town. */

interface MarketArt {
  productionApproved: boolean;
  images: Record<string, FrameRecord>;
  merchant: NpcSkin;
}

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    marketArt?: MarketArt;
  }
}

/** A section of wall: its centre on the map's edge, and its length. */
export interface WallPanel extends Point {
  length: number;
  side: Edge;
  depth: number;
}

type Interval = [from: number, to: number];

const MERCHANT = 'merchant-market-v1';
const SIDES = ['north', 'south', 'east', 'west'] as const;
const PANEL = 4;
/** The range of the gates in the eastern and western walls. */
const GATEWAY: Interval = [5.5, 9.5];

/** Whether a wall is at the back of the map, behind all people; the others are in front of them. */
const isFar = (side: Edge): boolean => side === 'north' || side === 'west';

const without = (intervals: Interval[], [left, right]: Interval): Interval[] =>
  intervals.flatMap(([start, end]): Interval[] => {
    if (right <= start || left >= end) return [[start, end]];
    const rest: Interval[] = [
      [start, Math.min(left, end)],
      [Math.max(right, start), end],
    ];
    return rest.filter(([from, to]) => to > from);
  });

export function marketWalls(map: MapRecord): WallPanel[] {
  if (map.id !== 'shelter') return [];
  const { width, height, wallOpenings = {} } = map;
  return SIDES.flatMap((side) => {
    const across = side === 'north' || side === 'south';
    let stretches: Interval[] = across
      ? [[0, width]]
      : [
          [0, GATEWAY[0]],
          [GATEWAY[1], height],
        ];
    for (const opening of wallOpenings[side] ?? []) stretches = without(stretches, opening);
    return stretches.flatMap(([start, end]) => {
      const count = Math.max(1, Math.round((end - start) / PANEL));
      const length = (end - start) / count;
      return Array.from({ length: count }, (_, k): WallPanel => {
        const along = start + (k + 0.5) * length;
        const x = across ? along : side === 'east' ? width : 0;
        const y = across ? (side === 'south' ? height : 0) : along;
        return { x, y, length, side, depth: isFar(side) ? 0 : width + height };
      });
    });
  });
}

/** The points where each wall's picture touches the ground, in its own pixels. */
const ANCHORS = {
  'market.wall-west': [
    [28, 113],
    [228, 225],
  ],
  'market.wall-north': [
    [34, 220],
    [225, 112],
  ],
} as const satisfies Record<string, GroundLine>;

/** Each wall also has a picture with bars. */
export const WALL_PICTURES: readonly string[] = Object.keys(ANCHORS).flatMap((key) => [key, `${key}-bars`]);

type WallStage = Pick<Surface, 'ctx' | 'zoom'> &
  Pick<Camera, 'project'> &
  Pick<Gallery, 'images'> & { marketArt?: unknown };

/** In front of the pond the wall has bars, so that the anglers are visible. */
const isBeforePond = ({ side, x, y, length }: WallPanel): boolean =>
  (side === 'south' && x + length / 2 > POND.x) || (side === 'east' && y + length / 2 > POND.y - POND_VIEW);
/** Width in tiles of the area beside the pond where anglers stand. */
const POND_VIEW = 3;

/** Draws a wall between the two ends of its section. */
export function drawMarketWall({ ctx, zoom, project, images, marketArt }: WallStage, panel: WallPanel): void {
  const across = panel.side === 'north' || panel.side === 'south';
  const key = across ? 'market.wall-west' : 'market.wall-north';
  const image = (isBeforePond(panel) && images[`${key}-bars`]) || images[key];
  if (!marketArt || !image) return;
  const half = panel.length / 2;
  const a = across ? project(panel.x - half, panel.y) : project(panel.x, panel.y + half);
  const b = across ? project(panel.x + half, panel.y) : project(panel.x, panel.y - half);
  drawAlong(ctx, image, ANCHORS[key], a, b, 0.78 * zoom);
}

export async function loadMarketScene(stage: Stage): Promise<MarketArt> {
  const art = await readSceneResource<MarketArt>(
    '/assets/player-market-v1/catalog.json',
    'ยังโหลดภาพตลาดและกำแพงไม่สำเร็จ',
  );
  if (art.productionApproved !== true) throw new Error('ภาพตลาดยังไม่ผ่านตรวจ');
  await Promise.all([
    dressMerchant(stage, art.merchant),
    ...Object.entries(art.images).map(async ([key, frame]) => {
      stage.manifest.images[key] = frame;
      stage.images[key] = await loadSprite(frame);
    }),
  ]);
  return art;
}

/** Loads the merchant's skin. If that fails, the wall is drawn anyway, and the skin is loaded later with others. */
async function dressMerchant({ npcAvatar }: Stage, skin: NpcSkin): Promise<void> {
  if (!npcAvatar) return;
  npcAvatar.catalog.skins[MERCHANT] = skin;
  await npcAvatar
    .prepare([{ skinId: MERCHANT }])
    .catch((error: unknown) => console.error('Art of somebody failed', error));
}

export const MARKET: Painter = {
  art: [{ slot: 'marketArt', when: (map) => map.id === 'shelter', load: loadMarketScene }],
  standing: (stage, map) =>
    marketWalls(map).map((panel) => {
      const margin = 64 * panel.length + 128;
      return {
        depth: panel.depth,
        visible: () => scenePointVisible(stage, panel, { left: margin, right: margin, above: 384, below: 256 }),
        draw: () => drawMarketWall(stage, panel),
      };
    }),
};
