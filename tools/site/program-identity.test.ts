import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { checkVersion } from './program-identity.ts';

test('a build says when a program has changed under a version that is out', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'vesperun-'));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  const said = vi.spyOn(console, 'log').mockImplementation(() => {});
  onTestFinished(() => said.mockRestore());
  const build = async (files: Record<string, unknown>): Promise<number> => {
    for (const [file, content] of Object.entries(files)) {
      mkdirSync(dirname(join(folder, 'program', file)), { recursive: true });
      writeFileSync(join(folder, 'program', file), file.endsWith('.js') ? String(content) : JSON.stringify(content));
    }
    said.mockClear();
    await checkVersion(join(folder, 'program'), join(folder, 'site'));
    return said.mock.calls.length;
  };
  const release = { origin: 'https://game.test', artProbe: { sha256: 'of an icon' }, buildDate: '2026-10-15' };
  expect(await build({ 'package.json': { version: '1.0.0' }, 'main.js': 'one', 'release.json': release })).toBe(0);
  const game = {
    'resources/engine-live-v1/index.json': 'new',
    'main.js': '// a comment\none',
    'resources/asset-packs.json': { packs: ['a new icon'] },
    'release.json': { ...release, buildDate: '2026-10-16', artProbe: { sha256: 'of a new icon' } },
  };
  expect(await build(game)).toBe(0);
  expect(await build({ 'main.js': 'two' })).toBe(1);
  expect(await build({ 'main.js': 'one' })).toBe(0);
  expect(await build({ 'main.js': 'two', 'package.json': { version: '1.0.1' } })).toBe(0);
});
