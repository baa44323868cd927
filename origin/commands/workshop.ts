import { energyAllowance } from '../../shared/body/energy-drinks.ts';
import { spendGold } from '../../shared/economy/activity-gold.ts';
import { capMaterialResale, npcSalePrice } from '../../shared/economy/npc-sale-price.ts';
import { awardSkillXp } from '../../shared/economy/skill-xp.ts';
import {
  craftSuccessChance,
  isRefusal,
  planCraft,
  planEnhancement,
  planRepair,
} from '../../shared/crafting/craft-check.ts';
import { planSalvage, rollSalvage, salvageTable } from '../../shared/crafting/salvage.ts';
import { RECIPES } from '../../shared/items/customization.ts';
import {
  craftingGradeRolls,
  enhancementChance,
  isGradedEquipment,
  rollRarity,
} from '../../shared/items/item-progression.ts';
import { ITEMS } from '../../shared/items/rules.ts';
import { own } from '../../shared/kit/own.ts';
import type { CommandResult } from '../../shared/types/commands.ts';
import type { CraftRecipe, Equipment, ItemUnit } from '../../shared/types/item.ts';
import { mint, mintMany, remove, replace, wear } from '../simulation/goods/bag.ts';
import { creditCraft } from '../simulation/careers/achievements.ts';
import { practiseUnpaid } from '../simulation/careers/practice.ts';
import { gearStat } from '../simulation/figures.ts';
import { newId, refuse, type Game, type Player } from '../simulation/game.ts';
import { give } from '../simulation/goods/piles.ts';
import { holderOf, keep, noteChange, warehouseOf } from '../simulation/goods/storage.ts';
import { nameOf, tell, tellPickup } from '../simulation/tell.ts';
import type { Counter, Service } from './service.ts';

const BUSY = 'ช่างกำลังทำงาน รอสักครู่';
const USUAL_MS = 1800;
const GREAT = new Set(['Legendary', 'Divine', 'Cosmic']);

/** What a recipe uses up: gold and units from the bag first, then from the town's warehouse. */
interface Bill {
  carriedGold: number;
  warehouseGold: number;
  warehouseConsumed: string[];
  warehouseRemaining: ItemUnit[];
}

function settle(game: Game, player: Player, consumed: readonly string[], bill: Bill): void {
  spendGold(player.self, bill.carriedGold);
  remove(player.self, consumed);
  if (!bill.warehouseGold && !bill.warehouseConsumed.length) return;
  const store = warehouseOf(player);
  store.coins -= bill.warehouseGold;
  keep(store, bill.warehouseRemaining);
  noteChange(store, 'craft', game.clock(), { itemIds: bill.warehouseConsumed, amount: bill.warehouseGold });
}

const crafter = (game: Game, player: Player) => ({ ...holderOf(player), serverTime: game.clock() });

const isBusy = (game: Game, { self }: Player): boolean => (self.craftReadyAt ?? 0) > game.clock();

function work(game: Game, { self }: Player, ms: number, label: string): void {
  const at = game.clock();
  self.craftReadyAt = at + Math.round(ms * Math.max(0.2, 1 + gearStat(self, 'craftDurationPercent')));
  self.action = { type: 'craft', label, at, until: self.craftReadyAt };
}

/** Whether a counter works by this recipe: smith and pharmacist have their own, and the hub's smith a list. */
function offers({ service, profile }: Counter, id: string, { shop }: CraftRecipe): boolean {
  if (profile) return profile.recipeIds.includes(id);
  return (shop === 'pharmacy-crafting') === (service === 'pharmacyCraft');
}

const craft: Service = (game, player, { recipe: id }, counter) => {
  const { self } = player;
  const recipe = own(RECIPES, id);
  if (!recipe || !offers(counter, id!, recipe)) return refuse('ไม่มีสูตรนี้');
  if (isBusy(game, player)) return refuse(BUSY);
  const plan = planCraft(crafter(game, player), recipe, self);
  if (isRefusal(plan)) return refuse(plan.error);
  settle(game, player, plan.consumed, plan);
  work(game, player, recipe.duration ?? USUAL_MS, 'กำลังคราฟ');

  const name = nameOf(recipe.output);
  const made =
    game.random() < craftSuccessChance(recipe) ? plan.outputs.map((unit) => finish(game, player, recipe, unit)) : [];
  const refunded = game.random() < gearStat(self, 'craftRefundChance');
  const ceiling = plan.refundSaleCeiling;
  const scrap = refunded ? [mint(game, 'scrap', ceiling === undefined ? {} : { materialSaleCeiling: ceiling })] : [];
  const taken = give(game, player, [...made, ...scrap]);
  countDrink(game, player, recipe.output, made.length);
  if (made.length) awardSkillXp(self, 'crafting', 1 + gearStat(self, 'craftingXpPercent'), game.clock());
  if (made.length) creditCraft(game, player, recipe.output);
  tell(game, player, made.length ? `คราฟสำเร็จ · ${name}` : `คราฟไม่สำเร็จ · ${name}`, made.length ? 'good' : 'danger');
  tellPickup(
    game,
    player,
    scrap.filter((unit) => taken.includes(unit)),
  );
};

/** Signs a made unit with the crafter's name; gear and batteries get a rarity by the crafter's skill. */
function finish(game: Game, { self }: Player, recipe: CraftRecipe, { id: _, type, ...stamps }: ItemUnit): ItemUnit {
  const definition = own(ITEMS, type);
  if (!isGradedEquipment(definition) && !definition?.batteryTier) return mint(game, type, stamps);
  const rarity = rollRarity(game.random, recipe.gradeRolls ?? craftingGradeRolls(self.skills.crafting));
  if (GREAT.has(rarity))
    game.crafts = [
      ...game.crafts,
      { id: newId(game), rarity, playerName: self.name, itemName: nameOf(type), at: game.clock() },
    ];
  return mint(game, type, { ...stamps, rarity });
}

/** Counts rationed drinks, whether bought or brewed. */
export function countDrink(game: Game, { self }: Player, type: string, count: number): void {
  const today = energyAllowance(self, type, game.clock());
  if (!today || !count) return;
  const used = self.energyDaily?.day === today.day ? self.energyDaily.used : {};
  self.energyDaily = { day: today.day, used: { ...used, [type]: today.used + count } };
}

const enhance: Service = (game, player, { itemId, expectedLevel, protectionId }) => {
  const { self } = player;
  if (isBusy(game, player)) return refuse(BUSY);
  const plan = planEnhancement(crafter(game, player), String(itemId), expectedLevel!, protectionId!);
  if (isRefusal(plan)) return refuse(plan.error);
  const { item, recipe, protection } = plan;
  const chance = enhancementChance(item, own(ITEMS, item.type)) ?? 0;
  settle(game, player, plan.consumed, plan);
  work(game, player, USUAL_MS, 'กำลังตีบวก');
  const success = game.random() < chance;
  const { enhancementFailures, ...rest } = item;
  const failed: ItemUnit = { ...item, enhancementFailures: (enhancementFailures ?? 0) + 1 };
  if (success) replace(self, { ...rest, enhancement: recipe.target });
  else replace(self, protection ? failed : { ...failed, broken: true });
  wear(player, success || protection ? self.equipment : without(self.equipment, item));
  self.lastEnhancement = { at: game.clock(), success };
  const result = success ? `ตีบวกสำเร็จ +${recipe.target}` : protection ? 'ตีบวกไม่สำเร็จ ของไม่พัง' : 'ตีบวกไม่สำเร็จ ของพัง';
  tell(game, player, result, success ? 'good' : 'danger');
};

const without = (equipment: Equipment, { id }: ItemUnit): Equipment =>
  Object.fromEntries(Object.entries(equipment).filter(([, worn]) => worn !== id));

const repair: Service = (game, player, { itemId, materialId }) => {
  const plan = planRepair(crafter(game, player), String(itemId), String(materialId));
  if (isRefusal(plan)) return refuse(plan.error);
  const { broken: _, ...mended } = plan.item;
  remove(player.self, [plan.material.id]);
  replace(player.self, mended);
  tell(game, player, `ซ่อม${nameOf(mended.type)}เสร็จแล้ว`, 'good');
};

/** Takes gear apart. Some players may choose which basic material they get, if the piece holds it. */
export function takeApart(game: Game, player: Player, itemIds: unknown, wanted?: unknown): CommandResult | undefined {
  const plan = planSalvage(player.self, itemIds);
  if (isRefusal(plan)) return refuse(plan.error);
  const { items } = plan;
  const types = items.flatMap((unit) => {
    const [basic, ...lucky] = Object.keys(rollSalvage(unit, game.random) ?? {});
    const holds = salvageTable(unit)?.base.some(([type]) => type === wanted);
    return basic ? [holds ? (wanted as string) : basic, ...lucky] : [];
  });
  const worth = items.reduce((sum, unit) => sum + npcSalePrice(own(ITEMS, unit.type), unit), 0);
  const parts = capMaterialResale(mintMany(game, types), worth, ITEMS);
  remove(
    player.self,
    items.map(({ id }) => id),
  );
  tellPickup(game, player, give(game, player, parts));
  return undefined;
}

const salvage: Service = (game, player, { itemIds }) => {
  const refused = takeApart(game, player, itemIds);
  if (!refused) practiseUnpaid(game, player, 'salvaged', itemIds!.length);
  return refused;
};

export const workshop = { craft, enhance, repair, salvage };
