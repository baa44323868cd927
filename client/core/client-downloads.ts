import { clientPlatformFromUserAgent } from '../../shared/people/client-platform.ts';

/** Offers the game's own program to whoever plays in a browser; those who have it are left alone. */
export function offerDownloads(): void {
  const inBrowser = clientPlatformFromUserAgent(navigator.userAgent) === 'browser';
  for (const link of document.querySelectorAll<HTMLElement>('[data-client-download]')) link.hidden = !inBrowser;
}
