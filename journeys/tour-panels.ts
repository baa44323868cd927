import type { Page } from 'playwright-core';
import type { Tour } from './tour.ts';

/** The window that has the player's attention: a dialog, the journal, or the drawer. */
const WINDOWS = [
  'dialog[open]',
  '.survivor-upgrade-layer:not(.hidden) .survivor-panel',
  '.dungeon-party:not([hidden]) [data-sheet]',
  '#drawer:not(.hidden)',
];

/** Tabs are walked through by themselves, and whatever closes, ends or throws away would end the visit. */
const LEFT_ALONE = [
  '.tabs button, .tabs a, [data-language], [data-close], [data-dismiss], [class*="close"], .button-danger',
  '[data-up-action="close"], [data-action="close"], [data-action="leave"], [data-friend-remove]',
  '[data-fold], [data-do="start"], [data-do="leave"], [data-privacy], [data-return-characters], [data-logout]',
].join();

/** Tabs and kinds of buttons that need no further press. */
export interface Pressed {
  tabs: string[];
  buttons: string[];
}

interface Visit extends Pressed {
  windows: readonly string[];
  leftAlone: string;
  /** How many dialogs are open when nothing was pressed. */
  dialogs: number;
}

interface Press {
  kind: keyof Pressed;
  key: string;
  label: string;
}

/**
 * Runs in the page, in one go, since each word with a busy page takes its time: closes what the last press opened, and
 * presses the next button that was not pressed yet, or else the next tab, the innermost first.
 */
function pressNext({ windows, leftAlone, dialogs, tabs, buttons }: Visit): Press | 'closed' | 'done' {
  const over = [...document.querySelectorAll<HTMLDialogElement>('dialog[open]')].slice(dialogs);
  for (const dialog of over.reverse()) dialog.close();
  const visible = (selector: string): Element[] =>
    [...document.querySelectorAll(selector)].filter((element) => element.checkVisibility());
  const window = windows.map((selector) => visible(selector).at(-1)).find(Boolean);
  if (!window) return 'closed';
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
    'done'
  );
}

/** Walks through all tabs of the window in front, and presses one button of each kind that it finds in them. */
export async function visitPanel(
  tour: Tour,
  page: Page,
  name: string,
  open: () => unknown,
  pressed: Pressed = { tabs: [], buttons: [] },
): Promise<void> {
  const enter = async (): Promise<void> => {
    await open();
    await page.locator(WINDOWS.join()).filter({ visible: true }).first().waitFor();
    await tour.settled(page);
  };
  await enter();
  const dialogs = await page.locator('dialog[open]').count();
  await tour.look(page, name);
  for (;;) {
    const press = await page.evaluate(pressNext, { ...pressed, windows: WINDOWS, leftAlone: LEFT_ALONE, dialogs });
    if (press === 'done') break;
    if (press === 'closed') {
      await enter();
      continue;
    }
    pressed[press.kind].push(press.key);
    await tour.settled(page);
    await tour.look(page, `${name} > ${press.label}`);
  }
}
