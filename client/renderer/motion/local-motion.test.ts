import { describe, expect, test } from 'vitest';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import type { Point } from '../../../shared/types/world.ts';
import { LocalMotion, resetAutoPresentation, vehicleMotionPhase } from './local-motion.ts';
import { play, slide } from './simulated-server.ts';
import type { Act, Drawn, Line } from './simulated-server.ts';

const LINES: Record<string, Line> = {
  'near by': { rtt: 40 },
  'usual, with jitter': { rtt: 100, jitter: 30 },
  'far, with jitter and loss': { rtt: 180, jitter: 40, loss: 0.15, seed: 7 },
  'at the far end': { rtt: 250, jitter: 20 },
  'on a clock that runs away': { rtt: 120, jitter: 20, drift: 0.002 },
};

/**
 * Both ends are included, so a frame exactly on a border belongs to both neighbouring windows.
 */
const between = (drawn: Drawn[], from: number, to: number): Drawn[] => drawn.filter(({ at }) => at >= from && at <= to);

/** The smallest step in the wanted direction, in tiles per frame: below zero the character slips back. */
function smallestStep(drawn: Drawn[], way: Point): number {
  const length = Math.hypot(way.x, way.y);
  // With fewer than two frames this stays Infinity, which passes any lower bound, so a window has
  // to be wide enough to hold frames.
  let least = Infinity;
  for (let i = 1; i < drawn.length; i++) {
    const [a, b] = [drawn[i - 1]!, drawn[i]!];
    // Projects the step on the wanted direction: for the way (4, 3), of length 5, a step of (0.04,
    // 0.03) gives (0.16 + 0.09) / 5 = 0.05 tiles.
    least = Math.min(least, ((b.x - a.x) * way.x + (b.y - a.y) * way.y) / length);
  }
  return least;
}

describe.each(Object.entries(LINES))('a player %s', (_name, line) => {
  test('walks at the first frame, never slips back and never runs half a tile ahead', () => {
    const drawn = play([[1000, 'keys', 1, 0]], 6000, line);
    // Even the 40 ms line can't have answered by 1035, so this movement can only come from
    // prediction.
    expect(between(drawn, 1017, 1035).at(-1)!.x).toBeGreaterThan(20);
    expect(smallestStep(between(drawn, 1000, 6000), { x: 1, y: 0 })).toBeGreaterThanOrEqual(0);
    // The limit is MOST_LEAD. A capped step ends right on that circle, hence the margin for
    // rounding.
    expect(Math.max(...drawn.map((frame) => frame.x - frame.server.x))).toBeLessThanOrEqual(0.5 + 1e-6);
    // A character that stands still would pass the checks above; five seconds at 2.5 tiles per
    // second make 12.5 tiles from 20.
    expect(drawn.at(-1)!.x).toBeGreaterThan(30);
  });

  test('turns without slipping back against the new direction', () => {
    const ways: Point[] = [
      { x: 1, y: 0 },
      { x: 0, y: 1 },
      { x: -0.5, y: 0.5 },
      { x: 1, y: 0 },
    ];
    // The turns come at 1000, 1370, 1740 and 2110, and the last leg ends at 2480. On the slower
    // lines a turn follows before the previous one can be confirmed.
    const turns = ways.map(({ x, y }, i): Act => [1000 + i * 370, 'keys', x, y]);
    const drawn = play(turns, 2480, line);
    ways.forEach((way, i) => {
      const leg = between(drawn, 1000 + i * 370, 1000 + (i + 1) * 370);
      expect(smallestStep(leg, way)).toBeGreaterThanOrEqual(-1e-6);
    });
  });

  test('stands where the key was released, then settles gently and without walking', () => {
    const drawn = play(
      [
        [1000, 'keys', 0.5, 0.5],
        [2400, 'keys', 0, 0],
      ],
      9000,
      line,
    );
    const after = between(drawn, 2400, 9000);
    const stop = after[0]!;
    for (const frame of between(after, 2400, 2640))
      expect(frame).toMatchObject({ x: stop.x, y: stop.y, walking: false });
    for (let i = 1; i < after.length; i++) {
      const [a, b] = [after[i - 1]!, after[i]!];
      // After the pause of 240 ms the remaining difference may shrink by at most half a tile per
      // second, with 1% to spare, so that it doesn't look like walking.
      expect(Math.hypot(b.x - a.x, b.y - a.y)).toBeLessThanOrEqual((0.5 / 60) * 1.01);
      expect(b.walking).toBe(false);
    }
    const end = after.at(-1)!;
    expect(Math.hypot(end.x - end.server.x, end.y - end.server.y)).toBeLessThan(0.02);
  });

  test('walks a clicked route at an even pace to its end', () => {
    const drawn = play([[1000, 'move', 24, 23]], 5000, line);
    // The route is 5 tiles long and takes 2 seconds, so the window closes at 2900, shortly before
    // the arrival.
    expect(smallestStep(between(drawn, 1000, 2900), { x: 4, y: 3 })).toBeGreaterThanOrEqual(-1e-6);
    const halfway = between(drawn, 2000, 2020)[0]!;
    expect(Math.hypot(halfway.x - 20, halfway.y - 20)).toBeGreaterThan(2);
    expect(Math.hypot(drawn.at(-1)!.x - 24, drawn.at(-1)!.y - 23)).toBeLessThan(0.1);
  });
});

test('a line that falls silent stops the character within bounds, and it walks on afterwards', () => {
  const drawn = play([[1000, 'keys', 1, 0]], 9000, { rtt: 80, stall: [2500, 6000] });
  const silent = between(drawn, 4500, 5900);
  // Steps backwards are ruled out below, so equal ends mean that the character stood during the
  // whole window. It opens two seconds into the silence, later than the 1800 ms after which keys
  // are dropped.
  expect(silent.at(-1)!.x).toBe(silent[0]!.x);
  expect(smallestStep(between(drawn, 1000, 9000), { x: 1, y: 0 })).toBeGreaterThanOrEqual(0);
  expect(drawn.at(-1)!.x).toBeGreaterThan(silent.at(-1)!.x + 5);
});

test.each<[string, Line]>([
  ['far away', { rtt: 800 }],
  ['silent for seconds', { rtt: 80, stall: [1100, 4000] }],
])('whoever clicked into a wall walks there at their speed, though the server is %s', (_name, line) => {
  const scene = { width: 60, height: 60, wall: { left: 27, right: 29, top: 10, bottom: 30 } };
  const drawn = play([[1000, 'move', 28, 20]], 9000, line, scene);
  // `slice(1)` shifts the index by one, so `drawn[i]` is the frame before `x`. A jump to the
  // server's position would exceed one frame's walk.
  drawn.slice(1).forEach(({ x }, i) => expect(x - drawn[i]!.x).toBeLessThanOrEqual((2.5 / 60) * 1.01));
  expect(drawn.at(-1)!.x).toBeCloseTo(26.9, 1);
});

test('four frames a second are enough to be drawn where one is', () => {
  // A gap of 250 ms is computed in steps of 100, 100 and 50 ms.
  const drawn = play([[1000, 'keys', 1, 0]], 9000, { rtt: 80, frame: 250 });
  for (const { x, server } of between(drawn, 2000, 9000)) expect(Math.abs(x - server.x)).toBeLessThan(1);
});

test('a wall stops the drawn character where it stops the real one', () => {
  const scene = { width: 60, height: 60, wall: { left: 22, right: 24, top: 10, bottom: 30 } };
  const drawn = play([[1000, 'keys', 1, 0]], 4000, { rtt: 160 }, scene);
  expect(Math.max(...drawn.map(({ x }) => x))).toBeLessThan(22);
});

test.each([22, 22.03, 22.07])('whoever slides along a wall at %d looks along it all the time', (left) => {
  const scene = { width: 60, height: 60, wall: { left, right: 24, top: 10, bottom: 60 } };
  // By 3000 the diagonal walk has reached the wall, and only the movement along y is left. A
  // single frame that faces the wall would add a second value to the set.
  const drawn = between(play([[1000, 'keys', 0.5, 0.5]], 6000, { rtt: 100, jitter: 30 }, scene), 3000, 6000);
  expect(new Set(drawn.map(({ facing }) => facing))).toEqual(new Set([Math.PI / 2]));
});

const makeMotion = (options: Partial<ConstructorParameters<typeof LocalMotion>[0]> = {}): LocalMotion =>
  new LocalMotion({
    session: 'page',
    blocked: () => false,
    pathfind: (_from, to) => [{ x: to.x, y: to.y }],
    nearestOpen: (at) => at,
    moveWithCollision: slide,
    interactionTarget: () => ({ x: 16, y: 10 }),
    ...options,
  });

/**
 * `self` is merged only at the top level: a `movement` given there replaces the whole default,
 * which is why `acked` repeats the session and speed.
 */
const snapshot = (time: number, self: object = {}, rest: object = {}): StateSnapshot =>
  ({
    time,
    self: { id: 'me', mapId: 'street', x: 10, y: 10, movement: { session: 'page', seq: 0, speed: 2.5 }, ...self },
    ...rest,
  }) as unknown as StateSnapshot;

const acked = (seq: number, extra: object = {}): object => ({
  movement: { session: 'page', seq, speed: 2.5, ...extra },
});

test('a refused input stands still, an older refusal changes nothing', () => {
  const motion = makeMotion();
  motion.push(snapshot(0), 1000);
  motion.issue('keys', { x: 1, y: 0 }, 1000);
  const { inputSeq } = motion.issue('keys', { x: 0, y: 1 }, 1100);
  // Only the refusal of the latest input counts, so both inputs stay pending here.
  motion.reject(inputSeq - 1);
  expect(motion.pending).toHaveLength(2);
  motion.reject(inputSeq);
  const stand = motion.sample(1200)!;
  expect(motion.sample(1400)).toMatchObject({ walking: false });
  expect(Math.abs(motion.sample(1400)!.y - stand.y)).toBeLessThan(0.11);
});

test('words of another tab and of the past are not heard', () => {
  const motion = makeMotion();
  motion.push(snapshot(1000), 1000);
  motion.issue('keys', { x: 1, y: 0 }, 1000);
  motion.push(snapshot(1100, { movement: { session: 'other', seq: 99, speed: 2.5 } }), 1100);
  expect(motion.ack).toBe(0);
  motion.push(snapshot(1200, acked(1, { keys: { x: 1, y: 0, until: 2500 } })), 1200);
  // This state and the next two claim x = 50, and each is dropped: one is older than 1200, one
  // knows only input 0 after input 1 was confirmed, and one has no movement.
  motion.push(snapshot(1150, { x: 50 }), 1250);
  motion.push(snapshot(1300, { x: 50, ...acked(0) }), 1300);
  expect(motion.authoritative!.x).toBe(10);
  motion.push({ time: 1400, self: { id: 'me', mapId: 'street', x: 50, y: 10 } } as never, 1400);
  expect(motion.authoritative!.x).toBe(10);
});

test('a server that was started anew says where the character is, though it knows fewer inputs', () => {
  const motion = makeMotion();
  motion.push(snapshot(1000), 1000);
  motion.issue('keys', { x: 1, y: 0 }, 1000);
  motion.issue('keys', { x: 0, y: 0 }, 1500);
  motion.push(snapshot(1600, acked(2)), 1600);
  // Both the times and the sequence number lie behind what is known. The new era sets the
  // confirmed number back to 0 and counts as a reset.
  for (const time of [700, 800]) motion.push(snapshot(time, { x: 12, ...acked(1) }, { era: 'second' }), 9000 + time);
  expect(motion.sample(9900)!.x).toBe(12);
});

test.each([
  ['a warp', { lastWarp: 5, x: 30 }],
  ['another map', { mapId: 'market', x: 30 }],
  ['death', { dead: true, x: 30 }],
  ['mounting', { vehicle: { active: true, activeId: 'scooter' }, x: 30 }],
])('%s puts the character at once where the server says', (_name, self) => {
  const motion = makeMotion();
  motion.push(snapshot(1000), 1000);
  motion.issue('keys', { x: 1, y: 0 }, 1000);
  motion.sample(1100);
  motion.push(snapshot(1100, self), 1100);
  expect(motion.sample(1100)).toMatchObject({ x: 30, y: 10 });
  // The snapshot confirms only input 0, so it is the reset that empties the list, not an
  // acknowledgement.
  expect(motion.pending).toEqual([]);
});

test.each([
  ['let go of a key', 'keys', { x: 0, y: 0 }],
  ['holds one', 'keys', { x: 1, y: 0 }],
  ['goes where they clicked', 'move', { x: 30, y: 10 }],
] as const)('whoever %s and is drawn far from where they are is shown there at once', (_name, type, data) => {
  const motion = makeMotion();
  motion.push(snapshot(1000), 1000);
  motion.issue('keys', { x: 1, y: 0 }, 1000);
  motion.issue(type, data, 1100);
  // The gap is at least 7.5 tiles. Keys allow 2.5; the click allows 5, as the first state counted
  // as 1000 ms of silence, worth another 2.5 tiles.
  motion.push(snapshot(1200, { x: 18, path: type === 'move' ? [data] : [], ...acked(2) }), 1200);
  expect(Math.abs(motion.sample(1200)!.x - 18)).toBeLessThan(0.3);
  expect(motion.sample(1300)!.x).toBeLessThan(19);
});

test('the way to a thing ends within reach of it, and not at all when it is near', () => {
  const motion = makeMotion();
  motion.push(snapshot(0), 0);
  motion.issue('interact', { target: 'crate' }, 0);
  expect(motion.route()).toEqual([{ x: 16 - 1.8, y: 10 }]);
  // The new `lastWarp` forces a reset, which forgets the first interaction. From 14.5 the crate is
  // 1.5 tiles away, within the range of 1.8.
  motion.push(snapshot(100, { x: 14.5, lastWarp: 1 }), 100);
  motion.issue('interact', { target: 'crate' }, 100);
  expect(motion.route()).toEqual([]);
});

test('with auto attack a route ends where the blow reaches, unless a wall hides the enemy', () => {
  const state = (wall: boolean) => {
    const motion = makeMotion({ blocked: (x) => wall && x > 12 && x < 12.4 });
    motion.push(
      snapshot(
        0,
        { target: 'z1', path: [{ x: 20, y: 10 }] },
        { autoAttack: { enabled: true }, enemies: [{ id: 'z1', hp: 9, x: 15, y: 10 }] },
      ),
      0,
    );
    // One snapshot has to last for the whole walk, so the loop ends before 1800 ms, when the path
    // would be dropped. The time is enough for about 4.2 tiles, past the expected stop at 13.35.
    for (let now = 0; now <= 1700; now += 16) motion.sample(now);
    return motion.model!.x;
  };
  expect(state(false)).toBeCloseTo(15 - 1.65, 2);
  // The wall lies on the line to the enemy, so the reach no longer ends the route, and the
  // character walks on until the wall stops it.
  expect(state(true)).toBeLessThanOrEqual(12);
});

test('auto attack takes the character over, except when the player has just cancelled it', () => {
  const on = snapshot(0, {}, { autoAttack: { enabled: true } });
  const off = snapshot(1, {}, { autoAttack: { enabled: false } });
  expect(resetAutoPresentation(off, on, undefined)).toBe(true);
  expect(resetAutoPresentation(on, off, undefined)).toBe(true);
  // While a cancellation is pending, a state that still says "enabled" may have been sent before
  // the server heard of it.
  expect(resetAutoPresentation(on, off, 4)).toBe(false);
  expect(resetAutoPresentation(on, on, undefined)).toBe(false);
  expect(vehicleMotionPhase({})).toBe('false||0|0|false');
});
