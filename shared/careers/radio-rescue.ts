/*
 * Joins missions, tiers and rewards into frozen tables and turns the server's short view of them
 * back into a full one. The relay and the staged missions share one table by id, and the cards are
 * built from it while the module loads, so the constants must stay in their order.
 * `radioReasonCode` shortens a reason to a number and `hydrateRadioView` reads it back, so both
 * ends need the same list of reasons.
 */
import { own } from '../kit/own.ts';
import type { SurvivorRoleId } from '../types/careers.ts';
import type { RadioAvailability, RadioObjective, RadioRescueView, RadioReward } from '../types/radio.ts';
import {
  RADIO_BOARDS,
  RADIO_ROLE_HINTS,
  RADIO_TRAINING_PATTERNS,
  STAGED_MISSIONS,
  type RadioBoard,
  type RadioMission,
  type RadioPattern,
} from './radio/missions.ts';
import { radioPracticeReward } from './survivor-practice.ts';

export {
  RADIO_BOARDS,
  RADIO_PATHS,
  RADIO_ROLE_HINTS,
  RADIO_TRAINING_PATTERNS,
  type RadioBoard,
  type RadioMission,
  type RadioPattern,
  type RadioStage,
} from './radio/missions.ts';

const MINUTE = 60_000;

/** The mission with a single station; its length holds for the missions with stages, too. */
export const RADIO_RESCUE = Object.freeze({
  version: 1,
  name: 'กู้จุดวิทยุโรงพยาบาล',
  /** The medical crate on the hospital's forecourt. */
  stationObject: 'supply',
  mapId: 'hospital',
  x: 13,
  y: 8.5,
  maxPlayers: 4,
  cooldownMs: 20 * MINUTE,
  durationMs: 8 * MINUTE,
  workMs: 3000,
  salvageWorkMs: 1800,
  repairWorkMs: 2500,
  radius: 19,
  /** A member whose last contribution is older than this gets no reward. */
  activeCreditMs: 90_000,
  minimumScore: 6,
  rewardCoins: 60,
  rewardXp: 80,
  rewardTypes: Object.freeze(['food', 'bandage', 'scrap', 'scrap']),
  instructions: 'ค้นอะไหล่ตามจุดที่ทำเครื่องหมาย → กลับซ่อมวิทยุ → ป้องกันฝูงจนส่งสัญญาณสำเร็จ',
});

/** Tiles within which members can hand over the cargo. */
export const HAND_OVER_RANGE = 2.4;

const hospitalPoint = (id: string, name: string, x: number, y: number, icon = 'scrap'): Readonly<RadioObjective> =>
  Object.freeze({ id, name, mapId: 'hospital', x, y, icon, kind: 'supply' });

export const RADIO_OBJECTIVES = Object.freeze<readonly Readonly<RadioObjective>[]>([
  hospitalPoint('radio-cache-east', 'ค้นอะไหล่ · ลานฉุกเฉิน', 19, 11),
  hospitalPoint('radio-cache-south', 'ค้นอะไหล่ · ทางเดินใต้', 13, 20),
  hospitalPoint('radio-cache-north', 'ค้นอะไหล่ · ทางเดินหน้าโรงพยาบาล', 13, 5.5),
]);

/**
 * Takes its position from `RADIO_RESCUE`. The hospital's board and its first path point repeat the
 * same 13, 8.5 by hand, so a move has to change those as well.
 */
export const RADIO_STATION = hospitalPoint('radio-station', 'ซ่อมและเปิดวิทยุ', RADIO_RESCUE.x, RADIO_RESCUE.y, 'medkit');

export interface RadioTier {
  id: string;
  name: string;
  /** Combat level that the player needs. */
  minLevel: number;
  /** Factor for how fast enemies come. */
  pressure: number;
  rewardCoins: number;
  /**
   * `radioTierReward` puts this one amount into both `combatXp` and `xp`.
   */
  rewardCombatXp: number;
  description: string;
}

/**
 * Each key must equal the row's `id`: lookups and the cards' tier lists use the key, while the
 * role XP is worked out from the `id`. The order of the keys is the order in which a card lists
 * the tiers.
 */
export const RADIO_TIERS = Object.freeze<Record<string, RadioTier>>({
  scout: Object.freeze({
    id: 'scout',
    name: 'สำรวจ',
    minLevel: 1,
    pressure: 0.85,
    rewardCoins: 60,
    rewardCombatXp: 80,
    description: 'จังหวะช้ากว่า · เริ่มภารกิจใหม่ด้วยเงื่อนไขพื้นฐาน',
  }),
  standard: Object.freeze({
    id: 'standard',
    name: 'ปฏิบัติการ',
    minLevel: 4,
    pressure: 1,
    rewardCoins: 90,
    rewardCombatXp: 120,
    description: 'ฝูงและระยะป้องกันเพิ่มขึ้น · ต้องจัดหน้าที่ในทีม',
  }),
  veteran: Object.freeze({
    id: 'veteran',
    name: 'เสี่ยงสูง',
    minLevel: 8,
    pressure: 1.2,
    rewardCoins: 140,
    rewardCombatXp: 180,
    description: 'ศัตรูเข้าถี่ขึ้นและเป้าหมายเปราะบาง · ฝึกอาชีพจากงานสำเร็จได้มากขึ้น',
  }),
});

/**
 * Having no stages to count or to read patterns from, this mission names its patterns itself, and
 * `legacy` gives its card three stages and the scout tier alone.
 */
const HOSPITAL_RELAY = Object.freeze<RadioMission>({
  id: 'hospitalRelay',
  name: 'กู้วิทยุโรงพยาบาล',
  mapId: 'hospital',
  boardId: 'radio-board-hospital',
  minLevel: 1,
  stages: Object.freeze([]),
  legacy: true,
  patterns: Object.freeze(['collect', 'repair', 'defend'] as const),
  description: RADIO_RESCUE.instructions,
});

/**
 * Keeps the order of the rows. If two rows had the same id, the later one would replace the
 * earlier without an error.
 */
const byId = <T extends { id: string }>(rows: readonly T[]): Readonly<Record<string, T>> =>
  Object.freeze(Object.fromEntries(rows.map((row) => [row.id, row])));

/**
 * Includes the relay, so code that walks the stages of this table must cope with an empty list.
 */
export const RADIO_MISSIONS: Readonly<Record<string, RadioMission>> = byId([HOSPITAL_RELAY, ...STAGED_MISSIONS]);

/**
 * Takes a value of any type, so callers can pass an id before checking it; an unknown one gives
 * undefined.
 */
export const radioMission = (id: unknown): RadioMission | undefined => own(RADIO_MISSIONS, id);

export const radioTier = (id: unknown): RadioTier | undefined => own(RADIO_TIERS, id);

/** Reward of a tier. Coins, items and combat XP wait to be claimed; role XP is paid when the round ends. */
export function radioTierReward(id: unknown): RadioReward | undefined {
  const tier = radioTier(id);
  // `rewardTypes` is frozen and shared, so each reward gets a copy of its own that the caller may
  // change. An unknown tier gives undefined instead of an empty reward.
  return (
    tier && {
      coins: tier.rewardCoins,
      combatXp: tier.rewardCombatXp,
      xp: tier.rewardCombatXp,
      roleXp: radioPracticeReward(tier.id),
      items: [...RADIO_RESCUE.rewardTypes],
    }
  );
}

/** Goals of the mission with a single station, by the size of the team. */
export function radioGoals(members: unknown): { partsGoal: number; repairGoal: number; killsGoal: number } {
  // `|| 1` catches NaN as well as 0. The limits then lift negative sizes to 1 and bring larger
  // ones, even Infinity, down to four.
  const count = Math.max(1, Math.min(RADIO_RESCUE.maxPlayers, Math.trunc(Number(members)) || 1));
  // One member gets 3 parts, 4 repairs and 3 kills; a full team of four gets 9, 7 and 9.
  return { partsGoal: 1 + 2 * count, repairGoal: 3 + count, killsGoal: 1 + 2 * count };
}

/**
 * A mission's own list wins. Otherwise the Set keeps the first occurrence of each stage's pattern,
 * so the result follows the order of the stages without repeats.
 */
export const radioMissionPatterns = ({
  patterns,
  stages,
}: Pick<RadioMission, 'patterns' | 'stages'>): readonly RadioPattern[] =>
  patterns ?? [...new Set(stages.map(({ pattern }) => pattern))];

/** The fixed data of a mission, as the journal shows it. */
export interface RadioMissionCard {
  id: string;
  name: string;
  mapId: string;
  boardId: string;
  board: RadioBoard;
  patterns: readonly RadioPattern[];
  minLevel: number;
  stageCount: number;
  tiers: readonly string[];
  durationMs: number;
  /**
   * One hint for each entry of `patterns`, in the same order.
   */
  roleHints: readonly string[];
  /**
   * The same array as `patterns`, under a second name.
   */
  trainingPatterns: readonly RadioPattern[];
  relevantRoles: readonly SurvivorRoleId[];
}

function missionCard(mission: RadioMission): RadioMissionCard {
  const { id, name, mapId, boardId, minLevel, legacy, stages } = mission;
  // For a staged mission this is a new array, so freezing it affects nothing else; the relay's
  // list is frozen already.
  const patterns = Object.freeze(radioMissionPatterns(mission));
  // The roles of all patterns are joined and repeats dropped. For `streetPatrol`, patrol, escort
  // and signal give runner, scavenger, medic and engineer, with runner named by all three but
  // listed once.
  return Object.freeze({
    id,
    name,
    mapId,
    boardId,
    board: RADIO_BOARDS[mapId]!,
    patterns,
    minLevel,
    stageCount: legacy ? 3 : stages.length,
    tiers: Object.freeze(legacy ? ['scout'] : Object.keys(RADIO_TIERS)),
    durationMs: RADIO_RESCUE.durationMs,
    roleHints: Object.freeze(patterns.map((pattern) => RADIO_ROLE_HINTS[pattern])),
    trainingPatterns: patterns,
    relevantRoles: Object.freeze([...new Set(patterns.flatMap((pattern) => RADIO_TRAINING_PATTERNS[pattern].roles))]),
  });
}

export const RADIO_MISSION_CARDS: Readonly<Record<string, RadioMissionCard>> = byId(
  Object.values(RADIO_MISSIONS).map(missionCard),
);

/** Why a mission can't be started. Reasons are sent as their index in this list, 0 for none. */
export const RADIO_REASONS: readonly (string | undefined)[] = Object.freeze([
  undefined,
  'ต้องยังมีชีวิตและอยู่ในเกม',
  'สถานะปัจจุบันไม่อนุญาตร่วมภารกิจ',
  'เลือกระดับภารกิจที่มีอยู่จริง',
  'เส้นทางภารกิจยังไม่พร้อมใช้งาน',
  'ระดับต่อสู้ยังไม่ถึงเงื่อนไขภารกิจ',
  'เดินไปจุดประสานงานของภารกิจนี้',
  'รอพ้นคุ้มครองวาร์ปในพื้นที่ PvE',
  'หยุดงาน โจมตี หรือรถก่อนเริ่มภารกิจ',
  'รอเวลากิจกรรมรอบถัดไป',
  'รับรางวัลกู้วิทยุที่ค้างอยู่ก่อนเริ่มรอบใหม่',
  'ภารกิจพื้นฐานใช้ระดับสำรวจ',
  'บัญชีอยู่ระหว่างตรวจสอบการชำระ',
  'เดินไปที่ลังเวชภัณฑ์หน้าโรงพยาบาลร้างเพื่อเริ่มหรือเข้าร่วม',
  'ลงจากรถและจบงานที่กำลังทำก่อน',
  'ไปโรงพยาบาลเพื่อเริ่มภารกิจพื้นฐาน',
  'อยู่ในภารกิจแล้ว',
  'มีรอบกำลังเล่นอยู่',
]);

/** Reasons that aren't in the list are sent as text. */
export function radioReasonCode(reason?: string | null): number | string {
  if (!reason) return 0;
  // The text must match an entry exactly; a reason worded differently finds no index and travels
  // as text. A real reason can't get 0, as that entry is undefined.
  const code = RADIO_REASONS.indexOf(reason);
  return code < 0 ? reason : code;
}

function withReason<T extends RadioAvailability>(row: T): T & { reason?: string | null } {
  const { reasonCode, reason } = row;
  // A number wins over text that the row already has, and a number without an entry clears that
  // text.
  if (typeof reasonCode === 'number') return { ...row, reason: RADIO_REASONS[reasonCode] };
  // A code sent as text is itself the reason; null or undefined leaves the row's own reason in
  // place.
  return { ...row, reason: reasonCode ?? reason };
}

/** Adds the fixed data to the server's compact view. */
export function hydrateRadioView<T extends RadioRescueView | null | undefined>(view: T): T {
  // Null, undefined and views of another catalog version are returned as the same value, not as a
  // copy.
  if (view?.catalogVersion !== 2) return view;
  // The order of the spreads decides who wins. A row overrides the fixed data, but `reward` and
  // `tierAvailability` come after the row and replace what it holds. An unknown id spreads
  // undefined, which adds nothing, and a missing list becomes an empty one.
  return {
    ...view,
    stations: (view.stations ?? []).map((row) => ({ ...own(RADIO_BOARDS, row.mapId), ...row })),
    tiers: (view.tiers ?? []).map((row) => ({ ...radioTier(row.id), ...row, reward: radioTierReward(row.id) })),
    missions: (view.missions ?? []).map((row) => ({
      ...own(RADIO_MISSION_CARDS, row.id),
      ...withReason(row),
      tierAvailability: (row.tierAvailability ?? []).map(withReason),
    })),
  };
}
