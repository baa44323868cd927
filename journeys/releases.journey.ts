import { cpSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { extname, join, resolve } from 'node:path';
import { expect, test } from 'vitest';
import type { PatchChannel, PatchManifest } from '../client/start/patch-format.ts';
import { channelKey, publishRevision } from '../tools/site/channel.ts';
import { filesIn } from '../tools/site/files.ts';
import type { SiteFiles } from '../tools/site/scripts.ts';
import { openCity, temporaryFolder, useBrowser } from './browser.ts';

const visitor = useBrowser();

/** The built site in a folder of its own, around the same art. */
function copySite(): string {
  const site = join(temporaryFolder(), 'site');
  const copied = (path: string): boolean => path !== 'build/site/assets' && extname(path) !== '.map';
  cpSync('build/site', site, { recursive: true, filter: copied });
  symlinkSync(resolve('build/site/assets'), join(site, 'assets'));
  return site;
}

/** Publishes the site once more with another release tag, and page scripts that say so; old objects are gone. */
async function releaseAnew(site: string): Promise<void> {
  const read = (path: string): string => readFileSync(join(site, path), 'utf8');
  const { payload } = JSON.parse(read('game/channel.json')) as { payload: string };
  const { manifest } = JSON.parse(Buffer.from(payload, 'base64').toString()) as PatchChannel;
  const { files } = JSON.parse(read(manifest.url)) as PatchManifest;
  const tag = /\?v=(\w+)/.exec(read('play.html'))![1]!;
  for (const path of filesIn(site, '.').filter((file) => /^[^/]+\.(html|js)$|^pages\/.*\.js$/.test(file))) {
    const mark = path.startsWith('pages/') ? '\ndocument.documentElement.dataset.release = "second";' : '';
    writeFileSync(join(site, path), read(path).replaceAll(tag, 'second') + mark);
  }
  rmSync(join(site, 'game'), { recursive: true });
  const published: SiteFiles = new Map(files.map(({ path }) => [path, readFileSync(join(site, path))]));
  const required = new Set(files.filter((file) => file.required).map(({ path }) => path));
  await publishRevision(site, published, (path) => required.has(path), channelKey('keys'));
}

test('after a new release a returning player finds the pages alive, and the way into the game', async () => {
  const site = copySite();
  const { url } = await openCity({ site });
  const browser = await visitor();
  const first = await browser.newPage();
  await first.goto(`${url}/code-patch`);
  await first.locator('#patch-play').waitFor();
  await first.close();

  await releaseAnew(site);
  for (const address of ['', 'wiki', 'topup']) {
    const page = await browser.newPage();
    await page.goto(`${url}/${address}`);
    await page.locator('html[data-release="second"]').waitFor({ state: 'attached' });
    await page.close();
  }

  const game = await browser.newPage();
  // The new worker loads the page anew while it is still loading.
  await game.goto(`${url}/play`, { waitUntil: 'commit' });
  await game.locator('input[name="password"]').waitFor();
  expect(await game.evaluate(() => navigator.serviceWorker.controller?.scriptURL)).toMatch(/\?v=second$/);
});
