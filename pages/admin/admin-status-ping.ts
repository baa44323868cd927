/**
 * Times one uncached request to the server, from just before it is sent until its JSON body has
 * been read. A refusal, a wrong answer, a network error and a timeout all give undefined; the
 * fetch and the clock can be replaced by the caller.
 */
interface PingOptions {
  fetchPing?: typeof fetch;
  clock?: () => number;
  timeoutMs?: number;
}

/** Measures the response time of the smallest request; nothing if it fails. */
export async function measureAdminStatusPing({
  fetchPing = (...request) => fetch(...request),
  clock = () => performance.now(),
  timeoutMs = 3000,
}: PingOptions = {}): Promise<number | undefined> {
  // The signal also covers reading the body, as the timer is cleared only at the end.
  const patience = new AbortController();
  const timer = setTimeout(() => patience.abort(), timeoutMs);
  const start = clock();
  try {
    const reply = await fetchPing('/api/ping', { cache: 'no-store', signal: patience.signal });
    const answered = reply.ok && (await reply.json())?.ok === true;
    // Never below 0, even if a clock passed in runs backwards.
    return answered ? Math.max(0, clock() - start) : undefined;
  } catch {
    return undefined;
  } finally {
    clearTimeout(timer);
  }
}
