import type { QuestProgress } from '../types/quests.ts';
import { COURAGE_QUEST_ID, COURAGE_REWARD, COURAGE_UNCLE } from './courage-yard.ts';
import { MEDIC_FOLLOWUPS, MEDIC_ID, MEDIC_QUEST_ID, MEDIC_REWARD } from './quests.ts';
import type { ItemCount } from './story-episode.ts';

type Entry = Record<string, unknown>;

/** What somebody asks for outside the story: who it is, what they count and pay, and where it is written down. */
export interface Errand {
  id: string;
  giverId: string;
  /** The field of its record that counts. */
  counter: 'hits' | 'kills';
  /** A type that is handed over with the report. */
  brings?: string;
  items: readonly ItemCount[];
  /** It stays with whom it was given to. */
  keepsake?: boolean;
  /** Combat mastery. */
  xp?: number;
  write(quest: QuestProgress, entry: Entry): QuestProgress;
}

/** Every errand once. An errand of the doctor's is a row of `MEDIC_FOLLOWUPS`. */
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
