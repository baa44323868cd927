import { chmodSync, mkdirSync, mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { expect, test } from 'vitest';
import { findChromium } from './chromium.ts';

test('a browser is found on the path, and where Windows keeps it', () => {
  const folder = mkdtempSync(join(tmpdir(), 'browsers-'));
  const put = (path: string): string => {
    const file = join(folder, path);
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(file, '');
    chmodSync(file, 0o755);
    return file;
  };
  const edge = put('Microsoft/Edge/Application/msedge.exe');
  const env = { PATH: join(folder, 'bin'), LOCALAPPDATA: folder };
  expect(findChromium({ env, platform: 'win32' })).toBe(edge);
  expect(findChromium({ env, platform: 'linux' })).toBeUndefined();
  expect(findChromium({ env: { ...env, PATH: dirname(put('bin/chromium')) }, platform: 'linux' })).toMatch(/chromium$/);
});
