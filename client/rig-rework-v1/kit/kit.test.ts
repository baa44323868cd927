/*
 * Small figures made of coloured boxes go through the functions that cut, dress and adjust a rig,
 * and single pixels or bounding boxes of the result are compared with numbers worked out from
 * those boxes. Stubs replace the art and the sheets, and carry little more than the path under
 * test reads, hence the casts through `unknown`. Several of the functions change the kit or layer
 * they are given, so a test that compares two runs builds a fresh kit for each.
 */
import { expect, test } from 'vitest';
import type { Direction } from '../../renderer/directions.ts';
import { FACINGS, RIG_DIRECTIONS } from '../../renderer/facing.ts';
import { dressExpansionRig } from '../equipment/expansion-garments.ts';
import type { ExpansionPiece } from '../equipment-art.ts';
import { registerSleeveShoulders } from '../fitting/sleeve-registration.ts';
import { boxes } from '../../pixels/layer.fixture.ts';
import { blank, bounds, type Box, FRAME, type Layer } from '../../pixels/layer.ts';
import { removeBakedHands } from './baked-hands.ts';
import { registerBoots } from './boots.ts';
import { prepareFacingKit } from './facing-kit.ts';
import { profileLegTemplate } from './leg-template.ts';
import { PART_NAMES, type RigPartKit, split } from './part-kit.ts';
import { registeredOutfit } from './registered-outfit.ts';
import { newSamuraiParts } from './samurai-facing.ts';
import { dressSamuraiRig } from './samurai-clothes.ts';
import { dressSouth } from './south-outfit.ts';
import { trinketPlace } from './trinkets.ts';
import { tuningOf } from './tuning.ts';

/**
 * Three distinct values, so one sampled pixel tells which box it came from. A pixel without
 * anything drawn reads as 0.
 */
const SKIN = 0xff628cc7;
const CLOTH = 0xffa08060;
const TRIM = 0xffd07040;
const at = ({ pixels }: Layer, x: number, y: number): number => pixels[y * FRAME + x]!;

/** Somebody in a shirt and trousers who faces the viewer. */
const FIGURE = boxes(
  [SKIN, 86, 20, 20, 29],
  [CLOTH, 81, 49, 31, 88],
  [CLOTH, 68, 52, 12, 50],
  [SKIN, 68, 102, 12, 20],
  [CLOTH, 113, 52, 12, 50],
  [SKIN, 113, 102, 12, 20],
  [CLOTH, 80, 137, 14, 37],
  [CLOTH, 99, 137, 14, 37],
  [SKIN, 80, 174, 14, 12],
  [SKIN, 99, 174, 14, 12],
);
const kitOf = (figure = FIGURE): RigPartKit => ({
  ...split(figure),
  nativeHeadMask: blank(),
  directionalAttachments: blank(),
});

test('a figure that is cut apart loses nothing', () => {
  const parts = split(FIGURE);
  // Comparing the sums also notices a pixel that ends up in two parts, because it would be counted
  // twice.
  const pixels = PART_NAMES.reduce((sum, name) => sum + parts[name].pixels.filter(Boolean).length, 0);
  expect(pixels).toBe(FIGURE.pixels.filter(Boolean).length);
});

test('trousers that hang beside a hand are told from it', async () => {
  const image = boxes([TRIM, 74, 100, 44, 74]);
  const art = { part: async () => ({ layers: [] }), loadLayers: async () => [{ image, z: 1 }], cloth: () => undefined };
  const options = { skin: 'male-02', choices: { pants: 'jeans' }, art, body: FIGURE, fitsHeadAndFeet: true };
  const { parts, inTrousers } = await dressSouth(options as unknown as Parameters<typeof dressSouth>[0]);
  // The trousers start at column 74 and the hand covers 68 to 79. Column 78 therefore lies in both
  // and must show cloth, while column 70 is hand alone and must stay skin.
  expect([at(parts.lh, 78, 112), at(inTrousers, 78, 112), at(inTrousers, 70, 112)]).toEqual([TRIM, TRIM, SKIN]);
});

test('a strap that shows over the shoulder makes no bag smaller', async () => {
  const image = boxes([TRIM, 100, 52, 6, 2], [CLOTH, 70, 66, 26, 40]);
  const art = { part: async () => ({ layers: [] }), loadLayers: async () => [{ image, z: 1 }] };
  // Leaving out `posesParts`, with nothing worn but a bag, keeps the figure from being cut, so
  // neither `hint` nor `material` is needed.
  const options = { skin: 'male-02', direction: 'north-east', selected: { bag: 'backpack' }, art };
  const kit = await prepareFacingKit(kitOf(), options as unknown as Parameters<typeof prepareFacingKit>[1]);
  // Only rows from 56 down are measured, which leaves the box 70, 66, 26, 40 to be stretched over
  // 79, 53, 34, 49. Both samples lie just inside opposite corners of that target. If the strap at
  // row 52 counted, the cloth would start lower and the first sample would miss it.
  expect([at(kit.directionalBag!, 80, 54), at(kit.directionalBag!, 111, 100)]).toEqual([CLOTH, CLOTH]);
});

/** A shoe seen from the side: the toe sticks out beyond the shaft. */
const shoe = (toe: 'left' | 'right'): Layer =>
  boxes([CLOTH, 90, 160, 12, 27], [TRIM, toe === 'left' ? 78 : 102, 181, 12, 6]);

// The second and third rows expect the same box, since a toe that points the wrong way is mirrored
// first. The last row is their reflection around the ankle: columns 72 to 91 instead of 82 to 101.
test.each<[string, Layer, Direction, boolean, Box]>([
  ['a bare foot from the front', FIGURE, 'south', true, [80, 173, 14, 10]],
  ['a shoe whose toe looks ahead', shoe('right'), 'east', false, [82, 173, 20, 14]],
  ['a shoe that has to be turned', shoe('left'), 'east', false, [82, 173, 20, 14]],
  ['the same to the other side', shoe('right'), 'west', false, [72, 173, 20, 14]],
])('%s is put under its leg', (_, source, direction, barefoot, box) => {
  const kit = kitOf();
  registerBoots(kit, source, direction, 96, { barefoot });
  expect(bounds(kit.lp)).toEqual(box);
  // The ankles stay at the middles of the two leg boxes, 80 + 7 and 99 + 7, whichever way the shoe
  // points.
  expect([kit.lp.rigAnkleX, kit.rp.rigAnkleX]).toEqual([87, 106]);
  // The toe has to be at the outermost column ahead: 82 + 19 = 101 to the east, 72 to the west.
  if (!barefoot) expect(at(kit.lp, direction === 'east' ? box[0] + 19 : box[0], 184)).toBe(TRIM);
});

test('a foot that cannot be found stays as it was', () => {
  const kit = kitOf();
  const before = kit.lp;
  registerBoots(kit, blank(), 'north', 96);
  // `toBe` compares identity: the old foot itself has to remain, not an empty layer in its place.
  expect(kit.lp).toBe(before);
});

test('hands that were painted on a trunk give way to cloth on both sides of them, or to nothing', () => {
  const trunk = boxes([CLOTH, 80, 60, 30, 20], [SKIN, 84, 62, 6, 4], [SKIN, 106, 62, 4, 4]);
  removeBakedHands(trunk, [80, 60, 30, 20]);
  // The first hand, columns 84 to 89, has cloth left and right of it. The second ends at column
  // 109, the edge of the trunk, so there is cloth on one side only and its pixels are cleared. The
  // trunk is changed in place.
  expect([at(trunk, 86, 63), at(trunk, 107, 63)]).toEqual([CLOTH, 0]);
});

test('skin that shows through a sleeve takes its cloth', () => {
  const bare = boxes([SKIN, 70, 52, 8, 60], [CLOTH, 82, 52, 28, 80], [SKIN, 114, 52, 8, 60]);
  const worn = boxes([TRIM, 66, 52, 60, 60], [SKIN, 72, 60, 2, 2]);
  // With `false` the very same layer comes back. With `true`, the patch of skin at column 72,
  // which lies over the bare arm in columns 70 to 77, takes the colour of the sleeve.
  expect(registerSleeveShoulders(worn, bare, false)).toBe(worn);
  expect(at(registerSleeveShoulders(worn, bare, true), 72, 60)).toBe(TRIM);
});

test('a leg seen from the side stands upright on the middle', () => {
  // The leg moves one column to the right every eight rows, four in all.
  const leaning = boxes(
    ...Array.from({ length: 40 }, (_, i) => [CLOTH, 88 + Math.floor(i / 8), 136 + i, 10, 1] as const),
  );
  const [x, y, width, height] = bounds(profileLegTemplate(leaning, leaning, 'both'))!;
  expect([y, height]).toEqual([136, 39]);
  // A precision of 0 allows less than half a column of difference. `cutLegs` depends on this
  // middle, as it moves the template by the leg's axis minus 96.
  expect(x + width / 2).toBeCloseTo(96.5, 0);
});

/**
 * Each half has its own colour, so a mirrored plate can be told by the colour on its left.
 */
const plate = async (): Promise<Layer> => boxes([TRIM, 0, 0, 96, 192], [CLOTH, 96, 0, 96, 192]);

test('samurai plates are seen in a mirror on one arm, and from one of two sides', async () => {
  const kit = await dressSamuraiRig(kitOf(), { armor: 'sakuraArmor' }, plate);
  expect([at(kit.lu, 68, 60), at(kit.ru, 107, 60)]).toEqual([CLOTH, TRIM]);
  const turned = async (direction: Direction): Promise<number[]> => {
    const clothes = kitOf();
    await newSamuraiParts(clothes, { skin: 'male-02', direction, selected: { armor: 'sakuraArmor' }, image: plate });
    return [at(clothes.torso, 78, 60), at(clothes.torso, 113, 60)];
  };
  // Columns 78 and 113 are equally far from the middle, so a mirrored view swaps the two samples.
  expect(await turned('west')).toEqual((await turned('east')).reverse());
  const empty = async (): Promise<Layer> => blank();
  const bare = { skin: 'male-02', direction: 'north-west', selected: { arms: 'sakuraArms' }, image: empty } as const;
  // A sheet without pixels is an error, not an empty part. The message names north-east although
  // north-west was asked for, because the western view uses the eastern art.
  await expect(newSamuraiParts(kitOf(), bare)).rejects.toThrow('Empty generated samurai part north-east/4');
});

test('who wears nothing over an undershirt has bare arms when the outfit is put together', () => {
  const shirt = 0xffbad8e3;
  const kit = kitOf(boxes([shirt, 68, 52, 12, 50], [SKIN, 68, 102, 12, 20], [CLOTH, 80, 125, 14, 50]));
  const worn = registeredOutfit(kit, 'south', { selected: {} });
  // The sleeve disappears only if the selection is passed and is empty. Without a selection
  // nothing is known about the clothes, and the shirt stays.
  expect([at(worn.reference, 72, 60), at(registeredOutfit(kit, 'south').reference, 72, 60)]).toEqual([0, shirt]);
  // The trousers were drawn from row 125 down, so cloth at row 117 shows that the legs reach up
  // beyond that box. The hand is left alone.
  expect([at(worn.reference, 72, 110), at(worn.legs, 85, 117)]).toEqual([SKIN, CLOTH]);
});

const piece = (path: string, reflected?: boolean): ExpansionPiece => ({ path, bounds: [0, 0, 20, 20], reflected });

test('pieces of a set come from the right side of the body and leave the face free', async () => {
  const sheets: Record<string, Layer> = {
    left: boxes([TRIM, 0, 0, 20, 20]),
    right: boxes([CLOTH, 0, 0, 20, 20]),
    top: boxes([TRIM, 0, 0, 20, 20]),
  };
  // South and north share this view, so differences between the two results come from the
  // direction alone.
  const view = { lf: piece('left'), rf: piece('right'), helmet: piece('top') };
  const source = {
    json: async <T>() =>
      ({ complete: true, sets: { civic: { 'male-02': { south: view, north: view } } }, extras: {}, weapons: {} }) as T,
    sheet: async (path: string) => sheets[path]!,
  };
  const worn = { arms: 'gear-civic-arms', head: 'gear-civic-head' };
  const dressed = async (direction: Direction): Promise<number[]> => {
    // The mask marks rows 30 to 39 as face, because the end of `fill` is exclusive. Row 20 lies
    // outside it and row 35 inside.
    const kit = { ...kitOf(), expansionFaceCoverage: new Uint8Array(FRAME * FRAME).fill(1, 30 * FRAME, 40 * FRAME) };
    await dressExpansionRig(kit, worn, source, 'male-02', direction);
    return [at(kit.lf, 70, 90), at(kit.head, 90, 20), at(kit.head, 90, 35)];
  };
  // From the front, `lf` is dressed with the piece called `rf`, and the face shows through the
  // helmet. From behind, the names match and the helmet covers the marked rows too.
  expect(await dressed('south')).toEqual([CLOTH, TRIM, SKIN]);
  expect(await dressed('north')).toEqual([TRIM, TRIM, TRIM]);
});

test('parts are moved by hand within limits, always from where they were', () => {
  const look = { kit: kitOf(), bag: { rear: blank(), front: blank(), anchor: [96, 60], opaque: 0, strapPixels: 0 } };
  const request = { skinId: 'male-02', direction: 'south', choices: {} } as const;
  const { parts, tune, exportAdjustments } = tuningOf(request, { ...look, prop: blank() } as never);
  expect(parts).toContain('attachments');
  // Ordinary objects answer to `__proto__`, yet it is no part. Without a look to adjust, even
  // `head` is unknown.
  expect(() => tune('__proto__', {})).toThrow('Unknown rig part');
  expect(() => tuningOf(request).tune('head', {})).toThrow('Unknown rig part');

  const box = bounds(look.kit.head)!;
  // 40 is limited to 32, while `NaN` and the string fall back to the neutral values 0 and 1.
  expect(tune('head', { x: 40, y: Number.NaN, sx: '2' })).toEqual({ x: 32, y: 0, sx: 1, sy: 1, rotation: 0 });
  tune('head', { x: 4 });
  // The head was at 32 before, so an offset of 4 and not 36 shows that moves don't add up.
  expect(bounds(look.kit.head)).toEqual([box[0] + 4, ...box.slice(1)]);
  tune('head', {});
  expect(exportAdjustments().parts).toEqual({ head: { x: 0, y: 0, sx: 1, sy: 1, rotation: 0 } });
});

test('what hangs on people is clear of their hands from every side', () => {
  const seen = { tool: 0, charm: 0, book: 0 };
  for (const direction of RIG_DIRECTIONS)
    for (const slot of ['tool', 'charm', 'book'] as const) {
      const place = trinketPlace(slot, direction);
      if (!place) continue;
      seen[slot]++;
      const [left, , width] = place;
      const hands = FACINGS[direction].profile
        ? [[91, 101]]
        : [
            [66, 78],
            [114, 126],
          ];
      // The ranges exclude their end: an item that starts at column 78 is clear of a hand from 66
      // to 78.
      for (const [from, to] of hands) expect(left >= to! || left + width <= from!, `${slot} ${direction}`).toBe(true);
    }
  // Directions without a place are skipped above, so the counts make sure that the loop has really
  // checked something.
  expect(seen).toEqual({ tool: 5, charm: 8, book: 5 });
});
