import { RETRY_MS } from './failures.ts';
import { siteFile } from './site-file.ts';

/** Loads an optional style sheet once; `mark` identifies its link. */
export function linkStyles(address: string, mark: string): void {
  if (Array.from(document.querySelectorAll('link')).some(({ dataset }) => dataset[mark] !== undefined)) return;
  const link = document.createElement('link');
  link.rel = 'stylesheet';
  link.href = siteFile(address);
  link.dataset[mark] = '';
  // Browsers don't try again.
  const again = (): void => {
    link.remove();
    linkStyles(address, mark);
  };
  link.addEventListener('error', () => setTimeout(again, RETRY_MS));
  document.head.append(link);
}
