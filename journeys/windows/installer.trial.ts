/*
 * Takes the Windows program through its whole life under Wine: installation, play, an update, an
 * interrupted and a failed installation, and removal. publishedGame serves the built site and
 * makes an installer for any version asked for, openWine supplies the system, and installBrowser
 * connects the program to a real browser and records what they say. The test is one chain in which
 * each step builds on the files and programs left by the one before, so the steps can't be
 * reordered. It judges them by exit codes, recorded messages and the files on disk.
 */
import {
  copyFileSync,
  existsSync,
  mkdirSync,
  readFileSync,
  readdirSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { join, relative } from 'node:path';
import { expect, test, vi } from 'vitest';
import { publishDesktop } from '../../tools/site/desktop.ts';
import { filesIn } from '../../tools/site/files.ts';
import { makeWindowsInstaller } from '../../tools/site/windows/installer.ts';
import { openCity, temporaryFolder } from '../browser.ts';
import { useDisplay } from '../display.ts';
import { encrypt } from '../encrypted.ts';
import { installBrowser } from './browser.ts';
import { openWine } from './wine.ts';

useDisplay();

const [OLD, NEW] = ['0.0.1', '0.0.2'];
const UPDATE = ['/S', '/currentuser', '--updated', '--force-run'];
/**
 * String.raw keeps the doubled backslashes, because Wine's registry file writes the paths of keys
 * that way.
 */
const PROTOCOL = String.raw`[Software\\Classes\\vesperun\\shell\\open\\command]`;
const PATIENCE = { timeout: 300_000, interval: 100 };

/** The real game, with test versions of the program to install. */
async function publishedGame() {
  // Everything but `pc` is linked from the build, so the installers published here land in a
  // temporary folder and leave the build untouched.
  const site = temporaryFolder();
  for (const name of readdirSync('build/site')) {
    if (name !== 'pc') symlinkSync(join(process.cwd(), 'build/site', name), join(site, name));
  }
  const [folder, home] = [temporaryFolder(), temporaryFolder()];
  const { url } = await openCity({ site });
  const origin = await encrypt(url, home);
  const options = { root: process.cwd(), site, origin, folder, keys: temporaryFolder(), windows: makeWindowsInstaller };
  return {
    /** The home folder of the only browser that trusts the game's certificate. */
    home,
    async publish(version: string, ...extra: string[]): Promise<string> {
      // Emptied on each call, so a file packed into one version is absent from the next unless it
      // is named again.
      rmSync(join(folder, 'extra'), { recursive: true, force: true });
      if (extra.length) mkdirSync(join(folder, 'extra'), { recursive: true });
      for (const name of extra) writeFileSync(join(folder, 'extra', name), version);
      await publishDesktop({ ...options, version });
      return join(site, `pc/downloads/Vesperun-PC-${version}-Setup.exe`);
    },
  };
}

test('a player on Windows installs the program, plays, gets a new version, and removes it', async () => {
  const [game, wine] = await Promise.all([publishedGame(), openWine()]);
  const home = join(wine.home, 'AppData/Local/Programs/Vesperun');
  const data = join(wine.home, 'AppData/Roaming/Vesperun');
  const menu = join(wine.home, 'AppData/Roaming/Microsoft/Windows/Start Menu/Programs/Vesperun.lnk');
  const program = join(home, 'Vesperun.exe');
  // The file `current` names the release folder in use. It is read anew on each call, since an
  // update changes it.
  const release = (): string => join(home, 'releases', readFileSync(join(home, 'current'), 'utf8'));
  const version = (): string => JSON.parse(readFileSync(join(release(), 'package.json'), 'utf8')).version;

  /** With its folder as an argument the uninstaller runs until all is done, but can't delete itself. */
  const uninstall = () =>
    wine.run(join(home, 'Uninstall.exe'), '/S', `_?=${home.replace(wine.disk, 'C:').replaceAll('/', '\\')}`);

  const oldSetup = await game.publish(OLD, 'once.txt');
  expect(await wine.run(oldSetup, '/S')).toBe(0);
  expect(version()).toBe(OLD);
  expect(existsSync(menu)).toBe(true);
  // Wine's server keeps registry changes in memory and has written them out by the time it ends,
  // so the file is read only after this.
  await wine.idle();
  expect(wine.registry()).toContain(PROTOCOL);

  expect(await wine.run(program), 'without a browser').toBe(1);
  // Closes the window with the message, which stays open until then.
  await vi.waitUntil(async () => (await wine.run('taskkill', '/f', '/im', 'wscript.exe')) === 0, PATIENCE);

  const browser = await installBrowser(wine.disk, program, game.home);
  // All parts must occur in one and the same message. Messages recorded before the call count too,
  // which is why `close` empties the list between runs.
  const heard = (...parts: string[]): Promise<unknown> =>
    vi.waitUntil(() => browser.said.some((each) => parts.every((part) => each.includes(part))), PATIENCE);
  const plays = async (as: string): Promise<void> => {
    await heard('--user-agent=', `VesperunPC/${as}`);
    await heard('Page.frameNavigated', '/play?renderer=');
  };
  // The order matters: if the list were emptied before all programs had ended, late messages could
  // pass for those of the next start. It is emptied in place because the browser's side keeps
  // adding to this same array.
  const close = async (): Promise<void> => {
    browser.close();
    await wine.idle();
    browser.said.length = 0;
  };
  void wine.run(program);
  await heard('"latest', OLD);
  await heard('launch-ready');
  await close();

  // With the old installer in Downloads, most of the new one needn't be downloaded.
  copyFileSync(oldSetup, join(wine.home, `Downloads/Vesperun-PC-${OLD}-Setup.exe`));
  // Two files of the player, one beside the program and one inside the old release. The paths are
  // fixed now, while `release()` still gives the old folder, and both files must survive the
  // update and the removal.
  const own = [home, join(release(), 'resources')].map((folder) => relative(home, join(folder, 'mine.txt')));
  for (const file of own) writeFileSync(join(home, file), 'mine');
  const newSetup = await game.publish(NEW);
  void wine.run(program);
  await heard('update-differential', 'savedBytes');
  await plays(NEW);
  expect(version()).toBe(NEW);
  // Lists what lies outside the current release. After the update this must be the installed files
  // and the player's own, so nothing else of the old release may remain.
  const others = () => filesIn(home, '.').filter((file) => !join(home, file).startsWith(release()));
  const installed = ['Uninstall.exe', 'Vesperun.exe', 'current', ...own].sort();
  expect(others()).toEqual(installed);

  // While the program runs, further starts only pass on their arguments, and nothing of it is removed.
  expect(await wine.run(program)).toBe(0);
  const [id, ticket] = ['a'.repeat(32), 'b'.repeat(43)];
  await wine.run(program, `vesperun://google-auth/return?id=${id}&ticket=${ticket}`);
  await heard('vsp-google-auth', id);
  // Refused with 21 while the program runs; the same call returns 0 further down, once it has
  // stopped.
  expect(await wine.run(program, '--uninstall-client-cache')).toBe(21);
  expect(await uninstall()).toBe(2);
  expect(version()).toBe(NEW);
  await close();

  // An installer killed while it replaces files leaves a program that starts; the next one cleans up.
  const killed = wine.start(oldSetup, ...UPDATE);
  // Catches the moment when `Vesperun.exe.new` is gone but `current.new` is still there. It is
  // brief, hence the check every millisecond, and the wait also ends if the installer exits first.
  const replaces = () => existsSync(join(home, 'current.new')) && !existsSync(join(home, 'Vesperun.exe.new'));
  await vi.waitUntil(() => replaces() || killed.exitCode !== null, { ...PATIENCE, interval: 1 });
  killed.kill('SIGKILL');
  expect(await wine.run(program, '--uninstall-client-cache')).toBe(0);
  expect(await wine.run(newSetup, '/S')).toBe(0);
  expect(others()).toEqual(installed);

  // An installer that can't replace one file leaves everything as it was, and starts the program.
  own.push('current.new/mine.txt');
  // A folder with a file in it now occupies the name `current.new`, which the installer needs for
  // a file of its own. `installed` was copied earlier and doesn't change with `own`.
  mkdirSync(join(home, 'current.new'));
  writeFileSync(join(home, own.at(-1)!), 'mine');
  const before = filesIn(home, '.');
  expect(await wine.run(oldSetup, ...UPDATE)).toBe(2);
  expect(filesIn(home, '.')).toEqual(before);
  await plays(NEW);
  await close();

  expect(readdirSync(data)).toContain('release-channel-v1');
  expect(await uninstall()).toBe(0);
  await wine.idle();
  expect(filesIn(home, '.')).toEqual(['Uninstall.exe', ...own].sort());
  expect(readdirSync(data)).not.toContain('release-channel-v1');
  // Removal takes the release data but leaves the player's browser profile.
  expect(existsSync(join(data, 'Partitions/vesperun-game/Preferences'))).toBe(true);
  expect(existsSync(menu)).toBe(false);
  expect(wine.registry()).not.toContain('Vesperun');
});
