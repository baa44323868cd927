/** What the city is ahead it loses so slowly that nobody notices. */
const PACE = 0.99;

/**
 * The city's clock never goes back, whatever becomes of the machine's, also across a restart: pages take nothing that
 * is older than what they show, and all that is due at some hour would wait for as long.
 */
export function onward(from = -Infinity, clock: () => number = Date.now): () => number {
  let latest = from;
  let before = clock();
  return () => {
    const now = clock();
    latest = Math.max(now, latest + Math.max(0, now - before) * PACE);
    before = now;
    return Math.floor(latest);
  };
}
