import type { CommandResult, Fields, Send, Wishes } from '../../../../shared/types/commands.ts';
import { hold, isHeld } from '../../../kit/pressing/press.ts';
import { pendingMarket } from './market-transport.ts';

/** Sends one market command at a time and shows its result. */

export type MarketCommand = (
  action: MarketAction,
  fields?: Fields<'market'>,
  button?: HTMLButtonElement | null,
) => Promise<CommandResult | undefined>;

export interface MarketCounter {
  command: MarketCommand;
  /**
   * Disables all buttons while a command is unanswered, except those that take things back one by one. If an older
   * answer is missing, only the retry button stays enabled.
   */
  lockButtons(): void;
}

const SAVING = 'กำลังบันทึกรายการ…';
const UNSURE = 'ยังยืนยันผลไม่ได้ กรุณาตรวจสินค้าฝากขายและกระเป๋าก่อนทำรายการซ้ำ';

type MarketAction = NonNullable<Wishes['market']['action']>;

const DONE: Readonly<Record<MarketAction, string>> = {
  list: 'ฝากขายสำเร็จ ของย้ายไปอยู่ในสินค้าฝากขายแล้ว',
  cancel: 'ถอนสินค้ากลับเข้ากระเป๋าแล้ว',
  buy: 'ซื้อสำเร็จ สินค้าอยู่ในกระเป๋าแล้ว',
  postBuyOrder: 'ตั้งรับซื้อสำเร็จ ระบบกันเงินไว้แล้ว',
  cancelBuyOrder: 'ถอนประกาศรับซื้อแล้ว เงินอยู่ในยอดรอรับ',
  fillBuyOrder: 'ขายสำเร็จ เพชรเข้าคลังแล้ว · ทองอยู่ในยอดรอรับ',
  collect: 'รับเงินแล้ว · เพชรเข้าคลัง ทองเข้ากระเป๋า',
  claim: 'รับของจากคลังตลาดกลับเข้ากระเป๋าแล้ว',
  resume: 'ยืนยันผลรายการเดิมแล้ว ตรวจสินค้าและเงินล่าสุดได้เลย',
};

interface Request {
  action: MarketAction;
}

/** Panels waiting for an answer, with the request. */
const waiting = new WeakMap<Element, Request>();

export function marketCounter(el: HTMLElement, playerId: string, send: Send): MarketCounter {
  function say(text: string): void {
    el.querySelector('.market-status')!.textContent = text;
  }

  function lockButtons(): void {
    const asked = waiting.get(el);
    const pending = pendingMarket(playerId);
    const box = el.querySelector<HTMLElement>('#market-pending');
    // While an answer is on its way the warning would only push everything down for a moment.
    if (box) box.hidden = !pending || (!!asked && asked.action !== 'resume');
    for (const button of el.querySelectorAll('button')) {
      const more = asked?.action === 'claim' && button.matches('[data-claim]');
      const locked = asked ? !more : pending && button.id !== 'market-resume';
      if (locked) {
        button.dataset.marketDisabled ??= String(isHeld(button));
        hold(button, true);
      } else if (button.dataset.marketDisabled !== undefined) {
        hold(button, button.dataset.marketDisabled === 'true');
        delete button.dataset.marketDisabled;
      }
    }
  }

  async function command(
    action: MarketAction,
    fields: Fields<'market'> = {},
    button?: HTMLButtonElement | null,
  ): Promise<CommandResult | undefined> {
    if (waiting.has(el) || button?.disabled) return undefined;
    const mine = { action };
    waiting.set(el, mine);
    lockButtons();
    say(SAVING);
    const field = button?.form?.querySelector<HTMLInputElement>('input:focus');
    const sent = field?.value;
    const reply = await send('market', { action, ...fields }).catch(() => undefined);
    if (waiting.get(el) === mine) waiting.delete(el);
    // The lists stand still while a number is being typed; this one has been.
    if (reply?.ok && field?.value === sent) field?.blur();
    // The player may have left the market, or opened another panel.
    if (!el.querySelector('.market-status')) return reply;
    if (reply?.ok && (action === 'list' || action === 'resume')) clearSale(el);
    say(reply?.ok ? DONE[action] : reply?.error || UNSURE);
    lockButtons();
    return reply;
  }

  if (waiting.has(el)) say(SAVING);
  return { command, lockButtons };
}

/** Clears the form except for the price in diamonds, as similar items are often sold in a row. */
function clearSale(el: HTMLElement): void {
  const form = el.querySelector<HTMLFormElement>('#market-list');
  if (!form) return;
  const [item, diamonds] = ['itemId', 'diamondPrice'].map((name) => form.elements.namedItem(name) as HTMLInputElement);
  const asked = diamonds!.value;
  form.reset();
  diamonds!.value = asked;
  item!.dispatchEvent(new Event('change', { bubbles: true }));
}
