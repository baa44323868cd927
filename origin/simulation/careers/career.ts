import {
  SURVIVOR_BUILD_RULES,
  buildConfig,
  combatBuildLevel,
  type BuildModifier,
  type Survivor,
  type SurvivorBuildConfig,
} from '../../../shared/careers/survivor-builds.ts';
import { selectedSurvivorRole } from '../../../shared/careers/survivor-roles.ts';
import type { RolePractice, SurvivorRoleId } from '../../../shared/types/careers.ts';
import { isSafePosition } from '../../../shared/world/world.ts';
import type { Player } from '../game.ts';
import type { Career } from './record.ts';

export const careerOf = (player: Player): Career =>
  (player.career ??= {
    role: {},
    version: 0,
    focus: SURVIVOR_BUILD_RULES.focusMax,
    readyAt: {},
    sharedReadyAt: 0,
    effects: [],
    ground: {},
    survey: [],
    supplies: [],
    wound: { hp: 0, at: 0 },
    feats: 0,
    deeds: {},
    fish: {},
    visited: [],
    fishOrders: { day: 0, delivered: 0 },
  });

/** The player's record in the form that the career rules take. */
export const survivorOf = (player: Player): Survivor => ({
  skills: player.self.skills,
  combatXpOffset: player.self.combatXpOffset,
  survivorRole: careerOf(player).role,
});

export const roleOf = (player: Player): SurvivorRoleId => selectedSurvivorRole({ survivorRole: careerOf(player).role });

export function practiceOf({ role }: Career, id: SurvivorRoleId): RolePractice {
  role.masteries ??= {};
  return (role.masteries[id] ??= {});
}

const builds = new WeakMap<Career, { version: number; level: number; config: SurvivorBuildConfig }>();

/** The player's current build; cached until their career or level changes. */
export function buildOf(player: Player): SurvivorBuildConfig {
  const career = careerOf(player);
  const level = combatBuildLevel(player.self);
  const known = builds.get(career);
  if (known?.version === career.version && known.level === level) return known.config;
  const config = buildConfig(survivorOf(player));
  builds.set(career, { version: career.version, level, config });
  return config;
}

/** What build, ground and running effects add to one of the player's figures. */
export function roleStat(player: Player, key: BuildModifier): number {
  const { effects, ground } = careerOf(player);
  const own = buildOf(player).modifiers[key] + (ground[key] ?? 0);
  return effects.reduce((sum, { mods }) => sum + (mods?.[key] ?? 0), own);
}

/** How much of the usual fatigue walking costs, as a share of 1. */
export const walkingEase = (player: Player): number => 1 - (careerOf(player).easedWalking ?? 0);

/** Roles and builds may be changed only by players who are safe and idle. */
export function mayConfigure({ self }: Player): boolean {
  const busy = self.resting || self.training || self.restaurantMeal || self.pendingConsumable || self.vehicle?.active;
  return !self.dead && !busy && isSafePosition(self);
}
