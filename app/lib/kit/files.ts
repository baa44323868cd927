import { lstat, rename, rm, writeFile, type FileHandle } from 'node:fs/promises';

/** Size of a file; undefined if there is none. Anything else there, such as a link, is refused. */
export async function plainSize(path: string, refusal: string): Promise<number | undefined> {
  const found = await lstat(path).catch(nothingMissing);
  if (found && !found.isFile()) throw new Error(refusal);
  return found?.size;
}

/** Replaces a file in one step. The new content goes into a new file first, so that a link there is never followed. */
export async function replaceFile(path: string, bytes: Uint8Array | string): Promise<void> {
  const draft = `${path}.part`;
  await rm(draft, { force: true });
  try {
    await writeFile(draft, bytes, { flag: 'wx' });
    await rename(draft, path);
  } catch (error) {
    // An incomplete file would only use up space on a full disk.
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

/** For `catch`: turns "not found" into undefined, and throws every other error again. */
export function nothingMissing(error: NodeJS.ErrnoException): undefined {
  if (error.code !== 'ENOENT' && error.code !== 'ENOTDIR') throw error;
}
