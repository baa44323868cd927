/*
 * Defines the specializations of each survivor role: a set of modifiers with gains and drawbacks,
 * plus one automatic mechanic. The table is written as rows, whose mechanics are made by a helper
 * that writes the description from the same numbers that the mechanic carries. When the module
 * loads, the rows become frozen objects in a lookup by id. The table's inferred types also give a
 * map from mechanic id to parameters, so code that carries out a mechanic can read its numbers
 * with their names checked.
 */
import type { SurvivorRoleId } from '../../types/careers.ts';
import { SURVIVOR_ROLE_IDS } from '../survivor-roles.ts';
import type { BuildModifiers } from './rules.ts';

/** An automatic effect of a specialization; the server carries it out. */
export interface SpecializationMechanic {
  /**
   * Key of the mechanic in MechanicParams. It is separate from the specialization's id and has to
   * be unique across all roles.
   */
  id: string;
  /** The event that triggers it. */
  trigger: string;
  /**
   * Text for players, written once from `params` when the module loads. It doesn't follow values
   * that change later.
   */
  description: string;
  /** Times in ms, distances in tiles, shares of 1; `charges` is how often one trigger counts. */
  params: Readonly<Record<string, number | boolean>>;
}

/**
 * A finished specialization as other code reads it. The object, its modifiers and its mechanic
 * with the parameters are all frozen, so one instance can be shared by many builds.
 */
export interface RoleSpecialization {
  id: string;
  role: SurvivorRoleId;
  name: string;
  description: string;
  /**
   * The same for each specialization: define sets mastery 2 and combat level 1, and the rows have
   * no column for it.
   */
  minMastery: number;
  minCombat: number;
  /**
   * Holds only the modifiers that differ from zero. Percent fields are shares, so a
   * cooldownPercent of -0.15 alone makes 10000 ms into 8500 in resolveBuildSkill; for cooldown and
   * resource cost a negative value is the gain. `carryWeight` is an amount and not a share, as
   * 5000 and -2000 show.
   */
  mods: Readonly<Partial<BuildModifiers>>;
  mechanic: Readonly<SpecializationMechanic>;
}

/**
 * Columns in the order in which define reads them. The mechanic must stay at index 4, where
 * AnyMechanic picks it up.
 */
type SpecializationRow = readonly [
  suffix: string,
  name: string,
  description: string,
  mods: Partial<BuildModifiers>,
  mechanic: SpecializationMechanic,
];

/**
 * Narrows a mechanic to its exact id and its own parameter names. The general interface allows any
 * string and any key, which would make MechanicParams useless for checking.
 */
interface Mechanic<Id extends string, Params extends SpecializationMechanic['params']> extends SpecializationMechanic {
  id: Id;
  params: Params;
}

/**
 * Makes a mechanic and its description in one go, so numbers taken from `is` can't drift from the
 * text: 6000 ms is shown as 6 seconds and a share of 0.25 as 25%. Nothing rounds the result, and a
 * share like 0.07 would print as 7.000000000000001. Words written out in the text, such as the
 * half in dashAvoidRefund, don't follow the parameters and have to be changed by hand. So do
 * related values, such as totalHp 10 for 2 ticks of 5.
 */
const does = <const Id extends string, Params extends SpecializationMechanic['params']>(
  id: Id,
  trigger: string,
  params: Params,
  describe: (is: Params) => string,
): Mechanic<Id, Params> => ({ id, trigger, description: describe(params), params });

// prettier-ignore
const SPECIALIZATIONS = {
  hunter: [
    [
      'vanguard', 'ผู้เปิดแนว', 'ขัดฝูงและตั้งรับ แลกความคล่องกับการเปิดทาง',
      { controlPercent: 0.3, incomingReduction: 0.05, speedPercent: -0.06, damagePercent: -0.05 },
      does('interruptCleaveWindow', 'interrupt', { durationMs: 6000, charges: 1, radiusBonus: 0.8, powerPercent: 0.25 }, (is) => `ขัดท่าสำเร็จ กวาดครั้งถัดไปภายใน ${is.durationMs / 1000} วินาทีกว้างขึ้น ${is.radiusBonus} ช่องและแรงขึ้น ${100 * is.powerPercent}%`),
    ],
    [
      'duelist', 'นักสวนจังหวะ', 'โจมตีเป้าหมายเดี่ยวคุ้มขึ้นแต่รับแรงโจมตีมากขึ้น',
      { damagePercent: 0.12, incomingReduction: -0.06, controlPercent: -0.1 },
      does('markedFinisherCharge', 'mark', { sameAsSkillDuration: true, charges: 1, executeThresholdBonus: 0.1 }, (is) => `ทำเครื่องหมายแล้วใช้ปิดงานกับเป้าหมายนั้นได้หนึ่งครั้ง เกณฑ์ HP เพิ่ม ${100 * is.executeThresholdBonus} จุดเปอร์เซ็นต์`),
    ],
    [
      'stalker', 'ผู้คุ้มกันแนวหน้า', 'ตั้งรับช่วยเพื่อนและขัดแนวฝูง แลกดาเมจตรงและความเร็ว',
      { controlPercent: 0.1, incomingReduction: 0.05, damagePercent: -0.05, speedPercent: -0.03 },
      does('braceAllyGuard', 'brace', { sameAsSkillDuration: true, charges: 1, range: 3, shieldHp: 20, scalesWithRank: true }, (is) => `ตั้งรับแล้วคุ้มกันเพื่อนใกล้ตัวที่เลือดต่ำที่สุด รับแรงได้ ${is.shieldHp} HP ตามขั้นสกิลหนึ่งครั้ง`),
    ],
  ],
  medic: [
    [
      'triage', 'เวชฉุกเฉิน', 'ฮีลแรงขึ้น แต่ใช้แรงสมาธิมากขึ้นและเดินช้าลงเล็กน้อย',
      { healPercent: 0.2, resourceCostPercent: 0.15, speedPercent: -0.03 },
      does('criticalHealHot', 'criticalHeal', { durationMs: 3500, totalHp: 10, ticks: 2, hpPerTick: 5, intervalMs: 1000, threshold: 0.3 }, (is) => `ฮีลผู้ที่เลือดต่ำแล้วฟื้นต่อสองครั้ง ครั้งละไม่เกิน ${is.hpPerTick} HP รวมไม่เกิน ${is.totalHp} HP`),
    ],
    [
      'surgeon', 'แพทย์เคลื่อนที่', 'ใช้สกิลถี่ขึ้น แลกความแรงฮีลและระยะเวลาบัฟ',
      { cooldownPercent: -0.15, durationPercent: -0.2, healPercent: -0.08 },
      does('cleanseDotImmunity', 'cleanse', { durationMs: 6000, charges: 1, dotReduction: 0.6, minimumDamage: 1 }, (is) => `หลังดูแลเชื้อ ลดดาเมจต่อเนื่องครั้งแรก ${100 * is.dotReduction}% ภายใน ${is.durationMs / 1000} วินาที`),
    ],
    [
      'sanctuary', 'ผู้ดูแลจุดพัก', 'พื้นที่กว้างและอยู่ได้นาน แต่สกิลกลับมาช้าขึ้น',
      { zoneRadiusPercent: 0.25, durationPercent: 0.2, cooldownPercent: 0.15 },
      does('zoneEvacSpeed', 'recoveryZone', { insideZoneOnly: true, speedPercent: 0.12 }, (is) => `ผู้ที่ยืนในจุดรักษาของสายนี้เดินเร็วขึ้น ${100 * is.speedPercent}% ระหว่างอยู่ในพื้นที่`),
    ],
  ],
  engineer: [
    [
      'controller', 'ช่างคุมทาง', 'เครื่องมือคุมฝูงดีขึ้นและนานขึ้น แต่ใช้สมาธิมาก',
      { controlPercent: 0.3, durationPercent: 0.2, resourceCostPercent: 0.2 },
      does('decoyEndSlow', 'decoyExpires', { durationMs: 2000, radius: 2.5, slowPercent: 0.5, naturalExpiryOnly: true }, (is) => `เครื่องล่อหมดอายุตามเวลา ชะลอศัตรูทั่วไปใน ${is.radius} ช่องลง ${100 * is.slowPercent}% นาน ${is.durationMs / 1000} วินาที`),
    ],
    [
      'fortifier', 'ช่างแนวกำบัง', 'ตั้งรับได้ดีขึ้น แลกความเร็วและโจมตี',
      { incomingReduction: 0.08, speedPercent: -0.05, damagePercent: -0.08 },
      does('barricadeExtraCharge', 'barricadeCreate', { charges: 3, baseCharges: 2 }, (is) => `แนวกำบังรับแรงโจมตีได้ ${is.charges} ครั้งจากเดิม ${is.baseCharges} ครั้ง ยังมีอายุจำกัด`),
    ],
    [
      'quartermaster', 'ช่างประหยัดงาน', 'สมาธิและสัมภาระคุ้มขึ้น แลกอายุและวงเครื่องมือ',
      { resourceCostPercent: -0.25, durationPercent: -0.15, zoneRadiusPercent: -0.1, carryWeight: 5000 },
      does('fieldBuffNextDevice', 'fieldrepair', { durationMs: 8000, deviceDurationMs: 3000, charges: 1 }, (is) => `หลังปรับอุปกรณ์ ยืดอายุเครื่องมือถัดไป ${is.deviceDurationMs / 1000} วินาทีครั้งเดียว ต้องวางภายใน ${is.durationMs / 1000} วินาที`),
    ],
  ],
  runner: [
    [
      'skirmisher', 'ผู้เปลี่ยนมุม', 'เคลื่อนตัวคล่องขึ้น แลกดาเมจตรงและผลคุมฝูง',
      { speedPercent: 0.08, damagePercent: -0.05, controlPercent: -0.15 },
      does('dodgePrecisionHit', 'physicalDodge', { durationMs: 4500, charges: 1, powerPercent: 0.25 }, (is) => `หลบท่าตีจริงแล้ว โจมตีครั้งถัดไปแรงขึ้น ${100 * is.powerPercent}% ภายใน ${is.durationMs / 1000} วินาที`),
    ],
    [
      'precision', 'ผู้ยิงสวน', 'โจมตีและคริติคอลคุ้มขึ้น แต่บัฟอยู่สั้นลง',
      { critChance: 0.06, damagePercent: 0.04, durationPercent: -0.2 },
      does('dashAvoidRefund', 'dashAvoidedHit', { windowMs: 2200, focusRefundPercent: 0.5, charges: 1 }, (is) => `พุ่งแล้วหลบท่าที่บันทึกว่าจะโดนจริงภายใน ${is.windowMs / 1000} วินาที คืนสมาธิครึ่งหนึ่งของค่าพุ่งครั้งเดียว`),
    ],
    [
      'guide', 'ผู้นำทางทีม', 'พื้นที่ช่วยเพื่อนกว้างและนานขึ้น แลกความเร็วตนเองและคูลดาวน์',
      { zoneRadiusPercent: 0.2, durationPercent: 0.2, speedPercent: -0.03, cooldownPercent: 0.1 },
      does('routeFatigue', 'routeAlly', { insideZoneOnly: true, walkingFatigueReduction: 0.35 }, (is) => `เดินในพื้นที่เส้นทางแล้วใช้ความเหนื่อยจากการเดินน้อยลง ${100 * is.walkingFatigueReduction}% ระหว่างพื้นที่ยังทำงาน`),
    ],
  ],
  scavenger: [
    [
      'scout', 'นักสำรวจเงียบ', 'เคลื่อนตัวและเลี่ยงการเข้าประชิดดีขึ้น แลกน้ำหนักและสมาธิ',
      { aggroPercent: -0.15, speedPercent: 0.04, carryWeight: -2000, resourceCostPercent: 0.1 },
      does('salvageChoiceCommon', 'salvage', { actualSourceCommonOnly: true, outputsPerSource: 1, resaleCeiling: true, extraUnits: 0 }, () => 'เลือกวัสดุ Common ที่อยู่ในผลแยกอุปกรณ์นั้นได้ จำนวนและเพดานขายยังคงเดิม'),
    ],
    [
      'porter', 'ผู้ขนเสบียง', 'รับสัมภาระและใช้สมาธิคุ้มขึ้น แลกความคล่อง',
      { carryWeight: 5000, speedPercent: -0.05, resourceCostPercent: -0.15 },
      does('cacheLogistics', 'resourcecache', { originalItemIds: true, itemLimit: 6, baseItemLimit: 3 }, (is) => `ฝากไอเท็มเสบียงเดิมได้สูงสุด ${is.itemLimit} ชิ้น จากเดิม ${is.baseItemLimit} ชิ้น ส่งต่อรหัสไอเท็มเดิม`),
    ],
    [
      'expedition', 'ผู้เตรียมคณะ', 'บัฟและตั้งรับดีขึ้น แลกสมาธิของสกิล',
      { durationPercent: 0.15, resourceCostPercent: 0.1, incomingReduction: 0.04 },
      does('distributionAllyNutrition', 'distributionAlly', { allyFatigueRecovery: 7, ownerFatigueRecovery: 4, hungerPerClaim: 10, pool: 35, chargesPerAlly: 1 }, (is) => `เพื่อนที่กดรับเสบียงฟื้นเหนื่อย ${is.allyFatigueRecovery} จุด เจ้าของฟื้น ${is.ownerFatigueRecovery} จุด รับครั้งเดียวต่อคนจากเสบียงจำกัด`),
    ],
  ],
} satisfies Readonly<Record<SurvivorRoleId, readonly SpecializationRow[]>>;

/**
 * Union of the mechanics in all rows. This works because the table uses `satisfies` without a type
 * annotation: an annotation would reduce each mechanic to SpecializationMechanic and lose the ids.
 * MechanicParams then turns the union into one entry for each id; two mechanics with the same id
 * would have their parameters merged into a union there.
 */
type AnyMechanic = (typeof SPECIALIZATIONS)[SurvivorRoleId][number][4];
/** The numbers of each mechanic, as its row names them. */
export type MechanicParams = { [Row in AnyMechanic as Row['id']]: Row['params'] };

/**
 * Turns a row into its public form. The role is part of the id, as in 'medic-triage', so a suffix
 * has to be unique only within its role. The hyphen also keeps it apart from the skill id
 * 'medicTriage'.
 */
function define(role: SurvivorRoleId, row: SpecializationRow): RoleSpecialization {
  const [suffix, name, description, mods, mechanic] = row;
  // Each level is frozen separately, because Object.freeze doesn't reach nested objects. The
  // mechanic is copied first, while `mods` and `params` are the table's own objects and are frozen
  // in place.
  return Object.freeze({
    id: `${role}-${suffix}`,
    role,
    name,
    description,
    minMastery: 2,
    minCombat: 1,
    mods: Object.freeze(mods),
    mechanic: Object.freeze({ ...mechanic, params: Object.freeze(mechanic.params) }),
  });
}

/**
 * One flat lookup for all roles. An id found here says nothing about whether it fits the build's
 * role, so compare the `role` field as well.
 */
export const ROLE_SPECIALIZATIONS: Readonly<Record<string, RoleSpecialization>> = Object.freeze(
  Object.fromEntries(
    SURVIVOR_ROLE_IDS.flatMap((role) => SPECIALIZATIONS[role].map((row) => define(role, row))).map((row) => [
      row.id,
      row,
    ]),
  ),
);
