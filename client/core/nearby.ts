import { EXPANSION_ENTRY, isRoadOpen } from '../../shared/districts/expansion-route-gate.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { Point } from '../../shared/types/world.ts';
import { distance, isInside, objectsInSnapshot } from '../../shared/world/world.ts';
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
  // The mechanic at the port has nothing left to repair.
  return nearest?.id === EXPANSION_ENTRY.engineerId && isRoadOpen(state) ? { ...nearest, action: '' } : nearest;
}

/** In the open, and in a fight in the ring, nobody means somebody farther away or out of view. */
const AT_HAND = 4;

/**
 * The nearest person whom players mean who are too far from everything: they walk there. In a room everybody is at
 * hand, also behind one's back.
 */
export function nearestPerson(state: StateSnapshot, inView: ReadonlySet<string>): Nearby | undefined {
  const { self } = state;
  const inRoom = isInside(self.mapId) && !self.canal77?.participant;
  const away = (person: Point): number => distance(self, person);
  const people = objectsInSnapshot(state).filter(
    ({ npc, id, ...at }) => npc && (inRoom || (inView.has(id) && away(at) <= AT_HAND)),
  );
  return people.sort((a, b) => away(a) - away(b))[0] as Nearby | undefined;
}
