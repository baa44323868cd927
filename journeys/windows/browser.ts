import { spawn, type ChildProcess } from 'node:child_process';
import { copyFileSync, mkdirSync, writeFileSync } from 'node:fs';
import { createServer, type AddressInfo, type Socket } from 'node:net';
import { join } from 'node:path';
import type { Readable, Writable } from 'node:stream';
import { onTestFinished } from 'vitest';
import { findChromium } from '../../tools/chromium.ts';

const INSTALLED = 'Program Files/Google/Chrome/Application';

/**
 * Runs in Windows instead of the browser and passes its arguments and both pipes to the test. It must not exit
 * normally, which waits for pending reads: the program closes its pipe only after the browser has ended.
 */
const RELAY = `
const { createReadStream, createWriteStream } = require('node:fs');
const socket = require('node:net').connect(PORT, '127.0.0.1', () => {
  const args = process.argv.slice(2);
  socket.write(JSON.stringify(args) + '\\0');
  if (!args.includes('--remote-debugging-pipe')) return socket.resume();
  createReadStream('', { fd: 3 }).on('error', () => {}).pipe(socket);
  socket.pipe(createWriteStream('', { fd: 4 }));
});
socket.on('error', () => {}).on('close', () => process.kill(process.pid, 'SIGKILL'));
`;

export interface WindowsBrowser {
  /** All messages between program and browser. */
  said: string[];
  /** Closes all windows of the browser. */
  close(): void;
}

/**
 * Chromium doesn't run in Wine, so the browser of this machine is used: the program in Windows finds a Chrome in the
 * usual place, starts it, and controls a real browser through it, with the certificates of this home folder.
 */
export async function installBrowser(disk: string, program: string, home: string): Promise<WindowsBrowser> {
  const said: string[] = [];
  const running = new Set<ChildProcess>();
  // Program and browser name the same files differently.
  const toLinux = (text: string): string =>
    text
      .replaceAll('file:///C:/', `file://${disk}/`)
      .replace(/C:(\\[^",]*)/g, (_, path: string) => disk + path.replace(/\\+/g, '/'));
  const toWindows = (text: string): string => text.replaceAll(`file://${disk}/`, 'file:///C:/');

  const server = createServer((socket) => {
    socket.on('error', () => {});
    let browser: Writable | undefined;
    eachMessage(socket, (message) => {
      said.push(message);
      if (browser) browser.write(`${toLinux(message)}\0`);
      else browser = start(socket, (JSON.parse(message) as string[]).map(toLinux));
    });
  });
  const start = (socket: Socket, args: readonly string[]): Writable => {
    const child = spawn(findChromium()!, ['--no-sandbox', '--test-type', ...args], {
      stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
      env: { ...process.env, HOME: home },
    });
    const [input, output] = [child.stdio[3] as Writable, child.stdio[4] as Readable];
    input.on('error', () => {});
    eachMessage(output, (message) => {
      said.push(message);
      socket.write(`${toWindows(message)}\0`);
    });
    running.add(child);
    child.once('exit', () => {
      running.delete(child);
      socket.end();
    });
    socket.once('close', () => child.kill());
    return input;
  };
  server.listen(0, '127.0.0.1');
  await new Promise((resolve) => server.once('listening', resolve));
  onTestFinished(() => void server.close());

  const folder = join(disk, INSTALLED);
  mkdirSync(join(folder, '140.0.7339.0'), { recursive: true });
  mkdirSync(join(folder, 'resources'));
  // The program's own executable runs any script beside it.
  copyFileSync(program, join(folder, 'chrome.exe'));
  const { port } = server.address() as AddressInfo;
  writeFileSync(join(folder, 'resources/app.pack'), RELAY.replace('PORT', String(port)));
  return { said, close: () => running.forEach((browser) => browser.kill()) };
}

/** Splits the stream into messages, each of which ends with a zero byte. */
function eachMessage(stream: Readable, take: (message: string) => void): void {
  let held = '';
  stream.setEncoding('utf8').on('data', (data: string) => {
    const parts = (held + data).split('\0');
    held = parts.pop()!;
    parts.forEach(take);
  });
}
