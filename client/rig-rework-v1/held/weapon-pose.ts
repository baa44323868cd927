import { own } from '../../../shared/kit/own.ts';
import { clamp, distance, mix, mixPoint, smooth, type Vec2 } from '../../pixels/curve.ts';
import { FACINGS, type Side } from '../../renderer/facing.ts';
import type { LimbPose } from '../limb.ts';
import { otherSide } from '../native/held-arms.ts';
import type { GeneratedWeapon, NativeArmModel, NativeRig } from '../native/model.ts';
import type { NativeWeaponPose, Projection } from '../native/weapon-record.ts';
import type { RigPoseState } from '../policy.ts';
import { ATTACK_MS, CYCLE_MS, KATANA_ATTACK_MS } from '../timing.ts';
import { gripSideOf, isRanged, leanOf } from './generated-weapon.ts';

/** How weapons are held and swung: where the grip is, which way the weapon points, and what the other hand does. */

interface Hold {
  grip: Vec2;
  angle: number;
  a: number;
  b: number;
  d: number;
  /** Points at the viewer, or straight away from them. */
  endOn?: boolean;
}

/** The state of a held weapon, as all functions below need it. */
interface Moment {
  weapon: GeneratedWeapon<unknown>;
  arm: NativeArmModel;
  /** The direction of the figure: to the right of the picture, and towards the viewer. */
  forward: number;
  depth: number;
  gripSide: Side;
  /** The side to which the weapon leans, 1 for right. */
  sign: number;
  /** Progress of an attack, from 0 to 1. */
  t: number | undefined;
}

/** A point in time of a swing, with the position of the grip and the weapon's angle. */
type Key = readonly [at: number, grip: Vec2, angle: number];

function between(keys: readonly Key[], t: number): Pick<Hold, 'grip' | 'angle'> {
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

export const walkSway = ({ pose, motionMs, walkBlend = 1 }: RigPoseState): number =>
  pose === 'walk' || pose === 'run' ? Math.sin((motionMs / CYCLE_MS) * Math.PI * 2) * walkBlend : 0;

export function generatedWeaponPose(
  rig: NativeRig,
  weapon: NonNullable<NativeRig['generatedWeapon']>,
  state: RigPoseState,
): NativeWeaponPose {
  const { id, family, twoHand, expansion, contact, pivot } = weapon;
  const { forward, depth } = FACINGS[rig.direction];
  const gripSide = holdingSide(rig, weapon);
  const { attackMs } = state;
  const moment: Moment = {
    weapon,
    arm: rig.armModels[`${gripSide}a`],
    forward,
    depth,
    gripSide,
    sign: leanOf(id, rig.direction),
    t: attackMs === undefined ? undefined : clamp(attackMs / (id === 'sakuraKatana' ? KATANA_ATTACK_MS : ATTACK_MS)),
  };
  const ranged = isRanged(family);
  const hold = ranged ? aimed(moment) : evenly(inSight(moment, expansion ? swung(moment) : struck(moment)), family);
  const { image, tip } = (hold.endOn && weapon.endOn) || weapon;
  const sway = walkSway(state);
  let grip: Vec2 = [hold.grip[0] + 1.2 * forward * sway, hold.grip[1] + 0.5 * Math.abs(sway)];
  let second = secondHand(moment, hold, grip);
  const free = otherSide(gripSide);
  const freeArm = rig.armModels[`${free}a`];
  /** From behind, the second hand isn't visible on the weapon, so only the first needs to reach it. */
  if (expansion) [grip, second] = withinReach(grip, second, moment.arm, twoHand && depth > -0.01 ? freeArm : undefined);
  const other = twoHand ? second : guard(moment, freeArm);
  const projection: Projection = { a: hold.a, b: hold.b, d: hold.d, grip };
  return {
    type: id,
    image,
    pivot,
    tip,
    gripSide,
    twoHand,
    ranged,
    firearm: family !== 'crossbow',
    contact,
    stage: stageOf(weapon, moment.t),
    angle: hold.angle,
    guardArm: family === 'knuckle',
    projection,
    arms: gripSide === 'l' ? { l: { H: grip }, r: { H: other } } : { l: { H: other }, r: { H: grip } },
    generatedPose: true,
    expansion,
  };
}

/** In the north-east view, the back hides the usual arm, so the near one holds the weapon, unless it has a shield. */
const holdingSide = ({ direction, expansionShield }: NativeRig, { id, twoHand }: GeneratedWeapon<unknown>): Side =>
  direction === 'north-east' && !twoHand && !expansionShield ? 'l' : gripSideOf(id);

/** Distance from the middle of a back at which hands are visible beside it. */
const BESIDE_BACK = 26;

/** Moves a weapon sideways if it would be hidden behind the trunk, or raised in front of or behind the head. */
function inSight({ depth, sign, arm }: Moment, hold: Hold): Hold {
  if (Math.abs(depth) < 0.01) return hold;
  const [x, y] = hold.grip;
  const beside = depth < 0 ? 1 : smooth((arm.S[1] + 30 - y) / 16);
  const out = Math.max(sign * (x - 96), BESIDE_BACK);
  return {
    ...hold,
    grip: [mix(x, 96 + sign * out, beside), y],
    angle: mix(hold.angle, sign * Math.max(sign * hold.angle, 0), beside),
  };
}

/** At other slopes, the pixels of a straight edge form uneven steps, and a blade looks frayed. */
const EVEN_SLOPES = [0, Math.atan(0.5), Math.PI / 4, Math.atan(2), Math.PI / 2];

/** Rotates a weapon to the nearest even slope. Knives are drawn diagonally, so theirs are multiples of 45°. */
function evenly(hold: Hold, family: string): Hold {
  const { angle, d } = hold;
  const seen = Math.atan2(Math.sin(angle), d * Math.cos(angle));
  const quarter = Math.floor(seen / (Math.PI / 2)) * (Math.PI / 2);
  const slopes = family === 'knife' ? [0, Math.PI / 4, Math.PI / 2] : EVEN_SLOPES;
  const rest = slopes.reduce((best, slope) =>
    Math.abs(seen - quarter - slope) < Math.abs(seen - quarter - best) ? slope : best,
  );
  return { ...hold, b: 0, angle: Math.atan2(Math.sin(quarter + rest), Math.cos(quarter + rest) / d) };
}

/** How far a weapon on the hidden far side is moved, to be visible beside the other hand, or beside the hip. */
const CLEAR_OF_HAND = 10;
const CLEAR_OF_HIP = 46;

/** Where a weapon rests: before the body in both hands, or beside it in one. */
function atRest({ weapon, arm, forward, depth, gripSide, sign }: Moment): Hold {
  const across = weapon.expansion || gripSide === 'r' ? 6 : -6;
  const inView = forward < 0.01 || depth > 0.01 || (depth < -0.01 && gripSide === 'l');
  const hidden = inView ? 0 : depth < -0.01 ? CLEAR_OF_HIP : CLEAR_OF_HAND;
  return {
    grip: weapon.twoHand ? [96 + depth * across + 14 * forward, 91] : [arm.H[0] + 6 * forward + hidden, 104],
    angle: sign * (weapon.family === 'knife' ? 0.35 : 0.8),
    a: 1,
    b: 0.1 * depth,
    d: 1,
  };
}

/** The fraction of an attack in which a gun recoils. */
const RECOIL = 0.2;

/** The phase of an attack in Thai. Weapons of the outer districts have their own timing, all others share one. */
export function stageOf({ family, expansion, contact }: GeneratedWeapon<unknown>, t: number | undefined): string {
  const ranged = isRanged(family);
  if (t === undefined || t >= 1) return ranged ? 'ถือพร้อมยิง' : 'ถือ';
  if (ranged) return t < contact ? 'ยกเล็ง' : t < contact + RECOIL ? 'ยิง' : 'คืนแนวเล็ง';
  const [drawn, over] = expansion ? [Math.max(0.18, contact - 0.22), Math.min(0.88, contact + 0.16)] : [0.32, 0.62];
  return t < drawn ? 'ง้าง' : t < over ? 'ฟาด' : 'คืนท่า';
}

/** How far a blow is wound up, and how far it has struck, from 0 to 1. */
const windOf = (t = 1): number => (t < 0.32 ? smooth(t / 0.32) : t < 0.62 ? 1 - smooth((t - 0.32) / 0.3) : 0);
const hitOf = (t = 0): number => (t < 0.32 ? 0 : t < 0.62 ? smooth((t - 0.32) / 0.3) : 1 - smooth((t - 0.62) / 0.38));

/** How much lower a gun is held when aimed at the viewer, so that it is visible below the chin. */
const LOWERED = 10;

/** Guns and bows are raised to the eye, and recoil when they fire. */
function aimed(moment: Moment): Hold {
  const { weapon, forward, depth, gripSide, sign, t } = moment;
  const { expansion, twoHand, family, contact } = weapon;
  const raised = expansion ? Math.max(0.12, contact - 0.08) : 0.18;
  const aim = t === undefined ? 0 : t < raised ? smooth(t / raised) : t > 0.78 ? 1 - smooth((t - 0.78) / 0.22) : 1;
  const fires = t !== undefined && t >= contact && (expansion || t < 0.43);
  const kick = fires ? 2 * Math.exp(-28 * (t - contact)) : 0;
  /** Pointing at the viewer or away, a gun is hardly visible. At rest it is held across the body, or beside a back. */
  const carried = Math.abs(forward) > 0.01 ? 0 : 1 - aim;
  const a = Math.abs(forward) > 0.01 ? forward : sign * mix(0.35, 1, carried);
  const b = 0.25 * depth * (1 - carried);
  const across = gripSide === 'l' ? -16 : 16;
  const [x, y]: Vec2 = expansion
    ? [96 + depth * (twoHand ? 6 : 16) + forward * (12 + 18 * aim - kick), 91 - (family === 'rifle' ? 24 : 22) * aim]
    : [96 + depth * across + forward * (12 + 14 * aim) - a * kick, 92 - (27 - 4 * Math.abs(depth)) * aim - b * kick];
  const grip: Vec2 = depth < -0.01 ? [96 + sign * (BESIDE_BACK + 12 * Math.abs(forward) * aim) - a * kick, y] : [x, y];
  if (weapon.endOn && aim > 0.5)
    return { angle: 0, a: 1, b: 0, d: 1, grip: depth > 0 ? [x, y + LOWERED] : grip, endOn: true };
  return { angle: -0.5 * carried, a, b, d: 1, grip };
}

const OVERHEAD = new Set(['crowbar', 'reinforcedCrowbar']);

const AHEAD_OF_FACE = 14;

function struck(moment: Moment): Hold {
  const { weapon, arm, forward, depth, sign, t } = moment;
  const rest = atRest(moment);
  const [wind, hit] = [windOf(t), hitOf(t)];
  /** In profile, a weapon that is drawn back would hide the face, so it is raised in front of it. */
  const isProfile = Math.abs(depth) < 0.01;
  if (weapon.family === 'knife') {
    const turn = Math.atan2(forward || 1.5 * sign, -0.4 * depth) - 0.35 * sign;
    const home = Math.atan2(Math.sin(turn), Math.cos(turn));
    const side = 5 * forward * -wind + 10 * Math.abs(depth) * sign * wind + 20 * forward * hit;
    return {
      ...rest,
      grip: [rest.grip[0] + side, 104 - 8 * wind + 8 * depth * hit],
      angle: rest.angle + home * (0.35 * wind + hit),
    };
  }
  if (OVERHEAD.has(weapon.id) && t !== undefined) {
    const [x, y] = arm.S;
    const across = depth * sign;
    const raised: Key = isProfile
      ? [0.28, [x + 26 * forward, y + 8], 0.3 * sign]
      : [0.28, [x + 4 * forward + 8 * across, y + 5], -1.1 * sign];
    const keys: Key[] = [
      [0, rest.grip, 0.8 * sign],
      raised,
      [0.55, [x + 24 * forward - 8 * across, y + 24 + 6 * depth], 1.9 * sign],
      [0.72, [x + 18 * forward - 10 * across, y + 37 + 4 * depth], 2.5 * sign],
      [1, rest.grip, 0.8 * sign],
    ];
    return { ...rest, ...between(keys, t) };
  }
  const [back, turn] = isProfile ? [AHEAD_OF_FACE, -0.45] : [-7, -0.9];
  const side = back * forward * wind + 20 * Math.abs(depth) * sign * wind + 16 * forward * hit;
  return {
    ...rest,
    grip: [rest.grip[0] + side, rest.grip[1] - 26 * wind + 4 * hit],
    angle: rest.angle + sign * (turn * wind + 1.5 * hit),
  };
}

type Swing = readonly [chamber: Vec2, impact: Vec2, follow: Vec2, angles: readonly number[]];

function swingOf({ weapon, arm, forward, depth, sign }: Moment, [restX, restY]: Vec2): Swing {
  const [x, y] = arm.S;
  const across = depth * sign;
  const turned = (...angles: number[]): number[] => angles.map((angle) => angle * sign);
  const long: Swing = [
    [x - 10 * forward + 10 * across, y + 3],
    [x + 24 * forward - 5 * across, y + 21],
    [x + 15 * forward - 12 * across, y + 32],
    turned(0.8, -1.2, 1.6, 2.1, 0.8),
  ];
  /** Towards the viewer or away, a thrust also goes to the side. Otherwise the shaft would look like a stump. */
  const aim = Math.atan2(forward || 0.45 * sign, -0.45 * depth);
  const thrust: Swing = [
    [restX - 8 * forward, restY - 14],
    [x + 32 * forward + 3 * across, y + 18 + 13 * depth],
    [x + 25 * forward + 3 * across, y + 20 + 10 * depth],
    [0.8 * sign, aim, aim, aim, 0.8 * sign],
  ];
  const swings: Readonly<Record<string, Swing>> = {
    spear: thrust,
    knuckle: thrust,
    pole: long,
    glaive: long,
    heavyBlade: long,
    hook: [
      [restX - 5 * forward, restY - 12],
      [x + 28 * forward, y + 28],
      [restX - 10 * forward, restY - 3],
      turned(0.8, 0.1, 1.7, 2.4, 0.8),
    ],
    shortBlade: [
      [restX - 6 * forward, restY - 16],
      [x + 30 * forward, y + 22 + 10 * depth],
      [restX + 8 * forward, restY - 6],
      turned(0.35, -0.5, 1.65, 2.1, 0.35),
    ],
  };
  const heavy: Swing = [
    [x - 8 * forward + 8 * across, y + 1],
    [x + 22 * forward - 6 * across, y + 28 + 5 * depth],
    [x + 16 * forward - 9 * across, y + 38],
    turned(0.8, -0.8, 1.8, 2.4, 0.8),
  ];
  return weapon.id === 'weapon-runwayKnife' ? thrust : (own(swings, weapon.family) ?? heavy);
}

/** In profile, a weapon drawn back behind the shoulder would pass the face twice, so it is raised in front of it. */
function aheadOfFace({ arm, forward, depth, sign }: Moment, [at, grip, angle]: Key): Key {
  if (Math.abs(depth) > 0.01 || angle * sign >= 0) return [at, grip, angle];
  return [at, [arm.S[0] + 28 * forward, arm.S[1] + 8], 0.3 * sign];
}

/** An attack with a weapon of the outer districts, which have their own time of contact. */
function swung(moment: Moment): Hold {
  const { weapon, forward, t = 0 } = moment;
  const { contact, family } = weapon;
  const rest = atRest(moment);
  const [chamber, impact, follow, angles] = swingOf(moment, rest.grip);
  const times = [0, Math.max(0.18, contact - 0.22), contact, Math.min(0.88, contact + 0.16), 1];
  const keys = [rest.grip, chamber, impact, follow, rest.grip].map((grip, i): Key => [times[i]!, grip, angles[i]!]);
  keys[1] = aheadOfFace(moment, keys[1]!);
  /** A spear that is thrust at the viewer looks shorter. */
  const thrust = family === 'spear' ? clamp(Math.min(t / times[1]!, (1 - t) / (1 - times[3]!))) : 0;
  return { ...rest, ...between(keys, t), d: mix(1, 0.24 + 0.76 * Math.max(0.7, Math.abs(forward)), thrust) };
}

function secondHand({ weapon, depth }: Moment, { angle, a, b, d, endOn }: Hold, grip: Vec2): Vec2 {
  const { pivot, tip, supportPoint, family } = weapon;
  if (endOn) return [grip[0] - 7 * depth, grip[1] + 2];
  const seen = ([x, y]: Vec2): Vec2 => {
    const [dx, dy] = [x - pivot[0], y - pivot[1]];
    const [u, v] = [dx * Math.cos(angle) - dy * Math.sin(angle), dx * Math.sin(angle) + dy * Math.cos(angle)];
    return [a * u, d * v + b * u];
  };
  if (supportPoint) {
    const [x, y] = seen(supportPoint);
    return [grip[0] + x, grip[1] + y];
  }
  if (isRanged(family)) return [grip[0] - 3 * a, grip[1] + 3 - 3 * b];
  const axis = seen(tip);
  const length = Math.hypot(...axis) || 1;
  return [grip[0] - (8 * axis[0]) / length, grip[1] - (8 * axis[1]) / length];
}

/** With fist weapons, the free fist protects the chin. */
function guard({ weapon, forward, depth, t }: Moment, { S, H }: LimbPose): Vec2 {
  if (weapon.family !== 'knuckle' || t === undefined) return H;
  const x = depth < -0.01 ? mix(S[0], 96, 0.3) : S[0] + 6 * forward;
  return mixPoint(H, [x, S[1] + 20], smooth(Math.min(t / 0.18, (1 - t) / 0.14)));
}

/** Moves the weapon with both hands towards the shoulders until the arms can reach it. */
function withinReach(grip: Vec2, second: Vec2, arm: LimbPose, other: LimbPose | undefined): [Vec2, Vec2] {
  const hands: [Vec2, Vec2] = [grip, second];
  const arms = other ? [arm, other] : [arm];
  for (let pass = 0; pass < 12; pass++)
    arms.forEach(({ S, E, H }, i) => {
      const [x, y] = hands[i as 0 | 1];
      const far = distance(S, [x, y]);
      const excess = far - 0.93 * (distance(S, E) + distance(E, H));
      if (excess <= 0) return;
      const [dx, dy] = [((S[0] - x) / far) * excess, ((S[1] - y) / far) * excess];
      for (const hand of [0, 1] as const) hands[hand] = [hands[hand][0] + dx, hands[hand][1] + dy];
    });
  return hands;
}
