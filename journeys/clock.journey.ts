/*
 * Moves the server's clock under an open page and checks that updates, walking and running effects
 * carry on. The city runs in the test's own process, so replacing `Date.now` here changes its
 * time, while the browser keeps the real one.
 */
import { expect, test, vi } from 'vitest';
import { warp } from '../origin/simulation/moving/travel.ts';
import { openCity, play, useBrowser } from './browser.ts';

const visitor = useBrowser();

const HOUR = 3_600_000;

test('an open page goes on when the clock of the server is set, back or ahead, and so does whatever runs', async () => {
  // Keeps the real clock; the replacement below would otherwise call itself.
  const now = Date.now.bind(Date);
  let wrong = 0;
  vi.spyOn(Date, 'now').mockImplementation(() => now() + wrong);
  const origin = await openCity();
  const { game } = origin.city;
  const { page, player } = await play(await visitor(), origin, 'ก้าน');
  const { self } = player;
  const errors: string[] = [];
  page.on('pageerror', (error) => errors.push(String(error)));
  self.premiumUntil = now() + 240 * HOUR;
  self.buffs = [{ source: 'food', stat: 'hp', name: 'อิ่ม', amount: 0.1, duration: HOUR, until: game.time + HOUR }];
  warp(game, player, { mapId: 'shelter', x: 20, y: 12 });
  await expect.poll(() => self.opening).toBe(false);

  // First two hours back, then to the right time again, which from there is a jump of two hours
  // ahead.
  for (const by of [-2 * HOUR, 0]) {
    wrong = by;
    await expect.poll(() => Math.abs(game.time - Date.now()) < 1000, { timeout: 10_000 }).toBe(true);
    // The page still gets updates, and its player still walks by the keys.
    self.infection += 1;
    await expect.poll(() => page.locator('#infection-value').textContent()).toBe(`${self.infection}%`);
    const { x } = self;
    await page.keyboard.down('d');
    await expect.poll(() => self.x - x).toBeGreaterThan(1);
    await page.keyboard.up('d');
    await page.keyboard.down('a');
    await expect.poll(() => self.x - x).toBeLessThan(0.5);
    await page.keyboard.up('a');
    // An hour's effect must still have about an hour left after either jump; two minutes are
    // allowed for the test's own running time.
    const left = self.buffs[0]!.until! - game.time;
    expect(Math.abs(left - HOUR)).toBeLessThan(HOUR / 30);
  }
  expect(self.premium).toBe(true);
  expect(errors).toEqual([]);
});
