import { askWorker, WORKER_SCRIPT } from './ask-worker.ts';
import type { PageCheck } from './patch-worker.ts';

/** Two separately bundled scripts share the check, so its promise is stored on `window`. */
const page = window as { firstCheck?: Promise<PageCheck> };

/** Starts the code check while the page is still loading, if this release's worker is active already; tells whether it has
 * passed. */
export async function beginFirstCheck(worker: ServiceWorker): Promise<boolean> {
  if (worker.scriptURL !== new URL(WORKER_SCRIPT, location.href).href) return false;
  page.firstCheck = askWorker(worker, 'check');
  // The gate reports failures.
  return page.firstCheck.then(isReady, () => false);
}

/** Whether the page may run the game as it is. */
export const isReady = ({ changed, missing, current }: PageCheck): boolean => !changed && !missing && current;

/** Returns the check to its first caller only. */
export function takeFirstCheck(): Promise<PageCheck> | undefined {
  const { firstCheck } = page;
  delete page.firstCheck;
  return firstCheck;
}
