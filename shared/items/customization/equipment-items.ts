import { BATTERY_ITEMS } from '../../companions/vehicles.ts';
import { CRAFT_ITEMS, MATERIAL_ITEMS } from '../../crafting/crafting.ts';
import { SAKURA_ITEMS } from '../../dungeon/samurai-dungeon.ts';
import type { ItemDefinition } from '../../types/item.ts';
import { GOLD_POUCH_ITEMS } from '../gold-pouches.ts';
import { COLORS } from './looks.ts';

/** Gear, medicine and materials of the home districts, among them all that the town's crafters make by `recipes`. */
export const TOWN_ITEMS = {
  backpack: {
    name: 'เป้ซ่อมแซม',
    kind: 'bag',
    sprite: 'backpack',
    capacity: 8,
    carryWeight: 15_000,
    price: 85,
    weight: 1000,
    icon: 'bag',
    color: COLORS.sand,
  },
  jacket: {
    name: 'แจ็กเก็ตเสริมแผ่นเหล็ก',
    kind: 'armor',
    sprite: 'jacket',
    defense: 5,
    price: 140,
    weight: 2500,
    icon: 'vest',
    color: COLORS.charcoal,
  },
  cap: {
    name: 'หมวกสนาม',
    kind: 'head',
    sprite: 'cap',
    defense: 1,
    price: 45,
    weight: 150,
    icon: 'cap',
    color: COLORS.olive,
  },
  boots: {
    name: 'บูตซ่อมแซม',
    kind: 'feet',
    sprite: 'boots',
    defense: 1,
    price: 65,
    weight: 1200,
    icon: 'boots',
    color: COLORS.rust,
  },
  reinforcedCrowbar: {
    name: 'ชะแลงเสริมเหล็ก',
    kind: 'weapon',
    sprite: 'crowbar',
    damage: 28,
    attackCooldown: 1400,
    price: 150,
    weight: 3000,
    icon: 'weapon',
    color: COLORS.charcoal,
  },
  cloth: {
    name: 'ผ้าเก่า',
    kind: 'material',
    price: 8,
    weight: 100,
    icon: 'scrap',
    description: 'วัสดุสำหรับเป้ ชุด และยารักษา',
  },
  rope: {
    name: 'เชือก',
    kind: 'material',
    price: 10,
    weight: 200,
    icon: 'scrap',
    description: 'วัสดุสำหรับซ่อมเป้และอุปกรณ์',
  },
  alcohol: {
    name: 'แอลกอฮอล์',
    kind: 'material',
    price: 12,
    weight: 250,
    icon: 'medkit',
    description: 'ส่วนผสมชุดรักษา',
  },
  medkit: {
    name: 'ชุดรักษาปรับปรุง',
    kind: 'consume',
    heal: 80,
    price: 45,
    weight: 600,
    icon: 'medkit',
  },
  cash: { name: 'เงินติดตัว', kind: 'currency', weight: 0, icon: 'coin', description: 'เงินที่ตกพร้อมสัมภาระ' },
} satisfies Record<string, ItemDefinition>;

/** Gear, crafted items and their materials, with prices before the economy's factor. */
export const EQUIPMENT_ITEMS = Object.freeze<Record<string, ItemDefinition>>({
  ...SAKURA_ITEMS,
  ...MATERIAL_ITEMS,
  ...CRAFT_ITEMS,
  ...BATTERY_ITEMS,
  ...GOLD_POUCH_ITEMS,
  ...TOWN_ITEMS,
});
