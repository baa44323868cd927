/*
 * Keeps a player's figures changing while panels are open, and checks that a person using a panel
 * isn't disturbed. The test opens one city, gives the player goods and starts the timer, then
 * walks through the bag, the journal tabs and several counters. For each panel, useWindow is sent
 * into the page, where it behaves like a reader, waits for updates and hands back a list of
 * faults. The test expects that list to be empty. The timer has to run before useWindow is called,
 * because its waiting is counted in changes of the coins shown on the page.
 */
import { expect, onTestFinished, test } from 'vitest';
import { mint } from '../origin/simulation/goods/bag.ts';
import type { Player } from '../origin/simulation/game.ts';
import { isBattery } from '../origin/simulation/garage/record.ts';
import { BATTERIES } from '../shared/companions/vehicles.ts';
import { OBJECTS } from '../shared/world/world.ts';
import { openCity, useBrowser } from './browser.ts';
import { PHONE, setOut, useTour } from './tour.ts';
import { leavePanels } from './tour-panels.ts';
import { enrich, packBag } from './tour-rich.ts';

const visitor = useBrowser();
const tour = useTour('ticking');

const SKILLS = ['combat', 'fitness', 'crafting'] as const;

/**
 * Changes everything that fights, rides, work and time change of a player, ten times a second. Values go up and down,
 * as steadily rising ones would unlock titles on a slow machine.
 */
function tickEverything({ self, career }: Player): void {
  // Counts the timer's calls; modulo 50 it becomes a wave from 0 to 49 that starts over every five
  // seconds.
  let beat = 0;
  // A copy of the starting values. Adding the wave to the live skills instead would pile up from
  // beat to beat and never fall back.
  const skills = { ...self.skills };
  const ticking = setInterval(() => {
    beat += 1;
    const wave = beat % 50;
    // With the wave at 49, hp is 89, hunger 44.9 and coins 9049; the next beat returns them to 40,
    // 40 and 9000.
    Object.assign(self, { hp: 40 + wave, hunger: 40 + wave / 10, fatigue: 30 + wave / 10, coins: 9000 + wave });
    for (const skill of SKILLS) self.skills[skill] = (skills[skill] ?? 0) + wave;
    for (const pet of self.pets ?? []) (self.petRecords ??= {})[pet] = { xp: wave };
    if (career) career.version += 1;
    // Builds a new array with new battery objects, while other units stay the same objects. The
    // charge falls from 1,000,000 to 951,000 ms within a wave.
    self.inventory = self.inventory.map((unit) => (isBattery(unit) ? { ...unit, chargeMs: 1e6 - wave * 1000 } : unit));
  }, 100);
  // Also runs when the test fails, so the timer can't go on changing a player after the test.
  onTestFinished(() => clearInterval(ticking));
}

const JOURNAL = ['character', 'appearance', 'roles', 'mission', 'collection'];
const COUNTERS = ['player-market', 'shop', 'warehouse', 'workshop'];

test('whoever reads, types or chooses in a panel is left in peace by the figures that tick', async () => {
  const origin = await openCity();
  const { page, player, go, approach } = await setOut(tour, await visitor(PHONE), origin, 'Mook');
  enrich(origin, player);
  // A battery is packed so that the charge in the bag has something to tick on.
  packBag(origin, player, [mint(origin.city.game, Object.keys(BATTERIES)[0]!)]);
  tickEverything(player);
  // Dispatching the event skips Playwright's checks that a button is steady and uncovered, which a
  // panel under constant updates could fail.
  const press = (button: string): Promise<void> => page.locator(button).first().dispatchEvent('click');
  const use = async (window: string): Promise<void> => {
    await tour.settled(page);
    // The function is sent to the page as source text, so it can't use this module's imports or
    // constants. Joining the faults makes a failure print them.
    expect((await page.evaluate(useWindow, window)).join('\n')).toBe('');
  };

  await tour.at(page, 'the bag', async () => {
    await press('[data-panel="bag"]');
    await use('#drawer');
  });
  await press('[data-panel="character"]');
  for (const tab of JOURNAL)
    await tour.at(page, `the journal, ${tab}`, async () => {
      await press(`.su-tab[data-tab="${tab}"]`);
      await use('.survivor-panel');
    });
  for (const id of COUNTERS)
    await tour.at(page, `the counter of ${id}`, async () => {
      await leavePanels(page);
      const { mapId, x, y } = OBJECTS.find((keeper) => keeper.id === id)!;
      await go({ mapId, x, y: y + 1 });
      await approach(id);
      await page.locator('#drawer-content > *').first().waitFor();
      await use('#drawer');
    });
});

/** Runs in the page: unfolds sections, types and scrolls, and returns what has changed after some updates. */
async function useWindow(selector: string): Promise<string[]> {
  // Hides the global window: from here on the name means the panel, including in the innerHTML
  // comparison at the end.
  const window = document.querySelector<HTMLElement>(selector)!;
  const all = <T extends HTMLElement>(kind: string): T[] =>
    [...window.querySelectorAll<T>(kind)].filter((element) => element.checkVisibility());
  /** Waits for updates, counted by the player's gold, which changes with each. */
  const snapshots = (count: number): Promise<void> =>
    new Promise((seen) => {
      // Resolves on the callback that brings the count to zero: for 3, two callbacks return early
      // and the third ends the wait.
      const watch = new MutationObserver(() => {
        if ((count -= 1)) return;
        watch.disconnect();
        seen();
      });
      const gold = document.querySelector('[data-wallet="coins"]')!;
      watch.observe(gold, { subtree: true, childList: true, characterData: true });
    });

  const [fold] = all<HTMLDetailsElement>('details:not([open])');
  if (fold) fold.open = true;
  // While a number is typed, a panel isn't updated anyway.
  const [field] = all<HTMLInputElement>('textarea, input:is([type="text"], [type="search"]):enabled');
  const buttons = all<HTMLButtonElement>('button:enabled');
  // Without a text field, the middle button gets the focus: the third of five, as 5 >> 1 is 2.
  const control = field ?? buttons[buttons.length >> 1]!;
  // Scrolling is left to the step below, so focusing must not move the panel.
  control.focus({ preventScroll: true });
  // Enters the character as typing would, with an input event, which setting the value directly
  // wouldn't fire.
  if (field) document.execCommand('insertText', false, '1');
  // Picks the tallest element, the panel included, whose content overflows by more than 20 pixels.
  const [page] = [window, ...all('*')]
    .filter(({ scrollHeight, clientHeight }) => scrollHeight > clientHeight + 20)
    .sort((a, b) => b.clientHeight - a.clientHeight);
  // Half of the scrollable distance: content of 1000 in a view of 400 is scrolled to 300. From the
  // middle, a jump in either direction shows.
  if (page) page.scrollTop = (page.scrollHeight - page.clientHeight) >> 1;

  const { left, top, width, height } = (page ?? window).getBoundingClientRect();
  const lineInSight = (): Element => document.elementFromPoint(left + width / 3, top + height / 2)!;
  let line = lineInSight();
  // Reads the state afresh at each call. A line that was replaced gives "reads false", since its
  // old element is no longer in the document.
  const now = (): string[] => [
    `reads ${line.isConnected && Math.round(line.getBoundingClientRect().top)}`,
    `typed "${control.value}", focus ${document.activeElement === control}`,
    `unfolded ${fold?.open}`,
  ];
  // Pictures that load may move the lines once.
  let before: string[];
  // Takes a new line and a new state until three updates leave them unchanged. After eight tries
  // the last state serves as the basis anyway, so a panel that keeps moving can still be reported
  // below.
  for (let tries = 0; tries < 8; tries += 1) {
    line = lineInSight();
    before = now();
    await snapshots(3);
    if (String(now()) === String(before)) break;
  }

  let written = 0;
  // Adds up the markup of inserted elements. Plain text nodes don't count, but an element replaced
  // by an identical one does.
  const watch = new MutationObserver((changes) => {
    for (const { addedNodes } of changes)
      for (const node of addedNodes) if (node instanceof Element) written += node.outerHTML.length;
  });
  watch.observe(window, { subtree: true, childList: true });
  await snapshots(8);
  watch.disconnect();
  const faults = now().flatMap((what, i) => (what === before[i] ? [] : [`${before[i]}, then ${what}`]));
  // A changing value should only change a text, and hardly ever create an element.
  if (written > window.innerHTML.length / 4)
    faults.push(`${written} of ${window.innerHTML.length} characters rewritten`);
  (document.activeElement as HTMLElement).blur();
  return faults;
}
