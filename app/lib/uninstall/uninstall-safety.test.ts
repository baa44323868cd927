/*
 * Tests the clean-up of caches, the installer macro and the dropping of old page workers. The file
 * tests build real folders and links below a temporary folder, then compare both the reports and
 * what is left on disk. The macro is tested as text, without running an installer.
 */
import { existsSync, mkdirSync, readdirSync, symlinkSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { ORIGIN, temporaryFolder } from '../../testing.ts';
import { checkedParents, cleanupClientCaches, removalMacro } from './uninstall-safety.ts';
import { ensureWorkerPolicy } from '../engine/worker-cache-policy.ts';

function write(path: string, text = 'x'): void {
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(path, text);
}

test('the clean-up takes the caches and nothing else, and follows no link', async () => {
  const appData = temporaryFolder();
  const at = (path: string): string => join(appData, 'Vesperun', path);
  const outside = join(appData, 'outside');
  write(join(outside, 'mine'));
  write(at('artwork-cache-v1/objects/a'));
  write(at('Partitions/vesperun-game/Service Worker/Database/log'));
  write(at('Partitions/vesperun-game/Cookies'));
  write(at('Preferences'));
  // A plain file where a cache folder is expected.
  write(at('Cache'));
  write(at('GPUCache/data'));
  // One link replaces a whole cache folder and the next lies inside one. They are found by
  // different checks, and so give different errors below.
  symlinkSync(outside, at('Code Cache'));
  symlinkSync(outside, at('GPUCache/link'));
  write(join(appData, 'vesperun-pc/blob_storage/b'));

  const { removed, failed } = await cleanupClientCaches({ appData });
  // The order is that of the clean-up: the folders of a profile, those of its game partition, then
  // the next profile. Names lack the profile, so `blob_storage` is the one in `vesperun-pc`.
  // Folders that don't exist appear in neither list.
  expect(removed).toEqual(['artwork-cache-v1', 'Partitions/vesperun-game/Service Worker', 'blob_storage']);
  expect(failed).toEqual([
    { scope: 'Vesperun/Cache', error: 'Expected a client cache directory' },
    { scope: 'Vesperun/Code Cache', error: 'Refusing linked/reparse path' },
    { scope: 'Vesperun/GPUCache', error: 'Refusing linked cache entry' },
  ]);
  expect(existsSync(join(outside, 'mine'))).toBe(true);
  expect(readdirSync(at('Partitions/vesperun-game'))).toEqual(['Cookies']);
  expect(existsSync(at('Preferences'))).toBe(true);
  await expect(cleanupClientCaches({ appData: 'relative' })).rejects.toThrow('Absolute');
});

test('the installer moves and removes exactly what was packaged', () => {
  // The executable is listed twice, but must be deleted once.
  const files = ['Vesperun.exe', 'resources/app.pack', 'resources/fonts/a b.ttf', 'Vesperun.exe'];
  const macro = removalMacro(files);
  expect(macro.match(/^Delete .*$/gm)).toEqual([
    'Delete "$INSTDIR\\Vesperun.exe"',
    'Delete "$INSTDIR\\resources\\app.pack"',
    'Delete "$INSTDIR\\resources\\fonts\\a b.ttf"',
  ]);
  // The inner folder must come first, because `RMDir` without `/r` removes only empty folders.
  expect(macro.match(/^RMDir .*$/gm)).toEqual([
    'RMDir "$INSTDIR\\resources\\fonts"',
    'RMDir "$INSTDIR\\resources"',
    'RMDir "$INSTDIR"',
  ]);
  // The slice drops both entries of the executable, at 0 and 3.
  expect(() => removalMacro(files.slice(1, 3))).toThrow('Expected Vesperun package files');
  // These cover a step upwards, empty parts at the start and in the middle, and characters that
  // aren't allowed.
  for (const odd of ['../a', '/a', 'a//b', 'a\\b', 'a"b', '$a']) {
    expect(() => removalMacro([...files, odd])).toThrow('Unsafe packaged file path');
  }
});

test('old page workers are dropped once for each profile and origin', async () => {
  const folder = temporaryFolder();
  const removeWorkers = vi.fn(async (_origin: string) => {});
  const ensure = (origin: string, userData = join(folder, 'data')) =>
    ensureWorkerPolicy({ session: { removeWorkers }, origin, userData });
  // The calls run one after the other, so the second finds what the first has recorded.
  expect([await ensure(ORIGIN), await ensure(ORIGIN)]).toEqual([{ changed: true }, { changed: false }]);
  expect(await ensure('https://new.test')).toEqual({ changed: true });
  // Three calls led to two removals, as the repeated origin was skipped.
  expect(removeWorkers.mock.calls).toEqual([[ORIGIN], ['https://new.test']]);
  symlinkSync(join(folder, 'data'), join(folder, 'link'));
  await expect(ensure(ORIGIN, join(folder, 'link'))).rejects.toThrow('Refusing linked/reparse path');
  // A missing path gives false instead of an error.
  expect(await checkedParents(join(folder, 'none/at/all'))).toBe(false);
});
