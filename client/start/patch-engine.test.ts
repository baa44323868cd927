/*
 * Runs the patch engine against an in-memory origin and an in-memory cache store, with no network
 * or browser. The publisher signs its channel with a key pair made for this run, and the engines
 * get the matching public key. Both stores are replaced before each test, but within a test they
 * outlive the engines, so a second engine over the same stores behaves like a worker that has
 * restarted. The tests then damage, remove or replace bodies by hand and check what the engine
 * still answers.
 */
import { createHash, generateKeyPairSync, sign } from 'node:crypto';
import { beforeEach, expect, test } from 'vitest';
import { GamePatchEngine, type PatchProgress } from './patch-engine.ts';
import { GamePatchOperations } from './patch-operations.ts';

const ORIGIN = 'http://localhost';
const keys = generateKeyPairSync('ec', { namedCurve: 'P-256' });
const publicKey = keys.publicKey.export({ type: 'spki', format: 'der' }).toString('base64');
const sha256 = (text: string): string => createHash('sha256').update(text).digest('hex');

/** The platform's cache store, kept in memory; it can be told to refuse. */
class Caches {
  readonly stores = new Map<string, Map<string, Response>>();
  refuses = false;
  async open(name: string): Promise<Cache> {
    if (this.refuses) throw new Error('No storage');
    const store = this.stores.get(name) ?? new Map<string, Response>();
    this.stores.set(name, store);
    return {
      // A response body can be read only once, so a copy goes out and the stored reply stays
      // readable for the next match.
      match: async (key: string) => store.get(key)?.clone(),
      put: async (key: string, reply: Response) => void store.set(key, reply),
      delete: async (key: string) => store.delete(key),
    } as unknown as Cache;
  }
}

/** An origin that publishes revisions, and counts what is asked of it. */
class Publisher {
  /**
   * Bodies by path, without a query. Publishing again adds to them, so objects of earlier
   * revisions stay available until a test removes them.
   */
  readonly bodies = new Map<string, string>();
  readonly asked: string[] = [];
  sequence = 1;

  publish(
    files: Record<string, string>,
    { expiresIn = 60_000, signer = keys.privateKey, required = true, list = '' } = {},
  ): void {
    const entries = Object.entries(files).map(([path, text]) => {
      const digest = sha256(text);
      // The object address is the digest plus the extension, so two scripts with the same text
      // share one entry.
      this.bodies.set(`/game/objects/${digest}${path.slice(path.lastIndexOf('.'))}`, text);
      return { path, sha256: digest, bytes: Buffer.byteLength(text), required };
    });
    const text = JSON.stringify({ files: entries });
    // The engine compares the size in UTF-8 bytes. `text.length` equals it only while the manifest
    // is plain ASCII, which holds for the paths used here.
    const manifest = { url: list || `/game/manifests/${sha256(text)}.json`, sha256: sha256(text), bytes: text.length };
    this.bodies.set(manifest.url, text);
    const record = {
      version: `v${this.sequence}`,
      sequence: this.sequence,
      expiresAt: Date.now() + expiresIn,
      notes: ['ใหม่'],
      manifest,
    };
    const payload = Buffer.from(JSON.stringify(record));
    // Node would give a DER signature by default, while Web Crypto verifies the plain pair of
    // numbers that this encoding produces.
    const signature = sign('sha256', payload, { key: signer, dsaEncoding: 'ieee-p1363' });
    const envelope = { payload: payload.toString('base64'), signature: signature.toString('base64') };
    this.bodies.set('/game/channel.json', JSON.stringify(envelope));
  }

  readonly fetch = (async (address: string) => {
    // The query is dropped, so an address with `sha256` or `verified_sha256` gets the same body as
    // one without.
    const { pathname } = new URL(address);
    // Noted before the lookup, so requests that end in 404 count as well.
    this.asked.push(pathname);
    const body = this.bodies.get(pathname);
    return body === undefined ? new Response('', { status: 404 }) : new Response(body);
  }) as unknown as typeof fetch;

  objectsAsked(): number {
    return this.asked.filter((path) => path.startsWith('/game/objects/')).length;
  }
}

let caches: Caches;
let publisher: Publisher;
/**
 * Reads `caches` and `publisher` when called, so it must run inside a test, after they have been
 * set up.
 */
const newEngine = (report?: (progress: PatchProgress) => void): GamePatchEngine =>
  new GamePatchEngine({
    origin: ORIGIN,
    key: publicKey,
    caches: caches as unknown as CacheStorage,
    fetch: publisher.fetch,
    ...(report && { report }),
  });
const read = async (engine: GamePatchEngine, path: string, init?: RequestInit): Promise<string | undefined> =>
  (await engine.serve(new Request(ORIGIN + path, init)))?.text();

beforeEach(() => {
  caches = new Caches();
  publisher = new Publisher();
});

test('a revision becomes active whole, outlives the worker, and serves only what it lists', async () => {
  publisher.publish({ '/a.js': 'let a', '/copy.js': 'let a', '/b.css': 'b{}' });
  const progress: PatchProgress[] = [];
  const engine = newEngine((record) => progress.push(record));
  await engine.init();
  // Three paths but two files: `/a.js` and `/copy.js` have the same text and therefore one digest.
  expect(await engine.check()).toMatchObject({ active: undefined, latest: 'v1', changed: true, files: 2, missing: 2 });
  expect(await engine.apply()).toEqual({ active: 'v1', latest: 'v1', ready: true, busy: false });
  // 'let a' has 5 bytes and 'b{}' has 3, which makes 8; the shared text counts once.
  expect(progress.at(-1)).toEqual({ completed: 2, total: 2, bytes: 8, totalBytes: 8 });
  expect(publisher.objectsAsked()).toBe(2);

  const restarted = newEngine();
  expect(await restarted.init()).toMatchObject({ active: 'v1', ready: true });
  expect(await read(restarted, '/copy.js?v=9')).toBe('let a');
  expect(await restarted.check()).toMatchObject({ changed: false, missing: 0 });
  // In order: a path outside the list, a digest other than the listed one, a method other than
  // GET, a range, and an unlisted path that has a digest but isn't artwork.
  const notAnswered: [string, RequestInit?][] = [
    ['/other.js'],
    [`/a.js?sha256=${'0'.repeat(64)}`],
    ['/a.js', { method: 'POST' }],
    ['/a.js', { headers: { range: 'bytes=0-1' } }],
    [`/assets/x.js?sha256=${'0'.repeat(64)}`],
  ];
  for (const [path, init] of notAnswered) expect(await read(restarted, path, init), path).toBeUndefined();
  // An explicit `undefined` isn't the same as leaving the argument out: it means a page without a
  // revision, so the active one must not step in.
  expect(await restarted.serve(new Request(`${ORIGIN}/a.js`), undefined)).toBeUndefined();
});

test('a damaged object is fetched again, and never served when the origin has no sound copy', async () => {
  publisher.publish({ '/a.js': 'let a' });
  const first = newEngine();
  await first.check();
  await first.apply();
  const objects = caches.stores.get('vsp-game-patch-objects-v1')!;
  const key = first.keyFor(sha256('let a'));

  // The damaged text has the same length as the sound one, so only the digest can tell them apart.
  objects.set(key, new Response('let x'));
  // The first engine already counts this digest as verified and would not hash the entry again; a
  // new one starts without that memory.
  const second = newEngine();
  await second.init();
  expect(await read(second, '/a.js')).toBe('let a');

  objects.set(key, new Response('let x'));
  publisher.bodies.set(`/game/objects/${sha256('let a')}.js`, 'let y');
  const third = newEngine();
  await third.init();
  expect((await third.serve(new Request(`${ORIGIN}/a.js`)))?.status).toBe(503);
});

test('refuses channels that are older, expired, forged or that lead off the site', async () => {
  publisher.sequence = 5;
  publisher.publish({ '/a.js': 'let a' });
  const engine = newEngine();
  await engine.check();
  await engine.apply();

  publisher.sequence = 4;
  publisher.publish({ '/a.js': 'let old' });
  await expect(engine.check()).rejects.toThrow('Patch downgrade rejected');
  // The highest sequence seen must come back from storage, or a restart would let number 4 in
  // after number 5.
  const restarted = newEngine();
  await restarted.init();
  await expect(restarted.check()).rejects.toThrow('Patch downgrade rejected');

  publisher.sequence = 6;
  publisher.publish({ '/a.js': 'let b' }, { expiresIn: -1 });
  await expect(engine.check()).rejects.toThrow('Patch channel expired');

  const stranger = generateKeyPairSync('ec', { namedCurve: 'P-256' }).privateKey;
  publisher.publish({ '/a.js': 'let b' }, { signer: stranger });
  await expect(engine.check()).rejects.toThrow('signature');

  for (const path of ['//evil.test/a.js', '@evil.test/a.js', '/a/../b.js', '/page.html']) {
    publisher.publish({ [path]: 'let b' });
    await expect(engine.check(), path).rejects.toThrow('Patch manifest invalid');
  }
  // '.evil.test/list.json' would turn the host into 'localhost.evil.test', so the manifest address
  // needs the same strictness as the file paths.
  for (const list of ['//evil.test/list.json', '@evil.test/list.json', '.evil.test/list.json']) {
    publisher.publish({ '/a.js': 'let b' }, { list });
    await expect(engine.check(), list).rejects.toThrow('Patch channel invalid');
  }
  // The refused checks have left the active revision as it was.
  expect(await read(engine, '/a.js')).toBe('let a');
});

test('a download that fails or expires leaves the old revision active', async () => {
  publisher.publish({ '/a.js': 'let a' });
  const engine = newEngine();
  await engine.check();
  await engine.apply();

  publisher.sequence = 2;
  publisher.publish({ '/a.js': 'let b', '/c.js': 'let c' });
  await engine.check();
  // A 404 isn't retried, so the download fails without waiting.
  publisher.bodies.delete(`/game/objects/${sha256('let c')}.js`);
  await expect(engine.apply()).rejects.toThrow('Patch download HTTP 404');
  expect(engine.status()).toMatchObject({ active: 'v1', busy: false });

  // Published with sequence 2 once more: an equal number is accepted, only a lower one is refused.
  publisher.publish({ '/a.js': 'let b' });
  await engine.check();
  // The callback runs after the download but before the active record is written, so its failure
  // must keep v1 in place.
  await expect(engine.apply(() => Promise.reject(new Error('No pins')))).rejects.toThrow('No pins');
  expect(await read(engine, '/a.js')).toBe('let a');
});

test('artwork outside the list is served by the digest it is asked for', async () => {
  publisher.publish({ '/a.js': 'let a' });
  publisher.bodies.set('/assets/cat.png', 'cat');
  const engine = newEngine();
  await engine.check();
  await engine.apply();
  expect(await read(engine, `/assets/cat.png?sha256=${sha256('cat')}`)).toBe('cat');
  // The second read can only come from the cache now.
  publisher.bodies.delete('/assets/cat.png');
  expect(await read(engine, `/assets/cat.png?sha256=${sha256('cat')}`)).toBe('cat');
  // The artwork's own address has newer content, so the engine must turn to the object address for
  // the digest asked for.
  publisher.bodies.set('/assets/fox.png', 'fox drawn anew');
  publisher.bodies.set(`/game/objects/${sha256('fox')}.png`, 'fox');
  expect(await read(engine, `/assets/fox.png?sha256=${sha256('fox')}`)).toBe('fox');
  // The content is wrong here and no object exists under the digest, so both sources fail.
  publisher.bodies.set('/assets/dog.png', 'wolf');
  expect((await engine.serve(new Request(`${ORIGIN}/assets/dog.png?sha256=${sha256('dog')}`)))?.status).toBe(503);
});

test('two windows share one check and one download, each with its own progress', async () => {
  publisher.publish({ '/a.js': 'let a', '/b.js': 'let b' });
  // The callback names the variable it helps to initialise. That works because progress is
  // reported only later, during `apply`.
  const operations: GamePatchOperations = new GamePatchOperations(newEngine((record) => operations.report(record)));
  const [first, second] = await Promise.all([operations.check(), operations.check()]);
  expect(first).toBe(second);
  const seen: number[][] = [[], []];
  const late = Promise.all(seen.map((list) => operations.apply(({ completed }) => list.push(completed))));
  // Asked for while the download runs, when the engine's own `check` would throw. The result
  // `changed: false` shows that it ran after the activation.
  const checked = operations.check();
  await late;
  expect(seen).toEqual([
    [1, 2],
    [1, 2],
  ]);
  expect(publisher.objectsAsked()).toBe(2);
  expect(await checked).toMatchObject({ changed: false });
});
