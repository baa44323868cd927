import type { Locator, Page } from 'playwright-core';
import type { Tour } from './tour.ts';

/** The window that has the player's attention: a dialog, the journal, or the drawer. */
const WINDOWS = [
  'dialog[open]',
  '.survivor-upgrade-layer:not(.hidden) .survivor-panel',
  '.dungeon-party:not([hidden])',
  '#drawer:not(.hidden)',
];

/** Tabs are walked through by themselves, and whatever closes, ends or throws away would end the visit. */
const LEFT_ALONE = [
  '.tabs button, .tabs a, [data-language], [data-close], [data-dismiss], [class*="close"], .button-danger',
  '[data-up-action="close"], [data-action="close"], [data-action="leave"], [data-friend-remove]',
].join();

async function front(page: Page): Promise<Locator | undefined> {
  for (const selector of WINDOWS) {
    const open = page.locator(selector).filter({ visible: true });
    if (await open.count()) return open.last();
  }
  return undefined;
}

/** Marks the next tab or button that was not pressed yet, the innermost tabs first, and tells what it is. */
const markNext = (window: Element, [kind, pressed, leftAlone]: [string, string[], string]): string | undefined => {
  const keyOf = (button: HTMLElement): string => {
    const marks = Object.keys(button.dataset).filter((name) => name !== 'tourNext');
    return kind === 'tab' ? button.textContent!.trim().replace(/\d+/g, '') : `${button.className} ${marks.join(' ')}`;
  };
  for (const marked of document.querySelectorAll('[data-tour-next]')) marked.removeAttribute('data-tour-next');
  const rows = [...window.querySelectorAll('.tabs')].reverse();
  const all =
    kind === 'tab'
      ? rows.flatMap((row) => [...row.querySelectorAll<HTMLElement>('button:enabled')])
      : [...window.querySelectorAll<HTMLElement>('button:enabled')].filter((button) => !button.matches(leftAlone));
  const next = all.find((button) => button.checkVisibility() && !pressed.includes(keyOf(button)));
  next?.setAttribute('data-tour-next', '');
  return next && keyOf(next);
};

/** Walks through all tabs of the window in front, and presses one button of each kind that it finds in them. */
export async function visitPanel(tour: Tour, page: Page, name: string, open: () => Promise<unknown>): Promise<void> {
  const enter = async (): Promise<Locator> => {
    if (!(await front(page))) {
      await open();
      await page.locator(WINDOWS.join()).filter({ visible: true }).first().waitFor();
    }
    await tour.settled(page);
    return (await front(page))!;
  };
  const [tabs, buttons]: [string[], string[]] = [[], []];
  let window = await enter();
  const dialogs = await page.locator('dialog[open]').count();
  await tour.look(page, name);
  for (;;) {
    const button = await window.evaluate(markNext, ['button', buttons, LEFT_ALONE] as [string, string[], string]);
    const tab = button ? undefined : await window.evaluate(markNext, ['tab', tabs, ''] as [string, string[], string]);
    if (button === undefined && tab === undefined) break;
    (button === undefined ? tabs : buttons).push(button ?? tab!);
    const next = page.locator('[data-tour-next]');
    const label = (await next.innerText()).replace(/\s+/g, ' ').slice(0, 40);
    await next.dispatchEvent('click');
    await tour.settled(page);
    await tour.look(page, `${name} > ${label}`);
    const over = await page.locator('dialog[open]').all();
    for (const dialog of over.slice(dialogs)) await dialog.evaluate((one: HTMLDialogElement) => one.close());
    window = await enter();
  }
}
