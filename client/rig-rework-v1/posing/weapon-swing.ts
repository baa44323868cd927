import { clamp, mix, mixPoint, smooth, type Vec2 } from '../../pixels/curve.ts';
import { BARREL, type ExpansionMotion } from '../equipment/expansion-motion.ts';
import { katanaSwing } from '../fitting/katana-swing.ts';
import { ATTACK_MS } from '../timing.ts';

/** The position of a held thing, at rest and during an attack, for a figure that faces the viewer. */
export interface Swing {
  center: Vec2;
  angle: number;
  /** The force of the blow, or of a gun's recoil, from 0 to 1. */
  u: number;
  stage: string;
  pistolPhase: string;
  recoil: number;
  shot: boolean;
  /** The direction in which a katana points. */
  forward?: Vec2;
}

const CROWBARS = new Set(['crowbar', 'reinforcedCrowbar']);
const PISTOL = 'restoredPistol';
const KNIVES = new Set(['kitchenKnife', 'surgicalKnife']);
const AT_REST = 'พัก';

export const isCrowbar = (id: string): boolean => CROWBARS.has(id);
export const isTwoHanded = (id: string, motion: ExpansionMotion | undefined): boolean =>
  motion?.twoHand ?? (isCrowbar(id) || id === 'sakuraKatana');
export const isPistol = (id: string, motion: ExpansionMotion | undefined): boolean => motion?.pistol ?? id === PISTOL;

interface Blow {
  x: number;
  y: number;
  angle: number;
  u: number;
  stage: string;
}

/** Angles of a bar in both hands: at rest with its head up, raised over the shoulder, and at the end of the blow. */
const READY = -0.7;
const WOUND_UP = -2;
const STRUCK = 0.35;
/** Offsets of the bar from the path of `blow`: near the belly at rest, and beside the face when raised. */
const [AT_THE_BELLY, BESIDE_THE_FACE]: [Vec2, Vec2] = [
  [0, -11],
  [15, 5],
];

/** The path of an attack: up over the head, down, and back. */
function blow(elapsed: number): Blow {
  if (elapsed < 0 || elapsed >= ATTACK_MS) return { x: 96, y: 111, angle: READY, u: 0, stage: 'ถือ' };
  const t = elapsed / ATTACK_MS;
  const force = (y: number): number => clamp((111 - y) / 68);
  if (t < 0.38) {
    const w = smooth(t / 0.38);
    const y = mix(111, 43, w);
    return { x: 96, y, angle: mix(READY, WOUND_UP, w), u: force(y), stage: 'ง้าง' };
  }
  if (t < 0.56) {
    const w = (t - 0.38) / 0.18;
    const y = mix(43, 121, w * w);
    return { x: mix(96, 100, w), y, angle: mix(WOUND_UP, STRUCK, w * w), u: force(y), stage: 'ฟาด' };
  }
  const w = smooth((t - 0.56) / 0.44);
  const y = mix(121, 111, w);
  return { x: mix(100, 96, w), y, angle: mix(STRUCK, READY, w), u: force(y), stage: 'คืนท่า' };
}

const AIM_MS = 130;
const LEVEL = Math.PI / 2 + BARREL;

function pistolSwing(elapsed: number, attack: boolean): Omit<Swing, 'stage'> {
  const active = attack && elapsed >= 0 && elapsed < ATTACK_MS;
  const aim = active ? Math.min(1, elapsed / AIM_MS) : 0;
  const held: Vec2 = [mix(110, 113, aim), mix(95, 86, aim)];
  if (!active || elapsed < AIM_MS)
    return {
      center: held,
      angle: LEVEL,
      u: 0,
      pistolPhase: active ? 'ยกเล็ง' : 'ถือพร้อมยิง',
      recoil: 0,
      shot: false,
    };
  const since = elapsed - AIM_MS;
  const recoil = since < 25 ? since / 25 : since < 170 ? Math.exp(-(since - 25) / 45) : 0;
  const lowered = clamp((elapsed - 400) / 240);
  const kicked: Vec2 = [held[0] - 4 * recoil * Math.cos(LEVEL), held[1] - 4 * recoil * Math.sin(LEVEL)];
  return {
    center: mixPoint(kicked, [110, 95], lowered),
    angle: LEVEL - 0.14 * recoil * (1 - lowered),
    u: recoil,
    pistolPhase: since < 25 ? 'ยิง' : since < 170 ? 'แรงถีบ' : 'คืนแนวเล็ง',
    recoil,
    shot: since < 65,
  };
}

type Key = readonly [until: number, center: Vec2, angle: number, stage: string];

/** Sticks that are held in one hand: their position at rest, and those that they pass during an attack. */
const STICKS: Readonly<
  Record<string, { held: string; keys: readonly [rest: Key, wind: Key, strike: Key, back: Key] }>
> = {
  nailedBat: {
    held: 'ถือไม้ข้างไหล่',
    keys: [
      [0, [121, 77], Math.PI + 0.3, ''],
      [0.4, [125, 65], Math.PI - 0.65, 'ง้างไม้'],
      [0.6, [95, 108], Math.PI + 1.65, 'ฟาดขวาง'],
      [1, [121, 77], Math.PI + 0.3, 'คืนไม้'],
    ],
  },
  khomFaek: {
    held: 'ถือคมแฝกมือเดียว',
    keys: [
      [0, [119, 101], 1.55, ''],
      [0.34, [124, 72], 2, 'ง้างคมแฝก'],
      [0.56, [98, 109], 3.8, 'ฟาดคมแฝกมือเดียว'],
      [1, [119, 101], 1.55, 'คืนคมแฝก'],
    ],
  },
};

function stickSwing(
  id: string,
  elapsed: number,
  attack: boolean,
): Pick<Swing, 'center' | 'angle' | 'stage'> | undefined {
  const stick = STICKS[id];
  if (!stick) return undefined;
  const { held, keys } = stick;
  if (!attack || elapsed < 0 || elapsed >= ATTACK_MS) return { center: keys[0][1], angle: keys[0][2], stage: held };
  const t = elapsed / ATTACK_MS;
  const next = keys.findIndex(([until]) => t < until);
  const [from, center, angle] = keys[next - 1]!;
  const [until, to, turned, stage] = keys[next]!;
  const w = smooth((t - from) / (until - from));
  return { center: mixPoint(center, to, w), angle: mix(angle, turned, w), stage };
}

export interface Striking {
  id: string;
  /** Milliseconds since the attack began; negative without one. */
  elapsed: number;
  attack: boolean;
  seated: boolean;
  motion: ExpansionMotion | undefined;
  guard: Vec2 | undefined;
}

/** The position of any weapon in `kitPose`. */
export function weaponSwing({ id, elapsed, attack, seated, motion, guard }: Striking): Swing {
  const { x, y, angle, u, stage } = blow(elapsed);
  const plain = { u, stage, pistolPhase: AT_REST, recoil: 0, shot: false };
  if (isCrowbar(id)) {
    const [dx, dy] = mixPoint(AT_THE_BELLY, BESIDE_THE_FACE, u);
    return { ...plain, center: [x + dx, y + dy], angle };
  }
  if (isPistol(id, motion)) {
    const shot = pistolSwing(elapsed, attack);
    return { ...shot, stage: shot.pistolPhase };
  }
  if (!seated && id === 'sakuraKatana' && guard) return { ...plain, ...katanaSwing(attack ? elapsed : -1, guard) };
  if (!seated && id === 'restoredBaton')
    return {
      ...plain,
      center: [117 + 6 * u, mix(118, 62, u)],
      angle: Math.PI + 0.15 - (Math.PI + 0.8) * u,
      stage: u > 0.05 ? 'ฟาดกระบอง' : 'ถือมือเดียว',
    };
  const stick = seated ? undefined : stickSwing(id, elapsed, attack);
  if (stick) return { ...plain, ...stick };
  if (motion?.knife ?? KNIVES.has(id))
    return {
      ...plain,
      center: [117 - 12 * u, 111 - 30 * u],
      angle: -0.55 * u,
      stage: stage === 'ฟาด' ? 'แทง' : stage,
    };
  return { ...plain, center: [117 + 4 * u, y], angle: -0.7 * u + (stage === 'คืนท่า' ? 0.4 : 0) };
}
