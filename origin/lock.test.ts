/*
 * Checks that a state has one holder at a time, first among rivals within one process, then
 * against a child process that is killed.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { AlreadyOpen, lockState } from './lock.ts';

/**
 * The import is resolved from the working directory, so the tests must run from the project's
 * root. The open ports keep this program alive.
 */
const HOLDER = `
  import { lockState } from './origin/lock.ts';
  (await lockState(process.argv[1])).announce('http://127.0.0.1:1');
  console.log('held');
`;

let folder: string;
let state: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'vesperun-'));
  state = join(folder, 'city.json');
});
afterEach(() => rmSync(folder, { recursive: true, force: true }));

test('of all who open a state at once one wins, the others read where it is, and the next may follow it', async () => {
  // The second round succeeds only if `release` has freed the ports of the first.
  for (const round of [1, 2]) {
    const url = `http://127.0.0.1:${round}`;
    const all = await Promise.allSettled(
      Array.from({ length: 8 }, async () => {
        const lock = await lockState(state);
        // The losers wait for this address; without it they would give up after five seconds and
        // know none.
        lock.announce(url);
        return lock;
      }),
    );
    const won = all.filter((one) => one.status === 'fulfilled');
    expect(won).toHaveLength(1);
    for (const one of all) if (one.status === 'rejected') expect(one.reason).toMatchObject({ url });
    won[0]!.value.release();
  }
});

test('a server that was killed holds up nobody', async () => {
  const args = ['--import', 'tsx', '--input-type=module', '-e', HOLDER, state];
  const holder = spawn(process.execPath, args, { stdio: ['ignore', 'pipe', 'inherit'] });
  await once(holder.stdout, 'data');
  await expect(lockState(state)).rejects.toThrow(AlreadyOpen);
  // Listens before the kill, so that the exit can't be missed.
  const gone = once(holder, 'exit');
  holder.kill('SIGKILL');
  await gone;
  (await lockState(state)).release();
});
