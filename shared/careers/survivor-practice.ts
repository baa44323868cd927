/*
 * Turns what a player achieved into role XP and counter increases, and explains the same rates to
 * players. A receipt goes through practiceAward, which picks a table by the receipt's kind,
 * measures the amount and multiplies it by the role's weight. rolePracticeGuide lists the rates
 * from those tables, and practiceMetricValue reads a counter back within bounds. The module keeps
 * no state: adding an award to a player's record is left to the caller.
 */
import { own } from '../kit/own.ts';
import type { SurvivorRoleId } from '../types/careers.ts';
import { SURVIVOR_ROLE_IDS, validSurvivorRole } from './survivor-roles.ts';

/** XP for one unit of practice, by role. */
type Weights = Readonly<Record<SurvivorRoleId, number>>;
/**
 * The position decides which role a number belongs to, so this order must stay that of
 * SURVIVOR_ROLE_IDS. The names in the tuple are not checked against it.
 */
type Columns = readonly [hunter: number, medic: number, engineer: number, runner: number, scavenger: number];

/**
 * Pairs the i-th number with the i-th role id: [4, 4, 12, 4, 18] gives the engineer 12 and the
 * scavenger 18. Reordering SURVIVOR_ROLES would therefore move XP between roles without a type
 * error.
 */
const weigh = (columns: Columns): Weights =>
  Object.freeze(
    Object.fromEntries(SURVIVOR_ROLE_IDS.map((role, i) => [role, columns[i]!])) as Record<SurvivorRoleId, number>,
  );

export interface PracticeMetric {
  label: string;
  unit: string;
}

const metric = (label: string, unit: string): PracticeMetric => Object.freeze({ label, unit });

/** Counters of a role's practice; `devices` is the sum of the three before it. */
export const ROLE_PRACTICE_METRICS = Object.freeze<Record<string, PracticeMetric>>({
  attackDamage: metric('ทำความเสียหายจริง', 'ดาเมจ'),
  kills: metric('ร่วมกำจัดผู้ติดเชื้อ', 'ตัว'),
  healed: metric('ฟื้น HP ให้เพื่อนจากบาดแผลจริง', 'HP'),
  controls: metric('ขัดท่าง้างสำเร็จ', 'ครั้ง'),
  crafts: metric('คราฟสำเร็จ', 'ครั้ง'),
  fish: metric('ตกปลาได้และเก็บสำเร็จ', 'ครั้ง'),
  visits: metric('สำรวจย่านภายนอกใหม่', 'ย่าน'),
  work: metric('ทำงานกิจกรรมสำเร็จ', 'ครั้ง'),
  radio: metric('ร่วมกู้วิทยุสำเร็จ', 'รอบ'),
  avoided: metric('หลบความเสียหายจริง', 'ดาเมจ'),
  fieldCollect: metric('ค้นอะไหล่ภารกิจสำเร็จ', 'งาน'),
  fieldRepair: metric('ซ่อมหรือปรับระบบภารกิจสำเร็จ', 'งาน'),
  fieldMedicine: metric('รักษาผู้บาดเจ็บภารกิจสำเร็จ', 'งาน'),
  fieldSupply: metric('ส่งเสบียงภารกิจสำเร็จ', 'งาน'),
  fieldSignal: metric('ประสานสัญญาณภารกิจสำเร็จ', 'งาน'),
  fieldPatrol: metric('ตรวจพื้นที่ภารกิจสำเร็จ', 'งาน'),
  fieldDelivery: metric('ส่งของภารกิจสำเร็จ', 'งาน'),
  fieldEscort: metric('เดินคุ้มกันจริงตามช่วงทาง', 'ช่วงทาง'),
  fieldDefend: metric('รักษาแนวป้องกันภารกิจสำเร็จ', 'งาน'),
  fieldDisrupt: metric('หยุดสัญญาณอันตรายภารกิจสำเร็จ', 'งาน'),
  deviceLured: metric('ล่อศัตรูให้ตีเครื่องล่อจริง', 'ครั้ง'),
  deviceSlowed: metric('ชะลอศัตรูด้วยเครื่องมือจริง', 'ตัว'),
  deviceAbsorbed: metric('แนวกำบังรับแรงโจมตีจริง', 'ครั้ง'),
  devices: metric('ผลงานเครื่องมือที่เกิดผลจริง', 'ครั้ง'),
  salvaged: metric('ย่อยอุปกรณ์เป็นวัสดุจริง', 'ชิ้น'),
  cleansed: metric('ลดเชื้อให้เพื่อนจากเชื้อจริง', 'หน่วยเชื้อ'),
  medicalCrafts: metric('คราฟผ้าพันแผล ชุดรักษา หรือเซรุ่มสำเร็จ', 'รอบ'),
  dungeonKills: metric('ร่วมกำจัดศัตรูในดันเจี้ยนที่เข้าร่วมจริง', 'ตัว'),
  dungeonBossKills: metric('ร่วมกำจัดบอสในดันเจี้ยนที่เข้าร่วมจริง', 'ตัว'),
});

/**
 * `metric` is the counter to raise, a key of ROLE_PRACTICE_METRICS, and not the kind under which
 * the entry is stored: `attack` raises `attackDamage`.
 */
export interface PracticeWork {
  metric: string;
  label: string;
  weights: Weights;
}

export interface PracticeEvent extends PracticeWork {
  /** Explains to players what is counted. */
  note: string;
}

/**
 * Object.freeze is shallow; the weights are protected because `weigh` freezes them itself.
 */
const work = (counter: string, label: string, columns: Columns): PracticeWork =>
  Object.freeze({ metric: counter, label, weights: weigh(columns) });
const event = (counter: string, label: string, columns: Columns, note: string): PracticeEvent =>
  Object.freeze({ ...work(counter, label, columns), note });

/** Practice that is measured: how much of it makes a unit, and the most units that one receipt pays. */
const MEASURES = {
  attack: { unit: 100, most: 1 },
  heal: { unit: 25, most: 4 },
  avoid: { unit: 50, most: 2 },
  cleanse: { unit: 15, most: 1 },
} satisfies Record<string, { unit: number; most: number }>;
/**
 * Taken out by name so that the notes for players below quote the same numbers that countDeed
 * uses.
 */
const { attack, heal, avoid, cleanse } = MEASURES;

/** XP for a completed radio mission, the same for every role. */
const RADIO_RUN_XP = { scout: 90, standard: 150, veteran: 240 };

/** Most pieces of gear that one use of the salvage skill takes apart. */
export const MOST_SALVAGED = 3;

/** How long healing a wound from an enemy gives XP. */
export const FRESH_WOUND_MS = 60_000;

/** XP for hunter, medic, engineer, runner and scavenger. */
// prettier-ignore
export const ROLE_PRACTICE_EVENTS = Object.freeze<Record<string, PracticeEvent>>({
  attack: event('attackDamage', 'โจมตีที่ทำดา\u2060เมจจริง', [1.2, 0.65, 0.7, 1, 0.75], `ต่อ ${attack.unit} ดาเมจ · สูงสุด ${attack.most} หน่วยต่อการตี`),
  kill: event('kills', 'ร่วมกำจัดศัตรู', [3, 1.8, 2, 2, 2], 'ต้องร่วมทำดาเมจถึงเกณฑ์กับศัตรูตัวนั้น'),
  heal: event('healed', 'ฟื้น HP ให้เพื่อนจริง', [0.5, 4, 0.8, 0.5, 1], `ต่อ ${heal.unit} HP จากบาดแผล PvE ล่าสุด · สูงสุด ${heal.most} หน่วย · ไม่รวมรักษาตัวเอง`),
  control: event('controls', 'ขัดท่าศัตรูสำเร็จ', [3, 0.8, 2.5, 2, 1], 'ขัดท่าง้าง หรือทำให้ซอมบี้เซจริงจากท่าอาวุธและการตีต่อเนื่อง · ไม่ได้แต้มจากกดสกิลเปล่า'),
  craft: event('crafts', 'คราฟสำเร็จ', [1, 2, 4, 1, 3], 'สูตรจริงของเกม หลังคราฟสำเร็จ'),
  fish: event('fish', 'ตกปลาได้', [0.5, 1, 1, 0.5, 2], 'ปลาที่จับและเก็บสำเร็จจริง'),
  visit: event('visits', 'สำรวจย่านใหม่', [2, 2, 2, 6, 4], 'ครั้งแรกต่อย่านภายนอกของแต่ละอาชีพ'),
  work: event('work', 'ทำงานกิจกรรมสำเร็จ', [1, 2, 4, 2, 5], 'งานทั่วไปที่ได้รับเครดิต · งานวิทยุแยกตามหน้าที่ด้านล่าง'),
  radio: event('radio', 'กู้วิทยุสำเร็จ', [90, 90, 90, 90, 90], `อาชีพที่ใช้อยู่: สำรวจ ${RADIO_RUN_XP.scout} / ปฏิบัติการ ${RADIO_RUN_XP.standard} / เสี่ยงสูง ${RADIO_RUN_XP.veteran} XP · ให้ทันทีเมื่อจบงานและผ่านเกณฑ์`),
  avoid: event('avoided', 'หลบดาเมจจริง', [1, 0.5, 0.5, 2, 1], `ต่อ ${avoid.unit} ดาเมจที่หลบ · สูงสุด ${avoid.most} หน่วย`),
  cleanse: event('cleansed', 'ลดเชื้อให้เพื่อนจริง', [2, 12, 2, 2, 3], `ต่อ ${cleanse.unit} เชื้อที่ลดจริง · สูงสุด ${cleanse.most} หน่วย · เพื่อนต้องยังมีเครดิตบาดแผล PvE ภายใน ${FRESH_WOUND_MS / 1000} วินาที · ไม่รวมตัวเอง`),
  salvage: event('salvaged', 'ย่อยอุปกรณ์สนาม', [4, 4, 12, 4, 18], `ต่ออุปกรณ์เดิมที่ใช้ไปจริง · ครั้งละไม่เกิน ${MOST_SALVAGED} ชิ้น · ได้เครดิตงานทั่วไปอีก 5 EXP ต่อรอบ`),
});

/** XP for one completed task of a radio mission, by the kind of work. */
export const RADIO_WORK_PRACTICE = Object.freeze<Record<string, PracticeWork>>({
  collect: work('fieldCollect', 'ค้นอะไหล่', [3, 4, 8, 6, 18]),
  repair: work('fieldRepair', 'ซ่อมหรือปรับระบบ', [3, 4, 20, 4, 8]),
  medicine: work('fieldMedicine', 'รักษาผู้บาดเจ็บ', [3, 20, 4, 4, 6]),
  supply: work('fieldSupply', 'ส่งเสบียง', [3, 10, 6, 6, 18]),
  signal: work('fieldSignal', 'ประสานสัญญาณ', [4, 4, 12, 18, 6]),
  patrol: work('fieldPatrol', 'ตรวจพื้นที่', [4, 4, 5, 16, 10]),
  delivery: work('fieldDelivery', 'ส่งของ', [4, 6, 6, 20, 14]),
  escort: work('fieldEscort', 'เดินคุ้มกันจริงตามช่วงทาง', [6, 12, 6, 18, 8]),
  defend: work('fieldDefend', 'รักษาแนวป้องกัน', [12, 6, 10, 8, 6]),
  disrupt: work('fieldDisrupt', 'หยุดสัญญาณอันตราย', [12, 6, 10, 8, 6]),
});

/** Effects of engineers' devices on enemies that give XP. */
const DEVICE_EVENTS: Readonly<Record<string, { metric: string; label: string }>> = {
  lure: { metric: 'deviceLured', label: 'เครื่องล่อรับการโจมตี' },
  slow: { metric: 'deviceSlowed', label: 'เครื่องมือชะลอศัตรู' },
  absorb: { metric: 'deviceAbsorbed', label: 'แนวกำบังรับการโจมตี' },
};
/**
 * Device XP depends only on whether the role is engineer, so it needs no table of weights.
 */
const DEVICE_XP = { engineer: 10, others: 2 };

/**
 * Limits a source to some roles. A kind without an entry in ROLE_PRACTICE_ACCESS is open to every
 * valid role.
 */
export interface PracticeAccess {
  roles: readonly SurvivorRoleId[];
  label: string;
}

const access = (role: SurvivorRoleId, label: string): PracticeAccess =>
  Object.freeze({ roles: Object.freeze([role]), label });

/** Sources of XP that only some roles have. */
export const ROLE_PRACTICE_ACCESS = Object.freeze<Record<string, PracticeAccess>>({
  heal: access('medic', 'หมอสนาม · รักษาเพื่อนจากบาดแผลจริง'),
  cleanse: access('medic', 'หมอสนาม · ใช้เซรุ่มดูแลเพื่อน'),
  salvage: access('scavenger', 'นักคุ้ยซากเมือง · ย่อยอุปกรณ์ของตนเอง'),
  work: access('scavenger', 'นักคุ้ยซากเมือง · เครดิตงานย่อยอุปกรณ์ต่อรอบ'),
  device: access('engineer', 'ช่างหนองบอน · เครื่องมือภาคสนาม'),
});

/** Something a player achieved that gives role XP. Only the server creates receipts. */
export interface PracticeReceipt {
  /**
   * A key of ROLE_PRACTICE_EVENTS, or `device`, which is handled apart from that table.
   */
  kind: string;
  /**
   * Needed for attack, heal, avoid, cleanse and salvage; the other kinds count as one and ignore
   * it.
   */
  amount?: number;
  /** The device's effect. */
  effect?: string;
  /** Kind of work of a radio mission's task. */
  pattern?: string;
  /** Tier of the radio mission. */
  tier?: string;
}

/**
 * The award for one receipt. `xp` can be a fraction, and `amount` is in the counter's own unit, so
 * the two needn't move together.
 */
export interface PracticeAward {
  xp: number;
  /** How much is added to the counter. */
  amount: number;
  metric: string;
  /** A second counter that gets the same amount. */
  extraMetric?: string;
  /**
   * The kind, with the detail that set the rate where there is one: `attack`, `work:repair`,
   * `radio:veteran`, `device:slow`.
   */
  source: string;
  label: string;
}

/**
 * Most that one measured receipt adds to its counter. It is separate from the cap on XP, which is
 * usually reached much earlier.
 */
const MOST_COUNTED = 1000;

/**
 * An unknown tier gives 0, which practiceAward takes as a refusal.
 */
export const radioPracticeReward = (tier: unknown): number => own(RADIO_RUN_XP, tier) ?? 0;

/**
 * The empty object stands in for an unknown pattern, so that an unknown pattern and an unknown
 * role both end in 0. `repair` for an engineer gives 20.
 */
export const radioWorkPractice = (pattern: unknown, role: unknown): number =>
  own(own(RADIO_WORK_PRACTICE, pattern)?.weights ?? {}, role) ?? 0;

/** Role XP and counters for one receipt; a malformed receipt gives nothing. */
export function practiceAward(receipt: PracticeReceipt | null | undefined, role: unknown): PracticeAward | undefined {
  // Past this check `role` is a known id, so the lookups `weights[role]` below find a number.
  // ROLE_PRACTICE_ACCESS isn't consulted here: a runner's heal still pays, and a caller that wants
  // the limits has to ask practiceSourceAvailable.
  if (!receipt || !validSurvivorRole(role)) return undefined;
  const { kind, amount, effect, pattern } = receipt;
  // Has to come before the lookup of the deed, as `device` isn't in ROLE_PRACTICE_EVENTS and would
  // be refused there.
  if (kind === 'device') {
    const device = own(DEVICE_EVENTS, effect);
    const xp = role === 'engineer' ? DEVICE_XP.engineer : DEVICE_XP.others;
    // An unknown effect leaves `device` undefined, and that is returned as it is. The spread
    // supplies `metric` and `label`.
    return device && { xp, amount: 1, ...device, source: `device:${effect}` };
  }
  const deed = own(ROLE_PRACTICE_EVENTS, kind);
  if (!deed) return undefined;
  const { metric, label, weights } = deed;

  // Tests whether the field is present, not its value. A receipt with `pattern: undefined` is thus
  // refused as a malformed radio task, and doesn't fall through to the rate for general work.
  if (kind === 'work' && 'pattern' in receipt) {
    const task = own(RADIO_WORK_PRACTICE, pattern);
    return (
      task && {
        xp: task.weights[role],
        amount: 1,
        metric,
        extraMetric: task.metric,
        source: `work:${pattern}`,
        label: `วิทยุ · ${task.label}`,
      }
    );
  }
  // XP comes from the tier here; the weights of 90 in the `radio` event only feed the guide. A
  // missing tier counts as `scout`, while an unknown one gives 0 XP and so no award.
  if (kind === 'radio') {
    const tier = receipt.tier ?? 'scout';
    const xp = radioPracticeReward(tier);
    return xp ? { xp, amount: 1, metric, source: `radio:${tier}`, label } : undefined;
  }

  // XP is paid on the capped units, the counter gets the amount. A medic who heals 60 HP gets 60 /
  // 25 = 2.4 units × 4 = 9.6 XP, and `healed` grows by 60.
  const counted = countDeed(kind, amount);
  return counted && { xp: counted.units * weights[role], amount: counted.amount, metric, source: kind, label };
}

/**
 * Checks an amount and splits it into what is counted and what is paid; undefined means that the
 * receipt is refused.
 */
function countDeed(kind: string, amount: unknown): { amount: number; units: number } | undefined {
  const measure = own(MEASURES, kind);
  // Kinds such as `kill` and `craft` have no measure: one receipt is one deed, whatever its amount
  // says.
  if (!measure && kind !== 'salvage') return { amount: 1, units: 1 };
  // Number.isFinite converts nothing, so '100', NaN and a missing amount all fail here, which
  // makes the cast below sound.
  if (!Number.isFinite(amount) || (amount as number) <= 0) return undefined;
  const done = amount as number;
  // Salvage is counted in whole pieces. More than MOST_SALVAGED is refused outright and not cut
  // down to the limit: 3 pieces pay 3 units, 4 pay nothing.
  if (!measure) return Number.isInteger(done) && done <= MOST_SALVAGED ? { amount: done, units: done } : undefined;
  const kept = Math.min(done, MOST_COUNTED);
  // Healing 150 HP would make 6 units; 4 are paid, and the counter still gets 150.
  return { amount: kept, units: Math.min(measure.most, kept / measure.unit) };
}

/**
 * Takes a kind, not the source of an award: `work:repair` is in neither table and gives false.
 * `device` is named because it has no event of its own.
 */
export const practiceSourceAvailable = (kind: unknown, role: unknown): boolean =>
  validSurvivorRole(role) &&
  (kind === 'device' || own(ROLE_PRACTICE_EVENTS, kind) !== undefined) &&
  (own(ROLE_PRACTICE_ACCESS, kind)?.roles.includes(role) ?? true);

export interface PracticeGuideRow {
  /** The source: a kind of practice, `work:` with a radio pattern, or `device`. */
  metric: string;
  label: string;
  /**
   * XP for one unit as the note defines it, not for one receipt: an attack row shows the rate for
   * 100 damage.
   */
  xp: number;
  note: string;
  access?: string;
}

/** How a role earns XP, from the same tables that pay it. */
export function rolePracticeGuide(role: unknown): PracticeGuideRow[] {
  // An unknown role gets an empty list, so callers needn't check the role first.
  if (!validSurvivorRole(role)) return [];
  const rows = Object.entries(ROLE_PRACTICE_EVENTS)
    .filter(([kind]) => practiceSourceAvailable(kind, role))
    .map(([kind, { label, weights, note }]): PracticeGuideRow => {
      // Spreading undefined adds nothing, so rows of open sources have no `access` key at all.
      const limited = own(ROLE_PRACTICE_ACCESS, kind);
      return { metric: kind, label, xp: weights[role], note, ...(limited && { access: limited.label }) };
    });
  // Not filtered by access: radio tasks are listed for every role, even though the general `work`
  // row is kept for scavengers.
  for (const [pattern, { label, weights }] of Object.entries(RADIO_WORK_PRACTICE))
    rows.push({
      metric: `work:${pattern}`,
      label: `วิทยุ · ${label}`,
      xp: weights[role],
      note: pattern === 'escort' ? 'ต่อช่วงทางที่ร่วมเดินคุ้มกันจริง · จำกัดตามเส้นทางภารกิจ' : 'ต่อจุดงานที่ทำสำเร็จและได้รับเครดิตจริง',
      access: 'ทุกอาชีพ · ต้องเข้าร่วมภารกิจที่มีงานนี้',
    });
  // Access lets only engineers past this check, which is why the row can show the engineer's rate
  // without looking at the role.
  if (practiceSourceAvailable('device', role))
    rows.push({
      metric: 'device',
      label: 'เครื่องมือล่อ / ชะลอ / รับแรงจริง',
      xp: DEVICE_XP.engineer,
      note: 'เกิดผลต่อศัตรูจริง · กับดักหนึ่งเป้าหมาย / เครื่องล่อไม่เกินสามเป้าหมาย / แนวกำบังตามจำนวนครั้งรับแรง',
      access: ROLE_PRACTICE_ACCESS.device!.label,
    });
  return rows;
}

/**
 * Upper bound for a counter that is read, and also for the sum of the devices.
 */
const MOST = 1e9;
/**
 * Derived from the effects, so the counter of a new effect joins the sum by itself.
 */
const DEVICE_METRICS = Object.values(DEVICE_EVENTS).map(({ metric }) => metric);

/** The value of a counter. `devices` is summed up here, as older records count its parts only. */
export function practiceMetricValue(
  metrics: Readonly<Record<string, number>> | null | undefined,
  metric: string,
): number {
  // The recursion is one level deep, as none of the parts is itself called `devices`. Parts are
  // bounded before they are added, so 6e8 + 6e8 gives 1e9. A stored `devices` value is not read.
  if (metric === 'devices')
    return Math.min(
      MOST,
      DEVICE_METRICS.reduce((sum, device) => sum + practiceMetricValue(metrics, device), 0),
    );
  // A missing record, an unknown counter and NaN read as 0, and negative values are raised to 0.
  const value = own(metrics ?? {}, metric);
  return Number.isFinite(value) ? Math.max(0, Math.min(MOST, value!)) : 0;
}
