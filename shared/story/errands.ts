import type { QuestNote, QuestProgress } from '../types/quests.ts';
import { COURAGE_QUEST_ID, COURAGE_REWARD, COURAGE_UNCLE } from './courage-yard.ts';
import { MEDIC_FOLLOWUPS, MEDIC_ID, MEDIC_QUEST_ID, MEDIC_REWARD } from './quests.ts';
import type { ItemCount } from './story-episode.ts';

/** A quest outside the story: its giver, what it counts and pays, and where its progress is saved. */
export interface Errand {
  id: string;
  giverId: string;
  /** The counter field in its record. An errand counts one thing. */
  counter: 'hits' | 'kills';
  /** Item type that is handed over when the quest is reported. */
  brings?: string;
  items: readonly ItemCount[];
  /** Whether the reward is bound to the player. */
  keepsake?: boolean;
  /** Combat experience. */
  xp?: number;
  write(quest: QuestProgress, entry: QuestNote): QuestProgress;
}

/** All errands. The doctor's are generated from `MEDIC_FOLLOWUPS`. */
export const ERRANDS: readonly Errand[] = [
  {
    id: COURAGE_QUEST_ID,
    giverId: COURAGE_UNCLE.id,
    counter: 'hits',
    items: COURAGE_REWARD,
    keepsake: true,
    write: (quest, entry) => ({ ...quest, courage: { ...quest.courage, ...entry } }),
  },
  {
    id: MEDIC_QUEST_ID,
    giverId: MEDIC_ID,
    counter: 'kills',
    brings: 'supplies',
    ...MEDIC_REWARD,
    write: (quest, entry) => ({ ...quest, ...entry }),
  },
  ...MEDIC_FOLLOWUPS.map(({ id, items, xp }): Errand => ({
    id,
    giverId: MEDIC_ID,
    counter: 'kills',
    items,
    xp,
    write: (quest, entry) => {
      const { followups } = quest;
      return { ...quest, followups: { ...followups, [id]: { ...followups?.[id], ...entry } } };
    },
  })),
];

export const errandOf = (id: string): Errand | undefined => ERRANDS.find((errand) => errand.id === id);
