import type { AssetCache } from './asset-cache.ts';
import { SCHEME, assetInfo } from '../settings/policy.ts';

/** The fields used of a request. Node.js' own `Request` refuses the private scheme. */
type PrivateRequest = Pick<Request, 'url' | 'method' | 'headers'>;

const NOT_FOUND = (): Response => new Response('Not found', { status: 404 });

/** The private address at which the program serves a file of the game's site from its cache. */
export const artworkAddress = (url: string): string => `${SCHEME}//cache/${Buffer.from(url).toString('base64url')}`;

/** Serves the private scheme from the cache. */
export function artworkScheme(cache: AssetCache): (request: PrivateRequest) => Promise<Response> {
  return async ({ url, method, headers }) => {
    const { host, pathname } = new URL(url);
    if (host !== 'cache' || method !== 'GET') return NOT_FOUND();
    const info = assetInfo(Buffer.from(pathname.slice(1), 'base64url').toString(), cache.origin);
    if (!info?.digest) return NOT_FOUND();
    try {
      const answer = await cache.handle(new Request(info.url, { headers }));
      const shared = new Headers(answer.headers);
      shared.set('Access-Control-Allow-Origin', cache.origin);
      return new Response(answer.body, { status: answer.status, headers: shared });
    } catch {
      return new Response('Invalid artwork request', { status: 400 });
    }
  };
}
