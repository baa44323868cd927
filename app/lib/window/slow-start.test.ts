import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { temporaryFolder } from '../../testing.ts';
import { tellIfSlow } from './slow-start.ts';

test.runIf(process.platform === 'linux')(
  'a slow start is announced, and the message goes when it is over',
  async () => {
    const folder = temporaryFolder();
    const note = join(folder, 'shown');
    // Because of exec, sleep keeps the number that the shell wrote down.
    writeFileSync(join(folder, 'zenity'), `#!/bin/sh\necho $$ > "${note}"\nexec sleep 60\n`, { mode: 0o755 });
    vi.stubEnv('PATH', `${folder}:${process.env.PATH}`);
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    onTestFinished(() => void vi.useRealTimers().unstubAllEnvs());

    const opened = tellIfSlow(folder);
    vi.advanceTimersByTime(9000);
    expect(vi.getTimerCount()).toBe(1);
    vi.advanceTimersByTime(1000);
    // Waits for the line break, too, so that a file still empty isn't taken for the number.
    await expect.poll(() => existsSync(note) && readFileSync(note, 'utf8')).toMatch(/\d\n/);
    vi.advanceTimersByTime(1000);
    const runs = (): boolean => existsSync(`/proc/${readFileSync(note, 'utf8').trim()}/cmdline`);
    expect(runs()).toBe(true);
    opened();
    await expect.poll(runs).toBe(false);
  },
);
