import { expect, test } from 'vitest';
import type { Entrance } from '../origin/access.ts';
import { readPages } from '../tools/site/pages.ts';
import { openCity, useBrowser } from './browser.ts';
import { PHONE, setOut, useTour } from './tour.ts';

const visitor = useBrowser();
const tour = useTour('pages');

/** What the pages for reviewing art hold out to whoever works with them in the browser's console. */
const HANDLES: Readonly<Record<string, string>> = {
  '/story-rooms.html': 'reviewReady',
  '/reviews/rig.html': 'rigEditor.kit',
  '/reviews/dojo-dialogue.html': 'renderDojoReview',
  '/reviews/clothing.html': 'sakuraReview.ready',
  '/reviews/equipment.html': 'equipmentRework.kits.length',
  '/reviews/samurai-pieces.html': '__sakuraNativeParts',
  '/reviews/boss-specials.html': 'bossSpecialReview',
};

/** The diamond shop speaks Thai alone. */
const THAI_ALONE = '/topup.html';

/** Whoever may play is led on from here to the game. */
const WAITING = '/maintenance.html';

/** Follows a path of names from the page itself; a page without one there yet is asked again. */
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
      // A busy machine takes its time between a page's last file and its first English word.
      if (address !== THAI_ALONE) await page.locator('[data-language-picker]').waitFor({ state: 'attached' });
      const handle = HANDLES[address];
      if (handle) await page.waitForFunction(reach, handle);
      await tour.look(page, `page ${address}`, { thai: address === THAI_ALONE });
    });
    await tour.collect(page);
    await page.close();
  }
}, 600_000);
