/*
 * Plays two visits to the page with stubs for storage, `Request` and `fetch`. The stored list
 * survives between the visits, while clearing the global `firstFiles` stands for a fresh page.
 */
import { expect, test, vi } from 'vitest';
import { beginFirstFiles, fetchFile, rememberFirstFiles } from './first-files.ts';

test('what a start asked for comes ahead at the next one, once, and nothing that it no longer needed', async () => {
  const stored = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: stored.set.bind(stored),
  });
  vi.stubGlobal('Request', function (this: { url: string }, url: string) {
    this.url = url;
  });
  const ahead = vi.fn(async ({ url }: { url: string }) => ({ ok: url !== 'gone', ahead: true }));
  vi.stubGlobal('fetch', ahead);
  const anew = (): void => void vi.stubGlobal('firstFiles', undefined);
  const ask = async (): Promise<Response> => ({ ok: true, ahead: false }) as unknown as Response;
  const wasAhead = async (address: string): Promise<unknown> =>
    ((await fetchFile(address, ask)) as { ahead?: unknown }).ahead;

  for (const address of ['a', 'b', 'gone']) expect(await wasAhead(address)).toBe(false);
  rememberFirstFiles();
  // Asked for after the list was written, so the next start doesn't fetch it.
  await wasAhead('late');
  anew();
  beginFirstFiles();
  expect(ahead.mock.calls.map(([{ url }]) => url)).toEqual(['a', 'b', 'gone']);
  // A reply is handed out once, and one that isn't `ok` falls back to `ask`.
  expect([await wasAhead('a'), await wasAhead('a'), await wasAhead('gone')]).toEqual([true, false, false]);
  rememberFirstFiles();
  anew();
  ahead.mockClear();
  beginFirstFiles();
  // `b` came ahead but nobody asked for it this time, so it drops out.
  expect(ahead.mock.calls.map(([{ url }]) => url)).toEqual(['a', 'gone']);
});
