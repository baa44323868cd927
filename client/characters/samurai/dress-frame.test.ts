/*
 * Runs closeShirt, drawBlade and wearPlain on pictures made of a few flat runs, and reads single
 * pixels back by their colour. The functions change the picture that they are given, so each case
 * paints or copies a new one and awaits the call before it reads.
 */
import { expect, test } from 'vitest';
import { blank, colorOf, copyOf, type Layer } from '../../pixels/layer.ts';
import type { Run } from '../sakura/native-catalog.ts';
import { eachPlace } from '../sakura/samurai-pixels.ts';
import { closeShirt, drawBlade, type Dressing, KATANA, wearPlain } from './dress-frame.ts';

const [SKIN, SHIRT, PACK] = [colorOf(217, 152, 104), colorOf(227, 216, 186), colorOf(60, 120, 60)];
const [ROSE, NAVY, COAT, STEEL] = [
  colorOf(190, 60, 90),
  colorOf(40, 50, 110),
  colorOf(190, 140, 60),
  colorOf(200, 210, 220),
];

function painted(...runs: [color: number, ...run: Run][]): Layer {
  const picture = blank();
  for (const [color, ...run] of runs) eachPlace([run], (i) => (picture.pixels[i] = color));
  return picture;
}

const at = ({ pixels, width }: Layer, y: number, ...columns: number[]): number[] =>
  columns.map((x) => pixels[y * width + x]!);

const anatomy = { shoulder: 51, waist: 106, torsoCenter: 96, grip: [96, 80], arms: [[70, 104, 6]], cut: [] as Run[] };

function dressing(direction: string, bare: Layer, picture: Layer, more: object = {}): Dressing {
  const art = { bareBody: async () => bare, piece: async () => painted([ROSE, 80, 92, 4]) };
  const loadout = { weapon: KATANA, selected: [], other: {} };
  const moment = { action: 'idle', direction };
  // `more` is spread last and replaces whole fields, so a case that passes its own loadout also
  // drops the default weapon.
  return { room: { art }, loadout, moment, anatomy, bare, base: bare, picture, ...more } as unknown as Dressing;
}

test('from behind the shirt covers the back, but neither an arm nor what is worn on it', async () => {
  // The arm's run covers columns 104 to 109. Of the three columns read below, 92 is open skin on
  // the back, 95 gets the pack and 105 lies on the arm.
  const bare = painted([SHIRT, 70, 84, 6], [SKIN, 70, 90, 20]);
  const seen = async (direction: string, other = {}): Promise<number[]> => {
    const picture = copyOf(bare);
    picture.pixels[70 * picture.width + 95] = PACK;
    await closeShirt(dressing(direction, bare, picture, { loadout: { selected: [], other } }));
    return at(picture, 70, 92, 95, 105);
  };
  expect(await seen('north')).toEqual([SHIRT, PACK, SKIN]);
  expect(await seen('south')).toEqual([SKIN, PACK, SKIN]);
  expect(await seen('north', { armor: { type: 'jacket' } })).toEqual([SKIN, PACK, SKIN]);
});

test("the hand on the hilt is the player's own, in their sleeve and their gloves", async () => {
  const source = painted([ROSE, 80, 92, 4], [NAVY, 80, 96, 3], [STEEL, 80, 99, 1]);
  const bare = painted([SKIN, 80, 90, 10]);
  const hand = async (other: object): Promise<number[]> => {
    const picture = painted([COAT, 80, 90, 12]);
    const worn = { loadout: { selected: [], other }, source, anatomy: { ...anatomy, cut: [[80, 99, 1]] } };
    await drawBlade(dressing('south', bare, picture, worn));
    return at(picture, 80, 90, 93, 97, 99);
  };
  // Column 90 has coat but nothing in the source, and must come out empty. 93 lies in the piece's
  // mask and shows the bare hand, 97 is painted in the source outside that mask and keeps the
  // coat, and 99 is in the cut and shows the source's steel.
  expect(await hand({})).toEqual([0, SKIN, COAT, STEEL]);
  // Gloves change only column 93, which now keeps the picture's colour instead of bare skin.
  expect(await hand({ hands: { type: 'scavengerGloves' } })).toEqual([0, COAT, COAT, STEEL]);
});

test('legs move in what they wear standing, but for places that a hand hid there and for trousers', async () => {
  const block = (x: number, width: number, from = 106, to = 126): Run[] =>
    Array.from({ length: to - from }, (_, row) => [from + row, x, width]);
  const legs = (color: number, x: number): Layer =>
    painted(...block(x, 20).map((run): [number, ...Run] => [color, ...run]));
  const [standing, moving] = [legs(SHIRT, 86), legs(PACK, 90)];
  const art = {
    piece: async ({ action }: { action: string }, id: string) =>
      id === 'sakuraPants' ? (action === 'idle' ? standing : moving) : blank(),
    source: async () => moving,
  };
  const room = { art, shared: (_: string, make: () => unknown) => make() };
  const hips = { ...anatomy, hipCenter: 96, hipWidth: 20, arms: [] };
  const seen = async (selected: object[]): Promise<number[]> => {
    // The picture starts as the moving legs, so PACK in a result is their own colour and SHIRT
    // comes from the standing legs.
    const picture = copyOf(moving);
    const loadout = { selected, other: {}, appearance: {} };
    const walking = { room, loadout, moment: { action: 'walk' }, anatomy: hips };
    const hand = { ...hips, arms: block(86, 4, 112, 116) };
    const still = dressing('south', standing, standing, { room, anatomy: hand });
    await wearPlain(dressing('south', moving, picture, walking), still);
    return [...at(picture, 113, 90, 108), ...at(picture, 123, 90)];
  };
  // Column 90 is the left edge of the moving legs, as 86 is of the standing ones. The hand hides
  // 86 to 89 in rows 112 to 115, so row 113 keeps its own colour there, while row 123 lies below
  // the hand.
  expect(await seen([])).toEqual([PACK, SHIRT, SHIRT]);
  expect(await seen([{ slot: 'pants', id: 'sakuraPants' }])).toEqual([PACK, PACK, PACK]);
});
