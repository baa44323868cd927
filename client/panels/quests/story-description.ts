/*
 * Builds the Thai text that tells a player what a quest entry asks for. The story sentence comes
 * first; entries whose id matches the chapter pattern also get one sentence per objective, chosen
 * by its kind, and skill objectives go on to a second table keyed by skill. Amounts and names are
 * filled in from the quest data and the shared tables. An objective without a matching sentence is
 * dropped from the result.
 */
import { ITEMS, RULES } from '../../../shared/items/rules.ts';
import { own } from '../../../shared/kit/own.ts';
import { DOJO_GIVERS } from '../../../shared/story/dojo-quests.ts';
import type { QuestEntry, QuestObjective } from '../../../shared/types/quests.ts';
import { MAPS } from '../../../shared/world/world.ts';

/** Descriptions of story episodes. Those of chapter one also tell exactly what counts. */

const CHAPTER_ONE = /^dojo-story-\d+$/;

export const mapName = (id: string): string => own(MAPS, id)?.label ?? id;

const meetingTheLeader = (xp?: number): string =>
  `ไปพบพี่ธนา หัวหน้าผู้รอดชีวิต ที่ที่พักหลังกำแพงกักกันในย่านดอกไม้ รับภารกิจจากเขาก่อน แล้วออกกำลังกายให้ได้อีก ${xp} XP จากนั้นกลับมารายงานเขา`;

/** Returns sentences, as each is shown and translated on its own. */
export function storyQuestDescription({ id, description, objectives }: QuestEntry): string[] {
  // This episode's own description is replaced, because its sentence has to carry the XP total of
  // its skill objective. The entry therefore needs an objective of that kind.
  const story =
    id === 'dojo-story-08' ? meetingTheLeader(objectives.find(({ kind }) => kind === 'skill')?.total) : description;
  // The pattern wants digits up to the end: 'dojo-story-08' gets rules, an id with a word after
  // the last dash gets none.
  const rules = CHAPTER_ONE.test(id) ? objectives.map(ruleOf) : [];
  return [story, ...rules.filter((rule) => rule !== undefined)];
}

function ruleOf({ kind, total, mapId, type, target, skill }: QuestObjective): string | undefined {
  switch (kind) {
    case 'kills':
      // The share is a fraction, so 0.2 is printed as 20%. A kill objective must carry a mapId,
      // which the assertion takes for granted.
      return `หลังรับภารกิจ กำจัดผู้ติดเชื้อทั่วไป ${total} ตัวใน${mapName(mapId!)} โดยทำดาเมจอย่างน้อย ${RULES.questShare * 100}% ของ HP สูงสุดของแต่ละตัว และยังมีชีวิตอยู่ในพื้นที่ตอนมันล้ม บอสและซอมบี้ในดันไม่นับ`;
    case 'collect':
      return `ส่ง${own(ITEMS, type)?.name ?? type} ${total} ชิ้นจากสัมภาระ ของที่มีอยู่แล้วใช้ได้ แต่ต้องไม่ล็อก ไม่สวมอยู่ และไม่ผูกกับตัวละครอื่น วัสดุจะถูกใช้ไปเมื่อส่งภารกิจและรับรางวัล`;
    case 'visit': {
      const giver = own(DOJO_GIVERS, target);
      return `หลังรับภารกิจ คุยกับ${giver?.name ?? target} 1 ครั้งที่${mapName(giver?.mapId ?? '')} แล้วกลับมารายงานผู้มอบภารกิจ`;
    }
    case 'dungeon':
      return 'รับภารกิจก่อนเริ่มดันเงาซากุระรอบใหม่ อยู่รอดจนจบ 1 รอบ แล้วรายงานครูเคน รอบที่เริ่มก่อนรับภารกิจ รอบที่แพ้ และรอบที่ตายก่อนจบไม่นับ';
    case 'skill':
      // TRAINING is declared further down, which works because it is read only when a description
      // is asked for. A skill it doesn't list gives undefined, and the caller filters that out.
      return own(TRAINING, skill)?.(total);
    default:
      return undefined;
  }
}

const TRAINING: Readonly<Record<string, (total: number) => string>> = {
  medical: (total) =>
    `หลังรับภารกิจ รักษาตัวเองด้วยไอเท็มจนความชำนาญการแพทย์เพิ่ม ${total} XP ปกติเท่ากับฟื้น HP จริง ${total} นับเฉพาะ HP ที่ฟื้นจริง ใช้ตอนเลือดเต็มหรือระหว่างพักไม่นับ โบนัส XP ช่วยให้ครบเร็วขึ้น`,
  fitness: (total) =>
    `หลังรับภารกิจ ฝึกกับครูฝึกให้จบเซ็ตจนความชำนาญออกกำลังเพิ่ม ${total} XP ปกติ ${total} เซ็ต เซ็ตละ 1 XP โบนัส XP ช่วยให้ครบเร็วขึ้น`,
  crafting: (total) =>
    `หลังรับภารกิจ คราฟให้สำเร็จจนความชำนาญคราฟเพิ่ม ${total} XP ปกติ ${total} ครั้ง ครั้งละ 1 XP ไม่ว่าได้ของกี่ชิ้น คราฟที่ล้มเหลวไม่นับ โบนัส XP ช่วยให้ครบเร็วขึ้น`,
};
