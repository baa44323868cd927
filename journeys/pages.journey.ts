/*
 * Checks the slides of the front page and the way to the maintenance page and back. The first test
 * sends key, wheel and touch input and reads the slide's number after it. The second changes the
 * entrance object that it gave to the city, and relies on the city noticing this while it runs.
 */
import { expect, test } from 'vitest';
import type { Entrance } from '../origin/access.ts';
import { openCity, play, useBrowser } from './browser.ts';

const visitor = useBrowser();

test('the front page turns by keys, wheel and finger, one slide at a time', async () => {
  const { url } = await openCity();
  const browser = await visitor({ viewport: { width: 1000, height: 420 }, hasTouch: true });
  const page = await browser.newPage();
  await page.goto(`${url}/#people`);
  const shown = (): Promise<string | null> => page.locator('#current-page').textContent();
  expect(await shown()).toBe('03');
  // Two steps lead from 03 over 04 to 01, so the slides go round at the end.
  await page.keyboard.press('ArrowRight');
  await page.keyboard.press('ArrowRight');
  expect(await shown()).toBe('01');
  expect(page.url()).toMatch(/#city$/);

  // A long swipe first scrolls; its remaining speed turns only one page.
  const fling = async (pixels: number): Promise<void> => {
    await Promise.all(Array.from({ length: 12 }, () => page.mouse.wheel(0, pixels)));
    await page.waitForTimeout(800);
  };
  await page.mouse.move(500, 200);
  // Early flings may be spent on scrolling within the slide, so up to four are tried. The loop
  // ends once the number changes, and a fling that turned two slides would show 03.
  for (let i = 0; i < 4 && (await shown()) === '01'; i += 1) await fling(60);
  expect(await shown()).toBe('02');
  await page.locator('[data-slide="0"]').first().click();
  await fling(-60);
  expect(await shown()).toBe('01');

  // Playwright's touchscreen can only tap, so the swipe goes through the browser's protocol.
  const finger = await browser.newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints });
  await touch('touchStart', { x: 600, y: 120 });
  await touch('touchMove', { x: 530, y: 120 });
  await touch('touchEnd');
  await expect.poll(shown).toBe('02');
});

test('a city that closes sends its players to wait, and lets in whom it opens to', async () => {
  const entrance: Entrance = { access: 'open', whitelist: [] };
  const origin = await openCity({ entrance });
  const { page, player, username } = await play(await visitor(), origin, 'ดาว');
  entrance.access = 'whitelist';
  // The entrance is closed first, so that a player who reconnects at once is already refused.
  origin.city.disconnect([player.id]);
  await page.waitForURL('**/maintenance');
  await page.getByText('เปิดเฉพาะ Whitelist').waitFor();
  expect(await page.locator('#login-link').isVisible()).toBe(false);
  entrance.whitelist = [username.toUpperCase()];
  await page.locator('#check').click();
  await page.waitForURL('**/play*');
});
