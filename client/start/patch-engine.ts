/*
 * Keeps a signed revision of the client's code in cache storage and answers requests from it.
 * `init` comes first, since it restores the active revision and the highest sequence seen. `check`
 * then verifies the published channel and manifest and leaves them as the candidate, which `apply`
 * needs: it stores the required files under their digests and writes the active record last.
 * `serve` finds a path in the active or a pinned revision and gets the file from cache or server
 * through `object`, the same method that `apply` downloads with. Records and files lie in two
 * separate caches, and both outlive the worker.
 */
import {
  PATCH_MANIFEST_LIMIT,
  decodePatchChannel,
  extensionOf,
  isDigest,
  mediaTypeOf,
  patchBytes,
  patchHash,
  validatePatchManifest,
  type PatchChannel,
  type PatchFile,
  type PatchManifest,
} from './patch-format.ts';

/** One published state of the client's code, with the signed texts that prove it. */
export interface Revision {
  channel: PatchChannel;
  manifest: PatchManifest;
  /**
   * Kept word for word, because the signature is checked again whenever the record is loaded from
   * storage.
   */
  envelope: string;
  /**
   * The manifest exactly as received. Its digest covers these bytes, so JSON written anew from
   * `manifest` might not match.
   */
  text: string;
  filesByPath: ReadonlyMap<string, PatchFile>;
}

export interface PatchStatus {
  active: string | undefined;
  /**
   * Version of the candidate, so undefined until a check has succeeded in this worker.
   */
  latest: string | undefined;
  ready: boolean;
  busy: boolean;
}

export interface PatchCheck extends PatchStatus {
  /**
   * Compares manifest digests, not versions: a newer channel with the same manifest counts as
   * unchanged.
   */
  changed: boolean;
  files: number;
  /**
   * Digests without a cache entry. Entries that exist aren't hashed by the check, so a damaged one
   * isn't counted here.
   */
  missing: number;
  bytesNeeded: number;
  notes: string[];
}

/**
 * Files already in the cache count too, with their size from the manifest, so `bytes` isn't the
 * amount downloaded.
 */
export interface PatchProgress {
  completed: number;
  total: number;
  bytes: number;
  totalBytes: number;
}

export interface PatchEngineOptions {
  /**
   * Without a slash at the end: paths that start with one are appended to it, and it is compared
   * with `url.origin`.
   */
  origin: string;
  key: string;
  caches: CacheStorage;
  fetch: typeof fetch;
  crypto?: Crypto;
  report?: (progress: PatchProgress) => void;
}

/** Header of replies for files that the server no longer has. */
export const GONE = 'X-Game-File-Gone';

const META_CACHE = 'vsp-game-patch-meta-v1';
const OBJECT_CACHE = 'vsp-game-patch-objects-v1';
const CHANNEL_LIMIT = 65_536;
const ARTWORK_LIMIT = 64 * 1024 * 1024;
/**
 * Where it is the limit of an `AbortSignal.timeout`, it covers all attempts and waits together,
 * not each one.
 */
const REQUEST_MS = 45_000;
const CHECK_LANES = 8;
const APPLY_LANES = 4;

/**
 * Percent signs aren't allowed, so '/assets/a%20b.png' doesn't match while '/assets/a-b.png' does.
 */
const ARTWORK_PATH = /^\/assets\/[\w/.-]+\.(png|jpe?g|webp|gif|ttf|woff2?|ogg|mp3|wav)$/i;
/**
 * Files of these kinds are loaded from their object address only, even if they lie under
 * '/assets/'.
 */
const CODE_PATH = /\.(m?js|css|json)$/i;

/**
 * Serves the page from verified code: it downloads a signed revision, activates it with a single write, and then
 * answers requests with files whose digests were checked.
 */
export class GamePatchEngine {
  readonly origin: string;
  readonly key: string;
  readonly caches: CacheStorage;
  readonly fetch: typeof fetch;
  readonly crypto: Crypto;
  readonly report: (progress: PatchProgress) => void;

  active: Revision | undefined;
  /**
   * Stays set when `apply` fails or is paused, so it can be applied again without another check.
   */
  candidate: Revision | undefined;
  busy = false;
  controller: AbortController | undefined;
  /**
   * Highest sequence accepted so far, applied or not. Channels below it are refused.
   */
  seenSequence = 0;
  /**
   * Digests whose cache entry was checked or written by this worker; `object` doesn't hash those
   * again. The set starts empty, so a new worker checks each entry once more.
   */
  readonly verified = new Set<string>();
  /**
   * Decoded revisions by manifest digest, so a page that stays on an older one doesn't need it
   * decoded for each request.
   */
  readonly revisions = new Map<string, Revision>();

  constructor({ origin, key, caches, fetch, crypto = globalThis.crypto, report = () => {} }: PatchEngineOptions) {
    this.origin = origin;
    this.key = key;
    this.caches = caches;
    this.fetch = fetch;
    this.crypto = crypto;
    this.report = report;
  }

  keyFor(hash: string): string {
    return `${this.origin}/__vsp_patch__/objects/${hash}`;
  }

  /** Loads the state of an earlier worker. An expired revision can still be used; only new ones must be recent. */
  async init(): Promise<PatchStatus> {
    // Outside the `try` blocks on purpose: if storage can't be opened, `init` fails here, whereas
    // below the error would be swallowed and look like a missing record.
    await this.caches.open(META_CACHE);
    try {
      const record = (await this.readMeta('active')) as { envelope: string; text: string } | undefined;
      if (record) {
        this.active = await this.decode(record.envelope, record.text);
        this.revisions.set(this.active.channel.manifest.sha256, this.active);
        this.seenSequence = this.active.channel.sequence;
      }
    } catch {
      this.active = undefined;
    }
    try {
      const seen = await this.readMetaText('seen');
      // The record can be ahead of the active revision, when a newer channel was checked but not
      // applied. With 5 active and 6 seen, 5 is now refused.
      if (seen) this.seenSequence = Math.max(this.seenSequence, (await this.decodeChannel(seen)).sequence);
    } catch {
      // Ignore a stored record that can't be verified.
    }
    return this.status();
  }

  status(): PatchStatus {
    return {
      active: this.active?.channel.version,
      latest: this.candidate?.channel.version,
      ready: Boolean(this.active),
      busy: this.busy,
    };
  }

  async check(): Promise<PatchCheck> {
    if (this.busy) throw new Error('Patch operation is running');
    const body = await this.download(`${this.origin}/game/channel.json`, CHANNEL_LIMIT, undefined, 8000, 2);
    const envelope = new TextDecoder().decode(body);
    const channel = await this.decodeChannel(envelope);
    if (channel.expired) throw new Error('Patch channel expired');
    // Refused before the manifest is downloaded for nothing.
    this.refuseOlder(channel);

    const { url, sha256 } = channel.manifest;
    const known = [this.active, this.candidate].find((revision) => revision?.channel.manifest.sha256 === sha256);
    // A known manifest isn't loaded again, but the new channel and envelope replace the old ones,
    // so a later expiry takes effect.
    const found = known ? { ...known, channel, envelope } : await this.decode(envelope, await this.manifestAt(url));
    // Asked again because another check may have accepted a higher sequence during the wait for
    // the manifest. Nothing is awaited from here until `seenSequence` is set, so no other check
    // can come between.
    this.refuseOlder(channel);
    // Without storage the record is kept in memory until the worker ends.
    const written = this.writeMeta('seen', envelope).catch(() => {});
    this.seenSequence = channel.sequence;
    this.candidate = found;

    const files = requiredFiles(found);
    const objects = await this.caches.open(OBJECT_CACHE);
    let missing = 0;
    let bytesNeeded = 0;
    await inLanes(files, CHECK_LANES, async (file) => {
      const entry = await objects.match(this.keyFor(file.sha256));
      // Only the presence of the entry matters, so its body is released unread.
      if (entry) return discard(entry);
      missing += 1;
      bytesNeeded += file.bytes;
    });
    await written;
    const changed = this.active?.channel.manifest.sha256 !== sha256;
    return { ...this.status(), changed, files: files.length, missing, bytesNeeded, notes: channel.notes };
  }

  private async manifestAt(url: string): Promise<string> {
    return new TextDecoder().decode(await this.download(this.origin + url, PATCH_MANIFEST_LIMIT, undefined, 15_000, 2));
  }

  async apply(beforeCommit: (previous: Revision | undefined) => unknown = () => {}): Promise<PatchStatus> {
    // Held for the whole run: a check that is still under way may replace the candidate, but not
    // what is being applied.
    const target = this.candidate;
    if (this.busy || !target) throw new Error('No checked patch available');
    this.busy = true;
    const transaction = (this.controller = new AbortController());
    const { signal } = transaction;
    try {
      const { channel } = target;
      // Time passes between check and apply, so the expiry is compared with the clock again, and
      // once more after the download.
      if (channel.expired || channel.expiresAt <= Date.now()) throw new Error('Patch expired');
      const files = requiredFiles(target);
      const totalBytes = files.reduce((sum, file) => sum + file.bytes, 0);
      const progress: PatchProgress = { completed: 0, total: files.length, bytes: 0, totalBytes };
      await inLanes(
        files,
        APPLY_LANES,
        async (file) => {
          if (signal.aborted) throw new Error('Patch paused');
          await this.object(file, signal);
          progress.bytes += file.bytes;
          progress.completed += 1;
          // A copy, since the same object keeps counting and receivers may hold on to what they
          // get.
          this.report({ ...progress });
        },
        (error) => transaction.abort(error),
      );
      // A pause can arrive when the last file is already done and no lane looks at the signal any
      // more.
      if (signal.aborted) throw new Error('Patch paused');
      if (channel.expiresAt <= Date.now()) throw new Error('Patch expired during download');

      const record = JSON.stringify({ envelope: target.envelope, text: target.text });
      // Stored under its own digest as well, so `revision` can still find it once another revision
      // has become active.
      await this.writeMeta(`revision/${channel.manifest.sha256}`, record);
      await beforeCommit(this.active);
      // This write decides which revision the next worker starts with. It comes after all files
      // are stored and before `this.active` changes, so a failure up to here leaves the old
      // revision in use.
      await this.writeMeta('active', record);
      this.active = target;
      this.revisions.set(channel.manifest.sha256, target);
      // `finally` hasn't run yet at this point, so `status` would still report busy.
      return { ...this.status(), busy: false };
    } finally {
      this.busy = false;
      this.controller = undefined;
    }
  }

  /**
   * Does nothing unless `apply` is running. Files already stored remain, so the next `apply` finds
   * them in the cache.
   */
  pause(): void {
    this.controller?.abort(new Error('Paused'));
  }

  async revision(hash: string | undefined): Promise<Revision | undefined> {
    if (!hash) return undefined;
    const known = this.revisions.get(hash);
    if (known) return known;
    const record = (await this.readMeta(`revision/${hash}`)) as { envelope: string; text: string } | undefined;
    if (!record) return undefined;
    const revision = await this.decode(record.envelope, record.text);
    // The signature only proves that the record was published, not that it belongs under this key.
    if (revision.channel.manifest.sha256 !== hash) throw new Error('Revision mismatch');
    this.revisions.set(hash, revision);
    return revision;
  }

  /**
   * The reply to a request, or nothing if the engine doesn't handle it. Without `pinned` the active revision is used;
   * `undefined` means that the page uses none.
   */
  async serve(request: Request, ...pinned: [revision?: Revision | undefined]): Promise<Response | undefined> {
    // The number of arguments tells a page without a revision from a caller that left the choice
    // open; the value is `undefined` in both cases.
    const revision = pinned.length ? pinned[0] : this.active;
    if (!revision || request.method !== 'GET' || request.headers.has('range')) return undefined;
    const url = new URL(request.url);
    if (url.origin !== this.origin) return undefined;
    const file = revision.filesByPath.get(url.pathname);
    const named = url.searchParams.get('sha256');
    // The page wants another version of the file than this revision has, so the engine must not
    // answer with its own.
    if (file && named !== null && named !== file.sha256) return undefined;
    try {
      // Without `await` a rejection would leave the method and skip the 503 reply below.
      if (!file) return await this.originalArtwork(url);
      return await this.object(file, AbortSignal.timeout(REQUEST_MS), { requiredPersistence: false });
    } catch (error) {
      return new Response('Verified game file unavailable; check the game update.', {
        status: 503,
        headers: { 'Content-Type': 'text/plain', ...(isGone(error) && { [GONE]: '1' }) },
      });
    }
  }

  /** A file of a manifest from cache or server. Its digest is always checked. */
  async object(file: PatchFile, signal?: AbortSignal, { requiredPersistence = true } = {}): Promise<Response> {
    const key = this.keyFor(file.sha256);
    let objects: Cache | undefined;
    let entry: Response | undefined;
    try {
      objects = await this.caches.open(OBJECT_CACHE);
      entry = await objects.match(key);
    } catch {
      // `apply` needs the file stored, or it would activate a revision that later workers can't
      // load. `serve` passes false and goes on without a cache.
      if (requiredPersistence) throw new Error('Patch cache unavailable');
    }
    if (entry) {
      // One digest can be stored for several paths. If the headers don't suit this path, the body
      // gets new ones.
      const stored = (reply: Response): Response =>
        isReplyFor(reply, file.path) ? reply : replyWith(reply.body, file.path);
      if (this.verified.has(file.sha256)) return stored(entry);
      // An entry that can't be read within the listed size gives `undefined` and is treated as
      // damaged.
      const cached = await patchBytes(entry, file.bytes).catch(() => undefined);
      if (cached && (await this.isFile(cached, file))) {
        this.verified.add(file.sha256);
        // Not the bytes that were just read: only with a stored reply does the browser keep a script's compiled code.
        const again = await objects?.match(key).catch(() => undefined);
        return again ? stored(again) : replyWith(cached, file.path);
      }
      await objects?.delete(key).catch(() => {});
    }

    const bytes = (await this.publishedArtwork(file, signal)) ?? (await this.publishedObject(file, signal));
    const reply = replyWith(bytes, file.path);
    try {
      if (!objects) throw new Error('Patch cache unavailable');
      // One body can't be read twice: the copy goes into the cache and the original to the caller.
      await objects.put(key, reply.clone());
      this.verified.add(file.sha256);
    } catch (error) {
      // A full storage keeps its own error, so callers can tell it from a cache that fails in
      // another way. When only serving, the reply goes out although it wasn't stored.
      if (requiredPersistence) throw isFull(error) ? error : new Error('Patch cache unavailable');
    }
    return reply;
  }

  /** Artwork that isn't in the manifest but is requested with its digest. */
  async originalArtwork(url: URL): Promise<Response | undefined> {
    const hash = url.searchParams.get('sha256');
    if (!isDigest(hash) || !ARTWORK_PATH.test(url.pathname)) return undefined;
    const key = this.keyFor(hash);
    let objects: Cache | undefined;
    try {
      objects = await this.caches.open(OBJECT_CACHE);
      const entry = await objects.match(key);
      if (entry) {
        const cached = await patchBytes(entry, ARTWORK_LIMIT);
        // Hashed at each request, since the `verified` set isn't used for this artwork.
        if ((await patchHash(cached, this.crypto)) === hash) return replyWith(cached, url.pathname);
        await objects.delete(key);
      }
    } catch {
      // If caching fails, the artwork is loaded from the server each time.
    }
    const address = new URL(url);
    address.searchParams.delete('sha256');
    address.searchParams.set('verified_sha256', hash);
    // One time limit for both addresses and all their attempts.
    const signal = AbortSignal.timeout(REQUEST_MS);
    const fetchFrom = async (from: string): Promise<Uint8Array<ArrayBuffer>> => {
      const bytes = await this.download(from, ARTWORK_LIMIT, signal, REQUEST_MS);
      if ((await patchHash(bytes, this.crypto)) !== hash) throw new Mismatch('Original artwork checksum mismatch');
      return bytes;
    };
    // Files replaced by a newer release stay available under their digest for a while.
    const bytes = await fetchFrom(address.href).catch((error: unknown) => {
      // The second address is tried only when the server answered with an error status or with
      // other content. After a timeout or a lost connection the error goes on to `serve`, since
      // the second address is on the same origin.
      if (!(error instanceof HttpFailure || error instanceof Mismatch)) throw error;
      return fetchFrom(this.publishedAddress(hash, url.pathname));
    });
    const reply = replyWith(bytes, url.pathname);
    await objects?.put(key, reply.clone()).catch(() => {});
    return reply;
  }

  /**
   * Tries up to `maxAttempts` times, each with its own time limit. With three attempts the waits
   * between them are 500 and 1000 ms.
   */
  async download(
    url: string,
    limit: number,
    signal?: AbortSignal,
    timeoutMs = 60_000,
    maxAttempts = 3,
  ): Promise<Uint8Array<ArrayBuffer>> {
    for (let attempt = 0; ; attempt += 1) {
      if (signal?.aborted) throw reasonOf(signal);
      // Each attempt has its own controller, so a timeout ends this attempt only, while an abort
      // by the caller is passed on and ends them all.
      const handle = new AbortController();
      const follow = (): void => handle.abort(signal && reasonOf(signal));
      signal?.addEventListener('abort', follow);
      const timer = setTimeout(() => handle.abort(new Error('Patch download timeout')), timeoutMs);
      try {
        // Browsers reject `fetch` when it is called as a method of another object, so `this` is
        // set to the global object.
        const reply = await this.fetch.call(globalThis, url, {
          cache: 'no-store',
          credentials: 'omit',
          redirect: 'error',
          signal: handle.signal,
        });
        if (!reply.ok) {
          discard(reply);
          throw new HttpFailure(reply.status);
        }
        // Awaited here so that the timer also covers reading the body and a broken transfer can be
        // retried.
        return await patchBytes(reply, limit);
      } catch (error) {
        // The caller's own reason takes precedence over the error that the abort caused in
        // `fetch`.
        if (signal?.aborted) throw reasonOf(signal);
        if (!mayRetry(error) || attempt >= maxAttempts - 1) throw error;
      } finally {
        clearTimeout(timer);
        signal?.removeEventListener('abort', follow);
      }
      await new Promise((resolve) => setTimeout(resolve, 500 * (attempt + 1)));
    }
  }

  /**
   * Used for downloaded and stored revisions alike. The order matters: the signature vouches for
   * the channel, the channel for the manifest's digest, and only a text that matches it is parsed.
   */
  async decode(envelope: string, text: string): Promise<Revision> {
    const channel = await this.decodeChannel(envelope);
    const bytes = new TextEncoder().encode(text);
    const { manifest } = channel;
    if (bytes.length !== manifest.bytes || (await patchHash(bytes, this.crypto)) !== manifest.sha256) {
      throw new Error('Patch manifest hash mismatch');
    }
    const { files } = validatePatchManifest(JSON.parse(text), this.origin);
    const filesByPath = new Map(files.map((file) => [file.path, file]));
    return { channel, manifest: { files }, envelope, text, filesByPath };
  }

  /** Records about pages, stored beside the engine's own. */
  async readMeta(name: string): Promise<unknown> {
    const text = await this.readMetaText(name);
    return text === undefined ? undefined : JSON.parse(text);
  }

  async writeMeta(name: string, text: string): Promise<void> {
    const meta = await this.caches.open(META_CACHE);
    await meta.put(this.metaKey(name), new Response(text, { headers: { 'Content-Type': 'application/json' } }));
  }

  /**
   * Cache entries are keyed by address, so each record gets a made-up one on the origin. Object
   * keys have 'objects/' in the same place, and they lie in another cache.
   */
  private metaKey(name: string): string {
    return `${this.origin}/__vsp_patch__/${name}`;
  }

  private async readMetaText(name: string): Promise<string | undefined> {
    const meta = await this.caches.open(META_CACHE);
    return (await meta.match(this.metaKey(name)))?.text();
  }

  private decodeChannel(envelope: string): Promise<PatchChannel> {
    return decodePatchChannel(new TextEncoder().encode(envelope), this.key, this.origin, this.crypto);
  }

  /**
   * An equal sequence passes: after 5, another 5 is accepted and 4 is refused. So the current
   * channel can be checked again and again.
   */
  private refuseOlder({ sequence }: PatchChannel): void {
    if (sequence < Math.max(this.seenSequence, this.active?.channel.sequence ?? 0)) {
      throw new Error('Patch downgrade rejected');
    }
  }

  private async isFile(bytes: Uint8Array<ArrayBuffer>, file: PatchFile): Promise<boolean> {
    // The length is compared first, which spares hashing bytes that can't match.
    return bytes.length === file.bytes && (await patchHash(bytes, this.crypto)) === file.sha256;
  }

  /** Artwork from its own address, where the desktop program has it cached. */
  private async publishedArtwork(
    file: PatchFile,
    signal: AbortSignal | undefined,
  ): Promise<Uint8Array<ArrayBuffer> | undefined> {
    if (!file.path.startsWith('/assets/') || CODE_PATH.test(file.path)) return undefined;
    try {
      const address = `${this.origin}${file.path}?sha256=${file.sha256}`;
      // A single attempt, because the object address follows as a second source.
      const bytes = await this.download(address, file.bytes, signal, REQUEST_MS, 1);
      return (await this.isFile(bytes, file)) ? bytes : undefined;
    } catch (error) {
      // After an abort the caller must not go on to the second download; other failures just mean
      // that this source has nothing.
      if (signal?.aborted) throw error;
      return undefined;
    }
  }

  private async publishedObject(file: PatchFile, signal: AbortSignal | undefined): Promise<Uint8Array<ArrayBuffer>> {
    // The listed size is the limit, so a longer body already fails while it is read.
    const bytes = await this.download(this.publishedAddress(file.sha256, file.path), file.bytes, signal);
    if (!(await this.isFile(bytes, file))) throw new Mismatch('Patch file checksum mismatch');
    return bytes;
  }

  private publishedAddress(hash: string, path: string): string {
    return `${this.origin}/game/objects/${hash}${extensionOf(path)}`;
  }
}

/** The file doesn't match its digest. */
class Mismatch extends Error {}

class HttpFailure extends Error {
  readonly status: number;
  constructor(status: number) {
    super(`Patch download HTTP ${status}`);
    this.status = status;
  }
}

/** The server answers, but doesn't have the file any more. */
const isGone = (error: unknown): boolean =>
  error instanceof Mismatch || (error instanceof HttpFailure && (error.status === 404 || error.status === 410));

/**
 * Recognised by name, which the platform gives to writes that exceed the storage quota.
 */
const isFull = (error: unknown): boolean => error instanceof Error && error.name === 'QuotaExceededError';

/**
 * Repeats what may pass: network errors, timeouts, 408, 429 and server errors such as 503. A 404
 * or an oversized reply would most likely be the same again. The size error is known by its
 * message, so that text must stay equal to the one thrown.
 */
function mayRetry(error: unknown): boolean {
  if (error instanceof HttpFailure) return error.status === 408 || error.status === 429 || error.status >= 500;
  return !(error instanceof Error && error.message === 'Patch response too large');
}

/** An abort without a reason is shown to players as a pause. */
function reasonOf({ reason }: AbortSignal): Error {
  // Aborting without a reason yields an `AbortError`. A time limit from `AbortSignal.timeout` is a
  // `TimeoutError` and is passed on as it is.
  return reason instanceof Error && reason.name !== 'AbortError' ? reason : new Error('Patch paused');
}

/** The required files of a revision, without duplicates. */
function requiredFiles({ manifest }: Revision): PatchFile[] {
  const required = manifest.files.filter((file) => file.required);
  // Of several paths with one digest the map keeps the last, at the place of the first. From
  // `/a.js`, `/copy.js` and `/b.css`, with the first two equal, come `/copy.js` and `/b.css`.
  return [...new Map(required.map((file) => [file.sha256, file])).values()];
}

/** Processes a list with several tasks at once. After a failure all tasks stop, and the first error is thrown. */
async function inLanes<T>(
  items: readonly T[],
  count: number,
  work: (item: T) => unknown,
  failed: (error: unknown) => void = () => {},
): Promise<void> {
  // Shared by all lanes. Reading and raising it happen without an `await` between, so no item is
  // taken twice.
  let next = 0;
  const failures: unknown[] = [];
  const lane = async (): Promise<void> => {
    while (next < items.length && !failures.length) await work(items[next++]!);
  };
  const stop = (error: unknown): void => {
    // `push` returns the new length, so `failed` is called for the first error only and not for
    // those that its abort causes in other lanes.
    if (failures.push(error) === 1) failed(error);
  };
  // Lanes don't reject, so this waits until all have ended. `apply` relies on that: no download is
  // still running when it stops being busy. An empty list starts no lanes and is done at once.
  await Promise.all(Array.from({ length: Math.min(count, items.length) }, () => lane().catch(stop)));
  if (failures.length) throw failures[0];
}

/**
 * With 'nosniff' a browser refuses scripts and styles of the wrong type, so the type must come
 * from the requested path and not from whichever path stored the file.
 */
const headersOf = (path: string): Record<string, string> => ({
  'Content-Type': mediaTypeOf(path)!,
  'X-Content-Type-Options': 'nosniff',
});

const replyWith = (body: BodyInit | null, path: string): Response => new Response(body, { headers: headersOf(path) });

/** Unchanged cached replies go directly to the page, without being copied by this thread. */
const isReplyFor = ({ headers }: Response, path: string): boolean =>
  Object.entries(headersOf(path)).every(([name, value]) => headers.get(name) === value);

/**
 * Cancels a body that nobody will read, so it doesn't hold its connection or memory. A failure to
 * cancel changes nothing for the caller and is ignored.
 */
function discard(reply: Response): void {
  void reply.body?.cancel().catch(() => {});
}
