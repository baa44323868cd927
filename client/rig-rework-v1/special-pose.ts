/*
 * Works out the arms for eating, healing and other busy hands. Each hand's place in the front view
 * is turned into the rig's direction, then the arm solver finds hand and elbow for it. The weapon
 * fields stay neutral: no turn and an unchanged map.
 */
import { solveNativeArm } from './arms.ts';
import type { Vec2 } from './curve.ts';
import { armBend, FACINGS, type Side } from './facing.ts';
import type { NativeRig } from './native-rig.ts';
import type { RigPoseState } from './policy.ts';
import type { WeaponPose } from './weapon-pose.ts';

/** Where the hands are while somebody eats, bandages themselves or reloads, as the viewer sees it from the front. */
function handsOf(special: RigPoseState['special'], time: number): Record<Side, Vec2> {
  if (special === 'eat') return { l: [75, 111], r: [97, 52 + 2 * Math.sin(time / 180)] };
  if (special === 'heal') return { l: [80, 96], r: [82 + 2 * Math.sin(time / 150), 91] };
  return { l: [96, 103], r: [111, 95] };
}

/** Hands work an arm's length before the chest. */
const AHEAD = 18;

export function specialPose({ direction, arms }: NativeRig, { special, motionMs }: RigPoseState): WeaponPose {
  const { forward, depth } = FACINGS[direction];
  // Distances from the middle line at x 96 turn with the view. With `forward` 0 and `depth` 1, a
  // hand at (75, 111) keeps its x and moves down to y 114.42.
  const turned = ([x, y]: Vec2): Vec2 => [
    96 + depth * (x - 96) + forward * AHEAD,
    y + 0.19 * (depth * AHEAD - forward * (x - 96)),
  ];
  const hands = handsOf(special, motionMs);
  const solved = (side: Side) => solveNativeArm(arms[side], turned(hands[side]), armBend(direction, side, true), 0.65);
  const [l, r] = [solved('l'), solved('r')];
  return {
    gripSide: 'r',
    twoHand: true,
    ranged: false,
    angle: 0,
    a: 1,
    b: 0,
    d: 1,
    hands: { l: l.H, r: r.H },
    elbows: { l: l.E, r: r.E },
    drive: 0,
  };
}
