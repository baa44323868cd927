import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  readdirSync,
  readlinkSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { delimiter, join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { makeInstaller } from './installer.ts';

/**
 * Call it only while a test runs, since the folder's removal is tied to the end of that test.
 */
function temporaryFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'vesperun-'));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  return folder;
}

/**
 * A path of 122 characters, 89 of them in the file name, to show that long names survive packing
 * and unpacking.
 */
const LONG = `resources/engine-live-v1/objects/${'0'.repeat(64)}${'1'.repeat(20)}.json`;
/**
 * The installer takes all four, but the program it opens must be given `--updated` alone.
 */
const UPDATE = ['/S', '/currentuser', '--updated', '--force-run'];

/** A player's home folder and installers of two releases; the installed programs only log that they were started. */
async function player() {
  const folder = temporaryFolder();
  const [bin, share, started, program] = ['bin', 'share', 'started', 'program'].map((name) => join(folder, name)) as [
    string,
    string,
    string,
    string,
  ];
  // `share` isn't created, so the installer has to cope with a missing data folder.
  mkdirSync(bin);
  // Logs the arguments if the first one ends in `main.js`, and hands all other calls to the real
  // Node.js, so scripts that the installer runs with `node` still work.
  const node = `#!/bin/sh\ncase $1 in *main.js) echo "$@" >> "${started}" ;; *) exec "${process.execPath}" "$@" ;; esac\n`;
  writeFileSync(join(bin, 'node'), node, { mode: 0o755 });
  // `bin` comes first in the path, so the wrapper is found before any installed `node`. The other
  // two variables keep the installation inside the temporary folder.
  const env = { ...process.env, PATH: `${bin}${delimiter}${process.env.PATH}`, XDG_DATA_HOME: share, HOME: folder };

  mkdirSync(join(program, 'resources/engine-live-v1/objects'), { recursive: true });
  writeFileSync(join(program, LONG), 'object'.repeat(9000));
  writeFileSync(join(program, 'release.json'), '{}');
  writeFileSync(join(program, 'main.js'), 'one');
  const old = await makeInstaller(program, '1.0.0');
  // Both installers are made from this one folder, so the first must be finished before the file
  // changes.
  writeFileSync(join(program, 'main.js'), 'two'.repeat(300));
  const fresh = await makeInstaller(program, '1.0.1');

  const file = join(folder, 'Setup.sh');
  const home = join(share, 'vesperun');
  return {
    folder,
    env,
    old,
    fresh,
    home,
    main: join(home, 'current/main.js'),
    entry: join(share, 'applications/vesperun.desktop'),
    releases: () => readdirSync(home).filter((name) => name !== 'current'),
    save(installer: Buffer): string {
      // The mode counts only when the file is created; later saves overwrite the content and leave
      // it executable.
      writeFileSync(file, installer, { mode: 0o700 });
      return file;
    },
    async started(): Promise<string> {
      await vi.waitUntil(() => existsSync(started), 10_000);
      const said = readFileSync(started, 'utf8');
      // Removes the log, so that the next call waits for a new start instead of reading this one
      // again.
      rmSync(started);
      return said;
    },
  };
}

test('an installer replaces the release before it, or leaves it whole, and opens the program', async () => {
  const { env, old, fresh, home, main, save, started, releases } = await player();
  for (const [installer, status, expected] of [
    [old, 0, 'one'],
    // As if the disk were full.
    [fresh.subarray(0, -8000), 1, 'one'],
    [fresh, 0, 'two'.repeat(300)],
  ] as const) {
    expect(spawnSync(save(installer), UPDATE, { env }).status).toBe(status);
    expect(readFileSync(main, 'utf8')).toBe(expected);
    // Holds for the cut-off installer too: it fails with status 1, yet still opens the release
    // that was there before.
    expect(await started()).toBe(`${main} --updated\n`);
  }
  expect(readFileSync(join(home, 'current', LONG), 'utf8')).toHaveLength(54_000);
  // One folder after three runs: the old release is gone, and the failed run has left nothing
  // behind.
  expect(releases()).toEqual([expect.stringMatching(/^release-1\.0\.1\./)]);
});

test('an installer stays the file that players have until its program changes', async () => {
  const program = temporaryFolder();
  const game = 'resources/engine-live-v1';
  mkdirSync(join(program, game), { recursive: true });
  // Writes only the files given, so each call builds on the folder as the last one left it.
  const make = async (files: Record<string, string>, held?: Buffer): Promise<Buffer> => {
    for (const [file, content] of Object.entries(files)) writeFileSync(join(program, file), content);
    return makeInstaller(program, '1.0.0', held);
  };
  const first = await make({
    'main.js': 'one',
    'release.json': '{"buildDate":"monday"}',
    [`${game}/index.json`]: 'one',
  });
  // `toBe` asks for the very same buffer, not an equal one: a new build date or game index alone
  // makes no new installer.
  expect(await make({ 'release.json': '{"buildDate":"tuesday"}', [`${game}/index.json`]: 'two' }, first)).toBe(first);
  const second = await make({ 'main.js': 'two' }, first);
  // The date that was passed over before comes along once `main.js` changes.
  expect(second.includes('tuesday')).toBe(true);
});

test('an installer that is started many times, and killed, leaves a whole program', async () => {
  const { env, fresh, main, save, releases } = await player();
  const file = save(fresh);
  const runs = Array.from({ length: 8 }, () => spawn(file, { env, stdio: 'ignore' }));
  // Polls every 5 ms, so that the kills come right after the first release appears, when other
  // runs may still be at work.
  await vi.waitUntil(() => existsSync(main), { timeout: 10_000, interval: 5 });
  runs.slice(0, 4).forEach((run) => run.kill('SIGKILL'));
  // A run that has already ended won't emit `exit` again, and waiting for it would hang. An exit
  // code of 0 counts as ended, because `??` skips only null and undefined.
  await Promise.all(runs.map((run) => run.exitCode ?? run.signalCode ?? once(run, 'exit')));
  expect(readFileSync(main, 'utf8')).toBe('two'.repeat(300));
  expect(releases()).toHaveLength(1);
});

test('a release that runs keeps its files until it ends', async () => {
  const { env, old, fresh, home, save, releases } = await player();
  spawnSync(save(old), { env });
  const [first] = releases();
  // Stands in for the running program: its working folder is the release that `current` points to
  // at this moment.
  const running = spawn('sleep', ['60'], { cwd: join(home, 'current') });
  await once(running, 'spawn');
  spawnSync(save(fresh), { env });
  // The link holds a bare folder name, so it can be compared with the listing directly.
  expect(releases()).toEqual([first, readlinkSync(join(home, 'current'))]);
  running.kill();
  // Without this wait, the process could still occupy its folder when the next installer looks.
  await once(running, 'exit');
  spawnSync(save(fresh), { env });
  expect(releases()).toEqual([readlinkSync(join(home, 'current'))]);
});

test.each([
  ['no Node.js', undefined],
  ['an old Node.js', "Object.defineProperty(process, 'versions', { value: { node: '18.19.1' } });"],
])('with %s an installer says what is missing, and changes nothing', async (_, old) => {
  const { folder, env, fresh, home, entry, save } = await player();
  // Becomes the whole search path, so the installer finds just the commands placed here: `sh`,
  // `zenity` and, in the second case, `node`.
  const bin = join(folder, 'tools');
  const shown = join(folder, 'shown');
  mkdirSync(bin);
  symlinkSync('/bin/sh', join(bin, 'sh'));
  writeFileSync(join(bin, 'zenity'), `#!/bin/sh\necho "$@" > "${shown}"\n`, { mode: 0o755 });
  if (old) {
    writeFileSync(join(bin, 'old.cjs'), old);
    // Loads `old.cjs` before anything else, so that the real Node.js reports version 18.19.1.
    writeFileSync(join(bin, 'node'), `#!/bin/sh\nexec "${process.execPath}" -r "${bin}/old.cjs" "$@"`, { mode: 0o755 });
  }
  const { status, stderr } = spawnSync(save(fresh), { env: { ...env, PATH: bin, DISPLAY: ':0' } });
  expect(status).toBe(1);
  for (const said of [String(stderr), readFileSync(shown, 'utf8')]) expect(said).toContain('https://nodejs.org');
  // Neither the program's folder nor its menu entry exists, so the check has to come before the
  // first write.
  expect([existsSync(home), existsSync(entry)]).toEqual([false, false]);
});
