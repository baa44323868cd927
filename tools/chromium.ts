import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';
import { hasProgram, installPackages } from './packages.ts';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome-stable', 'google-chrome'];

/** The browser for the journeys: the one that CHROMIUM names, or the first on the PATH. */
export function findChromium(): string | undefined {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  const folders = process.env.PATH?.split(delimiter) ?? [];
  return NAMES.flatMap((name) => folders.map((folder) => join(folder, name))).find(isProgram);
}

/** Whether a window can be shown: on a screen, or on one that Xvfb keeps in memory. */
export const hasDisplay = (): boolean => !!process.env.DISPLAY || hasProgram('Xvfb', '-help');

/**
 * Installs what the journeys need and this machine lacks, Debian's browser and a screen in memory for the desktop
 * program, and says in a sentence when it can't.
 */
export function prepareJourneys(): string | undefined {
  const found = findChromium();
  const missing = [!found && 'chromium', !hasDisplay() && 'xvfb'].filter((name) => name !== false);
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
