import { expect, test } from 'vitest';
import { notingCanvas } from '../characters/art.fixture.ts';
import type { Direction } from '../renderer/directions.ts';
import { distance } from '../pixels/curve.ts';
import { RIG_DIRECTIONS } from '../renderer/facing.ts';
import { FootContacts } from './footsteps.ts';
import { generatedUnarmedPose } from './held/unarmed-pose.ts';
import { generatedWeaponPose } from './held/weapon-pose.ts';
import type { KitRequest } from './kit/part-kit-build.ts';
import { Locomotion } from './locomotion.ts';
import { solveRigArm, walkingFreeArm } from './native/arm-pose.ts';
import { armLayout } from './native/arm-view.ts';
import { Easel } from './native/easel.ts';
import { gaitFoot, solveGaitLeg } from './native/gait.ts';
import { holdArms } from './native/held-arms.ts';
import type { GeneratedWeapon, NativeArmModel, NativeRig } from './native/model.ts';
import type { Piece } from './native/piece.ts';
import { paintPixelLimb } from './native/pixel-limb.ts';
import { STILL } from '../pixels/affine.ts';
import type { PosableKit } from './posing/paint-kit.ts';
import type { RigFrames } from './rig-frames.ts';
import { RigKit } from './rig-kit.ts';

const leg = { S: [96, 118], E: [96, 148], H: [96, 174] } as const;
const arms = {
  l: { S: [76, 60], E: [76, 86], H: [73, 109], generated: true },
  r: { S: [116, 60], E: [116, 86], H: [119, 109], generated: true },
} as const;
const rigTo = (direction: Direction): NativeRig =>
  ({
    direction,
    generated: true,
    armView: armLayout(direction),
    armModels: { la: arms.l, ra: arms.r },
  }) as unknown as NativeRig;

test('legs never come off, whatever the step', () => {
  for (const direction of RIG_DIRECTIONS)
    for (let phase = 0; phase < 6.28; phase += 0.2)
      for (const side of ['l', 'r'] as const) {
        const { S, E, H } = solveGaitLeg(leg, gaitFoot(phase, side, 1, direction, 56));
        expect(distance(S, H)).toBeLessThanOrEqual(56);
        expect(distance(S, E) + distance(E, H)).toBeLessThanOrEqual(57);
      }
});

test('one foot carries while the other swings, and both while nobody walks', () => {
  expect(['l', 'r'].map((side) => gaitFoot(0.5, side as 'l', 1, 'east').planted)).toEqual([false, true]);
  expect(['l', 'r'].map((side) => gaitFoot(0.5, side as 'l', 0, 'east').planted)).toEqual([true, true]);
});

test('an arm reaches its goal or points at it', () => {
  expect(solveRigArm(rigTo('east'), arms.r, [140, 80], 1).H).toEqual([140, 80]);
  const stretched = solveRigArm(rigTo('east'), arms.r, [300, 60], 1);
  expect(stretched.H[0]).toBeCloseTo(116 + distance(arms.r.S, arms.r.E) + distance(arms.r.E, arms.r.H));
  expect(walkingFreeArm(arms.l, 1, 'l', 'south', 0)).toEqual({ S: [76, 60], E: [76, 86], H: [73, 109] });
});

const weapon = (id: string, family: string, more: Partial<GeneratedWeapon> = {}): GeneratedWeapon =>
  ({
    id,
    family,
    twoHand: false,
    expansion: false,
    contact: 0.5,
    pivot: [96, 112],
    tip: [96, 72],
    ...more,
  }) as GeneratedWeapon;
const standing = { pose: 'idle', sit: 0, motionMs: 0 } as const;

test.each<[string, GeneratedWeapon, Direction, number | undefined, readonly [number, number]]>([
  ['rests before the chest in both hands', weapon('crowbar', 'heavy', { twoHand: true }), 'east', undefined, [110, 91]],
  [
    'rests the other way round for the katana',
    weapon('sakuraKatana', 'sword', { twoHand: true }),
    'south',
    undefined,
    [90, 91],
  ],
  ['hangs in one hand', weapon('khomFaek', 'club'), 'south', undefined, [119, 104]],
  ['is lifted ahead of the face', weapon('crowbar', 'heavy', { twoHand: true }), 'east', 0.28, [142, 68]],
  ['is lifted there in one hand, too', weapon('khomFaek', 'club'), 'east', 0.32, [149, 78]],
  [
    'of the outer districts is lifted there, too',
    weapon('gear-mallHammer', 'heavy', { expansion: true }),
    'east',
    0.28,
    [144, 68],
  ],
  ['comes down in front', weapon('crowbar', 'heavy', { twoHand: true }), 'east', 0.55, [140, 84]],
])('a weapon %s', (_, held, direction, t, grip) => {
  const pose = generatedWeaponPose(rigTo(direction), held, {
    ...standing,
    ...(t !== undefined && { attackMs: t * 640 }),
  });
  expect(pose.arms[pose.gripSide].H).toEqual(grip.map((part) => expect.closeTo(part)));
});

test('seen from half behind, whoever holds something in one hand has an elbow on that side', () => {
  /** Seen from behind, arms are on the other side of the picture. */
  const rig = { ...rigTo('north-east'), armModels: { la: arms.r, ra: arms.l } } as unknown as NativeRig;
  for (const held of [weapon('khomFaek', 'club'), weapon('weapon-campusKnuckle', 'knuckle', { expansion: true })])
    for (const attackMs of [undefined, 60, 200, 320, 480]) {
      const state = { ...standing, attackMs };
      const pose = generatedWeaponPose(rig, held, state);
      const { S, E } = holdArms(rig, state, pose, { phase: 0, blend: 0 }).arms[pose.gripSide];
      expect(Math.min(S[0], E![0]), `${held.id}, ${attackMs} ms`).toBeGreaterThan(106);
    }
});

test('a punch begins and ends with free arms and stretches out between', () => {
  const at = (t: number) => generatedUnarmedPose(rigTo('east'), { ...standing, attackMs: t * 640 });
  expect([at(0), at(1)]).toEqual([undefined, undefined]);
  expect(at(0.6)!.arms.l.H[0]).toBeCloseTo(76 + 46);
});

test('legs set off, keep their stride through a pause and come to rest', () => {
  const legs = new Locomotion();
  legs.sample('a', true, 0);
  legs.sample('a', true, 60);
  expect(legs.sample('a', true, 120)).toEqual({ motionMs: 120, walkBlend: 0.5, pose: 'walk' });
  expect(legs.sample('a', true, 5120).motionMs).toBe(184);
  for (let now = 5180; now < 5500; now += 60) legs.sample('a', false, now);
  expect(legs.sample('a', false, 5500)).toEqual({ motionMs: 184, walkBlend: 0, pose: 'idle' });
});

test.each([undefined, 'heal', 'eat', 'reload'] as const)(
  'two steps are drawn in twenty poses, and in five while drawing is slow, busy with %s',
  (special) => {
    const request = { skinId: 'male-02', choices: {}, direction: 'south' } as KitRequest;
    const posesDrawn = (isSlow: boolean): number => {
      const poses = new Set<string>();
      const take = (name: string): object => (poses.add(name), { image: {}, meta: { sourceHeight: 175 } });
      const kit = new RigKit(request, {} as PosableKit, { take, isSlow } as unknown as RigFrames);
      for (let motionMs = 0; motionMs < 800; motionMs += 10)
        kit.paint(notingCanvas().ctx, 0, 0, 90, { pose: 'walk', sit: 0, motionMs, special }, 1);
      return poses.size;
    };
    expect([posesDrawn(false), posesDrawn(true)]).toEqual([20, 5]);
  },
);

test('a foot is heard once when it comes down', () => {
  const steps = new FootContacts();
  const at = (time: number, planted: boolean) => steps.sample('a', [{ side: 'l', planted }], time, true);
  expect([at(0, false), at(40, true), at(80, true), at(120, false), at(10, true), at(300, true)]).toEqual([
    [],
    ['l'],
    [],
    [],
    [],
    [],
  ]);
});

/** An arm without a hand, four pixels thick. */
const rod = (color: number): NativeArmModel => {
  const bone = (top: number, height: number): Piece => ({
    box: [94, top, 8, height],
    pixels: new Uint32Array(8 * height).fill(color),
  });
  const [S, E, H] = [
    [98, 58],
    [98, 84],
    [98, 108],
  ] as const;
  return { S, E, H, layers: [bone(55, 33), bone(81, 28), bone(0, 0)], generated: true } as unknown as NativeArmModel;
};

test.each([
  ['raised', { S: [80, 80], E: [104, 84], H: [100, 108] }],
  ['folded sharply', { S: [80, 80], E: [104, 84], H: [82, 92] }],
] as const)('a limb that is %s stays in one piece, with an unbroken line around it', (_, pose) => {
  const easel = new Easel();
  paintPixelLimb(easel, rod(0xff0000ff), pose, STILL, { part: 4 });
  const { width, pixels } = easel.finish();
  const red = new Set(Array.from(pixels.keys()).filter((i) => pixels[i] === 0xff0000ff));
  expect(red.size).toBeGreaterThan(80);
  const reached = [red.values().next().value!];
  const seen = new Set(reached);
  for (const i of reached)
    for (const beside of [i - 1, i + 1, i - width, i + width]) {
      expect(pixels[beside]).not.toBe(0);
      if (!red.has(beside) || seen.has(beside)) continue;
      seen.add(beside);
      reached.push(beside);
    }
  expect(seen.size).toBe(red.size);
  expect(easel.finish().pixels.some(Boolean)).toBe(false);
});
