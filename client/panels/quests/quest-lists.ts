import { expansionJourneyQuests } from '../../../shared/districts/expansion-journey.ts';
import { own } from '../../../shared/kit/own.ts';
import { courageMedicQuestView } from '../../../shared/story/courage-yard.ts';
import { dojoChapterEntries, dojoPlayerQuests, type Names } from '../../../shared/story/dojo-quests.ts';
import { errandEntries } from '../../../shared/story/errands.ts';
import type { QuestEntry } from '../../../shared/types/quests.ts';
import type { SelfState } from '../../../shared/types/self.ts';

/** All quests of a player as the journal lists them. */
export interface QuestBook {
  active: QuestEntry[];
  completed: QuestEntry[];
  /** All episodes of both chapters, including later ones. They are many, and listed only for whoever opens the journal. */
  readonly chapters: readonly [QuestEntry[], QuestEntry[]];
}

export function questBook(player: SelfState, names: Names): QuestBook {
  const story = dojoPlayerQuests(player, names);
  // The way from the uncle to the doctor comes first.
  const errands = [courageMedicQuestView(player.quest) ?? [], errandEntries(player)]
    .flat()
    .filter(({ status }) => status !== 'available');
  const journeys = journeyEntries(player);
  const isDone = ({ completed }: QuestEntry): boolean => completed;
  const isOpen = ({ completed }: QuestEntry): boolean => !completed;
  return {
    active: [...errands.filter(isOpen), ...story.active, ...journeys.filter(isOpen)],
    completed: [...errands.filter(isDone), ...story.completed, ...journeys.filter(isDone)],
    get chapters() {
      return [dojoChapterEntries(player, names, 1), dojoChapterEntries(player, names, 2)] as const;
    },
  };
}

const JOURNEY = 'expansion-journey-';

function journeyEntries(player: SelfState): QuestEntry[] {
  return expansionJourneyQuests(player).map((journey) => {
    const objectives = journey.objectives.map((objective, i) => ({ ...objective, id: String(i) }));
    return {
      ...journey,
      objectives,
      name: journey.title,
      next: objectives.find(({ done }) => !done),
      completedAt: own(player.quest?.expansionJourney ?? {}, journey.id.slice(JOURNEY.length))?.completedAt,
    };
  });
}
