import { execFile } from 'node:child_process';
import { existsSync } from 'node:fs';
import { copyFile, mkdir, rename, rm } from 'node:fs/promises';
import { basename, dirname, extname } from 'node:path';
import { promisify } from 'node:util';

/** How both dialogs end when the player cancels. */
const DISMISSED = 1;

/**
 * Saves a copy of a file where the player says. Without a dialog to ask with, it goes where it was proposed; somebody then
 * has to tell them the name that this gives back.
 */
export async function saveAs(file: string, title: string, proposed: string): Promise<string | undefined> {
  const chosen = await askForFile(title, proposed);
  if (chosen === null) return undefined;
  if (!chosen) await mkdir(dirname(proposed), { recursive: true });
  const target = chosen ?? unusedName(proposed);
  // The name that the player chose never holds half a picture.
  const draft = `${target}.${basename(file)}.part`;
  try {
    await copyFile(file, draft);
    await rename(draft, target);
  } finally {
    await rm(draft, { force: true });
  }
  return chosen ? undefined : target;
}

/** The player's choice: null for none, and nothing where no dialog asks them. */
async function askForFile(title: string, proposed: string): Promise<string | null | undefined> {
  const dialogs: [string, string[]][] = [
    ['zenity', ['--file-selection', '--save', '--confirm-overwrite', `--title=${title}`, `--filename=${proposed}`]],
    ['kdialog', ['--title', title, '--getsavefilename', proposed]],
  ];
  for (const [program, args] of dialogs) {
    try {
      return (await answerOf(program, args)) || null;
    } catch (error) {
      // Only the player's own no gives a file up; a dialog that is missing, can't start or crashes doesn't.
      if ((error as { code?: unknown }).code === DISMISSED) return null;
    }
  }
  return undefined;
}

/** A dialog closes with the program: left behind, it would take an answer and save nothing. */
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
