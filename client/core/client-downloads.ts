import { clientPlatformFromUserAgent } from '../../shared/people/client-platform.ts';

/** The program has installers for these systems. Each system's feed names the newest one, if this release has any. */
const FEEDS: readonly [system: RegExp, feed: string][] = [
  [/Windows NT 10/, '/pc/channel.json'],
  [/X11;.* Linux/, '/pc/channel-linux.json'],
];

/** Offers the game's own program to whoever plays in a browser on such a system; those who have it are left alone. */
export async function offerDownloads(): Promise<void> {
  const installer = await installerFor(navigator.userAgent);
  for (const link of document.querySelectorAll<HTMLAnchorElement>('[data-client-download]')) {
    link.hidden = !installer;
    if (installer) link.href = installer;
  }
}

export async function installerFor(userAgent: string): Promise<string | undefined> {
  if (clientPlatformFromUserAgent(userAgent) !== 'browser') return undefined;
  const [, feed] = FEEDS.find(([system]) => system.test(userAgent)) ?? [];
  if (!feed) return undefined;
  try {
    const { payload } = (await (await fetch(feed)).json()) as { payload: string };
    return (JSON.parse(atob(payload)) as { installer: { url: string } }).installer.url;
  } catch {
    return undefined;
  }
}
