/** What the server keeps of a player's quests, and how a journal shows them. Times are server milliseconds. */

export interface QuestProgress {
  /** The doctor's main quest. */
  completed?: boolean;
  completedAt?: number;
  kills?: number;
  /** The doctor's later quests by id. */
  followups?: Record<string, FollowupProgress>;
  courage?: CourageProgress | null;
  /** Story episodes of both chapters by id. */
  dojoStory?: Record<string, StoryProgress>;
  canal77?: Record<string, CanalQuestRecord>;
  /** Exploration by district map. */
  expansionJourney?: Record<string, JourneyRecord>;
  'road-to-latkrabang'?: RouteGateRecord;
}

export interface FollowupProgress {
  accepted?: boolean;
  kills?: number;
  completed?: boolean;
  completedAt?: number;
}

export interface CourageProgress {
  accepted?: boolean;
  /** Bare-handed hits on the dummy. */
  hits?: number;
  completed?: boolean;
  completedAt?: number;
  medicMetAt?: number;
}

export interface StoryProgress {
  accepted?: boolean;
  acceptedAt?: number;
  /** The server's counters, by the objective's place in the episode. */
  progress?: Record<string, number>;
  /** Mastery XP at acceptance; skill objectives count from there. */
  skillStart?: Record<string, number>;
  completed?: boolean;
  completedAt?: number;
  rewardVersion?: number;
  awardedReward?: Record<string, unknown>;
}

export interface CanalQuestRecord {
  accepted?: boolean;
  /** The task is done and can be reported. */
  ready?: boolean;
  completed?: boolean;
  completedAt?: number;
}

export interface JourneyRecord {
  visitedAt: number;
  kills: number;
  /** 1 once a credited kill was the district's boss. */
  bosses: number;
  completedAt?: number;
}

export interface RouteGateRecord {
  inspected?: boolean;
  threatsCleared?: number;
  opened?: boolean;
}

/** Locked is a later story episode that is shown ahead of its time. */
export type QuestStatus = 'available' | 'active' | 'ready' | 'completed' | 'locked';

export interface QuestObjective {
  id: string;
  label: string;
  current: number;
  total: number;
  mapId?: string;
  /** Where, in words. */
  location: string;
  done: boolean;

  /** Of a story's work: how it is counted, and what, whom or which mastery it is about. */
  kind?: string;
  type?: string;
  target?: string;
  skill?: string;
}

export interface QuestEntry {
  /** What the commands of a quest carry. */
  id: string;
  name: string;
  description: string;
  giver: string;
  /** The giver's object; story entries only. */
  giverId?: string;
  status: QuestStatus;
  completed: boolean;
  completedAt?: number;
  objectives: QuestObjective[];
  stepsDone: number;
  /** The first objective that isn't done. */
  next?: QuestObjective;
  rewards: string[];

  /** Of a story's episode. */
  storyChapter?: 1 | 2;
  storyName?: string;
  chapter?: number;
  episodeCount?: number;
  minLevel?: number;
}

export interface QuestLists {
  active: QuestEntry[];
  completed: QuestEntry[];
  available: QuestEntry[];
}
