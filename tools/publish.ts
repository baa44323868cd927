/**
 * `npm run publish -- /srv/vesperun` copies the built site into a web server's folder. A second argument names another
 * build, such as a copy of an earlier `build/site`, to go back to it.
 */
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { publishSite } from './site/publish.ts';

const [folder, site = 'build/site'] = process.argv.slice(2);

if (!folder) fail('Name the folder that your web server shows: npm run publish -- /srv/vesperun');
else if (!existsSync(join(site, 'game/channel.json')))
  fail(`There is no release in ${site}; "npm run build" makes one.`);
else {
  try {
    await publishSite(site, folder, 'keys');
    console.log(`${folder} now shows the release of ${site}.`);
  } catch (error) {
    const { code, path, message } = error as NodeJS.ErrnoException;
    if (!path) throw error;
    fail(
      `${folder} doesn't show the release yet: ${code === 'EACCES' ? `this account may not write ${path}` : message}.`,
    );
  }
}

function fail(sentence: string): void {
  console.error(sentence);
  process.exitCode = 1;
}
