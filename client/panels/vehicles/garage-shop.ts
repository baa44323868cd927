/*
 * Turns the player's state into markup for the garage and changes nothing itself. The assembly
 * panel counts the parts on the table, draws one row for each required kind, and tells the diamond
 * offer whether anything has been inserted. The battery shop draws one article for each offered
 * type. Buttons carry an action name and, where needed, the item type. The rules that disable them
 * are worked out from the same state as the numbers shown, so both have to be drawn again after
 * each change.
 */
import { amount } from '../../language/numbers.ts';
import {
  BATTERIES,
  batteryRange,
  GARAGE_BATTERY_OFFERS,
  PREMIUM_CAR,
  SCOOTER,
  SCOOTER_PARTS,
  SCOOTER_LEVEL,
} from '../../../shared/companions/vehicles.ts';
import type { VehicleState } from '../../../shared/types/actors.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import { itemIcon } from '../../icons/item-icons.ts';
import { flag, type Markup, markup } from '../../kit/drawing/markup.ts';
import { batteryArt, deed, materialName, meter, priced, type Owner } from './vehicle-state.ts';

/** The garage's shop: the scooter, from parts or for diamonds, and batteries. */

const PARTS = Object.entries(SCOOTER_PARTS);
/**
 * Counts pieces, not kinds: needs of 3 and 2 would give 5.
 */
const TOTAL = PARTS.reduce((sum, [, need]) => sum + need, 0);

/**
 * No assembly yet, or a type that was never inserted, counts as 0.
 */
const onTable = ({ assembly }: VehicleState, type: string): number => assembly?.[type] ?? 0;

/**
 * The count that comes with the vehicle state wins, even when it is 0. Only when it is absent are
 * matching units in the inventory counted, one for each unit.
 */
const inStock = ({ vehicle = {}, inventory }: SelfState, type: string): number =>
  vehicle.assemblyAvailable?.[type] ?? inventory.filter((unit) => unit.type === type).length;

export type PartRule = (self: SelfState, type: string) => boolean;

/** Whether one more part can be put on the table, or taken from it. */
export const PART_MOVES: Readonly<Record<'insertPart' | 'removePart', PartRule>> = {
  // A type that the scooter doesn't need is refused, because comparing a number with undefined
  // gives false.
  insertPart: (self, type) => onTable(self.vehicle ?? {}, type) < SCOOTER_PARTS[type]! && inStock(self, type) > 0,
  // Taking back depends only on what lies on the table, so it doesn't need stock.
  removePart: ({ vehicle = {} }, type) => onTable(vehicle, type) > 0,
};

export function assemblyPanel(owner: Owner): Markup {
  const { self, vehicle, gold: purse } = owner;
  // Each kind is capped at its own need, so a surplus of one can't stand in for another. With
  // needs of 3 and 2, a table holding 5 and 0 counts as 3 of 5, not as complete.
  const inserted = PARTS.reduce((sum, [type, need]) => sum + Math.min(need, onTable(vehicle, type)), 0);
  const complete = inserted === TOTAL;
  const grown = (self.level ?? 1) >= SCOOTER_LEVEL;
  // The gold is compared with the full crafting price. A payment hold disables the button without
  // changing its label.
  const ready = complete && grown && purse >= SCOOTER.gold! && !self.paymentHold;
  // The first unmet condition becomes the label: missing parts, then level. The price is passed on
  // only once both are met.
  const label =
    (!complete && 'ใส่วัสดุให้ครบเพื่อคราฟ') ||
    (!grown && `ต้องมี Lv.${SCOOTER_LEVEL}`) ||
    priced(owner, SCOOTER.gold!, 'คราฟเป็นรถจริง');
  return markup`
    <section class="card assembly" data-assembly-table>
      <header class="offers-head"><div><small class="eyebrow">โต๊ะประกอบของคุณ</small><h3>ประกอบ Scooter ทีละชิ้น</h3></div>
        <b>${inserted} / ${TOTAL} ชิ้น</b></header>
      <p>กดช่องวัสดุเพื่อใส่ครั้งละ 1 ชิ้น · ใช้ของในกระเป๋าก่อน แล้วจึงใช้ของในคลัง</p>
      ${meter('วัสดุประกอบรถ', inserted, TOTAL, 'progressbar')}
      <ul class="assembly-parts">${PARTS.map(([type, need]) => part(self, type, need, onTable(vehicle, type)))}</ul>
      <p class="muted">วัสดุที่ใส่เก็บไว้ที่โต๊ะนี้ แม้ออกจากเกม รับคืนเข้ากระเป๋าได้ก่อนคราฟ เมื่อคราฟสำเร็จวัสดุจะถูกใช้ทั้งหมด</p>
      <footer class="assembly-foot"><span>Lv.${SCOOTER_LEVEL} · ค่าคราฟ <b>${amount(SCOOTER.gold!)} ทอง</b></span>
        ${deed(label, 'assemble', !ready)}</footer>
      ${diamondOffer(owner, inserted > 0)}
    </section>`;
}

/**
 * Inserting is shut when the need is met, the stock is empty or payments are on hold. Taking a
 * part back needs only a count above zero, so parts can be recovered during a hold.
 */
function part(self: SelfState, type: string, need: number, count: number): Markup {
  const name = materialName(type);
  const stock = inStock(self, type);
  const hint = count === need ? 'ครบแล้ว' : stock > 0 ? 'ใส่ 1 ชิ้น +' : 'ยังไม่มีวัสดุ';
  const shut = !PART_MOVES.insertPart(self, type) || !!self.paymentHold;
  return markup`
    <li class="${count === need && 'complete'}">
      <button type="button" class="assembly-part" data-deed="insertPart" data-fields="${JSON.stringify({ item: type })}"${flag('disabled', shut)}>
        ${itemIcon(type)}<strong>${name}</strong><b>${count} / ${need}</b><small>${hint}</small></button>
      <small class="muted">มีให้ใส่ ${stock} ชิ้น</small>
      ${deed('รับคืน 1 ชิ้น', 'removePart', !count, { item: type }, 'button-quiet')}
    </li>`;
}

/**
 * The first obstacle found is the one explained, and any obstacle disables the purchase. Inserted
 * parts come first: even one on the table must be taken back before buying. A balance equal to the
 * price is enough, and a missing balance counts as 0.
 */
function diamondOffer({ self }: Owner, begun: boolean): Markup {
  const price = SCOOTER.diamonds!;
  const obstacle =
    (begun && 'รับวัสดุที่ใส่ไว้คืนให้ครบก่อนซื้อรถ') ||
    (self.paymentHold && 'บัญชีนี้ยังไม่พร้อมทำรายการ') ||
    ((self.diamonds ?? 0) < price && 'เพชรไม่เพียงพอสำหรับซื้อรถ');
  return markup`
    <section class="diamond-offer" aria-label="ซื้อรถด้วยเพชร">
      <img src="/assets/garage-ui-v1/scooter-diamond-offer.png" width="243" height="200" alt="${SCOOTER.name}" />
      <div><small class="eyebrow">พร้อมออกเดินทาง</small>
        <h4>รับรถทันที ไม่ต้องรอประกอบ</h4>
        <p>${SCOOTER.name} คันเดียวกัน · ไม่ใช้วัสดุ</p>
        <p class="diamond-price">◆ <b>${price}</b> เพชร</p>
        ${obstacle && markup`<p class="muted">${obstacle}</p>`}
        ${deed(markup`ซื้อรถ · ${price} เพชร <span aria-hidden="true">→</span>`, 'buyDiamond', !!obstacle)}</div>
    </section>`;
}

export const garageShop = (owner: Owner): Markup => markup`
  <section class="battery-shop" aria-label="ร้านแบตเตอรี่ช่างบอย">
    <header class="offers-head"><div><small class="eyebrow">แบตเตอรี่พร้อมจำหน่าย</small><h3>ร้านแบตเตอรี่ช่างบอย</h3></div>
      <span aria-hidden="true">⚡</span></header>
    <p>ใช้ได้ทั้ง Scooter และรถ Premium · แบตใหม่ยังไม่มีประจุ ฝากชาร์จที่อู่ช่างบอยก่อนใช้</p>
    ${Object.keys(GARAGE_BATTERY_OFFERS).map((type) => battery(owner, type))}
    <p class="muted">โควตารีเซ็ตทุกเที่ยงคืนตามเวลาไทย · ซื้อด้วยทอง</p>
  </section>`;

/**
 * Buying needs a remaining count above zero, gold of at least the price and no payment hold. The
 * two distances are for a full battery of this type, since the same one goes a different way in
 * each vehicle.
 */
function battery(owner: Owner, type: string): Markup {
  const { self, vehicle, gold: purse } = owner;
  const { price, dailyLimit } = GARAGE_BATTERY_OFFERS[type]!;
  const left = vehicle.shop?.remaining?.[type];
  const reach = (vehicleId: string): string => amount(batteryRange(type, vehicleId));
  return markup`
    <article class="goods">${batteryArt(type)}
      <div><strong>${BATTERIES[type]!.name}</strong>
        <p class="muted">เต็มก้อน: Scooter ${reach(SCOOTER.id)} ช่อง / Premium ${reach(PREMIUM_CAR.id)} ช่อง · ซื้อได้วันละ ${dailyLimit} ก้อน</p>
        <p>วันนี้เหลือ ${left ?? dailyLimit}/${dailyLimit} ก้อน</p></div>
      ${deed(priced(owner, price, `ซื้อ ${amount(price)} ทอง`), 'buyBattery', !left || purse < price || !!self.paymentHold, { item: type })}</article>`;
}
