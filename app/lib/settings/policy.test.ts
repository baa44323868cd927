import { expect, test } from 'vitest';
import { ORIGIN } from '../../testing.ts';
import { gameEntry } from './game-entry.ts';
import {
  allowedNavigation,
  artworkCSP,
  assetInfo,
  discordInvite,
  googleAuthLaunch,
  googleAuthReturn,
  safeImageDownload,
} from './policy.ts';

const digest = 'ab'.repeat(32);
const id = 'a'.repeat(32);
const ticket = 'b'.repeat(43);
const hosts = { short: 'inv.test', main: 'chat.test' };

test.each([
  [`/assets/cat.png?sha256=${digest}`, 'image/png'],
  [`/assets/a%20b/CAT.PNG?v=2&sha256=${digest}`, 'image/png'],
  ['/assets/song.ogg', 'audio/ogg'],
  [`/assets/cat.png?sha256=${digest.toUpperCase()}`, undefined],
  ['/assets/cat.svg', undefined],
  ['/assets/list.json', undefined],
  ['/assets/run.js', undefined],
  ['/assets/%2e%2e%2fsecret.png', undefined],
  ['/assets/%252e%252e/secret.png', undefined],
  ['/assets/..%5csecret.png', undefined],
  ['/assets/a%00.png', undefined],
  ['/assets/%ff.png', undefined],
  ['/assets/cat.png#top', undefined],
  ['/play/cat.png', undefined],
  ['https://user@game.test/assets/cat.png', undefined],
  ['https://other.test/assets/cat.png', undefined],
])('%s is artwork of the type %s', (path, mime) => {
  expect(assetInfo(new URL(path, ORIGIN).href, ORIGIN)?.mime).toBe(mime);
});

test('addresses that differ in anything are kept apart, and share the file that they name', () => {
  const [a, b] = ['1', '2'].map((v) => assetInfo(`${ORIGIN}/assets/a.png?v=${v}&sha256=${digest}`, ORIGIN)!);
  expect(a!.key).not.toBe(b!.key);
  expect([a!.digest, b!.digest]).toEqual([digest, digest]);
});

test.each([
  [
    "default-src 'self'",
    "default-src 'self'; img-src 'self' vsp-asset:; connect-src 'self' vsp-asset:; font-src 'self' vsp-asset:; media-src 'self' vsp-asset:",
  ],
  [
    "Default-Src 'self';; img-src 'none'",
    "Default-Src 'self'; img-src 'none'; connect-src 'self' vsp-asset:; font-src 'self' vsp-asset:; media-src 'self' vsp-asset:",
  ],
  ["img-src a.test b.test; script-src 'self'", "img-src a.test b.test vsp-asset:; script-src 'self'"],
  ["script-src 'self' ;", "script-src 'self'"],
])('the policy "%s" lets artwork in', (policy, widened) => {
  expect(artworkCSP(policy)).toBe(widened);
  expect(artworkCSP(widened)).toBe(widened);
});

test.each([
  ['/play?x=1&renderer=webgl', '/play?x=1&renderer=canvas'],
  ['/play/?renderer=pixi', '/play/?renderer=pixi'],
  ['/wiki.html?x', '/wiki.html?x'],
])('the game page %s opens as %s', (entry, opened) => {
  expect(gameEntry(entry, ORIGIN, 'canvas')).toBe(ORIGIN + opened);
});

test('a game page elsewhere, or an unknown renderer, is refused', () => {
  expect(() => gameEntry('https://other.test/play', ORIGIN, 'canvas')).toThrow('Untrusted game entry');
  expect(() => gameEntry('//user@game.test/play', ORIGIN, 'canvas')).toThrow('Untrusted game entry');
  expect(() => gameEntry('/play', ORIGIN, 'webgl')).toThrow('Invalid game renderer');
});

test.each([
  [`vesperun://google-auth/return?id=${id}&ticket=${ticket}`, true],
  [`vesperun://google-auth/return?ticket=${ticket}&id=${id}`, true],
  [`vesperun://google-auth/return?id=${id}&ticket=${ticket}&next=/`, false],
  [`vesperun://google-auth/return?id=${id}&id=${id}`, false],
  [`vesperun://google-auth/return?id=${id}&ticket=${ticket.slice(1)}`, false],
  [`vesperun://google-auth/return?id=${id}&ticket=${ticket}#x`, false],
  [`vesperun://google-auth/other?id=${id}&ticket=${ticket}`, false],
  [`vesperun://google-auth/return?id=${id}&ticket=${'%62'.repeat(43)}`, false],
  [42, false],
])('the sign-in return %s counts: %s', (url, counts) => {
  expect(googleAuthReturn(url)).toEqual(counts ? { id, ticket } : undefined);
});

test.each([
  [`${ORIGIN}/auth/google/launch?id=${id}`, true, false],
  [`${ORIGIN}/auth/google/launch?id=${id}&x=1`, true, false],
  ['https://inv.test/abc-1/', false, true],
  ['https://chat.test/invite/abc', false, true],
  ['https://chat.test/login', false, false],
  ['https://inv.test/abc?next=1', false, false],
  ['http://inv.test/abc', false, false],
  ['javascript:alert(1)', false, false],
  [`https://user:pass@game.test/`, false, false],
])('%s stays in the window: %s; is an invitation: %s', (url, stays, invites) => {
  expect([allowedNavigation(url, ORIGIN), discordInvite(url, hosts)]).toEqual([stays, invites]);
  expect(googleAuthLaunch(url, ORIGIN)).toBe(url.endsWith(`launch?id=${id}`));
});

const page = `${ORIGIN}/play`;
const data = (length: number): string => 'data:image/png;base64,'.padEnd(length, 'A');
test.each([
  [data(16_777_216), 'image/png', page, true],
  [data(16_777_217), 'image/png', page, false],
  [`blob:${ORIGIN}/1`, 'image/webp', page, true],
  [`blob:https://other.test/1`, 'image/webp', page, false],
  [`${ORIGIN}/api/payments/orders/a-1/qr`, 'image/png', page, true],
  [`${ORIGIN}/api/payments/orders/a-1/slip`, 'image/png', page, false],
  [`blob:${ORIGIN}/1`, 'image/svg+xml', page, false],
  [`blob:${ORIGIN}/1`, 'image/png', 'https://other.test/', false],
])('saving %.60s as %s from %s is allowed: %s', (url, mime, source, allowed) => {
  expect(safeImageDownload(url, mime, source, ORIGIN)).toBe(allowed);
});
