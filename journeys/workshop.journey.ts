/*
 * Runs differingKits inside a page of the game and expects an empty list, since each entry stands
 * for a failure.
 */
import { expect, test } from 'vitest';
import { openCity, runInPage, useBrowser } from './browser.ts';

const visitor = useBrowser();

test('figures made beside the page are those made on it, and come also when their worker has died', async () => {
  const { url } = await openCity();
  const page = await (await visitor()).newPage();
  expect(await runInPage(page, url, 'workshop-kits.ts', 'differingKits')).toEqual([]);
}, 600_000);
