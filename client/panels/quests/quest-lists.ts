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
  /** The quest to begin next, which goes on with what was finished last. */
  offered?: QuestEntry;
  /** All episodes of both chapters, including later ones. They are many, and listed only for whoever opens the journal. */
  readonly chapters: readonly [QuestEntry[], QuestEntry[]];
}

export function questBook(player: SelfState, names: Names): QuestBook {
  const story = dojoPlayerQuests(player, names);
  // The way from the uncle to the doctor comes first.
  const errands = [courageMedicQuestView(player.quest) ?? [], errandEntries(player)].flat();
  const journeys = journeyEntries(player);
  const isDone = ({ completed }: QuestEntry): boolean => completed;
  const isOffered = ({ status }: QuestEntry): boolean => status === 'available';
  const isOpen = (quest: QuestEntry): boolean => !isDone(quest) && !isOffered(quest);
  const [errand, episode] = [errands.find(isOffered), story.available[0]];
  const tellsOn = latest(story.completed) > latest(errands) && !!episode && !episode.tooEarly;
  return {
    active: [...errands.filter(isOpen), ...story.active, ...journeys.filter(isOpen)],
    completed: [...errands.filter(isDone), ...story.completed, ...journeys.filter(isDone)],
    offered: tellsOn ? episode : (errand ?? episode),
    get chapters() {
      return [dojoChapterEntries(player, names, 1), dojoChapterEntries(player, names, 2)] as const;
    },
  };
}

const latest = (quests: readonly QuestEntry[]): number =>
  Math.max(0, ...quests.map(({ completedAt }) => completedAt ?? 0));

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
