import { existsSync, readdirSync } from 'node:fs';
import { mkdir, readFile, rename, writeFile } from 'node:fs/promises';
import { dirname, join, relative } from 'node:path';

/** All files below a folder, as sorted paths relative to the project's root. */
export function filesIn(root: string, folder: string): string[] {
  const top = join(root, folder);
  if (!existsSync(top)) return [];
  return readdirSync(top, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => relative(root, join(entry.parentPath, entry.name)))
    .sort();
}

/** Replaces a file in one step, so that nobody reads half of it. An unchanged file isn't touched. */
export async function replaceFile(path: string, bytes: Uint8Array | string): Promise<void> {
  const contents = Buffer.from(bytes as Uint8Array);
  const held = await readFile(path).catch(() => undefined);
  if (held?.equals(contents)) return;
  await mkdir(dirname(path), { recursive: true });
  const draft = `${path}.${process.pid}.tmp`;
  await writeFile(draft, contents);
  await rename(draft, path);
}
