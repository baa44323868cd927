import type { ActorAction, CitizenActor, GuardRow } from '../types/actors.ts';
import type { Destination, Point, WorldObject } from '../types/world.ts';

/** Something that a player can see. `action` is what a person is doing, or what one can do with an object. */
export interface SeenObject extends Point {
  id: string;
  mapId?: string;
  label?: string;
  kind?: string;
  action?: string | ActorAction | null;
  npc?: boolean;
  service?: string;
  skinId?: string;
  facing?: number;
  interior?: boolean;
  destination?: Destination;
}

interface Surroundings {
  self: { mapId: string };
  guards?: readonly GuardRow[] | null;
  citizens?: readonly CitizenActor[] | null;
}

export interface StandingObjects {
  /** The fixed objects of a map, in the order of the table. */
  objectsOn: (mapId: string) => readonly WorldObject[];
  /** Everything on the player's map now, with guards and citizens as they are at the moment. */
  objectsInSnapshot: (state: Surroundings) => SeenObject[];
}

const defends = ({ kind, portDefender, npcDefender }: WorldObject): boolean =>
  kind === 'camp-guard' || Boolean(portDefender) || Boolean(npcDefender);

export function standingObjects(objects: readonly WorldObject[]): StandingObjects {
  const byMap = new Map<string, WorldObject[]>();
  for (const object of objects) {
    const others = byMap.get(object.mapId);
    if (others) others.push(object);
    else byMap.set(object.mapId, [object]);
  }
  const objectsOn = (mapId: string): readonly WorldObject[] => byMap.get(mapId) ?? [];

  function objectsInSnapshot({ self, guards, citizens }: Surroundings): SeenObject[] {
    const seen: SeenObject[] = [];
    for (const object of objectsOn(self.mapId)) {
      if (object.kind === 'citizen') continue;
      const live = defends(object) ? guards?.find(({ id }) => id === object.id) : undefined;
      seen.push(live ? { ...object, ...live } : object);
    }
    return citizens ? seen.concat(citizens) : seen;
  }

  return { objectsOn, objectsInSnapshot };
}
