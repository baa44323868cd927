import { createHash } from 'node:crypto';
import { rmSync } from 'node:fs';
import { connect, createServer, type Server } from 'node:net';
import { tmpdir, userInfo } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';

/**
 * Lets one instance run for each player and data folder. The first one listens under a name that the system itself
 * frees when its process ends; a later one hands its arguments over and gets `false`, once its patience has run out.
 */
export async function takeInstanceLock(
  folder: string,
  onSecond: (args: string[]) => void,
  patienceMs = 0,
): Promise<boolean> {
  const name = `vesperun-${createHash('sha256').update(`${userInfo().username} ${folder}`).digest('hex').slice(0, 24)}`;
  const file = join(tmpdir(), `${name}.sock`);
  const address = { linux: `\0${name}`, win32: `\\\\.\\pipe\\${name}` }[process.platform as string] ?? file;
  for (const end = Date.now() + patienceMs; ; await wait(100)) {
    if (await listen(address, onSecond)) return true;
    if (Date.now() >= end) break;
  }
  if (await handOver(address)) return false;
  // The other one is just ending, or was killed and has left its file behind.
  if (address === file) rmSync(file, { force: true });
  return listen(address, onSecond);
}

function listen(address: string, onSecond: (args: string[]) => void): Promise<boolean> {
  return new Promise((resolve) => {
    const server: Server = createServer((socket) => {
      let text = '';
      socket.setEncoding('utf8').on('data', (part) => (text += part));
      socket.on('error', () => {});
      socket.on('end', () => {
        try {
          onSecond((JSON.parse(text) as unknown[]).map(String));
        } catch {
          // Not one of ours.
        }
      });
    });
    server.once('error', () => resolve(false));
    server.listen(address, () => resolve(true));
    server.unref();
  });
}

function handOver(address: string): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = connect(address, () => socket.end(JSON.stringify(process.argv.slice(2)), () => resolve(true)));
    socket.once('error', () => resolve(false));
  });
}
