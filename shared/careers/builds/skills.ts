/*
 * Holds the table of skills for each survivor role and turns its compact rows into frozen
 * definitions that can be looked up by id. The literal types of the table also feed the effect
 * types, so a new row extends both the data and the types that other code checks against.
 * Everything is built once when the module loads, in the order rows, definitions, lookup, default
 * slots. The order of the rows matters, because a new build gets the first three skills of its
 * role.
 */
import type { SurvivorRoleId } from '../../types/careers.ts';
import { SURVIVOR_ROLES, SURVIVOR_ROLE_IDS } from '../survivor-roles.ts';

/** Whom or what a skill is used on. */
export type SkillTarget = 'enemy' | 'ally' | 'self' | 'ground' | 'item';

/**
 * The item fields come as a pair: rows without an item leave both keys out, so test `itemType`
 * before reading `itemCount`.
 */
export interface SkillCost {
  focus: number;
  fatigue: number;
  itemType?: string;
  itemCount?: number;
}

/**
 * A skill as the table defines it, before a build changes anything. Rank and modifiers are applied
 * to copies in resolveBuildSkill.
 */
export interface RoleSkillDefinition {
  id: string;
  role: SurvivorRoleId;
  effect: EffectOf;
  name: string;
  label: string;
  description: string;
  /**
   * The icon of the role, so the skills of one role share it.
   */
  icon: string;
  /**
   * Base value at rank 1 without modifiers, as are the duration and the cost.
   */
  cooldownMs: number;
  targetKind: SkillTarget;
  cost: Readonly<SkillCost>;
  /** How long the effect lasts; 0 if it is immediate. */
  durationMs: number;
  /**
   * Both minimums come from the single level in the row, and both must be reached.
   */
  minMastery: number;
  minCombat: number;
}

/**
 * The rows are positional, and define takes them apart in this same order. A column that is added
 * or moved here has to change there and in EffectOn, which finds the target by its position.
 */
type SkillRow = readonly [
  /** Names what the server does, and the skill's icon and animation. */
  effect: string,
  name: string,
  /** Mastery and combat level that unlock the skill. */
  level: number,
  target: SkillTarget,
  cooldownMs: number,
  durationMs: number,
  /** With the item that it uses up, if any. */
  cost: readonly [focus: number, fatigue: number, itemType?: string, itemCount?: number],
  description: string,
];

// prettier-ignore
const SKILLS = {
  hunter: [
    ['interrupt', 'ขัดท่าง้าง', 1, 'enemy', 16_000, 650, [18, 4], 'ขัดท่าง้างประชิดที่อ่านออก เปิดจังหวะสวน'],
    ['mark', 'อ่านจุดอ่อน', 1, 'enemy', 18_000, 6500, [12, 2], 'ทำเครื่องหมายเป้าหมายหนึ่งตัวเพื่อเลือกโฟกัสร่วมกัน'],
    ['cleave', 'กวาดเปิดทาง', 1, 'enemy', 22_000, 0, [24, 7], 'ฟันศัตรูใกล้ตัวในวงจำกัด เสี่ยงเหนื่อยเมื่อเข้าในฝูง'],
    ['guardbreak', 'กระแทกแนวป้องกัน', 3, 'enemy', 26_000, 5500, [28, 5], 'ลดการป้องกันเป้าหมายชั่วคราวเพื่อให้ทีมโจมตีต่อ'],
    ['brace', 'ตั้งรับสวนกลับ', 5, 'self', 28_000, 4500, [25, 3], 'รับแรงโจมตีได้ดีขึ้นโดยแลกกับความเร็วระหว่างตั้งรับ'],
    ['execute', 'ปิดการต่อสู้', 7, 'enemy', 30_000, 0, [35, 6], 'จู่โจมเป้าหมาย HP ต่ำ มีผลต่อบอสตามเพดานที่กำหนด'],
  ],
  medic: [
    ['heal', 'ปฐมพยาบาล', 1, 'ally', 10_000, 0, [12, 1, 'bandage', 1], 'ใช้ผ้าพันแผลฟื้น HP ที่ขาดจริงให้ตัวเองหรือเพื่อน'],
    ['stabilize', 'ประคองแนวหน้า', 1, 'ally', 18_000, 6000, [18, 2, 'bandage', 1], 'ลดแรงโจมตีที่เพื่อนรับในช่วงสั้น เหมาะก่อนรับท่าหนัก'],
    ['cleanse', 'ดูแลการติดเชื้อ', 1, 'ally', 22_000, 0, [20, 2, 'serum1', 1], 'ใช้เซรุ่มดูแลเชื้อและสถานะของผู้รอดชีวิตใกล้ตัว'],
    ['recoveryzone', 'จุดพักรักษา', 3, 'ground', 30_000, 8000, [30, 3, 'bandage', 1], 'พื้นที่รักษามีอายุและปริมาณฟื้นฟูจำกัด ต้องยืนอยู่ในจุด'],
    ['triage', 'คัดกรองฉุกเฉิน', 5, 'ally', 26_000, 0, [28, 3, 'bandage', 1], 'เน้นฟื้นฟูผู้ที่เลือดต่ำ ให้ทีมเลือกช่วยเป้าหมายเร่งด่วน'],
    ['evac', 'พาถอนตัว', 7, 'ally', 32_000, 5000, [35, 4], 'ให้ผู้รับการช่วยเคลื่อนตัวออกจากจุดอันตรายเร็วขึ้น'],
  ],
  engineer: [
    ['decoy', 'เครื่องล่อเสียง', 1, 'ground', 24_000, 7000, [20, 2, 'scrap', 1], 'ใช้เศษวัสดุล่อซอมบี้ทั่วไปจำนวนจำกัดออกจากแนวทีม'],
    ['trap', 'กับดักชะลอ', 1, 'ground', 22_000, 9000, [25, 3, 'scrap', 1], 'วางจุดชะลอที่ศัตรูต้องเดินผ่าน ไม่ขัดท่าที่ออกไปแล้ว'],
    ['barricade', 'แนวกำบังสนาม', 1, 'ground', 30_000, 8000, [30, 4, 'scrap', 2], 'สร้างแนวตั้งรับชั่วคราว มีความทนทานและอายุจำกัด'],
    ['fieldrepair', 'ปรับอุปกรณ์สนาม', 3, 'ally', 26_000, 6000, [25, 3, 'scrap', 1], 'เพิ่มการป้องกันและช่วยคืนความพร้อมในช่วงสั้น'],
    ['pulse', 'สัญญาณสะดุด', 5, 'ground', 28_000, 1000, [35, 5, 'scrap', 1], 'ขัดการเข้าประชิดในวงจำกัด ต้องใช้ใกล้แนวฝูง'],
    ['supplyzone', 'จุดแบ่งเสบียง', 7, 'ground', 32_000, 10_000, [30, 3, 'food', 1], 'วางจุดคืนสมาธิให้ทีม มีปริมาณคืนรวมจำกัดต่อการวาง'],
  ],
  runner: [
    ['dash', 'พุ่งเปลี่ยนตำแหน่ง', 1, 'ground', 16_000, 500, [18, 4], 'เคลื่อนตัวระยะสั้นผ่านเส้นทางเปิด ยังติดสิ่งกีดขวาง'],
    ['disengage', 'ถอนตัวเร็ว', 1, 'self', 25_000, 4500, [20, 3], 'เร่งเคลื่อนตัวเพื่อเปิดระยะ ยังรับดาเมจตามปกติ'],
    ['feint', 'ลวงจังหวะไล่', 1, 'enemy', 20_000, 3500, [18, 2], 'ลดแรงกดดันจากเป้าหมายประชิดเพื่อเปลี่ยนเส้นทาง'],
    ['route', 'เปิดเส้นทางทีม', 3, 'ground', 28_000, 7000, [28, 4], 'พื้นที่เคลื่อนตัวที่เพื่อนใช้ถอนตัวหรือเข้าประจำจุดได้'],
    ['precision', 'ตั้งใจยิงสวน', 5, 'self', 26_000, 6000, [25, 3], 'เตรียมจังหวะโจมตีถัดไปให้แม่นและคุ้มกับการเปลี่ยนมุม'],
    ['smoke', 'แนวควันถอนกำลัง', 7, 'ground', 32_000, 6500, [35, 5, 'scrap', 1], 'พื้นที่พรางแนวเข้าประชิดช่วยแบ่งฝูงและถอนกำลัง'],
  ],
  scavenger: [
    ['salvage', 'แยกของใช้ในสนาม', 1, 'item', 12_000, 1800, [12, 1], 'แยกอุปกรณ์ที่เป็นเจ้าของเพื่อเก็บวัสดุ หรือช่วยค้นจุดงานกู้วิทยุ'],
    ['survey', 'ตรวจเส้นทาง', 1, 'self', 18_000, 8000, [14, 1], 'ตรวจการเข้าประชิดและทำเครื่องหมายพื้นที่ใกล้ตัว'],
    ['fieldkit', 'ชุดพร้อมเดินทาง', 1, 'ally', 22_000, 0, [20, 2, 'food', 1], 'แบ่งอาหารให้ผู้รอดชีวิตที่ยังขาดเสบียง'],
    ['resourcecache', 'จุดเตรียมสัมภาระ', 3, 'ground', 28_000, 10_000, [25, 3, 'scrap', 1], 'ฝากไอเท็มเดิม 1–3 ชิ้นไว้ในจุดแบ่งของ ผู้รับต้องมารับหรือเจ้าของเก็บคืน'],
    ['distribution', 'แบ่งของตามงาน', 5, 'ground', 26_000, 8000, [28, 3, 'food', 1], 'วางเสบียงจำกัดให้เพื่อนกดรับเพื่อฟื้นหิวและเหนื่อย ครั้งเดียวต่อผู้รับ'],
    ['team', 'รวมกำลังชุมชน', 7, 'ground', 32_000, 7000, [35, 4], 'ช่วงเตรียมตัวร่วมกัน ช่วยการเคลื่อนตัวและการตั้งรับใกล้จุดงาน'],
  ],
} as const satisfies Readonly<Record<SurvivorRoleId, readonly SkillRow[]>>;

/**
 * The table is declared `as const satisfies`, so its rows are checked against SkillRow but keep
 * their literal types. With a plain annotation, effects and targets would widen to `string` and
 * `SkillTarget`, and EffectOf and EffectOn could no longer tell skills apart.
 */
type RowOf<Role extends SurvivorRoleId = SurvivorRoleId> = (typeof SKILLS)[Role][number];

/** Effects of a role's skills, or of all. */
export type EffectOf<Role extends SurvivorRoleId = SurvivorRoleId> = RowOf<Role>[0];
/** Effects of skills with such a target. */
export type EffectOn<Target extends SkillTarget> = Extract<
  RowOf,
  readonly [string, string, number, Target, ...unknown[]]
>[0];

/**
 * Changes only the first letter, so 'recoveryzone' becomes 'Recoveryzone' and the skill id
 * 'medicRecoveryzone'.
 */
const capitalised = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1);

/**
 * Builds the definition of one row. The id joins role and effect, so an effect may occur only once
 * within a role, and renaming it changes the id that builds refer to in their slots and ranks.
 */
function define(role: SurvivorRoleId, row: RowOf): RoleSkillDefinition {
  const [effect, name, level, targetKind, cooldownMs, durationMs, [focus, fatigue, itemType, itemCount], description] =
    row;
  // Freezing is shallow, which is why the cost is frozen separately. Spreading an undefined
  // `itemType` adds nothing, so skills without an item have no item keys at all, rather than keys
  // set to undefined.
  return Object.freeze({
    id: role + capitalised(effect),
    role,
    effect,
    name,
    label: name,
    description,
    icon: SURVIVOR_ROLES[role].icon,
    cooldownMs,
    targetKind,
    cost: Object.freeze({ focus, fatigue, ...(itemType && { itemType, itemCount }) }),
    durationMs,
    minMastery: level,
    minCombat: level,
  });
}

/**
 * Must stand above ROLE_DEFAULT_SKILLS, which already calls skillsOf while the module loads.
 */
const all = SURVIVOR_ROLE_IDS.flatMap((role) => SKILLS[role].map((row) => define(role, row)));

/**
 * Keyed by the full id, such as 'hunterMark', not by the effect. With two equal ids the later row
 * would silently win.
 */
export const ROLE_SKILLS: Readonly<Record<string, RoleSkillDefinition>> = Object.freeze(
  Object.fromEntries(all.map((skill) => [skill.id, skill])),
);

/**
 * Keeps the order of the table, on which the default slots rely. In the current table the first
 * three skills of each role have level 1; putting a higher one among them would give new builds a
 * skill that is still locked.
 */
export const skillsOf = (role: SurvivorRoleId): readonly RoleSkillDefinition[] =>
  all.filter((skill) => skill.role === role);

/** Skills in the slots of a new build. */
export const ROLE_DEFAULT_SKILLS: Readonly<Record<SurvivorRoleId, readonly string[]>> = Object.freeze(
  Object.fromEntries(
    SURVIVOR_ROLE_IDS.map((role) => [
      role,
      Object.freeze(
        skillsOf(role)
          .slice(0, 3)
          .map(({ id }) => id),
      ),
    ]),
  ) as Record<SurvivorRoleId, readonly string[]>,
);
