/**
 * The installer for Linux, as it runs on a player's machine. It lays each release into a folder of its own and switches
 * to it in one step, so that a release is there whole or not at all. Whatever goes wrong, the player gets the one that
 * stands.
 */
import { spawn, spawnSync } from 'node:child_process';
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  openSync,
  readSync,
  readdirSync,
  readlinkSync,
  renameSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { homedir } from 'node:os';
import { basename, join, resolve } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { takeInstanceLock } from '../../../app/runtime/instance.ts';
import { quoted } from '../../../app/runtime/system.ts';

/** Which release this installer carries, and where in its file the archive begins. */
declare const VERSION: string;
declare const ARCHIVE: number;

/** The program that started this installer takes a moment to close. */
const CLOSING_MS = 10_000;

const [node, setup, ...args] = process.argv.slice(2) as [string, string, ...string[]];
const archive = openSync(resolve(setup), 'r');
const updated = args.includes('--updated');
const share = process.env.XDG_DATA_HOME || join(homedir(), '.local/share');
const home = join(share, 'vesperun');
const current = join(home, 'current');
const main = join(current, 'main.js');
mkdirSync(home, { recursive: true });
// Whoever starts this may work in a release that has to go.
process.chdir(home);

// One at a time: a second one waits here until the first has ended, in whatever way.
await takeInstanceLock(home, () => {}, Infinity);
try {
  install();
  addToMenu();
} catch (error) {
  console.error((error as Error).message);
  process.exitCode = 1;
}
if (existsSync(main)) {
  play();
  for (const end = Date.now() + (updated ? CLOSING_MS : 0); !removeOld() && Date.now() < end;) await wait(200);
}
process.exit();

function install(): void {
  const fresh = mkdtempSync(join(home, `release-${VERSION}.`));
  try {
    // Whoever reads on gets the archive.
    readSync(archive, Buffer.alloc(ARCHIVE));
    const { status } = spawnSync('tar', ['-x', '-C', fresh], { stdio: [archive, 'ignore', 'inherit'] });
    if (status !== 0) throw new Error(`Vesperun ${VERSION} could not be unpacked.`);
    spawnSync('sync', ['-f', fresh]);
    symlinkSync(basename(fresh), `${fresh}.link`);
    renameSync(`${fresh}.link`, current);
  } catch (error) {
    rmSync(fresh, { recursive: true, force: true });
    throw error;
  }
}

function addToMenu(): void {
  const entries = join(share, 'applications');
  const lines = [
    '[Desktop Entry]',
    'Type=Application',
    'Name=Vesperun',
    'Categories=Game;',
    `Exec=${quoted(node)} ${quoted(main)}`,
    `Path=${current}`,
    `Icon=${current}/resources/ui-icons-v1/brand.png`,
    '',
  ];
  mkdirSync(entries, { recursive: true });
  writeFileSync(join(entries, 'vesperun.desktop'), lines.join('\n'));
}

/** The program works in the folder of its release, and so holds on to it until it ends. */
function play(): void {
  spawn(node, [main, ...(updated ? ['--updated'] : [])], { cwd: current, detached: true, stdio: 'ignore' }).unref();
}

/** Removes the releases that are neither installed nor running, and says whether no other is left. */
function removeOld(): boolean {
  const installed = readlinkSync(current);
  const others = readdirSync(home).filter((name) => name.startsWith('release-') && name !== installed);
  const used = readdirSync('/proc').flatMap(folderOf);
  // Processes name their folders without links on the way, and so does this one.
  const runs = (name: string): boolean => used.some((folder) => `${folder}/`.startsWith(`${process.cwd()}/${name}/`));
  const old = others.filter((name) => !runs(name));
  for (const name of old) rmSync(join(home, name), { recursive: true, force: true });
  return old.length === others.length;
}

/** Where a process of this player works. */
function folderOf(id: string): string[] {
  try {
    return [readlinkSync(`/proc/${id}/cwd`)];
  } catch {
    return [];
  }
}
