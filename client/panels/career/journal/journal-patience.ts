/** Postpones drawing while the player presses, scrolls or has a select list open. */
export interface Patience {
  readonly pressing: boolean;
  readonly busy: boolean;
}

/** The click event comes a little after the release and still needs its button. */
const RELEASE_MS = 70;
const SCROLL_MS = 180;

/** A list keeps the focus after a choice, and times run on. Older browsers don't tell whether it is open. */
const hasOpenList = (focused: Element): boolean =>
  focused.matches(CSS.supports('selector(:open)') ? 'select:open' : 'select');

export function createPatience(pressed: readonly HTMLElement[], scrolled: HTMLElement, catchUp: () => void): Patience {
  let pressing = false;
  let scrolling = false;
  let releaseTimer: ReturnType<typeof setTimeout> | undefined;
  let scrollTimer: ReturnType<typeof setTimeout> | undefined;

  function begin({ target }: Event): void {
    if (!pressed.some((area) => area.contains(target as Node))) return;
    pressing = true;
    clearTimeout(releaseTimer);
  }

  function end(): void {
    if (!pressing) return;
    clearTimeout(releaseTimer);
    releaseTimer = setTimeout(() => {
      pressing = false;
      catchUp();
    }, RELEASE_MS);
  }

  function scroll(): void {
    scrolling = true;
    clearTimeout(scrollTimer);
    scrollTimer = setTimeout(() => {
      scrolling = false;
      catchUp();
    }, SCROLL_MS);
  }

  document.addEventListener('pointerdown', begin, true);
  document.addEventListener('pointerup', end, true);
  document.addEventListener('pointercancel', end, true);
  scrolled.addEventListener('scroll', scroll, true);
  scrolled.addEventListener('wheel', scroll, { passive: true });

  return {
    get pressing() {
      return pressing;
    },
    get busy() {
      const focused = document.activeElement;
      return pressing || scrolling || (!!focused && scrolled.contains(focused) && hasOpenList(focused));
    },
  };
}
