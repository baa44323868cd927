import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import { distance, objectsInSnapshot } from '../../shared/world/world.ts';
import type { Nearby } from './hud-texts.ts';

const REACH = 2.4;

/** The nearest thing that can be used or picked up; of two as near, the one listed first. */
export function nearestThing(state: StateSnapshot): Nearby | undefined {
  let nearest: Nearby | undefined;
  let reach = REACH;
  for (const list of [objectsInSnapshot(state), state.drops] as Nearby[][])
    for (const thing of list) {
      const away = distance(state.self, thing);
      if (away >= reach) continue;
      reach = away;
      nearest = thing;
    }
  return nearest;
}
