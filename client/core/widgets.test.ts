/*
 * Runs `createWidgets` against a stubbed document and window, whose recorded listeners let the
 * test press buttons without a browser. Fake widgets push their mounting, updates and connection
 * calls onto one log, and reading it with `splice(0)` empties it, so the steps build on each other
 * in order.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import { inOneGo } from '../renderer/pacing/slices.ts';
import type { Game } from './game.ts';
import { createWidgets, informAll, type Widget, type WidgetMounts } from './widgets.ts';

afterEach(() => vi.unstubAllGlobals());

/** A button of the page, with the name of the widget that answers it. */
function button(widget?: string) {
  const itself = { dataset: { widget }, closest: () => itself };
  return itself;
}

test('a widget comes once, when it is asked for, pressed for or in its turn, and knows what it missed', () => {
  const listeners = new Map<string, (event: unknown) => void>();
  const forgotten = button();
  vi.stubGlobal('document', { querySelectorAll: (which: string) => (which.startsWith('button') ? [forgotten] : []) });
  vi.stubGlobal('window', { addEventListener: (type: string, on: () => void) => listeners.set(type, on) });
  const log: string[] = [];
  const mount = (name: string) => (): Widget => {
    log.push(name);
    return { update: ({ time }) => log.push(`${name} ${time}`), connection: () => log.push(`${name} online`) };
  };
  const names = ['wallet', 'chat', 'emotes', 'minimap', 'topup', 'portrait'] as const;
  const game = { widgets: {} } as unknown as Game;
  const mounts = Object.fromEntries(names.map((name) => [name, mount(name)])) as unknown as WidgetMounts;
  const { bring, others } = createWidgets(game, mounts);
  const rest = others();
  // Neither a state nor a connection is set yet, so only the mounting is logged; the update comes
  // with `informAll`.
  bring('wallet');
  const state = { time: 1 } as StateSnapshot;
  Object.assign(game, { state, connected: true });
  informAll(game, state, names);
  expect(log.splice(0)).toEqual(['wallet', 'wallet 1']);

  expect(game.widgets.emotes).toBeUndefined();
  expect(bring('emotes')).toBe(game.widgets.emotes);
  expect(log.splice(0)).toEqual(['emotes', 'emotes online', 'emotes 1']);
  // The first step copies the four rows still to come and mounts chat, but leaves it out of
  // `widgets` until it is brought.
  rest.next();
  expect(log.splice(0)).toEqual(['chat']);
  expect(game.widgets.chat).toBeUndefined();
  bring('chat');
  expect(log.splice(0)).toEqual(['chat online', 'chat 1']);
  const press = (target: unknown): void => listeners.get('pointerdown')!({ target });
  press({ closest: () => null });
  // `page` has no mount, nor has `audio`, which a press asks for first, so nothing is logged.
  press(button('page'));
  expect(log).toEqual([]);
  press(button('topup'));
  expect(log.splice(0)).toEqual(['topup', 'topup online', 'topup 1']);
  press(forgotten);
  expect(log.splice(0)).toEqual(['minimap', 'portrait'].flatMap((name) => [name, `${name} online`, `${name} 1`]));
  // Chat is in place and the other three have left the map, so the remaining steps mount nothing
  // again.
  inOneGo(rest);
  expect(log).toEqual([]);
});
