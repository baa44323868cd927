/*
 * Saves one file in a real temporary folder in several ways, one after another, and waits after
 * each until follow has reported something.
 */
import { mkdirSync, mkdtempSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { follow } from './follow.ts';

test('a file is followed however it is saved, also in a folder that came later or came back', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'vesperun-'));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  const file = join(folder, 'deep/down/file.ts');
  mkdirSync(join(folder, 'deep/down'), { recursive: true });
  writeFileSync(file, '');
  const changed = vi.fn();
  follow(folder, changed);
  const replace = (): void => {
    writeFileSync(`${file}.new`, '');
    renameSync(`${file}.new`, file);
  };
  const comeBack = (): void => {
    rmSync(join(folder, 'deep'), { recursive: true });
    mkdirSync(join(folder, 'deep/down'), { recursive: true });
  };
  // The second replace shows that the watch outlived the first rename, and the last write creates
  // the file anew, as comeBack leaves deep/down empty.
  for (const save of [replace, replace, () => writeFileSync(file, 'now'), comeBack, () => writeFileSync(file, '')]) {
    changed.mockClear();
    save();
    await vi.waitFor(() => expect(changed).toHaveBeenCalled());
    // Whatever else the system has to tell of this comes before the next one.
    await new Promise((resolve) => setTimeout(resolve, 50));
  }
  // Only the end is compared: on Linux the path begins with the folder, elsewhere it is relative
  // to it.
  expect(changed.mock.lastCall?.[0]).toMatch(/file\.ts$/);
});
