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

/** What a killed enemy drops. The random numbers are drawn in the order in which the encyclopedia lists the tables. */
export function spoilsOf(foe: Foe, winner: Player, random: () => number, now: number): string[] {
  const { mapId, kind, level } = foe;
  const bossId = foe.bossId ?? undefined;
  const bonus = Math.min(FARM_BALANCE.bonusCap, Math.max(0, gearStat(winner.self, 'extraLootChance')));
  const extra = bossId ? 0 : petShare(winner, 'extraMaterialChance');
  const lucky = 1 + petShare(winner, 'materialBonus');
  const found = [
    ...survivalDrops(mapId, level, kind, random),
    ...zombieSalvage(mapId, level, kind, bossId, random),
    ...materialDrops(mapId, level, random, bonus, kind, lucky),
    ...(extra && random() < extra ? extraMaterialDrop(mapId, level, kind, random) : []),
    ...(bossId ? bossDrops(bossId, random) : enhancementDrops(level, random)),
    ...districtDrops(bossId ?? kind, winner, (bossId ? 1 : 1 + bonus) * lucky, random),
    ...(!bossId && level >= 11 && level <= 15 ? rollLegacyRareDrops(kind, random) : []),
  ];
  return [...found, ...doubles(found, winner, random, now)];
}

/** Sometimes doubles an ordinary material, for players who drew the Wheel of Fortune card. */
function doubles(found: readonly string[], winner: Player, random: () => number, now: number): string[] {
  const chance = fortuneValue(winner, 'commonUncommonMaterialDuplicateChance', now);
  if (!chance) return [];
  return [...new Set(found)].filter((type) => fortuneMaterialEligible({ type }, ITEMS) && random() < chance);
}

/** Materials of the outer districts. A boss drops one for certain after enough kills without. */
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
 * Marks things won with Premium, as they sell for more, whoever sells them. Without a bonus there is no mark, since
 * marked and unmarked things don't stack.
 */
export function wonBy({ self }: Player, units: readonly ItemUnit[], now: number): ItemUnit[] {
  if (!premiumActive(self, now)) return [...units];
  return units.map((unit) => {
    const definition = own(ITEMS, unit.type);
    const marked: ItemUnit = { ...unit, ...PREMIUM_SALE };
    return npcSalePrice(definition, marked) > npcSalePrice(definition, unit) ? marked : unit;
  });
}
