import { readPreference, writePreference } from '../kit/local-preferences.ts';

/** Parts of the HUD that the player folds away; each kind of screen remembers its own choice. */

/** A phone, or a window as small as one. */
export const compactScreen = (): MediaQueryList =>
  matchMedia('(max-width: 760px), (max-width: 1100px) and (max-height: 500px)');
/** Low screens, where cards are folded until the player unfolds them. */
const lowScreen = (): MediaQueryList => matchMedia('(max-height: 700px)');
const GAP = 8;

interface Fold {
  toggle: HTMLButtonElement;
  /** Names of the preference on compact and on wide screens. */
  keys: readonly [compact: string, wide: string];
  /** Whether what was stored, if anything, means unfolded. */
  opens(stored: unknown, compact: boolean): boolean;
  labels: readonly [fold: string, unfold: string];
  show(open: boolean): void;
}

function foldButton(className: string): HTMLButtonElement {
  const button = document.createElement('button');
  button.type = 'button';
  button.className = className;
  button.innerHTML = '<span aria-hidden="true">⌄</span>';
  return button;
}

function bindFold({ toggle, keys, opens, labels, show }: Fold): (open: boolean) => void {
  const set = (open: boolean): void => {
    toggle.setAttribute('aria-expanded', String(open));
    toggle.setAttribute('aria-label', labels[open ? 0 : 1]);
    show(open);
  };
  const compact = compactScreen();
  const key = (): string => keys[compact.matches ? 0 : 1];
  const restore = (): void => set(opens(readPreference(key()), compact.matches));
  const choose = (open: boolean): void => {
    set(open);
    writePreference(key(), open);
  };
  toggle.addEventListener('click', () => choose(toggle.getAttribute('aria-expanded') !== 'true'));
  for (const screen of [compact, lowScreen()]) screen.addEventListener('change', restore);
  restore();
  return choose;
}

/** The player card's details. The button lies outside the card, so that the card may scroll. */
function foldPlayerCard(shell: HTMLElement, card: HTMLElement): void {
  const toggle = foldButton('hud-details-toggle');
  shell.append(toggle);
  const choose = bindFold({
    toggle,
    keys: ['hud-expanded', 'hud-expanded-wide'],
    opens: (stored, compact) => (stored === undefined ? !compact && !lowScreen().matches : stored === true),
    labels: ['ย่อสถานะตัวละคร', 'ขยายสถานะตัวละคร'],
    show(open) {
      // Only an open card can have scrolled; asking for it would have the whole page laid out.
      if (!open && card.classList.contains('hud-expanded')) card.scrollTop = 0;
      card.classList.toggle('hud-expanded', open);
    },
  });
  card.addEventListener('keydown', (event) => {
    if (event.key !== 'Escape') return;
    choose(false);
    toggle.focus();
  });
}

function foldMinimap(map: HTMLCanvasElement, panel: HTMLElement): void {
  const toggle = foldButton('minimap-collapse-toggle');
  toggle.setAttribute('aria-controls', map.id);
  panel.querySelector('.panel-eyebrow')!.append(toggle);
  bindFold({
    toggle,
    keys: ['minimap-expanded-compact', 'minimap-expanded-wide'],
    opens: (stored) => (stored === undefined ? !lowScreen().matches : stored !== false),
    labels: ['ย่อแผนที่ย่อ', 'ขยายแผนที่ย่อ'],
    show(open) {
      panel.classList.toggle('minimap-collapsed', !open);
      map.tabIndex = open ? 0 : -1;
    },
  });
  map.addEventListener('keydown', (event) => {
    if (event.key !== 'Enter' && event.key !== ' ') return;
    event.preventDefault();
    map.click();
  });
}

/**
 * Until the player opens or folds the chat, it is open where the screen has room for it and no finger steers from its
 * place. One that they have opened is folded by the skills of a small screen, such as a tablet that shows its keyboard,
 * and comes back afterwards.
 */
function foldChat(chat: HTMLElement): void {
  const small = [compactScreen(), lowScreen()];
  const fingers = matchMedia('(pointer: coarse)');
  const follow = (): boolean => {
    const toggle = chat.querySelector<HTMLElement>('.chat-toggle');
    const isOpen = toggle?.getAttribute('aria-expanded') === 'true';
    const hasRoom = !small.some(({ matches }) => matches);
    const chosen = readPreference('chat-open');
    const opens = chosen === undefined ? hasRoom && !fingers.matches : chosen === true && (hasRoom || isOpen);
    // Nobody's chat shuts while they write.
    if (toggle && opens !== isOpen && !chat.matches(':focus-within')) toggle.click();
    return !!toggle;
  };
  if (!follow()) {
    const waiting = new MutationObserver(() => follow() && waiting.disconnect());
    waiting.observe(chat, { childList: true, subtree: true });
  }
  for (const screen of [...small, fingers]) screen.addEventListener('change', follow);
}

export function mountFolds(shell: HTMLElement): void {
  foldPlayerCard(shell, shell.querySelector<HTMLElement>('#player-card')!);
  const map = shell.querySelector<HTMLCanvasElement>('#minimap')!;
  foldMinimap(map, map.closest<HTMLElement>('.minimap-panel')!);
  foldChat(shell.querySelector<HTMLElement>('#chat')!);
}

const WIDGETS = `.game-top-hud, .game-shell > .topbar, .left-column > *, .aim-column > *, .right-column > *,
  .combat-controls button, .combat-controls .su-focus`;

/**
 * Follows the sizes of the HUD's parts, since texts and fonts change them. The styles learn how much room the bar, the
 * controls and the news take; the world view learns which of it lies under tiles and cards, so that its words keep
 * clear of them; and the player card's button stays at its corner.
 */
export function followSizes(shell: HTMLElement, topbar: HTMLElement, tell: (covered: DOMRect[]) => void): void {
  const part = (selector: string): HTMLElement => shell.querySelector<HTMLElement>(selector)!;
  const [card, toggle, controls, news] = [
    '#player-card',
    '.hud-details-toggle',
    '.combat-controls',
    '.news-column',
  ].map(part) as [HTMLElement, HTMLElement, HTMLElement, HTMLElement];
  const widgets = (): HTMLElement[] => [...shell.querySelectorAll<HTMLElement>(WIDGETS)];
  let known = '';

  function measure(): void {
    // All is read before anything is written, or the page would be laid out again in between.
    const frame = shell.getBoundingClientRect();
    const corner = card.getBoundingClientRect();
    const bar = topbar.getBoundingClientRect();
    const { width, height } = controls.getBoundingClientRect();
    const newsHeight = news.getBoundingClientRect().height;
    const covered = widgets().map((widget) => widget.getBoundingClientRect());
    tell(covered.filter((box) => box.width));

    toggle.style.top = `${corner.top - frame.top + 2}px`;
    toggle.style.right = `${frame.right - corner.right + 2}px`;
    const sizes = {
      '--mobile-hud-top': Math.ceil(bar.bottom - frame.top) + GAP,
      '--combat-hud-width': Math.ceil(width),
      '--combat-hud-height': Math.ceil(height),
      '--news-height': Math.ceil(newsHeight),
    };
    const now = Object.values(sizes).join();
    if (now === known) return;
    known = now;
    for (const [name, size] of Object.entries(sizes)) shell.style.setProperty(name, `${size}px`);
    // Parts may have moved by that.
    requestAnimationFrame(measure);
  }

  // The observer measures at once too, when the page is laid out for the first time.
  const sizes = new ResizeObserver(measure);
  // The middle column grows by what comes into it later.
  for (const part of [shell, topbar, controls, news, shell.querySelector('.aim-column')!, ...widgets()])
    sizes.observe(part);
}
