/*
 * Feeds made-up snapshots into a MotionBuffer under invented local times and checks what it would
 * draw: the delay it picks, how even the steps are, and how it treats jumps, gaps and absences.
 * Local time usually runs 5000 ms ahead of server time, so a snapshot for 100 arrives at 5100. Two
 * tests share a simulated frame loop; the others push a few snapshots by hand. The last test
 * checks the even spacing of frames instead.
 */
import { expect, test } from 'vitest';
import type { PlayerActor } from '../../../shared/types/actors.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import type { FrameClock } from './frame-clock.ts';
import { frameDue } from './frame-clock.ts';
import { MotionBuffer } from './motion-buffer.ts';

/**
 * The cast allows a snapshot with only the fields needed here. Fields of a given actor override
 * the defaults, so `{ x: 9 }` still has the id 'a' and y 0.
 */
const state = (time: number, ...actors: Partial<PlayerActor>[]): StateSnapshot =>
  ({
    time,
    self: { id: 'me', mapId: 'street', x: 0, y: 0 },
    players: actors.map((actor) => ({ id: 'a', x: 0, y: 0, ...actor })),
  }) as unknown as StateSnapshot;

const actor = { id: 'a', x: 0, y: 0 };

/** Walks an actor along x at 2.5 tiles a second, shown at 60 frames, and tells how even that looks. */
function watch(buffer: MotionBuffer, ms: number, { drift = 0, every = 100, late = () => 0 as number } = {}) {
  // A drift of 0.0002 puts server time 1000 at local time 6000.2.
  const local = (server: number): number => 5000 + server * (1 + drift);
  const steps: number[] = [];
  let x: number | undefined;
  let behind = 0;
  let next = 0;
  const arrivals: [number, StateSnapshot][] = [];
  for (let frame = 0; frame < ms; frame += 1000 / 60) {
    for (; next <= frame; next += every)
      arrivals.push([next + late(), state(next, { x: (next % 4e6) / 400, walking: true })]);
    while (arrivals[0] && arrivals[0][0] <= frame) {
      const [at, snapshot] = arrivals.shift()!;
      buffer.push(snapshot, local(at));
    }
    const pose = buffer.smooth(actor, local(frame));
    // Only the last five seconds count, when the delay and the smoothing have settled. An even
    // step is 2.5 / 60, about 0.042 tiles.
    if (x !== undefined && frame > ms - 5000) steps.push(pose.x - x);
    x = pose.x;
    behind = (frame % 4e6) / 400 - pose.x;
  }
  // At 0.0025 tiles per millisecond, the distance behind turns into a time.
  return { least: Math.min(...steps), most: Math.max(...steps), behind: behind / 0.0025 };
}

test('steady delivery is shown evenly, some 150 ms late', () => {
  const buffer = new MotionBuffer();
  const { least, most, behind } = watch(buffer, 20_000);
  // Gaps of 100 ms plus the margin of 40 make 140, which is raised to the least delay.
  expect(buffer.delay).toBe(150);
  expect(least).toBeGreaterThan(0.038);
  expect(most).toBeLessThan(0.045);
  // Smoothing trails by almost 60 ms more, so about 210 ms are expected.
  expect(behind).toBeLessThan(260);
});

test('rare snapshots lengthen the delay quickly, good ones shorten it slowly', () => {
  const buffer = new MotionBuffer();
  for (let i = 0; i < 12; i++) buffer.push(state(i * 1000), 5000 + i * 1000);
  // Each of the eleven measured gaps halves the distance from 150 to the limit of 850, which
  // leaves less than 1 ms.
  expect(buffer.delay).toBeGreaterThan(840);
  // One short gap among twelve leaves the 90th percentile at 1000, so the delay stays up.
  buffer.push(state(11_100), 16_100);
  expect(buffer.delay).toBeGreaterThan(800);
});

test('hours on drifting clocks leave people walking as evenly as at first', { timeout: 60_000 }, () => {
  // Over two hours this drift adds up to 1440 ms either way, far more than the delay itself.
  for (const drift of [0.0002, -0.0002]) {
    const { least, most, behind } = watch(new MotionBuffer(), 2 * 3_600_000, { drift });
    expect(least).toBeGreaterThan(0.03);
    expect(most).toBeLessThan(0.055);
    expect(behind).toBeLessThan(400);
  }
});

test('a server clock that is set forward is followed at once', () => {
  const buffer = new MotionBuffer();
  for (let i = 0; i < 20; i++) buffer.push(state(i * 100, { x: i / 4 }), 5000 + i * 100);
  buffer.smooth(actor, 6900);
  for (let i = 20; i < 30; i++) buffer.push(state(i * 100 + 60_000, { x: i / 4 }), 5000 + i * 100);
  // The shown server time is 62,900 - 150 = 62,750, halfway between x 6.75 and 7.
  expect(buffer.smooth(actor, 7900).x).toBeGreaterThan(6.5);
});

test.each<[string, Partial<PlayerActor>, number]>([
  ['a long jump', { x: 9 }, 9],
  ['a warp', { x: 1, lastWarp: 7 }, 1],
  ['death', { x: 1, dead: true }, 1],
  ['lying down', { x: 1, resting: { phase: 'sleeping', startedAt: 0 } }, 1],
])('%s is shown at once, without a walk', (_name, after, x) => {
  const buffer = new MotionBuffer();
  for (let i = 0; i < 5; i++) buffer.push(state(i * 100), 5000 + i * 100);
  buffer.smooth(actor, 5400);
  // This snapshot empties the track, so the new state is the only sample and is shown although the
  // delayed time hasn't reached 500 yet.
  buffer.push(state(500, after), 5500);
  expect(buffer.smooth(actor, 5501).x).toBe(x);
});

test('a gap in the delivery is bridged a little way, round corners, and never through a wall', () => {
  const shown = (walker: Partial<PlayerActor>, blocked?: (x: number, y: number) => boolean) => {
    const buffer = new MotionBuffer();
    buffer.push(state(0, { ...walker, x: -0.25 }), 5000);
    buffer.push(state(100, walker), 5100);
    // Small steps let the shown time run on as in real frames, until it is far past the last
    // snapshot.
    for (let now = 5100; now < 6600; now += 16) buffer.sample(actor, now, blocked);
    const { x, y, walking } = buffer.sample(actor, 6600, blocked);
    return { x: +x.toFixed(2), y: +y.toFixed(2), walking };
  };
  // Coasting stops after 250 ms: 0.25 tiles per 100 ms give 0.625.
  expect(shown({ walking: true })).toEqual({ x: 0.63, y: 0, walking: true });
  expect(shown({ walking: false })).toEqual({ x: 0, y: 0, walking: false });
  const motionPath = [
    { x: 1, y: 0 },
    { x: 1, y: 5 },
  ];
  // The route is followed for 800 ms at most, so 2 tiles: one to the corner and one beyond it.
  expect(shown({ walking: true, speed: 2.5, motionPath })).toEqual({ x: 1, y: 1, walking: false });
  expect(shown({ walking: true, speed: 2.5, motionPath }, (_x, y) => y > 0.45)).toMatchObject({ x: 1, walking: false });
  // The coasting end at 0.625 is blocked, so the last known position is shown.
  expect(shown({ walking: true }, (x) => x > 0.3)).toMatchObject({ x: 0 });
});

test('what the server confirmed is never left behind nor walked on the spot', () => {
  const buffer = new MotionBuffer();
  for (let i = 0; i < 10; i++) buffer.push(state(i * 100, { x: i / 4, walking: true }), 5000 + i * 100);
  for (let now = 5900; now < 7000; now += 16) buffer.confirmed(actor, now);
  const pose = buffer.confirmed(actor, 7000);
  // The shown time has passed 900, but the position and its time stay at the last snapshot, and
  // standing there doesn't count as walking.
  expect(pose).toMatchObject({ x: 2.25, walking: false, presentationTime: 900 });
});

test('whoever leaves is forgotten, and another map starts afresh', () => {
  const buffer = new MotionBuffer();
  buffer.push(state(0, {}), 0);
  buffer.smooth(actor, 0);
  buffer.push(state(100), 100);
  expect([buffer.tracks.has('a'), buffer.presentation.has('a')]).toEqual([false, false]);
  const elsewhere = state(50);
  elsewhere.self.mapId = 'market';
  buffer.push(elsewhere, 200);
  // Time 50 would be dropped as older than 100 on the same map.
  expect(buffer.lastTime).toBe(50);
});

test('frames fall on an even grid, which starts anew after a pause', () => {
  const clock: FrameClock = {};
  const due = (at: number) => frameDue(clock, at, 1000 / 30);
  // At 30 frames a second, every other one of these 60 Hz frames is due; 33.2 counts although the
  // interval is 33.33.
  expect([0, 16.6, 33.2, 50, 66.5, 83.3].map(due)).toEqual([true, false, true, false, true, false]);
  expect([due(200), due(216), due(233)]).toEqual([true, false, true]);
});
