/*
 * Settles the weapon first and fits the body to it: kitPose finds the weapon's centre and angle,
 * handOf places the hands on it, and armOf bends the elbows to suit the hands. The legs are
 * independent of the weapon and follow the phase of the stride and the degree of sitting.
 * Coordinates are those of the picture, with y pointing down, and the left arm and leg are at the
 * smaller x.
 */
import type { Direction } from '../../renderer/directions.ts';
import { attackFrameIndex } from '../../characters/weapon-attack-motion.ts';
import { mixPoint, type Vec2 } from '../../pixels/curve.ts';
import type { ExpansionWeaponArt } from '../equipment-art.ts';
import {
  expansionFrontStock,
  expansionFrontSupport,
  expansionMotion,
  type ExpansionMotion,
} from '../equipment/expansion-motion.ts';
import type { Side } from '../../renderer/facing.ts';
import { groundStep, type GroundStep } from '../fitting/grounded-walk.ts';
import { katanaDirection, type KatanaView } from '../fitting/katana-direction.ts';
import { walkUpperMotion, type UpperMotion } from '../fitting/walk-upper.ts';
import { legAxis, REST } from '../kit/part-kit.ts';
import type { LimbPose } from '../limb.ts';
import { beforeTheChest } from '../native/arm-pose.ts';
import type { RigPoseState } from '../policy.ts';
import { CYCLE_MS, KATANA_ATTACK_MS } from '../timing.ts';
import { isPistol, isTwoHanded, type Swing, weaponSwing } from './weapon-swing.ts';
import { assign } from '../../../shared/kit/assign.ts';

/**
 * Calculates the joints of a figure that faces the viewer, from its current state alone. For other directions these
 * points are rotated.
 */

/** What affects the movement of a look. */
export interface PosedLook {
  weapon: string;
  /** The weapon's grip, in its own picture. */
  grip: Vec2;
  /**
   * Without it a katana is held like an ordinary weapon, as `samuraiPose` and `cut` stay unset.
   */
  guard?: Vec2;
  metadata?: ExpansionWeaponArt;
  /**
   * Gives standing figures higher hips and knees.
   */
  balanced?: boolean;
}

export interface ArmRecord {
  side: Side;
  S: Vec2;
  E: Vec2;
  H: Vec2;
  /** The hand is empty. */
  free: boolean;
  /**
   * How far the arm swings ahead in a stride. It moves only free hands.
   */
  walkDepth: number;
}

export interface LegRecord {
  side: Side;
  axis: number;
  hip: Vec2;
  knee: Vec2;
  ankle: Vec2;
  step: GroundStep;
}

export interface KitPose extends Swing {
  seated: boolean;
  /** How far somebody sits, from 0 to 1. */
  q: number;
  /**
   * Lift of the trunk, at most 0.8. It peaks twice in a cycle, once for each step.
   */
  bob: number;
  /** The point of the weapon's picture that is placed at `center`. */
  pivot: Vec2;
  twoHand: boolean;
  pistol: boolean;
  /** Whether the weapon is in the hands. It is put away while somebody sits, eats or treats a wound. */
  armed: boolean;
  /**
   * Set for weapons whose movement comes from `expansionMotion`, which then overrides centre and
   * angle of the ordinary swing.
   */
  motion?: ExpansionMotion;
  special: RigPoseState['special'];
  arms: readonly [ArmRecord, ArmRecord];
  legs: readonly [LegRecord, LegRecord];
  /** A katana in the plane of its cut, as seen from the front. */
  cut?: KatanaView;
  samuraiPose?: { sourceIndex: number; sourceAction: 'attack' | 'idle'; forward: Vec2 };
}

const BONE = 29;

/** An arm that hangs straight down. */
export const hanging = ([x, y]: Vec2): LimbPose => ({ S: [x, y], E: [x, y + BONE], H: [x, y + 2 * BONE] });

/** The elbow of an arm with two equal bones. It is straight if the hand is out of reach. */
export function elbowOf(S: Vec2, H: Vec2, bend: number): Vec2 {
  const far = Math.hypot(H[0] - S[0], H[1] - S[1]);
  // With the hand 29 straight below the shoulder, the angle is 90 degrees and the bend 60. A
  // `bend` of 1 then puts the elbow about 25 to the left and 14.5 down, and -1 mirrors it to the
  // right.
  const angle = Math.atan2(H[1] - S[1], H[0] - S[0]) + bend * Math.acos(Math.min(1, far / (2 * BONE)));
  return [S[0] + BONE * Math.cos(angle), S[1] + BONE * Math.sin(angle)];
}

export function kitPose(look: PosedLook, state: RigPoseState, direction: Direction): KitPose {
  const { weapon, guard, metadata } = look;
  const { sit: q, special, attackMs, motionMs, speed = 1 } = state;
  const front = direction === 'south';
  // Even a figure that is just sitting down or getting up counts as seated, so it neither attacks
  // nor holds a weapon.
  const seated = q > 0.01;
  const attack = attackMs !== undefined && !special && !seated;
  // A value of -1 stands for no attack, as 0 is an attack's first moment.
  const elapsed = attack ? attackMs : -1;
  const phase = (motionMs / CYCLE_MS) * 2 * Math.PI;
  const walks = state.pose === 'walk' && !seated;
  const amplitude = Math.min(1, speed);
  const gait = walks ? Math.sin(phase) * amplitude : 0;

  // Must come before the swing, which takes the motion as input.
  const motion = expansionMotion(weapon, elapsed, attack, metadata);
  const upper = walkUpperMotion(phase, state.pose === 'walk', attack, seated, Boolean(special));
  const swing = weaponSwing({ id: weapon, elapsed, attack, seated, motion, guard });
  let center: Vec2 = [swing.center[0], swing.center[1] + upper.carry];
  // Replaces the centre, including the carry of the walk. Reloading is the one activity that keeps
  // the weapon in the hands, so it passes too, but without the shift for the front view.
  if (motion && !seated && (!special || special === 'reload')) {
    const { angle, stage, progress: u } = motion;
    center = front && special !== 'reload' ? expansionFrontStock(motion.center, motion, angle) : motion.center;
    // Has to happen before `swing` is spread into `held`, or the arms would follow the old angle.
    assign(swing, { angle, stage, u });
  }

  const katana = !seated && weapon === 'sakuraKatana' && Boolean(guard);
  // A katana's swing can end before the attack does, and the figure then returns to the idle
  // picture.
  const cutting = attack && elapsed < KATANA_ATTACK_MS;
  // All that both arms share. It is complete before armOf runs, as the hands depend on centre,
  // angle and pivot.
  const held = {
    ...swing,
    center,
    seated,
    q,
    bob: Math.abs(gait) * 0.8,
    pivot: look.grip,
    twoHand: isTwoHanded(weapon, motion),
    pistol: isPistol(weapon, motion),
    armed: Boolean(weapon) && !seated && (!special || special === 'reload'),
    motion: motion && { ...motion, reload: special === 'reload' },
    special,
    ...(katana && {
      cut: front ? katanaDirection(1, 0, center, swing.angle) : undefined,
      samuraiPose: {
        sourceIndex: cutting ? attackFrameIndex(weapon, 'south', elapsed / KATANA_ATTACK_MS, 8) : 0,
        sourceAction: cutting ? ('attack' as const) : ('idle' as const),
        forward: swing.forward!,
      },
    }),
  };
  const leg = (side: Side): LegRecord => legOf(side, q, groundStep(phase, side, walks, amplitude), look, front);
  const arm = (side: Side): ArmRecord => armOf(side, held, look, state, upper);
  return { ...held, arms: [arm('l'), arm('r')], legs: [leg('l'), leg('r')] };
}

function legOf(side: Side, q: number, step: GroundStep, { balanced }: PosedLook, front: boolean): LegRecord {
  const axis = legAxis(side);
  const outward = side === 'l' ? -1 : 1;
  // Both builds end at the same height when fully seated, with hips at 151 and knees at 171.
  const [hipY, kneeY] = balanced ? [120 + 31 * q, 149 + 22 * q] : [137 + 14 * q, 155 + 16 * q];
  // Sitting moves the knees 22 outwards and the ankles 18 inwards, which crosses the legs. A
  // lifted foot takes the knee along by 0.4 of its height. In the front view, a foot's travel
  // shows as a small shift down the picture. The other views get it as depth in facing-painter.ts,
  // so adding it here would count it twice.
  return {
    side,
    axis,
    hip: [axis, hipY],
    knee: [axis + 22 * outward * q, kneeY - 0.4 * step.lift],
    ankle: [axis - 18 * outward * q, 175 - step.lift + (front ? 0.19 * step.travel : 0)],
    step,
  };
}

type Held = Omit<KitPose, 'arms' | 'legs'>;

function armOf(side: Side, pose: Held, look: PosedLook, state: RigPoseState, upper: UpperMotion): ArmRecord {
  const { special, seated, motion, twoHand, samuraiPose, pistol, u } = pose;
  const left = side === 'l';
  const S = REST[side].shoulder;
  // Bends both elbows outwards, away from the trunk.
  const bend = left ? 1 : -1;
  const walkDepth = left ? upper.left : upper.right;
  const loads = special === 'reload';
  // With a one-handed weapon the left hand is free, except for reloading and for knuckle weapons,
  // which occupy both hands.
  const free = !look.weapon || (left && !twoHand && !loads && motion?.family !== 'knuckle');
  let H = handOf(side, pose, look, state);
  if (free) {
    // Only x is taken from handOf. The height follows the swing, so a depth of 10 gives 114.2.
    H = [H[0], 113 + 0.12 * walkDepth];
    return { side, S, E: elbowOf(S, H, bend), H, free, walkDepth };
  }
  // These cases place the hands freely, so the elbow is calculated from them. Other weapons blend
  // from an arm before the chest (`u` 0) to a fixed raised elbow (`u` 1).
  const solved =
    motion || special || look.weapon === 'nailedBat' || look.weapon === 'khomFaek' || samuraiPose || pistol;
  const w = left && !twoHand ? 0 : u;
  const E: Vec2 =
    seated && !motion && !special
      ? left
        ? [70, 85]
        : [121, 85]
      : solved
        ? elbowOf(S, H, bend)
        : mixPoint(beforeTheChest(hanging(S), H).E, [left ? 88 : 128, 74], w);
  return { side, S, E, H, free, walkDepth };
}

const offset = ([x, y]: Vec2, dx: number, dy: number): Vec2 => [x + dx, y + dy];

/** Offset of the second hand from the grip while a weapon of the outer districts is reloaded. */
const LOADING: Readonly<Record<string, Vec2>> = { rifle: [-18, 10], crossbow: [11, 15] };

function handOf(side: Side, pose: Held, look: PosedLook, { motionMs }: RigPoseState): Vec2 {
  const { special, seated, motion, twoHand, samuraiPose, cut, pistol, center, angle, pivot } = pose;
  const left = side === 'l';
  const grip = look.grip;
  /** The current position of a point in the weapon's picture. */
  const onWeapon = ([x, y]: Vec2): Vec2 => {
    // Rotates about the pivot, which is the grip itself. The grip therefore always lands exactly
    // on `center`, and other points turn around it.
    const [dx, dy] = [x - pivot[0], y - pivot[1]];
    const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
    return [center[0] + cos * dx - sin * dy, center[1] + sin * dx + cos * dy];
  };
  const behind = ([x, y]: Vec2, [fx, fy]: Vec2): Vec2 => [x - 6 * fx, y - 6 * fy];

  // The first matching case wins, so the order matters: activities come before sitting, and
  // sitting before any weapon.
  if (special === 'reload' && motion)
    return left ? offset(center, ...((LOADING[motion.family] ?? [-7, 9]) as [number, number])) : center;
  // The right hand moves between y 50 and 54, about once in 1.1 seconds.
  if (special === 'eat') return left ? REST.l.hand : [97, 52 + 2 * Math.sin(motionMs / 180)];
  if (special === 'heal') return left ? [80, 96] : [82 + 2 * Math.sin(motionMs / 150), 91];
  // Shared by the remaining activities, and by reloading a weapon that has no `motion`.
  if (special) return left ? [96, 103] : [111, 95];
  if (seated) return left ? [82, 114] : [110, 114];
  // Only the front view has a `cut`. For other directions the katana's hands are placed further
  // below, from the centre.
  if (cut) return left ? cut.grip : behind(cut.grip, cut.forward);
  if (motion) {
    if (left && !twoHand) return motion.family === 'knuckle' ? [84, 80] : REST.l.hand;
    if (motion.pistol) return left ? offset(center, -7, 6) : center;
    if (left && motion.ranged) return expansionFrontSupport(center, motion, angle);
    // The second hand is `support` above the grip in the weapon's picture and turns with it.
    return onWeapon(left ? offset(grip, 0, -motion.support) : grip);
  }
  if (samuraiPose) return left ? center : behind(center, samuraiPose.forward);
  if (pistol) return left ? offset(center, -10, 9) : center;
  if (left && !twoHand) return REST.l.hand;
  // At angle 0 the left hand is 6 to the left of the centre, and after a quarter turn it is 6
  // above it.
  return onWeapon(left ? offset(grip, -6, 0) : grip);
}
