import { siteFile } from './site-file.ts';

/** Loads a style sheet that only some pages or players need. `mark` names the link, so that it comes once. */
export function linkStyles(address: string, mark: string): void {
  if (Array.from(document.querySelectorAll('link')).some(({ dataset }) => dataset[mark] !== undefined)) return;
  const link = document.createElement('link');
  link.rel = 'stylesheet';
  link.href = siteFile(address);
  link.dataset[mark] = '';
  document.head.append(link);
}
