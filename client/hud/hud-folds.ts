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
      requestAnimationFrame(place);
    },
  });
  function place(): void {
    const { right, top } = card.getBoundingClientRect();
    const frame = shell.getBoundingClientRect();
    toggle.style.top = `${top - frame.top + 2}px`;
    toggle.style.right = `${frame.right - right + 2}px`;
  }
  new ResizeObserver(place).observe(card);
  window.addEventListener('resize', place);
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

/** A first visit on a small screen begins with the chat folded; afterwards the player's own choice counts. */
function foldChatAtFirst(chat: HTMLElement): void {
  if (readPreference('chat-open') !== undefined) return;
  const small = [compactScreen(), lowScreen()];
  const fold = (): boolean => {
    const toggle = chat.querySelector<HTMLElement>('.chat-toggle');
    if (toggle && small.some(({ matches }) => matches) && toggle.getAttribute('aria-expanded') === 'true')
      toggle.click();
    return !!toggle;
  };
  if (!fold()) {
    const waiting = new MutationObserver(() => fold() && waiting.disconnect());
    waiting.observe(chat, { childList: true, subtree: true });
  }
  for (const screen of small)
    screen.addEventListener('change', () => readPreference('chat-open') === undefined && fold());
}

export function mountFolds(shell: HTMLElement): void {
  foldPlayerCard(shell, shell.querySelector<HTMLElement>('#player-card')!);
  const map = shell.querySelector<HTMLCanvasElement>('#minimap')!;
  foldMinimap(map, map.closest<HTMLElement>('.minimap-panel')!);
  foldChatAtFirst(shell.querySelector<HTMLElement>('#chat')!);
}

/** Tells the styles how much room the bar, the controls and the news take: texts and fonts change all three. */
export function publishSizes(shell: HTMLElement, topbar: HTMLElement): void {
  const controls = shell.querySelector<HTMLElement>('.combat-controls')!;
  const news = shell.querySelector<HTMLElement>('.news-column')!;
  const publish = (): void => {
    const top = topbar.getBoundingClientRect().bottom - shell.getBoundingClientRect().top;
    const { width, height } = controls.getBoundingClientRect();
    const newsHeight = news.getBoundingClientRect().height;
    shell.style.setProperty('--mobile-hud-top', `${Math.ceil(top) + GAP}px`);
    shell.style.setProperty('--combat-hud-width', `${Math.ceil(width)}px`);
    shell.style.setProperty('--combat-hud-height', `${Math.ceil(height)}px`);
    shell.style.setProperty('--news-height', `${Math.ceil(newsHeight)}px`);
  };
  // It measures them at once too, when the page is laid out for the first time.
  const sizes = new ResizeObserver(publish);
  for (const part of [topbar, controls, news]) sizes.observe(part);
}

const WIDGETS = `.game-top-hud, .game-shell > .topbar, .left-column > *, .aim-column > *, .right-column > *,
  .combat-controls button`;

/** Tells the world view which of it lies under tiles and cards, so that its words keep clear of them. */
export function watchCovered(shell: HTMLElement, tell: (boxes: DOMRect[]) => void): void {
  const widgets = (): HTMLElement[] => [...shell.querySelectorAll<HTMLElement>(WIDGETS)];
  const measure = (): void =>
    tell(
      widgets()
        .map((widget) => widget.getBoundingClientRect())
        .filter(({ width }) => width),
    );
  const sizes = new ResizeObserver(measure);
  // The middle column grows by what comes into it later.
  for (const part of [shell, shell.querySelector('.aim-column')!, ...widgets()]) sizes.observe(part);
}
