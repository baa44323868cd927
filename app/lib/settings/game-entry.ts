import { parseAddress } from './policy.ts';

const RENDERERS = ['pixi-full', 'pixi', 'canvas'];

/** Address of the game page with the chosen renderer. */
export function gameEntry(input: string, origin: string, renderer: string): string {
  const url = parseAddress(input, origin);
  if (!url || url.origin !== origin || url.username || url.password) throw new Error('Untrusted game entry');
  if (url.pathname !== '/play' && url.pathname !== '/play/') return url.href;
  if (!RENDERERS.includes(renderer)) throw new Error('Invalid game renderer');
  if (!RENDERERS.includes(url.searchParams.get('renderer') ?? '')) url.searchParams.set('renderer', renderer);
  return url.href;
}
