/*
 * Defines a campaign in which all players work towards one shared goal: its targets and times, the
 * shape of its state, and the story told around it. A new state starts in "waiting", and
 * cranePhaseReady compares its counters with the targets to tell whether the phase may end.
 * Nothing here moves the state on; that is up to the caller. For players the state is reduced to a
 * view that leaves out the server's bookkeeping.
 */
import { EXPANSION_CITY_NAME, EXPANSION_MAP_NAMES } from './expansion-route-layout.ts';

/**
 * Times below are in milliseconds. The open period of 30 days comes to 2,592,000,000, which is
 * more than one setTimeout can hold, so its end has to be found by comparing times.
 */
const MINUTE = 60_000;

/** All players lift the fallen containers together. */
export const CRANE_CAMPAIGN = Object.freeze({
  id: 'port-crane-restoration-v1',
  /** Shown to players as a goal; nothing happens when it is over. */
  targetDays: 2,
  minimumEntryLevel: 10,
  securePoints: 1800,
  defendPoints: 100,
  workUnits: 10,
  workMs: MINUTE,
  maxWorkers: 5,
  waveCount: 1,
  waveIntervalMs: 5 * MINUTE,
  waveSize: 100,
  liftMs: 5 * MINUTE,
  openMs: 30 * 24 * 60 * MINUTE,
  closeMs: 16_000,
  materials: { scrap: 5000, rope: 800, cloth: 1200, alcohol: 350, food: 400 },
});

export type CranePhase =
  'waiting' | 'secure' | 'supplies' | 'repair' | 'defend' | 'lifting' | 'open' | 'closing' | 'closed';

/**
 * The same names as in CranePhase, in the order of the campaign. The type doesn't enforce that the
 * list is complete, so a new phase has to be added to both.
 */
export const CRANE_PHASES = Object.freeze<readonly CranePhase[]>([
  'waiting',
  'secure',
  'supplies',
  'repair',
  'defend',
  'lifting',
  'open',
  'closing',
  'closed',
]);

export interface CraneNotice {
  id: string;
  /** "warning" sounds an alarm. */
  kind: string;
  text: string;
  createdAt: number;
  /**
   * From this moment on the notice is no longer shown; cranePublicView requires a time later than
   * now.
   */
  expiresAt: number;
}

/**
 * Fields that the server's record and the players' view have in common. The optional times are
 * unset in a new campaign.
 */
interface CraneProgress {
  id: string;
  phase: CranePhase;
  /** Rises with every change that players should see. */
  revision: number;
  startedAt?: number;
  /**
   * Points towards securePoints, 1800 in all.
   */
  secure: number;
  defend: number;
  /**
   * Finished units of repair, measured against workUnits.
   */
  work: number;
  waves: number;
  /**
   * Units given so far, by material type. A type that nobody has given is absent and counts as 0.
   */
  donated: Record<string, number>;
  liftStartedAt?: number;
  openedAt?: number;
  closesAt?: number;
  closeStartedAt?: number;
  closedAt?: number;
}

/** The server's record of the campaign. */
export interface CraneCampaignState extends CraneProgress {
  version: 1;
  /** When each player's current work at the crane is done, by player id. */
  workers: Record<string, number>;
  /**
   * Its length is compared with waveSize, so the "defend" phase needs 100 ids here.
   */
  defenseWaveIds?: string[];
  nextWaveAt?: number;
  notices: CraneNotice[];
}

/** The part that every snapshot contains. */
export interface CraneCampaignView extends CraneProgress {
  /**
   * The time at which the view was made, which lets a client measure the other times against the
   * server's clock.
   */
  serverTime: number;
  targetDays: number;
  /**
   * A number here, while the server's record has a map with player ids.
   */
  workers: number;
  liftMs: number;
  closeMs: number;
  notice?: CraneNotice;
  /** Only while the player works at the crane: when that work is done. */
  workUntil?: number;
}

/**
 * Returns fresh objects on every call, so two campaigns never share their donations, workers or
 * notices.
 */
export const newCraneCampaign = (): CraneCampaignState => ({
  version: 1,
  id: CRANE_CAMPAIGN.id,
  phase: 'waiting',
  revision: 0,
  secure: 0,
  defend: 0,
  work: 0,
  donated: {},
  workers: {},
  waves: 0,
  notices: [],
});

/** Whether the work of the current phase is done; false for phases that only take time. */
export function cranePhaseReady(state: CraneCampaignState): boolean {
  switch (state.phase) {
    case 'secure':
      return state.secure >= CRANE_CAMPAIGN.securePoints;
    case 'supplies':
      // Each material has to reach its own target: 6000 scrap don't make up for 799 rope when 800
      // are needed.
      return Object.entries(CRANE_CAMPAIGN.materials).every(([type, count]) => (state.donated[type] ?? 0) >= count);
    case 'repair':
      return state.work >= CRANE_CAMPAIGN.workUnits;
    case 'defend':
      // The wave must be both full and counted; 100 ids with no wave counted aren't enough.
      return (state.defenseWaveIds?.length ?? 0) >= CRANE_CAMPAIGN.waveSize && state.waves >= CRANE_CAMPAIGN.waveCount;
    default:
      return false;
  }
}

export function cranePublicView(
  state: CraneCampaignState | null | undefined,
  now: number,
): CraneCampaignView | undefined {
  // Without a campaign there is no view, and callers have to expect undefined.
  if (!state) return undefined;
  // Fields are listed one by one so that player ids, wave ids and the time of the next wave stay
  // on the server. A new field of CraneProgress that is optional must be added here by hand, as
  // the compiler won't ask for it. The notice is the last in the list that hasn't expired, so
  // newer ones belong at the end.
  return {
    serverTime: now,
    id: state.id,
    phase: state.phase,
    revision: state.revision,
    startedAt: state.startedAt,
    secure: state.secure,
    defend: state.defend,
    work: state.work,
    waves: state.waves,
    liftStartedAt: state.liftStartedAt,
    openedAt: state.openedAt,
    closesAt: state.closesAt,
    closeStartedAt: state.closeStartedAt,
    closedAt: state.closedAt,
    targetDays: CRANE_CAMPAIGN.targetDays,
    donated: { ...state.donated },
    workers: Object.keys(state.workers).length,
    liftMs: CRANE_CAMPAIGN.liftMs,
    closeMs: CRANE_CAMPAIGN.closeMs,
    notice: state.notices.findLast(({ expiresAt }) => expiresAt > now),
  };
}

/**
 * Two texts for one place; which of them is shown depends on what the player has found there.
 */
export interface DistrictStory {
  mapId: string;
  name: string;
  /** Text before the player has found anything there. */
  before: string;
  /** Text afterwards, which leads to the next place. */
  after: string;
}

/** The hub city isn't a single map, so it is shown by its own name. */
const district = (mapId: string, before: string, after: string): DistrictStory => ({
  mapId,
  name: EXPANSION_MAP_NAMES[mapId] ?? EXPANSION_CITY_NAME,
  before,
  after,
});

/**
 * The districts stand in the order of the story, as each "after" text points to the next entry.
 * Moving one breaks that trail. The required level is filled in from the campaign, so text and
 * rule can't drift apart.
 */
export const CRANE_NARRATIVE = Object.freeze({
  before: [
    'ยามเดช: มีคนหย่อนตู้ที่ขังผู้ติดเชื้อไว้ลงมากลางถนน พอตู้แตก พวกมันก็รื้อเครนจนท่อไฮดรอลิกกับสายไฟขาดหมด',
    'ช่างพราว: ฉันซ่อมคนเดียวไม่ไหว ต้องช่วยกันทั้งเมือง เคลียร์ลานท่าเรือ ขนวัสดุมาให้ ซ่อมเครน แล้วกันพวกมันไว้จนกว่าจะเสร็จ',
  ],
  after: [
    'ช่างพราว: เครนยกได้แล้ว ตู้สุดท้ายเพิ่งพ้นถนน ฟังเสียงมันสิ เหมือนท่าเรือกลับมาหายใจ',
    `ยามเดช: ด่านเปิดแล้ว ใครเลเวลต่อสู้ถึง Lv.${CRANE_CAMPAIGN.minimumEntryLevel} ผ่านได้เลย ไปเป็นกลุ่มล่ะ ข้างหน้าไม่มีใครเฝ้าให้`,
  ],
  districts: [
    district(
      'latkrabang',
      'ขบวนผู้รอดชีวิตขาดการติดต่อที่ลานคลองสาน ช่วยหาบัญชีขนส่งให้เจอว่าตู้ผู้ติดเชื้อใบนั้นมาจากไหน',
      'บัญชีขนส่งระบุต้นทางของตู้ไว้ชัด: ห้องแล็บข้างหอพักธนบุรี',
    ),
    district(
      'bangkhen',
      'ไฟห้องแล็บที่หอพักธนบุรียังเปิดอยู่ทั้งที่ไม่มีใครเดินออกมา ช่วยเอาบันทึกการทดลองกลับมาให้ได้',
      'บันทึกหน้าสุดท้ายเขียนว่าตัวอย่างทั้งหมดถูกย้ายไปซ่อนที่อู่ธนบุรี',
    ),
    district(
      'donmueang',
      'อู่ธนบุรีเคยส่งสัญญาณขอความช่วยเหลือทุกคืนจนเงียบไปเมื่อวาน ช่วยหาเครื่องส่งของพวกเขา',
      'เทปในเครื่องส่งบันทึกเสียงนัดรับของไว้ ที่ท่าเรือหลังตลาดบางกอกน้อย',
    ),
    district(
      'rangsit',
      'เรือรับของยังผูกอยู่ริมคลองหลังตลาดบางกอกน้อย ช่วยสืบว่าใครเป็นเจ้าของก่อนที่เขาจะกลับมา',
      'ใบส่งของบนเรือประทับตราโรงงานบางพลัด และสั่งน้ำยาแบบเดียวกันทุกสัปดาห์',
    ),
    district(
      'pathumthani',
      'ปล่องโรงงานบางพลัดยังมีควัน ช่วยหาสูตรน้ำยาก่อนที่จะมีใครเดินเครื่องอีกรอบ',
      'น้ำยานั้นไม่ได้สร้างเชื้อแต่ชะลอมัน และคนที่ถือสูตรหนีขึ้นไปบนตึกบางพลัด',
    ),
    district(
      'nonthaburi',
      'มีคนเปิดไฟกะพริบจากยอดตึกบางพลัดทุกคืน ช่วยเคลียร์ทางขึ้นไปดูว่าเขาต้องการบอกอะไร',
      'ไฟนั้นไม่ได้ขอความช่วยเหลือ แต่ชี้ทางไปที่พักพิงที่ยังมีไฟฟ้า: เมืองบางพลัด',
    ),
    district(
      'bangphlat-haven',
      'ประตูเมืองบางพลัดยังเปิดรับทุกคน ช่วยถามคนข้างในว่าผู้ถือสูตรน้ำยาผ่านมาทางนี้หรือไม่',
      'เขาพักที่นี่คืนเดียว แล้วลงบันไดหนีไฟบนดาดฟ้าไปโรงพยาบาลเก่าในชุมชนบางพลัด',
    ),
    district(
      'bangkoknoi',
      'โรงพยาบาลเก่าในชุมชนบางพลัดเป็นที่แรกที่ได้รับน้ำยา ช่วยหาว่ายังมีใครรอดอยู่ที่นั่น',
      'รายชื่อผู้ป่วยหลายคนถูกขีดทับด้วยคำว่า “หายแล้ว” และทุกคนลงเรือข้ามแม่น้ำไปด้วยกัน',
    ),
  ],
});
