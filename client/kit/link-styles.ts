import { siteFile } from './site-file.ts';

/** Loads an optional style sheet once; `mark` identifies its link. */
export function linkStyles(address: string, mark: string): void {
  if (Array.from(document.querySelectorAll('link')).some(({ dataset }) => dataset[mark] !== undefined)) return;
  const link = document.createElement('link');
  link.rel = 'stylesheet';
  link.href = siteFile(address);
  link.dataset[mark] = '';
  document.head.append(link);
}
