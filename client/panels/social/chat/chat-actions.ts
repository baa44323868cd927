/*
 * Opens the dialogs that chat messages lead to: befriending or whispering to a player, offering an
 * item for sale, and looking at an offer or a wish to buy. Each builds a social dialog, sends its
 * command to the server and reports the outcome in the dialog's status line. Whispering isn't done
 * here: the dialog closes and hands the person to the caller's callback.
 */
import { amount } from '../../../language/numbers.ts';
import { mayGive } from '../../../../shared/items/parting.ts';
import { HIGHEST_PRICE } from '../../../../shared/people/chat.ts';
import type { CommandResult, Send } from '../../../../shared/types/commands.ts';
import type { ItemUnit } from '../../../../shared/types/item.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import type { ChatMessage } from '../../../../shared/types/snapshot.ts';
import type { Person } from '../../../../shared/types/social.ts';
import { reasonOf } from '../../../core/toast.ts';
import { flag, markup } from '../../../kit/drawing/markup.ts';
import { busy, press } from '../../../kit/pressing/press.ts';
import { inventoryCard, itemTitle } from '../../common/items/item-ui.ts';
import { unitWord } from '../../common/items/money.ts';
import { CURRENCY_FIELD, idByRequest, NOT_SENT, onSubmit, socialDialog, STATUS } from '../social-dialog.ts';

/** Actions from the chat: on players, and on offered items. */

export interface ChatActions {
  send: Send;
  self: SelfState;
  onWhisper(person: Person): void;
}

/**
 * Does nothing for the player's own name or for the system, as neither can be befriended or
 * whispered to.
 */
export function chatPerson(person: Person, { send, self, onWhisper }: ChatActions): void {
  const { id, name } = person;
  if (id === self.id || id === 'system') return;
  const dialog = socialDialog(
    'ผู้รอดชีวิต',
    markup`<div class="dialog-actions"><button type="button" class="button" data-befriend>แอดเพื่อน</button>
      <button type="button" class="button-quiet" data-whisper>กระซิบ</button></div>${STATUS}`,
    markup`<h3 class="player-name">${name}</h3>`,
  );
  press(dialog.element, '[data-befriend]', (button) =>
    busy(button, async () => {
      // The friend is added by name, not by id. On failure the server's reason is shown, or a
      // general text if there is none.
      const result = await send('friend', { action: 'add', name }, true);
      dialog.say(result?.ok ? 'ส่งคำขอเป็นเพื่อนแล้ว' : reasonOf(result) || NOT_SENT);
    }),
  );
  press(dialog.element, '[data-whisper]', () => {
    // Closed first, so that the dialog is out of the way when the caller takes over.
    dialog.close();
    onWhisper(person);
  });
}

export function announceSale({ send, self }: ChatActions): void {
  // Taken once on opening: items gained or lost later don't change the list.
  const goods = self.inventory.filter((unit) => mayGive(self, unit));
  const dialog = socialDialog(
    'ซื้อ/ขาย',
    markup`<p class="muted">ประกาศเพื่อให้ผู้ซื้อกระซิบติดต่อ · ของยังอยู่ในกระเป๋า</p>
      <form>
        <label class="field">ของในตัวที่ต้องการขาย<select name="itemId" required>${goods.map(
          (unit) => markup`<option value="${unit.id}">${itemTitle(unit)}</option>`,
        )}</select></label>
        <label class="field">ราคาขาย<input type="number" name="price" min="1" max="${HIGHEST_PRICE}" step="1" required placeholder="ราคา" /></label>
        ${CURRENCY_FIELD}
        <button class="button"${flag('disabled', !goods.length)}>ส่งประกาศขาย</button>
      </form>${STATUS}`,
  );
  // The empty list also disables the submit button, so this line tells the player why.
  if (!goods.length) dialog.say('ไม่มีของในตัวที่ขายได้');
  const idOf = idByRequest();
  onSubmit(dialog, (form) => {
    // Form data arrives as strings, so the price is turned into a number before sending; the
    // item's id stays a string.
    const { itemId, price, currency } = Object.fromEntries(new FormData(form)) as Record<string, string>;
    const fields = { itemId, price: Number(price), currency };
    return send('chat', { id: idOf(fields), channel: 'sales', text: 'ประกาศขาย', ...fields }, true);
  });
}

/**
 * Opens at once with a loading text and fills in when the server answers. The message supplies
 * only its id, its sender and whether it is a wish to buy; price, item and availability come from
 * the answer.
 */
export async function saleDetail(message: ChatMessage, { send, self, onWhisper }: ChatActions): Promise<void> {
  const { sender } = message;
  const wanted = message.sale?.intent === 'buy';
  const dialog = socialDialog('ซื้อ/ขาย', markup`${STATUS}<div class="goods-detail"></div>`);
  dialog.say('กำลังโหลด…');
  const result = await send('chatDetail', { messageId: message.id }, true);
  // The player may have closed the dialog during the wait; then there is nothing left to fill.
  if (!dialog.element.isConnected) return;
  if (!result?.ok) return dialog.say(result?.error || 'โหลดไม่สำเร็จ');
  dialog.say(termsOf(result, wanted));
  const detail = dialog.element.querySelector('.goods-detail')!;
  // The card shows a single piece; the quantity wanted is told in the terms above it.
  const item = { ...(result.item as ItemUnit), quantity: 1 };
  // The card gets a copy of the player's state without equipment; the real state stays as it is.
  detail.innerHTML = inventoryCard(item, { ...self, equipment: {} }).text;
  // The item can only be viewed, so remove its buttons.
  for (const control of detail.querySelectorAll('button, input, label')) control.remove();
  // On their own notice players see the details but no whisper button.
  if (sender.id === self.id) return;
  detail.insertAdjacentHTML(
    'afterend',
    markup`<button type="button" class="button" data-whisper>${wanted ? 'กระซิบผู้รับซื้อ' : 'กระซิบผู้ขาย'}</button>`.text,
  );
  press(dialog.element, '[data-whisper]', () => {
    dialog.close();
    onWhisper(sender);
  });
}

/**
 * A wish to buy states a price for each piece and the number wanted; a sale states one price and
 * whether the seller still has the item.
 */
function termsOf({ price, currency, quantity, available }: CommandResult, wanted: boolean): string {
  const asked = `${amount(price)} ${unitWord(currency as string)}`;
  if (wanted) return `${asked} ต่อชิ้น · รับ ${amount(quantity as number)} ชิ้น · ติดต่อเพื่อตกลงซื้อขาย`;
  return `${asked} · ${available ? 'ผู้ขายยังมีของ' : 'ของไม่อยู่ในกระเป๋าผู้ขายแล้ว'}`;
}
