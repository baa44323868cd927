/** The desktop program: it keeps itself up to date and opens the game in a window of its own. */
import { readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { readStart } from './lib/settings.ts';
import { cleanupClientCaches } from './lib/uninstall-safety.ts';
import { runProgram, type Program } from './program.ts';
import { NoBrowser } from './runtime/chromium.ts';
import { allowNoConsole } from './runtime/console.ts';
import { takeInstanceLock } from './runtime/instance.ts';
import { appDataFolder } from './runtime/system.ts';
import { runScript } from './runtime/windows.ts';

/** True in the program that players install. */
declare const PACKAGED: boolean;

const ANOTHER_RUNS = 21;
/** The version that installed this one may still be closing. */
const UPDATE_MS = 30_000;

allowNoConsole();

const folder = dirname(fileURLToPath(import.meta.url));
const { version, productName } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8')) as {
  version: string;
  productName: string;
};
const start = readStart(folder, process.argv.slice(2), PACKAGED);
const userData = start.run?.userData ?? join(appDataFolder(), productName);
let program: Program | undefined;

void main();

async function main(): Promise<void> {
  const patience = start.updated ? UPDATE_MS : 0;
  const startedAgain = (args: string[]): void => program?.startedAgain(args);
  const alone = start.run !== undefined || (await takeInstanceLock(userData, startedAgain, patience));
  if (start.cleanup) process.exitCode = alone ? await cleanUp() : ANOTHER_RUNS;
  else if (alone) await open();
}

async function open(): Promise<void> {
  const exit = (code: number): void => process.exit(code);
  try {
    program = await runProgram({ ...start, folder, userData, version, productName, packaged: PACKAGED, exit });
  } catch (error) {
    console.error('PC startup failed:', (error as Error).message);
    // There nobody reads what a program says without a window.
    const unheard = process.platform === 'win32' && !start.run;
    if (unheard && error instanceof NoBrowser) runScript(join(folder, 'launcher/no-browser.js'));
    process.exit(1);
  }
}

async function cleanUp(): Promise<number> {
  try {
    const { failed } = await cleanupClientCaches({ appData: appDataFolder() });
    if (!failed.length) return 0;
    console.error('Client cache cleanup incomplete');
  } catch (error) {
    console.error((error as Error).message);
  }
  return 2;
}
