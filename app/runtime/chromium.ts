import { execFile, spawn, type ChildProcess } from 'node:child_process';
import { existsSync, lstatSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { promisify } from 'node:util';
import { browserOnWindows, releaseBeside } from './windows.ts';

export interface BrowserOptions {
  /** Path of the browser; by default the first one found. */
  browser?: string;
  /** Folder that contains all profiles. */
  folder: string;
  profile: string;
  userAgent: string;
  /** Whether it runs without a visible window. */
  hidden: boolean;
  hardwareAcceleration: boolean;
  watchWorkers: boolean;
}

const NAMES = ['chromium', 'chromium-browser', 'google-chrome-stable', 'google-chrome'];

/** Names of systems in user agents, which never contain the real version. */
const PLATFORMS: Partial<Record<NodeJS.Platform, string>> = {
  win32: 'Windows NT 10.0; Win64; x64',
  darwin: 'Macintosh; Intel Mac OS X 10_15_7',
};

/** Hides everything of the browser around the game, and keeps hidden pages at full speed. */
const PLAIN = [
  '--no-first-run',
  '--no-default-browser-check',
  '--hide-crash-restore-bubble',
  '--disable-sync',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-background-timer-throttling',
  '--disable-backgrounding-occluded-windows',
  '--disable-renderer-backgrounding',
  '--disable-features=Translate,GlobalMediaControls',
  '--class=Vesperun',
  // On Windows the browser may restart itself, for compatibility or with other rights. The new process would not have
  // the pipes to this program.
  '--edge-skip-compat-layer-relaunch',
  '--do-not-de-elevate',
];

const PREFERENCES = {
  browser: { custom_chrome_frame: false },
  download_bubble: { partial_view_enabled: false },
  translate: { enabled: false },
  credentials_enable_service: false,
  profile: { password_manager_enabled: false },
  autofill: { profile_enabled: false, credit_card_enabled: false },
  // Pages start at their own size, whatever an earlier release let the wheel do.
  partition: { per_host_zoom_levels: {} },
};

/** Chromium can't use its sandbox when started as root. */
const sandboxed = process.getuid?.() !== 0;

export class NoBrowser extends Error {
  override readonly message = 'Chromium is not installed';
}

function findBrowser(setting?: string): string {
  const found = setting ?? (process.platform === 'win32' ? browserOnWindows() : browserOnPath());
  if (!found) throw new NoBrowser();
  return found;
}

function browserOnPath(): string | undefined {
  const folders = process.env.PATH?.split(delimiter) ?? [];
  return NAMES.flatMap((name) => folders.map((folder) => join(folder, name))).find(existsSync);
}

/** The browser's usual user agent. */
export async function defaultUserAgent(browser?: string): Promise<string> {
  const release = (await releaseOf(findBrowser(browser))) ?? '0';
  const platform = PLATFORMS[process.platform] ?? 'X11; Linux x86_64';
  return `Mozilla/5.0 (${platform}) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/${release}.0.0.0 Safari/537.36`;
}

async function releaseOf(browser: string): Promise<string | undefined> {
  // On Windows asking for the version would open a window.
  if (process.platform === 'win32') return releaseBeside(browser);
  const { stdout } = await promisify(execFile)(browser, ['--version']);
  return /(\d+)\.\d+\.\d+/.exec(stdout)?.[1];
}

/** Starts the browser without a window. It is controlled through its pipe only and opens no port. */
export function startBrowser(options: BrowserOptions): ChildProcess {
  const profile = join(options.folder, options.profile);
  mkdirSync(profile, { recursive: true });
  setPreferences(join(profile, 'Preferences'));
  const flags = [
    ...shared(options),
    '--remote-debugging-pipe',
    '--no-startup-window',
    ...(options.hidden ? ['--headless'] : []),
    ...(options.hardwareAcceleration ? [] : ['--disable-gpu']),
  ];
  return spawn(findBrowser(options.browser), flags, { stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'] });
}

/** Written at every start, so that existing profiles get them, too. Other preferences stay. */
function setPreferences(file: string): void {
  let known: Record<string, object> = {};
  try {
    known = { ...JSON.parse(readFileSync(file, 'utf8')) };
  } catch {
    // A new profile, or a damaged file that the browser would discard as well.
  }
  const own = Object.entries(PREFERENCES).map(([name, value]) => [
    name,
    typeof value === 'object' ? { ...known[name], ...value } : value,
  ]);
  writeFileSync(file, JSON.stringify({ ...known, ...Object.fromEntries(own) }));
}

/** Makes the running browser open a window without controls, which is possible only by starting it again. */
export function openBareWindow(options: BrowserOptions, url: string): void {
  spawn(findBrowser(options.browser), [...shared(options), `--app=${url}`], { stdio: 'ignore' }).unref();
}

/** Whether a browser uses these profiles, or was killed while it did. A new one would exit at once. */
export const areProfilesHeld = ({ folder }: BrowserOptions): boolean =>
  ['lockfile', 'SingletonLock'].some((name) => lstatSync(join(folder, name), { throwIfNoEntry: false }));

const shared = ({ folder, profile, userAgent }: BrowserOptions): string[] => [
  ...PLAIN,
  `--user-data-dir=${folder}`,
  `--profile-directory=${profile}`,
  // By default the cache is outside of the player's data, where cleaning up would miss it.
  `--disk-cache-dir=${folder}`,
  `--user-agent=${userAgent}`,
  ...(sandboxed ? [] : ['--no-sandbox', '--test-type']),
];
