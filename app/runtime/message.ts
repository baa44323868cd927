import { spawn, type ChildProcess } from 'node:child_process';
import { writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { runScript } from './windows.ts';

/** A dialog that can't be shown has ended by then. */
const SHOWN_MS = 1000;

/** Shows a message while the program has no window; the message stays when the program ends. */
export async function showMessage(text: string, scripts: string): Promise<void> {
  if (await showDialog(text, scripts)) return;
  // Without a dialog the message is opened as a text file, which every desktop can show.
  const file = join(tmpdir(), 'Vesperun.txt');
  writeFileSync(file, text);
  await shows('xdg-open', file);
}

/** Returns the program that shows the dialog, which closes with it; undefined if there is none. */
export async function showDialog(text: string, scripts: string): Promise<ChildProcess | undefined> {
  if (process.platform === 'win32') return runScript(join(scripts, 'message.js'), encodeURIComponent(text));
  return (
    (await shows('zenity', '--warning', '--no-markup', '--title=Vesperun', `--text=${text}`)) ??
    (await shows('kdialog', '--title', 'Vesperun', '--sorry', text))
  );
}

function shows(program: string, ...args: string[]): Promise<ChildProcess | undefined> {
  return new Promise((resolve) => {
    const child = spawn(program, args, { stdio: 'ignore', detached: true });
    child.once('error', () => resolve(undefined)).once('exit', (code) => resolve(code === 0 ? child : undefined));
    child.unref();
    setTimeout(() => resolve(child), SHOWN_MS);
  });
}
