/*
 * Downloads listed groups of artwork into the asset cache, one file at a time and at a limited
 * rate. The manifest is checked in the constructor, and the later steps rely on that. `start`
 * begins a pack in the background, `fetchPack` goes through its files and reports progress, and
 * `pause` aborts the run and waits for its end. Partial files stay in a folder of their own, so
 * the next start can resume them, and finished ones move into the cache.
 */
import { verify } from 'node:crypto';
import { readFile, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import type { AssetCache } from './asset-cache.ts';
import { fileHash } from '../kit/digest.ts';
import { MAX_ASSET, download, type DownloadProgress } from '../kit/download.ts';
import type { Report } from '../kit/events.ts';
import { plainSize } from '../kit/files.ts';
import { assetInfo, type AssetInfo } from '../settings/policy.ts';
import { makeOwnFolder } from '../uninstall/uninstall-safety.ts';

interface PackAsset {
  url: string;
  size: number;
}

interface Pack {
  id: string;
  name: string;
  assets: PackAsset[];
}

export interface PackManifest {
  schema: 1;
  origin: string;
  packs: Pack[];
}

interface PackOptions {
  cache: AssetCache;
  fetch: typeof fetch;
  manifest: PackManifest;
  report?: Report;
  bytesPerSecond?: number;
}

const MAX_PACKS = 20;
const MAX_ASSETS = 150_000;
const MANIFEST_BYTES = 16 * 1024 * 1024;

/**
 * Messages for the cases in which the shared download refuses a file; `part` also serves for the
 * check of the partial file before it.
 */
const REFUSALS = {
  part: 'Invalid partial file',
  answer: 'Pack download failed',
  range: 'Invalid resumed range',
  excess: 'Pack size mismatch',
  write: 'Incomplete pack write',
  incomplete: 'Incomplete pack asset',
  digest: 'Pack SHA-256 mismatch',
};

/** The address and digest of a file; undefined if it has no digest. */
function verifiedInfo(url: string, origin: string): (AssetInfo & { digest: string }) | undefined {
  // canParse comes first because the URL constructor throws on a malformed address, which should
  // count as unverified here.
  const info = URL.canParse(url, origin) ? assetInfo(new URL(url, origin).href, origin) : undefined;
  return info?.digest ? { ...info, digest: info.digest } : undefined;
}

/**
 * Returns the same manifest if all is in order and throws at the first fault. Ids must be unique,
 * since `start` finds a pack by its id.
 */
export function validateManifest(manifest: PackManifest, origin: string): PackManifest {
  const { schema, packs } = manifest ?? {};
  if (schema !== 1 || manifest.origin !== origin || !Array.isArray(packs) || packs.length > MAX_PACKS) {
    throw new Error('Invalid content manifest');
  }
  const seen = new Set<string>();
  let total = 0;
  for (const { id, name, assets } of packs) {
    const named = typeof id === 'string' && /^[a-z-]{1,30}$/.test(id) && !seen.has(id);
    const titled = typeof name === 'string' && name.length <= 80;
    if (!named || !titled || !Array.isArray(assets)) throw new Error('Invalid pack');
    seen.add(id);
    for (const { url, size } of assets) {
      if (!verifiedInfo(url, origin) || !Number.isSafeInteger(size) || size < 1 || size > MAX_ASSET) {
        throw new Error('Invalid pack asset');
      }
      // Counted over all packs together, so a file listed in two packs counts twice.
      total += 1;
      if (total > MAX_ASSETS) throw new Error('Too many assets');
    }
  }
  return manifest;
}

export function decodeSignedManifest(bytes: Uint8Array, publicKey: string, origin: string): PackManifest {
  if (!publicKey || bytes.length > MANIFEST_BYTES) throw new Error('No trusted content signing key');
  const { payload, signature } = JSON.parse(Buffer.from(bytes).toString()) as Record<string, unknown>;
  if (typeof payload !== 'string' || typeof signature !== 'string') throw new Error('Invalid signed manifest');
  // The signature covers exactly these decoded bytes, so they are parsed only after it has been
  // verified.
  const signed = Buffer.from(payload, 'base64');
  // With null as the algorithm, Node.js takes the one that belongs to the type of the key.
  if (!verify(null, signed, publicKey, Buffer.from(signature, 'base64'))) {
    throw new Error('Invalid manifest signature');
  }
  return validateManifest(JSON.parse(signed.toString()) as PackManifest, origin);
}

const bytesOf = ({ assets }: Pack): number => assets.reduce((sum, { size }) => sum + size, 0);

/** Artwork that can be downloaded in advance, slowly enough not to disturb the game. */
export class ContentPacks {
  /**
   * Set while a pack is running; this is what keeps a second one from starting.
   */
  active: Promise<void> | undefined;
  private controller: AbortController | undefined;
  private readonly cache: AssetCache;
  private readonly fetch: typeof fetch;
  private readonly manifest: PackManifest;
  private readonly report: Report;
  private readonly rate: number;

  constructor({ cache, fetch, manifest, report = () => {}, bytesPerSecond = 2 * 1024 * 1024 }: PackOptions) {
    this.manifest = validateManifest(manifest, cache.origin);
    this.cache = cache;
    this.fetch = fetch;
    this.report = report;
    this.rate = bytesPerSecond;
  }

  summary(): { id: string; name: string; files: number; bytes: number }[] {
    return this.manifest.packs.map((pack) => ({
      id: pack.id,
      name: pack.name,
      files: pack.assets.length,
      bytes: bytesOf(pack),
    }));
  }

  start(id: string): { started: true; id: string; total: number; totalBytes: number } {
    if (this.active) throw new Error('A download is already running');
    const pack = this.manifest.packs.find((each) => each.id === id);
    if (!pack) throw new Error('Unknown pack');
    const controller = new AbortController();
    this.controller = controller;
    this.active = this.fetchPack(pack, controller.signal).finally(() => {
      this.active = undefined;
      this.controller = undefined;
    });
    return { started: true, id, total: pack.assets.length, totalBytes: bytesOf(pack) };
  }

  async pause(): Promise<{ paused: true }> {
    this.controller?.abort(new Error('Paused'));
    // The abort is caught inside `fetchPack`, so this wait ends normally, after the 'pack-paused'
    // event has been reported.
    await this.active;
    return { paused: true };
  }

  private async fetchPack(pack: Pack, signal: AbortSignal): Promise<void> {
    const { id, assets } = pack;
    const total = assets.length;
    const totalBytes = bytesOf(pack);
    let finished = 0;
    let bytes = 0;
    let failed = false;
    try {
      for (const item of assets) {
        if (signal.aborted) break;
        await this.download(item, signal);
        // Files already in the cache count as well, so a resumed pack soon reaches its earlier
        // numbers.
        finished += 1;
        bytes += item.size;
        this.report({ type: 'pack-progress', id, total, finished, bytes, totalBytes });
      }
    } catch {
      failed = true;
    }
    // An abort during a download also sets `failed`, so the signal has to be looked at first for a
    // pause not to appear as an error.
    const type = signal.aborted ? 'pack-paused' : failed ? 'pack-error' : 'pack-complete';
    this.report({ type, id, finished, total });
  }

  /**
   * Tries the cheapest source first: the cache, then the bundle, then the site. A picture from the
   * bundle is stored in the cache too, so the next run finds it there.
   */
  async download({ url, size }: PackAsset, signal: AbortSignal): Promise<'cached' | 'bundled' | 'downloaded'> {
    const { cache } = this;
    // The manifest was validated against the same origin, so the address is known to have a
    // digest.
    const info = verifiedInfo(url, cache.origin)!;
    if (await cache.load(info)) return 'cached';
    const bundled = await cache.bundled?.load(info).catch(() => undefined);
    if (bundled) {
      await cache.store(info, bundled.bytes, bundled.etag, cache.generation);
      return 'bundled';
    }

    const folder = join(cache.root, 'downloads');
    await makeOwnFolder(folder);
    const part = join(folder, `${info.digest}.part`);
    const whole = (await plainSize(part, REFUSALS.part)) === size;
    // A shorter partial file is kept to be continued. One of full size with the wrong digest can't
    // be completed by further bytes, so it is deleted and begun again.
    if (whole && (await fileHash(part)) !== info.digest) await rm(part);
    await download({
      url: info.url,
      bytes: size,
      sha256: info.digest,
      part,
      fetch: this.fetch,
      signal,
      progress: (state) => this.throttle(state, signal),
      refusals: REFUSALS,
    });
    await cache.store(info, await readFile(part), undefined, cache.generation);
    // Removed only after storing has succeeded; if that fails, the complete file is still there
    // for the next attempt.
    await rm(part);
    return 'downloaded';
  }

  private async throttle({ received, since }: DownloadProgress, signal: AbortSignal): Promise<void> {
    // The time the bytes should have taken less the time they took: 3000 bytes at 20,000 a second
    // are due after 150 ms, so if 50 have passed, it waits 100.
    const ahead = (received / this.rate) * 1000 - (Date.now() - since);
    // The signal ends the wait early, so a pause needn't sit it out.
    if (ahead > 0) await wait(ahead, undefined, { signal });
  }
}
