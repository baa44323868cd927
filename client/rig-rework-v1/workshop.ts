import { assign } from '../../shared/kit/assign.ts';
import type { MadeKit } from './kit/make-kit.ts';
import type { MakeKit } from './kit-cache.ts';
import type { Answer } from './workshop-worker.ts';

const MOST_HANDS = 2;
const LOOK_MS = 1000;
/** Workers report every second while busy. One that misses this many checks is considered dead. */
const DEAD_LOOKS = 6;
/** Workers hold about 50 MB of art, so they are terminated after this many checks without work. */
const IDLE_LOOKS = 10;

interface Order {
  request: Parameters<MakeKit>;
  made(kit: MadeKit | Promise<MadeKit>): void;
  failed(error: unknown): void;
}

/** A worker and the requests it hasn't answered yet. */
interface Hand {
  worker: Worker;
  orders: Map<number, Order>;
  /** Whether it has sent a message. Until then it is still starting. */
  isThere: boolean;
  /** Number of checks since its last message or request. */
  silent: number;
}

/**
 * Makes kits in workers, which are started when there is work. If workers can't be used or fail, the page makes the
 * kits itself: more slowly, but with the same result.
 */
export function openWorkshop(start: () => Worker, makeHere: MakeKit): MakeKit {
  const hands = new Set<Hand>();
  let count = 0;
  let closed = false;
  let watch: ReturnType<typeof setInterval> | undefined;

  function close(reason: string): void {
    if (closed) return;
    closed = true;
    console.warn('Figures are made on the page from now on:', reason);
    for (const hand of hands) {
      sendHome(hand);
      for (const { request, made } of hand.orders.values()) made(makeHere(...request));
    }
  }

  function call(): Hand {
    const hand: Hand = { worker: start(), orders: new Map(), isThere: false, silent: 0 };
    hand.worker.addEventListener('message', ({ data }: MessageEvent<Answer | 'busy'>) => take(hand, data));
    for (const trouble of ['error', 'messageerror']) hand.worker.addEventListener(trouble, () => close(trouble));
    if (!hands.size) watch = setInterval(look, LOOK_MS);
    hands.add(hand);
    return hand;
  }

  function sendHome(hand: Hand): void {
    hand.worker.terminate();
    hands.delete(hand);
    if (!hands.size) clearInterval(watch);
  }

  function look(): void {
    for (const hand of hands) {
      const { orders, silent } = hand;
      hand.silent++;
      if (orders.size && silent > DEAD_LOOKS) close('a worker is silent');
      else if (!orders.size && silent > IDLE_LOOKS) sendHome(hand);
    }
  }

  function take(hand: Hand, answer: Answer | 'busy'): void {
    assign(hand, { isThere: true, silent: 0 });
    if (answer === 'busy') return;
    const order = hand.orders.get(answer.id);
    hand.orders.delete(answer.id);
    if ('made' in answer) order?.made(answer.made);
    else order?.failed(answer.error);
  }

  /** The worker with the fewest requests. If all are busy, another one is started, which gets requests when ready. */
  function freeHand(): Hand | undefined {
    const [first] = [...hands].sort((a, b) => +b.isThere - +a.isThere || a.orders.size - b.orders.size);
    if (first && (!first.orders.size || hands.size === MOST_HANDS)) return first;
    try {
      const next = call();
      return first ?? next;
    } catch (error) {
      close(String(error));
      return undefined;
    }
  }

  /** Start the first worker at once, as it loads the art that every figure needs. */
  freeHand();

  return (...request) => {
    const hand = closed ? undefined : freeHand();
    if (!hand) return makeHere(...request);
    hand.silent = 0;
    return new Promise((made, failed) => {
      hand.orders.set(++count, { request, made, failed });
      hand.worker.postMessage({ id: count, request: request[0] });
    });
  };
}
