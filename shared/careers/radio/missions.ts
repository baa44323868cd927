/*
 * Holds the fixed content of the radio missions: where they start, where they lead, what kinds of
 * work they contain and which stages they run through. Content is written as short positional
 * rows, which are expanded into frozen objects once, while the module loads. Stages refer to
 * points by index and missions to boards by map id, so a change to those tables reaches the
 * missions that use them. The supplies' limits must be defined before the patterns, whose text
 * quotes them, and the boards before the missions, which read their ids.
 */
import type { Point } from '../../types/world.ts';
import type { SurvivorRoleId } from '../../types/careers.ts';

/** Where a mission is started. */
export interface RadioBoard extends Point {
  id: string;
  /**
   * Also the key of this board in `RADIO_BOARDS`, and of the map's points in `RADIO_PATHS`.
   */
  mapId: string;
  name: string;
  icon: string;
}

/**
 * The id follows from the map, as in `radio-board-port` for `port`. Code elsewhere that writes
 * such an id out by hand, as the relay does, has to keep to this form.
 */
const board = (mapId: string, x: number, y: number, name: string, icon: string): RadioBoard =>
  Object.freeze({ id: `radio-board-${mapId}`, mapId, x, y, name, icon });

/**
 * Keyed by map, so a map has at most one board. Each position is repeated as the first point of
 * the same map in `RADIO_PATHS`, and the two must be moved together.
 */
export const RADIO_BOARDS = Object.freeze<Record<string, RadioBoard>>({
  hospital: board('hospital', 13, 8.5, 'วิทยุหน้าโรงพยาบาล', 'medkit'),
  market: board('market', 17, 8, 'จุดประสานงานตลาด', 'food'),
  street: board('street', 20, 7.5, 'จุดประสานงานถนน', 'scrap'),
  quarantine: board('quarantine', 16, 9, 'จุดประสานงานกักกัน', 'serum1'),
  port: board('port', 33, 25, 'จุดประสานงานท่าเรือ', 'scrap'),
});

/**
 * Freezes each point as well as the list, because the same objects are shared by all users. A
 * point's position in the list is its identity for the stages: inserting one in the middle would
 * send existing stages elsewhere, while adding one at the end is harmless to them.
 */
const points = (...places: readonly (readonly [x: number, y: number])[]): readonly Readonly<Point>[] =>
  Object.freeze(places.map(([x, y]) => Object.freeze({ x, y })));

/** The places where missions send people; the first one is the board itself. */
export const RADIO_PATHS = Object.freeze<Record<string, readonly Readonly<Point>[]>>({
  hospital: points([13, 8.5], [19, 11], [13, 20], [13, 5.5], [13, 12]),
  market: points([17, 8], [6.5, 7.5], [17, 13], [17, 19], [7, 19]),
  street: points([20, 7.5], [15, 9], [15, 17], [25, 18], [13, 24]),
  quarantine: points([16, 9], [10, 10], [20, 10], [20, 20], [10, 20]),
  port: points([33, 25], [26, 25], [26, 12], [33, 12], [40, 25]),
});

/**
 * A new kind of work also needs a row in `PATTERNS`; that record is typed by this union, so the
 * type check fails until the row is there.
 */
export type RadioPattern =
  'collect' | 'repair' | 'medicine' | 'supply' | 'signal' | 'patrol' | 'delivery' | 'escort' | 'defend' | 'disrupt';

/** Damage that one gift of supplies absorbs, and the most that all gifts together do. */
export const RADIO_SUPPLIES = Object.freeze({ shield: 20, most: 30 });

/**
 * The hint goes to `RADIO_ROLE_HINTS`, the name and roles to `RADIO_TRAINING_PATTERNS`. The order
 * of the roles matters for display: a mission's card lists them in the order in which its patterns
 * first name them.
 */
type PatternRow = readonly [hint: string, name: string, roles: readonly SurvivorRoleId[]];

// prettier-ignore
const PATTERNS: Readonly<Record<RadioPattern, PatternRow>> = {
  collect: ['นักคุ้ยซากค้นเร็วขึ้น', 'ค้นอะไหล่', ['scavenger']],
  repair: ['วิศวกรซ่อมเร็วขึ้น', 'ซ่อมอุปกรณ์', ['engineer']],
  medicine: ['แพทย์รักษาเป้าหมายได้มากขึ้น', 'ดูแลผู้บาดเจ็บ', ['medic']],
  supply: [`ใช้เสบียงจริงช่วยรับความเสียหายเป้าหมาย ${RADIO_SUPPLIES.shield} HP รวมไม่เกิน ${RADIO_SUPPLIES.most} · นักคุ้ยซากจัดเร็วขึ้น`, 'จัดเสบียง', ['scavenger', 'medic']],
  signal: ['นักวิ่งยืนยันสัญญาณเร็วขึ้น', 'เชื่อมสัญญาณ', ['runner', 'engineer']],
  patrol: ['ต้องเดินตรวจจุดจริง', 'ลาดตระเวน', ['runner', 'scavenger']],
  delivery: ['ผู้ถือรหัสต้องนำของผ่านแต่ละจุด', 'ขนส่ง', ['runner', 'scavenger']],
  escort: ['ต้องเดินไปกับผู้รอดชีวิต · นักวิ่งพาเดินเร็วขึ้น · หยุดเมื่อไม่เคลื่อนที่', 'เดินคุ้มกัน', ['runner', 'medic']],
  defend: ['คุ้มครอง HP และยืนยันการทำงานเป็นระยะ', 'ตั้งรับ', ['hunter', 'engineer']],
  disrupt: ['พรานขัดท่าง้างได้ · ทุกอาชีพกำจัดเป้าหมายแทนได้', 'ตัดกำลัง', ['hunter', 'engineer']],
};

/**
 * Reads one part out of every row and keeps the pattern as the key, so the tables made with it
 * have the same keys in the same order. The cast is needed because `Object.fromEntries` returns
 * plain string keys.
 */
const ofPatterns = <T>(read: (row: PatternRow) => T): Readonly<Record<RadioPattern, T>> =>
  Object.freeze(
    Object.fromEntries(Object.entries(PATTERNS).map(([pattern, row]) => [pattern, read(row)])) as Record<
      RadioPattern,
      T
    >,
  );

/**
 * These are finished texts: the supply hint had 20 and 30 filled in from `RADIO_SUPPLIES` when the
 * table was built.
 */
export const RADIO_ROLE_HINTS = ofPatterns(([hint]) => hint);

/** The kinds of work, and the roles that each trains most. */
export const RADIO_TRAINING_PATTERNS = ofPatterns(([, name, roles]) =>
  Object.freeze({ name, roles: Object.freeze(roles) }),
);

/**
 * One step of a mission. The first three fields are required and come from fixed places in the
 * row; the optional ones are set just where a stage uses them, so readers must handle undefined.
 */
export interface RadioStage {
  /**
   * May repeat within a mission; the list of the mission's patterns drops repeats.
   */
  pattern: RadioPattern;
  name: string;
  /** The stage's points, as indices into `RADIO_PATHS`. */
  locations: readonly number[];
  /** How often the work has to be done, if more than once. */
  goal?: number;
  /** Item that each piece of work uses up. */
  requiredItem?: string;
  /**
   * Left out for stages such as a first search; where it is given, the table uses 1 to 3.
   */
  threats?: number;
  /** How long the point must be defended. */
  holdMs?: number;
  /** Whether one member carries cargo that the stage depends on. */
  cargo?: boolean;
  /**
   * Set on some stages with cargo but not on others: the cold chain's delivery has 55 seconds,
   * while the market's supply line has none.
   */
  cargoDeadlineMs?: number;
  /** Time in which the signal points must be lit, in their order. */
  windowMs?: number;
}

export interface RadioMission {
  /**
   * The key of the mission's row in `STAGED`, and later its key in the table of all missions.
   */
  id: string;
  name: string;
  mapId: string;
  /**
   * Derived from the map for staged missions, so their rows don't name a board.
   */
  boardId: string;
  /**
   * The same for all staged missions of a map: street 1, market 2, hospital 3, quarantine 4 and
   * port 9. The relay at the hospital asks for 1.
   */
  minLevel: number;
  /**
   * In the order of play; empty for the relay, whose work isn't described by stages.
   */
  stages: readonly RadioStage[];
  /** Whether this is the older mission with a single station. */
  legacy?: boolean;
  /**
   * Set where there are no stages to derive it from. Staged missions leave it out, so their
   * patterns follow any change to their stages.
   */
  patterns?: readonly RadioPattern[];
  /**
   * Staged missions have none, and the cards don't carry it over.
   */
  description?: string;
}

/**
 * The first three places are positional and the rest go into an object by name. `Omit` keeps that
 * object from naming `pattern`, `name` or `locations`, which matters because it is spread last and
 * would win.
 */
type StageRow = readonly [
  pattern: RadioPattern,
  name: string,
  locations: readonly number[],
  more?: Omit<RadioStage, 'pattern' | 'name' | 'locations'>,
];
/**
 * The mission's id isn't in the row but is its key. The level stands before the stages, so a row
 * reads as name, map, level and work.
 */
type MissionRow = readonly [name: string, mapId: string, minLevel: number, stages: readonly StageRow[]];

// prettier-ignore
const STAGED: Readonly<Record<string, MissionRow>> = {
  hospitalEvacuation: ['พาผู้ป่วยออกจากลานฉุกเฉิน', 'hospital', 3, [
    ['collect', 'เตรียมอุปกรณ์เคลื่อนย้าย', [1, 2], { goal: 2 }],
    ['medicine', 'ดูแลผู้ป่วยก่อนออกเดินทาง', [4], { goal: 2, requiredItem: 'bandage' }],
    ['escort', 'พาผู้ป่วยไปทางเดินหน้าโรงพยาบาล', [4, 0, 3], { threats: 2 }],
    ['signal', 'ส่งพิกัดรถรับผู้ป่วย', [3, 0], { threats: 1 }],
  ]],
  hospitalTriage: ['ตั้งจุดปฐมพยาบาลฉุกเฉิน', 'hospital', 3, [
    ['medicine', 'หยุดเลือดให้ผู้รอดชีวิต', [4], { goal: 2, requiredItem: 'bandage' }],
    ['supply', 'เตรียมอาหารในจุดพัก', [4], { requiredItem: 'food' }],
    ['defend', 'ป้องกันจุดปฐมพยาบาล', [4], { holdMs: 25_000, threats: 2 }],
    ['signal', 'แจ้งหน่วยแพทย์', [4, 1], { threats: 1 }],
  ]],
  hospitalBlackout: ['เปิดไฟสำรองโรงพยาบาล', 'hospital', 3, [
    ['patrol', 'ตรวจสวิตช์ไฟสองจุด', [1, 2]],
    ['repair', 'ซ่อมเครื่องจ่ายไฟ', [0], { requiredItem: 'scrap' }],
    ['defend', 'ป้องกันเครื่องจ่ายไฟ', [0], { holdMs: 30_000, threats: 2 }],
    ['signal', 'ต่อช่องสัญญาณทีละจุด', [3, 1, 0], { threats: 1 }],
  ]],
  hospitalColdchain: ['ส่งกล่องยาในเวลาที่กำหนด', 'hospital', 3, [
    ['collect', 'รับกล่องยา', [1], { cargo: true }],
    ['delivery', 'นำยาเข้าจุดควบคุมอุณหภูมิ', [4, 0], { cargo: true, cargoDeadlineMs: 55_000, threats: 1 }],
    ['repair', 'ซ่อมชุดหล่อเย็น', [0], { requiredItem: 'scrap' }],
    ['defend', 'รักษาความปลอดภัยกล่องยา', [0], { holdMs: 25_000, threats: 2 }],
  ]],
  marketSupplyLine: ['เปิดเส้นทางเสบียงตลาด', 'market', 2, [
    ['supply', 'จัดอาหารให้หน่วยรับของ', [0], { requiredItem: 'food' }],
    ['collect', 'รับกล่องจากร้านร้าง', [1], { cargo: true, threats: 1 }],
    ['delivery', 'ขนกล่องผ่านตรอกไปจุดรับ', [2, 3], { cargo: true }],
    ['defend', 'ป้องกันจุดแบ่งเสบียง', [3], { holdMs: 25_000, threats: 2 }],
  ]],
  marketSignals: ['เชื่อมสัญญาณสามตรอก', 'market', 2, [
    ['signal', 'เปิดสัญญาณตามลำดับ', [1, 2, 3], { windowMs: 22_000, threats: 1 }],
    ['repair', 'ยึดเสารับสัญญาณ', [3], { requiredItem: 'scrap' }],
    ['defend', 'คุ้มครองเสาสัญญาณ', [3], { holdMs: 30_000, threats: 2 }],
  ]],
  marketConvoy: ['คุ้มกันรถเข็นผู้รอดชีวิต', 'market', 2, [
    ['repair', 'เตรียมรถเข็น', [0], { requiredItem: 'scrap' }],
    ['escort', 'เดินไปกับขบวนรถเข็น', [0, 2, 3], { threats: 2 }],
    ['supply', 'พักและเติมอาหารให้ขบวน', [3], { requiredItem: 'food' }],
    ['defend', 'ยืนยันจุดรับขบวน', [3], { holdMs: 25_000, threats: 1 }],
  ]],
  marketCaches: ['ค้นจุดเสบียงและตัดการรบกวน', 'market', 2, [
    ['collect', 'ค้นสามร้านคนละจุด', [1, 2, 4], { goal: 3 }],
    ['repair', 'ต่อเครื่องรับวิทยุ', [0], { requiredItem: 'scrap' }],
    ['disrupt', 'หยุดฝูงรบกวนด้วยการขัดหรือกำจัด', [0], { threats: 2 }],
    ['signal', 'ส่งบัญชีเสบียง', [0, 3], { threats: 1 }],
  ]],
  streetPatrol: ['สำรวจถนนและช่วยผู้พลัดหลง', 'street', 1, [
    ['patrol', 'ตรวจจุดนัดหมาย', [1, 2]],
    ['escort', 'นำผู้พลัดหลงไปจุดรอ', [1, 2], { threats: 2 }],
    ['signal', 'ระบุพิกัดหน่วยค้นหา', [2, 3], { threats: 1 }],
  ]],
  streetRoadblock: ['ตั้งแนวป้องกันถนนหลัก', 'street', 1, [
    ['collect', 'หาเครื่องมือกั้นถนน', [1, 2], { goal: 2 }],
    ['repair', 'ซ่อมแผงกั้นสองจุด', [1, 3], { requiredItem: 'scrap' }],
    ['defend', 'รักษาแนวกั้นก่อนส่งขบวน', [3], { holdMs: 35_000, threats: 3 }],
  ]],
  streetCourier: ['วิ่งส่งรหัสวิทยุตามจุดตรวจ', 'street', 1, [
    ['collect', 'รับรหัสจากผู้ประสานงาน', [0], { cargo: true }],
    ['delivery', 'ส่งรหัสผ่านจุดตรวจตามลำดับ', [1, 2, 3], { cargo: true, cargoDeadlineMs: 65_000, threats: 1 }],
    ['signal', 'ยืนยันรหัสที่ปลายทาง', [3, 2], { threats: 1 }],
    ['disrupt', 'เปิดทางกลับด้วยการขัดหรือกำจัด', [2], { threats: 1 }],
  ]],
  quarantineBioScan: ['สอบเทียบเครื่องตรวจในแนวกักกัน', 'quarantine', 4, [
    ['signal', 'สอบเทียบหัวตรวจสามจุด', [1, 2, 3], { threats: 1 }],
    ['medicine', 'ช่วยเจ้าหน้าที่ที่บาดเจ็บ', [1], { goal: 2, requiredItem: 'bandage' }],
    ['escort', 'นำเจ้าหน้าที่พ้นแนวกั้น', [1, 4], { threats: 1 }],
    ['disrupt', 'สกัดผู้ติดเชื้อที่ตามมา', [4], { threats: 1 }],
  ]],
  quarantineSeal: ['ซ่อมแนวปิดผนึกชั่วคราว', 'quarantine', 4, [
    ['collect', 'ค้นวัสดุปิดผนึก', [1, 2], { goal: 2 }],
    ['repair', 'ยึดแนวปิดผนึกสองจุด', [2, 3], { requiredItem: 'scrap' }],
    ['defend', 'รักษาแนวปิดผนึก', [3], { holdMs: 30_000, threats: 2 }],
    ['signal', 'รายงานการควบคุมพื้นที่', [3, 0], { threats: 1 }],
  ]],
  quarantineExtraction: ['เคลื่อนย้ายเจ้าหน้าที่ฉุกเฉิน', 'quarantine', 4, [
    ['medicine', 'รักษาก่อนเคลื่อนย้าย', [2], { goal: 2, requiredItem: 'bandage' }],
    ['escort', 'คุ้มกันไปจุดรับตัว', [2, 3], { threats: 2 }],
    ['supply', 'เตรียมจุดพัก', [3], { requiredItem: 'food' }],
    ['defend', 'ป้องกันจนหน่วยรับตัวมาถึง', [3], { holdMs: 30_000, threats: 1 }],
  ]],
  portDockSignal: ['ต่อวิทยุแนวท่าเรือ', 'port', 9, [
    ['patrol', 'ตรวจทางเดินริมโกดัง', [0, 1, 2]],
    ['repair', 'ซ่อมเครื่องส่งท่าเรือ', [2], { requiredItem: 'scrap' }],
    ['defend', 'คุ้มครองเครื่องส่ง', [2], { holdMs: 30_000, threats: 2 }],
    ['signal', 'เชื่อมวิทยุริมท่า', [2, 3, 0], { threats: 1 }],
  ]],
  portCrateConvoy: ['คุ้มกันชุดเสบียงท่าเรือ', 'port', 9, [
    ['collect', 'รวบรวมบัญชีกล่องเสบียง', [3, 4], { goal: 2, cargo: true }],
    ['delivery', 'ขนบัญชีไปหน่วยขนย้าย', [1, 2], { cargo: true, threats: 1 }],
    ['escort', 'เดินไปกับหน่วยขนย้าย', [2, 1, 0], { threats: 1 }],
    ['defend', 'ป้องกันจุดส่งมอบ', [0], { holdMs: 35_000, threats: 1 }],
  ]],
};

/**
 * `streetPatrol`, for example, gets the board id `radio-board-street`, and its first stage has
 * locations 1 and 2, which are the points 15, 9 and 15, 17. A mission on a map without a board
 * would throw here, while the module loads. Freezing `locations` freezes the array in the `STAGED`
 * row itself, not a copy.
 */
export const STAGED_MISSIONS: readonly RadioMission[] = Object.freeze(
  Object.entries(STAGED).map(([id, [name, mapId, minLevel, stages]]) =>
    Object.freeze({
      id,
      name,
      mapId,
      boardId: RADIO_BOARDS[mapId]!.id,
      minLevel,
      stages: Object.freeze(
        stages.map(([pattern, label, locations, more]) =>
          Object.freeze({ pattern, name: label, locations: Object.freeze(locations), ...more }),
        ),
      ),
    }),
  ),
);
