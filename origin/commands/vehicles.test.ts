import { expect, test } from 'vitest';
import { LEVEL_XP } from '../../shared/body/town.ts';
import {
  BATTERY_RECIPES,
  batteryCycles,
  MINI_SCOOTER_PARTS,
  PREMIUM_CAR,
  SCOOTER,
  SCOOTER_PARTS,
} from '../../shared/companions/vehicles.ts';
import { objectsOn } from '../../shared/world/world.ts';
import type { ActionOf } from '../../shared/types/commands.ts';
import { mint, receive } from '../simulation/goods/bag.ts';
import { drop } from '../simulation/goods/piles.ts';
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

test('a scooter is put together part by part, from the bag and then from the warehouse', () => {
  const trial = startRich();
  const { self, warehouse } = trial.player;
  const [first, ...others] = parts(trial, SCOOTER_PARTS);
  receive(self, [first!]);
  keep(warehouse, others);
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
  expect(self.coins).toBe(10_000);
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

test('the battery of the Premium car is an ordinary thing again when the car is gone', () => {
  const trial = startRich();
  const { game, player, ask, pass } = trial;
  const { self } = player;
  const [battery] = parts(trial, { scooterBatteryCommon: 1 });
  receive(self, [battery!]);
  self.premiumUntil = game.time + 5000;
  expect(garage(trial, 'install', { vehicleId: PREMIUM_CAR.id, batteryId: battery!.id }).ok).toBe(true);
  expect(ask('drop', { itemId: battery!.id }).ok).toBe(false);
  pass(6000);
  expect(self.vehicle!.premiumBatteryId).toBeUndefined();
  expect(ask('drop', { itemId: battery!.id }).ok).toBe(true);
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

test('whoever rides the scooter puts under the seat what the bag does not take', () => {
  const trial = startRich();
  const { game, player, pass, ask } = trial;
  const { self } = player;
  visit(trial, 'vehicle-mechanic');
  receive(self, parts(trial, MINI_SCOOTER_PARTS));
  garage(trial, 'buyDiamond');
  expect(garage(trial, 'assembleMini').ok).toBe(true);
  const battery = mint(game, 'scooterBatteryCommon', { chargeMs: 3_600_000 });
  receive(self, [battery]);
  garage(trial, 'install', { vehicleId: SCOOTER.id, batteryId: battery.id });
  garage(trial, 'mount', { vehicleId: SCOOTER.id });
  receive(
    self,
    Array.from({ length: 60 }, () => mint(game, 'crowbar')),
  );
  const items = Array.from({ length: 12 }, () => mint(game, 'scrap'));
  drop(game, self, { kind: 'loot', label: 'กอง', owner: player.id, items, locked: 1e6, life: 1e6 });
  ask('interact', { target: (game.city.piles as { id: string }[])[0]!.id });
  pass(500);
  expect(self.vehicle!.cargo!.map((box) => box.length)).toEqual([10, 2]);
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
