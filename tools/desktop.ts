/** Opens the desktop program on the game that runs on this machine, or starts that game first. */
import { spawn } from 'node:child_process';
import { startOrigin } from '../origin/server.ts';
import { buildArtwork } from './site/artwork.ts';
import { publishDesktop } from './site/desktop.ts';
import { Site } from './site/site.ts';

const PORT = Number(process.env.PORT ?? 8140);

const root = process.cwd();
const address = `http://127.0.0.1:${PORT}`;
const runs = await fetch(`${address}/api/ping`).then(
  (reply) => reply.ok,
  () => false,
);
if (!runs) {
  console.log('Building the game …');
  await buildArtwork(root);
  const site = new Site(root);
  await site.build();
  await site.close();
}
const server = runs ? undefined : await startOrigin({ site: 'build/site', state: 'state/city.json', port: PORT });
await publishDesktop({ root, origin: address, browser: process.env.CHROMIUM });
console.log(`Vesperun opens in a window of its own; it plays on ${address}.`);
const program = spawn(process.execPath, ['build/desktop/main.js', ...process.argv.slice(2)], { stdio: 'inherit' });
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.on(signal, () => program.kill(signal));
program.once('exit', async (code) => {
  await server?.close();
  process.exit(code ?? 1);
});
