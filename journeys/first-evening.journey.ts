import type { Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { steadily } from '../origin/pace.ts';
import type { Origin } from '../origin/server.ts';
import type { Player } from '../origin/simulation/game.ts';
import { distance } from '../shared/world/world.ts';
import { emptyStreets, openCity, play, useBrowser } from './browser.ts';

const visitor = useBrowser();

/** Runs in the page: whether the city is seen before the uncle, and whether he speaks behind the loading screen. */
async function watchOpening(): Promise<object> {
  const front = '#welcome:not(.hidden), #loading:not(.hidden), [data-map-loading]';
  const words = document.querySelector('[data-intro-text]')!;
  let citySeen = false;
  while (!words.textContent) {
    await new Promise(requestAnimationFrame);
    citySeen ||= !document.querySelector(`${front}, #first-visit-cutscene:not(.hidden)`);
  }
  return { citySeen, wordHidden: !!document.querySelector(front) };
}

/** Signs up, creates a character and enters the city, as a new player does. */
async function arrive(page: Page, origin: Origin, name: string): Promise<Player> {
  const { url, city } = origin;
  await page.goto(`${url}/play#register`);
  await page.locator('input[name="username"]').fill('nara.survivor');
  await page.locator('input[name="password"]').fill('secret-1');
  await page.locator('input[name="confirmation"]').fill('secret-1');
  await page.locator('.auth-submit').click();
  await page.locator('[data-entry-create]').click();
  await page.locator('input[name="name"]').fill(name);
  await page.locator('#create-form').press('Enter');
  // The new character is chosen, and the next Enter starts the game.
  await page.locator('.entry-start:focus').press('Enter');
  expect(await page.evaluate(watchOpening)).toEqual({ citySeen: false, wordHidden: false });
  for (let line = 1; line <= 3; line += 1) {
    await page.locator('[data-intro-page]', { hasText: `${line} / 3` }).waitFor();
    await page.locator('[data-intro-next]').click();
  }
  const player = [...city.game.players.values()].find(({ self }) => self.name === name)!;
  await expect.poll(() => player.self.introPending).toBe(false);
  await page.locator('#first-visit-cutscene').waitFor({ state: 'hidden' });
  // Stops the server from leading the newcomer to the uncle, as this journey goes its own way.
  player.errand = null;
  Object.assign(player.self, { introEscort: false, introQuestLock: false, interaction: null, path: [], x: 8, y: 8 });
  emptyStreets(origin);
  return player;
}

/** Leaves town, fights the first zombie, and comes back. */
async function meetZombie(
  page: Page,
  { city }: Origin,
  player: Player,
  { use, rise }: Record<'use' | 'rise', () => Promise<void>>,
): Promise<void> {
  const { self } = player;
  // Until the button names the gate, it uses what the player has just left; a step from before may still lead away.
  const nearby = page.locator('#nearby-button small');
  await expect
    .poll(() => {
      Object.assign(self, { x: 32, y: 7.5, path: [] });
      return nearby.textContent();
    })
    .toMatch(/ถนนร้าง|Deserted street/);
  await expect
    .poll(async () => {
      await use();
      return self.mapId;
    })
    .toBe('street');
  await expect.poll(() => self.warpProtected).toBe(false);
  const zombie = [...city.game.places.values()].find(({ mapId }) => mapId === 'street')!.enemies[0]!;
  Object.assign(zombie.body, { x: self.x + 1, y: self.y });
  await page.locator('#attack-button').click();
  await page.locator('#target-card').waitFor();
  expect(await page.locator('#target-name').textContent()).toContain(' · Lv. ');
  await expect.poll(() => zombie.body.hp).toBeLessThan(zombie.body.maxHp);
  Object.assign(zombie.body, { hp: 500, maxHp: 500 });
  // One press uses the bandage with which everybody begins.
  self.hp = 90;
  await page.locator('#quick-medicine-button').click();
  await expect.poll(() => self.inventory.some(({ type }) => type === 'bandage')).toBe(false);
  self.hp = 1;
  await page.locator('#death-continue').waitFor();
  // Whoever loads the page anew still reads what fell.
  await page.reload();
  await rise();
  await page.locator('#death-overlay').waitFor({ state: 'hidden' });
  expect(self).toMatchObject({ mapId: 'shelter', dead: false });
}

const moved = ({ self }: Player, act: () => Promise<void>) => {
  const from = { x: self.x, y: self.y };
  return expect
    .poll(async () => {
      await act();
      return distance(self, from);
    })
    .toBeGreaterThan(1);
};

test('a newcomer at a desk: keys and mouse, in Thai', async () => {
  const origin = await openCity();
  const page = await (await visitor()).newPage();
  // Older browsers lack `Intl.Segmenter`, with which the uncle's words are split into letters.
  await page.addInitScript(() => delete (Intl as { Segmenter?: unknown }).Segmenter);
  const failures: string[] = [];
  page.on('pageerror', (error) => failures.push(String(error.stack)));
  const player = await arrive(page, origin, 'นารา');

  await moved(player, async () => {
    await page.keyboard.down('d');
    await page.waitForTimeout(500);
  });
  await page.keyboard.up('d');
  await expect.poll(() => player.self.walking).toBe(false);
  await moved(player, () => page.mouse.click(500, 560));
  await meetZombie(page, origin, player, {
    use: () => page.keyboard.press('f'),
    async rise() {
      await page.locator('#death-continue:focus').waitFor();
      // Whoever still strikes doesn't get up unread.
      await page.waitForTimeout(600);
      await page.keyboard.press('Enter');
    },
  });
  expect(failures).toEqual([]);
});

test('a newcomer with a phone: one finger, in English', async () => {
  const origin = await openCity();
  const phone = { viewport: { width: 390, height: 844 }, isMobile: true, hasTouch: true };
  const browser = await visitor({ ...phone, locale: 'en-GB', reducedMotion: 'reduce' });
  const page = await browser.newPage();
  const player = await arrive(page, origin, 'Nara');

  const finger = await browser.newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints });
  await moved(player, async () => {
    await touch('touchStart', { x: 90, y: 600 });
    await touch('touchMove', { x: 140, y: 600 });
    await page.waitForTimeout(500);
    await touch('touchEnd');
  });
  await expect.poll(() => player.self.walking).toBe(false);
  await moved(player, () => page.touchscreen.tap(150, 450));
  await meetZombie(page, origin, player, {
    use: () => page.locator('#nearby-button').tap(),
    rise: () => page.locator('#death-continue').click(),
  });
});

test('a page hears of the city ten times a second, also while another plays', async () => {
  const origin = await openCity();
  const { page } = await play(await visitor(), origin, 'ก้อง');
  await play(await visitor(), origin, 'ฟ้า');
  // Compares with ticks counted in this process, as a busy machine delays both. The page must get every one.
  const beats: number[] = [];
  onTestFinished(steadily(() => beats.push(Date.now()), 100));
  const times = await page.evaluate(async () => {
    const heard: number[] = [];
    const stream = new EventSource('/api/events?delta=1&client=counting');
    await new Promise<void>((resolve) => {
      stream.onmessage = ({ data }) => {
        const { full, delta } = JSON.parse(data);
        if (heard.push((full ?? delta.set).time) > 40) resolve();
      };
    });
    stream.close();
    return heard;
  });
  const meanwhile = beats.filter((time) => time > times[1]! && time <= times[40]!).length;
  expect(meanwhile).toBeGreaterThanOrEqual(37);
  expect(meanwhile).toBeLessThanOrEqual(41);
});
