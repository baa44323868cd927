/*
 * Plays the browser's part around the real download rule: a signal replaces the pipe's events, and
 * `begin` writes the files that a browser would put in the landing folder. `begin` and `end`
 * report one download's start and finish, and `saved` waits for the landing files to go before it
 * reads the player's folder. The page's address is read through a callback, so a test can change
 * it between downloads.
 */
import { existsSync, mkdirSync, readFileSync, readdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { imageDownloads } from '../lib/window/image-downloads.ts';
import { ORIGIN, temporaryFolder } from '../testing.ts';
import { ruleDownloads } from './downloads.ts';
import type { BrowserEvent } from './pipe.ts';
import { saveAs } from './save-dialog.ts';
import { Signal } from './signal.ts';

/**
 * Eight signature bytes make `typeOf` see a PNG; the name after them tells the pictures apart, and
 * `saved` skips the first 8 bytes to get it back.
 */
const picture = (name: string): Buffer => Buffer.concat([Buffer.from('89504e470d0a1a0a', 'hex'), Buffer.from(name)]);

/** A browser with downloads, on a machine whose save dialog is this script, or that has none. */
async function downloading(dialog?: string) {
  const root = temporaryFolder();
  const [landing, folder] = [join(root, 'landing'), join(root, 'Downloads')];
  mkdirSync(folder);
  // The folder with this script becomes the whole PATH, so no dialog of the real machine is found
  // and the script can use only what the shell has built in. After the `cd`, `$PWD` is the
  // player's folder.
  if (dialog) writeFileSync(join(root, 'zenity'), `#!/bin/sh\ncd "${folder}"\n${dialog}\n`, { mode: 0o755 });
  vi.stubEnv('PATH', root);
  const errors = vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => {
    vi.unstubAllEnvs();
    errors.mockRestore();
  });
  const events = new Signal<BrowserEvent>();
  const page = { url: `${ORIGIN}/play` };
  const rule = imageDownloads({ origin: ORIGIN, folder, source: () => page.url, saveAs });
  // Must be awaited before `begin`: it empties and creates the landing folder, and events sent
  // before it listens would be lost.
  await ruleDownloads({ events, send: async () => undefined as never }, landing, rule);
  return {
    page,
    errors,
    begin(guid: string): void {
      events.emit({ method: 'Browser.downloadWillBegin', params: { guid, url: `blob:${ORIGIN}/${guid}` } });
      writeFileSync(join(landing, guid), picture(guid));
    },
    end: (guid: string, state = 'completed') =>
      events.emit({ method: 'Browser.downloadProgress', params: { guid, state } }),
    /** The player's saved files: for each name the picture in it. */
    async saved(...guids: string[]): Promise<Record<string, string>> {
      // The rule deletes a landing file only after its receiver has settled, so a missing file
      // means that the download is dealt with.
      await expect.poll(() => guids.some((guid) => existsSync(join(landing, guid)))).toBe(false);
      return Object.fromEntries(
        readdirSync(folder).map((name) => [name, readFileSync(join(folder, name)).toString('utf8', 8)]),
      );
    },
  };
}

test('pictures that end together, are reported twice or outlast their page are all saved', async () => {
  const { page, begin, end, saved } = await downloading();
  for (const guid of ['a', 'b', 'c']) begin(guid);
  // The first three got their receivers when they began and keep them. `late` begins without an
  // address and isn't among the saved files, but its landing file still goes.
  page.url = '';
  begin('late');
  // The first end of `a` takes its receiver out of the map, so the second one saves no copy.
  for (const guid of ['a', 'a', 'b', 'c', 'late']) end(guid);
  expect(await saved('a', 'b', 'c', 'late')).toEqual({
    'Vesperun-image.png': 'a',
    'Vesperun-image-2.png': 'b',
    'Vesperun-image-3.png': 'c',
  });
});

// Each row has the dialog's script, the files expected afterwards and the number of logged errors.
// Dismissing saves nothing and is no error, while a killed dialog leads to the default name.
test.each([
  ['is answered', 'echo "$PWD/mine.png"', { 'mine.png': 'a' }, 0],
  ['is dismissed', 'exit 1', {}, 0],
  ['crashes', 'kill -KILL $$', { 'Vesperun-image.png': 'a' }, 0],
  ['names a place that takes nothing', 'echo "$PWD/gone/mine.png"', {}, 1],
])('a dialog that %s', async (_, dialog, files, failures) => {
  const { begin, end, saved, errors } = await downloading(dialog);
  begin('a');
  end('a');
  expect(await saved('a')).toEqual(files);
  // The error is logged just after the landing file is deleted, so it may not be there yet when
  // `saved` returns.
  await expect.poll(() => errors.mock.calls.length).toBe(failures);
});

test('a download that the browser gives up is told, and the next one is saved', async () => {
  const { begin, end, saved, errors } = await downloading();
  for (const guid of ['a', 'b']) begin(guid);
  end('a', 'canceled');
  end('b');
  expect(await saved('a', 'b')).toEqual({ 'Vesperun-image.png': 'b' });
  // No polling is needed here: `b` is handled only after the failure of `a` was logged.
  expect(errors).toHaveBeenCalledOnce();
});
