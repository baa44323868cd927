import { expect, test } from 'vitest';
import { warp } from '../origin/simulation/moving/travel.ts';
import { emptyStreets, openCity, play, useBrowser } from './browser.ts';
import { thumbOn } from './fingers.ts';
import { shown } from './tour.ts';

const visitor = useBrowser();
const PHONE = { hasTouch: true, isMobile: true, viewport: { width: 390, height: 844 } };

test('a thumb that has rested on the stick walks', async () => {
  const origin = await openCity();
  const { page, player } = await play(await visitor(PHONE), origin, 'เมย์');
  emptyStreets(origin);
  const thumb = await thumbOn(page);
  const menu = await page.evaluateHandle(() => ({
    asked: new Promise<boolean>((tell) => addEventListener('contextmenu', (event) => tell(event.defaultPrevented))),
  }));
  thumb.press({ x: 70, y: 700 });
  expect(await menu.evaluate(({ asked }) => asked)).toBe(true);
  await thumb.slide({ x: 110, y: 700 });
  await expect.poll(() => player.self.walking).toBe(true);
  thumb.lift();
  await expect.poll(() => player.self.walking).toBe(false);

  // One that was put down while a map loads goes on once it opens.
  warp(origin.city.game, player, { mapId: 'market', x: 14, y: 12 });
  await page.locator('[data-map-loading]').waitFor();
  thumb.press({ x: 70, y: 700 });
  await thumb.slide({ x: 110, y: 700 });
  await shown(page, 'market');
  await thumb.slide({ x: 112, y: 700 });
  await expect.poll(() => player.self.walking).toBe(true);
  thumb.lift();
  await expect.poll(() => player.self.walking).toBe(false);
});
