import { own } from '../kit/own.ts';

export const GROUP_RULES = Object.freeze({
  /** Price of founding a group, in gold. */
  founding: 10_000,
  invitationMs: 600_000,
  /** Groups that a player may apply to at the same time. */
  applications: 3,
  nameLength: 24,
  /** Groups on one page of the directory. */
  page: 5,
  /** A zombie gives a group its level as experience, a field boss this many times its level. */
  bossWorth: 100,
});

/** Total group experience for each level. */
export const GROUP_XP: readonly number[] = Object.freeze([0, 100_000, 400_000, 1_200_000, 3_000_000]);

/** Price of the next rank of a passive, by its current rank. */
export const GROUP_COSTS: readonly number[] = Object.freeze([50_000, 150_000, 400_000, 1_000_000, 2_400_000]);

export interface GroupPassive {
  name: string;
  icon: string;
  description: string;
  /** Bonus of each rank. */
  step: number;
}

export type PassiveId = 'vitality' | 'hunter' | 'endurance' | 'supplies' | 'medic';

export const GROUP_PASSIVES = Object.freeze<Record<PassiveId, GroupPassive>>({
  vitality: { name: 'ใจแกร่ง', icon: '♥', description: 'เพิ่ม HP สูงสุด · อัปแล้วไม่เติมเลือดทันที', step: 0.01 },
  hunter: { name: 'ล่าซอมบี้', icon: '⚔', description: 'เพิ่มดาเมจต่อซอมบี้และบอสสนามเท่านั้น', step: 0.01 },
  endurance: { name: 'ยืนหยัด', icon: '◇', description: 'ลดดาเมจจากซอมบี้และบอสสนามเท่านั้น', step: 0.005 },
  supplies: {
    name: 'เสบียงคุ้มค่า',
    icon: '♧',
    description: 'ลดความหิวจากเดินและโจมตี · ความหิวตามเวลายังเท่าเดิม',
    step: 0.02,
  },
  medic: { name: 'มือพยาบาล', icon: '✚', description: 'เพิ่ม HP จากยาและนั่งพัก · ไม่เพิ่มการรักษาสถานะ', step: 0.02 },
});

export interface GroupProgress {
  total: number;
  level: number;
  max: boolean;
  /** Largest number of members. */
  capacity: number;
  xp: number;
  nextXp: number;
  remaining: number;
}

export function groupProgression(xp: unknown): GroupProgress {
  const most = GROUP_XP.at(-1)!;
  const total = Number.isFinite(xp) ? Math.min(most, Math.max(0, xp as number)) : 0;
  const level = GROUP_XP.filter((threshold) => total >= threshold).length;
  const capacity = level + 3;
  const next = GROUP_XP[level];
  if (next === undefined) return { total, level, max: true, capacity, xp: 0, nextXp: 0, remaining: 0 };
  const start = GROUP_XP[level - 1]!;
  return { total, level, max: false, capacity, xp: total - start, nextXp: next - start, remaining: next - total };
}

export interface GroupRecord {
  xp?: number;
  passives?: Readonly<Record<string, number>> | null;
}

/** A passive's rank can't exceed the group's level. */
export function passiveRank(group: GroupRecord | null | undefined, id: string): number {
  const rank = Math.trunc(Number(own(group?.passives ?? {}, id))) || 0;
  return Math.min(groupProgression(group?.xp).level, Math.max(0, rank));
}

export function groupBonuses(group?: GroupRecord | null): Record<PassiveId, number> {
  const bonus = (id: PassiveId): number => passiveRank(group, id) * GROUP_PASSIVES[id].step;
  return {
    vitality: bonus('vitality'),
    hunter: bonus('hunter'),
    endurance: bonus('endurance'),
    supplies: bonus('supplies'),
    medic: bonus('medic'),
  };
}
