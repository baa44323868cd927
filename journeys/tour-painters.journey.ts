/*
 * Runs `incompleteFigures` from `tour-figures.ts` inside a browser page and passes only if it
 * returns an empty list.
 */
import { expect, test } from 'vitest';
import { openCity, runInPage, useBrowser } from './browser.ts';

const visitor = useBrowser();

test('everybody is whole from every side, whatever they wear and do', async () => {
  const { url } = await openCity();
  const page = await (await visitor()).newPage();
  expect(await runInPage(page, url, 'tour-figures.ts', 'incompleteFigures')).toEqual([]);
}, 600_000);
