/*
 * Draws the arena's floor tile by tile and turns its walls, fences and furniture into draw records
 * with a depth and an occluder. The loader hangs the pictures under a common prefix and returns
 * the catalogue, whose anchors the wall and fence records need as well. Records look up pictures
 * when they are drawn, not when they are built.
 */
import {
  type ArenaSegment,
  FIGHT77_FENCES,
  FIGHT77_FURNITURE,
  FIGHT77_WALLS,
} from '../../../shared/districts/fight77-layout.ts';
import { boundsOf } from '../../../shared/world/collision.ts';
import { ART_PROVIDER, type FrameRecord } from '../../renderer/art-formats.ts';
import { readSceneResource } from '../../renderer/scene-catalog.ts';
import { traceDiamond } from '../../renderer/scene/terrain.ts';
import type { DrawRecord, Gallery, Stage } from '../../renderer/surface.ts';
import { drawAlong, type GroundLine } from '../ground-line.ts';
import { hangPictures } from '../pictures.ts';

/** Draws the hall in warehouse 77, where two players fight and others watch. */

interface HallCatalog {
  reviewed: boolean;
  provider: string;
  images: Record<string, FrameRecord & { anchors?: GroundLine }>;
}

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    fight77Art?: HallCatalog;
  }
}

const PREFIX = 'fight77.';

export async function loadFight77Scene(gallery: Gallery): Promise<HallCatalog> {
  const path = '/assets/fight77-renovation-v1/catalog.json';
  const catalog = await readSceneResource<HallCatalog>(path, 'ภาพโกดังต่อสู้ยังไม่พร้อม');
  if (catalog.reviewed !== true || catalog.provider !== ART_PROVIDER) throw new Error('ภาพโกดังยังไม่ผ่านตรวจ');
  await hangPictures(gallery, catalog.images, PREFIX);
  return catalog;
}

const isBetween = (value: number, from: number, to: number): boolean => value >= from && value < to;

/**
 * The upper bounds are exclusive: the ring covers x 5 to 14 and y 5 to 13, and its outermost tiles
 * form the painted edge. Tile (5, 5) is therefore edge and (6, 6) inside. On the concrete, (15, 5)
 * has the sum 20, which leaves 2 and gives the darker grey.
 */
function floorColour(x: number, y: number): string {
  if (!isBetween(x, 5, 15) || !isBetween(y, 5, 14)) return (x + y) % 3 ? '#484d44' : '#505349';
  return isBetween(x, 6, 14) && isBetween(y, 6, 13) ? '#746a52' : '#c3a060';
}

/** Draws a tile of the floor: cracked concrete, and the ring with its painted edge. */
export function drawFight77Floor(ctx: CanvasRenderingContext2D, x: number, y: number, sx: number, sy: number): void {
  traceDiamond(ctx, sx, sy, 36, 18);
  ctx.fillStyle = floorColour(x, y);
  ctx.fill();
  ctx.lineWidth = 0.8;
  ctx.strokeStyle = '#272f2b66';
  ctx.stroke();
  // Cracks appear outside the ring where the sum divides by 11, for example at (1, 5) with 7 + 15
  // = 22.
  if ((isBetween(x, 5, 15) && isBetween(y, 5, 14)) || (7 * x + 3 * y) % 11) return;
  ctx.beginPath();
  for (const [dx, dy] of [
    [-8, 0],
    [2, 3],
    [9, 0],
  ] as const)
    ctx.lineTo(sx + dx, sy + dy);
  ctx.strokeStyle = '#29332c';
  ctx.stroke();
}

const [WALL_SCALE, FENCE_SCALE] = [0.95, 0.52];

function segmentDraw(stage: Stage, { art, a, b }: ArenaSegment): DrawRecord {
  const key = PREFIX + art;
  const scale = art.startsWith('wall') ? WALL_SCALE : FENCE_SCALE;
  // Screen x grows with x - y, so the end with the smaller difference is the left one. With a =
  // [4, 0] and b = [0, 0] the ends are swapped, which keeps the picture's anchors in left to right
  // order.
  const [left, right] = a[0] - a[1] < b[0] - b[1] ? [a, b] : [b, a];
  // The depth is that of the segment's midpoint: ends [0, 0] and [4, 0] give 2.
  return {
    depth: (a[0] + a[1] + b[0] + b[1]) / 2,
    occluder: {
      left: Math.min(a[0], b[0]),
      right: Math.max(a[0], b[0]),
      top: Math.min(a[1], b[1]),
      bottom: Math.max(a[1], b[1]),
    },
    draw() {
      const { ctx, zoom, images, fight77Art } = stage;
      const image = images[key];
      const anchors = fight77Art?.images[art]?.anchors;
      // A missing picture or missing anchors leaves the segment undrawn instead of failing the
      // frame.
      if (image && anchors)
        drawAlong(ctx, image, anchors, stage.project(...left), stage.project(...right), scale * zoom);
    },
  };
}

export const fight77Draws = (stage: Stage): DrawRecord[] => [
  ...[...FIGHT77_WALLS, ...FIGHT77_FENCES].map((segment) => segmentDraw(stage, segment)),
  ...FIGHT77_FURNITURE.map(({ art, x, y, width, collision }): DrawRecord => ({
    depth: x + y,
    occluder: boundsOf(collision),
    draw() {
      const p = stage.project(x, y);
      stage.sprite(PREFIX + art, p.x, p.y, width * stage.zoom);
    },
  })),
];
