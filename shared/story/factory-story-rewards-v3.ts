/*
 * Calculates the earlier form of a chapter two reward, on which the current one is built. Gold and
 * experience grow with the required level and are scaled by the kind of objective and, for kills,
 * by their number. Items depend on kind and level, and certain chapters add a milestone on top.
 * The last chapter replaces the usual items and gold but keeps the usual formula for experience.
 */
import { combatNextLevelXp } from '../body/town.ts';
import { type EpisodeObjective, type ItemCount, type StoryReward, units } from './story-episode.ts';
import type { Grade } from '../types/item.ts';

/**
 * These amounts are added to the ordinary reward, not put in its place, except that chapter 45 has
 * no ordinary gold to add to.
 */
interface Milestone {
  gold: number;
  items: readonly ItemCount[];
  rarities?: Readonly<Record<string, Grade>>;
}

/** Higher rewards for the last episode of each district. */
export const FACTORY_REWARD_MILESTONES = Object.freeze<Record<number, Milestone>>({
  11: { gold: 2500, items: units({ 'gear-freight-bag': 1 }), rarities: { 'gear-freight-bag': 'Epic' } },
  19: { gold: 4000, items: units({ 'gear-campus-feet': 1 }), rarities: { 'gear-campus-feet': 'Epic' } },
  27: { gold: 6000, items: units({ 'weapon-runwayKnife': 1 }), rarities: { 'weapon-runwayKnife': 'Epic' } },
  35: {
    gold: 8000,
    items: units({ advancedEnhanceStone: 2, advancedEnhanceWard: 1 }),
  },
  45: {
    gold: 25_000,
    items: units({ 'weapon-riverGlaive': 1, advancedEnhanceStone: 2, advancedEnhanceWard: 1 }),
    rarities: { 'weapon-riverGlaive': 'Legendary' },
  },
});

/**
 * A kind without an entry, such as a dungeon, makes the reward calculation throw when it unpacks
 * the factors.
 */
const FACTORS: Readonly<Record<string, { gold: number; xp: number }>> = {
  visit: { gold: 0.55, xp: 0.012 },
  collect: { gold: 0.85, xp: 0.02 },
  skill: { gold: 1.05, xp: 0.025 },
  kills: { gold: 1.2, xp: 0.035 },
};

const STONE_RARITIES = {
  enhanceStone: 'Uncommon',
  rareEnhanceStone: 'Epic',
  advancedEnhanceStone: 'Legendary',
  advancedEnhanceWard: 'Cosmic',
} as const;

const FINAL = 45;
const FINAL_ITEMS = units({ medkit: 4, serum2: 2, food: 3 });

export function factoryStoryReward(chapter: number, minLevel: number, objective: EpisodeObjective): StoryReward {
  const { kind, total } = objective;
  const milestone = FACTORY_REWARD_MILESTONES[chapter];
  // 24 kills count as normal effort. The limits keep 12 kills at 0.8 instead of 0.5, and 36 at 1.4
  // instead of 1.5.
  const effort = kind === 'kills' ? Math.min(1.4, Math.max(0.8, total / 24)) : 1;
  const { gold, xp } = FACTORS[kind]!;
  // Rounded to full hundreds. For 24 kills at level 12, 2000 + 1800 = 3800, times 1.2 is 4560,
  // which becomes 4600.
  const work = Math.round(((2000 + 900 * (minLevel - 10)) * gold * effort) / 100) * 100;
  return {
    items: [...(chapter === FINAL ? FINAL_ITEMS : itemsFor(minLevel, objective)), ...(milestone?.items ?? [])],
    rewardGold: (chapter === FINAL ? 0 : work) + (milestone?.gold ?? 0),
    rewardCombatXp: Math.round((combatNextLevelXp(minLevel) * xp * effort) / 100) * 100,
    rewardRarities: { ...STONE_RARITIES, ...milestone?.rarities },
    rewardLevel: minLevel,
    rewardModelVersion: 3,
  };
}

function itemsFor(level: number, objective: EpisodeObjective): readonly ItemCount[] {
  const { total } = objective;
  const serum: ItemCount = [level >= 14 ? 'serum2' : 'serum1', 1];
  switch (objective.kind) {
    case 'visit':
      return [['food', 1], level >= 13 ? ['medkit', 1] : ['bandage', 2]];
    case 'collect':
      return [
        ['food', 1],
        ['medkit', level >= 16 ? 2 : 1],
      ];
    case 'kills': {
      // From level 13 there is one medkit for every ten kills begun, up to 4: 25 kills give 3.
      const care: ItemCount = level >= 13 ? ['medkit', Math.min(4, Math.ceil(total / 10))] : ['bandage', 4];
      return [care, ['food', 2], serum, ...(level >= 11 ? [['enhanceStone', 1] as const] : [])];
    }
  }
  // Skill objectives are the ones that leave the switch without a result. Medical and fitness are
  // handled by name, and the final line serves the remaining skill, crafting.
  const skill = objective.kind === 'skill' && objective.skill;
  // One medkit plus one for every 80 points begun: 80 gives 2 and 81 gives 3.
  if (skill === 'medical') return [['medkit', Math.ceil(total / 80) + 1], serum, ['food', 1]];
  if (skill === 'fitness') return units({ food: 2, energySmall: 2, medkit: 1 });
  return [['food', 1], ['medkit', 1], level >= 15 ? ['rareEnhanceStone', 1] : ['enhanceStone', 2]];
}
