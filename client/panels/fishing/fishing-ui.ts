/*
 * Shows either the fishing shop or the pier, depending on whom the player is interacting with, and
 * sends the fishing commands. The layouts SHOP and PIER are built once from constants, with named
 * places for everything that depends on the player. Each render puts the right layout in the root,
 * binds the buttons if it was newly drawn, and then writes the current stock, texts, bars and
 * button locks into those places. Commands travel as JSON in the buttons' data-fishing attribute,
 * from ask in the markup to the handler in bind.
 */
import { spendableGold } from '../../../shared/economy/activity-gold.ts';
import { premiumActive } from '../../../shared/economy/trade.ts';
import {
  CHANCE_WITHOUT_BAIT,
  FISH_CATALOG,
  FISH_GROUPS,
  FISH_TYPES,
  fishChance,
  FISHING_ITEMS,
  FISHING_KEEPER,
  FISHING_XP,
  fishingProgression,
} from '../../../shared/items/fishing.ts';
import { maySellFish } from '../../../shared/items/parting.ts';
import { ITEMS } from '../../../shared/items/rules.ts';
import type { CommandResult, Fields } from '../../../shared/types/commands.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import type { Game } from '../../core/game.ts';
import type { Panel } from '../../core/panels.ts';
import { write } from '../../kit/drawing/write.ts';
import { itemIcon } from '../../icons/item-icons.ts';
import { signatureOf } from '../../kit/drawing/json.ts';
import { type Markup, markup } from '../../kit/drawing/markup.ts';
import { hold, press } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import { buyAloud, purchase } from '../common/counter.ts';
import { fishingCatalog } from './fishing-catalog.ts';

/** The fishing shop and the pier. Each is drawn once and then updated in place. */

const ROD_PRICE = FISHING_ITEMS.fishingRod!.price!;
const BAIT_PRICE = FISHING_ITEMS.fishingBait!.price!;
const KINDS = FISH_TYPES.length;
const { easy, medium, rare } = FISH_GROUPS;
const EASY_KINDS = Object.values(FISH_CATALOG).filter(({ group }) => group === 'easy').length;
/**
 * This one fish supplies the chance that the mastery card prints for every rare kind, so the text
 * holds only while the rare kinds share the same chance.
 */
const RARE_FISH = 'pondSilverArowana';

export const FISHING: Panel = {
  talk: { with: ['fishing'] },
  casual: true,
  // Premium enters as the computed yes or no, not as its end time, so the signature changes when
  // premium runs out even if no stored field does. Player data that render starts to use belongs
  // here as well.
  signature: ({ self }: StateSnapshot) =>
    signatureOf([
      ...[self.interaction?.id, self.inventory, self.coins, self.activityGold, self.paymentHold],
      ...[self.skills?.fishing, self.fishing, isPremium(self)],
    ]),
  // The layout must be in place before anything is written, since the writers look up their
  // elements in the root and expect to find them. Binding depends on the result of redraw, so
  // updates in place don't bind the buttons again.
  render: function renderFishing(root, game) {
    const { self } = game.state!;
    const shop = self.interaction?.id === FISHING_KEEPER.id;
    if (redraw(root, shop ? SHOP : PIER)) bind(root, game);
    const stock = stockOf(self);
    show(root, 'stock', shop ? stock.line : `${stock.line} · ตกปลาได้ไม่จำกัดเวลาและจำนวนครั้ง`);
    if (shop) followShop(root, self, stock);
    else followPier(root, self, stock);
  },
  // An update is the same work as a render, because render leaves an existing layout standing and
  // only rewrites its places.
  refresh(root, game) {
    FISHING.render(root, game);
    return true;
  },
};

/**
 * Server time is preferred so that a wrong device clock doesn't decide whether premium still runs;
 * the local clock is the fallback when the state has no time.
 */
const isPremium = (self: SelfState): boolean => premiumActive(self, self.serverTime ?? Date.now());

interface Stock {
  rods: number;
  bait: number;
  fish: number;
  line: string;
}

const FISH: ReadonlySet<string> = new Set(FISH_TYPES);

/**
 * Counts inventory entries, one for each unit. Fish bound to another player are left out, while
 * unbound fish and those bound to this player count. The line is the ready text for the stock
 * place in either layout.
 */
function stockOf({ id, inventory, coins }: SelfState): Stock {
  const count = (fits: (unit: (typeof inventory)[number]) => boolean): number => inventory.filter(fits).length;
  const rods = count(({ type }) => type === 'fishingRod');
  const bait = count(({ type }) => type === 'fishingBait');
  const fish = count(({ type, boundTo }) => FISH.has(type) && (!boundTo || boundTo === id));
  return { rods, bait, fish, line: `เบ็ด ${rods} · เหยื่อ ${bait} · ปลา ${fish} · เหรียญ ${coins}` };
}

// Drawn once

const ask = (label: string, fields: Fields<'fishing'>, style = 'button'): Markup =>
  markup`<button type="button" class="${style}" data-fishing="${JSON.stringify(fields)}">${label}</button>`;

const buy = (label: string, itemType: string, quantity: number): Markup =>
  ask(label, { action: 'buy', itemType, quantity });

/**
 * Both layouts get the stock place and the leave button from here; render writes the stock for
 * either one, so the place must stay in this shared part.
 */
const frame = (title: string, parts: Markup): Markup => markup`
  <small class="eyebrow" translate="no">REDIRA · FISHING PIER</small>
  <h2>${title}</h2>
  <figure class="fishing-cover"><img src="/assets/fishing-cover-v1/cover.png" width="688" height="256" alt="ท่าน้ำลุงชื่นยามค่ำ" />
    <figcaption>พักจากโลกข้างนอกสักครู่</figcaption></figure>
  ${parts}
  <p class="fishing-stock" data-show="stock"></p>
  <button type="button" class="button-quiet" data-leave>กลับสู่เมือง</button>`;

/**
 * The number and order of the command buttons matter: rod, one bait, ten baits, sell. followShop
 * locks them by position, so a button added or moved here needs the same change there. The catalog
 * inside contains no such buttons and doesn't shift the positions.
 */
const SHOP = frame(
  'ร้านเบ็ดลุงชื่น · ขายปลา',
  markup`
    <blockquote class="bubble">“ปลาในบ่อมี ${KINDS} ชนิดนะ ใส่เหยื่อ: หาง่าย ${easy.chance}% กลาง ${medium.chance}% หายาก ${rare.chance}% · ไม่ใส่เหยื่อ: ปลาหาง่าย ${EASY_KINDS} ชนิด”</blockquote>
    <article class="goods">${itemIcon('fishingRod')}
      <div><strong>เบ็ดไม้ไผ่ธรรมดา</strong><p class="muted">${ROD_PRICE} เหรียญ · ซื้อครั้งเดียวใช้ต่อได้<br />ไม่ใช้เหยื่อได้ปลาหาง่าย · ใส่เหยื่อสุ่มครบ ${KINDS} ชนิด</p></div>
      ${buy(`ซื้อเบ็ด · ${ROD_PRICE}`, 'fishingRod', 1)}</article>
    <article class="goods">${itemIcon('fishingBait')}
      <div><strong>เหยื่อไส้เดือน</strong><p class="muted">${BAIT_PRICE} เหรียญ / ชิ้น · ใช้เมื่อเลือกใส่เหยื่อ<br />ตก Auto ใช้เหยื่อ 1 ชิ้นต่อรอบ</p></div>
      <span class="goods-buttons">${buy(`1 ชิ้น · ${BAIT_PRICE}`, 'fishingBait', 1)}${buy(`10 ชิ้น · ${BAIT_PRICE * 10}`, 'fishingBait', 10)}</span></article>
    <details class="card"><summary>ดูภาพปลาทั้ง ${KINDS} ชนิดและราคาขาย</summary>${fishingCatalog()}</details>
    ${ask('ขายปลาทั้งหมด', { action: 'sell' })}
    <p class="muted">ปลาทุกตัวขายให้ลุงชื่นได้เหรียญปกติ · เทรดหรือขายให้ผู้เล่นคนอื่นก็ได้</p>`,
);

const bar = (name: string, label: string): Markup =>
  markup`<div class="bar" role="progressbar" data-bar="${name}" aria-label="${label}" aria-valuemin="0" aria-valuemax="100"><span></span></div>`;

/**
 * The command buttons come in the order cast without bait, cast with bait, cancel, which is the
 * order of the locks in followPier. Every data-show and data-bar name used by followPier and
 * showMastery must exist here.
 */
const PIER = frame(
  'ท่าน้ำลุงชื่น',
  markup`
    <p>กดเริ่มครั้งเดียว ตัวละครจะโยนเบ็ด รอปลา ดึง และตกต่อให้อัตโนมัติ<br />
      <span class="muted">หยุดเมื่อกดเก็บเบ็ด เดินออกจากจุด เหยื่อหมด หรือกระเป๋าเต็ม</span></p>
    <section class="card fishing-reel">
      <p role="status" data-show="status"></p>
      <p data-show="missing"></p>
      <p class="fishing-pull"><span>แรงดึงปลา</span><b data-show="pull"></b></p>
      ${bar('pull', 'แรงดึงปลา')}
    </section>
    <p class="muted">ไม่ใช้เหยื่อ: ได้ปลาหาง่าย ${EASY_KINDS} ชนิด ชนิดละ ${CHANCE_WITHOUT_BAIT}%<br />ใส่เหยื่อ: สุ่มครบ ${KINDS} ชนิด หาง่าย ${easy.chance}% · กลาง ${medium.chance}% · หายาก ${rare.chance}%</p>
    <section class="card fishing-mastery">
      <strong data-show="level"></strong><p data-show="chance"></p>
      ${bar('mastery', 'ความชำนาญตกปลา')}
      <small data-show="next"></small>
    </section>
    <div class="fishing-casts in-reach">
      ${ask('ตก Auto · ไม่ใช้เหยื่อ', { action: 'cast', useBait: false, auto: true })}
      ${ask('ตก Auto · ใช้เหยื่อ', { action: 'cast', useBait: true, auto: true })}
      ${ask('เก็บเบ็ด · หยุด Auto', { action: 'cancel' }, 'button-quiet')}</div>`,
);

/**
 * The handler reads its command back from the pressed button. Only buying goes through purchase,
 * with the total for the quantity: at a price of 3, ten units are announced as 30. The inner ask
 * hides the markup helper of the same name and is called inside the callback, so a purchase sends
 * nothing until that callback runs.
 */
function bind(root: HTMLElement, game: Game): void {
  press(root, '[data-fishing]', (button) => {
    const fields = JSON.parse(button.dataset.fishing!);
    const ask = (): Promise<CommandResult | undefined> => game.send('fishing', fields);
    if (fields.action !== 'buy') return ask();
    const { name, price = 0 } = ITEMS[fields.itemType]!;
    return purchase(button, price * fields.quantity, () => buyAloud(game, ask(), name, fields.quantity));
  });
  press(root, '[data-leave]', () => game.openPanel('world'));
}

// Updated

const show = (root: HTMLElement, name: string, text: string): void =>
  write(root.querySelector(`[data-show="${name}"]`)!, text);

/**
 * The spoken value is rounded while the width keeps its fraction: 33.4 gives 33 for assistive
 * technology and a width of 33.4%. Nothing is clamped here, so callers must pass at most 100.
 */
function fill(root: HTMLElement, name: string, percent: number): void {
  const meter = root.querySelector(`[data-bar="${name}"]`)!;
  meter.setAttribute('aria-valuenow', String(Math.round(percent)));
  (meter.firstElementChild as HTMLElement).style.width = `${percent}%`;
}

/** Disables or enables the buttons; `locks` is in their order. */
function lock(root: HTMLElement, locks: readonly boolean[]): void {
  // The quiet leave button isn't matched, as it has no data-fishing. There must be at least as
  // many matching buttons as locks, since each lock is paired with the button at its index.
  const buttons = root.querySelectorAll<HTMLButtonElement>('[data-fishing]');
  locks.forEach((locked, i) => hold(buttons[i]!, locked));
}

/**
 * A payment hold locks everything. A second rod can't be bought while one is owned, and each bait
 * button has its own limit: at a bait price of 2 and 15 to spend, one bait is open and ten are
 * locked. Selling asks maySellFish for each unit instead of using the fish count from the stock.
 */
function followShop(root: HTMLElement, self: SelfState, { rods }: Stock): void {
  const held = !!self.paymentHold;
  const cash = spendableGold(self);
  lock(root, [
    held || rods > 0 || cash < ROD_PRICE,
    held || cash < BAIT_PRICE,
    held || cash < 10 * BAIT_PRICE,
    held || !self.inventory.some((unit) => maySellFish(self, unit)),
  ]);
}

/**
 * Progress is capped at 100 for both the text and the bar, and a player who isn't fishing gets 0.
 */
function followPier(root: HTMLElement, self: SelfState, { rods, bait }: Stock): void {
  const { fishing, paymentHold } = self;
  const progress = fishing?.progress ?? 0;
  showMastery(root, self);
  show(root, 'status', statusOf(fishing));
  show(root, 'missing', rods ? '' : 'ซื้อเบ็ดจากลุงชื่นก่อน');
  show(root, 'pull', `${Math.min(100, Math.round(progress))}%`);
  fill(root, 'pull', Math.min(100, progress));
  // Between automatic casts the phase is done while auto is still set; that counts as active, so
  // the cancel button stays usable and no second cast can be started.
  const active = !!fishing && (fishing.phase !== 'done' || !!fishing.auto);
  // True here means that no cast may begin: one is running, there is no rod, or a payment is on
  // hold. Casting with bait additionally needs bait, and cancelling needs only a running cast.
  const idle = active || !rods || !!paymentHold;
  lock(root, [idle, idle || !bait, !active]);
}

/**
 * Phases other than waiting and reeling are treated as finished and show the result, followed by a
 * note that fishing goes on if auto is set.
 */
function statusOf(fishing: SelfState['fishing']): string {
  if (!fishing) return 'เลือกตก Auto เพื่อเริ่ม';
  const { phase, countdownSeconds, result = '', auto } = fishing;
  if (phase === 'waiting') return `โยนเบ็ดแล้ว · ปลาจะกินเบ็ดใน ${countdownSeconds} วินาที`;
  if (phase === 'reeling') return 'ปลากินเบ็ดแล้ว · กำลังดึงอัตโนมัติ';
  return auto ? `${result} · กำลังตกต่อ…` : result;
}

function showMastery(root: HTMLElement, self: SelfState): void {
  const premium = isPremium(self);
  const { level, total, rareBonus, xp, nextXp } = fishingProgression(self.skills?.fishing);
  const bonus = Math.round(rareBonus * 100);
  // Rounding to three decimals and converting back to a number drops trailing zeros, so 1.5 is
  // shown as 1.5 and not 1.500.
  const chance = Number(fishChance(RARE_FISH, { fishingXp: total, premium }).toFixed(3));
  const speed = `ความชำนาญตกปลา Lv. ${level}/${FISHING_XP.length} · ความเร็ว +${bonus}%`;
  const rare = `ปลาหายากแต่ละชนิด ${chance}% เมื่อใส่เหยื่อและตกสำเร็จ`;
  const next = `XP ${xp.toFixed(1)} / ${nextXp} · ตกสำเร็จ 1 ตัว = 1 XP`;
  show(root, 'level', premium ? `${speed} · Premium/Diamond +100%` : speed);
  show(root, 'chance', premium ? `${rare} · รวมโบนัส Premium` : rare);
  // A missing or zero nextXp marks the highest level. The bar is then full, which also avoids a
  // division by zero; otherwise 30 of 120 XP gives 25%.
  fill(root, 'mastery', nextXp ? Math.min(100, (xp / nextXp) * 100) : 100);
  if (!nextXp) show(root, 'next', `ระดับสูงสุดแล้ว · โบนัสปลาหายาก +${bonus}% ของโอกาสพื้นฐาน`);
  else show(root, 'next', premium ? `${next} (+10%)` : next);
}
