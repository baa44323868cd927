import { execFile, spawn, spawnSync } from 'node:child_process';
import { chmod, mkdir, writeFile } from 'node:fs/promises';
import { homedir } from 'node:os';
import { delimiter, dirname, join } from 'node:path';
import { promisify } from 'node:util';
import { downloadsOnWindows, opensAddresses, systemTool } from './windows.ts';

const run = promisify(execFile);

/** The system's folder for programs' data about the player. */
export function appDataFolder(): string {
  const own = { win32: process.env.APPDATA, darwin: join(homedir(), 'Library/Application Support') };
  return own[process.platform as 'win32'] ?? process.env.XDG_CONFIG_HOME ?? join(homedir(), '.config');
}

/** The player's folder for downloads; on Linux its name depends on the language. */
export function downloadsFolder(): string {
  if (process.platform === 'win32') return downloadsOnWindows();
  const named = spawnSync('xdg-user-dir', ['DOWNLOAD'], { encoding: 'utf8' }).stdout?.trim();
  // `xdg-user-dir` returns the home folder if there is none for downloads.
  return named && named !== homedir() ? named : join(homedir(), 'Downloads');
}

const sharedData = (): string => process.env.XDG_DATA_HOME ?? join(homedir(), '.local/share');

/** Opens an address in the player's own browser. */
export function openExternally(url: string): void {
  const openers = { win32: [systemTool('rundll32.exe'), 'url.dll,FileProtocolHandler'], darwin: ['open'] };
  const [program, ...args] = openers[process.platform as 'win32'] ?? ['xdg-open'];
  spawn(program!, [...args, url], { stdio: 'ignore', detached: true })
    .on('error', () => {})
    .unref();
}

/** Starts a program that keeps running after this one. */
export async function startDetached(file: string, args: readonly string[]): Promise<void> {
  await chmod(file, 0o700);
  // Adds this Node.js to the PATH, as an installer may need it.
  const env = { ...process.env, PATH: `${process.env.PATH}${delimiter}${dirname(process.execPath)}` };
  const child = spawn(file, args, { env, stdio: 'ignore', detached: true, windowsHide: true });
  await new Promise((resolve, reject) => child.once('spawn', resolve).once('error', reject));
  child.unref();
}

/** Makes this program open addresses of a scheme. On Windows the installer does that. */
export async function registerProtocol(scheme: string, name: string): Promise<boolean> {
  if (process.platform === 'win32') return opensAddresses(scheme);
  if (process.platform !== 'linux') return false;
  const file = `${scheme}-link.desktop`;
  const folder = join(sharedData(), 'applications');
  // Without a desktop `xdg-open` can't find files in folders with a space in their name.
  if (/\s/.test(folder) && !process.env.XDG_CURRENT_DESKTOP) return false;
  const command = [process.execPath, process.argv[1]!].map(quoted).join(' ');
  const lines = [
    '[Desktop Entry]',
    'Type=Application',
    `Name=${name}`,
    `Exec=${command} %u`,
    // Running releases are recognised by their working folder.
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
 * Quotes an argument for a desktop entry. Without a desktop `xdg-open` takes quotes as part of the name, so they are
 * added only if needed. Special characters within quotes are escaped twice.
 */
export const quoted = (part: string): string =>
  /[\s"'`\\<>~|&;$*?#()%]/.test(part)
    ? `"${part.replace(/["`$\\]/g, '\\$&')}"`.replaceAll('\\', '\\\\').replaceAll('%', '%%')
    : part;
