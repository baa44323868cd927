import { expect, test } from 'vitest';
import type { Entrance } from '../origin/access.ts';
import { readPages } from '../tools/site/pages.ts';
import { openCity, useBrowser } from './browser.ts';
import { PHONE, setOut, useTour } from './tour.ts';

const visitor = useBrowser();
const tour = useTour('pages');

/** Global variables of the pages for reviewing art, for use in the browser's console. */
const HANDLES: Readonly<Record<string, string>> = {
  '/story-rooms.html': 'reviewReady',
  '/reviews/rig.html': 'rigEditor.kit',
  '/reviews/dojo-dialogue.html': 'renderDojoReview',
  '/reviews/clothing.html': 'sakuraReview.ready',
  '/reviews/equipment.html': 'equipmentRework.kits.length',
  '/reviews/samurai-pieces.html': '__sakuraNativeParts',
  '/reviews/boss-specials.html': 'bossSpecialReview',
};

/** The diamond shop is in Thai only. */
const THAI_ALONE = '/topup.html';

/** This page sends players on to the game as soon as they may play. */
const WAITING = '/maintenance.html';

/** Reads a path from `window`; returns undefined while it isn't there yet, so that the test asks again. */
const reach = (path: string): unknown => path.split('.').reduce((at: any, name) => at?.[name], globalThis);

test('every page opens', async () => {
  const admins: string[] = [];
  const entrance: Entrance = { access: 'open', whitelist: [] };
  const origin = await openCity({ admins, entrance });
  const browser = await visitor(PHONE);
  const { username } = await setOut(tour, browser, origin, 'Mook');
  admins.push(username);
  const stranger = await visitor(PHONE);
  await tour.watch(stranger);
  const pages = readPages('.').map(({ address }) => address);
  expect(pages).toEqual(expect.arrayContaining(Object.keys(HANDLES)));
  for (const address of pages) {
    entrance.access = address === WAITING ? 'maintenance' : 'open';
    const page = await (address === WAITING ? stranger : browser).newPage();
    await tour.at(page, `page ${address}`, async () => {
      await page.goto(origin.url + address, { waitUntil: 'networkidle' });
      await page.locator('h1, h2, canvas').filter({ visible: true }).first().waitFor();
      // On a busy machine the English may come some time after the last file.
      if (address !== THAI_ALONE) await page.locator('[data-language-picker]').waitFor({ state: 'attached' });
      const handle = HANDLES[address];
      if (handle) await page.waitForFunction(reach, handle);
      await tour.look(page, `page ${address}`, { thai: address === THAI_ALONE });
    });
    await tour.collect(page);
    await tour.close(page);
  }
}, 600_000);
