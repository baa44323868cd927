import { OUTER_WEAPONS } from '../../../shared/items/held-things.ts';
import type { OuterFamily } from '../../../shared/items/held-things.ts';
import { clamp, distance, mixPoint, smooth, type Vec2 } from '../../pixels/curve.ts';
import type { ExpansionWeaponArt } from '../equipment-art.ts';
import type { FacingView, Side } from '../../renderer/facing.ts';
import { ATTACK_MS } from '../timing.ts';

/** How the weapons of the outer districts are held and swung, by kind. */

export type MotionFamily = OuterFamily;

export const EXPANSION_MOTION_FAMILIES: Readonly<Record<string, MotionFamily>> = Object.fromEntries(
  Object.entries(OUTER_WEAPONS).map(([id, { family }]) => [id, family]),
);

const RANGED = new Set(['pistol', 'crossbow', 'rifle']);
const BOTH_HANDS = new Set(['spear', 'pole', 'glaive', 'heavy', 'heavyBlade', ...RANGED]);

export const isRangedFamily = (family: string): boolean => RANGED.has(family);

export interface ExpansionMotion {
  family: MotionFamily;
  /** Position of the grip, on a figure that faces the viewer. */
  center: Vec2;
  angle: number;
  /** Distance from the grip to the second hand, along the weapon. */
  support: number;
  /** Offsets from the grip to the second hand and to the stock. */
  supportVector?: Vec2;
  stockVector?: Vec2;
  /** How far a weapon is raised to the shoulder, from 0 to 1. */
  aim: number;
  ranged: boolean;
  twoHand: boolean;
  pistol: boolean;
  knife: boolean;
  stage: string;
  /** The force of the blow, from 0 to 1. */
  progress: number;
  reload?: boolean;
}

/** The angle of barrels in the art of guns. */
export const BARREL = Math.atan2(10.8, 12);
/** Vertical scale of what points at the viewer, as it is seen from above. */
const SQUASH = 0.65;

interface Hold {
  center: Vec2;
  angle: number;
  support: number;
}

/** `p` is the force of the blow, `lift` the row of a heavy weapon's grip. */
function holdOf(id: string, family: MotionFamily, p: number, lift: number): Hold {
  switch (family) {
    case 'shortBlade':
      return { center: [115 + 5 * p, 101 - 12 * p], angle: 0.35 + 1.8 * p, support: 14 };
    case 'club':
      return { center: [113 + 4 * p, 104 - 15 * p], angle: 0.5 + 2 * p, support: 14 };
    case 'hook':
      return { center: [115 - 10 * p, 104 - 8 * p], angle: 1.2 + 1.1 * p, support: 14 };
    case 'knuckle':
      return { center: [115 + 6 * p, 88 - 8 * p], angle: 0, support: 14 };
    case 'spear':
      return { center: [90 + 10 * p, 92], angle: Math.PI / 2, support: 18 };
    case 'pole':
      return { center: [91 + 5 * p, 92], angle: 0.6 + 1.8 * p, support: 16 };
    case 'glaive':
      return { center: [91 + 5 * p, 92], angle: 0.7 + 1.8 * p, support: 16 };
    case 'heavy':
      return {
        center: [96, lift],
        angle: id === 'gear-freightMace' ? 0.55 + 1.2 * p : 0.65 + 0.3 * p,
        support: 10,
      };
    case 'heavyBlade':
      return { center: [96, lift], angle: 0.55 + 0.95 * p, support: 10 };
    case 'pistol':
      return { center: [108, 91], angle: Math.PI / 2 + BARREL, support: 7 };
    case 'crossbow':
    case 'rifle':
      return { center: [98, 85], angle: Math.PI / 2 + BARREL, support: 18 };
  }
}

/** The row of a heavy weapon's grip, which rises slowly and falls quickly. */
function heavyLift(t: number, attack: boolean): number {
  if (!attack || t >= 0.58) return 103;
  return t < 0.38 ? 103 - 33 * smooth(t / 0.38) : 70 + 33 * ((t - 0.38) / 0.2) ** 2;
}

/** How a weapon is held, or swung `elapsed` ms into an attack. Undefined if it isn't from the outer districts. */
export function expansionMotion(
  id: string,
  elapsed: number,
  attack: boolean,
  metadata?: ExpansionWeaponArt,
): ExpansionMotion | undefined {
  const family = Object.hasOwn(EXPANSION_MOTION_FAMILIES, id) ? EXPANSION_MOTION_FAMILIES[id] : undefined;
  if (!family) return undefined;
  const t = attack ? clamp(elapsed / ATTACK_MS) : 0;
  const progress = t < 0.5 ? smooth(t / 0.5) : 1 - smooth((t - 0.5) / 0.5);
  const { center, angle, support } = holdOf(id, family, progress, heavyLift(t, attack));
  const ranged = RANGED.has(family);
  const recoil = ranged && attack && t >= 0.25 ? Math.exp(-15 * (t - 0.25)) : 0;
  return {
    family,
    center: [center[0] - 3 * recoil, center[1]],
    angle,
    support,
    supportVector: fromGrip(metadata, metadata?.support),
    stockVector: fromGrip(metadata, metadata?.stock),
    aim: attack ? smooth(Math.min(1, t / 0.22)) : 0,
    ranged,
    twoHand: BOTH_HANDS.has(family),
    pistol: family === 'pistol',
    knife: family === 'shortBlade',
    stage: !attack ? `ถือ ${family}` : t < 0.38 ? 'เตรียม' : t < 0.58 ? 'ปล่อย' : 'คืนท่า',
    progress,
  };
}

/** Offset of a point in the art from the grip, in pixels of the frame. */
function fromGrip(art: ExpansionWeaponArt | undefined, point: Vec2 | undefined): Vec2 | undefined {
  if (!art || !point) return undefined;
  const scale = art.worldLength / distance(art.grip, art.tip);
  return [(point[0] - art.grip[0]) * scale, (point[1] - art.grip[1]) * scale];
}

const turned = ([x, y]: Vec2, angle: number): Vec2 => [
  Math.cos(angle) * x - Math.sin(angle) * y,
  Math.sin(angle) * x + Math.cos(angle) * y,
];

const squashed = (vector: Vec2, angle: number): Vec2 => {
  const [x, y] = turned(vector, angle - BARREL);
  return [x, SQUASH * y];
};

/** The position of a gun that is aimed at the viewer, with its stock at the shoulder. */
export function expansionFrontStock(center: Vec2, { stockVector, aim }: ExpansionMotion, angle: number): Vec2 {
  if (!stockVector || !aim) return center;
  const [x, y] = squashed(stockVector, angle);
  return mixPoint(center, [115 - x, 55 - y], aim);
}

export function expansionFrontSupport([x, y]: Vec2, { supportVector, support }: ExpansionMotion, angle: number): Vec2 {
  const [dx, dy] = supportVector ? squashed(supportVector, angle) : [0, SQUASH * support];
  return [x + dx, y + dy];
}

export interface Grips {
  grip: Vec2;
  /** Positions of the hands; `l` is missing if it holds nothing. */
  targets: { r: Vec2; l?: Vec2 };
}

/** A hand, and its offset from the grip. */
export type Held = readonly [side: Side, offset: Vec2];

type Shoulders = readonly { side: Side; S: Vec2 }[];

const nearSide = ({ si }: FacingView): Side => (si >= 0 ? 'l' : 'r');

/** How far ahead an arm begins. Both move towards the chest, except from behind, where the whole back is visible. */
export const shoulderDepth = (view: FacingView, side: Side): number =>
  view.back ? 0 : side === nearSide(view) ? -10 : 10;

const shouldersIn = (view: FacingView, arms: Shoulders): Record<Side, Vec2> =>
  Object.fromEntries(arms.map(({ side, S }) => [side, view.point(S, shoulderDepth(view, side))])) as Record<Side, Vec2>;

const ARM_REACH = 56.5;

/** Moves what is held in both hands towards the shoulders until the arms can reach it. */
export function gripsInReach(view: FacingView, grip: Vec2, offsets: readonly Held[], arms: Shoulders): Grips {
  const shoulders = shouldersIn(view, arms);
  for (let pass = 0, moved = true; pass < 12 && moved; pass++) {
    moved = false;
    for (const [side, [dx, dy]] of offsets) {
      const hand: Vec2 = [grip[0] + dx, grip[1] + dy];
      const far = distance(shoulders[side], hand);
      if (far <= ARM_REACH) continue;
      const share = 1 - ARM_REACH / far;
      grip = [grip[0] + (shoulders[side][0] - hand[0]) * share, grip[1] + (shoulders[side][1] - hand[1]) * share];
      moved = true;
    }
  }
  const targets: Grips['targets'] = { r: grip };
  for (const [side, [dx, dy]] of offsets) targets[side] = [grip[0] + dx, grip[1] + dy];
  return { grip, targets };
}

const RELOADING: Partial<Record<MotionFamily, Vec2>> = { rifle: [14, 20], crossbow: [22, -11], pistol: [-3, 5] };

/** How a weapon is skewed when it is seen from a side: x' = a·x, y' = b·x + y. */
export function propSkew({ co, si }: Pick<FacingView, 'co' | 'si'>): { a: number; b: number } {
  const sideways = Math.abs(si) > 0.1;
  return { a: Math.sign(sideways ? si : co) * Math.max(0.86, Math.abs(co)), b: sideways ? 0.19 * co : 0 };
}

/** The positions of a weapon and the hands on it, as seen from another direction. */
export function expansionProjectedGrips(
  view: FacingView,
  motion: ExpansionMotion | undefined,
  center: Vec2,
  angle: number,
  arms: Shoulders,
  recoil = 0,
): Grips | undefined {
  if (!motion) return undefined;
  const { co, si } = view;
  const { ranged, twoHand, family, aim, stockVector, supportVector, support, reload } = motion;
  const along = Math.atan2(0.45 * co, si);
  let grip = view.point(center, 25);

  const offsets: Held[] = [['r', [0, 0]]];
  if (twoHand && ranged) {
    const held: Vec2 = reload
      ? (RELOADING[family] ?? [0, 0])
      : motion.pistol
        ? [-3, 3]
        : (supportVector ?? [support, 0]);
    offsets.push(['l', turned(held, along - 0.14 * recoil)]);
  } else if (twoHand) {
    const { a, b } = propSkew(view);
    const [dx, dy] = [Math.sin(angle) * support, -Math.cos(angle) * support];
    offsets.push(['l', [a * dx, b * dx + dy]]);
  }

  if (aim && stockVector) {
    const [x, y] = turned(stockVector, along);
    const [left, top] = shouldersIn(view, arms)[nearSide(view)];
    grip = mixPoint(grip, [left - x, top - y], aim);
  }
  return gripsInReach(view, grip, offsets, arms);
}
