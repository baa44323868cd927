import type { EquipmentKind, ItemDefinition } from '../types/item.ts';

export const SAKURA_HEART = 'sakuraBossHeart';

/** The recipes are built from these items, so the descriptions can't ask them for their fees. */
const PIECE_FACTS =
  'เซ็ตเจ็ดสัตย์เงาซากุระ · ดรอปจากขุนดาบอาคุมะ หรือคราฟกับช่างเอกด้วยหัวใจบอส 1 ดวง วัสดุประกอบ และทอง 8,000 · คราฟได้เกรดเขียวขึ้นไป · โอกาส Divine 0.05% · Lv.10 · โบนัสเซ็ตที่ 3, 5 และ 7 ชิ้น';
const KATANA_FACTS = 'พลังโจมตี +14 · ท่าและรอบโจมตี 0.45 วินาทีก่อนโบนัสลดเวลารอ';
const KEY_FACTS =
  'คราฟกับช่างเอกที่ Lv.8 · เศษกุญแจ 5 เศษเหล็ก 2 เชือก 1 และทอง 4,000 · สำเร็จทุกครั้ง · หัวหน้าใช้กุญแจม่วง 1 ดอกต่อปาร์ตี้ต่อรอบ';
const HEART_FACTS = 'จากขุนดาบอาคุมะ · โอกาส 20% ต่อปาร์ตี้ ครั้งละ 1 ดวง · 1 ดวงคราฟชุดซากุระได้ 1 ชิ้นตามต้องการ · ไม่มีขายในร้าน';

type PieceRow = readonly [
  id: string,
  kind: EquipmentKind,
  name: string,
  weight: number,
  stats: Partial<ItemDefinition>,
];

// prettier-ignore
const PIECES: readonly PieceRow[] = [
  ['sakuraKatana', 'weapon', 'คาตานะสัตย์สุดท้าย', 1100, { damage: 14, attackCooldown: 450, attackRange: 1.65 }],
  ['sakuraArmor', 'armor', 'เกราะโดเงาซากุระ', 1800, { defense: 11 }],
  ['sakuraPants', 'pants', 'ฮากามะคุ้งคลองเตย', 500, { defense: 3 }],
  ['sakuraHead', 'head', 'คาบูโตะสัตย์รักษ์', 450, { defense: 5 }],
  ['sakuraFeet', 'feet', 'ทาบิเงาคุ้ง', 450, { defense: 2 }],
  ['sakuraBag', 'bag', 'เป้ธงเจ็ดสัตย์', 1400, { capacity: 22, carryWeight: 34_000 }],
  ['sakuraHands', 'hands', 'ถุงมือคำสัตย์', 150, { defense: 1 }],
  ['sakuraArms', 'arms', 'ปลอกแขนคุ้งซากุระ', 300, { defense: 2 }],
  ['sakuraBelt', 'belt', 'โอบิคำสาบาน', 200, { fatigueDrainPercent: -0.02 }],
  ['sakuraTool', 'tool', 'ชุดบำรุงดาบเงาซากุระ', 250, { attackCooldownPercent: -0.015 }],
  ['sakuraAccessory', 'accessory', 'ตราสำนักคุ้งคลองเตย', 100, { aggroRangePercent: -0.02 }],
  ['sakuraCharm', 'charm', 'โอมาโมริเจ็ดสัตย์', 50, { infectionResist: 0.03 }],
  ['sakuraBook', 'book', 'คัมภีร์ดาบเจ็ดสัตย์', 200, { fatigueRecoveryPercent: 0.03 }],
];

const piece = ([id, kind, name, weight, stats]: PieceRow): [string, ItemDefinition] => [
  id,
  {
    name,
    kind,
    slot: kind,
    minLevel: 10,
    setId: 'sakura',
    rarity: 'Common',
    price: 0,
    icon: 'equipment',
    weight,
    ...stats,
    description: id === 'sakuraKatana' ? `${PIECE_FACTS} · ${KATANA_FACTS}` : PIECE_FACTS,
  },
];

const material = (name: string, rarity: string, weight: number, description: string): ItemDefinition => ({
  name,
  kind: 'material',
  rarity,
  weight,
  price: 0,
  icon: 'scrap',
  description,
});

export const SAKURA_ITEMS: Record<string, ItemDefinition> = {
  ...Object.fromEntries(PIECES.map(piece)),
  sakuraKey: material('กุญแจผนึกคุ้งซากุระ', 'Epic', 20, KEY_FACTS),
  [SAKURA_HEART]: material('หัวใจสัตย์อาคุมะ', 'Legendary', 100, HEART_FACTS),
};

/** The pieces that a run can give, and that a heart can be made into. */
export const SAKURA_REWARDS: readonly string[] = Object.freeze(PIECES.map(([id]) => id));

/** Steps add up, so the later labels tell the total. */
export const SAKURA_SET = Object.freeze({
  name: 'เจ็ดสัตย์เงาซากุระ',
  bonuses: [
    {
      pieces: 3,
      meleeDamagePercent: 0.02,
      defense: 1,
      zombieDodge: 0.03,
      speedPercent: -0.03,
      label: 'ประชิด +2% · ป้องกัน +1 · หลบซอมบี้ +3% · เดินช้าลง 3%',
    },
    {
      pieces: 5,
      meleeDamagePercent: 0.02,
      defense: 1,
      zombieDodge: 0.03,
      speedPercent: -0.03,
      label: 'รวม: ประชิด +4% · ป้องกัน +2 · หลบซอมบี้ +6% · เดินช้าลง 6%',
    },
    {
      pieces: 7,
      meleeDamagePercent: 0.02,
      defense: 1,
      zombieDodge: 0.04,
      speedPercent: -0.04,
      label: 'รวม: ประชิด +6% · ป้องกัน +3 · หลบซอมบี้ +10% · เดินช้าลง 10%',
    },
  ],
});

/** Without a Common row: whoever spends a heart gets something better. */
export const SAKURA_CRAFT_GRADE_ROLLS: readonly { rarity: string; tickets: number }[] = Object.freeze([
  { rarity: 'Uncommon', tickets: 94_950 },
  { rarity: 'Epic', tickets: 4000 },
  { rarity: 'Legendary', tickets: 1000 },
  { rarity: 'Divine', tickets: 50 },
]);
