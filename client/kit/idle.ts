import { isPressing } from './aim.ts';

/** While the page is busy, the work still gets its turn after this time. */
const PATIENCE_MS = 16;
/** How long one turn may take. */
const TURN_MS = 6;

// Not every browser tells when it is idle.
export const nextIdleMoment = (): Promise<unknown> =>
  new Promise((resolve) => {
    if ('requestIdleCallback' in globalThis) requestIdleCallback(resolve, { timeout: PATIENCE_MS });
    else setTimeout(resolve, PATIENCE_MS);
  });

/**
 * Runs long work in idle moments, a few steps at a time, so that frames and presses come in between. Nothing comes or
 * moves while a button is held down.
 */
export async function whenIdle(work: Iterator<unknown>): Promise<void> {
  for (;;) {
    do await nextIdleMoment();
    while (isPressing());
    const until = performance.now() + TURN_MS;
    do if (work.next().done) return;
    while (performance.now() < until);
  }
}
