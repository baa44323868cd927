import type { Point } from '../../../shared/types/world.ts';
import { distance } from '../../../shared/world/world.ts';

/** Whatever an enemy can hunt: a player, or a lure. */
export interface Prey extends Point {
  id: string;
  /** Factor for the distance at which they are noticed. */
  aggroMultiplier?: unknown;
}

/** Keeps an enemy from hunting players: it follows a lure or, without one, wanders about. */
export interface Distraction {
  lure?: Prey;
  until: number;
}

export interface Senses extends Point {
  /** Tiles that the enemy sees. */
  range: number;
  /** Whether no wall stands between. */
  sees(at: Point): boolean;
  distraction?: Distraction;
}

/** What an enemy hunts: its lure, or else the nearest player it sees. */
export function choosePrey(enemy: Senses, people: readonly Prey[]): Prey | undefined {
  if (enemy.distraction) return enemy.distraction.lure;
  let nearest: Prey | undefined;
  let reach = Infinity;
  for (const person of people) {
    const away = distance(enemy, person);
    if (away >= reach || away > enemy.range * Number(person.aggroMultiplier ?? 1) || !enemy.sees(person)) continue;
    reach = away;
    nearest = person;
  }
  return nearest;
}
