/*
 * Decides whether a craft is possible, what it uses up and what it makes, without changing the
 * player. `payCraft` checks place, level, fee and materials and returns the first refusal, or the
 * units taken and made; `planCraft` then checks the room in the bag and adds what remains. The
 * menu preview calls `payCraft` too and replaces only the bag check, so a rule added there reaches
 * both. Units are tracked by object identity, so the stock must hold the same objects as the bag
 * and the warehouse.
 */
import { energyAllowance } from '../../body/energy-drinks.ts';
import { spendableGold } from '../../economy/activity-gold.ts';
import { capMaterialResale, npcSalePrice } from '../../economy/npc-sale-price.ts';
import { currentWarehouse } from '../../economy/warehouse.ts';
import { inNewCraftCity } from '../../items/cosmic-progression.ts';
import { isGradedEquipment } from '../../items/equipment-kinds.ts';
import { canReceive } from '../../items/inventory.ts';
import { craftingGradeRolls } from '../../items/item-progression.ts';
import { EQUIPMENT_SALE_GRADE_BPS } from '../../items/item-sale-grades.ts';
import { ITEMS } from '../../items/rules.ts';
import { assign } from '../../kit/assign.ts';
import { own } from '../../kit/own.ts';
import type { CraftRecipe, GradeRoll, ItemUnit } from '../../types/item.ts';
import {
  canChange,
  isRefusal,
  levelOf,
  nameOf,
  refuse,
  shareOfWarehouse,
  splitFee,
  STALE_WAREHOUSE,
  stockOf,
  storedCoins,
  takeMaterials,
  type Crafter,
  type Payment,
  type PlanOptions,
  type Refusal,
  type Stock,
  type WarehouseShare,
} from './stock.ts';

/** The bag's limits, from the player's record. */
export interface BagStats {
  /**
   * Null or missing means no limit, also for the weight.
   */
  capacity?: number | null;
  maxWeight?: number | null;
  /** Chance that a craft gives back scrap. */
  craftRefundChance?: number | null;
}

export interface CraftPlan extends Payment, WarehouseShare {
  remaining: ItemUnit[];
  /**
   * Ids from bag and warehouse together; `warehouseConsumed` repeats the stored ones.
   */
  consumed: string[];
  outputs: ItemUnit[];
  /** Crafted units can always be traded, whatever their materials. */
  inherited: false;
  /**
   * Set only when returned scrap must sell below its normal price.
   */
  refundSaleCeiling?: number;
}

export const FULL_BAG = 'ช่องหรือน้ำหนักสัมภาระเต็ม';

/**
 * A recipe's own chance wins, even 0. Otherwise each level costs 2%, from 98% at level 1 down to
 * 80% at level 10 and above.
 */
export const craftSuccessChance = ({ successChance, minLevel }: CraftRecipe): number =>
  successChance ?? 1 - 0.02 * Math.min(10, Math.max(1, minLevel ?? 1));

/** A craft that is possible and paid for; only the room in the bag is still to be checked. */
export interface PaidCraft extends Payment {
  taken: ItemUnit[];
  outputs: ItemUnit[];
  refundSaleCeiling?: number;
}

/**
 * The order of the checks decides which refusal the player sees. `stock` is a function so that the
 * units are sorted by type only once the cheaper checks have passed.
 */
export function payCraft(
  player: Crafter,
  recipe: CraftRecipe | null | undefined,
  stats: BagStats,
  stock: () => Stock,
  options?: PlanOptions | null,
): PaidCraft | Refusal {
  if (!recipe) return refuse('ไม่มีสูตรนี้');
  if (recipe.shop === 'bangphlat-crafting' && !inNewCraftCity(player.mapId))
    return refuse('สูตร Lv.11–20 และวัสดุขั้นสูง คราฟได้ที่ช่างภัทร เมืองบางพลัดเท่านั้น');
  if (recipe.shop === 'pharmacy-crafting') {
    if (player.mapId !== 'pharmacy-inside') return refuse('ปรุงยาได้ที่เภสัชก้องในร้านยาประเวศเท่านั้น');
    // Only an allowance of exactly 0 refuses; an output without an allowance passes.
    if (energyAllowance(player, recipe.output, player.serverTime ?? Date.now())?.remaining === 0)
      return refuse('วันนี้ซื้อหรือคราฟชูกำลังชนิดนี้ครบโควต้าแล้ว');
  }
  if (levelOf(player) < (recipe.minLevel ?? 1)) return refuse(`ต้องมีเลเวล ${recipe.minLevel}`);

  const payment = splitFee(player, recipe.fee);
  // Stored coins count as 0 outside a storage town, so there the carried gold must cover the whole
  // fee.
  if (payment.warehouseGold > storedCoins(player))
    return refuse(options?.useActivityGold ? 'เงินค่าคราฟในตัวและคลังไม่พอ' : 'ทองค่าคราฟในตัวและคลังไม่พอ');
  const warehouse = currentWarehouse(player);
  // A warehouse that can't be changed blocks only crafts that need it: here for gold, further down
  // for a stored unit among the materials.
  const stale = !canChange(warehouse);
  if (payment.warehouseGold > 0 && stale) return refuse(STALE_WAREHOUSE);

  const materials = takeMaterials(stock(), recipe.materials);
  if ('missing' in materials) {
    const name = nameOf(materials.missing);
    return refuse(options?.useActivityGold ? `วัสดุไม่ครบ: ${name}` : `วัสดุปกติไม่ครบ: ${name}`);
  }
  const { taken } = materials;
  if (stale && taken.some((unit) => warehouse.items.includes(unit))) return refuse(STALE_WAREHOUSE);
  return { ...payment, taken, ...makeOutputs(player, recipe, taken, stats.craftRefundChance ?? 0) };
}

/**
 * The units that a craft makes. Their sale price is capped, so that they and the returned scrap never sell for more
 * than the materials: crafting must not create gold.
 */
function makeOutputs(
  player: Crafter,
  recipe: CraftRecipe,
  taken: readonly ItemUnit[],
  craftRefundChance: number,
): Pick<PaidCraft, 'outputs' | 'refundSaleCeiling'> {
  const definition = own(ITEMS, recipe.output);
  const quoted = (definition?.npcSellPrice ?? 0) > 0;
  const outputs = Array.from({ length: recipe.outputCount ?? 1 }, (_, n): ItemUnit => {
    const unit = { id: `craft-preview-${n}`, type: recipe.output };
    return quoted ? { ...unit, materialSaleVersion: 1 } : unit;
  });

  const input = recipe.fee + taken.reduce((sum, unit) => sum + npcSalePrice(own(ITEMS, unit.type), unit), 0);
  // A craft may fail, so a success may earn more than one attempt costs: an input of 98 at a
  // chance of 0.98 gives a budget of 100.
  const budget = input / craftSuccessChance(recipe);
  const refundChance = Math.min(1, Math.max(0, craftRefundChance));
  const scrap = npcSalePrice(own(ITEMS, 'scrap'));
  // Keeps the average refund within the budget: with a budget of 100 and a chance of 0.2, scrap
  // counts for at most 500. A chance of 0 skips the division and leaves the normal price.
  const refund = refundChance ? Math.min(scrap, Math.max(0, Math.floor(budget / refundChance))) : scrap;

  // The return value isn't used; the cap has to land on the units in `outputs`.
  capMaterialResale(outputs, budget - refundChance * refund, ITEMS);
  if (isGradedEquipment(definition)) {
    const factor = meanGradeFactor(recipe.gradeRolls ?? craftingGradeRolls(player.skills?.crafting ?? 0));
    // The rarity isn't known yet, so the base price is divided by the average grade factor. An
    // input of 1000, no refund, one unit and a factor of 1.25 give a ceiling of 800.
    const ceiling = Math.max(0, Math.floor((input - refundChance * refund) / (outputs.length * factor)));
    for (const unit of outputs) assign(unit, { npcResaleBaseCeiling: ceiling });
  }
  return refund < scrap ? { outputs, refundSaleCeiling: refund } : { outputs };
}

/** Average factor of the rarity on the sale price. */
function meanGradeFactor(rolls: readonly GradeRoll[]): number {
  let all = 0;
  let weighted = 0;
  for (const { rarity, tickets } of rolls) {
    all += tickets;
    weighted += tickets * (own(EQUIPMENT_SALE_GRADE_BPS, rarity) ?? 10_000);
  }
  // The factors are stored in ten-thousandths. With 75,000 tickets at 10,000 and 25,000 at 20,000
  // the result is 1.25. The tickets must not add up to 0.
  return weighted / all / 10_000;
}

/** The units as the bag gets them: every material is marked then, and joins only those that are, too. */
export const asReceived = (outputs: readonly ItemUnit[]): ItemUnit[] =>
  outputs.map((unit) => (own(ITEMS, unit.type)?.kind === 'material' ? { ...unit, materialSaleVersion: 1 } : unit));

export function planCraft(
  player: Crafter,
  recipe: CraftRecipe | null | undefined,
  stats: BagStats,
  options?: PlanOptions | null,
): CraftPlan | Refusal {
  const craft = payCraft(player, recipe, stats, () => stockOf(player), options);
  if (isRefusal(craft)) return craft;
  // `payment` also keeps `refundSaleCeiling` if there is one, and the spread below passes it on.
  const { taken, outputs, ...payment } = craft;
  const gone = new Set(taken);
  const remaining = player.inventory.filter((unit) => !gone.has(unit));
  // Only carried gold leaves the bag; the part paid from the warehouse doesn't lighten it.
  const coins = spendableGold(player) - payment.carriedGold;
  const [capacity, maxWeight] = [stats.capacity ?? Infinity, stats.maxWeight ?? Infinity];
  // Materials are removed first, so the slots and weight they free count for the new units.
  const fits = canReceive(remaining, asReceived(outputs), capacity, maxWeight, coins, player.equipment ?? {});
  if (!fits) return refuse(FULL_BAG);
  return {
    remaining,
    consumed: taken.map(({ id }) => id),
    outputs,
    inherited: false,
    ...payment,
    ...shareOfWarehouse(currentWarehouse(player), gone),
  };
}
