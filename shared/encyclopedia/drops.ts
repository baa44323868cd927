/*
 * Lists what one kill can drop, for an ordinary enemy or a boss. drawnRows turns each drop table
 * into rows of one shape, and encounterDrops merges the rows of an item and puts the likeliest
 * first. Merging treats the tables as independent rolls. A boss id replaces the enhancement table
 * with the boss's own, and in districtRows it switches off both the bonus and the older Rare
 * routes.
 */
import { materialDropChances, materialDropMaxCounts } from '../crafting/crafting.ts';
import { EXPANSION_NEW_DROP_TABLE } from '../districts/expansion-content.ts';
import { EXPANSION_RUNTIME_ENABLED } from '../districts/expansion-release.ts';
import { bossDropTable } from '../enemies/bosses.ts';
import { LEGACY_RARE_ROUTES } from '../enemies/expansion-legacy-rares.ts';
import { FARM_BALANCE, survivalDropTable } from '../enemies/loot.ts';
import { salvageMaterialTable } from '../enemies/zombie-salvage.ts';
import { enhancementDropTable } from '../items/item-progression.ts';
import { ITEMS } from '../items/rules.ts';
import { own } from '../kit/own.ts';

/** What one kill may drop of an item. */
export interface EncounterDrop {
  type: string;
  /** Chance of at least one unit. */
  chance: number;
  /** A number, or a range such as `1–2`. */
  count: number | string;
  source: string;
  guaranteedAfterCreditedKills?: number;
}

const range = (from: number, to: number): string => `${from}–${to}`;
const upTo = (most: number): number | string => (most > 1 ? range(1, most) : 1);
/**
 * Reads back the upper end of a count: 1–2 gives 2, and a plain 1 gives 1. It splits at the en
 * dash that range writes, so both must use the same character.
 */
const most = (count: number | string): number => Math.max(...String(count).split('–').map(Number));

const thai = new Intl.Collator('th');

/** All drops of a kill from every table, one row for each item. */
export function encounterDrops(
  mapId: string,
  kind: string,
  level: number,
  bossId?: string,
  bonus = 0,
): EncounterDrop[] {
  const merged = new Map<string, EncounterDrop>();
  for (const row of drawnRows(mapId, kind, level, bossId, bonus)) {
    const known = merged.get(row.type);
    // Chances of 0.5 and 0.2 merge to 1 − 0.5 × 0.8 = 0.6. Both rolls may succeed, so the largest
    // counts add up: 1–2 and 1 become 1–3. The source and the guarantee of the first row are kept,
    // so the order of tables in drawnRows decides which label is shown.
    merged.set(
      row.type,
      known
        ? {
            ...known,
            chance: 1 - (1 - known.chance) * (1 - row.chance),
            count: range(1, most(known.count) + most(row.count)),
          }
        : row,
    );
  }
  return [...merged.values()].sort(
    (a, b) => b.chance - a.chance || thai.compare(ITEMS[a.type]!.name, ITEMS[b.type]!.name),
  );
}

function drawnRows(
  mapId: string,
  kind: string,
  level: number,
  bossId: string | undefined,
  bonus: number,
): EncounterDrop[] {
  const materialCounts = materialDropMaxCounts(mapId, level, kind, bonus);
  return [
    ...survivalDropTable(mapId, level, kind).map((row) => ({ ...row, count: 1, source: 'เสบียง' })),
    ...salvageMaterialTable(mapId, level, kind, bossId).map(({ type, chance, count }) => ({
      type,
      chance,
      count: Number.isInteger(count) ? count : range(Math.floor(count), Math.ceil(count)),
      source: 'วัสดุขาย · ไม่มีทองดรอป',
    })),
    ...Object.entries(materialDropChances(mapId, level, kind, bonus)).map(([type, chance]) => ({
      type,
      chance,
      count: upTo(materialCounts[type] ?? 1),
      source: 'วัสดุคราฟ',
    })),
    ...(bossId
      ? bossDropTable(bossId).map((row) => ({ ...row, source: 'บอส' }))
      : enhancementDropTable(level).map((row) => ({ ...row, source: 'ตีบวก' }))),
    ...(EXPANSION_RUNTIME_ENABLED ? districtRows(kind, level, bossId, bonus) : []),
  ];
}

/** Materials of the outer districts, and Rare ones of the first ten levels that drop there. */
function districtRows(kind: string, level: number, bossId: string | undefined, bonus: number): EncounterDrop[] {
  // A bonus that isn't finite counts as 0, and a negative one is raised to 0, so it can't push a
  // chance below its base value.
  const extra = Number.isFinite(bonus) ? Math.max(0, Math.min(FARM_BALANCE.bonusCap, bonus)) : 0;
  const boost = bossId ? 1 : 1 + extra;
  // These rows keep their chance as listed; boost applies only to the new district table.
  const old = !bossId && level >= 11 && level <= 15 ? (own(LEGACY_RARE_ROUTES, kind) ?? []) : [];
  return [
    ...(own(EXPANSION_NEW_DROP_TABLE, bossId ?? kind) ?? []).map(
      ({ itemId, chance, count, guaranteedAfterCreditedKills }) => ({
        type: itemId,
        chance: Math.min(1, chance * boost),
        count,
        source: 'วัสดุพื้นที่ Lv.11–20',
        guaranteedAfterCreditedKills,
      }),
    ),
    ...old.map(({ itemId, chanceAtLeastOne, maxCount }) => ({
      type: itemId,
      chance: chanceAtLeastOne,
      count: upTo(maxCount),
      source: 'วัสดุ Rare เส้นทางเมือง',
    })),
  ];
}
