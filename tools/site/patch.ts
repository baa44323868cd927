import { gzipSync } from 'node:zlib';
import { MAX_ROWS } from '../../app/lib/updates/installer-delta.ts';
import { sha256 } from './channel.ts';

/** A range of the old file, or new data. */
type Row = { copy: number; bytes: number } | { data: string };

/** Shorter ranges would take as much space as their data. */
const SHORTEST = 32;
const FACTOR = 0x01000193;

/** Makes the recipe that turns one installer into another. */
export function makePatch(old: Buffer, fresh: Buffer, mostRows = MAX_ROWS): Buffer {
  let rows = rowsFor(old, fresh, SHORTEST);
  // If there are too many rows, only longer common ranges are used.
  for (let size = 4 * SHORTEST; rows.length > mostRows; size *= 4) rows = rowsFor(old, fresh, size);
  const recipe = { schema: 1, oldSha256: sha256(old), newSha256: sha256(fresh), bytes: fresh.length, rows };
  return gzipSync(JSON.stringify(recipe));
}

/**
 * Finds blocks of the old file in the new one by a rolling hash, as inserted data can move them by any distance. Each
 * match is extended in both directions.
 */
function rowsFor(old: Buffer, fresh: Buffer, size: number): Row[] {
  const find = indexBlocks(old, size);
  const rows: Row[] = [];
  let done = 0;
  const write = (end: number): void => {
    if (end > done) rows.push({ data: fresh.toString('base64', done, end) });
    done = end;
  };

  let hash = hashAt(fresh, 0, size);
  const leaving = powerOf(FACTOR, size);
  for (let at = 0; at + size <= fresh.length;) {
    const found = find(hash);
    const bytes = found < 0 ? 0 : commonBytes(old, found, fresh, at);
    if (bytes < size) {
      hash = (Math.imul(hash, FACTOR) + (fresh[at + size] ?? 0) - Math.imul(leaving, fresh[at]!)) | 0;
      at += 1;
      continue;
    }
    let before = 0;
    while (at - before > done && found > before && old[found - before - 1] === fresh[at - before - 1]) before += 1;
    write(at - before);
    rows.push({ copy: found - before, bytes: before + bytes });
    at += bytes;
    done = at;
    hash = hashAt(fresh, at, size);
  }
  write(fresh.length);
  return rows;
}

/** Returns a function that finds a block by its hash; of several equal blocks, the first. */
function indexBlocks(bytes: Buffer, size: number): (hash: number) => number {
  const blocks = Math.floor(bytes.length / size);
  const bits = Math.min(26, Math.ceil(Math.log2(blocks + 1)) + 2);
  const slotOf = (hash: number): number => Math.imul(hash, 0x9e3779b1) >>> (32 - bits);
  const places = new Int32Array(2 ** bits).fill(-1);
  for (let block = blocks - 1; block >= 0; block -= 1) {
    places[slotOf(hashAt(bytes, block * size, size))] = block * size;
  }
  return (hash) => places[slotOf(hash)]!;
}

function hashAt(bytes: Buffer, from: number, size: number): number {
  let hash = 0;
  for (let at = from; at < from + size; at += 1) hash = (Math.imul(hash, FACTOR) + (bytes[at] ?? 0)) | 0;
  return hash;
}

function powerOf(factor: number, times: number): number {
  let power = 1;
  for (let time = 0; time < times; time += 1) power = Math.imul(power, factor);
  return power;
}

function commonBytes(old: Buffer, from: number, fresh: Buffer, at: number): number {
  const most = Math.min(old.length - from, fresh.length - at);
  let count = 0;
  while (count < most && old[from + count] === fresh[at + count]) count += 1;
  return count;
}
