import { words } from './gate-words.ts';

export interface StartBox {
  box: HTMLElement;
  status: HTMLElement;
  retry: HTMLButtonElement;
}

/**
 * The layer that covers the page while its code is prepared: the wordmark, what goes on, and another try.
 * It brings its own style sheet, so that it looks right on whatever page needs it.
 */
export function startBox(className: string, sheet: string): StartBox {
  const styles = document.createElement('link');
  styles.rel = 'stylesheet';
  styles.href = sheet;
  document.head.append(styles);
  const box = document.createElement('div');
  box.className = className;
  box.setAttribute('role', 'group');
  box.setAttribute('aria-label', words('เตรียมเกม'));
  const wordmark = document.createElement('strong');
  wordmark.textContent = 'VESPERUN';
  const status = document.createElement('p');
  status.setAttribute('role', 'status');
  status.textContent = words('กำลังตรวจอัปเดต…');
  const retry = document.createElement('button');
  retry.type = 'button';
  retry.textContent = words('ลองอีกครั้ง');
  retry.hidden = true;
  box.append(wordmark, status, retry);
  // Bare words in the corner look like a broken page: they wait for their sheet, or for its failure.
  box.style.visibility = 'hidden';
  for (const settled of ['load', 'error']) styles.addEventListener(settled, () => (box.style.visibility = ''));
  return { box, status, retry };
}
