import { mkdir, open, rm } from 'node:fs/promises';
import { join } from 'node:path';
import type { BrowserPipe } from './pipe.ts';

/** Gets a complete file with its type, which was read from the content. The file is deleted afterwards. */
export type Receiver = (file: string, mime: string) => Promise<void>;

/** Decides when a download begins, while its page is still there, who gets the file; undefined refuses it. */
export type DownloadRule = (url: string) => Receiver | undefined;

/** First bytes of each file type, in hexadecimal. */
const SIGNATURES: readonly [mime: string, pattern: RegExp][] = [
  ['image/png', /^89504e470d0a1a0a/],
  ['image/jpeg', /^ffd8ff/],
  ['image/webp', /^52494646.{8}57454250/],
];

/**
 * Downloads first go to a private folder, as only their content shows what they are. They are passed on one at a time,
 * so that the player sees one dialog at a time and no two files get the same name.
 */
export async function ruleDownloads(pipe: Pick<BrowserPipe, 'events' | 'send'>, folder: string, rule: DownloadRule) {
  const receivers = new Map<string, Receiver>();
  let handedOn = Promise.resolve();

  // Files left by a program that was killed.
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
      // A small file may be complete before its refusal takes effect.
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
