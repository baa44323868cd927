import { execFile, spawn, spawnSync } from 'node:child_process';
import { chmod, mkdir, writeFile } from 'node:fs/promises';
import { homedir } from 'node:os';
import { delimiter, dirname, join } from 'node:path';
import { promisify } from 'node:util';
import { downloadsOnWindows, opensAddresses, systemTool } from './windows.ts';

const run = promisify(execFile);

/** Where programs keep what they know about a player. */
export function appDataFolder(): string {
  const own = { win32: process.env.APPDATA, darwin: join(homedir(), 'Library/Application Support') };
  return own[process.platform as 'win32'] ?? process.env.XDG_CONFIG_HOME ?? join(homedir(), '.config');
}

/** Where the player keeps downloads. Linux names that folder in the player's language. */
export function downloadsFolder(): string {
  if (process.platform === 'win32') return downloadsOnWindows();
  const named = spawnSync('xdg-user-dir', ['DOWNLOAD'], { encoding: 'utf8' }).stdout?.trim();
  // The home itself stands for none.
  return named && named !== homedir() ? named : join(homedir(), 'Downloads');
}

const sharedData = (): string => process.env.XDG_DATA_HOME ?? join(homedir(), '.local/share');

/** Hands an address to the player's own browser. */
export function openExternally(url: string): void {
  const openers = { win32: [systemTool('rundll32.exe'), 'url.dll,FileProtocolHandler'], darwin: ['open'] };
  const [program, ...args] = openers[process.platform as 'win32'] ?? ['xdg-open'];
  spawn(program!, [...args, url], { stdio: 'ignore', detached: true })
    .on('error', () => {})
    .unref();
}

/** Starts a program that outlives this one. */
export async function startDetached(file: string, args: readonly string[]): Promise<void> {
  await chmod(file, 0o700);
  // An installer may need the Node.js that runs here; a program that was opened from a menu may have none on its path.
  const env = { ...process.env, PATH: `${process.env.PATH}${delimiter}${dirname(process.execPath)}` };
  const child = spawn(file, args, { env, stdio: 'ignore', detached: true, windowsHide: true });
  await new Promise((resolve, reject) => child.once('spawn', resolve).once('error', reject));
  child.unref();
}

/** Has the system hand addresses of a scheme to this program. On Windows its installer has seen to it. */
export async function registerProtocol(scheme: string, name: string): Promise<boolean> {
  if (process.platform === 'win32') return opensAddresses(scheme);
  if (process.platform !== 'linux') return false;
  const file = `${scheme}-link.desktop`;
  const folder = join(sharedData(), 'applications');
  // Without a desktop around it, `xdg-open` finds nothing below a folder with a space in its name.
  if (/\s/.test(folder) && !process.env.XDG_CURRENT_DESKTOP) return false;
  const command = [process.execPath, process.argv[1]!].map(quoted).join(' ');
  const lines = [
    '[Desktop Entry]',
    'Type=Application',
    `Name=${name}`,
    `Exec=${command} %u`,
    // A release that runs is known by its folder.
    `Path=${dirname(process.argv[1]!)}`,
    'NoDisplay=true',
    `MimeType=x-scheme-handler/${scheme};`,
    '',
  ];
  try {
    await mkdir(folder, { recursive: true });
    await writeFile(join(folder, file), lines.join('\n'));
    await run('xdg-mime', ['default', file, `x-scheme-handler/${scheme}`]);
    return true;
  } catch {
    return false;
  }
}

/**
 * An argument as such a file writes it. Without a desktop around it, `xdg-open` takes quotes for a part of the name, so
 * only what needs them has them. In there, every letter that would mean something is escaped twice over.
 */
export const quoted = (part: string): string =>
  /[\s"'`\\<>~|&;$*?#()%]/.test(part)
    ? `"${part.replace(/["`$\\]/g, '\\$&')}"`.replaceAll('\\', '\\\\').replaceAll('%', '%%')
    : part;
