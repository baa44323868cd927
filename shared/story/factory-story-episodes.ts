/*
 * Builds the episodes of chapter two, their givers and their dialogues once, when the module is
 * loaded. A row's position in `FACTORY_ROWS` decides its id, chapter number, reward and successor,
 * so moving a row changes all of these. Dialogues come last because they need the finished
 * episodes, including the one that follows.
 */
import { factoryDialogue } from './factory-dialogue.ts';
import { FACTORY_ROWS } from './factory-rows.ts';
import { FACTORY_STORY_NPCS } from './factory-story-npcs.ts';
import { factoryStoryReward } from './factory-story-rewards.ts';
import type { StoryDialogue } from './story-dialogue.ts';
import { episodeId, type StoryEpisode, type StoryGiver, units } from './story-episode.ts';

export const FACTORY_STORY_NAME = 'เสียงสุดท้ายจากโรงงาน';

/** Plan for the end of the story; nothing in the game opens this gate yet. */
export const FACTORY_DUNGEON_PLAN = Object.freeze({
  name: 'หัวใจเหล็กบางพลัด',
  mapId: 'pathumthani',
  status: 'planned',
  rooms: Object.freeze(['โถงตอกบัตรกะดึก', 'สายพานที่ไม่ยอมหยุด', 'ห้องเสียงตามสาย']),
  boss: 'หัวหน้ากะที่ไม่เคยเลิกงาน',
  premise: 'สายพานยังเดินทั้งที่ไม่มีใครเปิดเครื่อง และในห้องเสียงตามสายที่ลึกที่สุด มีคนอ่านรายชื่อแล้วเคาะสามทีทุกคืน',
  entry: 'ยังไม่เปิด',
});

export const FACTORY_GIVERS: Readonly<Record<string, StoryGiver>> = Object.fromEntries(
  FACTORY_STORY_NPCS.map(({ id, name, mapId }) => [id, { name, mapId }]),
);

/**
 * Goes to the first 12 episodes; from the 13th on, the later list with a medkit applies.
 */
const EARLY_ITEMS = units({ bandage: 3, food: 2 });
const LATER_ITEMS = units({ bandage: 3, food: 2, medkit: 1 });

/**
 * The reward is spread last, so its fields would win over any of the same name set before it.
 * `originalItems` is kept beside the computed `items`.
 */
export const FACTORY_QUESTS: readonly StoryEpisode[] = FACTORY_ROWS.map(
  ([name, description, giver, minLevel, work, outcome], i) => ({
    id: episodeId('factory-story', i + 1),
    storyChapter: 2,
    chapter: i + 1,
    storyName: FACTORY_STORY_NAME,
    episodeCount: FACTORY_ROWS.length,
    name,
    description,
    giver,
    minLevel,
    objectives: [work],
    outcome,
    originalItems: i < 12 ? EARLY_ITEMS : LATER_ITEMS,
    ...factoryStoryReward(i + 1, minLevel, work),
  }),
);

/**
 * For the last episode the index runs past the end and gives undefined, which selects the closing
 * line.
 */
export const FACTORY_DIALOGUES: Readonly<Record<string, StoryDialogue>> = Object.fromEntries(
  FACTORY_QUESTS.map((episode, i) => [episode.id, factoryDialogue(episode, FACTORY_QUESTS[i + 1])]),
);
