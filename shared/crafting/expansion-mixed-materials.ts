/*
 * Rebuilds the material list of a city gear recipe. The basics are taken out and the remaining
 * units counted; that count and the row's level decide how many older units to add. One of these
 * is a slot-specific material, the rest are basics. The index only varies which ones are picked,
 * not how many, so equal input gives an equal result.
 */
import { own } from '../kit/own.ts';

/** Materials from the older districts in the new recipes, by slot. */
const LEGACY_SUPPLIES: Readonly<Record<string, readonly string[]>> = {
  head: ['material-14x400m', 'material-d7fjth'],
  armor: ['material-d7fjth', 'material-15b755z'],
  hands: ['material-d7fjth', 'material-1inv6pq'],
  arms: ['material-1qrhxyp', 'material-15b755z'],
  belt: ['material-1qrhxyp', 'material-15b755z'],
  pants: ['material-d7fjth', 'material-1qrhxyp'],
  feet: ['material-fx842f', 'material-15b755z'],
  bag: ['material-c3t7sb', 'material-15b755z'],
  tool: ['material-1aknpgw', 'material-dusq6c'],
  charm: ['material-1otd9id', 'material-1qrhxyp'],
  book: ['material-1tw3vb6', 'material-1m3ephy'],
  weapon: ['material-1qrhxyp', 'material-1aknpgw', 'material-15b755z', 'material-dusq6c'],
};
const PISTOL_SUPPLIES = ['material-dxjf24', 'material-14x400m'];

const BASICS = ['cloth', 'rope', 'scrap'];
const METAL_SLOTS = ['weapon', 'tool', 'book'];

export interface CityGearRow {
  level: number;
  slot: string;
  group?: string;
}

/** Takes a fixed share of the materials from the older districts, so that these stay worth visiting. */
export function mixedCityMaterials(
  row: CityGearRow,
  index: number,
  materials: Readonly<Record<string, number>>,
): Readonly<Record<string, number>> {
  const mixed = Object.fromEntries(Object.entries(materials).filter(([type]) => !BASICS.includes(type)));
  const newCount = Object.values(mixed).reduce((sum, count) => sum + count, 0);
  const share = 0.78 + (row.level - 11) * 0.006;
  // The first term keeps the older units at 15 % of the total or more; the second follows the
  // level's own share. With 20 new units at level 11, share is 0.78, so max(ceil(3.53),
  // floor(5.64)) gives 5 older units, 20 % of 25.
  const oldCount = Math.max(Math.ceil((newCount * 0.15) / 0.85), Math.floor((newCount * (1 - share)) / share));

  const pool = row.slot === 'weapon' && row.group === 'pistol' ? PISTOL_SUPPLIES : own(LEGACY_SUPPLIES, row.slot);
  if (!pool) throw new Error(`Missing legacy material plan for slot: ${row.slot}`);
  // Index and level together rotate through the pool: index 0 at level 11 picks entry 11 % 4 = 3
  // of the four weapon materials.
  mixed[pool[(index + row.level) % pool.length]!] = 1;

  const basics = METAL_SLOTS.includes(row.slot) ? ['scrap', 'rope'] : ['cloth', 'rope'];
  const left = oldCount - 1;
  // The odd unit goes to the basic chosen by the index's parity: with 3 left and index 1, a cloth
  // slot gets 2 rope and 1 cloth.
  if (left > 0) mixed[basics[index % 2]!] = Math.ceil(left / 2);
  if (left > 1) mixed[basics[(index + 1) % 2]!] = Math.floor(left / 2);
  return Object.freeze(mixed);
}
