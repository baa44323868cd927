import { materialDropChances } from '../../../shared/crafting/workbook/material-drops.ts';
import { BOSS_SIGNATURES, bossDropTable, BOSSES } from '../../../shared/enemies/bosses.ts';
import { survivalDropTable } from '../../../shared/enemies/loot.ts';
import { ZOMBIES, zombieStats } from '../../../shared/enemies/zombies.ts';
import { enhancementDropTable } from '../../../shared/items/item-progression/enhancement.ts';
import { ITEMS } from '../../../shared/items/rules.ts';
import { LIVE_SPAWNS } from '../../../shared/world/world.ts';

/** The enemies of the page and their drops, calculated as on the server. */

export interface Spot {
  mapId: string;
  level: number;
}

export interface Drop {
  type: string;
  chance: number;
  /** Where an ordinary enemy drops it with the best chance. */
  spot?: Spot;
}

export interface BoardEntry {
  key: string;
  type: 'normal' | 'boss';
  name: string;
  skinId: string;
  /** The kind whose combat values it uses. */
  kind: string;
  spots: readonly Spot[];
  /** Texts for the search. */
  words: readonly string[];
}

export const itemName = (type: string): string => ITEMS[type]?.name ?? type;

/** Distinct maps and levels, as drops depend on nothing else. */
function spotsOf(kind: string): Spot[] {
  const slots = LIVE_SPAWNS.filter((slot) => slot.kind === kind);
  return [...new Map(slots.map(({ mapId, level }) => [`${mapId} ${level}`, { mapId, level }])).values()];
}

const materials = (kind: string, spots: readonly Spot[]): string[] => [
  ...new Set(spots.flatMap(({ mapId, level }) => Object.keys(materialDropChances(mapId, level, kind)))),
];

const ordinary: BoardEntry[] = Object.entries(ZOMBIES).flatMap(([kind, { name, skinId = '', lootTheme = '' }]) => {
  const spots = spotsOf(kind);
  if (!spots.length) return [];
  const words = [name, lootTheme, ...materials(kind, spots).map(itemName)];
  return { key: kind, type: 'normal', name, skinId, kind, spots, words };
});

const bosses: BoardEntry[] = Object.entries(BOSSES).map(([key, { name, skinId, kind, mapId, level }]) => {
  const spots = [{ mapId, level }];
  const drops = [...bossDropTable(key).map(({ type }) => type), ...materials(kind, spots)];
  return { key, type: 'boss', name, skinId, kind, spots, words: [name, ...drops.map(itemName)] };
});

export const ENTRIES: readonly BoardEntry[] = [...ordinary, ...bosses];

/** The best chance of each item at these places, rarest first; bosses keep their own order. */
export function dropsOf({ key, type, kind }: BoardEntry, spots: readonly Spot[]): Drop[] {
  if (type === 'boss') return bossDropTable(key);
  const best = new Map<string, Drop>();
  const tables: ((spot: Spot) => { type: string; chance: number }[])[] = [
    ({ mapId, level }) =>
      Object.entries(materialDropChances(mapId, level, kind)).map(([item, chance]) => ({ type: item, chance })),
    ({ mapId, level }) => survivalDropTable(mapId, level, kind),
    ({ level }) => enhancementDropTable(level),
  ];
  for (const table of tables)
    for (const spot of spots)
      for (const { type: item, chance } of table(spot))
        if (chance > (best.get(item)?.chance ?? 0)) best.set(item, { type: item, chance, spot });
  return [...best.values()].sort((a, b) => a.chance - b.chance);
}

/** Ranges of health and damage from the lowest level to the highest. */
export function strengthOf({ key, type, kind }: BoardEntry, lowest: number, highest: number): [string, string] {
  if (type === 'boss') return [String(BOSSES[key]!.hp), String(BOSSES[key]!.damage)];
  const [weak, strong] = [zombieStats(kind, lowest), zombieStats(kind, highest)];
  if (lowest === highest) return [String(weak.hp), String(weak.damage)];
  return [`${weak.hp}–${strong.hp}`, `${weak.damage}–${strong.damage}`];
}

export const respawnMinutes = (key: string): number => BOSSES[key]!.respawnMs / 60_000;

/** The boss's unique material, and what is crafted from it. */
export function signatureOf(key: string): string | undefined {
  const signature = BOSS_SIGNATURES[key];
  return signature && `${itemName(signature.type)} → ${itemName(signature.recipe)}`;
}

export const percent = (chance: number): string =>
  `${(chance * 100).toLocaleString('en-US', { maximumFractionDigits: 4 })}%`;
