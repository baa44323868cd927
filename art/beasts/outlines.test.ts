/*
 * Fails when two pets, or two bosses, have nearly the same silhouette. Each picture becomes a grid
 * of covered and empty cells, stretched to its own bounds, and pairs within a cast are scored by
 * the cells they share. Pets are not compared with bosses.
 */
import { expect, test } from 'vitest';
import { alphaAt, bounds, type Raster } from '../kit/raster.ts';
import { BOSSES, BOSSES_WEST } from '../people/cast/cast-infected.ts';
import { dressed } from '../people/worn/dress.ts';
import { fitted } from '../people/cast/infected.ts';
import { GAITS } from '../people/pose.ts';
import { beast } from './beast.ts';
import { PETS } from './pets.ts';

const GRID = 24;

/** Which parts of the picture's box are covered, whatever its size and colours. */
function outline(picture: Raster): boolean[] {
  const { left, top, right, bottom } = bounds(picture);
  return Array.from({ length: GRID ** 2 }, (_, i) => {
    // Samples the middle of a cell: i = 25 is column 1, row 1, so both shares are 1.5 / 24 =
    // 0.0625.
    const [x, y] = [((i % GRID) + 0.5) / GRID, (Math.floor(i / GRID) + 0.5) / GRID];
    return alphaAt(picture, Math.floor(left + x * (right - left)), Math.floor(top + y * (bottom - top))) > 0;
  });
}

/**
 * Cells covered in both, divided by cells covered in either: 90 of 100 gives 0.9, which still
 * passes.
 */
const shared = (a: boolean[], b: boolean[]): number =>
  a.filter((covered, i) => covered && b[i]).length / a.filter((covered, i) => covered || b[i]).length;

const bosses = Object.entries({ ...BOSSES, ...BOSSES_WEST }).map(
  ([id, [gait, dress]]) => [id, fitted(dressed(dress), GAITS[gait].rest, 'south', 80, 96)] as const,
);
const pets = Object.entries(PETS).map(([id, make]) => [id, beast(make, {}, 'west', 2).develop()] as const);

test.each([
  ['pets', pets],
  ['bosses', bosses],
])('%s are told apart filled with black', (_, cast) => {
  const known = cast.map(([id, picture]) => [id, outline(picture)] as const);
  // Starting at i + 1 takes each pair once and keeps a picture from meeting itself.
  const alike = known.flatMap(([id, one], i) =>
    known.slice(i + 1).flatMap(([other, two]) => (shared(one, two) > 0.9 ? [`${id} = ${other}`] : [])),
  );
  expect(alike).toEqual([]);
});
