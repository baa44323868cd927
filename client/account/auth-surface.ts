import { markup } from '../kit/drawing/markup.ts';
import { press } from '../kit/pressing/press.ts';
import { messageOf } from '../core/api.ts';

/** Shows the sign-in screen and hides everything else on the page. */
export interface AuthSurface {
  pending(): void;
  error(error: unknown, retry: () => void): void;
  finish(): void;
}

/** Elements that stay visible: loading screens and announcements. */
const STILL_HEARD = '#loading, .news-column';

const surfaces = new WeakMap<HTMLElement, AuthSurface>();

export function beginAuthSurface(root: HTMLElement): AuthSurface {
  const known = surfaces.get(root);
  if (known) return known;
  const shell = root.parentElement!;
  const owned = new Set<HTMLElement>();

  function holdBack(): void {
    for (const element of shell.children as HTMLCollectionOf<HTMLElement>)
      if (element !== root && !element.matches(STILL_HEARD) && !element.inert) {
        element.inert = true;
        owned.add(element);
      }
  }

  function closeEverythingElse(): void {
    // Leave the black cover of the return to the characters above the sign-in screen.
    for (const dialog of document.querySelectorAll<HTMLDialogElement>('dialog[open]:not(.return-fade)'))
      if (!root.contains(dialog)) dialog.close();
    for (const open of ['touch-landscape-menu-open', 'mobile-menu-open']) {
      shell.classList.remove(open);
      for (const element of shell.querySelectorAll(`.${open}`)) element.classList.remove(open);
    }
    for (const toggle of document.querySelectorAll('.landscape-menu-toggle, .mobile-menu-toggle'))
      toggle.setAttribute('aria-expanded', 'false');
  }

  function show(message: string, retry?: () => void): void {
    root.classList.remove('hidden', 'entry-screen');
    root.classList.add('auth-screen');
    root.tabIndex = -1;
    root.toggleAttribute('aria-busy', false);
    if (!retry) root.setAttribute('aria-busy', 'true');
    root.innerHTML = markup`
      <div class="auth-pending">
        <h1 class="wordmark" translate="no">VESPERUN</h1>
        <p role="${retry ? 'alert' : 'status'}">${message}</p>
        ${retry && markup`<button type="button" class="button" data-auth-retry>ลองอีกครั้ง</button>`}
      </div>`.text;
    if (retry) press(root, '[data-auth-retry]', retry);
    // As the page starts nothing has the focus yet, and taking it would have everything laid out at once.
    if (retry || document.activeElement !== document.body) root.focus({ preventScroll: true });
  }

  holdBack();
  const watcher = new MutationObserver(holdBack);
  watcher.observe(shell, { childList: true });
  closeEverythingElse();

  const surface: AuthSurface = {
    pending: () => show('กำลังตรวจสอบบัญชี…'),
    error: (error, retry) => show(messageOf(error) || 'เชื่อมต่อไม่สำเร็จ กรุณาลองอีกครั้ง', retry),
    finish() {
      watcher.disconnect();
      root.classList.add('hidden');
      root.classList.remove('auth-screen', 'entry-screen');
      root.removeAttribute('aria-busy');
      for (const element of owned) element.inert = false;
      surfaces.delete(root);
    },
  };
  surfaces.set(root, surface);
  return surface;
}
