import { words } from './gate-words.ts';

export interface StartBox {
  box: HTMLElement;
  status: HTMLElement;
  retry: HTMLButtonElement;
}

/** Most checks are done within this time. Until then the page shows its own loading screen. */
const QUICK_MS = 500;
const SHEET_MS = 3000;
/** Where the line broke before the style sheet came, the button must still be seen and pressed. */
const BARE =
  'position: fixed; inset: 0; z-index: 2147483646; display: grid; place-content: center; gap: 16px; background: #0d1322; color: #f3ead9; text-align: center';

export function addStyles(sheet: string): HTMLLinkElement {
  const styles = document.createElement('link');
  styles.rel = 'stylesheet';
  styles.href = sheet;
  document.head.append(styles);
  return styles;
}

/**
 * The screen that covers the page while its code is prepared, with a status and a retry button. It brings its own style
 * sheet, so that it works on any page.
 */
export function startBox(className: string, sheet: string): StartBox {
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
  // Hidden until its style sheet has loaded or failed, as unstyled text looks broken.
  box.style.display = 'none';
  setTimeout(() => {
    if (!box.isConnected) return;
    const styles = addStyles(sheet);
    const bare = (): void => void (box.style.cssText = BARE);
    const late = setTimeout(bare, SHEET_MS);
    styles.addEventListener('error', bare);
    styles.addEventListener('load', () => {
      clearTimeout(late);
      box.style.cssText = '';
    });
  }, QUICK_MS);
  addEventListener('online', () => box.isConnected && !retry.hidden && retry.click());
  return { box, status, retry };
}
