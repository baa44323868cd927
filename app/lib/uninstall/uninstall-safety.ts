/*
 * Deletes the program's caches from fixed places in the application-data folders, and offers the
 * link checks that other modules use before they write. `cleanupClientCaches` goes through the
 * known folders one at a time, and `removeCache` checks place, links and kind before `removeTree`
 * deletes anything. An error in one folder is put in the report, and the others are still cleaned.
 */
import { lstat, mkdir, readdir, rm, rmdir } from 'node:fs/promises';
import { isAbsolute, join, parse, relative, resolve, sep } from 'node:path';
import { nothingMissing } from '../kit/files.ts';

export { removalMacro } from './removal-macro.ts';

/** Folders of a browser profile whose content can be downloaded or created again. */
export const CACHE_DIRS: readonly string[] = [
  'artwork-cache-v1',
  'verified-updates-v1',
  'release-channel-v1',
  'Cache',
  'Code Cache',
  'GPUCache',
  'DawnCache',
  'DawnGraphiteCache',
  'DawnWebGPUCache',
  'Service Worker',
  'CacheStorage',
  'blob_storage',
  'Network/Cache',
];

const PROFILES = ['Vesperun', 'vesperun-pc'];
const GAME_PARTITION = 'Partitions/vesperun-game/';
const UPDATER = 'vesperun-pc-updater';

export interface CleanupReport {
  /**
   * Holds paths relative to the profile, whereas `scope` below includes the profile's name. A
   * folder that didn't exist is in neither list.
   */
  removed: string[];
  failed: { scope: string; error: string }[];
}

/** Whether a path exists. One with a link in it is refused, as it may lead anywhere. */
export async function checkedParents(path: string): Promise<boolean> {
  const absolute = resolve(path);
  const { root } = parse(absolute);
  let current = root;
  // Goes from the root down and includes the last part: for `/a/b` it looks at `/a`, then `/a/b`.
  // The first missing part ends the walk, as nothing can exist below it.
  for (const part of absolute.slice(root.length).split(sep).filter(Boolean)) {
    current = join(current, part);
    // `lstat` describes the link itself, where `stat` would follow it and hide it.
    const found = await lstat(current).catch(nothingMissing);
    if (!found) return false;
    if (found.isSymbolicLink()) throw new Error('Refusing linked/reparse path');
  }
  return true;
}

/** Creates a folder that only this program writes to. */
export async function makeOwnFolder(path: string): Promise<void> {
  // Must come first, since `mkdir` would follow a link among the parents. The result doesn't
  // matter: a missing folder is created next.
  await checkedParents(path);
  await mkdir(path, { recursive: true });
}

export async function cleanupClientCaches(folders: { appData: string; localAppData?: string }): Promise<CleanupReport> {
  const { appData, localAppData } = folders;
  // A relative path would depend on the working directory, so it is refused before anything is
  // deleted.
  if (!isAbsolute(appData) || (localAppData !== undefined && !isAbsolute(localAppData))) {
    throw new Error('Absolute OS application-data paths required');
  }
  const report: CleanupReport = { removed: [], failed: [] };
  const clean = async (boundary: string, target: string, scope: string): Promise<void> => {
    try {
      if (await removeCache(boundary, target)) report.removed.push(target);
    } catch (error) {
      report.failed.push({ scope, error: (error as Error).message });
    }
  };
  for (const profile of PROFILES) {
    // The 13 names are tried in the profile and again in its game partition, which makes 26
    // folders for each profile.
    for (const folder of [...CACHE_DIRS, ...CACHE_DIRS.map((name) => GAME_PARTITION + name)]) {
      await clean(join(appData, profile), folder, `${profile}/${folder}`);
    }
  }
  if (localAppData !== undefined) await clean(localAppData, UPDATER, UPDATER);
  return report;
}

async function removeCache(boundary: string, name: string): Promise<boolean> {
  const target = resolve(boundary, name);
  const inside = relative(resolve(boundary), target);
  // The relative path is empty for the boundary itself, starts with `..` outside it, and is
  // absolute on another Windows drive.
  if (!inside || inside.startsWith('..') || isAbsolute(inside)) {
    throw new Error('Cleanup target outside fixed client scope');
  }
  if (!(await checkedParents(target))) return false;
  if (!(await lstat(target)).isDirectory()) throw new Error('Expected a client cache directory');
  await removeTree(target);
  return true;
}

async function removeTree(folder: string): Promise<void> {
  for (const name of await readdir(folder)) {
    const path = join(folder, name);
    const found = await lstat(path);
    // Stops at the link, but entries deleted before it stay deleted.
    if (found.isSymbolicLink()) throw new Error('Refusing linked cache entry');
    if (found.isDirectory()) await removeTree(path);
    else await rm(path);
  }
  // Removes only an empty folder, so it fails if something was added in the meantime.
  await rmdir(folder);
}
