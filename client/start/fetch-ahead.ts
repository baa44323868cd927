import { wantedLanguage } from '../language/resolve.ts';

/** The build puts the digest of what lies there in its place. */
declare const FILE_DIGEST: string;

/** What the entry asks for one after the other, under the very addresses that it uses. */
const GATE = [
  `/game-start-gate.js?v=${FILE_DIGEST}`,
  `/game-patch-client.js?v=${FILE_DIGEST}`,
  `/app.js?v=${FILE_DIGEST}`,
];
const ENGLISH = `/locales/en-content.js?v=${FILE_DIGEST}`;

/** The gate's modules come at once, and the game's while it still checks the code; none of them runs before it has. */
export function fetchAhead(): void {
  const named = document.querySelector<HTMLMetaElement>('meta[name="game-modules"]')?.content.split(' ') ?? [];
  const words = wantedLanguage() === 'en' ? [ENGLISH] : [];
  for (const address of [...GATE, ...named, ...words]) {
    const link = document.createElement('link');
    link.rel = 'modulepreload';
    link.href = address;
    document.head.append(link);
  }
}
