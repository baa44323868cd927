import { twoDigits } from '../kit/numbers.ts';
import type { SkillName } from '../types/self.ts';
/** How much a player does for an episode, and how it is counted. */
export type EpisodeObjective =
  | { kind: 'kills'; mapId: string; total: number }
  /** Units of a type, handed over with the report. */
  | { kind: 'collect'; type: string; total: number }
  | { kind: 'visit'; target: string; total: 1 }
  /** Mastery XP won since the episode was accepted. */
  | { kind: 'skill'; skill: SkillName; total: number }
  | { kind: 'dungeon'; total: 1 };

export interface StoryGiver {
  name: string;
  mapId: string;
}

export type ItemCount = readonly [type: string, count: number];

export const units = (counts: Readonly<Record<string, number>>): readonly ItemCount[] => Object.entries(counts);

export interface StoryReward {
  /** Each type once. */
  items: readonly ItemCount[];
  rewardGold: number;
  rewardCombatXp: number;
  rewardRarities: Readonly<Record<string, string>>;
  /** The level that the reward is sized for. */
  rewardLevel: number;
  rewardModelVersion: 2 | 3 | 4;
}

export interface StoryEpisode extends StoryReward {
  id: string;
  storyChapter: 1 | 2;
  /** The episode's number within its chapter. */
  chapter: number;
  storyName: string;
  episodeCount: number;
  name: string;
  description: string;
  giver: string;
  minLevel: number;
  objectives: readonly EpisodeObjective[];
  /** What the episode paid before rewards had versions. */
  originalItems: readonly ItemCount[];
  /** Mastery XP on top of the reward. */
  xp?: readonly [skill: SkillName, amount: number];
  /** Chapter two: what the episode means for those who wait. */
  outcome?: string;
}

/** A chapter's episode ids are saved identities: a prefix and the number in two digits. */
export const episodeId = (prefix: string, number: number): string => `${prefix}-${twoDigits(number)}`;

export const kills = (mapId: string, total: number): EpisodeObjective => ({ kind: 'kills', mapId, total });
export const collect = (type: string, total: number): EpisodeObjective => ({ kind: 'collect', type, total });
export const skill = (skill: SkillName, total: number): EpisodeObjective => ({ kind: 'skill', skill, total });
export const visit = (target: string): EpisodeObjective => ({ kind: 'visit', target, total: 1 });
