import type { ItemDefinition } from '../../types/item.ts';
import { RETIRED_MATERIALS } from '../material-retirement.ts';

const material = (
  name: string,
  rarity: string,
  weight: number,
  description = '',
  more: Partial<ItemDefinition> = {},
): ItemDefinition => ({ name, kind: 'material', rarity, weight, icon: 'scrap', description, ...more });

/** Stones, fragments and wards of enhancement, and the two tickets sold beside them. */
export const ENHANCE_MATERIALS: Readonly<Record<string, ItemDefinition>> = withRetirements({
  advancedEnhanceStone: material(
    'หินตีบวกขั้นสูง',
    'Legendary',
    60,
    'คราฟที่ช่างภัทร เมืองบางพลัด · หินขั้นกลาง 4 และชิ้นส่วนลานคลองสาน 12 พร้อม 1,000 ทอง · ขั้นสูงคราฟต์เท่านั้น ไม่ขายคืน NPC · ใช้กับอุปกรณ์ Lv.11–20 ตั้งแต่เป้าหมาย +11 ถึง +20 · ใช้ 1–4 ชิ้น เพิ่มทุก 3 ระดับ',
    { npcSellable: false },
  ),
  advancedEnhanceWard: material(
    'เครื่องรางกันแตกขั้นสูง',
    'Cosmic',
    10,
    'คราฟที่ช่างภัทร เมืองบางพลัด · กันแตกเดิม 2 ชิ้น ชิ้นส่วนลานคลองสาน 18 เศษหินตีบวกหายาก 8 พร้อม 2,000 ทอง · ขั้นสูงคราฟต์เท่านั้น ไม่ขายคืน NPC · ใช้ 1 ใบต่อครั้งสำหรับอุปกรณ์ Lv.11–20 เป้าหมาย +11–20 ทั้งสำเร็จและพลาด ไม่เพิ่มโอกาสสำเร็จ',
    { npcSellable: false },
  ),
  groupAppearanceTicket: material(
    'บัตรเปลี่ยนรูปลักษณ์กลุ่ม',
    'Epic',
    10,
    'หัวหน้ากลุ่มใช้เปลี่ยนรูปแบบ สี และสัญลักษณ์ธงกลุ่ม 1 ครั้ง · ซื้อที่ Duke 10,000 ทอง หรือ 100 เพชร · ซื้อรวมเดือนละ 1 ใบ รีเซ็ตต้นเดือนเวลาไทย · ผูกมัดกับผู้ซื้อ',
    { icon: 'groupAppearanceTicket' },
  ),
  nameChangeTicket: material(
    'ใบเปลี่ยนชื่อ',
    'Epic',
    10,
    'ใช้เปลี่ยนชื่อตัวละครในหน้าต่างตัวละครแทน 100 เพชร · ซื้อใบละ 10,000 ทอง หรือ 100 เพชร จำกัดรวมเดือนละ 1 ใบ รีเซ็ตต้นเดือนเวลาไทย · ผูกมัดกับผู้ซื้อ',
    { icon: 'nameChangeTicket' },
  ),
  enhanceFragment: material('เศษหินตีบวก', 'Uncommon', 20, 'ซอมบี้ทั่วไป Lv.4–7 ทุกชนิดดรอป 8% · ใช้ 5 ชิ้นคราฟหินตีบวกขั้นต้น'),
  rareEnhanceFragment: material(
    'เศษหินตีบวกหายาก',
    'Epic',
    20,
    'ซอมบี้ทั่วไป Lv.8–10 ทุกชนิดดรอป 2% · ใช้ 5 ชิ้นคราฟหินตีบวกขั้นกลาง',
  ),
  enhanceStone: material(
    'หินตีบวกขั้นต้น',
    'Uncommon',
    60,
    'คราฟจากเศษหินตีบวก 5 ชิ้น พร้อม 70 ทอง หรือซื้อจากช่างนนท์ 200 ทอง จำกัด 5 ชิ้นต่อวัน · ใช้ 1–2 ชิ้นสำหรับเป้าหมาย +1–5 (พระเจ้าเพิ่ม 1 ชิ้น) พร้อมเงิน',
  ),
  rareEnhanceStone: material(
    'หินตีบวกขั้นกลาง',
    'Epic',
    60,
    'คราฟจากเศษหินตีบวกหายาก 5 ชิ้น พร้อม 350 ทอง แลกจากหินขั้นต้น 10 ชิ้น หรือซื้อจากช่างนนท์ 700 ทอง จำกัด 3 ชิ้นต่อวัน · ใช้ 2–4 ชิ้นสำหรับเป้าหมาย +6–10 (พระเจ้าเพิ่ม 1 ชิ้น) พร้อมเงิน',
  ),
  enhanceWard: material(
    'เครื่องรางคุ้มครองตีบวก',
    'Epic',
    10,
    'เลือกใช้ก่อนตีบวก ใช้ 1 ชิ้นทุกครั้งทั้งสำเร็จและพลาด · เมื่อพลาดไม่พังและระดับเดิมไม่ลด · ไม่เพิ่มโอกาสสำเร็จ · ซื้อที่พ่อค้าเดอะดูก ศูนย์บัญชาการ ใบละ 25 เพชร จำกัด 4 ใบต่อวัน รีเซ็ตเที่ยงคืนไทย',
  ),
  enhanceShard: material('เศษผลึกติดเชื้อ', 'Uncommon', 20),
  temperedAlloy: material('โลหะกลายพันธุ์', 'Rare', 80),
  mutationCrystal: material('ผลึกเชื้อบริสุทธิ์', 'Epic', 30),
  bossCore: material('แกนเชื้อบอส', 'Epic', 80),
  bossHeart: material('หัวใจเชื้อราชาท่าเรือ', 'Legendary', 100),
});

function withRetirements(materials: Record<string, ItemDefinition>): Record<string, ItemDefinition> {
  for (const [retired, current] of Object.entries(RETIRED_MATERIALS))
    materials[retired]!.description = `เลิกดรอปแล้ว · ของเดิมแปลงอัตโนมัติ 1:1 เป็น${materials[current]!.name}`;
  return materials;
}
