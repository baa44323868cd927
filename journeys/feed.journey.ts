/*
 * Tests how a page stays in step with the city when streams fall silent, connections drop, tabs
 * sleep or the server starts again. The usual pattern is to disturb the connection, wait for the
 * dot to go offline or online, and then call `follows`, which changes a figure on the server and
 * waits for the page to show it. Tests that restart the city or move a player work on its objects
 * directly. A player object belongs to the city it was taken from, so it must be fetched again
 * after a restart.
 */
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { mintMany, receive } from '../origin/simulation/goods/bag.ts';
import { warp } from '../origin/simulation/moving/travel.ts';
import { tell } from '../origin/simulation/tell.ts';
import { openCity, play, putAway, temporaryFolder, useBrowser } from './browser.ts';

const visitor = useBrowser();

const online = (page: Page) => page.locator('#connection-dot.online').waitFor();
const offline = (page: Page) => page.locator('#connection-dot:not(.online)').waitFor();

/** Checks that the page still gets updates about the player. */
async function follows(page: Page, self: { infection: number }): Promise<void> {
  // Changed on the server alone, so the page can show the new figure only after an update: 7
  // becomes "8%".
  self.infection += 1;
  await expect.poll(() => page.locator('#infection-value').textContent()).toBe(`${self.infection}%`);
}

/** Records all amounts of gold that the page shows, in order. */
function listenToGold(page: Page): Promise<void> {
  return page.evaluate(() => {
    const said: number[] = [];
    const gold = document.querySelector('[data-wallet="coins"]')!;
    // Dropping everything but digits turns a grouped figure such as "1,234" into 1234.
    const listen = (): unknown => said.push(Number(gold.textContent!.replace(/\D/g, '')));
    new MutationObserver(listen).observe(gold, { childList: true, characterData: true, subtree: true });
    // Kept on the window, where a later `evaluate` can read it.
    Object.assign(window, { said });
  });
}

test('the page keeps up through a silent stream, a lost connection and a tab that slept', async () => {
  const browser = await visitor();
  // The first three requests for the font fail. Both faces are expected to load in the end, so the
  // page has to ask again.
  await browser.route('**/Sarabun-*', (route) => route.abort(), { times: 3 });
  const { page, player } = await play(browser, await openCity(), 'ต้น');
  const { self } = player;
  await listenToGold(page);
  // Gold only rises in this test, so any older state that the page shows would appear as a smaller
  // number.
  const earning = setInterval(() => (self.coins += 1), 100);
  onTestFinished(() => clearInterval(earning));

  // A widget that fails at every update must not stop the others.
  await page.evaluate(() => document.querySelector('#target-card')!.remove());
  await follows(page, self);
  const fonts = (): Promise<string[]> =>
    page.evaluate(() => [...document.fonts].filter(({ weight }) => weight !== 'normal').map(({ status }) => status));
  await expect.poll(fonts).toEqual(['loaded', 'loaded']);

  // From now on streams open, but send nothing.
  await page.route('**/api/events*', () => {});
  // Tells the page to look at its visibility again, as when somebody returns to the tab. With the
  // streams now silent, the next figure has to arrive in another way.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await follows(page, self);
  await page.unroute('**/api/events*');

  await browser.setOffline(true);
  await offline(page);
  await page.keyboard.press('Space');
  await page.getByText('กำลังเชื่อมต่อเซิร์ฟเวอร์ใหม่').waitFor();
  await browser.setOffline(false);
  await online(page);
  await follows(page, self);

  const platform = await browser.newCDPSession(page);
  await platform.send('Page.setWebLifecycleState', { state: 'frozen' });
  // Gold goes on rising on the server during these two seconds, so the page wakes up with an
  // outdated state.
  await new Promise((resolve) => setTimeout(resolve, 2000));
  await platform.send('Page.setWebLifecycleState', { state: 'active' });
  await follows(page, self);

  // Streams, polls and answers to commands have taken turns; the page must never have gone back to an older state.
  const said = (await page.evaluate('said')) as number[];
  expect(said.length).toBeGreaterThan(5);
  // `toSorted` leaves the record itself in order. 1, 2, 4 passes, but 1, 3, 2 would not equal its
  // sorted copy.
  expect(said).toEqual(said.toSorted((a, b) => a - b));
});

test('whoever is carried to another place with a key held down stands still there', async () => {
  const origin = await openCity();
  const { page, player } = await play(await visitor(), origin, 'หมู');
  await page.keyboard.down('d');
  await expect.poll(() => player.self.walking).toBe(true);
  // Listening starts before the move, or the request could be sent before anybody waits for it.
  const stop = page.waitForRequest((request) => {
    const { type, x, y, mapId } = (request.postDataJSON() ?? {}) as Record<string, unknown>;
    // Both directions must be zero and the place must be the new one. A stop that still names the
    // old place doesn't count.
    return type === 'keys' && x === 0 && y === 0 && mapId === 'street';
  });
  warp(origin.city.game, player, { mapId: 'street', x: 12, y: 12 });
  await stop;
});

test('what was said to somebody who was away is read on return, once they see the place', async () => {
  const origin = await openCity();
  const { page, player } = await play(await visitor(), origin, 'นุ่น');
  await page.goto('about:blank');
  // The player must have left the city first; otherwise the message would reach somebody who is
  // still there.
  await expect.poll(() => origin.city.game.players.has(player.id), { timeout: 60_000 }).toBe(false);
  tell(origin.city.game, player, 'ยกเลิกเทรดแล้ว เพราะคู่เทรดไม่ได้อยู่ด้วยกัน');
  // As if the last sign of life were a minute ago.
  player.heardAt! -= 60_000;
  // Thirty seconds ago lies between the last sign of life, a minute ago, and now, so the message
  // falls within the absence.
  player.self.messages.at(-1)!.at -= 30_000;
  await page.goto(`${origin.url}/play`);
  // Both answers count as true, so the wait ends with the first toast and tells whether the
  // loading screen still covered it.
  const told = await page.waitForFunction(
    () => document.querySelector('.toast') && (document.querySelector('#loading:not(.hidden)') ? 'hidden' : 'in sight'),
  );
  expect(await told.jsonValue()).toBe('in sight');
});

test('a server that starts again finds its players where they were', async () => {
  const state = join(temporaryFolder(), 'city.json');
  const first = await openCity({ state });
  const { page, player } = await play(await visitor(), first, 'แก้ว');
  const { id, self } = player;
  self.infection = 7;
  receive(self, mintMany(first.city.game, ['rope', 'cloth', 'alcohol']));
  await page.locator('#chat-input').click();
  await first.close();
  await offline(page);
  // Whoever is writing goes on, and no letter is taken for one of the game's keys.
  await page.locator('#chat-status', { hasText: 'กำลังเชื่อมต่อใหม่' }).waitFor();
  await page.keyboard.type('i');
  // `i` is also a key of the game, so it must stay a letter in the field.
  expect(await page.locator('#chat-input:focus').count()).toBe(1);
  // Pictures that can't be loaded now must be loaded once the server is back.
  await page.locator('[data-panel="bag"]').first().dispatchEvent('click');
  // Counts pictures that have finished without a width, which is how a browser reports one that
  // failed to load.
  const missing = (): Promise<number> =>
    page.evaluate(() => [...document.images].filter((one) => one.complete && one.src && !one.naturalWidth).length);
  await expect.poll(missing).toBeGreaterThan(0);

  // The same port lets the open page find the server again, and the same file gives back its
  // players.
  const second = await openCity({ state, port: Number(new URL(first.url).port) });
  await online(page);
  const again = second.city.game.players.get(id)!;
  expect(again.self).toMatchObject({ infection: 7, mapId: self.mapId });
  await follows(page, again.self);
  await expect.poll(missing).toBe(0);
  // The page went on by itself, without a new sign-in.
  expect(await page.locator('#welcome').isVisible()).toBe(false);
});

test('whoever puts their phone away stays in town, but leaves a fight until they are back, unless Auto fights on', async () => {
  const origin = await openCity();
  const phone = await visitor({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true });
  const { page, player } = await play(phone, origin, 'ฝน');
  await putAway(page, true);
  await page.waitForTimeout(1000);
  expect(player.self.opening).toBe(false);
  await putAway(page, false);
  warp(origin.city.game, player, { mapId: 'street', x: 15, y: 9 });
  // Being on the street isn't enough: a player who has been taken out of the fight keeps the
  // place, but is `opening`.
  const isInFight = (): boolean => player.self.mapId === 'street' && !player.self.opening;
  await expect.poll(isInFight, { timeout: 60_000 }).toBe(true);
  player.immortal = true;
  await putAway(page, true);
  await expect.poll(isInFight).toBe(false);
  await putAway(page, false);
  await expect.poll(isInFight).toBe(true);
  // Auto is asked for at the very moment in which the screen goes dark.
  await putAway(page, true, `document.querySelector('#auto-attack-button').click()`);
  await page.waitForTimeout(2000);
  // Compared as a pair, so that a failure shows whether the fight or Auto has stopped.
  expect([isInFight(), player.auto.enabled]).toEqual([true, true]);
});
