import type {
  PaymentOrder,
  PremiumReceipt,
  ShopCatalogue,
  ShopPlayer,
  ShopProduct,
  ShopProfile,
} from '../../shared/types/payments.ts';
import { isFinal } from './format.ts';
import { clearKey } from './request-keys.ts';

/** The state of the shop's page, and all its requests to the server. */

const OFFLINE = 'เชื่อมต่อไม่สำเร็จ กรุณาลองใหม่';
const TOO_LARGE = 'ไฟล์ใหญ่เกินกว่าที่เซิร์ฟเวอร์รับได้ กรุณาส่งภาพที่เล็กลง';
const CHANGED = 'บัญชีเปลี่ยนไป กำลังโหลดข้อมูลใหม่';
const SIGNED_OUT = 401;

export class ShopError extends Error {
  readonly status: number | undefined;
  constructor(message: string, status?: number) {
    super(message);
    this.status = status;
  }
}

/** Sends a request (POST if there is a body). Refusals are thrown with the server's text. */
export async function api<Reply>(path: string, body?: object): Promise<Reply> {
  const picture = body instanceof Blob ? body : undefined;
  const reply = await fetch(path, {
    method: body ? 'POST' : 'GET',
    headers: { 'Content-Type': picture?.type ?? 'application/json' },
    body: picture ?? (body && JSON.stringify(body)),
    cache: 'no-store',
  }).catch(() => undefined);
  const answer = await reply?.json().catch(() => undefined);
  // If a proxy refuses a file for its size, the reply has no text for users.
  const unsaid = reply?.status === 413 ? TOO_LARGE : OFFLINE;
  if (!reply?.ok || !answer) throw new ShopError(answer?.error || unsaid, reply?.status);
  return answer as Reply;
}

export const part = <T extends HTMLElement = HTMLElement>(id: string): T => document.getElementById(id) as T;

/** Shows a message, or hides its element if the text is empty. */
export function message(id: string, text = ''): void {
  part(id).textContent = text;
  part(id).hidden = !text;
}

export const tellError = (id: string, error: unknown): void => message(id, (error as Error).message);

const query = new URLSearchParams(location.search);

export class Shop {
  catalogue: ShopCatalogue | undefined;
  profile: ShopProfile | undefined;
  orders: readonly PaymentOrder[] = [];
  receipts: readonly PremiumReceipt[] = [];

  /** The chosen product's id, or its kind. */
  kind = query.get('product') === 'appearance' ? 'appearance' : 'diamonds';
  quantity = 100;
  /** Price of a month of Premium in diamonds, until the server sends it. */
  premiumPrice = 219;
  /** One action of the page runs at a time. */
  busy = false;
  selectedOrder: string | undefined;

  /** Draws the page from all this. */
  render: () => void = () => {};

  private clockOffset = 0;
  private loading: Promise<void> | undefined;
  /** Increased with each sign-in and sign-out; replies to older requests are ignored. */
  private epoch = 0;

  get player(): ShopPlayer | undefined {
    return this.profile?.player;
  }
  get now(): number {
    return Date.now() + this.clockOffset;
  }
  /** The open order, which must be finished before a new purchase. */
  get activeOrder(): PaymentOrder | undefined {
    return this.orders.find(({ status, awaitingVerification }) => !isFinal(status) || awaitingVerification);
  }
  product(name = this.kind): ShopProduct | undefined {
    return this.catalogue?.products.find(({ id, kind }) => id === name || kind === name);
  }

  /** Loads the account; simultaneous calls share one request. */
  load(): Promise<void> {
    this.loading ??= this.loadAccount().finally(() => (this.loading = undefined));
    return this.loading;
  }

  /** Loads the account again after a change, as a running request may return old data. */
  async reload(): Promise<void> {
    await this.loading?.catch(() => {});
    await this.load();
  }

  get isLoading(): boolean {
    return this.loading !== undefined;
  }

  private async loadAccount(): Promise<void> {
    const { epoch } = this;
    try {
      const profile = await api<ShopProfile>('/api/payments/profile');
      const { player } = profile;
      const { playerId, orders } = player
        ? await api<{ playerId: string; orders: PaymentOrder[] }>('/api/payments/orders')
        : { playerId: undefined, orders: [] };
      const { receipts } = player
        ? await api<{ receipts: PremiumReceipt[] }>('/api/payments/premium/diamonds')
        : { receipts: [] };
      if (epoch !== this.epoch) return;
      if (playerId !== player?.id) throw new ShopError(CHANGED, SIGNED_OUT);
      this.clockOffset = profile.time - Date.now();
      this.take(profile, orders, receipts);
    } catch (error) {
      if (error instanceof ShopError && error.status === SIGNED_OUT && epoch === this.epoch)
        this.take({ time: this.now }, [], []);
      throw error;
    }
  }

  private take(profile: ShopProfile, orders: PaymentOrder[], receipts: PremiumReceipt[]): void {
    const { player } = profile;
    if (player?.id !== this.player?.id) this.selectedOrder = undefined;
    Object.assign(this, { profile, orders, receipts });
    if (player)
      for (const order of orders) if (isFinal(order.status) && !order.awaitingVerification) clearKey(player.id, order);
    this.render();
  }

  /** Runs an action and returns whether it worked. Errors are shown in the element `line`. */
  async act(line: string, work: () => Promise<unknown>): Promise<boolean> {
    if (this.busy) return false;
    this.busy = true;
    message(line);
    this.render();
    try {
      await work();
      return true;
    } catch (error) {
      tellError(line, error);
      return false;
    } finally {
      this.busy = false;
      this.render();
    }
  }

  /** Signs in or out, after a running request has ended, whose result is ignored. */
  changeAccount(line: string, path: string, fields: object): Promise<boolean> {
    return this.act(line, async () => {
      this.epoch++;
      await this.loading?.catch(() => {});
      await api(path, fields);
      await this.load();
    });
  }
}
