/*
 * Lists what each counter of the hub city offers, keyed by service. The equipment shop's stock and
 * the crafting targets are derived from the expansion's tables, so new rows there show up here
 * without an edit. The other counters name their items directly or take them from
 * EXPANSION_CURRENT_SYSTEMS.
 */
import type { EquipmentKind } from '../types/item.ts';
import { EXPANSION_ALL_EQUIPMENT } from './expansion-11-20.ts';
import { EXPANSION_CURRENT_SYSTEMS, EXPANSION_RECIPES } from './expansion-content.ts';

export * from './expansion-bangphlat-layout.ts';

export interface HubStockEntry {
  levels?: readonly [number, number];
  stock?: readonly string[];
  /**
   * Ids of recipes from EXPANSION_RECIPES, kept apart from the ones that come from elsewhere.
   */
  recipeTargets?: readonly string[];
  existingRecipeTargets?: readonly string[];
  /** Note for developers on what the counter may sell. */
  policy: string;
}

/**
 * Slots that the equipment shop sells. Gear in a slot that isn't listed, weapons among them, stays
 * off its shelf.
 */
const SHELF: readonly EquipmentKind[] = [
  'head',
  'armor',
  'hands',
  'arms',
  'belt',
  'pants',
  'feet',
  'bag',
  'tool',
  'charm',
  'book',
];

const { goldPouches, energy, enhancement } = EXPANSION_CURRENT_SYSTEMS;

/**
 * Keys match the service names of the hub's floors, which ties a counter to its place. Levels are
 * left out where the entry sets no range.
 */
export const BANGPHLAT_STOCK = Object.freeze<Record<string, HubStockEntry>>({
  equipmentShop: {
    levels: [11, 20],
    stock: EXPANSION_ALL_EQUIPMENT.filter(({ level, slot }) => level >= 11 && level <= 20 && SHELF.includes(slot)).map(
      ({ id }) => id,
    ),
    policy: 'ชิ้นพื้นฐานและแบบคราฟ Lv.11–20 อาวุธขั้นสูงต้องคราฟจากวัสดุในเขต',
  },
  ammoShop: {
    levels: [15, 20],
    stock: ['crafted9mm'],
    policy: 'ขายวัสดุกระสุนจำกัดจำนวนต่อรอบ ไม่ขายปืนสำเร็จ',
  },
  crafting: {
    levels: [11, 20],
    recipeTargets: Object.keys(EXPANSION_RECIPES),
    existingRecipeTargets: [
      ...goldPouches.recipeIds,
      'crafted9mm',
      'enhanceStone',
      'rareEnhanceStone',
      'exchangeEnhanceStone',
      'advancedEnhanceStone',
      'advancedEnhanceWard',
    ],
    policy: 'อุปกรณ์และกระสุนใหม่คราฟที่นี่ เป้เงิน กระสุน 9 มม. และการแลกหินใช้เลเวลและสูตรเดิม',
  },
  foodShop: {
    stock: ['food', ...energy.itemIds],
    policy: 'ชูกำลังลดเหนื่อยไม่จำกัดต่อวัน ขวดบัฟเดินใช้โควตาร่วมกับเมืองแรก ย้ายเมืองไม่รีเซ็ต',
  },
  clinic: {
    stock: ['bandage', 'medkit', 'serum1', 'serum2'],
    policy: 'XP แพทย์ตาม HP ที่รักษาได้จริง ใช้ปุ่มลัดเซรุ่มเดิม',
  },
  enhancement: {
    stock: enhancement.itemIds,
    policy: 'รับเฉพาะอุปกรณ์ Lv.11–20 ถึง +20 หินและเครื่องรางขั้นสูงคราฟที่ช่างภัทร คลังแยกจากเมืองแรก',
  },
  warehouse: { levels: [11, 20], policy: 'คลังของเมืองนี้แยกจากเมืองแรก มีหน้าและช่องของตัวเอง' },
});
