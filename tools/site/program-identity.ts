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

/** What an installer is made anew for: the program, and the picture of the game with which it checks itself. */
export async function installerIdentity(folder: string): Promise<string> {
  const { artProbe } = JSON.parse(await readFile(join(folder, 'release.json'), 'utf8')) as { artProbe?: object };
  return [await programIdentity(folder), JSON.stringify(artProbe)].join();
}

interface ProgramRecord {
  version: string;
  identity: string;
  /** Where the program plays. */
  origin?: string;
}

const RECORD = 'pc/program.json';

const readRecord = (site: string): ProgramRecord | undefined =>
  existsSync(join(site, RECORD)) ? (JSON.parse(readFileSync(join(site, RECORD), 'utf8')) as ProgramRecord) : undefined;

/** Notes in a built site which program belongs to it. */
export async function noteProgram(program: string, site: string): Promise<void> {
  const read = <T>(file: string): T => JSON.parse(readFileSync(join(program, file), 'utf8')) as T;
  const { version } = read<{ version: string }>('package.json');
  const { origin } = read<{ origin: string }>('release.json');
  const record: ProgramRecord = { version, identity: await programIdentity(program), origin };
  await replaceFile(join(site, RECORD), JSON.stringify(record));
}

/** Warns if the program still plays at the address for trying it at home, where players have no game. */
export function checkOrigin(site: string): void {
  const { origin } = readRecord(site) ?? {};
  if (!origin || origin.startsWith('https:')) return;
  console.log(
    `The desktop program that players are offered looks for the game at ${origin}, where they won't find it: write ` +
      'your HTTPS address as "origin" into app/release.json, then build and publish again.',
  );
}

/** Warns if players have another program of the same version: they would never get the one of this site. */
export async function checkVersion(site: string, published: string): Promise<void> {
  const [made, known] = [readRecord(site), readRecord(published)];
  if (!made || made.version !== known?.version || made.identity === known.identity) return;
  console.log(
    `Players have another desktop program of the version ${known.version}, and get this one only under a new version: ` +
      'raise it in app/package.json, then build and publish again.',
  );
  // What players have stays on record, so that this is said again until it is mended.
  await replaceFile(join(site, RECORD), JSON.stringify({ ...made, identity: known.identity }));
}
