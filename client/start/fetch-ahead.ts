import { wantedLanguage } from '../language/resolve.ts';

declare const RELEASE: string;

/** What the entry asks for one after the other, under the very addresses that it uses. */
const GATE = [`/game-start-gate.js?v=${RELEASE}`, '/game-patch-client.js', `/app.js?v=${RELEASE}`];

/** The gate's modules come at once, and the game's while it still checks the code; none of them runs before it has. */
export function fetchAhead(): void {
  const named = document.querySelector<HTMLMetaElement>('meta[name="game-modules"]')?.content.split(' ') ?? [];
  const words = wantedLanguage() === 'en' ? ['/locales/en-content.js'] : [];
  for (const address of [...GATE, ...named, ...words]) {
    const link = document.createElement('link');
    link.rel = 'modulepreload';
    link.href = address;
    document.head.append(link);
  }
}
