import { generateKeyPairSync, sign } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { cp, readFile, readdir, rm } from 'node:fs/promises';
import { basename, join, relative } from 'node:path';
import { build } from 'esbuild';
import { png } from '../../art/kit/png.ts';
import { installerName } from '../../app/lib/updates/installers.ts';
import { makeInstaller } from './installer.ts';
import { nextSequence, readSigned, sha256, VALID_MS } from './channel.ts';
import { FONTS } from './entries.ts';
import { filesIn, replaceFile } from './files.ts';
import { brandIcon, playIcon } from './launcher-art.ts';
import { makePatch } from './patch.ts';

const MAX_PATCH = 64 * 1024 * 1024;
const MAX_PATCHES = 5;
const MAX_ASSET = 64 * 1024 * 1024;

const DOWNLOADS = 'pc/downloads';
/** Where the program looks for updates, by system. */
export const FEEDS = { win32: 'pc/channel.json', linux: 'pc/channel-linux.json' } as const;

const ART_PROBE = 'assets/legacy-worn-art-v1/engineer/male-02/south-east/engineerTrousers.png';

/** Artwork that the program can download in advance, by folder. */
const PACKS = [
  { id: 'core', name: 'ไฟล์พื้นฐาน', folders: /^(brand|fonts|loading|icons?|item-icons?|ui|hud)\b/ },
  { id: 'characters', name: 'ตัวละครและเครื่องแต่งกาย', folders: /^(player|hero|full-skins|legacy-worn|worn|rig|hair)\b/ },
];

export interface DesktopOptions {
  root: string;
  /** The built site that belongs to the program. */
  site?: string;
  /** Address of that site; by default the one in the release's settings. */
  origin?: string;
  /** Folder for the built program. */
  folder?: string;
  keys?: string;
  version?: string;
  browser?: string;
  /** Makes the installer for Windows; undefined if the tools for it are missing. */
  windows?(folder: string, version: string): Promise<Buffer | undefined>;
}

const placesOf = ({ root, site, folder, keys }: DesktopOptions) => ({
  site: site ?? join(root, 'build/site'),
  folder: folder ?? join(root, 'build/desktop'),
  keys: keys ?? join(root, 'keys'),
  engine: join(root, 'build/engine-live-v1'),
});

interface ReleaseKey {
  publicKey: string;
  privateKey: string;
}

/** The key pair that signs releases of the desktop program; created on first use and never committed. */
export function releaseKey(folder: string): ReleaseKey {
  const path = join(folder, 'desktop-release.json');
  mkdirSync(folder, { recursive: true });
  const pair = generateKeyPairSync('ed25519', {
    publicKeyEncoding: { type: 'spki', format: 'pem' },
    privateKeyEncoding: { type: 'pkcs8', format: 'pem' },
  });
  try {
    writeFileSync(path, JSON.stringify(pair), { flag: 'wx', mode: 0o600 });
    return pair;
  } catch {
    return JSON.parse(readFileSync(path, 'utf8')) as ReleaseKey;
  }
}

/** A picture that the program fetches to check itself. */
async function artProbe(site: string): Promise<{ path: string; sha256: string } | undefined> {
  const pictures = filesIn(site, 'assets').filter((file) => file.endsWith('.png'));
  const file = pictures.find((each) => each === ART_PROBE) ?? pictures[0];
  return file ? { path: `/${file}`, sha256: sha256(await readFile(join(site, file))) } : undefined;
}

/** The program compares origins letter by letter, but people write an address as their browser shows it. */
const originOf = (address: string): string => new URL(address.replace(/^(?!https?:)/i, 'https://')).origin;

/** Builds the desktop program with all files that it needs. */
export async function buildDesktop(options: DesktopOptions): Promise<{ version: string; origin: string }> {
  const { root, browser } = options;
  const { site, folder, keys, engine } = placesOf(options);
  const app = join(root, 'app');
  const manifest = JSON.parse(await readFile(join(app, 'package.json'), 'utf8')) as { version: string };
  const settings = JSON.parse(await readFile(join(app, 'release.json'), 'utf8')) as { origin: string };
  const { version = manifest.version } = options;
  const origin = originOf(options.origin ?? settings.origin);
  const { gameVersion = '' } = existsSync(join(engine, 'index.json'))
    ? (JSON.parse(await readFile(join(engine, 'index.json'), 'utf8')) as { gameVersion: string })
    : {};

  const common = { absWorkingDir: app, bundle: true, logLevel: 'warning', legalComments: 'none' } as const;
  await Promise.all([
    build({
      ...common,
      entryPoints: ['main.ts'],
      outdir: folder,
      platform: 'node',
      format: 'esm',
      target: 'node20',
      // Only a program for a public game with HTTPS counts as installed by players.
      define: { PACKAGED: String(origin.startsWith('https:')) },
    }),
    build({
      ...common,
      entryPoints: ['launcher/launcher.ts', 'launcher/bridge.ts', 'launcher/launcher.css'],
      outdir: join(folder, 'launcher'),
      format: 'iife',
      target: 'es2022',
      external: ['../resources/*'],
    }),
    build({
      ...common,
      entryPoints: ['launcher/message.ts'],
      outdir: join(folder, 'launcher'),
      // The script host of Windows knows no arrow functions; as a module without imports the output gets no wrapper.
      format: 'esm',
    }),
  ]);

  const write = (path: string, content: Uint8Array | string): Promise<void> => replaceFile(join(folder, path), content);
  const json = (value: unknown): string => `${JSON.stringify(value, null, 2)}\n`;
  const release = {
    ...settings,
    origin,
    browser,
    versionPublicKey: releaseKey(keys).publicKey,
    artProbe: await artProbe(site),
    buildDate: gameVersion.slice(0, 10).replaceAll('.', '-'),
    gameBaseline: gameVersion,
  };
  await write('package.json', json({ ...manifest, version }));
  await write('release.json', json(release));
  await write('resources/ui-icons-v1/brand.png', png(brandIcon()));
  await write('resources/ui-icons-v1/play.png', png(playIcon()));
  await write('resources/asset-packs.json', JSON.stringify(await listPacks(site, origin)));

  const carry = async (from: string, to: string): Promise<void> => {
    const target = join(folder, to);
    await rm(target, { recursive: true, force: true });
    if (existsSync(from)) await cp(from, target, { recursive: true });
  };
  await carry(join(app, 'launcher/index.html'), 'launcher/index.html');
  for (const [address, file] of Object.entries(FONTS)) {
    await carry(join(root, 'node_modules', file), `resources/fonts/${basename(address)}`);
  }
  await carry(join(root, 'build/site/assets/launcher-art'), 'resources/launcher-art');
  await carry(engine, 'resources/engine-live-v1');
  return { version, origin };
}

async function listPacks(site: string, origin: string) {
  const assets = filesIn(site, 'assets').filter((file) => /\.(png|webp|jpe?g|gif|ttf|woff2?|ogg|mp3|wav)$/.test(file));
  const packs = PACKS.map(async ({ id, name, folders }) => {
    const own = assets.filter((file) => folders.test(relative('assets', file)));
    const listed = own.map(async (file) => {
      const bytes = await readFile(join(site, file));
      return { url: `/${file}?sha256=${sha256(bytes)}`, size: bytes.length };
    });
    return { id, name, assets: (await Promise.all(listed)).filter(({ size }) => size > 0 && size <= MAX_ASSET) };
  });
  return { schema: 1, origin, packs: await Promise.all(packs) };
}

/** Publishes the installers, and the feeds from which installed programs update themselves. */
export async function publishDesktop(options: DesktopOptions): Promise<void> {
  const { site, folder, keys } = placesOf(options);
  const release = await buildDesktop(options);
  const { version } = release;
  const kept = join(options.root, 'build/linux/installer.sh');
  const linux = await makeInstaller(folder, version, await readFile(kept).catch(() => undefined));
  // A program for another address is for trying it here, and no player has it.
  if (!options.origin) await replaceFile(kept, linux);
  await publishInstaller(options, release, 'linux', linux);

  const windows = await options.windows?.(folder, version);
  if (!windows) return renewFeed(site, keys, 'win32');
  // Sign with a certificate here, if you have one: patches and feed refer to the whole signed file.
  await publishInstaller(options, release, 'win32', windows);
}

/** Publishes one installer, with patches from earlier ones, and its system's feed. */
async function publishInstaller(
  options: DesktopOptions,
  { version, origin }: { version: string; origin: string },
  system: keyof typeof FEEDS,
  installer: Buffer,
): Promise<void> {
  const { site, keys } = placesOf(options);
  const address = `${DOWNLOADS}/${installerName(version, system)}`;
  await replaceFile(join(site, address), installer);
  await signRelease(site, releaseKey(keys), system, {
    schema: 1,
    origin,
    latest: version,
    minimum: version.replace(/\d+$/, '0'),
    maintenance: false,
    notes: [],
    installer: {
      url: `/${address}`,
      bytes: installer.length,
      sha256: sha256(installer),
      deltas: await publishPatches(site, system, version, installer),
    },
  });
}

async function publishPatches(site: string, system: keyof typeof FEEDS, version: string, installer: Buffer) {
  const bases = (await readdir(join(site, DOWNLOADS)))
    .flatMap((file) => /\d+\.\d+\.\d+/.exec(file)?.filter((base) => file === installerName(base, system)) ?? [])
    .filter((each) => isOlder(each, version))
    .sort((a, b) => (isOlder(a, b) ? 1 : -1))
    .slice(0, MAX_PATCHES);
  const deltas = [];
  for (const baseVersion of bases) {
    const base = await readFile(join(site, DOWNLOADS, installerName(baseVersion, system)));
    if (!isFor(system, base)) continue;
    const patch = makePatch(base, installer);
    if (patch.length > MAX_PATCH || patch.length >= installer.length) continue;
    const digest = sha256(patch);
    const url = `/${DOWNLOADS}/patches/${digest}.vspd`;
    await replaceFile(join(site, url), patch);
    deltas.push({
      baseVersion,
      baseBytes: base.length,
      baseSha256: sha256(base),
      bytes: patch.length,
      sha256: digest,
      url,
    });
  }
  return deltas;
}

/** Signs a system's feed for another month. */
export async function signRelease(
  site: string,
  { privateKey }: ReleaseKey,
  system: keyof typeof FEEDS,
  release: object,
  now = Date.now(),
  sequence = nextSequence(join(site, FEEDS[system])),
): Promise<void> {
  const dated = { ...release, sequence, issuedAt: now, expiresAt: now + VALID_MS };
  const payload = Buffer.from(JSON.stringify(dated));
  const envelope = {
    payload: payload.toString('base64'),
    signature: sign(null, payload, privateKey).toString('base64'),
  };
  await replaceFile(join(site, FEEDS[system]), JSON.stringify(envelope));
}

/** Signs the current releases for another month, as newer than those that `shown`, a published folder, has. */
export async function renewRelease(site: string, keys: string, shown = site): Promise<void> {
  await renewFeed(site, keys, 'win32', shown);
  await renewFeed(site, keys, 'linux', shown);
}

async function renewFeed(site: string, keys: string, system: keyof typeof FEEDS, shown = site): Promise<void> {
  const feed = join(site, FEEDS[system]);
  if (!existsSync(feed)) return;
  const release = readSigned<{ installer: { url: string } }>(feed);
  const installer = await readFile(join(site, release.installer.url)).catch(() => undefined);
  if (installer && isFor(system, installer)) {
    const sequence = nextSequence(feed, join(shown, FEEDS[system]));
    await signRelease(site, releaseKey(keys), system, release, Date.now(), sequence);
  } else await rm(feed);
}

/** Whether an installer is for this system. Linux's, which are scripts, once had the names that Windows' have. */
const isFor = (system: keyof typeof FEEDS, installer: Buffer): boolean =>
  installer.toString('latin1', 0, 2) === { win32: 'MZ', linux: '#!' }[system];

function isOlder(version: string, than: string): boolean {
  const [left, right] = [version.split('.').map(Number), than.split('.').map(Number)];
  const at = left.findIndex((part, index) => part !== right[index]);
  return at >= 0 && left[at]! < right[at]!;
}
