/*
 * Plays a shop customer over HTTP against an origin started for the test, with its state in a
 * temporary folder. `open` has to come first; then `enter` registers a player and `ask` sends the
 * requests. The session travels in the shared `cookie`, so requests act for whoever entered last,
 * and a test changes players by entering again.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { DEFAULT_LOOK } from '../../shared/items/customization.ts';
import { type Origin, startOrigin } from '../server.ts';
import type { PaymentMethod } from './orders.ts';

let folder: string;
let origin: Origin;
let cookie = '';

async function open(payments?: PaymentMethod): Promise<void> {
  origin = await startOrigin({ site: folder, state: join(folder, 'city.json'), payments });
}
/**
 * Without a body this is a GET, with one a POST. Bytes are sent as they are, anything else as
 * JSON. Replies that don't start with a brace, such as pictures, come back as text.
 */
async function ask(path: string, body?: unknown): Promise<{ status: number; body: any }> {
  const reply = await fetch(`${origin.url}/api/${path}`, {
    method: body === undefined ? 'GET' : 'POST',
    headers: { cookie },
    body: body instanceof Uint8Array ? (body as BodyInit) : JSON.stringify(body),
  });
  // Keeps the name and value without the attributes. A reply that sets no cookie leaves the
  // session as it was.
  cookie = reply.headers.getSetCookie()[0]?.split(';')[0] ?? cookie;
  const text = await reply.text();
  return { status: reply.status, body: text.startsWith('{') ? JSON.parse(text) : text };
}
async function enter(name: string): Promise<string> {
  await ask('auth/register', { username: name, password: 'secret1' });
  return (await ask('character', { name, appearance: DEFAULT_LOOK })).body.id;
}

const key = (): string => crypto.randomUUID();
const mine = async (): Promise<any> => (await ask('payments/profile')).body.player;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'vesperun-'));
  cookie = '';
});
// The origin closes before its folder goes, as its state file lies in there.
afterEach(async () => {
  await origin.close();
  rmSync(folder, { recursive: true, force: true });
});

test('an order is placed, paid and given once, however often the page asks', async () => {
  await open();
  expect((await ask('payments/catalog')).body).toMatchObject({ enabled: true, mode: 'test' });
  expect((await ask('payments/premium/diamonds')).body).toEqual({ price: 219, receipts: [] });
  expect((await ask('payments/orders')).status).toBe(401);

  const expectedPlayerId = await enter('buyer');
  const purchase = { productId: 'diamonds', quantity: 300, requestKey: key(), expectedPlayerId };
  // Both requests carry the same key, one after the other, so the second must find the first one's
  // order instead of placing another.
  const [{ body: first }, { body: second }] = [
    await ask('payments/orders', purchase),
    await ask('payments/orders', purchase),
  ];
  expect(second.order).toEqual(first.order);
  expect(first.order).toMatchObject({ amount: 30_000, status: 'pending', mode: 'test' });
  expect((await ask(first.order.qrUrl.replace('/api/', ''))).body).toContain('<svg');
  // A new key makes this another order, refused while the first is still pending.
  expect((await ask('payments/orders', { ...purchase, requestKey: key() })).status).toBe(409);

  // The first refresh gives the diamonds. The second must change nothing: 300, not 600.
  await ask(`payments/orders/${first.order.id}/refresh`, {});
  await ask(`payments/orders/${first.order.id}/refresh`, {});
  expect(await mine()).toMatchObject({ diamonds: 300 });

  // 300 - 219 leaves 81. The repeated key gets the same receipt and is not charged again;
  // otherwise the balances would differ.
  const month = { requestKey: key(), expectedPlayerId, expectedBalance: 300 };
  const receipts = [await ask('payments/premium/diamonds', month), await ask('payments/premium/diamonds', month)];
  expect(receipts.map(({ body }) => body.receipt.balance)).toEqual([81, 81]);
  // The key is new, but the balance is 81 by now, not the expected 300.
  expect((await ask('payments/premium/diamonds', { ...month, requestKey: key() })).status).toBe(409);
  expect((await mine()).premiumUntil).toBeGreaterThan(Date.now() + 29 * 86_400_000);

  // Other players' orders are reported as not found.
  await enter('stranger');
  expect((await ask(`payments/orders/${first.order.id}/refresh`, {})).status).toBe(404);
  // The stranger has no order yet, but `expectedPlayerId` still names the buyer.
  expect((await ask('payments/orders', { ...purchase, requestKey: key() })).status).toBe(409);
});

// `constructor` is a name that plain objects inherit, so a careless product lookup would find
// something there.
test.each([
  [{ productId: 'diamonds', quantity: 1.5 }],
  [{ productId: 'diamonds', quantity: -300 }],
  [{ productId: 'diamonds' }],
  [{ productId: 'constructor' }],
  [{ productId: 'premium30', requestKey: {} }],
])('%j is no order', async (fields) => {
  await open();
  const expectedPlayerId = await enter('buyer');
  // The case's fields come last and replace good ones, so the refusal is due to them alone.
  expect((await ask('payments/orders', { requestKey: key(), expectedPlayerId, ...fields })).status).toBe(400);
});

test('a transfer counts once its slip is there, and the bundle is sold once', async () => {
  await open('manual');
  const expectedPlayerId = await enter('buyer');
  const buy = () => ask('payments/orders', { productId: 'oniu350', requestKey: key(), expectedPlayerId });
  const { id } = (await buy()).body.order;
  await ask(`payments/orders/${id}/refresh`, {});
  expect((await mine()).diamonds).toBe(0);
  expect((await ask(`payments/orders/${id}/slip`, new TextEncoder().encode('<svg/>'))).status).toBe(400);
  // The eight bytes that start a PNG are enough, as the route looks no further into the file.
  await ask(`payments/orders/${id}/slip`, new Uint8Array([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]));
  const [{ slipUrl }] = (await ask('payments/orders')).body.orders;
  expect((await ask(slipUrl.replace('/api/', ''))).body).toContain('PNG');
  await ask(`payments/orders/${id}/refresh`, {});
  expect(await mine()).toMatchObject({ diamonds: 500, oniuPurchased: true });
  // The key is new for each call of `buy`, so this refusal comes from owning the bundle, not from
  // a repeated request.
  expect((await buy()).status).toBe(409);
});
