import { assign } from '../../shared/kit/assign.ts';
import type { CommandResult, Send } from '../../shared/types/commands.ts';
import type { SelfState } from '../../shared/types/self.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { Point, WorldObject } from '../../shared/types/world.ts';
import { distance, findPortalRoute, pathfind } from '../../shared/world/world.ts';
import type { Game } from '../core/game.ts';
import type { Widgets } from '../core/widgets.ts';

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
  /** The time of the state that was shown when that request ended without an answer. */
  unansweredAt?: number;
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

/** Milliseconds after which the states show whether a request without an answer was heard. */
const SEEN_AFTER = 1000;

/** Whether the last request was lost on the way: nobody answered, and the player still stands there. */
function isLost({ unansweredAt }: Trip, { time, self }: StateSnapshot): boolean {
  // The city's clock may have been set meanwhile, in either direction.
  const seen = unansweredAt !== undefined && Math.abs(time - unansweredAt) >= SEEN_AFTER;
  return seen && !self.path?.length && !self.walking;
}

const isNowhere = (target: Target): boolean =>
  typeof target === 'object' && !(Number.isFinite(target.x) && Number.isFinite(target.y));

export function createMapTravel({ getState, ready, route, send }: MapTravelOptions): MapTravel {
  let trip: Trip | undefined;

  function cancel(): void {
    trip = undefined;
  }

  function update(): void {
    const state = getState();
    if (!trip || !state?.self) return;
    const { mapId, dead, resting, lastWarp, interaction } = state.self;
    if (dead || resting) return cancel();
    // The player is elsewhere for another reason, such as death while offline, so the trip ends.
    if (trip.beyond !== undefined && mapId !== trip.sentFrom && mapId !== trip.beyond) return cancel();
    if (!ready() || (trip.sentFrom === mapId && !isLost(trip, state))) return;
    if (lastWarp !== undefined && state.time < lastWarp + REST_AFTER_WARP) return;

    const { destination, target } = trip;
    if (mapId === destination) {
      const served = trip.sentFrom === mapId && interaction?.id === target;
      if (target === undefined || isNowhere(target) || served) return cancel();
      return void ask(trip, mapId, target, destination);
    }
    const [portal] = route(mapId, destination);
    if (!portal) return cancel();
    void ask(trip, mapId, portal.id, portal.destination?.mapId);
  }

  /**
   * Requests the next section, or the last steps. Without an answer the server may still have acted, so the next states
   * decide whether the request is repeated.
   */
  async function ask(mine: Trip, sentFrom: string, target: Target, beyond?: string): Promise<void> {
    assign(mine, { sentFrom, beyond, unansweredAt: undefined });
    const reply = await request(target);
    if (trip !== mine || mine.sentFrom !== sentFrom) return;
    const state = getState();
    if (!reply) mine.unansweredAt = state?.time;
    // A repeated request is refused if the first one was heard late, and has led through the gate.
    else if (sentFrom === mine.destination || (!reply.ok && state?.self.mapId === sentFrom)) cancel();
  }

  async function request(target: Target): Promise<CommandResult | undefined> {
    try {
      return await (typeof target === 'string' ? send('interact', { target }) : send('move', { ...target }));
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

const NO_WAY = 'ไม่มีทางเดินไปที่นั่น';
/** Tiles from a point at which nobody would see a walk to it. */
const THERE = 0.5;

/** Why a trip would end where it begins, if it would. */
function hindrance(self: SelfState, destination: string, target?: Target): string | undefined {
  if (self.resting) return 'ลุกขึ้นก่อนออกเดินทาง';
  if (self.vehicle?.taxi) return 'รอให้วินถึงปลายทางก่อน';
  if (destination !== self.mapId || typeof target !== 'object' || isNowhere(target)) return undefined;
  if (distance(self, target) < THERE && !self.path?.length) return 'คุณอยู่ใกล้ที่สุดเท่าที่เดินไปได้แล้ว';
  return pathfind(self, target).length ? undefined : NO_WAY;
}

/** The current trip; there is one at a time. Other movements of the player end it. */
export function travelWith(game: Game): Widgets['mapTravel'] {
  const travel = createMapTravel({
    getState: () => game.state,
    ready: () => game.connected && game.renderer.sceneReady,
    route(from, to) {
      const legs = findPortalRoute(from, to);
      // For example into a dungeon run, or out of it.
      if (!legs.length) game.toast(NO_WAY, 'danger');
      return legs;
    },
    send: (type, data) => game.send(type, data, false, true),
  });
  return {
    ...travel,
    start(destination, target) {
      const why = game.state && hindrance(game.state.self, destination, target);
      if (!why) return travel.start(destination, target);
      travel.cancel();
      game.toast(why, 'info');
    },
  };
}
