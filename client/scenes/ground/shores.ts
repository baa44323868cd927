/*
 * Scans the surveyed tiles and puts a wall piece on each boundary where land or a bridge meets
 * water on a side that faces the viewer. A map without water, or a table without a shore, gets
 * none.
 */
import { chanceAt, oneOf } from './chance.ts';
import type { Mark } from './plan.ts';
import type { Survey } from './survey.ts';
import type { GroundTable } from './table.ts';

/** Walls along the water, and parapets of bridges. */
export function shoreMarks(survey: Survey, { shore }: GroundTable): Mark[] {
  const { water, width, height, id } = survey.map;
  if (!shore || !water) return [];
  const { edge, parapet = '' } = shore;
  const marks: Mark[] = [];
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      const kind = survey.kind(x, y);
      if (!kind) continue;
      const next = chanceAt(id, x, y);
      const wet = kind === 'water';
      const wall = (way: 'x' | 'y'): string => `${kind === 'bridge' && parapet ? parapet : oneOf(edge, next)}-${way}`;
      // Only sides facing the viewer are visible.
      if (!wet && survey.kind(x, y + 1) === 'water') marks.push({ picture: wall('x'), x, y: y + 1 });
      // The piece lies on the shared edge: land at (4, 7) with water at (5, 7) gets it at (5, 7).
      if (!wet && survey.kind(x + 1, y) === 'water') marks.push({ picture: wall('y'), x: x + 1, y });
      // The far parapet is found from the water tile behind the bridge.
      if (wet && parapet && survey.kind(x, y + 1) === 'bridge')
        marks.push({ picture: `${parapet}-far-x`, x, y: y + 1 });
    }
  return marks;
}
