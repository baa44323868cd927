/*
 * Guards the finished item, recipe and shop tables as a whole: exact prices and fees, references
 * between tables, resale profit and the order of equipment strength. The expected numbers are
 * written out, so a change of balance must be repeated here on purpose.
 */
import { expect, test } from 'vitest';
import { CRAFT_ITEMS, WORKSHOP_STOCK } from '../crafting/crafting.ts';
import { npcSalePrice } from '../economy/npc-sale-price.ts';
import { RECIPES, SHOP_STOCK } from './customization.ts';
import { auditEquipment } from './equipment-balance.ts';
import { MATERIAL_SALE_QUOTES } from './material-sale-quotes.ts';
import { ITEMS } from './rules.ts';

test('what things cost, after the economy had its say', () => {
  const prices = {
    horsePill: 100,
    enduranceLarge: 1200,
    crafted9mm: 20,
    fishingRod: 480,
    pondArapaima: 240,
    backpack: 340,
    crowbar: 240,
    scrap: 32,
    cash: undefined,
  };
  // The scrap's base price of 8 appears as 32 and the crowbar's 60 as 240, a factor of 4. Cash
  // must exist as an item but have no price.
  expect(Object.fromEntries(Object.keys(prices).map((type) => [type, ITEMS[type]!.price]))).toEqual(prices);
});

test('what crafting costs: multiplied, balanced, or as the recipe says', () => {
  const fees = {
    backpack: 30,
    medkit: 16,
    'pharmacy-medkit': 46,
    'pharmacy-enduranceLarge': 552,
    enhanceStone: 70,
    sakuraKey: 4000,
    sakuraKatana: 8000,
    scooterBatteryRare: 6000,
    scooterBatteryEpic: 5600,
    'gear-freight-head': 1000,
  };
  expect(Object.fromEntries(Object.keys(fees).map((id) => [id, RECIPES[id]!.fee]))).toEqual(fees);
  expect(RECIPES.exchangeEnhanceStone!.name).toBe(ITEMS.rareEnhanceStone!.name);
});

test('every recipe and every shelf names things that exist', () => {
  // Gathers outputs, ingredients, shop goods and quoted materials, so a misspelled id in one of
  // them shows up by name.
  const types = [
    ...Object.values(RECIPES).flatMap(({ output, materials }) => [output, ...Object.keys(materials)]),
    ...Object.values(SHOP_STOCK).flat(),
    ...Object.keys(MATERIAL_SALE_QUOTES),
  ];
  expect(types.filter((type) => !ITEMS[type])).toEqual([]);
});

test('nothing that a shop sells can be sold on at a profit', () => {
  const stock = [...new Set(Object.values(SHOP_STOCK).flat())];
  const profitable = stock.filter((type) => {
    // The best case for a seller: 7000 basis points on top make 1.7 times, so a quote of 18 yields
    // 30.6 against a price of 32.
    const best = { id: 'u', type, materialSaleVersion: 1, zombieSaleBonusBps: 7000 };
    // Breaking even counts as a failure too.
    return npcSalePrice(ITEMS[type], best) >= ITEMS[type]!.price!;
  });
  expect(profitable).toEqual([]);
  expect(WORKSHOP_STOCK).toHaveLength(11);
});

test('no crafted piece is weaker than one of a lower level', () => {
  expect(auditEquipment(CRAFT_ITEMS).failures).toEqual([]);
  // Proves that the audit can fail: the cap for level 2 has defense 1, less than the 3 of level 1.
  const weak = { a: { ...ITEMS.cap!, minLevel: 1, defense: 3 }, b: { ...ITEMS.cap!, minLevel: 2, defense: 1 } };
  expect(auditEquipment(weak).failures).toEqual([{ low: 'a', high: 'b', key: 'defense', before: 3, after: 1 }]);
});
