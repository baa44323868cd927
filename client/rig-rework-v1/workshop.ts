import type { MadeKit } from './kit/make-kit.ts';
import type { KitRequest } from './kit/part-kit-build.ts';
import type { MakeKit } from './kit-cache.ts';
import type { Answer } from './workshop-worker.ts';

/** So much of a worker as is needed to give orders. */
export type Hand = Pick<Worker, 'postMessage' | 'addEventListener' | 'terminate'>;

const LOOK_MS = 2000;
const MOST_SILENT_LOOKS = 3;

interface Order {
  request: KitRequest;
  made(kit: MadeKit | Promise<MadeKit>): void;
  failed(error: unknown): void;
}

/**
 * Has kits made beside the page. Where that is not possible, or no longer, they are made on the page: slower, but the same.
 */
export function openWorkshop(start: () => Hand | Promise<Hand>, makeHere: MakeKit): MakeKit {
  const orders = new Map<number, Order>();
  let count = 0;
  let hand: Hand | undefined;
  let silent = 0;
  let watch: ReturnType<typeof setInterval> | undefined;
  let closed = false;

  function close(reason: unknown): void {
    if (closed) return;
    closed = true;
    console.warn('Figures are made on the page:', reason);
    clearInterval(watch);
    hand?.terminate();
    for (const { request, made } of orders.values()) made(makeHere(request));
    orders.clear();
  }

  function take({ data }: MessageEvent<Answer | 'busy'>): void {
    silent = 0;
    if (data === 'busy') return;
    const order = orders.get(data.id);
    orders.delete(data.id);
    if ('made' in data) order?.made(data.made);
    else order?.failed(data.error);
  }

  const look = (): void => {
    silent = orders.size ? silent + 1 : 0;
    if (silent > MOST_SILENT_LOOKS) close('the worker is silent');
  };

  const opened = Promise.resolve()
    .then(start)
    .then((worker) => {
      hand = worker;
      worker.addEventListener('message', take as (event: Event) => void);
      for (const trouble of ['error', 'messageerror']) worker.addEventListener(trouble, () => close(trouble));
      watch = setInterval(look, LOOK_MS);
    })
    .catch(close);

  return async (request) => {
    await opened;
    if (closed) return makeHere(request);
    return new Promise<MadeKit>((made, failed) => {
      const id = ++count;
      orders.set(id, { request, made, failed });
      hand!.postMessage({ id, request });
    });
  };
}
