import { createHash } from 'node:crypto';
import { rmSync } from 'node:fs';
import { connect, createServer, type Server } from 'node:net';
import { tmpdir, userInfo } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';

/**
 * Allows one running instance for each player and data folder. The first one listens on a name that the system frees
 * when its process ends. A later one passes its arguments on and gets `false` if the first is still there when its
 * patience is over.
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
  // The other instance is just closing, or was killed and left this file.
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
          // The message isn't from another instance.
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
