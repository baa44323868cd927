/**
 * The installer for Linux, as it runs on a player's machine. It unpacks each release into its own folder and then
 * switches to it in one step. If anything fails, the installed release stays.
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

/** The release that this installer contains, and where its archive begins in the file. */
declare const VERSION: string;
declare const ARCHIVE: number;

/** Time for the program that started this installer to close. */
const CLOSING_MS = 10_000;

const [node, setup, ...args] = process.argv.slice(2) as [string, string, ...string[]];
const archive = openSync(resolve(setup), 'r');
const updated = args.includes('--updated');
const share = process.env.XDG_DATA_HOME || join(homedir(), '.local/share');
const home = join(share, 'vesperun');
const current = join(home, 'current');
const main = join(current, 'main.js');
mkdirSync(home, { recursive: true });
// The current folder may belong to a release that will be removed.
process.chdir(home);

// Only one installer may run at a time: a second one waits here until the first has ended.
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
    // The file position is now at the archive, which `tar` reads from there.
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

/** Starts the program in its release's folder, which marks that release as in use. */
function play(): void {
  spawn(node, [main, ...(updated ? ['--updated'] : [])], { cwd: current, detached: true, stdio: 'ignore' }).unref();
}

/** Removes releases that are neither installed nor running; returns whether all others could be removed. */
function removeOld(): boolean {
  const installed = readlinkSync(current);
  const others = readdirSync(home).filter((name) => name.startsWith('release-') && name !== installed);
  const used = readdirSync('/proc').flatMap(folderOf);
  // Resolves links, as the system lists the folders of processes without them.
  const runs = (name: string): boolean => used.some((folder) => `${folder}/`.startsWith(`${process.cwd()}/${name}/`));
  const old = others.filter((name) => !runs(name));
  for (const name of old) rmSync(join(home, name), { recursive: true, force: true });
  return old.length === others.length;
}

/** The working folder of a process, if it belongs to this player. */
function folderOf(id: string): string[] {
  try {
    return [readlinkSync(`/proc/${id}/cwd`)];
  } catch {
    return [];
  }
}
