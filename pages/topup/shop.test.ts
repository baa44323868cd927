/*
 * Checks how `Shop` shares, repeats and drops its loads of the account, against a stub of `fetch`
 * that answers from the changeable `server` object. A test can shut a gate to hold replies back,
 * change `server` meanwhile, and then see which data reaches `render`.
 */
import { beforeEach, expect, test, vi } from 'vitest';

// `shop.ts` reads `location.search` while it is being imported, so the stubs come first and the
// import is dynamic; a static import would run before them.
vi.stubGlobal('location', { search: '' });
vi.stubGlobal('document', { getElementById: () => ({}) });
const { Shop } = await import('./shop.ts');

const server = { player: 'a', owner: 'a', diamonds: 0 };
let asked: string[];
/** Answers wait here while there is a gate. */
let gate: Promise<void> | undefined;

vi.stubGlobal('fetch', async (path: string) => {
  asked.push(path);
  // Copied before the wait, so a reply held at the gate carries the state from the time of asking.
  const { player, owner, diamonds } = server;
  await gate;
  const replies: Record<string, object> = {
    profile: { time: Date.now(), account: { username: player }, player: { id: player, diamonds } },
    orders: { playerId: owner, orders: [] },
    diamonds: { receipts: [] },
    login: {},
  };
  return Response.json(replies[path.split('/').at(-1)!]);
});

beforeEach(() => {
  Object.assign(server, { player: 'a', owner: 'a', diamonds: 0 });
  asked = [];
  gate = undefined;
});

function shut(): () => void {
  let open = (): void => {};
  gate = new Promise((resolve) => (open = resolve));
  return () => {
    // Cleared before the release, so that later requests don't wait.
    gate = undefined;
    open();
  };
}

test('a look that is under way serves everybody but those who have just bought something', async () => {
  const shop = new Shop();
  const shown: (number | undefined)[] = [];
  shop.render = () => void shown.push(shop.player?.diamonds);
  const open = shut();
  const looks = [shop.load(), shop.load()];
  server.diamonds = 300;
  looks.push(shop.reload());
  open();
  await Promise.all(looks);
  expect(shown).toEqual([0, 300]);
  // Three requests shared by both loads, and three more for the reload.
  expect(asked).toHaveLength(6);
});

test('what was asked for before a sign-in is dropped after it', async () => {
  const shop = new Shop();
  const shown: (string | undefined)[] = [];
  shop.render = () => void shown.push(shop.player?.id);
  const open = shut();
  void shop.load();
  const signedIn = shop.changeAccount('login-error', '/api/auth/login', {});
  Object.assign(server, { player: 'b', owner: 'b' });
  open();
  expect(await signedIn).toBe(true);
  expect(new Set(shown)).toEqual(new Set([undefined, 'b']));
});

test('orders of somebody else sign the page out', async () => {
  const shop = new Shop();
  await shop.load();
  // The profile still names `a`, so the two replies disagree.
  server.owner = 'b';
  await expect(shop.load()).rejects.toThrow('บัญชีเปลี่ยนไป กำลังโหลดข้อมูลใหม่');
  expect(shop.profile!.account).toBeUndefined();
});
