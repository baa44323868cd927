import type { AppWindow, View } from '../../runtime/window.ts';
import type { BundledEngine, SeedResult } from '../engine/bundled-engine.ts';
import type { ContentPacks } from '../artwork/content-packs.ts';
import type { Report } from '../kit/events.ts';
import { allowedNavigation, googleAuthReturn } from '../settings/policy.ts';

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

/** The game in the program's window. Opening it again while it is open changes nothing. */
export class Game {
  view: View | undefined;
  /** Result of filling the page's cache for the current document. */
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
      // The page's service worker may reload the page before it has loaded; that isn't an error.
      const aborted = (error as Error).message.includes('ERR_ABORTED');
      if (!aborted || !view.alive || !allowedNavigation(view.url, origin)) {
        await this.recover(view);
        throw error;
      }
    }
    const lost = (): void => void (view.alive && this.recover(view));
    view.onClosed(view.page.failed.listen(lost));
    // The request rules prevent leaving the game's site. If it happens all the same, the game is closed.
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
    // The launcher is visible again and offers to try again.
    this.options.report({ type: 'connection-error' });
  }

  /** Passes the result of a sign-in in the player's browser to the game. Nothing else from outside reaches it. */
  returnGoogle(url: unknown): void {
    const { view } = this;
    const detail = googleAuthReturn(url);
    if (!detail || !view?.alive || !allowedNavigation(view.url, this.options.origin)) return;
    const event = `new CustomEvent('vsp-google-auth', { detail: ${JSON.stringify(detail)} })`;
    view.run(`void dispatchEvent(${event})`).catch(() => {});
  }
}
