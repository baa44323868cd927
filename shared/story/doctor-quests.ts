/*
 * Defines the doctor's main quest and its follow-ups, and turns a player's saved progress into
 * lists of quest entries. Names of places come from the world data while the module loads, so the
 * texts follow the maps. The lists are then built on request: the main quest is judged by kills
 * and inventory, the follow-ups by kills alone, and the first unfinished quest ends the walk.
 * Nothing here writes progress or hands out rewards.
 */
import { itemName } from '../items/item-name.ts';
import type { ItemUnit } from '../types/item.ts';
import type { QuestEntry, QuestLists, QuestProgress } from '../types/quests.ts';
import { MAPS, OBJECTS } from '../world/world.ts';
import { countedTo, stepsOf } from './quest-steps.ts';
import { type ItemCount, units } from './story-episode.ts';

export const MEDIC_ID = 'medic';
export const MEDIC_QUEST_ID = 'redira-light';

/**
 * Runs while the module loads, so an id missing from the world's objects stops the import with an
 * error instead of giving a quest without a place.
 */
const mapOf = (objectId: string): string => OBJECTS.find(({ id }) => id === objectId)!.mapId;
const labelOf = (mapId: string): string => MAPS[mapId]!.label;

const CLINIC = mapOf(MEDIC_ID);
/**
 * Taken from where the crate stands in the world: move the crate to another map and both the
 * description and the step's location follow.
 */
const CRATE = mapOf('supply');
const GIVER = `หมอนิด · ${labelOf(CLINIC)}`;

export const MEDIC_KILLS = 3;

/** Reward of the doctor's quests: items and combat experience. */
interface Pay {
  items: readonly ItemCount[];
  xp: number;
}

/**
 * Names that go before the general item name in the reward lines; types not listed here fall back
 * to it.
 */
const REWARD_NAMES: Readonly<Record<string, string>> = {
  bandage: 'ผ้าพันแผล',
  food: 'อาหาร',
  serum1: 'เซรุ่มเกรด I',
  serum2: 'เซรุ่มเกรด II',
};

/**
 * Shared by the main quest and the follow-ups. Items come first and the experience line last, so a
 * reward of 2 bandages, 1 food and 120 XP gives three lines.
 */
const rewardLines = ({ items, xp }: Pay): string[] => [
  ...items.map(([type, count]) => `${REWARD_NAMES[type] ?? itemName(type)} ×${count}`),
  `ความชำนาญต่อสู้ +${xp} XP`,
];

/** Reward of the main quest, for the crate of medicine. */
export const MEDIC_REWARD: Pay = {
  items: units({ serum2: 1, food: 1 }),
  xp: 100,
};

/**
 * The part of the entry that is the same for all players. The live fields, such as status and
 * steps, are laid over it for each request.
 */
const MAIN_QUEST = {
  id: MEDIC_QUEST_ID,
  name: 'แสงสุดท้ายของประเวศ',
  giver: GIVER,
  description: `ตะเกียงในคลินิกยังติดอยู่ แต่ตู้ยาข้างใต้ว่างเกือบหมดแล้ว กำจัดผู้ติดเชื้อ ${MEDIC_KILLS} ตัวให้ทางโล่ง ไปที่${labelOf(CRATE)} เดินขึ้นไปหาลังเวชภัณฑ์แล้วกด “ค้นหาเวชภัณฑ์” จากนั้นนำกลับมาให้หมอนิดที่${labelOf(CLINIC)}`,
  rewards: rewardLines(MEDIC_REWARD),
};

export interface MedicFollowup extends Pay {
  id: string;
  name: string;
  mapId: string;
  kills: number;
  location: string;
  description: string;
}

/**
 * Kills and experience are neighbouring numbers, so the compiler wouldn't notice them swapped; the
 * labels are there to keep the order readable.
 */
type Row = [
  id: string,
  name: string,
  mapId: string,
  kills: number,
  xp: number,
  items: readonly ItemCount[],
  story: string,
];

/**
 * The order of the rows is the order in which the quests open. Saved progress is found by id, so
 * changing an id would cut players off from what they have done.
 */
const FOLLOWUP_ROWS: readonly Row[] = [
  [
    'medic-safe-road',
    'เส้นทางของทีมแพทย์',
    'street',
    5,
    120,
    units({ bandage: 2, food: 1 }),
    'ทีมแพทย์มีเปลสองตัวกับคนหามครบมือ ขาดแค่ถนนที่หามแล้วไม่ต้องวิ่ง',
  ],
  [
    'medic-market-aid',
    'เปิดทางขนเสบียง',
    'market',
    8,
    160,
    units({ food: 2, serum1: 1 }),
    'คนไข้กินยาตอนท้องว่างมาสามวัน ข้าวสารอยู่อีกฝั่งของตลาดที่ไม่มีใครกล้าเข็นรถผ่าน',
  ],
  [
    'medic-hospital-team',
    'คุ้มกันหน่วยค้นหายา',
    'hospital',
    10,
    200,
    units({ bandage: 3, serum2: 1 }),
    'หน่วยค้นหายารู้ว่าตู้ยาอยู่ชั้นไหน แต่ยังไม่มีใครรู้ว่าจะเดินไปถึงตู้นั้นได้อย่างไร',
  ],
  [
    'medic-quarantine-hope',
    'ความหวังหลังกำแพงกักกัน',
    'quarantine',
    12,
    250,
    units({ serum2: 2, food: 2 }),
    'มีคนโบกผ้าขาวจากหลังกำแพงกักกันทุกเย็น หมอนิดโบกกลับทุกเย็นเหมือนกัน และอยากทำได้มากกว่าโบก',
  ],
];

export const MEDIC_FOLLOWUPS: readonly MedicFollowup[] = FOLLOWUP_ROWS.map(
  ([id, name, mapId, kills, xp, items, story]) => ({
    id,
    name,
    mapId,
    kills,
    xp,
    items,
    location: labelOf(mapId),
    description: `${story} · กำจัดผู้ติดเชื้อใน${labelOf(mapId)} ${kills} ตัวหลังรับภารกิจ แล้วกลับมารายงานหมอนิดที่${labelOf(CLINIC)}`,
  }),
);

/** Lists the doctor's quests: the main one is open from the start, later ones open one at a time. */
export function questLists(quest?: QuestProgress | null, inventory?: readonly ItemUnit[] | null): QuestLists {
  const record = quest ?? {};
  const main = mainEntry(record, inventory ?? []);
  // Until the main quest is completed, the follow-ups stay out of all three lists.
  if (!main.completed) return { active: [main], completed: [], available: [] };
  const lists: QuestLists = { active: [], completed: [main], available: [] };
  // Walks past the completed follow-ups and stops at the first that isn't. With the first two
  // done, the completed list holds the main quest and both, the third is active or available, and
  // the fourth isn't listed.
  for (const followup of MEDIC_FOLLOWUPS) {
    const next = followupEntry(followup, record);
    if (next.completed) {
      lists.completed.push(next);
      continue;
    }
    // A quest that is ready to be reported goes among the active ones too: it is still open until
    // it is handed in.
    lists[next.status === 'available' ? 'available' : 'active'].push(next);
    break;
  }
  return lists;
}

function mainEntry({ completed, completedAt, kills }: QuestProgress, inventory: readonly ItemUnit[]): QuestEntry {
  const killed = completed ? MEDIC_KILLS : countedTo(MEDIC_KILLS, kills);
  // After completion the inventory no longer matters. Otherwise the step would come undone as soon
  // as the player has no supplies left.
  const supplied = Boolean(completed) || inventory.some(({ type }) => type === 'supplies');
  // Both halves are needed: 3 kills without the supplies, or the supplies with 2 kills, leave the
  // quest active.
  const open = killed === MEDIC_KILLS && supplied ? 'ready' : 'active';
  return {
    ...MAIN_QUEST,
    status: completed ? 'completed' : open,
    completed: Boolean(completed),
    completedAt,
    ...stepsOf([
      { id: 'kills', label: 'กำจัดผู้ติดเชื้อ', current: killed, total: MEDIC_KILLS, location: 'พื้นที่นอกเมือง' },
      {
        id: 'supplies',
        label: 'ค้นลังเวชภัณฑ์ที่โรงพยาบาลร้าง',
        current: Number(supplied),
        total: 1,
        mapId: CRATE,
        location: `ลังเวชภัณฑ์ · ${labelOf(CRATE)}`,
      },
      backToClinic('ส่งเวชภัณฑ์ให้หมอนิด', completed),
    ]),
  };
}

function followupEntry(followup: MedicFollowup, { followups }: QuestProgress): QuestEntry {
  const { id, kills, mapId, location } = followup;
  // The saved count gets another name because kills already means the goal here. A follow-up
  // without a record gives undefined for all four, which reads as available with 0 kills.
  const { completed, completedAt, accepted, kills: saved } = followups?.[id] ?? {};
  const killed = completed ? kills : countedTo(kills, saved);
  const open = killed === kills ? 'ready' : 'active';
  // Spreads the whole follow-up first, so the fields after it win where names meet; items and xp
  // stay on the entry beside the finished reward lines.
  return {
    ...followup,
    giver: GIVER,
    rewards: rewardLines(followup),
    status: completed ? 'completed' : accepted ? open : 'available',
    completed: Boolean(completed),
    completedAt,
    ...stepsOf([
      { id: 'kills', label: 'กำจัดผู้ติดเชื้อ', current: killed, total: kills, mapId, location },
      backToClinic('รายงานผลกับหมอนิด', completed),
    ]),
  };
}

/**
 * The closing step of both kinds of quest, at the doctor's in the clinic. It takes the raw
 * completed flag, which may be undefined, and counts 1 or 0 from it.
 */
const backToClinic = (label: string, done: unknown) => ({
  id: 'medic' as const,
  label,
  current: done ? 1 : 0,
  total: 1,
  mapId: CLINIC,
  location: labelOf(CLINIC),
});
