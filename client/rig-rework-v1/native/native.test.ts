/*
 * Tests the way from a picture cut into parts to finished pixels, along with walk references,
 * seated legs and rods. Figures are made of coloured boxes, given as colour, x, y, width and
 * height, so a test can tell a part by its colour or count its pixels. Where a whole figure is
 * painted, nativePieces makes the parts, finished completes the rig, and an easel collects what is
 * drawn until finish gives the pixels. Each painted case has its own easel, so nothing carries
 * over from one drawing to the next.
 */
import { expect, test } from 'vitest';
import type { Direction } from '../../renderer/directions.ts';
import type { ArmKey } from '../body/anatomy.ts';
import type { Vec2 } from '../../pixels/curve.ts';
import { STILL } from '../../pixels/affine.ts';
import { boxes } from '../../pixels/layer.fixture.ts';
import { blank, type Box, FRAME, type Layer, lay } from '../../pixels/layer.ts';
import { generatedWeaponPose } from '../held/weapon-pose.ts';
import { prepareNativeArm } from './arm-model.ts';
import { rebuiltArms } from './arm-rebuild.ts';
import { Easel, PART } from './easel.ts';
import type { GeneratedWeapon } from './model.ts';
import { nativePieces } from './native-pieces.ts';
import { paintNativePieces } from './paint-native.ts';
import { finished, pieceOf } from './piece.ts';
import { postureOf } from './postures.ts';
import { seatedLegPose } from './seated.ts';
import { paintSettled } from './settled.ts';
import { torsoUnderlap } from './torso-underlap.ts';
import {
  footMarkers,
  nativeWalkReference,
  referenceArm,
  referenceBody,
  referenceFoot,
  trackProfileFeet,
} from './walk-reference.ts';

const SKIN = 0xff628cc7;
const SHIRT = 0xffc04020;
const TROUSERS = 0xff404040;

/** Somebody in a shirt who faces the viewer, with free arms. */
const FIGURE = boxes(
  [SKIN, 86, 20, 20, 33],
  [SHIRT, 80, 53, 32, 60],
  [SKIN, 70, 56, 8, 58],
  [SKIN, 114, 56, 8, 58],
  [TROUSERS, 80, 113, 32, 10],
  [TROUSERS, 82, 123, 12, 60],
  [TROUSERS, 98, 123, 12, 60],
);
const still = { pose: 'idle', sit: 0, motionMs: 0 } as const;

test('a figure that was cut apart is whole again while it stands', () => {
  const easel = new Easel();
  const rig = finished(nativePieces(FIGURE, FIGURE, 'south'));
  expect(rig.parts.la.pixels.length && rig.parts.ra.pixels.length).toBeGreaterThan(100);
  expect(paintNativePieces(easel, rig, still).sourceExact).toBe(true);
  // Gives the size and the number of filled pixels. The easel can still be drawn on afterwards,
  // which the comparison below needs.
  const finish = (): number[] => {
    const { width, height, pixels } = easel.finish();
    return [width, height, pixels.filter(Boolean).length];
  };
  const shown = finish();
  // The uncut figure goes over the assembled one. It would fill any hole and raise the count, so
  // equal numbers mean that the parts left none.
  easel.draw(pieceOf(FIGURE), STILL, { part: 3 });
  expect(shown).toEqual(finish());
});

test('when the arms move, the trunk behind them has no holes, and no stray specks', () => {
  const crossing: Box = [90, 80, 12, 10];
  const worn = boxes([SHIRT, 80, 56, 32, 62], [SKIN, ...crossing]);
  // The two lines beside the trunk differ by one pixel in length: the one of 19 at x 60 must
  // vanish as a speck, and the one of 20 at x 130 must stay.
  const cut = boxes([SHIRT, 80, 56, 32, 62], [0, ...crossing], [SHIRT, 60, 80, 1, 19], [SHIRT, 130, 80, 1, 20]);
  const hint = boxes([TROUSERS, 70, 50, 60, 80], [SKIN, ...crossing]);
  const at = (socket: Layer, x: number, y: number): number => socket.pixels[y * FRAME + x]!;
  const socket = torsoUnderlap(cut, worn, hint, [boxes([SKIN, ...crossing])]);
  // The point (96, 85) lies in the hole. It must get the colour of the shirt, not the skin that
  // crossed it, nor the colour that surrounds it in the hint.
  expect([at(socket, 96, 85), at(socket, 60, 85), at(socket, 130, 85)]).toEqual([SHIRT, 0, SHIRT]);
});

test('a hidden far arm is the near one turned about, in the shadow', () => {
  const near = boxes([SKIN, 74, 57, 8, 66]);
  const parts = { body: boxes([SHIRT, 70, 50, 50, 70]), la: near, ra: blank() };
  const models = { la: prepareNativeArm(near, [78, 57]), ra: prepareNativeArm(blank(), [96, 192]) };
  const rebuilt = (direction: Direction) => rebuiltArms(near, near, parts, models, direction, false);
  const { models: arms, body, owned } = rebuilt('south-east');
  // The far shoulder mirrors the near one across a width of 192, so 78 becomes 114.
  expect([arms.la.S[0], arms.ra.S[0]]).toEqual([78, 192 - 78]);
  // The far arm lies around x 114, so 113 is on it. The lowest byte of the skin colour, 0xc7 or
  // 199, is darkened to 175.
  expect(owned![1].pixels[90 * FRAME + 113]! & 255).toBe(Math.round(0xc7 * 0.88));
  // The near arm covers this point, so the returned body must be empty there.
  expect(body!.pixels[90 * FRAME + 78]).toBe(0);
  expect(rebuilt('south').body).toBeUndefined();
});

/** A body made of boxes, with a different colour for each part. */
function dummy(direction: Direction) {
  const [body, l, r] = [0xff0000ff, 0xff00ff00, 0xffff0000];
  // The pieces overlap around the joints: the upper arm covers y 58 to 87, the forearm 80 to 107
  // and the hand 104 to 113, with the elbow at 84 and the wrist at 108.
  const arm = (color: number, x: number): [Layer, Layer, Layer] => [
    boxes([color, x, 58, 8, 30]),
    boxes([color, x, 80, 8, 28]),
    boxes([color, x, 104, 8, 10]),
  ];
  const leg: [Layer, Layer, Layer] = [
    boxes([TROUSERS, 90, 115, 10, 36]),
    boxes([TROUSERS, 90, 145, 10, 32]),
    boxes([TROUSERS, 90, 173, 12, 12]),
  ];
  // Lays each layer over those before it, starting with an empty frame.
  const whole = (layers: readonly Layer[]): Layer => layers.reduce((under, layer) => lay(under, layer), blank());
  const armParts: Record<ArmKey, [Layer, Layer, Layer]> = { la: arm(l, 78), ra: arm(r, 106) };
  // Joints lie in the middle of an arm 8 pixels wide, so the arm at x 78 gets 82 and the one at
  // 106 gets 110.
  const joints = (x: number) => ({ S: [x, 58], E: [x, 84], H: [x, 108] }) as const;
  return nativePieces(FIGURE, FIGURE, direction, 175, {
    generated: true,
    body: boxes([body, 76, 20, 40, 103]),
    arms: { la: whole(armParts.la), ra: whole(armParts.ra) },
    armParts,
    armBindings: { la: joints(82), ra: joints(110) },
    legParts: { ll: whole(leg), rl: whole(leg) },
    legSegments: { ll: leg, rl: leg },
  });
}

const BLADE = 0xff00ffff;

/** Which parts are visible of a figure with an upright blade in the right hand. */
function armed(direction: Direction, hand: Vec2) {
  const easel = new Easel();
  const rig = finished(dummy(direction));
  // This projection leaves the blade as it is, and the pivot near its lower end goes to the grip.
  // Painting overwrites `projection`, so each call builds its own record.
  paintNativePieces(easel, rig, still, {
    type: 'crowbar',
    image: pieceOf(boxes([BLADE, 94, 90, 4, 24])),
    pivot: [96, 112],
    tip: [96, 90],
    angle: 0,
    projection: { a: 1, b: 0 },
    gripSide: 'r',
    twoHand: false,
    generatedPose: true,
    arms: { l: { H: [96, 100] }, r: { H: hand } },
  });
  // The blade is in `r`, so this picks the colour of the part that armView assigns to `l`, the
  // free arm.
  const near = rig.armView.l === 'la' ? 0xff00ff00 : 0xffff0000;
  return { pixels: easel.finish().pixels, near };
}

/** Seen from the front, things are held before the chest. From behind the trunk hides them, but not a free arm. */
test.each([
  ['south', { held: true, free: true }],
  ['north', { held: false, free: true }],
  ['north-east', { held: false, free: true }],
] as const)('who faces %s shows what they hold: %o', (direction, expected) => {
  // The hand is in the middle of the trunk, which covers x 76 to 115 and y 20 to 122. From behind,
  // the trunk is therefore in front of the blade.
  const { pixels, near } = armed(direction, [96, 96]);
  expect({ held: pixels.includes(BLADE), free: pixels.includes(near) }).toEqual(expected);
});

test.each([
  ['crowbar', 'heavy', false],
  ['gear-mallHammer', 'heavy', true],
  ['gear-runwaySpear', 'spear', true],
  ['restoredPistol', 'pistol', false],
  ['gear-canalCrossbow', 'crossbow', true],
])('seen from behind, nobody fights with %s without arms, or without what they hold', (id, family, expansion) => {
  const image = pieceOf(boxes([BLADE, 94, 70, 4, 44]));
  const held = { id, family, expansion, image, pivot: [96, 112], tip: [96, 70], twoHand: true, contact: 0.5 };
  // Sixteen moments from 0 to 600 ms are painted for each direction, since a part may vanish in
  // the middle of a movement only.
  for (const direction of ['north-east', 'north', 'north-west'] as const)
    for (let attackMs = 0; attackMs < 640; attackMs += 40) {
      const easel = new Easel();
      const rig = finished(dummy(direction));
      const state = { ...still, attackMs };
      const weapon = { ...held, endOn: direction === 'north' ? held : undefined } as unknown as GeneratedWeapon;
      paintNativePieces(easel, rig, state, generatedWeaponPose(rig, weapon, state));
      const { pixels } = easel.finish();
      const seen = [BLADE, 0xff00ff00, 0xffff0000].map((color) => pixels.filter((pixel) => pixel === color).length);
      // The smallest of the three counts decides, so the blade and both arms must each show at
      // least 5 pixels. The message names the moment that failed.
      expect(Math.min(...seen), `${direction}, ${attackMs} ms`).toBeGreaterThan(4);
    }
});

test('a blade that lies along the arm that holds it is seen, but for what the fist covers', () => {
  // The hand hangs straight below the shoulder at x 110. The blade is 4 pixels wide and the arm 8,
  // so an arm drawn after the blade would cover it.
  const { pixels } = armed('south', [110, 108]);
  expect(pixels.filter((color) => color === BLADE).length).toBeGreaterThan(10);
});

test('sitting begins where standing ends, and a folded thigh stays in sight', () => {
  const leg = { S: [106, 118], E: [106, 148], H: [106, 174] } as const;
  expect(seatedLegPose(leg, 'r', 'south', 0)).toEqual({ ...leg, turn: 0 });
  // The hip sinks from y 118 to 164, and the knee goes 14 pixels to the side of it, though both
  // are at x 106 while standing.
  const { S, E } = seatedLegPose(leg, 'r', 'north-west', 2, true);
  expect([S[1], E[0] - S[0]]).toEqual([164, 14]);
});

test('feet are found where they touch, and each keeps its way while the light changes', () => {
  // One block stands for two feet that touch. Its left half, x 88 to 97, has its middle at 92.5,
  // the right half at 102.5, and its lowest row is 170 + 15 - 1 = 184.
  const together = footMarkers(boxes([SKIN, 88, 170, 20, 15]), false);
  expect(together.map(({ x, y }) => [x, y])).toEqual([
    [92.5, 184],
    [102.5, 184],
  ]);
  // Where no foot can be found, a fixed place is given instead.
  expect(footMarkers(blank(), false)[0]).toEqual({ x: 90, y: 184, knee: 90 });
  const foot = (x: number) => ({ x, y: 184, knee: x });
  const walk = Array.from({ length: 8 }, (_, i) => {
    // The offsets run 0, 21, 30, 21, 0 and then through the same negative values, so the feet pass
    // each other at x 96.
    const far = Math.round(30 * Math.sin((i / 8) * 2 * Math.PI));
    return [foot(96 + far), foot(96 - far)] as const;
  });
  // Only frame 2, the widest step, is swapped: 66 and 126 instead of 126 and 66. The frames beside
  // it have the first foot at 117, which shows the swap.
  const mistaken = walk.map(([l, r], i) => (i === 2 ? ([r, l] as const) : ([l, r] as const)));
  expect(trackProfileFeet(mistaken)).toEqual(walk);
});

test('a walk tells how far feet, hands and head are from where they rest', () => {
  const foot = (x: number, y: number) => ({ x, y, knee: x });
  // Each pair holds left before right. Frame 1 equals the rest position, so the offsets expected
  // below all stem from frame 0.
  const reference = {
    direction: 'south',
    profile: false,
    idle: [foot(90, 184), foot(103, 184)],
    frames: [
      [foot(80, 186), foot(103, 180)],
      [foot(90, 184), foot(103, 184)],
    ],
    idleArms: [
      { x: 75, y: 111 },
      { x: 117, y: 111 },
    ],
    arms: [
      [
        { x: 65, y: 101 },
        { x: 117, y: 111 },
      ],
      [
        { x: 75, y: 111 },
        { x: 117, y: 111 },
      ],
    ],
    idleBody: { x: 96, y: 10 },
    body: [
      { x: 96, y: 20 },
      { x: 96, y: 10 },
    ],
    duration: 800,
  } as const;
  // A time before 0 gives frame 0: 80 - 90 = -10 and 186 - 184 = 2.
  expect(referenceFoot(reference, -5, 'l', 1)).toMatchObject({ dx: -10, dy: 2, lift: 0, planted: true });
  // Lift counts from the lower foot of the same frame, 186 - 180 = 6, though this foot is only 4
  // above its rest. With a blend of 0 it stays planted.
  expect(referenceFoot(reference, 0, 'r', 1)).toMatchObject({ dx: 0, lift: 6, planted: false });
  expect(referenceFoot(reference, 0, 'r', 0)).toMatchObject({ lift: 0, planted: true });
  // Two frames in 800 ms last 400 each, so 200 ms is halfway between an arm offset of -10 and 0.
  // Of the 10 pixels that the head sinks, 3 remain.
  expect([referenceArm(reference, 200, 0, 1), referenceBody(reference, 0, 1)]).toEqual([
    { dx: -5, dy: -5 },
    { x: 0, y: 3 },
  ]);
});

test('a walk that could not be fetched is asked for again', async () => {
  let requests = 0;
  const assets = {
    json: () => Promise.reject(new Error(`offline ${++requests}`)),
    sheet: () => Promise.resolve(blank()),
  };
  const ask = () => nativeWalkReference(assets, 'male-02', 'south');
  // Both calls must share one request. If each made its own, the count would be 2 here, and the
  // next call would fail with 'offline 3'.
  await expect(Promise.all([ask(), ask()])).rejects.toThrow('offline 1');
  await expect(ask()).rejects.toThrow('offline 2');
});

test('of what is held, only what no body hides is seen', () => {
  const easel = new Easel();
  easel.draw(pieceOf(boxes([SKIN, 96, 100, 40, 4])), STILL, { part: PART.held });
  easel.draw(pieceOf(boxes([SHIRT, 80, 60, 32, 60])), STILL, { part: PART.body });
  // The body covers the bar up to x 111, so 24 by 4 pixels remain from (112, 100). At half scale,
  // counted from (96, 184), that is 12 by 2 at (8, -42).
  expect(easel.seen(PART.held).box).toEqual([8, -42, 12, 2]);
});

test.each([
  ['south-east', 'fish', 0],
  ['south-west', 'fish', 300],
  ['south-east', 'reel', 0],
  ['south-west', 'reel', 900],
] as const)('facing %s, the rod ends where its line begins (%s, %d ms)', (direction, special, motionMs) => {
  const easel = new Easel();
  const posture = postureOf({ ...still, special, motionMs }, direction)!;
  const [x, y] = paintSettled(easel, finished(dummy(direction)), posture).heldTip!;
  const { width, pixels, footX, footY } = easel.finish();
  // The finished picture has half the scale and counts from the foot point (96, 184), so a tip 20
  // pixels to the right of it is 10 columns beyond `footX`.
  const [column, row] = [footX + Math.floor((x - 96) / 2), footY + Math.floor((y - 184) / 2)];
  const isRod = (at: number): boolean => (pixels[row * width + at] ?? 0) === 0xff5cb2e0;
  const outward = direction === 'south-east' ? 1 : -1;
  // The rod must reach the column of the tip or the one just before it, and must have ended two
  // columns further out.
  expect([isRod(column) || isRod(column - outward), isRod(column + 2 * outward)]).toEqual([true, false]);
});
