/*
 * Drives `SceneEntry` with a fake host whose loads and covers finish only when a test says so.
 * What the host is told to do goes into a log, which `seen` reads and empties, so each expectation
 * covers just the steps since the last look. Time is moved by hand through `clock`, and `settle`
 * lets promise callbacks run before the outcome is checked.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { SceneEntry } from './entry.ts';
import type { SceneHost } from './entry.ts';

/** A snapshot on a map with some people; the people make the scene. */
const at = (time: number, mapId: string, people = ''): StateSnapshot =>
  ({ time, self: { mapId }, people }) as unknown as StateSnapshot;

/**
 * One call of `prepare`, held open until the test resolves or rejects it.
 */
interface Load {
  key: string;
  done(): void;
  fail(message?: string): void;
}

function setUp() {
  const loads: Load[] = [];
  const log: string[] = [];
  const clock = { now: 0 };
  const covers: { uncover(): void; revealed: boolean; disposed: boolean }[] = [];
  // Other people on the same map give another key, and so a scene with art of its own.
  const keyOf = (state: StateSnapshot): string =>
    `${state.self.mapId}:${(state as unknown as { people: string }).people}`;
  const host: SceneHost = {
    keyOf,
    canPaint: () => true,
    prepare: (state) =>
      new Promise((resolve, reject) => {
        loads.push({ key: keyOf(state), done: resolve, fail: (message = 'broken') => reject(new Error(message)) });
      }),
    // Resolves at once and adds nothing to `loads`, so a known scene can be told from one prepared
    // anew.
    prepareGround: async () => {},
    apply: (state) => log.push(`apply ${state.time}`),
    paint: () => log.push('paint'),
    cover() {
      let uncover = (): void => {};
      // The promise runs its function at once, so `uncover` is already the real one when `cover`
      // is built below.
      const covered = new Promise<void>((resolve) => (uncover = resolve));
      const cover = { uncover, revealed: false, disposed: false };
      covers.push(cover);
      return {
        covered,
        reveal: async () => void (cover.revealed = true),
        dispose: () => void (cover.disposed = true),
      };
    },
    status: (message, retry) => void log.push(retry ? 'failed' : message && 'loading'),
    leave: () => {},
    abandon: () => log.push('abandon'),
    shown: () => log.push('shown'),
  };
  // The pause between tries is replaced by one that ends at once, so failed loads are repeated
  // without real waiting.
  const entry = new SceneEntry(
    host,
    () => clock.now,
    async () => {},
  );
  // The timer fires only after pending promise callbacks have run, including those they queue in
  // turn.
  const settle = (): Promise<void> => new Promise((resolve) => setTimeout(resolve));
  /** What the player saw since the last look. */
  const seen = (): string => log.splice(0).filter(Boolean).join(', ');
  // Leaves a map open with its load taken off the list and the log emptied, so tests count from
  // zero. The first map has no cover, hence the `?.`.
  const open = async (state: StateSnapshot): Promise<void> => {
    entry.take(state);
    loads.pop()!.done();
    covers.at(-1)?.uncover();
    await settle();
    seen();
  };
  return { entry, loads, clock, covers, settle, seen, open };
}

beforeEach(() => void vi.spyOn(console, 'error').mockImplementation(() => {}));

test('the first map opens with the newest snapshot, once its art is there', async () => {
  const { entry, loads, settle, seen } = setUp();
  entry.take(at(1, 'town'));
  entry.take(at(3, 'town'));
  // Arrives late and is ignored; otherwise the scene would open with time 2 instead of 3.
  entry.take(at(2, 'town'));
  expect([seen(), entry.ready, loads.length]).toEqual(['loading', false, 1]);
  loads[0]!.done();
  await settle();
  expect([seen(), entry.ready]).toEqual(['apply 3, paint, shown', true]);
  entry.take(at(3, 'town'));
  expect(seen()).toBe('apply 3');
});

test('people who come and go do not hold up the entry; their art follows in the background', async () => {
  const { entry, loads, settle, seen } = setUp();
  entry.take(at(1, 'town', 'a'));
  // Until the scene is ready only the map decides about a new start, so these 28 new keys load
  // nothing.
  for (let i = 2; i < 30; i++) entry.take(at(i, 'town', `a${i}`));
  expect(loads.map(({ key }) => key)).toEqual(['town:a']);
  loads[0]!.done();
  await settle();
  expect(seen()).toBe('loading, apply 29, paint, shown');
  // The scene is ready now, so the new key starts a background load while the snapshot is applied
  // at once. That load ends without `paint`, which belongs to entering a map.
  entry.take(at(30, 'town', 'a29'));
  expect([loads.length, entry.ready, seen()]).toEqual([2, true, 'apply 30']);
  loads[1]!.done();
  await settle();
  expect(seen()).toBe('apply 30, shown');
});

test('another map leaves the first one behind, whose late art opens nothing', async () => {
  const { entry, loads, settle, seen, covers, open } = setUp();
  await open(at(1, 'town'));
  entry.take(at(2, 'street'));
  entry.take(at(3, 'market'));
  expect([covers[0]!.disposed, covers.length, entry.ready]).toEqual([true, 2, false]);
  loads[0]!.done();
  await settle();
  expect(seen()).toBe('');
  loads[1]!.done();
  await settle();
  // The art is there, but `finish` also waits until the cover hides the old map.
  expect(entry.ready).toBe(false);
  covers[1]!.uncover();
  await settle();
  expect([seen(), covers[1]!.revealed, entry.failure]).toEqual(['apply 3, paint, shown', true, undefined]);
});

test('a preparation that is wanted again is shared, not repeated', async () => {
  const { entry, loads, settle, covers, open } = setUp();
  await open(at(1, 'town'));
  entry.take(at(2, 'street'));
  entry.take(at(3, 'market'));
  // The street's first load still runs and was itself made for an entry, so it is shared. It
  // checks whether its key is wanted only when it ends, and the detour over the market doesn't
  // matter.
  entry.take(at(4, 'street'));
  expect(loads.map(({ key }) => key)).toEqual(['street:', 'market:']);
  loads[0]!.done();
  covers.at(-1)!.uncover();
  await settle();
  expect([entry.ready, entry.applied?.time]).toEqual([true, 4]);
});

test('whoever comes back while a crowd is still being dressed does not wait for all of it', async () => {
  const { entry, loads, settle, covers, open } = setUp();
  await open(at(1, 'town'));
  entry.take(at(2, 'town', 'crowd'));
  entry.take(at(3, 'street'));
  // The running load of this key was started in the background, so an entry doesn't share it and a
  // third one begins.
  entry.take(at(4, 'town', 'crowd'));
  expect(loads.map(({ key }) => key)).toEqual(['town:crowd', 'street:', 'town:crowd']);
  loads[2]!.done();
  covers.at(-1)!.uncover();
  await settle();
  expect([entry.ready, entry.applied?.time]).toEqual([true, 4]);
});

test('an abandoned preparation that is wanted again starts anew', async () => {
  const { entry, loads, settle, covers, open } = setUp();
  await open(at(1, 'town'));
  entry.take(at(2, 'street'));
  entry.take(at(3, 'market'));
  loads[0]!.fail();
  // There is no `await` since the failure, so the street is wanted again by the time the rejection
  // is handled, and it counts as a failed try instead of an abandoned one.
  entry.take(at(4, 'street'));
  covers.at(-1)!.uncover();
  await settle();
  // The first load of this key has already failed; the last one is the repeated try.
  loads.findLast(({ key }) => key === 'street:')!.done();
  await settle();
  expect([entry.ready, entry.applied?.time]).toEqual([true, 4]);
});

test('an entry is tried three times, and then by the player or by a snapshot after a pause', async () => {
  const { entry, loads, clock, settle, seen } = setUp();
  entry.take(at(1, 'town'));
  for (let i = 0; i < 3; i++) {
    loads[i]!.fail('no art');
    await settle();
  }
  expect([seen(), entry.failure]).toEqual([
    'loading, abandon, failed',
    { mapId: 'town', phase: 'assets', message: 'no art' },
  ]);
  // The clock hasn't moved, so the five seconds after the failure aren't over and even a new key
  // starts nothing.
  entry.take(at(2, 'town', 'newcomer'));
  expect([loads.length, seen()]).toEqual([3, '']);
  // `retry` forgets which map was being entered and so doesn't wait for the pause.
  entry.retry();
  for (let i = 3; i < 6; i++) {
    loads[i]!.fail('no art');
    await settle();
  }
  clock.now += 60_000;
  entry.take(at(3, 'town'));
  // The snapshot before it has started the entry and cleared the retry time, so this one only
  // becomes the newest.
  entry.take(at(4, 'town'));
  expect([loads.length, seen()]).toEqual([7, 'loading, abandon, failed, loading']);
  loads[6]!.done();
  await settle();
  expect(seen()).toBe('apply 4, paint, shown');
});

test('failed art of newcomers rests for five seconds while the scene goes on', async () => {
  const { entry, loads, clock, settle, seen, open } = setUp();
  await open(at(1, 'town'));
  entry.take(at(2, 'town', 'b'));
  for (let i = 0; i < 3; i++) {
    loads.pop()!.fail();
    await settle();
  }
  // These 47 steps bring the clock to 4700, short of the 5000 at which the key may be tried again;
  // the 400 below make it 5100.
  for (let time = 3; time < 50; time++) {
    clock.now += 100;
    entry.take(at(time, 'town', 'b'));
  }
  expect([loads.length, entry.ready]).toEqual([0, true]);
  clock.now += 400;
  entry.take(at(60, 'town', 'b'));
  expect(loads).toHaveLength(1);
  expect(seen()).toContain('apply 60');
});

test('a known map opens at once behind its cover', async () => {
  const { entry, loads, covers, settle, seen, open } = setUp();
  await open(at(1, 'town'));
  await open(at(2, 'street'));
  const before = loads.length;
  entry.take(at(3, 'town'));
  expect(entry.ready).toBe(false);
  covers.at(-1)!.uncover();
  await settle();
  // The town's key is remembered, so only its ground is prepared and the number of loads stays the
  // same.
  expect([loads.length, seen()]).toEqual([before, 'apply 3, paint, shown']);
});
