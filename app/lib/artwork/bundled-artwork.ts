/*
 * Reads pictures out of one large file with the help of an index. `init` must run first: it checks
 * each listed range against the size of the file and fills two maps, by digest and by path. `load`
 * then finds a picture in one of them, reads its range, inflates it and checks the result.
 */
import { open, readFile, stat } from 'node:fs/promises';
import { promisify } from 'node:util';
import { inflateRaw } from 'node:zlib';
import { sha } from '../kit/digest.ts';
import { MAX_ASSET } from '../kit/download.ts';
import { assetInfo, type AssetInfo } from '../settings/policy.ts';

interface BundleOptions {
  file: string;
  index: string;
  origin: string;
}

interface Packed {
  digest: string;
  offset: number;
  length: number;
  size: number;
}

export interface BundledAsset {
  bytes: Uint8Array<ArrayBuffer>;
  digest: string;
  mime: string;
  etag: string;
  bundled: true;
}

const MAX_ASSETS = 150_000;

const isBetween = (value: unknown, least: number, most: number): boolean =>
  Number.isSafeInteger(value) && (value as number) >= least && (value as number) <= most;

/** Artwork delivered with the program, in a single file. */
export class BundledArtwork {
  totalBytes = 0;
  count = 0;
  private readonly options: BundleOptions;
  private readonly byDigest = new Map<string, Packed>();
  private readonly byPath = new Map<string, Packed>();

  constructor(options: BundleOptions) {
    this.options = options;
  }

  /**
   * One bad item refuses the whole bundle. Lengths start at 1, and a range may end exactly at the
   * end of the file: offset 7 with length 100 needs at least 107 bytes.
   */
  async init(): Promise<this> {
    const { file, index, origin } = this.options;
    const { size: fileSize } = await stat(file);
    const listed = JSON.parse(await readFile(index, 'utf8'));
    const { assets } = listed;
    if (listed.schema !== 1 || listed.origin !== origin || !Array.isArray(assets) || assets.length > MAX_ASSETS) {
      throw new Error('Invalid bundled artwork');
    }
    for (const { url, offset, length, size } of assets) {
      const info = assetInfo(new URL(url, origin).href, origin);
      const sound =
        info?.digest &&
        isBetween(offset, 0, fileSize) &&
        isBetween(length, 1, MAX_ASSET) &&
        isBetween(size, 1, MAX_ASSET) &&
        offset + length <= fileSize;
      if (!sound) throw new Error('Invalid bundled image range');
      const packed = { digest: info.digest!, offset, length, size };
      this.byDigest.set(packed.digest, packed);
      // If two items share a path, the later one is found by it; both can still be found by
      // digest.
      this.byPath.set(info.path, packed);
      this.totalBytes += size;
    }
    this.count = assets.length;
    return this;
  }

  async load({ digest, path, mime }: AssetInfo): Promise<BundledAsset | undefined> {
    const packed = digest ? this.byDigest.get(digest) : this.byPath.get(path);
    if (!packed) return undefined;
    // The limit stops inflation as soon as the output exceeds the listed size, so a wrong index
    // can't fill the memory.
    const bytes = Buffer.from(await promisify(inflateRaw)(await this.read(packed), { maxOutputLength: packed.size }));
    if (bytes.length !== packed.size || sha(bytes) !== packed.digest) {
      throw new Error('Bundled artwork checksum failed');
    }
    // The digest serves as ETag, with which the cache can ask the site whether the picture is
    // still current.
    return { bytes, digest: packed.digest, mime, etag: `"${packed.digest}"`, bundled: true };
  }

  private async read({ offset, length }: Packed): Promise<Buffer> {
    const file = await open(this.options.file);
    try {
      const packed = Buffer.alloc(length);
      // One read may return fewer bytes than asked for, so it goes on from where the last ended.
      // Zero bytes mean that the file ends too early.
      for (let at = 0; at < length;) {
        const { bytesRead } = await file.read(packed, at, length - at, offset + at);
        if (!bytesRead) throw new Error('Incomplete bundle');
        at += bytesRead;
      }
      return packed;
    } finally {
      await file.close();
    }
  }
}
