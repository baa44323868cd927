import { twoDigits } from '../kit/numbers.ts';
import type { SkillName } from '../types/self.ts';
import type { Grade } from '../types/item.ts';
/** The objective of an episode, and how it is counted. */
export type EpisodeObjective =
  | { kind: 'kills'; mapId: string; total: number }
  /** Units of a type that are handed over with the report. */
  | { kind: 'collect'; type: string; total: number }
  /** `answer` is what the visited person says about it. */
  | { kind: 'visit'; target: string; total: 1; answer: string }
  /** Experience of a mastery since the episode was accepted. */
  | { kind: 'skill'; skill: SkillName; total: number }
  | { kind: 'dungeon'; total: 1 };

export interface StoryGiver {
  name: string;
  mapId: string;
}

export type ItemCount = readonly [type: string, count: number];

export const units = (counts: Readonly<Record<string, number>>): readonly ItemCount[] => Object.entries(counts);

export interface StoryReward {
  /** Each type at most once. */
  items: readonly ItemCount[];
  rewardGold: number;
  rewardCombatXp: number;
  rewardRarities: Readonly<Record<string, Grade>>;
  /** The level for which the reward is meant. */
  rewardLevel: number;
  rewardModelVersion: 2 | 3 | 4;
}

export interface StoryEpisode extends StoryReward {
  id: string;
  storyChapter: 1 | 2;
  /** Number of the episode within its chapter. */
  chapter: number;
  storyName: string;
  episodeCount: number;
  name: string;
  description: string;
  giver: string;
  minLevel: number;
  objectives: readonly EpisodeObjective[];
  /** Reward before rewards had versions. */
  originalItems: readonly ItemCount[];
  /** Experience on top of the reward. */
  xp?: readonly [skill: SkillName, amount: number];
  /** Chapter two only: what the episode achieves for the people inside. */
  outcome?: string;
}

/** Makes an episode's id. Saves refer to it, so it must not change. */
export const episodeId = (prefix: string, number: number): string => `${prefix}-${twoDigits(number)}`;

export const kills = (mapId: string, total: number): EpisodeObjective => ({ kind: 'kills', mapId, total });
export const collect = (type: string, total: number): EpisodeObjective => ({ kind: 'collect', type, total });
export const skill = (skill: SkillName, total: number): EpisodeObjective => ({ kind: 'skill', skill, total });
export const visit = (target: string, answer: string): EpisodeObjective => ({
  kind: 'visit',
  target,
  total: 1,
  answer,
});
