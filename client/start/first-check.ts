import { askWorker, WORKER_SCRIPT } from './ask-worker.ts';
import type { PageCheck } from './patch-worker.ts';

/** Two separately bundled scripts share the check, so its promise is stored on `window`. */
const page = window as { firstCheck?: Promise<PageCheck> };

/** Starts the code check while the page is still loading, if this release's worker is active already. */
export function beginFirstCheck(worker: ServiceWorker): void {
  if (worker.scriptURL !== new URL(WORKER_SCRIPT, location.href).href) return;
  page.firstCheck = askWorker(worker, 'check');
  // The gate reports failures later; without this line they would count as unhandled.
  page.firstCheck.catch(() => {});
}

/** Returns the check to its first caller only. */
export function takeFirstCheck(): Promise<PageCheck> | undefined {
  const { firstCheck } = page;
  delete page.firstCheck;
  return firstCheck;
}
