/*
 * Tests BundledEngine with real folders, each holding script files and an index.json that lists
 * them. The first group of tests spoils the list or the sizes and expects init() to reject. The
 * last test seeds a simulated page and counts the scripts that were run in it.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { Signal } from '../../runtime/signal.ts';
import { ORIGIN, temporaryFolder } from '../../testing.ts';
import { BundledEngine } from './bundled-engine.ts';
import { sha } from '../kit/digest.ts';

interface Listed {
  file: string;
  path: string;
  sha256: string;
  bytes: number;
}

/**
 * The files are written first and change then alters only the list, so a case can make the index
 * disagree with what is on disk.
 */
function snapshot(contents: readonly string[], change: (objects: Listed[]) => void = () => {}): BundledEngine {
  const root = temporaryFolder();
  mkdirSync(join(root, 'objects'));
  const objects = contents.map((content) => {
    const digest = sha(content);
    writeFileSync(join(root, 'objects', `${digest}.js`), content);
    // The length in characters equals the length in bytes because the contents are plain ASCII.
    return { file: `${digest}.js`, path: '/a.js', sha256: digest, bytes: content.length };
  });
  change(objects);
  writeFileSync(join(root, 'index.json'), JSON.stringify({ schema: 1, identity: sha(''), objects }));
  return new BundledEngine({ root, origin: ORIGIN });
}

/**
 * One ASCII letter is one byte, so 2 gives 2,097,152 bytes. Cases with several files use different
 * letters, as equal contents would share a digest and count as a file named twice.
 */
const mebibytes = (count: number, letter: string): string => letter.repeat(count * 1024 * 1024);

test.each([
  ['a file named twice', ['a', 'a'], undefined, 'Invalid engine object'],
  ['a way out of its folder', ['a'], ([a]: Listed[]) => (a!.file = `../objects/${a!.file}`), 'Invalid engine object'],
  ['a page', ['a'], ([a]: Listed[]) => (a!.file = `${a!.sha256}.html`), 'Invalid engine object'],
  ['a file of over 2 MiB', [`${mebibytes(2, 'a')}b`], undefined, 'Invalid engine object'],
  ['over 8 MiB', ['a', 'b', 'c', 'd', 'e'].map((each) => mebibytes(2, each)), undefined, 'Engine bundle budget'],
  ['other bytes', ['a', 'b'], ([a, b]: Listed[]) => (a!.bytes = b!.bytes + 1), 'Engine object integrity'],
])('a snapshot with %s is refused whole', async (_, contents, change, reason) => {
  await expect(snapshot(contents, change).init()).rejects.toThrow(reason);
});

test('the page is seeded once; a document that goes away leaves it to the next one', async () => {
  const engine = await snapshot(Array.from({ length: 40 }, (_, index) => `script ${index}`)).init();
  const navigated = new Signal();
  const scripts: string[] = [];
  // While this is true, a script in the page never answers, as if its document had gone away in
  // the middle.
  let stuck = true;
  const page = {
    url: `${ORIGIN}/wiki.html`,
    run: <T>(script: string): Promise<T> => {
      scripts.push(script);
      return stuck ? new Promise<T>(() => {}) : Promise.resolve({ seeded: 3 } as T);
    },
    onNavigated: navigated.listen,
    onClosed: new Signal().listen,
  };
  // A page other than the game's gets nothing: the count at the end leaves no room for a script
  // from this call.
  expect(await engine.seed(page)).toEqual({ seeded: 0 });
  page.url = `${ORIGIN}/play?renderer=canvas`;
  const first = engine.seed(page);
  // The unanswered run can't end by itself, so it is the navigation that must reject it.
  navigated.emit();
  await expect(first).rejects.toThrow('Engine seed document changed');
  stuck = false;
  // The simulated page answers 3 for each script, so 6 means that the 40 objects went over in two
  // runs.
  const done = { seeded: 6, total: 40, bytes: engine.bytes };
  // Two calls at once share one seeding and get the same result.
  expect(await Promise.all([engine.seed(page), engine.seed(page)])).toEqual([done, done]);
  expect(await engine.seed(page)).toEqual({ ...done, seeded: 0 });
  // One abandoned script and two successful ones; the last call found the page already seeded and
  // ran none.
  expect(scripts).toHaveLength(3);
});
