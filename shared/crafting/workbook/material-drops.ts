import { boostedDropChance, FARM_BALANCE } from '../../enemies/loot.ts';
import { own } from '../../kit/own.ts';
import type { ItemDefinition } from '../../types/item.ts';
import { MATERIAL_ITEMS } from './catalogue.ts';
import { SAKURA_KEY_FRAGMENT } from './other-recipes.ts';

interface MaterialRoll {
  chance: number;
  pool: [id: string, material: ItemDefinition][];
  /** Sum of the pool's weights. */
  total: number;
}

const weightOf = ({ rarity }: ItemDefinition): number => own(FARM_BALANCE.rarityWeight, rarity) ?? 0.01;

const byMap = new Map<string, MaterialRoll['pool']>();

/** What enemies of a map may leave, whatever their level. */
function materialsOf(mapId: string): MaterialRoll['pool'] {
  let materials = byMap.get(mapId);
  if (!materials) {
    materials = Object.entries(MATERIAL_ITEMS).filter(
      ([, { standaloneDrop, maps }]) => !standaloneDrop && maps?.includes(mapId),
    );
    byMap.set(mapId, materials);
  }
  return materials;
}

/** A kill rolls once over all that its map and level hold, and once over what the enemy's kind carries. */
function materialRolls(
  mapId: string,
  level: number,
  bonus: number | null,
  kind: string,
  multiplier?: number | null,
): MaterialRoll[] {
  const regional = materialsOf(mapId).filter(([, { minLevel = 1 }]) => minLevel <= level);
  if (!regional.length) return [];
  const carried = regional.filter(([, { hunters }]) => hunters?.includes(kind));
  const extra = Number.isFinite(bonus) ? Math.min(FARM_BALANCE.bonusCap, Math.max(0, bonus!)) : 0;

  const roll = (base: number, pool: MaterialRoll['pool']): MaterialRoll => ({
    chance: Math.min(1, boostedDropChance(base) * (multiplier ?? 1)),
    pool,
    total: pool.reduce((sum, [, material]) => sum + weightOf(material), 0),
  });
  return [
    roll(FARM_BALANCE.regionalChance, regional),
    roll(FARM_BALANCE.targetedChance * (1 + extra), carried.length ? carried : regional),
  ];
}

function pick({ pool, total }: MaterialRoll, random: () => number): string[] {
  let ticket = Math.min(0.999999999, Math.max(0, random())) * total;
  for (const [id, material] of pool) {
    ticket -= weightOf(material);
    if (ticket < 0) return [id];
  }
  return [];
}

/** All enemies of the map may drop a fragment, whatever their kind. */
export const sakuraFragmentChance = (mapId: string, _kind?: string): number => (mapId === 'khlongtoei' ? 0.01 : 0);

/** Materials from one kill. The order of the random draws must not change. */
export function materialDrops(
  mapId: string,
  level: number,
  random: () => number,
  bonus: number | null = 0,
  kind = '',
  multiplier?: number | null,
): string[] {
  const drops = materialRolls(mapId, level, bonus, kind, multiplier).flatMap((roll) =>
    random() < roll.chance ? pick(roll, random) : [],
  );
  const fragment = sakuraFragmentChance(mapId);
  if (fragment && random() < fragment) drops.push(SAKURA_KEY_FRAGMENT);
  return drops;
}

export function extraMaterialDrop(mapId: string, level: number, kind: string, random: () => number): string[] {
  const [regional] = materialRolls(mapId, level, 0, kind);
  return regional ? pick(regional, random) : [];
}

/** Combines all chances of a kill by material; `merge` gets the initial value for the first one. */
function perMaterial(
  rolls: MaterialRoll[],
  merge: (value: number | undefined, chance: number) => number,
): Record<string, number> {
  const values: Record<string, number> = {};
  for (const { chance, pool, total } of rolls)
    for (const [id, material] of pool) values[id] = merge(values[id], (chance * weightOf(material)) / total);
  return values;
}

function withFragment(values: Record<string, number>, mapId: string, value: number): Record<string, number> {
  return sakuraFragmentChance(mapId) ? { ...values, [SAKURA_KEY_FRAGMENT]: value } : values;
}

/** Average number of units from one kill. */
export function materialDropExpectedCounts(
  mapId: string,
  level: number,
  kind: string,
  bonus: number | null = 0,
  multiplier?: number | null,
): Record<string, number> {
  const rolls = materialRolls(mapId, level, bonus, kind, multiplier);
  const counts = perMaterial(rolls, (count = 0, chance) => count + chance);
  return withFragment(counts, mapId, sakuraFragmentChance(mapId));
}

/** Chances of at least one unit from one kill. */
export function materialDropChances(
  mapId: string,
  level: number,
  kind: string,
  bonus: number | null = 0,
  multiplier?: number | null,
): Record<string, number> {
  const rolls = materialRolls(mapId, level, bonus, kind, multiplier);
  const misses = perMaterial(rolls, (miss = 1, chance) => miss * (1 - chance));
  const chances = Object.fromEntries(Object.entries(misses).map(([id, miss]) => [id, 1 - miss]));
  return withFragment(chances, mapId, sakuraFragmentChance(mapId));
}

export function materialDropMaxCounts(
  mapId: string,
  level: number,
  kind: string,
  bonus: number | null = 0,
): Record<string, number> {
  const counts = perMaterial(materialRolls(mapId, level, bonus, kind), (count = 0) => count + 1);
  return withFragment(counts, mapId, 1);
}
