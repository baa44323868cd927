import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';
import { hasProgram, installPackages } from './packages.ts';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome-stable', 'google-chrome'];

/** Where macOS and Windows install browsers, which aren't on the PATH there. */
const APPLICATIONS = ['Google Chrome', 'Chromium', 'Microsoft Edge'].map(
  (name) => `/Applications/${name}.app/Contents/MacOS/${name}`,
);
const PROGRAMS = ['Google/Chrome/Application/chrome.exe', 'Microsoft/Edge/Application/msedge.exe'];
const PROGRAM_FOLDERS = ['ProgramFiles', 'ProgramFiles(x86)', 'LOCALAPPDATA'];

/** The browser for the journeys: from CHROMIUM, from the PATH, or from where the system installs it. */
export function findChromium({ env, platform }: Pick<NodeJS.Process, 'env' | 'platform'> = process):
  string | undefined {
  if (env.CHROMIUM) return env.CHROMIUM;
  const within = (folders: readonly string[], names: readonly string[]): string[] =>
    names.flatMap((name) => folders.map((folder) => join(folder, name)));
  const usual: Partial<Record<NodeJS.Platform, string[]>> = {
    darwin: APPLICATIONS,
    win32: within(
      PROGRAM_FOLDERS.flatMap((name) => env[name] ?? []),
      PROGRAMS,
    ),
  };
  return [...within(env.PATH?.split(delimiter) ?? [], NAMES), ...(usual[platform] ?? [])].find(isProgram);
}

/** Whether windows can be shown, on a real screen or on a virtual one (Xvfb). */
export const hasDisplay = (): boolean =>
  process.platform !== 'linux' || !!process.env.DISPLAY || hasProgram('Xvfb', '-help');

/** Whether a certificate can be trusted for a single browser profile. */
export const hasCertificates = (): boolean => hasProgram('certutil', '-H');

/**
 * Installs what the journeys need on Debian: the browser, a virtual screen, and the tool for certificates. Returns a
 * sentence if that isn't possible.
 */
export function prepareJourneys(): string | undefined {
  const found = findChromium();
  const needed = [!found && 'chromium', !hasDisplay() && 'xvfb', !hasCertificates() && 'libnss3-tools'];
  const missing = needed.filter((name) => name !== false);
  if (!missing.length) return found;
  if (!installPackages(missing)) {
    const names = missing.join(' ');
    console.log(
      `Some journeys need more programs: install them ("sudo apt install ${names}"), or name a browser in CHROMIUM.`,
    );
    return found;
  }
  const installed = findChromium();
  if (!installed) console.log('Chromium could not be installed: see the lines above.');
  return installed;
}

function isProgram(path: string): boolean {
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
