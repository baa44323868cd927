/*
 * Covers the timing of gestures, dyeing, the numbering of worn cells, the outfit for a standing
 * meal and the loading of worn gear. The first three tests call plain functions with hand-made
 * actions and pixel arrays. The last one runs `WornGear` against a small catalogue and reads the
 * recorded calls of the stubbed loader, whose pictures are made from the path alone.
 */
import { expect, test, vi } from 'vitest';
import type { EquipmentKind } from '../../shared/types/item.ts';
import { loadSprite } from '../renderer/sprite-loader.ts';
import { person, picture } from './art.fixture.ts';
import { dyeRegion } from './body-regions.ts';
import { bandageDirection, bandageFrame } from './player-bandage.ts';
import { standingEatFrame } from './player-standing-eat.ts';
import { eatingOutfitSelection } from './standing-eat-outfits.ts';
import { atMoment, cellAddress, WORN_CELLS, type WornCatalog, wornCell, wornMoments } from './worn-cells.ts';
import { WornGear } from './worn-gear.ts';

// Vitest hoists this above the imports, so `WornGear` gets the stub too. It has to be a `vi.fn`,
// because the gear test reads its calls.
vi.mock('../renderer/sprite-loader.ts', () => ({
  loadSprite: vi.fn(async ({ path }: { path: string }) => picture(path)),
}));

test('a gesture goes once through its action, and only through its own', () => {
  // The start belongs to the gesture and the end doesn't: 1000 gives frame 0, 1900 gives -1. The
  // expected frames fit 100 ms each, as 450 ms in gives 4 and 899 ms in gives 8.
  const heal = { type: 'heal', at: 1000, until: 1900 };
  expect([999, 1000, 1450, 1899, 1900].map((now) => bandageFrame(heal, now))).toEqual([-1, 0, 4, 8, -1]);
  const eat = { type: 'eat', at: 0, until: 1600 };
  expect([0, 500, 1599, 1600].map((now) => standingEatFrame(eat, now))).toEqual([0, 5, 15, -1]);
  // Being in time isn't enough: a meal at a table has no standing frame, and an `eat` action gives
  // no bandage frame.
  expect([standingEatFrame({ ...eat, mealAtTable: true }, 0), bandageFrame(eat, 0)]).toEqual([-1, -1]);
  // Northern directions turn to their southern counterparts, plain east becomes south-east, and an
  // unknown word falls back to south.
  expect(['north', 'north-west', 'east', 'up'].map(bandageDirection)).toEqual([
    'south',
    'south-west',
    'south-east',
    'south',
  ]);
});

test('a region takes the chosen colour in its own shades, and nothing else does', () => {
  // Four RGBA pixels: a light one, one of half that brightness, one where the mask's alpha is 0,
  // and one that is itself transparent. Only the first two may change.
  const pixels = new Uint8ClampedArray([216, 216, 216, 255, 108, 108, 108, 255, 216, 216, 216, 255, 9, 9, 9, 0]);
  const shirt = new Uint8ClampedArray([0, 0, 0, 255, 0, 0, 0, 255, 0, 0, 0, 0, 0, 0, 0, 255]);
  // Neither this colour name nor the hex colour after it alters the light pixel.
  dyeRegion(pixels, shirt, 'shirt', 'red');
  dyeRegion(pixels, shirt, 'shirt', '#E3D8BA');
  expect(pixels[0]).toBe(216);
  // #640a00 is 100, 10, 0. The pixel of 216 takes it in full, and the one of 108 takes half: 50,
  // 5, 0.
  dyeRegion(pixels, shirt, 'shirt', '#640a00');
  expect([...pixels]).toEqual([100, 10, 0, 255, 50, 5, 0, 255, 216, 216, 216, 255, 9, 9, 9, 0]);
});

test('every moment has a cell of its own', () => {
  // The cell numbers must run from 0 to `WORN_CELLS - 1` without gaps or repeats, in the order in
  // which `wornMoments` lists them.
  const cells = wornMoments().map(({ clip, facing, frame }) => wornCell(clip, facing, frame));
  expect(cells).toEqual(Array.from({ length: WORN_CELLS }, (_, i) => i));

  const sheet = { path: '/vest.png', box: [30, 20, 12, 40] as const } as never;
  expect(atMoment(cellAddress(sheet, 3), 17)).toBe(cellAddress(sheet, 17));
  // A bare path carries no cell, so it can't be moved to another moment.
  expect(atMoment('/vest.png', 17)).toBeUndefined();
});

test('a meal is eaten without the weapon, in trousers of one’s own, and in samurai pieces only as other gear is', () => {
  const seen = (...types: [slot: string, type: string][]) =>
    eatingOutfitSelection(
      person({ equipmentVisuals: Object.fromEntries(types.map(([slot, type]) => [slot, { type }])) }),
    );
  expect(seen(['weapon', 'crowbar'], ['pants', 'medicTrousers'])).toEqual([{ slot: 'pants', id: 'medicTrousers' }]);
  // The two results differ: an empty list is a valid outfit with nothing on, while `undefined`
  // means that there is no selection for these clothes.
  expect([seen(), seen(['head', 'cap'], ['armor', 'sakuraArmor'])]).toEqual([[], undefined]);
});

test('gear lies in the order of its slots; what has no picture, or hangs in a strange slot, is left out', async () => {
  const sheet = (path: string) => ({
    path,
    sha256: 'a'.repeat(64),
    box: [0, 0, 4, 4] as [number, number, number, number],
  });
  // The path carries both id and gender, so the loaded paths tell which of the two sheets was
  // taken.
  const item = (slot: EquipmentKind, id: string) => ({
    slot,
    sheets: { male: sheet(`${id} m`), female: sheet(`${id} f`) },
  });
  const catalog: WornCatalog = {
    order: ['pants', 'armor', 'head', 'weapon'],
    items: {
      bat: item('weapon', 'bat'),
      vest: item('armor', 'vest'),
      cap: item('head', 'cap'),
      'fashion:bomber': item('armor', 'bomber'),
    },
  };
  const gear = new WornGear(catalog);
  // Each run clears the recorded calls and uses a new `WornGear`, so that the list holds this
  // outfit's loads alone.
  const ordered = async (equipmentVisuals: object, gender = 'male'): Promise<string[]> => {
    vi.mocked(loadSprite).mockClear();
    await new WornGear(catalog).prepare(person({ equipmentVisuals, appearance: { gender } }));
    return vi.mocked(loadSprite).mock.calls.map(([art]) => (art as { path: string }).path);
  };
  // The slots are written in another order than the catalogue's, and `lost` has no entry, so
  // armour, head and weapon remain, in that order.
  const armed = { weapon: { type: 'bat' }, head: { type: 'cap' }, armor: { type: 'vest' }, pants: { type: 'lost' } };
  expect(await ordered(armed)).toEqual(['vest m', 'cap m', 'bat m']);
  // The cosmetic bomber is found under its `fashion:` key. The vest is armour, so it is left out
  // of the head slot.
  expect(await ordered({ armor: { type: 'bomber', cosmetic: true }, head: { type: 'vest' } }, 'female')).toEqual([
    'bomber f',
  ]);

  const fighter = person({ equipmentVisuals: { weapon: { type: 'bat' } } });
  expect([gear.showsWeapon(fighter), gear.wears(fighter), gear.wears(fighter, false)]).toEqual([true, true, false]);
  // `gear` hasn't been prepared, so there is nothing to dress the body with, although
  // `showsWeapon` is already true.
  expect(gear.dress(picture('body'), fighter, 0)).toBeUndefined();
});
