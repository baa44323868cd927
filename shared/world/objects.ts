import { MECHANIC } from '../companions/vehicles.ts';
import { BARBER } from '../town/barber.ts';
import { SUPPLY_DELIVERY } from '../town/supply-delivery.ts';
import type { CounterKind } from '../types/commands.ts';
import type { InteriorRecord, MapRecord, Point, WorldObject } from '../types/world.ts';
import { insideOf } from './interiors.ts';
import { warp } from './links.ts';

const DOWN = Math.PI / 4;

/** Whoever has no art of their own has a `skinId` of the `TOWNSPEOPLE` (`art/people/cast/cast-town`). */
type Counter = Pick<WorldObject, 'id' | 'mapId' | 'x' | 'y' | 'label' | 'action'> &
  Required<Pick<WorldObject, 'skinId' | 'facing'>> & {
    /** The last two open panels of their own instead of a counter. */
    service: CounterKind | 'player-market' | 'vehicleGarage';
  };

const keeperOf = (counter: Counter): WorldObject => ({ ...counter, kind: 'service', npc: true });

export const medic = (): WorldObject => ({
  id: 'medic',
  mapId: 'shelter',
  x: 6.3,
  y: 11.5,
  label: 'หมอนิด',
  action: 'ดูภารกิจ',
  kind: 'medic',
});

export const hospitalSupplies = (): WorldObject => ({
  id: 'supply',
  mapId: 'hospital',
  x: 13,
  y: 8.5,
  label: 'ลังเวชภัณฑ์',
  action: 'ค้นหาเวชภัณฑ์',
  kind: 'supply',
});

export const pharmacyCrafter = (): WorldObject => ({
  ...keeperOf({
    id: 'pharmacy-crafter',
    mapId: 'pharmacy-inside',
    x: 8.05,
    y: 4.9,
    label: 'เภสัชก้อง · ปรุงยา',
    action: 'คราฟยา',
    service: 'pharmacyCraft',
    skinId: 'pharmacy-crafter-v1',
    facing: DOWN,
  }),
  dialogue: 'ผ้าและแอลกอฮอล์ที่เก็บจากซอมบี้ ใช้ปรุงเวชภัณฑ์ได้ เลือกสูตรที่โต๊ะนี้ได้เลย',
});

const enhancer = (): WorldObject =>
  keeperOf({
    id: 'enhancer',
    mapId: 'workshop-inside',
    x: 12.45,
    y: 7.4,
    label: 'ช่างมุก · ซ่อมและตีบวก',
    action: 'ซ่อม / ตีบวกอุปกรณ์',
    service: 'enhancer',
    skinId: 'npc-22',
    facing: DOWN,
  });

const supplyDriver = (): WorldObject => ({
  ...SUPPLY_DELIVERY,
  kind: 'supply-delivery',
  action: 'ฟังเรื่องราว / รับเสบียงรายวัน',
  npc: true,
  facing: 0,
});

const workshopSupplier = (): WorldObject =>
  keeperOf({
    id: 'workshop-supplier',
    mapId: 'workshop-inside',
    x: 4.05,
    y: 6.2,
    label: 'ช่างนนท์ · หินตีบวกและอุปกรณ์',
    action: 'ซื้อหินตีบวก / อุปกรณ์',
    service: 'workshopSupply',
    skinId: 'workshop-supplier-v1',
    facing: 0,
  });

const salvageMechanic = (): WorldObject =>
  keeperOf({
    id: 'salvage-mechanic',
    mapId: 'workshop-inside',
    x: 5.35,
    y: 10.35,
    label: 'ช่างพิม · เครื่องย่อยอุปกรณ์',
    action: 'เลือกอุปกรณ์เพื่อย่อย',
    service: 'salvage',
    skinId: 'salvage-mechanic-v1',
    facing: 0,
  });

const marketTrader = (): WorldObject =>
  keeperOf({
    id: 'player-market',
    mapId: 'shelter',
    x: 25,
    y: 17,
    label: 'พ่อค้าเร่ · ตลาดผู้รอดชีวิต',
    action: 'ซื้อ / ฝากขายสินค้า',
    service: 'player-market',
    skinId: 'merchant-market-v1',
    facing: DOWN,
  });

const vehicleMechanic = (): WorldObject =>
  keeperOf({
    id: MECHANIC,
    mapId: 'shelter',
    x: 18.25,
    y: 23.7,
    label: 'ช่างบอย · อู่รถและชาร์จแบตเตอรี่',
    action: 'ประกอบรถ / ซื้อและชาร์จแบตเตอรี่',
    service: 'vehicleGarage',
    skinId: 'npc-23',
    facing: 0,
  });

/** People who serve in the town. */
export const townKeepers = (): WorldObject[] => [
  enhancer(),
  supplyDriver(),
  workshopSupplier(),
  salvageMechanic(),
  marketTrader(),
  { ...BARBER },
  vehicleMechanic(),
];

const at = ([x, y]: readonly [number, number]): Point => ({ x, y });

/** The door of a building, the way out, and its keeper. */
export function interiorObjects(
  id: string,
  { label, npc, door, returnAt, outdoor }: InteriorRecord,
  maps: Record<string, MapRecord>,
): WorldObject[] {
  const town = maps.shelter!;
  const inside = maps[insideOf(id)]!;
  const workshop = id === 'workshop';
  const entry = warp(`${id}-entry`, town, at(door), inside, workshop ? { x: 8, y: 10.8 } : { x: 6, y: 7 }, {
    label,
    interior: true,
  });
  const exit = warp(`${id}-exit`, inside, at(inside.exitAt ?? [6, 9.5]), town, at(returnAt), {
    label: 'ออกสู่เมืองประเวศ',
    interior: true,
  });
  const keeper: WorldObject = {
    id,
    kind: 'service',
    service: id,
    npc: true,
    label: npc,
    ...(outdoor
      ? { mapId: town.id, ...at(door), action: 'สั่งข้าวกะเพรา / แลกข้าวห่อ' }
      : { mapId: inside.id, ...at(workshop ? [8.1, 4.35] : [6, 3.7]), action: 'พูดคุย / เปิดบริการ' }),
    ...(id === 'petShop' && { skinId: 'pet-shop-keeper-v1', facing: DOWN }),
  };
  // The garage's mechanic stands outside, so the room has no keeper.
  return [...(outdoor ? [] : [entry]), exit, ...(id === 'garage' ? [] : [keeper])];
}
