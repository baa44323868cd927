import { createHash, createPrivateKey, generateKeyPairSync, sign } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { copyFile, readdir, rm, stat, utimes } from 'node:fs/promises';
import { basename, join } from 'node:path';
import { DAY_MS } from '../../shared/economy/thai-day.ts';
import {
  PATCH_MANIFEST_LIMIT,
  extensionOf,
  mediaTypeOf,
  type PatchChannel,
  type PatchFile,
  type PatchManifest,
} from '../../client/start/patch-format.ts';
import { replaceFile } from './files.ts';
import type { SiteFiles } from './scripts.ts';

/** How long a signature is valid; the desktop program accepts a little more. `npm start` renews it long before. */
export const VALID_MS = 30 * DAY_MS;
/** Open pages keep using the revision they started with, so its files stay this long after a release. */
const KEPT_MS = DAY_MS;

/** The signed file that names the current revision. */
export const CHANNEL = 'game/channel.json';

const SNAPSHOT = { objects: 1024, objectBytes: 2 * 1024 * 1024, bytes: 8 * 1024 * 1024 };
const SNAPSHOT_EXTENSIONS = ['.js', '.css', '.json'];

interface ChannelKey {
  publicKey: string;
  privateKey: string;
}

export interface PublishedRevision {
  version: string;
  identity: string;
  entries: PatchFile[];
}

export const sha256 = (bytes: Uint8Array | string): string => createHash('sha256').update(bytes).digest('hex');

/** The key pair that signs the channel; created on first use and never committed. */
export function channelKey(folder: string): ChannelKey {
  const path = join(folder, 'code-patch.json');
  const pair = generateKeyPairSync('ec', {
    namedCurve: 'P-256',
    publicKeyEncoding: { type: 'spki', format: 'der' },
    privateKeyEncoding: { type: 'pkcs8', format: 'der' },
  });
  const fresh = {
    publicKey: pair.publicKey.toString('base64'),
    privateKey: pair.privateKey.toString('base64'),
  };
  mkdirSync(folder, { recursive: true });
  try {
    writeFileSync(path, JSON.stringify(fresh), { flag: 'wx', mode: 0o600 });
    return fresh;
  } catch {
    return JSON.parse(readFileSync(path, 'utf8')) as ChannelKey;
  }
}

/** Writes a revision: the list of its files, each file under its digest, and the signed channel that names the list. */
export async function publishRevision(
  site: string,
  files: SiteFiles,
  isRequired: (address: string) => boolean,
  key: ChannelKey,
): Promise<PublishedRevision> {
  const entries = [...files]
    .filter(([address, bytes]) => mediaTypeOf(address) && bytes.length)
    .map(([path, bytes]) => ({ path, sha256: sha256(bytes), bytes: bytes.length, required: isRequired(path) }))
    .sort((a, b) => (a.path < b.path ? -1 : 1));
  await layObjects(site, entries);
  await retire(site, entries);

  const text = JSON.stringify({ files: entries });
  if (Buffer.byteLength(text) > PATCH_MANIFEST_LIMIT) throw new Error('The list of code files has grown too long.');
  const identity = sha256(text);
  const url = `/game/manifests/${identity}.json`;
  await replaceFile(join(site, url), text);
  const version = `${new Date().toISOString().slice(0, 10).replaceAll('-', '.')}-${identity.slice(0, 8)}`;
  await signChannel(site, { version, manifest: { url, sha256: identity, bytes: Buffer.byteLength(text) } }, key);
  await dropOld(join(site, 'game/manifests'), [basename(url)]);
  await dropOld(join(site, 'game/objects'), entries.map(objectOf));
  return { version, identity, entries };
}

/** Signs the channel for another month. */
export async function signChannel(
  site: string,
  revision: Pick<PatchChannel, 'version' | 'manifest'>,
  { privateKey }: ChannelKey,
  now = Date.now(),
  sequence = nextSequence(join(site, CHANNEL)),
): Promise<void> {
  const record = { ...revision, sequence, expiresAt: now + VALID_MS, notes: [] };
  const payload = Buffer.from(JSON.stringify(record));
  const signer = createPrivateKey({ key: Buffer.from(privateKey, 'base64'), format: 'der', type: 'pkcs8' });
  const signature = sign('sha256', payload, { key: signer, dsaEncoding: 'ieee-p1363' });
  const envelope = { payload: payload.toString('base64'), signature: signature.toString('base64') };
  await replaceFile(join(site, CHANNEL), JSON.stringify(envelope));
}

/** Signs the current revision for another month, as newer than what `shown`, a published folder, has. */
export async function renewChannel(site: string, key: ChannelKey, shown = site): Promise<void> {
  const { version, manifest } = readChannel(site);
  const sequence = nextSequence(join(site, CHANNEL), join(shown, CHANNEL));
  await signChannel(site, { version, manifest }, key, Date.now(), sequence);
}

export const readChannel = (site: string): PatchChannel => readSigned(join(site, CHANNEL));

/** What a signed channel says. */
export function readSigned<T>(path: string): T {
  const { payload } = JSON.parse(readFileSync(path, 'utf8')) as { payload: string };
  return JSON.parse(Buffer.from(payload, 'base64').toString()) as T;
}

/**
 * The sequence of a channel that follows these. Players refuse a lower one than they know, and the clock may have been
 * ahead when that was signed, or on another machine.
 */
export function nextSequence(...channels: string[]): number {
  const known = channels.filter((path) => existsSync(path)).map((path) => readSigned<PatchChannel>(path).sequence);
  return Math.max(Date.now(), ...known.map((sequence) => sequence + 1));
}

const objectOf = ({ path, sha256: digest }: PatchFile): string => digest + extensionOf(path);

async function layObjects(site: string, entries: readonly PatchFile[]): Promise<void> {
  const folder = join(site, 'game/objects');
  mkdirSync(folder, { recursive: true });
  const held = new Set(await readdir(folder));
  for (const entry of entries) {
    const name = objectOf(entry);
    if (!held.has(name)) await copyFile(join(site, entry.path), join(folder, name));
    held.add(name);
  }
}

/** Files of the site's current release; empty if there is none yet. */
export function filesOfRelease(site: string): readonly PatchFile[] {
  if (!existsSync(join(site, CHANNEL))) return [];
  const list = join(site, readChannel(site).manifest.url);
  return existsSync(list) ? (JSON.parse(readFileSync(list, 'utf8')) as PatchManifest).files : [];
}

/** Marks files that the next release drops with the current time, as they are deleted a day after that. */
export async function retire(site: string, next: readonly PatchFile[]): Promise<void> {
  const files = filesOfRelease(site);
  if (!files.length) return;
  const kept = new Set(next.flatMap((file) => [file.path, `/game/objects/${objectOf(file)}`]));
  const replaced = files.flatMap((file) => [file.path, `/game/objects/${objectOf(file)}`]);
  const now = new Date();
  for (const path of [readChannel(site).manifest.url, ...replaced]) {
    if (!kept.has(path)) await utimes(join(site, path), now, now).catch(() => {});
  }
}

/** Deletes files that are no longer in use and were replaced more than a day ago. */
export async function dropOld(folder: string, live: Iterable<string>): Promise<void> {
  const kept = new Set(live);
  for (const name of await readdir(folder).catch(() => [])) {
    if (kept.has(name)) continue;
    const path = join(folder, name);
    const { mtimeMs } = await stat(path);
    if (Date.now() - mtimeMs > KEPT_MS) await rm(path, { force: true });
  }
}

/** Writes the client's code for the desktop program to carry. It downloads files that exceed the limits. */
export async function writeSnapshot(
  folder: string,
  files: SiteFiles,
  { version, identity, entries }: PublishedRevision,
): Promise<void> {
  const objects = new Map<string, { file: string; path: string; sha256: string; bytes: number }>();
  let total = 0;
  const wanted = entries
    .filter(({ path }) => SNAPSHOT_EXTENSIONS.includes(extensionOf(path)) && !path.startsWith('/assets/'))
    .sort((a, b) => Number(b.required) - Number(a.required));
  for (const { path, sha256: digest, bytes } of wanted) {
    if (objects.has(digest)) continue;
    const fits = bytes <= SNAPSHOT.objectBytes && total + bytes <= SNAPSHOT.bytes && objects.size < SNAPSHOT.objects;
    if (!fits) {
      console.log(`  ${path} (${bytes} bytes) does not fit into the desktop program's copy of the code.`);
      continue;
    }
    const file = digest + extensionOf(path);
    objects.set(digest, { file, path, sha256: digest, bytes });
    total += bytes;
    await replaceFile(join(folder, 'objects', file), files.get(path)!);
  }
  const index = { schema: 1, identity, gameVersion: version, objects: [...objects.values()] };
  await replaceFile(join(folder, 'index.json'), JSON.stringify(index));
  const live = new Set([...objects.values()].map(({ file }) => file));
  for (const name of await readdir(join(folder, 'objects')).catch(() => [])) {
    if (!live.has(name)) await rm(join(folder, 'objects', name), { force: true });
  }
}
