import type { Point } from '../../../shared/types/world.ts';
import { distance } from '../../../shared/world/world.ts';

/** Somebody or something that an enemy can go for. */
export interface Prey extends Point {
  id: string;
  /** How much farther than others they are noticed. */
  aggroMultiplier?: unknown;
}

/** What keeps an enemy from those whom it sees: a noise that it goes after, or nothing at all while it gropes about. */
export interface Distraction {
  lure?: Prey;
  until: number;
}

export interface Senses extends Point {
  /** Tiles that it sees. */
  range: number;
  /** Whether nothing stands between. */
  sees(at: Point): boolean;
  distraction?: Distraction;
}

/** Whom or what an enemy goes for: whatever distracts it, or else the nearest whom it sees. */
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
