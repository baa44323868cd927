/*
 * Starts a browser process and drives it through one pipe, from the first answer to the exit.
 * `open` retries until the browser answers; after that, pages are not taken from the results of
 * commands but arrive as attach events. `nextPage` leaves a resolver in `expected`, and `attach`
 * hands it the next page, while a page that nobody expects becomes a stray and is closed. The
 * window, the set of strays and the own requests are shared with the interception of requests,
 * which looks them up anew for each request.
 */
import type { ChildProcess } from 'node:child_process';
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { areProfilesHeld, openBareWindow, startBrowser, type BrowserOptions } from './chromium.ts';
import { ruleDownloads, type DownloadRule } from './downloads.ts';
import { OwnRequests } from './own-requests.ts';
import { Page } from './page.ts';
import { BrowserFailed, BrowserPipe } from './pipe.ts';
import { Signal } from './signal.ts';
import { interceptRequests, type RequestRules } from './requests.ts';
import { AppWindow, type WindowOptions } from './window.ts';

/**
 * Parameters of `Target.attachedToTarget`. The `sessionId` addresses commands to the new target,
 * while its `targetId` names it to the browser as a whole, as for closing it.
 */
interface Attached {
  sessionId: string;
  targetInfo: { targetId: string; type: string };
}

const ANSWER_MS = 45_000;
const WINDOW_MS = 45_000;
const CLOSE_MS = 5000;
/**
 * Tries while the profiles are still held by another browser. With 500 ms between them, seven
 * tries leave an old browser about three seconds to end, plus the time that the starts take.
 */
const START_TRIES = 7;

/** The browser behind the program's window, with its own profile. */
export class Session {
  readonly pipe: BrowserPipe;
  readonly workerMessages = new Signal<object>();
  /**
   * Undefined until `openWindow` has its page. Code that runs earlier, such as `removeWorkers`,
   * has to manage without it.
   */
  window: AppWindow | undefined;
  /** Sends requests through the browser, once the window is open. */
  readonly fetch: typeof fetch;
  private readonly options: BrowserOptions;
  private readonly process: ChildProcess;
  private readonly own: OwnRequests;
  /** Whether the profile is new, so that nothing is stored in it. */
  private readonly newProfile: boolean;
  /**
   * Sessions of service workers, whose console calls are passed on. The type admits undefined only
   * because events of the browser itself have no session; `attach` adds nothing but real ones.
   */
  private readonly workers = new Set<string | undefined>();
  /**
   * Target ids of unexpected pages. They are compared with frame ids, as a page's main frame has
   * the id of its target.
   */
  private readonly strays = new Set<string>();
  /** Receives the next page that opens. */
  private expected: ((page: Page) => void) | undefined;

  private constructor(options: BrowserOptions) {
    this.options = options;
    // Must be looked up before the browser starts, as the browser creates the folder itself.
    this.newProfile = !existsSync(join(options.folder, options.profile));
    this.process = startBrowser(options);
    // A browser that can't start closes its pipe, which is handled there.
    this.process.on('error', () => {});
    this.pipe = new BrowserPipe(this.process);
    // The page is passed as a function because no window exists yet at this point.
    this.own = new OwnRequests(this.pipe, () => this.window?.page);
    this.fetch = this.own.fetch;
    this.pipe.events.listen(({ method, params, sessionId }) => {
      // Only events without a session come from the browser-wide attachment that `open` requests.
      // Failures are dropped, as a target may vanish while it is being set up.
      if (method === 'Target.attachedToTarget' && !sessionId) this.attach(params as Attached).catch(() => {});
      else if (method === 'Runtime.consoleAPICalled' && this.workers.has(sessionId)) this.workerMessages.emit(params);
    });
  }

  static async open(options: BrowserOptions): Promise<Session> {
    const filter = [{ type: 'page' }, ...(options.watchWorkers ? [{ type: 'service_worker' }] : [])];
    // New targets wait until `Runtime.runIfWaitingForDebugger`, so `attach` can prepare them
    // before their first script. With `flatten`, all sessions share the one pipe and are told
    // apart by `sessionId`.
    const attach = { autoAttach: true, waitForDebuggerOnStart: true, flatten: true, filter };
    for (let tries = 1; ; tries += 1) {
      const session = new Session(options);
      let silent = false;
      // Killing the browser makes the pending command fail, which leads to the `catch` below.
      // `silent` then tells a browser that hung from one that ended by itself.
      const impatience = setTimeout(() => (silent = session.process.kill('SIGKILL')), ANSWER_MS);
      try {
        await session.pipe.send('Target.setAutoAttach', attach);
        return session;
      } catch {
        // A browser that hung isn't tried again, as each further try could cost another 45
        // seconds.
        if (silent) throw new BrowserFailed("The browser doesn't answer");
        // After a crash the old browser may need a moment to end, and a new one exits until then.
        if (tries >= (areProfilesHeld(options) ? START_TRIES : 2)) throw new BrowserFailed('The browser ended at once');
        await wait(500);
      } finally {
        clearTimeout(impatience);
      }
    }
  }

  /** Denies all permissions that pages could ask the player for. */
  async denyPermissions(): Promise<void> {
    // The command rejects whatever it isn't told to grant, so an empty list denies everything.
    await this.pipe.send('Browser.grantPermissions', { permissions: [] });
  }

  async ruleDownloads(folder: string, rule: DownloadRule): Promise<void> {
    await ruleDownloads(this.pipe, folder, rule);
  }

  async intercept(rules: RequestRules): Promise<void> {
    const frames = {
      // Both functions read the current state at each call, so the rules can be set before the
      // window opens.
      isWindow: (frame: string) => frame === this.window?.page.id,
      isStray: (frame: string) => this.strays.has(frame),
    };
    await interceptRequests(this.pipe, rules, frames, this.own);
  }

  async countWindows(): Promise<number> {
    // Counts every page target, including minimised pages of `withPage` and strays that aren't
    // closed yet.
    const { targetInfos } = await this.pipe.send<{ targetInfos: { type: string }[] }>('Target.getTargets');
    return targetInfos.filter(({ type }) => type === 'page').length;
  }

  /** Removes an origin's service workers and keeps all its other data. */
  async removeWorkers(origin: string): Promise<void> {
    if (this.newProfile) return;
    const clear = (page: Page): Promise<void> =>
      page.send('Storage.clearDataForOrigin', { origin, storageTypes: 'service_workers' });
    if (this.window) return clear(this.window.page);
    // The browser needs a page for this; a hidden one will do.
    await this.withPage(clear);
  }

  /** Loads an address once in a hidden page, for what it stores. */
  visit(url: string): Promise<void> {
    return this.withPage((page) => page.load(url));
  }

  private async withPage(work: (page: Page) => Promise<void>): Promise<void> {
    const blank = { url: 'about:blank', newWindow: true, windowState: 'minimized' };
    // The page arrives through `attach`, already running and with its domains enabled, so `work`
    // can send commands at once.
    const page = await this.nextPage(() => this.pipe.send('Target.createTarget', blank));
    await work(page);
    await this.pipe.send('Target.closeTarget', { targetId: page.id });
  }

  async openWindow(options: WindowOptions): Promise<AppWindow> {
    const page = await this.nextPage(async () => {
      if (this.options.hidden) await this.pipe.send('Target.createTarget', { url: 'about:blank', newWindow: true });
      else openBareWindow(this.options, options.home);
    });
    // Set before `prepare`, so that requests of this page already count as those of the window.
    this.window = new AppWindow(this.pipe, page, options);
    await this.window.prepare();
    return this.window;
  }

  async close(): Promise<void> {
    // Listens before `Browser.close` is sent, or a quick exit could be missed. A process that has
    // already ended emits no further `exit`, hence the check of both codes.
    const ended = new Promise<void>((resolve) => {
      if (this.process.exitCode !== null || this.process.signalCode !== null) resolve();
      else this.process.once('exit', () => resolve());
    });
    const impatience = setTimeout(() => this.process.kill('SIGKILL'), CLOSE_MS);
    // The browser may close the pipe before it answers, so an error here doesn't matter; the exit
    // decides.
    await this.pipe.send('Browser.close').catch(() => {});
    await ended;
    clearTimeout(impatience);
  }

  /**
   * Resolves with the next page that attaches after `open` is called. Calls must not overlap: a
   * second one would replace the resolver of the first, which could then end only by its timeout.
   */
  private async nextPage(open: () => Promise<unknown>): Promise<Page> {
    let timer: NodeJS.Timeout | undefined;
    const page = new Promise<Page>((resolve, reject) => {
      // Set before `open` runs, as the page may attach before the command that creates it is
      // answered.
      this.expected = resolve;
      timer = setTimeout(() => reject(new BrowserFailed('The browser opened no window')), WINDOW_MS);
    });
    try {
      await open();
      return await page;
    } finally {
      clearTimeout(timer);
    }
  }

  private async attach({ sessionId, targetInfo }: Attached): Promise<void> {
    const { targetId, type } = targetInfo;
    const send = (method: string): Promise<void> => this.pipe.send(method, {}, sessionId);
    if (type === 'service_worker') {
      // Registered before `Runtime.enable`, and that before the worker runs, so that its first
      // console messages aren't lost.
      this.workers.add(sessionId);
      await send('Runtime.enable');
      return send('Runtime.runIfWaitingForDebugger');
    }
    // Taken and cleared without an `await` in between, so that one call of `nextPage` gets one
    // page and a popup that follows is a stray.
    const { expected } = this;
    this.expected = undefined;
    if (!expected) {
      // Marked before it runs, so that its very first document request is already refused.
      this.strays.add(targetId);
      // The page that opened it is blocked until it runs, so it can't be closed earlier.
      await send('Runtime.runIfWaitingForDebugger');
      await this.pipe.send('Target.closeTarget', { targetId });
      return;
    }
    const page = new Page(this.pipe, sessionId, targetId);
    // Enabled while the page is still paused, so that no early event is missed.
    for (const domain of ['Page', 'Runtime', 'Log']) await send(`${domain}.enable`);
    await send('Runtime.runIfWaitingForDebugger');
    expected(page);
  }
}
