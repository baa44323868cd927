/**
 * Checks form, lint and types, as `npm test` does before it runs any test, and names whatever has a row in one table and
 * lacks its row in another, is out of players' reach, or has no English. Art is drawn only where code imports a table
 * that the art build has yet to write, as in a new clone.
 */
import { existsSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { runChecks } from './checks.ts';
import { buildArtwork } from './site/artwork.ts';
import { filesIn } from './site/files.ts';

const lacksTables = [...filesIn('.', 'client'), ...filesIn('.', 'pages')]
  .filter((file) => file.endsWith('.ts'))
  .some((file) =>
    [...readFileSync(file, 'utf8').matchAll(/ from '(\.\S+\.gen\.ts)'/g)].some(
      ([, table]) => !existsSync(join(dirname(file), table!)),
    ),
  );
const drawn = !lacksTables || (await buildArtwork(process.cwd()));
const passed = !runChecks().includes(false);

async function whatIsForgotten(): Promise<string[]> {
  const { FORGOTTEN, tabsWithoutIcon } = await import('../art/forgotten.ts');
  const missing = [...FORGOTTEN, ...tabsWithoutIcon(readFileSync('pages/play/index.html', 'utf8'))];
  // The encyclopedia, which knows what can be got, doesn't load while a table names what isn't there.
  return missing.length ? missing : [...(await import('./out-of-reach.ts')).OUT_OF_REACH];
}

async function compareTables(): Promise<boolean> {
  const forgotten = await whatIsForgotten();
  if (forgotten.length) console.log(['\nForgotten', ...forgotten].join('\n'));
  console.log('\nEnglish');
  const { IS_TRANSLATED } = await import('./english.ts');
  return !forgotten.length && IS_TRANSLATED;
}
const complete = await compareTables().catch((error: unknown) => {
  if (passed) throw error;
  console.log('\nTables that have faults may not load: what is forgotten will show once those above are mended.');
  return false;
});
const good = drawn && passed && complete;
console.log(good ? '\nAll is well.' : '\nSomething is wrong, see above.');
process.exitCode = good ? 0 : 1;
