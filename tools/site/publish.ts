import { copyFile, mkdir, readdir, readFile, rename, stat, utimes } from 'node:fs/promises';
import { existsSync, readFileSync, type Stats } from 'node:fs';
import { dirname, extname, join } from 'node:path';
import { promisify } from 'node:util';
import { gzip } from 'node:zlib';
import { DAY_MS } from '../../shared/economy/thai-day.ts';
import type { PatchChannel } from '../../client/start/patch-format.ts';
import { digestOf, keepReplaced } from '../../art/kit/output.ts';
import { CHANNEL, channelKey, dropOld, filesOfRelease, readSigned, renewChannel, retire, VALID_MS } from './channel.ts';
import { FEEDS, renewRelease } from './desktop.ts';
import { filesIn, replaceFile } from './files.ts';
import { checkOrigin, checkVersion } from './program-identity.ts';

/** Folders with digests as file names; their files never change. */
const NAMED_BY_DIGEST = ['chunks', 'game/manifests', 'game/objects'];
const PACKED = new Set(['.js', '.css', '.json', '.ttf']);

/** Files are copied before those that refer to them; the channel is last, as players update once it changes. */
const ORDER = [
  /^(chunks|game\/\w+)\/|^assets\/.*(?<!\.json)$/,
  /^(?!.*channel[\w-]*\.json$).*(?<!\.html)$/,
  /\.html$/,
  /./,
];

const LANES = 16;
/** Whoever publishes every week may miss it twice before nobody gets in. */
const SOON_MS = 21 * DAY_MS;

/** Copies a built site into a web server's folder. Replaced files stay a while for players who are in the game. */
export async function publishSite(site: string, folder: string, keys: string): Promise<void> {
  if ([CHANNEL, ...Object.values(FEEDS)].some((channel) => isRefused(join(site, channel), join(folder, channel)))) {
    await renewChannel(site, channelKey(keys), folder);
    await renewRelease(site, keys, folder);
  }
  checkOrigin(site);
  await checkVersion(site, folder);
  await retire(folder, filesOfRelease(site));

  // A folder that was published before has packed copies, which are made anew with their files.
  const isPackedCopy = (file: string): boolean => NAMED_BY_DIGEST.includes(dirname(file)) && extname(file) === '.gz';
  const left = new Set(filesIn(site, '.').filter((file) => !isPackedCopy(file)));
  for (const turn of ORDER) {
    const files = [...left].filter((file) => turn.test(file));
    for (const file of files) left.delete(file);
    const lane = async (): Promise<void> => {
      for (let file = files.pop(); file; file = files.pop()) await lay(site, folder, file);
    };
    await Promise.all(Array.from({ length: LANES }, lane));
  }

  for (const part of NAMED_BY_DIGEST) {
    const live = await readdir(join(site, part));
    await dropOld(
      join(folder, part),
      live.flatMap((name) => [name, `${name}.gz`]),
    );
  }
}

/** Whether players would refuse a channel, for its dates or as no newer than the one that they are shown now. */
function isRefused(channel: string, shown: string): boolean {
  if (!existsSync(channel)) return false;
  const { sequence, expiresAt } = readSigned<PatchChannel>(channel);
  const left = expiresAt - Date.now();
  // What holds longer than a signature can was signed while the clock was ahead.
  if (left < SOON_MS || left > VALID_MS) return true;
  if (!existsSync(shown) || readFileSync(shown).equals(readFileSync(channel))) return false;
  return readSigned<PatchChannel>(shown).sequence >= sequence;
}

async function lay(site: string, folder: string, file: string): Promise<void> {
  const [from, to] = [join(site, file), join(folder, file)];
  const [made, held] = await Promise.all([stat(from), stat(to).catch(() => undefined)]);
  const lasting = NAMED_BY_DIGEST.includes(dirname(file));
  if (held?.size === made.size && (lasting || (await readFile(from)).equals(await readFile(to)))) return;
  // Only files that never change get a packed copy: another one could become outdated and still be served.
  if (lasting && PACKED.has(extname(file))) {
    await replaceFile(`${to}.gz`, await promisify(gzip)(await readFile(from), { level: 9 }));
  }
  if (held && file.startsWith('assets/')) {
    keepReplaced(to, digestOf(await readFile(from)), join(folder, 'game/objects'));
  }
  let { mtime } = made;
  // Browsers ask for what has changed since the second of their copy, and would keep that if an earlier game came back
  // with its own time. The build gets the new time, too, as all servers must agree on it.
  if (held && seconds(made) <= seconds(held)) {
    mtime = new Date(Math.max(Date.now(), held.mtimeMs + 1000));
    await utimes(from, made.atime, mtime);
  }
  await mkdir(dirname(to), { recursive: true });
  const draft = `${to}.${process.pid}.tmp`;
  await copyFile(from, draft);
  await utimes(draft, made.atime, mtime);
  await rename(draft, to);
}

const seconds = ({ mtimeMs }: Stats): number => Math.floor(mtimeMs / 1000);
