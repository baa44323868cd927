/*
 * Creates payment orders and shows one selected order in a dialog until it is paid or closed.
 * Checkout either reopens the active order or posts a new one, reloads the shop and then shows it.
 * The dialog's buttons post an action for shop.selectedOrder and reload, and update() then redraws
 * the open dialog from the new data. The views at the end are chosen by status and payment method
 * and return markup, while a timer running each second handles the payment code's expiry between
 * redraws.
 */
import { flag, type Markup, markup } from '../../client/kit/drawing/markup.ts';
import { press } from '../../client/kit/pressing/press.ts';
import { safePicture } from '../../client/kit/safe-address.ts';
import { minutesAndSeconds } from '../../shared/kit/numbers.ts';
import { type PaymentOrder, SLIP_BYTES } from '../../shared/types/payments.ts';
import { type Catalogue, rewardIcons } from './catalogue.ts';
import { baht, count, GEM, isFinal, price, shortNumber, statusLabel } from './format.ts';
import { keyName, requestKey } from './request-keys.ts';
import { api, message, part, type Shop } from './shop.ts';

/** Checkout, and the dialog that follows an order to its end. */

const SLIP_TYPES = ['image/png', 'image/jpeg'];
const QR_SIDE = 1024;
const NO_FILE = 'ยังไม่ได้เลือกไฟล์';

/**
 * Read once at load from the page's query; the value of the parameter doesn't matter.
 */
const embedded = new URLSearchParams(location.search).has('embed');

/** Opens the game, but never inside the frame that the game shows the shop in. */
export function openGame(): void {
  if (embedded) window.open('/play', '_blank', 'noopener');
  else location.assign('/play');
}

export interface Orders {
  show(id: string): void;
  /** Updates the open dialog. */
  update(): void;
}

export function mountOrders(shop: Shop, catalogue: Catalogue, signIn: () => void): Orders {
  const dialog = part<HTMLDialogElement>('order-dialog');
  const content = part('order-content');
  // JSON of what the dialog's content was built from. An empty string forces the next draw to
  // rebuild.
  let drawn = '';

  // Looks the order up afresh on each draw, so a reload's new status is picked up. An id outside
  // the loaded list gives undefined, and draw then changes nothing.
  const selected = (): PaymentOrder | undefined => shop.orders.find(({ id }) => id === shop.selectedOrder);

  // The order must already be in shop.orders, because draw finds it there. The selection is set
  // and the old signature dropped before drawing, so the dialog opens with content built for this
  // order.
  function show(id: string): void {
    shop.selectedOrder = id;
    drawn = '';
    message('order-error');
    draw();
    if (!dialog.open) dialog.showModal();
  }

  function draw(): void {
    const order = selected();
    if (!order) return;
    const recipient = shop.player?.name ?? '';
    // Covers what view is given. Equal data leaves the elements alone, which keeps a chosen slip
    // file and a prepared QR link through repeated updates.
    const signature = JSON.stringify([order, shop.busy, recipient]);
    if (signature !== drawn) {
      drawn = signature;
      content.innerHTML = view(order, recipient, shop.busy).text;
      // Runs after the markup is in place because it searches for the new elements. It isn't
      // awaited, so the dialog appears before the picture is ready.
      void offerPicture(order);
    }
    // The timer's paragraph is rendered empty, so it is filled here rather than up to a second
    // later.
    runClock();
  }

  /** Hides expired payment codes, even while the server can't be reached. */
  function runClock(): void {
    // Absent unless qrPayment has drawn a code, which makes the tick harmless for other orders.
    const line = content.querySelector<HTMLElement>('[data-expires]');
    if (!line) return;
    // Rounds up and stops at 0: 90,400 ms left shows as 91 seconds, and the code counts as expired
    // only once no time remains.
    const left = Math.max(0, Math.ceil((Number(line.dataset.expires) - shop.now) / 1000));
    line.textContent = left ? `QR หมดอายุใน ${minutesAndSeconds(left)}` : 'QR หมดอายุแล้ว · กดตรวจสถานะก่อนทำรายการใหม่';
    for (const offered of content.querySelectorAll<HTMLElement>('.qr-block, .order-steps, #save-qr'))
      offered.hidden = !left;
  }

  /** Offers the payment code as a picture, for paying on the same phone. */
  async function offerPicture({ id }: PaymentOrder): Promise<void> {
    // Transfers and closed orders have neither element, so there is nothing to prepare.
    const picture = content.querySelector<HTMLImageElement>('#qr-image');
    const link = content.querySelector<HTMLAnchorElement>('#save-qr');
    if (!picture || !link) return;
    try {
      // The picture must be loaded and decoded before it can be copied to a canvas.
      await picture.decode();
    } catch {
      // A redraw during the wait replaces this image, and its failure then no longer concerns what
      // is on screen.
      if (picture.isConnected) message('order-error', 'โหลด QR ไม่สำเร็จ กรุณากดตรวจสถานะ');
      return;
    }
    try {
      // Throws if the browser refuses to export the canvas, as it does for a picture from another
      // origin without permission. The link then stays disabled.
      link.href = asPng(picture);
      link.download = `vesperun-${shortNumber(id)}.png`;
      // The click handler below blocks the link only while this attribute is present, so removing
      // it is what turns the download on.
      link.removeAttribute('aria-disabled');
    } catch {
      message('order-error', 'เตรียมภาพไม่สำเร็จ กรุณาตรวจสถานะแล้วลองใหม่');
    }
  }

  async function checkout(): Promise<void> {
    // Read before any await, so the player can later be compared with whoever is signed in by
    // then.
    const { busy, profile, player, activeOrder, kind, quantity } = shop;
    const product = shop.product();
    if (busy || !shop.catalogue || !profile) return;
    if (!profile.account) return signIn();
    if (!player) return openGame();
    // Comes before the product checks, so an order in progress can be reopened even when the
    // present selection couldn't be bought.
    if (activeOrder) return show(activeOrder.id);
    // Other kinds send no quantity, since the number in the shop's state belongs to diamonds.
    const diamonds = kind === 'diamonds' ? quantity : undefined;
    // A payment hold bars every product, and the oniu350 kind is also barred once the player has
    // oniuPurchased set.
    const barred = player.paymentHold || (kind === 'oniu350' && player.oniuPurchased);
    if (!product || !shop.catalogue.enabled || barred || (kind === 'diamonds' && !catalogue.validQuantity())) return;
    await shop.act('notice', async () => {
      // keyName receives the player, product and quantity, which are the details that set one
      // purchase apart from another.
      const purchase = {
        productId: product.id,
        quantity: diamonds,
        requestKey: requestKey(keyName(player.id, product.id, diamonds)),
        expectedPlayerId: player.id,
      };
      try {
        const { order } = await api<{ order: PaymentOrder }>('/api/payments/orders', purchase);
        // show needs the order in the reloaded list. It is skipped if the player changed during
        // the requests, so one player's order doesn't open for another.
        await shop.reload();
        if (shop.player?.id === player.id && shop.orders.some(({ id }) => id === order.id)) show(order.id);
      } catch (error) {
        // The order may have been created in spite of the error.
        await shop.reload().catch(() => {});
        // Thrown again after the reload so that shop.act still receives the original error. A
        // failure of the reload itself is dropped.
        throw error;
      }
    });
  }

  // Relies on selectedOrder being set, which holds because the controls that call it are drawn
  // inside an order's dialog. The reload brings in the status that the action produced.
  const change = (action: string, body: object = {}): Promise<boolean> =>
    shop.act('order-error', async () => {
      await api(`/api/payments/orders/${encodeURIComponent(shop.selectedOrder!)}/${action}`, body);
      await shop.reload();
    });

  async function sendSlip(form: HTMLFormElement): Promise<void> {
    // Taken from the form before change starts, as a redraw during the request would replace the
    // input and lose the file.
    const slip = form.querySelector<HTMLInputElement>('#slip-file')!.files?.[0];
    if (!slip) return;
    // A file of exactly SLIP_BYTES passes. The type is the one the browser reports, so this checks
    // the label and not the contents.
    if (slip.size > SLIP_BYTES || !SLIP_TYPES.includes(slip.type))
      return message('order-error', 'ใช้ภาพ PNG หรือ JPEG ไม่เกิน 3 MB');
    await change('slip', slip);
  }

  part('checkout-button').addEventListener('click', () => void checkout());
  press(part('order-history'), '[data-order]', ({ dataset }) => show(dataset.order!));
  // These listeners sit on the container because draw replaces its children; listeners on the
  // buttons themselves would vanish with them.
  press(content, '#refresh-order', () => change('refresh'));
  press(content, '#cancel-manual-order', () => change('cancel'));
  press(content, '#save-qr[aria-disabled]', (_, event) => event.preventDefault());
  content.addEventListener('change', ({ target }) => {
    const { files } = target as HTMLInputElement;
    // The file input is visually hidden, so the chosen name is written out here. Clearing the
    // choice brings back the placeholder.
    part('slip-file-name').textContent = files?.[0]?.name ?? NO_FILE;
  });
  content.addEventListener('submit', (event) => {
    event.preventDefault();
    void sendSlip(event.target as HTMLFormElement);
  });
  dialog.addEventListener('close', () => (drawn = ''));
  // Runs for as long as the page lives, with the dialog open or closed.
  setInterval(runClock, 1000);

  return {
    show,
    // A cleared selection closes the dialog. Otherwise it is redrawn only while open, so an update
    // never reopens one that the user has closed.
    update() {
      if (!shop.selectedOrder) dialog.close();
      else if (dialog.open) draw();
    },
  };
}

function asPng(picture: HTMLImageElement): string {
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = QR_SIDE;
  const ctx = canvas.getContext('2d')!;
  // Smoothing would blur the edges of the code's squares when it is enlarged.
  ctx.imageSmoothingEnabled = false;
  // Transparent parts of the picture become white, which keeps the code's contrast on dark
  // backgrounds.
  ctx.fillStyle = '#fff';
  ctx.fillRect(0, 0, QR_SIDE, QR_SIDE);
  ctx.drawImage(picture, 0, 0, QR_SIDE, QR_SIDE);
  return canvas.toDataURL('image/png');
}

const TEST_LINE = 'รายการทดสอบ · สิทธิ์ในฐานข้อมูลทดสอบเท่านั้น';
const TEST_TRANSFER = 'ทดสอบระบบเท่านั้น · บัญชีธนาคารเป็นบัญชีจริง กรุณาอย่าโอนเงิน ใช้ภาพตัวอย่างสำหรับทดสอบ Submit';

/**
 * Gives false for orders in other modes, so the templates that include it have no notice to show.
 */
const testLine = ({ mode }: PaymentOrder, text = TEST_LINE): Markup | false =>
  mode === 'test' && markup`<p class="test-line">${text}</p>`;

const amountLine = ({ amount }: PaymentOrder): Markup => markup`<p class="order-amount">${price(amount)}</p>`;

/**
 * A paid order that still awaits verification doesn't get the success view; it stays with the view
 * for its payment method.
 */
function view(order: PaymentOrder, recipient: string, busy: boolean): Markup {
  if (order.status === 'paid' && !order.awaitingVerification) return result(order, recipient);
  return order.method === 'manual' ? transfer(order, recipient, busy) : qrPayment(order, recipient, busy);
}

const receiptLines = ({ id, product }: PaymentOrder, recipient: string, verb = 'รับเข้า'): Markup =>
  markup`<p class="muted">${product.name} · ${verb} ${recipient}<br />เลขรายการ ${id}</p>`;

function result(order: PaymentOrder, recipient: string): Markup {
  const { product, promotion } = order;
  // Diamonds show their amount and an appearance product shows one change; other kinds fall back
  // to the product's name.
  const got =
    product.kind === 'diamonds'
      ? `${count(product.diamonds ?? 0)} เพชร`
      : product.kind === 'appearance'
        ? 'สิทธิ์เปลี่ยนรูปลักษณ์ 1 ครั้ง'
        : product.name;
  return markup`
    <div class="order-result"><span class="order-check" aria-hidden="true">✓</span><h2>พร้อมลุยต่อแล้ว!</h2>
      ${receiptLines(order, recipient)}
      <p>${GEM}ได้รับ ${got}แล้ว<br />ยอดในหน้านี้และในเกมเชื่อมถึงกัน</p>
      ${
        promotion &&
        markup`<p>${GEM} โบนัส ${count(promotion.bonusDiamonds)} เพชร<br />รับแล้วในคลังเมืองประเวศ</p>${rewardIcons(promotion)}`
      }
      ${testLine(order)}
      <a class="button" href="/play" target="_blank" rel="noopener">เข้าเกม ↗</a></div>`;
}

function qrPayment(order: PaymentOrder, recipient: string, busy: boolean): Markup {
  const { id, status, awaitingVerification, amount, qrUrl, expiresAt } = order;
  // Awaiting verification keeps even a final status open, so an expired order in that state can
  // still show its code.
  const closed = isFinal(status) && !awaitingVerification;
  // Falsy when the order is closed or has no picture address. That one value decides between the
  // code and the explanation, and whether the save link appears. A missing expiry becomes 0, which
  // runClock treats as expired.
  const code =
    !closed &&
    qrUrl &&
    markup`
      <div class="qr-block"><img id="qr-image" src="${safePicture(qrUrl)}" width="240" height="240"
        alt="QR ช่องทางเดิมสำหรับรายการ ${shortNumber(id)}" /></div>
      <p class="order-timer" data-expires="${expiresAt ?? 0}"></p>
      <ol class="order-steps"><li>สแกน QR ด้วยแอปธนาคาร หรือบันทึกภาพเพื่อเปิดจากมือถือเครื่องเดียว</li>
        <li>ตรวจผู้รับและยอด ${baht(amount)} บาท แล้วชำระ</li>
        <li>กลับมาที่หน้านี้ ระบบจะอัปเดตสถานะเมื่อยืนยันสำเร็จ</li></ol>`;
  // Review is tested first because it isn't final and would otherwise get the general waiting
  // text.
  const state =
    status === 'review'
      ? 'กรุณาติดต่อทีมงานพร้อมเลขรายการ เพื่อตรวจสอบการชำระ'
      : closed
        ? 'รายการนี้ปิดแล้ว คุณเลือกแพ็กเกจเพื่อสร้างรายการใหม่ได้'
        : 'กำลังตรวจสอบรายการเดิม กรุณาอย่าชำระซ้ำ คุณปิดหน้านี้และกลับมาดูประวัติได้';
  return markup`
    <h2>${statusLabel(status) ?? 'กำลังตรวจสอบ'}</h2>${receiptLines(order, recipient)}${testLine(order)}${amountLine(order)}
    ${code || markup`<p>${state}</p>`}
    <div class="order-actions">
      ${code && markup`<a id="save-qr" class="button-quiet" aria-disabled="true">บันทึกภาพ QR</a>`}
      ${refreshButton('ตรวจสถานะ ↻', busy)}</div>`;
}

const refreshButton = (label: string, busy: boolean): Markup =>
  markup`<button type="button" id="refresh-order" class="button"${flag('disabled', busy)}>${label}</button>`;

function transfer(order: PaymentOrder, recipient: string, busy: boolean): Markup {
  const { status, automaticVerification } = order;
  // Pending is the one state that offers the slip form and the cancel button; the others get an
  // explanation and a refresh button.
  const pending = status === 'pending';
  // Changes the button's label only. Both labels send the same refresh action.
  const recheck = status === 'submitted' && automaticVerification;
  return markup`
    <h2>${pending ? 'โอนเงินและส่งสลิป' : (statusLabel(status) ?? '')}</h2>
    ${receiptLines(order, recipient, 'รับสิทธิ์เข้า')}${testLine(order, TEST_TRANSFER)}${amountLine(order)}
    ${pending ? slipForm(order, busy) : transferState(order)}
    <div class="order-actions">${refreshButton(recheck ? 'ตรวจสลิปอีกครั้ง ↻' : 'อัปเดตสถานะ ↻', busy)}
      ${
        pending &&
        markup`<button type="button" id="cancel-manual-order" class="button-quiet"${flag('disabled', busy)}>ยังไม่ได้โอน · ยกเลิกรายการนี้</button>`
      }</div>`;
}

function slipForm({ id, amount, payeeName, payee, automaticVerification }: PaymentOrder, busy: boolean): Markup {
  // Picks the busy label, the normal label and the rule together, so the form's promise matches
  // how the slip will be checked.
  const [sending, send, rule] = automaticVerification
    ? ['กำลังอัปโหลดและตรวจสลิป…', 'ส่งสลิปและตรวจอัตโนมัติ', 'ต้องเห็น QR ตรวจสอบบนสลิปชัดเจน ระบบเพิ่มสิทธิ์อัตโนมัติเมื่อตรวจผ่าน']
    : ['กำลังส่งสลิป…', 'ส่งสลิปให้ตรวจ', 'ผู้ดูแลตรวจยอดก่อนเพิ่มสิทธิ์'];
  // Inside the game's frame the form adds a link that opens this order in a separate tab, for when
  // the file picker doesn't work there.
  return markup`
    <p>บัญชีรับเงิน: <b>${payeeName}</b><br />กรอกยอด <b>${baht(amount)} บาท</b> และตรวจชื่อผู้รับในแอปธนาคารก่อนโอน</p>
    ${
      payee &&
      markup`<section class="card payee" aria-label="บัญชีธนาคารสำหรับโอน"><b>${payee.bank}</b>
        <p>เลขบัญชี <strong>${payee.account}</strong></p><p>ชื่อบัญชี ${payeeName}</p>
        <small class="muted">เลือกโอนเข้าบัญชีธนาคาร แล้วกรอกเลขบัญชีนี้ ตรวจชื่อผู้รับและยอดก่อนยืนยัน</small></section>`
    }
    <form id="slip-form" class="slip-form"><p>แนบสลิปหลังโอน</p>
      <label class="button-quiet">เลือกรูปสลิปจากเครื่อง
        <input type="file" id="slip-file" class="visually-hidden" accept="${SLIP_TYPES.join()}" required
          aria-label="เลือกรูปสลิปจากเครื่อง" /></label>
      <span id="slip-file-name">${NO_FILE}</span>
      ${
        embedded &&
        markup`<a href="/topup?order=${encodeURIComponent(id)}" target="_blank" rel="noopener">เลือกไฟล์ไม่ได้? เปิดหน้าแนบสลิป ↗</a>`
      }
      <small class="muted">ไฟล์ PNG หรือ JPEG ไม่เกิน 3 MB · ${rule}</small>
      <button class="button"${flag('disabled', busy)}>${busy ? sending : send}</button></form>`;
}

function transferState({ status, automaticVerification, reviewNote, slipUrl }: PaymentOrder): Markup {
  // Used only for the submitted status. With automatic checking, a slip still in that state has
  // been stored but has granted nothing yet.
  const submitted = automaticVerification
    ? 'เก็บสลิปแล้ว แต่ยังไม่ได้เพิ่มสิทธิ์ ตรวจสลิปอีกครั้งได้หลัง 1 นาที หรือให้ทีมงานตรวจต่อ · กรุณาอย่าโอนซ้ำ'
    : 'ได้รับสลิปแล้ว กำลังรอผู้ดูแลตรวจยอดเข้าบัญชีธนาคาร เมื่ออนุมัติแล้วจึงได้รับสิทธิ์';
  // Reversed has its own text because the entitlement was taken back; the remaining states share
  // the closed message.
  const state =
    status === 'submitted'
      ? submitted
      : status === 'reversed'
        ? 'ผู้ดูแลแก้ไขการยืนยันรายการนี้ และหักสิทธิ์ที่เพิ่มผิดแล้ว · ติดต่อทีมงานหากมีการชำระเงินจริง'
        : 'รายการนี้ปิดแล้ว';
  return markup`
    <p>${state}${reviewNote && markup`<br />หมายเหตุ: ${reviewNote}`}</p>
    ${slipUrl && markup`<details><summary>ดูสลิปที่ส่ง</summary><img src="${safePicture(slipUrl)}" alt="สลิปของรายการนี้" /></details>`}`;
}
