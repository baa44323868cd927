interface PingOptions {
  fetchPing?: typeof fetch;
  clock?: () => number;
  timeoutMs?: number;
}

/** How long this page waits for the server to answer the smallest question; nothing when it doesn't. */
export async function measureAdminStatusPing({
  fetchPing = (...request) => fetch(...request),
  clock = () => performance.now(),
  timeoutMs = 3000,
}: PingOptions = {}): Promise<number | undefined> {
  const patience = new AbortController();
  const timer = setTimeout(() => patience.abort(), timeoutMs);
  const start = clock();
  try {
    const reply = await fetchPing('/api/ping', { cache: 'no-store', signal: patience.signal });
    const answered = reply.ok && (await reply.json())?.ok === true;
    return answered ? Math.max(0, clock() - start) : undefined;
  } catch {
    return undefined;
  } finally {
    clearTimeout(timer);
  }
}
