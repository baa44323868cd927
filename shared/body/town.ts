import { masteryFromTable } from '../crafting/expansion-mastery.ts';
import { EXPANSION_RUNTIME_ENABLED } from '../districts/expansion-release.ts';
import type { Skills } from '../types/self.ts';

/** At 36,000 XP an hour each of the levels 8, 9 and 10 takes four to five hours. */
const FIRST_LEVELS = [0, 500, 2000, 5500, 15_500, 35_500, 65_500, 209_500, 371_500, 551_500];
// prettier-ignore
const CITY_LEVELS = [800_000, 2_000_000, 5_000_000, 10_000_000, 17_000_000, 18_500_000, 20_000_000, 21_500_000, 23_000_000, 25_000_000];
const ALL_LEVELS = [...FIRST_LEVELS, ...CITY_LEVELS];

/** Total combat XP for each level; entry 0 is level 1. */
export const LEVEL_XP: readonly number[] = Object.freeze(EXPANSION_RUNTIME_ENABLED ? ALL_LEVELS : FIRST_LEVELS);

export const TOWN = {
  restDuration: 90_000,
  mealCooldown: 60_000,
  mealHunger: 40,
  mealHeal: 15,
  takeawayScrap: 1,
  maxLevel: LEVEL_XP.length,
};

export const PROGRESSION_VERSION = 2;

export interface CombatProgress {
  level: number;
  /** XP won since the start of this level, and the XP between it and the next; both 0 at the last level. */
  xp: number;
  nextXp: number;
}

export interface CombatRecord {
  skills?: Skills | null;
  /** Added to the combat XP of players who earned their levels on the older curve. */
  combatXpOffset?: number | null;
  progressionVersion?: number | null;
}

export function progression(combatXp?: number | null): CombatProgress {
  const { level, xp, nextXp } = masteryFromTable(combatXp, LEVEL_XP);
  return { level, xp, nextXp };
}

export const playerProgression = ({ skills, combatXpOffset }: CombatRecord): CombatProgress =>
  progression((skills?.combat ?? 0) + (combatXpOffset ?? 0));

export const combatDamagePercent = (player: CombatRecord): number => (playerProgression(player).level - 1) * 0.02;

/** XP from this level to the next, also for levels that aren't open yet, as rewards are planned with it. */
export function combatNextLevelXp(level: unknown): number {
  if (!Number.isInteger(level)) return 0;
  const [from, to] = [ALL_LEVELS[(level as number) - 1], ALL_LEVELS[level as number]];
  return from === undefined || to === undefined ? 0 : to - from;
}

/** Converts progress from the older curve, on which every 250 XP gave a level; the level is kept. */
export function migrateProgression(player: CombatRecord): void {
  if ((player.progressionVersion ?? 0) >= PROGRESSION_VERSION) return;
  const earned = player.skills?.combat;
  const total = Number.isFinite(earned) ? Math.max(0, earned!) : 0;
  player.combatXpOffset = migratedTotal(total) - total;
  player.progressionVersion = PROGRESSION_VERSION;
}

function migratedTotal(total: number): number {
  const level = Math.min(10, 1 + Math.floor(total / 250));
  const start = LEVEL_XP[level - 1]!;
  if (level === 10) return Math.max(total, start);
  return start + Math.floor(((total % 250) / 250) * (LEVEL_XP[level]! - start));
}

/** Levels of enemies in the first areas, for slots that have none of their own. */
const FIRST_AREAS: Readonly<Record<string, number>> = {
  'street walker': 1,
  'street runner': 2,
  'market walker': 2,
  'market runner': 3,
  'hospital nurse': 3,
  'quarantine runner': 4,
  'quarantine brute': 5,
};

export interface LeveledEnemy {
  kind?: string;
  mapId?: string;
  level?: number | null;
  home?: { level?: number | null } | null;
}

export function enemyLevel({ kind, mapId, level, home }: LeveledEnemy): number {
  if (home?.level) return home.level;
  if (kind === 'boss') return level || 5;
  return FIRST_AREAS[`${mapId} ${kind}`] ?? 1;
}
