import { randomBytes } from 'node:crypto';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { gunzipSync } from 'node:zlib';
import { expect, onTestFinished, test } from 'vitest';
import { reconstruct } from '../../app/lib/updates/installer-delta.ts';
import { sha256 } from './channel.ts';
import { makePatch } from './patch.ts';

const part = randomBytes(100_000);
const other = randomBytes(100_000);
const some = randomBytes(300);
const between = Buffer.from('between');
const MOST_ROWS = 100;
/** The first file cut into more pieces than a recipe may have rows. */
const scattered = Array.from({ length: MOST_ROWS }, (_, piece) => [
  part.subarray(piece * 50, piece * 50 + 40),
  between,
]);

test.each<[string, Buffer[], Buffer[], number]>([
  ['begins with three bytes more', [part], [Buffer.from('new'), part], 400],
  ['lost a few bytes and has its halves swapped', [part, some, other], [other, part.subarray(7)], 400],
  ['has some bytes of its own', [part, other], [part, some, other, some], 1500],
  ['is shorter than any range', [part], [Buffer.from('new')], 400],
  ['shares nothing', [part], [other], 110_000],
  ['shares only crumbs', [part], scattered.flat(), 5000],
])('the program makes an installer that %s of a small patch', async (_, from, to, most) => {
  const [old, fresh] = [Buffer.concat(from), Buffer.concat(to)];
  const patch = makePatch(old, fresh, MOST_ROWS);
  expect(patch.length).toBeLessThan(most);
  expect(JSON.parse(gunzipSync(patch).toString()).rows.length).toBeLessThanOrEqual(MOST_ROWS);
  const folder = mkdtempSync(join(tmpdir(), 'vesperun-'));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  const base = join(folder, 'old');
  writeFileSync(base, old);
  const item = { bytes: fresh.length, sha256: sha256(fresh) };
  const described = { baseVersion: '1.0.0', baseBytes: old.length, baseSha256: sha256(old), url: '' };
  const delta = { ...described, bytes: patch.length, sha256: sha256(patch) };
  const output = await reconstruct(patch, base, join(folder, 'new'), item, delta);
  expect(readFileSync(output).equals(fresh)).toBe(true);
});
