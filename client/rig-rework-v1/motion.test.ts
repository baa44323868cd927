import { expect, test } from 'vitest';
import type { Direction } from '../renderer/directions.ts';
import { solveRigArm, walkingFreeArm } from './arms.ts';
import { RIG_DIRECTIONS } from './cells.ts';
import { distance } from './curve.ts';
import { Easel, type Piece } from './easel.ts';
import { FootContacts } from './footsteps.ts';
import { gaitFoot, solveGaitLeg } from './legs.ts';
import { Locomotion } from './locomotion.ts';
import { generatedUnarmedPose, generatedWeaponPose, type HeldWeapon } from './weapon-pose.ts';

const leg = { S: [96, 118], E: [96, 148], H: [96, 174] } as const;
const arms = {
  l: { S: [76, 60], E: [76, 86], H: [73, 109] },
  r: { S: [116, 60], E: [116, 86], H: [119, 109] },
} as const;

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
  expect(solveRigArm('east', arms.r, [140, 80], 1).H).toEqual([140, 80]);
  const stretched = solveRigArm('east', arms.r, [300, 60], 1);
  expect(stretched.H[0]).toBeCloseTo(116 + distance(arms.r.S, arms.r.E) + distance(arms.r.E, arms.r.H));
  expect(walkingFreeArm(arms.l, 1, 'l', 'south', 0)).toEqual(arms.l);
});

const weapon = (id: string, family: string, more: Partial<HeldWeapon> = {}): HeldWeapon => ({
  id,
  family,
  twoHand: false,
  expansion: false,
  contact: 0.5,
  tip: [0, -40],
  ...more,
});
const standing = { pose: 'idle', sit: 0, motionMs: 0 } as const;

test.each<[string, HeldWeapon, Direction, number | undefined, readonly [number, number]]>([
  ['rests before the chest in both hands', weapon('crowbar', 'heavy', { twoHand: true }), 'east', undefined, [110, 91]],
  [
    'rests the other way round for the katana',
    weapon('sakuraKatana', 'sword', { twoHand: true }),
    'south',
    undefined,
    [90, 91],
  ],
  ['hangs in one hand', weapon('khomFaek', 'club'), 'south', undefined, [119, 104]],
  ['is raised over the shoulder', weapon('crowbar', 'heavy', { twoHand: true }), 'east', 0.28, [106, 52]],
  ['comes down in front', weapon('crowbar', 'heavy', { twoHand: true }), 'east', 0.55, [140, 84]],
])('a weapon %s', (_, held, direction, t, grip) => {
  const pose = generatedWeaponPose(held, arms, direction, {
    ...standing,
    ...(t !== undefined && { attackMs: t * 640 }),
  });
  expect(pose.hands[pose.gripSide]).toEqual(grip.map((part) => expect.closeTo(part)));
});

test('a punch begins and ends with free arms and stretches out between', () => {
  const at = (t: number) => generatedUnarmedPose(arms, 'east', { ...standing, attackMs: t * 640 });
  expect([at(0), at(1)]).toEqual([undefined, undefined]);
  expect(at(0.6)!.hands.l[0]).toBeCloseTo(76 + 46);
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

const rod = (color: number): Piece => {
  const pixels = new Uint32Array(20 * 44);
  for (let y = 8; y < 33; y++) pixels.fill(color, y * 20 + 8, y * 20 + 12);
  return { width: 20, height: 44, jointX: 10, jointY: 8, pixels };
};

test('a bent limb stays in one piece, with an unbroken line around it', () => {
  const easel = new Easel();
  easel.limb(rod(0xff0000ff), { S: [60, 60], E: [72, 62], H: [70, 74] }, [13, 12], 1);
  const { width, height, pixels } = easel.finish();
  const isRed = (i: number): boolean => pixels[i] === 0xff0000ff;
  let found = 0;
  for (let y = 1; y < height - 1; y++)
    for (let x = 1; x < width - 1; x++) {
      const i = y * width + x;
      if (!isRed(i)) continue;
      found++;
      for (const beside of [i - 1, i + 1, i - width, i + width]) expect(pixels[beside]).not.toBe(0);
    }
  expect(found).toBeGreaterThan(80);
  expect(easel.finish().pixels.some(Boolean)).toBe(false);
});
