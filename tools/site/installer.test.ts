import { spawnSync } from 'node:child_process';
import { existsSync, mkdirSync, mkdtempSync, readFileSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { delimiter, join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { makeInstaller } from './installer.ts';

function temporaryFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'vesperun-'));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  return folder;
}

const LONG = `resources/engine-live-v1/objects/${'0'.repeat(64)}${'1'.repeat(20)}.json`;

async function installers() {
  const folder = temporaryFolder();
  mkdirSync(join(folder, 'resources/engine-live-v1/objects'), { recursive: true });
  writeFileSync(join(folder, LONG), 'object'.repeat(9000));
  writeFileSync(join(folder, 'main.js'), 'one');
  const old = await makeInstaller(folder, '1.0.0');
  writeFileSync(join(folder, 'main.js'), 'two'.repeat(300));
  return { old, fresh: await makeInstaller(folder, '1.0.1') };
}

test('an installer replaces the release before it, or leaves it whole, and opens the program', async () => {
  const folder = temporaryFolder();
  const [bin, started, share] = ['bin', 'started', 'share'].map((name) => join(folder, name)) as [
    string,
    string,
    string,
  ];
  mkdirSync(bin);
  writeFileSync(join(bin, 'node'), `#!/bin/sh\necho "$@" >> "${started}"\n`, { mode: 0o755 });
  const env = { ...process.env, PATH: `${bin}${delimiter}${process.env.PATH}`, XDG_DATA_HOME: share, HOME: folder };
  const { old, fresh } = await installers();
  const home = join(share, 'vesperun');
  const main = join(home, 'current/main.js');
  for (const [installer, expected] of [
    [old, 'one'],
    // As on a disk that is full.
    [fresh.subarray(0, -8000), 'one'],
    [fresh, 'two'.repeat(300)],
  ] as const) {
    const file = join(folder, 'Setup.exe');
    writeFileSync(file, installer, { mode: 0o700 });
    spawnSync(file, ['/S', '/currentuser', '--updated', '--force-run'], { env });
    await vi.waitUntil(() => existsSync(started), 10_000);
    expect(readFileSync(main, 'utf8')).toBe(expected);
    expect(readFileSync(started, 'utf8')).toBe(`${main} --updated\n`);
    rmSync(started);
  }
  expect(readFileSync(join(home, 'current', LONG), 'utf8')).toHaveLength(54_000);
  expect(readdirSync(home)).toEqual(['current', expect.stringMatching(/^release-1\.0\.1\./)]);
});
