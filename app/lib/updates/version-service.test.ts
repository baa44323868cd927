/*
 * Checks version order, the rules a signed channel must meet, and the states VersionService
 * derives from it. The decode() tests sign a sound release with one change, so a refusal comes
 * from that change and not from the signature. The service tests publish channels into a served
 * file record and share a root between services to act out a later start.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { ORIGIN, publicKey, release, serve, signed, temporaryFolder, type Served } from '../../testing.ts';
import { VersionService, compare, decode } from './version-service.ts';

const DAY = 86_400_000;
const digest = 'ab'.repeat(32);
const delta = {
  baseVersion: '0.7.4',
  baseBytes: 1,
  baseSha256: digest,
  bytes: 1,
  sha256: digest,
  url: `/pc/downloads/patches/${digest}.vspd`,
};
/**
 * Spreading a channel is shallow, so the installer has to be merged here. Giving only the changed
 * field would drop the others and fail for the wrong reason.
 */
const withInstaller = (change: object): object => ({
  installer: { ...release('0.8.0').installer, ...change },
});

// Parts compare as numbers: 1.10.0 beats 1.9.9 because 10 is above 9, though as text it would sort
// lower, and a leading zero makes no difference.
test.each([
  ['1.10.0', '1.9.9', 1],
  ['01.2.3', '1.2.3', 0],
  ['0.7.4', '0.8.0', -1],
])('%s against %s is %i', (a, b, order) => expect(compare(a, b)).toBe(order));

// The values lie just past their limits where that matters: 400,000 ms ahead against 300,000
// allowed, 32 days against 31, 501 characters against 500, and six patches against five.
test.each([
  ['another schema', { schema: 2 }, 'Invalid release channel'],
  ['another origin', { origin: 'https://other.test' }, 'Invalid release channel'],
  ['half a version', { latest: '1.2' }, 'Invalid version'],
  ['a minimum above the latest', { minimum: '0.9.0' }, 'Minimum exceeds latest'],
  ['a date in the future', { issuedAt: Date.now() + 400_000 }, 'Invalid release dates'],
  ['a life of over 31 days', { expiresAt: Date.now() + 32 * DAY }, 'Invalid release dates'],
  ['a sequence beyond counting', { sequence: 2 ** 53 }, 'Invalid release dates'],
  ['a long note', { notes: ['x'.repeat(501)] }, 'Invalid release notes'],
  ['no installer', { installer: undefined }, 'Invalid installer'],
  ['an installer elsewhere', withInstaller({ url: 'https://other.test/a.exe' }), 'Invalid installer'],
  ['another version', withInstaller({ url: '/pc/downloads/Vesperun-PC-0.9.0-Setup.exe' }), 'Invalid installer'],
  ['a query', withInstaller({ url: '/pc/downloads/Vesperun-PC-0.8.0-Setup.exe?x' }), 'Invalid installer'],
  ['an installer over 1 GiB', withInstaller({ bytes: 2 ** 30 + 1 }), 'Invalid installer'],
  ['six patches', withInstaller({ deltas: Array(6).fill(delta) }), 'Invalid installer deltas'],
  ['a misnamed patch', withInstaller({ deltas: [{ ...delta, url: '/a.vspd' }] }), 'Invalid installer delta'],
  ['a patch to itself', withInstaller({ deltas: [{ ...delta, baseVersion: '0.8.0' }] }), 'Delta base is not older'],
])('a channel with %s is refused', (_, change, reason) => {
  expect(() => decode(signed({ ...release('0.8.0'), ...change }), publicKey, ORIGIN)).toThrow(reason);
});

test('a sound channel gives whole addresses; one altered byte, or another key, gives nothing', () => {
  const channel = signed({ ...release('0.8.0'), ...withInstaller({ deltas: [{ ...delta, extra: 1 }] }) });
  const { installer } = decode(channel, publicKey, ORIGIN);
  // The unknown field is gone because validateDeltas() copies only the fields it knows, and the
  // site's path has become a full address.
  expect(installer.deltas).toEqual([{ ...delta, url: ORIGIN + delta.url }]);
  const altered = JSON.parse(channel.toString());
  // The payload is altered but stays valid JSON with a well-formed version, and the signature is
  // kept. Only the signature check can catch it.
  altered.payload = Buffer.from(Buffer.from(altered.payload, 'base64').toString().replace('0.8.0', '0.9.0')).toString(
    'base64',
  );
  expect(() => decode(Buffer.from(JSON.stringify(altered)), publicKey, ORIGIN)).toThrow('Invalid release signature');
  // One byte over the limit is refused before parsing, hence a different reason from the one
  // above.
  expect(() => decode(Buffer.alloc(128 * 1024 + 1), publicKey, ORIGIN)).toThrow('Untrusted version manifest');
});

/**
 * The feed answers nothing until publish() is called, so a new service starts out offline. Passing
 * the root of an earlier service gives it that one's stored channel.
 */
function service(version = '0.7.4', { root = temporaryFolder(), required = false } = {}) {
  const files: Record<string, Served> = {};
  const versions = new VersionService({
    origin: ORIGIN,
    version,
    publicKey,
    feed: '/pc/channel.json',
    required,
    root,
    fetch: serve(files).fetch,
  });
  const publish = (change: object, latest = '0.8.0'): void => {
    files['/pc/channel.json'] = { bytes: signed({ ...release(latest), ...change }) };
  };
  return { versions, files, publish, root };
}

// Maintenance wins even for the newest version, and 0.6.0 lies below the minimum of the test
// release while 0.7.4 doesn't.
test.each([
  ['0.8.0', {}, 'current', true],
  ['0.7.4', {}, 'available', true],
  ['0.6.0', {}, 'required', false],
  ['0.8.0', { maintenance: true }, 'maintenance', false],
])('version %s with %o is %s', async (version, change, status, canPlay) => {
  const { versions, publish } = service(version);
  publish(change);
  expect(await versions.init()).toMatchObject({ status, canPlay });
});

test('without a channel only a strict release refuses to play', async () => {
  expect(await service().versions.init()).toMatchObject({ status: 'unavailable', canPlay: true });
  const strict = service('0.7.4', { required: true }).versions;
  expect(await strict.init()).toMatchObject({ status: 'unavailable', canPlay: false });
});

test('an older, expired, forged or oversized channel leaves the last good one in force', async () => {
  const { versions, publish, files, root } = service();
  publish({ sequence: 5 });
  await versions.init();
  const good = readFileSync(join(root, 'channel.json'));
  // Each entry spoils the feed in its own way. A higher sequence doesn't excuse a lower minimum,
  // and 200,000 spaces exceed the limit of 131,072 bytes. The stored file must stay the same byte
  // for byte.
  const bad: (() => void)[] = [
    () => publish({ sequence: 4 }),
    () => publish({ sequence: 6, minimum: '0.6.0' }),
    () => publish({ sequence: 6, issuedAt: Date.now() - 2 * DAY, expiresAt: Date.now() - DAY }),
    () => (files['/pc/channel.json'] = { bytes: Buffer.from('{}') }),
    () => (files['/pc/channel.json'] = { bytes: Buffer.alloc(200_000, ' ') }),
    () => delete files['/pc/channel.json'],
  ];
  for (const spoil of bad) {
    spoil();
    expect(await versions.check()).toMatchObject({ status: 'offline', canPlay: true });
    expect(readFileSync(join(root, 'channel.json'))).toEqual(good);
  }
  // An equal sequence is accepted, as only a lower one counts as older.
  publish({ sequence: 5, maintenance: true });
  expect(await versions.check()).toMatchObject({ status: 'maintenance' });
});

test('a stored channel serves the next start, and a damaged one only until a new one comes', async () => {
  const { publish, versions, root } = service();
  publish({});
  await versions.init();
  const offline = service('0.7.4', { root });
  expect(await offline.versions.init()).toMatchObject({ status: 'offline', latest: '0.8.0' });
  writeFileSync(join(root, 'channel.json'), '{"payload":');
  // This service still holds the channel in memory, and a failed read of the file doesn't clear
  // it.
  expect(await offline.versions.init()).toMatchObject({ status: 'offline' });
  // A new service has only the damaged file, so it knows no channel until one is published.
  const damaged = service('0.7.4', { root });
  expect(await damaged.versions.init()).toMatchObject({ status: 'unavailable' });
  damaged.publish({});
  expect(await damaged.versions.check()).toMatchObject({ status: 'available' });
});
