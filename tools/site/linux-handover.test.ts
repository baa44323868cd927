import { mkdirSync, mkdtempSync, existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startDetached } from '../../app/runtime/system.ts';
import { publicKey, signed } from '../../app/testing.ts';
import { sha256 } from './channel.ts';
import { handOverOnLinux } from './linux-handover.ts';

/** Begins like any program for Windows, and goes on like none that a shell could read. */
function windowsProgram(): Buffer {
  const program = Buffer.alloc(4096, `\0'"(\n`);
  program.fill(0, 0, 0x80).write('MZ\x90\0\x03', 'latin1');
  program.writeUInt32LE(0x80, 0x3c);
  program.write(
    '\x0e\x1f\xba\x0e\0\xb4\t\xcd!\xb8\x01L\xcd!This program cannot be run in DOS mode.\r\r\n$',
    0x40,
    'latin1',
  );
  program.write('PE\0\0', 0x80);
  return program;
}

const installer = 'echo "$@" > "$XDG_DATA_HOME/said"\n';
const release = { installer: { url: '/setup.sh', sha256: sha256(Buffer.from(installer)) } };
const forged = { ...JSON.parse(signed(release).toString()), signature: 'AAAA' };

test.each([
  ['the installer for Linux', signed(release), installer, '/S --updated'],
  ['the program again where the feed is not ours', JSON.stringify(forged), installer, 'main.js --updated'],
  ['the program again where the installer is another', signed(release), `${installer}#`, 'main.js --updated'],
])('a Linux program that starts the installer for Windows gets %s', async (_, feed, served, said) => {
  const share = mkdtempSync(join(tmpdir(), 'vesperun '));
  const main = join(share, 'vesperun/current/main.js');
  mkdirSync(join(share, 'vesperun/current'), { recursive: true });
  writeFileSync(main, `require('fs').writeFileSync('${share}/said', 'main.js ' + process.argv[2])`);
  const server = createServer(({ url }, reply) => reply.end(url === '/feed.json' ? feed : served));
  server.listen(0, '127.0.0.1');
  vi.stubEnv('XDG_DATA_HOME', share);
  onTestFinished(() => {
    vi.unstubAllEnvs();
    server.close();
    rmSync(share, { recursive: true, force: true });
  });
  await vi.waitUntil(() => server.listening);
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}/feed.json`;
  const file = join(share, 'Setup.exe');
  writeFileSync(file, handOverOnLinux(windowsProgram(), { feed: address, publicKey }));
  await startDetached(file, ['/S', '--updated']);
  const heard = (): string => (existsSync(join(share, 'said')) ? readFileSync(join(share, 'said'), 'utf8').trim() : '');
  await expect.poll(heard, { timeout: 15_000 }).toBe(said);
});
