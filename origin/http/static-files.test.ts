/*
 * Runs the file server against a real folder over a real socket. A temporary folder is filled once
 * and served by a small HTTP server, which answers 404 itself when the handler returns false. The
 * table checks how addresses lead to files and headers; the last test covers ranges, compression
 * and revalidation, and rewrites a file, so its steps depend on their order.
 */
import { createHash } from 'node:crypto';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { createServer, get, type IncomingMessage, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { serveFiles } from './static-files.ts';

/**
 * 600 characters, repetitive enough to compress to a small fraction.
 */
const SCRIPT = 'let a;'.repeat(100);
/**
 * Digest of what `cat.png` holds below, so that an address can name it correctly.
 */
const digest = createHash('sha256').update('cat').digest('hex');

let folder: string;
let server: Server;

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), 'vesperun-'));
  mkdirSync(join(folder, 'site/assets'), { recursive: true });
  // Lies one level above the served folder: an address that climbed out would answer 200 here
  // instead of 404.
  writeFileSync(join(folder, 'secret.txt'), 'secret');
  writeFileSync(join(folder, 'site/play.html'), '<title>Play</title>');
  writeFileSync(join(folder, 'site/a.js'), SCRIPT);
  writeFileSync(join(folder, 'site/assets/cat.png'), 'cat');
  const serve = serveFiles(join(folder, 'site'));
  server = createServer(async (request, reply) => {
    const exchange = { request, reply, url: new URL(request.url!, 'http://localhost'), parts: [] };
    if (!(await serve(exchange))) reply.writeHead(404).end();
  });
  // Port 0 lets the system pick a free one; `ask` can read it only once the server listens.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
});
afterAll(() => {
  server.close();
  rmSync(folder, { recursive: true, force: true });
});

/** Sends the path exactly as written; `fetch` would normalise it. */
function ask(path: string, headers: Record<string, string> = {}) {
  const { port } = server.address() as AddressInfo;
  return new Promise<{ status: number; headers: IncomingMessage['headers']; body: string }>((resolve, reject) => {
    get({ host: '127.0.0.1', port, path, headers }, (reply) => {
      let body = '';
      reply.setEncoding('utf8').on('data', (chunk) => (body += chunk));
      reply.on('end', () => resolve({ status: reply.statusCode!, headers: reply.headers, body }));
    }).on('error', reject);
  });
}

/**
 * Rows that answer 404 leave out type and caching, which compares as undefined: a refusal must not
 * carry these headers either.
 */
const addresses: [path: string, status: number, type?: string, caching?: string][] = [
  ['/play', 200, 'text/html; charset=utf-8', 'no-cache'],
  ['/a.js?v=1', 200, 'text/javascript; charset=utf-8', 'no-cache'],
  [`/assets/cat.png?sha256=${digest}`, 200, 'image/png', 'public, max-age=31536000, immutable'],
  [`/assets/cat.png?sha256=${'0'.repeat(64)}`, 404],
  ['/assets', 404],
  ['/missing.js', 404],
  ['/../secret.txt', 404],
  ['/%2e%2e/secret.txt', 404],
  ['/..%2fsecret.txt', 404],
  ['/%ff', 404],
];

test.each(addresses)('%s answers %i', async (path, status, type, caching) => {
  const reply = await ask(path);
  expect([reply.status, reply.headers['content-type'], reply.headers['cache-control']]).toEqual([
    status,
    type,
    caching,
  ]);
});

test('parts, validators and compressed text', async () => {
  // The range wins over `br`: characters 4 and 5 of the plain text are `a;`.
  const part = await ask('/a.js', { range: 'bytes=4-5', 'accept-encoding': 'br' });
  expect([part.status, part.body, part.headers['content-range']]).toEqual([206, 'a;', `bytes 4-5/${SCRIPT.length}`]);
  expect((await ask('/a.js', { range: 'bytes=-6' })).body).toBe('let a;');
  expect((await ask('/a.js', { range: 'bytes=9999-' })).status).toBe(416);
  const packed = await ask('/a.js', { 'accept-encoding': 'gzip, br' });
  expect(packed.headers['content-encoding']).toBe('br');
  expect(Number(packed.headers['content-length'])).toBeLessThan(60);
  const held = { 'accept-encoding': 'br', 'if-none-match': packed.headers.etag! };
  expect((await ask('/a.js', held)).status).toBe(304);
  // The file grows from 600 to 606 bytes, which changes its tag even if both writes fall in the
  // same millisecond.
  writeFileSync(join(folder, 'site/a.js'), `${SCRIPT}let b;`);
  expect((await ask('/a.js', held)).status).toBe(200);
});
