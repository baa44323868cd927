/*
 * Opens a modal dialog that shows gross price, tax and net for a sale, and sends the sale once the
 * player confirms. The figures are recomputed every second from the live game state, while the ids
 * and gross price stay as the caller gave them. A successful reply closes the dialog; a refusal
 * leaves it open with the reason and a refreshed warehouse revision for another try.
 */
import { amount } from '../../../language/numbers.ts';
import { salesTaxBps, tradeTax } from '../../../../shared/economy/trade.ts';
import { reasonOf } from '../../../core/toast.ts';
import { closeBesides } from '../../../kit/dialog.ts';
import { keepPlace } from '../../../kit/drawing/drawer-interaction.ts';
import { type Markup, markup } from '../../../kit/drawing/markup.ts';
import { press } from '../../../kit/pressing/press.ts';
import { redraw } from '../../../kit/drawing/redraw.ts';
import { type Desk } from '../../common/counter.ts';
import type { SaleSource } from './shop-sales.ts';

/** The items to sell, and the price that was shown for them. */
export interface Sale {
  source: SaleSource;
  /**
   * One id per unit, so the length doubles as the quantity sent.
   */
  ids: string[];
  /** Gold before tax. */
  gross: number;
  name: string;
  /**
   * Sent only with warehouse sales, and overwritten after a refusal.
   */
  warehouseRevision: number | undefined;
  /** The keeper's own question; `net` is the price after tax. */
  question?(net: number): string;
}

/** Asks for confirmation before selling. The dialog is removed with its counter. */
export function confirmSale({ root, game, perform }: Desk, sale: Sale, town: string): void {
  const { source, ids, gross, name, question = () => `ยืนยันขาย ${ids.length} ชิ้น?` } = sale;
  const from = source === 'bag' ? 'ขายจากในตัว · ทองเข้ากระเป๋า' : `ขายจากคลัง${town} · ทองเข้าคลัง`;
  const dialog = document.createElement('dialog');
  dialog.className = 'dialog sale-dialog';
  dialog.setAttribute('aria-label', 'ยืนยันขาย');
  dialog.innerHTML = markup`
    <div class="sale-figures"></div>
    <p class="error-line" role="alert"></p>
    <footer><button type="button" class="button-quiet" data-cancel>ยกเลิก</button>
      <button type="button" class="button" data-confirm>ยืนยันขาย</button></footer>`.text;
  const figures = dialog.querySelector<HTMLElement>('.sale-figures')!;
  const refusal = dialog.querySelector('[role="alert"]')!;

  /** Updates the price, as the tax may change while the dialog is open. */
  const count = (): void => {
    // The timer ends itself at the first tick after the dialog has left the page, however it was
    // removed.
    if (!dialog.isConnected) return clearInterval(counting);
    const { self, time } = game.state!;
    const { fee, net } = tradeTax(gross, salesTaxBps(self, self.serverTime ?? time), self.salesTaxRemainder);
    redraw(figures, markup`<h3>${question(net)}</h3><p>${name} · ${from}</p>${figuresOf(gross, fee, net)}`);
  };
  const counting = setInterval(count, 1000);
  let selling = false;

  async function sell(): Promise<void> {
    // Inert blocks clicks and focus during the request, and the flag lets the cancel listener hold
    // back Escape, so the dialog cannot be dismissed before the reply arrives.
    selling = dialog.inert = true;
    refusal.textContent = '';
    const { warehouseRevision } = sale;
    const reply = await perform('sell', {
      all: true,
      itemIds: ids,
      quantity: ids.length,
      source,
      ...(source === 'warehouse' && { warehouseRevision }),
    });
    // Must come before the focus call below, because an inert element cannot take focus.
    selling = dialog.inert = false;
    if (reply?.ok) return dialog.close();
    refusal.textContent = reasonOf(reply) ?? '';
    // The sale was refused because the warehouse had changed; the player may now confirm it again.
    sale.warehouseRevision = game.state!.warehouse?.revision;
    dialog.querySelector<HTMLElement>('[data-confirm]')!.focus();
  }

  press(dialog, '[data-cancel]', () => dialog.close());
  press(dialog, '[data-confirm]', () => void sell());
  closeBesides(dialog);
  dialog.addEventListener('cancel', (event) => {
    if (selling) event.preventDefault();
  });
  // Taken before the modal opens and moves the focus; the close listener calls it once the dialog
  // is gone.
  const goBack = keepPlace(root);
  dialog.addEventListener('close', () => {
    dialog.remove();
    goBack();
  });
  root.append(dialog);
  // Runs only after the append, since count on a detached dialog would clear its own timer and
  // leave the figures empty.
  count();
  dialog.showModal();
}

const figuresOf = (gross: number, fee: number, net: number): Markup => markup`
  <dl class="figures">
    <div><dt>ราคารวม</dt><dd>${amount(gross)} ฿</dd></div>
    <div><dt>ภาษี</dt><dd>${amount(fee)} ฿</dd></div>
    <div><dt>รับสุทธิ</dt><dd>${amount(net)} ฿</dd></div>
  </dl>`;
