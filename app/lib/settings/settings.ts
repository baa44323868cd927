import { readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { gameEntry } from './game-entry.ts';
import { safeOrigin, type InviteHosts } from './policy.ts';

export interface ReleaseSettings {
  origin: string;
  entry: string;
  cacheLimitBytes?: number;
  versionPublicKey?: string;
  versionFeed?: string;
  /** Used on Linux instead of `versionFeed`. */
  linuxVersionFeed?: string;
  versionCheckRequired?: boolean;
  renderer?: string;
  bundleArtwork?: boolean;
  engineBundle?: string;
  inviteHosts: InviteHosts;
  /** A picture of this release, which the program loads to check its way to the artwork. */
  artProbe?: { path: string; sha256: string };
  /** Path of the browser to use instead of the first one found. */
  browser?: string;
}

/** What an unattended run does, and where it writes its results. */
export interface RunRecord {
  /** Whether it checks the real game instead of a developer's fixture. */
  diagnostics?: true;
  origin: string;
  result: string;
  screenshot: string;
  gameScreenshot: string;
  live?: boolean;
  userData?: string;
  hardwareAcceleration?: boolean;
  assetProbe?: boolean;
  renderer?: boolean;
  fixtureHtml?: string;
  nativeGame?: boolean;
  setupURL?: string;
  asset?: string;
  assetSize?: number;
}

export interface Start {
  settings: ReleaseSettings;
  origin: string;
  entry: string;
  renderer: string;
  cleanup: boolean;
  /** Whether an installer has just installed this version. */
  updated: boolean;
  /** Only for unattended runs. */
  run?: RunRecord;
}

/** Reads the release's settings and the command line; throws if they don't fit together. */
export function readStart(folder: string, args: readonly string[], packaged: boolean): Start {
  const settings = readJson<ReleaseSettings>(join(folder, 'release.json'));
  const diagnostics = args.includes('--pc-diagnostics');
  const cleanup = args.includes('--uninstall-client-cache');
  const smoke = args.find((arg) => arg.startsWith('--pc-smoke='));
  if (cleanup && (diagnostics || smoke)) throw new Error('Cleanup accepts no diagnostic/path overrides');

  const fixture = smoke && !packaged ? readJson<RunRecord>(resolve(smoke.slice('--pc-smoke='.length))) : undefined;
  const origin = fixture?.origin ?? settings.origin;
  // Only a program in development may use a server on this machine.
  if (!safeOrigin(origin) || (packaged && !origin.startsWith('https:'))) throw new Error('HTTPS required');

  const { renderer = 'canvas' } = settings;
  return {
    settings,
    origin,
    entry: gameEntry(settings.entry, origin, renderer),
    renderer,
    cleanup,
    updated: args.includes('--updated'),
    run: diagnostics ? diagnosticsRun(origin) : fixture,
  };
}

function diagnosticsRun(origin: string): RunRecord {
  const folder = join(tmpdir(), `vesperun-pc-diagnostics-${process.pid}`);
  return {
    diagnostics: true,
    origin,
    live: true,
    userData: join(folder, 'profile'),
    result: join(folder, 'result.json'),
    screenshot: join(folder, 'launcher.png'),
    gameScreenshot: join(folder, 'login.png'),
  };
}

const readJson = <T>(file: string): T => JSON.parse(readFileSync(file, 'utf8')) as T;
