import { amount } from '../../language/numbers.ts';
import {
  MINI_SCOOTER,
  MINI_SCOOTER_PARTS,
  PREMIUM_CAR,
  SCOOTER,
  SCOOTER_CARGO,
  batteryPercent,
} from '../../../shared/companions/vehicles.ts';
import { isInside } from '../../../shared/world/world.ts';
import { flag, type Markup, markup } from '../../kit/drawing/markup.ts';
import { batteryName, chargeMeter, deed, isExiting, materialName, type Owner } from './vehicle-state.ts';

/** A vehicle's card. Its buttons are separate, as some views replace them. */
export interface VehicleCard {
  id: string;
  name: string;
  art: string;
  alt: string;
  kicker: string;
  facts: Markup;
  actions: Markup;
}

export const drawCard = ({ id, name, art, alt, kicker, facts, actions }: VehicleCard): Markup => markup`
  <article class="card vehicle-card" data-vehicle-card="${id}">
    <img src="${art}" alt="${alt}" />
    <div><small class="eyebrow">${kicker}</small>
      <h3>${name}</h3>
      ${facts}
      <footer>${actions}</footer></div>
  </article>`;

const MINUTE = 60_000;

export function miniCard(owner: Owner, inGarage: boolean): VehicleCard {
  const { vehicle, now } = owner;
  const { miniOwned, miniRemaining = 0, miniChargeEndsAt = 0 } = vehicle;
  const { id, name, speed, range, minLevel, gold = 0 } = MINI_SCOOTER;
  const charging = miniChargeEndsAt > now;
  const status = charging
    ? `กำลังชาร์จ · เหลือ ${Math.ceil((miniChargeEndsAt - now) / MINUTE)} นาที`
    : `พลังงานเหลือ ${Math.floor(miniRemaining)} / ${range} ช่อง`;
  const lacking = miniOwned ? [] : lackingForMini(owner);
  return {
    id,
    name,
    art: '/assets/vehicle-standing-electric-v2/south-east.png',
    alt: name,
    kicker: 'แบบยืน 2 ล้อ · ดำ–ส้ม · วัสดุโซน 1–10',
    facts: markup`
      <p>วิ่ง ${speed} ช่อง/วินาที · เต็มก้อน ${range} ช่อง · แบตเตอรี่ในตัว · ไม่มีช่องเก็บของ</p>
      <p${!lacking.length && markup` class="vehicle-status"`}>${miniOwned ? status : markup`Lv.${minLevel} · ค่าคราฟ ${amount(gold)} ทอง<br />${pieces(Object.entries(MINI_SCOOTER_PARTS)).join(' · ')}`}</p>
      ${inGarage && lacking.length > 0 && markup`<p class="vehicle-lacking"><b>ยังขาด</b> <span>${lacking.join(' · ')}</span></p>`}
      <p class="muted">ชาร์จฟรีที่ช่างบอย ${MINI_SCOOTER.chargeMs! / MINUTE} นาที · ขี่ได้ครบ 8 ทิศ</p>`,
    actions: miniOwned
      ? markup`${ride(owner, id, 'ขึ้นขี่', charging || miniRemaining <= 0)}
          ${deed(`ชาร์จฟรี ${MINI_SCOOTER.chargeMs! / MINUTE} นาที`, 'chargeMini', !inGarage || !!vehicle.active || isExiting(owner) || charging || miniRemaining >= range, {}, 'button-quiet')}`
      : deed(`คราฟ ${amount(gold)} ทอง · พร้อมขี่`, 'assembleMini', lacking.length > 0),
  };
}

const pieces = (parts: (readonly [type: string, count: number])[]): string[] =>
  parts.map(([type, count]) => `${materialName(type)} ${count} ชิ้น`);

/** What the player still needs to craft the standing scooter. */
function lackingForMini({ self, vehicle, gold: purse }: Owner): string[] {
  const { minLevel = 1, gold = 0 } = MINI_SCOOTER;
  const held = vehicle.miniMaterialsAvailable ?? {};
  const parts = Object.entries(MINI_SCOOTER_PARTS).map(([type, count]) => [type, count - (held[type] ?? 0)] as const);
  return [
    ...(self.paymentHold ? ['บัญชีนี้ยังไม่พร้อมทำรายการ'] : []),
    ...((self.level ?? 1) < minLevel ? [`Lv.${minLevel}`] : []),
    ...(purse < gold ? [`${amount(gold - purse)} ทอง`] : []),
    ...pieces(parts.filter(([, missing]) => missing > 0)),
  ];
}

/** The button for mounting or dismounting. */
function ride(owner: Owner, vehicleId: string, label: string, powerless: boolean, named = true): Markup {
  const { active, activeId } = owner.vehicle;
  const fields = named ? { vehicleId } : {};
  if (active && activeId === vehicleId) return deed('ลงจากรถ', 'dismount', false, fields);
  return deed(label, 'mount', !!active || isExiting(owner) || powerless || isInside(owner.self.mapId), fields);
}

const SCOOTER_FACTS = markup`<p>${SCOOTER.speed} ช่อง/วินาที · ระยะฐานรถ ${amount(SCOOTER.range)} ช่อง</p>`;

const scooter = (owned: unknown, facts: Markup, actions: Markup): VehicleCard => ({
  id: SCOOTER.id,
  name: SCOOTER.name,
  art: '/assets/vehicle-90cc-v1/rotation/south.png',
  alt: SCOOTER.name,
  kicker: `รถไฟฟ้า · ${owned ? 'มีรถแล้ว' : 'ประกอบกับช่างบอย'}`,
  facts: markup`${SCOOTER_FACTS}${facts}`,
  actions,
});

/** The scooter as the garage sells it. */
export const scooterOffer = ({ vehicle: { owned } }: Owner, assembling: boolean): VehicleCard =>
  scooter(
    owned,
    markup`<p class="muted">ใช้แบตเตอรี่ · มีที่เก็บของใต้เบาะ ${SCOOTER_CARGO.slots} ช่อง ช่องละ ${SCOOTER_CARGO.unitsPerSlot} ชิ้น</p>`,
    owned
      ? markup`<button type="button" class="button-quiet" data-view="main">ดูรถที่คุณมี</button>`
      : markup`<button type="button" class="button" data-assembly aria-expanded="${String(assembling)}">เปิดโต๊ะประกอบ</button>`,
  );

/** The player's own scooter. */
export function ownScooter(owner: Owner): VehicleCard {
  const { vehicle } = owner;
  const battery = vehicle.batteries?.find(({ id }) => id === vehicle.batteryId);
  const exiting = isExiting(owner);
  return scooter(
    vehicle.owned,
    battery
      ? markup`<p>แบตเตอรี่: ติดตั้ง ${batteryName(battery.type)} · เหลือ ${batteryPercent(battery)}%</p>${chargeMeter(battery)}`
      : markup`<p>แบตเตอรี่: ยังไม่ได้ใส่</p>`,
    exiting
      ? markup`<button type="button" class="button" disabled>กำลังลงจากรถ</button>`
      : ride(owner, SCOOTER.id, 'ขึ้นรถ', !battery?.chargeMs, false),
  );
}

export function premiumCard(owner: Owner): VehicleCard {
  const { vehicle } = owner;
  const { id, name, speed, range } = PREMIUM_CAR;
  const battery = vehicle.batteries?.find((unit) => unit.id === vehicle.premiumBatteryId);
  const power = battery
    ? `แบตเตอรี่: ${batteryName(battery.type)} · เหลือ ${batteryPercent(battery)}%`
    : 'ยังไม่ได้ใส่แบตเตอรี่';
  const label = isExiting(owner) ? 'กำลังลงจากรถ' : vehicle.premiumAvailable ? 'ขึ้นรถ Premium' : 'ต้องมี Premium';
  return {
    id,
    name,
    art: '/assets/vehicle-premium-burger-v1/rotation/south.png',
    alt: name,
    kicker: 'คันที่ 02 · สิทธิ์ Premium',
    facts: markup`
      <p>วิ่ง ${speed} ช่อง/วินาที · ระยะฐานรถ ${amount(range)} ช่อง</p>
      <p><span>${power}</span> · <span>ไม่มีช่องเก็บของ</span></p>`,
    actions: ride(owner, id, label, !vehicle.premiumAvailable || !battery?.chargeMs),
  };
}

/** The button that makes a vehicle the default one, shown in the list of all vehicles. */
export function choice({ id }: VehicleCard, unlocked: boolean, chosen: boolean): Markup {
  const locked = id === PREMIUM_CAR.id ? '🔒 ยังไม่มีสิทธิ์ Premium' : '🔒 ยังไม่ได้ประกอบรถ';
  const label = !unlocked ? 'ยังล็อกอยู่' : chosen ? '✓ กำลังเลือกใช้' : 'เลือกใช้คันนี้';
  return markup`
    <span class="vehicle-lock">${unlocked ? '✓ ปลดล็อกแล้ว' : locked}</span>
    <button type="button" class="button" data-prefer="${id}"${flag('disabled', !unlocked || chosen)}>${label}</button>`;
}
