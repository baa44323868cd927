import type { Page } from 'playwright-core';
import type { Point } from '../shared/types/world.ts';

const SLIDE_STEPS = 12;
const STEP_MS = 16;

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

/**
 * One finger with all that browsers make of it: a long press and its menu, a pull on the page, a scroll. It can't pinch,
 * and needs a page that was opened with `hasTouch`.
 */
export interface Thumb {
  press(at: Point): void;
  /** Slides in steps, as a finger does. */
  slide(to: Point): Promise<void>;
  lift(): void;
}

export async function thumbOn(page: Page): Promise<Thumb> {
  const devices = await page.context().newCDPSession(page);
  await devices.send('Emulation.setEmitTouchEventsForMouse', { enabled: true, configuration: 'mobile' });
  let place: Point = { x: 0, y: 0 };
  // The browser answers only when the gesture has ended, so nobody waits for it.
  const send = (type: 'mousePressed' | 'mouseMoved' | 'mouseReleased'): void =>
    void devices.send('Input.dispatchMouseEvent', { type, ...place, button: 'left', clickCount: 1 }).catch(() => {});
  return {
    press(at) {
      place = at;
      send('mousePressed');
    },
    async slide({ x, y }) {
      const from = place;
      for (let step = 1; step <= SLIDE_STEPS; step++) {
        const part = step / SLIDE_STEPS;
        place = { x: from.x + (x - from.x) * part, y: from.y + (y - from.y) * part };
        send('mouseMoved');
        await page.waitForTimeout(STEP_MS);
      }
    },
    lift: () => send('mouseReleased'),
  };
}
