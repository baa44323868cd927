/*
 * Decides whether a piece of equipment in the bag can be enhanced or repaired, and answers with a
 * plan or a refusal. Both planners look the piece up, match it to the map's smith and then choose
 * the units to be used up; enhancement also splits its fee between carried and stored gold. The
 * checks run in order, so the first one that fails decides the text that the player sees.
 */
import { spendableGold } from '../../economy/activity-gold.ts';
import { currentWarehouse } from '../../economy/warehouse.ts';
import { cityEnhancementWard, inNewCraftCity, isCityEquipment } from '../../items/cosmic-progression.ts';
import { isGradedEquipment } from '../../items/equipment-kinds.ts';
import {
  enhancementLevel,
  enhancementRecipe,
  type EnhancementStep,
  FINEST_TARGETS,
} from '../../items/item-progression.ts';
import { ITEMS } from '../../items/rules.ts';
import { own } from '../../kit/own.ts';
import type { ItemDefinition, ItemUnit } from '../../types/item.ts';
import {
  canChange,
  levelOf,
  nameOf,
  refuse,
  shareOfWarehouse,
  splitFee,
  STALE_WAREHOUSE,
  stockOf,
  storedCoins,
  takeMaterials,
  wornIds,
  type Crafter,
  type Payment,
  type PlanOptions,
  type Refusal,
  type WarehouseShare,
} from './stock.ts';

/**
 * The first entry serves as a lower bound in the ward refusal below, so the smallest target has to
 * stay at the front of the list.
 */
const [FINEST_FROM] = FINEST_TARGETS;

export interface EnhancementPlan extends Payment, WarehouseShare {
  item: ItemUnit;
  recipe: EnhancementStep;
  /** Ids of the used-up units; a ward comes first. */
  consumed: string[];
  protection?: ItemUnit;
  /**
   * The literal type admits no other value: a plan with `true` here doesn't compile.
   */
  inheritedMaterials: false;
}

export interface RepairPlan {
  item: ItemUnit;
  material: ItemUnit;
}

interface Gear {
  item: ItemUnit;
  definition: ItemDefinition;
  /**
   * Picks the smith: city gear is served only inside the new craft city, other gear only outside
   * it.
   */
  city: boolean;
}

/** The equipment with this id in the bag, worn or not. */
function gearOf(player: Crafter, itemId: string): Gear | undefined {
  const item = player.inventory.find(({ id }) => id === itemId);
  const definition = item && own(ITEMS, item.type);
  // An id that isn't in the bag, a type without a catalogue entry and an item that isn't graded
  // equipment all end as undefined, so callers need a single check.
  if (!definition || !isGradedEquipment(definition)) return undefined;
  return { item, definition, city: isCityEquipment(definition) };
}

/** The unit with this id in the bag, if it may be used up. */
function spareUnit(player: Crafter, unitId: string): ItemUnit | undefined {
  const worn = wornIds(player);
  // Leaving out broken units also keeps planRepair from using the piece under repair as its own
  // material.
  return player.inventory.find(({ id, broken }) => id === unitId && !broken && !worn.has(id));
}

/** Carried and stored gold. The options don't matter here: they only change texts of refusals. */
export const enhancementGoldAvailable = (player: Crafter, _options?: PlanOptions | null): number =>
  Math.min(Number.MAX_SAFE_INTEGER, spendableGold(player) + storedCoins(player));

/** `expectedLevel` is the level that the menu showed; it may have changed since. */
export function planEnhancement(
  player: Crafter,
  itemId: string,
  expectedLevel: number,
  protectionId?: string | null,
  options?: PlanOptions | null,
): EnhancementPlan | Refusal {
  const gear = gearOf(player, itemId);
  if (!gear) return refuse('เลือกอุปกรณ์ในสัมภาระเพื่อตีบวก');
  const { item, definition, city } = gear;
  if (city && !inNewCraftCity(player.mapId)) return refuse('อุปกรณ์ Lv.11–20 ตีบวกได้ที่ช่างศิลา เมืองบางพลัดเท่านั้น');
  if (!city && inNewCraftCity(player.mapId)) return refuse('ช่างศิลารับตีบวกเฉพาะอุปกรณ์ Lv.11–20');
  if (item.broken) return refuse('อุปกรณ์พัง ต้องซ่อมก่อนตีบวก');
  // If the menu showed +4 and the piece is +5 by now, going on would charge for a step that the
  // player never saw.
  if (expectedLevel !== enhancementLevel(item)) return refuse('ระดับตีบวกเปลี่ยนแล้ว กรุณาเลือกไอเท็มอีกครั้ง');
  const recipe = enhancementRecipe(item, definition);
  if (!recipe) return refuse(`ตีบวกสูงสุด +${city ? 20 : 10} แล้ว`);
  if (levelOf(player) < (definition.minLevel ?? 1)) return refuse('เลเวลยังไม่ถึงสำหรับอุปกรณ์นี้');

  // This comes before splitFee, so the fee to be split is one that both purses together can cover.
  if (enhancementGoldAvailable(player) < recipe.fee)
    return refuse(options?.useActivityGold ? 'เงินค่าตีบวกไม่พอ' : 'ทองค่าตีบวกไม่พอ');
  const payment = splitFee(player, recipe.fee);
  const warehouse = currentWarehouse(player);
  // A warehouse that can't be changed blocks the plan only if something is taken from it: gold
  // here, materials further down. Whoever carries enough can still enhance.
  const stale = !canChange(warehouse);
  if (payment.warehouseGold > 0 && stale) return refuse(STALE_WAREHOUSE);

  // Null and undefined both mean that no ward was chosen, and the ward check below is then
  // skipped.
  const warded = protectionId != null;
  const protection = warded ? spareUnit(player, protectionId) : undefined;
  if (warded && protection?.type !== cityEnhancementWard(item, definition))
    return refuse(
      city && recipe.target >= FINEST_FROM
        ? `ตั้งแต่เป้าหมาย +${FINEST_FROM} ต้องใช้เครื่องรางกันแตกขั้นสูง`
        : 'ไม่พบเครื่องรางคุ้มครองตีบวกที่เลือก',
    );
  const materials = takeMaterials(stockOf(player), recipe.materials);
  if ('missing' in materials) return refuse(`วัสดุตีบวกไม่ครบ: ${nameOf(materials.missing)}`);
  const stored = shareOfWarehouse(warehouse, new Set(materials.taken));
  if (stored.warehouseConsumed.length > 0 && stale) return refuse(STALE_WAREHOUSE);

  return {
    item,
    recipe,
    consumed: [...(protection ? [protection] : []), ...materials.taken].map(({ id }) => id),
    protection,
    ...payment,
    ...stored,
    inheritedMaterials: false,
  };
}

/** Plans the repair of a broken piece, which uses up another of its type, one level lower. */
export function planRepair(player: Crafter, itemId: string, materialId: string): RepairPlan | Refusal {
  const gear = gearOf(player, itemId);
  // One check covers both an unknown piece and one that isn't broken.
  if (!gear?.item.broken) return refuse('เลือกอุปกรณ์ที่พังเพื่อซ่อม');
  const { item, city } = gear;
  if (city && !inNewCraftCity(player.mapId)) return refuse('ซ่อมอุปกรณ์ Lv.11–20 ที่ช่างศิลา เมืองบางพลัดเท่านั้น');
  if (!city && inNewCraftCity(player.mapId)) return refuse('ช่างศิลารับเฉพาะอุปกรณ์ Lv.11–20');
  // A broken +5 needs a +4 unit. Both +1 and +0 need a +0 one, as the level can't go below zero.
  const required = Math.max(0, enhancementLevel(item) - 1);
  const material = spareUnit(player, materialId);
  // Without a material the type is undefined and differs from the item's, so the level is read
  // only from a unit that exists.
  if (material?.type !== item.type || enhancementLevel(material) !== required)
    return refuse(`ใช้ของชนิดเดียวกัน +${required} ที่ไม่พังและไม่ได้สวมอยู่`);
  return { item, material };
}
