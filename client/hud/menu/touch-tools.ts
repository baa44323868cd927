/*
 * Adds two buttons for touch screens and keeps their spoken state in step with the page. The
 * full-screen button reads its state from the document, while the menu's state is a class on the
 * shell that both the button and `closeTouchMenu` change.
 */
import { translate } from '../../language/i18n.ts';

/** The full-screen button, and the button that unfolds the tabs where the top bar has no room for them. */

const CORNERS = `<svg viewBox="0 0 24 24" width="20" height="20" aria-hidden="true"><path d="M4 9V4h5M15 4h5v5M20 15v5h-5M9 20H4v-5"
  fill="none" stroke="currentColor" stroke-width="2.2"/></svg>`;

export function mountFullscreen(tools: HTMLElement, before: HTMLElement): void {
  const button = document.createElement('button');
  button.type = 'button';
  button.className = 'touch-fullscreen icon-button';
  button.innerHTML = CORNERS;
  // `before` must be a direct child of `tools`, or the insertion throws.
  tools.insertBefore(button, before);

  // Full screen can also be left with a key, without this button, so the label follows the
  // browser's event and not the click.
  const show = (): void => {
    const full = !!document.fullscreenElement;
    button.setAttribute('aria-label', full ? 'ออกจากเต็มจอ' : 'เปิดเต็มจอ');
    button.setAttribute('aria-pressed', String(full));
  };
  button.addEventListener('click', async () => {
    // Where the browser lacks the property it is undefined, which ends here too, before a missing
    // method could be called.
    if (!document.fullscreenEnabled) return alert(translate('เบราว์เซอร์นี้ไม่รองรับเต็มจอ'));
    try {
      // Both calls return promises; awaiting them brings a refusal into the catch below.
      await (document.fullscreenElement ? document.exitFullscreen() : document.documentElement.requestFullscreen());
    } catch {
      alert(translate('เปิดเต็มจอไม่ได้ในเบราว์เซอร์นี้'));
    }
  });
  document.addEventListener('fullscreenchange', show);
  show();
}

/** Flips the shell's `touch-menu`; the styles show this button only where no other one opens the menu. */
export function mountTouchMenu(shell: HTMLElement, nav: HTMLElement, topbar: HTMLElement): void {
  const tools = document.createElement('div');
  tools.className = 'touch-tools';
  const toggle = document.createElement('button');
  toggle.type = 'button';
  toggle.className = 'touch-menu-toggle button-quiet';
  toggle.textContent = 'เมนู';
  toggle.setAttribute('aria-expanded', 'false');
  tools.append(toggle);
  topbar.querySelector('.topbar-brand')!.after(tools);
  toggle.addEventListener('click', () =>
    toggle.setAttribute('aria-expanded', String(shell.classList.toggle('touch-menu'))),
  );
  nav.addEventListener('click', ({ target }) => {
    // Picking a tab folds the menu away; clicks between the tabs leave it open.
    if ((target as Element).closest('button, a')) closeTouchMenu(shell);
  });
}

/**
 * Also works when the menu is already closed or its button does not exist, so other layouts can
 * call it without checking.
 */
export function closeTouchMenu(shell: HTMLElement): void {
  shell.classList.remove('touch-menu');
  shell.querySelector('.touch-menu-toggle')?.setAttribute('aria-expanded', 'false');
}
