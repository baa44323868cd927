/*
 * Computes hands, weapon angle and view map for one moment of holding, swinging, shooting or
 * punching. Attack time becomes a share from 0 to 1, which drives either blended key points or
 * overlapping wind-up and hit curves. For weapons, walking sway is added next, then the second
 * hand is placed along the turned weapon, and expansion weapons are finally pulled within reach of
 * the arms. Nothing is kept between calls: the result follows from the arms, direction and state
 * passed in.
 */
import { own } from '../../shared/kit/own.ts';
import type { Direction } from '../renderer/directions.ts';
import { solveNativeArm, walkingFreeArm } from './arms.ts';
import { clamp, distance, mix, mixPoint, smooth, type Vec2 } from './curve.ts';
import { armBend, FACINGS, nearSide, type Side } from './facing.ts';
import type { LimbPose } from './limb.ts';
import type { RigPoseState } from './policy.ts';

/** How weapons are held and swung: where the grip is, which way the weapon points, and what the other hand does. */

export interface HeldWeapon {
  id: string;
  family: string;
  twoHand: boolean;
  expansion: boolean;
  /** The fraction of an attack at which the blow lands. */
  contact: number;
  /** From the grip to the tip, and to where the second hand holds. */
  tip: Vec2;
  support?: Vec2;
}

export interface WeaponPose {
  gripSide: Side;
  twoHand: boolean;
  ranged: boolean;
  angle: number;
  /** The view's map of the weapon: x' = a·x, y' = d·y + b·x. */
  a: number;
  b: number;
  d: number;
  hands: Record<Side, Vec2>;
  /** Given where the pose fixes the elbows as well. */
  elbows?: Record<Side, Vec2>;
  /** How far the body follows a blow. */
  drive: number;
}

type Arms = Record<Side, LimbPose>;

const RANGED = new Set(['pistol', 'rifle', 'crossbow']);
export const isRanged = (family: string): boolean => RANGED.has(family);

/** A weapon's swing as points in time: where the grip is and how the weapon is turned. */
type Key = readonly [at: number, grip: Vec2, angle: number];

/**
 * Key times must rise without repeats, or the share divides by zero. The last key must reach `t`:
 * if no key does, the search gives -1 and the clamp picks the first stretch.
 */
function between(keys: readonly Key[], t: number): { grip: Vec2; angle: number } {
  const next = clamp(
    keys.findIndex(([at]) => at >= t),
    1,
    keys.length - 1,
  );
  const [from, grip, angle] = keys[next - 1]!;
  const [to, nextGrip, nextAngle] = keys[next]!;
  const share = smooth((t - from) / (to - from));
  return { grip: mixPoint(grip, nextGrip, share), angle: mix(angle, nextAngle, share) };
}

/** Progress of an attack over the kit's own time line; nothing outside an attack. */
export const attackShare = (id: string, { attackMs }: RigPoseState): number | undefined =>
  attackMs === undefined ? undefined : clamp(attackMs / (id === 'sakuraKatana' ? 620 : 640));

/**
 * One full swing per 800 ms: with a blend of 1 it is 1 at 200 ms and -1 at 600 ms.
 */
export const walkSway = ({ pose, motionMs, walkBlend = 1 }: RigPoseState): number =>
  pose === 'walk' || pose === 'run' ? Math.sin((motionMs / 800) * Math.PI * 2) * walkBlend : 0;

export function generatedWeaponPose(
  weapon: HeldWeapon,
  arms: Arms,
  direction: Direction,
  state: RigPoseState,
): WeaponPose {
  const { id, family, twoHand, expansion, contact } = weapon;
  const { forward, depth } = FACINGS[direction];
  const gripSide: Side = id === 'sakuraKatana' ? 'l' : 'r';
  const arm = arms[gripSide];
  const [sx, sy] = arm.S;
  const t = attackShare(id, state);
  const own = gripSide === 'l' ? -1 : 1;
  // Which way the swing turns. Seen straight from the front or back, `forward` gives no side, so
  // the gripping hand decides: for the right hand, 1 with `depth` 1 and -1 with `depth` -1.
  const sign = Math.abs(forward) > 0.01 ? Math.sign(forward) : depth < 0 ? -own : own;
  const ranged = isRanged(family);
  const knife = family === 'knife';

  // `wind` falls from 0.32 to 0.62 on the same curve on which `hit` rises, so the two add up to 1
  // there and the wind-up flows into the blow without a jump.
  const wind = t === undefined ? 0 : t < 0.32 ? smooth(t / 0.32) : t < 0.62 ? 1 - smooth((t - 0.32) / 0.3) : 0;
  const hit = t === undefined || t < 0.32 ? 0 : t < 0.62 ? smooth((t - 0.32) / 0.3) : 1 - smooth((t - 0.62) / 0.38);

  const ready: Vec2 = twoHand
    ? [96 + depth * (expansion ? 6 : own * 6) + 14 * forward, 91]
    : [arm.H[0] + 6 * forward, 104];
  let grip = ready;
  let angle = sign * (knife ? 0.35 : 0.8);
  let [a, b, d] = [1, 0.1 * depth, 1];

  if (ranged) {
    // An expansion weapon fires at its `contact` and is raised 0.08 earlier, but no sooner than
    // 0.12: a contact of 0.5 has it up at 0.42.
    const shot = expansion ? contact : 0.22;
    const raise = expansion ? Math.max(0.12, contact - 0.08) : 0.18;
    const aim = t === undefined ? 0 : t < raise ? smooth(t / raise) : t > 0.78 ? 1 - smooth((t - 0.78) / 0.22) : 1;
    // The recoil starts at 2 and fades fast; 0.05 after the shot it is about 0.49.
    const kick = t !== undefined && t >= shot && (expansion || t < 0.43) ? 2 * Math.exp(-28 * (t - shot)) : 0;
    // Seen from the front or back, the weapon keeps 0.35 of its width, as a factor of 0 would
    // flatten it to a vertical line.
    a = Math.abs(forward) > 0.01 ? forward : sign * 0.35;
    b = 0.25 * depth;
    angle = 0;
    grip = expansion
      ? [
          96 + depth * (twoHand ? 6 : 16) + forward * (12 + 18 * aim) - forward * kick,
          91 - (family === 'rifle' ? 24 : 22) * aim,
        ]
      : [96 + depth * 16 + forward * (12 + 14 * aim) - a * kick, 92 - (27 - 4 * Math.abs(depth)) * aim - b * kick];
  } else if (expansion) {
    // Outside an attack this reads the first key, which is the resting grip and angle.
    ({ grip, angle } = between(expansionKeys(weapon, ready, arm.S, forward, depth, sign), t ?? 0));
    if (family === 'spear') d = 0.24 + 0.76 * Math.abs(forward);
  } else if (family === 'heavy' && id !== 'nailedBat' && t !== undefined) {
    // The first and last keys equal the pose that the general branch below gives at rest, so the
    // weapon doesn't jump when an attack starts or ends.
    ({ grip, angle } = between(
      [
        [0, ready, 0.8 * sign],
        [0.28, [sx - 10 * forward + 8 * depth * sign, sy - 8], -1.1 * sign],
        [0.55, [sx + 24 * forward - 8 * depth * sign, sy + 24 + 6 * depth], 1.9 * sign],
        [0.72, [sx + 18 * forward - 10 * depth * sign, sy + 37 + 4 * depth], 2.5 * sign],
        [1, ready, 0.8 * sign],
      ],
      t,
    ));
  } else if (knife) {
    const turn = Math.atan2(forward, -0.4 * depth) - 0.35 * sign;
    // Brings the turn into the range from -π to π, so the knife takes the short way round. At full
    // `hit` it points along the stab: with `forward` 1 and `depth` 0, `home` is 1.22 and the angle
    // 1.57.
    const home = Math.atan2(Math.sin(turn), Math.cos(turn));
    grip = [
      arm.H[0] + 6 * forward - 5 * forward * wind + 10 * Math.abs(depth) * sign * wind + 20 * forward * hit,
      104 - 8 * wind + 8 * depth * hit,
    ];
    angle = 0.35 * sign + home * (0.35 * wind + hit);
  } else {
    // A two-handed weapon seen with `forward` 1 and `depth` 0 goes from (110, 91) up to (103, 65)
    // at full `wind` and to (126, 95) at full `hit`, while its angle runs from 0.8 through -0.1 to
    // 2.3.
    grip = [
      ready[0] - 7 * forward * wind + 20 * Math.abs(depth) * sign * wind + 16 * forward * hit,
      ready[1] - 26 * wind + 4 * hit,
    ];
    angle += sign * (-0.9 * wind + 1.5 * hit);
  }

  const sway = walkSway(state);
  grip = [grip[0] + 1.2 * forward * sway, grip[1] + 0.5 * Math.abs(sway)];
  // Turns a point of the weapon and applies the same map that is returned, so the second hand
  // stays on the weapon as it is seen.
  const seen = ([x, y]: Vec2): Vec2 => {
    const [u, v] = [x * Math.cos(angle) - y * Math.sin(angle), x * Math.sin(angle) + y * Math.cos(angle)];
    return [a * u, d * v + b * u];
  };
  const axis = seen(weapon.tip);
  // The fallback to 1 avoids dividing by zero if the tip falls on the grip.
  const length = Math.hypot(...axis) || 1;
  let second: Vec2 = ranged
    ? [grip[0] - 3 * a, grip[1] + 3 - 3 * b]
    : [grip[0] - (8 * axis[0]) / length, grip[1] - (8 * axis[1]) / length];
  if (weapon.support) {
    const [x, y] = seen(weapon.support);
    second = [grip[0] + x, grip[1] + y];
  }
  const other: Side = gripSide === 'l' ? 'r' : 'l';
  // This comes after the sway and the support point, because it shifts both hands together. A free
  // hand takes no part in it.
  if (expansion) [grip, second] = withinReach(grip, second, arm, twoHand ? arms[other] : undefined);

  // `drive` rises to 1 at 0.32 and is back at 0 at 0.62; halfway down, at 0.47, it is about 0.71.
  return {
    gripSide,
    twoHand,
    ranged,
    angle,
    a,
    b,
    d,
    hands: { [gripSide]: grip, [other]: twoHand ? second : guard(family, arms[other], forward, t) } as Record<
      Side,
      Vec2
    >,
    drive:
      t === undefined || ranged
        ? 0
        : t < 0.32
          ? Math.sin((t / 0.32) * (Math.PI / 2))
          : t < 0.62
            ? Math.cos(((t - 0.32) / 0.3) * (Math.PI / 2))
            : 0,
  };
}

/** With a fist weapon the free fist guards the chin. */
function guard(family: string, { S, H }: LimbPose, forward: number, t: number | undefined): Vec2 {
  if (family !== 'knuckle' || t === undefined) return H;
  // The fist goes up during the first 0.18 of the attack and comes down during the last 0.14, so
  // it starts and ends at its resting place.
  return mixPoint(H, [S[0] + 6 * forward, S[1] + 20], smooth(Math.min(t / 0.18, (1 - t) / 0.14)));
}

function expansionKeys(
  { id, family, contact }: HeldWeapon,
  rest: Vec2,
  [sx, sy]: Vec2,
  forward: number,
  depth: number,
  sign: number,
): Key[] {
  // A contact of 0.5 gives 0, 0.28, 0.5, 0.66 and 1. The times rise as `between` needs only while
  // the contact lies between 0.18 and 0.88.
  const times = [0, Math.max(0.18, contact - 0.22), contact, Math.min(0.88, contact + 0.16), 1];
  const across = depth * sign;
  const thrust = family === 'spear' || family === 'knuckle' || id === 'weapon-runwayKnife';
  const aim = Math.atan2(forward, -0.45 * depth);
  type Swing = readonly [chamber: Vec2, impact: Vec2, follow: Vec2, angles: readonly number[]];
  const turned = (...angles: number[]): number[] => angles.map((angle) => angle * sign);
  const swings: Record<string, Swing> = {
    hook: [
      [rest[0] - 5 * forward, rest[1] - 12],
      [sx + 28 * forward, sy + 28],
      [rest[0] - 10 * forward, rest[1] - 3],
      turned(0.8, 0.1, 1.7, 2.4, 0.8),
    ],
    shortBlade: [
      [rest[0] - 6 * forward, rest[1] - 16],
      [sx + 30 * forward, sy + 22 + 10 * depth],
      [rest[0] + 8 * forward, rest[1] - 6],
      turned(0.35, -0.5, 1.65, 2.1, 0.35),
    ],
  };
  const long: Swing = [
    [sx - 10 * forward + 10 * across, sy + 3],
    [sx + 24 * forward - 5 * across, sy + 21],
    [sx + 15 * forward - 12 * across, sy + 32],
    turned(0.8, -1.2, 1.6, 2.1, 0.8),
  ];
  const heavy: Swing = [
    [sx - 8 * forward + 8 * across, sy + 1],
    [sx + 22 * forward - 6 * across, sy + 28 + 5 * depth],
    [sx + 16 * forward - 9 * across, sy + 38],
    turned(0.8, -0.8, 1.8, 2.4, 0.8),
  ];
  // Thrusting is decided before the family's own swing. It holds one angle from chamber to
  // follow-through, so the weapon moves along its line instead of sweeping.
  const [chamber, impact, follow, angles]: Swing = thrust
    ? [
        [rest[0] - 8 * forward, rest[1] - 14],
        [sx + 32 * forward + 3 * across, sy + 18 + 13 * depth],
        [sx + 25 * forward + 3 * across, sy + 20 + 10 * depth],
        [0.8 * sign, aim, aim, aim, 0.8 * sign],
      ]
    : ['pole', 'glaive', 'heavyBlade'].includes(family)
      ? long
      : (own(swings, family) ?? heavy);
  // Each swing needs five angles, matched to the times by index. Starting and ending on `rest`
  // lets the attack join the resting pose at both ends.
  return [rest, chamber, impact, follow, rest].map((grip, i) => [times[i]!, grip, angles[i]!]);
}

/** Both hands stay on the weapon: it comes to the shoulders, never an arm off its shoulder. */
function withinReach(grip: Vec2, second: Vec2, arm: LimbPose, other: LimbPose | undefined): [Vec2, Vec2] {
  const holds: [LimbPose, 0 | 1][] = other
    ? [
        [arm, 0],
        [other, 1],
      ]
    : [[arm, 0]];
  const hands: [Vec2, Vec2] = [grip, second];
  // Pulling one hand in can take the other out of reach, so the arms are corrected in turn,
  // several times over.
  for (let pass = 0; pass < 12; pass++)
    for (const [{ S, E, H }, hand] of holds) {
      const far = distance(S, hands[hand]);
      // An arm may stretch to 93% of its length. With 60 in all, a hand 65.8 from the shoulder is
      // pulled in by 10.
      const excess = far - 0.93 * (distance(S, E) + distance(E, H));
      if (excess <= 0) continue;
      const [dx, dy] = [((S[0] - hands[hand][0]) / far) * excess, ((S[1] - hands[hand][1]) / far) * excess];
      // Moving both points by the same amount keeps their distance along the weapon.
      for (const i of [0, 1] as const) hands[i] = [hands[i][0] + dx, hands[i][1] + dy];
    }
  return hands;
}

/** A straight punch from the guard; nothing while nobody strikes. */
export function generatedUnarmedPose(arms: Arms, direction: Direction, state: RigPoseState): WeaponPose | undefined {
  const t = attackShare('', state);
  // Covers a missing attack as well as a share of 0.
  if (!t || t >= 1) return undefined;
  const { forward, depth } = FACINGS[direction];
  const raised = t < 0.14 ? smooth(t / 0.14) : t > 0.86 ? 1 - smooth((t - 0.86) / 0.14) : 1;
  const chamber = t < 0.14 || t >= 0.5 ? 0 : t < 0.3 ? smooth((t - 0.14) / 0.16) : 1 - smooth((t - 0.3) / 0.2);
  // The strike is over at 0.86, just when `raised` begins to lower the guard, so the punch plays
  // out entirely with the guard fully up.
  const strike = t < 0.3 ? 0 : t < 0.5 ? smooth((t - 0.3) / 0.2) : t < 0.68 ? 1 : 1 - smooth((t - 0.68) / 0.18);
  const fist: Side = Math.abs(forward) > 0.3 ? nearSide(direction) : 'r';
  const phase = (state.motionMs / 800) * Math.PI * 2;
  const walking = state.pose === 'walk' || state.pose === 'run' ? (state.walkBlend ?? 1) : 0;
  const posed = (side: Side): { hand: Vec2; elbow: Vec2 } => {
    const arm = arms[side];
    const [sx, sy] = arm.S;
    const punches = side === fist;
    const back = punches ? chamber : 0;
    const rest = walkingFreeArm(arm, phase, side, direction, walking);
    const goal: Vec2 = [sx + forward * ((punches ? 9 : 3) - 6 * back), sy + (punches ? 10 : 16) - 5 * depth * back];
    const guarded = solveNativeArm(arm, goal, armBend(direction, side, true), 0.55);
    const out: Vec2 = [sx + 46 * forward, sy + depth * (depth > 0 ? 24 : 18)];
    const reach = punches ? strike : 0;
    // The punch is added as the offset from the guard. With guard and strike both at 1, the guard
    // cancels out and the fist lands exactly on `out`, with the elbow 52% of the way there.
    const [hand, elbow] = [mixPoint(rest.H, guarded.H, raised), mixPoint(rest.E, guarded.E, raised)];
    return {
      hand: [hand[0] + reach * (out[0] - guarded.H[0]), hand[1] + reach * (out[1] - guarded.H[1])],
      elbow: [
        elbow[0] + reach * (mix(sx, out[0], 0.52) - guarded.E[0]),
        elbow[1] + reach * (mix(sy, out[1], 0.52) - guarded.E[1]),
      ],
    };
  };
  const [l, r] = [posed('l'), posed('r')];
  return {
    gripSide: fist,
    twoHand: true,
    ranged: false,
    angle: 0,
    a: 1,
    b: 0,
    d: 1,
    hands: { l: l.hand, r: r.hand },
    elbows: { l: l.elbow, r: r.elbow },
    drive: strike,
  };
}
