/*
 * Checks the geometry of poses as plain numbers, without painting anybody. Most cases build a look
 * with `holding`, override a few fields of `still`, and pass both to `kitPose`; for views other
 * than the front, `projectPose` then turns the result into arms and a weapon projection on the
 * screen. The cases about eating call `busyHands` or `eating` instead, with a made-up rig.
 * Coordinates are pixels with y growing downwards, so a smaller y is higher, and 96 is the middle
 * of the figure.
 */
import { expect, test } from 'vitest';
import { distance, type Vec2 } from '../../pixels/curve.ts';
import { expansionMotion } from '../equipment/expansion-motion.ts';
import { FACINGS, RIG_DIRECTIONS, rigProjection } from '../../renderer/facing.ts';
import { groundStep } from '../fitting/grounded-walk.ts';
import { katanaSwing } from '../fitting/katana-swing.ts';
import { crowbarAuraHead } from '../fitting/weapon-aura-anchor.ts';
import { boxes } from '../../pixels/layer.fixture.ts';
import { eating, PLATE } from '../native/eating.ts';
import type { NativeRig } from '../native/model.ts';
import type { RigPoseState } from '../policy.ts';
import { ROUND_MS } from '../timing.ts';
import { busyHands } from './busy-hands.ts';
import { projectPose } from './facing-painter.ts';
import { kitPose, type PosedLook } from './kit-pose.ts';

/**
 * `more` is spread last, so a case can replace even the grip.
 */
const holding = (weapon: string, more: Partial<PosedLook> = {}): PosedLook => ({ weapon, grip: [117, 111], ...more });
/**
 * Without `attackMs` nothing is being attacked; cases that strike add it to a copy.
 */
const still: RigPoseState = { pose: 'idle', sit: 0, motionMs: 0 };
/**
 * One digit for `closeTo` means that each coordinate may be off by less than 0.05.
 */
const near = (point: readonly number[]): unknown[] => point.map((part) => expect.closeTo(part, 1));

// The times sit at the edges of phases. At 243 ms the crowbar has all but reached its top: y 43
// and force 1 add the whole offset [15, 5] to [96, 43], which gives [111, 48]. The bat's wind-up
// ends at 0.4 of the attack, so 257 ms still shows that position but already the name of the next
// stage. At 639 ms the pistol is in its last phase, while at 640 ms the crowbar is back at rest.
test.each<[string, PosedLook, number | undefined, string, Vec2, number]>([
  ['a crowbar at rest', holding('crowbar'), undefined, 'ถือ', [96, 100], -0.7],
  ['a crowbar beside the face', holding('crowbar'), 243, 'ง้าง', [111, 48], -2],
  ['a crowbar after the blow', holding('crowbar'), 640, 'ถือ', [96, 100], -0.7],
  ['a bat at the shoulder', holding('nailedBat'), undefined, 'ถือไม้ข้างไหล่', [121, 77], Math.PI + 0.3],
  ['a bat about to strike', holding('nailedBat'), 257, 'ฟาดขวาง', [125, 65], Math.PI - 0.65],
  ['a pistol that fires', holding('restoredPistol'), 130, 'ยิง', [113, 86], 2.304],
  ['a pistol that is lowered', holding('restoredPistol'), 639, 'คืนแนวเล็ง', [110, 95], 2.304],
  ['a katana in mid-cut', holding('sakuraKatana', { guard: [0, -1] }), 345, 'ส่งแรงต่อ', [86, 103], -0.65],
])('%s', (_, look, attackMs, stage, center, angle) => {
  const pose = kitPose(look, { ...still, attackMs }, 'south');
  expect([pose.stage, pose.center, pose.angle]).toEqual([stage, near(center), expect.closeTo(angle, 1)]);
});

test('a shot is seen for a moment, and nobody strikes while they sit', () => {
  const pistol = holding('restoredPistol');
  // Aiming takes 130 ms and the flash less than 65 ms after it, so 194 is the last of these times
  // with a shot and 196 is too late.
  const shotAt = (attackMs: number) => kitPose(pistol, { ...still, attackMs }, 'south').shot;
  expect([100, 130, 194, 196].map(shotAt)).toEqual([false, true, true, false]);
  // At 140 ms a standing figure would be firing, so only sitting can explain the result.
  const seated = kitPose(pistol, { ...still, pose: 'sit', sit: 1, attackMs: 140 }, 'south');
  expect([seated.shot, seated.armed, seated.arms[0].H]).toEqual([false, false, [82, 113]]);
});

// At phase 0 both feet carry; by 0.6 π the right one has left the ground.
test('one foot carries while the other swings ahead', () => {
  expect([groundStep(0, 'l', true), groundStep(0, 'r', true)]).toEqual([
    { travel: 8, lift: 0, planted: true },
    { travel: expect.closeTo(-4.31), lift: 0, planted: true },
  ]);
  expect(groundStep(Math.PI * 0.6, 'r', true).planted).toBe(false);
  const walks = kitPose(holding(''), { ...still, pose: 'walk', motionMs: 240 }, 'south');
  expect(walks.legs.map(({ step }) => step.planted)).toEqual([true, false]);
});

test('a blade comes back to its guard', () => {
  const guard = [0.6, -0.8] as const;
  // `weaponSwing` passes -1 when there is no attack, so the blade has to be back in its resting
  // position by 620 ms, or it would jump when the attack ends.
  expect(katanaSwing(620, guard)).toEqual(katanaSwing(-1, guard));
  expect(katanaSwing(-1, guard).forward).toBe(guard);
});

test('a crowbar glows at the end behind the hand', () => {
  // The bar covers x 60 to 129. With the tip at 60 and the hand at 117, the end behind the hand is
  // 129. An empty picture has no end, and the grip is the answer.
  const bar = boxes([1 << 31, 60, 110, 70, 2]);
  expect(crowbarAuraHead(bar, [117, 111], [60, 111])[0]).toBe(129);
  expect(crowbarAuraHead(boxes(), [117, 111], [60, 111])).toEqual([117, 111]);
});

test('heavy things go up slowly and down at once', () => {
  // The hammer needs 243.2 ms to rise from 103 to 70, but only 128 ms to come down again.
  const heights = [0, 243.2, 371.2].map((elapsed) => expansionMotion('gear-mallHammer', elapsed, true)!.center[1]);
  expect(heights).toEqual(near([103, 70, 103]));
  // Without a motion of its own, the crowbar is left to the rules in `weaponSwing` and
  // `isTwoHanded`.
  expect(expansionMotion('crowbar', 0, true)).toBeUndefined();
});

test('from every side both hands stay on a weapon, as far as arms reach', () => {
  for (const direction of RIG_DIRECTIONS.slice(1))
    for (const attackMs of [0, 200, 320, 500]) {
      const pose = kitPose(holding('gear-runwaySpear'), { ...still, attackMs }, direction);
      const { projectedArms, propProjection } = projectPose(pose, direction);
      for (const { S, H } of projectedArms) expect(distance(S, H)).toBeLessThan(58);
      // The second arm must end exactly at the grip; the first is only held to the limit of its
      // reach.
      expect(distance(projectedArms[1]!.H, propProjection.grip)).toBeCloseTo(0);
    }
});

test('from every side both hands hold a crowbar, its head away from the body', () => {
  for (const direction of RIG_DIRECTIONS.slice(1)) {
    const pose = kitPose(holding('crowbar'), still, direction);
    const { projectedArms, propProjection, propAngle } = projectPose(pose, direction);
    const { grip, a, b } = propProjection;
    // The direction of the bar on the screen: its angle as a unit vector, put through the
    // projection. With a = 1 and b = 0 it would stay (cos, sin).
    const [x, y] = [a * Math.cos(propAngle), b * Math.cos(propAngle) + Math.sin(propAngle)];
    for (const { H } of projectedArms) {
      // The cross product divided by the length is the distance of the hand from the line of the
      // bar, so a hand may be anywhere along it.
      const beside = ((H[0] - grip[0]) * y - (H[1] - grip[1]) * x) / Math.hypot(x, y);
      expect(Math.abs(beside), direction).toBeLessThan(2);
    }
    // Views whose `forward` is 0 face neither left nor right, so there is no sign to compare.
    if (FACINGS[direction].forward) expect(Math.sign(x), direction).toBe(Math.sign(FACINGS[direction].forward));
  }
});

test('from half behind, an arm hangs at either side of the back', () => {
  for (const direction of ['north-east', 'north-west'] as const)
    for (const weapon of ['crowbar', 'gear-mallHammer', '']) {
      const { projectedArms } = projectPose(kitPose(holding(weapon), still, direction), direction);
      // Sorted by x, because the order of the arms needn't match their order on the screen. Each
      // shoulder must be more than 6 pixels from the middle at 96.
      const [left, right] = projectedArms.map(({ S }) => S[0]).sort((a, b) => a - b);
      expect([left! < 90, right! > 102], `${direction}, ${weapon}`).toEqual([true, true]);
    }
});

test('seen from the side, the spoon goes into the bowl from above', () => {
  for (const direction of ['east', 'west'] as const) {
    const arm = { S: [96, 58], E: [96, 85], H: [96, 108] };
    // The cast hides that the rig has just these three fields; anything else that `busyHands` came
    // to read would be undefined here.
    const rig = { direction, armModels: { la: arm, ra: arm }, generated: true } as unknown as NativeRig;
    const { l, r } = busyHands(rig, { ...still, special: 'eat' }).arms;
    expect(Math.abs(l.H[0] - r.H[0]), direction).toBeLessThan(12);
  }
});

test('at a table the spoon never disappears in the fist', () => {
  const view = rigProjection('south-west');
  // Steps through a full circle, as the spoon could point at the viewer at any moment of it.
  for (let turn = 0; turn < 2 * Math.PI; turn += 0.1) {
    const { hands, held } = eating(PLATE, turn, 'south-west');
    // `beside` is counted from the middle towards smaller x, and `ahead` is depth, which the view
    // turns into a shift on the screen.
    const fist = view.point([96 - hands.l.beside, hands.l.y], hands.l.ahead);
    const [, , width, height] = held({ l: fist, r: fist }, view).box;
    expect(Math.max(width, height), `${turn}`).toBeGreaterThan(9);
  }
});

test('from every side whoever eats brings a spoon to the mouth, with no arm across the chest', () => {
  const arm = (x: number) => ({ S: [x, 58], E: [x, 85], H: [x, 108] });
  const armModels = { la: arm(79), ra: arm(113) };
  for (const direction of RIG_DIRECTIONS) {
    const rig = { direction, armModels, generated: true } as unknown as NativeRig;
    // Half a round is the moment at which the spoon is expected at the mouth.
    const { arms, inHands } = busyHands(rig, { ...still, special: 'eat', motionMs: ROUND_MS / 2 });
    const mouth = rigProjection(direction).point([96, 46], 9);
    expect(Math.abs(inHands!.box[1] - mouth[1]), direction).toBeLessThan(6);
    // Whichever hand is higher counts as the eating one, so the case doesn't depend on the side
    // used in each direction.
    const raised = arms.l.H[1] < arms.r.H[1] ? arms.l : arms.r;
    expect(distance(raised.H, mouth), direction).toBeLessThan(22);
    // A forearm that reaches far sideways from its elbow would lie across the chest.
    expect(Math.abs(raised.H[0] - raised.E![0]), direction).toBeLessThan(26);
  }
});
