/*
 * Tests both ends of the presence lease without a browser. The first test drives `browserPresence`
 * with a fake page, beacon and worker, and compares the order of events in `heard`. The second
 * loads the real worker script with stubbed globals and moves a fake clock through five requests.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { browserPresence } from './presence.ts';

class Page extends EventTarget {
  readonly posted: string[] = [];
  /**
   * Records the address and resolves with nothing, which is enough as `leave` only attaches a
   * `catch`.
   */
  fetch = (async (url: string) => void this.posted.push(url)) as unknown as typeof fetch;
  show(persisted: boolean): void {
    this.dispatchEvent(Object.assign(new Event('pageshow'), { persisted }));
  }
}

test('one worker keeps the lease until the page leaves, and a page that comes back resumes', () => {
  const page = new Page();
  const heard: string[] = [];
  const workers: { asked: unknown[]; ended: boolean; onmessage: ((event: any) => void) | null }[] = [];
  let beacons = true;
  const lease = browserPresence('a b', {
    page,
    onLeave: () => heard.push('leave'),
    onResume: () => heard.push('resume'),
    onExpired: () => heard.push('expired'),
    // `push` returns the new length, so an accepted beacon gives true. With `beacons` off it gives
    // false, and `leave` must fall back to `page.fetch`.
    sendBeacon: (url) => beacons && heard.push(url) > 0,
    startWorker: () => {
      const worker = { asked: [] as unknown[], ended: false, onmessage: null };
      workers.push(worker);
      return {
        ...worker,
        postMessage: (message: unknown) => void worker.asked.push(message),
        terminate: () => (worker.ended = true),
        // Stores the handler on the recorded object, so that the test can speak as the worker.
        set onmessage(handler: never) {
          worker.onmessage = handler;
        },
      } as never;
    },
  });
  lease.start();
  // The second call must not start another worker.
  lease.start();
  expect(workers).toMatchObject([{ asked: ['a b'], ended: false }]);
  workers[0]!.onmessage!({ data: 'expired' });
  page.dispatchEvent(new Event('pagehide'));
  // Only the event with `persisted` set may resume, hence a single `resume` below.
  page.show(false);
  page.show(true);
  expect(heard).toEqual(['expired', '/api/presence/leave?client=a%20b', 'leave', 'resume']);
  expect(workers[0]!.ended).toBe(true);

  beacons = false;
  lease.start();
  page.dispatchEvent(new Event('pagehide'));
  expect(page.posted).toEqual(['/api/presence/leave?client=a%20b']);
  lease.dispose();
  lease.start();
  page.show(true);
  expect(workers).toHaveLength(2);
  expect(heard).toHaveLength(5);
});

test('the worker says that a lease had run out or the server is back, and keeps the new one', async () => {
  vi.useFakeTimers();
  onTestFinished(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  });
  const asked: string[] = [];
  const told: unknown[] = [];
  let begin = (_event: { data: string }): void => {};
  // Must be in place before the import, as the script registers its listener while loading.
  vi.stubGlobal('addEventListener', (_type: string, listener: typeof begin) => (begin = listener));
  vi.stubGlobal('postMessage', (message: unknown) => told.push(message));
  vi.stubGlobal('fetch', async (url: string) => {
    // The request at 1000 ms fails, so the one at 2000 ms reports `back`. The fourth, at 3000 ms,
    // reports `expired`.
    if (asked.push(url) === 2) throw new Error('offline');
    return { json: async () => ({ expired: asked.length === 4 }) };
  });
  await import('./presence-worker.ts');
  begin({ data: 'a b' });
  await vi.advanceTimersByTimeAsync(2500);
  expect(told).toEqual(['back']);
  await vi.advanceTimersByTimeAsync(2000);
  expect(told).toEqual(['back', 'expired']);
  // The fifth request, at 4000 ms, shows that the worker goes on after an expired lease.
  expect(asked).toEqual(Array(5).fill('/api/presence?client=a%20b&every=1000'));
});
