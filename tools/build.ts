/**
 * Builds the site into build/site: the art first, since code is checked against it, then pages, scripts and styles, and
 * what players install. `--without-windows` leaves out the installer that takes a minute and programs of its own.
 */
import { buildArtwork } from './site/artwork.ts';
import { publishDesktop } from './site/desktop.ts';
import { englishProblems } from './site/english.ts';
import { checkVersion } from './site/program-identity.ts';
import { Site } from './site/site.ts';
import { makeWindowsInstaller } from './site/windows/installer.ts';

for (const problem of englishProblems(process.cwd())) console.log(problem);
const began = Date.now();
const drawn = await buildArtwork(process.cwd());
const site = new Site(process.cwd());
const good = await site.build();
await site.close();
const windows = process.argv.includes('--without-windows') ? undefined : makeWindowsInstaller;
await publishDesktop({ root: process.cwd(), windows });
await checkVersion('build/desktop', site.folder);
console.log(`Built build/site in ${((Date.now() - began) / 1000).toFixed(1)} s.`);
if (!good) console.log('Some scripts could not be built; see above.');
if (!drawn || !good) process.exitCode = 1;
