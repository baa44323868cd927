/*
 * Draws the shop's packs and prices and keeps the choice, summary and checkout button in step with
 * the shared shop object. Clicks and typing write the kind or quantity to that object and then run
 * a full update, which reads everything back from it. An open order takes precedence: it
 * overwrites the choice, fixes the total and locks most controls. The packs are drawn from the
 * loaded catalogue, whereas an update also copes with a catalogue that hasn't arrived yet.
 * Separate functions choose the button's label and the note from the same state.
 */
import { ITEM_ICON_PATHS } from '../../client/icons/item-icon-catalog.gen.ts';
import { type Markup, markup, NOTHING } from '../../client/kit/drawing/markup.ts';
import { press } from '../../client/kit/pressing/press.ts';
import { SUPPORT_CHANNEL } from '../../client/kit/site.ts';
import { topupReward, topupRewardLabel } from '../../shared/economy/monthly-topup.ts';
import type { ShopProduct, TopupGifts } from '../../shared/types/payments.ts';
import { DESCRIPTIONS, MASTERY_POTION } from './benefits.ts';
import { baht, count, GEM, month, price } from './format.ts';
import { part, type Shop } from './shop.ts';

/** The shop's offers, the current choice, and the total price. */

const TIERS: Readonly<Record<number, readonly [style: string, name: string]>> = {
  100: ['green', 'เริ่มต้น'],
  300: ['blue', 'คุ้มค่า'],
  500: ['purple', 'พิเศษ'],
  1000: ['gold', 'จัดเต็ม'],
};
/**
 * Used for a bonus pack whose quantity has no entry of its own in TIERS.
 */
const OTHER_TIER = ['blue', 'โบนัส'] as const;

const giftPicture = (type: string, name: string): Markup =>
  markup`<img src="${ITEM_ICON_PATHS[type]}" width="28" height="28" alt="${name}" />`;

/** Icons of the free extras of a purchase. */
export function rewardIcons({ potions, wards }: TopupGifts, style = ''): Markup {
  const gifts: [type: string, label: string, count: number][] = [
    ['masteryPotionBasic', MASTERY_POTION, potions],
    ['enhanceWard', 'ใบกันแตก', wards],
  ];
  // Extras with a count of 0 are left out, and with none left no empty group is drawn for screen
  // readers to announce.
  const given = gifts.filter(([, , number]) => number > 0);
  if (!given.length) return NOTHING;
  return markup`<span class="gifts ${style}" role="group" aria-label="ไอเทมของแถม">${given.map(
    ([type, label, number]) =>
      markup`<span class="gift" title="${label} ×${number}">${giftPicture(type, label)}×${number}</span>`,
  )}</span>`;
}

/**
 * Makes the button for one pack. Without a reward at this time it shows quantity and price; with
 * one it adds tier, percentage, total and extras. A pack of 300 with a bonus of 30 shows 330 as
 * its total. The quantity in the data attribute is what the click handler and update read back.
 */
function promotionPack(quantity: number, { unitAmount = 0 }: ShopProduct, now: number): Markup {
  const cost = baht(quantity * unitAmount);
  const reward = topupReward(quantity, now);
  const button = (style: string, content: Markup): Markup =>
    markup`<button type="button" class="pack ${style}" data-quantity="${quantity}" aria-pressed="false">${content}</button>`;
  if (!reward)
    return button(
      '',
      markup`<span class="pack-gem">${GEM}</span><strong>${count(quantity)}<span class="visually-hidden"> เพชร</span></strong><small>${cost} บาท</small>`,
    );
  const { bonusDiamonds, percent, potions, wards } = reward;
  // The tier is matched by the exact quantity, so 400 gets the general one and not that of 300.
  const [style, name] = TIERS[quantity] ?? OTHER_TIER;
  const all = count(quantity + bonusDiamonds);
  return button(
    `bonus ${style}`,
    markup`<span class="tier">${name}</span><span><strong>${cost}</strong> บาท</span>
      <span class="percent">โบนัส <b>${percent}%</b></span><span class="pack-total">${GEM}${all} <small>เพชรทั้งหมด</small></span>
      <small>${GEM}${count(quantity)} + โบนัส ${count(bonusDiamonds)} เพชร</small>
      <small>${
        potions
          ? markup`${giftPicture('masteryPotionBasic', 'ยาบัฟความชำนาญขั้นต้น')}ยาความชำนาญ <b>×${potions}</b>`
          : 'รับโบนัสเพชรทุกครั้ง'
      }</small>
      ${wards > 0 && markup`<small>${giftPicture('enhanceWard', 'ใบกันแตก')}ใบกันแตก <b>×${wards}</b></small>`}`,
  );
}

/**
 * Chosen first by payment method and then by whether the shop is enabled.
 */
const BANNERS = {
  qr: {
    open: 'โหมดทดสอบ · รายการในหน้านี้ไม่มีการเรียกเก็บเงินจริง',
    closed: 'ร้านค้าอยู่ระหว่างเตรียมเปิดให้บริการ · ยังไม่รับชำระเงินจริง',
  },
  manual: {
    open: 'ตัวอย่างระบบ · บัญชีธนาคารเป็นบัญชีจริง โปรดอย่าโอนเงินจริงระหว่างทดลอง',
    closed: 'กำลังเตรียมบัญชีรับเงินและบัญชีผู้ตรวจรายการ',
  },
};

/** Texts that differ for bank transfers, depending on whether people or the slip's code confirm them. */
const TRANSFER: Readonly<Record<string, readonly [byPeople: string, automatic: string]>> = {
  'security-note': ['โอนตรงเข้าบัญชีร้าน · ผู้ดูแลตรวจยอดก่อนเพิ่มสิทธิ์', 'ตรวจสลิปผ่าน Slip2Go · ตรวจผู้รับ ยอดเงิน และเลขอ้างอิงซ้ำ'],
  'last-step': ['รอตรวจและรับสิทธิ์', 'ส่งสลิปและรับสิทธิ์'],
  'answer-how': [
    'ใช้บัญชีเดียวกับเกม เลือกแพ็ก โอนตามยอดในรายการ แล้วแนบสลิป ผู้ดูแลจะตรวจยอดที่เข้าบัญชีธนาคารก่อนอนุมัติ เพชรและ Premium จึงเพิ่มเข้าตัวละครที่แสดงในรายการ',
    'เลือกแพ็ก โอนยอดตรงตามรายการ แล้วแนบสลิปที่มี QR ตรวจสอบ ระบบตรวจบัญชีผู้รับ ยอดและเวลาโอน เมื่อผ่านจึงเพิ่มสิทธิ์ให้อัตโนมัติ',
  ],
  'answer-waiting': [
    'เปิดประวัติรายการเพื่อตรวจว่าส่งสลิปแล้วหรือยัง สถานะรอตรวจยังไม่ได้เพิ่มสิทธิ์ กรุณาอย่าโอนซ้ำ ติดต่อทีมงานพร้อมเลขรายการหากต้องการสอบถาม',
    'หากยังยืนยันไม่ได้ ระบบเก็บสลิปไว้แล้ว กดตรวจสลิปอีกครั้งได้หลัง 1 นาที หรือติดต่อทีมงานพร้อมเลขรายการ กรุณาอย่าโอนซ้ำ',
  ],
};

export interface Catalogue {
  /** Draws the offers. Called once, after the catalogue has been loaded. */
  draw(): void;
  /** Updates choice, total and checkout button. */
  update(): void;
  select(kind: string): void;
  validQuantity(): boolean;
}

/**
 * Asks for the visitor's motion setting at each call, so a change made while the page is open
 * takes effect.
 */
export const smoothly = (): ScrollBehavior =>
  matchMedia('(prefers-reduced-motion: reduce)').matches ? 'instant' : 'smooth';

export const showCheckout = (): void => part('checkout').scrollIntoView({ behavior: smoothly(), block: 'start' });

/**
 * Connects the offers to the shop and returns the functions that redraw them. The listeners are
 * added once here, and the one for packs sits on their container, so packs drawn later are covered
 * too.
 */
export function mountCatalogue(shop: Shop): Catalogue {
  const custom = part<HTMLInputElement>('custom-topup-quantity');

  function draw(): void {
    // The catalogue must have been loaded by now, as its fields are read without a check.
    const { mode, enabled, method, automaticVerification } = shop.catalogue!;
    const diamonds = shop.product('diamonds');
    const packs = diamonds?.suggestedQuantities ?? [];
    // Without a diamonds product the list is empty, so the callback that relies on the product
    // never runs.
    part('packs').innerHTML = markup`${packs.map((quantity) => promotionPack(quantity, diamonds!, shop.now))}`.text;
    for (const tag of document.querySelectorAll<HTMLElement>('[data-price]')) {
      const amount = shop.product(tag.dataset.price)?.amount;
      // A dash stands for a product without an amount. An amount of 0 is still shown as a price.
      tag.innerHTML = amount === undefined ? '—' : price(amount).text;
    }
    const manual = method === 'manual';
    // The banner disappears just when the shop is both live and enabled; a test mode or a closed
    // shop keeps it.
    part('mode-banner').hidden = mode === 'live' && enabled;
    part('mode-banner').textContent = BANNERS[manual ? 'manual' : 'qr'][enabled ? 'open' : 'closed'];
    part('manual-support-note').hidden = !manual;
    part('support-contact').hidden = !SUPPORT_CHANNEL;
    part<HTMLAnchorElement>('support-link').href = SUPPORT_CHANNEL;
    // For bank transfers the texts in the page are replaced, by the second of each pair if slips
    // are checked automatically. With the other method the page's own wording stays.
    if (manual)
      for (const [id, texts] of Object.entries(TRANSFER)) part(id).textContent = texts[automaticVerification ? 1 : 0];
    if (manual && automaticVerification)
      part('support-text').textContent = 'ระบบตรวจสลิปอัตโนมัติ หากยังไม่ผ่านจะเก็บสลิปไว้ให้ตรวจต่อ กรุณาอย่าโอนซ้ำ';
    // Comes last because the new pack buttons still need their pressed and disabled states.
    update();
  }

  // Both limits count as valid. Fractions fail the integer test, and so does the NaN that an empty
  // field leaves in the quantity.
  function validQuantity(): boolean {
    const { minQuantity = 0, maxQuantity = 0 } = shop.product('diamonds') ?? {};
    return Number.isSafeInteger(shop.quantity) && shop.quantity >= minQuantity && shop.quantity <= maxQuantity;
  }

  // Brings the field for a free quantity in line with the catalogue's limits and shows what the
  // amount in it would give. Without a diamonds product it is just disabled.
  function drawCustom(): void {
    const diamonds = shop.product('diamonds');
    custom.disabled = !diamonds || shop.busy || !!shop.activeOrder;
    if (!diamonds) return;
    const { minQuantity = 0, maxQuantity = 0, unitAmount = 0 } = diamonds;
    const range = `${count(minQuantity)}–${count(maxQuantity)}`;
    custom.min = String(minQuantity);
    custom.max = String(maxQuantity);
    part('custom-topup-hint').textContent = `เติมครั้งละ ${range} เพชร`;
    // Don't change the field while the user is typing.
    if (document.activeElement !== custom) custom.value = Number.isFinite(shop.quantity) ? String(shop.quantity) : '';
    // Read from the field and not from the shop, so the hint follows what is being typed, even
    // where the two differ.
    const wanted = custom.valueAsNumber;
    // An open order may exceed the current maximum, since its quantity is already settled and is
    // still to be summed up.
    const sound =
      Number.isSafeInteger(wanted) && wanted >= minQuantity && (wanted <= maxQuantity || !!shop.activeOrder);
    part('custom-topup-summary').textContent = sound
      ? customSummary(wanted, unitAmount, shop.now)
      : `กรอกจำนวนเต็ม ${range} เพชร`;
  }

  // Copies the open order's product into the choice, so the page shows what is being paid for.
  // Without an order the choice is left alone.
  function followOrder(): void {
    const order = shop.activeOrder;
    if (!order) return;
    const { id, kind, diamonds } = order.product;
    // Premium and bundle products are told apart by id, which is what the offer buttons compare
    // with; other products go by their kind.
    shop.kind = kind === 'premium' || kind === 'bundle' ? id : kind;
    if (kind === 'diamonds') shop.quantity = diamonds ?? 0;
  }

  // Redraws everything that depends on the choice. The open order is applied first, because the
  // field, the buttons and the summary all read the kind and quantity it sets.
  function update(): void {
    const { catalogue, player, busy, activeOrder } = shop;
    followOrder();
    drawCustom();
    // A pet already bought can't stay chosen, so the choice falls back to diamonds. An open order
    // is exempt, as it may be the purchase of that very pet.
    if (!activeOrder && shop.kind === 'oniu350' && player?.oniuPurchased) shop.kind = 'diamonds';

    const closed = busy || !catalogue;
    for (const pack of part('packs').querySelectorAll<HTMLButtonElement>('[data-quantity]')) {
      pack.disabled = busy || !!activeOrder;
      // A pack is marked if its quantity equals the chosen one, so typing 300 into the field also
      // marks the pack of 300.
      pack.ariaPressed = String(shop.kind === 'diamonds' && Number(pack.dataset.quantity) === shop.quantity);
    }
    // Sets one offer's button and the highlight of its card. Being disabled and being chosen are
    // independent, so an offer locked by an open order can still appear as the chosen one.
    const offer = (id: string, kind: string, disabled: boolean): void => {
      const button = part<HTMLButtonElement>(id);
      button.disabled = disabled;
      button.ariaPressed = String(shop.kind === kind);
      button.closest('.offer')?.classList.toggle('chosen', shop.kind === kind);
    };
    offer('choose-oniu', 'oniu350', closed || !!activeOrder || !!player?.oniuPurchased);
    offer('choose-appearance', 'appearance', closed || !!activeOrder);
    offer('choose-premium', 'premium30', closed || !!activeOrder);
    // Still clickable with an open order, as its dialog leads there.
    offer('choose-premium-year', 'premium365', closed);
    part('oniu-offer').hidden = !!player?.oniuPurchased;
    drawSummary();
  }

  // Fills in the name, description, extras, total and recipient of the choice, and then passes the
  // validity on to the checkout button.
  function drawSummary(): void {
    const { kind, quantity, player, profile, activeOrder, now } = shop;
    const diamonds = kind === 'diamonds';
    // The quantity matters for a new purchase of diamonds alone. Other products have no quantity
    // to check, and that of an open order is settled.
    const valid = !diamonds || !!activeOrder || validQuantity();
    const product = shop.product();
    const reward = diamonds && valid ? topupReward(quantity, now) : undefined;
    const label = diamonds && topupRewardLabel(quantity, now);
    const name = diamonds ? (valid ? `${count(quantity)} เพชร` : 'เลือกแพ็กเพชร') : (product?.name ?? 'Premium 30 วัน');
    const amount = diamonds ? quantity * (product?.unitAmount ?? 0) : product?.amount;
    // An open order shows its own amount, even if the catalogue's price now differs. Otherwise 500
    // diamonds at a unitAmount of 100 come to 50,000, and an invalid quantity leaves the total
    // undefined, shown as a dash.
    const total = activeOrder?.amount ?? (product && valid ? amount : undefined);

    part('summary-icon').innerHTML = diamonds || kind === 'oniu350' ? GEM.text : '♛';
    for (const id of ['summary-name', 'pay-name']) part(id).textContent = name;
    // The label is false for other products, which get their own description instead of the
    // promotion.
    part('summary-description').textContent = label
      ? `โปรโมชั่น${month(now)} · ${label} · โบนัสเพชรและของแถมเข้าคลังเมืองประเวศทุกครั้ง`
      : (DESCRIPTIONS[kind] ?? 'เพชรเข้าบัญชีเดียวกับเกม');
    part('summary-gifts').innerHTML = reward ? rewardIcons(reward).text : '';
    part('summary-total').innerHTML = total === undefined ? '—' : price(total).text;
    part('summary-recipient').textContent = player?.name ?? (profile?.account ? 'ยังไม่ได้สร้างตัวละคร' : 'เข้าสู่ระบบก่อนชำระ');
    drawCheckout(valid);
  }

  function drawCheckout(valid: boolean): void {
    const { busy, catalogue, profile, player, activeOrder } = shop;
    const ready = !busy && !!catalogue && !!profile;
    const mayBuy = valid && catalogue?.enabled && !player?.paymentHold;
    // An open order can be opened even if the shop is closed or the player is on payment hold, as
    // those block new purchases alone. Both cases wait until nothing is busy and catalogue and
    // profile have arrived.
    part<HTMLButtonElement>('checkout-button').disabled = !(ready && (activeOrder || mayBuy));
    part('checkout-button').textContent = checkoutLabel(shop);
    part('checkout-note').textContent = checkoutNote(shop);
  }

  // Sets the choice and redraws. The update may change it again, for example back to that of an
  // open order.
  function select(kind: string): void {
    shop.kind = kind;
    update();
  }

  press(part('packs'), '[data-quantity]', ({ dataset }) => {
    // The quantity has to be set before the selection, whose update draws the total from it.
    shop.quantity = Number(dataset.quantity);
    select('diamonds');
  });
  custom.addEventListener('input', () => {
    if (shop.busy || shop.activeOrder) return;
    // An empty field gives NaN, which is kept in the shop so that the quantity counts as invalid
    // and the checkout is disabled.
    shop.quantity = custom.valueAsNumber;
    select('diamonds');
  });
  part('choose-oniu').addEventListener('click', () => {
    select('oniu350');
    showCheckout();
  });
  part('choose-appearance').addEventListener('click', () => select('appearance'));
  part('choose-premium').addEventListener('click', () => {
    select('premium30');
    // Scrolls to the checkout just in windows up to 620 pixels wide.
    if (innerWidth <= 620) showCheckout();
  });

  return { draw, update, select, validQuantity };
}

/**
 * Describes price, diamonds and extras of a typed quantity. Without a reward the defaults make
 * every bonus 0 and the line ends after the extras.
 */
function customSummary(quantity: number, unitAmount: number, now: number): string {
  const {
    bonusDiamonds = 0,
    potions = 0,
    wards = 0,
    packs = [],
    unbonusedDiamonds = 0,
  } = topupReward(quantity, now) ?? {};
  const paid = `ชำระ ${baht(quantity * unitAmount)} บาท · รับรวม ${count(quantity + bonusDiamonds)} เพชร (ในตัว ${count(quantity)} + โบนัสเข้าคลัง ${count(bonusDiamonds)}) · ยาความชำนาญ ${potions} ขวด · ใบกันแตก ${wards} ใบ`;
  if (!packs.length) return paid;
  // Lists the packs the bonus was worked out from: one of 500 and one of 300 read as 500 × 1 + 300
  // × 1. A remainder that earns no bonus is added after them.
  const made = packs.map((pack) => `${count(pack.quantity)} × ${pack.count}`).join(' + ');
  const rest = unbonusedDiamonds ? ` · เศษ ${unbonusedDiamonds} เพชรไม่มีโบนัส` : '';
  return `${paid} · คำนวณจากแพ็ก ${made}${rest}`;
}

/**
 * The first condition that applies names the next step, so the order counts. Loading comes before
 * the sign-in check, as the account isn't known until the profile is there, and an open order
 * comes before a payment hold because it can still be viewed.
 */
function checkoutLabel({ busy, catalogue, profile, player, activeOrder }: Shop): string {
  if (busy) return 'กำลังดำเนินการ…';
  if (!catalogue || !profile) return 'กำลังโหลด…';
  if (!catalogue.enabled) return 'ยังไม่เปิดรับชำระ';
  if (!profile.account) return 'เข้าสู่ระบบเพื่อชำระ';
  if (!player) return 'สร้างตัวละครก่อนเติม';
  if (activeOrder) return 'ดูรายการที่กำลังดำเนินการ';
  if (player.paymentHold) return 'กรุณาติดต่อทีมงาน';
  return catalogue.method === 'manual' ? 'โอนเข้าบัญชีธนาคารและส่งสลิป ↗' : 'โอนเข้าบัญชีธนาคาร ↗';
}

/**
 * An open order and a payment hold come before the instructions for paying. Automatic checking is
 * tested before the manual method, which would otherwise promise approval by a person.
 */
function checkoutNote({ catalogue, player, activeOrder }: Shop): string {
  if (activeOrder) return 'มีรายการเดิมรอตรวจสอบ เปิดรายการเพื่อดูสถานะได้';
  if (player?.paymentHold) return 'บัญชีมีรายการชำระที่ต้องตรวจสอบ ติดต่อทีมงานพร้อมเลขรายการ';
  if (catalogue?.automaticVerification) return 'โอนตามยอดที่เลือก แล้วส่งสลิป\nระบบเพิ่มสิทธิ์อัตโนมัติเมื่อตรวจสลิปผ่าน';
  if (catalogue?.method === 'manual') return 'โอนตามยอดที่เลือก แล้วส่งสลิป\nเพชรหรือ Premium เพิ่มเมื่อผู้ดูแลอนุมัติ';
  return 'ตรวจสอบชื่อผู้รับก่อนชำระทุกครั้ง\nระบบเพิ่มสิทธิ์เมื่อยืนยันการชำระสำเร็จ';
}
