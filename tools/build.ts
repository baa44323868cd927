/**
 * Builds the site into build/site: first the art, as code imports tables that it writes, then pages, scripts, styles
 * and the desktop program. `--without-windows` leaves out its installer for Windows, which takes a minute and needs
 * further programs.
 */
import { buildArtwork } from './site/artwork.ts';
import { publishDesktop } from './site/desktop.ts';
import { englishProblems } from './site/english.ts';
import { noteProgram } from './site/program-identity.ts';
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
await noteProgram('build/desktop', site.folder);
console.log(`Built build/site in ${((Date.now() - began) / 1000).toFixed(1)} s.`);
if (!good) console.log('Some scripts could not be built; see above.');
if (!drawn || !good) process.exitCode = 1;
