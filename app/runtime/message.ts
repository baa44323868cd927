import { spawn } from 'node:child_process';
import { writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { runScript } from './windows.ts';

/** A dialog that can't be shown has ended by then. */
const SHOWN_MS = 1000;

/** Shows a message while the program has no window; the message stays when the program ends. */
export async function showMessage(text: string, scripts: string): Promise<void> {
  if (process.platform === 'win32') return runScript(join(scripts, 'message.js'), encodeURIComponent(text));
  if (await shows('zenity', '--warning', '--no-markup', '--title=Vesperun', `--text=${text}`)) return;
  if (await shows('kdialog', '--title', 'Vesperun', '--sorry', text)) return;
  // Without a dialog the message is opened as a text file, which every desktop can show.
  const file = join(tmpdir(), 'Vesperun.txt');
  writeFileSync(file, text);
  await shows('xdg-open', file);
}

function shows(program: string, ...args: string[]): Promise<boolean> {
  return new Promise((resolve) => {
    const child = spawn(program, args, { stdio: 'ignore', detached: true });
    child.once('error', () => resolve(false)).once('exit', (code) => resolve(code === 0));
    child.unref();
    setTimeout(() => resolve(true), SHOWN_MS);
  });
}
