/*
 * Computes what an episode of chapter one pays, in two layers. The older calculation derives item
 * amounts, gold and experience from the episode's number and objectives. The current one starts
 * from that result, merges in craft supplies, stones and wards, and passes the gold through a
 * reduction. Experience and level come through unchanged, so altering the older layer alters
 * today's rewards too.
 */
import { LEVEL_XP } from '../body/town.ts';
import type { EpisodeObjective, ItemCount, StoryReward } from './story-episode.ts';
import {
  DOJO_CRAFT_SUPPLIES,
  mergeStoryItems,
  reducedStoryGold,
  STORY_SUPPLY_RARITIES,
} from './story-reward-supplies.ts';

/** The values from which rewards of chapter one are computed. */
export interface DojoWork {
  /**
   * Counts from 1; a 0 would give band 0, for which `GOLD` has no entry.
   */
  chapter: number;
  minLevel: number;
  objectives: readonly EpisodeObjective[];
  originalItems: readonly ItemCount[];
}

const FINAL = 30;
/**
 * One entry per band, read at `band - 1`.
 */
const GOLD = [200, 350, 600, 1000, 1600, 2400, 3400, 4600, 6000, 8000];
/** Given once only; amounts of all other items may be raised. */
const SINGLE = new Set(['sakuraKey', 'backpack', 'jacket', 'reinforcedCrowbar']);
const GEAR_RARITIES = {
  backpack: 'Uncommon',
  jacket: 'Rare',
  reinforcedCrowbar: 'Epic',
  sakuraKey: 'Epic',
} as const;

const hasKills = ({ objectives }: DojoWork): boolean => objectives.some(({ kind }) => kind === 'kills');

/** Rewards of chapter one from before crafting supplies replaced most of the gold. */
export function dojoRewardBefore(work: DojoWork): StoryReward {
  const { chapter, originalItems } = work;
  const final = chapter === FINAL;
  // Three chapters share a band: 1 to 3 give 1, 4 to 6 give 2, and 28 onwards give 10.
  const band = Math.min(10, Math.floor((chapter - 1) / 3) + 1);
  // Rises from 2 in band 1 to 6 from band 8 on. It only lifts smaller amounts; larger ones stay.
  const least = Math.min(6, 2 + Math.floor(band / 2));
  const items = originalItems.map(([type, count]): ItemCount => [
    type,
    SINGLE.has(type) ? count : Math.max(count, least),
  ]);
  if (band >= 6 && !items.some(([type]) => type === 'medkit' || type === 'sakuraKey'))
    items.push(['medkit', final ? 3 : 1]);
  // The difference between two neighbouring table entries; band 1 has no predecessor and counts
  // from 0.
  const span = LEVEL_XP[band - 1]! - (LEVEL_XP[band - 2] ?? 0);
  const share = final ? 0.12 : hasKills(work) ? 0.06 : 0.03;
  return {
    items,
    rewardGold: GOLD[band - 1]! * (final ? 2 : 1),
    rewardCombatXp: Math.max(40, Math.round(span * share)),
    rewardRarities: GEAR_RARITIES,
    rewardLevel: band,
    rewardModelVersion: 2,
  };
}

export function dojoStoryReward(work: DojoWork): StoryReward {
  const before = dojoRewardBefore(work);
  return {
    ...before,
    items: mergeStoryItems([
      ...before.items,
      ...(DOJO_CRAFT_SUPPLIES[work.chapter] ?? []),
      ...stones(work),
      ...(work.chapter === 24 || work.chapter === FINAL ? [['enhanceWard', 1] as const] : []),
    ]),
    rewardGold: reducedStoryGold(before.rewardGold),
    rewardRarities: { ...before.rewardRarities, ...STORY_SUPPLY_RARITIES },
    rewardModelVersion: 4,
  };
}

function stones(work: DojoWork): ItemCount[] {
  const { chapter, minLevel } = work;
  // Below level 4 there are none. Above that, an episode needs a kills objective or chapter 28 or
  // later: chapter 30 at level 8 gives three `rareEnhanceStone`.
  if (minLevel < 4 || !(hasKills(work) || chapter >= 28)) return [];
  return [[minLevel >= 8 ? 'rareEnhanceStone' : 'enhanceStone', chapter === FINAL ? 3 : 1]];
}
