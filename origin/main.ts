/**
 * The game's server on this machine; the state of the city lies in state/. PORT chooses its port, ADMINS names
 * administrators (by username, with commas), ACCESS says who may play, WHITELIST names those on the list, and
 * ROAD=campaign has the whole city open the road out of the port together.
 */
import { once } from 'node:events';
import { setTimeout as pause } from 'node:timers/promises';
import { ACCESS } from './access.ts';
import { GIVEN_UP, outliveLog, STATE } from './home.ts';
import { AlreadyOpen } from './lock.ts';
import { startOrigin, type Origin } from './server.ts';
import { UnreadableState } from './store.ts';

const FIRST_PORT = 8140;
const SAVE_AGAIN_MS = 2000;
const SAME_ORDER_MS = 2000;

outliveLog();

const names = (list = ''): string[] => list.split(',').filter(Boolean);

const { env } = process;
const admins = names(env.ADMINS);
const access = ACCESS.find((mode) => mode === (env.ACCESS ?? 'open'));
if (!access) giveUp(`ACCESS is one of ${ACCESS.join(', ')}.`);
const entrance = { access, whitelist: names(env.WHITELIST) };
const sharedRoad = env.ROAD === 'campaign';
const wanted = Number(env.PORT ?? 0);
await takeOver();
let origin = await openOn(wanted || FIRST_PORT);
console.log(`Vesperun runs at ${origin.url}/play`);

const ORDERS = ['SIGINT', 'SIGTERM', 'SIGHUP', 'disconnect'] as const;
let ending: Promise<void> | undefined;
for (const order of ORDERS) process.on(order, obey);

/**
 * One order to end may come several times, as a service manager tells the server and whoever started it, who passes it
 * on. A later one ends the server at once.
 */
function obey(): void {
  if (ending) return;
  ending = end();
  setTimeout(() => ORDERS.forEach((order) => process.off(order, obey)), SAME_ORDER_MS);
}

/** Closes the city once it can be saved, as all since the last save would be lost. */
async function end(): Promise<void> {
  for (let tries = 0; !(await canSave()); tries++) {
    if (!tries)
      console.error('The city stays open until it can be saved. Ctrl+C ends it now, without what came since.');
    await pause(SAVE_AGAIN_MS);
  }
  await origin.close();
  process.exit(0);
}

const canSave = (): Promise<boolean> =>
  origin.save().then(
    () => true,
    () => false,
  );

/** The program that started this server held the lock on the state until now: takes it over. */
async function takeOver(): Promise<void> {
  if (!process.send) return;
  process.send('here');
  await once(process, 'message');
}

async function openOn(port: number): Promise<Origin> {
  try {
    const restart = (): void => void reopen();
    return await startOrigin({
      site: 'build/site',
      state: STATE,
      port,
      admins,
      entrance,
      sharedRoad,
      restart,
    });
  } catch (error) {
    if (error instanceof UnreadableState || error instanceof AlreadyOpen) giveUp(error.message);
    if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error;
    if (wanted) giveUp(`Port ${wanted} is taken; set PORT to a free one.`);
    return openOn(port + 1);
  }
}

/** Ends with a message for the player; the exit code says that starting again won't help. */
function giveUp(reason: string): never {
  console.error(reason);
  process.exit(GIVEN_UP);
}

/** A restart that an administrator scheduled: saves, closes, and opens again at the same address. */
async function reopen(): Promise<void> {
  await origin.close();
  origin = await openOn(Number(new URL(origin.url).port));
  console.log('The city has restarted.');
}
