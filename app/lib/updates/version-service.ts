/*
 * Decides from a signed release channel whether the running version may play, and stores the last
 * accepted channel for the next start. init() makes the folder and reads the stored channel before
 * the first check. A check fetches the feed, decode() verifies the signature and then the fields,
 * assess() turns the release into a status, and emit() records and reports it. When the fetch
 * fails, the channel in memory still applies, so going offline lifts neither a minimum nor
 * maintenance.
 */
import { verify } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { isDigest } from '../kit/digest.ts';
import { boundedBytes } from '../kit/download.ts';
import type { LauncherEvent, Report } from '../kit/events.ts';
import { replaceFile } from '../kit/files.ts';
import { installerName } from './installers.ts';
import { parseAddress, safeOrigin } from '../settings/policy.ts';
import { makeOwnFolder } from '../uninstall/uninstall-safety.ts';

/**
 * The base fields describe the older installer that the patch starts from. The plain bytes and
 * sha256 belong to the patch file itself, not to the installer it makes.
 */
export interface Delta {
  baseVersion: string;
  baseBytes: number;
  baseSha256: string;
  bytes: number;
  sha256: string;
  url: string;
}

export interface Installer {
  url: string;
  bytes: number;
  sha256: string;
  deltas: Delta[];
}

/** The part of a release that decides whether a version may play. */
export interface Release {
  latest: string;
  minimum: string;
  maintenance: boolean;
  expiresAt: number;
  notes: string[];
}

export interface Channel extends Release {
  schema: 1;
  origin: string;
  sequence: number;
  issuedAt: number;
  installer: Installer;
  /**
   * Set by decode() from the clock at that moment, whatever the payload says. It grows stale in
   * memory, so assess() works it out again from expiresAt.
   */
  expired: boolean;
}

export interface VersionState extends LauncherEvent {
  type: 'version';
  version: string;
  status:
    'checking' | 'unconfigured' | 'unavailable' | 'maintenance' | 'required' | 'offline' | 'available' | 'current';
  canPlay: boolean;
  offline?: boolean;
}

export const MAX_PATCH = 64 * 1024 * 1024;

const CHANNEL_BYTES = 128 * 1024;
const INSTALLER_BYTES = 1024 * 1024 * 1024;
const DAY_MS = 86_400_000;
const VALID_MS = 31 * DAY_MS;
/**
 * Allows a channel to be dated up to five minutes ahead, for a computer whose clock runs slow.
 */
const CLOCK_SLACK_MS = 300_000;
const FETCH_MS = 10_000;
const MAX_DELTAS = 5;

const VERSION = /^\d{1,6}\.\d{1,6}\.\d{1,6}$/;

function numbersOf(version: unknown): number[] {
  if (typeof version !== 'string' || !VERSION.test(version)) throw new Error('Invalid version');
  return version.split('.').map(Number);
}

/**
 * The first differing part decides: for 1.10.0 and 1.9.9 that is the second, where 10 is above 9.
 * Throws when either version is malformed, which callers also use as their format check.
 */
export function compare(a: string, b: string): -1 | 0 | 1 {
  const [left, right] = [numbersOf(a), numbersOf(b)];
  const at = left.findIndex((number, index) => number !== right[index]);
  if (at < 0) return 0;
  return left[at]! < right[at]! ? -1 : 1;
}

/**
 * Zero, fractions, numeric strings and integers beyond exact counting all fail, so a checked size
 * can be compared and added without surprises.
 */
const isSize = (value: unknown, limit: number): value is number =>
  Number.isSafeInteger(value) && (value as number) >= 1 && (value as number) <= limit;

/** An address of the site without query, fragment or credentials. */
function plainAddress(input: unknown, origin: string): URL | undefined {
  const url = parseAddress(input, origin);
  // Rebuilding the address from origin and path leaves out everything else, so an address with ?x
  // at the end differs from its rebuilt form and is refused.
  return url && url.href === origin + url.pathname ? url : undefined;
}

/** Reads a signed release channel; throws unless it was signed for this site. */
export function decode(bytes: Uint8Array, key: string, origin: string, now = Date.now()): Channel {
  if (!key || bytes.length > CHANNEL_BYTES) throw new Error('Untrusted version manifest');
  const envelope = JSON.parse(Buffer.from(bytes).toString()) as { payload?: string; signature?: string };
  const payload = Buffer.from(envelope.payload ?? '', 'base64');
  // The signature covers the raw payload bytes, so it is checked before they are parsed. With null
  // as the algorithm, Node takes it from the type of key.
  if (!verify(null, payload, key, Buffer.from(envelope.signature ?? '', 'base64'))) {
    throw new Error('Invalid release signature');
  }
  const channel = JSON.parse(payload.toString()) as Channel;
  if (channel.schema !== 1 || channel.origin !== origin) throw new Error('Invalid release channel');

  const { latest, minimum, sequence, issuedAt, expiresAt, maintenance, notes } = channel;
  if (compare(minimum, latest) > 0) throw new Error('Minimum exceeds latest');
  const dated =
    isSize(sequence, Number.MAX_SAFE_INTEGER) &&
    Number.isFinite(issuedAt) &&
    Number.isFinite(expiresAt) &&
    issuedAt <= now + CLOCK_SLACK_MS &&
    expiresAt > issuedAt &&
    expiresAt - issuedAt <= VALID_MS;
  if (!dated) throw new Error('Invalid release dates');
  const noted =
    typeof maintenance === 'boolean' &&
    Array.isArray(notes) &&
    notes.length <= 20 &&
    notes.every((note) => typeof note === 'string' && note.length <= 500);
  if (!noted) throw new Error('Invalid release notes');
  // An expired channel is returned with its mark and not refused. init() can still use it as the
  // last known state, while fetchChannel() turns it down.
  return { ...channel, installer: checkedInstaller(channel, origin), expired: expiresAt <= now };
}

function checkedInstaller({ installer, latest }: Channel, origin: string): Installer {
  // The installer may be absent in the payload. An undefined address then ends the check below
  // before its other fields are read.
  const url = plainAddress(installer?.url, origin);
  const names = [installerName(latest, 'win32'), installerName(latest, 'linux')];
  const sound =
    url &&
    names.some((name) => url.pathname === `/pc/downloads/${name}`) &&
    isSize(installer.bytes, INSTALLER_BYTES) &&
    isDigest(installer.sha256);
  if (!sound) throw new Error('Invalid installer');
  return { ...installer, url: url.href, deltas: validateDeltas(installer.deltas, origin, latest) };
}

/**
 * A missing list means no patches. The result is built from known fields only, so extra ones in
 * the payload are dropped, and one bad delta refuses the whole channel.
 */
export function validateDeltas(deltas: unknown = [], origin: string, latest: string): Delta[] {
  if (!Array.isArray(deltas) || deltas.length > MAX_DELTAS) throw new Error('Invalid installer deltas');
  return (deltas as Delta[]).map(({ baseVersion, baseBytes, baseSha256, bytes, sha256, url: address }) => {
    const url = plainAddress(address, origin);
    const sound =
      VERSION.test(baseVersion) &&
      isSize(baseBytes, INSTALLER_BYTES) &&
      isDigest(baseSha256) &&
      isSize(bytes, MAX_PATCH) &&
      isDigest(sha256) &&
      safeOrigin(origin) &&
      url?.pathname === `/pc/downloads/patches/${sha256}.vspd`;
    if (!sound) throw new Error('Invalid installer delta');
    if (compare(baseVersion, latest) >= 0) throw new Error('Delta base is not older');
    return { baseVersion, baseBytes, baseSha256, bytes, sha256, url: url.href };
  });
}

interface VersionOptions {
  origin: string;
  version: string;
  publicKey?: string;
  feed?: string;
  required?: boolean;
  root: string;
  fetch: typeof fetch;
  report?: Report;
  now?: () => number;
}

/** Knows the newest release and whether this version may play. */
export class VersionService {
  state: VersionState;
  /**
   * The last accepted channel, against which newer ones are measured. It stays when a check fails.
   */
  trusted: Channel | undefined;
  private readonly options: VersionOptions;
  private readonly file: string;
  private readonly required: boolean;
  private readonly now: () => number;
  private running: Promise<VersionState> | undefined;

  constructor(options: VersionOptions) {
    const { root, version, required = false, now = Date.now } = options;
    this.options = options;
    this.file = join(root, 'channel.json');
    this.required = required;
    this.now = now;
    this.state = { type: 'version', version, status: 'checking', canPlay: false };
  }

  async init(): Promise<VersionState> {
    const { root, publicKey = '', origin } = this.options;
    await makeOwnFolder(root);
    try {
      // An expired stored channel is taken too, so its sequence and minimum still hold back an
      // older one from the feed.
      this.trusted = decode(await readFile(this.file), publicKey, origin, this.now());
    } catch {
      // A missing or outdated file doesn't matter: the next accepted channel replaces it.
    }
    return this.check();
  }

  check(): Promise<VersionState> {
    // Calls made while a check runs share its promise. Clearing it at the end lets the next call
    // fetch again.
    this.running ??= this.runCheck().finally(() => (this.running = undefined));
    return this.running;
  }

  private async runCheck(): Promise<VersionState> {
    this.emit('checking', { canPlay: false });
    const { publicKey, feed } = this.options;
    if (!publicKey || !feed) return this.emit('unconfigured', { canPlay: !this.required });
    try {
      this.trusted = await this.fetchChannel(feed, publicKey);
      return this.assess(this.trusted);
    } catch {
      return this.trusted ? this.assess(this.trusted, true) : this.emit('unavailable', { canPlay: !this.required });
    }
  }

  private async fetchChannel(feed: string, publicKey: string): Promise<Channel> {
    const { origin } = this.options;
    const url = new URL(feed, origin);
    if (url.origin !== origin || !safeOrigin(origin)) throw new Error('Untrusted feed URL');
    const response = await this.options.fetch(url.href, {
      cache: 'no-store',
      credentials: 'omit',
      redirect: 'error',
      signal: AbortSignal.timeout(FETCH_MS),
    });
    if (!response.ok) throw new Error('Version feed unavailable');
    const bytes = await boundedBytes(response, CHANNEL_BYTES);
    const channel = decode(bytes, publicKey, origin, this.now());
    const known = this.trusted;
    // An equal sequence passes, so the same channel can be read again. The minimum may not fall
    // even when the sequence rises: after 0.7.0, a channel with 0.6.0 is refused.
    const older = known && (channel.sequence < known.sequence || compare(channel.minimum, known.minimum) < 0);
    if (channel.expired || older) throw new Error('Expired or downgraded channel');
    // The signed bytes are stored as received, so that the next start can verify them again. If
    // writing fails, the check fails too and the earlier channel stays in force.
    await replaceFile(this.file, bytes);
    return channel;
  }

  assess({ latest, minimum, maintenance, expiresAt, notes }: Release, offline = false): VersionState {
    const { version } = this.options;
    const expired = expiresAt <= this.now();
    const mandatory = compare(version, minimum) < 0;
    // The order matters: maintenance hides everything else, and a version below the minimum is
    // required to update even offline.
    const status = maintenance
      ? 'maintenance'
      : mandatory
        ? 'required'
        : offline
          ? 'offline'
          : compare(version, latest) < 0
            ? 'available'
            : 'current';
    // Expiry alone doesn't stop play. It does so only when offline with the required option set,
    // so other builds go on playing with an old channel.
    const canPlay = !maintenance && !mandatory && !(offline && this.required && expired);
    return this.emit(status, { canPlay, latest, minimum, notes, offline, expired });
  }

  /**
   * Replaces the whole state, so fields such as latest or notes from an earlier status are gone
   * unless they are passed again.
   */
  emit(status: VersionState['status'], extra: { canPlay: boolean; [field: string]: unknown }): VersionState {
    this.state = { type: 'version', version: this.options.version, status, ...extra };
    this.options.report?.(this.state);
    return this.state;
  }
}
