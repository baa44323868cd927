/*
 * Holds the yard's figures, its reward and the two quest views built from a player's saved
 * progress. The views read the record and change nothing, so they can be built again whenever
 * progress changes. The first quest's completed flag opens the second, which ends once the doctor
 * has been met.
 */
import { WEAPON_BALANCE } from '../combat/weapon-balance.ts';
import type { QuestEntry, QuestProgress } from '../types/quests.ts';
import type { WorldObject } from '../types/world.ts';
import { countedTo, stepsOf } from './quest-steps.ts';
import { type ItemCount, units } from './story-episode.ts';

export const COURAGE_QUEST_ID = 'courage-before-gate';

export const COURAGE_UNCLE = Object.freeze<WorldObject>({
  id: 'courage-uncle',
  mapId: 'shelter',
  x: 4.5,
  y: 20.5,
  label: 'ลุงมั่น · ผู้ฝึกใจ',
  name: 'ลุงมั่น',
  action: 'คุยเรื่องความกล้า',
  kind: 'courage-uncle',
  npc: true,
  skinId: 'courage-uncle-v1',
  facing: Math.PI / 4,
});

/** An infected man tied to a post, for practice. */
export const COURAGE_DUMMY = Object.freeze<WorldObject>({
  id: 'courage-dummy',
  mapId: 'shelter',
  x: 3,
  y: 21.8,
  label: 'สมชาย',
  name: 'สมชาย',
  action: 'สมชาย',
  kind: 'courage-dummy',
});

/**
 * Goal, cap and text in one: the count stops here, reaching it makes the quest ready, and the
 * description prints it.
 */
export const PUNCHES = 10;

/**
 * The reward line in the quest view writes the club's name and ×1 by hand, so a change here needs
 * the same change there.
 */
export const COURAGE_REWARD: readonly ItemCount[] = units({ khomFaek: 1 });

/** Damage of the club that the quest gives. */
export const CLUB_DAMAGE = WEAPON_BALANCE.khomFaek!.damage;

const YARD = 'ลานข้างร้านช่าง';
const GIVER = `ลุงมั่น · ${YARD}`;

/** The very first quest: ten punches at the man on the post. */
export function courageQuestView(quest?: QuestProgress | null): QuestEntry & { hits: number } {
  // A player without any quest data gets an empty record and so sees the quest as available with 0
  // hits.
  const record = quest?.courage ?? {};
  const completed = Boolean(record.completed);
  // Completion outranks the saved count, so a finished quest shows all its punches whatever the
  // record still says.
  const hits = completed ? PUNCHES : countedTo(PUNCHES, record.hits);
  // The status that applies if the quest has been accepted; below, it is used only after
  // completion and acceptance have been checked.
  const accepted = hits === PUNCHES ? 'ready' : 'active';
  return {
    id: COURAGE_QUEST_ID,
    name: 'สิบหมัดก่อนผ่านประตู',
    giver: GIVER,
    description: `ลุงมั่นมัดผู้ติดเชื้อไว้กับเสา ให้คนในเมืองได้ลองกลัวในที่ปลอดภัยเสียก่อน ถอดอาวุธออก ต่อยสมชายให้โดน ${PUNCHES} หมัด แล้วกลับมารับรางวัลจากลุงมั่น`,
    rewards: [`คมแฝกคู่ใจ ×1 · ดาเมจ +${CLUB_DAMAGE}`],
    status: completed ? 'completed' : record.accepted ? accepted : 'available',
    completed,
    completedAt: record.completedAt,
    hits,
    ...stepsOf([
      { id: 'punch', label: 'ใช้มือเปล่าต่อยสมชายให้โดน', current: hits, total: PUNCHES, location: YARD },
      { id: 'uncle', label: 'กลับไปคุยกับลุงมั่น', current: Number(completed), total: 1, location: YARD },
    ]),
  };
}

/** The quest that leads on to the doctor; undefined before the first one is reported. */
export function courageMedicQuestView(quest?: QuestProgress | null): QuestEntry | undefined {
  const record = quest?.courage;
  // Gives no entry at all, not a locked one, so the player doesn't learn of the second quest
  // early.
  if (!record?.completed) return undefined;
  // Either proof will do: a saved meeting, or the completed flag of the doctor's main quest.
  // Without the second, a player who had already finished her quest would be sent to introduce
  // themselves.
  const completed = Boolean(record.medicMetAt || quest?.completed);
  return {
    id: 'courage-meet-medic',
    name: 'ความกล้าที่ช่วยคน',
    giver: GIVER,
    description: 'คมแฝกอยู่ในมือแล้ว ลุงมั่นขอให้ใช้มันช่วยคน ไปหาหมอนิดที่คลินิกในศูนย์พักพิง แล้วรับภารกิจของหมอต่อ',
    rewards: ['รับภารกิจต่อจากหมอนิด'],
    status: completed ? 'completed' : 'active',
    completed,
    completedAt: record.medicMetAt ?? quest?.completedAt,
    ...stepsOf([
      {
        id: 'medic',
        label: 'ไปคุยกับหมอนิดเพื่อรับภารกิจต่อ',
        current: Number(completed),
        total: 1,
        mapId: 'shelter',
        location: 'คลินิกผู้รอดชีวิต · ศูนย์พักพิงประเวศ',
      },
    ]),
  };
}
