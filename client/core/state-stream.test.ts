/*
 * Tests the feed of states from its parts up: deltas, packed lists and kept records first, then
 * the whole connection. `World` hands `connectState` a clock, timers, streams and polls that the
 * test controls, and records the states, connection changes and endings that come back. A test
 * says packets on the newest stream or answers a poll, lets time pass and compares the records.
 * Real timers serve only to let promises settle, so a minute of feed time takes no minute.
 */
import { describe, expect, it } from 'vitest';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { PresenceEvents, PresenceLease } from '../start/presence.ts';
import { keepUnchanged } from './state-delta.ts';
import { applyStateDelta, connectState, type StreamClient, unpackState } from './state-stream.ts';

describe('deltas', () => {
  it('change what they name and share the rest', () => {
    const before = { a: { x: 1 }, b: { list: [1] }, c: 3 };
    // `b` is both set and edited. The edit starts from the old `b` and is written last, so the
    // string is lost. `fresh` has no old value, so its edit starts from an empty object.
    const after = applyStateDelta(before, {
      set: { c: 4, b: 'lost to the edit' },
      drop: ['a', 'gone'],
      edit: { b: { set: { more: true } }, fresh: { set: { n: 1 } } },
    });
    expect(after).toEqual({ b: { list: [1], more: true }, c: 4, fresh: { n: 1 } });
    // Compared by identity: an equal copy would fail here.
    expect((after.b as typeof before.b).list).toBe(before.b.list);
    expect(before.c).toBe(3);
  });

  it('take a hostile key as a key', () => {
    // Parsed from text because `__proto__` in an object literal would set the prototype instead of
    // making a key.
    const after = applyStateDelta({}, { set: JSON.parse('{"__proto__":{"admin":true}}') });
    expect(({} as { admin?: boolean }).admin).toBeUndefined();
    expect(Object.getPrototypeOf(after)).toBe(Object.prototype);
  });

  it('unpack lists in their order, and an unchanged list into the same list', () => {
    // The order differs from that of the rows, to show which of the two counts.
    const players = { rows: { a: { id: 'a' }, b: { id: 'b' } }, order: ['b', 'a'] };
    const wire = { time: 1, players, drops: [] } as never;
    const first = unpackState(wire);
    expect(first.players.map(({ id }) => id)).toEqual(['b', 'a']);
    // The wire state is new but holds the same packed `players` object, by which the unpacked list
    // is remembered.
    expect(unpackState({ ...(wire as object), time: 2 } as never).players).toBe(first.players);
  });
});

/** A page without a page: a clock that is moved by hand, streams and polls that answer as told. */
class World {
  /**
   * Tests may also move it directly. Timers that fall due by this wait for the next `pass`, as on
   * a page that was busy.
   */
  now = 0;
  timers: { at: number; work: () => void }[] = [];
  streams: (StreamClient & { url: string; closed: boolean })[] = [];
  polls: { headers: Record<string, string>; answer: (status: number, body: unknown) => void }[] = [];
  states: StateSnapshot[] = [];
  connection: boolean[] = [];
  ended: unknown[] = [];

  start(options: Partial<Parameters<typeof connectState>[0]> = {}): ReturnType<typeof connectState> {
    // Within the class below, `this` is the stream and not the world.
    const { streams } = this;
    class Stream implements StreamClient {
      onmessage: StreamClient['onmessage'] = null;
      onerror: StreamClient['onerror'] = null;
      closed = false;
      url: string;
      constructor(url: string) {
        this.url = url;
        streams.push(this);
      }
      close(): void {
        this.closed = true;
      }
    }
    return connectState({
      onState: (state) => this.states.push(state),
      onConnection: (ok) => this.connection.push(ok),
      onUnauthorized: (body) => this.ended.push(body),
      onForbidden: (error) => this.ended.push(error),
      clientId: 'page',
      createPresence: () => ({ start() {}, pause() {}, dispose() {} }),
      streamClient: Stream,
      clock: () => this.now,
      schedule: (work, delay) => {
        const timer = { at: this.now + delay, work };
        this.timers.push(timer);
        return timer;
      },
      cancel: (timer) => {
        this.timers = this.timers.filter((other) => other !== timer);
      },
      hidden: () => false,
      subscribeVisibility: () => () => {},
      fetchState: ((_url: string, init: RequestInit) =>
        new Promise((resolve, reject) => {
          // Once rejected, the promise ignores a later `answer`, as an aborted request would.
          init.signal?.addEventListener('abort', () => reject(new Error('aborted')));
          this.polls.push({
            headers: init.headers as Record<string, string>,
            answer: (status, body) =>
              resolve({ status, ok: status === 200, json: async () => body } as unknown as Response),
          });
        })) as typeof fetch,
      ...options,
    });
  }

  /**
   * Runs the timers due within the span in order of their time, also those that are scheduled on
   * the way. Promises settle before each choice, since they may add or cancel timers.
   */
  async pass(ms: number): Promise<void> {
    const until = this.now + ms;
    for (;;) {
      await settle();
      const next = this.timers.filter(({ at }) => at <= until).sort((a, b) => a.at - b.at)[0];
      if (!next) break;
      this.timers = this.timers.filter((timer) => timer !== next);
      // A timer that is overdue runs at the present time and doesn't turn the clock back.
      this.now = Math.max(this.now, next.at);
      next.work();
    }
    this.now = until;
    await settle();
  }

  say(packet: unknown): void {
    this.streams.at(-1)!.onmessage!({ data: JSON.stringify(packet) });
  }
}

/**
 * A real timer, which fires only after the promise callbacks already queued, and those they queue
 * in turn, have run.
 */
const settle = (): Promise<void> => new Promise((resolve) => setTimeout(resolve));
const full = (time: number, cursor: unknown = 'c1'): unknown => ({
  protocol: 1,
  full: { time, self: { id: 'me' } },
  cursor,
});

it('a state that came whole keeps the records that say the same', () => {
  const before = { time: 1, self: { id: 'me', bag: [{ id: 'a' }, { id: 'b' }] }, drops: [{ id: 'd' }], trade: null };
  const after = keepUnchanged(before, {
    time: 2,
    self: { id: 'me', bag: [{ id: 'a' }, { id: 'b', worn: true }] },
    drops: [{ id: 'd' }],
    trade: { id: 't' },
  });
  expect(after).toEqual({
    time: 2,
    self: { id: 'me', bag: [{ id: 'a' }, { id: 'b', worn: true }] },
    drops: [{ id: 'd' }],
    trade: { id: 't' },
  });
  // Nothing in `drops` changed, so the old list stays. In `self` one item did, so `self` is new
  // while its first item is still the old record.
  expect(after.drops).toBe(before.drops);
  expect(after.self).not.toBe(before.self);
  expect(after.self.bag[0]).toBe(before.self.bag[0]);
  expect(before.time).toBe(1);
});

describe('the feed', () => {
  it('follows deltas on their baseline and never goes back in time', () => {
    const world = new World();
    world.start();
    world.say(full(100));
    // Time 90 lies before 100, so this state isn't told. Its cursor counts all the same: the next
    // delta builds on `c2`.
    world.say({ protocol: 1, base: 'c1', delta: { set: { time: 90 } }, cursor: 'c2' });
    world.say({ protocol: 1, base: 'c2', delta: { set: { time: 200 } }, cursor: 'c3' });
    expect(world.states.map(({ time }) => time)).toEqual([100, 200]);
    expect(world.connection).toEqual([true]);
  });

  it('goes on with a stream that was open before the game ran, from the last that it has told', async () => {
    const world = new World();
    const early = { onmessage: null, onerror: null, close() {} } as StreamClient;
    const delta = { protocol: 1, base: 'c1', delta: { set: { time: 200 } }, cursor: 'c2' };
    // Both packets were heard before the start, yet only the newer state, 200, is told.
    world.start({
      early: { clientId: 'page', stream: early, heard: [full(100), delta].map((told) => JSON.stringify(told)) },
    });
    await settle();
    early.onmessage!({ data: JSON.stringify({ ...delta, base: 'c2', delta: { set: { time: 300 } } }) });
    expect(world.states.map(({ time }) => time)).toEqual([200, 300]);
    early.onerror!(undefined);
    // An error on the early stream leads to a poll, not at once to a new stream.
    expect([world.streams.length, world.polls.length]).toEqual([0, 1]);
  });

  it('polls when the stream falls silent, and comes back to the stream', async () => {
    const world = new World();
    world.start();
    world.say(full(100));
    await world.pass(1_001);
    expect(world.streams[0]!.closed).toBe(true);
    // The stream had reached `c1`, but the first poll names no cursor. Later polls send back the
    // one from the last answer.
    expect(world.polls[0]!.headers).not.toHaveProperty('X-State-Cursor');
    world.polls[0]!.answer(200, full(300, 7));
    await world.pass(400);
    expect(world.polls[1]!.headers['X-State-Cursor']).toBe('7');
    // Each answer carries a later time. The limit ends the loop if the stream never returns.
    for (let time = 400; world.streams.length < 2 && time < 60_000; time += 400) {
      world.polls.at(-1)!.answer(200, full(time));
      await world.pass(400);
    }
    expect(world.streams).toHaveLength(2);
    expect(world.now).toBeGreaterThanOrEqual(11_000);
    // Changing between stream and polls doesn't count as a lost connection.
    expect(world.connection).toEqual([true]);
  });

  it('keeps a stream whose news waited while the page was busy, but no silent one', async () => {
    const world = new World();
    world.start();
    world.say(full(100));
    // Time jumps without running any timer, as when the page is blocked. The overdue ones run in
    // `pass(0)`, before the waiting packet is heard.
    world.now += 5_000;
    await world.pass(0);
    world.say(full(5_100));
    await world.pass(500);
    expect([world.streams[0]!.closed, world.connection]).toEqual([false, [true]]);
    // The same jump, but now no packet follows, so the stream is closed within 250 ms.
    world.now += 5_000;
    await world.pass(250);
    expect([world.streams[0]!.closed, world.connection]).toEqual([true, [true, false]]);
  });

  it('leaves a slow page half of its time, and shows it the newest state', async () => {
    const world = new World();
    const shown: number[] = [];
    world.start({
      onState({ time }) {
        shown.push(time);
        world.now += 300;
      },
    });
    for (const time of [100, 200, 300]) world.say(full(time));
    expect(shown).toEqual([100]);
    // The first state is shown at 0 and takes until 300, so the next must wait as long again,
    // until 600. By then 300 has replaced 200, which is never shown.
    await world.pass(299);
    expect(shown).toEqual([100]);
    await world.pass(1);
    expect(shown).toEqual([100, 300]);
  });

  it('backs off while the server fails, tells so once, and starts afresh', async () => {
    const world = new World();
    world.start();
    world.say(full(100));
    world.streams[0]!.onerror!(undefined);
    const waits: number[] = [];
    for (let i = 0; i < 6; i++) {
      const count = world.polls.length;
      const from = world.now;
      world.polls.at(-1)!.answer(503, {});
      // Steps of 100 ms measure each wait until the feed polls again.
      while (world.polls.length === count) await world.pass(100);
      waits.push(world.now - from);
    }
    // The wait doubles from one second, and the fifth would be 16 seconds but for the limit of
    // ten.
    expect(waits).toEqual([1_000, 2_000, 4_000, 8_000, 10_000, 10_000]);
    expect(world.connection).toEqual([true, false]);
  });

  it('of a phone that was put away goes on for as long as nothing can hurt the player', () => {
    const world = new World();
    const sent: string[] = [];
    let looksAgain = (): void => {};
    let hidden = true;
    world.start({
      hidden: () => hidden,
      handheld: () => true,
      subscribeVisibility: (handler) => ((looksAgain = handler), () => {}),
      fetchState: (async (url: string) => void sent.push(url)) as unknown as typeof fetch,
    });
    const stand = (time: number, mapId: string): boolean => {
      // Says a state on the newest stream and tells whether that stream is closed afterwards.
      world.say({ time, self: { id: 'me', mapId, x: 9, y: 9 } });
      return world.streams.at(-1)!.closed;
    };
    // The elements are evaluated in order, so these are three steps: the hidden phone keeps its
    // stream in the dojo and loses it on the run.
    expect([stand(100, 'sakura-dojo'), stand(200, 'sakura-dojo'), stand(300, 'sakura-run-1')]).toEqual([
      false,
      false,
      true,
    ]);
    expect(sent).toEqual(['/api/presence/leave?client=page']);
    // Must change before the handler is called, so that the feed finds the page visible. The next
    // state then goes to a new, open stream.
    hidden = false;
    looksAgain();
    expect(stand(400, 'sakura-run-1')).toBe(false);
  });

  it('asks at once when the server answers again', async () => {
    const world = new World();
    let isBack = (): void => {};
    const createPresence = (_: string, { onBack }: PresenceEvents): PresenceLease => {
      isBack = onBack!;
      return { start() {}, pause() {}, dispose() {} };
    };
    world.start({ streamClient: null, createPresence });
    await settle();
    world.polls[0]!.answer(503, {});
    await settle();
    // The clock hasn't moved since the failure, so the second poll can only come from this call
    // and not from the one-second wait.
    isBack();
    expect(world.polls).toHaveLength(2);
    world.polls[1]!.answer(200, full(100));
    await settle();
    expect(world.states).toHaveLength(1);
  });

  it.each([
    ['a session taken over elsewhere', 401, { code: 'SESSION_REPLACED' }, { code: 'SESSION_REPLACED' }],
    ['a closed city', 403, { error: 'ปิดปรับปรุง' }, 'ปิดปรับปรุง'],
  ])('ends for good at %s', async (_what, status, body, told) => {
    const world = new World();
    // Recovery is on offer and would succeed, yet neither case may lead to a second poll.
    world.start({ streamClient: null, recoverUnauthorized: async () => true });
    await settle();
    world.polls[0]!.answer(status, body);
    // Twice the longest wait between failed polls, so a retry would have shown by now.
    await world.pass(20_000);
    expect(world.ended).toEqual([told]);
    expect(world.polls).toHaveLength(1);
    expect(world.connection).toEqual([false]);
  });
});
