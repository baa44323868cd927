import { RULES } from '../items/rules.ts';

export const SPRINT = Object.freeze({
  /** Tiles per second. */
  speed: 4,
  fatiguePerSecondMultiplier: 1.4,
});

/** The fields of a player that may keep them from running. */
export interface Runner {
  sprinting?: boolean;
  deadUntil?: unknown;
  dead?: unknown;
  resting?: unknown;
  training?: unknown;
  taxiRide?: unknown;
  vehicle?: { active?: unknown; taxi?: unknown } | null;
  introEscort?: unknown;
  introQuestLock?: unknown;
}

export function sprintAllowed(p: Runner | null | undefined): boolean {
  if (!p || p.deadUntil || p.dead || p.resting || p.training) return false;
  return !(p.taxiRide || p.vehicle?.active || p.vehicle?.taxi || p.introEscort || p.introQuestLock);
}

const sprints = (p: Runner | null | undefined): boolean => Boolean(p?.sprinting) && sprintAllowed(p);

/** Tiles per second before buffs and fatigue. */
export const onFootSpeed = (p: Runner | null | undefined): number => (sprints(p) ? SPRINT.speed : RULES.speed);

/** Factor for fatigue by time: it is paid by the tile, and a sprinter covers more tiles in a second. */
export const sprintFatigueMultiplier = (p: Runner | null | undefined): number =>
  sprints(p) ? (SPRINT.fatiguePerSecondMultiplier * RULES.speed) / SPRINT.speed : 1;
