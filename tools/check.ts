/**
 * Checks form, lint and types, as `npm test` does before it runs any test, and names things and enemies without the row
 * that draws them. Art is drawn only where code imports a table that the art build has yet to write, as in a new clone.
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

const { FORGOTTEN } = await import('../art/forgotten.ts');
if (FORGOTTEN.length) console.log(['\nForgotten', ...FORGOTTEN].join('\n'));
const good = drawn && passed && !FORGOTTEN.length;
console.log(good ? '\nAll is well.' : '\nSomething is wrong, see above.');
process.exitCode = good ? 0 : 1;
