import { expect, test } from 'vitest';
import { LEVEL_XP } from '../../shared/body/town.ts';
import {
  BATTERY_RECIPES,
  batteryCycles,
  MINI_SCOOTER,
  PREMIUM_CAR,
  SCOOTER,
  SCOOTER_PARTS,
  type VehicleDefinition,
} from '../../shared/companions/vehicles.ts';
import { objectsOn } from '../../shared/world/world.ts';
import type { ActionOf } from '../../shared/types/commands.ts';
import { mint, receive } from '../simulation/goods/bag.ts';
import { garageOf } from '../simulation/garage/record.ts';
import { drop, pilesOf } from '../simulation/goods/piles.ts';
import { keep } from '../simulation/goods/storage.ts';
import { startTrial, type Trial } from '../trial.ts';

function visit({ player, ask, pass }: Trial, target: string, mapId = 'shelter'): void {
  const { x, y } = objectsOn(mapId).find(({ id }) => id === target)!;
  Object.assign(player.self, { mapId, x, y: y + 1 });
  ask('interact', { target });
  expect(
    pass(20_000, () => player.self.interaction?.id === target),
    target,
  ).toBe(true);
}

const parts = ({ game }: Trial, needed: Readonly<Record<string, number>>) =>
  Object.entries(needed).flatMap(([type, count]) => Array.from({ length: count }, () => mint(game, type)));

function startRich(luck?: () => number): Trial {
  const trial = startTrial(luck);
  const { self } = trial.player;
  Object.assign(self, { coins: 60_000, diamonds: 1000, mapId: 'shelter' });
  self.skills.combat = LEVEL_XP[11]!;
  return trial;
}

const garage = (trial: Trial, action: ActionOf<'vehicle'>, fields: object = {}) =>
  trial.ask('vehicle', { action, ...fields });

test('a scooter is put together part by part and paid, from the bag and then from the warehouse', () => {
  const trial = startRich();
  const { self, warehouse } = trial.player;
  const [first, ...others] = parts(trial, SCOOTER_PARTS);
  receive(self, [first!]);
  keep(warehouse, others);
  self.coins = 20_000;
  warehouse.coins = 40_000;
  expect(garage(trial, 'insertPart', { item: first!.type }).error).toContain('ช่างบอย');
  visit(trial, 'vehicle-mechanic');
  expect(self.vehicle!.assemblyAvailable![first!.type]).toBe(SCOOTER_PARTS[first!.type]);
  for (const [item, need] of Object.entries(SCOOTER_PARTS))
    for (let i = 0; i < need; i += 1) expect(garage(trial, 'insertPart', { item }).ok).toBe(true);
  expect([garage(trial, 'insertPart', { item: first!.type }).ok, garage(trial, 'buyDiamond').ok]).toEqual([
    false,
    false,
  ]);
  expect([self.inventory.includes(first!), warehouse.items.length]).toEqual([false, 0]);
  expect(garage(trial, 'assemble').ok).toBe(true);
  expect(self.vehicle).toMatchObject({ owned: true, preferredId: SCOOTER.id });
  expect([self.coins, warehouse.coins]).toEqual([0, 10_000]);
});

test('a battery is bought empty, charged, installed, driven empty, and ends the ride', () => {
  const trial = startRich();
  const { ask, pass, player } = trial;
  const { self } = player;
  self.coins = 35_000;
  visit(trial, 'vehicle-mechanic');
  expect(garage(trial, 'buyDiamond').ok).toBe(true);
  expect(garage(trial, 'buyBattery', { item: 'scooterBatteryRare' }).ok).toBe(true);
  expect(garage(trial, 'buyBattery', { item: 'scooterBatteryRare' }).error).toBe('วันนี้ซื้อครบโควต้าแล้ว');
  const batteryId = self.vehicle!.batteries![0]!.id;
  expect(garage(trial, 'install', { vehicleId: SCOOTER.id, batteryId }).ok).toBe(true);
  expect(garage(trial, 'mount').ok).toBe(false);

  expect(garage(trial, 'charge', { batteryId }).ok).toBe(true);
  expect(self.vehicle).toMatchObject({ batteries: [], charging: [{ slot: 0, item: { cyclesLeft: 2 } }] });
  expect(garage(trial, 'collect', { batteryId }).ok).toBe(false);
  pass(60_000);
  visit(trial, 'vehicle-mechanic');
  expect(garage(trial, 'collect', { batteryId }).ok).toBe(true);
  expect(self.vehicle!.batteries![0]!.chargeMs! / 7_200_000).toBeCloseTo(0.1, 2);

  garage(trial, 'install', { vehicleId: SCOOTER.id, batteryId });
  ask('closeInteraction');
  ask('autoAttack', { enabled: true });
  expect(garage(trial, 'mount').ok).toBe(true);
  expect(ask('autoAttack', { enabled: true }).error).toBe('ลงจากรถก่อนโจมตี');
  expect(player.auto.enabled).toBe(false);
  Object.assign(self, { x: 26, y: 12 });
  ask('move', { x: 32, y: 12 });
  pass(1000);
  expect(self.x).toBe(26);
  const { hunger } = self;
  for (let i = 0; self.vehicle!.active && i < 200; i += 1) {
    ask('move', { x: i % 2 ? 26 : 32, y: 12 });
    pass(1500);
  }
  expect(self.hunger).toBe(hunger);
  expect(player.career!.deeds.vehicleTiles).toBeGreaterThan(170);
  expect(self.vehicle!.batteries![0]!.chargeMs).toBe(0);
  pass(2000);
  expect(self.vehicle).toMatchObject({ active: false });
  expect(self.vehicle!.dismountEndsAt).toBeUndefined();
});

test('all that is not locked goes into the warehouse but the battery that drives the scooter', () => {
  const trial = startRich();
  const { game, player, ask } = trial;
  const { self, warehouse } = player;
  const [installed, spare] = parts(trial, { scooterBatteryCommon: 2 });
  receive(self, [installed!, spare!, mint(game, 'rope')]);
  visit(trial, 'vehicle-mechanic');
  garage(trial, 'buyDiamond');
  garage(trial, 'install', { vehicleId: SCOOTER.id, batteryId: installed!.id });
  visit(trial, 'warehouse', 'headquarters-inside');
  expect(ask('warehouse', { action: 'depositAll', revision: warehouse.revision }).ok).toBe(true);
  expect(self.inventory).toEqual([installed]);
  expect(ask('drop', { itemId: installed!.id }).ok).toBe(false);
});

test('when Premium ends, its driver gets off, the battery is an ordinary thing, and the button has the scooter', () => {
  const trial = startRich();
  const { game, player, ask, pass } = trial;
  const { self } = player;
  const battery = mint(game, 'scooterBatteryCommon', { chargeMs: 3_600_000 });
  receive(self, [battery]);
  self.premiumUntil = game.time + 5000;
  pass(100);
  expect(self.vehicle!.preferredId, 'the only one there is').toBe(PREMIUM_CAR.id);
  garageOf(player).owned = true;
  expect(garage(trial, 'install', { vehicleId: PREMIUM_CAR.id, batteryId: battery.id }).ok).toBe(true);
  expect(ask('drop', { itemId: battery.id }).ok).toBe(false);
  expect(garage(trial, 'mount', { vehicleId: PREMIUM_CAR.id }).ok).toBe(true);
  pass(5000);
  expect(self.vehicle).toMatchObject({ active: false, dismountFromId: PREMIUM_CAR.id, preferredId: SCOOTER.id });
  expect(self.messages.at(-1)!.text).toContain('Premium');
  pass(2000);
  expect(self.vehicle!.premiumBatteryId).toBeUndefined();
  expect(ask('drop', { itemId: battery.id }).ok).toBe(true);
  self.premiumUntil = game.time + 5000;
  pass(100);
  expect(self.vehicle!.preferredId, 'with Premium again').toBe(SCOOTER.id);
});

test('the first scooter of a member who has never chosen the car comes to the button', () => {
  const trial = startRich();
  const { self } = trial.player;
  self.premiumUntil = trial.game.time + 600_000;
  trial.pass(1000);
  visit(trial, 'vehicle-mechanic');
  expect(self.vehicle!.preferredId).toBe(PREMIUM_CAR.id);
  expect(garage(trial, 'buyDiamond').ok).toBe(true);
  expect(self.vehicle!.preferredId).toBe(SCOOTER.id);
});

test('whoever has come to drive the mini scooter still does so with Premium again', () => {
  const { game, player, pass } = startRich();
  garageOf(player).miniOwned = true;
  pass(100);
  player.self.premiumUntil = game.time + 600_000;
  pass(100);
  expect(player.self.vehicle!.preferredId).toBe(MINI_SCOOTER.id);
});

test('only what a battery lacks takes time on the charger', () => {
  const trial = startRich();
  const { game, player, pass } = trial;
  const { self } = player;
  const half = mint(game, 'scooterBatteryCommon', { chargeMs: 1_800_000 });
  self.coins = 0;
  receive(self, [half]);
  visit(trial, 'vehicle-mechanic');
  expect(garage(trial, 'charge', { batteryId: half.id }).ok).toBe(true);
  pass(5 * 60_000);
  visit(trial, 'vehicle-mechanic');
  expect(garage(trial, 'collect', { batteryId: half.id }).ok).toBe(true);
  expect(self.vehicle!.batteries![0]!.chargeMs).toBe(3_600_000);
});

test('a battery that is crafted gets a grade, and with it more charges', () => {
  const trial = startRich(() => 0.9999);
  const { player, ask } = trial;
  const { output, materials, fee } = BATTERY_RECIPES.scooterBatteryDivine!;
  player.self.coins = fee!;
  receive(player.self, parts(trial, materials));
  visit(trial, 'workshop', 'workshop-inside');
  expect(ask('service', { target: 'workshop', action: 'craft', recipe: output })).toMatchObject({ ok: true });
  const made = player.self.inventory.find(({ type }) => type === output)!;
  expect([made.rarity, batteryCycles(made)]).toEqual(['Divine', 80]);
});

test.each<[vehicle: VehicleDefinition, bag: number, cargo: number[], ground: number, told: string]>([
  [MINI_SCOOTER, 22, [0, 0], 0, 'ได้รับ'],
  [SCOOTER, 0, [10, 10], 2, 'ใต้เบาะ'],
  [PREMIUM_CAR, 0, [0, 0], 22, 'ลงจากรถก่อน'],
])('what is picked up from $name goes where its rider reaches', ({ id }, bag, cargo, ground, told) => {
  const trial = startRich();
  const { game, player, pass, ask } = trial;
  const { self } = player;
  Object.assign(self, { coins: 0, premiumUntil: game.time + 1e6 });
  Object.assign(garageOf(player), { owned: true, miniOwned: true, miniTiles: 800 });
  const battery = mint(game, 'scooterBatteryCommon', { chargeMs: 3_600_000 });
  receive(self, [battery]);
  garage(trial, 'install', { vehicleId: id, batteryId: battery.id });
  expect(garage(trial, 'mount', { vehicleId: id }).ok).toBe(true);
  const items = Array.from({ length: 22 }, () => mint(game, 'scrap'));
  drop(game, self, { kind: 'loot', label: 'กอง', owner: player.id, items, coins: 5, locked: 1e6, life: 1e6 });
  ask('interact', { target: pilesOf(game)[0]!.id });
  pass(500);
  expect([self.coins, self.inventory.filter(({ type }) => type === 'scrap').length]).toEqual([5, bag]);
  expect(self.vehicle!.cargo!.map((box) => box.length)).toEqual(cargo);
  expect(pilesOf(game)[0]?.items.length ?? 0).toBe(ground);
  expect(self.messages.at(-1)!.text).toContain(told);
});

test('a taxi takes its passenger through every district to the drop-off, for the fare', () => {
  const trial = startRich();
  const { player, ask, pass } = trial;
  const { self } = player;
  const coins = self.coins;
  expect(ask('motorbikeTaxi', { destination: 'khlongtoei-market' }).ok).toBe(false);
  visit(trial, 'motorbike-taxi');
  expect(ask('motorbikeTaxi', { destination: 'bangphlat-city' }).ok).toBe(false);
  expect(ask('motorbikeTaxi', { destination: 'khlongtoei-market' }).ok).toBe(true);
  expect(self.vehicle).toMatchObject({ taxi: true, phase: 'boarding', driverId: 'motorbike-taxi' });
  expect(self.vehicle!.activeId, 'the scooter is not theirs').toBeUndefined();
  const seen = new Set<string>();
  expect(
    pass(60_000, () => {
      seen.add(self.mapId);
      return !player.taxi;
    }),
  ).toBe(true);
  expect([...seen]).toEqual(['shelter', 'suanluang', 'onnut', 'phrakhanong', 'khlongtoei']);
  expect(self).toMatchObject({ x: 45, y: 25, coins: coins - 100, vehicle: { active: false } });
  expect(self.vehicle!.taxi).toBeUndefined();
});
