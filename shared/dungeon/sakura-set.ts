import type { EquipmentKind, Grade, ItemDefinition } from '../types/item.ts';

export const SAKURA_HEART = 'sakuraBossHeart';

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
  },
];

const material = (name: string, rarity: Grade, weight: number): ItemDefinition => ({
  name,
  kind: 'material',
  rarity,
  weight,
  price: 0,
  icon: 'scrap',
});

export const SAKURA_ITEMS: Record<string, ItemDefinition> = {
  ...Object.fromEntries(PIECES.map(piece)),
  sakuraKey: material('กุญแจผนึกคุ้งซากุระ', 'Epic', 20),
  [SAKURA_HEART]: material('หัวใจสัตย์อาคุมะ', 'Legendary', 100),
};

/** Pieces that a run can drop, and that can be made from a heart. */
export const SAKURA_REWARDS: readonly string[] = Object.freeze(PIECES.map(([id]) => id));

/** Bonuses add up, so the later labels show totals. */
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

/** Never Common: crafting uses up a rare heart. */
export const SAKURA_CRAFT_GRADE_ROLLS = Object.freeze<readonly { rarity: Grade; tickets: number }[]>([
  { rarity: 'Uncommon', tickets: 94_950 },
  { rarity: 'Epic', tickets: 4000 },
  { rarity: 'Legendary', tickets: 1000 },
  { rarity: 'Divine', tickets: 50 },
]);
