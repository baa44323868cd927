/*
 * Checks how browsers, releases, the Downloads folder and registered addresses are found on
 * Windows, without needing Windows. `windowsWith` builds a temporary folder with empty files and a
 * registry function that returns text like an export; both are handed to the tested functions as
 * their system.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { temporaryFolder } from '../testing.ts';
import { browserOnWindows, downloadsOnWindows, opensAddresses, releaseBeside } from './windows.ts';

const EDGE = 'x86/Microsoft/Edge/Application/msedge.exe';
const CHROME = 'local/Google/Chrome/Application/chrome.exe';
const ODD = 'odd/chrome.exe';

/** A Windows with these files, whose registry tool writes this text for keys with this ending. */
function windowsWith(files: readonly string[], keys: Record<string, string> = {}) {
  const root = temporaryFolder();
  for (const file of files) {
    mkdirSync(join(root, dirname(file)), { recursive: true });
    writeFileSync(join(root, file), '');
  }
  const env = { 'ProgramFiles(x86)': join(root, 'x86'), LOCALAPPDATA: join(root, 'local'), HOME_DRIVE: root };
  const registry = (key: string): string => {
    // Keys are matched by their ending, so tests needn't know the root. An unknown key yields a
    // header without values.
    const text = Object.entries(keys).find(([end]) => key.endsWith(end))?.[1] ?? '';
    return `Windows Registry Editor Version 5.00\r\n\r\n[${key}]\r\n${text.replaceAll('<root>', root)}\r\n\r\n`;
  };
  return { root, system: { env, registry } };
}

// The registry names the odd path in each case, but its file exists only in the third. The last
// case thus shows that an entry without its file doesn't count.
test.each([
  [[EDGE, CHROME], EDGE],
  [[CHROME], CHROME],
  [[ODD], ODD],
  [[], undefined],
])('of the browsers %j Windows gives %s', (files, found) => {
  const { root, system } = windowsWith(files, { 'App Paths\\chrome.exe': `@="<root>/${ODD}"` });
  expect(browserOnWindows(system)).toBe(found && join(root, found));
});

// Releases compare as numbers: as text, 99 would come after 131. Folders without a version are
// ignored.
test('a browser is as new as the newest folder beside it', () => {
  const { root } = windowsWith(['99.0.1.2/a', '131.0.2903.86/a', 'Dictionaries/a', 'msedge.exe']);
  expect(releaseBeside(join(root, 'msedge.exe'))).toBe('131');
});

/** The form in which the registry tool writes a text with variables. */
const expandable = (text: string): string => {
  // UTF-16 with a closing zero, as hex bytes: `M` becomes `4d,00`. The next line breaks this after
  // every 21 bytes, so the 46 bytes of the path below span three lines.
  const bytes = [...Buffer.from(`${text}\0`, 'utf16le')].map((byte) => byte.toString(16).padStart(2, '0'));
  return `hex(2):${bytes.join(',').replace(/(.{60},)/g, '$1\\\r\n  ')}`;
};

test.each([
  ['moved', expandable('%HOME_DRIVE%/ดาวน์โหลด'), 'ดาวน์โหลด'],
  ['moved for good', '"<root>/ดาวน์โหลด"', 'ดาวน์โหลด'],
  ['on a drive that is gone', '"<root>/gone"', undefined],
])('pictures find a Downloads folder that was %s', (_, value, found) => {
  // Another value comes first, so the right one must be found by its name.
  const key = `"{00000000-0000-0000-0000-000000000000}"="x"\r\n"{374DE290-123F-4565-9164-39C4925E467B}"=${value}`;
  const { root, system } = windowsWith(['ดาวน์โหลด/a'], { 'User Shell Folders': key });
  vi.stubEnv('HOME', root);
  onTestFinished(() => void vi.unstubAllEnvs());
  // A folder that doesn't exist gives way to `Downloads` in the home folder, which is why `HOME`
  // is replaced.
  expect(downloadsOnWindows(system)).toBe(join(root, found ?? 'Downloads'));
});

test('a sign-in comes back only to the program that its addresses open', () => {
  // Unescaped, this is `"C:\สมชาย\Vesperun.exe" "%1"`. The first check below differs from it only
  // in case.
  const command = '@="\\"C:\\\\สมชาย\\\\Vesperun.exe\\" \\"%1\\""';
  const { system } = windowsWith([], { 'Classes\\vesperun\\shell\\open\\command': command });
  const opens = (scheme: string, program: string) => opensAddresses(scheme, program, system);
  expect(opens('vesperun', 'c:\\สมชาย\\vesperun.exe')).toBe(true);
  expect(opens('vesperun', 'C:\\other\\Vesperun.exe')).toBe(false);
  expect(opens('other', 'C:\\สมชาย\\Vesperun.exe')).toBe(false);
});
