import type { PaymentOrder } from '../../shared/types/payments.ts';

/**
 * A purchase gets a key before the first attempt, and retries use the same key, so that a lost reply never causes a
 * second order. Without storage the key is kept until the page is closed.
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
    // Without storage the copy in memory is used.
  }
  return key;
}

/** Removes the key of a finished order, unless a newer one has replaced it. */
export function clearKey(playerId: string, { product, requestKey: key }: PaymentOrder): void {
  const name = keyName(playerId, product.id, product.kind === 'diamonds' ? product.diamonds : undefined);
  if (readKey(name) !== key) return;
  memory.delete(name);
  try {
    sessionStorage.removeItem(name);
  } catch {
    // Without storage there is nothing to remove.
  }
}
