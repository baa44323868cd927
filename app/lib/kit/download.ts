import { open, rm } from 'node:fs/promises';
import { fileHash } from './digest.ts';
import type { Report } from './events.ts';
import { plainSize, writeAll } from './files.ts';

/** Size limit for files that are held in memory. */
export const MAX_ASSET = 64 * 1024 * 1024;

export interface DownloadProgress {
  /** Bytes on disk, including those of an earlier attempt. */
  bytes: number;
  /** Bytes received in this attempt. */
  received: number;
  since: number;
}

interface Download {
  url: string;
  bytes: number;
  sha256: string;
  /** File that grows with every attempt until it is complete. */
  part: string;
  fetch: typeof fetch;
  signal?: AbortSignal;
  /** Called after each part; the next one waits until it returns. */
  progress(state: DownloadProgress): void | Promise<void>;
  refusals: {
    part: string;
    answer: string;
    range: string;
    excess: string;
    write: string;
    incomplete: string;
    digest: string;
  };
}

/** Reads a response, but stops as soon as it exceeds the limit. */
export async function boundedBytes(response: Response, limit = MAX_ASSET): Promise<Uint8Array<ArrayBuffer>> {
  const tooLarge = new Error('Asset exceeds limit');
  if (Number(response.headers.get('content-length') ?? 0) > limit) {
    await response.body?.cancel();
    throw tooLarge;
  }
  const chunks: Uint8Array[] = [];
  let length = 0;
  for await (const chunk of response.body ?? []) {
    length += chunk.length;
    // Leaving the loop cancels the body.
    if (length > limit) throw tooLarge;
    chunks.push(chunk);
  }
  return Buffer.concat(chunks, length);
}

/**
 * Downloads a file of known size and digest into `part`, continuing an earlier attempt. It succeeds only with a
 * verified file; after an error everything that may still be valid is kept.
 */
export async function download(file: Download): Promise<void> {
  const { part, bytes, refusals } = file;
  let size = (await plainSize(part, refusals.part)) ?? 0;
  if (size > bytes) {
    await rm(part);
    size = 0;
  }
  if (size < bytes) size = await receive(file, size);
  if (size !== bytes) throw new Error(refusals.incomplete);
  if ((await fileHash(part)) !== file.sha256) {
    await rm(part);
    throw new Error(refusals.digest);
  }
}

async function receive(file: Download, offset: number): Promise<number> {
  const { url, bytes, part, signal, refusals } = file;
  const response = await file.fetch(url, {
    headers: offset ? { Range: `bytes=${offset}-` } : {},
    credentials: 'omit',
    redirect: 'error',
    cache: 'no-store',
    signal,
  });
  const { status, body } = response;
  const refuse = async (refusal: string): Promise<never> => {
    await body?.cancel();
    throw new Error(refusal);
  };
  if ((status !== 200 && status !== 206) || !body) return refuse(refusals.answer);
  const range = `bytes ${offset}-${bytes - 1}/${bytes}`;
  if (status === 206 && response.headers.get('content-range') !== range) return refuse(refusals.range);

  const start = status === 206 ? offset : 0;
  const output = await open(part, start ? 'a' : 'w');
  const since = Date.now();
  let size = start;
  try {
    for await (const chunk of body) {
      signal?.throwIfAborted();
      if (size + chunk.length > bytes) throw new Error(refusals.excess);
      await writeAll(output, chunk, refusals.write);
      size += chunk.length;
      await file.progress({ bytes: size, received: size - start, since });
    }
    return size;
  } finally {
    await output.close();
  }
}

/** Reports the progress of an update to the launcher. */
export const reportProgress =
  (report: Report, totalBytes: number, extra: { differential?: true } = {}) =>
  ({ bytes, received, since }: DownloadProgress): void => {
    const speedBytesPerSecond = (received * 1000) / Math.max(1, Date.now() - since);
    report({ type: 'update-progress', bytes, totalBytes, speedBytesPerSecond, ...extra });
  };
