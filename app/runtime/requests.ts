import type { OwnRequests } from './own-requests.ts';
import type { BrowserPipe } from './pipe.ts';

export interface PageRequest {
  url: string;
  method: string;
  headers: Headers;
  /** Whether it is for the document of the window itself. */
  mainFrame: boolean;
}

export interface PageHeader {
  name: string;
  value: string;
}

export type Verdict = 'proceed' | 'refuse' | { to: string };

export interface RequestRules {
  origin: string;
  /** Paths of the site whose requests are checked, in addition to all documents. */
  paths: readonly string[];
  /** Paths of the site whose response headers are changed, in addition to documents. */
  rewritten: readonly string[];
  judge(request: PageRequest): Verdict;
  headers(headers: PageHeader[]): PageHeader[];
  /** Handlers for addresses with a private scheme. */
  schemes: ReadonlyMap<string, (request: PageRequest) => Promise<Response>>;
}

/** Tells to which window a frame belongs. */
interface Frames {
  isWindow(frame: string): boolean;
  /** Whether the frame is in an unwanted window that is about to be closed. */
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
 * Applies the rules to all requests of pages and their workers. Responses of the game's interface are never
 * intercepted, as event streams would be held back until their end.
 */
export async function interceptRequests(pipe: BrowserPipe, rules: RequestRules, frames: Frames, own: OwnRequests) {
  const { origin } = rules;
  const below = (path: string): string => `${origin}${path}`;
  pipe.events.listen(({ method, params }) => {
    if (method !== 'Fetch.requestPaused' || own.take(params as Paused)) return;
    const { requestId } = params as Paused;
    const fail = (): Promise<void> => pipe.send('Fetch.failRequest', { requestId, errorReason: 'Failed' });
    // If answering fails, the request must fail, too, or its page would wait for ever. This can fail only if the page
    // is gone.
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
    // A proxy answers like this for a server that is gone. Its page must not stand there as if it were the game.
    if (isServerError(paused.responseStatusCode)) throw new Error('The server failed');
    if (paused.responseStatusCode) return rewrite(paused);

    const { url, method, headers } = paused.request;
    // Documents requested through a service worker have another type, but still this header.
    const passedOn = paused.resourceType === 'XHR' && 'Upgrade-Insecure-Requests' in headers;
    const mainFrame = passedOn || (paused.resourceType === 'Document' && frames.isWindow(paused.frameId));
    const request = { url, method, headers: new Headers(headers), mainFrame };
    const verdict = frames.isStray(paused.frameId) ? 'refuse' : rules.judge(request);
    if (verdict === 'proceed') return proceed(requestId);
    // With an empty response the window stays where it is.
    if (verdict === 'refuse') return pipe.send('Fetch.fulfillRequest', { requestId, responseCode: 204 });
    const serve = rules.schemes.get(new URL(verdict.to).protocol);
    // Answers under the requested address: a canvas becomes unreadable with pictures from another one.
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
const isServerError = (status = 0): boolean => status >= 500;
