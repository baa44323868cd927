import { lstat, mkdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { nothingMissing, replaceFile } from '../kit/files.ts';
import { checkedParents } from '../uninstall/uninstall-safety.ts';

interface WorkerPolicy {
  session: { removeWorkers(origin: string): Promise<void> };
  origin: string;
  userData: string;
}

/** Removes service workers registered under an earlier version of the program, once for each profile and site. */
export async function ensureWorkerPolicy({ session, origin, userData }: WorkerPolicy): Promise<{ changed: boolean }> {
  await mkdir(userData, { recursive: true });
  if (!(await checkedParents(userData))) throw new Error('Unsafe client profile');
  const marker = join(userData, 'worker-native-image-policy-v1.json');
  await refuseLink(marker, 'Linked worker marker');
  const known = await readFile(marker, 'utf8')
    .then((text) => JSON.parse(text) as { schema: number; origin: string } | null)
    .catch(() => undefined);
  if (known?.schema === 1 && known.origin === origin) return { changed: false };
  await session.removeWorkers(origin);
  await refuseLink(`${marker}.part`, 'Linked worker temporary');
  await replaceFile(marker, JSON.stringify({ schema: 1, origin }));
  return { changed: true };
}

async function refuseLink(path: string, refusal: string): Promise<void> {
  if ((await lstat(path).catch(nothingMissing))?.isSymbolicLink()) throw new Error(refusal);
}
