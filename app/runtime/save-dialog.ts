import { execFile } from 'node:child_process';
import { existsSync } from 'node:fs';
import { copyFile, mkdir, rename, rm } from 'node:fs/promises';
import { basename, dirname, extname } from 'node:path';
import { promisify } from 'node:util';

/** Exit code of both dialogs when the player cancels. */
const DISMISSED = 1;

/**
 * Saves a copy of a file where the player wants it. Without a dialog it is saved at the proposed place, and its path is
 * returned, so that the player can be told.
 */
export async function saveAs(file: string, title: string, proposed: string): Promise<string | undefined> {
  const chosen = await askForFile(title, proposed);
  if (chosen === null) return undefined;
  if (!chosen) await mkdir(dirname(proposed), { recursive: true });
  const target = chosen ?? unusedName(proposed);
  // Written under another name first, so that the chosen one never has half a picture.
  const draft = `${target}.${basename(file)}.part`;
  try {
    await copyFile(file, draft);
    await rename(draft, target);
  } finally {
    await rm(draft, { force: true });
  }
  return chosen ? undefined : target;
}

/** The chosen path; null if the player cancelled, undefined if there is no dialog. */
async function askForFile(title: string, proposed: string): Promise<string | null | undefined> {
  const dialogs: [string, string[]][] = [
    ['zenity', ['--file-selection', '--save', '--confirm-overwrite', `--title=${title}`, `--filename=${proposed}`]],
    ['kdialog', ['--title', title, '--getsavefilename', proposed]],
  ];
  for (const [program, args] of dialogs) {
    try {
      return (await answerOf(program, args)) || null;
    } catch (error) {
      // Only cancelling gives the file up, not a dialog that is missing or crashes.
      if ((error as { code?: unknown }).code === DISMISSED) return null;
    }
  }
  return undefined;
}

/** Closes the dialog with the program: later it could not save anything. */
async function answerOf(program: string, args: readonly string[]): Promise<string> {
  const dialog = promisify(execFile)(program, args);
  const close = (): void => void dialog.child.kill();
  process.once('exit', close);
  try {
    return (await dialog).stdout.trim();
  } finally {
    process.off('exit', close);
  }
}

function unusedName(proposed: string): string {
  const extension = extname(proposed);
  const stem = proposed.slice(0, proposed.length - extension.length);
  let name = proposed;
  for (let count = 2; existsSync(name); count += 1) name = `${stem}-${count}${extension}`;
  return name;
}
