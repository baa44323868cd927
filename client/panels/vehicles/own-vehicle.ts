/*
 * Draws the markup for choosing, inspecting and installing batteries, and for moving items in and
 * out of the scooter's cargo slots. The vehicle state says what is installed and stored, while the
 * caller passes in what the player picked. Since that pick can be out of date, it is first matched
 * against what the player has now, and each kind has its own fallback: batteries fall back to
 * another battery, cargo only to an item of the same type. The result decides what is highlighted
 * and which buttons are enabled.
 */
import { amount } from '../../language/numbers.ts';
import {
  BATTERY_GRADES,
  batteryCapacityMs,
  batteryGrade,
  batteryRange,
  PREMIUM_CAR,
  SCOOTER_CARGO,
  batteryPercent,
} from '../../../shared/companions/vehicles.ts';
import { mayStow } from '../../../shared/items/parting.ts';
import type { VehicleState } from '../../../shared/types/actors.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import { flag, type Markup, markup } from '../../kit/drawing/markup.ts';
import { CHOOSE_AGAIN } from '../common/items/kept-choice.ts';
import { batteryArt, batteryName, chargeMeter, deed, isExiting, materialName, type Owner } from './vehicle-state.ts';

/** A vehicle's batteries, and the compartments under the scooter's seat. */

export const installedIn = (vehicle: VehicleState, vehicleId: string | undefined): string | undefined =>
  (vehicleId === PREMIUM_CAR.id ? vehicle.premiumBatteryId : vehicle.batteryId) ?? undefined;

/** The selected battery, otherwise the installed one or the first. */
export function selectedBattery(
  { batteries = [], ...vehicle }: VehicleState,
  vehicleId: string,
  picked: string | undefined,
): ItemUnit | undefined {
  // An undefined id matches no battery, so a missing pick simply moves on to the next choice.
  const find = (id: string | undefined): ItemUnit | undefined => batteries.find((unit) => unit.id === id);
  // Undefined is returned only when there are no batteries at all.
  return find(picked) ?? find(installedIn(vehicle, vehicleId)) ?? batteries[0];
}

export function batteryPanel({ vehicle }: Owner, vehicleId: string, picked: string | undefined): Markup {
  const { batteries = [], batteryId, premiumBatteryId } = vehicle;
  // Looked up among the carried batteries, so an installed id without a matching unit is drawn as
  // no battery fitted.
  const installed = batteries.find(({ id }) => id === installedIn(vehicle, vehicleId));
  const selected = selectedBattery(vehicle, vehicleId, picked);
  const place = ({ id }: ItemUnit): string => {
    // This vehicle is tested first. After that, a match with either installed id can only mean the
    // other vehicle.
    if (id === installed?.id) return 'ติดตั้งคันนี้';
    return id === batteryId || id === premiumBatteryId ? 'ติดตั้งอีกคัน' : 'ในกระเป๋า';
  };
  return markup`
    <section class="card battery-picker">
      <header class="offers-head"><div><small class="eyebrow">กระเป๋า · แบตเตอรี่ 1 ก้อนต่อ 1 ช่อง</small>
        <h3>เลือกแบตให้${vehicleId === PREMIUM_CAR.id ? 'รถ Premium' : 'Scooter'}</h3></div><b>${batteries.length} ก้อน</b></header>
      <p>แบตที่ติดตั้งยังอยู่ในกระเป๋า กดเลือกก้อนเพื่อดูรายละเอียดและใส่ให้รถคันนี้</p>
      <p>${
        installed ? `ติดตั้งอยู่: ${batteryName(installed.type)} · ${batteryPercent(installed)}%` : 'รถคันนี้ยังไม่ได้ใส่แบตเตอรี่'
      }</p>
      ${
        batteries.length
          ? markup`<div class="battery-choices" role="group" aria-label="แบตเตอรี่ในกระเป๋า">${batteries.map(
              (unit) => markup`
                <button type="button" data-battery="${unit.id}" aria-pressed="${String(unit === selected)}">
                  ${batteryArt(unit.type)}<strong>${batteryName(unit.type)}</strong>
                  <span>${batteryPercent(unit)}%</span><small>${place(unit)}</small></button>`,
            )}</div>`
          : markup`<p class="muted">ยังไม่มีแบตเตอรี่ในกระเป๋า ซื้อและฝากชาร์จได้ที่ช่างบอย หรือคราฟที่ช่างเอก</p>`
      }
    </section>`;
}

/**
 * One button serves both ways: it removes the battery if this vehicle holds it and installs it
 * otherwise. It is locked while any vehicle is active or being left, not just this one.
 */
export function batteryDetails(owner: Owner, vehicleId: string, battery: ItemUnit): Markup {
  const { id, type, chargeMs = 0, cyclesLeft = 0 } = battery;
  const full = batteryRange(battery, vehicleId);
  // The charged share of the full range, rounded down so that it never promises too much. A
  // quarter charge on a full range of 850 gives 212.5, shown as 212.
  const left = Math.floor((chargeMs / batteryCapacityMs(type)) * full);
  const installed = id === installedIn(owner.vehicle, vehicleId);
  const locked = !!owner.vehicle.active || isExiting(owner);
  return markup`
    <header class="offers-head"><h2>รายละเอียดแบตเตอรี่</h2>
      <button type="button" class="icon-button" data-close aria-label="ปิดรายละเอียดแบตเตอรี่">×</button></header>
    <div class="battery-details">${batteryArt(type)}
      <div><small class="eyebrow">รายละเอียดแบตเตอรี่ที่เลือก</small>
        <h3>${batteryName(type)}</h3>
        <p>เกรด ${BATTERY_GRADES[batteryGrade(battery)]!.name} · เต็มก้อน ${amount(full)} ช่อง</p>
        <p>ประจุ ${batteryPercent(battery)}% · วิ่งได้อีกประมาณ ${amount(left)} ช่อง</p>
        <p class="muted">ชาร์จได้อีก ${cyclesLeft} ครั้ง · ใช้กระเป๋า 1 ช่อง</p></div></div>
    ${chargeMeter(battery)}
    ${deed(installed ? 'ถอดแบตเตอรี่' : 'ใส่แบตเตอรี่คันนี้', installed ? 'removeBattery' : 'install', locked, { vehicleId, batteryId: id })}`;
}

/**
 * Stands in when the state has no cargo, so that each slot is still drawn, as an empty one.
 */
const EMPTY: ItemUnit[][] = Array.from({ length: SCOOTER_CARGO.slots }, () => []);

/**
 * Both the list of options and the preselected item come from this filter, so an item that may not
 * be stowed can't be offered.
 */
const stowable = (self: SelfState): ItemUnit[] => self.inventory.filter((unit) => mayStow(self, unit));

/** The picked item or, once that is stored, the next identical one. */
export const nextCargo = (self: SelfState, picked: ItemUnit | undefined): ItemUnit | undefined =>
  stowable(self).find(({ id }) => id === picked?.id) ?? stowable(self).find(({ type }) => type === picked?.type);

/**
 * Driving the premium car or leaving a vehicle shuts the cargo, but riding the scooter doesn't.
 * Storing also needs an owned scooter and a chosen item.
 */
export function cargoPanel(owner: Owner, picked: ItemUnit | undefined): Markup {
  const { self, vehicle } = owner;
  const { slots, unitsPerSlot } = SCOOTER_CARGO;
  const shut = (!!vehicle.active && vehicle.activeId === PREMIUM_CAR.id) || isExiting(owner);
  const carried = stowable(self);
  // The first item is the default only when nothing was picked. Once the last item of a picked
  // type is gone, the choice stays empty and storing is disabled, so repeated presses can't go on
  // to store something of another type.
  const chosen = picked ? nextCargo(self, picked) : carried[0];
  // A slot is a list of units whose first one names the type: three units show as 3, the first
  // plus two others. The label counts slots from 1, but the take-out button sends the index
  // counted from 0. Options are compared by identity, which works because they and the chosen item
  // are the same inventory objects.
  return markup`
    <section class="card cargo">
      <h4>ที่เก็บของ Scooter</h4>
      <p class="muted">${slots} ช่อง · ช่องละ ${unitsPerSlot} ชิ้นชนิดเดียวกัน · เก็บของจากพื้นเข้ารถได้เมื่อขี่ Scooter</p>
      <ul>${(vehicle.cargo ?? EMPTY).map(
        ([first, ...others], slot) => markup`
          <li><small>ช่อง ${slot + 1} · ${first ? others.length + 1 : 0}/${unitsPerSlot}</small>
            <strong>${first ? materialName(first.type) : 'ว่าง'}</strong>
            ${first && deed('นำออก 1 ชิ้น', 'takeCargo', shut, { slot }, 'button-quiet')}</li>`,
      )}</ul>
      <div class="cargo-store"><select aria-label="เลือกของเก็บใน Scooter" data-cargo-item>${!chosen && CHOOSE_AGAIN}${carried.map(
        (unit) =>
          markup`<option value="${unit.id}"${flag('selected', unit === chosen)}>${materialName(unit.type)}</option>`,
      )}</select>
        <button type="button" class="button" data-store-cargo${flag('disabled', !vehicle.owned || shut || !chosen)}>เก็บใน Scooter</button></div>
    </section>`;
}
