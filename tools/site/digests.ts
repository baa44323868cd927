import { createHash } from 'node:crypto';
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { SiteFiles } from './scripts.ts';

/** Placeholder for a digest that isn't known yet; as long as a real one, so that source maps stay correct. */
export const NO_DIGEST = '@@@digest@@@';

const NAMED = /(\/[\w/.-]+\.(?:js|css))\?v=[\w@]+/g;
/** A picture or font that a document or style sheet shows. */
const SHOWN = /(?<=["'(])(\/assets\/[\w/.-]+\.(?:png|jpe?g|webp|ttf|woff2))(?:\?sha256=\w+)?(?=["')])/g;
/** Files whose addresses get digests. Chunks don't need it: their names contain one already. */
const WITH_ADDRESSES = /^\/(?!chunks\/).+\.(js|css|html)$/;

const sha256 = (bytes: Uint8Array): string => createHash('sha256').update(bytes).digest('hex');

const digests = new WeakMap<Uint8Array, string>();

export function digestOf(bytes: Uint8Array): string {
  const digest = digests.get(bytes) ?? sha256(bytes).slice(0, 12);
  digests.set(bytes, digest);
  return digest;
}

/**
 * Adds digests to the addresses in these files, so that a browser never uses a cached file of another release. The
 * digest covers everything that the file refers to in turn. Pictures are read from the site's folder.
 */
export function nameByDigest(files: SiteFiles, folder: string): SiteFiles {
  const named: SiteFiles = new Map();
  const settle = (address: string): Uint8Array | undefined => {
    const bytes = files.get(address);
    if (!bytes || named.has(address)) return named.get(address);
    const settled = WITH_ADDRESSES.test(address) ? withDigests(bytes, !address.endsWith('.js')) : bytes;
    named.set(address, settled);
    return settled;
  };
  const withDigests = (bytes: Uint8Array, showsPictures: boolean): Uint8Array => {
    const text = Buffer.from(bytes).toString();
    let filled = text.replace(NAMED, (whole, address: string) => {
      const target = settle(address);
      return target ? `${address}?v=${digestOf(target)}` : whole;
    });
    if (showsPictures) {
      filled = filled.replace(SHOWN, (whole, address: string) => {
        const path = join(folder, address);
        const picture = files.get(address) ?? (existsSync(path) ? readFileSync(path) : undefined);
        return picture ? `${address}?sha256=${sha256(picture)}` : whole;
      });
    }
    return filled === text ? bytes : Buffer.from(filled);
  };
  for (const address of files.keys()) settle(address);
  return named;
}
