/*
 * Searches for panels that would go on showing an old value. A player is given plenty of state,
 * then a page without the running game loads the check and, for each panel, gets back the fields
 * whose change would go unnoticed. Panels that need no talk come first; for the others the player
 * is put beside one keeper of each service and must be talking before the panel is examined.
 * Findings are collected and compared once at the end, so one failure lists them all.
 */
import { expect, test } from 'vitest';
import { panelOf } from '../client/core/panels.ts';
import { FEATURES } from '../client/features.ts';
import { thaiDay } from '../shared/economy/thai-day.ts';
import { OBJECTS } from '../shared/world/world.ts';
import { warp } from '../origin/simulation/moving/travel.ts';
import { pageScript } from '../tools/page-script.ts';
import { openCity, useBrowser } from './browser.ts';
import { setOut, Tour } from './tour.ts';
import { SILENT } from './tour-panels.ts';
import { befriend, enrich } from './tour-rich.ts';

const visitor = useBrowser();

/** One keeper for each service, as all others work alike. */
const KEEPERS = new Map(OBJECTS.map((keeper) => [keeper.service ?? keeper.kind, keeper]));

test('no panel goes on showing what has changed', async () => {
  const origin = await openCity();
  const walker = await setOut(new Tour('stale-panels'), await visitor(), origin, 'Mook');
  const { player, ask } = walker;
  enrich(origin, player);
  befriend(origin, walker);
  // A record that exists is varied field by field, while for a missing one only a few guesses can
  // be tried.
  const used = { day: thaiDay(Date.now()), used: 1, wardUsed: 1, basicUsed: 1 };
  Object.assign(player.self, { pharmacyDaily: used, workshopSupplierDaily: used, cashShopDaily: used });

  // Opens an empty page for the panels; the service worker would load the real one.
  const storageState = await walker.page.context().storageState();
  await walker.page.close();
  const page = await (await visitor({ storageState, serviceWorkers: 'block' })).newPage();
  const html = await (await page.request.get(`${origin.url}/play`)).text();
  // Without its scripts the markup stays but the game doesn't start.
  const body = html.replace(/<meta[^>]*>|<script[\s\S]*?<\/script>/g, '');
  // Served under the city's own address, so that requests for the state stay on the same origin.
  await page.route('**/empty', (route) => route.fulfill({ contentType: 'text/html', body }));
  await page.goto(`${origin.url}/empty`);
  const content = await pageScript(`import { staleFields } from './journeys/stale-panels.ts';
    Object.assign(globalThis, { staleFields });`);
  await page.addScriptTag({ type: 'module', content });
  // A module runs some time after its tag was added.
  await page.waitForFunction('globalThis.staleFields');
  const staleFields = (name: string): Promise<string[]> => page.evaluate(`staleFields(${JSON.stringify(name)})`);

  const stale: string[] = [];
  const look = async (stop: string, name: string): Promise<void> => {
    for (const field of await staleFields(name)) stale.push(`${stop}: ${field}`);
  };
  for (const [name, { talk }] of Object.entries(FEATURES.panels)) if (!talk) await look(name, name);
  for (const keeper of KEEPERS.values()) {
    const { id, mapId, x, y } = keeper;
    const name = panelOf(FEATURES.panels, keeper);
    if (keeper.kind === 'portal' || name === 'world' || SILENT.has(keeper.kind)) continue;
    // Asking for the state puts the player into the city.
    await page.evaluate(() => fetch('/api/state?client=stale-panels'));
    warp(origin.city.game, player, { mapId, x, y: y + 1 });
    player.self.interaction = null;
    ask('interact', { target: id });
    await expect.poll(() => player.self.interaction?.id, { timeout: 20_000 }).toBe(id);
    await look(`${name} of ${id}`, name);
  }
  expect(stale).toEqual([]);
}, 600_000);
