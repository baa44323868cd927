/** Opens the desktop program on the game that runs on this machine, or starts that game first. */
import { spawn } from 'node:child_process';
import { GIVEN_UP, STATE } from '../origin/home.ts';
import { AlreadyOpen, lockState } from '../origin/lock.ts';
import { startOrigin } from '../origin/server.ts';
import { leaveItToTheOther } from './already-open.ts';
import { buildArtwork } from './site/artwork.ts';
import { buildDesktop } from './site/desktop.ts';
import { Site } from './site/site.ts';

const PORT = Number(process.env.PORT ?? 8140);
const ANSWER_MS = 3000;

const { DISPLAY, WAYLAND_DISPLAY } = process.env;
if (process.platform === 'linux' && !DISPLAY && !WAYLAND_DISPLAY) {
  console.log('The desktop program needs a screen for its window, and there is none here: DISPLAY is not set.');
  process.exit(1);
}

const root = process.cwd();
const running = await whereItRuns();
if (!running) {
  console.log('Building the game …');
  await buildArtwork(root);
  const site = new Site(root);
  await site.build();
  await site.close();
}
const settings = { site: 'build/site', state: STATE, port: PORT };
const server = running ? undefined : await startOrigin(settings).catch(giveUp);
const address = running ?? server!.url;
// Only this program plays here. The one that the site offers to players stays as it is.
await buildDesktop({ root, origin: address, browser: process.env.CHROMIUM });
console.log(`Vesperun opens in a window of its own; it plays on ${address}.`);
const program = spawn(process.execPath, ['build/desktop/main.js', ...process.argv.slice(2)], { stdio: 'inherit' });
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, () => program.kill(signal));
program.once('exit', async (code) => {
  await server?.close();
  process.exit(code ?? 1);
});

/** Address of the game: of this folder's own, or of another one at the usual port. */
async function whereItRuns(): Promise<string | undefined> {
  try {
    (await lockState(STATE)).release();
  } catch (error) {
    if (error instanceof AlreadyOpen && error.url) return error.url;
    leaveItToTheOther(error);
  }
  const address = `http://127.0.0.1:${PORT}`;
  const ask = async (): Promise<{ ok?: boolean }> =>
    (await fetch(`${address}/api/ping`, { signal: AbortSignal.timeout(ANSWER_MS) })).json();
  // Another program may be there, which says nothing, or answers whatever it is asked.
  const answer = await ask().catch(() => undefined);
  return answer?.ok ? address : undefined;
}

function giveUp(error: unknown): never {
  if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') return leaveItToTheOther(error);
  console.error(`Port ${PORT} is taken; set PORT to a free one.`);
  process.exit(GIVEN_UP);
}
