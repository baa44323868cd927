/** Builds the game, runs its server on this machine, and updates both when files change. */
import { spawn, type ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import { existsSync } from 'node:fs';
import { GIVEN_UP, outliveLog, STATE } from '../origin/home.ts';
import { SOON, lockState, type Lock } from '../origin/lock.ts';
import { leaveItToTheOther } from './already-open.ts';
import { follow } from './follow.ts';
import { buildArtwork } from './site/artwork.ts';
import { publishDesktop } from './site/desktop.ts';
import { Site } from './site/site.ts';

const QUIET_MS = 60;
const RENEW_MS = 12 * 3_600_000;
/** A server that dies sooner isn't started again until its code changes, as it would go on so. */
const STEADY_MS = 10_000;

const SITE_FOLDERS = ['client', 'pages', 'shared'];
const SERVER_FOLDERS = ['origin', 'shared'];

const root = process.cwd();
const site = new Site(root);
const changed = new Set<string>();
let server: ChildProcess | undefined;
let lock: Lock | undefined;
let quiet: NodeJS.Timeout | undefined;
let work = Promise.resolve();

outliveLog();
await keepPlace();
console.log('Building the game …');
await buildArtwork(root);
await site.build();
await publishDesktop({ root });
await startServer();

for (const folder of ['client', 'pages', 'shared', 'origin', 'art'].filter((name) => existsSync(name))) {
  follow(folder, (file) => {
    if (/\.(test\.ts|tmp|md)$|~$/.test(file)) return;
    changed.add(folder);
    clearTimeout(quiet);
    quiet = setTimeout(() => (work = work.then(catchUp)), QUIET_MS);
  });
}
setInterval(() => (work = work.then(() => site.renewChannel())), RENEW_MS);

let leaving: Promise<void> | undefined;
for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.on(signal, () => (leaving ??= stopServer().then(() => leave(0))));
}

async function catchUp(): Promise<void> {
  const folders = [...changed];
  changed.clear();
  const began = Date.now();
  if (folders.includes('art')) await buildArtwork(root);
  const forSite = folders.includes('art') || folders.some((folder) => SITE_FOLDERS.includes(folder));
  try {
    if (forSite && (await site.build())) console.log(`Rebuilt in ${Date.now() - began} ms.`);
  } catch (error) {
    console.log('The site could not be rebuilt:', error);
  }
  if (folders.some((folder) => SERVER_FOLDERS.includes(folder))) await startServer();
  // Some art depends on tables in other folders. It comes last, so that the game is playable meanwhile.
  if (forSite && !folders.includes('art')) await buildArtwork(root);
}

/** Locks the state file while no server runs, so that no other program can open it in between. */
async function keepPlace(): Promise<void> {
  lock ??= await lockState(STATE).catch(leaveItToTheOther);
  lock.announce(SOON);
}

async function startServer(): Promise<void> {
  await stopServer();
  await keepPlace();
  // Through the `ipc` channel the server asks for the lock, and notices when this program ends.
  const started = spawn(process.execPath, ['--import', 'tsx', 'origin/main.ts'], {
    stdio: ['inherit', 'inherit', 'inherit', 'ipc'],
  });
  started.once('message', () => {
    lock?.release();
    lock = undefined;
    started.send('yours');
  });
  const began = performance.now();
  started.once('exit', (code, signal) => {
    if (code === GIVEN_UP) return void leave(code);
    if (server !== started) return;
    server = undefined;
    const ended = `The game's server has ended unexpectedly (${signal ?? `code ${code}`})`;
    if (performance.now() - began < STEADY_MS) {
      console.error(`${ended}, soon after its start. It starts again when its code changes; Ctrl+C ends this program.`);
    } else {
      console.error(`${ended} and starts again.`);
      work = work.then(() => (server ? undefined : startServer()));
    }
  });
  server = started;
}

/** Stops the server, which saves the city first. */
async function stopServer(): Promise<void> {
  const running = server;
  server = undefined;
  if (!running || running.exitCode !== null || running.signalCode !== null) return;
  const stopped = once(running, 'exit');
  running.kill('SIGTERM');
  await stopped;
}

async function leave(code: number): Promise<void> {
  await site.close();
  process.exit(code);
}
