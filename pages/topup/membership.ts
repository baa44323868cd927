/*
 * Draws the account panel, the two membership dialogs and the purchase history from the shared
 * Shop state, and buys a month of membership with diamonds. The returned update() redraws these
 * parts, so it has to follow changes to that state. A month is paid for here with one request,
 * after which the shop is reloaded. A year is only described here: its button leads to the order
 * in progress or to the catalogue's checkout. The purchase key and the busy flag live in the
 * mount's closure, between clicks.
 */
import { DAY_MS } from '../../shared/economy/thai-day.ts';
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import { hold } from '../../client/kit/pressing/press.ts';
import type { PaymentOrder, PremiumReceipt, ShopPlayer } from '../../shared/types/payments.ts';
import { benefitsOf, PREMIUM_ADDS } from './benefits.ts';
import { type Catalogue, showCheckout, smoothly } from './catalogue.ts';
import { count, date, GEM, price, shortNumber, statusLabel } from './format.ts';
import { openGame, type Orders } from './orders.ts';
import { api, message, part, type Shop, tellError } from './shop.ts';

/** The account, its membership and its purchases. */

export interface Membership {
  /** The account, its dialogs and the history. */
  update(): void;
  openMonth(): void;
  openYear(): void;
}

/**
 * A payment hold cancels both ranks, and supporter also needs premium to be running. With now at
 * 100, premiumUntil 90 and supporterUntil 200 give neither. A time equal to now has already ended,
 * and missing times count as 0.
 */
function rankOf(player: ShopPlayer | undefined, now: number): { premium: boolean; supporter: boolean } {
  const premium = !player?.paymentHold && (player?.premiumUntil ?? 0) > now;
  return { premium, supporter: premium && (player?.supporterUntil ?? 0) > now };
}

/**
 * Adds listeners to fixed page elements, so a second call would make one click act twice.
 */
export function mountMembership(shop: Shop, catalogue: Catalogue, orders: Orders, signIn: () => void): Membership {
  const monthDialog = part<HTMLDialogElement>('premium-dialog');
  const yearDialog = part<HTMLDialogElement>('premium-year-dialog');
  // The player seen by the last update, kept to notice a change of account or character.
  let playerId: string | undefined;
  // Set before the request starts and cleared when it settles, so a second click in between does
  // nothing.
  let buying = false;
  /** The purchase's key, which stays the same for retries so that it is paid only once. */
  let purchaseKey: string | undefined;
  // The data behind the history now on the page, as JSON.
  let drawnHistory = '';

  function update(): void {
    const { player } = shop;
    // A new player must not inherit the previous one's purchase key, and the month dialog closes
    // because it was opened for someone else. Closing a dialog that isn't open does nothing.
    if (player?.id !== playerId) {
      playerId = player?.id;
      purchaseKey = undefined;
      monthDialog.close();
    }
    drawProfile();
    drawMonth();
    drawYear();
    drawHistory();
  }

  function drawProfile(): void {
    const { profile, player } = shop;
    const username = profile?.account?.username;
    const face = player?.appearance?.gender === 'female' ? 'female-01' : 'male-02';
    const source = `/assets/player-bases-v1/${face}/idle/south/0.png`;
    const portrait = part<HTMLImageElement>('appearance-face');
    // Compares the attribute, because the src property returns an absolute address that would
    // never equal this path. Skipping an equal value avoids reloading the portrait on updates.
    if (portrait.getAttribute('src') !== source) portrait.src = source;
    part('admin-link').hidden = !profile?.paymentAdmin;
    part('player-name').textContent = player?.name ?? username ?? 'ยังไม่ได้เข้าสู่ระบบ';
    part('wallet-diamonds').textContent = player ? count(player.diamonds) : '—';
    part('linked').hidden = !player;
    part('account-button').innerHTML = username
      ? markup`<span class="shop-user">${username} · </span>ออกจากระบบ`.text
      : 'เข้าสู่ระบบ ↗';
    part('account-button').title = username ? 'ออกจากบัญชีเดียวกันทั้งหน้าเติมและเกม' : 'เข้าสู่ระบบด้วยบัญชีเกม';
    part('wallet-premium').textContent = membershipLine(shop);
    const benefits = benefitsLine(shop);
    part('wallet-quota').textContent = benefits;
    part('wallet-quota').hidden = !benefits;
  }

  // A month for diamonds

  function drawMonth(): void {
    const { player, profile, premiumPrice } = shop;
    const diamonds = player?.diamonds ?? 0;
    // Exactly the price is enough. At a price of 300, a balance of 500 shows 200 left, while 120
    // shows 180 missing. Without a player the balance counts as 0, but the text asks for an
    // account instead.
    const enough = diamonds >= premiumPrice;
    part('premium-recipient').textContent = player?.name ?? 'เข้าสู่ระบบก่อนซื้อ';
    part('premium-balance').innerHTML = markup`${GEM}${player ? count(diamonds) : '—'}`.text;
    part('premium-diamond-price').textContent = count(premiumPrice);
    part('premium-after').textContent = !player
      ? 'เชื่อมบัญชีเกมก่อนซื้อ'
      : enough
        ? `หลังซื้อเหลือ ${count(diamonds - premiumPrice)} เพชร`
        : `ขาด ${count(premiumPrice - diamonds)} เพชร`;
    // The first obstacle wins: a purchase under way, then no account, no character, a payment hold
    // and finally too few diamonds. buyMonth checks in nearly the same order, so keep the two in
    // step.
    const label = (): string => {
      if (buying) return 'กำลังบันทึก…';
      if (!profile?.account) return 'เข้าสู่ระบบก่อนซื้อ';
      if (!player) return 'สร้างตัวละครก่อนซื้อ';
      if (player.paymentHold) return 'กรุณาติดต่อทีมงาน';
      return enough ? 'ยืนยันซื้อด้วยเพชร' : 'เพชรไม่พอ';
    };
    const buy = part<HTMLButtonElement>('premium-buy');
    buy.textContent = label();
    hold(buy, buying || !player || !!player.paymentHold || !enough);
    // Stays visible without a player too, since no balance is known to cover the price.
    part('premium-topup-link').hidden = !!player && enough;
  }

  function openMonth(): void {
    // Messages from an earlier purchase would otherwise still be there when the dialog opens
    // again.
    message('premium-error');
    message('premium-success');
    drawMonth();
    // showModal throws on a dialog that is already open without being modal, so an open one is
    // left as it is.
    if (!monthDialog.open) monthDialog.showModal();
  }

  async function buyMonth(): Promise<void> {
    // Taken once before any await, so the request describes the player and balance that the checks
    // below were made against.
    const { player, profile, premiumPrice } = shop;
    if (buying) return;
    if (!profile?.account) return signIn();
    if (!player) return openGame();
    if (player.diamonds < premiumPrice || player.paymentHold) return;
    buying = true;
    message('premium-error');
    message('premium-success');
    drawMonth();
    // A key left by a failed attempt is used again, so a retry after a lost reply counts as the
    // same purchase. Success or a change of player clears it.
    purchaseKey ??= crypto.randomUUID();
    try {
      const { receipt } = await api<{ receipt: { premiumUntil: number; balance: number } }>(
        '/api/payments/premium/diamonds',
        { requestKey: purchaseKey, expectedPlayerId: player.id, expectedBalance: player.diamonds },
      );
      // Cleared as soon as the request succeeds and before the reload, so the next purchase gets a
      // key of its own even if the reload fails.
      purchaseKey = undefined;
      const { premiumUntil, balance } = receipt;
      message('premium-success', `ซื้อสำเร็จ · Premium ถึง ${date(premiumUntil)} · เหลือ ${count(balance)} เพชร`);
      // The purchase has worked even if reloading fails.
      await shop.reload().catch((error: unknown) => tellError('notice', error));
    } catch (error) {
      tellError('premium-error', error);
      // A failed reload is ignored here so that the purchase's own error stays the one shown.
      await shop.reload().catch(() => {});
    } finally {
      // The flag has to fall before the redraw, or the button would keep its busy label.
      buying = false;
      drawMonth();
    }
  }

  // A year for money

  function drawYear(): void {
    const { player, now, activeOrder } = shop;
    // Uses 365 days while the product isn't available from the shop.
    const length = (shop.product('premium365')?.days ?? 365) * DAY_MS;
    // A year is added to whichever is later, now or the present end. With 10 days left the result
    // is 375 days from now; a lapsed or missing membership starts from now.
    const end = (until = 0): string => (player ? date(Math.max(now, until) + length) : '—');
    part('premium-year-recipient').textContent = player?.name ?? 'เข้าสู่ระบบและสร้างตัวละครก่อน';
    part('premium-year-until').textContent = end(player?.premiumUntil);
    part('premium-year-supporter-until').textContent = end(player?.supporterUntil);
    part('premium-year-continue').textContent = activeOrder ? 'ดูรายการที่กำลังดำเนินการ ↗' : 'ไปสรุปและชำระเงิน ↗';
  }

  function openYear(): void {
    drawYear();
    if (!yearDialog.open) yearDialog.showModal();
  }

  function continueYear(): void {
    yearDialog.close();
    // An order in progress takes precedence over starting another, as it does in checkout.
    if (shop.activeOrder) return orders.show(shop.activeOrder.id);
    catalogue.select('premium365');
    showCheckout();
  }

  // What has been bought

  function drawHistory(): void {
    const { profile, player, orders: placed, receipts } = shop;
    // Covers the account and player as well as the rows, because the empty list's wording depends
    // on them. Equal data leaves the page untouched.
    const signature = JSON.stringify([profile?.account, player?.id, placed, receipts]);
    if (signature === drawnHistory) return;
    drawnHistory = signature;
    // Orders and diamond receipts are separate lists with different time fields, so both are
    // reduced to a time and a row before sorting, newest first.
    const rows = [
      ...placed.map((order) => ({ at: order.createdAt, row: orderRow(order) })),
      ...receipts.map((receipt) => ({ at: receipt.purchasedAt, row: receiptRow(receipt) })),
    ].sort((a, b) => b.at - a.at);
    part('order-history').innerHTML = rows.length
      ? markup`${rows.map(({ row }) => row)}`.text
      : markup`<div class="history-empty"><span aria-hidden="true">▤</span>
          <p>${profile?.account ? 'ยังไม่มีรายการซื้อ' : 'เข้าสู่ระบบเพื่อดูรายการของคุณ'}</p>
          <small>${player ? 'เมื่อเติมเพชรหรือซื้อ Premium รายการจะแสดงที่นี่' : 'ตรวจสถานะและกลับมาชำระรายการเดิมได้ที่นี่'}</small></div>`
          .text;
  }

  part('open-premium-popup').addEventListener('click', openMonth);
  part('choose-premium-year').addEventListener('click', openYear);
  part('premium-buy').addEventListener('click', () => void buyMonth());
  part('premium-year-continue').addEventListener('click', continueYear);
  part('premium-topup-link').addEventListener('click', (event) => {
    event.preventDefault();
    // The modal dialog has to close first, since it covers the packs that the page then scrolls
    // to.
    monthDialog.close();
    catalogue.select('diamonds');
    part('packs').scrollIntoView({ behavior: smoothly(), block: 'center' });
  });

  return { update, openMonth, openYear };
}

/**
 * The hold comes first because rankOf reports no rank for it. Supporter is tested before premium,
 * as a supporter is also premium. The assertions hold because a rank requires its end time to be
 * later than now.
 */
function membershipLine({ profile, player, now }: Shop): string {
  const { premium, supporter } = rankOf(player, now);
  if (player?.paymentHold) return 'บัญชีอยู่ระหว่างตรวจสอบการชำระ';
  if (supporter) return `Diamond Supporter ถึง ${date(player!.supporterUntil!)}`;
  if (premium) return `Premium ถึง ${date(player!.premiumUntil!)}`;
  if (player) return `สมาชิกทั่วไป · ${PREMIUM_ADDS}`;
  return profile?.account ? 'สร้างตัวละครในเกมก่อน แล้วกลับมาที่หน้านี้' : 'เข้าสู่ระบบด้วยบัญชีเดียวกับเกม';
}

function benefitsLine({ player, now }: Shop): string {
  const { premium, supporter } = rankOf(player, now);
  if (!premium) return '';
  const { premiumUntil = 0, supporterUntil = 0 } = player!;
  // Plain premium may outlast supporter. With supporter ending on day 10 and premium on day 40,
  // the line adds that premium goes on until day 40.
  const after = supporter && premiumUntil > supporterUntil ? ` · Premium ธรรมดาต่อถึง ${date(premiumUntil)}` : '';
  return benefitsOf(supporter) + after;
}

/**
 * The data-order attribute is what the order dialog's listener on the history looks for. Receipt
 * rows lack it and so open nothing.
 */
const orderRow = ({ id, product, createdAt, amount, status }: PaymentOrder): Markup => markup`
  <button type="button" class="history-row" data-order="${id}">
    <span>${product.name}<small>${date(createdAt)} · #${shortNumber(id)}</small></span>
    <span>${price(amount)}<small class="status ${status}">${statusLabel(status) ?? 'กำลังตรวจสอบ'}</small></span></button>`;

const receiptRow = ({ purchasedAt, diamonds, premiumUntil }: PremiumReceipt): Markup => markup`
  <div class="history-row"><span>Premium 30 วัน<small>${date(purchasedAt)} · ซื้อด้วยเพชร</small></span>
    <span>${GEM}${count(diamonds)}<small class="status paid">สำเร็จ · ถึง ${date(premiumUntil)}</small></span></div>`;
