/*
 * Runs the desktop program against a one-page site and follows it from the launcher into the game,
 * through saved pictures, failures, updates and its end. smallGame comes first: it redirects the
 * environment, publishes a release and returns the folders. start then runs the program inside the
 * test process, so its services and window can be read, while other tests spawn main.js to see
 * real exit codes. Replaced system programs write their arguments to one file, started, which
 * shows what would have been opened. The last test uses the built site instead of the small one.
 */
import { spawn } from 'node:child_process';
import { existsSync, mkdirSync, readFileSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { delimiter, dirname, join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { readStart } from '../app/lib/settings/settings.ts';
import { runProgram } from '../app/program.ts';
import type { Page } from '../app/runtime/page.ts';
import { png } from '../art/kit/png.ts';
import { sha256 } from '../tools/site/channel.ts';
import { FEEDS, buildDesktop, publishDesktop, releaseKey, signRelease } from '../tools/site/desktop.ts';
import { brandIcon } from '../tools/site/launcher-art.ts';
import { openCity, temporaryFolder } from './browser.ts';
import { useDisplay } from './display.ts';
import { encrypt } from './encrypted.ts';

useDisplay();

/**
 * The published and the running version are the same by default, which makes the release current.
 * Publishing 0.8.0 instead turns the same start into an update.
 */
const VERSION = '0.7.4';
const picture = png(brandIcon());
/**
 * The address and the site's file come from the same bytes, so the hash always fits what is
 * served.
 */
const PICTURE = `/assets/brand/cat.png?sha256=${sha256(picture)}`;
const until = (found: () => unknown): Promise<unknown> => vi.waitUntil(found, 60_000);
/**
 * A missing file reads as empty text, so a poll can begin before anything has been written.
 */
const written = (file: string): string => (existsSync(file) ? readFileSync(file, 'utf8') : '');

/** A game of one page with its desktop program, kept apart from everything else on this machine. */
async function smallGame(version = VERSION) {
  const folder = temporaryFolder();
  const site = join(folder, 'site');
  const lay = (path: string, content: string | Uint8Array): void => {
    mkdirSync(dirname(join(site, path)), { recursive: true });
    writeFileSync(join(site, path), content);
  };
  lay('play.html', '<!doctype html><title>Vesperun</title><h1>City</h1><a href="https://other.test/">out</a>');
  lay('assets/brand/cat.png', picture);
  const home = {
    HOME: join(folder, 'home'),
    XDG_CONFIG_HOME: join(folder, 'config'),
    XDG_DATA_HOME: join(folder, 'share'),
  };
  for (const [name, path] of Object.entries(home)) {
    mkdirSync(path);
    vi.stubEnv(name, path);
  }
  onTestFinished(() => void vi.unstubAllEnvs());
  // Replaces the player's own browser, and the Node.js with which an installer starts the program.
  const bin = join(folder, 'bin');
  const started = join(folder, 'started');
  mkdirSync(bin);
  for (const program of ['xdg-open', 'xdg-email']) {
    writeFileSync(join(bin, program), `#!/bin/sh\necho "$@" >> "${started}"\n`, { mode: 0o755 });
  }
  // When told to run main.js, this only notes the arguments, so the restart after an update can be
  // checked without a second program. Anything else goes to the real Node.js.
  const node = `#!/bin/sh\ncase $1 in *main.js) echo "$@" >> "${started}" ;; *) exec "${process.execPath}" "$@" ;; esac\n`;
  writeFileSync(join(bin, 'node'), node, { mode: 0o755 });
  // Dialogs of this machine fail, as nobody would answer them.
  for (const program of ['zenity', 'kdialog'])
    writeFileSync(join(bin, program), '#!/bin/sh\nexit 2\n', { mode: 0o755 });
  // The folder goes in front, so its programs are found before the machine's own; the old PATH
  // still serves everything else.
  vi.stubEnv('PATH', `${bin}${delimiter}${process.env.PATH}`);
  const city = await openCity({ site });
  const origin = await encrypt(city.url, home.HOME);
  const app = join(folder, 'app');
  const options = { root: process.cwd(), site, origin, folder: app, keys: join(folder, 'keys') };
  // With a slash at its end, as an address bar has it.
  await publishDesktop({ ...options, origin: `${origin}/`, version });
  // The origin goes back without the slash it was published with, so tests can append paths such
  // as /topup.
  return { ...options, app, city, data: join(folder, 'data'), home, started };
}

async function start({ app, data }: { app: string; data: string }) {
  let end = (_code: number): void => {};
  // A promise runs its function at once, so end is already the resolver when it is handed over as
  // exit below. The program's end then gives the test a code and leaves the test process running.
  const ended = new Promise<number>((resolve) => (end = resolve));
  const program = await runProgram({
    ...readStart(app, [], true),
    folder: app,
    userData: data,
    version: VERSION,
    productName: 'Vesperun',
    packaged: true,
    exit: end,
  });
  onTestFinished(() => program.quit());
  // Launcher and game take turns in this one page, so the helpers below work on whichever is
  // showing.
  const { page } = program.window;
  // A page that is being replaced has no text.
  const text = (selector: string) =>
    page.run<string>(`document.querySelector('${selector}')?.textContent ?? ''`).catch(() => '');
  const click = async (selector: string): Promise<void> => {
    // Mouse input goes to a place, not to an element: a button whose corner is at 100, 40 is
    // pressed at 105, 45.
    const point = await page.run<{ x: number; y: number }>(
      `(({ x, y }) => ({ x: x + 5, y: y + 5 }))(document.querySelector('${selector}').getBoundingClientRect())`,
    );
    for (const type of ['mousePressed', 'mouseReleased']) {
      await page.send('Input.dispatchMouseEvent', { type, ...point, button: 'left', clickCount: 1 });
    }
  };
  const play = async (): Promise<void> => {
    // An error would end the wait at once, so one that occurs while the page changes counts as
    // "not yet". Comparing with false also keeps out a missing button, which gives undefined.
    await until(() => page.run("document.querySelector('#play')?.disabled === false").catch(() => false));
    await click('#play');
    await until(async () => (await text('h1')) === 'City');
    await program.game.open();
  };
  return { ...program, ended, page, text, click, play };
}

test('from the launcher into the game and back', async () => {
  const game = await smallGame();
  const { page, text, click, play, services, startedAgain, quit, ended, window } = await start(game);
  await until(async () => (await text('#message')) === 'พร้อมเข้าเมือง');
  expect(services.versions.state).toMatchObject({ status: 'current', latest: VERSION });
  await expect(page.run('vesperunPC.action("repair")')).rejects.toThrow('Unknown action');

  // Alt alone opens and closes the menu. With Shift it switches the system's language.
  const press = async (...keys: string[]): Promise<number> => {
    const key = (type: string, key: string, modifiers: number) =>
      page.send('Input.dispatchKeyEvent', { type, key, modifiers });
    // The first key goes down without modifiers, later ones with 8, the protocol's bit for Shift.
    // Shift and Alt thus send 0, then 8, and come up in the opposite order.
    for (const [at, name] of keys.entries()) await key('rawKeyDown', name, at && 8);
    for (const name of keys.toReversed()) await key('keyUp', name, 0);
    return page.run('document.querySelectorAll(":popover-open").length');
  };
  // Evaluated from left to right: Shift with Alt opens nothing, the first Alt alone opens one
  // popover, the second closes it.
  expect([await press('Shift', 'Alt'), await press('Alt'), await press('Alt')]).toEqual([0, 1, 0]);

  // Nothing would bring an enlarged page back.
  for (const gestureSourceType of ['mouse', 'touch'])
    await page.send('Input.synthesizePinchGesture', { x: 400, y: 300, scaleFactor: 2, gestureSourceType });
  expect(await page.run('visualViewport.scale')).toBe(1);

  await play();
  expect(page.url).toBe(`${game.origin}/play?renderer=pixi-full`);
  // The launcher has vesperunPC, as the rejected action above shows. The game is loaded into the
  // same page and must not reach it, nor the other two.
  const reachable = '[typeof vesperunPC, typeof vesperunPort, typeof vesperunControls].join()';
  expect(await page.run(reachable)).toBe('undefined,undefined,undefined');
  // A single entry means that the history offers no way back from the game to the launcher.
  expect(await page.run('history.length')).toBe(1);
  expect(await page.run('navigator.userAgent')).toMatch(/ VesperunPC\/0\.7\.4( |$)/);

  // The second time the picture comes from the disk, and a canvas must stay readable after drawing it.
  const draw = `(async () => {
    const image = new Image();
    image.src = '${PICTURE}';
    await image.decode();
    const canvas = document.createElement('canvas');
    canvas.getContext('2d').drawImage(image, 0, 0);
    return fetch('${PICTURE}').then((reply) => reply.arrayBuffer()).then(({ byteLength }) => [image.width, byteLength,
      canvas.toDataURL().length > 100]);
  })()`;
  // toDataURL throws on a canvas tainted by a picture from another origin, so the third value
  // tells whether the canvas can still be read.
  expect(await page.run(draw)).toEqual([256, picture.length, true]);
  expect(services.cache.snapshot()).toMatchObject({ networkFiles: 1, corruptFiles: 0 });
  expect(services.cache.snapshot().diskHits).toBeGreaterThan(0);

  // The listener has to be in place before the address arrives. void keeps page.run from waiting
  // for the promise, which is read further down.
  await page.run(`void (window.signedIn = new Promise((resolve) =>
    addEventListener('vsp-google-auth', ({ detail }) => resolve(detail))))`);
  const [id, ticket] = ['a'.repeat(32), 'b'.repeat(43)];
  // The address follows an unknown option, so it has to be found even when it isn't the first
  // argument.
  startedAgain(['--odd', `vesperun://google-auth/return?id=${id}&ticket=${ticket}`]);
  expect(await page.run('window.signedIn')).toEqual({ id, ticket });

  await click('a');
  await page.run(`location.href = 'mailto:a@b.test'`);
  await page.run(`location.href = 'about:blank'`);
  await page.run(`void [open('https://other.test/'), open('/topup')]`);
  // Five attempts to leave the page give one line: only the game's own /topup gets to the player's
  // browser. It comes last, and the exact comparison would show a line written by any of the four
  // before it.
  await expect.poll(() => written(game.started)).toBe(`${game.origin}/topup\n`);

  // Four files at once: a page named like a picture, two pictures, and one that may not be saved.
  await page.run(`fetch('${PICTURE}').then((reply) => reply.blob()).then((picture) => {
    const addresses = [
      URL.createObjectURL(new Blob(['<script>'], { type: 'image/png' })),
      URL.createObjectURL(picture),
      '${PICTURE}',
      'data:image/png;base64,${Buffer.from(picture).toString('base64')}',
    ];
    for (const href of addresses) Object.assign(document.createElement('a'), { href, download: 'cat.png' }).click();
  })`);
  const downloads = join(game.home.HOME, 'Downloads');
  // The names are not the cat.png that the page asks for, and the second picture gets a number.
  // Sorted, -2 comes first because a hyphen precedes a dot.
  const saved = ['Vesperun-image-2.png', 'Vesperun-image.png'];
  await expect.poll(() => readdirSync(downloads).sort()).toEqual(saved);
  for (const name of saved) expect(sha256(readFileSync(join(downloads, name)))).toBe(sha256(picture));
  await expect.poll(() => readdirSync(join(game.data, 'saved-images'))).toEqual([]);
  // Without a dialog for the place, the window tells it, where the page's own scripts can't read it.
  const shown = async (): Promise<string> =>
    JSON.stringify(await page.send('DOM.getDocument', { depth: -1, pierce: true }));
  expect(await shown()).toContain(join(downloads, 'Vesperun-image-2.png'));
  expect([page.url, await text('h1')]).toEqual([`${game.origin}/play?renderer=pixi-full`, 'City']);

  // When the server closes, the launcher comes back and offers to try again.
  await game.city.close();
  // Put off with a timer, so that page.run has its answer before the page goes away.
  await page.run('void setTimeout(() => location.reload())');
  await until(async () => (await text('#play span')) === 'ลองอีกครั้ง');
  expect(window.view).toBeUndefined();
  void quit();
  expect(await ended).toBe(0);
  // Quitting must leave the player's saved pictures where they are.
  expect(readdirSync(downloads).sort()).toEqual(saved);
});

test('while the city is closed the launcher says so, and lets the player look again', async () => {
  const game = await smallGame();
  const { payload } = JSON.parse(readFileSync(join(game.site, FEEDS.linux), 'utf8')) as { payload: string };
  const release = JSON.parse(Buffer.from(payload, 'base64').toString()) as object;
  // A signature covers the content it was made for, so the changed payload is signed again, with
  // the key from the folder used for publishing.
  await signRelease(game.site, releaseKey(game.keys), 'linux', { ...release, maintenance: true });
  const { text } = await start(game);
  await until(async () => (await text('#play span')) === 'ลองอีกครั้ง');
  expect(await text('#message')).toBe('เซิร์ฟเวอร์กำลังปิดปรับปรุง กรุณากลับมาใหม่');
});

test.each<[string, (page: Page) => Promise<unknown>, string]>([
  ['crashes', (page) => page.send('Page.crash'), 'ลองอีกครั้ง'],
  ['closes itself', (page) => page.run('close()'), 'เริ่มเล่น'],
])('a game that %s leaves the launcher, and a way back in', async (_, end, label) => {
  const { page, text, play, game } = await start(await smallGame());
  await play();
  // Not awaited, and its error is dropped, because the page that should answer is the one going
  // away.
  end(page).catch(() => {});
  await until(() => !game.view);
  await expect.poll(() => text('#play span')).toBe(label);
  await play();
  expect(await page.run('typeof vesperunPC')).toBe('undefined');
});

test('the error page of a proxy is not taken for the game, and the game comes back after it', async () => {
  const game = await smallGame();
  const { page, text, click, play } = await start(game);
  await play();
  await game.city.close();
  let status = 502;
  // Takes over the port that the city has just freed and serves the game's own heading, so the
  // text can't tell the two apart. The status is read at each request, so setting it to 200 later
  // lets the game back in.
  const proxy = createServer((_, reply) =>
    reply.writeHead(status, { 'content-type': 'text/html' }).end('<h1>City</h1>'),
  );
  proxy.listen(Number(new URL(game.city.url).port), '127.0.0.1');
  onTestFinished(() => void proxy.close());
  const refused = (): Promise<unknown> => until(async () => (await text('#play span')) === 'ลองอีกครั้ง');
  await page.run('void setTimeout(() => location.reload())');
  await refused();
  await click('#play');
  // The old label has to go first; otherwise refused would be satisfied by the failure from before
  // the click.
  await until(async () => (await text('#play span')) !== 'ลองอีกครั้ง');
  await refused();
  status = 200;
  await play();
});

test('a window that a page gets open all the same fetches nothing, and is closed', async () => {
  const asked: unknown[] = [];
  // void turns the result of push into undefined, so the reply has no body. Port 0 lets the system
  // choose a free one.
  const elsewhere = createServer((request, reply) => reply.end(void asked.push(request.url))).listen(0, '127.0.0.1');
  onTestFinished(() => void elsewhere.close());
  const { page, play } = await start(await smallGame());
  await play();
  const { port } = elsewhere.address() as AddressInfo;
  // Takes open from a new iframe, so a replacement set on the page's own window would not be used.
  const expression = `void (window.stray = document.body.appendChild(document.createElement('iframe'))
    .contentWindow.open.call(window, 'http://127.0.0.1:${port}/'))`;
  // With userGesture the script counts as the player's doing, so the browser's popup blocker
  // doesn't stop the window beforehand.
  await page.send('Runtime.evaluate', { expression, userGesture: true });
  await until(() => page.run('stray.closed'));
  expect(asked).toEqual([]);
});

test('whatever keeps the program from opening is said in a window', async () => {
  const { app, home, started } = await smallGame();
  // The only folder on PATH for these starts, so no browser or dialog of the machine is found
  // through it. For the same reason sleep needs its full path below.
  const bin = join(home.HOME, 'bin');
  mkdirSync(bin);
  const lay = (name: string, script: string): void =>
    writeFileSync(join(bin, name), `#!/bin/sh\n${script}\n`, { mode: 0o755 });
  // A single > replaces the text of the start before, so each check sees its own message.
  lay('zenity', `echo "$@" > "${started}"; exec /bin/sleep 5`);
  const start = async (): Promise<string> => {
    const child = spawn(process.execPath, [join(app, 'main.js')], { env: { ...process.env, PATH: bin } });
    expect(await new Promise((resolve) => child.once('exit', resolve))).toBe(1);
    return written(started);
  };
  expect(await start()).toMatch(/เครื่องนี้ไม่มี Chromium[^]*neither Chromium nor/);
  lay('chromium', 'exit 0');
  expect(await start()).toMatch(/เบราว์เซอร์ปิดตัวทันที[^]*closed at once/);
  // The chromium that ends at once is still there, yet the damaged file is what gets reported.
  writeFileSync(join(app, 'release.json'), '{');
  expect(await start()).toMatch(/เปิด Vesperun ไม่สำเร็จ[^]*JSON/);
});

test('a newer release installs itself and starts again', async () => {
  const game = await smallGame('0.8.0');
  const { ended } = await start(game);
  expect(await ended).toBe(0);
  const current = join(game.home.XDG_DATA_HOME, 'vesperun/current');
  // The node script from smallGame records this restart without running it, so the new version is
  // named but not started.
  await expect.poll(() => written(game.started)).toBe(`${current}/main.js --updated\n`);
  expect(JSON.parse(readFileSync(join(current, 'package.json'), 'utf8'))).toMatchObject({ version: '0.8.0' });
});

test('there is one program for each player; cleaning up waits for its end', async () => {
  const game = await smallGame();
  const run = (...args: string[]) => {
    const child = spawn(process.execPath, [join(game.app, 'main.js'), ...args], { stdio: 'inherit' });
    // Listening begins together with the process, so an exit that comes before code is awaited
    // isn't missed. A process ended by a signal gives null.
    return { child, code: new Promise<number | null>((resolve) => child.once('exit', resolve)) };
  };
  const channel = join(game.home.XDG_CONFIG_HOME, 'Vesperun/release-channel-v1/channel.json');
  // A program that was killed doesn't block the next start.
  const killed = run();
  // The appearance of this file is taken as the sign that a program is up.
  await until(() => existsSync(channel));
  killed.child.kill('SIGKILL');
  await killed.code;
  // The killed program left this behind. If it stayed, the next wait would be over before the new
  // program is up.
  rmSync(channel);
  const first = run();
  await until(() => existsSync(channel));
  expect(await run().code).toBe(0);
  // While a program runs, cleaning up ends with 21. Once the first has ended, the same call gives
  // 0 and the file is gone.
  expect(await run('--uninstall-client-cache').code).toBe(21);
  first.child.kill('SIGTERM');
  expect(await first.code).toBe(0);
  expect(await run('--uninstall-client-cache').code).toBe(0);
  expect(existsSync(channel)).toBe(false);
});

test('the program finds itself sound in the real game', async () => {
  const folder = temporaryFolder();
  vi.stubEnv('HOME', folder);
  onTestFinished(() => void vi.unstubAllEnvs());
  const { url } = await openCity();
  const origin = await encrypt(url, folder);
  // build/site is not made here, so it has to be built before the test runs.
  await buildDesktop({ root: process.cwd(), site: 'build/site', origin, folder, keys: join(folder, 'keys') });
  const program = spawn(process.execPath, [join(folder, 'main.js'), '--pc-diagnostics']);
  let said = '';
  program.stdout.on('data', (text) => (said += text));
  const code = await new Promise((resolve) => program.once('exit', resolve));
  // The path of the report follows a fixed word on a line of its own; the m flag finds that line
  // among other output.
  const file = /^PC_DIAGNOSTICS (.+)$/m.exec(said)![1]!;
  onTestFinished(() => rmSync(dirname(file), { recursive: true }));
  const result = JSON.parse(readFileSync(file, 'utf8'));
  // Checked before the exit code, so a failure shows the report's own error and not just a number.
  expect(result.error).toBeUndefined();
  expect(code).toBe(0);
  expect(result).toMatchObject({ ok: true, fixture: false, singleWindow: true });
}, 240_000);
