/*
 * Chooses what the doctor says from the state of a quest: lines for reporting back, thanks
 * afterwards, or a briefing in any other state. A second function puts one extra line before that
 * same choice for certain players, and otherwise returns undefined so that the caller can pick the
 * lines.
 */
import { MEDIC_KILLS, MEDIC_QUEST_ID } from '../../../../shared/story/quests.ts';
import type { QuestObjective } from '../../../../shared/types/quests.ts';
import type { SelfState } from '../../../../shared/types/self.ts';

/** The subject of a conversation: a quest, or a record that only identifies it. */
export interface Topic {
  id: string;
  status: string;
  completed?: boolean;
  description?: string;
  objectives?: readonly Pick<QuestObjective, 'id' | 'location'>[];
}

export type NextTopic = Pick<Topic, 'id' | 'description'>;

/** The doctor's lines for the state of her quest. */
export function medicLines(quest: Topic, available?: NextTopic): string[] {
  // Tested before `completed`, so a quest that is both gets the reporting lines.
  if (quest.status === 'ready')
    return [
      'กลับมาแล้ว! นั่งก่อนนะ ขอฉันดูหน่อยว่ามีแผลตรงไหนไหม',
      'เป้าหมายครบแล้วจริง ๆ ด้วย สิ่งที่เธอเอากลับมาให้ศูนย์วันนี้ช่วยคนได้มากกว่าที่เธอคิด',
      'มารายงานกับฉันตรงนี้ แล้วรับของตอบแทนไปด้วย',
    ];
  if (quest.completed)
    return [
      'ขอบใจนะ เพราะเธอ คืนนี้คนไข้ของฉันได้นอนหลับกันทุกเตียง',
      available?.description ?? 'วันนี้พักเถอะ บ้านพักยังมีเตียงว่าง นี่คำสั่งหมอ ห้ามเถียง',
    ];
  // Matters only for the main quest, whose third line names this objective's location, so that
  // quest must bring one with the id `supplies`.
  const supplies = quest.objectives?.find(({ id }) => id === 'supplies');
  const main = quest.id === MEDIC_QUEST_ID;
  // Always four lines: another quest without a description keeps an empty second one.
  return [
    'เข้ามานั่งพักก่อนสิ น้ำอยู่ในเหยือก ค่อย ๆ ดื่มนะ',
    main ? 'เวชภัณฑ์ของเราเหลือแค่ชั้นล่างสุดของตู้แล้ว แต่คนเจ็บยังมาเคาะประตูทุกคืน' : (quest.description ?? ''),
    main
      ? `กำจัดผู้ติดเชื้อ ${MEDIC_KILLS} ตัวให้ทางโล่งก่อน แล้วไปค้นที่ ${supplies?.location} เดินขึ้นไปหาลังแล้วกด “ค้นหาเวชภัณฑ์” จากนั้นเอากลับมาให้ฉัน`
      : 'ไปดี ๆ นะ อย่าฝืน ถ้าไม่ไหวให้ถอยออกมา แล้วกลับมาเล่าให้ฉันฟังด้วย',
    'ฉันรออยู่ตรงนี้ ไฟคลินิกจะเปิดไว้จนกว่าเธอจะกลับมา',
  ];
}

/** A special first line for players who have finished the uncle's quest. Returns nothing for all others. */
export function linesForTheUnclesPupil(
  { quest: progress }: SelfState,
  quest: Topic,
  available?: NextTopic,
): string[] | undefined {
  // Missing progress counts as not finished. The extra line also precedes the reporting lines,
  // making four of three, until the quest is completed.
  if (!progress?.courage?.completed || quest.id !== MEDIC_QUEST_ID || quest.completed) return undefined;
  return ['คมแฝกเล่มนั้น… ลุงมั่นส่งเธอมาใช่ไหม แกเหลาให้เฉพาะคนที่มือหยุดสั่นแล้ว', ...medicLines(quest, available)];
}
