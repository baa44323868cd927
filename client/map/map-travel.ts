import type { CommandResult, Send } from '../../shared/types/commands.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { Point, WorldObject } from '../../shared/types/world.ts';
import { findPortalRoute } from '../../shared/world/world.ts';
import type { Game } from '../core/game.ts';
import type { Services } from '../core/services.ts';

/**
 * Walks the player to another map, portal by portal. The server does the walking; this only requests the next section.
 */

/** What to do on arrival: walk to a point, or use an object. */
type Target = Point | string;

interface Trip {
  destination: string;
  target?: Target;
  /** The map where the last section was requested, and where its portal leads. Each map is left only once. */
  sentFrom?: string;
  beyond?: string;
}

export interface MapTravelOptions {
  getState(): StateSnapshot | undefined;
  /** Whether commands can be sent and the map is loaded. */
  ready(): boolean;
  route(from: string, to: string): readonly WorldObject[];
  send: Send;
}

export interface MapTravel {
  start(destination: string, target?: Target): void;
  update(): void;
  cancel(): void;
}

/** Milliseconds after a warp before the next portal works, as some are close together. */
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
    // The player is elsewhere for another reason, such as death while offline, so the trip ends.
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
   * Sends the request for a portal. Only a refusal ends the trip: without an answer the server may still have acted, so
   * the request isn't repeated, and the next states show whether it has worked.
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

/** The current trip; there is one at a time. Other movements of the player end it. */
export const travelWith = (game: Game): Services['mapTravel'] =>
  createMapTravel({
    getState: () => game.state,
    ready: () => game.connected && game.renderer.sceneReady,
    route(from, to) {
      const legs = findPortalRoute(from, to);
      // For example into a dungeon run, or out of it.
      if (!legs.length) game.toast('ไม่มีทางเดินไปที่นั่น', 'danger');
      return legs;
    },
    send: (type, data) => game.send(type, data, false, true),
  });
