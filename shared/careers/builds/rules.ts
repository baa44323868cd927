import { masteryFromTable, type LevelProgress } from '../../crafting/expansion-mastery.ts';

export const SURVIVOR_BUILD_RULES = Object.freeze({
  version: 2,
  activeSlots: 3,
  presets: 3,
  maxRank: 5,
  /** Most focus that a player can have; skills use it up. */
  focusMax: 100,
  /** Wait between two skills. */
  recoveryMs: 750,
  maxMastery: 20,
  /** Number of practice receipts that the server remembers, so that none counts twice. */
  receipts: 192,
});

/** Bonuses of a role's worn set, and the values of the single ability that roles had before skills. */
export const SURVIVOR_ROLE_RULES = Object.freeze({
  version: 1,
  setPieces: 2,
  setCooldownMultiplier: 0.85,
  interruptRecoveryMs: 650,
  interruptResistanceMs: 10_000,
  allyRange: 2.5,
  decoyLifeMs: 7000,
  decoyRadius: 5,
  decoyHp: 40,
  decoyMaxEnemies: 3,
  escapeMs: 4500,
  escapeSpeedMultiplier: 1.22,
});

/** Shares of 1, except `carryWeight`, which is in grams. */
export type BuildModifier =
  | 'damagePercent'
  | 'healPercent'
  | 'cooldownPercent'
  | 'durationPercent'
  | 'controlPercent'
  | 'zoneRadiusPercent'
  | 'resourceCostPercent'
  | 'speedPercent'
  | 'incomingReduction'
  | 'carryWeight'
  | 'critChance'
  | 'aggroPercent'
  | 'executeThresholdPercent';

export type BuildModifiers = Record<BuildModifier, number>;

export const BUILD_MODIFIER_KEYS = Object.freeze<readonly BuildModifier[]>([
  'damagePercent',
  'healPercent',
  'cooldownPercent',
  'durationPercent',
  'controlPercent',
  'zoneRadiusPercent',
  'resourceCostPercent',
  'speedPercent',
  'incomingReduction',
  'carryWeight',
  'critChance',
  'aggroPercent',
  'executeThresholdPercent',
]);

/** Total role XP for each mastery level; entry 0 is level 1. */
// prettier-ignore
export const MASTERY_XP: readonly number[] = Object.freeze([
  0, 20, 60, 140, 280, 500, 850, 1300, 1900, 2700,
  3800, 5200, 7000, 9300, 12_200, 15_800, 20_300, 25_800, 32_500, 40_500,
]);

export interface MasteryProgress extends LevelProgress {
  remaining: number;
  max: boolean;
}

export function masteryProgress(xp?: unknown): MasteryProgress {
  const earned = Number.isFinite(xp) ? Math.min(xp as number, MASTERY_XP.at(-1)!) : 0;
  const progress = masteryFromTable(earned, MASTERY_XP);
  const next = MASTERY_XP[progress.level];
  return { ...progress, remaining: next === undefined ? 0 : next - progress.total, max: next === undefined };
}

/** Total skill points for each rank of a skill. */
export const RANK_COSTS: Readonly<Record<number, number>> = Object.freeze({ 1: 0, 2: 1, 3: 2, 4: 5, 5: 9 });

/** Mastery and combat level that a rank needs. */
export const RANK_GATES: Readonly<Record<number, number>> = { 4: 12, 5: 16 };

const isRank = (rank: unknown): rank is number =>
  Number.isInteger(rank) && (rank as number) >= 1 && (rank as number) <= SURVIVOR_BUILD_RULES.maxRank;

/** Infinite for ranks that don't exist, so that nobody can pay for them. */
export const rankCost = (rank: unknown): number => (isRank(rank) ? RANK_COSTS[rank]! : Infinity);

export const rankUnlocked = (masteryLevel: number, combatLevel: number, rank: unknown): rank is number =>
  isRank(rank) && Math.min(masteryLevel, combatLevel) >= (RANK_GATES[rank] ?? 1);

export const rankOptions = (masteryLevel: number, combatLevel: number): number[] =>
  Object.keys(RANK_COSTS)
    .map(Number)
    .filter((rank) => rankUnlocked(masteryLevel, combatLevel, rank));

export function rankUnlockReason(masteryLevel: number, combatLevel: number, rank: unknown): string | undefined {
  if (rankUnlocked(masteryLevel, combatLevel, rank)) return undefined;
  return isRank(rank)
    ? `ต้องมีความชำนาญอาชีพและระดับต่อสู้ Lv.${RANK_GATES[rank]}`
    : `ขั้นสกิลต้องเป็น 1–${SURVIVOR_BUILD_RULES.maxRank}`;
}
