import type { CommandResult } from '../../../../shared/types/commands.ts';

/**
 * Market commands must never be carried out twice. Each is stored on this device before it is sent and removed when the
 * server has answered. After a reload the page sends it again with the same id.
 */

interface PendingMarketCommand extends Record<string, unknown> {
  id: string;
  mapId: string;
  action: string;
}

interface Unreadable {
  unreadable: true;
}

const DURABLE: ReadonlySet<unknown> = new Set([
  'list',
  'cancel',
  'buy',
  'collect',
  'claim',
  'postBuyOrder',
  'cancelBuyOrder',
  'fillBuyOrder',
]);

const keyOf = (playerId: string): string => `vsp-market-pending-v1:${playerId}`;

const UNREADABLE: Unreadable = { unreadable: true };

export const isUnreadable = (pending: PendingMarketCommand | Unreadable): pending is Unreadable =>
  'unreadable' in pending;

const isPending = (value: unknown): value is PendingMarketCommand => {
  const { id, action } = (value ?? {}) as Partial<PendingMarketCommand>;
  return typeof id === 'string' && id !== '' && DURABLE.has(action);
};

/** The stored command without an answer, if there is one. */
export function pendingMarket(playerId: string): PendingMarketCommand | Unreadable | undefined {
  try {
    const text = sessionStorage.getItem(keyOf(playerId));
    if (!text) return undefined;
    const value: unknown = JSON.parse(text);
    return isPending(value) ? value : UNREADABLE;
  } catch {
    return UNREADABLE;
  }
}

const refused = (error: string, more: Partial<CommandResult> = {}): CommandResult => ({ ok: false, error, ...more });

/** Returns the server's answer, or nothing if there was none, as `send` does. */
export async function sendMarketCommand(
  playerId: string,
  mapId: string,
  data: Record<string, unknown>,
  send: (command: Record<string, unknown>) => Promise<CommandResult | undefined>,
): Promise<CommandResult | undefined> {
  let pending = pendingMarket(playerId);
  const resumes = data.action === 'resume';
  if (pending && isUnreadable(pending)) return refused('อ่านรายการค้างไม่ได้ กรุณาเปิดใช้งานพื้นที่จัดเก็บของเบราว์เซอร์ก่อนทำรายการ');
  if (pending && !resumes) return refused('มีรายการรอยืนยัน กรุณากดตรวจสอบรายการค้างก่อน', { pending: true });
  if (!pending) {
    if (resumes) return refused('ไม่มีรายการค้าง');
    pending = { ...data, id: crypto.randomUUID(), mapId } as PendingMarketCommand;
    try {
      sessionStorage.setItem(keyOf(playerId), JSON.stringify(pending));
    } catch {
      return refused('เก็บหลักฐานรายการไม่ได้ กรุณาเปิดใช้งานพื้นที่จัดเก็บของเบราว์เซอร์');
    }
  }
  const reply = await send(pending).catch(() => undefined);
  if (typeof reply?.ok !== 'boolean') return reply;
  try {
    sessionStorage.removeItem(keyOf(playerId));
  } catch {
    // The command stays stored. Sending it again is safe, since the server knows its id.
  }
  return reply;
}
