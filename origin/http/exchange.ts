import type { IncomingMessage, ServerResponse } from 'node:http';
import { Refusal } from './refusal.ts';

const BODY_LIMIT = 64 * 1024;
const TOO_LARGE = 'ข้อมูลมีขนาดใหญ่เกินไป';
const UNREADABLE = 'ข้อมูลไม่ถูกต้อง';

/** One request with its reply. */
export interface Exchange {
  request: IncomingMessage;
  reply: ServerResponse;
  url: URL;
  /** The parts of the address that match the stars of its route. */
  parts: readonly string[];
}

export type Fields = Record<string, unknown>;

/** Reads the whole body, refusing one that is too large. */
export async function readBody({ request }: Pick<Exchange, 'request'>, limit: number): Promise<Buffer> {
  if (Number(request.headers['content-length'] ?? 0) > limit) throw new Refusal(413, TOO_LARGE);
  const chunks: Buffer[] = [];
  let length = 0;
  // Keeps the connection open after a refusal, or the player never reads it.
  for await (const chunk of request.iterator({ destroyOnReturn: false }) as AsyncIterable<Buffer>) {
    length += chunk.length;
    if (length > limit) throw new Refusal(413, TOO_LARGE);
    chunks.push(chunk);
  }
  return Buffer.concat(chunks);
}

/** Reads a JSON record; refuses incomplete JSON and anything that is no record. */
export async function readFields(exchange: Pick<Exchange, 'request'>, limit = BODY_LIMIT): Promise<Fields> {
  const body = await readBody(exchange, limit);
  try {
    const value: unknown = JSON.parse(body.toString('utf8'), refusePrototypes);
    if (value && typeof value === 'object' && !Array.isArray(value)) return value as Fields;
  } catch {
    // Broken JSON is refused below, like any other value that is no record.
  }
  throw new Refusal(400, UNREADABLE);
}

/** Refuses keys such as `__proto__`, which could change every record of the program. */
function refusePrototypes(key: string, value: unknown): unknown {
  if (key === '__proto__') throw new Error('Refused key');
  return value;
}

export function sendJson({ reply }: Pick<Exchange, 'reply'>, value: unknown, status = 200): void {
  const body = Buffer.from(JSON.stringify(value));
  reply.writeHead(status, {
    'Content-Type': 'application/json',
    'Content-Length': body.length,
    'Cache-Control': 'no-store',
  });
  reply.end(body);
}

const THIS_MACHINE = /^(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/i;
const SILENT_PROXY =
  "The proxy doesn't say who asks, so whoever guesses passwords isn't slowed. Its /api/ lacks this line: proxy_set_header X-Forwarded-For $remote_addr;";
let complained = false;

/**
 * Where a request comes from. A proxy on this machine is believed, though only the last address, as the others may be a
 * stranger's invention; behind one that names none it is unknown, and the text empty. An IPv6 line has countless
 * addresses, so only the four groups count that they have in common.
 */
export function addressOf({ request: { socket, headers } }: Pick<Exchange, 'request'>): string {
  const { remoteAddress = '' } = socket;
  const forwarded = headers['x-forwarded-for']?.toString().split(',').at(-1)!.trim();
  if (remoteAddress === '127.0.0.1' && !forwarded && !THIS_MACHINE.test(headers.host ?? 'localhost')) {
    if (!complained) console.error(SILENT_PROXY);
    complained = true;
    return '';
  }
  const address = (remoteAddress === '127.0.0.1' && forwarded) || remoteAddress;
  return address.replace('::ffff:', '').split('::')[0]!.split(':').slice(0, 4).join(':');
}

export function readCookie(request: IncomingMessage, name: string): string | undefined {
  for (const pair of request.headers.cookie?.split(';') ?? []) {
    const at = pair.indexOf('=');
    if (pair.slice(0, at).trim() === name) return pair.slice(at + 1).trim();
  }
  return undefined;
}
