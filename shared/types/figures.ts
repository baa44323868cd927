import type { WornSet } from '../crafting/crafting.ts';
import type { PassiveId } from '../people/group-progression.ts';

/** Stats that worn gear can add to: shares of 1, except for the points of fatigue at the end. */
export const GEAR_BONUSES = [
  'infectionResist',
  'healPercent',
  'serumEffectPercent',
  'criticalHealPercent',
  'extraLootChance',
  'fatigueDrainPercent',
  'fatigueRecoveryPercent',
  'scavengingXpPercent',
  'medicalXpPercent',
  'craftingXpPercent',
  'craftRefundChance',
  'craftDurationPercent',
  'meleeDamagePercent',
  'bossDamagePercent',
  'critChance',
  'zombieDodge',
  'goldWeightReduction',
  'killFatigueRecovery',
  'attackFatigue',
] as const;
export type GearBonuses = Record<(typeof GEAR_BONUSES)[number], number>;

/** Values that follow from a player's gear, skills and pets. The server computes all of them; pages only show them. */
export interface Figures extends GearBonuses {
  sets: WornSet[];
  starving: boolean;
  /** Number of slots, and weight in grams. */
  capacity: number;
  weight: number;
  maxWeight: number;
  damage: number;
  defense: number;
  attackCooldown: number;
  attackRange: number;
  /** Ammunition type of the gun in hand. */
  ammoType: string | undefined;
  speedMultiplier: number;
  /** Factor for the distance at which enemies notice the player. */
  aggroMultiplier: number;
  toughnessDamageReduction: number;
  toughnessHp: number;
  /** Chance of critical hits that the career adds against zombies. */
  roleCritChance: number;
  /** Bonuses from the group's passives. */
  groupBuffs: Partial<Record<PassiveId, number>>;
}
