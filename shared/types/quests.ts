/** Saved progress of a player's quests, and their entries in the journal. Times are server milliseconds. */

export interface QuestProgress {
  /** Whether the doctor's main quest is completed. */
  completed?: boolean;
  completedAt?: number;
  kills?: number;
  /** The doctor's later quests, by id. */
  followups?: Record<string, FollowupProgress>;
  courage?: CourageProgress | null;
  /** Episodes of both story chapters, by id. */
  dojoStory?: Record<string, StoryProgress>;
  canal77?: Record<string, CanalQuestRecord>;
  /** Exploration of the districts, by map. */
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
  /** Bare-handed hits at the man on the post. */
  hits?: number;
  completed?: boolean;
  completedAt?: number;
  medicMetAt?: number;
}

export interface StoryProgress {
  accepted?: boolean;
  acceptedAt?: number;
  /** Progress by the objective's index in the episode. */
  progress?: Record<string, number>;
  /** Experience when the quest was accepted; skill objectives count from there. */
  skillStart?: Record<string, number>;
  completed?: boolean;
  completedAt?: number;
  rewardVersion?: number;
  awardedReward?: Record<string, unknown>;
}

/** What a deed or a talk changes in a quest's record. */
export type QuestNote = FollowupProgress & CourageProgress & StoryProgress;

export interface CanalQuestRecord {
  accepted?: boolean;
  /** Whether the work is done and can be reported. */
  ready?: boolean;
  completed?: boolean;
  completedAt?: number;
}

export interface JourneyRecord {
  visitedAt: number;
  kills: number;
  /** 1 once the player has been credited with the district's boss. */
  bosses: number;
  completedAt?: number;
}

export interface RouteGateRecord {
  inspected?: boolean;
  threatsCleared?: number;
  opened?: boolean;
}

/** "locked" is for later story episodes, which are shown in advance. */
export type QuestStatus = 'available' | 'active' | 'ready' | 'completed' | 'locked';

export interface QuestObjective {
  id: string;
  label: string;
  current: number;
  total: number;
  mapId?: string;
  /** Description of the place. */
  location: string;
  done: boolean;

  /** Story objectives only: the kind of work, and its item, enemy or mastery. */
  kind?: string;
  type?: string;
  target?: string;
  skill?: string;
  /** What the person to visit says about it. */
  answer?: string;
}

export interface QuestEntry {
  /** The id that commands about this quest contain. */
  id: string;
  name: string;
  description: string;
  giver: string;
  /** Id of the giver's object, for story quests. */
  giverId?: string;
  status: QuestStatus;
  completed: boolean;
  completedAt?: number;
  objectives: QuestObjective[];
  stepsDone: number;
  /** The first objective that isn't completed. */
  next?: QuestObjective;
  rewards: string[];

  /** For story quests. */
  storyChapter?: 1 | 2;
  storyName?: string;
  chapter?: number;
  episodeCount?: number;
  minLevel?: number;
  /** Whether the player's level is too low to accept it. */
  tooEarly?: boolean;
}

export interface QuestLists {
  active: QuestEntry[];
  completed: QuestEntry[];
  available: QuestEntry[];
}
