import { build } from 'esbuild';
import { expect, test } from 'vitest';
import { openCity, useBrowser } from './browser.ts';

const visitor = useBrowser();

const SCRIPT = `
  import { incompleteFigures } from './journeys/tour-figures.ts';
  globalThis.incomplete = incompleteFigures().catch((error) => [String(error.stack)]);
`;

test('everybody is whole from every side, whatever they wear and do', async () => {
  const { outputFiles } = await build({
    stdin: { contents: SCRIPT, resolveDir: '.' },
    bundle: true,
    format: 'esm',
    write: false,
    logLevel: 'error',
    loader: { '.woff2': 'empty' },
    external: ['/assets/*'],
  });
  const { url } = await openCity();
  const page = await (await visitor()).newPage();
  await page.route(`${url}/figures`, (route) => route.fulfill({ contentType: 'text/html', body: '<!doctype html>' }));
  await page.goto(`${url}/figures`);
  await page.addScriptTag({ type: 'module', content: outputFiles[0]!.text });
  const incomplete = await page.waitForFunction('globalThis.incomplete', undefined, { timeout: 500_000 });
  expect(await incomplete.jsonValue()).toEqual([]);
}, 600_000);
