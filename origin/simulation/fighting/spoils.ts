import { extraMaterialDrop, materialDrops } from '../../../shared/crafting/crafting.ts';
import { EXPANSION_NEW_DROP_TABLE } from '../../../shared/districts/expansion-content.ts';
import { npcSalePrice } from '../../../shared/economy/npc-sale-price.ts';
import { PREMIUM } from '../../../shared/economy/skill-xp.ts';
import { premiumActive } from '../../../shared/economy/trade.ts';
import { bossDrops } from '../../../shared/enemies/bosses.ts';
import { rollLegacyRareDrops } from '../../../shared/enemies/expansion-legacy-rares.ts';
import { FARM_BALANCE, survivalDrops } from '../../../shared/enemies/loot.ts';
import { zombieSalvage } from '../../../shared/enemies/zombie-salvage.ts';
import { enhancementDrops } from '../../../shared/items/item-progression.ts';
import { ITEMS } from '../../../shared/items/rules.ts';
import { own } from '../../../shared/kit/own.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import { fortuneMaterialEligible, fortuneValue } from '../../../shared/town/fortune.ts';
import { gearStat } from '../figures.ts';
import type { Foe, Player } from '../game.ts';
import { petShare } from '../pets/help.ts';

/** What a killed enemy leaves. Every table draws its numbers in this order, as the encyclopedia lists them. */
export function spoilsOf(foe: Foe, winner: Player, random: () => number, now: number): string[] {
  const { mapId, kind, level } = foe;
  const bossId = foe.bossId ?? undefined;
  const bonus = Math.min(FARM_BALANCE.bonusCap, Math.max(0, gearStat(winner.self, 'extraLootChance')));
  const extra = bossId ? 0 : petShare(winner, 'extraMaterialChance');
  const found = [
    ...survivalDrops(mapId, level, kind, random),
    ...zombieSalvage(mapId, level, kind, bossId, random),
    ...materialDrops(mapId, level, random, bonus, kind, 1 + petShare(winner, 'materialBonus')),
    ...(extra && random() < extra ? extraMaterialDrop(mapId, level, kind, random) : []),
    ...(bossId ? bossDrops(bossId, random) : enhancementDrops(level, random)),
    ...districtDrops(bossId ?? kind, winner, bossId ? 1 : 1 + bonus, random),
    ...(!bossId && level >= 11 && level <= 15 ? rollLegacyRareDrops(kind, random) : []),
  ];
  return [...found, ...doubles(found, winner, random, now)];
}

/** One more of an ordinary material now and then, for whoever drew the Wheel of Fortune. */
function doubles(found: readonly string[], winner: Player, random: () => number, now: number): string[] {
  const chance = fortuneValue(winner, 'commonUncommonMaterialDuplicateChance', now);
  if (!chance) return [];
  return [...new Set(found)].filter((type) => fortuneMaterialEligible({ type }, ITEMS) && random() < chance);
}

/** The outer districts' own materials. Of a boss one comes for certain once patience has been shown. */
function districtDrops(enemyId: string, { patience }: Player, boost: number, random: () => number): string[] {
  return (own(EXPANSION_NEW_DROP_TABLE, enemyId) ?? []).flatMap(
    ({ itemId, chance, count, guaranteedAfterCreditedKills: sure }) => {
      const drawn = random() < Math.min(1, chance * boost);
      const waited = (own(patience, itemId) ?? 0) + 1;
      if (sure) patience[itemId] = drawn || waited >= sure ? 0 : waited;
      return drawn || (sure && waited >= sure) ? Array<string>(count).fill(itemId) : [];
    },
  );
}

const PREMIUM_SALE = { zombieSaleBonusBps: Math.round(PREMIUM.enemyGoldPercent * 10_000) };

/**
 * What is won with Premium sells for more from then on, whoever sells it. Where the bonus comes to nothing there is no
 * mark: it would only keep equal things from lying in one stack.
 */
export function wonBy({ self }: Player, units: readonly ItemUnit[], now: number): ItemUnit[] {
  if (!premiumActive(self, now)) return [...units];
  return units.map((unit) => {
    const definition = own(ITEMS, unit.type);
    const marked = { ...unit, ...PREMIUM_SALE };
    return npcSalePrice(definition, marked) > npcSalePrice(definition, unit) ? marked : unit;
  });
}
