import { siteFile } from '../kit/loading/site-file.ts';

/** The address parameter with the revision of the page's code. */
export const PAGE_REVISION = 'revision';

/**
 * Starts a worker that loads its files from the same revision as the page, even after an update. If the page uses the
 * network directly, so does the worker.
 */
export function startPageWorker(address: string): Worker {
  const early = started.get(address);
  started.delete(address);
  return early ?? start(address);
}

/** Workers that came before the module that needs them. */
const started = new Map<string, Worker>();

/**
 * Has a worker come up while the page still loads the module that will ask for it. Its first order comes as its name,
 * since messages only reach a new worker once the page is idle.
 */
export function startEarly(address: string, order: unknown): void {
  const worker = start(address, JSON.stringify(order));
  started.set(address, worker);
  // The module that needs the worker then starts another one, and hears itself why it fails.
  worker.addEventListener('error', () => started.delete(address));
}

/** What `startEarly` gave to this worker, if it was started so. */
export const earlyOrder = <T>(): T | undefined => (self.name ? (JSON.parse(self.name) as T) : undefined);

function start(address: string, name = ''): Worker {
  const { gameRevision } = document.documentElement.dataset;
  return new Worker(gameRevision ? `${address}?${PAGE_REVISION}=${gameRevision}` : siteFile(address), { name });
}
