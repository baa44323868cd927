import { join } from 'node:path';
import { buildArtwork } from './site/artwork.ts';

/** Draws all pictures and sounds into build/site/assets; with --sheet also an overview picture of each folder. */
const root = process.cwd();
if (!(await buildArtwork(root))) process.exitCode = 1;
else if (process.argv.includes('--sheet')) {
  const { drawSheets } = await import('../art/sheets.ts');
  console.log(`${drawSheets(join(root, 'build/site/assets'), join(root, 'build/sheets'))} sheets lie in build/sheets.`);
}
