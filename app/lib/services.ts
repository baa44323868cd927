import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { AssetCache } from './artwork/asset-cache.ts';
import { automaticClientUpdate } from './updates/automatic-client-update.ts';
import { BundledArtwork } from './artwork/bundled-artwork.ts';
import { BundledEngine } from './engine/bundled-engine.ts';
import { ContentPacks, type PackManifest } from './artwork/content-packs.ts';
import type { Report } from './kit/events.ts';
import { InstallerDownload } from './updates/installer-download.ts';
import { installerName } from './updates/installers.ts';
import type { Start } from './settings/settings.ts';
import { VersionService } from './updates/version-service.ts';

interface ServiceOptions {
  start: Start;
  version: string;
  resources: string;
  userData: string;
  downloads: string;
  fetch: typeof fetch;
  report: Report;
  install(file: string): Promise<void>;
}

export type Services = Awaited<ReturnType<typeof createServices>>;

/** Creates all services for updates, caches and downloads. */
export async function createServices(options: ServiceOptions) {
  const { start, version, resources, userData, downloads, fetch, report, install } = options;
  const { settings, origin, run } = start;
  const onlyFixtures = run !== undefined && !run.live;

  const versions = new VersionService({
    origin,
    version,
    publicKey: settings.versionPublicKey,
    feed: process.platform === 'linux' ? settings.linuxVersionFeed : settings.versionFeed,
    required: settings.versionCheckRequired,
    root: join(userData, 'release-channel-v1'),
    fetch,
    report,
  });
  const updater = new InstallerDownload({
    root: join(userData, 'verified-updates-v1'),
    fetch,
    report,
    // The player may have downloaded the installer of this version with a browser.
    sourcePaths: (base) => (base === version ? [join(downloads, installerName(version))] : []),
  });
  const prepareClient = automaticClientUpdate({
    versions,
    updater,
    version,
    testing: run !== undefined,
    report,
    install,
  });

  const artwork = new BundledArtwork({
    file: join(resources, 'artwork.bin'),
    index: join(resources, 'artwork-index.json'),
    origin,
  });
  const withArtwork = settings.bundleArtwork !== false && !onlyFixtures;
  const bundled = withArtwork ? await artwork.init().catch(() => undefined) : undefined;
  const engine = await new BundledEngine({ root: join(resources, settings.engineBundle ?? 'engine-v1'), origin })
    .init()
    .catch(() => undefined);

  const cache = new AssetCache({
    root: join(userData, 'artwork-cache-v1'),
    origin,
    fetch,
    maxBytes: settings.cacheLimitBytes,
    report,
    bundled,
  });
  await cache.init();

  const noPacks: PackManifest = { schema: 1, origin, packs: [] };
  const manifest = onlyFixtures ? noPacks : await readPacks(join(resources, 'asset-packs.json')).catch(() => noPacks);
  const packs = new ContentPacks({ cache, fetch, manifest, report });
  return { versions, updater, prepareClient, engine, cache, packs };
}

const readPacks = async (file: string): Promise<PackManifest> => JSON.parse(await readFile(file, 'utf8'));
