/*
 * Defines the special skills of the expansion bosses and the ground they cover. When a skill
 * begins, the boss's position, direction and landing point are fixed in an action. Shapes are
 * stored as polygons relative to the boss and are turned into world coordinates from that action
 * on each request. The warning and the hit test use the same polygons, so what is drawn and what
 * hurts cannot drift apart.
 */
import { distance, stepLength } from '../kit/distance.ts';
import { own } from '../kit/own.ts';
import type { BossDebuff, BossSpecial, BossSpecialShape } from '../types/enemies.ts';
import type { Point } from '../types/world.ts';

type Row = [name: string, shape: BossSpecialShape, damage: number, windup: number, cooldown: number];

/**
 * Extras are spread last and so replace the defaults: the rail skill recovers in 1400 instead of
 * 900.
 */
const special = ([name, shape, damage, windup, cooldown]: Row, extras?: Partial<BossSpecial>): BossSpecial =>
  Object.freeze({ name, shape, damage, windup, cooldown, recovery: 900, range: 3, ...extras });

/**
 * Frozen separately because freezing the skill does not reach nested objects.
 */
const debuff = (effect: BossDebuff): Partial<BossSpecial> => ({ debuff: Object.freeze(effect) });

// prettier-ignore
export const EXPANSION_BOSS_SPECIALS = Object.freeze<Record<string, BossSpecial>>({
  'boss-freightKing':     special(['โซ่กวาดลาน', 'chain', 112, 1600, 11500]),
  'boss-overpassCrawler': special(['ตกจากคาน', 'landing', 126, 1800, 12500], { radius: 0.85 }),
  'boss-campusChampion':  special(['วิ่งไล่ขย้ำ', 'zigzag', 139, 1500, 12000]),
  'boss-hangarWarden':    special(['ปีกเหล็กถล่ม', 'triangle', 154, 1900, 14000],
    debuff({ kind: 'bleed', name: 'เลือดไหล', ticks: 3, damage: 7, interval: 1000 })),
  'boss-terminalHowler':  special(['เสียงแตกสะท้อน', 'split', 128, 1700, 13000],
    debuff({ kind: 'weaken', name: 'เสียงกรีดรบกวน', amount: 0.12, duration: 4000 })),
  'boss-mallTitan':       special(['บันไดเลื่อนบดพื้น', 'slam', 188, 2200, 15000]),
  'boss-canalMatriarch':  special(['โคลนซัดตลิ่ง', 'crescent', 146, 1800, 14000],
    debuff({ kind: 'slow', name: 'โคลนเหนียว', amount: 0.3, duration: 4000 })),
  'boss-chemicalForeman': special(['วาล์วพิษแตก', 'spray', 159, 2000, 16000],
    debuff({ kind: 'poison', name: 'พิษสารเคมี', ticks: 4, damage: 9, interval: 1000 })),
  'boss-civicBulwark':    special(['โล่ปิดทาง', 'shield', 224, 2100, 15500]),
  'boss-railConductor':   special(['รางประหาร', 'rails', 82, 2200, 17000],
    { recovery: 1400, pulseOffsets: Object.freeze([0, 450, 900]), totalDamage: 246 }),
});

/** The area of one use of a skill, fixed when the boss begins it. */
export interface SpecialAction {
  shape: BossSpecialShape;
  origin: Point;
  /** Direction from the boss to its target, in radians. */
  facing: number;
  landing: Point;
  /**
   * Starts as a new empty list for every action, so uses of a skill do not share it.
   */
  resolvedPulses: number[];
  route?: Point[];
}

/** Tiles ahead of the boss and to its side. */
type Local = readonly [forward: number, side: number];

// prettier-ignore
const ZIGZAG: Local[] = [[0, 0], [1, -0.65], [2, 0.55], [2.65, -0.2]];
/**
 * The longest leap. Together with the landing radius of 0.85 it comes to exactly 3, the reach used
 * by the hit test; raising either alone would cut off the far side of the circle.
 */
const LEAP = 2.15;
/**
 * The landing polygon uses this constant and not the radius in the skill table, so the two must be
 * changed together.
 */
const LANDING_RADIUS = 0.85;
const REACH = 3;
/**
 * Tolerance for rounding errors, so that points on a border count as hits after rotation.
 */
const EDGE = 1e-8;

/**
 * Rotates the local point by the facing and then moves it to the origin. With a facing of a
 * quarter turn, one tile forward from (0, 0) becomes (0, 1).
 */
function toWorld({ origin, facing }: Pick<SpecialAction, 'origin' | 'facing'>, [forward, side]: Local): Point {
  const [cos, sin] = [Math.cos(facing), Math.sin(facing)];
  return { x: origin.x + cos * forward - sin * side, y: origin.y + sin * forward + cos * side };
}

/**
 * The position is copied, so an enemy that moves later does not drag the marked area along. If
 * enemy and target share a point, the facing is 0 and the leap lands on the spot.
 */
export function makeBossSpecial(def: Pick<BossSpecial, 'shape'>, enemy: Point, target: Point): SpecialAction {
  const [dx, dy] = [target.x - enemy.x, target.y - enemy.y];
  const stance = { origin: { x: enemy.x, y: enemy.y }, facing: Math.atan2(dy, dx) };
  // A near target is landed on exactly, a far one only approached: at distance 10 the landing
  // point is 2.15 tiles ahead.
  const landing = toWorld(stance, [Math.min(LEAP, stepLength(dx, dy)), 0]);
  const action: SpecialAction = { shape: def.shape, ...stance, landing, resolvedPulses: [] };
  if (def.shape !== 'zigzag') return action;
  return { ...action, route: ZIGZAG.map((turn) => toWorld(stance, turn)) };
}

/** A part of a ring: along its outer edge and back along the inner one. */
function ringSector(inner: number, outer: number, halfAngle: number): Local[] {
  // 25 points make 24 equal steps from the given angle to its negative. For a half angle of 1.2,
  // each step is 0.1 radians.
  const arc = (radius: number, from: number): Local[] =>
    Array.from({ length: 25 }, (_, i) => {
      const angle = from - (2 * from * i) / 24;
      return [radius * Math.cos(angle), radius * Math.sin(angle)];
    });
  // The inner arc runs in the opposite direction, so the outline closes without crossing itself.
  return [...arc(outer, -halfAngle), ...arc(inner, halfAngle)];
}

/** Parallel strips of equal size in front of the boss. */
const lanes = (centres: number[], halfWidth: number, from: number, to: number): Local[][] =>
  centres.map((c) => [
    [from, c - halfWidth],
    [to, c - halfWidth],
    [to, c + halfWidth],
    [from, c + halfWidth],
  ]);

// prettier-ignore
const VOLUMES: Record<Exclude<BossSpecialShape, 'landing'>, Local[][]> = {
  chain: [ringSector(0.6, 3, 1.2)],
  zigzag: [[[0, -0.36], [1, -1.05], [2, 0.2], [2.65, -0.5], [2.9, 0.05], [2, 0.9], [1, -0.3], [0, 0.36]]],
  triangle: [[[0.4, 0], [2.6, -1.2], [2.6, 1.2]]],
  split: [
    [[0.2, -0.35], [2.6, -1.25], [2.6, -0.65], [0.2, -0.08]],
    [[0.2, 0.08], [2.6, 0.65], [2.6, 1.25], [0.2, 0.35]],
  ],
  slam: [[[0.25, -1], [2.65, -1], [2.65, 1], [0.25, 1]]],
  crescent: [ringSector(1.15, 3, 1.05)],
  spray: [[[0.15, 0], [2.7, -1.2], [2.7, 1.2]]],
  shield: lanes([-0.8, 0, 0.8], 0.32, 0.15, 2.3),
  rails: lanes([-0.95, 0, 0.95], 0.22, 0.1, 2.75),
};

/**
 * Forty points, 9 degrees apart, stand in for the circle. Its straight sides lie slightly inside
 * the true radius.
 */
const landingCircle = ({ x, y }: Point): Point[] =>
  Array.from({ length: 40 }, (_, i) => {
    const angle = (i * Math.PI) / 20;
    return { x: x + LANDING_RADIUS * Math.cos(angle), y: y + LANDING_RADIUS * Math.sin(angle) };
  });

type WithSpecial = { special?: unknown } | null | undefined;

/**
 * The cast checks nothing. Callers handle a missing action, and an unknown shape is caught by the
 * own-key lookup of its polygons.
 */
const specialOf = (action: WithSpecial) => action?.special as SpecialAction | null | undefined;

/** The hit area as polygons, used both for the drawn warning and for the damage. */
export function bossSpecialVolumes(action: WithSpecial): Point[][] {
  const use = specialOf(action);
  if (!use) return [];
  if (use.shape === 'landing') return [landingCircle(use.landing)];
  // For rails the polygon order carries meaning, since the index of a lane is also its pulse
  // number.
  return (own(VOLUMES, use.shape) ?? []).map((polygon) => polygon.map((point) => toWorld(use, point)));
}

export function bossSpecialContains(action: WithSpecial, point: Point, pulse = 0): boolean {
  const use = specialOf(action);
  // A cheap early exit for distant points. The present shapes all fit within 3 tiles, so it
  // removes no part of them.
  if (!use || distance(point, use.origin) > REACH + EDGE) return false;
  // Rails hit one lane per pulse: pulse 0 strikes the lane at -0.95, pulse 1 the centre, pulse 2
  // the one at 0.95. A higher number hits nothing. Other shapes strike with their whole area on
  // any pulse.
  const strikes = (volume: number): boolean => use.shape !== 'rails' || volume === pulse;
  return bossSpecialVolumes(action).some((polygon, i) => strikes(i) && inPolygon(point, polygon));
}

/**
 * Counts how many sides a ray towards larger x crosses; an odd number means the point is inside.
 * This also works for shapes with notches, such as the zigzag and the ring sectors.
 */
function inPolygon(p: Point, polygon: Point[]): boolean {
  let inside = false;
  // Starting from the last corner includes the side that closes the polygon.
  let a = polygon.at(-1)!;
  for (const b of polygon) {
    // Borders are settled first, because the crossing count alone gives uneven answers there.
    if (onEdge(p, a, b)) return true;
    // One end must lie above the point's y and the other not. This also rules out horizontal
    // sides, which would divide by zero in the next step.
    const straddles = a.y > p.y !== b.y > p.y;
    if (straddles && p.x < ((b.x - a.x) * (p.y - a.y)) / (b.y - a.y) + a.x) inside = !inside;
    a = b;
  }
  return inside;
}

/**
 * The cross product is near 0 for points on the endless line through a and b; the bounds then
 * limit it to the side between them.
 */
const onEdge = (p: Point, a: Point, b: Point): boolean =>
  Math.abs((b.x - a.x) * (p.y - a.y) - (b.y - a.y) * (p.x - a.x)) < EDGE &&
  p.x >= Math.min(a.x, b.x) - EDGE &&
  p.x <= Math.max(a.x, b.x) + EDGE &&
  p.y >= Math.min(a.y, b.y) - EDGE &&
  p.y <= Math.max(a.y, b.y) + EDGE;
