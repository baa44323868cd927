import type { TitleMetric } from '../../../shared/careers/survivor-progress.ts';
import type { LoginRecords } from '../../../shared/progress/login-rewards.ts';
import type { SkillEffect, SurvivorRoleRecord, SurveyRow } from '../../../shared/types/careers.ts';
import type { BuildModifiers, SpecializationMechanic } from '../../../shared/careers/survivor-builds.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import type { Position } from '../../../shared/types/world.ts';
import type { RadioRecord } from './radio/record.ts';
import type { Swing } from './technique.ts';

/** What a skill has left on somebody for a while. */
export interface RunningEffect extends SkillEffect {
  /** Added to the build's own modifiers while it runs. */
  mods?: Partial<BuildModifiers>;
  /** The one enemy that it counts for. */
  target?: string;
  /** How much it does each time. */
  amount?: number;
}

/** Something that a skill has put on the ground. */
export interface RoleDevice extends Position {
  id: string;
  type: string;
  skillId: string;
  name: string;
  owner: string;
  radius: number;
  until: number;
  /** What its maker's rank and build make of it. */
  power: number;
  /** The mechanic of its maker's specialization. */
  mechanic?: Readonly<SpecializationMechanic>;
  /** Health, blows or help that it has left, by its type. */
  left: number;
  /** When it gives help again. */
  pulseAt: number;
  /** Whom it has worked on, or who has taken from it. */
  done: string[];
  /** Units of its owner's supplies that wait here. */
  items?: string[];
}

/** How somebody plays and what they have achieved, beside their body and their bag. */
export interface Career extends LoginRecords {
  role: SurvivorRoleRecord;
  /** Rises with every change of `role`; what was worked out of it holds as long. */
  version: number;

  focus: number;
  /** When each skill is ready again. No change of role or gear makes it sooner. */
  readyAt: Record<string, number>;
  sharedReadyAt: number;
  /** The technique of their weapon, on its way. */
  swing?: Swing;
  /** When they last got out of the way of a blow, and whose it was. */
  dodgedAt?: number;
  dodgedFrom?: string;
  effects: RunningEffect[];
  /** What the ground under them adds, for as long as they stand there. */
  ground: Partial<BuildModifiers>;
  easedWalking?: number;
  survey: SurveyRow[];
  /** Left in a cache, fetched by nobody, and not yet taken back. */
  supplies: ItemUnit[];
  /** Health that enemies took lately: healing it is practice for whoever does. */
  wound: { hp: number; at: number };

  /** Rises with everything that titles count. */
  feats: number;
  deeds: Partial<Record<TitleMetric, number>>;
  fish: Record<string, number>;
  /** Outer districts, in the order of the first visit. */
  visited: string[];
  fishOrders: { day: number; delivered: number };
  radio?: RadioRecord;
}
