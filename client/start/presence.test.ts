import { expect, test } from 'vitest';
import { browserPresence } from './presence.ts';

class Page extends EventTarget {
  readonly posted: string[] = [];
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
    sendBeacon: (url) => beacons && heard.push(url) > 0,
    startWorker: () => {
      const worker = { asked: [] as unknown[], ended: false, onmessage: null };
      workers.push(worker);
      return {
        ...worker,
        postMessage: (message: unknown) => void worker.asked.push(message),
        terminate: () => (worker.ended = true),
        set onmessage(handler: never) {
          worker.onmessage = handler;
        },
      } as never;
    },
  });
  lease.start();
  lease.start();
  expect(workers).toMatchObject([{ asked: ['a b'], ended: false }]);
  workers[0]!.onmessage!({ data: 'expired' });
  page.dispatchEvent(new Event('pagehide'));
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
