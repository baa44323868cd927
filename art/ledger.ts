import type { Filed } from './kit/output.ts';

/** Matches a picture's path together with its digest, in catalogues and tables. */
const NAMED = /"(\/assets\/[^"?]+)"(?:,\s*"sha256")?:?\s*"([0-9a-f]{64})"|(\/assets\/[^"?]+)\?sha256=([0-9a-f]{64})/g;

const isText = (path: string): boolean => /\.(json|ts)$/.test(path);

/**
 * Lists contradictions between families: a file that two of them draw differently, or a digest that isn't that of the
 * file. The page refuses such a picture, and doesn't open the map that needs it.
 */
export function contradictions(families: Record<string, readonly Filed[]>, read: (path: string) => string): string[] {
  const drawn = new Map<string, { family: string; sha256: string }>();
  const faults = new Set<string>();
  const all = Object.entries(families).flatMap(([family, files]) => files.map((file) => ({ family, ...file })));
  for (const { family, path, sha256 } of all) {
    const first = drawn.get(path);
    if (!first) drawn.set(path, { family, sha256 });
    else if (first.sha256 !== sha256) faults.add(`${path} is drawn differently by ${first.family} and ${family}`);
  }
  for (const { family, path } of all) {
    if (!isText(path)) continue;
    for (const [, plain, digest, address, query] of read(path).matchAll(NAMED)) {
      const named = plain ?? address!;
      if (drawn.get(named)?.sha256 !== (digest ?? query))
        faults.add(`${family} names ${named} in ${path} with a digest that its file doesn't have`);
    }
  }
  return [...faults];
}
