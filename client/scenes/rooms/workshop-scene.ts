/*
 * Fits out maps that have workshopRenovation set; each drawing step tests that flag itself and
 * leaves other maps alone. The loader fills the workshopScene slot and hangs its pictures under
 * the prefix 'workshop.', the names by which the floor steps ask for them. Tiles blend the
 * surfaces by weight, and an inlay, a stone wall and furniture are drawn by steps of their own.
 */
import type { MapBuilding } from '../../../shared/types/world.ts';
import type { Painter } from '../../renderer/painters.ts';
import type { Gallery, Stage } from '../../renderer/surface.ts';
import { paintZone, type Zone, zoneWeight } from './floor-zones.ts';
import { drawRoomFurniture, loadRoom, type RoomCatalog } from './refitted-room.ts';

/** Draws the workshop: a stone floor at the forge, wood at the repair bench, metal at the salvage machine. */

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    workshopScene?: RoomCatalog;
  }
}

/**
 * Each key is also the end of a picture name, such as 'workshop.forge-stone', so renaming one
 * means renaming its picture in the catalogue.
 */
const SURFACES = {
  'forge-stone': [
    [7.8, 2.45, 2, 4.6, 0.82],
    [2.75, 5, 1.35, 3.25, 0.64],
  ],
  'repair-wood': [[12.85, 5.25, 1.4, 3.35, 0.67]],
  'salvage-metal': [[3.45, 9.25, 1.35, 3.2, 0.76]],
} as const satisfies Record<string, readonly Zone[]>;

type Surface = keyof typeof SURFACES;
const NAMES = Object.keys(SURFACES) as Surface[];

export const loadWorkshopScene = (gallery: Gallery): Promise<RoomCatalog> =>
  loadRoom(gallery, {
    folder: 'workshop-renovation-v1',
    prefix: 'workshop.',
    missing: 'โหลดภาพภายในร้านช่างไม่สำเร็จ',
    refused: 'ภาพร้านช่างยังไม่ผ่านการตรวจ',
  });

export const workshopSurfaceWeights = (x: number, y: number): Record<Surface, number> =>
  Object.fromEntries(NAMES.map((name) => [name, zoneWeight(SURFACES[name], x, y)])) as Record<Surface, number>;

type PaintTile = NonNullable<Painter['tile']>;

export const drawWorkshopSurfaceTile: PaintTile = (stage, ctx, x, y, sx, sy) => {
  if (!stage.world.workshopRenovation) return;
  // Weights are taken at the middle of the tile, while paintZone gets the tile's own corner.
  const weights = workshopSurfaceWeights(x + 0.5, y + 0.5);
  for (const name of NAMES) paintZone(stage, ctx, `workshop.${name}`, weights[name], x, y, sx, sy);
};

const INLAY = 'workshop.floor-inlay';
const INLAY_WIDTH = 260;

export function drawWorkshopFloor(stage: Stage): void {
  const { world, zoom, images, manifest } = stage;
  const crop = manifest.images[INLAY]?.crop;
  if (!world.workshopRenovation || !images[INLAY] || !crop) return;
  const width = INLAY_WIDTH * zoom;
  const p = stage.project(7.9, 7.35);
  // Moves the foot down by half the drawn height, which centres the inlay on its point. With a
  // crop half as high as it is wide, at zoom 1, that is 260 * 0.5 / 2 = 65 pixels.
  stage.sprite(INLAY, p.x, p.y + (width * crop[3]) / crop[2] / 2, width, 0.82);
}

const STONE = '#585853';
const JOINT = '#c0b6a64d';
const COURSES = 4;
/** The joints between stones end where the stone fades out. */
const [JOINTS_FROM, JOINTS_TO] = [0.13, 0.87];

/** Draws the stone wall behind the forge. */
export function drawWorkshopForgeWall(stage: Stage, wallHeight: number): void {
  const { ctx, world, zoom } = stage;
  if (!world.workshopRenovation) return;
  const height = wallHeight * zoom;
  const a = stage.project(4.9, 0);
  const b = stage.project(10.7, 0);
  // Turns a share of the wall's length and a share of its height, both from 0 to 1, into a screen
  // point. Height is subtracted because screen y grows downwards.
  const at = (share: number, up: number): [number, number] => [
    a.x + (b.x - a.x) * share,
    a.y + (b.y - a.y) * share - up * height,
  ];
  // The gradient follows the foot of the wall and is transparent at both ends, so the stone has no
  // hard edge there.
  const stone = ctx.createLinearGradient(a.x, a.y, b.x, b.y);
  stone.addColorStop(0, `${STONE}00`);
  stone.addColorStop(0.16, `${STONE}cc`);
  stone.addColorStop(0.84, `${STONE}cc`);
  stone.addColorStop(1, `${STONE}00`);
  ctx.save();
  ctx.beginPath();
  for (const [share, up] of [
    [0, 0],
    [1, 0],
    [1, 1],
    [0, 1],
  ] as const)
    ctx.lineTo(...at(share, up));
  ctx.fillStyle = stone;
  ctx.fill();

  ctx.beginPath();
  for (let row = 0; row < COURSES; row++) {
    // The bottom course has no line beneath it, as that would run along the floor.
    if (row) {
      ctx.moveTo(...at(JOINTS_FROM, row / COURSES));
      ctx.lineTo(...at(JOINTS_TO, row / COURSES));
    }
    for (let column = 1; column < 4; column++) {
      // Odd courses are shifted by half a stone: row 0 has joints at 0.25, 0.5 and 0.75, row 1 at
      // 0.375 and 0.625. Its third, 0.875, lies beyond JOINTS_TO and is skipped.
      const share = (column + 0.5 * (row % 2)) / 4;
      if (share >= JOINTS_TO) continue;
      ctx.moveTo(...at(share, row / COURSES));
      ctx.lineTo(...at(share, (row + 1) / COURSES));
    }
  }
  ctx.strokeStyle = JOINT;
  ctx.lineWidth = 1.3 * zoom;
  ctx.stroke();
  ctx.restore();
}

export function drawWorkshopFurniture(stage: Stage, building: MapBuilding): boolean {
  const { style, sprite } = building;
  if (!stage.world.workshopRenovation || style !== 'furniture') return false;
  // A piece without a sprite, or whose picture isn't loaded, is drawn as 'table'.
  return drawRoomFurniture(stage, building, sprite && stage.images[sprite] ? sprite : 'table', 130, 30);
}

export const WORKSHOP: Painter = {
  art: [{ slot: 'workshopScene', when: (map) => map.workshopRenovation, load: loadWorkshopScene }],
  tile: drawWorkshopSurfaceTile,
  inlay: drawWorkshopFloor,
  walls: drawWorkshopForgeWall,
  building: drawWorkshopFurniture,
};
