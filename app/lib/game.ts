import type { AppWindow, View } from '../runtime/window.ts';
import type { BundledEngine, SeedResult } from './bundled-engine.ts';
import type { ContentPacks } from './content-packs.ts';
import type { Report } from './events.ts';
import { allowedNavigation, googleAuthReturn } from './policy.ts';

interface GameOptions {
  window: AppWindow;
  origin: string;
  entry: string;
  engine: BundledEngine | undefined;
  packs: Pick<ContentPacks, 'pause'>;
  unattended: boolean;
  prepareClient(): Promise<boolean>;
  report: Report;
}

export type SeedOutcome = SeedResult & { networkFallback?: true };

/** The game in the program's window: opened once, however often it is asked for. */
export class Game {
  view: View | undefined;
  /** How seeding the page's code went, for its last document. */
  seeding: Promise<SeedOutcome> | undefined;
  private readonly options: GameOptions;
  private opening: Promise<void> | undefined;

  constructor(options: GameOptions) {
    this.options = options;
  }

  readonly open = (): Promise<void> => {
    this.opening ??= this.openOnce().finally(() => (this.opening = undefined));
    return this.opening;
  };

  private async openOnce(): Promise<void> {
    const { window, entry, origin, packs, unattended, prepareClient, report } = this.options;
    if (this.view?.alive) {
      if (!unattended) await window.focus();
      return;
    }
    if (!(await prepareClient())) return;
    await packs.pause();
    report({ type: 'launch-progress', message: 'กำลังเตรียมเกม…' });
    const view = await window.openView();
    this.view = view;
    this.watch(view);
    try {
      await view.load(entry);
      report({ type: 'game-opened' });
    } catch (error) {
      // The page's worker may load the page anew before it has loaded once.
      const aborted = (error as Error).message.includes('ERR_ABORTED');
      if (!aborted || !view.alive || !allowedNavigation(view.url, origin)) {
        await this.recover(view);
        throw error;
      }
    }
    const lost = (): void => void (view.alive && this.recover(view));
    view.onClosed(view.page.failed.listen(lost));
    // The rules keep a page at home; one that got away all the same is no game any more.
    view.onClosed(view.onNavigated(() => allowedNavigation(view.url, origin) || lost()));
  }

  private watch(view: View): void {
    const { engine, report } = this.options;
    const stop = view.page.ready.listen(() => {
      const fallback = (): SeedOutcome => ({ seeded: 0, networkFallback: true });
      this.seeding = engine ? engine.seed(view).catch(fallback) : Promise.resolve(fallback());
    });
    view.onClosed(() => {
      stop();
      if (this.view === view) this.view = undefined;
      report({ type: 'game-closed' });
    });
  }

  private async recover(view: View): Promise<void> {
    await view.close().catch(() => {});
    // The launcher is back by now, and says so with a button to try again.
    this.options.report({ type: 'connection-error' });
  }

  /** Hands the game what the player's browser brought back from signing in. Nothing else from outside gets to it. */
  returnGoogle(url: unknown): void {
    const { view } = this;
    const detail = googleAuthReturn(url);
    if (!detail || !view?.alive || !allowedNavigation(view.url, this.options.origin)) return;
    const event = `new CustomEvent('vsp-google-auth', { detail: ${JSON.stringify(detail)} })`;
    view.run(`void dispatchEvent(${event})`).catch(() => {});
  }
}
