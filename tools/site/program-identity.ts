import { existsSync, readFileSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { transform } from 'esbuild';
import { sha256 } from './channel.ts';
import { filesIn, replaceFile } from './files.ts';

/**
 * Copies of the game's code and list of pictures in the program. They don't count, as players get newer ones from the
 * game itself.
 */
const GAME = ['resources/engine-live-v1/', 'resources/asset-packs.json'];
const GAME_FACTS = { buildDate: '', gameBaseline: '', artProbe: '' };

/** A file without what makes no difference: comments in code, and facts about the game. */
async function asPlayed(file: string, bytes: Buffer): Promise<Uint8Array | string> {
  if (file === 'release.json') return JSON.stringify({ ...JSON.parse(bytes.toString()), ...GAME_FACTS });
  if (!file.endsWith('.js')) return bytes;
  const { code } = await transform(bytes.toString(), { minifyWhitespace: true, legalComments: 'none' });
  return code;
}

/** A digest that is equal for programs without a difference for players. */
export async function programIdentity(folder: string): Promise<string> {
  const files = filesIn(folder, '.').filter((file) => !GAME.some((path) => file.startsWith(path)));
  const digests = files.map(async (file) => {
    const bytes = await readFile(join(folder, file));
    return `${file} ${sha256(await asPlayed(file, bytes))}`;
  });
  return sha256((await Promise.all(digests)).join('\n'));
}

/** Warns if the program has changed but its version hasn't: players with this version would never get the change. */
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
