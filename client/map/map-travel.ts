import type { CommandResult, Send } from '../../shared/types/commands.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { Point, WorldObject } from '../../shared/types/world.ts';
import { findPortalRoute } from '../../shared/world/world.ts';
import type { Game } from '../core/game.ts';
import type { Services } from '../core/services.ts';

/** Walks the player to another map, one portal at a time. The server walks and warps; the trip only asks for the next leg. */

/** What to do on arrival: walk to a point, or use an object. */
type Target = Point | string;

interface Trip {
  destination: string;
  target?: Target;
  /** Where the last leg was asked for, and where its gate leads: each map is left once. */
  sentFrom?: string;
  beyond?: string;
}

export interface MapTravelOptions {
  getState(): StateSnapshot | undefined;
  /** Commands may be sent and the scene stands. */
  ready(): boolean;
  route(from: string, to: string): readonly WorldObject[];
  send: Send;
}

export interface MapTravel {
  start(destination: string, target?: Target): void;
  update(): void;
  cancel(): void;
}

/** Portals rest for a moment after a warp, and some stand close together. */
const REST_AFTER_WARP = 1500;

export function createMapTravel({ getState, ready, route, send }: MapTravelOptions): MapTravel {
  let trip: Trip | undefined;

  function cancel(): void {
    trip = undefined;
  }

  function update(): void {
    const state = getState();
    if (!trip || !state?.self) return;
    const { mapId, dead, resting, lastWarp } = state.self;
    if (dead || resting) return cancel();
    // Something else has taken them away, such as a fall while the line was gone: nobody is led back by themselves.
    if (trip.beyond !== undefined && mapId !== trip.sentFrom && mapId !== trip.beyond) return cancel();
    if (!ready() || trip.sentFrom === mapId) return;
    if (lastWarp !== undefined && state.time < lastWarp + REST_AFTER_WARP) return;

    const { destination, target } = trip;
    if (mapId === destination) {
      cancel();
      if (target !== undefined) void request(target);
      return;
    }
    const [portal] = route(mapId, destination);
    if (!portal) return cancel();
    trip.sentFrom = mapId;
    trip.beyond = portal.destination?.mapId;
    void leave(trip, portal.id);
  }

  /**
   * Only a refusal ends the trip. Where no answer came the server may have acted all the same: the leg is never sent
   * again, and has succeeded once the player is beyond the gate.
   */
  async function leave(mine: Trip, portal: string): Promise<void> {
    const { sentFrom } = mine;
    const reply = await request(portal);
    if (reply?.ok === false && trip === mine && mine.sentFrom === sentFrom) cancel();
  }

  async function request(target: Target): Promise<CommandResult | undefined> {
    try {
      if (typeof target === 'string') return await send('interact', { target });
      const { x, y } = target;
      return Number.isFinite(x) && Number.isFinite(y) ? await send('move', { x, y }) : undefined;
    } catch {
      return undefined;
    }
  }

  return {
    start(destination, target) {
      trip = { destination, target: typeof target === 'object' ? { ...target } : target };
      update();
    },
    update,
    cancel,
  };
}

/** The page's one trip. Its own legs are no manual input: they do not end it. */
export const travelWith = (game: Game): Services['mapTravel'] =>
  createMapTravel({
    getState: () => game.state,
    ready: () => game.connected && game.renderer.sceneReady,
    route(from, to) {
      const legs = findPortalRoute(from, to);
      // Into a dungeon run, for one, and out of it.
      if (!legs.length) game.toast('ไม่มีทางเดินไปที่นั่น', 'danger');
      return legs;
    },
    send: (type, data) => game.send(type, data, false, true),
  });
