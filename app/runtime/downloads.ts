import { mkdir, open, rm } from 'node:fs/promises';
import { join } from 'node:path';
import type { BrowserPipe } from './pipe.ts';

/** Takes a whole file, whose type was read from its contents. The file is gone afterwards. */
export type Receiver = (file: string, mime: string) => Promise<void>;

/** Judges a download as it begins, while the page that started it is still there: who gets the file, or nobody. */
export type DownloadRule = (url: string) => Receiver | undefined;

/** How files of a type begin, in hexadecimal digits. */
const SIGNATURES: readonly [mime: string, pattern: RegExp][] = [
  ['image/png', /^89504e470d0a1a0a/],
  ['image/jpeg', /^ffd8ff/],
  ['image/webp', /^52494646.{8}57454250/],
];

/**
 * Downloads land in a private folder first: what a file is shows only in its bytes. They are handed on one after the
 * other, so that the player is asked one question at a time and no two files are given the same name.
 */
export async function ruleDownloads(pipe: Pick<BrowserPipe, 'events' | 'send'>, folder: string, rule: DownloadRule) {
  const receivers = new Map<string, Receiver>();
  let handedOn = Promise.resolve();

  // Whatever lies here was left by a program that was killed.
  await rm(folder, { recursive: true, force: true });
  await mkdir(folder, { recursive: true });
  pipe.events.listen(({ method, params }) => {
    if (method === 'Browser.downloadWillBegin') begin(params.guid, params.url);
    else if (method === 'Browser.downloadProgress' && params.state !== 'inProgress') end(params.guid, params.state);
  });
  await pipe.send('Browser.setDownloadBehavior', {
    behavior: 'allowAndName',
    downloadPath: folder,
    eventsEnabled: true,
  });

  function begin(guid: string, url: string): void {
    const receiver = rule(url);
    if (receiver) receivers.set(guid, receiver);
    else pipe.send('Browser.cancelDownload', { guid }).catch(() => {});
  }

  function end(guid: string, state: 'completed' | 'canceled'): void {
    const file = join(folder, guid);
    const receiver = receivers.get(guid);
    receivers.delete(guid);
    handedOn = handedOn
      .then(async () => {
        if (!receiver) return;
        if (state === 'canceled') throw new Error('The browser gave it up');
        await receiver(file, await typeOf(file));
      })
      // A small file may be whole before its refusal arrives.
      .finally(() => rm(file, { force: true }))
      .catch((error: Error) => console.error('PC download failed:', error.message));
  }
}

async function typeOf(path: string): Promise<string> {
  const file = await open(path);
  try {
    const { buffer, bytesRead } = await file.read(Buffer.alloc(16), 0, 16, 0);
    const start = buffer.toString('hex', 0, bytesRead);
    return SIGNATURES.find(([, pattern]) => pattern.test(start))?.[0] ?? 'application/octet-stream';
  } finally {
    await file.close();
  }
}
