import type { CommandResult } from '../../../../shared/types/commands.ts';

/**
 * A market command moves goods and money, so it is never sent twice by mistake: it is written down before it is sent,
 * and stands there until the server has answered it. A page that was loaded anew meanwhile asks again under the same id.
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

/** What still waits for the server's word. */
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

/** `send` gives the server's own answer, or nothing when there was none; so does this. */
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
    // It stays, and asking again does no harm: the server knows the id.
  }
  return reply;
}
