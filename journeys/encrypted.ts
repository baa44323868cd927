import { execFileSync } from 'node:child_process';
import { randomBytes } from 'node:crypto';
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { request } from 'node:http';
import { createServer } from 'node:https';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { onTestFinished } from 'vitest';

const NAME = 'company';

/**
 * Serves a city with HTTPS. Only programs that use the certificates of this home folder trust it, such as the browser:
 * as in networks where a company or an antivirus replaces certificates.
 */
export async function encrypt(city: string, home: string): Promise<string> {
  const server = createServer({ pfx: makeCertificate(home), passphrase: NAME }, (asked, reply) => {
    const { method, headers } = asked;
    const onward = request(city + asked.url, { method, headers }, (answer) => {
      reply.writeHead(answer.statusCode!, answer.headers);
      answer.pipe(reply);
    });
    onward.on('error', () => reply.destroy());
    reply.once('close', () => onward.destroy());
    asked.pipe(onward);
  });
  server.listen(0, '127.0.0.1');
  await new Promise((resolve) => server.once('listening', resolve));
  onTestFinished(() => {
    server.close();
    server.closeAllConnections();
  });
  return `https://127.0.0.1:${(server.address() as AddressInfo).port}`;
}

/** Makes a certificate that is trusted in this home folder only. */
function makeCertificate(home: string): Buffer {
  const store = join(home, '.pki/nssdb');
  const [noise, file] = [join(store, 'noise'), join(store, 'server.p12')];
  mkdirSync(store, { recursive: true });
  writeFileSync(noise, randomBytes(64));
  const run = (tool: string, ...args: string[]): unknown =>
    execFileSync(tool, [...args, '-d', `sql:${store}`], { stdio: 'ignore' });
  run('certutil', '-N', '--empty-password');
  const key = ['-k', 'ec', '-q', 'nistp256', '-z', noise];
  run('certutil', '-S', '-x', '-n', NAME, '-s', `CN=${NAME}`, '--extSAN', 'ip:127.0.0.1', '-t', 'C,,', ...key);
  run('pk12util', '-o', file, '-n', NAME, '-W', NAME, '-c', 'AES-256-CBC', '-C', 'AES-256-CBC', '-M', 'SHA-256');
  return readFileSync(file);
}
