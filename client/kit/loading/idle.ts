import { isPressing } from '../pressing/aim.ts';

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
 * Runs long work in idle moments, a few steps at a time, so that frames and presses come in between. What moves things on
 * the page has `patience`: nothing should move under a finger, so presses may end first. They share that time, as
 * somebody may drum on the attack button for minutes.
 */
export async function whenIdle(work: Iterator<unknown>, patience = 0): Promise<void> {
  for (;;) {
    const began = performance.now();
    await nextIdleMoment();
    const now = performance.now();
    if (patience > 0 && isPressing()) {
      patience -= now - began;
      continue;
    }
    do if (work.next().done) return;
    while (performance.now() < now + TURN_MS);
  }
}
