/*
 * Merges the item tables into ITEMS and then adjusts its entries in a fixed order while the module
 * loads: shop prices, sale quotes, special prices and drinks, weapon balance, descriptions. Later
 * steps read what earlier ones wrote, so their order matters.
 */
import { drinkText, ENERGY_DRINKS } from '../body/energy-drinks.ts';
import { applyWeaponBalance } from '../combat/weapon-balance.ts';
import { BOSS_MATERIALS } from '../enemies/bosses.ts';
import { ZOMBIES } from '../enemies/zombies.ts';
import { own } from '../kit/own.ts';
import type { ItemDefinition } from '../types/item.ts';
import { CONSUMABLES } from './consumables.ts';
import { COLORS, EQUIPMENT_ITEMS } from './customization.ts';
import { ECONOMY_BALANCE } from './economy-balance.ts';
import { FISHING_ITEMS } from './fishing.ts';
import { ENHANCE_MATERIALS } from './item-progression.ts';
import { itemDescriptions } from './item-descriptions.ts';
import { MATERIAL_SALE_QUOTES } from './material-sale-quotes.ts';

export { ZOMBIES as ENEMIES };
export { RULES } from './play-rules.ts';

/**
 * A price of 0 is falsy, so the shop factor below passes it over.
 */
const MASTERY_POTION: ItemDefinition = {
  name: 'ยาบัฟความชำนาญขั้นต้น',
  kind: 'consume',
  rarity: 'Uncommon',
  weight: 100,
  price: 0,
  icon: 'serum',
};

const UNCLE_CLUB: ItemDefinition = {
  name: 'คมแฝกคู่ใจ',
  kind: 'weapon',
  slot: 'weapon',
  sprite: 'khomFaek',
  weight: 800,
  price: 0,
  icon: 'weapon',
  description: 'คมแฝกจากลุงมั่น',
};

/**
 * Spread last into ITEMS: an id that an earlier table also has takes its value from here but keeps
 * its earlier place.
 */
const BASE_ITEMS: Record<string, ItemDefinition> = {
  crowbar: {
    name: 'ชะแลงเหล็ก',
    kind: 'weapon',
    sprite: 'crowbar',
    color: '#818990',
    weight: 2000,
    price: 60,
    icon: 'weapon',
  },
  vest: {
    name: 'เสื้อกั๊กสนาม',
    kind: 'armor',
    sprite: 'vest',
    color: COLORS.olive,
    defense: 2,
    weight: 1500,
    price: 75,
    icon: 'vest',
  },
  ...CONSUMABLES,
  scrap: {
    name: 'เศษวัสดุ',
    kind: 'material',
    weight: 250,
    price: 8,
    icon: 'scrap',
    description: 'วัสดุที่เก็บได้จากเมืองร้าง',
  },
  supplies: {
    name: 'เวชภัณฑ์ของหมอนิด',
    kind: 'quest',
    weight: 2000,
    icon: 'medkit',
    description: 'นำกลับไปให้หมอนิดที่ศูนย์พักพิง',
  },
};

/** All item types. Lists and the encyclopedia keep this order. */
export const ITEMS: Record<string, ItemDefinition> = {
  masteryPotionBasic: MASTERY_POTION,
  ...FISHING_ITEMS,
  khomFaek: UNCLE_CLUB,
  ...EQUIPMENT_ITEMS,
  ...ENHANCE_MATERIALS,
  ...BOSS_MATERIALS,
  ...BASE_ITEMS,
};

// Stores a copy instead of changing the item, so the source tables keep their base prices: the
// crowbar stays at 60 in BASE_ITEMS.
for (const [type, item] of Object.entries(ITEMS))
  if (item.price && type !== 'horsePill') ITEMS[type] = { ...item, price: item.price * ECONOMY_BALANCE.shop };

// Needs ITEMS to be complete. Quotes for unknown ids or for other kinds than material are ignored.
for (const [type, npcSellPrice] of Object.entries(MATERIAL_SALE_QUOTES)) {
  const item = own(ITEMS, type);
  if (item?.kind === 'material') ITEMS[type] = { ...item, npcSellPrice };
}

// Prices that the economy's factor must not change: ammunition is priced by the cartridge, drinks by their counters.
if (ITEMS.crafted9mm) ITEMS.crafted9mm = { ...ITEMS.crafted9mm, price: 20 };
// Replaces the whole entry, so no field of an earlier one survives. Running after the shop factor
// keeps the drinks' prices unmultiplied.
for (const [type, drink] of Object.entries(ENERGY_DRINKS))
  ITEMS[type] = { ...drink, kind: 'consume', weight: 100, icon: 'food', description: drinkText(drink) };

// Sets the weapons' damage, speed and reach.
applyWeaponBalance(ITEMS);

// Comes last because the descriptions are made from ITEMS, which by now holds the final prices and
// weapon values.
for (const [type, description] of Object.entries(itemDescriptions(ITEMS)))
  ITEMS[type] = { ...ITEMS[type]!, description };
