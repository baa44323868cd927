/*
 * Defines the record of an infection care pet and computes the time between its treatments. One
 * table of reductions feeds both the record and the function, and its length sets the highest
 * level.
 */
import type { PetDefinition } from './pet-definition.ts';

export const WHITE_MEDIC_PET_ID = 'whiteMedic';

const INTERVAL_MS = 60_000;
/** Share by which each level shortens the interval. */
const REDUCTIONS = [0, 0.025, 0.05, 0.075, 0.1];

const ADOPTION_OPTIONS = {
  diamonds: { diamonds: 300, gold: 0, traces: 0 },
  gold: { diamonds: 0, gold: 12_000, traces: 150 },
};

export const WHITE_MEDIC_PET: PetDefinition = {
  name: 'R-Era',
  role: 'infectionCare',
  gold: ADOPTION_OPTIONS.gold.gold,
  diamonds: ADOPTION_OPTIONS.diamonds.diamonds,
  traces: ADOPTION_OPTIONS.gold.traces,
  kinds: ['gigi'],
  traceChance: 0.01,
  adoptionOptions: ADOPTION_OPTIONS,
  speed: 3.2,
  cooldown: INTERVAL_MS,
  infectionReduction: 1,
  cooldownReduction: REDUCTIONS,
  maxLevel: REDUCTIONS.length,
};

/** Time between two treatments. */
export function whiteMedicCooldown(level: unknown): number {
  // Missing, unreadable or zero levels become 1, and levels above 5 count as 5. Level 3 takes 5%
  // off 60,000, which leaves 57,000 ms.
  const step = Math.min(REDUCTIONS.length, Math.max(1, Math.trunc(Number(level)) || 1));
  return Math.round(INTERVAL_MS * (1 - (REDUCTIONS[step - 1] ?? 0)));
}
