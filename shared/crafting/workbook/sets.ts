/*
 * Describes equipment sets as data, each with bonuses that begin at a growing number of worn
 * pieces. A helper builds the workbook's sets from pairs of label and stats, and the sakura set
 * joins them in the final table. Stats lie directly beside the piece count in a bonus, so code
 * that sums the numbers must leave that count out.
 */
import { SAKURA_SET } from '../../dungeon/samurai-dungeon.ts';

/** One bonus of a set; it applies from this number of worn pieces, in addition to the smaller ones. */
export interface SetBonus {
  pieces: number;
  label: string;
  /**
   * The union is needed because label is a text; a reader has to test for a number before adding.
   */
  [stat: string]: number | string;
}

export interface SetDefinition {
  name: string;
  bonuses: readonly SetBonus[];
  /** The bonuses as the workbook describes them. */
  sourceBonuses?: readonly string[];
}

type Step = [label: string, stats: Record<string, number>];

/**
 * The steps are matched by position with 2, 3 and 5 pieces. They add up when worn: engineer gives
 * -10% crafting time with two pieces and -5% more with three, about -15% together.
 */
const set = (name: string, two: Step, three: Step, five: Step): SetDefinition => ({
  name,
  bonuses: [two, three, five].map(([label, stats], i) => ({ pieces: [2, 3, 5][i]!, ...stats, label })),
});

/** Sets of the workbook, in its order. */
const WORKBOOK_SETS: Record<string, SetDefinition> = {
  scavenger: set(
    'นักคุ้ยซากเมือง',
    ['EXP คราฟ +10%', { craftingXpPercent: 0.1 }],
    ['เหนื่อยจากการเดิน -8%', { fatigueDrainPercent: -0.08 }],
    ['โอกาสวัสดุเพิ่ม +10%', { extraLootChance: 0.1 }],
  ),
  hunter: set(
    'นักล่าซอมบี้',
    ['โจมตีประชิด +3%', { meleeDamagePercent: 0.03 }],
    ['ลดเหนื่อย 2 เมื่อได้สิทธิ์ดรอป', { killFatigueRecovery: 2 }],
    ['โจมตีบอส +5% · เหนื่อย +1/ครั้ง', { bossDamagePercent: 0.05, attackFatigue: 1 }],
  ),
  medic: set(
    'หมอสนาม',
    ['ผลไอเท็มรักษา +10%', { healPercent: 0.1 }],
    ['ผลเซรุ่ม +10%', { serumEffectPercent: 0.1 }],
    ['รักษาเพิ่ม 15% เมื่อ HP ต่ำกว่า 30%', { criticalHealPercent: 0.15 }],
  ),
  engineer: set(
    'ช่างหนองบอน',
    ['เวลาคราฟ -10%', { craftDurationPercent: -0.1 }],
    ['เวลาคราฟ -5%', { craftDurationPercent: -0.05 }],
    ['โอกาสได้เศษวัสดุคืน +10%', { craftRefundChance: 0.1 }],
  ),
  runner: set(
    'นักวิ่งเงียบ',
    ['ระยะซอมบี้มองเห็น -5%', { aggroRangePercent: -0.05 }],
    ['ความเร็วเดิน +2%', { speedPercent: 0.02 }],
    ['เหนื่อยจากการเดิน -15%', { fatigueDrainPercent: -0.15 }],
  ),
  resistant: set(
    'ผู้รอดเชื้อหนองบอน',
    ['โอกาสรับเชื้อ -5%', { infectionResist: 0.05 }],
    ['เหนื่อยจากการเดิน -5%', { fatigueDrainPercent: -0.05 }],
    ['ผลเซรุ่ม +15%', { serumEffectPercent: 0.15 }],
  ),
};

/**
 * Taken from the table without sakura, so it lists the six workbook sets in the order written
 * above.
 */
export const WORKBOOK_SET_IDS: readonly string[] = Object.keys(WORKBOOK_SETS);

/**
 * Only the outer table is copied; the definitions are the same objects in both.
 */
export const SETS: Record<string, SetDefinition> = { ...WORKBOOK_SETS, sakura: SAKURA_SET };
