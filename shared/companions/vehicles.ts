import { nextThaiMidnight, thaiDay, usedToday, type DailyRecord } from '../economy/thai-day.ts';
import { own } from '../kit/own.ts';
import type { VehicleState } from '../types/actors.ts';
import type { CraftRecipe, Grade, ItemDefinition, ItemUnit } from '../types/item.ts';

export interface VehicleDefinition {
  id: string;
  name: string;
  /** Tiles per second; buffs don't change it. */
  speed: number;
  mountMs: number;
  dismountMs: number;
  /** Tiles on a full battery. */
  range: number;
  gold?: number;
  diamonds?: number;
  minLevel?: number;
  stance?: 'standing';
  wheels?: number;
  chargeMs?: number;
}

const RIDE = { speed: 5, mountMs: 3000, dismountMs: 1800 };

export const SCOOTER = Object.freeze<VehicleDefinition>({
  id: 'electricScooter90',
  name: 'จักรยานไฟฟ้า 90cc',
  ...RIDE,
  range: 1800,
  gold: 50_000,
  diamonds: 350,
});

export const MINI_SCOOTER = Object.freeze<VehicleDefinition>({
  id: 'miniElectricScooter',
  name: 'สกูตเตอร์ไฟฟ้าแบบยืน',
  ...RIDE,
  range: 800,
  gold: 3000,
  minLevel: 8,
  stance: 'standing',
  wheels: 2,
  chargeMs: 600_000,
});

export const PREMIUM_CAR = Object.freeze<VehicleDefinition>({
  id: 'premiumBurgerCar',
  name: 'รถแฮมเบอร์เกอร์ Premium',
  ...RIDE,
  range: 2000,
});

export const vehicleDefinition = (id?: string | null): Readonly<VehicleDefinition> =>
  [MINI_SCOOTER, PREMIUM_CAR].find((vehicle) => vehicle.id === id) ?? SCOOTER;

type Owned = Pick<VehicleState, 'miniOwned' | 'owned' | 'premiumAvailable'>;

export const ownsVehicle = ({ miniOwned, owned, premiumAvailable }: Owned, id: unknown): boolean =>
  (id === MINI_SCOOTER.id && !!miniOwned) ||
  (id === SCOOTER.id && !!owned) ||
  (id === PREMIUM_CAR.id && !!premiumAvailable);

/** The vehicle of the HUD's button: the chosen one, or the best that the player has. */
export const shownVehicle = (vehicle: Owned & Pick<VehicleState, 'preferredId'>): string | undefined =>
  [vehicle.preferredId, SCOOTER.id, PREMIUM_CAR.id, MINI_SCOOTER.id].find((id) => ownsVehicle(vehicle, id));

const STEEL = 'material-1q2ms35';
const TYRE = 'material-15odsgr';
const WIRE = 'material-dusq6c';
const DEAD_BATTERY = 'material-wrnivu';
const TERMINAL = 'material-qtwok2';
const CIRCUIT = 'material-1m3ephy';
const SCREWS = 'material-zom9sa';
const TOOLS = 'material-5czjnp';
const MOTOR = 'material-1cfu3yl';

type Parts = Readonly<Record<string, number>>;

export const SCOOTER_PARTS = Object.freeze<Parts>({
  [STEEL]: 12,
  [TYRE]: 8,
  [WIRE]: 10,
  [DEAD_BATTERY]: 6,
  [TERMINAL]: 4,
  [CIRCUIT]: 3,
  [SCREWS]: 12,
  [TOOLS]: 2,
  [MOTOR]: 1,
});

/** Crafting level for assembling the scooter with the seat. */
export const SCOOTER_LEVEL = 10;

export const MINI_SCOOTER_PARTS = Object.freeze<Parts>({ [STEEL]: 4, [WIRE]: 2, [SCREWS]: 4, [DEAD_BATTERY]: 1 });

export const SCOOTER_CARGO = Object.freeze({ slots: 2, unitsPerSlot: 10 });

/** Who keeps the garage. */
export const MECHANIC = 'vehicle-mechanic';

/** The garage has one charging slot; further ones are bought in this order. */
export const GARAGE_CHARGE_SLOTS = Object.freeze({
  max: 3,
  secondGold: 30_000,
  secondDiamonds: 100,
  thirdDiamonds: 300,
  secondMaterials: Object.freeze({ [STEEL]: 8, [WIRE]: 6, [CIRCUIT]: 2, [SCREWS]: 10 }) as Parts,
});

export const BATTERY_FULL_CHARGE_MS = 600_000;
/** Time after which a charging battery may be taken back. */
export const BATTERY_EARLY_COLLECT_MS = 30_000;

export interface BatteryDefinition {
  name: string;
  rarity: Grade;
  level: number;
  rangeFactor: number;
  rideHours: number;
  cycles: number;
  materials: Parts;
}

const battery = (
  name: string,
  rarity: Grade,
  level: number,
  rangeFactor: number,
  rideHours: number,
  cycles: number,
  materials: Parts,
): BatteryDefinition => ({ name, rarity, level, rangeFactor, rideHours, cycles, materials });

const DIVINE_BATTERY = 'scooterBatteryDivine';

export const BATTERIES = Object.freeze<Record<string, BatteryDefinition>>({
  scooterBatteryCommon: battery('แบตเตอรี่ 90cc ขั้นต้น', 'Common', 8, 0.5, 1, 1, {
    [DEAD_BATTERY]: 2,
    [TERMINAL]: 1,
    [WIRE]: 3,
    [SCREWS]: 2,
  }),
  scooterBatteryRare: battery('แบตเตอรี่ 90cc ขั้นกลาง', 'Rare', 9, 1, 2, 3, {
    [DEAD_BATTERY]: 3,
    [TERMINAL]: 2,
    [CIRCUIT]: 1,
    [SCREWS]: 3,
  }),
  scooterBatteryEpic: battery('แบตเตอรี่ 90cc ขั้นสูง', 'Epic', 10, 1.2, 4, 6, {
    [DEAD_BATTERY]: 4,
    [TERMINAL]: 3,
    [CIRCUIT]: 2,
    [MOTOR]: 1,
  }),
  [DIVINE_BATTERY]: battery('แบตเตอรี่ 90cc ขั้นสุดยอด', 'Divine', 10, 1, 8, 10, {
    [DEAD_BATTERY]: 6,
    [TERMINAL]: 5,
    [CIRCUIT]: 4,
    [MOTOR]: 3,
  }),
});

/** Batteries that the garage sells, uncharged. */
export const GARAGE_BATTERY_OFFERS = Object.freeze<Record<string, { price: number; dailyLimit: number }>>({
  scooterBatteryCommon: { price: 15_000, dailyLimit: 3 },
  scooterBatteryRare: { price: 30_000, dailyLimit: 1 },
});

export const BATTERY_GRADES = Object.freeze<Partial<Record<Grade, { name: string; factor: number }>>>({
  Common: { name: 'ธรรมดา', factor: 1 },
  Uncommon: { name: 'ไม่ธรรมดา', factor: 1.05 },
  Rare: { name: 'หายาก (เดิม)', factor: 1 },
  Epic: { name: 'มหากาพย์', factor: 1.15 },
  Legendary: { name: 'ตำนาน', factor: 1.25 },
  Divine: { name: 'พระเจ้า', factor: 1.4 },
});

/** The rarity of the best battery adds charging cycles instead of range. */
export const DIVINE_BATTERY_CYCLES: Readonly<Record<string, number>> = Object.freeze({
  Common: 10,
  Uncommon: 20,
  Rare: 30,
  Epic: 40,
  Legendary: 60,
  Divine: 80,
});

/** A battery unit, or only its type. */
type Battery = string | Partial<ItemUnit> | null | undefined;

const typeOf = (battery: Battery): string | undefined => (typeof battery === 'string' ? battery : battery?.type);

export function batteryGrade(unit: Battery): Grade {
  const grade = typeof unit === 'string' ? undefined : unit?.rarity;
  return grade && own(BATTERY_GRADES, grade) ? grade : 'Common';
}

export function batteryCycles(battery: Battery): number {
  const type = typeOf(battery);
  if (type === DIVINE_BATTERY) return DIVINE_BATTERY_CYCLES[batteryGrade(battery)] ?? 0;
  return own(BATTERIES, type)?.cycles ?? 0;
}

/** Charges that are left; a battery that was never charged has all of them. */
export const cyclesLeft = (battery: Battery): number =>
  (typeof battery === 'string' ? undefined : battery?.cyclesLeft) ?? batteryCycles(battery);

/** Tiles on a full charge. */
export function batteryRange(battery: Battery, vehicleId?: string | null): number {
  const type = typeOf(battery);
  const tier = own(BATTERIES, type);
  if (!tier) return 0;
  const { range } = vehicleId === PREMIUM_CAR.id ? PREMIUM_CAR : SCOOTER;
  const grade = type === DIVINE_BATTERY ? 1 : (BATTERY_GRADES[batteryGrade(battery)]?.factor ?? 1);
  return Math.round(range * tier.rangeFactor * grade);
}

export function batteryDescription(battery: Battery): string {
  const type = typeOf(battery);
  const tier = own(BATTERIES, type);
  if (!tier) return '';
  const scooter = batteryRange(battery, SCOOTER.id);
  const car = batteryRange(battery, PREMIUM_CAR.id);
  const name = BATTERY_GRADES[batteryGrade(battery)]?.name;
  const grade = type === DIVINE_BATTERY ? `${name} (ขั้นสุดยอดคงระยะเดิม ไม่เพิ่มโบนัสเกรด)` : name;
  return `เต็มก้อน: Scooter ${scooter} ช่อง / Burger Premium ${car} ช่อง · ฐานขั้น ${tier.rangeFactor * 100}% · เกรด ${grade} · ชาร์จเต็ม ${BATTERY_FULL_CHARGE_MS / 60_000} นาที · ชาร์จได้ ${cyclesLeft(battery)} รอบ · ใช้กระเป๋า 1 ช่อง`;
}

export const batteryCapacityMs = (type: string): number => (own(BATTERIES, type)?.rideHours ?? 0) * 3_600_000;

/** Remaining charge in percent with one decimal, rounded down. */
export const batteryPercent = ({ type, chargeMs = 0 }: Pick<ItemUnit, 'type' | 'chargeMs'>): number =>
  Math.floor(Math.min(1, Math.max(0, chargeMs / batteryCapacityMs(type))) * 1000) / 10;

/** Time on the charger: only what is missing takes any, but no battery is given back sooner than it may be. */
export const chargingTime = ({ type, chargeMs = 0 }: Pick<ItemUnit, 'type' | 'chargeMs'>): number =>
  Math.max(BATTERY_EARLY_COLLECT_MS, Math.round((1 - chargeMs / batteryCapacityMs(type)) * BATTERY_FULL_CHARGE_MS));

export const batteryChargeMs = (type: string): number => (own(BATTERIES, type) ? BATTERY_FULL_CHARGE_MS : 0);

const eachBattery = <Value>(make: (type: string, battery: BatteryDefinition) => Value): Record<string, Value> =>
  Object.fromEntries(Object.entries(BATTERIES).map(([type, tier]) => [type, make(type, tier)]));

export const BATTERY_ITEMS: Record<string, ItemDefinition> = eachBattery((type, { name }) => ({
  name,
  kind: 'material',
  rarity: 'Common',
  batteryTier: type,
  weight: 2500,
  icon: 'equipment',
  price: 0,
  description: batteryDescription(type),
}));

const ASSEMBLY_FEES: Readonly<Record<string, number>> = {
  scooterBatteryCommon: 1000,
  scooterBatteryRare: 3000,
  scooterBatteryEpic: 7000,
  [DIVINE_BATTERY]: 10_000,
};

export const BATTERY_RECIPES: Record<string, CraftRecipe> = eachBattery((type, { name, level, materials }) => ({
  name: `ประกอบ${name}`,
  output: type,
  minLevel: level,
  fee: ASSEMBLY_FEES[type] ?? 0,
  materials: { ...materials },
  duration: 1800,
  successChance: 1,
}));

export function garageBatteryAllowance(
  player: { garageBatteryDaily?: DailyRecord<string> | null },
  now: number,
): { day: number; remaining: Record<string, number>; resetAt: number } {
  const day = thaiDay(now);
  const remaining = Object.fromEntries(
    Object.entries(GARAGE_BATTERY_OFFERS).map(([type, { dailyLimit }]) => [
      type,
      dailyLimit - usedToday(player.garageBatteryDaily, day, dailyLimit, type),
    ]),
  );
  return { day, remaining, resetAt: nextThaiMidnight(now) };
}

interface ChargingEntry {
  item?: { id?: string } | null;
  itemId?: string;
  batteryId?: string;
}

export interface BatteriesInUse {
  batteryId?: string | null;
  premiumBatteryId?: string | null;
  charging?: readonly (ChargingEntry | null)[] | null;
}

interface Driver {
  vehicle?: BatteriesInUse | null;
}

/** Whether this battery is installed in a vehicle or on a charger. */
export function drivesVehicle({ vehicle }: Driver, { id }: { id: string }): boolean {
  if (!vehicle) return false;
  const { batteryId, premiumBatteryId, charging } = vehicle;
  const charges = (entry: ChargingEntry | null): boolean =>
    entry?.item?.id === id || entry?.itemId === id || entry?.batteryId === id;
  return batteryId === id || premiumBatteryId === id || !!charging?.some(charges);
}

/** The bag without batteries that are in use, as players see it. */
export const bagInventory = <Unit extends { id: string }>(player: Driver & { inventory: Unit[] }): Unit[] =>
  player.vehicle ? player.inventory.filter((unit) => !drivesVehicle(player, unit)) : player.inventory;
