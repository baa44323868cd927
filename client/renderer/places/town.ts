import { MECHANIC } from '../../../shared/companions/vehicles.ts';
import { NEWS_VAN } from '../../../shared/town/town-news.ts';
import type { MapBuilding } from '../../../shared/types/world.ts';
import { boundsOf } from '../../../shared/world/collision.ts';
import { ART_PROVIDER } from '../art-formats.ts';
import type { FrameRecord } from '../art-formats.ts';
import { CHARACTER_HEIGHT } from '../character-size.ts';
import type { Figure, Painter } from '../painters.ts';
import { scenePointVisible } from '../scene/culling.ts';
import { loadSceneCatalog } from '../scene-catalog.ts';
import { loadSprite } from '../sprite-loader.ts';
import type { Picture, Stage } from '../surface.ts';

declare module '../surface.ts' {
  interface ArtSlots {
    newsVanArt?: Picture;
    vehicleGarageArt?: Picture;
    vehicleMechanicFrames?: Picture[];
  }
}

const isTown = ({ id }: { id: string }): boolean => id === 'shelter';

function drawNewsVan({ ctx, zoom, project, newsVanArt: van }: Stage): void {
  if (!van) return;
  const { x, y, width, pivot, sourceSize } = NEWS_VAN;
  const scale = (width * zoom) / sourceSize;
  const p = project(x, y);
  const height = (width * zoom * van.height) / van.width;
  ctx.drawImage(van, p.x - pivot[0] * scale, p.y - pivot[1] * scale, width * zoom, height);
}

export const TOWN_VAN: Painter = {
  art: [
    {
      slot: 'newsVanArt',
      when: isTown,
      load: () => loadSprite('/assets/town-news-van-v1/van.png'),
      optional: true,
    },
  ],
  standing: (stage, map) =>
    isTown(map)
      ? [
          {
            depth: NEWS_VAN.depth,
            occluder: boundsOf(NEWS_VAN.collision),
            draw: () => drawNewsVan(stage),
            visible: () =>
              scenePointVisible(stage, NEWS_VAN, {
                left: NEWS_VAN.width + 128,
                right: NEWS_VAN.width + 128,
                above: 2 * NEWS_VAN.width + 128,
              }),
          },
        ]
      : [],
  // The van's building record is only its footprint.
  building: (_stage, { style }) => style === 'news-van',
};

const isGarage = ({ service }: MapBuilding): boolean => service === 'garage-entry';

function drawGarage(stage: Stage, building: MapBuilding): boolean {
  const { ctx, zoom, vehicleGarageArt: garage, hitAreas } = stage;
  if (!garage || !isGarage(building)) return false;
  const across = building.w + building.h;
  const p = stage.project(building.x + building.w / 2, building.y + building.h / 2);
  const size = across * 36 * zoom;
  const foot = p.y + across * 8 * zoom;
  ctx.drawImage(garage, p.x - size / 2, foot - size, size, size);
  hitAreas.push({ type: 'object', id: MECHANIC, x: p.x, y: foot - 0.4 * size, radius: 0.33 * size });
  return true;
}

const FRAMES = 40;
const FRAME = { size: 192, footX: 96, footY: 184, bodyHeight: 176 };

async function loadMechanic(): Promise<Picture[]> {
  const { reviewed, provider, frames } = await loadSceneCatalog<{
    reviewed?: boolean;
    provider?: string;
    frames?: FrameRecord[];
  }>('/assets/garage-refresh-v2/catalog.json');
  if (!reviewed || provider !== ART_PROVIDER || frames?.length !== FRAMES) throw new Error('ภาพช่างบอยยังไม่พร้อม');
  // He stands still, so only the first picture is needed.
  return [await loadSprite(frames[0]!)];
}

/** He looks to the right, or to the left if the player talks to him from there. */
function drawMechanic(stage: Stage, { entity, point, foot }: Figure): boolean {
  const frame = stage.vehicleMechanicFrames?.[0];
  if (!frame || entity.id !== MECHANIC) return false;
  const { ctx, zoom, state } = stage;
  const self = state && stage.project(state.self.x, state.self.y);
  const spokenTo = state?.self.interaction?.id === MECHANIC && self!.x < point.x;
  const scale = (CHARACTER_HEIGHT * zoom) / FRAME.bodyHeight;
  ctx.save();
  ctx.translate(point.x, foot);
  ctx.scale(spokenTo ? scale : -scale, scale);
  ctx.drawImage(frame, 0, 0, FRAME.size, FRAME.size, -FRAME.footX, -FRAME.footY, FRAME.size, FRAME.size);
  ctx.restore();
  return true;
}

export const TOWN_GARAGE: Painter = {
  art: [
    {
      slot: 'vehicleGarageArt',
      when: isTown,
      load: () => loadSprite('/assets/garage-inward-v3/garage.png'),
      optional: true,
    },
    { slot: 'vehicleMechanicFrames', when: isTown, load: loadMechanic, optional: true },
  ],
  building: drawGarage,
  body: drawMechanic,
};
