/*
 * Turns a recipe and a number of crafts into a plan that tells what is needed, what is at hand,
 * what is missing and where to find it. Materials are counted over bag and warehouse and the fee
 * is set against both purses, while planCraft judges one single craft. The goal and that single
 * craft are thus judged apart, and one may pass where the other fails. Sources and destinations
 * come from fixed tables alone, so they are worked out once and shared between plans.
 */
import { playerProgression } from '../body/town.ts';
import { spendableGold } from '../economy/activity-gold.ts';
import { currentWarehouse, warehouseTownFor, type StorageTown } from '../economy/warehouse.ts';
import { BOSSES } from '../enemies/bosses.ts';
import { survivalDropTable } from '../enemies/loot.ts';
import { ZOMBIES } from '../enemies/zombies.ts';
import { RECIPES, SLOT_NAMES, wornUnit } from '../items/customization.ts';
import { isSlot } from '../items/equipment-kinds.ts';
import { enhancementLevel, itemDefinition } from '../items/item-progression.ts';
import { ITEMS, RULES } from '../items/rules.ts';
import { own } from '../kit/own.ts';
import type { CraftRecipe, EquipmentKind, Grade, ItemDefinition, ItemUnit } from '../types/item.ts';
import type { Point } from '../types/world.ts';
import { distance, MAPS, OBJECTS, sameMap, SPAWNS } from '../world/world.ts';
import {
  craftMaterials,
  craftSuccessChance,
  isRefusal,
  planCraft,
  type BagStats,
  type Crafter,
  type Refusal,
} from './craft-check.ts';

/** Most crafts in one goal. */
export const CRAFT_GOAL_LIMIT = 20;

/**
 * Bag limits for planCraft where the stats in use give none.
 */
const BASE_BAG = { capacity: 24, maxWeight: 20_000 };

/**
 * These records are cached and shared by all plans that name the material, hence the readonly
 * lists.
 */
export interface MaterialSources {
  maps: readonly { id: string; mapId: string; label: string }[];
  hunters: readonly { kind: string; name: string }[];
  boss?: { id: string; name: string; mapId: string };
  sourceLocation: string;
  recipes: readonly { recipeId: string; name: string; output: string }[];
}

export interface GoalMaterial extends MaterialSources {
  type: string;
  name: string;
  icon: string;
  /**
   * Covers the whole goal: `perCraft` times the number of crafts.
   */
  required: number;
  perCraft: number;
  carried: number;
  stored: number;
  available: number;
  /**
   * Stays at 0 when there is more than enough.
   */
  missing: number;
}

export interface CraftDestination extends Point {
  id: string;
  mapId: string;
  name: string;
  shop: string;
}

export interface StatComparison {
  slot: EquipmentKind;
  slotName: string;
  current?: { type: string; name: string; enhancement: number; rarity?: Grade };
  note: string;
  /**
   * `difference` is `goal` minus `current`; a stat that only one of the two items has counts as 0
   * for the other.
   */
  stats: { key: string; current: number; goal: number; difference: number }[];
}

export interface CraftGoalPlan {
  recipeId: string;
  output: string;
  name: string;
  icon: string;
  quantity: number;
  outputCount: number;
  materials: GoalMaterial[];
  fee: number;
  feePerCraft: number;
  carriedGold: number;
  storedGold: number;
  goldAvailable: number;
  goldMissing: number;
  successChance: number;
  durationMs: number;
  levelRequired: number;
  playerLevel: number;
  warehouseTownId?: StorageTown;
  warehouseIncluded: boolean;
  destinations: readonly CraftDestination[];
  comparison?: StatComparison;
  /** Whether one craft can start now; `canFundGoal` is about the whole goal. */
  firstBatchReady: boolean;
  /**
   * Adds the place to `firstBatchReady`: a fitting counter has to be within reach.
   */
  canCraftNow: boolean;
  /**
   * Looks at materials, gold and level, but not at the place or the room in the bag.
   */
  canFundGoal: boolean;
  /**
   * Why a single craft is refused now. The plan is still returned with it, since a goal may be
   * pinned long before it can be crafted.
   */
  error?: string;
  marketGap: { type: string; name: string; quantity: number }[];
}

/**
 * The position is optional; without it no counter is within reach, but the rest of the plan still
 * works.
 */
export interface GoalSeeker extends Crafter, BagStats {
  x?: number;
  y?: number;
  channel?: number;
}

/**
 * Accepts unknown input and narrows the id. A missing quantity counts as 1; fractions, NaN and
 * numeric strings are refused.
 */
export function validCraftGoal(recipeId: unknown, quantity?: unknown): recipeId is string {
  const crafts = quantity ?? 1;
  return (
    !!own(RECIPES, recipeId) &&
    Number.isSafeInteger(crafts) &&
    1 <= Number(crafts) &&
    Number(crafts) <= CRAFT_GOAL_LIMIT
  );
}

/** Plans a goal to pin. It reserves nothing; warehouses of other towns don't count. */
export function craftGoalPlan(
  seeker: GoalSeeker,
  recipeId: string,
  options?: { quantity?: number | null; stats?: BagStats | null } | null,
): CraftGoalPlan | Refusal {
  const quantity = options?.quantity ?? 1;
  // An unknown id and a bad quantity both leave the recipe undefined and share one refusal.
  const recipe = validCraftGoal(recipeId, quantity) ? own(RECIPES, recipeId) : undefined;
  if (!recipe) return { error: `เลือกสูตรที่มีอยู่และจำนวน 1–${CRAFT_GOAL_LIMIT} รอบคราฟ` };

  // A shallow copy with defaults lets the helpers read bag and equipment without checks, and
  // leaves the caller's object as it was.
  const player = { ...seeker, inventory: seeker.inventory ?? [], equipment: seeker.equipment ?? {} };
  const definition = own(ITEMS, recipe.output);
  // Undefined away from a storage town, which sets both stored gold and stored materials to 0
  // below.
  const town = warehouseTownFor(player.mapId);
  const materials = goalMaterials(player, recipe, quantity, !!town);
  const missing = materials.filter((row) => row.missing > 0);

  const fee = recipe.fee * quantity;
  const carriedGold = spendableGold(player);
  const coins = town ? currentWarehouse(player).coins : 0;
  // A balance that isn't a whole number, or is negative, counts as 0 and so can't spoil the sums.
  const storedGold = Number.isSafeInteger(coins) ? Math.max(0, coins) : 0;
  const goldAvailable = Math.min(Number.MAX_SAFE_INTEGER, carriedGold + storedGold);
  const levelRequired = recipe.minLevel ?? 1;
  const playerLevel = playerProgression(player).level;

  // Stats from the options replace the seeker's as a whole: a capacity missing there falls back to
  // BASE_BAG, not to the seeker's own.
  const stats = options?.stats ?? player;
  // Plans one craft whatever the quantity, so a refusal here says nothing about the whole goal.
  const plan = planCraft(player, recipe, {
    capacity: stats.capacity ?? BASE_BAG.capacity,
    maxWeight: stats.maxWeight ?? BASE_BAG.maxWeight,
    craftRefundChance: stats.craftRefundChance,
  });
  const firstBatchReady = !isRefusal(plan);
  const destinations = craftDestinations(recipe);
  // Fee, duration and output grow with the quantity, while the success chance stays that of one
  // craft. A recipe without a duration takes 1800 ms, so three crafts show 5400.
  return {
    recipeId,
    output: recipe.output,
    name: definition?.name ?? recipe.name,
    icon: definition?.icon ?? 'equipment',
    quantity,
    outputCount: (recipe.outputCount ?? 1) * quantity,
    materials,
    fee,
    feePerCraft: recipe.fee,
    carriedGold,
    storedGold,
    goldAvailable,
    goldMissing: Math.max(0, fee - goldAvailable),
    successChance: craftSuccessChance(recipe),
    durationMs: (recipe.duration ?? 1800) * quantity,
    levelRequired,
    playerLevel,
    warehouseTownId: town,
    warehouseIncluded: !!town,
    destinations,
    comparison: compareWithWorn(player, definition),
    firstBatchReady,
    canCraftNow: firstBatchReady && destinations.some((place) => isWithinReach(player, place)),
    canFundGoal: !missing.length && goldAvailable >= fee && playerLevel >= levelRequired,
    error: isRefusal(plan) ? plan.error : undefined,
    marketGap: missing.map(({ type, name, missing: gap }) => ({ type, name, quantity: gap })),
  };
}

function goalMaterials(player: Crafter, recipe: CraftRecipe, quantity: number, inTown: boolean): GoalMaterial[] {
  // Carried units are recognised as the same objects, not by id. craftMaterials therefore has to
  // hand back the bag's own objects; copies would be counted as stored.
  const bag = new Set(player.inventory);
  const usable = craftMaterials(player);
  return Object.entries(recipe.materials).map(([type, perCraft]) => {
    const units = usable.filter((unit) => unit.type === type);
    const carried = units.filter((unit) => bag.has(unit)).length;
    // Whatever is usable but not in the bag lies in the warehouse, and that counts only in a
    // storage town.
    const stored = inTown ? units.length - carried : 0;
    // With 2 cloth per craft and three crafts, 6 are required; 2 in the bag and none stored leave
    // 4 missing.
    const required = perCraft * quantity;
    const definition = own(ITEMS, type);
    return {
      type,
      name: definition?.name ?? type,
      icon: definition?.icon ?? 'scrap',
      required,
      perCraft,
      carried,
      stored,
      available: carried + stored,
      missing: Math.max(0, required - carried - stored),
      ...materialSources(type),
    };
  });
}

/** Caches a function of a fixed table's records. */
const remember = <Key, Value extends object>(find: (key: Key) => Value): ((key: Key) => Readonly<Value>) => {
  // Entries are never dropped, so `find` must depend on its key and on tables that don't change
  // while the program runs.
  const found = new Map<Key, Readonly<Value>>();
  return (key) => {
    // Values are objects, so `??` can't mistake a cached one for a miss. The freeze is shallow:
    // callers must leave the lists inside a record alone.
    const value = found.get(key) ?? Object.freeze(find(key));
    found.set(key, value);
    return value;
  };
};

const materialSources = remember((type: string): MaterialSources => {
  const definition = own(ITEMS, type);
  const boss = own(BOSSES, definition?.bossId);
  // A spawn counts as a source if its map, level and kind give this material a chance above zero.
  const droppedBy = SPAWNS.filter(({ mapId, level, kind }) =>
    survivalDropTable(mapId, level, kind).some((row) => row.type === type && row.chance > 0),
  );
  // The set merges the catalogue's maps, the boss's and those of the spawns, so a map named twice
  // is listed once. Without a boss it holds undefined, which is filtered out below.
  const maps = new Set([...(definition?.maps ?? []), boss?.mapId, ...droppedBy.map(({ mapId }) => mapId)]);
  const hunters = new Set([...(definition?.hunters ?? []), ...droppedBy.map(({ kind }) => kind)]);
  return {
    maps: [...maps].flatMap((id) => {
      // Ids without an entry in the map table are dropped, so each listed map has a label.
      const map = own(MAPS, id);
      return map && id ? [{ id, mapId: id, label: map.label }] : [];
    }),
    hunters: [...hunters].flatMap((kind) => {
      const enemy = own(ZOMBIES, kind);
      return enemy ? [{ kind, name: enemy.name }] : [];
    }),
    boss: boss && { id: boss.id, name: boss.name, mapId: boss.mapId },
    sourceLocation: definition?.sourceLocation || definition?.description || '',
    recipes: Object.entries(RECIPES)
      .filter(([, { output }]) => output === type)
      .slice(0, 4)
      .map(([recipeId, { name, output }]) => ({ recipeId, name, output })),
  };
});

/**
 * Shops whose recipes aren't made at the workshop, with the name to look for among the world's
 * objects. A shop that isn't listed here goes to the workshop.
 */
const OTHER_CRAFTERS: Readonly<Record<string, string>> = {
  'bangphlat-crafting': 'bangphlat-crafting',
  'pharmacy-crafting': 'pharmacyCraft',
};

/** The service where this recipe is crafted. */
export const craftingService = ({ shop }: CraftRecipe): string => own(OTHER_CRAFTERS, shop) ?? 'workshop';

const craftDestinations = (recipe: CraftRecipe): readonly CraftDestination[] => destinationsOf(craftingService(recipe));

/**
 * An object matches by kind, id or service, as the world table may carry the name in any of these.
 */
const destinationsOf = remember((shop: string): readonly CraftDestination[] =>
  OBJECTS.filter(({ kind, id, service }) => [kind, id, service].includes(shop)).map(
    ({ id, mapId, name, label, x, y }) => ({ id, mapId, name: name ?? label, shop, x, y }),
  ),
);

/**
 * A missing coordinate becomes NaN, and a comparison with NaN is false, so a seeker without a
 * position can't be within reach.
 */
const isWithinReach = ({ mapId, channel, x = NaN, y = NaN }: GoalSeeker, place: CraftDestination): boolean =>
  sameMap({ mapId, channel }, place) && distance({ x, y }, place) <= RULES.interactionRange;

/**
 * The order here is the order of the rows in a comparison.
 */
const COMPARED_STATS: readonly (keyof ItemDefinition)[] = [
  'damage',
  'defense',
  'hp',
  'capacity',
  'carryWeight',
  'attackRange',
  'attackCooldown',
  'speedPercent',
  'healPercent',
  'extraLootChance',
];

/** Compares the item with the worn one by catalogue values, as its rarity isn't known before crafting. */
function compareWithWorn(player: Crafter, goal: ItemDefinition | undefined): StatComparison | undefined {
  // An item without a slot of its own is tried by its kind; if that is no slot either, as with a
  // medkit, there is no comparison.
  const slot = goal?.slot ?? goal?.kind;
  if (!goal || !isSlot(slot)) return undefined;
  const unit = wornUnit(player, slot);
  const worn = unit && itemDefinition(unit, ITEMS);
  // Missing and non-numeric values count as 0, so an empty slot compares as zeros.
  const stat = (of: ItemDefinition | undefined, key: keyof ItemDefinition): number =>
    Number.isFinite(of?.[key]) ? Number(of?.[key]) : 0;
  // A stat gets a row if either item has it. One that only the worn item has shows up as a loss,
  // and one that neither has is left out.
  return {
    slot,
    slotName: SLOT_NAMES[slot],
    current: unit && worn && describeWorn(unit, worn),
    note: 'ค่าพื้นฐานของของใหม่ ก่อนสุ่มเกรดและตีบวก',
    stats: COMPARED_STATS.filter((key) => Number.isFinite(goal[key]) || Number.isFinite(worn?.[key])).map((key) => {
      const [current, next] = [stat(worn, key), stat(goal, key)];
      return { key, current, goal: next, difference: next - current };
    }),
  };
}

/**
 * The level belongs to the unit itself, the name and rarity to its definition.
 */
const describeWorn = (unit: ItemUnit, { name, rarity }: ItemDefinition): NonNullable<StatComparison['current']> => ({
  type: unit.type,
  name,
  enhancement: enhancementLevel(unit),
  rarity,
});
