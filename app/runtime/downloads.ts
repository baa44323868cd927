import { mkdir, open, rm } from 'node:fs/promises';
import { join } from 'node:path';
import type { BrowserPipe } from './pipe.ts';

export interface DownloadRule {
  /** Judges a download before it begins: whether some kind of file may come from this address. */
  mayBegin(url: string): boolean;
  /** Takes a whole file, whose type was read from its contents. */
  finish(file: string, url: string, mime: string): Promise<void>;
}

/** How files of a type begin, in hexadecimal digits. */
const SIGNATURES: readonly [mime: string, pattern: RegExp][] = [
  ['image/png', /^89504e470d0a1a0a/],
  ['image/jpeg', /^ffd8ff/],
  ['image/webp', /^52494646.{8}57454250/],
];

/** Downloads land in a private folder first: what a file is shows only in its bytes. */
export class Downloads {
  private readonly pipe: BrowserPipe;
  private readonly folder: string;
  private readonly rule: DownloadRule;
  private readonly addresses = new Map<string, string>();

  constructor(pipe: BrowserPipe, folder: string, rule: DownloadRule) {
    this.pipe = pipe;
    this.folder = folder;
    this.rule = rule;
  }

  async start(): Promise<void> {
    await mkdir(this.folder, { recursive: true });
    this.pipe.events.listen(({ method, params }) => {
      if (method === 'Browser.downloadWillBegin') this.begin(params.guid, params.url);
      else if (method === 'Browser.downloadProgress' && params.state === 'completed') {
        this.finish(params.guid).catch(() => {});
      }
    });
    await this.pipe.send('Browser.setDownloadBehavior', {
      behavior: 'allowAndName',
      downloadPath: this.folder,
      eventsEnabled: true,
    });
  }

  private begin(guid: string, url: string): void {
    if (this.rule.mayBegin(url)) this.addresses.set(guid, url);
    else this.pipe.send('Browser.cancelDownload', { guid }).catch(() => {});
  }

  private async finish(guid: string): Promise<void> {
    const file = join(this.folder, guid);
    const url = this.addresses.get(guid);
    this.addresses.delete(guid);
    try {
      if (url) await this.rule.finish(file, url, await typeOf(file));
    } finally {
      await rm(file, { force: true });
    }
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
