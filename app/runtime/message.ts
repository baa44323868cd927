import { spawn } from 'node:child_process';
import { writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { runScript } from './windows.ts';

/** By then a dialog that can't be shown has ended. */
const SHOWN_MS = 1000;

/** Says something where the program has no window: in one that outlives it. The folder holds the program's own scripts. */
export async function showMessage(text: string, scripts: string): Promise<void> {
  if (process.platform === 'win32') return runScript(join(scripts, 'message.js'), encodeURIComponent(text));
  if (await shows('zenity', '--warning', '--no-markup', '--title=Vesperun', `--text=${text}`)) return;
  if (await shows('kdialog', '--title', 'Vesperun', '--sorry', text)) return;
  // Every desktop shows a text, in one program or another.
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
