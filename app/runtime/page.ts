import type { BrowserEvent, BrowserPipe } from './pipe.ts';
import { Signal } from './signal.ts';

export interface PageMessage {
  text: string;
  /** Where it comes from: the page's own scripts in its outermost frame, or anything else. */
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

/** A page of the browser: where it is, what happens to it, and scripts run in it. */
export class Page {
  url = '';
  closed = false;
  /** Its process has ended. It answers nothing until it is given another document. */
  crashed = false;
  /** Each speaks of the outermost frame only. This one names the document that has come. */
  readonly navigated = new Signal<string>();
  readonly ready = new Signal();
  readonly loaded = new Signal();
  /** A document that didn't come, or a process that ended. */
  readonly failed = new Signal<string>();
  readonly gone = new Signal();
  readonly errors = new Signal<string>();
  readonly opening = new Signal<string>();
  /** What the page loads, for those who have it watched. */
  readonly network = new Signal<BrowserEvent>();
  /** Messages by the channel that they came in on. */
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

  /** The value of a script, which may be a promise. */
  run<T>(script: string): Promise<T> {
    return this.evaluate(script);
  }

  /** The same, out of reach of the page's own scripts and of its worker. */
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

  /** Completes when the page has loaded, or whatever it went on to by itself. */
  async load(url: string): Promise<void> {
    // The document before may still be loading or failing, so each that comes is given an end of its own.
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

  /** Leaves no way back to earlier documents. A page that is just reloading refuses, and is none the worse. */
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
