/*
 * Checks the rules that decide what a scene shows and where, from body sizes and the camera's
 * anchor to picking, culling, labels and scene keys. The tests share no state, and several cast
 * objects with just a few fields to the full types. Some expectations sit on both sides of a
 * limit, such as -352 and -353, so that a shifted limit fails.
 */
import { expect, test } from 'vitest';
import type { PlayerActor } from '../../../shared/types/actors.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { characterHeight } from '../character-size.ts';
import { screenDirection } from '../directions.ts';
import { createImageRegistry, imageRegistryRevision } from '../image-registry.ts';
import { characterHitArea, pickWorldArea } from '../picking.ts';
import type { Picture } from '../surface.ts';
import { anchorShare } from '../viewport.ts';
import { scenePointVisible } from './culling.ts';
import { queuePlaceLabel } from './place-labels.ts';
import { sceneKey } from './scene-key.ts';
import { TrainingMatVisibility } from './training-mats.ts';

// The heights are multiples of 94: 1.3 times in the headquarters, 1.6 times for the boss kind. A
// `renderScale` of 3 gives only 188, twice 94, and `miniBoss` alone adds nothing.
test.each([
  [{}, false, 94],
  [{}, true, 122.2],
  [{ kind: 'boss' }, false, 150.4],
  [{ bossId: 'b', renderScale: 3 }, false, 188],
  [{ kind: 'dog', bossId: 'b', renderScale: 2 }, false, 52.64],
  [{ miniBoss: true }, false, 94],
])('%o is drawn %s %f pixels tall', (entity, headquarters, height) => {
  expect(characterHeight(entity, { headquarters })).toBeCloseTo(height, 6);
});

test('people face where they go on the tilted ground', () => {
  // Angle 0 points along the map's x axis, which runs right and down on the screen, while y runs
  // left and down. At a quarter of pi the sideways parts cancel, which leaves straight south.
  const facings = [0, Math.PI / 4, Math.PI / 2, Math.PI, -Math.PI / 2];
  expect(facings.map(screenDirection)).toEqual(['south-east', 'south', 'south-west', 'north-west', 'north-east']);
});

test('the camera looks a little below the middle, lower in the headquarters', () => {
  const at = (headquarters: boolean, width: number, height: number) =>
    Math.round(anchorShare({ headquarters }, width, height) * height);
  expect([at(true, 1280, 800), at(false, 1280, 800), at(true, 700, 600), at(false, 700, 600)]).toEqual([
    512, 440, 342, 318,
  ]);
});

test('a click finds who is drawn on top, never the ignored', () => {
  // Both stand at x 100, `near` one pixel lower, so the click at 117 is just inside the half width
  // of 18.
  const [far, near] = ['far', 'near'].map((id, i) => characterHitArea('target', id, 100, 100 + i, 94, 0.2));
  expect(near!.halfWidth).toBe(18);
  const pick = (ignored = '') => pickWorldArea([far!, near!], 117, 95, (id) => id === ignored)?.id;
  expect([pick(), pick('near')]).toEqual(['near', 'far']);
  const beside = characterHitArea('target', 'beside', 120, 101, 94, 0.2);
  // The click is 4 pixels from `far` and 16 from `beside`, so the closer centre wins although
  // `beside` stands lower.
  expect(pickWorldArea([far!, beside], 104, 95)?.id).toBe('far');
  // The point is about 5.66 from the centre, outside the radius of 5 though neither offset exceeds
  // it.
  expect(pickWorldArea([{ type: 'object', id: 'o', x: 0, y: 0, radius: 5 }], 4, 4)).toBeUndefined();
});

test('a town sprite is kept while any of it may show', () => {
  const camera = { zoom: 1, width: 1000, height: 800, project: (x: number, y: number) => ({ x, y }) };
  expect([-300, -352, -353].map((x) => scenePointVisible(camera, { x, y: 400 }))).toEqual([true, true, false]);
});

test('labels are for places within three tiles of their edge', () => {
  const shown = (x: number): number => {
    const placeLabels: (() => void)[] = [];
    // `self` is more than three tiles away, so a label appears only if the position is taken from
    // `positions`.
    const state = { self: { id: 'me', x: 0, y: 0 } } as unknown as StateSnapshot;
    const positions = new Map([['me', { x, y: 5, walking: false, facing: 0 }]]);
    queuePlaceLabel({ state, positions, placeLabels }, { x: 4, y: 4, w: 2, h: 2 }, () => {});
    return placeLabels.length;
  };
  // The place spans 4 to 6, so three tiles reach from 1 to 9, both included.
  expect([0.99, 1, 5, 9, 9.01].map(shown)).toEqual([0, 1, 1, 1, 0]);
});

test('of several on one mat the last to come is drawn', () => {
  const on = (id: string, slot: number, arrivedAt: number) =>
    ({ id, mapId: 'shelter', x: 1, y: 1, training: { phase: 'exercising', slot, arrivedAt } }) as PlayerActor;
  const mats = new TrainingMatVisibility();
  const players = [
    on('a', 0, 100),
    on('b', 0, 300),
    on('c', 0, 300),
    on('d', 1, 5),
    { id: 'e', x: 1, y: 1 } as PlayerActor,
  ];
  // `b` and `c` came at the same time, so the later in the list wins; `e` isn't training and
  // stays.
  expect(mats.players(players).map(({ id }) => id)).toEqual(['c', 'd', 'e']);
  expect(mats.players(players)).toBe(mats.players(players));
});

test('a scene is another when somebody needs other art, not when they move', () => {
  const state = (rest: object) =>
    ({ self: { mapId: 'street', appearance: { gender: 'male' } }, ...rest }) as unknown as StateSnapshot;
  const player = (x: number, shirt = '#fff') => ({ id: 'a', x, y: 0, appearance: { gender: 'female', shirt } });
  const key = (...players: object[]) => sceneKey(state({ players }), [], undefined);
  expect(key(player(1))).toBe(key(player(2)));
  expect(key(player(1), player(3))).toBe(key(player(1)));
  expect(key(player(1))).not.toBe(key(player(1, '#000')));
  expect(key(player(1))).not.toBe(key());
});

test('the registry counts what changes its pictures', () => {
  const images = createImageRegistry();
  const picture = {} as Picture;
  images['a'] = picture;
  images['a'] = picture;
  delete images['b'];
  // Setting the same picture again and deleting an absent name don't count. `constructor` shows
  // that names inherited by plain objects aren't taken for pictures.
  expect([imageRegistryRevision(images), images['constructor']]).toEqual([1, undefined]);
  delete images['a'];
  expect([imageRegistryRevision(images), imageRegistryRevision({})]).toEqual([2, undefined]);
});
