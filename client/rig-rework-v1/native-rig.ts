import type { Direction } from '../renderer/directions.ts';
import { armBend, FACINGS, nearSide, type Side, SIDES } from './facing.ts';
import { solveNativeArm, solveRigArm, walkingFreeArm } from './arms.ts';
import { ART_PIXEL, type BodyPlan } from './cells.ts';
import { clamp, mix, mixPoint, type Vec2 } from './curve.ts';
import { type Easel, FOOT, PART, type Piece } from './easel.ts';
import { type GaitFoot, gaitFoot, solveGaitLeg } from './legs.ts';
import type { LimbPose } from './limb.ts';
import type { RigPoseState } from './policy.ts';
import type { HeldWeapon, WeaponPose } from './weapon-pose.ts';

/** A dressed body seen from one side: its pieces, and where its joints are while it stands still. */
export interface NativeRig {
  direction: Direction;
  trunk: Piece;
  head: Piece;
  back?: Piece;
  arm: Record<Side, Piece>;
  hand: Record<Side, Piece>;
  leg: Piece;
  foot: Piece;
  hips: Vec2;
  neck: Vec2;
  arms: Record<Side, LimbPose>;
  legs: Record<Side, LimbPose>;
  /** Upper and lower length of the limbs in their pieces. */
  lengths: Pick<BodyPlan, 'arm' | 'leg'>;
  weapon?: HeldWeapon & { piece: Piece };
}

/** What somebody who was drawn shows of themselves. Points are of the 192 × 192 frame. */
export interface RigPaintMeta {
  groundContacts: { side: Side; planted: boolean; lift: number }[];
  sourceHeight: number;
  nativeSeatedRatio?: number;
  nativeWeaponRanged?: boolean;
  /** The weapon's grip and tip, and how the view maps what lies between them. */
  weaponGrip?: Vec2;
  weaponTipSource?: Vec2;
  propAngle?: number;
  propProjection?: { grip: Vec2; a: number; b: number; c: number; d: number };
  pistolShot?: boolean;
}

/** From sole to crown. */
export const SOURCE_HEIGHT = 175;
const GRIP_BEYOND_WRIST = 5;
const MUZZLE_MS = 35;
/** Limbs on the far side lie in the body's shadow. */
const FAR_SHADE = 34;

const onEasel = ([x, y]: Vec2): Vec2 => [FOOT[0] + (x - 96) / ART_PIXEL, FOOT[1] + (y - 184) / ART_PIXEL];
const limbOnEasel = ({ S, E, H }: LimbPose): LimbPose => ({ S: onEasel(S), E: onEasel(E), H: onEasel(H) });

type Move = (point: Vec2) => Vec2;
const moved = ({ S, E, H }: LimbPose, move: Move): LimbPose => ({ S: move(S), E: move(E), H: move(H) });

/** Turned by a small angle about a point of the trunk, then shifted. */
const leaning =
  (angle: number, pivotY: number, dx: number, dy: number): Move =>
  ([x, y]) => [
    96 + Math.cos(angle) * (x - 96) - Math.sin(angle) * (y - pivotY) + dx,
    pivotY + Math.sin(angle) * (x - 96) + Math.cos(angle) * (y - pivotY) + dy,
  ];

class Painting {
  private readonly easel: Easel;
  private readonly rig: NativeRig;
  readonly near: Side;
  readonly far: Side;

  constructor(easel: Easel, rig: NativeRig) {
    this.easel = easel;
    this.rig = rig;
    this.near = nearSide(rig.direction);
    this.far = this.near === 'l' ? 'r' : 'l';
  }

  private shade(side: Side): number {
    const { profile, diagonal } = FACINGS[this.rig.direction];
    return side === this.far && (profile || diagonal) ? FAR_SHADE : 0;
  }

  leg(side: Side, pose: LimbPose, roll = 0): void {
    const { leg, foot, lengths } = this.rig;
    const part = side === this.far ? PART.farLeg : PART.leg;
    const at = limbOnEasel(pose);
    const [cos, sin] = [Math.cos(roll), Math.sin(roll)];
    this.easel.piece(foot, at.H, part, this.shade(side), Math.abs(roll) > 0.04 ? [cos, sin, -sin, cos] : undefined);
    this.easel.limb(leg, at, lengths.leg, part, this.shade(side));
  }

  /** Only the forearm where the upper arm lies behind the body already. */
  arm(side: Side, pose: LimbPose, fore = false): void {
    const { arm, hand, lengths } = this.rig;
    const part = side === this.far ? PART.farArm : PART.nearArm;
    const at = limbOnEasel(pose);
    const [dx, dy] = [at.H[0] - at.E[0], at.H[1] - at.E[1]];
    const length = Math.hypot(dx, dy) || 1;
    const [x, y] = [dx / length, dy / length];
    this.easel.piece(hand[side], at.H, part, this.shade(side), [y, -x, x, y]);
    this.easel.limb(arm[side], at, lengths.arm, part, this.shade(side), fore ? lengths.arm[0] - 1 : undefined);
  }

  back(move: Move): void {
    this.easel.piece(this.rig.back, onEasel(move(this.rig.hips)), PART.back);
  }

  body(move: Move): void {
    const { trunk, head, hips, neck } = this.rig;
    this.easel.piece(trunk, onEasel(move(hips)), PART.trunk);
    /** Heads hang by the hips' joint, but follow the neck. */
    const [x, y] = move(neck);
    this.easel.piece(head, onEasel([x + hips[0] - neck[0], y + hips[1] - neck[1]]), PART.head);
  }

  weapon(pose: WeaponPose, grip: Vec2): void {
    const { angle, a, b, d } = pose;
    const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
    this.easel.piece(this.rig.weapon?.piece, onEasel(grip), PART.held, 0, [
      a * cos,
      b * cos + d * sin,
      -a * sin,
      d * cos - b * sin,
    ]);
  }
}

/** Draws a standing, walking or fighting figure. */
export function paintNativePieces(easel: Easel, rig: NativeRig, state: RigPoseState, pose?: WeaponPose): RigPaintMeta {
  const { direction, weapon } = rig;
  const { forward, depth, rear, profile, diagonal } = FACINGS[direction];
  const { motionMs, walkBlend = 1 } = state;
  const running = state.pose === 'run';
  const blend = running || state.pose === 'walk' ? walkBlend : 0;
  const phase = (motionMs / 800) * Math.PI * 2;
  const painting = new Painting(easel, rig);
  const { near, far } = painting;

  const feet = Object.fromEntries(SIDES.map((side) => [side, stepOf(rig, side, phase, blend, running)])) as Record<
    Side,
    GaitFoot
  >;
  const drive = pose?.drive ?? 0;
  const fists = pose?.elbows !== undefined;
  const carry = fists
    ? forward
    : Math.abs(forward) > 0.01
      ? Math.sign(forward)
      : (pose?.gripSide === 'l' ? -1 : 1) * (depth < 0 ? -1 : 1);
  const shift =
    depth * Math.sin(phase) * blend * (profile || diagonal ? 0.6 : -0.9) + carry * drive * (fists ? 3 : 0.8);
  const bob = feet.l.bob + drive * (fists ? depth * 3 : 0.6);
  const roll = depth * Math.sin(phase) * 0.006 * blend + carry * drive * 0.024 + (running ? forward * 0.05 * blend : 0);
  const upper = leaning(roll, 125, shift, bob);

  for (const side of [far, near]) {
    const leg = rig.legs[side];
    const foot = feet[side];
    const hip = upper(leg.S);
    foot.rootDx = hip[0] - leg.S[0];
    foot.rootDy = hip[1] - leg.S[1] - foot.bob;
    painting.leg(side, solveGaitLeg(leg, foot), foot.roll);
  }

  const groundContacts = SIDES.map((side) => ({ side, planted: feet[side].planted, lift: feet[side].lift }));
  const meta: RigPaintMeta = { groundContacts, sourceHeight: SOURCE_HEIGHT };
  const free = (side: Side): LimbPose => walkingFreeArm(rig.arms[side], phase, side, direction, blend);

  if (!pose) {
    const poses = { l: moved(free('l'), upper), r: moved(free('r'), upper) };
    if (!rear) painting.back(upper);
    if (profile || diagonal) painting.arm(far, poses[far]);
    painting.body(upper);
    if (rear) painting.back(upper);
    if (!profile && !diagonal) painting.arm(far, poses[far]);
    painting.arm(near, poses[near]);
    return meta;
  }

  const { gripSide, twoHand, hands, elbows } = pose;
  const other: Side = gripSide === 'l' ? 'r' : 'l';
  const holds = (side: Side): boolean => twoHand || side === gripSide;
  const solved = (side: Side): LimbPose => {
    const arm = rig.arms[side];
    if (elbows) return { S: arm.S, E: elbows[side], H: hands[side] };
    if (!holds(side) && weapon?.family !== 'knuckle') return free(side);
    return solveRigArm(direction, arm, short(arm.S, hands[side]), armBend(direction, side, true));
  };
  const poses = { l: moved(solved('l'), upper), r: moved(solved('r'), upper) };
  const grip = beyondWrist(poses[gripSide]);
  if (twoHand && !elbows) {
    /** The second hand follows the weapon to where the first could bring it. */
    const [dx, dy] = [hands[other][0] - hands[gripSide][0], hands[other][1] - hands[gripSide][1]];
    const arm = moved(rig.arms[other], upper);
    poses[other] = solveRigArm(
      direction,
      arm,
      short(arm.S, [grip[0] + dx, grip[1] + dy]),
      armBend(direction, other, true),
    );
  }

  const prop = (): void => void (elbows || painting.weapon(pose, grip));
  if (rear) {
    painting.arm(far, poses[far]);
    prop();
    if (holds(near)) painting.arm(near, poses[near]);
    painting.body(upper);
    painting.back(upper);
    if (!holds(near)) painting.arm(near, poses[near]);
  } else {
    const frontal = !profile && !diagonal;
    painting.back(upper);
    if (!frontal) painting.arm(far, poses[far]);
    painting.body(upper);
    /** A gun lies over the arms that shoulder it; whatever is swung lies in the hands. */
    if (!pose.ranged) prop();
    if (frontal) painting.arm(far, poses[far]);
    else if (diagonal && holds(far)) painting.arm(far, poses[far], true);
    painting.arm(near, poses[near]);
    if (pose.ranged) prop();
  }
  if (!weapon || elbows) return meta;

  const { a, b, d, angle, ranged } = pose;
  const shot = weapon.contact * 640;
  return {
    ...meta,
    nativeWeaponRanged: ranged,
    weaponGrip: [96, 112],
    weaponTipSource: [96 + weapon.tip[0], 112 + weapon.tip[1]],
    propAngle: angle,
    propProjection: { grip, a, b, c: 0, d },
    pistolShot:
      ranged &&
      weapon.family !== 'crossbow' &&
      state.attackMs !== undefined &&
      state.attackMs >= shot &&
      state.attackMs < shot + MUZZLE_MS,
  };
}

function stepOf({ direction, legs }: NativeRig, side: Side, phase: number, blend: number, running: boolean): GaitFoot {
  const { diagonal, profile } = FACINGS[direction];
  const { S, H } = legs[side];
  const foot = gaitFoot(phase, side, blend, direction, H[1] - S[1]);
  if (diagonal) foot.dx *= 0.6;
  if (!profile) foot.lift *= 0.6;
  if (!profile && !diagonal) foot.bob *= 0.8;
  if (running) {
    foot.dx *= 1.18;
    foot.lift *= 1.5;
    foot.bob *= 1.15;
  }
  return foot;
}

const beyondWrist = ({ E, H }: LimbPose): Vec2 => {
  const length = Math.hypot(H[0] - E[0], H[1] - E[1]) || 1;
  return mixPoint(E, H, 1 + GRIP_BEYOND_WRIST / length);
};

/** The wrist stops short of what the hand holds. */
const short = (from: Vec2, to: Vec2): Vec2 => {
  const length = Math.hypot(to[0] - from[0], to[1] - from[1]) || 1;
  return mixPoint(from, to, Math.max(0, 1 - GRIP_BEYOND_WRIST / length));
};

/** How far the hips sink until somebody sits. */
export const SEATED_DROP = 46;

/** One leg on the way to the ground: the far one folds under, the near knee rises. */
export function seatedLegPose(
  { S, E, H }: LimbPose,
  side: Side,
  direction: Direction,
  amount: number,
  folded = false,
): LimbPose & { turn: number } {
  const q = clamp(amount);
  const { forward, depth } = FACINGS[direction];
  const outward = Math.sign(S[0] - 96) || (side === 'l' ? -1 : 1);
  const offset = outward * Math.abs(depth) * (folded ? 12 : 8);
  const end = offset + forward * (folded ? 14 : 26);
  let knee = E[0] + end;
  if (folded && Math.abs(knee - S[0]) < 8) knee = S[0] + outward * 14;
  const arc = folded
    ? 0
    : 4 * q * (1 - q) * (Math.sign(end) || outward) * (Math.abs(depth) * 12 + Math.abs(forward) * 6);
  const reach = folded ? (96 - H[0]) * Math.abs(depth) + 2 * forward : offset + 32 * forward;
  return {
    S: [S[0], S[1] + SEATED_DROP * q],
    E: [mix(E[0], knee, q) + arc, mix(E[1], folded ? 166 : 146, q)],
    H: [H[0] + reach * q, H[1] + (folded ? 3 : -3) * q],
    turn: folded ? depth * (Math.PI / 2) * q : 0,
  };
}

/** Draws somebody who sits on the ground, or is on the way there. */
export function paintSeatedNative(easel: Easel, rig: NativeRig, state: RigPoseState): RigPaintMeta {
  const { direction, arms, legs, hips, neck } = rig;
  const { forward, depth, rear } = FACINGS[direction];
  const q = clamp(state.sit);
  const painting = new Painting(easel, rig);
  const { near, far } = painting;
  const nearSign = Math.sign(arms[near].S[0] - 96);
  const upper = leaning((nearSign * Math.abs(depth) * 0.05 + forward * 0.08) * q, 118, 0, SEATED_DROP * q);

  const seated = (side: Side): LimbPose & { turn: number } => ({
    ...seatedLegPose(legs[side], side, direction, q, side === far),
    S: upper(legs[side].S),
  });
  const poses = { l: seated('l'), r: seated('r') };
  const armOf = (side: Side): LimbPose => {
    const arm = moved(arms[side], upper);
    const [x, y] = poses[side].E;
    const isNear = side === near;
    const goal: Vec2 = [isNear ? x + nearSign * Math.abs(depth) * 8 - forward * 4 : x, y - (isNear ? 2 : 8)];
    const { E, H } = solveNativeArm(arm, goal, armBend(direction, side, true), 0.65);
    return { S: arm.S, E: mixPoint(arm.E, E, q), H: mixPoint(arm.H, H, q) };
  };
  const legOf = (side: Side): void => painting.leg(side, poses[side], poses[side].turn * 0.6);
  const front = (): void => {
    legOf(near);
    painting.arm(far, armOf(far));
    painting.arm(near, armOf(near));
  };

  if (!rear) painting.back(upper);
  legOf(far);
  if (rear) front();
  painting.body(upper);
  if (rear) painting.back(upper);
  else front();
  const crown = upper([neck[0], 184 - SOURCE_HEIGHT])[1];
  return {
    groundContacts: SIDES.map((side) => ({ side, planted: true, lift: 0 })),
    sourceHeight: SOURCE_HEIGHT,
    nativeSeatedRatio: (184 - Math.min(crown, hips[1])) / SOURCE_HEIGHT,
  };
}
