/** A line of the menu: what it says, and either what it does or which of the browser's editing commands it is. */
export interface MenuItem {
  label: string;
  shortcut?: string;
  run?: () => void;
  edit?: 'undo' | 'redo' | 'cut' | 'copy' | 'paste' | 'selectAll';
}

/** Null draws a line between items. */
export interface Menu {
  label: string;
  items: readonly (MenuItem | null)[];
}

export interface ControlOptions {
  menus: readonly { label: string; items: readonly ({ label: string; shortcut?: string } | null)[] }[];
  smallest: { width: number; height: number };
  noticeMs: number;
  /** Leaves the developers' keys alone. */
  development: boolean;
}

declare global {
  interface Window {
    /** The program binds it to every page of its window. */
    vesperunControls(text: string): void;
  }
}

export type ControlMessage =
  | { type: 'fullscreen' }
  | { type: 'open'; url: string }
  | { type: 'close' }
  | { type: 'menu'; menu: number; item: number }
  | { type: 'small' };

/**
 * Gives a bare browser window what a program's window has: full screen on F11, a menu on Alt, no keys and no context
 * menu of a browser. It runs in every page of the window, in a world that the page's own scripts can't reach, and may
 * therefore use nothing from outside itself.
 */
export function installControls({ menus, smallest, noticeMs, development }: ControlOptions): void {
  if (window !== window.top) return;
  const port = window.vesperunControls;
  const tell = (message: ControlMessage): void => port(JSON.stringify(message));
  let bar: HTMLElement | undefined;
  let notice: HTMLElement | undefined;
  let altAlone = false;
  let resized = 0;

  function isBrowserKey({ key, code, altKey, ctrlKey, metaKey, shiftKey }: KeyboardEvent): boolean {
    if (development && (key === 'F12' || key === 'F5' || (ctrlKey && (shiftKey || key === 'r')))) return false;
    if (/^F\d+$/.test(key)) return true;
    if (altKey) return /^(Arrow(Left|Right)|Home|F\d+)$/.test(key);
    return (ctrlKey || metaKey) && (shiftKey || !/^Key[ACVXYZ]$/.test(code)) && key.length === 1;
  }

  function onKey(event: KeyboardEvent): void {
    // With another key it is the system's: Shift and Alt switch the language. A held key only repeats itself.
    if (!event.repeat) altAlone = event.key === 'Alt' && !event.shiftKey && !event.ctrlKey && !event.metaKey;
    if (event.key === 'F11') {
      event.preventDefault();
      event.stopImmediatePropagation();
      if (!event.repeat) tell({ type: 'fullscreen' });
    } else if (event.key === 'Escape' && bar) {
      event.stopImmediatePropagation();
      closeMenu();
    } else if (isBrowserKey(event)) event.preventDefault();
  }

  function onKeyUp({ key }: KeyboardEvent): void {
    if (key !== 'Alt' || !altAlone) return;
    if (bar) closeMenu();
    else openMenu();
  }

  /** Lays something over the page, in styles that the page's own don't touch. */
  function addLayer(content: HTMLElement): HTMLElement {
    const layer = document.createElement('div');
    layer.popover = 'manual';
    layer.style.cssText = 'all:initial;position:fixed;inset:0 auto auto 0;margin:0;border:0;padding:0;background:none';
    const sheet = new CSSStyleSheet();
    sheet.replaceSync(`
      nav, p { margin: 0; padding: 8px; background: #0d1322; color: #f3efe4; border: 1px solid #33406b;
        border-radius: 0 0 12px; font: 15px/1.5 Sarabun, 'Vesperun Sarabun', sans-serif; }
      nav { display: flex; gap: 4px; }
      p { padding: 12px 20px; white-space: pre-line; overflow-wrap: anywhere; }
      section { display: grid; align-content: start; min-width: 190px; }
      h2 { margin: 4px 12px; font-size: 13px; color: #e9ac3f; }
      button { display: flex; justify-content: space-between; padding: 8px 12px; border: 0; border-radius: 8px;
        background: none; color: inherit; font: inherit; text-align: left; }
      button:is(:hover, :focus-visible) { background: #24304f; outline: 0; }
      kbd { font: inherit; color: #8793a3; }
      hr { width: 90%; border: 0; border-top: 1px solid #33406b; }`);
    const root = layer.attachShadow({ mode: 'closed' });
    root.adoptedStyleSheets = [sheet];
    root.append(content);
    document.documentElement.append(layer);
    layer.showPopover();
    return layer;
  }

  /** Says something for a while. */
  function showNotice(text: string): void {
    const line = document.createElement('p');
    line.role = 'status';
    line.textContent = text;
    notice?.remove();
    const shown = (notice = addLayer(line));
    setTimeout(() => shown.remove(), noticeMs);
  }

  function openMenu(): void {
    const before = document.activeElement;
    const nav = document.createElement('nav');
    menus.forEach(({ label, items }, menu) => {
      const section = document.createElement('section');
      const title = document.createElement('h2');
      title.textContent = label;
      section.append(title);
      items.forEach((item, index) => {
        if (!item) return section.append(document.createElement('hr'));
        const button = document.createElement('button');
        const shortcut = document.createElement('kbd');
        shortcut.textContent = item.shortcut ?? '';
        button.append(item.label, shortcut);
        button.addEventListener('click', () => {
          closeMenu();
          // An editing command goes to the field that was being edited.
          if (before instanceof HTMLElement) before.focus();
          tell({ type: 'menu', menu, item: index });
        });
        section.append(button);
      });
      nav.append(section);
    });
    bar = addLayer(nav);
    nav.querySelector('button')?.focus();
  }

  function closeMenu(): void {
    bar?.remove();
    bar = undefined;
  }

  /** A link that would open a window asks for one without opening it first. */
  function onClick(event: MouseEvent): void {
    const path = event.composedPath();
    if (bar && !path.includes(bar)) closeMenu();
    const link = path.find((node) => node instanceof HTMLAnchorElement);
    if (event.defaultPrevented || !link?.href || link.target !== '_blank') return;
    event.preventDefault();
    tell({ type: 'open', url: link.href });
  }

  function onContextMenu(event: MouseEvent): void {
    const field = event.composedPath().some((node) => node instanceof HTMLElement && node.matches('input, textarea'));
    if (!field && !development) event.preventDefault();
  }

  /**
   * Only what asks the network for a document is judged there. Any other address would start a program of the system
   * or leave an empty window, so a page goes to none; files that it saves are no journey.
   */
  function onNavigate(event: NavigateEvent): void {
    if (event.downloadRequest === null && !/^https?:/.test(event.destination.url)) event.preventDefault();
  }

  function onResize(): void {
    clearTimeout(resized);
    resized = window.setTimeout(() => {
      if (outerWidth < smallest.width || outerHeight < smallest.height) tell({ type: 'small' });
    }, 300);
  }

  addEventListener('keydown', onKey, true);
  addEventListener('keyup', onKeyUp, true);
  for (const other of ['blur', 'pointerdown']) addEventListener(other, () => (altAlone = false), true);
  addEventListener('click', onClick);
  addEventListener('contextmenu', onContextMenu);
  addEventListener('resize', onResize);
  navigation.addEventListener('navigate', onNavigate);
  addEventListener('vesperun:open', (event) => tell({ type: 'open', url: String((event as CustomEvent).detail) }));
  addEventListener('vesperun:notice', (event) => showNotice(String((event as CustomEvent).detail)));
  addEventListener('vesperun:close', () => tell({ type: 'close' }));
}

/**
 * Turns a script's wish for a window into a word to the controls. Left to the browser, `open` would flash a window up
 * before it can be refused, and `close` would take the launcher with the game. It runs among the page's own scripts.
 */
export function divertWindowCalls(): void {
  if (window !== window.top) return;
  const openHere = window.open.bind(window);
  window.open = (url = '', target = '') => {
    if (/^_(self|parent|top)$/i.test(target)) return openHere(url, target);
    dispatchEvent(new CustomEvent('vesperun:open', { detail: new URL(url, document.baseURI).href }));
    return null;
  };
  window.close = () => void dispatchEvent(new Event('vesperun:close'));
}
