/*
 * Signs a feed dated 1 for one system, renews it, and checks whether it is still there with a
 * later date. Renewal keeps a feed only if the installer it names can be read and begins with its
 * system's two characters, and deletes it otherwise.
 */
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { FEEDS, releaseKey, renewRelease, signRelease } from './desktop.ts';
import { replaceFile } from './files.ts';

test.each([
  ['Windows is offered its installer for another month', 'win32', 'MZ', true],
  ['Windows is not offered a script of Linux that once had its name', 'win32', '#!/bin/sh', false],
  ['Linux is offered its installer for another month', 'linux', '#!/bin/sh', true],
  ['Linux is not offered an installer that is gone', 'linux', '', false],
] as const)('%s', async (_, system, installer, offered) => {
  const site = mkdtempSync(join(tmpdir(), 'vesperun-'));
  onTestFinished(() => rmSync(site, { recursive: true, force: true }));
  const keys = join(site, 'keys');
  if (installer) await replaceFile(join(site, 'pc/setup'), installer);
  await signRelease(site, releaseKey(keys), system, { installer: { url: '/pc/setup' } }, 1);
  // This goes through both systems; the one without a feed here is skipped.
  await renewRelease(site, keys);
  const feed = join(site, FEEDS[system]);
  expect(existsSync(feed)).toBe(offered);
  if (!offered) return;
  const { payload } = JSON.parse(readFileSync(feed, 'utf8')) as { payload: string };
  // The old payload still holds issuedAt 1, which signRelease overrides with the current time.
  expect(JSON.parse(Buffer.from(payload, 'base64').toString()).issuedAt).toBeGreaterThan(1);
});
