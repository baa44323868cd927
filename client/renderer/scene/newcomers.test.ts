/*
 * Checks how people who come into view are spread over frames, with a clock that the test moves
 * itself, and how long the draw list marks undressed players as waiting.
 */
import { expect, test, vi } from 'vitest';
import type { DrawRecord } from '../surface.ts';
import type { Renderer } from '../renderer.ts';
import { DrawList } from './draw-list.ts';
import { Newcomers } from './newcomers.ts';

test.each([
  ['a quick device', 2, 20],
  ['a slow one', 12, 100],
])(
  'a crowd of forty comes on %s within a few frames, none of them twice as long, and the nearest first',
  (_, each, frameMs) => {
    let now = 0;
    vi.spyOn(performance, 'now').mockImplementation(() => now);
    const newcomers = new Newcomers();
    // As 17 and 40 share no factor, each distance from 0 to 39 occurs once, but out of order: 0,
    // 17, 34, 11.
    let waiting = Array.from({ length: 40 }, (_, i) => ({ position: { x: (i * 17) % 40, y: 0 } }) as DrawRecord);
    const frames: number[][] = [];
    while (waiting.length) {
      // Showing somebody moves the clock by `each`, so the time spent in a frame decides how many
      // more are let in.
      const came = newcomers
        .admit([...waiting], { x: 0, y: 0 }, frameMs)
        .filter(() => newcomers.show(() => (now += each)));
      waiting = waiting.filter((who) => !came.includes(who));
      frames.push(came.map(({ position }) => position!.x).toSorted((a, b) => a - b));
    }
    // Sorting happens within a frame only, so this order also proves that nearer people came in
    // earlier frames.
    expect(frames.flat()).toEqual(Array.from({ length: 40 }, (_, i) => i));
    expect(frames.length).toBeLessThan(12);
    // The first frame is exempt. Later ones hold at most 10 people at 2 ms each, or 8 at 12 ms.
    for (const came of frames.slice(1)) expect(came.length * each).toBeLessThanOrEqual(Math.max(8, frameMs));
  },
);

test('whoever is still being dressed comes when they are, or after a moment, and at once when they fight', () => {
  const avatar = { isDressing: ({ id }: { id: string }) => id !== 'dressed' };
  const shownPlayers = [{ id: 'dressed' }, { id: 'late' }, { id: 'fighting', action: { until: 9 } }];
  const state = { time: 5, self: { id: 'me' } };
  const stage = { staticDraws: () => [], standingObjects: [], entityPosition: () => ({}), avatar, shownPlayers, state };
  const list = new DrawList(stage as unknown as Renderer);
  const waiting = (frameTime: number): unknown => {
    Object.assign(stage, { frameTime });
    return list.assemble(0).flatMap(({ isDressing, visionKey }) => (isDressing ? visionKey : []));
  };
  // The late player still waits 890 ms after the first frame but no longer after 1500, although
  // `isDressing` stays true for them. The fighter, whose action lasts beyond the current time, is
  // never listed.
  expect([waiting(10), waiting(900), waiting(1510)]).toEqual([['entity:late'], ['entity:late'], []]);
});
