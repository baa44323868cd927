import { askWorker, WORKER_SCRIPT } from './ask-worker.ts';
import type { PageCheck } from './patch-worker.ts';

/** The script that asks and the gate that wants the answer are bundled apart: it waits on the page. */
const page = window as { firstCheck?: Promise<PageCheck> };

/** Has the code checked while the page is still being read, where this release's worker is already in charge. */
export function beginFirstCheck(worker: ServiceWorker): void {
  if (worker.scriptURL !== new URL(WORKER_SCRIPT, location.href).href) return;
  page.firstCheck = askWorker(worker, 'check');
  // The gate tells of a failure, once it is there.
  page.firstCheck.catch(() => {});
}

/** That check, for the first who asks. */
export function takeFirstCheck(): Promise<PageCheck> | undefined {
  const { firstCheck } = page;
  delete page.firstCheck;
  return firstCheck;
}
