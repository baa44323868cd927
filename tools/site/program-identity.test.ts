import { cpSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { checkOrigin, checkVersion, noteProgram } from './program-identity.ts';

test('publishing says when players would never get the program, or could not play with it', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'vesperun-'));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  const said = vi.spyOn(console, 'log').mockImplementation(() => {});
  onTestFinished(() => said.mockRestore());
  const publish = async (files: Record<string, unknown>): Promise<number> => {
    for (const [file, content] of Object.entries(files)) {
      mkdirSync(dirname(join(folder, 'program', file)), { recursive: true });
      writeFileSync(join(folder, 'program', file), file.endsWith('.js') ? String(content) : JSON.stringify(content));
    }
    said.mockClear();
    await noteProgram(join(folder, 'program'), join(folder, 'site'));
    checkOrigin(join(folder, 'site'));
    await checkVersion(join(folder, 'site'), join(folder, 'shown'));
    cpSync(join(folder, 'site'), join(folder, 'shown'), { recursive: true });
    return said.mock.calls.length;
  };
  const release = { origin: 'https://game.test', artProbe: { sha256: 'of an icon' }, buildDate: '2026-10-15' };
  expect(await publish({ 'package.json': { version: '1.0.0' }, 'main.js': 'one', 'release.json': release })).toBe(0);
  const game = {
    'resources/engine-live-v1/index.json': 'new',
    'main.js': '// a comment\none',
    'resources/asset-packs.json': { packs: ['a new icon'] },
    'release.json': { ...release, buildDate: '2026-10-16', artProbe: { sha256: 'of a new icon' } },
  };
  expect(await publish(game)).toBe(0);
  expect(await publish({ 'main.js': 'two' })).toBe(1);
  expect(await publish({})).toBe(1);
  expect(await publish({ 'main.js': 'one' })).toBe(0);
  expect(await publish({ 'main.js': 'two', 'package.json': { version: '1.0.1' } })).toBe(0);
  const atHome = { ...release, origin: 'http://127.0.0.1:8140' };
  expect(await publish({ 'release.json': atHome, 'package.json': { version: '1.0.2' } })).toBe(1);
  expect(said.mock.calls[0]![0]).toContain(atHome.origin);
});
