/*
 * Works out the mark above a quest giver from the quest lists. The doctor's own quests have a
 * separate function, while `npcQuestIndicator` joins errands with story episodes. The doctor's
 * module is exported again from here.
 */
import type { ItemUnit } from '../types/item.ts';
import type { QuestProgress } from '../types/quests.ts';
import { questLists } from './doctor-quests.ts';
import { DOJO_GIVERS, dojoPlayerQuests, dojoQuestLists, type StoryPlayer } from './dojo-quests.ts';
import { errandEntries } from './errands.ts';

export * from './doctor-quests.ts';

type Mark = 'available' | 'ready' | 'active';

/** The mark above the doctor for her own quests. */
export function medicQuestIndicator(
  quest?: QuestProgress | null,
  inventory?: readonly ItemUnit[] | null,
): Mark | undefined {
  const { active, available } = questLists(quest, inventory);
  // An offer beats a finished quest here; in `npcQuestIndicator` ready comes first.
  if (available.length) return 'available';
  if (active.some(({ status }) => status === 'ready')) return 'ready';
  return active.length ? 'active' : undefined;
}

/** The mark above a quest giver. With the player's record it also considers level and skills. */
export function npcQuestIndicator(
  npcId: string,
  quest?: QuestProgress | null,
  inventory?: readonly ItemUnit[] | null,
  player?: StoryPlayer | null,
): Mark | undefined {
  const errand = errandEntries({ quest, inventory }, npcId).find(({ completed }) => !completed);
  const own = errand?.status as Mark | undefined;
  // Own keys only, so an id such as `constructor` is not taken for a giver.
  if (!Object.hasOwn(DOJO_GIVERS, npcId)) return own;
  // A given `player` replaces `quest` and `inventory` for the story, but not for the errand above.
  const { active, available } = player ? dojoPlayerQuests(player) : dojoQuestLists(quest, inventory);
  const story = [...active, ...available].find(({ giverId }) => giverId === npcId)?.status as Mark | undefined;
  return own === 'ready' || story === 'ready' ? 'ready' : (own ?? story);
}
