/*
 * Draws the charging station and answers two questions about it while it is open: when a battery
 * may be taken out, and whether the player accepts one that isn't full. `garageCharging` builds a
 * card per charger and the list of batteries below, all from the owner's state and its `now`. A
 * battery that was only just inserted gets a held button marked with a time, which
 * `releaseCollectors` later enables in place, without a redraw.
 */
import { amount } from '../../language/numbers.ts';
import {
  BATTERIES,
  BATTERY_EARLY_COLLECT_MS,
  batteryCapacityMs,
  batteryGrade,
  batteryPercent,
  GARAGE_CHARGE_SLOTS,
} from '../../../shared/companions/vehicles.ts';
import { RARITIES } from '../../../shared/items/item-progression.ts';
import { twoDigits } from '../../../shared/kit/numbers.ts';
import { own } from '../../../shared/kit/own.ts';
import type { BatteryCharge } from '../../../shared/types/actors.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { itemIcon } from '../../icons/item-icons.ts';
import { type Markup, markup, NOTHING } from '../../kit/drawing/markup.ts';
import { hold } from '../../kit/pressing/press.ts';
import { agreed } from '../../kit/pressing/question.ts';
import { batteryArt, batteryName, deed, materialName, meter, priced, type Owner } from './vehicle-state.ts';

/** The garage's charging station: three chargers and the player's batteries. */

const MOTION = [0, 1, 2, 3, 4, 5, 6, 7];
const MINUTE = 60_000;

/** A charger's picture; a battery in it glows in the colour of its grade. */
export function chargingArt(entry: BatteryCharge | undefined, ready = false): Markup {
  const type = entry?.item?.type;
  // A missing battery or a type not in `BATTERIES` gives undefined, and the charger is drawn as
  // empty.
  const held = own(BATTERIES, type) ? type! : undefined;
  // A full battery keeps its picture but loses the moving frames.
  const charging = held && !ready;
  const grade = held && batteryGrade(entry!.item);
  const aura = grade ? markup` style="--battery-aura: ${RARITIES[grade].color}"` : NOTHING;
  const picture = (name: string, alt = ''): Markup =>
    markup`<img src="/assets/ev-charging-v2/${name}.png" width="192" height="192" alt="${alt}" />`;
  return markup`
    <div class="ev-art${held && ' has-battery'}${charging && ' is-animating'}"${aura}${grade && markup` data-battery-grade="${grade}"`}>
      ${picture(held ?? 'empty', held ? 'เครื่องชาร์จพร้อมแบตเตอรี่' : 'เครื่องชาร์จช่องใส่แบตว่าง')}
      ${charging && markup`<span class="ev-charge-motion" aria-hidden="true">${MOTION.map((i) => picture(`${held}-motion-stable/${i}`))}</span>`}</div>
    ${grade && markup`<span class="ev-grade"${aura}>เกรด ${RARITIES[grade].name}</span>`}`;
}

/** A battery's charge in percent, rounded down to one decimal. */
export function chargingPercent({ item, startAt = 0, endAt = 0 }: BatteryCharge, now: number): number {
  // The charge grows evenly from what the battery held to its capacity. With 20 of 100 minutes
  // held and a third of the time gone, it has 46.67 minutes, shown as 46.6. Rounding down keeps
  // 100 from appearing before the battery is full.
  const capacity = batteryCapacityMs(item!.type);
  const held = item!.chargeMs ?? 0;
  // The divisor is at least 1, so equal times don't divide by zero. Without any times the progress
  // is 1, which agrees with `charger` calling such a battery ready.
  const progress = Math.min(1, Math.max(0, (now - startAt) / Math.max(1, endAt - startAt)));
  return Math.floor(((held + (capacity - held) * progress) / capacity) * 1000) / 10;
}

/** A duration in hours and minutes, rounded up. */
export function timeText(ms: number): string {
  // Rounded before it is split into hours, so 59.5 minutes become 1 hour 0 minutes and never 60
  // minutes. A time already past gives 0.
  const minutes = Math.ceil(Math.max(0, ms) / MINUTE);
  return `${Math.floor(minutes / 60)} ชม. ${minutes % 60} นาที`;
}

export function garageCharging(owner: Owner): Markup {
  const { vehicle } = owner;
  const { max } = GARAGE_CHARGE_SLOTS;
  // A garage without a stored number has one open slot, and a larger number than the station has
  // chargers is cut to `max`.
  const open = Math.min(max, vehicle.slots ?? 1);
  const charging = vehicle.charging ?? [];
  return markup`
    <section class="charging">
      <header class="offers-head"><div><small class="eyebrow" translate="no">BOY’S GARAGE / EV CHARGING</small>
        <h3>เติมพลัง พร้อมออกเดินทาง</h3><p>สถานีชาร์จแบตเตอรี่ · Scooter และ Premium</p></div>
        <p class="charging-free"><b>${Math.max(0, open - charging.length)}</b> / ${open} <small>ช่องพร้อมใช้งาน</small></p></header>
      <div class="chargers">${Array.from({ length: max }, (_, slot) =>
        charger(
          owner,
          slot,
          slot < open,
          charging.find((entry) => entry.slot === slot),
        ),
      )}</div>
      ${waiting(owner, charging.length >= open)}
    </section>`;
}

/**
 * A card has four states: full, charging, vacant and locked. An entry takes precedence over the
 * lock, so a battery in a slot that isn't open can still be collected.
 */
function charger(owner: Owner, slot: number, open: boolean, entry: BatteryCharge | undefined): Markup {
  const { now } = owner;
  // An entry without an end time counts as full.
  const ready = !!entry && now >= (entry.endAt ?? 0);
  const [status, screen, said] = entry
    ? ready
      ? ['ชาร์จเต็มแล้ว', `${chargingPercent(entry, now)}%`, 'พร้อมรับคืน']
      : ['กำลังชาร์จ', `${chargingPercent(entry, now)}%`, 'กำลังเติมพลังงาน']
    : open
      ? ['พร้อมใช้งาน', 'READY', 'พร้อมรับแบตเตอรี่']
      : ['ยังไม่ปลดล็อก', 'LOCKED', 'เปิดช่องเพื่อใช้งาน'];
  const title = entry ? batteryName(entry.item!.type) : open ? 'เสียบแบต แล้วไปลุยต่อ' : 'เพิ่มช่องชาร์จของคุณ';
  return markup`
    <article class="card charger${!open && !entry && ' locked'}">
      <header><b>ช่อง ${twoDigits(slot + 1)}</b><span class="badge">${status}</span></header>
      <div class="charger-machine">${chargingArt(entry, ready)}<p class="charger-screen"><b>${screen}</b><small>${said}</small></p></div>
      <small class="eyebrow">${slot ? 'สถานีชาร์จแบตเตอรี่' : 'ช่องแรก · ฟรีถาวร'}</small>
      <h4>${title}</h4>
      ${entry ? held(entry, now, ready) : open ? VACANT : slot === 1 ? secondSlot(owner) : thirdSlot(owner)}
    </article>`;
}

const VACANT = markup`<p>เลือกแบตจากรายการด้านล่าง<br />ฝากชาร์จฟรีได้ที่ช่องนี้</p><small class="muted">พร้อมเชื่อมต่อ</small>`;

function held(entry: BatteryCharge, now: number, ready: boolean): Markup {
  const { item, startAt = 0, endAt = 0 } = entry;
  // Only the first `BATTERY_EARLY_COLLECT_MS` after insertion block the button. After that the
  // battery can be taken out at any charge.
  const collectAt = startAt + BATTERY_EARLY_COLLECT_MS;
  const early = now < collectAt;
  // While the button is blocked, its wrapper carries the time in `data-collect-at`, where
  // `releaseCollectors` finds it; otherwise the attribute is left out.
  return markup`
    ${meter('ประจุระหว่างชาร์จ', chargingPercent(entry, now), 100, 'progressbar')}
    <p>${ready ? 'ชาร์จเต็มแล้ว · พร้อมกลับไปใช้งาน' : `เต็มใน ${timeText(endAt - now)}`}<br />
      <small class="muted">ชาร์จได้อีก ${item!.cyclesLeft ?? 0} ครั้ง</small></p>
    <div${early && markup` data-collect-at="${collectAt}"`}>${deed(early ? `ถอนคืนได้หลัง ${BATTERY_EARLY_COLLECT_MS / 1000} วินาที` : ready ? 'รับแบตเตอรี่คืน' : UNFINISHED, 'collect', early, { batteryId: item!.id })}</div>`;
}

/**
 * Shared with `releaseCollectors`, so that a button enabled in place reads the same as one drawn
 * afresh.
 */
const UNFINISHED = 'ถอนแบตเตอรี่คืน · ยังไม่เต็ม';

/** Asks whether the player wants a battery as it is, if it can't be charged again. */
export async function wantsUnfinished(
  place: Element,
  { self, time }: StateSnapshot,
  batteryId: string,
): Promise<boolean> {
  const entry = self.vehicle?.charging?.find(({ item }) => item?.id === batteryId);
  // No question is needed if the battery isn't in a charger, is full or has cycles left. Only an
  // unfinished one whose `cyclesLeft` is 0 or missing can't be topped up later, and the player is
  // asked.
  if (!entry || time >= (entry.endAt ?? 0) || entry.item?.cyclesLeft) return true;
  const question = 'แบตเตอรี่ยังไม่เต็ม ถอนเลยไหม?';
  return agreed(place, question, `ตอนนี้มีประจุ ${chargingPercent(entry, time)}% ถอนแล้วชาร์จเพิ่มไม่ได้อีก`);
}

/** Enables the buttons of batteries that can be collected now. */
export function releaseCollectors(root: HTMLElement, now: number): void {
  // Can be called as often as the clock advances: places whose time hasn't come are passed over.
  for (const place of root.querySelectorAll<HTMLElement>('[data-collect-at]')) {
    if (now < Number(place.dataset.collectAt)) continue;
    // Removing the mark takes the place out of later searches, so its button is enabled and
    // relabelled only once.
    delete place.dataset.collectAt;
    const button = place.querySelector('button')!;
    hold(button, false);
    button.textContent = UNFINISHED;
  }
}

/**
 * The second slot can be had in two ways: for gold together with materials, or for diamonds alone.
 * A payment hold blocks both, while missing materials block only the first.
 */
function secondSlot(owner: Owner): Markup {
  const { self, vehicle, gold: purse } = owner;
  const { secondGold, secondDiamonds, secondMaterials } = GARAGE_CHARGE_SLOTS;
  const materials = Object.entries(secondMaterials).map(([type, count]) => ({
    type,
    count,
    stock: vehicle.chargeMaterialsAvailable?.[type] ?? 0,
  }));
  // Each material must be there in full; a surplus of one doesn't make up for another.
  const enough = materials.every(({ count, stock }) => stock >= count);
  return markup`
    <ul class="charger-materials">${materials.map(
      ({ type, count, stock }) =>
        markup`<li>${itemIcon(type)}<span>${materialName(type)}</span><b>${stock}/${count}</b></li>`,
    )}</ul>
    ${deed(priced(owner, secondGold, `สร้าง · ${amount(secondGold)} ทอง + วัสดุ`), 'buySlotGold', !enough || purse < secondGold || !!self.paymentHold)}
    ${deed(`เปิดทันที · ${secondDiamonds} เพชร`, 'buySlotDiamond', (self.diamonds ?? 0) < secondDiamonds || !!self.paymentHold, {}, 'button-quiet')}`;
}

/**
 * Uses the same `buySlotDiamond` command as the second slot and sends no slot number. `charger`
 * offers it on each locked card after the second.
 */
function thirdSlot({ self }: Owner): Markup {
  const { thirdDiamonds } = GARAGE_CHARGE_SLOTS;
  return deed(
    `เปิดช่อง 3 · ${thirdDiamonds} เพชร`,
    'buySlotDiamond',
    (self.diamonds ?? 0) < thirdDiamonds || !!self.paymentHold,
  );
}

/**
 * `full` tells that no open charger is free; the batteries are still listed then, but can't be
 * handed in. The same goes for one without cycles left and for the two fitted in the vehicle while
 * it is active.
 */
function waiting({ vehicle }: Owner, full: boolean): Markup {
  const { batteries = [], active, batteryId, premiumBatteryId } = vehicle;
  // Full batteries are left out, and one without a stored charge counts as empty. If nothing
  // remains, a hint to the shop takes the place of the list.
  const empty = batteries.filter(({ type, chargeMs = 0 }) => chargeMs < batteryCapacityMs(type));
  return markup`
    <section class="battery-queue">
      <header class="offers-head"><h4>เลือกแบตเตอรี่ฝากชาร์จ</h4><small>ใช้สิทธิ์ชาร์จ 1 รอบต่อครั้ง</small></header>
      ${empty.map((unit) => {
        const { id, type, cyclesLeft = 0 } = unit;
        const driving = !!active && (id === batteryId || id === premiumBatteryId);
        return markup`
          <article class="goods">${batteryArt(type)}
            <div><strong>${batteryName(type)}</strong><p class="muted">เหลือ ${batteryPercent(unit)}% · ชาร์จได้อีก ${cyclesLeft} ครั้ง</p></div>
            ${deed('ฝากชาร์จ', 'charge', cyclesLeft <= 0 || full || driving, { batteryId: id })}</article>`;
      })}
      ${!empty.length && markup`<p class="muted">ยังไม่มีแบตที่ต้องชาร์จ ซื้อได้ในหน้าร้านช่างบอย</p>`}
    </section>`;
}
