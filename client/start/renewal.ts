import { words } from './gate-words.ts';
import { addStyles } from './start-box.ts';

const LATER_MS = 10_000;

let listening = false;

/** Asks the player to reload when the worker reports that files of this release no longer exist. */
export function tellOfRenewal(sheet: string): void {
  if (listening) return;
  listening = true;
  // When the notice is needed, its style sheet may be gone. It comes now, but not in the way of the start.
  setTimeout(() => addStyles(sheet), LATER_MS);
  navigator.serviceWorker.addEventListener('message', ({ data }: MessageEvent<{ type?: string } | null>) => {
    const page = document.documentElement;
    if (data?.type !== 'renewed' || page.dataset.gameRenewed) return;
    page.dataset.gameRenewed = '1';
    page.append(notice());
  });
}

function notice(): HTMLElement {
  const box = document.createElement('div');
  box.className = 'game-renewed';
  box.setAttribute('role', 'alert');
  const text = document.createElement('p');
  text.textContent = words('เกมอัปเดตแล้ว โหลดเกมใหม่เพื่อเล่นต่อ');
  const reload = document.createElement('button');
  reload.type = 'button';
  reload.className = 'button';
  reload.textContent = words('โหลดเกมใหม่');
  reload.addEventListener('click', () => location.reload());
  box.append(text, reload);
  return box;
}
