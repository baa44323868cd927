/*
 * Produces the current chapter two reward by revising the earlier one. Its stones and advanced
 * wards are taken out, newly planned amounts and craft supplies are merged in, and the gold is
 * reduced. Gear, food, medicine and experience still come from the earlier calculation.
 */
import { factoryStoryReward as rewardBefore } from './factory-story-rewards-v3.ts';
import { type EpisodeObjective, type ItemCount, type StoryReward, units } from './story-episode.ts';
import {
  FACTORY_CRAFT_SUPPLIES,
  mergeStoryItems,
  reducedStoryGold,
  STORY_SUPPLY_RARITIES,
} from './story-reward-supplies.ts';

/** Items whose amounts are newly planned; the older reward's other items stay. */
const REPLACED = new Set(['enhanceStone', 'rareEnhanceStone', 'advancedEnhanceStone', 'advancedEnhanceWard']);

/**
 * Stands in for the stones of the earlier milestones: chapter 35 drops its 2
 * `advancedEnhanceStone` and gets 3. Gear from those milestones is not in `REPLACED` and stays.
 */
const MILESTONE_STONES: Readonly<Record<number, readonly ItemCount[]>> = {
  11: units({ enhanceStone: 2 }),
  19: units({ rareEnhanceStone: 2, enhanceWard: 1 }),
  27: units({ rareEnhanceStone: 2, enhanceWard: 1 }),
  35: units({ advancedEnhanceStone: 3, advancedEnhanceWard: 1 }),
  45: units({ advancedEnhanceStone: 4, advancedEnhanceWard: 2 }),
};

export function factoryStoryReward(chapter: number, minLevel: number, objective: EpisodeObjective): StoryReward {
  // Old stones must be filtered out before the merge, or amounts from both plans would enter it.
  const before = rewardBefore(chapter, minLevel, objective);
  return {
    ...before,
    items: mergeStoryItems([
      ...before.items.filter(([type]) => !REPLACED.has(type)),
      ...workStones(minLevel, objective),
      ...(MILESTONE_STONES[chapter] ?? []),
      ...(FACTORY_CRAFT_SUPPLIES[chapter] ?? []),
    ]),
    rewardGold: reducedStoryGold(before.rewardGold),
    rewardRarities: { ...before.rewardRarities, ...STORY_SUPPLY_RARITIES },
    rewardModelVersion: 4,
  };
}

/**
 * Only kills and crafting earn stones here, one and two respectively. Level 14 is where the rarer
 * kind begins, so crafting at level 13 gives two `enhanceStone` and at 14 two `rareEnhanceStone`.
 */
function workStones(level: number, objective: EpisodeObjective): ItemCount[] {
  const crafted = objective.kind === 'skill' && objective.skill === 'crafting';
  if (!crafted && objective.kind !== 'kills') return [];
  return [[level >= 14 ? 'rareEnhanceStone' : 'enhanceStone', crafted ? 2 : 1]];
}
