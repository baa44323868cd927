/** Form, lint and types, in seconds: what `npm test` says of them before it runs anything. */
import { runChecks } from './checks.ts';
import { buildArtwork } from './site/artwork.ts';

// The art build also writes the tables of pictures that code imports.
const drawn = await buildArtwork(process.cwd());
if (!drawn || runChecks().includes(false)) process.exitCode = 1;
