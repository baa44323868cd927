import { masteryPotionBonus } from '../body/mastery-potion.ts';
import { EXPANSION_RUNTIME_ENABLED } from '../districts/expansion-release.ts';
import { recordEarnedExpInterval } from '../progress/exp-ranking.ts';
import type { RankedPlayer } from '../progress/exp-ranking.ts';
import type { Buff, Skills } from '../types/self.ts';

const HOUR = 3_600_000;
const WALKING_SPEED = 2.5;

/** Hours on foot for levels 1 to 10, and the additional hours for each later level. */
const FIRST_TEN = [0, 1, 3, 7, 15, 30, 60, 150, 400, 1000];
const NEXT_TEN = [100, 120, 160, 200, 240, 280, 340, 400, 500, 660];

/** Milliseconds on foot at which each level begins. */
export function dodgeXpTable(enabled = EXPANSION_RUNTIME_ENABLED): readonly number[] {
  const hours = [...FIRST_TEN];
  if (enabled) for (const step of NEXT_TEN) hours.push(hours.at(-1)! + step);
  return Object.freeze(hours.map((count) => count * HOUR));
}

export const DODGE_XP: readonly number[] = dodgeXpTable();

/** Most blows that can be dodged, as a share of 1, whatever mastery and gear give. */
export const MOST_DODGES = 0.2;

export interface DodgeProgress {
  level: number;
  total: number;
  /** Progress within the current level, and that level's length; 0 at the last one. */
  xp: number;
  nextXp: number;
  /** Chance to dodge a zombie's blow, as a share of 1. */
  chance: number;
}

export function dodgeProgression(value?: unknown, table: readonly number[] = DODGE_XP): DodgeProgress {
  const total = Math.min(table.at(-1)!, Math.max(0, Number(value) || 0));
  const index = table.findLastIndex((threshold) => threshold <= total);
  const next = table[index + 1];
  return {
    level: index + 1,
    total,
    xp: total - table[index]!,
    nextXp: next === undefined ? 0 : next - table[index]!,
    chance: index <= 9 ? (index / 9) * 0.1 : 0.1 + (index - 9) * 0.005,
  };
}

export interface Walker extends Omit<RankedPlayer, 'skills'> {
  skills?: Skills | null;
  buffs?: readonly Buff[] | null;
}

/** Credits walking `moved` tiles in `dt` seconds with the time it took, but no more than that distance takes. */
export function awardWalkingDodge(
  player: Walker,
  moved: number,
  dt: number,
  mounted = false,
  speed = WALKING_SPEED,
  table: readonly number[] = DODGE_XP,
  now = 0,
): void {
  const measurable = Number.isFinite(dt) && dt > 0 && Number.isFinite(speed) && speed > 0;
  if (mounted || !measurable || !(moved > 0.001)) return;

  const skills = (player.skills ??= {});
  const before = Number(skills.dodge) || 0;
  const walkedMs = Math.min(dt, moved / speed, 1) * 1000;
  const after = Math.min(table.at(-1)!, before + walkedMs * (1 + masteryPotionBonus(player, now)));
  skills.dodge = after;
  recordEarnedExpInterval(player, 'dodge', Math.max(0, after - before), now, walkedMs);
}
