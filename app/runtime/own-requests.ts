import { randomUUID } from 'node:crypto';
import type { Page } from './page.ts';
import type { BrowserPipe } from './pipe.ts';
import type { Paused } from './requests.ts';

interface Asked {
  request: Request;
  waiting: boolean;
  answer(reply: Response): void;
  fail(reason: unknown): void;
  /** Makes the page cancel the request. */
  drop(): void;
  /** Stream for the reply's body, and the browser's handle of it. */
  body?: ReadableStreamDefaultController<Uint8Array>;
  handle?: string;
}

interface Piece {
  data: string;
  base64Encoded: boolean;
  eof: boolean;
}

/** How often a request is repeated if the page changes meanwhile. */
const MOST_PAGES = 5;
const PIECE_BYTES = 256 * 1024;
/** Headers that requests may set; all others are the browser's. */
const CONDITIONS = ['range', 'if-none-match'];
const WITHOUT_BODY = [204, 205, 304];

/**
 * Requests of the program itself. They are sent by the window's page, since the browser knows the system's certificates
 * and proxy, and can ask the player to sign in there. The page's scripts can neither see them nor read the replies.
 */
export class OwnRequests {
  readonly fetch: typeof fetch = (input, init) => this.ask(new Request(input, init));
  private readonly pipe: BrowserPipe;
  private readonly page: () => Page | undefined;
  private readonly asked = new Map<string, Asked>();

  constructor(pipe: BrowserPipe, page: () => Page | undefined) {
    this.pipe = pipe;
    this.page = page;
  }

  private async ask(request: Request, pages = MOST_PAGES): Promise<Response> {
    const { url, method, signal } = request;
    if (method !== 'GET') throw new Error('The program only reads');
    const page = this.page();
    if (!pages || !page || page.closed || page.crashed) throw new Error('There is no page to ask from');
    signal.throwIfAborted();
    // Marks the request in the address' fragment, which isn't sent to servers.
    const mark = `#${randomUUID()}`;
    const [name, address] = [JSON.stringify(mark), JSON.stringify(url + mark)];
    return new Promise((resolve, reject) => {
      const asked: Asked = {
        request,
        waiting: true,
        answer(reply) {
          asked.waiting = false;
          resolve(reply);
        },
        fail(reason) {
          asked.waiting = false;
          reject(reason);
          asked.body?.error(reason);
        },
        drop: () => void page.runApart(`globalThis[${name}]?.abort()`).catch(() => {}),
      };
      const abort = (): void => {
        asked.fail(signal.reason);
        // Without a reply yet, the player may be signing in to a proxy, which cancelling would close.
        if (asked.handle) asked.drop();
      };
      const end = (): void => {
        signal.removeEventListener('abort', abort);
        this.asked.delete(mark);
        asked.fail(new Error('The network gave no answer'));
        if (asked.handle) this.pipe.send('IO.close', { handle: asked.handle }).catch(() => {});
      };
      this.asked.set(mark, asked);
      signal.addEventListener('abort', abort);
      const sent = page.runApart(`{
        const { signal } = (globalThis[${name}] = new AbortController());
        fetch(${address}, { signal, cache: 'no-store', credentials: 'omit' })
          .catch(() => {})
          .finally(() => delete globalThis[${name}]);
      }`);
      // Leaving a page cancels its requests; the next page sends them again.
      sent.catch(() => asked.waiting && resolve(this.ask(request, pages - 1))).finally(end);
    });
  }

  /** Handles a paused request if it is one of the program's; returns whether it is. */
  take(paused: Paused): boolean {
    const asked = this.asked.get(paused.request.urlFragment ?? '');
    if (!asked) return false;
    this.pass(paused, asked).catch((error: unknown) => {
      asked.fail(error);
      asked.drop();
    });
    return true;
  }

  private async pass(paused: Paused, asked: Asked): Promise<void> {
    const { requestId, responseStatusCode: status, responseHeaders = [], responseErrorReason } = paused;
    const { request } = asked;
    request.signal.throwIfAborted();
    if (responseErrorReason) throw new Error(`The network failed: ${responseErrorReason}`);
    if (!status) {
      const headers = Object.entries(paused.request.headers).map(([name, value]) => ({ name, value }));
      for (const name of CONDITIONS) {
        const value = request.headers.get(name);
        if (value) headers.push({ name, value });
      }
      return this.pipe.send('Fetch.continueRequest', { requestId, headers, interceptResponse: true });
    }
    const headers = new Headers(responseHeaders.map(({ name, value }): [string, string] => [name, value]));
    const redirected = status >= 300 && status < 400 && status !== 304;
    if (redirected && request.redirect === 'error') throw new Error('The address leads elsewhere');
    if (redirected || WITHOUT_BODY.includes(status)) {
      asked.answer(new Response(null, { status, headers }));
      return asked.drop();
    }
    const { stream } = await this.pipe.send<{ stream: string }>('Fetch.takeResponseBodyAsStream', { requestId });
    asked.handle = stream;
    asked.answer(new Response(this.read(stream, asked), { status, headers }));
  }

  /** Reads the body from the browser only as fast as it is consumed. */
  private read(handle: string, asked: Asked): ReadableStream<Uint8Array> {
    const pull = async (body: ReadableStreamDefaultController<Uint8Array>): Promise<void> => {
      let piece: Piece;
      do piece = await this.pipe.send<Piece>('IO.read', { handle, size: PIECE_BYTES });
      while (!piece.data && !piece.eof);
      if (piece.data) body.enqueue(Buffer.from(piece.data, piece.base64Encoded ? 'base64' : 'utf8'));
      if (!piece.eof) return;
      body.close();
      asked.drop();
    };
    const start = (body: ReadableStreamDefaultController<Uint8Array>): void => void (asked.body = body);
    return new ReadableStream({ start, pull, cancel: asked.drop }, { highWaterMark: 0 });
  }
}
