/** Renews one page's presence, apart from the page's throttled timers, and says when the lease had run out. */
const RENEW_MS = 5000;

addEventListener('message', ({ data: clientId }: MessageEvent<string>) => void renew(clientId), { once: true });

async function renew(clientId: string): Promise<void> {
  try {
    const reply = await fetch(`/api/presence?client=${encodeURIComponent(clientId)}`, {
      method: 'POST',
      signal: AbortSignal.timeout(RENEW_MS),
    });
    // The same request took out a new lease, so the worker goes on as before; whoever is signed out gets none.
    const { expired } = (await reply.json()) as { expired?: boolean };
    if (expired || reply.status === 401) postMessage('expired');
  } catch {
    // Offline for a moment; the next try tells whether the lease survived.
  }
  setTimeout(() => void renew(clientId), RENEW_MS);
}

export {};
