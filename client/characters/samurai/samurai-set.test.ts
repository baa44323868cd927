/*
 * Checks the pixel work behind the samurai set: fitting material to garments, covering them with
 * plates, clearing leftovers, cutting out the katana and laying trousers underneath. Most tests
 * draw small pictures from letters, run one step on them and turn the result back into letters, so
 * that expected pictures can be read in the code. The last table leaves pixels aside and checks
 * which equipment counts as a samurai loadout.
 */
import { expect, test } from 'vitest';
import type { CharacterView } from '../../renderer/surface.ts';
import { blank, bounds, colorOf, lay, type Layer } from '../../pixels/layer.ts';
import { fitLegMaterial } from './leg-material.ts';
import { type Run, OWNERS, KATANA_BOX, KATANA_ZONES } from '../sakura/native-catalog.ts';
import { plated } from '../sakura/sakura-battle-outfit.ts';
import { cutKatana } from '../sakura/sakura-katana-prop.ts';
import { fitSource, fitted, widened } from '../sakura/sakura-material-fit.ts';
import { cleanGarmentPixels, measure } from './sakura-rigid-outfit.ts';
import { SakuraUndress } from '../sakura/sakura-undress.ts';
import { sakuraWeaponLoadout } from './sakura-weapon-layer.ts';

/**
 * Each letter needs a colour of its own, or `read` couldn't tell them apart. The numbered inks
 * differ in red and blue: `a` is 20, 60, 90 and `x`, at index 6, is 26, 60, 96.
 */
const INKS: Record<string, number> = {
  ' ': 0,
  s: colorOf(200, 140, 98),
  w: colorOf(230, 220, 190),
  k: colorOf(17, 17, 22),
  l: colorOf(9, 11, 18),
  ...Object.fromEntries([...'abcdefxyz'].map((ink, i) => [ink, colorOf(20 + i, 60, 90 + i)])),
};

/** A picture from rows of letters, somewhere in a frame. */
function drawn(rows: readonly string[], left = 0, top = 0, size?: [number, number]): Layer {
  const layer = size ? blank(...size) : blank();
  // Nothing is clipped here: a row that is too long for the layer would continue at the start of
  // the next one.
  rows.forEach((row, y) =>
    [...row].forEach((ink, x) => (layer.pixels[(top + y) * layer.width + left + x] = INKS[ink]!)),
  );
  return layer;
}

const read = ({ width, pixels }: Layer, rows: number, columns: number, left = 0, top = 0): string[] =>
  Array.from({ length: rows }, (_, y) =>
    Array.from({ length: columns }, (__, x) => {
      const color = pixels[(top + y) * width + left + x]!;
      return Object.keys(INKS).find((ink) => INKS[ink] === color) ?? '?';
    }).join(''),
  );

const count = ({ pixels }: Layer): number => pixels.filter(Boolean).length;

test('a piece lends its rows to a garment of another shape, and faces in it stay', () => {
  const source = fitSource(drawn(['ab', '  ', 'cd', 'ef']));
  const worn = (shape: string[], keepsSkin = false): string[] =>
    read(fitted(drawn(shape), source, keepsSkin), shape.length, shape[0]!.length);
  // Colours are spread over the pixels that a row really has, not over its gaps. The last row has
  // three, so two colours become e, f, f around the hole.
  expect(worn(['xxxx', ' x  ', 'xx x'])).toEqual(['aabb', ' c  ', 'ef f']);
  expect(worn(['xsx', 'sxx'], true)).toEqual(['asb', 'sef']);
  expect(worn(['xsx'])).toEqual(['abb']);
  // The dark `l` pixels stay and part the legs, so three pixels share `ab` and two share `cd`.
  const legs = fitSource(drawn(['ab  cd']));
  expect(read(fitted(drawn(['lxxxlxx']), legs, false), 1, 7)).toEqual(['labblcd']);
});

test('a raised hand moves neither head nor shoulders of who wears plates', () => {
  // The head is 34 pixels wide and the body 60. The arm added below begins 12 rows above the head
  // and joins the body at its right, so the outline changes but the measurements must not.
  const standing = drawn([...Array(30).fill('x'.repeat(34)), ...Array(90).fill('x'.repeat(60))], 70, 20);
  const raised = lay(lay(blank(), standing), drawn(Array(60).fill('xxxxxxxx'), 120, 8));
  expect(measure(raised, undefined)).toMatchObject(measure(standing, undefined)!);
});

test('trousers are stretched for each leg by itself', () => {
  const fit = (material: string[], outline: string[]): string[] =>
    read(fitLegMaterial(drawn(material), drawn(outline)), outline.length, outline[0]!.length);
  expect(fit(['ab  cd'], ['xxxx  xxxx'])).toEqual(['aabb  ccdd']);
  // The second row of the material has only one leg, which then serves both.
  expect(fit(['ab  cd', 'ef    '], ['xx  xx', 'xx  xx'])).toEqual(['ab  cd', 'ef  ef']);
});

test('sleeves gain volume around their own middle, flecks do not', () => {
  const wide = (columns: number, rows: number): readonly number[] | undefined =>
    bounds(widened(drawn(Array(rows).fill('x'.repeat(columns)), 50, 50), 1.5));
  // Four columns times 1.5 are six, so one is added on each side and the left edge moves from 50
  // to 49. The height stays.
  expect(wide(4, 5)).toEqual([49, 50, 6, 5]);
  expect(wide(19, 1)).toEqual([50, 50, 19, 1]);
});

test('plates cover a garment, but no bare fingers and no flecks', () => {
  const plates = drawn(Array(32).fill('a'.repeat(64)), 0, 0, [64, 32]);
  // With its bare finger the glove fills 20 places, the fleck below only 19. The finger gets no
  // dark edge around it, only the garment's own border does.
  const glove = ['xxxxx', 'xxxxx', 'xsxxx', 'xxxxx'];
  expect(read(plated(drawn(glove, 9, 9), 'sakuraHands', plates), 4, 5, 9, 9)).toEqual([
    'kkkkk',
    'kaaak',
    'ksaak',
    'kkkkk',
  ]);
  const fleck = ['xxxxx', 'xxxxx', 'xxxxx', 'xxxx '];
  expect(read(plated(drawn(fleck, 9, 9), 'sakuraHands', plates), 4, 5, 9, 9)).toEqual(fleck);
});

test('shirt between the plates takes the colour of the plates beside it, or goes', () => {
  const row = 'x'.repeat(3) + 'w'.repeat(20);
  const [left, top] = [20, 60];
  // The last plate is in column 2 of the row. Column 11 is nine pixels away and still takes its
  // colour, column 12 is ten away and is emptied. The same row at height 40 is left alone.
  const clean = read(cleanGarmentPixels(drawn([row], left, top)), 1, row.length, left, top)[0];
  // Plates less than three pixels away aren't used.
  expect(clean).toBe('xxx' + 'xxxxxxxxx' + ' '.repeat(11));
  expect(read(cleanGarmentPixels(drawn([row], left, 40)), 1, row.length, left, 40)[0]).toBe(row);
});

test('the katana is cut out of its picture without what touches it', () => {
  const bearer = blank();
  const [left, top, width, height] = KATANA_BOX;
  for (let y = -2; y < height + 2; y++)
    for (let x = -2; x < width + 2; x++) bearer.pixels[(top + y) * bearer.width + left + x] = INKS.x!;
  // The sum fits only if the zones don't overlap. Pixels of the box outside them, and the margin
  // of two around it, have to vanish.
  const whole = KATANA_ZONES.reduce((sum, [, , w, h]) => sum + w * h, 0);
  expect(count(cutKatana(bearer))).toBe(whole);
});

test('without armour whole trousers lie under everything else that is worn', () => {
  // Runs are row, first column and length: columns 2 and 3 of the top row belong to the belt, and
  // `erase` clears column 3 of the row below.
  const ownership: [...run: Run, owner: number][] = [[0, 2, 2, OWNERS.indexOf('sakuraBelt')]];
  const frame = { rect: [0, 0, 4, 2], offset: [0, 0], ownership, erase: [[1, 3, 1]] };
  const underlay = new SakuraUndress({ 'male-02/idle/south/0': frame as never }, drawn(['aaaa', 'aaaa']));
  const dress = (...ids: string[]): [boolean, string[]] => {
    // Drawn anew for each call, because `apply` changes the picture in place. It also has to run
    // before `read` in the array below.
    const picture = drawn(['xx y', '    ']);
    const selected = ids.map((id) => ({ slot: 'armor' as const, id }));
    return [underlay.apply(picture, { selected }, 'male-02/idle/south/0'), read(picture, 2, 4)];
  };
  expect(dress('sakuraPants', 'sakuraArmor')).toEqual([false, ['xx y', '    ']]);
  expect(dress('sakuraPants')).toEqual([true, ['aaaa', 'aaa ']]);
  // With the belt worn, its `y` stays on top of the trousers. The empty pixel beside it is filled,
  // although it is the belt's too.
  expect(dress('sakuraPants', 'sakuraBelt')).toEqual([true, ['aaay', 'aaa ']]);
  expect(dress()).toEqual([true, ['xx y', '    ']]);
});

// Expected are the ids of the samurai pieces and the slots of ordinary items. Two empty lists are
// still a loadout, unlike `undefined`, and the crowbar isn't listed among the other items.
test.each([
  ['the katana alone', { weapon: 'sakuraKatana' }, [[], []]],
  ['a mix', { head: 'sakuraHead', armor: 'jacket', weapon: 'crowbar' }, [['sakuraHead'], ['armor']]],
  ['ordinary clothes', { armor: 'jacket', weapon: 'crowbar' }, undefined],
  ['a piece in a wrong slot', { head: 'sakuraBelt' }, undefined],
  ['something without art for it', { head: 'sakuraHead', armor: 'gear-freight-armor' }, undefined],
  ['a weapon without movements', { head: 'sakuraHead', weapon: 'gear-terminalPistol' }, undefined],
] as const)('%s', (_, gear, expected) => {
  const equipmentVisuals = Object.fromEntries(Object.entries(gear).map(([slot, type]) => [slot, { type }]));
  const loadout = sakuraWeaponLoadout({ equipmentVisuals } as unknown as CharacterView);
  expect(loadout && [loadout.selected.map(({ id }) => id), Object.keys(loadout.other)]).toEqual(expected);
});
