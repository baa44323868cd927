import { wantedLanguage } from '../language/resolve.ts';

/** The game's modules come while the gate still checks the code; none of them runs before it has. */
export function fetchAhead(): void {
  const named = document.querySelector<HTMLMetaElement>('meta[name="game-modules"]')?.content.split(' ') ?? [];
  const words = wantedLanguage() === 'en' ? ['/locales/en-content.js'] : [];
  for (const address of [...named, ...words]) {
    const link = document.createElement('link');
    link.rel = 'modulepreload';
    link.href = address;
    document.head.append(link);
  }
}
