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
  /** On Linux in place of the other. */
  linuxVersionFeed?: string;
  versionCheckRequired?: boolean;
  renderer?: string;
  bundleArtwork?: boolean;
  engineBundle?: string;
  inviteHosts: InviteHosts;
  /** A picture of this release by which the program checks its way to the artwork. */
  artProbe?: { path: string; sha256: string };
  /** The browser to run in, where the first one on the PATH won't do. */
  browser?: string;
}

/** What an unattended run is to do, and where it leaves what it found. */
export interface RunRecord {
  /** The program's check of itself against the real game, and not a developer's fixture. */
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
  /** An installer has just put this version in place. */
  updated: boolean;
  /** Present in unattended runs. */
  run?: RunRecord;
}

/** Reads the release's settings and the command line, and refuses what doesn't go together. */
export function readStart(folder: string, args: readonly string[], packaged: boolean): Start {
  const settings = readJson<ReleaseSettings>(join(folder, 'release.json'));
  const diagnostics = args.includes('--pc-diagnostics');
  const cleanup = args.includes('--uninstall-client-cache');
  const smoke = args.find((arg) => arg.startsWith('--pc-smoke='));
  if (cleanup && (diagnostics || smoke)) throw new Error('Cleanup accepts no diagnostic/path overrides');

  const fixture = smoke && !packaged ? readJson<RunRecord>(resolve(smoke.slice('--pc-smoke='.length))) : undefined;
  const origin = fixture?.origin ?? settings.origin;
  // Only a program under development plays on a server of this machine.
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
