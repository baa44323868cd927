import { amount } from '../../language/numbers.ts';
import { ticketsOf } from '../../../shared/items/tickets.ts';
import { asWritten } from '../../../shared/kit/as-written.ts';
import { NAME_CHANGE, PLAYER_NAME_MAX_LENGTH } from '../../../shared/people/name-change.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import { bindPlayerNameInput } from '../../account/player-name-input.ts';
import type { Game } from '../../core/game.ts';
import { reasonOf } from '../../core/toast.ts';
import { flag, type Markup, markup } from '../../kit/drawing/markup.ts';
import { busy } from '../../kit/pressing/press.ts';
import { confirmed } from '../../kit/pressing/question.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import { translate } from '../../language/i18n.ts';

/** Changes the player's name for a ticket or diamonds. */
export function renameTab(place: HTMLElement, game: Game): void {
  const { self } = game.state!;
  const typed = place.querySelector<HTMLInputElement>('[name="name"]')?.value.trim();
  if (!redraw(place, card(self))) return;
  const form = place.querySelector('form')!;
  const field = form.elements.namedItem('name') as HTMLInputElement;
  // The card may be drawn again on the way from the field to the button, such as for other diamonds.
  if (typed && typed !== self.name) field.value = typed;
  bindPlayerNameInput(field);
  form.addEventListener('submit', (event) => {
    event.preventDefault();
    void rename(form, game);
  });
}

function card(self: SelfState): Markup {
  const { name, diamonds = 0, paymentHold } = self;
  const tickets = ticketsOf(self, NAME_CHANGE.item).length;
  const poor = diamonds < NAME_CHANGE.diamonds;
  return markup`
    <header class="rename-head">
      <img src="/assets/duke-shop-v1/characterRename.png" width="64" height="64" alt="" />
      <div><small class="eyebrow">ข้อมูลผู้รอดชีวิต</small><h3>เปลี่ยนชื่อตัวละคร</h3>
        <p>ชื่อปัจจุบัน <b class="player-name">${name}</b></p></div>
    </header>
    <form class="rename" id="rename-form">
      <label class="field">ชื่อใหม่
        <input name="name" maxlength="${2 * PLAYER_NAME_MAX_LENGTH}" required autocomplete="off" placeholder="1–${PLAYER_NAME_MAX_LENGTH} ตัวอักษร" /></label>
      <small class="muted">ใช้ตัวอักษร ตัวเลข เว้นวรรค . _ หรือ -</small>
      <label class="choice"><input type="radio" name="currency" value="ticket"${flag('checked', tickets)}${flag('disabled', !tickets)} />
        <span>ใช้ใบเปลี่ยนชื่อ <small>คงเหลือ ${tickets} ใบ</small></span></label>
      <label class="choice"><input type="radio" name="currency" value="diamonds"${flag('checked', !tickets)}${flag('disabled', poor)} />
        <span>จ่าย ${NAME_CHANGE.diamonds} เพชร <small>คงเหลือ ${amount(diamonds)} เพชร</small></span></label>
      <button class="button" data-once="diamonds"${flag('disabled', (!tickets && poor) || paymentHold)}>ตรวจสอบและเปลี่ยนชื่อ</button>
      <p class="error-line" role="alert"></p>
      <p class="muted">ซื้อใบเปลี่ยนชื่อได้ที่ Duke เดือนละ ${NAME_CHANGE.monthlyLimit} ใบ · จ่ายเพชรโดยตรงได้ไม่จำกัดรายเดือน</p>
    </form>`;
}

async function rename(form: HTMLFormElement, { send, toast }: Game): Promise<void> {
  const chosen = new FormData(form);
  const name = String(chosen.get('name')).trim();
  const currency = chosen.get('currency') as string | null;
  if (!currency) return;
  const refusal = form.querySelector('[role="alert"]')!;
  refusal.textContent = '';
  const payment = currency === 'ticket' ? 'ใบเปลี่ยนชื่อ 1 ใบ' : `${NAME_CHANGE.diamonds} เพชร`;
  if (!(await confirmed(translate(`เปลี่ยนชื่อเป็น “${asWritten(name)}” โดยใช้ ${payment}?`)))) return;
  const reply = await busy(form.querySelector('button')!, () => send('changeName', { name, currency }));
  if (reply?.ok) toast('เปลี่ยนชื่อสำเร็จ', 'good');
  else refusal.textContent = reasonOf(reply) ?? 'เปลี่ยนชื่อไม่สำเร็จ';
}
