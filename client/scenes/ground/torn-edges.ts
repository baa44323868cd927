/*
 * Makes the sides of a map that no neighbour adjoins along an edge look broken off. tearEdges
 * picks those sides and runs tear on each; breakOff works out all rectangles of a side in one go,
 * and fillAll paints them in portions with pauses between. The ground has to be on the canvas
 * beforehand, since pieces are erased from it and the earth is then painted behind what remains.
 */
import type { Edge, MapRecord } from '../../../shared/types/world.ts';
import type { SlicedWork } from '../../renderer/pacing/slices.ts';
import { neighborPlacements } from '../neighbors/placements.ts';
import { chanceAt } from './chance.ts';
import type { IsHeld } from './held.ts';
import type { Survey } from './survey.ts';

/** Draws broken edges where no other map follows: with earth below, and dripping water. */

/** Width of the edge's columns in pixels. */
const STEP = 4;
/** Maximum depth, half a tile, as people walk up to the edge. */
const DEEPEST = 16;
const EARTH = ['#3a3129', '#241f1c'] as const;

interface Side {
  edge: Edge;
  /** In tiles. */
  from: readonly [x: number, y: number];
  way: 'x' | 'y';
  /** Faces the viewer, so that the earth below is visible. */
  near: boolean;
}

const sidesOf = ({ width, height }: MapRecord): Side[] => [
  { edge: 'north', from: [0, 0], way: 'x', near: false },
  { edge: 'west', from: [0, 0], way: 'y', near: false },
  { edge: 'south', from: [0, height], way: 'x', near: true },
  { edge: 'east', from: [width, 0], way: 'y', near: true },
];

export function* tearEdges(ctx: CanvasRenderingContext2D, survey: Survey, isHeld: IsHeld): SlicedWork<void> {
  const { map } = survey;
  const joined = new Set(neighborPlacements(map.id).flatMap(({ mode, edge }) => (mode === 'edge' ? edge : [])));
  for (const side of sidesOf(map)) {
    if (!joined.has(side.edge)) yield* tear(ctx, survey, side, isHeld);
  }
}

type Piece = readonly [x: number, y: number, w: number, h: number];

function* tear(ctx: CanvasRenderingContext2D, survey: Survey, side: Side, isHeld: IsHeld): SlicedWork<void> {
  // Covers the whole side before isHeld filters the pieces, so the draws of chance, and with them
  // the shape, don't depend on which part the canvas holds.
  const { gone, soil, depths } = breakOff(survey, side);
  const isOnCanvas = (piece: Piece): boolean => isHeld(...piece);
  yield;
  ctx.save();
  // Erasing has to come first: destination-over paints behind existing pixels, so the earth shows
  // only where the canvas has become transparent.
  ctx.globalCompositeOperation = 'destination-out';
  yield* fillAll(ctx, '#000', gone.filter(isOnCanvas));
  ctx.globalCompositeOperation = 'destination-over';
  yield* fillAll(ctx, EARTH[0], soil.filter(isOnCanvas));
  yield* fillAll(ctx, EARTH[1], depths.filter(isOnCanvas));
  ctx.restore();
}

/** Number of pieces painted without a pause. */
const AT_ONCE = 400;

function* fillAll(ctx: CanvasRenderingContext2D, colour: string, pieces: readonly Piece[]): SlicedWork<void> {
  ctx.fillStyle = colour;
  for (const [i, piece] of pieces.entries()) {
    ctx.fillRect(...piece);
    if (i % AT_ONCE === 0) yield;
  }
}

interface Broken {
  gone: Piece[];
  /** The visible earth: upper and lower part. */
  soil: Piece[];
  depths: Piece[];
}

function breakOff(survey: Survey, { edge, from: [x, y], way, near }: Side): Broken {
  const { id, width, height } = survey.map;
  // The edge's length, 5 for north and south and 4 for west and east, together with near gives
  // each of the four sides its own arguments.
  const next = chanceAt(id, edge.length, near ? 1 : 0);
  const broken: Broken = { gone: [], soil: [], depths: [] };
  const columns = ((way === 'x' ? width : height) * 36) / STEP;
  let depth = 4;
  for (let i = 0; i < columns; i++) {
    const along = (i * STEP) / 36;
    const [tx, ty] = way === 'x' ? [x + along, y] : [x, y + along];
    // Along y the columns run to the left on the screen, so each begins STEP pixels before its
    // point: from x 0 the first covers -4 to 0.
    const left = Math.round((tx - ty) * 36) - (way === 'y' ? STEP : 0);
    const level = Math.round((tx + ty) * 18);
    if (survey.is('water', Math.min(width - 1, Math.floor(tx)), Math.min(height - 1, Math.floor(ty)))) {
      for (let drop = 0; drop < 2 * DEEPEST; drop += 2)
        if (next() * 2 * DEEPEST > drop + 3) broken.gone.push([left, near ? level - drop : level + drop, STEP, 2]);
      continue;
    }
    // Mostly large pieces with small irregularities.
    if (next() < 0.12) depth = 2 * Math.floor((next() ** 2 * DEEPEST) / 2);
    // Both parts are even and, for draws below 1, at most 14 and 2, so DEEPEST isn't exceeded. A
    // draw of 0.5 for the depth gives 0.25 * 16 / 2 = 2 and so 4 pixels; squaring favours shallow
    // breaks.
    const here = depth + 2 * Math.floor(next() * 2);
    broken.gone.push([left, near ? level - here : level - 4, STEP, here + 4]);
    if (!near) continue;
    broken.soil.push([left, level - here, STEP, 4]);
    broken.depths.push([left, level - here + 4, STEP, 4 + 2 * Math.floor(next() * 3)]);
  }
  return broken;
}
