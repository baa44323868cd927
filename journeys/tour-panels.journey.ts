/*
 * Visits one panel after another on a single page, refilling the bag before each. `tour.at` notes
 * an error and goes on, so a broken panel doesn't keep the later ones from being visited.
 */
import { test } from 'vitest';
import { openCity, useBrowser } from './browser.ts';
import { PHONE, setOut, useTour } from './tour.ts';
import { leavePanels, panelsWithoutKeeper, visitPanel } from './tour-panels.ts';
import { packBag } from './tour-rich.ts';

const visitor = useBrowser();
const tour = useTour('panels');

test('every panel and every dialog that opens without a keeper', async () => {
  // The city and the openers share this array, as the admin opener adds the player only later.
  const admins: string[] = [];
  const origin = await openCity({ admins });
  const walker = await setOut(tour, await visitor(PHONE), origin, 'Mook');
  const { page, player } = walker;
  for (const [name, open] of Object.entries(panelsWithoutKeeper(origin, walker, admins)))
    await tour.at(page, `panel ${name}`, async () => {
      packBag(origin, player);
      await visitPanel(tour, page, `panel ${name}`, open);
      await leavePanels(page);
    });
  await tour.collect(page);
}, 600_000);
