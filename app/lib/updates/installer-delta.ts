/*
 * Rebuilds a new installer from an older one on disk and a small patch, to save most of the
 * download. `tryDelta` looks for a base that fits one of the patches, fetches the patch and lets
 * `reconstruct` write the result to a temporary file. The patch is a zipped JSON recipe whose rows
 * either carry new bytes or name a range of the old file. Size and digest are checked for the
 * patch, the base and the result. If a patch fails, the next one is tried, and undefined tells the
 * caller to download the whole installer.
 */
import { createHash } from 'node:crypto';
import { lstat, open, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { gunzip } from 'node:zlib';
import { fileHash, sha } from '../kit/digest.ts';
import type { Report } from '../kit/events.ts';
import { nothingMissing, plainSize, writeAll } from '../kit/files.ts';
import { downloadPatch } from './patch-download.ts';
import { checkedParents } from '../uninstall/uninstall-safety.ts';
import type { Delta, Installer } from './version-service.ts';

export { fileHash as hashFile };

/** How to build the new installer from ranges of the old one and new data. */
interface Recipe {
  schema: 1;
  oldSha256: string;
  newSha256: string;
  bytes: number;
  /**
   * In the order of the output, which is simply the rows' bytes one after another.
   */
  rows: Row[];
}

/**
 * Either `data` alone, as base64, or `copy` and `bytes` together: the offset in the old installer
 * and the length.
 */
interface Row {
  data?: string;
  copy?: number;
  bytes?: number;
}

interface DeltaOptions {
  item: Installer;
  root: string;
  fetch: typeof fetch;
  report: Report;
  signal?: AbortSignal;
  /** Further places where an installer of that version may be. */
  sourcePaths?: (version: string) => string[];
}

/**
 * Limits the unpacked recipe, and also the base64 text of a single row.
 */
const RECIPE_BYTES = 128 * 1024 * 1024;
export const MAX_ROWS = 200_000;
/**
 * Large ranges are copied in pieces of this size, so that memory use doesn't grow with the range.
 */
const READ_BYTES = 1024 * 1024;

/** Builds the installer from an older one on the player's disk; undefined if no patch fits. */
export async function tryDelta(options: DeltaOptions): Promise<string | undefined> {
  const { item, root, fetch, report, signal, sourcePaths = () => [] } = options;
  // Also throws if the folder is missing, so the caller must create it first.
  if (!(await checkedParents(root))) throw new Error('Unsafe update cache root');
  const output = join(root, `${item.sha256}.delta.part`);
  for (const delta of item.deltas) {
    // An installer downloaded earlier lies in `root` under its digest, and is tried before other
    // places.
    const candidates = [join(root, `${delta.baseSha256}.exe`), ...sourcePaths(delta.baseVersion)];
    const base = await firstBase(candidates, delta);
    if (!base) continue;
    try {
      report({ type: 'launch-progress', message: 'กำลังดาวน์โหลดส่วนที่เปลี่ยน…' });
      const packed = await downloadPatch({ delta, root, fetch, report, signal, hashFile: fileHash });
      report({ type: 'launch-progress', message: 'กำลังตรวจและเตรียมอัปเดต…' });
      // An interrupted run may have left this file, and `reconstruct` refuses an output that
      // exists.
      if ((await plainSize(output, 'Unsafe patch temporary')) !== undefined) await rm(output);
      await reconstruct(packed, base, output, item, delta, signal);
      report({
        type: 'update-differential',
        downloadedBytes: delta.bytes,
        installerBytes: item.bytes,
        savedBytes: item.bytes - delta.bytes,
      });
      return output;
    } catch (error) {
      // Removes a file only: a folder of this name would stay.
      await rm(output, { force: true }).catch(() => {});
      // After a pause, neither another patch nor the full download may start, so the error is
      // passed on. Other errors lead to the next patch.
      if (signal?.aborted) throw error;
      report({ type: 'update-differential-fallback' });
    }
  }
  return undefined;
}

async function firstBase(candidates: readonly string[], delta: Delta): Promise<string | undefined> {
  // A candidate that can't be read counts as one that doesn't match.
  for (const path of candidates) if (await isBase(path, delta).catch(() => false)) return path;
  return undefined;
}

/**
 * The size is compared before the digest, so that a file of the wrong length needn't be hashed.
 */
const isBase = async (path: string, { baseBytes, baseSha256 }: Delta): Promise<boolean> =>
  (await checkedParents(path)) &&
  (await plainSize(path, 'Linked base')) === baseBytes &&
  (await fileHash(path)) === baseSha256;

export async function reconstruct(
  packed: Uint8Array,
  base: string,
  output: string,
  item: Pick<Installer, 'bytes' | 'sha256'>,
  delta: Delta,
  signal?: AbortSignal,
): Promise<string> {
  // Checked before unpacking, so that only the announced bytes reach `gunzip` and the JSON parser.
  if (packed.length !== delta.bytes || sha(packed) !== delta.sha256) throw new Error('Patch checksum mismatch');
  const text = await promisify(gunzip)(packed, { maxOutputLength: RECIPE_BYTES });
  const recipe = JSON.parse(text.toString()) as Recipe;
  const sound =
    recipe.schema === 1 &&
    recipe.oldSha256 === delta.baseSha256 &&
    recipe.newSha256 === item.sha256 &&
    recipe.bytes === item.bytes &&
    Array.isArray(recipe.rows) &&
    recipe.rows.length <= MAX_ROWS;
  if (!sound) throw new Error('Invalid patch recipe');
  // Checked here again, because the patch was downloaded since `tryDelta` chose the base, and
  // other callers may come here directly.
  if (!(await isBase(base, delta).catch(() => false))) throw new Error('Unverified patch base');
  if (await lstat(output).catch(nothingMissing)) throw new Error('Patch output exists');

  const source = await open(base);
  try {
    // `wx` fails if the file has appeared since the check above.
    const target = await open(output, 'wx');
    try {
      const hash = createHash('sha256');
      const piece = Buffer.allocUnsafe(READ_BYTES);
      let size = 0;
      const write = async (bytes: Uint8Array): Promise<void> => {
        if (signal?.aborted) throw new Error('Patch paused');
        size += bytes.length;
        // Counted before writing, so bytes beyond the declared size never reach the disk.
        if (size > item.bytes) throw new Error('Patch exceeds declared installer');
        await writeAll(target, bytes, 'Incomplete patch output');
        hash.update(bytes);
      };
      for (const row of recipe.rows) {
        if (signal?.aborted) throw new Error('Patch paused');
        if (typeof row.data === 'string') {
          await write(literalBytes(row));
          continue;
        }
        let { at, end } = copiedRange(row, delta.baseBytes);
        while (at < end) {
          const { bytesRead } = await source.read(piece, 0, Math.min(READ_BYTES, end - at), at);
          // Zero bytes mean the end of the file. Without this error the loop would never end.
          if (!bytesRead) throw new Error('Incomplete patch base');
          // This is a view of `piece`, not a copy, so the write must finish before the next read
          // fills the buffer again.
          await write(piece.subarray(0, bytesRead));
          // A read may return less than was asked for, so the position moves by what really came.
          at += bytesRead;
        }
      }
      // The upper limit was kept while writing; this also finds an output that is too short or has
      // other content.
      if (size !== item.bytes || hash.digest('hex') !== item.sha256) {
        throw new Error('Reconstructed installer checksum mismatch');
      }
      // Puts the data on disk before the caller gives the file its final name.
      await target.sync();
      return output;
    } finally {
      await target.close();
    }
  } finally {
    await source.close();
  }
}

function literalBytes({ data = '', copy, bytes }: Row): Uint8Array {
  const literal = Buffer.from(data, 'base64');
  // Node skips invalid base64 characters silently, so the text must come out the same when encoded
  // again. `AQ` gives one byte but encodes to `AQ==`, and is refused.
  const canonical = data.length <= RECIPE_BYTES && literal.toString('base64') === data;
  if (!canonical || copy !== undefined || bytes !== undefined) throw new Error('Invalid patch literal');
  return literal;
}

/**
 * The defaults make a row without `copy` or `bytes` fail the check. With `copy` 100 and `bytes` 50
 * the range is 100 to 150, the end excluded, which needs a base of at least 150 bytes.
 */
function copiedRange({ copy = -1, bytes = 0 }: Row, baseBytes: number): { at: number; end: number } {
  const sound = Number.isSafeInteger(copy) && Number.isSafeInteger(bytes) && copy >= 0 && bytes >= 1;
  if (!sound || copy + bytes > baseBytes) throw new Error('Invalid patch copy');
  return { at: copy, end: copy + bytes };
}
