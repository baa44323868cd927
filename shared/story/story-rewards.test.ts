/*
 * Pins the story rewards: what selected episodes give now, and what players who finished under
 * earlier rules are shown. Rewards are turned into short strings, so that a type, an amount and
 * their order are compared at once. The remaining tests check every episode against the item table
 * and try the two reward helpers directly.
 */
import { expect, test } from 'vitest';
import { ITEMS } from '../items/rules.ts';
import { ALL_STORY_QUESTS, DOJO_QUESTS, dojoQuestLists } from './dojo-quests.ts';
import { FACTORY_QUESTS } from './factory-story.ts';
import { mergeStoryItems, reducedStoryGold } from './story-reward-supplies.ts';

/**
 * Keeps the order of the rows, so a reward with the same items in another order fails.
 */
const bag = (items: readonly (readonly [string, number])[]): string =>
  items.map(([type, count]) => `${type} ${count}`).join(', ');

// Each row holds the chapter, the episode number, the items, the gold and the combat experience.
test.each([
  [DOJO_QUESTS, 1, 'bandage 2', 10, 40],
  [
    DOJO_QUESTS,
    18,
    'bandage 5, medkit 1, material-17lbros 1, material-gjrlqe 2, material-1vbd06n 1, enhanceStone 1',
    120,
    1200,
  ],
  [DOJO_QUESTS, 30, 'reinforcedCrowbar 1, serum2 6, medkit 3, rareEnhanceStone 3, enhanceWard 1', 800, 21_600],
  [FACTORY_QUESTS, 1, 'food 1, bandage 2', 60, 3000],
  [FACTORY_QUESTS, 11, 'food 1, bandage 2, gear-freight-bag 1, enhanceStone 2', 230, 36_000],
  [FACTORY_QUESTS, 20, 'medkit 3, food 2, serum2 1, rareEnhanceStone 1', 310, 224_600],
  [
    FACTORY_QUESTS,
    45,
    'medkit 4, serum2 2, food 3, weapon-riverGlaive 1, rareEnhanceStone 1, advancedEnhanceStone 4, advancedEnhanceWard 2',
    1250,
    70_000,
  ],
] as const)('the reward of an episode %#', (chapter, number, items, gold, xp) => {
  // Episode numbers start at 1 and the array at 0.
  const episode = chapter[number - 1]!;
  expect([bag(episode.items), episode.rewardGold, episode.rewardCombatXp]).toEqual([items, gold, xp]);
});

test('every reward is made of things that exist, each once', () => {
  for (const { id, items, originalItems } of ALL_STORY_QUESTS) {
    const types = items.map(([type]) => type);
    // The set is smaller than the list if a type appears twice. The id stands on both sides only
    // to name the episode in a failure.
    expect([id, new Set(types).size]).toEqual([id, types.length]);
    expect([...types, ...originalItems.map(([type]) => type)].filter((type) => !ITEMS[type])).toEqual([]);
  }
});

test('older players see the reward that they were given', () => {
  const done = (id: string, record: object) => {
    // All episodes are completed, because the list of completed ones ends at the first gap and
    // might not reach the one asked for.
    const dojoStory = Object.fromEntries(ALL_STORY_QUESTS.map((episode) => [episode.id, { completed: true }]));
    const { completed } = dojoQuestLists({ dojoStory: { ...dojoStory, [id]: { completed: true, ...record } } });
    return completed.find((entry) => entry.id === id)!.rewards.join(', ');
  };
  // A version 2 record keeps the former 2,400 gold and shows no crafting materials; the same
  // episode now gives 120, a twentieth.
  expect(done('dojo-story-18', { rewardVersion: 2 })).toBe(
    'bandage ×5, medkit ×1, ทอง +2,400, ความชำนาญต่อสู้ +1,200 XP · รางวัลช่วง Lv.6',
  );
  expect(done('factory-story-11', { rewardVersion: 2 })).toBe(
    'food ×1, bandage ×2, gear-freight-bag ×1 · Epic +0, ทอง +4,600, ความชำนาญต่อสู้ +36,000 XP · รางวัลช่วง Lv.12',
  );
  // Without a version only the original item is shown, with no gold, experience or level. In the
  // next case the saved `awardedReward` takes the place of the computed one, and its gold of 0 is
  // left out of the text.
  expect(done('dojo-story-15', {})).toBe('jacket ×1 · Common +0');
  expect(
    done('dojo-story-15', {
      rewardVersion: 2,
      awardedReward: { items: [['cloth', 9]], rewardGold: 0, rewardCombatXp: 7 },
    }),
  ).toBe('cloth ×9, ความชำนาญต่อสู้ +7 XP · รางวัลช่วง Lv.5');
});

test('gold goes down to a twentieth in tens, and equal things make one row', () => {
  // 1100 / 200 is 5.5, which rounds to 6 and gives 60; 350 / 200 is 1.75 and gives 20. A negative
  // amount ends at 0.
  expect([1100, 350, 0, -900].map(reducedStoryGold)).toEqual([60, 20, 0, 0]);
  expect(mergeStoryItems([['bandage', 2], ['cloth', 1], ['bandage', 3]])).toEqual([['bandage', 5], ['cloth', 1]]); // prettier-ignore
});
