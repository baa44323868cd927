import {
  BATTERY_EARLY_COLLECT_MS,
  batteryCapacityMs,
  chargingTime,
  GARAGE_BATTERY_OFFERS,
  GARAGE_CHARGE_SLOTS,
  garageBatteryAllowance,
  MINI_SCOOTER,
  MINI_SCOOTER_PARTS,
  PREMIUM_CAR,
  SCOOTER,
  SCOOTER_LEVEL,
  SCOOTER_PARTS,
  shownVehicle,
} from '../../shared/companions/vehicles.ts';
import { mayStow } from '../../shared/items/parting.ts';
import { assign } from '../../shared/kit/assign.ts';
import { own } from '../../shared/kit/own.ts';
import type { ActionOf } from '../../shared/types/commands.ts';
import type { ItemUnit } from '../../shared/types/item.ts';
import { hasRoom, hasRoomFor, mint, receive, remove, unitOf } from '../simulation/goods/bag.ts';
import {
  BAG_FULL,
  HELD,
  NO_DIAMONDS,
  NO_GOLD,
  refuse,
  type Handler,
  type Handlers,
  type Player,
} from '../simulation/game.ts';
import { stowOne } from '../simulation/garage/cargo.ts';
import {
  atGarage,
  chargedMs,
  goldFor,
  mayCollect,
  payFee,
  showVehicles,
  takeParts,
} from '../simulation/garage/garage.ts';
import { garageOf, isBattery, readBattery } from '../simulation/garage/record.ts';
import { batteryField, getOff, getOn, hasVehicle, vehiclesOf } from '../simulation/garage/riding.ts';
import { tell, tellPickup } from '../simulation/tell.ts';
import { counted, payDiamonds } from './shops.ts';

const NO_PARTS = 'วัสดุไม่พอ';
const ON_THE_MOVE = 'ลงจากรถก่อน';
const NO_BATTERY = 'ไม่พบแบตเตอรี่ก้อนนี้ในกระเป๋า';

const isOnTheMove = ({ garage, taxi }: Player): boolean => !!(garage?.ride || taxi);

type OnTheRoad = 'mount' | 'dismount' | 'setPreferred' | 'install' | 'removeBattery' | 'storeCargo' | 'takeCargo';

const road: Readonly<Record<OnTheRoad, Handler<'vehicle'>>> = {
  mount: (game, player, { vehicleId }) => getOn(game, player, vehicleId),

  /** Gets off whatever vehicle the player sits on: pages may name another one. */
  dismount: (game, player) => {
    if (player.taxi) return refuse('ลงจากวินได้เมื่อถึงปลายทาง');
    if (!garageOf(player).ride) return refuse('ไม่ได้อยู่บนรถ');
    return getOff(game, player);
  },

  setPreferred: (game, player, { vehicleId }) => {
    if (!hasVehicle(player, vehicleId, game.clock())) return refuse('ยังไม่มีรถคันนี้');
    garageOf(player).preferredId = vehicleId!;
  },

  install: (game, player, { vehicleId, batteryId }) => {
    const garage = garageOf(player);
    const unit = unitOf(player.self, batteryId);
    if (isOnTheMove(player)) return refuse(ON_THE_MOVE);
    if (vehicleId === MINI_SCOOTER.id || !hasVehicle(player, vehicleId, game.clock())) return refuse('ยังไม่มีรถคันนี้');
    if (!unit || !isBattery(unit)) return refuse(NO_BATTERY);
    uninstall(player, unit.id);
    garage[batteryField(vehicleId)] = unit.id;
  },

  removeBattery: (_game, player, { batteryId }) => {
    if (isOnTheMove(player)) return refuse(ON_THE_MOVE);
    uninstall(player, batteryId);
  },

  storeCargo: (_game, player, { itemId }) => {
    const garage = garageOf(player);
    const unit = unitOf(player.self, itemId);
    if (!garage.owned) return refuse('ยังไม่มีรถคันนี้');
    if (isCargoShut(player)) return refuse(ON_THE_MOVE);
    if (!unit || !mayStow(player.self, unit)) return refuse('เก็บไอเทมนี้ใต้เบาะไม่ได้');
    if (!stowOne(garage, unit)) return refuse('ช่องเก็บของเต็ม');
    remove(player.self, [unit.id]);
  },

  takeCargo: (_game, player, { slot = -1, itemId }) => {
    const { cargo } = garageOf(player);
    const box = cargo[slot];
    const unit = box?.find(({ id }) => id === itemId);
    if (isCargoShut(player)) return refuse(ON_THE_MOVE);
    if (!unit) return refuse('ของชิ้นนี้ไม่อยู่แล้ว');
    if (!hasRoom(player.self, [unit])) return refuse(BAG_FULL);
    cargo[slot] = box!.filter((other) => other !== unit);
    receive(player.self, [unit]);
  },
};

/** Whether the box under the scooter's seat can't be opened: while getting off, in a taxi or with the car. */
const isCargoShut = ({ garage, taxi }: Player): boolean =>
  !!taxi || garage?.ride?.leftAt !== undefined || garage?.ride?.id === PREMIUM_CAR.id;

function uninstall(player: Player, batteryId: unknown): void {
  const garage = garageOf(player);
  for (const field of ['batteryId', 'premiumBatteryId'] as const)
    if (garage[field] === batteryId) garage[field] = undefined;
}

/** Actions that need the mechanic. */
const garage: Readonly<Record<Exclude<ActionOf<'vehicle'>, OnTheRoad>, Handler<'vehicle'>>> = {
  assembleMini: (game, player) => {
    const { self } = player;
    const garage = garageOf(player);
    if (garage.miniOwned) return refuse('มีรถคันนี้แล้ว');
    if (self.paymentHold) return refuse(HELD);
    if (self.level < MINI_SCOOTER.minLevel!) return refuse(`ต้องมีเลเวล ${MINI_SCOOTER.minLevel}`);
    if (goldFor(player) < MINI_SCOOTER.gold!) return refuse(NO_GOLD);
    if (!takeParts(game, player, MINI_SCOOTER_PARTS)) return refuse(NO_PARTS);
    payFee(game, player, MINI_SCOOTER.gold!);
    // Whoever drives something better goes on driving it.
    if (!shownVehicle(vehiclesOf(player, game.clock()))) garage.preferredId = MINI_SCOOTER.id;
    assign(garage, { miniOwned: true, miniTiles: MINI_SCOOTER.range });
    tell(game, player, `ได้รับ ${MINI_SCOOTER.name}`, 'good');
  },

  chargeMini: (game, player) => {
    const garage = garageOf(player);
    if (!garage.miniOwned) return refuse('ยังไม่มีรถคันนี้');
    if (isOnTheMove(player)) return refuse(ON_THE_MOVE);
    if (garage.miniChargeEndsAt) return refuse('กำลังชาร์จอยู่');
    if (garage.miniTiles >= MINI_SCOOTER.range) return refuse('พลังงานเต็มแล้ว');
    garage.miniChargeEndsAt = game.clock() + MINI_SCOOTER.chargeMs!;
  },

  insertPart: (game, player, { item }) => {
    const { owned, table } = garageOf(player);
    const need = own(SCOOTER_PARTS, item);
    if (owned) return refuse('มีรถคันนี้แล้ว');
    if (player.self.paymentHold) return refuse(HELD);
    if (!need || onTable(player, item) >= need) return refuse('วัสดุชิ้นนี้ครบแล้ว');
    const taken = takeParts(game, player, { [item!]: 1 });
    if (!taken) return refuse(NO_PARTS);
    table.push(...taken);
  },

  removePart: (_game, player, { item }) => {
    const garage = garageOf(player);
    const unit = garage.table.findLast(({ type }) => type === item);
    if (!unit) return refuse('ไม่มีวัสดุชิ้นนี้บนโต๊ะ');
    if (!hasRoom(player.self, [unit])) return refuse(BAG_FULL);
    garage.table = garage.table.filter((other) => other !== unit);
    receive(player.self, [unit]);
  },

  assemble: (game, player) => {
    const { self } = player;
    const { owned } = garageOf(player);
    if (owned) return refuse('มีรถคันนี้แล้ว');
    if (self.paymentHold) return refuse(HELD);
    if (Object.entries(SCOOTER_PARTS).some(([type, need]) => onTable(player, type) < need)) return refuse(NO_PARTS);
    if (self.level < SCOOTER_LEVEL) return refuse(`ต้องมีเลเวล ${SCOOTER_LEVEL}`);
    if (!payFee(game, player, SCOOTER.gold!)) return refuse(NO_GOLD);
    garageOf(player).table = [];
    handOver(player);
    tell(game, player, `ได้รับ ${SCOOTER.name}`, 'good');
  },

  buyDiamond: (game, player) => {
    const { owned, table } = garageOf(player);
    if (owned) return refuse('มีรถคันนี้แล้ว');
    if (table.length) return refuse('รับวัสดุที่ใส่ไว้คืนให้ครบก่อนซื้อรถ');
    if (!payDiamonds(player.self, SCOOTER.diamonds!)) return refuse(NO_DIAMONDS);
    handOver(player);
    tell(game, player, `ได้รับ ${SCOOTER.name}`, 'good');
  },

  buyBattery: (game, player, { item }) => {
    const { self } = player;
    const type = String(item);
    const offer = own(GARAGE_BATTERY_OFFERS, type);
    const { day, remaining } = garageBatteryAllowance(self, game.clock());
    if (!offer) return refuse('ร้านนี้ไม่ขายของชิ้นนี้');
    if (self.paymentHold) return refuse(HELD);
    if (!remaining[type]) return refuse('วันนี้ซื้อครบโควต้าแล้ว');
    const units = [mint(game, type)];
    if (goldFor(player) < offer.price) return refuse(NO_GOLD);
    if (!hasRoomFor(self, units, offer.price)) return refuse(BAG_FULL);
    payFee(game, player, offer.price);
    receive(self, units);
    self.garageBatteryDaily = counted(self.garageBatteryDaily, day, type);
    tellPickup(game, player, units);
  },

  buySlotGold: (game, player) => {
    const { self } = player;
    const garage = garageOf(player);
    const { secondGold, secondMaterials } = GARAGE_CHARGE_SLOTS;
    if (garage.slots > 1) return refuse('ช่องนี้เปิดด้วยเพชรเท่านั้น');
    if (self.paymentHold) return refuse(HELD);
    if (goldFor(player) < secondGold) return refuse(NO_GOLD);
    if (!takeParts(game, player, secondMaterials)) return refuse(NO_PARTS);
    payFee(game, player, secondGold);
    garage.slots = 2;
  },

  buySlotDiamond: (_game, player) => {
    const garage = garageOf(player);
    const { max, secondDiamonds, thirdDiamonds } = GARAGE_CHARGE_SLOTS;
    if (garage.slots >= max) return refuse('เปิดครบทุกช่องแล้ว');
    if (!payDiamonds(player.self, garage.slots > 1 ? thirdDiamonds : secondDiamonds)) return refuse(NO_DIAMONDS);
    garage.slots += 1;
  },

  charge: (game, player, { batteryId }) => {
    const { self } = player;
    const garage = garageOf(player);
    const unit = unitOf(self, batteryId);
    const slot = Array.from({ length: garage.slots }, (_, i) => i).find(
      (i) => !garage.charging.some((charge) => charge.slot === i),
    );
    if (!unit || !isBattery(unit)) return refuse(NO_BATTERY);
    const { chargeMs, cyclesLeft } = readBattery(unit);
    if (slot === undefined) return refuse('ช่องชาร์จเต็ม');
    if (chargeMs >= batteryCapacityMs(unit.type)) return refuse('แบตเตอรี่เต็มแล้ว');
    if (cyclesLeft <= 0) return refuse('แบตเตอรี่ก้อนนี้หมดรอบชาร์จแล้ว');
    if (garage.ride && [garage.batteryId, garage.premiumBatteryId].includes(unit.id)) return refuse(ON_THE_MOVE);
    uninstall(player, unit.id);
    remove(self, [unit.id]);
    const startAt = game.clock();
    const item: ItemUnit = { ...unit, chargeMs, cyclesLeft: cyclesLeft - 1 };
    garage.charging = [...garage.charging, { slot, item, startAt, endAt: startAt + chargingTime(item) }];
  },

  collect: (game, player, { batteryId }) => {
    const garage = garageOf(player);
    const now = game.clock();
    const charge = garage.charging.find(({ item }) => item.id === batteryId);
    if (!charge) return refuse(NO_BATTERY);
    if (!mayCollect(charge, now)) return refuse(`ถอนคืนได้หลัง ${BATTERY_EARLY_COLLECT_MS / 1000} วินาที`);
    const unit = { ...charge.item, chargeMs: chargedMs(charge, now) };
    if (!hasRoom(player.self, [unit])) return refuse(BAG_FULL);
    garage.charging = garage.charging.filter((other) => other !== charge);
    receive(player.self, [unit]);
  },
};

const onTable = (player: Player, type: unknown): number =>
  garageOf(player).table.filter((unit) => unit.type === type).length;

function handOver(player: Player): void {
  const garage = garageOf(player);
  garage.owned = true;
  garage.preferredId ??= SCOOTER.id;
}

export const vehicles = {
  vehicle: (game, player, command) => {
    const atCounter = own(garage, command.action);
    const act = atCounter ?? own(road, command.action);
    if (!act) return refuse('ไม่รู้จักคำสั่งนี้');
    if (player.self.dead) return refuse('ตอนนี้ทำไม่ได้');
    if (atCounter && !atGarage(player)) return refuse('เดินมาคุยกับช่างบอยที่อู่ก่อน');
    const answer = act(game, player, command);
    showVehicles(game, player);
    return answer;
  },
} satisfies Partial<Handlers>;
