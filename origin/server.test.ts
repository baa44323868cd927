/*
 * Tests the whole server over real HTTP, with a temporary folder as both site and home of the
 * state file. Helpers send single requests, enter the city with a new character, or follow a
 * player's event stream and rebuild the state from its deltas. Sessions travel as plain cookie
 * strings, so one test can act for several browsers. The server is started afresh before a test
 * and closed after it, and the restart test swaps it in between. What is checked ranges from
 * movement and packet rate to refusals, sign-in limits and failed saves.
 */
import { mkdirSync, mkdtempSync, readFileSync, rmdirSync, rmSync, writeFileSync } from 'node:fs';
import { get } from 'node:http';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { applyStateDelta, unpackState } from '../client/core/state-delta.ts';
import { DEFAULT_LOOK } from '../shared/items/customization.ts';
import type { StatePacket, WireState } from '../shared/types/packets.ts';
import { steadily } from './pace.ts';
import { startOrigin, type Origin } from './server.ts';

let folder: string;
/**
 * Helpers read this when they are called, so they reach the new server once a test has reopened
 * it.
 */
let origin: Origin;

/**
 * No port is given, so the system picks a free one. Opening again in the same folder continues
 * from the saved city.
 */
const open = (): Promise<Origin> => startOrigin({ site: folder, state: join(folder, 'city.json') });

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'vesperun-'));
  origin = await open();
});
// The server closes before its folder goes, as closing still works with the state file. Mocks are
// undone first, so that it closes with a real clock.
afterEach(async () => {
  vi.restoreAllMocks();
  await origin.close();
  rmSync(folder, { recursive: true, force: true });
});

type Reply = { status: number; body: any; cookie: string };

/**
 * Sends a GET without a body and a POST with one, even an empty string. Strings go out as they
 * are, which lets a test send broken JSON. The returned cookie is the new one if the server set
 * any, otherwise the one passed in.
 */
async function ask(path: string, body?: unknown, cookie = '', headers: Record<string, string> = {}): Promise<Reply> {
  const reply = await fetch(origin.url + path, {
    method: body === undefined ? 'GET' : 'POST',
    headers: { cookie, ...headers },
    ...(body !== undefined && { body: typeof body === 'string' ? body : JSON.stringify(body) }),
  });
  const text = await reply.text();
  // Keeps the name and value and drops attributes: "a=1; Path=/; HttpOnly" becomes "a=1", ready to
  // be sent back.
  const session = reply.headers.getSetCookie()[0]?.split(';')[0];
  return { status: reply.status, body: text && JSON.parse(text), cookie: session ?? cookie };
}

/** Signs up, creates a character and enters the city with it. */
async function enter(name: string): Promise<{ cookie: string; id: string }> {
  // Other tests sign in again with this password, and one makes sure that the state file doesn't
  // contain it.
  const { cookie } = await ask('/api/auth/register', { username: name, password: 'secret1' });
  const { id } = (await ask('/api/character', { name, appearance: DEFAULT_LOOK }, cookie)).body;
  expect((await ask('/api/entry', { playerId: id, channel: 1 }, cookie)).body).toEqual({ ok: true });
  return { cookie, id };
}

/**
 * The random id keeps commands from counting as repeats of one another. The fields come last, so
 * that a test can set its own id.
 */
const command = (cookie: string, fields: Record<string, unknown>): Promise<Reply> =>
  ask('/api/command', { id: crypto.randomUUID(), mapId: 'shelter', outdoorChannel: 1, ...fields }, cookie);

/**
 * One object per stream, updated in place with each packet. Read its fields anew to see progress;
 * a destructured value stays as it was.
 */
interface Feed {
  packets: number;
  state: WireState;
  stop(): void;
}

/** Follows a player's stream from the first state on, as a page does. */
function listen(cookie: string, client: string): Promise<Feed> {
  return new Promise((resolve, reject) => {
    let rest = '';
    let cursor: unknown;
    let feed: Feed | undefined;
    const request = get(`${origin.url}/api/events?delta=1&client=${client}`, { headers: { cookie } }, (reply) => {
      reply.setEncoding('utf8').on('data', (chunk: string) => {
        // A chunk may end anywhere. With 'data: {"a"' left over, the chunk ':1}\n\ndata: {'
        // completes one message and leaves 'data: {' for the next round.
        const messages = (rest + chunk).split('\n\n');
        rest = messages.pop()!;
        for (const message of messages) {
          const packet = JSON.parse(message.slice('data: '.length)) as StatePacket;
          // A delta fits only the state it was made from, so its base has to be the cursor of the
          // packet just before.
          if (!packet.full) expect(packet.base).toBe(cursor);
          cursor = packet.cursor;
          const state = packet.full ?? (applyStateDelta(feed?.state, packet.delta!) as unknown as WireState);
          // The first packet resolves the promise; later ones change the object that the test
          // already holds.
          if (feed) Object.assign(feed, { state, packets: feed.packets + 1 });
          else resolve((feed = { packets: 1, state, stop: () => request.destroy() }));
        }
      });
    });
    // Still needed after the first packet: a late error then finds the promise settled and is
    // dropped, where without a listener it would be thrown.
    request.on('error', reject);
  });
}

const pause = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms));

test('a player walks while keys are held, and everybody there sees it', async () => {
  const [walker, watcher] = [await enter('walker'), await enter('watcher')];
  const own = await listen(walker.cookie, 'a');
  const other = await listen(watcher.cookie, 'b');
  const start = own.state.self.x;
  const keys = { type: 'keys', inputSession: 's', returnState: false };
  // Starts at 2, so that the next command can arrive as an older one.
  const held = await command(walker.cookie, { ...keys, x: 1, y: 0, inputSeq: 2 });
  expect(held.body.motion.self.movement).toMatchObject({ session: 's', seq: 2, keys: { x: 1, y: 0 } });
  // Sent later but numbered lower, it must be ignored; if it counted, the walker would turn round
  // and miss the distance below.
  await command(walker.cookie, { ...keys, x: -1, y: 0, inputSeq: 1 });
  await pause(400);
  await command(walker.cookie, { ...keys, x: 0, y: 0, inputSeq: 3 });
  await expect.poll(() => own.state.self.movement).toMatchObject({ seq: 3, keys: null });
  const { x } = own.state.self;
  expect(x - start).toBeGreaterThan(0.8);
  const seen = () => unpackState(other.state).players.find(({ id }) => id === walker.id);
  // The watcher has to see the same place to within 0.005, and the walker standing still.
  await expect.poll(seen).toMatchObject({ x: expect.closeTo(x, 2), walking: false });
  expect(seen()).not.toHaveProperty('inventory');

  const polled = await ask('/api/state?client=c', undefined, walker.cookie, { 'X-State-Delta': '1' });
  expect(polled.body.full.self.id).toBe(walker.id);
  // Polling with the cursor just received must give a delta on that very state, while an unknown
  // cursor starts again from a full one.
  const next = { 'X-State-Delta': '1', 'X-State-Cursor': polled.body.cursor };
  expect((await ask('/api/state?client=c', undefined, walker.cookie, next)).body.base).toBe(polled.body.cursor);
  const unknown = { ...next, 'X-State-Cursor': 'made-up' };
  expect((await ask('/api/state?client=c', undefined, walker.cookie, unknown)).body.full.self.id).toBe(walker.id);
});

test('forty players keep ten packets a second while one of them stops reading', async () => {
  const players = await Promise.all(Array.from({ length: 40 }, (_, i) => enter(`crowd${i}`)));
  // A raw socket that is paused from the start: it asks for the stream and never reads it, so what
  // the server sends piles up.
  const deaf = connect(Number(new URL(origin.url).port), '127.0.0.1').pause();
  deaf.on('error', () => {});
  deaf.write(`GET /api/events?client=deaf HTTP/1.1\r\nHost: x\r\nCookie: ${players[0]!.cookie}\r\n\r\n`);
  const feeds = await Promise.all(players.map(({ cookie }, i) => listen(cookie, `page${i}`)));
  // Not awaited yet, so that the answers don't delay the measuring; their status is checked at the
  // end.
  const walks = players.map(({ cookie }) => command(cookie, { type: 'keys', x: 1, y: 0.5, returnState: false }));
  // Compares the rate with a timer of this process, as a busy machine slows both down.
  let beats = 0;
  const stop = steadily(() => (beats += 1), 100);
  const before = feeds.map(({ packets }) => packets);
  await pause(2000);
  stop();
  const counts = feeds.map(({ packets }, i) => packets - before[i]!);
  // Two seconds give about 20 beats, so each page needs at least 17 packets and may get at most
  // 22. The slowest page decides, which shows whether the deaf one holds up others.
  expect(Math.min(...counts)).toBeGreaterThanOrEqual(beats - 3);
  expect(Math.max(...counts)).toBeLessThanOrEqual(beats + 2);
  for (const { status } of await Promise.all(walks)) expect(status).toBe(200);
  // The list leaves out the player who asks, hence 39 of 40.
  const others = unpackState(feeds[7]!.state).players.map(({ id }) => id);
  expect(players.filter(({ id }) => others.includes(id))).toHaveLength(39);
  deaf.destroy();
}, 60_000);

test('bad input gets a clear refusal in Thai, and the server goes on', async () => {
  const { cookie } = await enter('honest');
  const stranger = await enter('stranger');
  const feed = await listen(cookie, 'page');
  // Valid as it stands; cases spoil one part of it. Those that reach the city use different ids,
  // or they would be answered as duplicates.
  const sound = { id: 'x', mapId: 'shelter', type: 'keys', x: 1, y: 0 };
  const cases: [status: number, path: string, body: unknown, cookie: string][] = [
    [400, '/api/command', '{"id":"1","type":"ke', cookie],
    [400, '/api/command', '[1]', cookie],
    [400, '/api/command', '{"id":"1","type":"keys","__proto__":{"ok":true}}', cookie],
    [400, '/api/command', { ...sound, type: 7 }, cookie],
    [413, '/api/command', 'x'.repeat(10_000_000), cookie],
    [200, '/api/command', { ...sound, type: 'constructor' }, cookie],
    [200, '/api/command', { ...sound, id: 'y', x: 'far' }, cookie],
    [200, '/api/command', { ...sound, id: 'z', mapId: 'elsewhere' }, cookie],
    [401, '/api/command', sound, ''],
    [403, '/api/entry', { playerId: stranger.id, channel: 1 }, cookie],
    [403, '/api/entry', { playerId: '__proto__', channel: 1 }, cookie],
    [409, '/api/character', { name: 'second', appearance: {} }, cookie],
    [409, '/api/auth/register', { username: 'HONEST', password: 'secret2' }, ''],
    [401, '/api/auth/login', { username: 'honest', password: 'guess' }, ''],
    [400, '/api/auth/register', { username: 'a b', password: 'secret1' }, ''],
    [404, '/api/nothing', {}, cookie],
  ];
  for (const [status, path, body, session] of cases) {
    const reply = await ask(path, body, session);
    // Names the failing case, cut to 80 characters because one body has ten million.
    const name = `${path} ${JSON.stringify(body).slice(0, 80)}`;
    expect(reply.status, name).toBe(status);
    // Holds for the cases with status 200 as well: the command arrived, but the city turned it
    // down.
    expect(reply.body.ok, name).toBe(false);
    expect(reply.body.error, name).toMatch(/[ก-๛]/);
  }
  expect((await ask('/api/command', sound, cookie, { Origin: 'http://elsewhere.test' })).status).toBe(403);
  const { packets } = feed;
  // Another packet after all this shows that the city still runs.
  await expect.poll(() => feed.packets).toBeGreaterThan(packets);
});

test('whoever follows a mistyped address gets a page, everything else a short refusal', async () => {
  writeFileSync(join(folder, 'not-found.html'), '<a href="/">back</a>');
  const look = async (path: string, accept: string): Promise<[number, string]> => {
    const reply = await fetch(origin.url + path, { headers: { accept } });
    return [reply.status, await reply.text()];
  };
  const refusal = '{"ok":false,"error":"ไม่พบหน้านี้"}';
  // The page comes with status 404 and only where HTML is accepted; addresses under /api/ get the
  // JSON refusal even then.
  expect(await look('/nothing', 'text/html,*/*')).toEqual([404, '<a href="/">back</a>']);
  expect(await look('/api/nothing', 'text/html,*/*')).toEqual([404, refusal]);
  expect(await look('/nothing.png', 'image/*')).toEqual([404, refusal]);
});

test('a state that was cut short is named, and left as it is', async () => {
  // A file of its own, as the server already running has city.json locked.
  const path = join(folder, 'cut.json');
  writeFileSync(path, '{"accounts":{');
  await expect(startOrigin({ site: folder, state: path })).rejects.toThrow(path);
  // Starting must not put an empty city in place of the damaged file, which may still be repaired
  // by hand.
  expect(readFileSync(path, 'utf8')).toBe('{"accounts":{');
});

test('a command acts once, however often it arrives, also after a restart', async () => {
  const { cookie } = await enter('once');
  const feed = await listen(cookie, 'page');
  // The fixed id replaces the random one, so all three sendings are the same command.
  const change = { id: 'same', type: 'channel', channel: 2, returnState: true };
  const first = await command(cookie, change);
  expect(first.body).toMatchObject({ ok: true, state: { self: { channel: 2 }, drops: [] } });
  expect((await command(cookie, change)).body).toMatchObject({ ok: true, duplicate: true });
  feed.stop();

  // The new server knows only what the file holds. The old cookie and the repeated id must both
  // still be recognized, so sessions and handled commands have to be saved too.
  await origin.close();
  origin = await open();
  const again = await listen(cookie, 'page');
  expect(again.state.self).toMatchObject({ name: 'once', channel: 2 });
  expect((await command(cookie, change)).body).toMatchObject({ ok: true, duplicate: true });
  expect(readFileSync(join(folder, 'city.json'), 'utf8')).not.toContain('secret1');
});

test('signing in anew closes the other place, which learns why', async () => {
  const { cookie } = await enter('moving');
  const feed = await listen(cookie, 'page');
  // Sent without the cookie, as from another browser. The different capital also shows that case
  // doesn't matter in a username.
  const fresh = await ask('/api/auth/login', { username: 'Moving', password: 'secret1', remember: true });
  expect(await ask('/api/state?client=page', undefined, cookie)).toMatchObject({
    status: 401,
    body: { code: 'SESSION_REPLACED' },
  });
  expect((await ask('/api/auth/me', undefined, cookie)).body).toEqual({});
  expect((await ask('/api/auth/me', undefined, fresh.cookie)).body.account.username).toBe('moving');
  const { packets } = feed;
  // At ten packets a second an open stream would have brought about two more by now.
  await pause(250);
  expect(feed.packets).toBe(packets);
});

test('of sixty passwords at once only five are tried, and the owner elsewhere signs in', async () => {
  await enter('owner');
  // A stranger may name any address, but the proxy's own word comes last.
  const signIn = (password: string, from: string, claimed = '') =>
    ask('/api/auth/login', { username: 'owner', password }, '', { 'X-Forwarded-For': `${claimed}, ${from}` });
  // The clock stands still: a second later a sixth would be tried, and a busy machine takes longer for sixty.
  vi.spyOn(performance, 'now').mockReturnValue(performance.now());
  // The claimed address differs with each guess, so the limit holds only if the last entry of the
  // header is counted.
  const guesses = await Promise.all(Array.from({ length: 60 }, (_, i) => signIn(`guess${i}`, '2001:db8::1', `${i}`)));
  expect(guesses.filter(({ status }) => status === 401)).toHaveLength(5);
  // Even the right password is refused from a neighbouring IPv6 address, which shares the used-up
  // allowance; an unrelated address has its own.
  expect((await signIn('secret1', '2001:db8::2')).status).toBe(429);
  expect((await signIn('secret1', '10.0.0.1')).status).toBe(200);
});

test('whoever registers again after a lost answer is signed in', async () => {
  const register = (password: string) => ask('/api/auth/register', { username: 'hasty', password });
  expect((await register('secret1')).status).toBe(200);
  expect((await register('secret2')).status).toBe(409);
  // The same password proves the owner, so this counts as signing in, while the different one
  // before it met a taken name.
  const { cookie } = await register('secret1');
  expect((await ask('/api/auth/me', undefined, cookie)).body.account.username).toBe('hasty');
});

test('a player follows the city in ten pages; those that are closed don’t count', async () => {
  const { cookie } = await enter('curious');
  // Twelve are more than the limit, so closed pages that still counted would leave no room for the
  // ten below.
  for (let i = 0; i < 12; i += 1) (await listen(cookie, `reloaded${i}`)).stop();
  await pause(100);
  const pages = await Promise.all(Array.from({ length: 10 }, (_, i) => listen(cookie, `page${i}`)));
  const eleventh = (): Promise<Reply> => ask('/api/state?client=eleventh', undefined, cookie);
  // The empty body makes this a POST. The absurd interval must neither fail nor free the page's
  // place.
  expect((await ask('/api/presence?client=page0&every=-1000000000', '', cookie)).status).toBe(200);
  expect(await eleventh()).toMatchObject({ status: 403, body: { code: 'TOO_MANY_PAGES' } });
  // A page that already has a place can also poll while the limit is reached.
  expect((await ask('/api/state?client=page3', undefined, cookie)).status).toBe(200);
  pages[0]!.stop();
  await expect.poll(async () => (await eleventh()).status).toBe(200);
});

test('what can’t be kept changes nothing: whoever plays goes on, and all of it works once there is room', async () => {
  const { cookie } = await enter('playing');
  const novice = await ask('/api/auth/register', { username: 'novice', password: 'secret1' });
  const character = (): Promise<Reply> =>
    ask('/api/character', { name: 'novice', appearance: DEFAULT_LOOK }, novice.cookie);
  const signIn = (): Promise<Reply> => ask('/api/auth/login', { username: 'playing', password: 'secret1' });
  // A folder with the name of the temporary file makes saving fail, much as a full disk would.
  const full = join(folder, 'city.json.tmp');
  mkdirSync(full);
  expect([(await signIn()).status, (await character()).status]).toEqual([500, 500]);
  // The failed sign-in must not have replaced the session that is playing.
  expect((await ask('/api/me', undefined, cookie)).status).toBe(200);
  rmdirSync(full);
  expect([(await character()).status, (await signIn()).status]).toEqual([200, 200]);
});
