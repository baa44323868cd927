import { appendFileSync, cpSync, readFileSync, statSync, symlinkSync, utimesSync, writeFileSync } from 'node:fs';
import { createServer, request as ask } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname, join, resolve } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { Output } from '../art/kit/output.ts';
import type { SpriteSheetPage } from '../client/renderer/art-formats.ts';
import type { PatchChannel, PatchManifest } from '../client/start/patch-format.ts';
import type { Origin } from '../origin/server.ts';
import type { Player } from '../origin/simulation/game.ts';
import { mintMany, receive } from '../origin/simulation/goods/bag.ts';
import { warp } from '../origin/simulation/moving/travel.ts';
import { enter, newcomer } from '../origin/simulation/town/newcomer.ts';
import { DEFAULT_LOOK } from '../shared/items/customization.ts';
import { ITEMS } from '../shared/items/rules.ts';
import { channelKey, publishRevision } from '../tools/site/channel.ts';
import { nameByDigest } from '../tools/site/digests.ts';
import { filesIn } from '../tools/site/files.ts';
import type { SiteFiles } from '../tools/site/scripts.ts';
import { openCity, play, temporaryFolder, useBrowser } from './browser.ts';
import { shown } from './tour.ts';

const visitor = useBrowser();

/** Copies the built site to a folder; its art is linked, or copied, too. */
function copySite({ withArt = false } = {}): string {
  const site = join(temporaryFolder(), 'site');
  const copied = (path: string): boolean => (withArt || path !== 'build/site/assets') && extname(path) !== '.map';
  cpSync('build/site', site, { recursive: true, filter: copied });
  if (!withArt) symlinkSync(resolve('build/site/assets'), join(site, 'assets'));
  return site;
}

/** Publishes the files that are now at the addresses of the last release. */
async function publish(site: string): Promise<void> {
  const read = (path: string): string => readFileSync(join(site, path), 'utf8');
  const { payload } = JSON.parse(read('game/channel.json')) as { payload: string };
  const { manifest } = JSON.parse(Buffer.from(payload, 'base64').toString()) as PatchChannel;
  const { files } = JSON.parse(read(manifest.url)) as PatchManifest;
  const published: SiteFiles = new Map(files.map(({ path }) => [path, readFileSync(join(site, path))]));
  const required = new Set(files.filter((file) => file.required).map(({ path }) => path));
  await publishRevision(site, published, (path) => required.has(path), channelKey('keys'));
}

function letDaysPass(site: string, days: number): void {
  for (const path of filesIn(site, 'game/objects')) {
    const at = new Date(statSync(join(site, path)).mtimeMs - days * 86_400_000);
    utimesSync(join(site, path), at, at);
  }
}

/** Changes some map pictures and an English text; returns the pictures' old addresses. */
function renew(site: string, maps: readonly string[]): string[] {
  const art = new Output(join(site, 'assets'), site);
  appendFileSync(join(site, 'locales/en-content.js'), '\n// anew');
  return maps.map((map) => {
    const scene = filesIn(site, 'assets/map-scene-v1/maps').find((file) => file.includes(`/${map}-0`))!;
    const text = readFileSync(join(site, scene), 'utf8');
    const [{ sheet }] = (JSON.parse(text) as { atlases: [SpriteSheetPage] }).atlases;
    const drawn = Buffer.concat([readFileSync(join(site, sheet.path)), Buffer.from(map)]);
    const { sha256 } = art.file(sheet.path.slice('/assets/'.length), drawn);
    art.file(scene.slice('assets/'.length), text.replaceAll(sheet.sha256, sha256));
    return `${sheet.path}?sha256=${sheet.sha256}`;
  });
}

/** Publishes another release, whose scripts say which one they belong to. */
async function releaseAnew(site: string, name: string): Promise<void> {
  const files: SiteFiles = new Map();
  for (const path of filesIn(site, '.').filter((file) => /^[^/]+\.(html|js|css)$|^pages\/.*\.js$/.test(file))) {
    const says = /^pages|^app\.js/.test(path) ? `document.documentElement.dataset.release = '${name}';` : '';
    const mark = path === 'game-patch-worker.js' || says ? `\n${says}// ${name}` : '';
    files.set(`/${path}`, Buffer.concat([readFileSync(join(site, path)), Buffer.from(mark)]));
  }
  for (const [path, bytes] of nameByDigest(files, site)) writeFileSync(join(site, path), bytes);
  await publish(site);
  letDaysPass(site, 2);
  await publish(site);
}

/** A server in front of the city that sends no caching headers. All files look a month old. */
async function plainServer({ url }: Origin): Promise<string> {
  const monthAgo = new Date(Date.now() - 30 * 86_400_000).toUTCString();
  const server = createServer((request, reply) => {
    const { method, headers } = request;
    const passed = ask(url + request.url, { method, headers }, (answer) => {
      const { 'cache-control': _, etag: __, ...others } = answer.headers;
      reply.writeHead(answer.statusCode!, { ...others, 'last-modified': monthAgo });
      answer.pipe(reply);
    });
    request.pipe(passed.on('error', () => reply.destroy()));
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  onTestFinished(() => void server.close());
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
}

/** Earlier releases registered their service worker in this way, and browsers still have them. */
function registerAsModule(): void {
  const workers = ServiceWorkerContainer.prototype;
  const { register } = workers;
  workers.register = function (script, options) {
    return register.call(this, script, { ...options, type: 'module' });
  };
}

test('after a new release a returning player finds the pages alive, and the way into the game', async () => {
  const site = copySite();
  const { url } = await openCity({ site });
  const browser = await visitor();
  const first = await browser.newPage();
  await first.addInitScript(registerAsModule);
  await first.goto(`${url}/code-patch`);
  await first.locator('#patch-play').waitFor();
  await first.close();

  await releaseAnew(site, 'second');
  for (const address of ['', 'wiki', 'topup']) {
    const page = await browser.newPage();
    await page.goto(`${url}/${address}`);
    await page.locator('html[data-release="second"]').waitFor({ state: 'attached' });
    await page.close();
  }

  const game = await browser.newPage();
  // The start page may reload while it is still loading.
  await game.goto(`${url}/play`, { waitUntil: 'commit' });
  await game.locator('input[name="password"]').waitFor();
  const worker = /game-patch-worker\.js\?v=\w+/.exec(readFileSync(join(site, 'game-patch-client.js'), 'utf8'))![0];
  expect(await game.evaluate(() => navigator.serviceWorker.controller?.scriptURL)).toBe(`${url}/${worker}`);
});

test('each release reaches an open tab at its first reload, also where the server lets browsers keep files', async () => {
  const site = copySite();
  const url = await plainServer(await openCity({ site }));
  const browser = await visitor();
  const pages = await Promise.all(
    ['play', 'wiki'].map(async (address) => {
      const page = await browser.newPage();
      await page.goto(`${url}/${address}`, { waitUntil: 'commit' });
      return page;
    }),
  );
  await pages[0]!.locator('input[name="password"]').waitFor();
  for (const name of ['second', 'third']) {
    await releaseAnew(site, name);
    for (const page of pages) {
      await page.reload({ waitUntil: 'commit' });
      await page.locator(`html[data-release="${name}"]`).waitFor({ state: 'attached' });
    }
  }
});

/** Records the result of each figure that a worker makes. */
function noteFigures(): void {
  const figures: string[] = [];
  const { Worker } = window;
  window.Worker = class extends Worker {
    constructor(address: string | URL, options?: WorkerOptions) {
      super(address, options);
      this.addEventListener('message', ({ data }) => data?.id && figures.push(data.error ?? 'made'));
    }
  };
  Object.assign(window, { figures });
}

/** Puts somebody in clothes that nobody has worn yet beside the player. */
function sendStranger({ city }: Origin, { self: { mapId, x, y } }: Player): void {
  const { game } = city;
  const stranger = newcomer('Ploy', 'Ploy', { ...DEFAULT_LOOK, shirt: '#8a2f4b' }, game.clock());
  Object.assign(stranger.self, { mapId, x: x + 1, y, introPending: false });
  receive(stranger.self, mintMany(game, ['hunterJacket', 'patchedTrousers']));
  for (const { id, type } of stranger.self.inventory) {
    const { kind } = ITEMS[type]!;
    if (kind === 'armor' || kind === 'pants') stranger.self.equipment[kind] = id;
  }
  game.players.set(stranger.id, stranger);
  enter(game, stranger);
  // Whoever has no page is gone with the next beat.
  city.renew('a page of their own', stranger);
}

test('whoever plays on through a release keeps their game, and is told when only a reload helps', async () => {
  const site = copySite({ withArt: true });
  const origin = await openCity({ site });
  const browser = await visitor();
  await browser.addInitScript(noteFigures);
  const { page, player } = await play(browser, origin, 'Mook');
  player.immortal = true;
  const figures = (): Promise<string[]> => page.evaluate('figures');
  const go = async (mapId: string): Promise<void> => {
    warp(origin.city.game, player, { mapId, x: 20, y: 20 });
    await shown(page, mapId);
  };

  letDaysPass(site, 8);
  const [picture] = renew(site, ['latkrabang', 'bangkhen']);
  await publish(site);
  const before = (await figures()).length;
  sendStranger(origin, player);
  await expect.poll(async () => (await figures()).length).toBeGreaterThan(before);
  expect(new Set(await figures())).toEqual(new Set(['made']));
  await go('latkrabang');
  expect(await page.locator('#loading[data-error]').count()).toBe(0);
  expect(await page.evaluate(async (address) => (await fetch(address)).status, picture!)).toBe(200);
  await page.evaluate(() => document.querySelector<HTMLElement>('[data-language="en"]')!.click());
  await page.locator('html[lang="en"]').waitFor({ state: 'attached' });

  letDaysPass(site, 2);
  await publish(site);
  await go('bangkhen');
  await page.getByText('The game has been updated').waitFor();
  await page.getByRole('button', { name: 'Reload the game' }).click();
  await page.locator('#connection-dot.online').waitFor();
  await shown(page, 'bangkhen');
  expect(await page.locator('#loading[data-error], .game-renewed').count()).toBe(0);
});
