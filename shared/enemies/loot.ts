/*
 * Holds the odds and balance values for what a kill yields. Survival supplies are built as a table
 * for the place, level and enemy kind, doubled, and then rolled row by row. The gold range is
 * calculated apart from them, from a clamped level and a factor for the kind.
 */
import { own } from '../kit/own.ts';
import { ZOMBIES } from './zombies.ts';

export const DROP_CHANCE_MULTIPLIER = 2;

/** The general factor for all drop chances of the game. */
export const boostedDropChance = (chance: number): number => Math.min(1, DROP_CHANCE_MULTIPLIER * chance);

/** Rules for materials from kills. */
export const FARM_BALANCE = Object.freeze({
  version: 9,
  /** Chance of one of the map's materials, and of one of the enemy kind's. */
  regionalChance: 0.16,
  targetedChance: 0.28,
  bonusCap: 0.5,
  rarityWeight: Object.freeze({ Common: 10, Uncommon: 3, Rare: 0.3, Epic: 0.06, Legendary: 0.01 }) as Readonly<
    Record<string, number>
  >,
});

export interface DropChance {
  type: string;
  chance: number;
}

const ROPE_MAPS = ['market', 'onnut'];
const MEDICAL_KINDS = ['nurse', 'surgeon'];

export function survivalDropTable(mapId: string, level: number, kind: string): DropChance[] {
  const medical = mapId === 'hospital' || MEDICAL_KINDS.includes(kind);
  // Chances before doubling: a medical bandage at 0.04 ends up at 0.08.
  const written: [type: string, chance: number][] = [
    ['scrap', 0.18],
    ['cloth', 0.1],
    ['rope', ROPE_MAPS.includes(mapId) ? 0.08 : 0.025],
    ['bandage', medical ? 0.04 : 0.012],
    ['alcohol', medical ? 0.05 : 0.008],
    ['serum1', medical ? 0.008 : 0.001],
  ];
  // Added last, so the draws for the earlier rows stay the same at any level.
  if (level >= 6) written.push(['serum2', medical ? 0.001 : 0.0002]);
  return written.map(([type, chance]) => ({ type, chance: boostedDropChance(chance) }));
}

/**
 * Draws once per row in table order, whether or not the row drops. Adding or moving a row
 * therefore shifts the results of a seeded `random`.
 */
export const survivalDrops = (mapId: string, level: number, kind: string, random: () => number): string[] =>
  survivalDropTable(mapId, level, kind)
    .filter(({ chance }) => random() < chance)
    .map(({ type }) => type);

/** Kills used to pay gold. The materials that replaced it are still balanced by these values. */
export const CASH_BALANCE = Object.freeze({
  version: 2,
  base: 24,
  perLevel: 9,
  amountMultiplier: 0.7,
  minimumRatio: 0.6,
  maximumRatio: 1.4,
  bossMultiplier: 5,
});

const GOLD_FACTORS: Readonly<Record<string, number>> = {
  walker: 1,
  runner: 1,
  nurse: 1.1,
  brute: 1.25,
  worker: 1.2,
  police: 1.3,
  hazmat: 1.35,
  commuter: 1.1,
  dog: 0.85,
  rat: 0.85,
  slime: 1.25,
};

/**
 * A kind without a factor takes that of its profile, and 1 if that has none either.
 */
const goldFactor = (kind: string): number =>
  own(GOLD_FACTORS, kind) ?? own(GOLD_FACTORS, own(ZOMBIES, kind)?.profile) ?? 1;

export function cashDropRange(level: number, kind: string, bossId?: string | null): { min: number; max: number } {
  const { base, perLevel, amountMultiplier, minimumRatio, maximumRatio, bossMultiplier } = CASH_BALANCE;
  // Fractions are cut off, and 0 or NaN becomes 1.
  const tier = Math.min(10, Math.max(1, Math.trunc(level) || 1));
  // A level 1 walker gives 24 × 0.7 = 16.8, hence a range of 10 to 24.
  const centre = (base + perLevel * (tier - 1)) * goldFactor(kind) * (bossId ? bossMultiplier : 1) * amountMultiplier;
  return {
    min: Math.max(1, Math.round(minimumRatio * centre)),
    max: Math.round(maximumRatio * centre),
  };
}
