/*
 * Builds a player state for one quest and phase. All earlier quests count as completed, and the
 * chosen one is filled in as far as the phase demands. Depending on its kind, an objective is met
 * through a skill value, items in the inventory or a counter in the story entry.
 */
import { DOJO_QUESTS } from '../../../shared/story/dojo-quests.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import type { StoryProgress } from '../../../shared/types/quests.ts';
import type { SelfState } from '../../../shared/types/self.ts';

/**
 * The order counts: a phase's position goes into the revision of the interaction.
 */
export const PHASES = ['before', 'accepted', 'progress', 'ready', 'completed'] as const;
export type ReviewPhase = (typeof PHASES)[number];

/** Enough experience for every episode. */
const VETERAN = 1_000_000;

/** A player who has just reached that phase of an episode. */
export function dialogueReviewPlayer(index: number, phase: ReviewPhase): SelfState {
  const { id, giver, objectives } = DOJO_QUESTS[index]!;
  const skills: Record<string, number> = { combat: VETERAN, medical: 0, fitness: 0, crafting: 0 };
  const inventory: ItemUnit[] = [];
  const story: Record<string, StoryProgress> = Object.fromEntries(
    DOJO_QUESTS.slice(0, index).map((earlier) => [earlier.id, { accepted: true, completed: true, completedAt: 1 }]),
  );
  if (phase !== 'before') {
    const progress: Record<string, number> = {};
    // The entry holds the same `progress` object that the loop below fills, so counts added later
    // appear in it. Skills start from 0 here, which makes a skill's value equal to the gain since
    // accepting.
    story[id] = { accepted: true, acceptedAt: 2, progress, skillStart: { medical: 0, fitness: 0, crafting: 0 } };
    if (phase === 'completed') Object.assign(story[id], { completed: true, completedAt: 3 });
    if (phase === 'progress' || phase === 'ready')
      objectives.forEach((objective, i) => {
        // Half is rounded down: a total of 5 gives 2, and a total of 1 gives 0.
        const amount = phase === 'ready' ? objective.total : Math.floor(objective.total / 2);
        if (objective.kind === 'skill') skills[objective.skill] = amount;
        else if (objective.kind === 'collect')
          for (let n = 0; n < amount; n += 1) inventory.push({ id: `review-${i}-${n}`, type: objective.type });
        else progress[i] = amount;
      });
  }
  // Accepting doesn't start a new conversation.
  const talk = phase === 'accepted' ? 'before' : phase;
  // Each episode has its own block of five revisions, so no two episodes share one. For index 2,
  // `ready` gives 5 * 2 + 3 = 13, while `accepted` gives 10, the same as `before`.
  return {
    id: 'dialogue-review',
    name: 'ผู้เดินทาง',
    mapId: '',
    channel: 1,
    x: 0,
    y: 0,
    movement: {},
    hp: 100,
    maxHp: 100,
    level: 1,
    skills,
    inventory,
    equipment: {},
    quest: { dojoStory: story },
    interaction: { id: giver, kind: 'npc', revision: PHASES.length * index + PHASES.indexOf(talk) },
  };
}
