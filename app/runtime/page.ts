import type { BrowserEvent, BrowserPipe } from './pipe.ts';
import { Signal } from './signal.ts';

export interface PageMessage {
  text: string;
  /** Whether it was sent by the page's own scripts in its main frame. */
  mainFrame: boolean;
}

interface Evaluated {
  result: { value?: unknown };
  exceptionDetails?: { text: string; exception?: { description?: string } };
}

interface Navigation {
  loaderId: string;
  errorText?: string;
}

const APART = 'vesperunApart';

/** A page of the browser, with its address, its events, and scripts run in it. */
export class Page {
  url = '';
  closed = false;
  /** Whether its process has crashed. It then answers nothing until another document is loaded. */
  crashed = false;
  /** All these events are about the main frame only. `navigated` has the id of the new document. */
  readonly navigated = new Signal<string>();
  readonly ready = new Signal();
  readonly loaded = new Signal();
  /** A document failed to load, or the page's process crashed. */
  readonly failed = new Signal<string>();
  readonly gone = new Signal();
  readonly errors = new Signal<string>();
  readonly opening = new Signal<string>();
  /** Network events, if they were switched on. */
  readonly network = new Signal<BrowserEvent>();
  /** Messages from the page, with the name of their channel. */
  readonly messages = new Signal<PageMessage & { channel: string }>();
  readonly id: string;
  private readonly pipe: BrowserPipe;
  private readonly session: string;
  private readonly mainContexts = new Set<number>();

  constructor(pipe: BrowserPipe, session: string, target: string) {
    this.pipe = pipe;
    this.session = session;
    this.id = target;
    pipe.events.listen((event) => {
      if (event.sessionId === session) this.receive(event);
      else if (event.method === 'Target.detachedFromTarget' && event.params.sessionId === session) this.end();
    });
    pipe.closed.listen(() => this.end());
  }

  send<T>(method: string, params?: object): Promise<T> {
    return this.pipe.send(method, params, this.session);
  }

  /** Runs a script in the page; returns its value, after awaiting a promise. */
  run<T>(script: string): Promise<T> {
    return this.evaluate(script);
  }

  /** Runs a script isolated from the page's own scripts and its service worker. */
  async runApart<T>(script: string): Promise<T> {
    const world = { frameId: this.id, worldName: APART };
    const { executionContextId } = await this.send<{ executionContextId: number }>('Page.createIsolatedWorld', world);
    return this.evaluate(script, executionContextId);
  }

  private async evaluate<T>(expression: string, contextId?: number): Promise<T> {
    const { result, exceptionDetails: thrown } = await this.send<Evaluated>('Runtime.evaluate', {
      expression,
      contextId,
      awaitPromise: true,
      returnByValue: true,
    });
    if (thrown) throw new Error(thrown.exception?.description ?? thrown.text);
    return result.value as T;
  }

  /** Resolves when the page has loaded, or another one to which it led. */
  async load(url: string): Promise<void> {
    // The previous document may still load or fail, so results are kept for each document.
    const arrived: string[] = [];
    const ends = new Map<string, Error | undefined>();
    let wake = (): void => {};
    const end = (failure?: Error): void => {
      for (const document of arrived.splice(0)) ends.set(document, failure);
      wake();
    };
    const stops = [
      this.navigated.listen((document) => arrived.push(document)),
      this.loaded.listen(() => end()),
      this.failed.listen((reason) => end(new Error(reason))),
      this.gone.listen(() => wake()),
    ];
    try {
      this.crashed = false;
      const { loaderId, errorText } = await this.send<Navigation>('Page.navigate', { url });
      if (errorText) throw new Error(errorText);
      while (!ends.has(loaderId)) {
        if (this.closed || this.crashed) throw new Error('Page closed');
        await new Promise<void>((resolve) => (wake = resolve));
      }
      if (ends.get(loaderId)) throw ends.get(loaderId);
    } finally {
      for (const stop of stops) stop();
    }
  }

  /** Removes the way back to earlier documents. While the page reloads this fails, which doesn't matter. */
  async forgetHistory(): Promise<void> {
    await this.send('Page.resetNavigationHistory').catch(() => {});
  }

  async screenshot(): Promise<Buffer> {
    const { data } = await this.send<{ data: string }>('Page.captureScreenshot', { format: 'png' });
    return Buffer.from(data, 'base64');
  }

  private end(): void {
    if (this.closed) return;
    this.closed = true;
    this.gone.emit();
  }

  private receive(event: BrowserEvent): void {
    const { method, params } = event;
    if (method.startsWith('Network.')) return this.network.emit(event);
    switch (method) {
      case 'Page.frameNavigated':
        if (params.frame.parentId) return;
        this.url = params.frame.url;
        this.navigated.emit(params.frame.loaderId);
        if (params.frame.unreachableUrl) this.failed.emit('Page failed to load');
        return;
      case 'Page.navigatedWithinDocument':
        if (params.frameId === this.id) this.url = params.url;
        return;
      case 'Page.domContentEventFired':
        return this.ready.emit();
      case 'Page.loadEventFired':
        return this.loaded.emit();
      case 'Page.windowOpen':
        return this.opening.emit(params.url);
      case 'Inspector.targetCrashed':
        this.crashed = true;
        return this.failed.emit('Page process ended');
      case 'Runtime.executionContextCreated': {
        const { id, auxData } = params.context;
        if (auxData.isDefault && auxData.frameId === this.id) this.mainContexts.add(id);
        return;
      }
      case 'Runtime.executionContextsCleared':
        return this.mainContexts.clear();
      case 'Runtime.bindingCalled':
        return this.messages.emit({
          channel: params.name,
          text: params.payload,
          mainFrame: this.mainContexts.has(params.executionContextId),
        });
      case 'Runtime.exceptionThrown':
        return this.errors.emit(params.exceptionDetails.exception?.description ?? params.exceptionDetails.text);
      case 'Runtime.consoleAPICalled':
        if (params.type === 'error') this.errors.emit(params.args.map(textOf).join(' '));
        return;
      case 'Log.entryAdded':
        if (params.entry.level === 'error') this.errors.emit(`${params.entry.text} ${params.entry.url ?? ''}`);
    }
  }
}

const textOf = ({ value, description }: { value?: unknown; description?: string }): string =>
  description ?? String(value);
