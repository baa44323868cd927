import { type Box, rect } from '../../../shared/districts/footprint.ts';
import type { MapRecord, Point, Rect } from '../../../shared/types/world.ts';
import { objectsOn } from '../../../shared/world/world.ts';
import type { SlicedWork } from '../../renderer/pacing/slices.ts';
import { borderMarks } from './borders.ts';
import { chanceAt, oneOf } from './chance.ts';
import { layOutYard } from './plots.ts';
import { Room } from './room.ts';
import type { GroundSheet } from './sheet.ts';
import { shoreMarks } from './shores.ts';
import { Survey, tilesOf } from './survey.ts';
import type { GroundTable, Layer, Lines, Paving, Scatter, Throughout, Where } from './table.ts';

/** A picture at a point of the map. Some are visible only on one kind of ground. */
export interface Mark extends Point {
  picture: string;
  only?: Where;
}

export interface Plan {
  survey: Survey;
  /** Everything to paint, in this order. */
  marks: readonly (Mark | Lines)[];
  /** The number of flat ones; the others stand upright or hang over the edge. */
  flat: number;
}

/** Computes the plan in steps, so that the page stays responsive. */
export function* planOf(map: MapRecord, table: GroundTable, sheet: GroundSheet): SlicedWork<Plan> {
  const survey = new Survey(map);
  yield;
  const flat: (Mark | Lines)[] = [];
  const room = new Room(survey);
  for (const [i, layer] of table.flat.entries()) {
    flat.push(...layOut(survey, layer, i, room, table.placed));
    yield;
  }
  const standing: Mark[] = [...shoreMarks(survey, table), ...borderMarks(map, table), ...(table.placed ?? [])];
  for (const house of map.buildings) {
    const yard = layOutYard(map, house, table, sheet);
    flat.push(...yard.flat);
    standing.push(...yard.standing);
    yield;
  }
  flat.push(...doorPaths(map));
  return { survey, marks: [...flat, ...standing.sort((a, b) => a.x + a.y - b.x - b.y)], flat: flat.length };
}

/** Paths through yards to doors that can be entered. */
const doorPaths = ({ id }: MapRecord): Lines[] =>
  objectsOn(id).flatMap(({ x, y, factoryDoorway: way }) =>
    way ? { lines: [[way.from.x, way.from.y, x, y]], colour: '#cfc3a06b', width: 1, dash: 0.5, gap: 0.07 } : [],
  );

function layOut(
  survey: Survey,
  layer: Layer,
  index: number,
  room: Room,
  placed: readonly Point[] = [],
): (Mark | Lines)[] {
  if ('lines' in layer) return [layer];
  if ('throughout' in layer) return repeat(survey, layer, room, placed);
  if ('paved' in layer) return pave(survey, layer);
  const strewn = strew(survey, layer, index);
  return layer.bulky ? room.apart(strewn) : strewn;
}

const areaOf = ({ width, height }: MapRecord, within?: Box): Rect =>
  within ? rect(within) : { x: 0, y: 0, w: width, h: height };

const pave = (survey: Survey, { paved, on, within }: Paving): Mark[] =>
  tilesOf(areaOf(survey.map, within))
    .filter(({ x, y }) => !on || survey.is(on, x, y))
    .map(({ x, y }) => ({ picture: oneOf(paved, chanceAt(survey.map.id, x, y)), x: x + 0.5, y: y + 0.5 }));

function strew(survey: Survey, { strewn, on, every, within, kept }: Scatter, index: number): Mark[] {
  const { map } = survey;
  const marks: Mark[] = [];
  for (const { x, y } of tilesOf(areaOf(map, within))) {
    const next = chanceAt(map.id, index, x, y);
    if (next() * every < 1 && survey.is(on, x, y))
      marks.push({ picture: oneOf(strewn, next), x: x + next(), y: y + next(), only: kept ? on : undefined });
  }
  return marks;
}

/** Size of an area in isometric pixels, less than a phone shows. */
const STRETCH = [280, 420] as const;

/** Places one picture in each area, near its centre where there is most room. */
function repeat(survey: Survey, { throughout }: Throughout, room: Room, placed: readonly Point[]): Mark[] {
  const stretches = new Map<string, { turn: number; spots: (Point & { worth: number })[] }>();
  for (const { x, y } of tilesOf(areaOf(survey.map))) {
    const room = roomAt(survey, x, y);
    if (!room) continue;
    const [across, down] = [((x - y) * 36) / STRETCH[0], ((x + y + 1) * 18) / STRETCH[1]];
    const [column, row] = [Math.floor(across), Math.floor(down)];
    const away = Math.hypot(across - column - 0.5, down - row - 0.5);
    const key = `${column},${row}`;
    const stretch = stretches.get(key) ?? { turn: column + row, spots: [] };
    stretch.spots.push({ x: x + 0.5, y: y + 0.5, worth: room - 16 * away });
    stretches.set(key, stretch);
  }
  const marks: Mark[] = [];
  for (const { turn, spots } of stretches.values()) {
    const picture = throughout.at(turn % throughout.length)!;
    const best = spots
      .sort((a, b) => b.worth - a.worth)
      .map(({ x, y }): Mark => ({ picture, x, y }))
      .find((spot) => room.isClear(spot) && ![...placed, ...marks].some((other) => overlap(spot, other)));
    if (best) marks.push(best);
  }
  return marks;
}

/** Whether two texts overlap; they are wider than high. */
const overlap = (a: Point, b: Point): boolean => Math.abs(a.x - b.x) < 6.5 && Math.abs(a.y - b.y) < 3.5;

/** The room for a text at a point: it needs a road of its length without buildings in front; 0 if it doesn't fit. */
function roomAt(survey: Survey, x: number, y: number): number {
  let roads = 0;
  for (let across = x - 2; across <= x + 2; across++)
    for (let down = y - 1; down <= y + 1; down++) {
      const kind = survey.kind(across, down);
      if (kind !== 'road' && kind !== 'open') return 0;
      if (kind === 'road') roads++;
    }
  const hidden = [2, 3, 4].some((off) => survey.is('yard', x + off, y + off));
  return 8 + roads - (hidden ? 6 : 0);
}
