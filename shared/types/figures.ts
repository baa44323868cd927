import type { WornSet } from '../crafting/crafting.ts';
import type { PassiveId } from '../people/group-progression.ts';

/** What worn gear gives, stat by stat: shares, but for the points of fatigue at the end. */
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

/** What the rules make of a player's gear, skills and company. The server reckons all of it; pages only show it. */
export interface Figures extends GearBonuses {
  sets: WornSet[];
  starving: boolean;
  /** Slots of the bag, and grams. */
  capacity: number;
  weight: number;
  maxWeight: number;
  damage: number;
  defense: number;
  attackCooldown: number;
  attackRange: number;
  /** What the gun in hand fires. */
  ammoType: string | undefined;
  speedMultiplier: number;
  /** How far off enemies notice the player, as a factor. */
  aggroMultiplier: number;
  toughnessDamageReduction: number;
  toughnessHp: number;
  /** What the career adds to the chance of a critical blow at zombies. */
  roleCritChance: number;
  /** What the group's passives give. */
  groupBuffs: Partial<Record<PassiveId, number>>;
}
