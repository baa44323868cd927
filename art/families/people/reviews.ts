/*
 * Simulates each expansion boss's special attack in steps of 50 ms and writes the frames as JSON.
 * `record` plays one scene: the player walks to a spot found by `nearest`, a pulse that has come
 * due is tested against where the player then stands, and due wounds are deducted before the frame
 * is stored. It runs twice per boss, once with a player who seeks the strike and once with one who
 * avoids it. Positions, health and buffs belong to a single run.
 */
import {
  bossSpecialContains,
  EXPANSION_BOSS_SPECIALS,
  makeBossSpecial,
  type SpecialAction,
} from '../../../shared/enemies/expansion-boss-specials.ts';
import { BOSSES, WALKING_SPEED } from '../../tables.ts';
import type { BossSpecial } from '../../../shared/types/enemies.ts';
import type { Point } from '../../../shared/types/world.ts';
import { family } from '../../kit/output.ts';

/** Recordings of every district boss's special attack, on a player who is hit and on one who dodges. */

const STEP = 50;
/** Time of the first frame in milliseconds, as the review page expects it. */
const START = 100_000;
const REST = 800;
const REACTION = 400;
const HEALTH = 1000;
const BOSS: Point = { x: 14, y: 8 };
const PLAYER: Point = { x: 15.8, y: 8 };

interface Buff {
  name: string;
  until: number;
  /** Damage of a bleeding wound, and when it is due. */
  wounds: { at: number; damage: number }[];
}

const rounded = ({ x, y }: Point): Point => ({ x: Math.round(x * 1000) / 1000, y: Math.round(y * 1000) / 1000 });
const distance = (a: Point, b: Point): number => Math.hypot(a.x - b.x, a.y - b.y);

/** Positions within four tiles of the boss. */
const SPOTS: readonly Point[] = Array.from({ length: 41 * 41 }, (_, i) => ({
  x: BOSS.x - 4 + 0.2 * (i % 41),
  y: BOSS.y - 4 + 0.2 * Math.floor(i / 41),
}));

const around = ({ x, y }: Point, by: number): Point[] => [
  { x, y },
  { x: x - by, y },
  { x: x + by, y },
  { x, y: y - by },
  { x, y: y + by },
];

/**
 * `from` comes first and only a strictly nearer spot replaces the best, so a player who already
 * stands well stays put. At least one spot must suit, because `reduce` throws on an empty list
 * when it has no starting value.
 */
const nearest = (from: Point, suits: (spot: Point) => boolean): Point =>
  [from, ...SPOTS].filter(suits).reduce((best, spot) => (distance(from, spot) < distance(from, best) ? spot : best));

function walk(player: Point, goal: Point): void {
  const left = distance(player, goal);
  // With no distance left the share is 0, which avoids dividing by zero. The cap of 1 keeps the
  // player from overshooting the goal.
  const share = left && Math.min(1, (WALKING_SPEED * STEP) / 1000 / left);
  player.x += (goal.x - player.x) * share;
  player.y += (goal.y - player.y) * share;
}

function affliction({ debuff }: BossSpecial, now: number): Buff[] {
  if (!debuff) return [];
  if (!('ticks' in debuff)) return [{ name: debuff.name, until: now + debuff.duration, wounds: [] }];
  const { name, ticks, damage, interval } = debuff;
  // Three ticks 1000 ms apart fall due 1000, 2000 and 3000 ms after the hit, and the buff ends
  // together with the last one.
  const wounds = Array.from({ length: ticks }, (_, i) => ({ at: now + (i + 1) * interval, damage }));
  return [{ name, until: now + ticks * interval, wounds }];
}

function record(id: string, takesIt: boolean) {
  const rules = EXPANSION_BOSS_SPECIALS[id]!;
  const offsets = rules.pulseOffsets ?? [0];
  const [boss, player] = [{ ...BOSS }, { ...PLAYER }];
  const special: SpecialAction = makeBossSpecial(rules, boss, player);
  const strikeAt = START + rules.windup;
  const until = strikeAt + offsets.at(-1)! + rules.recovery;
  const struck = (point: Point, pulse: number): boolean => bossSpecialContains({ special }, point, pulse);
  let hp = HEALTH;
  let buffs: Buff[] = [];
  const frames = [];

  for (let now = START; now <= until + REST; now += STEP) {
    const pulse = special.resolvedPulses.length;
    if (pulse < offsets.length) {
      // To be hit, the spot and four points 0.1 around it must lie in the coming pulse. To dodge,
      // the points 0.3 around it must be clear of all pulses, so that one walk is enough.
      const suits = (spot: Point): boolean =>
        takesIt
          ? around(spot, 0.1).every((point) => struck(point, pulse))
          : around(spot, 0.3).every((point) => offsets.every((_, i) => !struck(point, i)));
      if (now >= START + REACTION) walk(player, nearest(player, suits));
      if (now >= strikeAt + offsets[pulse]!) {
        if (struck(player, pulse)) {
          hp -= rules.damage;
          buffs = affliction(rules, now);
        }
        special.resolvedPulses.push(pulse);
        // The boss moves to its landing point or to the end of its route. Without either it stays
        // where it is, as `Object.assign` ignores undefined.
        Object.assign(boss, rules.shape === 'landing' ? special.landing : special.route?.at(-1));
      }
    }
    for (const { wounds } of buffs) while (wounds[0] && wounds[0].at <= now) hp -= wounds.shift()!.damage;
    // Has to follow the wounds: the last wound is due exactly when its buff ends, so filtering
    // first would drop it before it counts.
    buffs = buffs.filter((buff) => buff.until > now);
    const action = { type: 'attack', at: START, strikeAt, until, range: rules.range };
    // The pulse list is copied because it keeps growing; if shared, earlier frames would show
    // later pulses as resolved.
    frames.push({
      time: now - START,
      enemy: {
        id,
        skinId: id,
        bossId: id,
        ...rounded(boss),
        hp: HEALTH,
        facing: special.facing,
        action:
          now < until ? { ...action, special: { ...special, resolvedPulses: [...special.resolvedPulses] } } : null,
      },
      player: { ...rounded(player), hp, buffs: buffs.map(({ name }) => ({ name })) },
    });
  }
  return frames;
}

export default family({
  parts: ['boss-traces'],
  draw: (_, out) =>
    void out.json('expansion-boss-specials-v1/review-traces.json', {
      samples: Object.entries(EXPANSION_BOSS_SPECIALS).map(([id, definition]) => ({
        id,
        name: Object.values(BOSSES).find(({ skinId }) => skinId === id)!.name,
        definition,
        scenes: { hit: record(id, true), dodge: record(id, false) },
      })),
    }),
});
