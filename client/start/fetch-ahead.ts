import { wantedLanguage } from '../language/resolve.ts';

/** Replaced by the build with the file's digest. */
declare const FILE_DIGEST: string;

/** Modules that the entry loads one after the other, with exactly the addresses that it uses. */
const GATE = [
  `/game-start-gate.js?v=${FILE_DIGEST}`,
  `/game-patch-client.js?v=${FILE_DIGEST}`,
  `/app.js?v=${FILE_DIGEST}`,
];
const ENGLISH = `/locales/en-content.js?v=${FILE_DIGEST}`;

/**
 * Preloads the gate's modules, and the game's too while the gate checks the code. Nothing runs before the check is
 * done.
 */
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
