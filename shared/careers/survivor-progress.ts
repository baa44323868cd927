/*
 * Holds the fixed data for three kinds of progress: titles, missions for a group and orders for
 * fish. Small builder functions turn compact rows into objects and freeze them, since every
 * importer shares the same instances. Nothing here counts or pays; the module supplies targets,
 * rewards and limits to the code that does. survivorTitleDefinition looks up a title, and
 * survivorDay tells which day a daily limit falls in.
 */
import { thaiDay } from '../economy/thai-day.ts';
import type { FishGroup } from '../items/fishing-fish.ts';

/** Rules for titles, group missions and the fishing keeper's orders. */
export const SURVIVOR_PROGRESS_VERSION = 1;

/** What the server counts for titles. */
export type TitleMetric =
  | 'kills'
  | 'assist'
  | 'controls'
  | 'crafts'
  | 'fishSpecies'
  | 'orders'
  | 'groupMissions'
  | 'radioMissions'
  | 'visitedMaps'
  | 'vehicleTiles'
  | 'petKills';

/** A title shows with the player's name and has no other effect. */
export interface SurvivorTitle {
  id: string;
  name: string;
  icon: string;
  description: string;
  /**
   * The count that is compared with `target`. Several titles may share one, as the two for
   * `fishSpecies` do with 3 and 30.
   */
  metric: TitleMetric;
  target: number;
}

/**
 * The target goes into `describe`, so the text can't drift from the goal: `cityHand` passes 5 and
 * its description speaks of 5 kills.
 */
const title = (
  id: string,
  name: string,
  icon: string,
  metric: TitleMetric,
  target: number,
  describe: (target: number) => string,
): SurvivorTitle => Object.freeze({ id, name, icon, description: describe(target), metric, target });

// prettier-ignore
export const SURVIVOR_TITLES = Object.freeze<readonly SurvivorTitle[]>([
  title('cityHand', 'มือใหม่ใจสู้', 'weapon', 'kills', 5, (n) => `ร่วมกำจัดผู้ติดเชื้อ ${n} ตัว`),
  title('fieldMedic', 'มือที่ช่วยชีวิต', 'medkit', 'assist', 100, (n) => `ช่วยเพื่อนฟื้น HP จริงรวม ${n} จุด`),
  title('crowdBreaker', 'ผู้เปิดทางฝูง', 'weapon', 'controls', 5, (n) => `ขัดท่าโจมตีผู้ติดเชื้อสำเร็จ ${n} ครั้ง`),
  title('maker', 'ช่างประจำย่าน', 'equipment', 'crafts', 5, (n) => `คราฟสำเร็จ ${n} รอบ`),
  title('pondScout', 'เพื่อนท่าน้ำ', 'fishingRod', 'fishSpecies', 3, (n) => `ตกปลาสำเร็จ ${n} ชนิด`),
  title('fishArchivist', 'นักสำรวจสายน้ำ', 'pondKoi', 'fishSpecies', 30, (n) => `ตกปลาสำเร็จครบ ${n} ชนิด`),
  title('keeperFriend', 'ลูกค้าคนโปรดลุงชื่น', 'fishingBait', 'orders', 3, (n) => `ส่งคำสั่งซื้อปลาสำเร็จ ${n} รอบ`),
  title('communityHand', 'กำลังของชุมชน', 'food', 'groupMissions', 3, (n) => `ร่วมทำภารกิจกลุ่มสำเร็จ ${n} รอบ`),
  title('radioRescuer', 'เสียงแห่งผู้รอดชีวิต', 'scrap', 'radioMissions', 1, (n) => `ร่วมกู้จุดวิทยุสำเร็จ ${n} ครั้ง`),
  title('districtScout', 'คนรู้ทางกรุงเทพฯ', 'bag', 'visitedMaps', 5, (n) => `เดินทางไปพื้นที่ภายนอก ${n} แห่ง`),
  title('roadRunner', 'ผู้ส่งเสบียงสองล้อ', 'equipment', 'vehicleTiles', 100, (n) => `ขับรถที่เป็นเจ้าของระยะ ${n} ช่อง`),
  title('petPartner', 'คู่หูร่วมทาง', 'food', 'petKills', 5, (n) => `ร่วมกำจัดผู้ติดเชื้อโดยสัตว์เลี้ยงช่วยทำดาเมจ ${n} ตัว`),
]);

/**
 * Accepts anything, as the comparison is strict: an id that is no string, or isn't listed, gives
 * undefined. Callers have to handle that case.
 */
export const survivorTitleDefinition = (id: unknown): SurvivorTitle | undefined =>
  SURVIVOR_TITLES.find((row) => row.id === id);

export type GroupDeed = 'kill' | 'fish' | 'craft' | 'assist';

export interface GroupObjective {
  kind: GroupDeed;
  label: string;
  /** Goal for the whole group together. */
  target: number;
}

export interface GroupMission {
  id: string;
  name: string;
  description: string;
  /**
   * The list mixes kinds of deed so that members can share the work; each kind appears at most
   * once in a mission.
   */
  objectives: readonly GroupObjective[];
  rewardXp: number;
}

/**
 * Objectives are written as tuples and become objects here. Each level is frozen separately,
 * because freezing the mission alone would leave its list and the entries open to change. The
 * reward is the same 150 XP for every mission.
 */
const mission = (
  id: string,
  name: string,
  description: string,
  objectives: readonly (readonly [kind: GroupDeed, label: string, target: number])[],
): GroupMission =>
  Object.freeze({
    id,
    name,
    description,
    objectives: Object.freeze(objectives.map(([kind, label, target]) => Object.freeze({ kind, label, target }))),
    rewardXp: 150,
  });

/**
 * Each key repeats the id of its mission, and both have to be changed together. The type promises
 * a mission for any string, but an unknown key gives undefined at run time.
 */
export const GROUP_MISSIONS = Object.freeze<Record<string, GroupMission>>({
  supplies: mission('supplies', 'เสบียงเพื่อชุมชน', 'แบ่งงานล่า หาอาหาร และประกอบของใช้', [
    ['kill', 'กำจัดผู้ติดเชื้อ', 12],
    ['fish', 'ตกปลาเก็บเสบียง', 4],
    ['craft', 'คราฟของใช้สำเร็จ', 2],
  ]),
  patrol: mission('patrol', 'ลาดตระเวนร่วมกัน', 'ช่วยกันเปิดเส้นทางและเตรียมอุปกรณ์', [
    ['kill', 'กำจัดผู้ติดเชื้อ', 20],
    ['craft', 'คราฟอุปกรณ์สำเร็จ', 2],
  ]),
  workshop: mission('workshop', 'ครัวและโรงช่าง', 'ผู้เล่นสายหาอาหารกับสายช่างร่วมกันเตรียมเสบียง', [
    ['fish', 'ตกปลาเก็บเสบียง', 8],
    ['craft', 'คราฟของใช้สำเร็จ', 4],
  ]),
  rescue: mission('rescue', 'หน่วยกู้ภัยประจำย่าน', 'ช่วยกันเปิดทาง เตรียมอุปกรณ์ และรักษาเพื่อนในภารกิจจริง', [
    ['kill', 'กำจัดผู้ติดเชื้อ', 12],
    ['assist', 'ฟื้น HP ให้เพื่อนในภารกิจ', 150],
    ['craft', 'คราฟของใช้สำเร็จ', 2],
  ]),
});

/**
 * The cooldown of 1,200,000 ms is 20 minutes. The two daily limits are separate numbers, even
 * though both are 3 now.
 */
export const SURVIVOR_PROGRESS_RULES = Object.freeze({
  groupCooldownMs: 1_200_000,
  groupDailyLimit: 3,
  fishOrderDailyLimit: 3,
  fishOrderBonusGold: 5,
  /** Number of receipts that a player's record keeps. */
  receiptsLimit: 128,
});

export interface FishOrder {
  id: string;
  name: string;
  /**
   * Asks for groups of fish and not for species, so any fish of the group can fill the count.
   */
  requirements: readonly { group: FishGroup; count: number }[];
}

/**
 * The rest parameter allows one or more requirements: `pond-special` takes two easy fish and one
 * medium, three in total.
 */
const order = (id: string, name: string, ...requirements: readonly (readonly [FishGroup, number])[]): FishOrder =>
  Object.freeze({
    id,
    name,
    requirements: Object.freeze(requirements.map(([group, count]) => Object.freeze({ group, count }))),
  });

export const FISH_ORDERS = Object.freeze<readonly FishOrder[]>([
  order('pond-supper', 'มื้อเย็นริมบ่อ', ['easy', 3]),
  order('pond-lunch', 'ปลาสดแบ่งเพื่อนบ้าน', ['easy', 4]),
  order('pond-special', 'เมนูพิเศษของลุงชื่น', ['easy', 2], ['medium', 1]),
]);

/** The day to which the daily limits belong. */
export const survivorDay = thaiDay;
