/*
 * Builds the enhancement materials once at load: a factory fills in the shared fields, then
 * withRetirements gives the retired ones a description that names their successor.
 */
import type { Grade, ItemDefinition } from '../../types/item.ts';
import { RETIRED_MATERIALS } from '../material-retirement.ts';

/**
 * `more` is spread last, so it can override the defaults: the two tickets replace the icon 'scrap'
 * with their own.
 */
const material = (name: string, rarity: Grade, weight: number, more: Partial<ItemDefinition> = {}): ItemDefinition => ({
  name,
  kind: 'material',
  rarity,
  weight,
  icon: 'scrap',
  ...more,
});

/** Stones, fragments and wards for enhancing, and the two tickets sold with them. */
export const ENHANCE_MATERIALS: Readonly<Record<string, ItemDefinition>> = withRetirements({
  advancedEnhanceStone: material('หินตีบวกขั้นสูง', 'Legendary', 60, { npcSellable: false }),
  advancedEnhanceWard: material('เครื่องรางกันแตกขั้นสูง', 'Cosmic', 10, { npcSellable: false }),
  groupAppearanceTicket: material('บัตรเปลี่ยนรูปลักษณ์กลุ่ม', 'Epic', 10, { icon: 'groupAppearanceTicket' }),
  nameChangeTicket: material('ใบเปลี่ยนชื่อ', 'Epic', 10, { icon: 'nameChangeTicket' }),
  enhanceFragment: material('เศษหินตีบวก', 'Uncommon', 20),
  rareEnhanceFragment: material('เศษหินตีบวกหายาก', 'Epic', 20),
  enhanceStone: material('หินตีบวกขั้นต้น', 'Uncommon', 60),
  rareEnhanceStone: material('หินตีบวกขั้นกลาง', 'Epic', 60),
  enhanceWard: material('เครื่องรางคุ้มครองตีบวก', 'Epic', 10),
  enhanceShard: material('เศษผลึกติดเชื้อ', 'Uncommon', 20),
  temperedAlloy: material('โลหะกลายพันธุ์', 'Rare', 80),
  mutationCrystal: material('ผลึกเชื้อบริสุทธิ์', 'Epic', 30),
  bossCore: material('แกนเชื้อบอส', 'Epic', 80),
  bossHeart: material('หัวใจเชื้อราชาท่าเรือ', 'Legendary', 100),
});

/**
 * Must stay a function declaration: the table above calls it before this line runs, which only
 * hoisting allows.
 */
function withRetirements(materials: Record<string, ItemDefinition>): Record<string, ItemDefinition> {
  // Both ids of a pair must be keys of `materials`, or loading throws. The text for temperedAlloy
  // ends with the name of enhanceStone.
  for (const [retired, current] of Object.entries(RETIRED_MATERIALS))
    materials[retired]!.description = `เลิกดรอปแล้ว · ของเดิมแปลงอัตโนมัติ 1:1 เป็น${materials[current]!.name}`;
  // Returns the same object, changed in place.
  return materials;
}
