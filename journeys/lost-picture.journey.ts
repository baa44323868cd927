/*
 * Crashes the browser's graphics process while a player stands in the street and checks what
 * becomes of the picture. The first two cases, a desktop page in view and a phone that was put
 * away, hand the crash to reloadAndCompare in place of an ordinary reload, so the page has to load
 * anew by itself. In the last case the stored count is already five, and the page has to ask the
 * player instead.
 */
import type { BrowserContext } from 'playwright-core';
import { expect, test } from 'vitest';
import { warp } from '../origin/simulation/moving/travel.ts';
import { ACCELERATED, openCity, play, type Playing, putAway, useBrowser } from './browser.ts';
import { reloadAndCompare } from './picture.ts';
import { PHONE, shown } from './tour.ts';

const visitor = useBrowser(ACCELERATED);

async function loseGraphics(browser: BrowserContext): Promise<void> {
  const platform = await browser.browser()!.newBrowserCDPSession();
  await platform.send('Browser.crashGpuProcess');
  await platform.detach();
}

test('after the graphics process has restarted the city is whole again, also on a phone that was put away', async () => {
  const origin = await openCity();
  const onStreet = async (browser: BrowserContext, name: string): Promise<Playing> => {
    const playing = await play(browser, origin, name);
    playing.player.immortal = true;
    warp(origin.city.game, playing.player, { mapId: 'street', x: 12, y: 12 });
    await shown(playing.page, 'street');
    return playing;
  };
  const desk = await visitor();
  const atDesk = await onStreet(desk, 'Mook');
  await reloadAndCompare(atDesk.page, atDesk.player, async () => {
    // The wait begins before the crash, as a load that came sooner would be missed.
    const loaded = atDesk.page.waitForEvent('load');
    await loseGraphics(desk);
    await loaded;
  });
  await atDesk.page.close();

  const phone = await visitor({ ...PHONE, isMobile: true });
  const { page, player } = await onStreet(phone, 'Nok');
  await reloadAndCompare(page, player, async () => {
    const loaded = page.waitForEvent('load');
    // The order matters: the crash comes while the page is out of sight, and the line is cut
    // before it returns to view. It then has to stay as it is until the line is back.
    await putAway(page, true);
    await loseGraphics(phone);
    await phone.setOffline(true);
    await putAway(page, false);
    // Without a line a page that loads anew is lost.
    await page.waitForTimeout(3000);
    expect(await page.locator('#world').count()).toBe(1);
    await phone.setOffline(false);
    await loaded;
  });

  // As if it had been lost five times before, each time at once: the player is asked, and nobody strikes them meanwhile.
  await page.reload();
  await shown(page, 'street');
  await page.evaluate(() => localStorage.setItem('vesperun:ui:lost-pictures', '5'));
  await loseGraphics(phone);
  await page.getByText('The picture keeps disappearing').waitFor();
  // Read from the player in the simulation, while the page still waits for the click on the
  // button.
  await expect.poll(() => player.self.opening).toBe(true);
  await page.getByRole('button', { name: 'Reload the game' }).click();
  await page.locator('#connection-dot.online').waitFor();
}, 600_000);
