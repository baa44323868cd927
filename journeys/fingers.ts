import type { Page } from 'playwright-core';
import type { Point } from '../shared/types/world.ts';

/** Real touches of several fingers at once, each with a name of its own. */
export interface Fingers {
  /** Puts a finger down, or moves one that is down. */
  put(finger: string, at: Point): Promise<void>;
  lift(finger: string): Promise<void>;
}

export async function fingersOn(page: Page): Promise<Fingers> {
  const devices = await page.context().newCDPSession(page);
  const names: string[] = [];
  const down = new Map<number, Point>();
  const idOf = (finger: string): number => (names.includes(finger) ? names.indexOf(finger) : names.push(finger) - 1);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', points: Iterable<[number, Point]>): Promise<unknown> =>
    devices.send('Input.dispatchTouchEvent', { type, touchPoints: [...points].map(([id, at]) => ({ id, ...at })) });
  return {
    async put(finger, at) {
      const id = idOf(finger);
      const type = down.has(id) ? 'touchMove' : 'touchStart';
      await touch(type, down.set(id, at));
    },
    async lift(finger) {
      const id = idOf(finger);
      const at = down.get(id);
      // An end names the fingers that are lifted, not those that stay.
      if (at && down.delete(id)) await touch('touchEnd', [[id, at]]);
    },
  };
}
