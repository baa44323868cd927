/*
 * Dresses a figure made of flat coloured boxes and reads single pixels to see what ended up there.
 * The bare anatomy first goes through generatedOutfit without any choices, and the result is
 * handed to the function that puts on an item. A wardrobe held in memory supplies catalogues and
 * pictures. Skin, hair, shirt, shorts and cloth have different colours, so a pixel tells where it
 * came from. Dyes, gloves and the helmet have tests with small inputs of their own.
 */
import { expect, test } from 'vitest';
import { boxes } from '../../pixels/layer.fixture.ts';
import { blank, type Box, FRAME, type Layer } from '../../pixels/layer.ts';
import { stacked } from '../../pixels/rows.ts';
import { type GeneratedAnatomy, ofArms, ofLegs } from './anatomy.ts';
import { dyedArt } from './dyed-art.ts';
import { fitGeneratedExpansionBody } from './generated-expansion-body.ts';
import { generatedFeet } from './generated-feet.ts';
import { generatedHeadgear } from './generated-headgear.ts';
import { generatedOutfit } from './generated-outfit.ts';
import { generatedPants } from './generated-pants.ts';
import { generatedTorso } from './generated-torso.ts';
import { type Dress, garment, type WardrobeAssets } from './wardrobe.ts';
import { registerGeneratedGripHands } from '../held/grip-hands.ts';
import { prepareNativeLeg } from '../native/leg-model.ts';
import type { NativeRig } from '../native/model.ts';

const SKIN = 0xff628cc7;
const HAIR = 0xff2a2424;
const SHIRT = 0xffa56e3a;
const SHORTS = 0xff2b4a6b;
const CLOTH = 0xff3050c0;

/**
 * Works only for layers as wide as the frame, not for the small sheets of the wardrobe.
 */
const colorAt = ({ pixels }: Layer, x: number, y: number): number => pixels[y * FRAME + x]!;

/** Somebody in an undershirt and shorts who faces the viewer. */
function anatomy(): GeneratedAnatomy {
  // Neighbouring parts overlap, so that no gap opens at a joint: the upper arm covers rows 58 to
  // 89, the forearm starts at 83 and the hand at 102.
  const arm = (x: number) =>
    [boxes([SKIN, x, 58, 10, 32]), boxes([SKIN, x, 83, 10, 28]), boxes([SKIN, x, 102, 10, 22])] as const;
  const leg = (x: number) => {
    // The foot is 14 wide and starts two columns before the leg, so both have their middle at x +
    // 5, which is also the ankle's column.
    const foot = Object.assign(boxes([SKIN, x - 2, 173, 14, 12]), { rigAnkleX: x + 5 });
    return [boxes([SHORTS, x, 115, 10, 38]), boxes([SKIN, x, 145, 10, 33]), foot] as const;
  };
  const [armParts, legSegments] = [
    { la: arm(68), ra: arm(114) },
    { ll: leg(82), rl: leg(100) },
  ];
  // The head is painted into the body and also attached to it as a layer of its own. The face lies
  // over the hair, which stays visible at its sides, as at 80, 40.
  const rigHeadLayer = boxes([HAIR, 78, 18, 36, 38], [SKIN, 84, 30, 24, 26]);
  const trunk = boxes([SHIRT, 78, 58, 36, 42], [SHORTS, 78, 100, 36, 23], [SKIN, 86, 54, 20, 8]);
  // Whole limbs are stacked from the same parts that the figure lists separately, so the two
  // cannot disagree.
  const legParts = ofLegs((key) => stacked(...legSegments[key]));
  return {
    generated: true,
    body: Object.assign(stacked(trunk, rigHeadLayer), { rigHeadLayer }),
    arms: ofArms((key) => stacked(...armParts[key])),
    armParts,
    relaxedHands: ofArms((key) => armParts[key][2]),
    wristAnchors: { la: [73, 108], ra: [119, 108] },
    armBindings: { la: { S: [73, 58], E: [73, 86], H: [73, 108] }, ra: { S: [119, 58], E: [119, 86], H: [119, 108] } },
    legParts,
    legSegments,
    legBindings: ofLegs((key) => prepareNativeLeg(legParts[key], false, legSegments[key])),
    upperBodyArt: 'separate-v2',
  };
}

/** The cut figure from which sleeves and gloves are transferred. */
const bareKit = {
  head: blank(),
  torso: blank(),
  pelvis: blank(),
  ...{ lt: blank(), ls: blank(), lp: blank(), rt: blank(), rs: blank(), rp: blank() },
  ...{ lu: boxes([SKIN, 70, 56, 8, 26]), lf: boxes([SKIN, 70, 82, 8, 24]), lh: boxes([SKIN, 70, 106, 8, 14]) },
  ...{ ru: boxes([SKIN, 114, 56, 8, 26]), rf: boxes([SKIN, 114, 82, 8, 24]), rh: boxes([SKIN, 114, 106, 8, 14]) },
};
/**
 * Builds a new figure on each call, so a test cannot pass its changes on to the next one.
 */
const undressed = (): ReturnType<typeof generatedOutfit> => generatedOutfit(anatomy(), bareKit, {});

/** A wardrobe in which every item is the same piece of cloth. */
const views = Object.fromEntries(
  ['south', 'south-east', 'east', 'north-east', 'north'].map((view) => [view, { path: view }]),
);
const wardrobe: WardrobeAssets = {
  // The path is ignored and the same catalogue returned for whatever is asked. An id that is not
  // listed, such as 'x', stands for an item without art.
  json: <T>() =>
    Promise.resolve({
      pants: { jeans: views },
      armor: { jacket: views, restoredArmor: views },
      head: { cap: views },
      feet: { boots: views, rubberSneakers: views },
    } as T),
  sheet: () => Promise.resolve({ width: 20, height: 20, pixels: new Uint32Array(400).fill(CLOTH) }),
};

// A key names a part, then column and row; the value is the colour expected there. Pairs of rows
// enclose an edge: boots leave skin at row 156 and cover row 160, while sneakers still show skin
// at 170. The jacket has sleeves that end before the hand at row 118, and the breastplate leaves
// the arm bare.
test.each<[string, string, Dress, Record<string, number>]>([
  [
    'trousers',
    'jeans',
    generatedPants,
    { 'body 96,90': SHIRT, 'body 96,110': CLOTH, 'leg 86,150': CLOTH, 'leg 86,180': SKIN },
  ],
  [
    'boots',
    'boots',
    generatedFeet,
    { 'leg 86,130': SHORTS, 'leg 86,156': SKIN, 'leg 86,160': CLOTH, 'leg 86,184': CLOTH },
  ],
  ['sneakers', 'rubberSneakers', generatedFeet, { 'leg 86,170': SKIN, 'leg 86,184': CLOTH }],
  ['a cap', 'cap', generatedHeadgear, { 'body 96,20': CLOTH, 'body 96,40': SKIN, 'body 80,40': HAIR }],
  [
    'a jacket',
    'jacket',
    generatedTorso,
    { 'body 96,80': CLOTH, 'body 96,40': SKIN, 'arm 73,70': CLOTH, 'arm 73,118': SKIN },
  ],
  ['a breastplate', 'restoredArmor', generatedTorso, { 'body 96,80': CLOTH, 'arm 73,70': SKIN }],
  ['what was never drawn for them', 'x', generatedPants, { 'body 96,110': SHORTS }],
])('who wears %s shows it where it belongs', async (_, id, dress, expected) => {
  const { body, arms, legParts } = await dress(undressed(), wardrobe, id, 'male-02', 'south');
  const shown = { body, arm: arms.la, leg: legParts.ll };
  const seen = Object.keys(expected).map((place) => {
    const [what, at] = place.split(' ') as [keyof typeof shown, string];
    const [x, y] = at.split(',').map(Number) as [number, number];
    return [place, colorAt(shown[what], x, y)];
  });
  // Comparing whole records makes a failure name the places that are wrong.
  expect(Object.fromEntries(seen)).toEqual(expected);
});

test('only the dyed thing changes its colour', async () => {
  // The two items need different paths, since dyes are looked up by path. In the common wardrobe
  // jacket and cap share theirs, and the cap would be dyed as well. Only the east is listed, which
  // must also serve a figure that looks west.
  const catalog = { armor: { jacket: { east: { path: 'jacket' } } }, head: { cap: { east: { path: 'cap' } } } };
  const assets: WardrobeAssets = { ...wardrobe, json: <T>() => Promise.resolve(catalog as T) };
  // The belt has a dye but no shelf in the wardrobe, so it must be passed over without an error.
  const dyes = { armor: '#ff0000', belt: '#ff0000' };
  const art = await dyedArt({ choices: { armor: 'jacket', belt: 'rope', head: 'cap' }, dyes }, assets);
  const sheetOf = async (slot: 'armor' | 'head', id: string) => (await garment(art, slot, id, 'west'))!.pixels[0];
  expect([await sheetOf('armor', 'jacket'), await sheetOf('head', 'cap')]).toEqual([0xff2222ff, CLOTH]);
});

test('gloves reach the fingertips, and bring nothing of what hung beside them', () => {
  const beside: Box = [78, 106, 4, 20];
  // The strip of shorts beside the hand is in the bare figure as well as in the gloved kit, so it
  // is no part of the glove.
  const figure = boxes([SKIN, 70, 56, 8, 64], [SHORTS, ...beside]);
  const kit = { ...bareKit, lh: boxes([SKIN, 70, 106, 8, 14], [SHORTS, ...beside], [CLOTH, 70, 110, 8, 10]) };
  const { armParts, relaxedHands } = generatedOutfit(anatomy(), kit, { hands: 'gloves' }, figure);
  const [, , hand] = armParts.la;
  // The kit's glove ends at row 119, but this hand reaches row 123. Cloth at row 122 shows that
  // the glove was fitted to the longer hand.
  expect([colorAt(hand, 73, 112), colorAt(hand, 73, 122), hand.pixels.includes(SHORTS)]).toEqual([CLOTH, CLOTH, false]);
  expect(relaxedHands.la).toBe(hand);
});

test('a helmet seen from the side covers the hair, and leaves no gap where locks hung before the cheek', () => {
  const base = undressed();
  // The locks cover columns 78 to 101 and are flattened into the body, so the picture has no skin
  // left at 98, 45.
  const locks = boxes([HAIR, 78, 18, 24, 38]);
  const helmet = boxes([CLOTH, 76, 4, 40, 16], [CLOTH, 76, 20, 18, 24]);
  const rigHeadLayer = Object.assign(blank(), { rigNeckX: 96 });
  const worn = { ...base, body: { ...stacked(base.body, locks), rigHeadLayer } };
  const { body } = fitGeneratedExpansionBody(worn, { expansionLayers: { helmet } }, 'east');
  // Neither of the first two places lies within the helmet's own boxes: the cloth must spread over
  // the hair there. The lock before the cheek turns into skin, and hair further forward, at column
  // 112, is removed.
  expect([colorAt(body, 96, 22), colorAt(body, 80, 45), colorAt(body, 98, 45), colorAt(body, 112, 45)]).toEqual([
    CLOTH,
    CLOTH,
    SKIN,
    0,
  ]);
  // Without a helmet the very same body comes back, not a copy.
  expect(fitGeneratedExpansionBody(base, { expansionLayers: {} }, 'east')).toBe(base);
});

test('gloves have one colour, on a hand that hangs and on one that holds something', async () => {
  const [light, dark, cuff] = [0xff90c040, 0xff607020, 0xff3050c0];
  // The cuff has 80 pixels, more than the light part with 72 or the dark one with 48. Choosing
  // colours by frequency over the whole layer would thus bring the cuff's colour into the hand.
  const glove = boxes([cuff, 68, 104, 10, 8], [light, 68, 112, 6, 12], [dark, 74, 112, 4, 12]);
  const arm = { E: [73, 86], H: [73, 108], layers: [blank(), blank(), glove] };
  // Each arm is a separate object, as the holding hand is stored on it; the layers may be shared.
  const rig = { armModels: { la: { ...arm }, ra: { ...arm } } } as unknown as NativeRig<Layer>;
  const hand = { width: 3, height: 1, pixels: new Uint32Array([SKIN, 0xff3a567a, 0xff7aa8e0]) };
  const views = { south: { path: 'hand' } };
  const assets = {
    json: () => Promise.resolve({ grips: { 'male-l': views, 'male-r': views } }),
    sheet: () => Promise.resolve(hand),
  } as unknown as WardrobeAssets;
  await registerGeneratedGripHands(rig, assets, 'male-02', 'south', true);
  // Three tones of skin must end up in the two colours of the glove. The 0 is the empty rest of
  // the layer.
  expect(new Set(rig.armModels.la.holdingHand!.pixels)).toEqual(new Set([0, light, dark]));
});
