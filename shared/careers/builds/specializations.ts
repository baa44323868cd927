import type { SurvivorRoleId } from '../../types/careers.ts';
import { SURVIVOR_ROLE_IDS } from '../survivor-roles.ts';
import type { BuildModifiers } from './rules.ts';

/** What a specialization does by itself when something happens; the server carries it out. */
export interface SpecializationMechanic {
  id: string;
  /** The event that sets it off. */
  trigger: string;
  description: string;
  /** Times in ms, distances in tiles, shares of one; `charges` says how often one trigger pays. */
  params: Readonly<Record<string, number | boolean>>;
}

export interface RoleSpecialization {
  id: string;
  role: SurvivorRoleId;
  name: string;
  description: string;
  minMastery: number;
  minCombat: number;
  mods: Readonly<Partial<BuildModifiers>>;
  mechanic: Readonly<SpecializationMechanic>;
}

type SpecializationRow = readonly [
  suffix: string,
  name: string,
  description: string,
  mods: Partial<BuildModifiers>,
  mechanic: string,
  trigger: string,
  effect: string,
  params: Record<string, number | boolean>,
];

// prettier-ignore
const SPECIALIZATIONS: Readonly<Record<SurvivorRoleId, readonly SpecializationRow[]>> = {
  hunter: [
    [
      'vanguard', 'ผู้เปิดแนว', 'ขัดฝูงและตั้งรับ แลกความคล่องกับการเปิดทาง',
      { controlPercent: 0.3, incomingReduction: 0.05, speedPercent: -0.06, damagePercent: -0.05 },
      'interruptCleaveWindow', 'interrupt', 'ขัดท่าสำเร็จ กวาดครั้งถัดไปภายใน 6 วินาทีกว้างขึ้น 0.8 ช่องและแรงขึ้น 25%',
      { durationMs: 6000, charges: 1, radiusBonus: 0.8, powerPercent: 0.25 },
    ],
    [
      'duelist', 'นักสวนจังหวะ', 'โจมตีเป้าหมายเดี่ยวคุ้มขึ้นแต่รับแรงโจมตีมากขึ้น',
      { damagePercent: 0.12, incomingReduction: -0.06, controlPercent: -0.1 },
      'markedFinisherCharge', 'mark', 'ทำเครื่องหมายแล้วใช้ปิดงานกับเป้าหมายนั้นได้หนึ่งครั้ง เกณฑ์ HP เพิ่ม 10 จุดเปอร์เซ็นต์',
      { sameAsSkillDuration: true, charges: 1, executeThresholdBonus: 0.1 },
    ],
    [
      'stalker', 'ผู้คุ้มกันแนวหน้า', 'ตั้งรับช่วยเพื่อนและขัดแนวฝูง แลกดาเมจตรงและความเร็ว',
      { controlPercent: 0.1, incomingReduction: 0.05, damagePercent: -0.05, speedPercent: -0.03 },
      'braceAllyGuard', 'brace', 'ตั้งรับแล้วคุ้มกันเพื่อนใกล้ตัวที่เลือดต่ำที่สุด รับแรงได้ 20 HP ตามขั้นสกิลหนึ่งครั้ง',
      { sameAsSkillDuration: true, charges: 1, range: 3, shieldHp: 20, scalesWithRank: true },
    ],
  ],
  medic: [
    [
      'triage', 'เวชฉุกเฉิน', 'ฮีลแรงขึ้น แต่ใช้แรงสมาธิมากขึ้นและเดินช้าลงเล็กน้อย',
      { healPercent: 0.2, resourceCostPercent: 0.15, speedPercent: -0.03 },
      'criticalHealHot', 'criticalHeal', 'ฮีลผู้ที่เลือดต่ำแล้วฟื้นต่อสองครั้ง ครั้งละไม่เกิน 5 HP รวมไม่เกิน 10 HP',
      { durationMs: 3500, totalHp: 10, ticks: 2, hpPerTick: 5, intervalMs: 1000, threshold: 0.3 },
    ],
    [
      'surgeon', 'แพทย์เคลื่อนที่', 'ใช้สกิลถี่ขึ้น แลกความแรงฮีลและระยะเวลาบัฟ',
      { cooldownPercent: -0.15, durationPercent: -0.2, healPercent: -0.08 },
      'cleanseDotImmunity', 'cleanse', 'หลังดูแลเชื้อ ลดดาเมจต่อเนื่องครั้งแรก 60% ภายใน 6 วินาที',
      { durationMs: 6000, charges: 1, dotReduction: 0.6, minimumDamage: 1 },
    ],
    [
      'sanctuary', 'ผู้ดูแลจุดพัก', 'พื้นที่กว้างและอยู่ได้นาน แต่สกิลกลับมาช้าขึ้น',
      { zoneRadiusPercent: 0.25, durationPercent: 0.2, cooldownPercent: 0.15 },
      'zoneEvacSpeed', 'recoveryZone', 'ผู้ที่ยืนในจุดรักษาของสายนี้เดินเร็วขึ้น 12% ระหว่างอยู่ในพื้นที่',
      { insideZoneOnly: true, speedPercent: 0.12 },
    ],
  ],
  engineer: [
    [
      'controller', 'ช่างคุมทาง', 'เครื่องมือคุมฝูงดีขึ้นและนานขึ้น แต่ใช้สมาธิมาก',
      { controlPercent: 0.3, durationPercent: 0.2, resourceCostPercent: 0.2 },
      'decoyEndSlow', 'decoyExpires', 'เครื่องล่อหมดอายุตามเวลา ชะลอศัตรูทั่วไปใน 2.5 ช่องลง 50% นาน 2 วินาที',
      { durationMs: 2000, radius: 2.5, slowPercent: 0.5, naturalExpiryOnly: true },
    ],
    [
      'fortifier', 'ช่างแนวกำบัง', 'ตั้งรับได้ดีขึ้น แลกความเร็วและโจมตี',
      { incomingReduction: 0.08, speedPercent: -0.05, damagePercent: -0.08 },
      'barricadeExtraCharge', 'barricadeCreate', 'แนวกำบังรับแรงโจมตีได้ 3 ครั้งจากเดิม 2 ครั้ง ยังมีอายุจำกัด',
      { charges: 3, baseCharges: 2 },
    ],
    [
      'quartermaster', 'ช่างประหยัดงาน', 'สมาธิและสัมภาระคุ้มขึ้น แลกอายุและวงเครื่องมือ',
      { resourceCostPercent: -0.25, durationPercent: -0.15, zoneRadiusPercent: -0.1, carryWeight: 5000 },
      'fieldBuffNextDevice', 'fieldrepair', 'หลังปรับอุปกรณ์ ยืดอายุเครื่องมือถัดไป 3 วินาทีครั้งเดียว ต้องวางภายใน 8 วินาที',
      { durationMs: 8000, deviceDurationMs: 3000, charges: 1 },
    ],
  ],
  runner: [
    [
      'skirmisher', 'ผู้เปลี่ยนมุม', 'เคลื่อนตัวคล่องขึ้น แลกดาเมจตรงและผลคุมฝูง',
      { speedPercent: 0.08, damagePercent: -0.05, controlPercent: -0.15 },
      'dodgePrecisionHit', 'physicalDodge', 'หลบท่าตีจริงแล้ว โจมตีครั้งถัดไปแรงขึ้น 25% ภายใน 4.5 วินาที',
      { durationMs: 4500, charges: 1, powerPercent: 0.25 },
    ],
    [
      'precision', 'ผู้ยิงสวน', 'โจมตีและคริติคอลคุ้มขึ้น แต่บัฟอยู่สั้นลง',
      { critChance: 0.06, damagePercent: 0.04, durationPercent: -0.2 },
      'dashAvoidRefund', 'dashAvoidedHit', 'พุ่งแล้วหลบท่าที่บันทึกว่าจะโดนจริงภายใน 2.2 วินาที คืนสมาธิครึ่งหนึ่งของค่าพุ่งครั้งเดียว',
      { windowMs: 2200, focusRefundPercent: 0.5, charges: 1 },
    ],
    [
      'guide', 'ผู้นำทางทีม', 'พื้นที่ช่วยเพื่อนกว้างและนานขึ้น แลกความเร็วตนเองและคูลดาวน์',
      { zoneRadiusPercent: 0.2, durationPercent: 0.2, speedPercent: -0.03, cooldownPercent: 0.1 },
      'routeFatigue', 'routeAlly', 'เดินในพื้นที่เส้นทางแล้วใช้ความเหนื่อยจากการเดินน้อยลง 35% ระหว่างพื้นที่ยังทำงาน',
      { insideZoneOnly: true, walkingFatigueReduction: 0.35 },
    ],
  ],
  scavenger: [
    [
      'scout', 'นักสำรวจเงียบ', 'เคลื่อนตัวและเลี่ยงการเข้าประชิดดีขึ้น แลกน้ำหนักและสมาธิ',
      { aggroPercent: -0.15, speedPercent: 0.04, carryWeight: -2000, resourceCostPercent: 0.1 },
      'salvageChoiceCommon', 'salvage', 'เลือกวัสดุ Common ที่อยู่ในผลแยกอุปกรณ์นั้นได้ จำนวนและเพดานขายยังคงเดิม',
      { actualSourceCommonOnly: true, outputsPerSource: 1, resaleCeiling: true, extraUnits: 0 },
    ],
    [
      'porter', 'ผู้ขนเสบียง', 'รับสัมภาระและใช้สมาธิคุ้มขึ้น แลกความคล่อง',
      { carryWeight: 5000, speedPercent: -0.05, resourceCostPercent: -0.15 },
      'cacheLogistics', 'resourcecache', 'ฝากไอเท็มเสบียงเดิมได้สูงสุด 6 ชิ้น จากเดิม 3 ชิ้น ส่งต่อรหัสไอเท็มเดิม',
      { originalItemIds: true, itemLimit: 6, baseItemLimit: 3 },
    ],
    [
      'expedition', 'ผู้เตรียมคณะ', 'บัฟและตั้งรับดีขึ้น แลกสมาธิของสกิล',
      { durationPercent: 0.15, resourceCostPercent: 0.1, incomingReduction: 0.04 },
      'distributionAllyNutrition', 'distributionAlly', 'เพื่อนที่กดรับเสบียงฟื้นเหนื่อย 7 จุด เจ้าของฟื้น 4 จุด รับครั้งเดียวต่อคนจากเสบียงจำกัด',
      { allyFatigueRecovery: 7, ownerFatigueRecovery: 4, hungerPerClaim: 10, pool: 35, chargesPerAlly: 1 },
    ],
  ],
};

function define(role: SurvivorRoleId, row: SpecializationRow): RoleSpecialization {
  const [suffix, name, description, mods, mechanic, trigger, effect, params] = row;
  return Object.freeze({
    id: `${role}-${suffix}`,
    role,
    name,
    description,
    minMastery: 2,
    minCombat: 1,
    mods: Object.freeze(mods),
    mechanic: Object.freeze({ id: mechanic, trigger, description: effect, params: Object.freeze(params) }),
  });
}

export const ROLE_SPECIALIZATIONS: Readonly<Record<string, RoleSpecialization>> = Object.freeze(
  Object.fromEntries(
    SURVIVOR_ROLE_IDS.flatMap((role) => SPECIALIZATIONS[role].map((row) => define(role, row))).map((row) => [
      row.id,
      row,
    ]),
  ),
);
