/*
 * Runs installer downloads, patches and the automatic update against served files and temporary
 * folders. offer() builds a signed release with its files, downloader() puts an InstallerDownload
 * on top of them and records requests and events, and gate() adds a VersionService and a mocked
 * install step. Tests change the shared files record between calls to spoil or restore what the
 * site answers, and pass the same root again to act out a later start.
 */
import { randomBytes } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, readdirSync, symlinkSync, truncateSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { expect, test, vi } from 'vitest';
import { ORIGIN, publicKey, release, serve, signed, temporaryFolder, type Served } from '../../testing.ts';
import { automaticClientUpdate } from './automatic-client-update.ts';
import { sha } from '../kit/digest.ts';
import type { LauncherEvent } from '../kit/events.ts';
import { InstallerDownload } from './installer-download.ts';
import { decode, VersionService, type Installer } from './version-service.ts';

const old = randomBytes(200_000);
/**
 * The old bytes are rotated around a new middle: 150,000 from offset 50,000, then 30,000 random
 * ones, then the first 50,000, which makes 230,000. A patch therefore needs two copies and one
 * literal, with the copies out of order.
 */
const fresh = Buffer.concat([old.subarray(50_000), randomBytes(30_000), old.subarray(0, 50_000)]);
const PATH = '/pc/downloads/Vesperun-PC-0.8.0-Setup.exe';

/** Rows that build the new installer from the old one. */
const rows = [
  { copy: 50_000, bytes: 150_000 },
  { data: fresh.subarray(150_000, 180_000).toString('base64') },
  { copy: 0, bytes: 50_000 },
];
/**
 * The change is spread last, so a test can override one field and leave the rest of the recipe
 * valid.
 */
const patchOf = (change: object = {}): Buffer =>
  gzipSync(
    JSON.stringify({ schema: 1, oldSha256: sha(old), newSha256: sha(fresh), bytes: fresh.length, rows, ...change }),
  );

/**
 * Each patch is served under its own hash, since the channel check demands that name. The record
 * passes through signing and decode(), so tests get the installer as the program would, with
 * absolute addresses.
 */
function offer(patches: readonly Buffer[] = []): { installer: Installer; files: Record<string, Served> } {
  const files: Record<string, Served> = { [PATH]: { bytes: fresh } };
  const record = release('0.8.0', fresh);
  record.installer.deltas = patches.map((patch) => {
    const url = `/pc/downloads/patches/${sha(patch)}.vspd`;
    files[url] = { bytes: patch };
    const base = { baseVersion: '0.7.4', baseBytes: old.length, baseSha256: sha(old) };
    return { ...base, bytes: patch.length, sha256: sha(patch), url };
  });
  return { installer: decode(signed(record), publicKey, ORIGIN).installer, files };
}

/**
 * The sources array and the heard object are read at call time, so a test may add paths or swap
 * the event handler after the updater was made.
 */
function downloader(files: Record<string, Served>, root = join(temporaryFolder(), 'updates')) {
  const { fetch, requests } = serve(files);
  const events: LauncherEvent[] = [];
  const sources: string[] = [];
  const heard = { onEvent: (_event: LauncherEvent): void => {} };
  const report = (event: LauncherEvent): void => {
    events.push(event);
    heard.onEvent(event);
  };
  const updater = new InstallerDownload({ root, fetch, report, sourcePaths: () => sources });
  // Neighbouring events of one type are merged, because the number of progress events depends on
  // how the bytes arrive. Three progress events and a ready event give just two names.
  const names = (): string[] => events.map(({ type }) => type).filter((type, at, all) => type !== all[at - 1]);
  return { updater, requests, events, names, root, sources, heard };
}

test('an interrupted download goes on where it stopped, and only the whole file counts', async () => {
  const { installer, files } = offer();
  files[PATH]!.cut = 100_000;
  const first = downloader(files);
  await expect(first.updater.start(installer)).rejects.toThrow('Connection lost');
  expect(readdirSync(first.root)).toEqual([`${installer.sha256}.exe.part`]);

  delete files[PATH]!.cut;
  // A second downloader on the same root has no memory of the first, so the resume must come from
  // the .part file alone: 100,000 bytes on disk lead to a range that starts at 100000.
  const second = downloader(files, first.root);
  const ready = await second.updater.start(installer);
  expect(second.requests).toEqual([{ path: PATH, range: 'bytes=100000-' }]);
  expect(sha(readFileSync(ready.file))).toBe(sha(fresh));
  // The finished file is accepted as it stands, so the request count stays at one.
  await second.updater.start(installer);
  expect(second.requests).toHaveLength(1);

  // The contents change under the same name after the download was accepted, so verifiedPath() has
  // to look at the file again and not rely on the earlier result.
  writeFileSync(ready.file, old);
  await expect(second.updater.verifiedPath()).rejects.toThrow('Installer not verified');
});

// The last column tells whether the .part file survives. Swapped bytes have the full length but
// the wrong hash, so there is nothing left to resume and the part goes. After a wrong length it
// stays, and a 503 never creates one.
test.each([
  ['swapped bytes', { bytes: Buffer.alloc(fresh.length) }, 'Installer SHA-256 mismatch', false],
  ['too many bytes', { bytes: Buffer.concat([fresh, old]) }, 'Installer exceeds declared size', true],
  ['too few bytes', { bytes: fresh.subarray(0, 9000) }, 'Incomplete installer', true],
  ['an error', { bytes: fresh, status: 503 }, 'Download failed', false],
])('%s are no installer', async (_, served, reason, keepsPart) => {
  const { installer, files } = offer();
  files[PATH] = served;
  const { updater, root } = downloader(files);
  await expect(updater.start(installer)).rejects.toThrow(reason);
  expect(readdirSync(root)).toEqual(keepsPart ? [`${installer.sha256}.exe.part`] : []);
});

test('a partial file is resumed only from the right place, restarted when the range is ignored, and never a link', async () => {
  const { installer, files } = offer();
  const { updater, root, requests } = downloader(files);
  mkdirSync(root);
  const part = join(root, `${installer.sha256}.exe.part`);
  writeFileSync(part, fresh.subarray(0, 500));
  // The part holds 500 bytes but the answer claims to begin at 400. Appending it would repeat 100
  // bytes, so the download must fail and leave the part at 500.
  files[PATH]!.headers = { 'Content-Range': `bytes 400-${fresh.length - 1}/${fresh.length}` };
  await expect(updater.start(installer)).rejects.toThrow('Invalid installer resume');
  expect(readFileSync(part)).toHaveLength(500);

  // One byte more than the whole installer can't be resumed, so the next request must carry no
  // range and begin at zero.
  writeFileSync(part, Buffer.alloc(fresh.length + 1));
  delete files[PATH]!.headers;
  await updater.start(installer);
  expect(requests.at(-1)).toEqual({ path: PATH, range: null });

  const target = join(root, 'victim');
  const other = downloader(files);
  mkdirSync(other.root);
  writeFileSync(target, 'mine');
  // Writing through the link would alter a file outside the download's control. The refusal must
  // come before a single byte reaches the victim.
  symlinkSync(target, join(other.root, `${installer.sha256}.exe.part`));
  await expect(other.updater.start(installer)).rejects.toThrow('Invalid partial installer');
  expect(readFileSync(target, 'utf8')).toBe('mine');
});

test('a patch makes the new installer of one that the player has', async () => {
  const patch = patchOf();
  const { installer, files } = offer([patch]);
  const { updater, root, requests, names, sources, events } = downloader(files);
  const kept = join(temporaryFolder(), 'Setup.exe');
  writeFileSync(kept, old);
  // The missing path stands first to show that an unreadable source doesn't end the search for a
  // base.
  sources.push(join(root, 'missing.exe'), kept);
  const { file } = await updater.start(installer);
  expect(sha(readFileSync(file))).toBe(sha(fresh));
  expect(requests.map(({ path }) => path)).toEqual([`/pc/downloads/patches/${sha(patch)}.vspd`]);
  expect(names()).toEqual([
    'launch-progress',
    'update-progress',
    'launch-progress',
    'update-differential',
    'update-ready',
  ]);
  expect(events.at(-1)).toMatchObject({ differential: true });
});

// Each patch breaks one rule and is otherwise built like the good one. For the totals, dropping
// the first row makes 80,000 bytes and doubling the rows makes 460,000, while the recipe declares
// 230,000.
test.each([
  ['for another installer', patchOf({ newSha256: sha(old) })],
  ['with a copy beyond the old one', patchOf({ rows: [{ copy: old.length, bytes: 1 }] })],
  ['with an empty copy', patchOf({ rows: [{ copy: 0, bytes: 0 }, ...rows] })],
  ['with a literal that is also a copy', patchOf({ rows: [{ data: '', copy: 0 }, ...rows] })],
  ['with loose base64', patchOf({ rows: [{ data: 'QUI' }, ...rows] })],
  ['that makes too little', patchOf({ rows: rows.slice(1) })],
  ['that makes too much', patchOf({ rows: [...rows, ...rows] })],
  ['with too many rows', patchOf({ rows: Array(200_001).fill({ data: '' }) })],
  ['that is no recipe', Buffer.from('nothing')],
])('a patch %s is passed over for the next one', async (_, bad) => {
  const { installer, files } = offer([bad, patchOf()]);
  const { updater, root, names } = downloader(files);
  mkdirSync(root);
  // Here the base lies in the download folder under its own hash, so it is found although no
  // source paths are given.
  writeFileSync(join(root, `${sha(old)}.exe`), old);
  const { file } = await updater.start(installer);
  expect(sha(readFileSync(file))).toBe(sha(fresh));
  expect(names()).toContain('update-differential-fallback');
  expect(names()).toContain('update-differential');
});

test('without a sound base the whole installer comes', async () => {
  const { installer, files } = offer([patchOf()]);
  const { updater, root, requests, names } = downloader(files);
  mkdirSync(root);
  writeFileSync(join(root, `${sha(old)}.exe`), old);
  // The name still promises the right hash but the file is one byte short. The patch must not even
  // be requested, as there is nothing to apply it to.
  truncateSync(join(root, `${sha(old)}.exe`), old.length - 1);
  await updater.start(installer);
  expect(requests.map(({ path }) => path)).toEqual([PATH]);
  expect(names()).toEqual(['update-progress', 'update-ready']);
});

test('a pause stops everything, reports no fallback, and loses nothing', async () => {
  const { installer, files } = offer([patchOf()]);
  const patch = Object.keys(files).find((path) => path.endsWith('.vspd'))!;
  // Serving the patch in small pieces makes progress events arrive before it is complete, which
  // gives the handler below a moment to pause with a .part file on disk.
  files[patch]!.piece = 5000;
  const { updater, root, names, heard } = downloader(files);
  mkdirSync(root);
  writeFileSync(join(root, `${sha(old)}.exe`), old);
  heard.onEvent = ({ type }) => void (type === 'update-progress' && updater.pause());
  await expect(updater.start(installer)).rejects.toThrow('Paused');
  // Without this reset the second start would pause itself again at its first progress event.
  heard.onEvent = () => {};
  expect(names()).not.toContain('update-differential-fallback');
  expect(readdirSync(root).some((name) => name.endsWith('.vspd.part'))).toBe(true);
  expect(sha(readFileSync((await updater.start(installer)).file))).toBe(sha(fresh));
});

/**
 * Sets up an update from 0.7.4 to 0.8.0, with the change merged into the channel before init()
 * reads it. Each restart() makes a new update function over the same versions, updater and folder,
 * so whatever it knows of earlier attempts must come from those.
 */
async function gate({ version = '0.7.4', change = {}, testing = false } = {}) {
  const { files } = offer();
  const folder = temporaryFolder();
  const publish = (extra: object): void => {
    files['/pc/channel.json'] = { bytes: signed({ ...release('0.8.0', fresh), ...extra }) };
  };
  publish(change);
  const { updater } = downloader(files, join(folder, 'updates'));
  const root = join(folder, 'channel');
  const { fetch } = serve(files);
  const versions = new VersionService({ origin: ORIGIN, version, publicKey, feed: '/pc/channel.json', root, fetch });
  await versions.init();
  const install = vi.fn(async (_file: string) => {});
  const restart = () => automaticClientUpdate({ versions, updater, version, testing, install });
  return { prepare: restart(), restart, install, files, publish, updater };
}

test('every update is installed once, however often play is pressed', async () => {
  const { prepare, install } = await gate();
  // Both calls run at the same time and must share one installation. False means that play doesn't
  // go on in this version.
  expect(await Promise.all([prepare(), prepare()])).toEqual([false, false]);
  expect(install).toHaveBeenCalledTimes(1);
  expect(sha(readFileSync(install.mock.lastCall![0]))).toBe(sha(fresh));
});

test.each([
  ['maintenance', { change: { maintenance: true } }, 'Maintenance'],
  ['a check of itself', { testing: true }, 'Installer execution disabled in diagnostics'],
])('%s installs nothing', async (_, options, reason) => {
  const { prepare, install } = await gate(options);
  await expect(prepare()).rejects.toThrow(reason);
  expect(install).not.toHaveBeenCalled();
});

test('offline play follows the last channel, without an update', async () => {
  const { prepare, install, files } = await gate();
  // init() has already accepted the channel, so a later check fails to fetch and reports offline
  // with that channel still in force.
  delete files['/pc/channel.json'];
  expect(await prepare()).toBe(true);
  expect(install).not.toHaveBeenCalled();
});

test('an installer that changed nothing is started once more by itself, as it may have been cut short', async () => {
  const { prepare, restart, install, updater } = await gate();
  await prepare();
  // The first restart installs again and returns false. The second finds two attempts without a
  // change and lets the old version play, so the install count stops at two.
  expect([await restart()(), await restart()()]).toEqual([false, true]);
  expect(install).toHaveBeenCalledTimes(2);
  const { installer } = offer();
  // 90,000,000 ms is 25 hours ahead, by which time the failure no longer counts against this
  // installer.
  expect(await updater.hasFailed(installer, Date.now() + 90_000_000)).toBe(false);

  // With the minimum at 0.8.0, version 0.7.4 may not play, so the third start can't return true as
  // above. It throws once to tell the player, and pressing play again in that same start installs
  // a third time.
  const mandatory = await gate({ change: { minimum: '0.8.0' } });
  await mandatory.prepare();
  await mandatory.restart()();
  const again = mandatory.restart();
  await expect(again()).rejects.toThrow('Installer changed nothing');
  expect(await again()).toBe(false);
  expect(mandatory.install).toHaveBeenCalledTimes(3);
});

test('an installer that could not be started may be tried at once', async () => {
  const { prepare, install } = await gate();
  // Only the first call fails. An installer that never ran must not count as one that changed
  // nothing, so the next press tries again with the file still in place.
  install.mockRejectedValueOnce(new Error('EACCES'));
  await expect(prepare()).rejects.toThrow('EACCES');
  expect(await prepare()).toBe(false);
  expect(existsSync(install.mock.lastCall![0])).toBe(true);
});
