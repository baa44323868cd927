/*
 * Checks the timing rules for drawing less, resting and giving way, mostly with times passed in by
 * hand. `still` builds a scene without any movement, and `stage` a page whose frames run only when
 * `next` is called. The last test alone depends on real time, since it has to show that timers get
 * their turn.
 */
import { expect, test, vi } from 'vitest';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { startBackgroundFrames } from './background-frames.ts';
import { CombatPowerBudget, readCombatPower, readPowerScope } from './power-saving.ts';
import type { PowerView } from './power-saving.ts';
import { startPreviewFrames } from './preview-frames.ts';
import { QuietFrameBudget } from './quiet-frames.ts';
import type { Liveliness } from './quiet-frames.ts';
import { SceneWorkGate } from './scene-work-gate.ts';
import { breathe } from './slices.ts';

/**
 * The camera stands exactly on the player and nothing is announced as moving; `rest` overrides
 * single properties to break the calm.
 */
const still = (fps: 30 | 60, rest: Partial<Liveliness> = {}): Liveliness => ({
  renderSettings: { fps, quality: 'high' },
  combatPowerActive: false,
  mobilePresentation: false,
  sceneReady: true,
  state: { time: 0, self: { x: 1, y: 1 } } as unknown as StateSnapshot,
  receivedAt: 0,
  presentationInputUntil: 0,
  localMotion: { display: undefined, model: undefined },
  camera: { x: 1, y: 1 },
  sceneObjects: [],
  ...rest,
});

test('a still picture is drawn less often after two seconds, until something moves', () => {
  const budget = new QuietFrameBudget();
  const view = still(60);
  // The limit is inclusive: 1999 still gives the full rate, 2000 the low one.
  expect([0, 1999, 2000].map((time) => budget.fps(view, time))).toEqual([60, 60, 15]);
  expect(budget.fps({ ...view, presentationInputUntil: 3000 }, 2100)).toBe(60);
  // The position never changes here; the `walking` flag alone must keep the full rate.
  const walker = { ...view.state!, players: [{ id: 'a', x: 0, y: 0, walking: true }] } as StateSnapshot;
  expect([2200, 9000].map((time) => budget.fps({ ...view, state: walker }, time))).toEqual([60, 60]);

  const slow = new QuietFrameBudget();
  expect([0, 5000].map((time) => slow.fps(still(30), time))).toEqual([30, 30]);
  // At 30 frames only the mobile presentation is slowed, and the two seconds count from its first
  // calm frame at 6000, not from the earlier calls.
  const phone = still(30, { mobilePresentation: true });
  expect([6000, 8000].map((time) => slow.fps(phone, time))).toEqual([30, 15]);
});

test('expensive frames halve the rate after half a second, cheap ones bring it back after five', () => {
  const budget = new QuietFrameBudget();
  const record = (ms: number, from: number, to: number): boolean => {
    for (let time = from; time <= to; time += 16) budget.recordFrame(ms, time);
    return budget.limited;
  };
  // The calls share one budget. Expensive frames up to 592 aren't enough yet; those up to 888 are.
  expect([record(10, 0, 600), record(10, 616, 900)]).toEqual([false, true]);
  // Cheap frames from 1000 to 5800 fall just short of five seconds, so the limit still holds
  // there.
  expect([record(1, 1000, 5800), record(1, 5816, 6500)]).toEqual([true, false]);
});

test('power is saved near a fight, and a little longer', () => {
  const budget = new CombatPowerBudget();
  const view = (x: number, mapId = 'street'): PowerView => ({
    combatPowerEnabled: true,
    powerScope: 'combat',
    sceneReady: true,
    receivedAt: 0,
    state: {
      time: 0,
      self: { id: 'me', mapId, x: 0, y: 0 },
      enemies: [{ id: 'z', kind: 'walker', x, y: 0, action: { type: 'attack', at: 0, until: 100 } }],
    } as unknown as StateSnapshot,
  });
  expect(budget.active(view(11), 10)).toBe(false);
  // The attack ends at 100, yet the saving lasts until 3000 ms after it was noticed at 50, with
  // 3050 already outside.
  expect([50, 3049, 3050].map((time) => budget.active(view(9), time))).toEqual([true, true, false]);
  // A change of map ends the extra time at once; otherwise 61 would still lie within the three
  // seconds begun at 60.
  expect([budget.active(view(9), 60), budget.active(view(11, 'market'), 61)]).toEqual([true, false]);
  const store = (value: string | null) => ({ getItem: () => value, setItem() {} });
  // With nothing stored the device decides, but a stored 'off' wins over it.
  expect([
    readCombatPower(store(null), { userAgent: 'iPhone' }),
    readCombatPower(store('off'), { userAgent: 'iPhone' }),
  ]).toEqual([true, false]);
  expect([readPowerScope(store(null)), readPowerScope(store('combat'))]).toEqual(['always', 'combat']);
});

/** A page whose frames come when the test wants them. */
function stage() {
  const page = Object.assign(new EventTarget(), { hidden: false });
  const frames: ((time: number) => void)[] = [];
  const request = (frame: (time: number) => void): number => frames.push(frame);
  // Cancelling ignores the number and removes the newest frame, which is enough as long as at most
  // one is open. `next` takes the frame out before running it, so a frame requested meanwhile
  // stays in the list.
  return { page, frames, request, cancel: () => void frames.pop(), next: (time: number) => frames.pop()?.(time) };
}

test('frames go on after a failure, which is told once in a while, and rest while nobody looks', () => {
  const { page, frames, request, cancel, next } = stage();
  const clock = { now: 0 };
  const onError = vi.fn();
  const draw = vi.fn(() => {
    throw new Error('painter');
  });
  const stop = startBackgroundFrames(draw, {
    document: page,
    request,
    cancelFrame: cancel,
    onError,
    now: () => clock.now,
  });
  for (const now of [100, 4999, 5000]) {
    clock.now = now;
    next(now);
  }
  // One draw at the start and three from the loop make four. The failures at 0 and 5000 are
  // reported; those at 100 and 4999 fall within the interval.
  expect([draw.mock.calls.length, onError.mock.calls.length]).toEqual([4, 2]);
  page.hidden = true;
  page.dispatchEvent(new Event('visibilitychange'));
  expect(frames).toHaveLength(0);
  page.hidden = false;
  page.dispatchEvent(new Event('visibilitychange'));
  // Coming back draws at once, the fifth time, and leaves exactly one frame open.
  expect([frames.length, draw.mock.calls.length]).toEqual([1, 5]);
  stop();
  expect(frames).toHaveLength(0);
});

test('a still preview is drawn once and when it changes, and ends with its element', () => {
  const { page, frames, request, cancel, next } = stage();
  const element = { isConnected: true } as Element;
  const draw = vi.fn();
  // Replaced by the preview's own callback, so that the test can play the visibility observer.
  let seen = (_visible: boolean): void => {};
  const observe = (_element: Element, tell: typeof seen) => {
    seen = tell;
    return () => {};
  };
  const preview = startPreviewFrames(element, draw, { animated: false, document: page, request, cancel, observe });
  next(0);
  expect([draw.mock.calls.length, frames.length]).toEqual([1, 0]);
  preview.invalidate();
  next(1);
  expect(draw).toHaveBeenCalledTimes(2);
  seen(false);
  preview.invalidate();
  expect(frames).toHaveLength(0);
  seen(true);
  // The element goes before the next frame runs, so neither that frame nor a later `invalidate`
  // may draw.
  Object.assign(element, { isConnected: false });
  next(2);
  preview.invalidate();
  expect([draw.mock.calls.length, frames.length]).toEqual([2, 0]);
});

test('what may come late waits until no scene is prepared', async () => {
  const gate = new SceneWorkGate();
  const log: string[] = [];
  let finish = (): void => {};
  const first = gate.run(() => new Promise<void>((resolve) => (finish = resolve)));
  const idle = gate.whenIdle().then(() => log.push('idle'));
  // Gives waiting promises a turn, so an idle signal that came too early would show in the log.
  await Promise.resolve();
  expect(log).toEqual([]);
  // Begun after `whenIdle` was asked but before the first work ends; the idle signal must wait for
  // this one too.
  const second = gate.run(async () => log.push('second'));
  finish();
  await Promise.all([first, second, idle]);
  expect(log).toEqual(['second', 'idle']);
});

test('work that never waits still lets others have their turn', async () => {
  let others = 0;
  const work = async (steps: number): Promise<void> => {
    for (let i = 0; i < steps; i++) {
      await breathe();
      // Blocks the thread for 3 ms on purpose. Two workers with 12 steps each block about 72 ms,
      // and if `breathe` merely resolved a promise, the interval wouldn't fire once in between.
      for (const until = performance.now() + 3; performance.now() < until;);
    }
  };
  const clock = setInterval(() => others++);
  await Promise.all([work(12), work(12)]);
  clearInterval(clock);
  expect(others).toBeGreaterThan(3);
});
