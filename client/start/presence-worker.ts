/**
 * Tells the server regularly that the page is still there, since timers of hidden pages are slowed down, and reports if
 * the server had given it up or answers again. The interval is short, as the server treats a page that misses it as
 * disconnected.
 */
const RENEW_MS = 1000;
const TIMEOUT_MS = 3000;

addEventListener('message', ({ data: clientId }: MessageEvent<string>) => void renew(clientId), { once: true });

let lost = false;

async function renew(clientId: string): Promise<void> {
  const next = performance.now() + RENEW_MS;
  try {
    const reply = await fetch(`/api/presence?client=${encodeURIComponent(clientId)}&every=${RENEW_MS}`, {
      method: 'POST',
      signal: AbortSignal.timeout(TIMEOUT_MS),
    });
    // The same request has started a new lease, unless the player is signed out.
    const { expired } = (await reply.json()) as { expired?: boolean };
    if (expired || reply.status === 401) postMessage('expired');
    if (lost) postMessage('back');
    lost = false;
  } catch {
    // The next request tells whether the lease is still valid.
    lost = true;
  }
  setTimeout(() => void renew(clientId), next - performance.now());
}

export {};
