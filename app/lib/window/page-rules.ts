/*
 * Decides by address what each request of the window gets: documents go through judgeDocument,
 * other GET requests may be sent to the artwork scheme, and the rest proceeds. Which documents are
 * allowed depends on playing(), asked anew for each request, so the same rules serve launcher and
 * game. Sign-in and invite addresses are handed to the system's browser, whether they arrive as a
 * document or as a new window.
 */
import type { PageHeader, PageRequest, RequestRules, Verdict } from '../../runtime/requests.ts';
import { artworkAddress } from '../artwork/artwork-scheme.ts';
import { gameEntry } from '../settings/game-entry.ts';
import {
  allowedNavigation,
  artworkCSP,
  assetInfo,
  discordInvite,
  googleAuthLaunch,
  type InviteHosts,
} from '../settings/policy.ts';

interface PageRuleOptions {
  origin: string;
  renderer: string;
  launcherURL: string;
  inviteHosts: InviteHosts;
  /** Whether the window shows the game instead of the launcher. */
  playing(): boolean;
  openExternally(url: string): void;
}

/**
 * The escaped question mark stands for itself, so the third pattern matches /play?x=1 but not
 * /player.
 */
const PLAY = ['/play', '/play/*', '/play\\?*'];
/** Path of the releases, which the program itself requests. */
const RELEASES = '/pc/*';
const WORKER = '/game-patch-worker.js*';
const OUTSIDE_PAGES = ['/wiki.html', '/topup', '/topup/'];

/** Decides where pages in the window may go, and what their requests get. */
export function pageRules(options: PageRuleOptions): Omit<RequestRules, 'schemes'> & { openWindow(url: string): void } {
  const { origin, renderer, launcherURL, inviteHosts, playing, openExternally } = options;
  const belongsOutside = (url: string): boolean => googleAuthLaunch(url, origin) || discordInvite(url, inviteHosts);

  function judgeDocument(url: string): Verdict {
    if (!playing()) return url === launcherURL ? 'proceed' : 'refuse';
    if (belongsOutside(url)) {
      openExternally(url);
      return 'refuse';
    }
    if (!allowedNavigation(url, origin)) return 'refuse';
    const entry = gameEntry(url, origin, renderer);
    // An address that already has the entry form proceeds, so a document that was redirected to it
    // isn't redirected again.
    return entry === url ? 'proceed' : { to: entry };
  }

  return {
    origin,
    paths: ['/assets/*', RELEASES, '/auth/google/launch*', ...PLAY],
    rewritten: [WORKER, ...PLAY],
    judge({ url, method, mainFrame }: PageRequest): Verdict {
      if (mainFrame) return judgeDocument(url);
      const info = method === 'GET' ? assetInfo(digestAddress(url), origin) : undefined;
      return info?.digest ? { to: artworkAddress(info.url) } : 'proceed';
    },
    // Header names may come in any case, so they are compared in lower case; the name itself is
    // passed on unchanged.
    headers: (headers: PageHeader[]) =>
      headers.map(({ name, value }) => ({
        name,
        value: name.toLowerCase() === 'content-security-policy' ? artworkCSP(value) : value,
      })),
    openWindow(url) {
      // Only the path is compared: /topup?x=1 matches, /topup/history doesn't.
      const ownPage = allowedNavigation(url, origin) && OUTSIDE_PAGES.includes(new URL(url).pathname);
      if (playing() && (ownPage || belongsOutside(url))) openExternally(url);
    },
  };
}

/** The page's service worker puts the digest into another parameter; this changes the address to the usual form. */
function digestAddress(url: string): string {
  const address = new URL(url);
  const digest = address.searchParams.get('verified_sha256');
  if (digest === null) return url;
  address.searchParams.delete('verified_sha256');
  // For example, /a.png?verified_sha256=ab becomes /a.png?sha256=ab; a sha256 that was there
  // already is replaced.
  address.searchParams.set('sha256', digest);
  return address.href;
}
