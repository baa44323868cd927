/*
 * Publishes tiny releases of a site and checks which one a page runs, through the real start
 * scripts and service worker. A release consists of files that all carry one word, so the word on
 * the page tells where its code came from. After publishing, the plain addresses are overwritten
 * with another word, which gives away code that went past the check. The helpers above the tests
 * imitate browsers that hold back, refuse or forget things. They have to be installed before the
 * page loads, because the start scripts run at once.
 */
import { appendFileSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { build } from 'esbuild';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { channelKey, publishRevision, signChannel } from '../tools/site/channel.ts';
import { nameByDigest } from '../tools/site/digests.ts';
import { Bundler, type SiteFiles } from '../tools/site/scripts.ts';
import { openCity, temporaryFolder, useBrowser } from './browser.ts';

const visitor = useBrowser();

/** A site with the real start page and a game of two lines, of which the test publishes revisions. */
async function smallSite() {
  const folder = temporaryFolder();
  // The start scripts are built with the public half of the same key that signs the releases; with
  // another key no release would be accepted.
  const key = channelKey(join(folder, 'keys'));
  const bundler = new Bundler(process.cwd());
  const start = nameByDigest(await bundler.startScripts(key.publicKey), folder);
  await bundler.dispose();
  // Writes files under the site's folder, replacing what lies there. Addresses begin with a slash,
  // which `join` treats as part of the path, so they stay inside the folder.
  const lay = (files: SiteFiles): void => {
    for (const [address, bytes] of files) {
      mkdirSync(dirname(join(folder, address)), { recursive: true });
      writeFileSync(join(folder, address), bytes);
    }
  };
  const text = (files: Record<string, string>): SiteFiles =>
    new Map(Object.entries(files).map(([address, content]) => [address, Buffer.from(content)]));
  lay(start);
  lay(
    text({
      '/play.html': `<!doctype html><title>Game</title><script src="/loading-recovery.js"></script>
        <script src="/game-update-bootstrap.js"></script><script type="module" src="/game-entry.js"></script>
        <section id="loading"><div class="loading-card"><p></p></div></section><output></output>`,
      '/app.js': `import { word } from '/word.js'; document.querySelector('output').textContent = word;
        import { startPageWorker } from '/page-worker.js';
        window.later = () => import('/later.js').then(({ word }) => word);
        window.startHelper = () => (window.helper = startPageWorker('/helper.js'));
        window.askHelper = () => new Promise((resolve) => {
          helper.onmessage = ({ data }) => resolve(data);
          helper.postMessage('');
        });`,
    }),
  );
  // The page's code imports this module from the site, so it is bundled on its own, apart from the
  // start scripts.
  const starter = { bundle: true, format: 'esm', write: false, outfile: 'page-worker.js' } as const;
  const { outputFiles } = await build({ ...starter, entryPoints: ['client/start/page-worker.ts'] });
  lay(new Map([['/page-worker.js', outputFiles[0]!.contents]]));
  // The helper answers with its own word and the one that it fetches from the list. "one one"
  // means that both come from one release; "one two" would be a mixture.
  const words = (word: string): SiteFiles =>
    text({
      '/word.js': `export const word = '${word}';`,
      '/later.js': `export const word = '${word}';`,
      '/list.json': `"${word}"`,
      '/helper.js': `onmessage = async () => postMessage('${word} ' + await (await fetch('/list.json')).json());`,
    });
  const publish = async (word: string) => {
    const files = words(word);
    lay(files);
    // The revision has to be published before the addresses are overwritten, and the returned
    // details let a test sign a channel for it again.
    const revision = await publishRevision(folder, files, () => true, key);
    // From now on other files lie at these addresses: a page that loads them unchecked shows the word "unchecked".
    lay(words('unchecked'));
    return revision;
  };
  const { url } = await openCity({ site: folder });
  const enter = async (page: Page, word: string): Promise<void> => {
    await page.goto(`${url}/play`);
    await shown(page, word);
  };
  return { url, folder, key, publish, enter };
}

/** Holds a page before its code is checked, until the returned function is called. */
async function holdAtGate(page: Page): Promise<() => void> {
  // The promise's function runs at once, so `letOn` is the real release by the time it is
  // returned.
  let letOn = (): void => {};
  const open = new Promise<void>((resolve) => (letOn = resolve));
  // The page can't share a promise with the test, but a call to an exposed function is answered
  // only when the promise behind it resolves.
  await page.exposeFunction('letOn', () => open);
  await page.addInitScript(() => {
    const workers = ServiceWorkerContainer.prototype;
    const { getRegistration } = workers;
    // The start scripts' question for a registration is the place to wait. It is a plain function
    // because the original needs the container as `this`.
    workers.getRegistration = async function (...scope) {
      await (window as unknown as { letOn(): Promise<void> }).letOn();
      return getRegistration.apply(this, scope);
    };
  });
  return letOn;
}

/** Some versions of Firefox accept only classic scripts as service workers. */
function refuseModules(): void {
  const workers = ServiceWorkerContainer.prototype;
  const { register } = workers;
  // Fails as such a browser does, with a rejected promise, and lets classic scripts through
  // unchanged.
  workers.register = function (script, options) {
    if (options?.type === 'module') return Promise.reject(new TypeError('Module workers are not supported'));
    return register.call(this, script, options);
  };
}

/** Safari goes on saying that a worker is being activated to a page that this worker has served from the start. */
function neverActivated(): void {
  // Read once as the page starts. On a first visit there is no controller, so nothing matches and
  // the true state is told; later visits hear "activating" for good from the worker that served
  // them.
  const served = navigator.serviceWorker.controller?.scriptURL;
  const { get } = Object.getOwnPropertyDescriptor(ServiceWorker.prototype, 'state')!;
  Object.defineProperty(ServiceWorker.prototype, 'state', {
    get(this: ServiceWorker) {
      return this.scriptURL === served ? 'activating' : get!.call(this);
    },
  });
}

/** Browsers may stop a service worker at any time. The next request starts one that knows only what was stored. */
async function stopWorker(page: Page): Promise<void> {
  const platform = await page.context().newCDPSession(page);
  // The protocol's domain must be enabled before it takes the command to stop the workers.
  await platform.send('ServiceWorker.enable');
  await platform.send('ServiceWorker.stopAllWorkers');
}

/**
 * The match is exact, so "one" isn't found within a longer text, and "unchecked" never passes for
 * a release.
 */
const shown = (page: Page, word: string): Promise<unknown> => page.getByText(word, { exact: true }).waitFor();
/**
 * The module is first imported at this call, so it shows which release the worker serves now, not
 * what the page loaded at its start.
 */
const later = (page: Page): Promise<string> => page.evaluate('window.later()');
/**
 * `void` drops the result, since a worker can't be handed over to the test.
 */
const startHelper = (page: Page): Promise<unknown> => page.evaluate('void window.startHelper()');
const askHelper = (page: Page): Promise<string> => page.evaluate('window.askHelper()');

test('a first visit is prepared and starts; an open page keeps its revision until it loads anew', async () => {
  const { publish, enter } = await smallSite();
  await publish('one');
  const browser = await visitor();
  const open = await browser.newPage();
  // Only this page refuses module workers; it must get a classic one and still be controlled by
  // it.
  await open.addInitScript(refuseModules);
  await enter(open, 'one');
  expect(await open.evaluate(() => navigator.serviceWorker.controller?.scriptURL)).toContain('/game-patch-worker.js');

  await publish('two');
  const other = await browser.newPage();
  await enter(other, 'two');
  // The worker now has to find out from storage which release the open page belongs to. The
  // network would give "unchecked", and the newest release "two".
  await stopWorker(open);
  expect(await later(open)).toBe('one');
  await open.reload();
  await shown(open, 'two');
  expect(await later(open)).toBe('two');
});

test('a new worker leaves whoever plays where they are', async () => {
  const { folder, publish, enter } = await smallSite();
  await publish('one');
  const browser = await visitor();
  const open = await browser.newPage();
  await enter(open, 'one');
  let loads = 0;
  open.on('load', () => (loads += 1));

  // A changed byte is enough for the browser to take the script for a new worker; the comment
  // leaves its behaviour as it is.
  appendFileSync(join(folder, 'game-patch-worker.js'), '\n// another release');
  await publish('two');
  await open.evaluate(async () => {
    const workers = navigator.serviceWorker;
    // Listening begins before the update, or a quick takeover could be missed and the wait would
    // never end.
    const taken = new Promise((resolve) => workers.addEventListener('controllerchange', resolve));
    await (await workers.getRegistration())!.update();
    await taken;
  });
  const other = await browser.newPage();
  await enter(other, 'two');
  expect(await later(open)).toBe('one');
  // Counting began after the page had opened, so a single reload by the new worker would show
  // here.
  expect(loads).toBe(0);
});

test('a release opens where the browser never says that its worker is active', async () => {
  const { publish, enter } = await smallSite();
  await publish('one');
  const page = await (await visitor()).newPage();
  await page.addInitScript(neverActivated);
  await enter(page, 'one');
  // The first visit had no controller yet. Only this second one is served by a worker that seems
  // to be activating forever.
  await publish('two');
  await enter(page, 'two');
});

test('a browser that loses what it is to keep still starts the game, from the network', async () => {
  const { folder, publish, enter } = await smallSite();
  await publish('one');
  // Storing an object seems to succeed but keeps nothing, while other entries are stored as usual.
  // The lines are added to the worker's script, so they apply where the worker runs.
  const loses = `const { put } = Cache.prototype;
    Cache.prototype.put = function (key, reply) {
      return String(key).includes('/objects/') ? Promise.resolve() : put.call(this, key, reply);
    };`;
  appendFileSync(join(folder, 'game-patch-worker.js'), `\n${loses}`);
  const page = await (await visitor()).newPage();
  await enter(page, 'one');
  // The plain address says "unchecked" by now, so this word can only come from the published
  // release.
  expect(await later(page)).toBe('one');
});

test('workers of a page speak its language, whether they started before a release or after it', async () => {
  const { publish, enter } = await smallSite();
  await publish('one');
  const browser = await visitor();
  const open = await browser.newPage();
  await enter(open, 'one');
  await startHelper(open);
  expect(await askHelper(open)).toBe('one one');

  await publish('two');
  const other = await browser.newPage();
  await enter(other, 'two');
  await startHelper(other);
  expect(await askHelper(other)).toBe('two two');
  await stopWorker(open);
  // The helper fetches the list anew for each question. Though a newer release is out and the
  // service worker has forgotten everything in memory, the list must match the helper's own code.
  expect(await askHelper(open)).toBe('one one');
  // A helper that starts only now, in the older page, must get that page's release and not the
  // newest.
  await startHelper(open);
  expect(await askHelper(open)).toBe('one one');
});

test('a window that waited while another one prepared starts with what is newest, and nothing unchecked', async () => {
  const { url, publish, enter } = await smallSite();
  const browser = await visitor();
  // The first round has nothing prepared beforehand; in the second the browser already holds an
  // older release, which the waiting window must not start.
  for (const word of ['one', 'two']) {
    await publish(word);
    const [waiting, other] = [await browser.newPage(), await browser.newPage()];
    const letOn = await holdAtGate(waiting);
    await waiting.goto(`${url}/play`);
    // The other window finishes its preparation while the first is still held, so the first finds
    // the work done when it is let on.
    await enter(other, word);
    letOn();
    await shown(waiting, word);
    expect(await later(waiting)).toBe(word);
  }
});

test('a page that was loaded past the worker is still served by it', async () => {
  const { publish, enter } = await smallSite();
  await publish('one');
  const browser = await visitor();
  const page = await browser.newPage();
  await enter(page, 'one');
  const platform = await browser.newCDPSession(page);
  // A reload that ignores the cache also goes past the service worker. The wait for the load
  // starts together with the command, so the event can't slip by.
  await Promise.all([page.waitForEvent('load'), platform.send('Page.reload', { ignoreCache: true })]);
  await shown(page, 'one');
  expect(await later(page)).toBe('one');
});

test('two windows at once share the first preparation and both start', async () => {
  const { url, publish } = await smallSite();
  await publish('both');
  const browser = await visitor();
  const pages = await Promise.all([browser.newPage(), browser.newPage()]);
  // Both windows load at the same time in a context without stored data, so neither finds anything
  // prepared.
  await Promise.all(pages.map((page) => page.goto(`${url}/play`)));
  await Promise.all(pages.map((page) => shown(page, 'both')));
});

test('a damaged file is mended; an older or expired channel starts nothing until a sound one is there', async () => {
  const { url, folder, key, publish, enter } = await smallSite();
  // A moment before the release, so a channel signed with this time is older than the one that the
  // browser has seen.
  const earlier = Date.now() - 1;
  const { version, identity, entries } = await publish('sound');
  const browser = await visitor();
  const page = await browser.newPage();
  await enter(page, 'sound');

  const digest = entries.find(({ path }) => path === '/later.js')!.sha256;
  // Puts wrong content under the right digest in the worker's store, as a damaged disk might. Its
  // word is "bad", so it would be noticed if it were served.
  await page.evaluate(async (object) => {
    const cache = await caches.open('vsp-game-patch-objects-v1');
    await cache.put(`${location.origin}/__vsp_patch__/objects/${object}`, new Response('export const word = "bad";'));
  }, digest);
  // A new worker must check everything again.
  await stopWorker(page);
  expect(await later(page)).toBe('sound');
  await enter(page, 'sound');
  expect(await later(page)).toBe('sound');

  const channel = join(folder, 'game/channel.json');
  const good = readFileSync(channel);
  const manifest = `/game/manifests/${identity}.json`;
  const bytes = readFileSync(join(folder, manifest)).length;
  // The first time is just older than the known channel; the second lies another 40 days back and
  // brings the hint that the device's date may be wrong.
  for (const [at, told] of [
    [earlier, 'เตรียมเกมไม่สำเร็จ ตรวจการเชื่อมต่อแล้วลองอีกครั้ง'],
    [earlier - 40 * 86_400_000, 'วันที่ของเครื่องนี้อาจไม่ตรง'],
  ] as const) {
    // Signs the same sound manifest again; only the times differ, so a refusal can only be due to
    // them.
    await signChannel(folder, { version, manifest: { url: manifest, sha256: identity, bytes } }, key, at, at);
    await page.goto(`${url}/play`);
    await page.getByText(told).waitFor();
    // The output is filled by the game's first line, so an empty one shows that no game code ran.
    expect(await page.locator('output').textContent()).toBe('');
  }
  writeFileSync(channel, good);
  await page.getByRole('button', { name: 'ลองอีกครั้ง' }).click();
  await shown(page, 'sound');
});

test('a device without storage left still starts the code that it has, and says what a new release lacks', async () => {
  const { url, publish, enter } = await smallSite();
  await publish('one');
  const browser = await visitor();
  const page = await browser.newPage();
  await enter(page, 'one');

  const platform = await browser.newCDPSession(page);
  // One byte leaves no room for anything new, while what is already stored remains readable.
  await platform.send('Storage.overrideQuotaForOrigin', { origin: url, quotaSize: 1 });
  await stopWorker(page);
  await enter(page, 'one');

  await publish('two');
  await page.goto(`${url}/play`);
  await page.getByText('พื้นที่เก็บข้อมูลในเครื่องเต็ม').waitFor();
  // Without a size the override is lifted, and trying again then succeeds.
  await platform.send('Storage.overrideQuotaForOrigin', { origin: url });
  await page.getByRole('button', { name: 'ลองอีกครั้ง' }).click();
  await shown(page, 'two');
});

test('where the browser keeps nothing for the site, the gate says so', async () => {
  const { url, publish } = await smallSite();
  await publish('one');
  const page = await (await visitor()).newPage();
  await page.addInitScript(() => {
    const refuse = (): never => {
      throw new DOMException('The operation is insecure.', 'SecurityError');
    };
    // Reading the property already throws, so even a test for whether storage exists meets the
    // error. Registering is async here and so rejects instead of throwing.
    Object.defineProperty(window, 'localStorage', { get: refuse });
    ServiceWorkerContainer.prototype.register = async () => refuse();
  });
  await page.goto(`${url}/play`);
  await page.getByText('เบราว์เซอร์ไม่ให้เว็บไซต์นี้เก็บข้อมูล').waitFor();
});

test('a long first download is no failure; a game that never begins after it is one', async () => {
  const { url, publish } = await smallSite();
  await publish('one');
  const page = await (await visitor({ locale: 'en-US' })).newPage();
  // The page's timers must be under control before it loads, or those set at the start would run
  // in real time.
  await page.clock.install();
  const letOn = await holdAtGate(page);
  await page.goto(`${url}/play`);
  // A minute passes while the page is still held before its code is checked; the time spent
  // preparing must not count as a failure.
  await page.clock.fastForward(60_000);
  const failed = page.getByText('Could not start the game');
  expect(await failed.count()).toBe(0);
  letOn();
  await shown(page, 'one');
  // This small game never removes the loading card, so after its code has started another minute
  // without a beginning is a failure.
  await page.clock.fastForward(60_000);
  await failed.waitFor();
  expect(await page.getByRole('button', { name: 'Reload the game' }).count()).toBe(1);
});

test('a gate that cannot be loaded costs one reload, and then waits for the player', async () => {
  const { url, folder, publish, enter } = await smallSite();
  await publish('one');
  const page = await (await visitor()).newPage();
  await enter(page, 'one');

  const entry = join(folder, 'game-entry.js');
  const sound = readFileSync(entry);
  // The string is never closed, so the script can't even be parsed, as if the download had broken
  // off.
  writeFileSync(entry, 'throw new Error("half a file');
  let loads = 0;
  page.on('load', () => (loads += 1));
  await page.goto(`${url}/play`);
  await page.getByText('ตรวจอัปเดตไม่สำเร็จ ตรวจการเชื่อมต่อแล้วลองอีกครั้ง').waitFor();
  // The visit itself is one load and the automatic reload the second; a third would mean that the
  // page goes round in circles.
  await expect.poll(() => loads).toBe(2);
  writeFileSync(entry, sound);
  await page.getByRole('button', { name: 'ลองอีกครั้ง' }).click();
  await shown(page, 'one');
});
