import { type Box, rect } from '../../../shared/districts/footprint.ts';
import type { MapRecord, Point, Rect } from '../../../shared/types/world.ts';
import { objectsOn } from '../../../shared/world/world.ts';
import type { SlicedWork } from '../../renderer/pacing/slices.ts';
import { borderMarks } from './borders.ts';
import { chanceAt, oneOf } from './chance.ts';
import { layOutYard } from './plots.ts';
import type { GroundSheet } from './sheet.ts';
import { shoreMarks } from './shores.ts';
import { Survey, tilesOf } from './survey.ts';
import type { GroundTable, Layer, Lines, Paving, Scatter, Where } from './table.ts';

/** A picture on a point of the map; some show only on one kind of ground. */
export interface Mark extends Point {
  picture: string;
  only?: Where;
}

export interface Plan {
  survey: Survey;
  /** All that is painted on the map, in this order. */
  marks: readonly (Mark | Lines)[];
}

/** Laid out step by step: the page stays responsive meanwhile. */
export function* planOf(map: MapRecord, table: GroundTable, sheet: GroundSheet): SlicedWork<Plan> {
  const survey = new Survey(map);
  yield;
  const flat: (Mark | Lines)[] = [];
  for (const [i, layer] of table.flat.entries()) {
    flat.push(...layOut(survey, layer, i));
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
  return { survey, marks: [...flat, ...standing.sort((a, b) => a.x + a.y - b.x - b.y)] };
}

/** Trodden slabs lead through a yard to a door that can be entered. */
const doorPaths = ({ id }: MapRecord): Lines[] =>
  objectsOn(id).flatMap(({ x, y, factoryDoorway: way }) =>
    way ? { lines: [[way.from.x, way.from.y, x, y]], colour: '#cfc3a06b', width: 1, dash: 0.5, gap: 0.07 } : [],
  );

function layOut(survey: Survey, layer: Layer, index: number): (Mark | Lines)[] {
  if ('lines' in layer) return [layer];
  return 'paved' in layer ? pave(survey, layer) : strew(survey, layer, index);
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
