import { expect, test } from 'vitest';
import {
  bagInventory,
  BATTERY_ITEMS,
  batteryCycles,
  batteryGrade,
  batteryRange,
  garageBatteryAllowance,
  MINI_SCOOTER,
  PREMIUM_CAR,
  SCOOTER,
  vehicleDefinition,
} from './vehicles.ts';

const GRADES = ['Common', 'Uncommon', 'Rare', 'Epic', 'Legendary', 'Divine'] as const;

test.each([
  ['scooterBatteryCommon', [900, 945, 900, 1035, 1125, 1260], [1000, 1050, 1000, 1150, 1250, 1400]],
  ['scooterBatteryRare', [1800, 1890, 1800, 2070, 2250, 2520], [2000, 2100, 2000, 2300, 2500, 2800]],
  ['scooterBatteryEpic', [2160, 2268, 2160, 2484, 2700, 3024], [2400, 2520, 2400, 2760, 3000, 3360]],
  ['scooterBatteryDivine', Array(6).fill(1800), Array(6).fill(2000)],
])('%s reaches as far as its grade says', (type, scooter, car) => {
  const ranges = (vehicle: string): number[] => GRADES.map((rarity) => batteryRange({ type, rarity }, vehicle));
  expect(ranges(SCOOTER.id)).toEqual(scooter);
  expect(ranges(MINI_SCOOTER.id)).toEqual(scooter);
  expect(ranges(PREMIUM_CAR.id)).toEqual(car);
});

test('the best battery lives longer by its grade; what is no battery has no charge', () => {
  expect(batteryCycles({ type: 'scooterBatteryDivine', rarity: 'Legendary' })).toBe(60);
  expect(batteryCycles('scooterBatteryDivine')).toBe(10);
  expect(batteryGrade({ type: 'scooterBatteryRare', rarity: 'Cosmic' })).toBe('Common');
  expect([batteryCycles('constructor'), batteryRange('knife'), batteryRange(undefined)]).toEqual([0, 0, 0]);
  expect(vehicleDefinition('toString')).toBe(SCOOTER);
});

test('the catalogue describes a battery in full', () => {
  expect(BATTERY_ITEMS.scooterBatteryCommon?.description).toBe(
    'เต็มก้อน: Scooter 900 ช่อง / Burger Premium 1000 ช่อง · ฐานขั้น 50% · เกรด ธรรมดา · ชาร์จเต็ม 10 นาที · ชาร์จได้ 1 รอบ · ใช้กระเป๋า 1 ช่อง',
  );
});

test('the garage counts its batteries by the day of Bangkok', () => {
  const midnight = Date.UTC(2026, 2, 1, 17);
  const day = (midnight + 25_200_000) / 86_400_000;
  const left = (record: Record<string, number>, now: number) =>
    garageBatteryAllowance({ garageBatteryDaily: record }, now).remaining;
  expect(left({ day, scooterBatteryCommon: 5 }, midnight)).toEqual({ scooterBatteryCommon: 0, scooterBatteryRare: 1 });
  expect(left({ day, scooterBatteryCommon: 2 }, midnight - 1)).toEqual({
    scooterBatteryCommon: 3,
    scooterBatteryRare: 1,
  });
  expect(garageBatteryAllowance({}, midnight - 1).resetAt).toBe(midnight);
});

test('batteries in use are not in the bag', () => {
  const inventory = ['a', 'b', 'c', 'd', 'e', 'f'].map((id) => ({ id }));
  const vehicle = {
    batteryId: 'a',
    premiumBatteryId: 'b',
    charging: [{ item: { id: 'c' } }, { itemId: 'd' }, { batteryId: 'e' }],
  };
  expect(bagInventory({ inventory, vehicle })).toEqual([{ id: 'f' }]);
  expect(bagInventory({ inventory })).toEqual(inventory);
});
