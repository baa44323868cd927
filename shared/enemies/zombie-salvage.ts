import { MATERIAL_ITEMS } from '../crafting/crafting.ts';
import { COMBAT_PACING } from './combat-pacing.ts';
import { cashDropRange } from './loot.ts';

export interface SalvageRow {
  type: string;
  /** Chance of this row; one row is picked for each kill. */
  chance: number;
  /** Number of units; a fraction is the chance of one more. */
  count: number;
}

interface SalvageOptions {
  steadyMultiplier?: number;
}

/** Common crafting materials that every kill gives in addition to its drops. */
export function salvageMaterialTable(
  mapId: string,
  level: number,
  kind: string,
  bossId?: string | null,
  { steadyMultiplier = COMBAT_PACING[bossId ? 'boss' : 'ordinary'].salvage }: SalvageOptions = {},
): SalvageRow[] {
  const steady = Number.isFinite(steadyMultiplier) ? Math.min(1.5, Math.max(1, steadyMultiplier)) : 1;
  const paid = cashDropRange(level, kind, bossId);
  const walker = cashDropRange(level, 'walker');
  const count = (2 * steady * (paid.min + paid.max)) / (walker.min + walker.max);
  const pool = salvagePool(mapId, level, kind);
  return pool.map((type) => ({ type, chance: 1 / pool.length, count }));
}

const PLAIN_MATERIALS = Object.entries(MATERIAL_ITEMS).filter(
  ([, { rarity, standaloneDrop }]) => rarity === 'Common' && !standaloneDrop,
);

/** The best materials for the level, preferring those of the map and of the enemy's kind. */
function salvagePool(mapId: string, level: number, kind: string): string[] {
  const unlocked = PLAIN_MATERIALS.filter(([, { minLevel = 0 }]) => minLevel <= level);
  const tier = Math.max(...unlocked.map(([, { minLevel = 0 }]) => minLevel));
  const best = unlocked.filter(([, { minLevel = 0 }]) => minLevel === tier);
  const local = prefer(best, ([, { maps }]) => maps?.includes(mapId));
  const themed = prefer(local, ([, { hunters }]) => hunters?.includes(kind));
  return themed.length ? themed.map(([type]) => type) : ['scrap'];
}

function prefer<T>(all: T[], fits: (one: T) => boolean | undefined): T[] {
  const some = all.filter(fits);
  return some.length ? some : all;
}

export function zombieSalvage(
  mapId: string,
  level: number,
  kind: string,
  bossId: string | null | undefined,
  random: () => number,
  options?: SalvageOptions,
): string[] {
  const rows = salvageMaterialTable(mapId, level, kind, bossId, options);
  const picked = Math.min(rows.length - 1, Math.max(0, Math.floor(random() * rows.length)));
  const { type, count } = rows[picked]!;
  return Array<string>(wholeUnits(count, random)).fill(type);
}

/** Rounds up or down at random, so that the average is the given count. */
export function wholeUnits(count: number, random: () => number): number {
  const whole = Math.floor(count);
  return whole + (random() < count - whole ? 1 : 0);
}
