import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import { distance, objectsInSnapshot } from '../../shared/world/world.ts';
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
