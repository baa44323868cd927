import { execFile, spawn } from 'node:child_process';
import { chmod, mkdir, writeFile } from 'node:fs/promises';
import { homedir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';

const run = promisify(execFile);

/** Where programs keep what they know about a player. */
export function appDataFolder(): string {
  const own = { win32: process.env.APPDATA, darwin: join(homedir(), 'Library/Application Support') };
  return own[process.platform as 'win32'] ?? process.env.XDG_CONFIG_HOME ?? join(homedir(), '.config');
}

export const downloadsFolder = (): string => join(homedir(), 'Downloads');

const sharedData = (): string => process.env.XDG_DATA_HOME ?? join(homedir(), '.local/share');

/** Hands an address to the player's own browser. */
export function openExternally(url: string): void {
  const [program, ...args] = { win32: ['explorer.exe'], darwin: ['open'] }[process.platform as string] ?? ['xdg-open'];
  spawn(program!, [...args, url], { stdio: 'ignore', detached: true })
    .on('error', () => {})
    .unref();
}

/** Starts a program that outlives this one. */
export async function startDetached(file: string, args: readonly string[]): Promise<void> {
  await chmod(file, 0o700);
  const child = spawn(file, args, { stdio: 'ignore', detached: true, windowsHide: true });
  await new Promise((resolve, reject) => child.once('spawn', resolve).once('error', reject));
  child.unref();
}

/** Has the system hand addresses of a scheme to this program. Elsewhere than here, installers see to it. */
export async function registerProtocol(scheme: string, name: string): Promise<boolean> {
  if (process.platform !== 'linux') return false;
  const file = `${scheme}-link.desktop`;
  const folder = join(sharedData(), 'applications');
  const command = [process.execPath, process.argv[1]!].map(quoted).join(' ');
  const lines = [
    '[Desktop Entry]',
    'Type=Application',
    `Name=${name}`,
    `Exec=${command} %u`,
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

/** An argument as such a file writes it: with every letter that would mean something, twice over. */
const quoted = (part: string): string =>
  `"${part.replace(/["`$\\]/g, '\\$&')}"`.replaceAll('\\', '\\\\').replaceAll('%', '%%');
