/*
 * Opens a Game on a hand-made view whose signals the test fires itself, and checks which events
 * are reported and when the view is let go.
 */
import { expect, test, vi } from 'vitest';
import { Signal } from '../../runtime/signal.ts';
import type { AppWindow } from '../../runtime/window.ts';
import { ORIGIN } from '../../testing.ts';
import type { LauncherEvent } from '../kit/events.ts';
import { Game } from './game.ts';

test('a page that loads itself anew while it opens stays, and is left when it fails later', async () => {
  const events: LauncherEvent['type'][] = [];
  const [failed, gone] = [new Signal<string>(), new Signal()];
  const view = {
    alive: true,
    url: `${ORIGIN}/play`,
    page: { failed, ready: new Signal() },
    // The load is rejected as Chromium does when another navigation takes its place. Game must not
    // treat that as a failure to open.
    load: () => Promise.reject(new Error('net::ERR_ABORTED')),
    onNavigated: new Signal().listen,
    onClosed: gone.listen,
    close: async () => gone.emit(),
  };
  const game = new Game({
    window: { openView: async () => view } as unknown as AppWindow,
    origin: ORIGIN,
    entry: view.url,
    engine: undefined,
    packs: { pause: async () => ({ paused: true }) },
    unattended: false,
    prepareClient: async () => true,
    report: ({ type }) => void events.push(type),
  });
  // Two calls at once must share one opening, hence the single launch-progress event.
  await Promise.all([game.open(), game.open()]);
  expect(game.view).toBe(view);
  expect(events).toEqual(['launch-progress']);
  failed.emit('Page process ended');
  // The failure is handled asynchronously, so the test waits for the closing and error events.
  await vi.waitUntil(() => events.length === 3);
  expect(game.view).toBeUndefined();
  expect(events).toEqual(['launch-progress', 'game-closed', 'connection-error']);
});
