import type { PaymentOrder } from '../../shared/types/payments.ts';

/**
 * The key of a purchase is made before the first try and sent with every further one, so that a lost reply never leads
 * to a second order. A browser that stores nothing keeps it as long as the page lives.
 */
const memory = new Map<string, string>();

export const keyName = (playerId: string, productId: string, diamonds?: number): string =>
  `vsp-payment:${playerId}:${productId}${diamonds === undefined ? '' : `:${diamonds}`}`;

function readKey(name: string): string | undefined {
  try {
    return sessionStorage.getItem(name) ?? memory.get(name);
  } catch {
    return memory.get(name);
  }
}

export function requestKey(name: string): string {
  const known = readKey(name);
  if (known) return known;
  const key = crypto.randomUUID();
  memory.set(name, key);
  try {
    sessionStorage.setItem(name, key);
  } catch {
    // The copy in memory serves.
  }
  return key;
}

/** An order that has ended gives up its key, but not the key of a newer one. */
export function clearKey(playerId: string, { product, requestKey: key }: PaymentOrder): void {
  const name = keyName(playerId, product.id, product.kind === 'diamonds' ? product.diamonds : undefined);
  if (readKey(name) !== key) return;
  memory.delete(name);
  try {
    sessionStorage.removeItem(name);
  } catch {
    // There was nothing in it.
  }
}
