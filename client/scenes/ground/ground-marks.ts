/*
 * Loads a district's picture sheet, paints the planned marks into the ground and then releases the
 * sheet. The work is a chain of generators that pause after a number of marks, so a large district
 * doesn't block a frame. The plan is cached by map record and outlives the sheet, so painting
 * again needs the sheet loaded first but no new plan. Without a look or a loaded sheet nothing is
 * painted.
 */
import type { MapRecord } from '../../../shared/types/world.ts';
import type { Painter } from '../../renderer/painters.ts';
import type { SlicedWork } from '../../renderer/pacing/slices.ts';
import { assetUrl, loadSprite, spriteCache } from '../../renderer/sprite-loader.ts';
import type { Picture, Stage } from '../../renderer/surface.ts';
import { own } from '../../../shared/kit/own.ts';
import { groundFrame, type GroundLook, groundLook } from './look.ts';
import { heldBy, type IsHeld } from './held.ts';
import { type Mark, type Plan, planOf } from './plan.ts';
import { drawMark, type GroundSheet, isFlat, placeOf } from './sheet.ts';
import type { Survey } from './survey.ts';
import type { Lines, Where } from './table.ts';
import { tearEdges } from './torn-edges.ts';

/** Paints each district's characteristic details into its ground, once. */

const plans = new WeakMap<MapRecord, Plan>();

/**
 * The cache goes by the identity of the record, so a copy of the same map is planned afresh.
 */
function* planFor(map: MapRecord, { table, sheet }: GroundLook): SlicedWork<Plan> {
  const plan = plans.get(map) ?? (yield* planOf(map, table, sheet));
  plans.set(map, plan);
  return plan;
}

async function loadSheet({ images, manifest }: Stage, map: MapRecord): Promise<void> {
  const look = groundLook(map.id);
  if (!look) return;
  const { key, sheet } = look;
  images[key] ??= await loadSprite(sheet.sheet);
  manifest.images[key] = sheet.sheet;
}

/** Drops the sheets, which are large and not needed after painting. */
function dropSheets({ images }: Stage): void {
  // Other pictures share this store; a key without a ground sheet is left alone.
  for (const key of Object.keys(images)) {
    const sheet = groundFrame(key);
    if (!sheet) continue;
    delete images[key];
    spriteCache.drop(assetUrl(sheet));
  }
}

/** Number of marks painted without a pause. */
const AT_ONCE = 24;

function* paintMarks(
  { world, images }: Stage,
  ctx: CanvasRenderingContext2D,
  shown: (x: number, y: number) => number,
): SlicedWork<void> {
  const look = groundLook(world.id);
  const image = look && images[look.key];
  if (!image) return;
  const { survey, marks, flat } = yield* planFor(world, look);
  const { width, height, indoor, floor, dungeon } = world;
  // For a neighbouring map, which is partly visible, don't paint the edge between the maps.
  const ends = shown(0, 0) === 1 && shown(width, height) === 1 && !(indoor || floor || dungeon || look.table.border);
  const isHeld = heldBy(ctx);
  const ground: Ground = { ctx, survey, image, sheet: look.sheet, shown, isHeld };
  // The torn edges come between the two groups: they cut into the flat marks, while the marks
  // after them stay whole.
  yield* paintAll(ground, marks.slice(0, flat));
  if (ends) yield* tearEdges(ctx, survey, isHeld);
  yield* paintAll(ground, marks.slice(flat));
}

interface Ground {
  ctx: CanvasRenderingContext2D;
  survey: Survey;
  image: Picture;
  sheet: GroundSheet;
  shown: (x: number, y: number) => number;
  isHeld: IsHeld;
}

function* paintAll(ground: Ground, marks: Plan['marks']): SlicedWork<void> {
  const { ctx, survey, image, sheet, shown } = ground;
  let painted = 0;
  let only: Where | undefined;
  ctx.save();
  for (const mark of marks) {
    if (!isOnCanvas(ground, mark)) continue;
    const kind = 'lines' in mark ? undefined : mark.only;
    // A canvas clip can only shrink, so the old one is removed by restoring before the next
    // outline is set. The clip stays on the context during a pause; nothing else may draw on it
    // until the marks are done.
    if (kind !== only) {
      ctx.restore();
      ctx.save();
      if ((only = kind)) ctx.clip(survey.outline(only));
    }
    if ('lines' in mark) paintLines(ctx, mark, shown);
    else paintPicture(ctx, image, sheet, mark, shown(mark.x, mark.y));
    if (++painted % AT_ONCE === 0) yield;
  }
  ctx.restore();
  ctx.globalAlpha = 1;
  ctx.globalCompositeOperation = 'source-over';
}

function isOnCanvas({ isHeld, sheet: { marks } }: Ground, mark: Plan['marks'][number]): boolean {
  if ('lines' in mark) return true;
  const frame = own(marks, mark.picture);
  // Projects tiles to pixels: tile 10, 4 lies at 216, 252. The same formula places the picture
  // when it is painted, and the two must agree.
  return frame !== undefined && isHeld(...placeOf(frame, (mark.x - mark.y) * 36, (mark.x + mark.y) * 18));
}

/** Flat pictures are cut at the edge of the ground. */
function paintPicture(
  ctx: CanvasRenderingContext2D,
  image: Picture,
  { marks }: GroundSheet,
  mark: Mark,
  alpha: number,
): void {
  const frame = own(marks, mark.picture);
  if (!frame || !alpha) return;
  ctx.globalAlpha = alpha;
  ctx.globalCompositeOperation = isFlat(frame) ? 'source-atop' : 'source-over';
  drawMark(ctx, image, frame, (mark.x - mark.y) * 36, (mark.x + mark.y) * 18);
}

function paintLines(
  ctx: CanvasRenderingContext2D,
  { lines, colour, width, dash, gap = dash }: Lines,
  shown: (x: number, y: number) => number,
): void {
  ctx.fillStyle = colour;
  ctx.globalCompositeOperation = 'source-atop';
  for (const [x, y, toX, toY] of lines) {
    const length = Math.hypot(toX - x, toY - y);
    const [dx, dy] = [(toX - x) / length, (toY - y) / length];
    const [sideX, sideY] = [(-dy * width) / 2, (dx * width) / 2];
    for (let at = 0; at < length; at += dash ? dash + gap! : length) {
      const to = dash ? Math.min(length, at + dash) : length;
      const alpha = shown(x + dx * at, y + dy * at);
      if (!alpha) continue;
      ctx.globalAlpha = alpha;
      ctx.beginPath();
      for (const [along, side] of [
        [at, 1],
        [to, 1],
        [to, -1],
        [at, -1],
      ] as const) {
        // The corners are computed in tiles and then projected, so the width is foreshortened like
        // the ground; a canvas stroke would be equally wide in all directions.
        const [px, py] = [x + dx * along + sideX * side, y + dy * along + sideY * side];
        ctx.lineTo((px - py) * 36, (px + py) * 18);
      }
      ctx.fill();
    }
  }
}

export const GROUND_MARKS: Painter = {
  groundArt: loadSheet,
  marks: paintMarks,
  shown: dropSheets,
};
