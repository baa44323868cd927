/** The formats of the code-patch channel, as the build writes them and the page reads them. */

export interface PatchChannel {
  version: string;
  /** Increased with every publication, to recognise older channels. */
  sequence: number;
  /**
   * Milliseconds since 1970, as it is compared with `Date.now()`.
   */
  expiresAt: number;
  /**
   * Worked out while decoding, not part of the signed record. An expired channel is still
   * returned, so callers must look at this field.
   */
  expired: boolean;
  notes: string[];
  manifest: { url: string; sha256: string; bytes: number };
}

export interface PatchFile {
  path: string;
  sha256: string;
  bytes: number;
  /** Required files are downloaded before their revision becomes active, others on demand. */
  required: boolean;
}

export interface PatchManifest {
  files: PatchFile[];
}

export const PATCH_MANIFEST_LIMIT = 4 * 1024 * 1024;

/** File types allowed in a revision, with their media types. */
export const MEDIA_TYPES: Readonly<Record<string, string>> = {
  '.js': 'text/javascript',
  '.mjs': 'text/javascript',
  '.css': 'text/css',
  '.json': 'application/json',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.webp': 'image/webp',
  '.gif': 'image/gif',
  '.ttf': 'font/ttf',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
  '.ogg': 'audio/ogg',
  '.mp3': 'audio/mpeg',
  '.wav': 'audio/wav',
};

/**
 * One object serves two calls: `importKey` needs the curve and `verify` needs the hash.
 */
const SIGNATURE = { name: 'ECDSA', namedCurve: 'P-256', hash: 'SHA-256' } as const;
/**
 * Lower case only, matching what `patchHash` writes, so that digests can be compared as plain
 * text.
 */
const DIGEST = /^[0-9a-f]{64}$/;
/**
 * Each segment needs at least one character: `/a/b.js` passes, while `/a//b.js`, `/a/` and
 * `/a.js?v=1` fail. `/a/../b.js` passes here too, and only the URL comparison in `onSite` rejects
 * it.
 */
const SITE_PATH = /^(\/[\w.-]+)+$/;

export const isDigest = (value: unknown): value is string => typeof value === 'string' && DIGEST.test(value);

/** A path's extension including the dot, or an empty text. */
export const extensionOf = (path: string): string => /\.[a-z0-9]+$/i.exec(path)?.[0] ?? '';

export function mediaTypeOf(path: string): string | undefined {
  // `/a/B.PNG` counts as `.png`. A path without an extension gives an empty text, which is no key
  // of the table, so the result is undefined and the manifest check refuses the file.
  const extension = extensionOf(path).toLowerCase();
  return Object.hasOwn(MEDIA_TYPES, extension) ? MEDIA_TYPES[extension] : undefined;
}

/** Decodes the channel and verifies its signature. */
export async function decodePatchChannel(
  envelope: Uint8Array<ArrayBuffer>,
  key: string,
  origin: string,
  crypto: Crypto,
): Promise<PatchChannel> {
  const { payload, signature } = JSON.parse(new TextDecoder().decode(envelope)) as Record<string, string>;
  // The signature covers exactly these bytes. They are parsed only after it has been verified, and
  // never serialised again, which could change them.
  const signed = fromBase64(payload);
  const verifier = await crypto.subtle.importKey('spki', fromBase64(key), SIGNATURE, false, ['verify']);
  if (!(await crypto.subtle.verify(SIGNATURE, verifier, fromBase64(signature), signed))) {
    throw new Error('Patch channel signature invalid');
  }
  const record = JSON.parse(new TextDecoder().decode(signed)) as PatchChannel;
  const { version, sequence, expiresAt, notes, manifest } = record;
  // The order matters: `onSite` fails for a missing manifest, so the lines after it can read the
  // manifest's fields without throwing.
  const sound =
    typeof version === 'string' &&
    Number.isSafeInteger(sequence) &&
    Number.isFinite(expiresAt) &&
    Array.isArray(notes) &&
    onSite(manifest?.url, origin) &&
    isDigest(manifest.sha256) &&
    isSize(manifest.bytes);
  if (!sound) throw new Error('Patch channel invalid');
  // Copies only the known top-level fields. A channel whose `expiresAt` equals the current time
  // already counts as expired.
  return { version, sequence, expiresAt, notes: notes.map(String), manifest, expired: expiresAt <= Date.now() };
}

export function validatePatchManifest(json: unknown, origin: string): PatchManifest {
  const files = (json as PatchManifest | null)?.files;
  if (!Array.isArray(files)) throw new Error('Patch manifest invalid');
  // One bad entry rejects the whole manifest, whereas an empty list passes.
  for (const file of files) {
    const sound = onSite(file?.path, origin) && mediaTypeOf(file.path) && isDigest(file.sha256) && isSize(file.bytes);
    if (!sound) throw new Error(`Patch manifest invalid: ${String(file?.path)}`);
  }
  return { files };
}

export async function patchHash(bytes: Uint8Array<ArrayBuffer>, crypto: Crypto): Promise<string> {
  const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', bytes));
  // Without the padding, byte 10 would give `a` instead of `0a`, and the text would be too short
  // for `isDigest`.
  return Array.from(digest, (byte) => byte.toString(16).padStart(2, '0')).join('');
}

/** Reads a reply's body and fails if it exceeds the limit. */
export async function patchBytes(reply: Response, limit: number): Promise<Uint8Array<ArrayBuffer>> {
  const chunks: Uint8Array[] = [];
  let length = 0;
  const reader = reply.body?.getReader();
  for (let next = await reader?.read(); next && !next.done; next = await reader!.read()) {
    // Counts what has really arrived, before keeping it. A reply of exactly `limit` bytes passes,
    // and one without a body gives an empty array.
    length += next.value.byteLength;
    if (length > limit) {
      // Not awaited, and its failure is ignored, so that the caller gets the error about the size.
      void reader!.cancel().catch(() => {});
      throw new Error('Patch response too large');
    }
    chunks.push(next.value);
  }
  const bytes = new Uint8Array(length);
  let at = 0;
  for (const chunk of chunks) {
    bytes.set(chunk, at);
    at += chunk.byteLength;
  }
  return bytes;
}

const isSize = (value: unknown): boolean => Number.isSafeInteger(value) && (value as number) > 0;

/** Accepts only plain paths, which can't lead to another host. */
const onSite = (path: unknown, origin: string): boolean =>
  typeof path === 'string' && SITE_PATH.test(path) && new URL(path, origin).pathname === path;

function fromBase64(text: unknown): Uint8Array<ArrayBuffer> {
  // `atob` gives one character per byte, so each code fits into 0 to 255. A missing field becomes
  // the text `undefined`, which `atob` rejects by throwing.
  return Uint8Array.from(atob(String(text)), (character) => character.charCodeAt(0));
}
