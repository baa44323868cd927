/*
 * Defines the talents that a survivor role offers in three tiers, each with modifiers that pair a
 * gain with a drawback. Rows hold only what differs between talents; the levels they ask for come
 * from their tier and the description is common to them all. When the module loads, the rows are
 * turned into frozen objects and gathered in one lookup by id.
 */
import type { SurvivorRoleId } from '../../types/careers.ts';
import { SURVIVOR_ROLE_IDS } from '../survivor-roles.ts';
import type { BuildModifiers } from './rules.ts';

/**
 * Keys both the gates and the talent ids. A further tier needs an entry in TALENT_GATES, which the
 * compiler demands through its Record type.
 */
export type TalentTier = 1 | 2 | 3;

/**
 * A talent with the requirements of its tier copied in, so readers need not look up the gates.
 */
export interface RoleTalent {
  id: string;
  role: SurvivorRoleId;
  tier: TalentTier;
  name: string;
  description: string;
  /**
   * Comes from TALENT_GATES and can't be set for a single talent. Tier 2, for example, gives
   * mastery 5 and combat level 4.
   */
  minMastery: number;
  minCombat: number;
  /**
   * Only the modifiers that this talent changes. The sign alone doesn't tell gain from drawback:
   * -0.15 on `resourceCostPercent` is a gain, while -0.04 on `damagePercent` is a loss.
   * `carryWeight` is a plain amount, the percent fields are shares of 1.
   */
  mods: Readonly<Partial<BuildModifiers>>;
}

/**
 * The tier stands in each row and not in the nesting, so the order and grouping of the rows are
 * only for reading.
 */
type TalentRow = readonly [tier: TalentTier, suffix: string, name: string, mods: Partial<BuildModifiers>];

// prettier-ignore
const TALENTS: Readonly<Record<SurvivorRoleId, readonly TalentRow[]>> = {
  hunter: [
    [1, 'riposte', 'อ่านท่าสวน', { controlPercent: 0.15, damagePercent: -0.04 }],
    [1, 'commit', 'โจมตีเต็มแรง', { damagePercent: 0.08, cooldownPercent: 0.1 }],
    [1, 'caution', 'เก็บจังหวะตั้งรับ', { incomingReduction: 0.04, speedPercent: -0.03 }],
    [2, 'reach', 'แนวกวาดกว้าง', { zoneRadiusPercent: 0.15, resourceCostPercent: 0.12 }],
    [2, 'precision', 'จุดอ่อนชัด', { critChance: 0.04, durationPercent: -0.12 }],
    [2, 'endurance', 'ไม่ผลาญกำลัง', { resourceCostPercent: -0.15, controlPercent: -0.1 }],
    [3, 'finisher', 'จบงานเป้าหมาย', { executeThresholdPercent: 0.08, healPercent: -0.15 }],
    [3, 'breaker', 'เปิดทางต่อเนื่อง', { controlPercent: 0.2, cooldownPercent: 0.15 }],
    [3, 'tempo', 'รักษาจังหวะ', { cooldownPercent: -0.12, damagePercent: -0.06 }],
  ],
  medic: [
    [1, 'gentle', 'มือเบาฟื้นไว', { healPercent: 0.12, resourceCostPercent: 0.1 }],
    [1, 'mobile', 'แพทย์คล่องตัว', { speedPercent: 0.05, healPercent: -0.08 }],
    [1, 'reserve', 'เก็บแรงรักษา', { resourceCostPercent: -0.15, cooldownPercent: 0.08 }],
    [2, 'ward', 'จัดจุดพักกว้าง', { zoneRadiusPercent: 0.18, durationPercent: -0.12 }],
    [2, 'urgent', 'ตัดสินใจฉุกเฉิน', { cooldownPercent: -0.1, resourceCostPercent: 0.12 }],
    [2, 'steady', 'ค่อยฟื้นอย่างมั่นคง', { durationPercent: 0.18, healPercent: -0.08 }],
    [3, 'lifeline', 'แนวชีวิต', { healPercent: 0.18, speedPercent: -0.04 }],
    [3, 'evac', 'พาออกจากฝูง', { speedPercent: 0.07, durationPercent: -0.12 }],
    [3, 'shelter', 'ทีมยืนระยะ', { incomingReduction: 0.05, cooldownPercent: 0.12 }],
  ],
  engineer: [
    [1, 'compact', 'เครื่องมือกะทัดรัด', { resourceCostPercent: -0.15, zoneRadiusPercent: -0.12 }],
    [1, 'strong', 'ฐานแน่น', { durationPercent: 0.15, cooldownPercent: 0.1 }],
    [1, 'fast', 'ตั้งงานเร็ว', { cooldownPercent: -0.1, durationPercent: -0.12 }],
    [2, 'wide', 'คุมแนวกว้าง', { zoneRadiusPercent: 0.2, controlPercent: -0.1 }],
    [2, 'pulse', 'คุมจังหวะเข้าประชิด', { controlPercent: 0.18, resourceCostPercent: 0.12 }],
    [2, 'mobile', 'ช่างเดินงาน', { speedPercent: 0.05, carryWeight: -2000 }],
    [3, 'fortress', 'ทีมยืนหลังเครื่องมือ', { incomingReduction: 0.06, damagePercent: -0.06 }],
    [3, 'recycle', 'ประหยัดรอบเครื่องมือ', { resourceCostPercent: -0.2, durationPercent: -0.15 }],
    [3, 'overclock', 'เร่งสัญญาณ', { cooldownPercent: -0.15, resourceCostPercent: 0.2 }],
  ],
  runner: [
    [1, 'light', 'เท้าคล่อง', { speedPercent: 0.05, incomingReduction: -0.03 }],
    [1, 'quiet', 'อ่านทางเงียบ', { aggroPercent: -0.12, damagePercent: -0.04 }],
    [1, 'ready', 'เก็บแรงถอนตัว', { resourceCostPercent: -0.15, durationPercent: -0.1 }],
    [2, 'scope', 'เลือกมุมยิง', { critChance: 0.04, speedPercent: -0.03 }],
    [2, 'route', 'ทางของทุกคน', { zoneRadiusPercent: 0.18, cooldownPercent: 0.1 }],
    [2, 'short', 'ช่วงเร่งสั้น', { speedPercent: 0.06, durationPercent: -0.18 }],
    [3, 'escape', 'ถอนตัวไม่ผลาญแรง', { resourceCostPercent: -0.2, damagePercent: -0.06 }],
    [3, 'ambush', 'สวนจากมุมใหม่', { damagePercent: 0.1, incomingReduction: -0.05 }],
    [3, 'leader', 'เปิดทางร่วมกัน', { durationPercent: 0.2, speedPercent: -0.04 }],
  ],
  scavenger: [
    [1, 'pockets', 'จัดช่องสัมภาระ', { carryWeight: 3000, speedPercent: -0.03 }],
    [1, 'survey', 'อ่านเส้นทาง', { aggroPercent: -0.12, resourceCostPercent: 0.1 }],
    [1, 'supply', 'แบ่งของพอดี', { resourceCostPercent: -0.12, healPercent: -0.08 }],
    [2, 'search', 'จุดงานอยู่ได้นาน', { durationPercent: 0.2, cooldownPercent: 0.1 }],
    [2, 'share', 'จุดแบ่งเสบียงกว้าง', { zoneRadiusPercent: 0.2, resourceCostPercent: 0.12 }],
    [2, 'move', 'ค้นแล้วเดินต่อ', { speedPercent: 0.05, carryWeight: -2000 }],
    [3, 'convoy', 'คณะขนเสบียง', { carryWeight: 5000, aggroPercent: 0.1 }],
    [3, 'resource', 'สมาธิของนักคุ้ย', { resourceCostPercent: -0.2, controlPercent: -0.1 }],
    [3, 'community', 'กำลังร่วมของชุมชน', { incomingReduction: 0.05, durationPercent: 0.15, cooldownPercent: 0.12 }],
  ],
};

/** What each tier asks for. */
export const TALENT_GATES: Readonly<Record<TalentTier, { minMastery: number; minCombat: number }>> = {
  1: { minMastery: 3, minCombat: 2 },
  2: { minMastery: 5, minCombat: 4 },
  3: { minMastery: 8, minCombat: 6 },
};

/**
 * Builds the id from role, tier and suffix: the hunter row [2, 'reach', ...] becomes
 * 'hunter-2-reach'. Moving a talent to another tier therefore changes its id, and a build that
 * holds the old one no longer finds it in ROLE_TALENTS. The description tells players that they
 * can choose one talent in each tier; this module only states that rule and doesn't enforce it.
 */
const define = (role: SurvivorRoleId, [tier, suffix, name, mods]: TalentRow): RoleTalent =>
  Object.freeze({
    id: `${role}-${tier}-${suffix}`,
    role,
    tier,
    name,
    description: 'เลือกได้หนึ่งทางในแต่ละขั้น · มีทั้งผลดีและข้อแลกเปลี่ยน',
    ...TALENT_GATES[tier],
    mods: Object.freeze(mods),
  });

/**
 * Holds the talents of all roles together, so a match by id doesn't prove that the talent belongs
 * to the build's role. If a role repeated a suffix within one tier, the later row would replace
 * the earlier one.
 */
export const ROLE_TALENTS: Readonly<Record<string, RoleTalent>> = Object.freeze(
  Object.fromEntries(
    SURVIVOR_ROLE_IDS.flatMap((role) => TALENTS[role].map((row) => define(role, row))).map((row) => [row.id, row]),
  ),
);
