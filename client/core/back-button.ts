/**
 * The phone's Back closes what is open on top, as Escape does. Browsers do so by themselves for dialogs, and for whatever
 * a `CloseWatcher` stands for. Without a press only one may be there, so one stands for everything else, and only while
 * no dialog is open: the two would be closed at once.
 */

/** What Escape closes, uppermost first. Whatever lies behind the sign-in screen stays open there, but can't be reached. */
const OPEN = [
  // The form for a new character: Escape leaves it alone.
  '.create-card',
  '.death-overlay:not(.hidden)',
  '.game-shell.aiming',
  '.emoji-picker:not([hidden])',
  '.touch-landscape-menu-open',
  '.ui-more[open]',
  '.channel-menu:not([hidden])',
  '.emote-menu:not([hidden])',
  '.effect-rail-detail:not([hidden])',
  '.survivor-upgrade-layer:not(.hidden)',
  '.friend-popup:not([hidden])',
  '.drawer:not(.hidden)',
  '.party-open .dungeon-party',
  '.chat-open .chat',
].map((selector) => `${selector}:not([inert], [inert] *)`);
const ANY = OPEN.join();

/** The button that leads back from a page inside a panel, which Back presses first. Its words begin with an arrow. */
const wayBack = (panel: Element): HTMLElement | undefined =>
  [...panel.querySelectorAll<HTMLElement>('.button-quiet:enabled')].find(
    (button) => button.textContent!.trim().startsWith('←') && button.checkVisibility(),
  );

export function closeByBack(): void {
  if (!('CloseWatcher' in window)) return;
  const coarse = matchMedia('(pointer: coarse)');
  let watcher: CloseWatcher | undefined;

  function follow(): void {
    const wanted = coarse.matches && !document.querySelector('dialog:modal') && !!document.querySelector(ANY);
    if (wanted === !!watcher) return;
    watcher?.destroy();
    watcher = undefined;
    if (!wanted) return;
    watcher = new CloseWatcher();
    watcher.addEventListener('close', back);
  }

  function back(): void {
    watcher = undefined;
    // Keys belong to a text field that has the focus.
    (document.activeElement as HTMLElement | null)?.blur();
    const key = { key: 'Escape', code: 'Escape', bubbles: true, cancelable: true };
    const uppermost = OPEN.map((selector) => document.querySelector(selector)).find(Boolean);
    // A friend's request leaves Escape to the game, which would close the panel below, too.
    const dismiss = uppermost?.matches('.friend-popup') && uppermost.querySelector<HTMLElement>('[data-dismiss]');
    const instead = dismiss || (uppermost?.matches('.create-card, .drawer') && wayBack(uppermost));
    if (instead) instead.click();
    else uppermost?.dispatchEvent(new KeyboardEvent('keydown', key));
    follow();
  }

  // A keyboard's Escape has been heard by whoever is open, and the browser has nothing left to close.
  window.addEventListener(
    'keydown',
    ({ key, isTrusted }) => {
      if (key !== 'Escape' || !isTrusted) return;
      watcher?.destroy();
      watcher = undefined;
      setTimeout(follow);
    },
    true,
  );
  coarse.addEventListener('change', follow);
  const attributeFilter = ['class', 'open', 'hidden', 'inert'];
  new MutationObserver(follow).observe(document.body, { subtree: true, attributeFilter });
}
