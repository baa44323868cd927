/*
 * Answers requests for the game's artwork from disk, from the bundle or from the site, and keeps
 * what it downloads. `handle` lets simultaneous requests for one address share a single `resolve`,
 * which tries the stored file, then the bundle, then the network. New bytes go through `store`,
 * which queues the writes, so that the total in `used` and the map of objects are changed by one
 * commit at a time. An entry file ties an address to a digest, and the object file of that name
 * holds the bytes, so several addresses can share one object.
 */
import { lstat, readFile, readdir, rm } from 'node:fs/promises';
import { join } from 'node:path';
import type { BundledArtwork } from './bundled-artwork.ts';
import { isDigest, sha } from '../kit/digest.ts';
import { MAX_ASSET, boundedBytes } from '../kit/download.ts';
import type { Report } from '../kit/events.ts';
import { replaceFile } from '../kit/files.ts';
import { assetInfo, type AssetInfo } from '../settings/policy.ts';
import { makeOwnFolder } from '../uninstall/uninstall-safety.ts';

export { boundedBytes };

export interface Asset {
  bytes: Uint8Array<ArrayBuffer>;
  digest: string;
  mime: string;
  etag?: string;
}

interface Entry {
  url: string;
  digest: string;
  etag?: string;
  mime: string;
  size: number;
}

interface CacheOptions {
  root: string;
  origin: string;
  fetch: typeof fetch;
  maxBytes?: number;
  report?: Report;
  bundled?: BundledArtwork;
}

const FETCH_MS = 45_000;
const MISMATCH = 'SHA-256 mismatch';
/**
 * These headers concern the page's own copy. Passed on, they could bring a partial answer, or a
 * 304 for a file the cache doesn't hold.
 */
const OWN_CONDITIONS = ['range', 'if-modified-since', 'if-none-match'];

/**
 * The game's artwork on disk. File names are digests, which are checked at every read, so that a damaged file is simply
 * downloaded again.
 */
export class AssetCache {
  readonly root: string;
  readonly origin: string;
  readonly bundled: BundledArtwork | undefined;
  /** Rises when the cache is cleared: downloads that began before are not stored. */
  generation = 0;
  /** The last write; each write waits for the one before. */
  commits: Promise<void> = Promise.resolve();
  private readonly fetch: typeof fetch;
  private readonly report: Report;
  private readonly maxBytes: number;
  /**
   * The stored files by digest, with the size each adds to `used` and the time of its last use.
   */
  private readonly objects = new Map<string, { size: number; at: number }>();
  /**
   * Downloads and lookups under way, by the key of their address.
   */
  private readonly pending = new Map<string, Promise<Asset | Response>>();
  private used = 0;
  private readonly statistics = {
    diskHits: 0,
    bundleHits: 0,
    networkFiles: 0,
    downloadedBytes: 0,
    revalidated: 0,
    servedBytes: 0,
    corruptFiles: 0,
  };

  constructor({ root, origin, fetch, maxBytes = 4 * 1024 ** 3, report = () => {}, bundled }: CacheOptions) {
    this.root = root;
    this.origin = origin;
    this.fetch = fetch;
    this.maxBytes = maxBytes;
    this.report = report;
    this.bundled = bundled;
  }

  /**
   * Rebuilds `objects` and `used` from the folder, as neither is saved. Names that aren't digests,
   * and anything that isn't a plain file, are left alone and not counted.
   */
  async init(): Promise<void> {
    await this.makeFolders();
    for (const name of await readdir(join(this.root, 'objects'))) {
      if (!isDigest(name)) continue;
      const found = await lstat(this.objectPath(name));
      if (!found.isFile()) continue;
      // Until the file is read again, the time it was written serves as its last use.
      this.objects.set(name, { size: found.size, at: found.mtimeMs });
      this.used += found.size;
    }
    // Applies the limit to what is already there, for instance when it is lower than at the last
    // start.
    await this.evict(0);
  }

  snapshot() {
    return {
      ...this.statistics,
      cacheBytes: this.used,
      cacheLimitBytes: this.maxBytes,
      installedAssetBytes: this.bundled?.totalBytes ?? 0,
      installedAssets: this.bundled?.count ?? 0,
    };
  }

  /** Answers a page's request for an address of the origin. */
  async handle(request: Request): Promise<Response> {
    const info = request.method === 'GET' ? assetInfo(request.url, this.origin) : undefined;
    // Sound and video are requested in parts, which have no digest of their own.
    if (!info || request.headers.has('range')) return this.fetch(request);
    let answer = this.pending.get(info.key);
    if (!answer) {
      // The key is removed after success and failure alike, so a failed download is tried anew at
      // the next request.
      answer = this.resolve(info, request).finally(() => this.pending.delete(info.key));
      this.pending.set(info.key, answer);
    }
    try {
      const found = await answer;
      // Several requests may be waiting for this one response, and a body can be read only once.
      if (found instanceof Response) return found.clone();
      this.statistics.servedBytes += found.bytes.length;
      return new Response(found.bytes, {
        headers: {
          'Content-Type': found.mime,
          'Content-Length': String(found.bytes.length),
          'Cache-Control': 'no-store',
          'X-Content-Type-Options': 'nosniff',
        },
      });
    } catch (error) {
      this.report({ type: 'asset-error', reason: (error as Error).message === MISMATCH ? 'checksum' : 'network' });
      return new Response('Unable to verify/download asset. Please retry.', {
        status: 502,
        headers: { 'Content-Type': 'text/plain' },
      });
    }
  }

  /** The verified file of an address, or the site's own response if that may not be cached. */
  async resolve(info: AssetInfo, request: Request): Promise<Asset | Response> {
    // Read before the first wait, so that a clear at any later moment is noticed when the file is
    // to be written.
    const { generation, statistics } = this;
    const held = (await this.load(info)) ?? (await this.loadBundled(info));
    // A digest in the address fixes the contents, so the file is served without asking the site.
    // Without one, the site must first confirm the file by its ETag.
    if (held && info.digest) {
      statistics.diskHits += 1;
      return held;
    }
    const headers = new Headers(request.headers);
    for (const name of OWN_CONDITIONS) headers.delete(name);
    if (held?.etag) headers.set('If-None-Match', held.etag);
    const response = await this.fetch(info.url, {
      headers,
      credentials: 'include',
      cache: 'no-store',
      redirect: 'error',
      signal: AbortSignal.timeout(FETCH_MS),
    });
    if (response.status === 304 && held) {
      statistics.revalidated += 1;
      statistics.diskHits += 1;
      return held;
    }
    if (response.status !== 200 || !mayKeep(response.headers)) return response;

    const bytes = await boundedBytes(response);
    const digest = sha(bytes);
    // Checked before anything is counted or stored; `handle` turns this error into a 502 and the
    // reason 'checksum'.
    if (info.digest && info.digest !== digest) throw new Error(MISMATCH);
    statistics.networkFiles += 1;
    statistics.downloadedBytes += bytes.length;
    const etag = response.headers.get('etag') ?? undefined;
    // The bytes are verified by now, so a failed write costs a later download but not this answer.
    try {
      await this.store(info, bytes, etag, generation);
    } catch {
      this.report({ type: 'cache-unavailable' });
    }
    this.report({ type: 'cache', ...this.snapshot() });
    return { bytes, digest, etag, mime: info.mime };
  }

  /**
   * Gives undefined for whatever is missing, unreadable or doesn't match, so that callers simply
   * look elsewhere.
   */
  async load(info: AssetInfo): Promise<(Entry & Asset) | undefined> {
    try {
      const entry = JSON.parse(await readFile(this.entryPath(info.key), 'utf8')) as Entry;
      const { digest } = entry;
      // An address without a digest accepts the one in the entry.
      const meant = entry.url === info.url && entry.mime === info.mime && digest === (info.digest ?? digest);
      // The digest becomes part of a path next, so it has to look like one before it is used.
      if (!meant || !isDigest(digest)) return undefined;
      // lstat doesn't follow links, so a link in the place of the file is a miss.
      const found = await lstat(this.objectPath(digest));
      if (!found.isFile() || found.size > MAX_ASSET) return undefined;
      const bytes = await readFile(this.objectPath(digest));
      if (sha(bytes) !== digest) {
        this.statistics.corruptFiles += 1;
        return undefined;
      }
      const object = this.objects.get(digest);
      if (object) object.at = Date.now();
      return { ...entry, bytes };
    } catch {
      return undefined;
    }
  }

  /**
   * A damaged picture in the bundle counts as corrupt and is then downloaded like any other.
   */
  private async loadBundled(info: AssetInfo): Promise<Asset | undefined> {
    try {
      const found = await this.bundled?.load(info);
      if (found) this.statistics.bundleHits += 1;
      return found;
    } catch {
      this.statistics.corruptFiles += 1;
      return undefined;
    }
  }

  async store(
    info: AssetInfo,
    bytes: Uint8Array<ArrayBuffer>,
    etag: string | undefined,
    generation: number,
  ): Promise<Asset> {
    const digest = sha(bytes);
    // Repeated here because content packs call this method without going through `resolve`.
    if (info.digest && info.digest !== digest) throw new Error(MISMATCH);
    const asset = { bytes, digest, etag, mime: info.mime };
    const commit = this.commits.then(() => this.commit(info, asset, generation));
    // The queue swallows the error so that later writes still run; the caller learns of it through
    // `commit`.
    this.commits = commit.catch(() => {});
    await commit;
    return asset;
  }

  private async commit({ url, key }: AssetInfo, asset: Asset, generation: number): Promise<void> {
    // Checked when the write's turn comes, since the cache may have been cleared while it waited.
    if (generation !== this.generation) return;
    const { bytes, digest, etag, mime } = asset;
    const size = bytes.length;
    // A file already held needs no extra room. If room can't be made, nothing is written, and that
    // isn't an error.
    if (!(await this.evict(this.objects.has(digest) ? 0 : size))) return;
    // The object comes before its entry: a stop between the two leaves a file without an entry,
    // not an entry pointing to nothing.
    await replaceFile(this.objectPath(digest), bytes);
    // Making room may have deleted this file, too.
    this.used += size - (this.objects.get(digest)?.size ?? 0);
    this.objects.set(digest, { size, at: Date.now() });
    const entry: Entry = { url, digest, etag, mime, size };
    await replaceFile(this.entryPath(key), JSON.stringify(entry));
  }

  /** Deletes the least recently used files to make room. */
  private async evict(incoming: number): Promise<boolean> {
    // Stops before deleting anything, or one oversized file would empty the cache in vain.
    if (incoming > this.maxBytes) return false;
    const fits = (): boolean => this.used + incoming <= this.maxBytes;
    if (fits()) return true;
    // Oldest use first. With a limit of 4000, 3000 bytes held and 2000 coming in, the 3000 are
    // deleted and the new file fits.
    for (const [digest, { size }] of [...this.objects].sort(([, a], [, b]) => a.at - b.at)) {
      if (fits()) break;
      // A file that is already gone frees its share too. After another error it stays counted, and
      // the next one is tried.
      const gone = await rm(this.objectPath(digest)).then(
        () => true,
        (error: NodeJS.ErrnoException) => error.code === 'ENOENT',
      );
      if (gone) this.drop(digest, size);
    }
    return fits();
  }

  private drop(digest: string, size: number): void {
    this.objects.delete(digest);
    this.used -= size;
  }

  /**
   * Reads every known object and drops those missing or damaged. Their entries stay, and `load`
   * treats them as misses until the next download.
   */
  async repair() {
    let removed = 0;
    for (const [digest, { size }] of [...this.objects]) {
      const bytes = await readFile(this.objectPath(digest)).catch(() => undefined);
      if (bytes && sha(bytes) === digest) continue;
      await rm(this.objectPath(digest), { force: true }).catch(() => {});
      this.drop(digest, size);
      removed += 1;
    }
    return { removed, ...this.snapshot() };
  }

  /**
   * The order matters: raising the generation cancels writes still queued, and waiting lets a
   * running one finish. Otherwise it could put a file back after the folders were deleted.
   */
  async clear(): Promise<void> {
    this.generation += 1;
    await this.commits;
    for (const name of ['objects', 'entries']) await rm(join(this.root, name), { recursive: true, force: true });
    await this.makeFolders();
    this.objects.clear();
    this.used = 0;
  }

  private async makeFolders(): Promise<void> {
    for (const name of ['objects', 'entries']) await makeOwnFolder(join(this.root, name));
  }

  private readonly objectPath = (digest: string): string => join(this.root, 'objects', digest);
  private readonly entryPath = (key: string): string => join(this.root, 'entries', `${key}.json`);
}

/**
 * An answer that sets a cookie or is marked private may be meant for one player, and `Vary: *`
 * says that no other request can be assumed to match it.
 */
function mayKeep(headers: Headers): boolean {
  const caching = headers.get('cache-control') ?? '';
  return !headers.has('set-cookie') && !/no-store|private/i.test(caching) && !headers.get('vary')?.includes('*');
}
