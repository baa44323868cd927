/*
 * Formats the numeric effects of an item as one line of Thai text. The label table decides which
 * stats appear and in what order; carried weight is appended last, in its own unit.
 */
import type { ItemDefinition } from '../../types/item.ts';

type Stat = keyof ItemDefinition;

const LABELS: [stat: Stat, label: string][] = [
  ['damage', 'โจมตี'],
  ['defense', 'ป้องกัน'],
  ['hp', 'HP'],
  ['capacity', 'ช่องสัมภาระ'],
  ['speedPercent', 'ความเร็วเดิน'],
  ['infectionResist', 'ลดโอกาสรับเชื้อ'],
  ['healPercent', 'ผลไอเท็มรักษา'],
  ['serumEffectPercent', 'ผลเซรุ่ม'],
  ['extraLootChance', 'โอกาสวัสดุเพิ่ม'],
  ['fatigueDrainPercent', 'เหนื่อยจากเดิน'],
  ['fatigueRecoveryPercent', 'ฟื้นความเหนื่อย'],
  ['aggroRangePercent', 'ระยะซอมบี้มองเห็น'],
  ['attackCooldownPercent', 'เวลารอโจมตี'],
  ['craftDurationPercent', 'เวลาคราฟ'],
  ['medicalXpPercent', 'EXP รักษา'],
  ['craftRefundChance', 'โอกาสคืนเศษวัสดุ'],
  ['goldWeightReduction', 'ลดน้ำหนักทอง'],
];

/**
 * Fractions shown as percentages although their names don't end in "Percent".
 */
const SHARES: readonly Stat[] = ['infectionResist', 'extraLootChance', 'craftRefundChance', 'goldWeightReduction'];

function statValue(stat: Stat, value: number): string {
  if (stat === 'damage') return value.toFixed(1);
  // Rounds to two decimals of a percent: 0.025 becomes 2.5%, and -0.05 becomes -5%.
  if (stat.endsWith('Percent') || SHARES.includes(stat)) return `${Math.round(value * 10_000) / 100}%`;
  return String(value);
}

/** The effects of gear in one line; empty if it has none. */
export function effectText(definition: Partial<ItemDefinition>): string {
  // A missing or non-numeric stat counts as 0, and zeros are left out of the line.
  const stat = (key: Stat): number => {
    const value = definition[key];
    return typeof value === 'number' ? value : 0;
  };
  const parts = LABELS.filter(([key]) => stat(key)).map(
    ([key, label]) => `${label} ${stat(key) > 0 ? '+' : ''}${statValue(key, stat(key))}`,
  );
  // Stored in grams and shown in kilograms: 1500 reads as +1.5.
  if (stat('carryWeight')) parts.push(`รับน้ำหนัก +${stat('carryWeight') / 1000} กก.`);
  return parts.join(' · ');
}
