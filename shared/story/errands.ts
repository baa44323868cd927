import type { ItemUnit } from '../types/item.ts';
import type { QuestEntry, QuestNote, QuestProgress } from '../types/quests.ts';
import { COURAGE_QUEST_ID, COURAGE_REWARD, COURAGE_UNCLE, courageQuestView } from './courage-yard.ts';
import { MEDIC_FOLLOWUPS, MEDIC_ID, MEDIC_QUEST_ID, MEDIC_REWARD, questLists } from './doctor-quests.ts';
import type { ItemCount } from './story-episode.ts';

/** A quest outside the story: its giver, what it pays, how it is shown, and where its progress is saved. */
export interface Errand {
  id: string;
  giverId: string;
  /** Item type that is handed over when the quest is reported. */
  brings?: string;
  items: readonly ItemCount[];
  /** Whether the reward is bound to the player. */
  keepsake?: boolean;
  /** Combat experience. */
  xp?: number;
  /** Its entry in the journal; undefined until its giver offers it. */
  view(quest: QuestProgress, inventory: readonly ItemUnit[]): QuestEntry | undefined;
  write(quest: QuestProgress, entry: QuestNote): QuestProgress;
}

/** The doctor offers one quest after another. */
const doctorsView =
  (id: string): Errand['view'] =>
  (quest, inventory) => {
    const { active, available, completed } = questLists(quest, inventory);
    return [...active, ...available, ...completed].find((entry) => entry.id === id);
  };

/** All errands. The doctor's are generated from `MEDIC_FOLLOWUPS`. */
export const ERRANDS: readonly Errand[] = [
  {
    id: COURAGE_QUEST_ID,
    giverId: COURAGE_UNCLE.id,
    items: COURAGE_REWARD,
    keepsake: true,
    view: courageQuestView,
    write: (quest, entry) => ({ ...quest, courage: { ...quest.courage, ...entry } }),
  },
  {
    id: MEDIC_QUEST_ID,
    giverId: MEDIC_ID,
    brings: 'supplies',
    ...MEDIC_REWARD,
    view: doctorsView(MEDIC_QUEST_ID),
    write: (quest, entry) => ({ ...quest, ...entry }),
  },
  ...MEDIC_FOLLOWUPS.map(({ id, items, xp }): Errand => ({
    id,
    giverId: MEDIC_ID,
    items,
    xp,
    view: doctorsView(id),
    write: (quest, entry) => {
      const { followups } = quest;
      return { ...quest, followups: { ...followups, [id]: { ...followups?.[id], ...entry } } };
    },
  })),
];

export const errandOf = (id: string): Errand | undefined => ERRANDS.find((errand) => errand.id === id);

interface Holder {
  quest?: QuestProgress | null;
  inventory?: readonly ItemUnit[] | null;
}

/** The journal's entries of all errands that are offered, under way or done, or only of one giver's. */
export const errandEntries = ({ quest, inventory }: Holder, giverId?: string): QuestEntry[] =>
  ERRANDS.filter((errand) => !giverId || errand.giverId === giverId).flatMap(
    ({ view }) => view(quest ?? {}, inventory ?? []) ?? [],
  );
