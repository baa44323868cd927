import { spawn, type ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync, readFileSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { createServer, type AddressInfo } from 'node:net';
import { join } from 'node:path';
import { onTestFinished } from 'vitest';
import { temporaryFolder } from '../browser.ts';

/** A separate Windows in Wine, which is removed after the test. */
export interface Wine {
  /** Folder of its drive C. */
  disk: string;
  /** The user's home folder. */
  home: string;
  start(program: string, ...args: string[]): ChildProcess;
  /** Runs a program and returns its exit code. */
  run(program: string, ...args: string[]): Promise<number | null>;
  /** Waits until no program is running. */
  idle(): Promise<unknown>;
  /** The user's part of the registry, while nothing runs. */
  registry(): string;
}

/**
 * Wine 8 refuses connections with keep-alive, and lets two programs listen on one pipe. This script leaves keep-alive
 * off, and uses a port instead of the pipe by which programs find each other.
 */
const BETTER_WINE = `
const { Server, Socket } = require('node:net');
const { connect } = Socket.prototype;
const { listen } = Server.prototype;
const replaced = (path) => String(path).includes('pipe\\\\vesperun-');
Socket.prototype.setKeepAlive = function () { return this; };
Server.prototype.listen = function (path, ...rest) {
  return listen.call(this, ...(replaced(path) ? [PORT, '127.0.0.1'] : [path]), ...rest);
};
Socket.prototype.connect = function (...args) {
  const [options] = [args[0]].flat();
  if (replaced(options.path)) Object.assign(options, { path: undefined, port: PORT, host: '127.0.0.1' });
  return connect.apply(this, args);
};
`;

export async function openWine(): Promise<Wine> {
  const folder = temporaryFolder();
  const env = {
    ...process.env,
    HOME: folder,
    WINEPREFIX: folder,
    WINEDEBUG: '-all',
    // Without questions about missing components, and without menu entries on this machine.
    WINEDLLOVERRIDES: 'mscoree,mshtml=;winemenubuilder.exe=d',
    NODE_OPTIONS: '--require=C:/better-wine.cjs',
  };
  // Waits only for the program itself, as programs that it leaves running keep the pipes open.
  const start = (program: string, ...args: string[]) => spawn(program, args, { env, stdio: 'ignore' });
  const run = async (program: string, ...args: string[]): Promise<number | null> => {
    const [code] = (await once(start(program, ...args), 'exit')) as [number | null];
    return code;
  };
  const wine = (...args: string[]) => run('wine', ...args);
  onTestFinished(async () => void (await run('wineserver', '--kill')));
  await wine('wineboot', '--init');
  await wine('winecfg', '-v', 'win10');
  const users = join(folder, 'drive_c/users');
  const home = join(
    users,
    readdirSync(users).find((name) => name !== 'Public')!,
  );
  // This link leads to the real home folder, and the program follows no links.
  rmSync(join(home, 'Downloads'));
  mkdirSync(join(home, 'Downloads'));
  writeFileSync(join(folder, 'drive_c/better-wine.cjs'), BETTER_WINE.replaceAll('PORT', String(await freePort())));
  return {
    disk: join(folder, 'drive_c'),
    home,
    start: (...args) => start('wine', ...args),
    run: wine,
    idle: () => run('wineserver', '--wait'),
    registry: () => readFileSync(join(folder, 'user.reg'), 'utf8'),
  };
}

async function freePort(): Promise<number> {
  const server = createServer().listen(0, '127.0.0.1');
  await once(server, 'listening');
  const { port } = server.address() as AddressInfo;
  server.close();
  return port;
}
