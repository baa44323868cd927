/** Shared by the tests of the program's services. */
import { generateKeyPairSync, randomBytes, sign } from 'node:crypto';
import { mkdtempSync, realpathSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { onTestFinished } from 'vitest';
import { sha } from './lib/kit/digest.ts';

export const ORIGIN = 'https://game.test';

/**
 * Symbolic links are resolved first, so the path equals the one code reports after resolving it
 * itself. Removal is registered with the running test, so a call outside a test fails.
 */
export function temporaryFolder(): string {
  const folder = realpathSync(mkdtempSync(join(tmpdir(), 'vesperun-app-')));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  return folder;
}

/**
 * Made once when the module loads. Signatures from `signed` therefore verify against the
 * `publicKey` of the same run and not against a stored one.
 */
const pair = generateKeyPairSync('ed25519', {
  publicKeyEncoding: { type: 'spki', format: 'pem' },
  privateKeyEncoding: { type: 'pkcs8', format: 'pem' },
});
export const publicKey = pair.publicKey;

/**
 * The signature covers the exact JSON bytes that travel as base64, so a reader must check the
 * decoded bytes before parsing them. Serializing the record again could change them. Ed25519
 * hashes internally, hence `null` as the algorithm.
 */
export function signed(record: unknown): Buffer {
  const payload = Buffer.from(JSON.stringify(record));
  const signature = sign(null, payload, pair.privateKey).toString('base64');
  return Buffer.from(JSON.stringify({ payload: payload.toString('base64'), signature }));
}

export interface Served {
  bytes: Uint8Array;
  status?: number;
  headers?: Record<string, string>;
  /** Closes the connection after this many bytes. */
  cut?: number;
  /** Sends at most this many bytes at once. */
  piece?: number;
}

/** A site made of these files. It supports ranges and records all requests. */
export function serve(files: Record<string, Served>) {
  const requests: { path: string; range: string | null }[] = [];
  const answer = async (input: string | URL | Request, init?: RequestInit): Promise<Response> => {
    // The signal is kept out of the request and handed to `pieces` instead, so an abort shows up
    // as a failing body.
    const request = input instanceof Request ? input : new Request(input, { ...init, signal: null });
    const { pathname } = new URL(request.url);
    const range = request.headers.get('range');
    requests.push({ path: pathname, range });
    const file = files[pathname];
    if (!file) return new Response('missing', { status: 404 });
    // The end of a range is ignored: `bytes=100-199` starts at 100 and runs to the end of the
    // file. Without a range the start is 0.
    const start = Number(/bytes=(\d+)-/.exec(range ?? '')?.[1] ?? 0);
    const size = file.bytes.length;
    // `cut` is a position in the whole file, not in the range. With a cut at 6, a request from 4
    // gets bytes 4 and 5 before the connection fails.
    const body = pieces(file.bytes.subarray(start, file.cut), file, init?.signal);
    // From 100 in a file of 300 bytes this gives `bytes 100-299/300`. A start of 0 counts as a
    // full answer, with status 200.
    const partial = start ? { 'Content-Range': `bytes ${start}-${size - 1}/${size}` } : {};
    return new Response(body, {
      status: file.status ?? (start ? 206 : 200),
      headers: { ...partial, ...file.headers } as Record<string, string>,
    });
  };
  return { fetch: answer as typeof fetch, requests };
}

/**
 * One piece is sent per pull, and the end or the failure waits for the next pull. By then the
 * reader has taken the earlier piece, which an error would otherwise drop from the queue.
 */
function pieces(bytes: Uint8Array, { cut, piece = 64 * 1024 }: Served, signal?: AbortSignal | null) {
  let at = 0;
  return new ReadableStream<Uint8Array>({
    pull(stream) {
      if (signal?.aborted) return stream.error(signal.reason);
      if (at < bytes.length) stream.enqueue(bytes.slice(at, (at += piece)));
      else if (cut === undefined) stream.close();
      else stream.error(new Error('Connection lost'));
    },
  });
}

const DAY = 86_400_000;

/** A release channel's content for this installer. */
export function release(latest: string, installer: Uint8Array = randomBytes(300_000), extra: object = {}) {
  // The default installer is random and is not returned, so a test that also serves the file must
  // pass its own bytes. `extra` replaces whole fields: a new `installer` loses the address, size
  // and digest given here.
  const now = Date.now();
  const url = `/pc/downloads/Vesperun-PC-${latest}-Setup.exe`;
  return {
    schema: 1,
    origin: ORIGIN,
    latest,
    minimum: '0.7.0',
    sequence: 5,
    issuedAt: now,
    expiresAt: now + DAY,
    maintenance: false,
    notes: [],
    installer: { url, bytes: installer.length, sha256: sha(installer), deltas: [] as object[] },
    ...extra,
  };
}
