/*
 * Adds a button that toggles full screen for the whole page and takes its label from the
 * document's state, not from counting presses.
 */
import { translate } from '../language/i18n.ts';

/** The full-screen button, and the bag's place where thumbs play. */

const CORNERS = `<svg viewBox="0 0 24 24" width="20" height="20" aria-hidden="true"><path d="M4 9V4h5M15 4h5v5M20 15v5h-5M9 20H4v-5"
  fill="none" stroke="currentColor" stroke-width="2.2"/></svg>`;

export function mountFullscreen(tools: HTMLElement, before: HTMLElement): void {
  const button = document.createElement('button');
  button.type = 'button';
  button.className = 'touch-fullscreen icon-button';
  button.innerHTML = CORNERS;
  // The element given as before has to be a child of tools, otherwise insertBefore throws.
  tools.insertBefore(button, before);

  const show = (): void => {
    const full = !!document.fullscreenElement;
    button.setAttribute('aria-label', full ? 'ออกจากเต็มจอ' : 'เปิดเต็มจอ');
    button.setAttribute('aria-pressed', String(full));
  };
  button.addEventListener('click', async () => {
    if (!document.fullscreenEnabled) return alert(translate('เบราว์เซอร์นี้ไม่รองรับเต็มจอ'));
    try {
      // Awaited inside the try, as a refusal comes as a rejected promise.
      await (document.fullscreenElement ? document.exitFullscreen() : document.documentElement.requestFullscreen());
    } catch {
      alert(translate('เปิดเต็มจอไม่ได้ในเบราว์เซอร์นี้'));
    }
  });
  // Also covers leaving full screen with the Escape key, where the button gets no click.
  document.addEventListener('fullscreenchange', show);
  show();
}
