import { lstat, rename, rm, writeFile, type FileHandle } from 'node:fs/promises';

/** The size of a plain file, or nothing when there is none. Whatever else lies there, a link above all, is refused. */
export async function plainSize(path: string, refusal: string): Promise<number | undefined> {
  const found = await lstat(path).catch(nothingMissing);
  if (found && !found.isFile()) throw new Error(refusal);
  return found?.size;
}

/** Replaces a file in one step. The draft is always a new file, so that no link left in its place is followed. */
export async function replaceFile(path: string, bytes: Uint8Array | string): Promise<void> {
  const draft = `${path}.part`;
  await rm(draft, { force: true });
  try {
    await writeFile(draft, bytes, { flag: 'wx' });
    await rename(draft, path);
  } catch (error) {
    // Half a file would only keep a full disk full.
    await rm(draft, { force: true }).catch(() => {});
    throw error;
  }
}

export async function writeAll(file: FileHandle, bytes: Uint8Array, refusal: string): Promise<void> {
  for (let at = 0; at < bytes.length;) {
    const { bytesWritten } = await file.write(bytes, at);
    if (!bytesWritten) throw new Error(refusal);
    at += bytesWritten;
  }
}

/** For status reads: a missing file is an answer, every other failure stays one. */
export function nothingMissing(error: NodeJS.ErrnoException): undefined {
  if (error.code !== 'ENOENT' && error.code !== 'ENOTDIR') throw error;
}
