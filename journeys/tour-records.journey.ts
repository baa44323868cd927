/*
 * Shows the page records by two routes: city construction is added to the views that the server
 * makes, and the answer about an account is replaced on its way to the browser. Each test opens
 * its own city, but both note their findings in one tour, which is judged after the last test.
 */
import { expect, test, vi } from 'vitest';
import { Views } from '../origin/simulation/view.ts';
import { CITY_BUILDER, CITY_LEVELS } from '../shared/progress/city-construction.ts';
import { openCity, useBrowser } from './browser.ts';
import { PHONE, setOut, useTour } from './tour.ts';

/** Records that other servers send, but the local one never does. */

const visitor = useBrowser();
const tour = useTour('records');

test('the town is built together', async () => {
  // Half of what the entry requires, such as 400 of 800, has to appear as the 50 checked below.
  const [level, next] = [3, CITY_LEVELS[3]!];
  const cityConstruction = {
    ...{ level, progress: next.required / 2, revision: 7, remainingMinutes: 4000, available: true, carried: 2 },
    ...{ claimedLevels: [1, 2], pendingLevels: [3] },
  };
  // Kept from before the spy, as calling `Views.prototype.of` inside the mock would call the mock
  // again without end.
  const tell = Views.prototype.of;
  const telling = vi.spyOn(Views.prototype, 'of');
  telling.mockImplementation(function (this: Views, player) {
    return { ...tell.call(this, player), cityConstruction };
  });
  // Opened after the mock is in place, so that the first view already carries the record.
  const origin = await openCity();
  const { page, player } = await setOut(tour, await visitor(PHONE), origin, 'Mook');
  await tour.at(page, 'city construction', async () => {
    player.self.interaction = { ...CITY_BUILDER, revision: 1 };
    await page
      .locator('.city-card [data-status]')
      .nth(CITY_LEVELS.length - 1)
      .waitFor();
    await tour.look(page, 'city construction');
    expect(await page.locator('.city-progress .bar').getAttribute('aria-valuenow')).toBe('50');
    for (const button of ['[data-step="all"]', '.city-delivery [type="submit"]', '[data-claim="3"]'])
      await page.locator(button).dispatchEvent('click');
    await tour.settled(page);
    await tour.look(page, 'city construction, answered');
  });
  // The prototype is shared, so the next test's city would otherwise use the mock too.
  telling.mockRestore();
});

test('an account takes over a character from before', async () => {
  const { url } = await openCity();
  const guest = await visitor(PHONE);
  // `setOut` isn't used here, and `tour.at` works only for a visitor that is already watched.
  await tour.watch(guest);
  const page = await guest.newPage();
  await page.route('**/api/auth/me', (route) => route.fulfill({ json: { account: null, legacyName: 'Old Mook' } }));
  await tour.at(page, 'an old account', async () => {
    await page.goto(`${url}/play`);
    await page.locator('.auth-legacy', { hasText: 'Old Mook' }).waitFor();
    await tour.look(page, 'an old account');
  });
});
