import { spawn, spawnSync } from 'node:child_process';
import { existsSync, mkdtempSync, readFileSync, readdirSync, rmSync } from 'node:fs';
import { homedir, tmpdir } from 'node:os';
import { dirname, join } from 'node:path';

/** What the program asks Windows. */
export interface Windows {
  env: Readonly<Record<string, string | undefined>>;
  /** The values of a key of the registry, as its own tool writes them into a file. */
  registry(key: string): string;
}

export const windows: Windows = { env: process.env, registry: exportKey };

/** Every Windows has the first; whoever removed it has the other. */
const BROWSERS = [
  { folder: 'Microsoft/Edge/Application', program: 'msedge.exe' },
  { folder: 'Google/Chrome/Application', program: 'chrome.exe' },
];
const PROGRAM_FOLDERS = ['ProgramFiles(x86)', 'ProgramFiles', 'LOCALAPPDATA'];
const APP_PATHS = 'Software\\Microsoft\\Windows\\CurrentVersion\\App Paths';

const SHELL_FOLDERS = 'HKCU\\Software\\Microsoft\\Windows\\CurrentVersion\\Explorer\\User Shell Folders';
const DOWNLOADS = '{374DE290-123F-4565-9164-39C4925E467B}';

export function browserOnWindows(system = windows): string | undefined {
  const usual = BROWSERS.flatMap(({ folder, program }) =>
    PROGRAM_FOLDERS.flatMap((name) => system.env[name] ?? []).map((root) => join(root, folder, program)),
  );
  const found = usual.find(existsSync);
  if (found) return found;
  for (const { program } of BROWSERS) {
    for (const root of ['HKCU', 'HKLM']) {
      const path = textOf(system, `${root}\\${APP_PATHS}\\${program}`);
      if (path && existsSync(path)) return path;
    }
  }
  return undefined;
}

/** The release of a browser that says it to nobody: its files lie in a folder beside it that is named after it. */
export function releaseBeside(browser: string): string | undefined {
  const releases = readdirSync(dirname(browser)).flatMap((name) => /^(\d+)(\.\d+){3}/.exec(name)?.[1] ?? []);
  return releases.sort((a, b) => Number(b) - Number(a))[0];
}

/** Where the player keeps downloads, wherever they have moved that folder to. */
export function downloadsOnWindows(system = windows): string {
  const folder = textOf(system, SHELL_FOLDERS, DOWNLOADS);
  return folder && existsSync(folder) ? folder : join(homedir(), 'Downloads');
}

/** Whether addresses of a scheme are handed to this very program. Its installer asks for them. */
export function opensAddresses(scheme: string, program = process.execPath, system = windows): boolean {
  const command = textOf(system, `HKCU\\Software\\Classes\\${scheme}\\shell\\open\\command`);
  return command?.toLowerCase().startsWith(`"${program.toLowerCase()}"`) ?? false;
}

/** A text of the registry, or a key's own one. Names of variables in it are filled in. */
function textOf({ env, registry }: Windows, key: string, name?: string): string | undefined {
  const start = name === undefined ? '@=' : `"${name}"=`;
  const line = registry(key)
    .replace(/\\\r?\n */g, '')
    .split(/\r?\n/)
    .find((each) => each.startsWith(start));
  const value = line?.slice(start.length);
  if (value?.startsWith('"')) return value.slice(1, -1).replace(/\\(.)/g, '$1');
  // A text with variables comes as the bytes of its letters.
  const [, bytes] = /^hex\(2\):(.*)$/.exec(value ?? '') ?? [];
  const text = bytes && Buffer.from(bytes.replaceAll(',', ''), 'hex').toString('utf16le').split('\0')[0];
  return text?.replace(/%([^%]+)%/g, (whole, variable: string) => env[variable] ?? whole);
}

/** A tool of Windows by its whole path: by its name alone, a file beside the program could pass for it. */
export const systemTool = (name: string): string => join(process.env.SystemRoot ?? 'C:\\Windows', 'System32', name);

/** Runs one of the program's own scripts, which outlives it and may open a window. */
export function runScript(file: string, ...args: string[]): void {
  spawn(systemTool('wscript.exe'), [file, ...args], { stdio: 'ignore', detached: true })
    .on('error', () => {})
    .unref();
}

/** What the tool prints loses the letters of other languages; what it writes to a file doesn't. */
function exportKey(key: string): string {
  const folder = mkdtempSync(join(tmpdir(), 'vesperun-'));
  const file = join(folder, 'key.reg');
  try {
    spawnSync(systemTool('reg.exe'), ['export', key, file, '/y'], { stdio: 'ignore', windowsHide: true });
    return existsSync(file) ? readFileSync(file, 'utf16le') : '';
  } finally {
    rmSync(folder, { recursive: true, force: true });
  }
}
