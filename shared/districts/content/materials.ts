/*
 * Completes each material with its source enemy, level, weight and price, then derives from those
 * definitions what each enemy drops. `definition` needs the enemy map, the regional sources and
 * the worth table, and the drop table needs the finished definitions, so the order of the
 * constants matters while the module loads.
 */
import type { Grade, ItemDefinition } from '../../types/item.ts';
import { EXPANSION_BOSSES, EXPANSION_MATERIALS, EXPANSION_ZOMBIES } from '../expansion-11-20.ts';
import type { DistrictId, ExpansionBoss, ExpansionMaterial, ExpansionZombie } from '../expansion-11-20.ts';

export interface ExpansionMaterialDefinition extends ItemDefinition {
  id: string;
  mapId: DistrictId;
  /** The enemy that drops it. */
  source: string;
  rarity: Grade;
  minLevel: number;
  artStatus: string;
}

/** Every enemy beyond the port, ordinary ones first. */
const ENEMIES: ReadonlyMap<string, ExpansionZombie | ExpansionBoss> = new Map(
  [...EXPANSION_ZOMBIES, ...EXPANSION_BOSSES].map((enemy) => [enemy.id, enemy]),
);

/**
 * Goes by the id's prefix alone, so it needs the full id: 'freightKing' without `boss-` gives
 * false.
 */
export const isBoss = (enemyId: string): boolean => enemyId.startsWith('boss-');

/** The enemies that drop each district's regional materials. */
const REGIONAL_SOURCES: Readonly<Record<string, string>> = {
  'mat-region-1': 'zombie-freightDriver',
  'mat-region-2': 'zombie-containerHauler',
  'mat-region-3': 'zombie-stadiumRunner',
  'mat-region-4': 'zombie-labAssistant',
  'mat-region-5': 'zombie-groundCrew',
  'mat-region-6': 'zombie-hangarWelder',
  'mat-region-7': 'zombie-mallEscalatorTech',
  'mat-region-8': 'zombie-canalBoatman',
  'mat-region-9': 'zombie-leveePatrol',
  'mat-region-10': 'zombie-railTechnician',
};

/** Weight in grams, and price in gold. */
const WORTH: Readonly<Record<string, readonly [weight: number, price: number]>> = {
  Common: [100, 12],
  Uncommon: [120, 20],
  Rare: [80, 40],
  Epic: [100, 80],
};

/**
 * 'mat-region-1' has no source of its own, so it gets 'zombie-freightDriver' and with it level 11;
 * being Uncommon, it weighs 120 and costs 20. An unknown source or a rarity without a worth entry
 * throws here, which stops the module from loading rather than leaving a broken item.
 */
function definition(row: ExpansionMaterial): ExpansionMaterialDefinition {
  const source = row.source ?? REGIONAL_SOURCES[row.id]!;
  const [weight, price] = WORTH[row.rarity]!;
  return {
    ...row,
    source,
    kind: 'material',
    minLevel: ENEMIES.get(source)!.level,
    weight,
    price,
    artStatus: 'reviewed-pixellab-icon',
  };
}

export const EXPANSION_MATERIAL_DEFINITIONS: Readonly<Record<string, ExpansionMaterialDefinition>> = Object.freeze(
  Object.fromEntries(EXPANSION_MATERIALS.map((row) => [row.id, definition(row)])),
);

export interface MaterialDropRow {
  itemId: string;
  /** Chance for each kill; every row is drawn on its own. */
  chance: number;
  count: number;
  /** Number of credited kills after which the item drops for certain if it hasn't yet. */
  guaranteedAfterCreditedKills?: number;
}

function dropChance(enemy: ExpansionZombie | ExpansionBoss, rarity: Grade): number {
  if (rarity === 'Common') return 0.38;
  if (rarity === 'Uncommon') return 0.12;
  // 'containerHauler', a mini-boss, drops its rare material at 0.04, an ordinary enemy at 0.022.
  if (rarity === 'Rare') return enemy.combat.miniBoss ? 0.04 : 0.022;
  // Reached by Epic and any other grade. Ordinary enemies get here too, through the Epic regional
  // materials of pathumthani and nonthaburi.
  return isBoss(enemy.id) ? 0.08 : 0.025;
}

/**
 * An ordinary enemy has two rows, or three if it's a regional source; a boss has one. The
 * guarantee is for bosses only: at 0.08 a kill, about 19% of runs of 20 kills would otherwise end
 * without the material.
 */
const dropsOf = (enemy: ExpansionZombie | ExpansionBoss): MaterialDropRow[] =>
  Object.values(EXPANSION_MATERIAL_DEFINITIONS)
    .filter(({ source }) => source === enemy.id)
    .map(({ id, rarity }) => ({
      itemId: id,
      chance: dropChance(enemy, rarity),
      count: 1,
      ...(isBoss(enemy.id) && { guaranteedAfterCreditedKills: 20 }),
    }));

/**
 * Holds an entry for every enemy, keyed by the prefixed id.
 */
export const EXPANSION_NEW_DROP_TABLE: Readonly<Record<string, readonly MaterialDropRow[]>> = Object.freeze(
  Object.fromEntries([...ENEMIES.values()].map((enemy) => [enemy.id, dropsOf(enemy)])),
);
