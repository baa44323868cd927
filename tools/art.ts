/** Draws all pictures and sounds into build/site/assets. */
import { buildArtwork } from './site/artwork.ts';

if (!(await buildArtwork(process.cwd()))) process.exitCode = 1;
