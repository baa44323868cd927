/*
 * Exercises the artwork cache, the private scheme, the bundle and the content packs together,
 * against served files and real temporary folders. Most tests go through `open`, which starts a
 * cache and returns helpers that ask it the way the page does, along with the requests and events
 * recorded on the way. The tests then compare three things: the bytes that came back, what the
 * network was asked for, and what is left on disk. Random contents make each digest differ from
 * run to run, so addresses are derived from the bytes.
 */
import { randomBytes } from 'node:crypto';
import { chmodSync, mkdirSync, readdirSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { deflateRawSync } from 'node:zlib';
import { expect, test, vi } from 'vitest';
import { ORIGIN, serve, temporaryFolder, type Served } from '../../testing.ts';
import { artworkAddress, artworkScheme } from './artwork-scheme.ts';
import { AssetCache } from './asset-cache.ts';
import { BundledArtwork } from './bundled-artwork.ts';
import { ContentPacks, validateManifest, type PackManifest } from './content-packs.ts';
import { sha } from '../kit/digest.ts';
import type { LauncherEvent } from '../kit/events.ts';

/**
 * The sizes matter below: together the two files take 5000 bytes, more than the limit of 4000 in
 * the test about making room.
 */
const cat = randomBytes(3000);
const dog = randomBytes(2000);
const address = (path: string, bytes: Uint8Array): string => `${ORIGIN}${path}?sha256=${sha(bytes)}`;
const CAT = address('/assets/cat.png', cat);
const DOG = address('/assets/dog.png', dog);

/**
 * Passing the `root` of an earlier cache imitates the next start of the program on the same
 * folder.
 */
async function open(files: Record<string, Served>, options: { root?: string; maxBytes?: number } = {}) {
  const { fetch, requests } = serve(files);
  const events: LauncherEvent[] = [];
  const root = options.root ?? join(temporaryFolder(), 'cache');
  const report = (event: LauncherEvent): void => void events.push(event);
  const cache = new AssetCache({ ...options, root, origin: ORIGIN, fetch, report });
  await cache.init();
  // Takes a private address as it is, so that a test can also send a malformed one; `get` below
  // encodes an ordinary address first.
  const ask = (url: string, headers = {}) =>
    artworkScheme(cache)({ url, method: 'GET', headers: new Headers(headers) });
  const get = async (url: string, headers = {}) => {
    const reply = await ask(artworkAddress(url), headers);
    return { status: reply.status, headers: reply.headers, bytes: Buffer.from(await reply.arrayBuffer()) };
  };
  return { cache, ask, get, requests, events, root, fetch };
}

const animals = (): Record<string, Served> => ({
  '/assets/cat.png': { bytes: cat },
  '/assets/dog.png': { bytes: dog },
});

test('a picture is fetched once, for everybody who asks and for the next start', async () => {
  const { get, requests, cache, root } = await open(animals());
  // Both requests begin before either has an answer, so the second has to join the first one's
  // download.
  const [first, second] = await Promise.all([get(CAT), get(CAT)]);
  expect([first.bytes, second.bytes]).toEqual([cat, cat]);
  expect(first.headers.get('access-control-allow-origin')).toBe(ORIGIN);
  // The same picture at a second address is fetched again, as entries belong to addresses. Its
  // object is named by digest and stored once, hence two network files but 3000 cached bytes.
  await get(CAT.replace('?', '?v=2&'));
  expect(readdirSync(join(root, 'objects'))).toEqual([sha(cat)]);
  expect(cache.snapshot()).toMatchObject({ cacheBytes: cat.length, networkFiles: 2 });

  // This cache is given no files to serve, so the picture can only come from the folder.
  const later = await open({}, { root });
  expect((await later.get(CAT)).bytes).toEqual(cat);
  expect([requests.length, later.requests.length]).toEqual([2, 0]);
});

test('wrong bytes reach nobody, and a damaged file is fetched again', async () => {
  // The dog's address answers with the cat's bytes, whose digest isn't the one in the address.
  const { get, events, root, cache } = await open({ ...animals(), '/assets/dog.png': { bytes: cat } });
  expect(await get(DOG)).toMatchObject({ status: 502 });
  expect(events).toEqual([{ type: 'asset-error', reason: 'checksum' }]);
  await get(CAT);
  const object = join(root, 'objects', sha(cat));
  // The file keeps its name but now holds other bytes. The read counts it as corrupt, and the new
  // download replaces it without counting its 3000 bytes twice.
  writeFileSync(object, dog);
  expect((await get(CAT)).bytes).toEqual(cat);
  expect(cache.snapshot()).toMatchObject({ corruptFiles: 1, cacheBytes: cat.length });

  // A link isn't accepted as a cached file, and its target stays unchanged.
  rmSync(object);
  const outside = join(root, 'outside');
  writeFileSync(outside, 'mine');
  symlinkSync(outside, object);
  expect((await get(CAT)).bytes).toEqual(cat);
  expect(readdirSync(root)).toContain('outside');
});

test('what may not be kept, and parts of a file, pass through', async () => {
  // The capital letter checks that the header is compared without regard to case.
  const kept: Record<string, Served> = { '/assets/cat.png': { bytes: cat, headers: { 'Cache-Control': 'Private' } } };
  const { get, root } = await open(kept);
  expect((await get(CAT)).headers.get('cache-control')).toBe('Private');
  // A request for a part goes straight to the site, so the status is 206 and the bytes start at
  // 1000.
  expect(await get(CAT, { Range: 'bytes=1000-' })).toMatchObject({ status: 206, bytes: cat.subarray(1000) });
  expect(await get(`${ORIGIN}/assets/none.png?sha256=${sha(cat)}`)).toMatchObject({ status: 404 });
  expect(readdirSync(join(root, 'objects'))).toEqual([]);
});

test('the scheme serves nothing but verified artwork', async () => {
  const { ask } = await open(animals());
  // In turn: another host, an address without a digest, an address that isn't artwork, and text
  // that doesn't decode to an address.
  const refused = [
    artworkAddress(CAT).replace('cache', 'other'),
    artworkAddress(`${ORIGIN}/assets/cat.png`),
    artworkAddress(`${ORIGIN}/api/me`),
    'vsp-asset://cache/%%%',
  ];
  for (const url of refused) expect((await ask(url)).status).toBe(404);
});

test('the least used files make room, and what never fits is only served', async () => {
  // Only the date is faked; real timers and file access go on, so the downloads can finish.
  vi.useFakeTimers({ toFake: ['Date'] });
  const { get, root } = await open(animals(), { maxBytes: 4000 });
  await get(CAT);
  vi.advanceTimersByTime(1000);
  // 3000 bytes are held and 2000 come in, which is over 4000, so the older file has to go.
  await get(DOG);
  vi.useRealTimers();
  expect(readdirSync(join(root, 'objects'))).toEqual([sha(dog)]);
  // 3000 bytes can't fit into 100 whatever is deleted, so the picture is served from memory and
  // not written.
  const small = await open(animals(), { maxBytes: 100 });
  expect((await small.get(CAT)).bytes).toEqual(cat);
  expect(readdirSync(join(small.root, 'objects'))).toEqual([]);
});

test('a disk that takes nothing costs only the cache', async () => {
  const { get, events, root } = await open(animals());
  rmSync(join(root, 'objects'), { recursive: true });
  // A file where the folder should be makes each write into it fail, while the download itself
  // succeeds.
  writeFileSync(join(root, 'objects'), 'in the way');
  chmodSync(join(root, 'objects'), 0o400);
  expect((await get(CAT)).bytes).toEqual(cat);
  // The failed write is reported first; the statistics follow as after any other download.
  expect(events.map(({ type }) => type)).toEqual(['cache-unavailable', 'cache']);
});

test('clearing outlives a download that began before', async () => {
  const files: Record<string, Served> = { '/assets/cat.png': { bytes: cat, piece: 10 } };
  const { get, cache, root, requests } = await open(files);
  const running = get(CAT);
  // Once the request is out, the download has already noted the generation that `clear` is about
  // to raise.
  await vi.waitUntil(() => requests.length);
  await cache.clear();
  expect((await running).bytes).toEqual(cat);
  // The page got its picture, but the write was dropped because its generation had passed.
  expect(readdirSync(join(root, 'objects'))).toEqual([]);
});

test('artwork that came with the program is read from its bundle, or refused whole', async () => {
  const folder = temporaryFolder();
  const [file, index] = [join(folder, 'artwork.bin'), join(folder, 'index.json')];
  const packed = deflateRawSync(cat);
  // Seven bytes in front give the picture an offset other than zero, so a reader that ignored the
  // offset would fail.
  writeFileSync(file, Buffer.concat([Buffer.alloc(7), packed]));
  const list = (change: object): void => {
    const asset = { url: CAT, offset: 7, length: packed.length, size: cat.length, ...change };
    writeFileSync(index, JSON.stringify({ schema: 1, origin: ORIGIN, assets: [asset] }));
  };
  list({});
  const bundled = await new BundledArtwork({ file, index, origin: ORIGIN }).init();
  const { fetch, requests } = serve({});
  const cache = new AssetCache({ root: join(folder, 'cache'), origin: ORIGIN, fetch, bundled });
  await cache.init();
  const reply = await cache.handle(new Request(CAT));
  expect(Buffer.from(await reply.arrayBuffer())).toEqual(cat);
  expect(requests).toEqual([]);
  // One byte more than the file holds: the range is refused at init, before any picture is read.
  list({ length: packed.length + 1 });
  await expect(new BundledArtwork({ file, index, origin: ORIGIN }).init()).rejects.toThrow(
    'Invalid bundled image range',
  );
});

/**
 * One address is complete and the other relative, as a manifest may hold both. `change` overwrites
 * fields of the single pack.
 */
const manifest = (change: object = {}): PackManifest => {
  const assets = [
    { url: CAT, size: cat.length },
    { url: DOG.slice(ORIGIN.length), size: dog.length },
  ];
  return { schema: 1, origin: ORIGIN, packs: [{ id: 'core', name: 'ไฟล์พื้นฐาน', assets, ...change }] };
};

// The name has one character more than the 80 allowed. In the last case, resolving `..` turns the
// address into `/a.png`, outside the assets folder.
test.each([
  ['an odd id', { id: 'Core1' }, 'Invalid pack'],
  ['no id', { id: undefined }, 'Invalid pack'],
  ['a long name', { name: 'x'.repeat(81) }, 'Invalid pack'],
  ['a picture without a digest', { assets: [{ url: '/assets/a.png', size: 1 }] }, 'Invalid pack asset'],
  ['an empty picture', { assets: [{ url: CAT, size: 0 }] }, 'Invalid pack asset'],
  ['a way out', { assets: [{ url: `/assets/../a.png?sha256=${sha(cat)}`, size: 1 }] }, 'Invalid pack asset'],
])('a pack with %s is refused', (_, change, reason) => {
  expect(() => validateManifest(manifest(change), ORIGIN)).toThrow(reason);
});

test('a pack stops on request and goes on from there, no faster than it may', async () => {
  const files = animals();
  files['/assets/dog.png']!.piece = 500;
  const { cache, fetch, requests, get } = await open(files);
  const events: LauncherEvent[] = [];
  const report = (event: LauncherEvent): void => void events.push(event);
  // At 20,000 bytes a second the cat's 3000 bytes should take 150 ms; the check below allows a
  // little less.
  const packs = new ContentPacks({ cache, fetch, manifest: manifest(), report, bytesPerSecond: 20_000 });
  const began = Date.now();
  packs.start('core');
  expect(() => packs.start('core')).toThrow('A download is already running');
  await vi.waitUntil(() => events.length === 1);
  expect(Date.now() - began).toBeGreaterThan(130);
  // The cat's partial file is gone by the time its progress is reported, so a file found here is
  // the dog's.
  await vi.waitUntil(() => readdirSync(join(cache.root, 'downloads')).length);
  await packs.pause();
  expect(events.at(-1)).toEqual({ type: 'pack-paused', id: 'core', finished: 1, total: 2 });
  const began2 = requests.length;
  packs.start('core');
  await packs.active;
  expect(events.at(-1)).toEqual({ type: 'pack-complete', id: 'core', finished: 2, total: 2 });
  // The cat is found in the cache and counts as finished without a request; the dog continues from
  // its partial file.
  expect(requests.slice(began2).map(({ path }) => path)).toEqual(['/assets/dog.png']);
  expect(requests.at(-1)!.range).toMatch(/^bytes=\d+-$/);
  expect((await get(DOG)).bytes).toEqual(dog);
  expect(readdirSync(join(cache.root, 'downloads'))).toEqual([]);
});

test('nothing is written through a link in the place of a folder or of a partial file', async () => {
  const folder = temporaryFolder();
  symlinkSync(temporaryFolder(), join(folder, 'objects'));
  await expect(open(animals(), { root: folder })).rejects.toThrow('Refusing linked/reparse path');
  const { cache, fetch } = await open(animals());
  mkdirSync(join(cache.root, 'downloads'));
  symlinkSync('/etc/passwd', join(cache.root, 'downloads', `${sha(cat)}.part`));
  // `download` is called directly, because a run begun with `start` turns the error into an event
  // without its text.
  const packs = new ContentPacks({ cache, fetch, manifest: manifest() });
  const item = { url: CAT, size: cat.length };
  await expect(packs.download(item, new AbortController().signal)).rejects.toThrow('Invalid partial file');
});
