import { siteFile } from '../kit/site-file.ts';

/** The part of a worker's address that names the revision of the code that its page runs. */
export const PAGE_REVISION = 'revision';

/**
 * Starts one of the page's own workers. It comes from the page's revision, and so does all that it fetches, also
 * when the game has been renewed since. A page that takes its files from the network has workers that do so too.
 */
export function startPageWorker(address: string): Worker {
  const { gameRevision } = document.documentElement.dataset;
  return new Worker(gameRevision ? `${address}?${PAGE_REVISION}=${gameRevision}` : siteFile(address));
}
