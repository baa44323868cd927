import type { SurvivorRoleId } from '../../types/careers.ts';
import { SURVIVOR_ROLES, SURVIVOR_ROLE_IDS } from '../survivor-roles.ts';

/** Whom or what a skill is used on. */
export type SkillTarget = 'enemy' | 'ally' | 'self' | 'ground' | 'item';

export interface SkillCost {
  focus: number;
  fatigue: number;
  itemType?: string;
  itemCount?: number;
}

export interface RoleSkillDefinition {
  id: string;
  role: SurvivorRoleId;
  /** Name of the effect, for the server's action and the page's drawing. */
  effect: string;
  name: string;
  label: string;
  description: string;
  icon: string;
  cooldownMs: number;
  targetKind: SkillTarget;
  cost: Readonly<SkillCost>;
  /** How long the effect lasts; 0 if it is immediate. */
  durationMs: number;
  minMastery: number;
  minCombat: number;
}

/** Effect, name, target, cooldown, duration, cost (focus, fatigue and what it uses up), description. */
type SkillRow = readonly [
  effect: string,
  name: string,
  target: SkillTarget,
  cooldownMs: number,
  durationMs: number,
  cost: readonly [focus: number, fatigue: number, itemType?: string, itemCount?: number],
  description: string,
];

// prettier-ignore
const SKILLS: Readonly<Record<SurvivorRoleId, readonly SkillRow[]>> = {
  hunter: [
    ['interrupt', 'ขัดท่าง้าง', 'enemy', 16_000, 650, [18, 4], 'ขัดท่าง้างประชิดที่อ่านออก เปิดจังหวะสวน'],
    ['mark', 'อ่านจุดอ่อน', 'enemy', 18_000, 6500, [12, 2], 'ทำเครื่องหมายเป้าหมายหนึ่งตัวเพื่อเลือกโฟกัสร่วมกัน'],
    ['cleave', 'กวาดเปิดทาง', 'enemy', 22_000, 0, [24, 7], 'ฟันศัตรูใกล้ตัวในวงจำกัด เสี่ยงเหนื่อยเมื่อเข้าในฝูง'],
    ['guardbreak', 'กระแทกแนวป้องกัน', 'enemy', 26_000, 5500, [28, 5], 'ลดการป้องกันเป้าหมายชั่วคราวเพื่อให้ทีมโจมตีต่อ'],
    ['brace', 'ตั้งรับสวนกลับ', 'self', 28_000, 4500, [25, 3], 'รับแรงโจมตีได้ดีขึ้นโดยแลกกับความเร็วระหว่างตั้งรับ'],
    ['execute', 'ปิดการต่อสู้', 'enemy', 30_000, 0, [35, 6], 'จู่โจมเป้าหมาย HP ต่ำ มีผลต่อบอสตามเพดานที่กำหนด'],
  ],
  medic: [
    ['heal', 'ปฐมพยาบาล', 'ally', 10_000, 0, [12, 1, 'bandage', 1], 'ใช้ผ้าพันแผลฟื้น HP ที่ขาดจริงให้ตัวเองหรือเพื่อน'],
    ['stabilize', 'ประคองแนวหน้า', 'ally', 18_000, 6000, [18, 2, 'bandage', 1], 'ลดแรงโจมตีที่เพื่อนรับในช่วงสั้น เหมาะก่อนรับท่าหนัก'],
    ['cleanse', 'ดูแลการติดเชื้อ', 'ally', 22_000, 0, [20, 2, 'serum1', 1], 'ใช้เซรุ่มดูแลเชื้อและสถานะของผู้รอดชีวิตใกล้ตัว'],
    ['recoveryzone', 'จุดพักรักษา', 'ground', 30_000, 8000, [30, 3, 'bandage', 1], 'พื้นที่รักษามีอายุและปริมาณฟื้นฟูจำกัด ต้องยืนอยู่ในจุด'],
    ['triage', 'คัดกรองฉุกเฉิน', 'ally', 26_000, 0, [28, 3, 'bandage', 1], 'เน้นฟื้นฟูผู้ที่เลือดต่ำ ให้ทีมเลือกช่วยเป้าหมายเร่งด่วน'],
    ['evac', 'พาถอนตัว', 'ally', 32_000, 5000, [35, 4], 'ให้ผู้รับการช่วยเคลื่อนตัวออกจากจุดอันตรายเร็วขึ้น'],
  ],
  engineer: [
    ['decoy', 'เครื่องล่อเสียง', 'ground', 24_000, 7000, [20, 2, 'scrap', 1], 'ใช้เศษวัสดุล่อซอมบี้ทั่วไปจำนวนจำกัดออกจากแนวทีม'],
    ['trap', 'กับดักชะลอ', 'ground', 22_000, 9000, [25, 3, 'scrap', 1], 'วางจุดชะลอที่ศัตรูต้องเดินผ่าน ไม่ขัดท่าที่ออกไปแล้ว'],
    ['barricade', 'แนวกำบังสนาม', 'ground', 30_000, 8000, [30, 4, 'scrap', 2], 'สร้างแนวตั้งรับชั่วคราว มีความทนทานและอายุจำกัด'],
    ['fieldrepair', 'ปรับอุปกรณ์สนาม', 'ally', 26_000, 6000, [25, 3, 'scrap', 1], 'เพิ่มการป้องกันและช่วยคืนความพร้อมในช่วงสั้น'],
    ['pulse', 'สัญญาณสะดุด', 'ground', 28_000, 1000, [35, 5, 'scrap', 1], 'ขัดการเข้าประชิดในวงจำกัด ต้องใช้ใกล้แนวฝูง'],
    ['supplyzone', 'จุดแบ่งเสบียง', 'ground', 32_000, 10_000, [30, 3, 'food', 1], 'วางจุดคืนสมาธิให้ทีม มีปริมาณคืนรวมจำกัดต่อการวาง'],
  ],
  runner: [
    ['dash', 'พุ่งเปลี่ยนตำแหน่ง', 'ground', 16_000, 500, [18, 4], 'เคลื่อนตัวระยะสั้นผ่านเส้นทางเปิด ยังติดสิ่งกีดขวาง'],
    ['disengage', 'ถอนตัวเร็ว', 'self', 25_000, 4500, [20, 3], 'เร่งเคลื่อนตัวเพื่อเปิดระยะ ยังรับดาเมจตามปกติ'],
    ['feint', 'ลวงจังหวะไล่', 'enemy', 20_000, 3500, [18, 2], 'ลดแรงกดดันจากเป้าหมายประชิดเพื่อเปลี่ยนเส้นทาง'],
    ['route', 'เปิดเส้นทางทีม', 'ground', 28_000, 7000, [28, 4], 'พื้นที่เคลื่อนตัวที่เพื่อนใช้ถอนตัวหรือเข้าประจำจุดได้'],
    ['precision', 'ตั้งใจยิงสวน', 'self', 26_000, 6000, [25, 3], 'เตรียมจังหวะโจมตีถัดไปให้แม่นและคุ้มกับการเปลี่ยนมุม'],
    ['smoke', 'แนวควันถอนกำลัง', 'ground', 32_000, 6500, [35, 5, 'scrap', 1], 'พื้นที่พรางแนวเข้าประชิดช่วยแบ่งฝูงและถอนกำลัง'],
  ],
  scavenger: [
    ['salvage', 'แยกของใช้ในสนาม', 'item', 12_000, 1800, [12, 1], 'แยกอุปกรณ์ที่เป็นเจ้าของเพื่อเก็บวัสดุ หรือช่วยค้นจุดงานกู้วิทยุ'],
    ['survey', 'ตรวจเส้นทาง', 'self', 18_000, 8000, [14, 1], 'ตรวจการเข้าประชิดและทำเครื่องหมายพื้นที่ใกล้ตัว'],
    ['fieldkit', 'ชุดพร้อมเดินทาง', 'ally', 22_000, 0, [20, 2, 'food', 1], 'แบ่งอาหารให้ผู้รอดชีวิตที่ยังขาดเสบียง'],
    ['resourcecache', 'จุดเตรียมสัมภาระ', 'ground', 28_000, 10_000, [25, 3, 'scrap', 1], 'ฝากไอเท็มเดิม 1–3 ชิ้นไว้ในจุดแบ่งของ ผู้รับต้องมารับหรือเจ้าของเก็บคืน'],
    ['distribution', 'แบ่งของตามงาน', 'ground', 26_000, 8000, [28, 3, 'food', 1], 'วางเสบียงจำกัดให้เพื่อนกดรับเพื่อฟื้นหิวและเหนื่อย ครั้งเดียวต่อผู้รับ'],
    ['team', 'รวมกำลังชุมชน', 'ground', 32_000, 7000, [35, 4], 'ช่วงเตรียมตัวร่วมกัน ช่วยการเคลื่อนตัวและการตั้งรับใกล้จุดงาน'],
  ],
};

/** Mastery and combat level that unlock each of a role's skills. */
const GATES = [1, 1, 1, 3, 5, 7];

const capitalised = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1);

function define(role: SurvivorRoleId, row: SkillRow, place: number): RoleSkillDefinition {
  const [effect, name, targetKind, cooldownMs, durationMs, [focus, fatigue, itemType, itemCount], description] = row;
  const level = GATES[place]!;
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

const all = SURVIVOR_ROLE_IDS.flatMap((role) => SKILLS[role].map((row, place) => define(role, row, place)));

export const ROLE_SKILLS: Readonly<Record<string, RoleSkillDefinition>> = Object.freeze(
  Object.fromEntries(all.map((skill) => [skill.id, skill])),
);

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
