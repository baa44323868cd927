/*
 * Answers GET and HEAD requests with files from one folder, and returns false without having
 * touched the reply when there is nothing to serve, so that the caller can answer instead. An
 * address is first resolved to a file whose tag comes from its size and time of change. That tag
 * drives the rest: it revalidates what browsers hold and keys the caches of digests and compressed
 * text. Compressed replies are sent from memory, all others streamed from disk, whole or in part.
 */
import { createHash } from 'node:crypto';
import { createReadStream } from 'node:fs';
import { readFile, stat } from 'node:fs/promises';
import { extname, join, normalize } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import type { Exchange } from './exchange.ts';

/**
 * An extension that is missing here is sent as `application/octet-stream`, and `nosniff` keeps
 * browsers from guessing better.
 */
const TYPES: Readonly<Record<string, string>> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.map': 'application/json',
  '.txt': 'text/plain; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.webp': 'image/webp',
  '.gif': 'image/gif',
  '.ico': 'image/x-icon',
  '.ttf': 'font/ttf',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
  '.ogg': 'audio/ogg',
  '.mp3': 'audio/mpeg',
  '.wav': 'audio/wav',
};
/**
 * Formats such as PNG, JPEG and WOFF2 are compressed already, so packing them again would gain
 * little.
 */
const COMPRESSED = new Set(['.html', '.js', '.css', '.json', '.map', '.txt', '.svg', '.ttf']);

/** Addresses whose contents never change: each name holds a digest of them. */
const UNCHANGING = /^\/(chunks\/.+-[A-Z0-9]{8}\.|game\/(objects|manifests)\/)/;

/**
 * Sent with HTML only. Scripts must come from files of this origin: an inline script in a page
 * would not run, while inline styles do.
 */
const PAGE_POLICY = [
  "default-src 'self'",
  "script-src 'self'",
  "style-src 'self' 'unsafe-inline'",
  "img-src 'self' data: blob:",
  "media-src 'self' data: blob:",
  "font-src 'self'",
  "connect-src 'self'",
  "worker-src 'self'",
  "object-src 'none'",
  "base-uri 'none'",
  "form-action 'self'",
  "frame-ancestors 'self'",
].join('; ');

interface StaticFile {
  path: string;
  extension: string;
  size: number;
  tag: string;
}

type Encoding = 'br' | 'gzip';

/**
 * Quality 6 instead of Node's default of 11, which takes far longer.
 */
const compress = {
  br: (bytes: Buffer) => promisify(brotliCompress)(bytes, { params: { [constants.BROTLI_PARAM_QUALITY]: 6 } }),
  gzip: (bytes: Buffer) => promisify(gzip)(bytes),
};

/** Serves the built site. Text is compressed once for each version of a file, not for each reader. */
export function serveFiles(folder: string): (exchange: Exchange, status?: number) => Promise<boolean> {
  // Keys hold the file's tag, so a changed file gets a new entry; the old one stays until it is
  // pushed out.
  const packed = new Map<string, Promise<Buffer>>();
  const digests = new Map<string, Promise<string>>();

  return async ({ request, reply, url }, status = 200) => {
    if (request.method !== 'GET' && request.method !== 'HEAD') return false;
    const file = await findFile(folder, url.pathname);
    if (!file) return false;

    // A picture whose address names a digest must match it: browsers keep it for good.
    const named = url.searchParams.get('sha256') ?? url.searchParams.get('verified_sha256');
    if (named !== null && (await remember(digests, `${file.path} ${file.tag}`, () => digestOf(file.path))) !== named) {
      return false;
    }

    // A range counts bytes of the plain file, so such a request is never answered with compressed
    // text.
    const encoding = COMPRESSED.has(file.extension) && !request.headers.range ? accepted(request.headers) : undefined;
    // Each encoding has its own tag, as the bytes differ: `"x"` for plain, `"x-br"` for Brotli.
    const tag = `"${file.tag}${encoding ? `-${encoding}` : ''}"`;
    const unchanging = named !== null || UNCHANGING.test(url.pathname);
    reply.setHeader('ETag', tag);
    reply.setHeader('Cache-Control', unchanging ? 'public, max-age=31536000, immutable' : 'no-cache');
    reply.setHeader('X-Content-Type-Options', 'nosniff');
    if (COMPRESSED.has(file.extension)) reply.setHeader('Vary', 'Accept-Encoding');
    if (file.extension === '.html') {
      reply.setHeader('Content-Security-Policy', PAGE_POLICY);
      reply.setHeader('Referrer-Policy', 'same-origin');
    }
    // A proxy may have marked the tag as weak with `W/`; for this header that makes no difference.
    const known = request.headers['if-none-match']?.split(',').map((each) => each.trim().replace(/^W\//, ''));
    if (known?.includes(tag) || known?.includes('*')) {
      reply.writeHead(304).end();
      return true;
    }

    reply.setHeader('Content-Type', TYPES[file.extension] ?? 'application/octet-stream');
    if (encoding) {
      const make = async (): Promise<Buffer> => compress[encoding](await readFile(file.path));
      const bytes = await remember(packed, `${file.path} ${tag}`, make);
      reply.writeHead(status, { 'Content-Encoding': encoding, 'Content-Length': bytes.length });
      reply.end(request.method === 'HEAD' ? undefined : bytes);
      return true;
    }

    reply.setHeader('Accept-Ranges', 'bytes');
    // If the file has changed since the reader got its first part, the whole file is sent, as old
    // and new parts would not fit together.
    const unchanged = !request.headers['if-range'] || request.headers['if-range'] === tag;
    const range = unchanged ? readRange(request.headers.range, file.size) : undefined;
    if (range === 'outside') {
      reply.writeHead(416, { 'Content-Range': `bytes */${file.size}` }).end();
      return true;
    }
    const { start, end } = range ?? { start: 0, end: file.size - 1 };
    if (range) reply.setHeader('Content-Range', `bytes ${start}-${end}/${file.size}`);
    reply.writeHead(range ? 206 : status, { 'Content-Length': end - start + 1 });
    // An empty file has `end` at -1, which is no valid range for a stream.
    if (request.method === 'HEAD' || !file.size) reply.end();
    else {
      // The headers are already sent when reading fails, so cutting the connection is the only way
      // left to show it.
      createReadStream(file.path, { start, end })
        .on('error', () => reply.destroy())
        .pipe(reply);
    }
    return true;
  };
}

/** The file of an address; a page's own address needs no extension. */
async function findFile(folder: string, pathname: string): Promise<StaticFile | undefined> {
  let path: string;
  try {
    // Decoding comes before normalising, so that `/..%2fsecret.txt` becomes `/../secret.txt` and
    // then `/secret.txt`, still below the folder. A malformed code such as `%ff` throws.
    path = normalize(decodeURIComponent(pathname));
  } catch {
    return undefined;
  }
  if (path.includes('\0') || !path.startsWith('/')) return undefined;
  // `/play` and `/play/` both lead to `/play.html`.
  const candidates = path === '/' ? ['/index.html'] : extname(path) ? [path] : [`${path.replace(/\/$/, '')}.html`];
  for (const candidate of candidates) {
    const full = join(folder, candidate);
    const found = await stat(full).catch(() => undefined);
    if (!found?.isFile()) continue;
    // 600 bytes give a tag that begins with `go`, 606 one with `gu`.
    const tag = `${found.size.toString(36)}-${Math.round(found.mtimeMs).toString(36)}`;
    return { path: full, extension: extname(full).toLowerCase(), size: found.size, tag };
  }
  return undefined;
}

function accepted(headers: Exchange['request']['headers']): Encoding | undefined {
  const offered = String(headers['accept-encoding'] ?? '');
  return offered.includes('br') ? 'br' : offered.includes('gzip') ? 'gzip' : undefined;
}

/** The part of a file that a Range header asks for; undefined for the whole file, or a note that it lies outside. */
function readRange(header: string | undefined, size: number): { start: number; end: number } | 'outside' | undefined {
  // Several ranges at once, or another unit, don't match and give the whole file.
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(header ?? '') ?? [];
  if (!from && !to) return undefined;
  // Of 600 bytes, `-6` gives 594 to 599, and `9999-` starts behind the last byte, 599, so it is
  // outside.
  const start = from ? Number(from) : Math.max(0, size - Number(to));
  const end = from && to ? Math.min(Number(to), size - 1) : size - 1;
  return start > end ? 'outside' : { start, end };
}

const digestOf = async (path: string): Promise<string> =>
  createHash('sha256')
    .update(await readFile(path))
    .digest('hex');

const REMEMBERED = 2000;

function remember<T>(cache: Map<string, Promise<T>>, key: string, make: () => Promise<T>): Promise<T> {
  let value = cache.get(key);
  if (!value) {
    // A Map keeps the order of insertion, so the oldest entry goes, however often it was used.
    if (cache.size >= REMEMBERED) cache.delete(cache.keys().next().value!);
    value = make();
    // The promise is kept rather than its result, so that requests arriving meanwhile share the
    // work.
    cache.set(key, value);
    // A failure is forgotten, so that the next request tries again; those already waiting still
    // receive it.
    value.catch(() => cache.delete(key));
  }
  return value;
}
