/** The desktop program: updates itself, and opens the game in its own window. */
import { readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { cannotOpen } from './lib/window/cannot-open.ts';
import { tellIfSlow } from './lib/window/slow-start.ts';
import { readStart } from './lib/settings/settings.ts';
import { cleanupClientCaches } from './lib/uninstall/uninstall-safety.ts';
import { runProgram, type Program } from './program.ts';
import { allowNoConsole } from './runtime/console.ts';
import { takeInstanceLock } from './runtime/instance.ts';
import { showMessage } from './runtime/message.ts';
import { appDataFolder } from './runtime/system.ts';

/** True in the program that players install, false in development. */
declare const PACKAGED: boolean;

const ANOTHER_RUNS = 21;
/** How long to wait for the previous version to close after an update. */
const UPDATE_MS = 30_000;
/** With one of these arguments nobody watches, so errors go to the console instead of a window. */
const UNATTENDED = /^--(pc-|uninstall-)/;

allowNoConsole();

const folder = dirname(fileURLToPath(import.meta.url));
const args = process.argv.slice(2);

main().catch(async (error: Error) => {
  console.error('PC startup failed:', error.message);
  if (!args.some((arg) => UNATTENDED.test(arg))) await showMessage(cannotOpen(error), join(folder, 'launcher'));
  process.exit(1);
});

async function main(): Promise<void> {
  const start = readStart(folder, args, PACKAGED);
  const { version, productName } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8')) as {
    version: string;
    productName: string;
  };
  const userData = start.run?.userData ?? join(appDataFolder(), productName);
  let startedAgain: Program['startedAgain'] | undefined;
  const patience = start.updated ? UPDATE_MS : 0;
  const toProgram = (others: string[]): void => startedAgain?.(others);
  const alone = start.run !== undefined || (await takeInstanceLock(userData, toProgram, patience));
  if (start.cleanup) process.exitCode = alone ? await cleanUp() : ANOTHER_RUNS;
  else if (alone) {
    const exit = (code: number): void => process.exit(code);
    const isThere = start.run ? () => {} : tellIfSlow(join(folder, 'launcher'));
    const opened = (again: Program['startedAgain']): void => {
      startedAgain = again;
      isThere();
    };
    const options = { ...start, folder, userData, version, productName, packaged: PACKAGED, opened, exit };
    await runProgram(options).finally(isThere);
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
