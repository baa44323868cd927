import {
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  rmSync,
  statSync,
  utimesSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { gunzipSync } from 'node:zlib';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { PatchChannel } from '../../client/start/patch-format.ts';
import {
  CHANNEL,
  channelKey,
  filesOfRelease,
  publishRevision,
  readChannel,
  readSigned,
  sha256,
  signChannel,
} from './channel.ts';
import { FEEDS, releaseKey, signRelease } from './desktop.ts';
import { replaceFile } from './files.ts';
import { publishSite } from './publish.ts';
import type { SiteFiles } from './scripts.ts';

test('an earlier release comes back as the newest, and none takes a file from a page that is open', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'vesperun-'));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  const [site, earlier, shown, keys] = ['site', 'earlier', 'shown', 'keys'].map((name) => join(folder, name)) as [
    string,
    string,
    string,
    string,
  ];
  const monthAgo = new Date(Date.now() - 30 * 86_400_000);
  const build = async (word: string): Promise<void> => {
    rmSync(site, { recursive: true, force: true });
    const files: SiteFiles = new Map([
      ['/app.js', Buffer.from(`import './chunks/${word}.js'`)],
      [`/chunks/${word}.js`, Buffer.from(`'${word}'`)],
    ]);
    for (const [address, bytes] of files) {
      mkdirSync(dirname(join(site, address)), { recursive: true });
      writeFileSync(join(site, address), bytes);
      utimesSync(join(site, address), monthAgo, monthAgo);
    }
    await publishRevision(site, files, () => true, channelKey(keys));
    mkdirSync(join(site, 'assets'));
    writeFileSync(join(site, 'assets/cat.png'), word);
  };
  const read = (path: string): string => readFileSync(join(shown, path), 'utf8');

  await build('first');
  await signChannel(site, readChannel(site), channelKey(keys), monthAgo.getTime());
  cpSync(site, earlier, { recursive: true, preserveTimestamps: true });
  await publishSite(site, shown, keys);
  expect(readChannel(shown).expiresAt).toBeGreaterThan(Date.now());
  await build('second');
  await publishSite(site, shown, keys);
  expect(read('app.js')).toContain('second');
  expect(read('chunks/first.js')).toContain('first');

  const { sequence } = readChannel(shown);
  const { mtimeMs } = statSync(join(shown, 'app.js'));
  await publishSite(earlier, shown, keys);
  expect(readChannel(shown).sequence).toBeGreaterThan(sequence);
  expect(read('app.js')).toContain('first');
  expect(statSync(join(shown, 'app.js')).mtimeMs).toBeGreaterThanOrEqual(Math.floor(mtimeMs / 1000) * 1000 + 1000);
  expect(existsSync(join(shown, 'chunks/second.js'))).toBe(true);
  expect(read('assets/cat.png')).toBe('first');
  expect(read(`game/objects/${sha256('second')}.png`)).toBe('second');
  for (const { path, sha256 } of filesOfRelease(shown)) {
    expect(gunzipSync(readFileSync(join(shown, `game/objects/${sha256}.js.gz`))).toString()).toBe(read(path));
  }
  await publishSite(shown, join(folder, 'second server'), keys);
});

test('players take each release, whatever the clocks said when it and the one before it were made', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'vesperun-'));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  const [shown, keys] = [join(folder, 'shown'), join(folder, 'keys')];
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const noon = Date.now();
  const last = new Map<string, number>();
  for (const [machine, built, published] of [
    ['one', 0, 0],
    ['one', 90_000, 90_000],
    ['one', 0, 0],
    ['other', -5, -5],
    ['one', 1, 1],
    ['new', 90_000, 2],
    ['new', 3, 3],
  ] as const) {
    const site = join(folder, machine);
    vi.setSystemTime(noon + built * 60_000);
    const code = Buffer.from(`'${machine} ${built}'`);
    await replaceFile(join(site, 'chunks/app.js'), code);
    await replaceFile(join(site, 'pc/setup'), '#!/bin/sh');
    await publishRevision(site, new Map([['/chunks/app.js', code]]), () => true, channelKey(keys));
    await signRelease(site, releaseKey(keys), 'linux', { installer: { url: '/pc/setup' } });
    vi.setSystemTime(noon + published * 60_000);
    await publishSite(site, shown, keys);
    for (const channel of [CHANNEL, FEEDS.linux]) {
      const { sequence, expiresAt } = readSigned<PatchChannel>(join(shown, channel));
      expect(sequence).toBeGreaterThan(last.get(channel) ?? 0);
      expect(expiresAt).toBe(Date.now() + 30 * 86_400_000);
      last.set(channel, sequence);
    }
  }
});
