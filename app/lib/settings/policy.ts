/*
 * Decides which addresses, downloads and sign-in results the program accepts, and adapts a page's
 * content policy to its cache. The address checks mostly start at `parseAddress`, which turns
 * unparsable text into undefined, so that a bad address is refused like a foreign one. They then
 * compare the parsed parts with the game's origin or with fixed patterns. `assetInfo` goes further
 * and returns the path, type and cache key. No function changes shared state, so they can be
 * called in any order.
 */
import { extname } from 'node:path/posix';
import { isDigest, sha } from '../kit/digest.ts';

/** A picture, font or sound of the site that may be cached. */
export interface AssetInfo {
  url: string;
  /** Path after decoding. */
  path: string;
  mime: string;
  digest?: string;
  /** Name of the file's entry in the cache. */
  key: string;
}

export interface InviteHosts {
  short: string;
  main: string;
}

export const SCHEME = 'vsp-asset:';

/** Types that may be cached, none of which can contain code. */
export const MIME: ReadonlyMap<string, string> = new Map([
  ['.png', 'image/png'],
  ['.webp', 'image/webp'],
  ['.jpg', 'image/jpeg'],
  ['.jpeg', 'image/jpeg'],
  ['.gif', 'image/gif'],
  ['.ttf', 'font/ttf'],
  ['.woff', 'font/woff'],
  ['.woff2', 'font/woff2'],
  ['.ogg', 'audio/ogg'],
  ['.mp3', 'audio/mpeg'],
  ['.wav', 'audio/wav'],
  ['.mp4', 'video/mp4'],
]);

const SAVED_IMAGES = ['image/png', 'image/jpeg', 'image/webp'];
const DATA_IMAGE = /^data:image\/(?:png|jpeg|webp);base64,/i;
/**
 * Counts the characters of the whole data address, not the bytes of the picture. Base64 makes four
 * characters of three bytes, so 16,777,216 characters hold roughly 12 MiB.
 */
const DATA_IMAGE_LENGTH = 16 * 1024 * 1024;
const PAYMENT_CODE = /^\/api\/payments\/orders\/[A-Za-z0-9-]+\/qr$/;
const INVITE_CODE = /^\/[A-Za-z0-9-]+\/?$/;
const SIGN_IN_ID = /^[\w-]{32}$/;
const SIGN_IN_TICKET = /^[\w-]{43}$/;
const SIGN_IN_RETURN = 'vesperun://google-auth/return?';
const ARTWORK_DIRECTIVES = ['img-src', 'connect-src', 'font-src', 'media-src'];

/**
 * The conversion to text is inside the `try` as well, so an object that can't become a string also
 * gives undefined instead of an exception.
 */
export function parseAddress(input: unknown, base?: string): URL | undefined {
  try {
    return new URL(String(input), base);
  } catch {
    return undefined;
  }
}

const anonymous = (url: URL): boolean => !url.username && !url.password;

/** Whether this address is safe for the game: HTTPS, or a server on this machine. */
export const safeOrigin = (origin: string): boolean =>
  parseAddress(origin)?.origin === origin && /^(https:\/\/|http:\/\/127\.0\.0\.1:\d+$)/.test(origin);

export function assetInfo(input: string, origin: string): AssetInfo | undefined {
  const url = parseAddress(input);
  if (!url || url.origin !== origin || !anonymous(url) || url.hash || !url.pathname.startsWith('/assets/')) {
    return undefined;
  }
  // Parsing has already resolved plain `..` parts, but not those hidden by an encoded slash:
  // `/assets/..%2fa.png` becomes `/assets/../a.png` only here, and `plainPath` then refuses it.
  const path = decoded(url.pathname);
  if (!path || !plainPath(path)) return undefined;
  const mime = MIME.get(extname(path).toLowerCase());
  const digest = url.searchParams.get('sha256') ?? undefined;
  // A missing digest is allowed, but one that is given must have the right form.
  if (!mime || (digest !== undefined && !isDigest(digest))) return undefined;
  // The key covers the whole address with its query, so the same path with another `sha256` gets
  // another key.
  return { url: url.href, path, mime, digest, key: sha(url.href) };
}

/** Refuses paths that could leave their folder, also if they are decoded again. */
const plainPath = (path: string): boolean =>
  !/\\|%[0-9a-f]{2}/i.test(path) &&
  ![...path].some((letter) => letter < ' ') &&
  !path.split('/').some((part) => part === '.' || part === '..');

function decoded(path: string): string | undefined {
  try {
    // Throws on malformed escapes such as `%zz`.
    return decodeURIComponent(path);
  } catch {
    return undefined;
  }
}

export function allowedNavigation(input: string, origin: string): boolean {
  const url = parseAddress(input);
  return url !== undefined && url.origin === origin && anonymous(url);
}

export function discordInvite(input: string, hosts: InviteHosts): boolean {
  const url = parseAddress(input);
  if (!url || url.protocol !== 'https:' || !anonymous(url) || url.port || url.search || url.hash) return false;
  if (url.hostname === hosts.short) return INVITE_CODE.test(url.pathname);
  // Cuts off the seven characters of `/invite` and keeps the slash, so `/invite/abc` is tested as
  // `/abc`, the form that the short host uses directly.
  return url.hostname === hosts.main && url.pathname.startsWith('/invite/') && INVITE_CODE.test(url.pathname.slice(7));
}

export function googleAuthLaunch(input: string, origin: string): boolean {
  const url = parseAddress(input);
  if (!url || !allowedNavigation(input, origin) || url.pathname !== '/auth/google/launch' || url.hash) return false;
  // `size` counts repeated names too, so `?id=a&id=b` is refused, although `get` would return just
  // the first.
  return url.searchParams.size === 1 && SIGN_IN_ID.test(url.searchParams.get('id') ?? '');
}

export function googleAuthReturn(input: unknown): { id: string; ticket: string } | undefined {
  // A valid address has 116 characters: 30 for the start, 35 for the id and 51 for the ticket with
  // its name and `&`. The limit leaves room for escapes.
  if (typeof input !== 'string' || input.length > 200 || !input.startsWith(SIGN_IN_RETURN)) return undefined;
  const { searchParams: values, hash } = new URL(input);
  const id = values.get('id') ?? '';
  const ticket = values.get('ticket') ?? '';
  const sound = !hash && values.size === 2 && SIGN_IN_ID.test(id) && SIGN_IN_TICKET.test(ticket);
  return sound ? { id, ticket } : undefined;
}

/** Extends a page's policy, so that it may load pictures, fonts and sounds from the program's cache. */
export function artworkCSP(policy: string): string {
  const directives = policy
    .split(';')
    .map((directive) => directive.trim())
    .filter(Boolean);
  const named = (name: string): number =>
    directives.findIndex((directive) => directive.split(/\s+/)[0]!.toLowerCase() === name);
  // Read before the loop, which adds directives but doesn't change this one. With `default-src
  // 'self'` alone, the result gains `img-src 'self' vsp-asset:` and the same for the other three
  // names.
  const general = directives[named('default-src')];
  for (const name of ARTWORK_DIRECTIVES) {
    const at = named(name);
    // A directive that isn't named has index -1, so the lookup gives undefined and the sources of
    // `default-src` are used, as a browser would do.
    const sources = (directives[at] ?? general)?.split(/\s+/).slice(1);
    // Without any sources the page is unrestricted here, and a new directive would limit it to the
    // cache. A `'none'` stays, because it has no effect next to other sources.
    if (!sources || sources.includes("'none'") || sources.includes(SCHEME)) continue;
    directives.splice(at < 0 ? directives.length : at, 1, [name, ...sources, SCHEME].join(' '));
  }
  return directives.join('; ');
}

/** Whether the page may save this file: a picture made by the game, or a payment's QR code. */
export function safeImageDownload(url: string, mime: string, source: string, origin: string): boolean {
  if (!allowedNavigation(source, origin) || !SAVED_IMAGES.includes(mime)) return false;
  if (DATA_IMAGE.test(url)) return url.length <= DATA_IMAGE_LENGTH;
  if (url.startsWith(`blob:${origin}/`)) return true;
  // `new URL` can't throw here, as `allowedNavigation` has already parsed the same text.
  return allowedNavigation(url, origin) && PAYMENT_CODE.test(new URL(url).pathname);
}
