/**
 * Renews one page's presence, apart from the page's throttled timers, and says when the lease had run out. The server
 * takes a page that misses its word for one whose line is gone, so the worker speaks often, and says how often.
 */
const RENEW_MS = 1000;
const TIMEOUT_MS = 3000;

addEventListener('message', ({ data: clientId }: MessageEvent<string>) => void renew(clientId), { once: true });

async function renew(clientId: string): Promise<void> {
  const next = performance.now() + RENEW_MS;
  try {
    const reply = await fetch(`/api/presence?client=${encodeURIComponent(clientId)}&every=${RENEW_MS}`, {
      method: 'POST',
      signal: AbortSignal.timeout(TIMEOUT_MS),
    });
    // The same request took out a new lease, so the worker goes on as before; whoever is signed out gets none.
    const { expired } = (await reply.json()) as { expired?: boolean };
    if (expired || reply.status === 401) postMessage('expired');
  } catch {
    // Offline for a moment; the next try tells whether the lease survived.
  }
  setTimeout(() => void renew(clientId), next - performance.now());
}

export {};
