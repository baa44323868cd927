import { expect, test } from 'vitest';
import type { ItemDefinition } from '../types/item.ts';
import { goldPayment, spendableGold, spendGold } from './activity-gold.ts';
import { capMaterialResale, npcSalePrice } from './npc-sale-price.ts';
import { premiumTradeAllowance, salesTaxBps, tradableItem, tradeTax, TRADE_RULES } from './trade.ts';

const NOW = Date.UTC(2026, 0, 5, 12);

test('membership lowers the sales tax, unless a payment is on hold', () => {
  const later = NOW + 1;
  expect(salesTaxBps({}, NOW)).toBe(1000);
  expect(salesTaxBps({ premiumUntil: later }, NOW)).toBe(500);
  expect(salesTaxBps({ premiumUntil: later, supporterUntil: later }, NOW, null)).toBe(300);
  expect(salesTaxBps({ supporterUntil: later }, NOW)).toBe(1000);
  expect(salesTaxBps({ premiumUntil: later, paymentHold: true }, NOW)).toBe(1000);
  expect(salesTaxBps({ premiumUntil: later }, NOW, { taxBps: 200 })).toBe(200);
});

test('splitting a sale avoids no tax, and the largest sale is taxed to the coin', () => {
  const first = tradeTax(999, 300);
  expect(first).toEqual({ fee: 29, net: 970, remainder: 9700 });
  expect(tradeTax(1, 300, first.remainder)).toEqual({ fee: 1, net: 0, remainder: 0 });
  expect(tradeTax(50, 0, 7)).toEqual({ fee: 0, net: 50, remainder: 7 });
  const gross = 90_071_992_547_409;
  expect(BigInt(tradeTax(gross, 999).fee)).toBe((BigInt(gross) * 999n) / 10_000n);
});

test('a usage record that makes no sense counts as used up', () => {
  const left = (premiumTradeUsage: unknown): number =>
    premiumTradeAllowance({ premiumUntil: NOW + 1, premiumTradeUsage: premiumTradeUsage as never }, NOW, {
      ...TRADE_RULES,
      premiumTradesPerDay: 3,
    }).remaining;
  expect(left(undefined)).toBe(3);
  expect(left({ day: '2026-01-04', used: 3 })).toBe(3);
  expect(left({ day: '2026-01-05', used: 1 })).toBe(2);
  expect(left({ day: '2026-01-05', used: -1 })).toBe(0);
  expect(left({ day: '2026-01-06', used: 0 })).toBe(0);
  expect(left({ day: 'yesterday', used: 0 })).toBe(0);
});

const CATALOG: Record<string, ItemDefinition> = {
  knife: { name: 'knife', kind: 'weapon' },
  letter: { name: 'letter', kind: 'quest' },
  relic: { name: 'relic', kind: 'material', tradable: false },
};

test.each([
  [{ type: 'knife', id: 'a' }, true],
  [{ type: 'knife', id: 'worn' }, false],
  [{ type: 'knife', id: 'a', soulbound: true }, false],
  [{ type: 'knife', id: 'a', tradable: false }, false],
  [{ type: 'letter', id: 'a' }, false],
  [{ type: 'relic', id: 'a' }, false],
  [{ type: 'constructor', id: 'a' }, false],
])('%o may pass to somebody else: %s', (unit, allowed) => {
  expect(tradableItem(unit, { weapon: 'worn' }, CATALOG)).toBe(allowed);
});

test('the old bound purse pays first and then joins the coins', () => {
  const player = { coins: 100, activityGold: 5 };
  expect(goldPayment(player, 30)).toEqual({ activity: 5, coins: 25, remainingCoins: 75 });
  spendGold(player, 30);
  expect(player).toEqual({ coins: 75, activityGold: 0 });
  for (const cost of [76, -1, 0.5]) expect(() => spendGold(player, cost)).toThrow('Invalid NPC payment');
  expect(player.coins).toBe(75);
  expect(spendableGold({ coins: 1.5, activityGold: 9 })).toBe(0);
  expect(spendableGold({ coins: 1, activityGold: Number.MAX_SAFE_INTEGER })).toBe(0);
});

const material: ItemDefinition = { name: 'm', kind: 'material', npcSellPrice: 10, price: 300 };
const weapon: ItemDefinition = { name: 'w', kind: 'weapon', rarity: 'Rare', price: 1000 };

test.each<[ItemDefinition | undefined, object | undefined, number]>([
  [undefined, {}, 0],
  [{ ...material, npcSellable: false, fixedNpcSellPrice: true }, undefined, 0],
  [{ name: '', kind: 'consume', price: 5 }, {}, 1],
  [{ name: '', kind: 'consume', price: 0 }, {}, 0],
  [{ ...weapon, fixedNpcSellPrice: true, npcSellPrice: 7 }, { rarity: 'Epic' }, 7],
  [material, undefined, 10],
  [material, {}, 30],
  [material, { materialSaleVersion: 1, zombieSaleBonusBps: 9000 }, 17],
  [material, { materialSaleVersion: 1, zombieSaleBonusBps: -500 }, 10],
  [material, { materialSaleVersion: 1, zombieSaleBonusBps: 9000, materialSaleCeiling: 12 }, 12],
  [material, { materialSaleVersion: 1, materialSaleCeiling: -3 }, 0],
  [weapon, {}, 160],
  [weapon, { npcResaleBaseCeiling: 50 }, 80],
  [weapon, { npcResaleBaseCeiling: 50, rarity: 'Epic' }, 100],
])('an NPC pays for %o with %o: %s', (definition, unit, price) => {
  expect(npcSalePrice(definition, unit)).toBe(price);
});

test('made materials share their resale budget; older stock keeps its price', () => {
  const catalog = Object.fromEntries(
    [10, 8, 5].map((npcSellPrice) => [`m${npcSellPrice}`, { ...material, npcSellPrice }]),
  );
  const units = ['m10', 'm8', 'm5'].map((type) => ({ id: type, type, materialSaleVersion: 1 }));
  const old = { id: 'old', type: 'm10' };
  capMaterialResale([...units, old], 25, catalog);
  expect(units.map((unit) => (unit as { materialSaleCeiling?: number }).materialSaleCeiling)).toEqual([
    8,
    undefined,
    undefined,
  ]);
  expect(old).toEqual({ id: 'old', type: 'm10' });
  expect(capMaterialResale([{ ...units[2]! }], -4, catalog)[0]).toMatchObject({ materialSaleCeiling: 0 });
});
