import type { Page } from 'playwright-core';
import { expect, vi } from 'vitest';
import { FEATURES } from '../client/features.ts';
import type { Origin } from '../origin/server.ts';
import { mint } from '../origin/simulation/goods/bag.ts';
import { drop, pilesOf } from '../origin/simulation/goods/piles.ts';
import { dealOf } from '../origin/simulation/goods/trades.ts';
import { warp } from '../origin/simulation/moving/travel.ts';
import { titlesOf } from '../origin/simulation/social/titles.ts';
import type { Tour, Walker } from './tour.ts';
import { befriend, enrich } from './tour-rich.ts';

/** Windows in front of the game: a dialog, the journal, or the drawer. */
const WINDOWS = [
  'dialog[open]',
  '.survivor-upgrade-layer:not(.hidden) .survivor-panel',
  '.dungeon-party:not([hidden]) [data-sheet]',
  '#drawer:not(.hidden)',
];

/** Never pressed: tabs are visited separately, and closing, ending or discarding things would end the visit. */
const LEFT_ALONE = [
  '.tabs button, .tabs a, [data-language], [data-close], [data-dismiss], [class*="close"], .button-danger',
  '[data-up-action="close"], [data-action="close"], [data-action="leave"], [data-friend-remove]',
  '[data-fold], [data-do="start"], [data-do="leave"], [data-privacy], [data-return-characters], [data-logout]',
].join();

/** These act at once, without a conversation. */
export const SILENT = new Set(['supply', 'canal77-cache', 'courage-dummy']);

/** Tabs and kinds of buttons that were already pressed. */
export interface Pressed {
  tabs: string[];
  buttons: string[];
}

interface Visit extends Pressed {
  windows: readonly string[];
  /** The window that is visited, as a press may lead to another one. */
  home: string;
  leftAlone: string;
  /** Number of dialogs open before the press. */
  dialogs: number;
}

interface Press {
  kind: keyof Pressed;
  key: string;
  label: string;
}

/**
 * Runs in the page, in a single call, as each one takes long on a busy page: closes what the last press opened, then
 * presses the next button that is new, or else the next tab, innermost first.
 */
function pressNext({
  windows,
  home,
  leftAlone,
  dialogs,
  tabs,
  buttons,
}: Visit): Press | 'closed' | 'elsewhere' | 'done' {
  const over = [...document.querySelectorAll<HTMLDialogElement>('dialog[open]')].slice(dialogs);
  for (const dialog of over.reverse()) dialog.close();
  const visible = (selector: string): Element[] =>
    [...document.querySelectorAll(selector)].filter((element) => element.checkVisibility());
  const front = windows.find((selector) => visible(selector).length);
  if (!front) return 'closed';
  const window = visible(front).at(-1)!;
  const next = (kind: keyof Pressed, all: HTMLElement[], pressed: string[]): Press | undefined => {
    const keyOf = (button: HTMLElement): string =>
      kind === 'tabs'
        ? button.textContent!.trim().replace(/\d+/g, '')
        : `${button.className} ${Object.keys(button.dataset).join(' ')}`;
    const button = all.find((one) => one.checkVisibility() && !pressed.includes(keyOf(one)));
    if (!button) return undefined;
    const press = { kind, key: keyOf(button), label: button.innerText.replace(/\s+/g, ' ').slice(0, 40) };
    button.click();
    return press;
  };
  const inside = [...window.querySelectorAll<HTMLElement>('button:enabled')];
  const rows = [...window.querySelectorAll('.tabs')].reverse();
  return (
    next(
      'buttons',
      inside.filter((button) => !button.matches(leftAlone)),
      buttons,
    ) ??
    next(
      'tabs',
      rows.flatMap((row) => [...row.querySelectorAll<HTMLElement>('button:enabled')]),
      tabs,
    ) ??
    (front === home ? 'done' : 'elsewhere')
  );
}

/** Closes all panels, as a player does. */
export async function leavePanels(page: Page): Promise<void> {
  const open = page.locator(WINDOWS.join()).filter({ visible: true });
  await expect.poll(async () => (await page.keyboard.press('Escape'), open.count())).toBe(0);
}

/** Visits all tabs of the front window, and presses one button of each kind in them. */
export async function visitPanel(
  tour: Tour,
  page: Page,
  name: string,
  open: () => unknown,
  pressed: Pressed = { tabs: [], buttons: [] },
): Promise<void> {
  let home = '';
  let back = false;
  const enter = async (): Promise<void> => {
    await open();
    await page.locator(WINDOWS.join()).filter({ visible: true }).first().waitFor();
    await tour.settled(page);
    for (const selector of WINDOWS.toReversed())
      if (await page.locator(selector).filter({ visible: true }).count()) home = selector;
  };
  await enter();
  const dialogs = await page.locator('dialog[open]').count();
  await tour.look(page, name);
  for (;;) {
    const press = await page.evaluate(pressNext, {
      ...pressed,
      windows: WINDOWS,
      home,
      leftAlone: LEFT_ALONE,
      dialogs,
    });
    // A window that always appears on its own is no reason to start again.
    if (press === 'done' || (press === 'elsewhere' && back)) break;
    back = press === 'elsewhere';
    if (press === 'elsewhere' || press === 'closed') {
      await enter();
      continue;
    }
    pressed[press.kind].push(press.key);
    await tour.settled(page);
    await tour.look(page, `${name} > ${press.label}`);
  }
}

/** The hall for trading. Players sent away from here must pass a door first, so that nobody else talks to them. */
const HALL = { mapId: 'headquarters-inside', x: 7, y: 9 };

/** How a rich player opens each window that needs no keeper. `admins` may get new members. */
export function panelsWithoutKeeper(
  origin: Origin,
  walker: Walker,
  admins: string[],
): Record<string, () => Promise<void>> {
  const { page, player, username, ask, go } = walker;
  const { game } = origin.city;
  enrich(origin, player);
  const { friend } = befriend(origin, walker);

  const press = (button: string) => () => page.locator(button).first().dispatchEvent('click');
  const meet = (button: string) => async () => {
    warp(game, friend, { ...HALL, x: HALL.x + 1 });
    // Others can be targeted only after the next tick.
    await expect.poll(() => (ask('target', { target: friend.id }), player.self.target)).toBe(friend.id);
    await press(`${button}:not(.hidden)`)();
  };
  const panels = Object.keys(FEATURES.panels).filter((name) => !FEATURES.panels[name]!.talk && name !== 'trade');
  const openers: Record<string, () => unknown> = {
    ...Object.fromEntries([...panels, 'character'].map((name) => [name, press(`[data-panel="${name}"]`)])),
    settings: press('.audio-launcher'),
    'auto settings': press('#auto-settings-button'),
    pets: press('[data-pet-collection-open]'),
    async trade() {
      await meet('#target-trade')();
      const deal = await vi.waitUntil(() => dealOf(game, friend), 60_000);
      ask('tradeAccept', { tradeId: deal.id }, friend);
      await page.locator('.offer-form').waitFor();
    },
    "somebody's clothes": meet('#target-equipment'),
    loot() {
      const items = [mint(game, 'scrap'), mint(game, 'cloth')];
      drop(game, player.self, {
        kind: 'loot',
        label: 'Left behind',
        owner: player.id,
        items,
        coins: 5,
        locked: 0,
        life: 1e6,
      });
      ask('lootOpen', { target: pilesOf(game).at(-1)!.id });
    },
    'a new title'() {
      titlesOf(player).creatorRewardNotice = { id: `${Math.random()}` };
    },
    async admin() {
      if (!admins.length) {
        admins.push(username);
        await page.reload();
        await page.locator('#loading').waitFor({ state: 'hidden' });
      }
      await press('#admin-launch')();
    },
  };
  const inTheHall = (open: () => unknown) => async () => {
    await go(HALL);
    await open();
  };
  return Object.fromEntries(Object.entries(openers).map(([name, open]) => [name, inTheHall(open)]));
}
