/*
 * Fetches a patch into a file named after its SHA-256 under the cache root and returns its bytes.
 * A file left by an earlier call is used again when its size and hash both match the delta.
 * Otherwise the bytes go to a .part file beside it, which takes the final name only after the
 * download has succeeded.
 */
import { readFile, rename } from 'node:fs/promises';
import { join } from 'node:path';
import { download, reportProgress } from '../kit/download.ts';
import type { Report } from '../kit/events.ts';
import { plainSize } from '../kit/files.ts';
import { checkedParents } from '../uninstall/uninstall-safety.ts';
import type { Delta } from './version-service.ts';

interface PatchDownload {
  delta: Delta;
  root: string;
  fetch: typeof fetch;
  report: Report;
  signal?: AbortSignal;
  hashFile(file: string): Promise<string>;
}

/** The verified content of a patch, from an earlier attempt or from the site. */
export async function downloadPatch(options: PatchDownload): Promise<Uint8Array> {
  const { delta, root, fetch, report, signal, hashFile } = options;
  const { url, bytes, sha256 } = delta;
  if (!(await checkedParents(root))) throw new Error('Unsafe patch cache root');
  const target = join(root, `${sha256}.vspd`);
  const size = await plainSize(target, 'Unsafe patch').catch(() => undefined);
  // The size is compared first, so a missing or wrongly sized file is never hashed. A hash that
  // fails counts as a mismatch and leads to a new download.
  if (size !== bytes || (await hashFile(target).catch(() => undefined)) !== sha256) {
    const part = `${target}.part`;
    await download({
      url,
      bytes,
      sha256,
      part,
      fetch,
      signal,
      progress: reportProgress(report, bytes, { differential: true }),
      refusals: {
        part: 'Unsafe partial patch',
        answer: 'Patch download failed',
        range: 'Invalid patch resume',
        excess: 'Patch exceeds declared bytes',
        write: 'Incomplete patch write',
        incomplete: 'Incomplete patch',
        digest: 'Patch checksum mismatch',
      },
    });
    await rename(part, target);
  }
  return readFile(target);
}
