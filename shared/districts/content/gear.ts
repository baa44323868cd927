/*
 * Turns the gear list into item definitions by adding effects, weight and fixed crafting fields to
 * each piece, and also holds the set bonuses and two kinds of ammunition. `effects` finds a set
 * piece's values by slot and tier and a single piece's by id, `grams` works out the weight, and
 * the definitions merge both into the row under the item's id.
 */
import type { ItemDefinition } from '../../types/item.ts';
import { EXPANSION_ALL_EQUIPMENT } from '../expansion-11-20.ts';
import type { ExpansionGear } from '../expansion-11-20.ts';

export interface SetBonusRow {
  pieces: number;
  /**
   * Any effect name is accepted as long as its value is a number, so the compiler won't catch a
   * misspelt one.
   */
  [effect: string]: number;
}

/** Shares of 1, grams of load, and plain points. */
export const EXPANSION_SET_BONUSES = Object.freeze<Record<string, readonly SetBonusRow[]>>({
  freight: [
    { pieces: 2, carryWeight: 3000 },
    { pieces: 4, fatigueDrainPercent: -0.06 },
    { pieces: 6, craftingXpPercent: 0.08 },
    { pieces: 8, extraLootChance: 0.04 },
  ],
  campus: [
    { pieces: 2, aggroRangePercent: -0.05 },
    { pieces: 4, speedPercent: 0.02 },
    { pieces: 6, fatigueDrainPercent: -0.08 },
    { pieces: 8, attackCooldownPercent: -0.03 },
  ],
  airport: [
    { pieces: 2, infectionResist: 0.04 },
    { pieces: 4, serumEffectPercent: 0.08 },
    { pieces: 6, defense: 3 },
    { pieces: 8, healPercent: 0.08 },
  ],
  civic: [
    { pieces: 2, hp: 12 },
    { pieces: 4, defense: 3 },
    { pieces: 6, criticalHealPercent: 0.1 },
    { pieces: 8, bossDamagePercent: 0.04, attackFatigue: 0.5 },
  ],
});

type Effects = Partial<ItemDefinition>;

/** Effects of the set pieces by slot; all four sets are equally strong. */
const SET_EFFECTS: Readonly<Record<string, readonly Effects[]>> = {
  head: [6, 7, 8, 9].map((defense) => ({ defense })),
  armor: [13, 15, 18, 21].map((defense) => ({ defense })),
  hands: [1, 1.5, 2, 2.5].map((defense) => ({ defense })),
  arms: [2, 2.5, 3, 3.5].map((defense) => ({ defense })),
  belt: [1, 1.5, 2, 2.5].map((defense) => ({ defense })),
  pants: [3, 4, 5, 6].map((defense) => ({ defense })),
  feet: [3, 4, 5, 6].map((defense) => ({ defense, speedPercent: 0.02 })),
  bag: [
    { capacity: 24, carryWeight: 36_000 },
    { capacity: 26, carryWeight: 40_000 },
    { capacity: 29, carryWeight: 45_000 },
    { capacity: 32, carryWeight: 50_000 },
  ],
};

/** Effects of the first weapons and of three pieces without a set; later weapons have theirs in their own rows. */
// prettier-ignore
const PIECE_EFFECTS: Readonly<Record<string, Effects>> = {
  'gear-freightMace': { damage: 39, attackRange: 1, attackCooldown: 1250 },
  'gear-cargoHook': { damage: 43, attackRange: 1.5, attackCooldown: 1500 },
  'gear-campusBlade': { damage: 41, attackRange: 1, attackCooldown: 1000 },
  'gear-sportsBaton': { damage: 46, attackRange: 1.5, attackCooldown: 1500 },
  'gear-runwaySpear': { damage: 58, attackRange: 1.5, attackCooldown: 1450 },
  'gear-aircraftAxe': { damage: 66, attackRange: 1, attackCooldown: 1500 },
  'gear-terminalPistol': { damage: 52, attackRange: 6, attackCooldown: 1500, ammoType: 'crafted9mm', magazine: 8, reloadMs: 2100 },
  'gear-mallHammer': { damage: 75, attackRange: 1, attackCooldown: 1600 },
  'gear-canalCrossbow': { damage: 82, attackRange: 5, attackCooldown: 2200, ammoType: 'expansion-bolt' },
  'gear-factoryRifle': { damage: 78, attackRange: 6.5, attackCooldown: 1700, ammoType: 'expansion-rifle556', magazine: 6, reloadMs: 2800 },
  'gear-railCutter': { damage: 88, attackRange: 1, attackCooldown: 1400 },
  'gear-civicShield': { defense: 8, speedPercent: -0.02 },
  'gear-riverCharm': { fatigueRecoveryPercent: 0.12 },
  'gear-metroManual': { craftingXpPercent: 0.08, craftDurationPercent: -0.05 },
};

/**
 * Counts the starting levels already reached, which gives an index from 0 to 3 into the lists of
 * set effects. The sets' levels 11, 13, 16 and 19 give 0, 1, 2 and 3.
 */
const tier = (level: number): number => [13, 16, 19].filter((start) => level >= start).length;

/**
 * The airport armor, level 16, has tier 2 and so 18 defense. The added weapons have no entry by id
 * and get an empty object, since their rows already hold their values. A set piece whose slot is
 * absent from the table would throw instead, because the slot is indexed before the fallback
 * applies.
 */
const effects = ({ id, setId, slot, level }: ExpansionGear): Effects =>
  (setId ? SET_EFFECTS[slot]![tier(level)] : PIECE_EFFECTS[id]) ?? {};

/**
 * In grams, with no entry for weapons. A new slot needs one here, or its items get an undefined
 * weight.
 */
const WEIGHTS: Readonly<Record<string, number>> = {
  head: 500,
  armor: 3200,
  hands: 260,
  arms: 700,
  belt: 550,
  pants: 1000,
  feet: 1300,
  bag: 1800,
  tool: 900,
  charm: 80,
  book: 220,
};

function grams({ slot, artFamily, group }: ExpansionGear): number {
  if (slot !== 'weapon') return WEIGHTS[slot]!;
  // Tested before the group, so two-handed weapons weigh 2600 whichever group they're in.
  if (artFamily === 'two-hand') return 2600;
  return group === 'pistol' ? 950 : 1400;
}

/**
 * Later spreads win: effects may replace a field of the row, and the fixed fields below replace
 * either. The civic gloves thus keep their critical chance of 0.0054 and gain 2.5 defense, a
 * `minLevel` of 19 and a weight of 260. The row's own `slot` and `level` stay beside `kind` and
 * `minLevel`. If two rows had the same id, the later one would silently replace the earlier.
 */
export const EXPANSION_ITEM_DEFINITIONS: Readonly<Record<string, ItemDefinition & { id: string; minLevel: number }>> =
  Object.freeze(
    Object.fromEntries(
      EXPANSION_ALL_EQUIPMENT.map((row) => [
        row.id,
        {
          ...row,
          ...effects(row),
          kind: row.slot,
          minLevel: row.level,
          rarity: 'Common' as const,
          weight: grams(row),
          price: 0,
          craftOnly: true,
          iconStatus: 'reviewed-pixellab',
          artStatus: 'reviewed-native-local',
        },
      ]),
    ),
  );

const ammunition = (id: string, name: string, minLevel: number, weight: number) => ({
  id,
  name,
  kind: 'material' as const,
  minLevel,
  weight,
  outputCount: 9,
  artStatus: 'reviewed-pixellab-icon',
});

/**
 * Keys repeat the ids and must equal the `ammoType` of the weapons that use them. The levels, 18
 * and 19, are those of the crossbow and the rifle.
 */
export const EXPANSION_AMMUNITION = Object.freeze({
  'expansion-bolt': ammunition('expansion-bolt', 'ลูกดอกหน้าไม้คลอง', 18, 40),
  'expansion-rifle556': ammunition('expansion-rifle556', 'กระสุนโรงงาน 5.56 มม.', 19, 12),
});
