/**
 * Simulates server, connection and page with one clock, for testing the prediction by what is drawn. The server moves
 * in ticks; the connection delays, loses and reorders messages.
 */
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import type { Point, Position } from '../../../shared/types/world.ts';
import { KEY_LEASE_MS, walkAlong } from '../../../shared/world/walking.ts';
import { LocalMotion } from './local-motion.ts';

export interface Line {
  /** Round-trip time, and the largest random delay in each direction. */
  rtt: number;
  /**
   * Each message draws its own delay, so with jitter a later command can overtake an earlier one.
   */
  jitter?: number;
  /** Fraction of lost commands. */
  loss?: number;
  /** How much faster the page's clock runs than the server's, as a fraction. */
  drift?: number;
  /** During this time the server's messages are held back, then all arrive at once. */
  stall?: [from: number, to: number];
  /** Milliseconds from frame to frame. */
  frame?: number;
  seed?: number;
}

/** An input of the player, and its time. */
export type Act = [at: number, type: 'keys' | 'move', x: number, y: number];

/**
 * One drawn frame; server holds the server's position at the same moment, without the delay of the
 * connection.
 */
export interface Drawn extends Point {
  at: number;
  walking: boolean;
  facing: number;
  server: Point;
}

export interface Scene {
  width: number;
  height: number;
  wall?: { left: number; right: number; top: number; bottom: number };
}

const TICK = 50;
const SNAPSHOT = 100;
const FRAME = 1000 / 60;
const SPEED = 2.5;
const WALKER = { id: 'me', name: 'Me', channel: 1, hp: 100, maxHp: 100, level: 1, inventory: [], equipment: {} };

/**
 * The bounds are tested in the negative, so that a NaN coordinate counts as blocked too. With
 * width 60, x may lie from 0.3 to just under 59.7.
 */
export function blockedIn({ width, height, wall }: Scene): (x: number, y: number) => boolean {
  return (x, y) =>
    !(x >= 0.3 && y >= 0.3 && x < width - 0.3 && y < height - 0.3) ||
    Boolean(wall && x >= wall.left && x < wall.right && y >= wall.top && y < wall.bottom);
}

/** Sliding along walls, as the shared rules do it. */
export function slide(body: Position, dx: number, dy: number, cannotEnter: (x: number, y: number) => boolean): void {
  // Steps are at most 0.15 tiles long, so that a long move can't jump through a thin wall: 0.4
  // tiles become three steps.
  const steps = Math.max(1, Math.ceil(Math.hypot(dx, dy) / 0.15));
  for (let i = 0; i < steps; i++) {
    // Each axis is tried alone, y from the x just reached, so a wall that stops one still lets the
    // body slide along the other.
    if (!cannotEnter(body.x + dx / steps, body.y)) body.x += dx / steps;
    if (!cannotEnter(body.x, body.y + dy / steps)) body.y += dy / steps;
  }
}

/**
 * Queues the acts, ticks, snapshots and frames beforehand, then runs all events in order of time.
 * The same arguments give the same random numbers, and so a repeatable run.
 */
export function play(acts: Act[], until: number, line: Line, scene: Scene = { width: 60, height: 60 }): Drawn[] {
  const random = dice(line.seed ?? 1);
  const blocked = blockedIn(scene);
  /** A click into the wall leads to its left side. */
  const beside = ({ x, y }: Point): Point => (blocked(x, y) ? { x: scene.wall!.left - 0.1, y } : { x, y });
  const body: Position = { mapId: 'street', x: 20, y: 20 };
  const server = {
    seq: 0,
    session: '',
    keys: undefined as (Point & { until: number }) | undefined,
    path: [] as Point[],
  };
  const motion = new LocalMotion({
    session: 'page',
    blocked,
    pathfind: (_from, to) => [beside(to)],
    nearestOpen: (at) => at,
    moveWithCollision: slide,
    interactionTarget: () => undefined,
  });
  const events: { at: number; run(): void }[] = [];
  const later = (at: number, run: () => void): void => void events.push({ at, run });
  const way = (): number => line.rtt / 2 + random() * (line.jitter ?? 0);
  const held = (t: number): number => (line.stall && t >= line.stall[0] && t < line.stall[1] ? line.stall[1] : t);
  // The page's clock reads 7000 when the server's reads 0, so mixing up the two gives a large
  // error. With drift 0.01, server time 1000 is 8010 here.
  const pageClock = (t: number): number => 7000 + t * (1 + (line.drift ?? 0));
  const movement = () => ({
    session: server.session,
    seq: server.seq,
    speed: SPEED,
    ...(server.keys && { keys: { ...server.keys } }),
  });

  const walk = (t: number): void => {
    // The keys are read before they are cleared, because the tick in which they expire must still
    // walk its remaining part.
    const { keys } = server;
    if (keys && keys.until <= t) server.keys = undefined;
    if (keys) {
      const length = Math.hypot(keys.x, keys.y);
      // If the keys expired 20 ms before this tick, only 30 of its 50 ms are walked.
      const ms = Math.max(0, Math.min(TICK, keys.until - (t - TICK)));
      // Dividing by the length keeps diagonals at the same speed; a zero length gives step 0
      // instead of a division by zero.
      const step = length && (SPEED * ms) / 1000 / length;
      slide(body, keys.x * step, keys.y * step, blocked);
      return;
    }
    server.path = walkAlong(body, server.path, (SPEED * TICK) / 1000, (at, dx, dy) => slide(at, dx, dy, blocked));
  };

  const post = (t: number, type: string, data: Point, input: { inputSession: string; inputSeq: number }): void => {
    if (random() < (line.loss ?? 0)) return;
    const sent = pageClock(t);
    const arrival = t + way();
    later(arrival, () => {
      // A command overtaken by a newer one of its session is ignored, but still answered. An equal
      // number is accepted, since a stop may be sent again under its old number.
      if (server.session !== input.inputSession || input.inputSeq >= server.seq) {
        server.session = input.inputSession;
        server.seq = input.inputSeq;
        // The lease starts on arrival, not on sending. Keys of (0, 0) mean a stop, and a click
        // also ends held keys.
        server.keys = type === 'keys' && (data.x || data.y) ? { ...data, until: arrival + KEY_LEASE_MS } : undefined;
        server.path = type === 'move' ? [beside(data)] : [];
      }
      // The position is copied now, because the body walks on while the reply is under way.
      const reply = { time: arrival, self: { id: 'me', ...body, movement: movement() } };
      const back = held(arrival) + way();
      later(back, () => motion.confirmCommand(reply, pageClock(back), pageClock(back) - sent));
    });
  };

  let keys: { x: number; y: number; refresh: number } | undefined;
  for (const [at, type, x, y] of acts)
    later(at, () => {
      const input = motion.issue(type, { x, y }, pageClock(at));
      post(at, type, { x, y }, input);
      const mine = (keys = type === 'keys' && (x || y) ? { x, y, refresh: at + 1000 } : undefined);
      // A stop isn't refreshed like held keys, so a lost one would leave the server walking until
      // the lease ends. It is repeated only while it is the latest input and unconfirmed.
      if (type === 'keys' && !mine)
        for (const again of [300, 750])
          later(at + again, () => {
            if (motion.seq === input.inputSeq && motion.ack < input.inputSeq) post(at + again, type, { x, y }, input);
          });
    });

  let delivered = 0;
  const sendSnapshot = (t: number): void => {
    const path = server.path.map((point) => ({ ...point }));
    const state: StateSnapshot = {
      time: t,
      self: { ...WALKER, ...body, path, movement: movement() },
      players: [],
      enemies: [],
      citizens: [],
      pets: [],
      drops: [],
    };
    // Snapshots never overtake each other: if one arrives at 340 and the next would at 260, that
    // one also waits until 340.
    delivered = Math.max(delivered, held(t) + way());
    const at = delivered;
    later(at, () => motion.push(state, pageClock(at), line.rtt));
  };

  for (let t = 0; t <= until; t += TICK) later(t, () => walk(t));
  // The small delay puts a snapshot after the tick of the same time, so it contains that tick's
  // movement.
  for (let t = 0; t <= until; t += SNAPSHOT) later(t + 0.01, () => sendSnapshot(t));
  const drawn: Drawn[] = [];
  for (let t = 500; t <= until; t += line.frame ?? FRAME)
    later(t, () => {
      // Keys pressed at 600 are sent again in the first frames from 1600, 2600 and so on, each
      // time as a new input.
      if (keys && t >= keys.refresh) {
        keys.refresh += 1000;
        post(t, 'keys', keys, motion.issue('keys', { x: keys.x, y: keys.y }, pageClock(t)));
      }
      const pose = motion.sample(pageClock(t));
      if (pose)
        drawn.push({
          at: t,
          x: pose.x,
          y: pose.y,
          walking: pose.walking,
          facing: pose.facing,
          server: { x: body.x, y: body.y },
        });
    });

  while (events.length) {
    let first = 0;
    // The strict comparison keeps events of equal time in the order they were queued, so an act
    // runs before a tick of the same moment.
    for (let i = 1; i < events.length; i++) if (events[i]!.at < events[first]!.at) first = i;
    events.splice(first, 1)[0]!.run();
  }
  return drawn;
}

function dice(seed: number): () => number {
  let state = seed;
  return () => {
    // The state wraps to 32 bits; the final unsigned division by 2^32 gives a number from 0 to
    // just under 1.
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296;
  };
}
