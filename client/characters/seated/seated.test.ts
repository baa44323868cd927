/*
 * Checks resting and eating poses as plain functions of an entity and a time, and the choice and
 * layering of clothes on small made-up data. No picture files are needed: layers hold a few
 * coloured pixels, and catalogues are objects with just the fields that are read. Expected values
 * also depend on the shared timing and fashion tables, so a change there can break these tests.
 */
import { expect, test } from 'vitest';
import type { EquipmentKind } from '../../../shared/types/item.ts';
import { blank, colorOf, type Layer } from '../../pixels/layer.ts';
import { sakuraSittingFullSet } from '../sakura/sakura-sitting.ts';
import { person } from '../art.fixture.ts';
import { composeSeated, type WornLayer } from './compose-seated.ts';
import { eatingAppearanceRegion } from './diner-regions.ts';
import { restPose } from './rest-pose.ts';
import { restSelections } from './rest-selections.ts';
import { restaurantEatingFrame } from './restaurant-catalog.ts';

const sits = { resting: { phase: 'sitting', startedAt: 0 } };
const rises = (sitStartedAt?: number) => ({ action: { type: 'standRest', at: 1000, until: 1300, sitStartedAt } });

// The rows for sitting fit a transition of 600 ms: at 450, 450 / 600 × 4 = 3, and at 600 the
// breathing clip starts. At 2520, (2520 - 600) / 240 = 8, which wraps to frame 0.
test.each([
  [sits, [0, 150, 300, 450], 'down 0, down 1, down 2, down 3'],
  [sits, [600, 840, 2520], 'idle 0, idle 1, idle 0'],
  // Players who haven't quite sat down get up from the frame that they have reached.
  [rises(700), [1000, 1100, 1299, 1300], 'down 2, down 1, down 0, -'],
  [rises(), [1000, 1080, 1299], 'down 3, down 2, down 0'],
  [{ ...rises(), walking: true }, [1000], '-'],
])('%o', (entity, moments, expected) => {
  const poses = moments.map((now) => restPose(person(entity), now));
  expect(poses.map((pose) => (pose ? `${pose.action} ${pose.frame}` : '-')).join(', ')).toBe(expected);
});

test('with fewer movements people sit at once, and get up without frames', () => {
  expect([restPose(person(sits), 10, true), restPose(person(rises()), 1100, true)]).toEqual([
    { action: 'idle', frame: 0 },
    undefined,
  ]);
});

test('a meal at a table has forty frames, however long it takes', () => {
  const meal = { type: 'eat', mealAtTable: true, at: 1000, until: 5000 };
  // The start is included and the end is not. A frame lasts 4000 / 40 = 100 ms here, so 1100 gives
  // frame 1 and 4999 still gives 39.
  expect([999, 1000, 1100, 4999, 5000].map((now) => restaurantEatingFrame(meal, now))).toEqual([-1, 0, 1, 39, -1]);
  expect(restaurantEatingFrame({ ...meal, mealAtTable: undefined }, 2000)).toBe(-1);
});

test('rice is as pale as a shirt, and keeps its colour', () => {
  // The colour is the same in each case; position and opacity vary, so they must decide what
  // counts as shirt.
  const isShirt = (x: number, y: number, a = 255): boolean =>
    eatingAppearanceRegion('male', 'shirt', x, y, 227, 216, 186, a);
  expect([isShirt(120, 80), isShirt(60, 80), isShirt(120, 140), isShirt(120, 80, 0)]).toEqual([
    true,
    false,
    false,
    false,
  ]);
});

test('only what was drawn for a slot is worn, and trousers of the look only under no others', () => {
  const part = (slot: EquipmentKind, z: number) => ({ slot, z });
  const parts = {
    jacket: part('armor', 20),
    cap: part('head', 30),
    slacks: part('pants', 5),
    hunterTrousers: part('pants', 5),
  };
  const worn = (equipmentVisuals: object): string[] => {
    const appearance = { pants: '#102030', parts: { pants: 'slacks' } };
    return restSelections(person({ equipmentVisuals, appearance }), { parts }).map(({ id }) => id);
  };
  // `bomber` isn't a name in `parts`; the jacket is found through the cut that `FASHIONS` gives
  // this cosmetic item. No trousers are worn, so those of the look come in, and `z` sorts the
  // three as 5, 20, 30.
  expect(worn({ head: { type: 'cap' }, armor: { type: 'bomber', cosmetic: true } })).toEqual([
    'slacks',
    'jacket',
    'cap',
  ]);
  // `jacket` is art for the armor slot, so it is refused on the head. The worn trousers fill their
  // slot, which keeps out `slacks`.
  expect(worn({ head: { type: 'jacket' }, pants: { type: 'hunterTrousers' } })).toEqual(['hunterTrousers']);
});

test('a jacket takes the outline of the seated body, and the arms come in front of it', () => {
  const [BODY, JACKET, ARM] = [colorOf(1, 1, 1), colorOf(2, 2, 2), colorOf(3, 3, 3)];
  const dots = (...places: [x: number, color: number][]): Layer => {
    const layer = blank();
    for (const [x, color] of places) layer.pixels[x] = color;
    return layer;
  };
  const worn = (id: string): WornLayer => ({
    part: { id, slot: 'armor', z: 20, color: undefined, baseColor: undefined },
    image: dots([1, JACKET], [2, JACKET], [3, JACKET]),
    erases: [],
  });
  const shown = (id: string): number[] => [
    ...composeSeated(dots([1, BODY], [2, BODY]), dots([2, ARM]), [worn(id)]).pixels.subarray(0, 4),
  ];
  // Pixel 3 is jacket outside the body and vanishes; at pixel 2 the arm covers the jacket.
  expect(shown('jacket')).toEqual([0, JACKET, ARM, 0]);
  // The outline is cut in the same way for this id, but the arm stays under it.
  expect(shown('sakuraArmor')).toEqual([0, JACKET, JACKET, 0]);
});

test('the whole samurai set is one picture; with one piece missing it is many', () => {
  const items = { sakuraHead: 'head', sakuraBelt: 'belt' };
  const isWhole = (equipmentVisuals: object): boolean => sakuraSittingFullSet(person({ equipmentVisuals }), { items });
  // The bag has no entry in `items`, so it doesn't count against the set, and the belt is matched
  // by its `artId`. A null belt or another head piece breaks the set.
  const whole = { head: { type: 'sakuraHead' }, belt: { type: 'x', artId: 'sakuraBelt' }, bag: { type: 'backpack' } };
  expect([isWhole(whole), isWhole({ ...whole, belt: null }), isWhole({ ...whole, head: { type: 'cap' } })]).toEqual([
    true,
    false,
    false,
  ]);
});
