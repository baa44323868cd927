import { spawn, spawnSync, type ChildProcess } from 'node:child_process';
import { existsSync, mkdtempSync, readFileSync, readdirSync, rmSync } from 'node:fs';
import { homedir, tmpdir } from 'node:os';
import { dirname, join } from 'node:path';

/** What the program needs from Windows; tests replace it. */
export interface Windows {
  env: Readonly<Record<string, string | undefined>>;
  /** The values of a registry key, as the registry tool exports them. */
  registry(key: string): string;
}

export const windows: Windows = { env: process.env, registry: exportKey };

/** Every Windows has the first of these browsers, unless the player removed it. */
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

/** Version of a browser that can't be asked for it: next to it is a folder with that name. */
export function releaseBeside(browser: string): string | undefined {
  const releases = readdirSync(dirname(browser)).flatMap((name) => /^(\d+)(\.\d+){3}/.exec(name)?.[1] ?? []);
  return releases.sort((a, b) => Number(b) - Number(a))[0];
}

/** The player's folder for downloads, which may have been moved. */
export function downloadsOnWindows(system = windows): string {
  const folder = textOf(system, SHELL_FOLDERS, DOWNLOADS);
  return folder && existsSync(folder) ? folder : join(homedir(), 'Downloads');
}

/** Whether this program opens addresses of a scheme; the installer registers it. */
export function opensAddresses(scheme: string, program = process.execPath, system = windows): boolean {
  const command = textOf(system, `HKCU\\Software\\Classes\\${scheme}\\shell\\open\\command`);
  return command?.toLowerCase().startsWith(`"${program.toLowerCase()}"`) ?? false;
}

/** A text from the registry, with its variables replaced. Without a name it is the key's default value. */
function textOf({ env, registry }: Windows, key: string, name?: string): string | undefined {
  const start = name === undefined ? '@=' : `"${name}"=`;
  const line = registry(key)
    .replace(/\\\r?\n */g, '')
    .split(/\r?\n/)
    .find((each) => each.startsWith(start));
  const value = line?.slice(start.length);
  if (value?.startsWith('"')) return value.slice(1, -1).replace(/\\(.)/g, '$1');
  // A text with variables is exported as hexadecimal bytes.
  const [, bytes] = /^hex\(2\):(.*)$/.exec(value ?? '') ?? [];
  const text = bytes && Buffer.from(bytes.replaceAll(',', ''), 'hex').toString('utf16le').split('\0')[0];
  return text?.replace(/%([^%]+)%/g, (whole, variable: string) => env[variable] ?? whole);
}

/** Full path of a Windows tool: by name alone, another file beside the program could be started instead. */
export const systemTool = (name: string): string => join(process.env.SystemRoot ?? 'C:\\Windows', 'System32', name);

/** Runs one of the program's scripts, which may open a window and keeps running after the program. */
export function runScript(file: string, ...args: string[]): ChildProcess {
  const script = spawn(systemTool('wscript.exe'), [file, ...args], { stdio: 'ignore', detached: true });
  script.on('error', () => {}).unref();
  return script;
}

/** Exported to a file, as the tool's printed output loses letters of other languages. */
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
