import type { Edge, MapRecord } from '../../../shared/types/world.ts';
import type { SlicedWork } from '../../renderer/pacing/slices.ts';
import { neighborPlacements } from '../neighbors/placements.ts';
import { chanceAt } from './chance.ts';
import type { Survey } from './survey.ts';

/** Where no other map goes on, the ground has broken off: ragged, with the earth under it, and water runs out in drops. */

/** Columns of the edge are as wide as this, in pixels. */
const STEP = 4;
/** Half of a tile at most: people walk up to the edge. */
const DEEPEST = 16;
const EARTH = ['#3a3129', '#241f1c'] as const;

interface Side {
  edge: Edge;
  /** In tiles. */
  from: readonly [x: number, y: number];
  way: 'x' | 'y';
  /** Faces the viewer, who sees the earth under it. */
  near: boolean;
}

const sidesOf = ({ width, height }: MapRecord): Side[] => [
  { edge: 'north', from: [0, 0], way: 'x', near: false },
  { edge: 'west', from: [0, 0], way: 'y', near: false },
  { edge: 'south', from: [0, height], way: 'x', near: true },
  { edge: 'east', from: [width, 0], way: 'y', near: true },
];

export function* tearEdges(ctx: CanvasRenderingContext2D, survey: Survey): SlicedWork<void> {
  const { map } = survey;
  const joined = new Set(neighborPlacements(map.id).flatMap(({ mode, edge }) => (mode === 'edge' ? edge : [])));
  for (const side of sidesOf(map)) {
    if (!joined.has(side.edge)) tear(ctx, survey, side);
    yield;
  }
}

function tear(ctx: CanvasRenderingContext2D, survey: Survey, { edge, from: [x, y], way, near }: Side): void {
  const { id, width, height } = survey.map;
  const next = chanceAt(id, edge.length, near ? 1 : 0);
  const gone = new Path2D();
  const earth = [new Path2D(), new Path2D()] as const;
  const columns = ((way === 'x' ? width : height) * 36) / STEP;
  let depth = 4;
  for (let i = 0; i < columns; i++) {
    const along = (i * STEP) / 36;
    const [tx, ty] = way === 'x' ? [x + along, y] : [x, y + along];
    const [left, level] = [(tx - ty) * 36 - (way === 'y' ? STEP : 0), Math.round((tx + ty) * 18)];
    if (survey.is('water', Math.min(width - 1, Math.floor(tx)), Math.min(height - 1, Math.floor(ty)))) {
      for (let drop = 0; drop < 2 * DEEPEST; drop += 2)
        if (next() * 2 * DEEPEST > drop + 3) gone.rect(left, near ? level - drop : level + drop, STEP, 2);
      continue;
    }
    // Pieces break off whole, and their edges crumble.
    if (next() < 0.12) depth = 2 * Math.floor((next() ** 2 * DEEPEST) / 2);
    const here = depth + 2 * Math.floor(next() * 2);
    gone.rect(left, near ? level - here : level - 4, STEP, here + 4);
    if (!near) continue;
    earth[0].rect(left, level - here, STEP, 4);
    earth[1].rect(left, level - here + 4, STEP, 4 + 2 * Math.floor(next() * 3));
  }
  ctx.save();
  ctx.globalCompositeOperation = 'destination-out';
  ctx.fillStyle = '#000';
  ctx.fill(gone);
  ctx.globalCompositeOperation = 'destination-over';
  earth.forEach((path, i) => {
    ctx.fillStyle = EARTH[i]!;
    ctx.fill(path);
  });
  ctx.restore();
}
