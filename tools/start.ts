/** Builds the game, runs its server on this machine, and keeps both up to date while files change. */
import { spawn, type ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, watch } from 'node:fs';
import { buildArtwork } from './site/artwork.ts';
import { publishDesktop } from './site/desktop.ts';
import { Site } from './site/site.ts';

const QUIET_MS = 60;
const RENEW_MS = 12 * 3_600_000;

const SITE_FOLDERS = ['client', 'pages', 'shared'];
const SERVER_FOLDERS = ['origin', 'shared'];

const root = process.cwd();
const site = new Site(root);
const changed = new Set<string>();
let server: ChildProcess | undefined;
let quiet: NodeJS.Timeout | undefined;
let work = Promise.resolve();

console.log('Building the game …');
await buildArtwork(root);
await site.build();
await publishDesktop({ root });
await startServer();

for (const folder of ['client', 'pages', 'shared', 'origin', 'art'].filter((name) => existsSync(name))) {
  watch(folder, { recursive: true }, (_, file) => {
    if (!file || /\.(test\.ts|tmp|md)$|~$/.test(file)) return;
    changed.add(folder);
    clearTimeout(quiet);
    quiet = setTimeout(() => (work = work.then(catchUp)), QUIET_MS);
  });
}
setInterval(() => (work = work.then(() => site.renewChannel())), RENEW_MS);

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, () => void stopServer().then(() => process.exit(0)));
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
}

async function startServer(): Promise<void> {
  await stopServer();
  server = spawn(process.execPath, ['--import', 'tsx', 'origin/main.ts'], { stdio: 'inherit' });
}

/** The server saves the city before it goes. */
async function stopServer(): Promise<void> {
  if (!server || server.exitCode !== null || server.signalCode !== null) return;
  const stopped = once(server, 'exit');
  server.kill('SIGTERM');
  await stopped;
}
