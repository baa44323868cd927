/*
 * Checks that drawers can be redrawn under a player's hands without losing text, focus, presses or
 * open folds. The first tests play in a real city: they change `player.self` on the server, wait
 * until the page shows it, and compare what the player did with what the server recorded. The last
 * two leave the city out and load a single drawing module into an empty page through `pageWith`,
 * where they choose every redraw themselves. A figure such as 77 or 78 serves as a marker there
 * and here: once it is visible, the redraw has happened.
 */
import { build } from 'esbuild';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type * as Interaction from '../client/kit/drawing/drawer-interaction.ts';
import type * as Redraw from '../client/kit/drawing/redraw.ts';
import { emptyStreets, openCity, play, useBrowser } from './browser.ts';

const visitor = useBrowser();

test('a number typed into a panel outlives ten snapshots a second, and the press that follows counts once', async () => {
  const origin = await openCity();
  const { page, player } = await play(await visitor({ locale: 'en-GB' }), origin, 'Nid');
  emptyStreets(origin);
  const { self, warehouse } = player;
  self.coins = 500;
  self.interaction = { id: 'warehouse', kind: 'service', revision: 1 };
  const gold = page.locator('[name="gold-amount"]');
  await gold.fill('');
  // Gold changes every 50 ms, so that snapshots keep differing and the panel has a reason to be
  // redrawn. Three letters at 300 ms each span about nine snapshots.
  const richer = setInterval(() => (self.coins += 1), 50);
  await gold.pressSequentially('120', { delay: 300 });
  expect(await gold.inputValue()).toBe('120');
  expect(await gold.evaluate((field) => field === document.activeElement)).toBe(true);
  // The button is held for 300 ms, long enough for about three snapshots. If one of them replaced
  // the button between press and release, the browser would report no click on it.
  await page.getByRole('button', { name: 'Put in gold' }).click({ delay: 300 });
  clearInterval(richer);
  await expect.poll(() => warehouse.coins).toBe(120);
  await page.getByText('120', { exact: true }).waitFor();

  // When the player stops typing, the panel is brought up to date.
  self.coins = 77;
  await page.getByText('77', { exact: true }).first().waitFor();
  await page.mouse.click(300, 500);
  await page.locator('#drawer').waitFor({ state: 'hidden' });
  // A finished talk may be either null or undefined on the server; both pass.
  await expect.poll(() => self.interaction ?? null).toBe(null);
});

test('a panel that is drawn anew leaves the keyboard where it was', async () => {
  const { page, player } = await play(await visitor({ locale: 'en-GB' }), await openCity(), 'Nid');
  const { self, warehouse } = player;
  self.coins = 500;
  self.interaction = { id: 'warehouse', kind: 'service', revision: 1 };
  await page.locator('[name="gold-amount"]').fill('20');
  await page.keyboard.press('Tab');
  const putIn = page.getByRole('button', { name: 'Put in gold' });
  const isFocused = (): Promise<boolean> => putIn.evaluate((button) => button === document.activeElement);
  expect(await isFocused()).toBe(true);
  await page.keyboard.press('Space');
  await expect.poll(() => warehouse.coins).toBe(20);
  self.coins = 77;
  await page.getByText('77', { exact: true }).first().waitFor();
  expect(await isFocused()).toBe(true);

  // The focus also stays on a button that is disabled; pressing it does nothing.
  self.coins = 0;
  // The button is marked with `aria-disabled` because a button with the real `disabled` attribute
  // can't hold the focus. The page must therefore ignore the press itself, which the unchanged 20
  // below shows.
  await page.locator('[aria-disabled="true"]', { hasText: 'Put in gold' }).waitFor();
  await page.keyboard.press('Space');
  expect(await isFocused()).toBe(true);
  // Gives a command sent by mistake time to arrive before the gold is counted.
  await page.waitForTimeout(200);
  expect(warehouse.coins).toBe(20);

  // Nobody hears that a key is let go in an open list; the next one shows that it was.
  await page.keyboard.down('Space');
  await page.keyboard.press('Shift');
  // Space is still held down as far as the browser knows. The panel must nevertheless show 78, so
  // it can't go on waiting for that key to be let go.
  self.coins = 78;
  await page.locator('#drawer-content').getByText('78', { exact: true }).first().waitFor();
});

test('a panel opened after leaving a talk stays, however late the server hears of the goodbye', async () => {
  const { page, player } = await play(await visitor({ locale: 'en-GB' }), await openCity(), 'Nid');
  const { self } = player;
  self.interaction = { id: 'warehouse', kind: 'service', revision: 1 };
  const gold = page.locator('[name="gold-amount"]');
  await gold.waitFor();
  // The empty function only satisfies the compiler until the promise puts its own `resolve` here,
  // which happens at once.
  let hear = (): void => {};
  const heard = new Promise<void>((resolve) => (hear = resolve));
  await page.route('**/api/command', async (route) => {
    // Only the goodbye is held back. Other commands pass, so the bag can be used while the server
    // still believes in the talk.
    if (route.request().postDataJSON().type === 'closeInteraction') await heard;
    await route.continue();
  });
  // Pages wait for the answer to a goodbye only for a while, which a busy machine may need to show the next panel.
  await page.evaluate(() => void (AbortSignal.timeout = () => new AbortController().signal));
  await page.locator('.drawer-close').click();
  await page.locator('[data-panel="bag"]:visible').first().click();
  await page.locator('.bag').waitFor();
  // The server now sends a newer revision of the talk that the page has already left. It must not
  // push the bag aside, neither now nor after `hear()` lets the goodbye through.
  self.interaction = { id: 'warehouse', kind: 'service', revision: 2 };
  await page.waitForTimeout(500);
  expect(await page.locator('.bag').isVisible()).toBe(true);
  hear();
  await expect.poll(() => self.interaction ?? null).toBe(null);
  expect(await page.locator('.bag').isVisible()).toBe(true);
});

/** People who talk before they serve, and where their goods appear meanwhile. */
const TALKERS = [
  ['restaurant', 'service', 'ป้ามาลี', '.vn-details'],
  ['training', 'training', 'ครูฝึกวิทย์', '.vn-details'],
  ['courage-uncle', 'courage', 'ลุงมั่น', '.vn-details'],
  ['medic', 'quest', 'หมอนิด', '.medic-topic >> nth=-1'],
] as const;

test('on a phone that lies on its side, what one came for is in sight while somebody talks', async () => {
  const lying = { viewport: { width: 568, height: 320 }, hasTouch: true };
  const { page, player } = await play(await visitor(lying), await openCity(), 'Nid');
  const below: string[] = [];
  // Revisions run from 1 to 4 here and the barber below gets 5, so each talk is newer than the one
  // before.
  for (const [before, [id, kind, name, wanted]] of TALKERS.entries()) {
    player.self.interaction = { id, kind, revision: before + 1 };
    await page.locator('.vn-text h3', { hasText: name }).waitFor();
    const { y, height } = (await page.locator(wanted).boundingBox())!;
    // The lower edge must lie within the 320 pixels of the screen: a top of 250 and a height of 80
    // end at 330, which is too low. Names are collected so that a failure lists everybody
    // concerned.
    if (y + height > 320) below.push(name);
  }
  expect(below).toEqual([]);

  // People stand beside their goods, but must not cover the close button.
  await page.setViewportSize({ width: 844, height: 390 });
  player.self.interaction = { id: 'barber', kind: 'service', revision: TALKERS.length + 1 };
  await page.locator('.barber-chair').waitFor();
  // A tap waits until the button itself would receive it, so a figure standing in front would make
  // this step time out.
  await page.locator('.drawer-close').tap();
  await page.locator('#drawer').waitFor({ state: 'hidden' });
});

/**
 * These exist for the type checker only, as the code handed to `page.evaluate` runs in the
 * browser. Their names must match the global names given to `pageWith`.
 */
declare const interaction: typeof Interaction;
declare const drawing: typeof Redraw;

/** An empty page with one module of the kit as a global variable. */
async function pageWith(module: string, globalName: string): Promise<Page> {
  const page = await (await visitor()).newPage();
  // The module and its imports become one script held in memory, whose exports are put on the
  // global variable.
  const { outputFiles } = await build({
    entryPoints: [`client/kit/${module}.ts`],
    bundle: true,
    format: 'iife',
    globalName,
    write: false,
  });
  await page.addScriptTag({ content: outputFiles[0]!.text });
  return page;
}

test('typed words and open folds never pass to the row that takes its place', async () => {
  const page = await pageWith('drawing/drawer-interaction', 'interaction');
  // Redraws the list between a capture and a restore, then describes each row as "name: text",
  // with ", open" if its fold is open.
  const redrawn = (...names: string[]) =>
    page.evaluate((rows) => {
      const root = document.body;
      const kept = interaction.captureDrawerInteraction(root);
      // This discards all elements, so whatever the new rows still have can only have come from
      // `kept`.
      root.innerHTML = rows
        .map(
          (name) => `<li><strong>${name}</strong><input name="${name}" /><details><summary>⋯</summary></details></li>`,
        )
        .join('');
      interaction.restoreDrawerInteraction(root, kept);
      return Array.from(root.querySelectorAll('li'), (row) => {
        const { name, value } = row.querySelector('input')!;
        return `${name}: ${value}${row.querySelector('details')!.open ? ', open' : ''}`;
      });
    }, names);

  await redrawn('mint', 'basil');
  await page.locator('[name="mint"]').pressSequentially('two, fresh');
  expect(await redrawn('mint', 'basil')).toEqual(['mint: two, fresh', 'basil: ']);
  // Typed without choosing a field, so the mark lands behind "fresh" only if both focus and caret
  // were restored.
  await page.keyboard.type('!');
  expect(await redrawn('basil', 'mint')).toEqual(['basil: ', 'mint: two, fresh!']);

  await page.locator('summary').first().click();
  // Opening basil's fold took the focus from mint's field, and that field comes back empty. In the
  // next redraw mint moves into first place and must not inherit the fold.
  expect(await redrawn('basil', 'mint')).toEqual(['basil: , open', 'mint: ']);
  expect(await redrawn('mint')).toEqual(['mint: ']);
});

test('where figures tick nothing else is written, and every row keeps what is its own', async () => {
  const page = await pageWith('drawing/redraw', 'drawing');
  const revised = (health: number, ...names: string[]) =>
    page.evaluate(
      ([health, names]) => {
        // Crossing 50 changes more than figures: below it the rows gain a title and an extra
        // paragraph appears before the list.
        const look = health < 50 ? ' title="Hurt"' : '';
        const rows = names.map((name) => `<li${look}><strong>${name}</strong> <input value="${health}"> <i></i></li>`);
        const text = `<p>HP ${health}</p>${health < 50 ? '<p>Hurt</p>' : ''}<ul>${rows.join(' ')}</ul>`;
        drawing.revise(document.body, { text } as Parameters<typeof drawing.revise>[1]);
        return Array.from(document.querySelectorAll('li'), (row) =>
          [
            row.querySelector('strong')!.textContent,
            row.querySelector('input')!.value,
            row.lastElementChild!.textContent,
          ].join(),
        );
      },
      [health, names] as const,
    );

  await revised(90, 'mint', 'basil');
  // As if a player typed into one row, and a module drew a picture into it.
  await page.locator('input').first().fill('two');
  await page.evaluate(() => document.querySelector('i')!.append('picture'));
  // Mint keeps the typed "two", while basil's untouched field follows the figure from 90 to 40.
  expect(await revised(40, 'mint', 'basil')).toEqual(['mint,two,picture', 'basil,40,']);
  expect(await revised(41, 'dill', 'mint', 'basil')).toEqual(['dill,41,', 'mint,two,picture', 'basil,41,']);
  // A row that moves keeps its text, its focus and a press that has begun.
  expect(await revised(41, 'basil', 'dill', 'mint')).toEqual(['basil,41,', 'dill,41,', 'mint,two,picture']);
  expect(await revised(41, 'mint', 'basil')).toEqual(['mint,two,picture', 'basil,41,']);
  expect(await page.evaluate(() => (document.activeElement as HTMLInputElement).value)).toBe('two');
  // Mint is gone together with its text and picture; basil, now first, has neither.
  expect(await revised(60, 'basil')).toEqual(['basil,60,']);
  expect(await page.locator('p').allTextContents()).toEqual(['HP 60']);
});
