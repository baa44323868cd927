/** Checks form, lint and types, as `npm test` does before it runs any test. */
import { runChecks } from './checks.ts';
import { buildArtwork } from './site/artwork.ts';

// Also writes the tables of pictures that code imports.
const drawn = await buildArtwork(process.cwd());
if (!drawn || runChecks().includes(false)) process.exitCode = 1;
