import { divertWindowCalls, installControls, type ControlMessage, type ControlOptions, type Menu } from './controls.ts';
import type { Page } from './page.ts';
import type { BrowserPipe } from './pipe.ts';
import { Signal } from './signal.ts';

export interface Size {
  width: number;
  height: number;
}

interface Place extends Size {
  left: number;
  top: number;
}

export interface WindowOptions {
  /** Address of the program's own page, the launcher. */
  home: string;
  size: Size;
  smallest: Size;
  menus: readonly Menu[];
  /** Script that runs before the home page's own ones; it takes `vesperunPort` and removes it. */
  bridge: string;
  development: boolean;
}

export interface HomeMessage {
  text: string;
  mainFrame: boolean;
  url: string;
}

const CONTROLS = 'vesperunControls';
const PORT = 'vesperunPort';
const NOTICE_MS = 10_000;
/** Height that some desktops add to a window for its title bar. */
const TITLE_BAR = 40;
const FREE_SCREEN =
  '({ left: screen.availLeft, top: screen.availTop, width: screen.availWidth, height: screen.availHeight })';
const EDIT_KEYS = { undo: 'Z', redo: 'Y', cut: 'X', copy: 'C', paste: 'V', selectAll: 'A' } as const;

/**
 * The program's window. It shows either the home page or a view such as the game, so that one window is enough on every
 * system.
 */
export class AppWindow {
  view: View | undefined;
  readonly page: Page;
  readonly closed: Page['gone'];
  readonly messages = new Signal<HomeMessage>();
  /** Addresses that a page wanted to open in a new window. */
  readonly opening: Page['opening'];
  private readonly pipe: BrowserPipe;
  private readonly options: WindowOptions;
  private bridgeScript: string | undefined;

  constructor(pipe: BrowserPipe, page: Page, options: WindowOptions) {
    this.pipe = pipe;
    this.page = page;
    this.options = options;
    this.closed = page.gone;
    this.opening = page.opening;
    page.messages.listen(({ channel, ...message }) => {
      if (channel === CONTROLS) this.obey(JSON.parse(message.text) as ControlMessage);
      else if (!this.view) this.messages.emit({ ...message, url: page.url });
    });
  }

  async prepare(): Promise<void> {
    const { menus, smallest, development, size } = this.options;
    const shown: ControlOptions = {
      smallest,
      noticeMs: NOTICE_MS,
      development,
      menus: menus.map(({ label, items }) => ({
        label,
        items: items.map((item) => item && { label: item.label, shortcut: item.shortcut }),
      })),
    };
    await this.page.send('Runtime.addBinding', { name: CONTROLS, executionContextName: CONTROLS });
    await this.page.send('Page.addScriptToEvaluateOnNewDocument', {
      source: `(${installControls})(${JSON.stringify(shown)})`,
      worldName: CONTROLS,
    });
    await this.page.send('Page.addScriptToEvaluateOnNewDocument', { source: `(${divertWindowCalls})()` });
    await this.place(size);
  }

  /** Shows the home page with its connection to the program. */
  async goHome(): Promise<void> {
    if (this.page.crashed) await this.page.load('about:blank');
    if (!this.bridgeScript) {
      await this.page.send('Runtime.addBinding', { name: PORT });
      const script = { source: this.options.bridge, runImmediately: false };
      const { identifier } = await this.page.send<{ identifier: string }>(
        'Page.addScriptToEvaluateOnNewDocument',
        script,
      );
      this.bridgeScript = identifier;
    }
    await this.page.load(this.options.home);
    await this.page.forgetHistory();
  }

  /** Sends a message to the home page; while a view is open it is dropped. */
  tell(channel: string, detail: unknown): void {
    if (!this.view) this.dispatch(channel, detail);
  }

  /** Shows a message to the player, whatever page is open. */
  notify(text: string): void {
    this.dispatch('vesperun:notice', text);
  }

  private dispatch(name: string, detail: unknown): void {
    if (this.page.closed) return;
    const script = `dispatchEvent(new CustomEvent(${JSON.stringify(name)}, { detail: ${JSON.stringify(detail)} }))`;
    this.page.run(script).catch(() => {});
  }

  /** Replaces the home page by a view, which appears with its `load`. */
  async openView(): Promise<View> {
    this.view = new View(this, this.page);
    // The next page must not have access to the program.
    await this.page.send('Runtime.removeBinding', { name: PORT });
    await this.page.send('Page.removeScriptToEvaluateOnNewDocument', { identifier: this.bridgeScript });
    this.bridgeScript = undefined;
    return this.view;
  }

  async closeView(view: View): Promise<void> {
    if (this.view !== view) return;
    this.view = undefined;
    try {
      if (!this.page.closed) await this.goHome();
    } finally {
      view.gone.emit();
    }
  }

  async focus(): Promise<void> {
    const { windowId, bounds } = await this.bounds();
    if (bounds.windowState === 'minimized') {
      await this.pipe.send('Browser.setWindowBounds', { windowId, bounds: { windowState: 'normal' } });
    }
    await this.page.send('Page.bringToFront');
  }

  async toggleFullScreen(): Promise<void> {
    const { windowId, bounds } = await this.bounds();
    const windowState = bounds.windowState === 'fullscreen' ? 'normal' : 'fullscreen';
    await this.pipe.send('Browser.setWindowBounds', { windowId, bounds: { windowState } });
  }

  async setContentSize(size: Size): Promise<void> {
    const { windowId } = await this.bounds();
    await this.pipe.send('Browser.setContentsSize', { windowId, ...size });
  }

  /** Sets the window's size, limited by the free space on the screen. */
  private async place(size: Size): Promise<void> {
    const { bounds } = await this.bounds();
    // A maximised window stays as the player left it.
    if (bounds.windowState !== 'normal') return;
    const look = (): Promise<Place> => this.page.run(FREE_SCREEN);
    // The first attempt may fail while the page still loads its first document.
    const free = await look().catch(look);
    const { smallest } = this.options;
    const width = Math.max(smallest.width, Math.min(size.width, free.width));
    const height = Math.max(smallest.height, Math.min(size.height, free.height - TITLE_BAR));
    const left = Math.max(free.left, Math.min(bounds.left, free.left + free.width - width));
    const top = Math.max(free.top, Math.min(bounds.top, free.top + free.height - height));
    await this.setBounds({ left, top, width, height });
  }

  private async setBounds(bounds: Size | Place): Promise<void> {
    const { windowId } = await this.bounds();
    await this.pipe.send('Browser.setWindowBounds', { windowId, bounds });
  }

  private bounds(): Promise<{ windowId: number; bounds: Place & { windowState: string } }> {
    return this.pipe.send('Browser.getWindowForTarget', { targetId: this.page.id });
  }

  private obey(message: ControlMessage): void {
    const { menus, smallest } = this.options;
    const ignore = (): void => {};
    if (message.type === 'fullscreen') this.toggleFullScreen().catch(ignore);
    else if (message.type === 'open') this.opening.emit(message.url);
    else if (message.type === 'close') this.view?.close().catch(ignore);
    else if (message.type === 'small') this.grow(smallest).catch(ignore);
    else {
      const item = menus[message.menu]?.items[message.item];
      if (item?.edit) this.edit(item.edit).catch(ignore);
      else item?.run?.();
    }
  }

  private async grow({ width, height }: Size): Promise<void> {
    const { bounds } = await this.bounds();
    await this.setBounds({ width: Math.max(bounds.width, width), height: Math.max(bounds.height, height) });
  }

  private async edit(command: keyof typeof EDIT_KEYS): Promise<void> {
    const letter = EDIT_KEYS[command];
    const key = { key: letter.toLowerCase(), code: `Key${letter}`, modifiers: 2 };
    await this.page.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', ...key, commands: [command] });
    await this.page.send('Input.dispatchKeyEvent', { type: 'keyUp', ...key });
  }
}

/** A page of the game in the program's window. */
export class View {
  readonly gone = new Signal();
  readonly page: Page;
  private readonly window: AppWindow;

  constructor(window: AppWindow, page: Page) {
    this.window = window;
    this.page = page;
  }

  get alive(): boolean {
    return this.window.view === this && !this.page.closed;
  }

  get url(): string {
    return this.alive ? this.page.url : '';
  }

  async load(url: string): Promise<void> {
    await this.page.load(url);
    await this.page.forgetHistory();
  }

  run<T>(script: string): Promise<T> {
    return this.page.run(script);
  }

  onNavigated(listener: () => void): () => void {
    return this.page.navigated.listen(listener);
  }

  onClosed(listener: () => void): () => void {
    return this.gone.listen(listener);
  }

  close(): Promise<void> {
    return this.window.closeView(this);
  }
}
