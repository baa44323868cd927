/** While the page is busy, a step still gets its turn after this time. */
const PATIENCE_MS = 16;

// Not every browser tells when it is idle.
const nextIdleMoment = (): Promise<unknown> =>
  new Promise((resolve) => {
    if ('requestIdleCallback' in window) requestIdleCallback(resolve, { timeout: PATIENCE_MS });
    else setTimeout(resolve, PATIENCE_MS);
  });

/** Runs long work step by step, each in an idle moment of its own, so that frames and presses come in between. */
export async function whenIdle(work: Iterator<unknown>): Promise<void> {
  do await nextIdleMoment();
  while (!work.next().done);
}
