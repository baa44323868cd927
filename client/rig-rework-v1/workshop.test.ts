import { beforeEach, expect, test, vi } from 'vitest';
import type { KitRequest } from './kit/part-kit-build.ts';
import type { MakeKit } from './kit-cache.ts';
import { openWorkshop } from './workshop.ts';

/** A fake worker that answers on demand. */
class Helper extends EventTarget {
  readonly asked: { id: number }[] = [];
  postMessage = (order: { id: number }): void => void this.asked.push(order);
  terminate = vi.fn();
  say(data: unknown): void {
    this.dispatchEvent(new MessageEvent('message', { data }));
  }
  answer(): void {
    this.say({ id: this.asked.shift()!.id, made: 'beside' });
  }
}

let helpers: Helper[];
const start = vi.fn(() => {
  const helper = new Helper();
  helpers.push(helper);
  return helper as unknown as Worker;
});
const here = vi.fn(async () => 'here') as unknown as MakeKit;
const look = {} as KitRequest;

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  helpers = [];
  return () => void vi.useRealTimers();
});

test('helpers come when there is work, two at most, and go when there is none', async () => {
  const make = openWorkshop(start, here);
  const kits = [make(look), make(look)];
  // Requests don't wait for a worker that is still starting.
  expect(helpers.map(({ asked }) => asked.length)).toEqual([2, 0]);
  helpers[1]!.say('busy');
  kits.push(make(look));
  expect(helpers.map(({ asked }) => asked.length)).toEqual([2, 1]);
  for (const helper of [...helpers, helpers[0]!]) helper.answer();
  expect(await Promise.all(kits)).toEqual(['beside', 'beside', 'beside']);
  vi.advanceTimersByTime(20_000);
  expect(helpers.every(({ terminate }) => terminate.mock.calls.length)).toBe(true);
  void make(look);
  expect(helpers).toHaveLength(3);
});

test.each<[string, () => void]>([
  [
    'cannot start',
    () =>
      void start.mockImplementationOnce(() => {
        throw new Error('no workers');
      }),
  ],
  ['breaks', () => queueMicrotask(() => helpers[0]!.dispatchEvent(new Event('error')))],
  ['says nothing more', () => queueMicrotask(() => vi.advanceTimersByTime(10_000))],
])('a helper that %s leaves its work to the page, and all that follows', async (_, happens) => {
  happens();
  const make = openWorkshop(start, here);
  expect([await make(look), await make(look)]).toEqual(['here', 'here']);
});

test('whoever works for long but gives signs of life is waited for', async () => {
  const make = openWorkshop(start, here);
  const kit = make(look);
  for (let second = 0; second < 20; second++) {
    vi.advanceTimersByTime(1000);
    helpers[0]!.say('busy');
  }
  helpers[0]!.answer();
  expect(await kit).toBe('beside');
});
