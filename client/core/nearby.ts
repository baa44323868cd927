import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { Point } from '../../shared/types/world.ts';
import { distance, getMap, objectsInSnapshot } from '../../shared/world/world.ts';
import type { Nearby } from './hud-texts.ts';

const REACH = 2.4;

/**
 * The nearest thing that can be used or picked up; of two as near, the one listed first. Where friends fight side by
 * side, a pile that still belongs to somebody else comes after everything else.
 */
export function nearestThing(state: StateSnapshot): Nearby | undefined {
  let nearest: Nearby | undefined;
  let least = Infinity;
  for (const list of [objectsInSnapshot(state), state.drops] as Nearby[][])
    for (const thing of list) {
      const away = distance(state.self, thing);
      const rank = away + ('canLoot' in thing && !thing.canLoot ? REACH : 0);
      if (away >= REACH || rank >= least) continue;
      least = rank;
      nearest = thing;
    }
  return nearest;
}

/** In the open nobody means somebody farther away. In a room everybody is at hand. */
const AT_HAND = 4;

/** The nearest person of those in view, for players who are too far from everything: they walk there. */
export function nearestPerson(state: StateSnapshot, inView: ReadonlySet<string>): Nearby | undefined {
  const { self } = state;
  const reach = getMap(self.mapId).indoor ? Infinity : AT_HAND;
  const away = (person: Point): number => distance(self, person);
  const people = objectsInSnapshot(state).filter(({ npc, id, ...at }) => npc && inView.has(id) && away(at) <= reach);
  return people.sort((a, b) => away(a) - away(b))[0] as Nearby | undefined;
}
