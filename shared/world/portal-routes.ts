/*
 * Searches the maps breadth first: each queue entry carries the portals taken so far, so the first
 * route to touch the target has the fewest.
 */
import type { MapRecord, WorldObject } from '../types/world.ts';

/** The route with the fewest portals between two maps; among equal ones, the one listed first. */
export function findPortalRouteOn(
  maps: Readonly<Record<string, MapRecord>>,
  objectsOn: (mapId: string) => readonly WorldObject[],
  from: string,
  to: string,
): WorldObject[] {
  if (from === to || !Object.hasOwn(maps, from) || !Object.hasOwn(maps, to)) return [];
  const seen = new Set([from]);
  const queue: { mapId: string; route: WorldObject[] }[] = [{ mapId: from, route: [] }];
  // The loop also visits entries pushed while it runs, since an array's iterator checks the length
  // at each step.
  for (const { mapId, route } of queue) {
    for (const portal of objectsOn(mapId)) {
      const next = portal.kind === 'portal' && portal.destination?.mapId;
      if (!next || seen.has(next)) continue;
      if (next === to) return [...route, portal];
      seen.add(next);
      queue.push({ mapId: next, route: [...route, portal] });
    }
  }
  return [];
}
