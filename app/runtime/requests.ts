import type { OwnRequests } from './own-requests.ts';
import type { BrowserPipe } from './pipe.ts';

export interface PageRequest {
  url: string;
  method: string;
  headers: Headers;
  /** A document for the window itself. */
  mainFrame: boolean;
}

export interface PageHeader {
  name: string;
  value: string;
}

export type Verdict = 'proceed' | 'refuse' | { to: string };

export interface RequestRules {
  origin: string;
  /** Paths of the origin whose requests are judged, besides those of all documents. */
  paths: readonly string[];
  /** Paths of the origin whose replies get their headers rewritten, besides those of documents. */
  rewritten: readonly string[];
  judge(request: PageRequest): Verdict;
  headers(headers: PageHeader[]): PageHeader[];
  /** Serves addresses that only this program knows. */
  schemes: ReadonlyMap<string, (request: PageRequest) => Promise<Response>>;
}

/** Tells the frames of a browser apart. */
interface Frames {
  isWindow(frame: string): boolean;
  /** A window that nobody asked for, in the moment before it is closed. */
  isStray(frame: string): boolean;
}

export interface Paused {
  requestId: string;
  resourceType: string;
  frameId: string;
  request: { url: string; urlFragment?: string; method: string; headers: Record<string, string> };
  responseStatusCode?: number;
  responseHeaders?: PageHeader[];
  responseErrorReason?: string;
}

/**
 * Applies the rules to everything that pages and their workers ask for. Replies of the game's interface are never
 * touched: an intercepted event stream would be held back until its end.
 */
export async function interceptRequests(pipe: BrowserPipe, rules: RequestRules, frames: Frames, own: OwnRequests) {
  const { origin } = rules;
  const below = (path: string): string => `${origin}${path}`;
  pipe.events.listen(({ method, params }) => {
    if (method !== 'Fetch.requestPaused' || own.take(params as Paused)) return;
    const { requestId } = params as Paused;
    const fail = (): Promise<void> => pipe.send('Fetch.failRequest', { requestId, errorReason: 'Failed' });
    // A page that has gone meanwhile no longer waits for an answer; any other would wait for ever.
    answer(params as Paused)
      .catch(fail)
      .catch(() => {});
  });
  await pipe.send('Fetch.enable', {
    patterns: [
      { urlPattern: '*', resourceType: 'Document', requestStage: 'Request' },
      { urlPattern: below('/*'), resourceType: 'Document', requestStage: 'Response' },
      ...rules.paths.map((path) => ({ urlPattern: below(path), requestStage: 'Request' })),
      ...rules.rewritten.map((path) => ({ urlPattern: below(path), requestStage: 'Response' })),
    ],
  });

  async function answer(paused: Paused): Promise<void> {
    const { requestId } = paused;
    if (paused.responseErrorReason || isRedirect(paused.responseStatusCode)) return proceed(requestId);
    if (paused.responseStatusCode) return rewrite(paused);

    const { url, method, headers } = paused.request;
    // A page's worker passes the window's own documents on; they keep this header, and lose their type.
    const passedOn = paused.resourceType === 'XHR' && 'Upgrade-Insecure-Requests' in headers;
    const mainFrame = passedOn || (paused.resourceType === 'Document' && frames.isWindow(paused.frameId));
    const request = { url, method, headers: new Headers(headers), mainFrame };
    const verdict = frames.isStray(paused.frameId) ? 'refuse' : rules.judge(request);
    if (verdict === 'proceed') return proceed(requestId);
    // A reply without content leaves the window where it is.
    if (verdict === 'refuse') return pipe.send('Fetch.fulfillRequest', { requestId, responseCode: 204 });
    const serve = rules.schemes.get(new URL(verdict.to).protocol);
    // Pictures of another origin would spoil every canvas that they are drawn on: the reply keeps the asked address.
    if (serve) return fulfill(requestId, await serve({ ...request, url: verdict.to }));
    const responseHeaders = [{ name: 'Location', value: verdict.to }];
    return pipe.send('Fetch.fulfillRequest', { requestId, responseCode: 307, responseHeaders });
  }

  const proceed = (requestId: string): Promise<void> => pipe.send('Fetch.continueRequest', { requestId });

  async function fulfill(requestId: string, response: Response): Promise<void> {
    const body = Buffer.from(await response.arrayBuffer()).toString('base64');
    const responseHeaders = [...response.headers].map(([name, value]) => ({ name, value }));
    await pipe.send('Fetch.fulfillRequest', { requestId, responseCode: response.status, responseHeaders, body });
  }

  async function rewrite({ requestId, responseStatusCode, responseHeaders = [] }: Paused): Promise<void> {
    const { body, base64Encoded } = await pipe.send<{ body: string; base64Encoded: boolean }>('Fetch.getResponseBody', {
      requestId,
    });
    await pipe.send('Fetch.fulfillRequest', {
      requestId,
      responseCode: responseStatusCode,
      responseHeaders: rules.headers(responseHeaders),
      body: base64Encoded ? body : Buffer.from(body).toString('base64'),
    });
  }
}

const isRedirect = (status = 0): boolean => status >= 300 && status < 400;
