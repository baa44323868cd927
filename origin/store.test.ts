/*
 * Drives a real Store on a temporary folder and counts how often it writes. Hundreds of changes
 * started at once must end up in a handful of writes, each promise must resolve only once its
 * change can be read from the file, and a change must be refused without a trace when writing
 * fails or the store is closed.
 */
import { mkdirSync, mkdtempSync, readFileSync, rmdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { Store } from './store.ts';

test('changes that wait share a write, and nobody hears that theirs is kept before it is', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'vesperun-'));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  const path = join(folder, 'city.json');
  const store = new Store(path);
  let writes = 0;
  // Store calls its own write through the instance, so this wrapper replaces it there. It counts
  // failed writes too, because finally runs either way.
  const write = store['write'].bind(store);
  store['write'] = () => write().finally(() => (writes += 1));
  const keep = (id: string): Promise<boolean> =>
    store.keep(() => void (store.state.players[id] = {} as never)).then(() => readFileSync(path, 'utf8').includes(id));
  const all = (name: string): string[] => Array.from({ length: 100 }, (_, i) => `${name}-${i}`);

  const early = all('early').map(keep);
  await keep('first');
  expect(new Set(await Promise.all([...early, ...all('late').map(keep)]))).toEqual(new Set([true]));
  expect(writes).toBeLessThanOrEqual(5);

  // A folder under the draft's name makes opening the draft fail. keep waits for one write before
  // it runs the change, so all 100 are rejected first and the players stay at 100 early, 1 first
  // and 100 late: 201.
  mkdirSync(`${path}.tmp`);
  const lost = await Promise.allSettled(all('lost').map(keep));
  expect(new Set(lost.map(({ status }) => status))).toEqual(new Set(['rejected']));
  expect(Object.keys(store.state.players)).toHaveLength(201);
  rmdirSync(`${path}.tmp`);
  expect(await keep('last')).toBe(true);

  // The next server has opened the file.
  await store.close();
  await expect(keep('after')).rejects.toThrow();
  expect(readFileSync(path, 'utf8')).not.toContain('after');
});
