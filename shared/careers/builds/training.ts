/*
 * Defines the training certificates of each survivor role and measures a player's progress towards
 * them. Each certificate offers several paths, and completing one is enough. The first path counts
 * the whole practice record, while the alternatives count from a baseline stored for that
 * certificate and path. Certificates and paths are built and frozen when the module loads; the
 * progress functions only read the record that they are given. Numbers of certificates run from 1
 * to 7, with different alternatives up to 3 and from 4.
 */
import { ITEMS } from '../../items/rules.ts';
import { own } from '../../kit/own.ts';
import type { RolePractice, SurvivorRoleId } from '../../types/careers.ts';
import { SURVIVOR_ROLE_IDS } from '../survivor-roles.ts';
import { practiceMetricValue } from '../survivor-practice.ts';

export interface TrainingObjective {
  /** Name of a counter in the role's practice record. */
  metric: string;
  /**
   * Reaching exactly this value is enough.
   */
  target: number;
}

/** One way to complete a certificate. */
export interface TrainingPath {
  /**
   * Also the key under which baselines are stored, so it must be unique within a certificate, and
   * renaming it cuts off the baselines already recorded.
   */
  id: 'legacy' | 'radio' | 'world' | 'npc' | 'dungeon' | 'support';
  label: string;
  minCombat: number;
  /** Whether only practice since the path opened counts. For the first path everything does. */
  fresh: boolean;
  description: string;
  /**
   * All of them must be met on this same path; progress on different paths isn't combined.
   */
  objectives: readonly TrainingObjective[];
}

export interface TrainingCertificate {
  id: string;
  role: SurvivorRoleId;
  name: string;
  minMastery: number;
  /** Role XP for completing the certificate. */
  bonusPractice: number;
  /**
   * The same array as that of the first path, for readers that don't deal with paths.
   */
  objectives: readonly TrainingObjective[];
  /**
   * The order matters: completedTrainingPath returns the first path that is complete.
   */
  paths: readonly TrainingPath[];
}

type Targets = Readonly<Record<string, number>>;
/** Targets of the certificates 4 to 7. */
type LaterTargets = Readonly<Record<string, readonly [number, number, number, number]>>;

/**
 * Indexed by certificate number minus 1, like BONUS. Certificate 4 needs mastery 8 and gives 200.
 * An additional certificate needs an entry in both.
 */
const MIN_MASTERY = [1, 3, 5, 8, 12, 16, 19];
const BONUS = [10, 20, 40, 200, 450, 900, 1500];

/** Name, objectives and, for the first three, the name of the first path. */
// prettier-ignore
const CERTIFICATES: Readonly<Record<SurvivorRoleId, readonly (readonly [name: string, targets: Targets, label?: string])[]>> = {
  hunter: [
    ['อ่านท่าฝูง', { kills: 3, controls: 1 }, 'อ่านท่าและต่อสู้'],
    ['สวนแล้วเปิดทาง', { attackDamage: 300, controls: 3 }, 'ทำดาเมจและขัดท่า'],
    ['แนวหน้าที่ไว้ใจได้', { kills: 15, controls: 10 }, 'กำจัดและขัดท่า'],
    ['แนวหน้าประจำจุด', { kills: 40, fieldDefend: 3 }],
    ['หยุดภัยก่อนฝูงมา', { kills: 120, fieldDisrupt: 6, radio: 4 }],
    ['ผู้คุมจังหวะปฏิบัติการ', { attackDamage: 60_000, fieldDefend: 12, radio: 10 }],
    ['บททดสอบสู่ผู้เชี่ยวชาญ', { kills: 600, fieldDisrupt: 25, radio: 20 }],
  ],
  medic: [
    ['ช่วยเพื่อนเตรียมพร้อม', { healed: 70, crafts: 1 }, 'รักษาเพื่อนและเตรียมของ'],
    ['เวชสนามต่อเนื่อง', { healed: 250, work: 3 }, 'รักษาเพื่อนและทำงาน'],
    ['พาคณะกลับบ้าน', { healed: 500, radio: 1 }, 'รักษาเพื่อนและกู้วิทยุ'],
    ['ทีมแพทย์เคลื่อนที่', { fieldMedicine: 5, radio: 2 }],
    ['ส่งต่อผู้บาดเจ็บ', { fieldMedicine: 15, fieldEscort: 5, radio: 5 }],
    ['คุมหน่วยรักษาภาคสนาม', { fieldMedicine: 40, fieldSupply: 15, radio: 12 }],
    ['บททดสอบสู่ผู้เชี่ยวชาญ', { fieldMedicine: 80, fieldEscort: 25, radio: 25 }],
  ],
  engineer: [
    ['เครื่องมือชิ้นแรก', { crafts: 2, controls: 1 }, 'คราฟและขัดท่า'],
    ['ช่างทำงานร่วมกัน', { crafts: 5, work: 5 }, 'คราฟและทำงาน'],
    ['ระบบพร้อมส่งสัญญาณ', { crafts: 10, radio: 2 }, 'คราฟและกู้วิทยุ'],
    ['ช่างระบบภาคสนาม', { fieldRepair: 5, crafts: 8 }],
    ['ระบบสื่อสารพร้อมใช้', { fieldRepair: 15, fieldSignal: 5, radio: 5 }],
    ['ประคองระบบแนวหน้า', { fieldRepair: 40, fieldDefend: 15, radio: 12 }],
    ['บททดสอบสู่ผู้เชี่ยวชาญ', { fieldRepair: 80, fieldSignal: 30, radio: 25 }],
  ],
  runner: [
    ['รู้ทางกลับ', { visits: 2, kills: 3 }, 'สำรวจและต่อสู้'],
    ['เปิดทางหลายย่าน', { visits: 4, kills: 10 }, 'สำรวจและต่อสู้'],
    ['ผู้นำคณะรอดกลับ', { visits: 8, radio: 2 }, 'สำรวจและกู้วิทยุ'],
    ['ตรวจเส้นทางส่งของ', { fieldPatrol: 5, fieldDelivery: 3 }],
    ['ผู้นำทางช่วยชีวิต', { fieldEscort: 12, fieldSignal: 8, radio: 5 }],
    ['คุมเส้นทางส่งต่อ', { fieldDelivery: 30, fieldPatrol: 20, radio: 12 }],
    ['บททดสอบสู่ผู้เชี่ยวชาญ', { fieldEscort: 40, fieldPatrol: 50, radio: 25 }],
  ],
  scavenger: [
    ['เตรียมเสบียง', { fish: 3, crafts: 1 }, 'ตกปลาและคราฟ'],
    ['ค้นและประกอบ', { work: 5, visits: 3 }, 'ทำงานและสำรวจ'],
    ['ของทุกชิ้นมีเป้าหมาย', { crafts: 10, radio: 1 }, 'คราฟและกู้วิทยุ'],
    ['ค้นของเพื่อคณะ', { fieldCollect: 8, fieldSupply: 4 }],
    ['เสบียงทุกชิ้นถึงมือ', { fieldCollect: 25, fieldDelivery: 10, radio: 5 }],
    ['วางเสบียงหลายแนว', { fieldCollect: 60, fieldSupply: 25, radio: 12 }],
    ['บททดสอบสู่ผู้เชี่ยวชาญ', { fieldCollect: 120, fieldSupply: 50, radio: 25 }],
  ],
};

const ANY = 'ทำผลงานจริงขณะใช้อาชีพนี้ · เลือกทำเพียงหนึ่งเส้นทาง';
/**
 * Added by freshPath to each description. The exception for exploration that it mentions is made
 * in trainingObjectiveProgress, so the two have to change together.
 */
const FRESH = ' · นับผลงานอาชีพหลังเปิดเส้นทางนี้ ส่วนการสำรวจใช้ประวัติจริงเดิม';
const SUPPLIES = 'เตรียมเวชภัณฑ์และสำรวจ · เล่นคนเดียว';

/**
 * Totals over the whole history and not additional visits, since this metric ignores baselines. A
 * player with 7 visits meets the step for certificate 5 at once.
 */
const VISITS = [4, 7, 10, 14] as const;

// prettier-ignore
const CITY: Readonly<Record<SurvivorRoleId, LaterTargets>> = {
  hunter: { kills: [60, 180, 420, 800], controls: [8, 24, 60, 100], visits: VISITS },
  medic: { medicalCrafts: [40, 100, 200, 350], visits: VISITS },
  engineer: { devices: [15, 45, 100, 180], crafts: [10, 30, 70, 120], visits: VISITS },
  runner: { avoided: [150, 500, 1200, 2500], kills: [20, 60, 150, 300], visits: VISITS },
  scavenger: { salvaged: [10, 30, 65, 120], fish: [10, 30, 70, 120], visits: VISITS },
};

/**
 * Common to all roles; laterAlternatives adds the role's own duty from DUNGEON_DUTY. For a
 * hunter's certificate 4 that makes 24 kills, 1 boss kill and 3 controls. A metric named in both
 * tables would take the value of the duty.
 */
const DUNGEON: LaterTargets = { dungeonKills: [24, 80, 200, 400], dungeonBossKills: [1, 3, 6, 10] };
const DUNGEON_DUTY: Readonly<Record<SurvivorRoleId, LaterTargets>> = {
  hunter: { controls: [3, 10, 24, 45] },
  medic: { medicalCrafts: [10, 25, 60, 100] },
  engineer: { devices: [8, 24, 55, 100] },
  runner: { avoided: [100, 300, 800, 1500] },
  scavenger: { salvaged: [5, 15, 35, 70] },
};

const SUPPORT: LaterTargets = { healed: [500, 1800, 4500, 9000], visits: VISITS };

/**
 * Turns a table entry into a frozen list, in the order in which the metrics are written.
 */
const objectivesOf = (targets: Targets): readonly TrainingObjective[] =>
  Object.freeze(Object.entries(targets).map(([metric, target]) => Object.freeze({ metric, target })));

/**
 * Picks one column of the table, valid only for numbers 4 to 7. For certificate 5 the index is 1,
 * so a hunter's city kills [60, 180, 420, 800] give 180.
 */
const laterObjectives = (targets: LaterTargets, number: number): Targets =>
  Object.fromEntries(Object.entries(targets).map(([metric, steps]) => [metric, steps[number - 4]!]));

/**
 * Makes a path that counts only from its baseline. Callers that leave out the last arguments get
 * the general description and combat level 1.
 */
const freshPath = (
  id: TrainingPath['id'],
  label: string,
  targets: Targets,
  description: string = ANY,
  minCombat = 1,
): TrainingPath =>
  Object.freeze({
    id,
    label,
    minCombat,
    fresh: true,
    description: description + FRESH,
    objectives: objectivesOf(targets),
  });

// prettier-ignore
const MEDIC_SUPPLIES: readonly Targets[] = [
  { medicalCrafts: 3, visits: 1 }, { medicalCrafts: 10, visits: 2 }, { medicalCrafts: 20, visits: 4 },
];
// prettier-ignore
const MEDIC_PATIENTS: readonly Targets[] = [
  { fieldMedicine: 2, crafts: 1 }, { fieldMedicine: 6, work: 3 }, { fieldMedicine: 12, fieldEscort: 2 },
];

/** Other paths for roles whose first certificates need other players or a radio mission. */
function earlyAlternatives(role: SurvivorRoleId, number: number): TrainingPath[] {
  // Medics have two alternatives for each of the first three certificates. The supply tables have
  // three rows, so the number must be from 1 to 3.
  if (role === 'medic')
    return [
      freshPath(
        'world',
        SUPPLIES,
        MEDIC_SUPPLIES[number - 1]!,
        'คราฟผ้าพันแผล ชุดรักษา หรือเซรุ่มจากวัตถุดิบจริงกับเภสัชก้องที่ร้านยา · เริ่มได้ที่ต่อสู้ Lv.1 · ซื้อหรือย้ายของไม่นับ',
      ),
      freshPath(
        'npc',
        'รักษาผู้บาดเจ็บในภารกิจ · เล่นคนเดียว',
        MEDIC_PATIENTS[number - 1]!,
        'เลือกภารกิจรักษาหรือเคลื่อนย้ายผู้บาดเจ็บที่โรงพยาบาล · ใช้ของและทำงานสำเร็จจริง',
        3,
      ),
    ];
  // Roles other than medic get an alternative only for certificate 3, and the hunter gets none, as
  // its first three certificates need no radio work.
  if (number !== 3) return [];
  if (role === 'engineer') return [freshPath('world', 'เครื่องมือและงานช่างในเมือง', { crafts: 15, devices: 6, visits: 3 })];
  if (role === 'runner') return [freshPath('world', 'สำรวจและหลบภัยในเมือง', { visits: 8, avoided: 150, kills: 15 })];
  if (role === 'scavenger') return [freshPath('world', 'จัดของใช้จากซากเมือง', { crafts: 10, salvaged: 5, visits: 3 })];
  return [];
}

/**
 * City and dungeon paths for each role, to which medics add a third for healing companions. Only
 * the dungeon path asks for more than combat level 1, namely 8.
 */
function laterAlternatives(role: SurvivorRoleId, number: number): TrainingPath[] {
  const medic = role === 'medic';
  const paths = [
    freshPath(
      'world',
      medic ? SUPPLIES : 'งานอาชีพในเมือง · เล่นคนเดียว',
      laterObjectives(CITY[role], number),
      medic ? 'นับรอบคราฟเวชภัณฑ์ที่สำเร็จจริงและพื้นที่ใหม่ · ซื้อหรือส่งต่อยาไม่นับ' : 'นับผลงานอาชีพจริงและพื้นที่ภายนอกใหม่ · ไม่ต้องรับหรือจบวิทยุ',
    ),
    freshPath(
      'dungeon',
      'ร่วมสู้ในดันเจี้ยน',
      laterObjectives({ ...DUNGEON, ...DUNGEON_DUTY[role] }, number),
      'เข้าดันเจี้ยนจริงและร่วมทำดาเมจแต่ละเป้าหมายถึงเกณฑ์ · ไม่รวมศัตรูทดสอบและการยืนรอรับส่วนแบ่ง',
      8,
    ),
  ];
  if (medic)
    paths.push(
      freshPath(
        'support',
        'แพทย์ในคณะ',
        laterObjectives(SUPPORT, number),
        'ฟื้น HP ให้เพื่อนจากบาดแผล PvE ที่มีเครดิตจริง · ไม่นับรักษาตัวเองหรือบาดแผลที่จัดฉาก',
      ),
    );
  return paths;
}

/** All paths to a role's certificate with this number, its own objectives first. */
export function pathsFor(role: SurvivorRoleId, number: number): readonly TrainingPath[] {
  // The number starts at 1. One outside the table fails here, as there is no row to take apart.
  const [, targets, label] = CERTIFICATES[role][number - 1]!;
  // The label decides the id: rows 1 to 3 have one and become 'legacy', the later rows have none
  // and become 'radio'. Adding a label to a later row would also change its id.
  const first = Object.freeze<TrainingPath>({
    id: label ? 'legacy' : 'radio',
    label: label ?? 'ปฏิบัติการวิทยุ',
    minCombat: 1,
    fresh: false,
    description: ANY,
    objectives: objectivesOf(targets),
  });
  // Builds new objects on each call, so compare paths by id and not by identity.
  return Object.freeze([first, ...(number < 4 ? earlyAlternatives : laterAlternatives)(role, number)]);
}

/**
 * Built while the module loads, so the tables and constants that pathsFor uses must stand above
 * it.
 */
export const ROLE_TRAINING: Readonly<Record<SurvivorRoleId, readonly TrainingCertificate[]>> = Object.freeze(
  Object.fromEntries(
    SURVIVOR_ROLE_IDS.map((role) => [
      role,
      Object.freeze(
        CERTIFICATES[role].map(([name], i): TrainingCertificate => {
          // The index starts at 0 and certificate numbers at 1. The number also goes into the id,
          // so reordering rows would attach existing ids to other certificates.
          const paths = pathsFor(role, i + 1);
          return Object.freeze({
            id: `${role}-training-${i + 1}`,
            role,
            name,
            minMastery: MIN_MASTERY[i]!,
            bonusPractice: BONUS[i]!,
            objectives: paths[0]!.objectives,
            paths,
          });
        }),
      ),
    ]),
  ) as Record<SurvivorRoleId, readonly TrainingCertificate[]>,
);

type Practice = Pick<RolePractice, 'metrics' | 'trainingBaselines'> | null | undefined;

/**
 * Gives the count that applies to one objective on one path. It isn't capped at the target, so a
 * display has to limit it itself.
 */
export function trainingObjectiveProgress(
  record: Practice,
  certificate: Pick<TrainingCertificate, 'id'>,
  path: Pick<TrainingPath, 'id' | 'fresh'>,
  { metric }: Pick<TrainingObjective, 'metric'>,
): number {
  const total = practiceMetricValue(record?.metrics, metric);
  // Visited districts always count: a player who has been everywhere could visit no new one.
  if (!path.fresh || metric === 'visits') return total;
  // The baseline is the counter's value when the path opened. With a baseline of 40 and a total of
  // 55 the progress is 15.
  const baseline = record?.trainingBaselines?.[certificate.id]?.[path.id]?.[metric];
  // Without a recorded baseline a fresh path shows 0, so older practice is never credited by
  // mistake. The lower bound keeps progress from going negative if the counter is below its
  // baseline.
  return Number.isFinite(baseline) ? Math.max(0, total - baseline!) : 0;
}

/**
 * Returns the first path whose combat level and objectives are all met, or undefined. The
 * certificate's `minMastery` isn't checked here, so callers have to do that.
 */
export function completedTrainingPath(
  certificate: Pick<TrainingCertificate, 'id' | 'objectives'> & Partial<TrainingCertificate>,
  record: Practice,
  combatLevel = 1,
): TrainingPath | undefined {
  // A certificate passed with objectives alone is treated as a single path that counts the whole
  // record, like the first path of the early certificates.
  const {
    objectives,
    paths = [{ id: 'legacy', label: '', minCombat: 1, fresh: false, description: ANY, objectives }],
  } = certificate;
  // A path without objectives would count as complete, because `every` is true for an empty list.
  return paths.find(
    (path) =>
      path.minCombat <= combatLevel &&
      path.objectives.every(
        (objective) => trainingObjectiveProgress(record, certificate, path, objective) >= objective.target,
      ),
  );
}

/** Whether crafting this item counts as medical supplies. */
export function medicalPracticeOutput(output: unknown): boolean {
  // An unknown item gives an empty object and therefore false. A value of 0 for both fields
  // doesn't count either.
  const { heal, infection } = own(ITEMS, output) ?? {};
  return !!(heal || infection);
}
