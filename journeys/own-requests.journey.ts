/*
 * Opens a hidden window of a Session and checks how its fetch handles whole, partial, redirected,
 * endless, aborted and unanswered downloads. A small local server plays the other side and notes
 * in a shared list which replies have closed, so the test can see that a refused download lets go
 * of its connection. The requests start only after the interception is set and the window has gone
 * to its home page.
 */
import { once } from 'node:events';
import { writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { expect, onTestFinished, test, vi } from 'vitest';
import { boundedBytes } from '../app/lib/kit/download.ts';
import { Session } from '../app/runtime/session.ts';
import { temporaryFolder } from './browser.ts';

/**
 * The letter takes three bytes in UTF-8, so this is 600,000 bytes long.
 */
const TEXT = 'ก'.repeat(200_000);

/** A server with downloads that succeed, break off, or never begin. */
async function serve() {
  const closed: string[] = [];
  const server = createServer((request, reply) => {
    const url = request.url!;
    reply.once('close', () => closed.push(url));
    if (url === '/pc/elsewhere') reply.writeHead(302, { Location: '/pc/text' }).end();
    else if (url === '/pc/endless') reply.on('drain', () => reply.write(TEXT)).write(TEXT);
    else if (url === '/pc/text') {
      // A range of bytes=299999- gives 299999; without a header, or with one of another form,
      // start is 0 and the whole text goes out with status 200.
      const start = Number(/^bytes=(\d+)-$/.exec(request.headers.range ?? '')?.[1] ?? 0);
      reply.writeHead(start ? 206 : 200, { 'Content-Type': 'application/json' });
      reply.end(Buffer.from(TEXT).subarray(start));
    }
  });
  server.listen(0, '127.0.0.1');
  await once(server, 'listening');
  onTestFinished(() => {
    // close only turns new connections away; replies that are endless or never begin have to be
    // cut off.
    server.close();
    server.closeAllConnections();
  });
  return { origin: `http://127.0.0.1:${(server.address() as AddressInfo).port}`, closed };
}

test('what the program asks for itself takes the way of the browser', async () => {
  const { origin, closed } = await serve();
  const folder = temporaryFolder();
  const page = join(folder, 'home.html');
  writeFileSync(page, '<h1>Home</h1>');
  const browser = { folder, profile: 'own', userAgent: 'Own/1', hardwareAcceleration: false, watchWorkers: false };
  const session = await Session.open({ ...browser, hidden: true });
  onTestFinished(() => session.close());
  await session.intercept({
    origin,
    paths: ['/pc/*'],
    rewritten: [],
    schemes: new Map(),
    judge: () => 'proceed',
    headers: (headers) => headers,
  });
  const size = { width: 800, height: 600 };
  const home = pathToFileURL(page).href;
  const window = await session.openWindow({ home, size, smallest: size, menus: [], bridge: '', development: false });
  await window.goHome();
  const { fetch } = session;

  expect(await (await fetch(`${origin}/pc/text`)).text()).toBe(TEXT);
  // This range begins in the middle of a character.
  const rest = await fetch(`${origin}/pc/text`, { headers: { Range: 'bytes=299999-' } });
  // Byte 299,999 is the last of its character's three (3 × 99,999 + 2). The answer is compared as
  // bytes, since decoding would turn that one into a replacement character.
  expect([rest.status, Buffer.from(await rest.arrayBuffer())]).toEqual([206, Buffer.from(TEXT).subarray(299_999)]);

  await expect(fetch(`${origin}/pc/elsewhere`, { redirect: 'error' })).rejects.toThrow('elsewhere');
  // One piece has 600,000 bytes, so the limit is passed within the second.
  await expect(boundedBytes(await fetch(`${origin}/pc/endless`), 1_000_000)).rejects.toThrow('exceeds limit');
  await vi.waitUntil(() => closed.includes('/pc/endless'));
  const paused = new AbortController();
  const download = (await fetch(`${origin}/pc/endless`, { signal: paused.signal })).text();
  // The answer has begun by now, so the abort meets the reading of the body and has to pass on its
  // own reason.
  paused.abort(new Error('Paused'));
  await expect(download).rejects.toThrow('Paused');
  await expect(fetch(`${origin}/pc/silent`, { signal: AbortSignal.timeout(100) })).rejects.toThrow('timeout');

  // Leaving the page cancels its request, which the next page must repeat.
  const answer = fetch(`${origin}/pc/text`);
  await window.goHome();
  expect((await answer).status).toBe(200);
});
