import { siteFile } from '../kit/site-file.ts';

/** The address parameter with the revision of the page's code. */
export const PAGE_REVISION = 'revision';

/**
 * Starts a worker that loads its files from the same revision as the page, even after an update. If the page uses the
 * network directly, so does the worker.
 */
export function startPageWorker(address: string): Worker {
  const { gameRevision } = document.documentElement.dataset;
  return new Worker(gameRevision ? `${address}?${PAGE_REVISION}=${gameRevision}` : siteFile(address));
}
