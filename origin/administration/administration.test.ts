/*
 * Starts a whole server in a new temporary folder for each test and talks to it over HTTP, as
 * several browsers with a cookie each would. Whoever enters as 'owner' is an administrator,
 * because the server is started with that name in admins. Some tests also reach into origin.city
 * to read or change the running game. What takes effect only after an answer is polled for.
 */
import { existsSync, mkdirSync, mkdtempSync, rmdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DEFAULT_LOOK } from '../../shared/items/customization.ts';
import { startOrigin, type Origin } from '../server.ts';

let folder: string;
let origin: Origin;
/**
 * Called in place of a real restart. Nothing here clears it between tests, so the restart test
 * relies on no earlier test having set it off.
 */
const restart = vi.fn();

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'vesperun-'));
  // Written with a capital on purpose: the account is 'owner', and capitals must make no
  // difference.
  origin = await startOrigin({ site: folder, state: join(folder, 'city.json'), admins: ['Owner'], restart });
});
afterEach(async () => {
  // The server closes first, as it keeps its state in the folder that is removed next.
  await origin.close();
  rmSync(folder, { recursive: true, force: true });
});

type Ask = (path: string, body?: unknown) => Promise<{ status: number; body: any }>;

/** Somebody with an account, a character, and a page that is open. */
async function enter(username: string): Promise<{ ask: Ask; id: string }> {
  let cookie = '';
  const ask: Ask = async (path, body) => {
    const reply = await fetch(`${origin.url}/api/${path}`, {
      method: body === undefined ? 'GET' : 'POST',
      headers: { cookie },
      body: JSON.stringify(body),
    });
    // Node's fetch keeps no cookies, so the name and value are carried over by hand. A reply that
    // sets none leaves the old cookie in place, as in a browser.
    cookie = reply.headers.getSetCookie()[0]?.split(';')[0] ?? cookie;
    return { status: reply.status, body: await reply.json() };
  };
  // The order matters: registering brings the cookie, the cookie lets the character be made, and
  // the character's id is needed to enter.
  await ask('auth/register', { username, password: 'secret1' });
  const { id } = (await ask('character', { name: username, appearance: DEFAULT_LOOK })).body;
  await ask('entry', { playerId: id, channel: 1 });
  await ask('state?client=page');
  return { ask, id };
}

/**
 * Gives every command an id of its own, so that none is taken for a repeat of another.
 */
const command = (ask: Ask, action: string, fields: object) =>
  ask('admin/command', { id: crypto.randomUUID(), action, ...fields });

test('the workspace opens to administrators alone', async () => {
  const { ask } = await enter('player');
  const gets = ['dashboard', 'accounts', 'restart', 'statistics', 'observe', 'journalist', 'creators'];
  const posts = ['command', 'ban', 'password', 'restart', 'observe/chat', 'journalist', 'creators/review'];
  for (const path of gets) expect(await ask(`admin/${path}`), path).toMatchObject({ status: 403, body: { ok: false } });
  // The empty body would be a bad request for an administrator; 403 shows that rights are checked
  // before fields.
  for (const path of posts) expect((await ask(`admin/${path}`, {})).status, path).toBe(403);

  // The workspace works for an owner who hasn't entered the city.
  const owner = await enter('owner');
  // Signing in again replaces the session that entered the city with one that has no character
  // chosen.
  await owner.ask('auth/login', { username: 'owner', password: 'secret1' });
  for (const path of gets) expect((await owner.ask(`admin/${path}`)).status, path).toBe(200);
});

test('a ban puts its player out at once and holds until it is released', async () => {
  const [owner, rude] = [await enter('owner'), await enter('rude')];
  // Capitals in the search are ignored, and page 7 of a single page falls back to the first, so
  // the account is still shown.
  const { accounts, total } = (await owner.ask('admin/accounts?q=RUDE&page=7')).body;
  expect(total).toBe(1);
  expect(accounts[0]).toMatchObject({ username: 'rude', playerId: rude.id, online: true, banned: false });
  const order = (action: string, target = accounts[0].id) =>
    owner.ask('admin/ban', { id: crypto.randomUUID(), target, action, reason: 'ก่อกวน' });

  expect((await order('ban')).status).toBe(200);
  await expect.poll(() => origin.city.game.players.has(rude.id)).toBe(false);
  // The closed session is kept with its reason, which is how the page learns of the ban instead of
  // just being signed out.
  expect(await rude.ask('state?client=page')).toMatchObject({ status: 401, body: { error: 'บัญชีนี้ถูกแบน · ก่อกวน' } });
  const signIn = () => rude.ask('auth/login', { username: 'rude', password: 'secret1' });
  // The password is right, hence 403; a wrong one would give 401 and say nothing of the ban.
  expect((await signIn()).status).toBe(403);
  expect((await owner.ask('admin/dashboard')).body.banPlayers).toContainEqual(
    expect.objectContaining({ username: 'rude', banned: true }),
  );

  expect((await order('release')).status).toBe(200);
  expect((await signIn()).status).toBe(200);
  const [self] = (await owner.ask('admin/accounts?q=owner')).body.accounts;
  expect((await order('ban', self.id)).status).toBe(400);
  expect((await order('ban', '__proto__')).status).toBe(404);
});

test('a new password is said once and ends the old one', async () => {
  const [owner, forgetful] = [await enter('owner'), await enter('forgetful')];
  const [{ id: target }] = (await owner.ask('admin/accounts?q=forgetful')).body.accounts;
  const { password } = (await owner.ask('admin/password', { target })).body;
  // The new password also closed the session that was open, so the old cookie no longer works.
  expect((await forgetful.ask('me')).status).toBe(401);
  const signIn = async (secret: string) =>
    (await forgetful.ask('auth/login', { username: 'forgetful', password: secret })).status;
  expect(await signIn('secret1')).toBe(401);
  expect(await signIn(password)).toBe(200);
  expect(JSON.stringify((await owner.ask('admin/dashboard')).body.audit)).not.toContain(password);
});

test('a restart is announced to everybody, and happens unless somebody cancels it', async () => {
  const { ask } = await enter('owner');
  const announced = async () => (await ask('state?client=page')).body.full.restart;
  expect((await ask('admin/restart', { action: 'schedule' })).status).toBe(200);
  await expect.poll(announced).toMatchObject({ reason: 'admin' });
  // One restart is already pending, and a second can't be scheduled on top of it.
  expect((await ask('admin/restart', { action: 'schedule' })).status).toBe(400);
  await ask('admin/restart', { action: 'cancel' });
  await expect.poll(announced).toBeFalsy();
  expect(restart).not.toHaveBeenCalled();

  await ask('admin/restart', { action: 'schedule' });
  // With a full disk, all since the last save would be gone.
  const full = join(folder, 'city.json.tmp');
  // Waits for a save under way to finish, since its temporary file has to be gone before a folder
  // can take the name. The folder then makes the next save fail, as a full disk would.
  await expect.poll(() => existsSync(full)).toBe(false);
  mkdirSync(full);
  // Moves the announced time to now, so that the test needn't sit through the warning period.
  origin.city.game.restart!.restartAt = Date.now();
  await expect.poll(announced).toMatchObject({ postponed: true });
  expect(restart).not.toHaveBeenCalled();
  // Saving works again, so the restart that falls due next goes through.
  rmdirSync(full);
  origin.city.game.restart!.restartAt = Date.now();
  await expect.poll(() => restart.mock.calls.length).toBeGreaterThan(0);
});

test('gifts reach the warehouse of somebody who is away, once, and as far as it holds', async () => {
  const { ask } = await enter('owner');
  const { city } = origin;
  const away = await enter('away');
  // Once put out, the character is no longer among game.players, but everybody still holds it,
  // warehouse included.
  city.expel([away.id]);
  const { warehouse } = city.game.everybody[away.id]!;
  const gift = { id: 'same', action: 'warehouse', target: away.id, items: [{ type: 'bandage', quantity: 3 }] };
  // The second order repeats the id: it is answered with 200 as well, yet adds nothing.
  for (let i = 0; i < 2; i += 1) expect((await ask('admin/command', gift)).status).toBe(200);
  expect(warehouse.items.map(({ type }) => type)).toEqual(['bandage', 'bandage', 'bandage']);
  const heavy = { target: away.id, items: [{ type: 'vest', quantity: 100 }] };
  expect((await command(ask, 'warehouse', heavy)).status).toBe(400);
  // A gift that doesn't fit is refused whole: not one vest was added to the three bandages.
  expect(warehouse.items).toHaveLength(3);
});

test('the city is watched: its people, its talk, and the hours they spend', async () => {
  const { ask, id } = await enter('owner');
  await command(ask, 'broadcast', { text: 'ปิดประตูเหนือคืนนี้', minutes: 5 });
  await ask('admin/observe/chat', { id: 'a', text: 'สวัสดีทุกคน' });
  const { players, chat } = (await ask('admin/observe')).body;
  expect(players).toEqual([{ name: 'owner', mapId: 'shelter' }]);
  expect(chat).toMatchObject([{ name: 'owner', text: 'สวัสดีทุกคน' }]);
  const notice = async () => (await ask(`state?client=${crypto.randomUUID()}`)).body.full.broadcastNotice;
  await expect.poll(notice).toMatchObject({ text: 'ปิดประตูเหนือคืนนี้' });
  // The monitor takes its first sample as it starts and the next a minute later, so exactly one
  // turns up; it is polled for because the sample waits for a ping.
  await expect.poll(async () => (await ask('admin/statistics')).body.samples.length).toBe(1);
  // Online hours are written with the city's next tick.
  const activity = async () => (await ask('admin/statistics')).body.activity;
  // The day is taken from the server's own report, so the test needn't work out which day the city
  // counts.
  const { today } = await activity();
  const days = [{ day: today, id, name: 'owner', ms: expect.any(Number) }];
  await expect.poll(async () => (await activity()).days).toEqual(days);
});
