/** A line of the menu, with either an action or an editing command of the browser. */
export interface MenuItem {
  label: string;
  shortcut?: string;
  run?: () => void;
  edit?: 'undo' | 'redo' | 'cut' | 'copy' | 'paste' | 'selectAll';
}

/** `null` is a line between items. */
export interface Menu {
  label: string;
  items: readonly (MenuItem | null)[];
}

export interface ControlOptions {
  menus: readonly { label: string; items: readonly ({ label: string; shortcut?: string } | null)[] }[];
  smallest: { width: number; height: number };
  noticeMs: number;
  /** Whether keys for developers keep working. */
  development: boolean;
}

declare global {
  interface Window {
    /** Sends a message to the program, which adds this function to every page of its window. */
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
 * Turns a plain browser window into a program's window: full screen with F11, a menu with Alt, and no keys or context
 * menu of the browser. It runs in every page, isolated from the page's own scripts, and therefore can't use anything
 * outside itself.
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
    // Alt with another key belongs to the system: Alt and Shift switch the language. A held key repeats its event.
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

  /** Shows an element over the page, isolated from the page's styles. */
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

  /** Shows a message for a while. */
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
          // Editing commands need the focus back in the field.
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

  /** Reports a link for a new window to the program instead of opening it. */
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
   * The program can check only requests for documents. Other addresses would start a program of the system or leave an
   * empty window, so pages may not open them; downloads are allowed.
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

  /** A page that was enlarged would stay so: the keys that bring it back are blocked, too. */
  function onWheel(event: WheelEvent): void {
    if (event.ctrlKey) event.preventDefault();
  }

  addEventListener('keydown', onKey, true);
  addEventListener('keyup', onKeyUp, true);
  for (const other of ['blur', 'pointerdown']) addEventListener(other, () => (altAlone = false), true);
  addEventListener('wheel', onWheel, { capture: true, passive: false });
  addEventListener('click', onClick);
  addEventListener('contextmenu', onContextMenu);
  addEventListener('resize', onResize);
  navigation.addEventListener('navigate', onNavigate);
  addEventListener('vesperun:open', (event) => tell({ type: 'open', url: String((event as CustomEvent).detail) }));
  addEventListener('vesperun:notice', (event) => showNotice(String((event as CustomEvent).detail)));
  addEventListener('vesperun:close', () => tell({ type: 'close' }));
}

/**
 * Reports `open` and `close` of the page's scripts to the program instead. Otherwise `open` would show a window for a
 * moment before it is refused, and `close` would close the launcher, too.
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
