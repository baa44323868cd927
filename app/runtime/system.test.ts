import { readFileSync, writeFileSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { temporaryFolder } from '../testing.ts';
import { registerProtocol } from './system.ts';

test.runIf(process.platform === 'linux').each<[string, string, ((main: string) => string) | undefined]>([
  ['player', '', (main) => main],
  ['a player', 'GNOME', (main) => `"${main}"`],
  ['a player', '', undefined],
])('addresses find the program in the home of "%s" on the desktop "%s"', async (home, desktop, written) => {
  const folder = temporaryFolder();
  const share = join(folder, home);
  const main = join(share, 'main.js');
  // Does nothing and succeeds; being first in the PATH, it keeps the real defaults of the machine
  // untouched.
  writeFileSync(join(folder, 'xdg-mime'), '#!/bin/sh\n', { mode: 0o755 });
  vi.stubEnv('PATH', `${folder}${delimiter}${process.env.PATH}`);
  vi.stubEnv('XDG_DATA_HOME', share);
  vi.stubEnv('XDG_CURRENT_DESKTOP', desktop);
  const program = process.argv[1]!;
  process.argv[1] = main;
  onTestFinished(() => {
    process.argv[1] = program;
    vi.unstubAllEnvs();
  });
  expect(await registerProtocol('vesperun', 'Vesperun')).toBe(written !== undefined);
  if (!written) return;
  const entry = readFileSync(join(share, 'applications/vesperun-link.desktop'), 'utf8');
  // Node's own path is expected without quotes, so it must contain no special characters.
  expect(entry).toContain(`Exec=${process.execPath} ${written(main)} %u\n`);
});
