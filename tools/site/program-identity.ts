import { existsSync, readFileSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { sha256 } from './channel.ts';
import { filesIn, replaceFile } from './files.ts';

/**
 * What a program brings along of the game: its code, and which pictures it had. Players get what is newer from the game
 * itself, so this makes no other program.
 */
const GAME = ['resources/engine-live-v1/', 'resources/asset-packs.json'];
const GAME_FACTS = { buildDate: '', gameBaseline: '', artProbe: '' };

/** Tells whether two built programs are the same to those who have them. */
export async function programIdentity(folder: string): Promise<string> {
  const files = filesIn(folder, '.').filter((file) => !GAME.some((path) => file.startsWith(path)));
  const digests = files.map(async (file) => {
    const bytes = await readFile(join(folder, file));
    const told = file === 'release.json' ? JSON.stringify({ ...JSON.parse(bytes.toString()), ...GAME_FACTS }) : bytes;
    return `${file} ${sha256(told)}`;
  });
  return sha256((await Promise.all(digests)).join('\n'));
}

/** Says so when a program has changed under a version that players may have: they would never get it. */
export async function checkVersion(folder: string, site: string): Promise<void> {
  const { version } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8')) as { version: string };
  const identity = await programIdentity(folder);
  const file = join(site, 'pc/program.json');
  const known = existsSync(file)
    ? (JSON.parse(readFileSync(file, 'utf8')) as { version: string; identity: string })
    : undefined;
  if (known?.version !== version) await replaceFile(file, JSON.stringify({ version, identity }));
  else if (known.identity !== identity) {
    console.log(
      `The desktop program is no longer the one that was first built as ${version}. Whoever has that gets the change ` +
        'only under a new version: raise it in app/package.json.',
    );
  }
}
