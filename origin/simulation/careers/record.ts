import type { TitleMetric } from '../../../shared/careers/survivor-progress.ts';
import type { LoginRecords } from '../../../shared/progress/login-rewards.ts';
import type { SkillEffect, SurvivorRoleRecord, SurveyRow } from '../../../shared/types/careers.ts';
import type { BuildModifiers, SpecializationMechanic } from '../../../shared/careers/survivor-builds.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import type { Position } from '../../../shared/types/world.ts';
import type { RadioRecord } from './radio/record.ts';
import type { Swing } from './technique.ts';

/** An effect of a skill that lasts for a while. */
export interface RunningEffect extends SkillEffect {
  /** Added to the build's modifiers while the effect runs. */
  mods?: Partial<BuildModifiers>;
  /** The only enemy that the effect applies to. */
  target?: string;
  /** How much it does each time. */
  amount?: number;
}

/** A device that a skill has placed on the ground. */
export interface RoleDevice extends Position {
  id: string;
  type: string;
  skillId: string;
  name: string;
  owner: string;
  radius: number;
  until: number;
  /** Strength, from the rank and build of the player who placed it. */
  power: number;
  /** The specialization mechanic of the player who placed it. */
  mechanic?: Readonly<SpecializationMechanic>;
  /** What is left of it: health, blows or uses, by its type. */
  left: number;
  /** When it next heals or feeds players. */
  pulseAt: number;
  /** Players and enemies that it has already affected. */
  done: string[];
  /** Ids of its owner's units that are stored in it. */
  items?: string[];
}

/** A player's roles, achievements and daily rewards. */
export interface Career extends LoginRecords {
  role: SurvivorRoleRecord;
  /** Rises with every change of `role`; values computed from it are cached by this number. */
  version: number;

  focus: number;
  /** When each skill may be used again. Changing role or gear doesn't shorten it. */
  readyAt: Record<string, number>;
  sharedReadyAt: number;
  /** The weapon technique that is being wound up. */
  swing?: Swing;
  /** When the player last avoided a blow, and of which enemy. */
  dodgedAt?: number;
  dodgedFrom?: string;
  effects: RunningEffect[];
  /** Modifiers from the area under the player, while they stand in it. */
  ground: Partial<BuildModifiers>;
  easedWalking?: number;
  survey: SurveyRow[];
  /** Units that the player left in caches and that nobody has taken yet. */
  supplies: ItemUnit[];
  /** Health lately lost to enemies: whoever heals it gets role experience. */
  wound: { hp: number; at: number };

  /** Rises with everything that titles count, so that views know when to look again. */
  feats: number;
  deeds: Partial<Record<TitleMetric, number>>;
  fish: Record<string, number>;
  /** Outer districts, in the order of the first visit. */
  visited: string[];
  fishOrders: { day: number; delivered: number };
  radio?: RadioRecord;
}
