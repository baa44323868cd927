import { type Box, rect } from '../districts/footprint.ts';
import type { InteriorRecord, MapBuilding, MapRecord, Point, Rect, WorldObject } from '../types/world.ts';

/** Furniture: the position of its picture, the drawn width, and the ground that it blocks. */
export interface HqFurniture extends Point {
  key: string;
  width: number;
  footprint: Rect;
}

/** Furniture blocks the ground around its middle that its picture covers. */
const furniture = (key: string, x: number, y: number, width: number, w: number, h: number): HqFurniture => ({
  key,
  x,
  y,
  width,
  footprint: { x: x - w / 2, y: y - h / 2, w, h },
});

/** People are larger here than elsewhere: before the desks there is room for their feet. */
export const HQ_FURNITURE = Object.freeze<readonly Readonly<HqFurniture>[]>([
  furniture('safe', 4.6, 2.5, 100, 1.36, 1.36),
  furniture('desk', 3.5, 4.8, 130, 2.8, 1.3),
  furniture('diamond-desk', 8.05, 5.85, 134, 2.9, 1.35),
]);

/** Square rugs, by their centre. */
export const HQ_RUGS = Object.freeze<readonly Readonly<Point & { width: number }>[]>([
  { x: 4, y: 3.9, width: 244 },
  { x: 9.3, y: 4.9, width: 244 },
]);

/** Shelves along the north and west walls, and a block in the corner. */
const WALL_FIXTURES: readonly Box[] = [
  [0.3, 0.3, 11.4, 1.9],
  [0.3, 2.2, 1.9, 7.2],
  [9, 2.2, 2.7, 1.1],
];

const LABEL = 'ศูนย์บัญชาการ · คลังเมือง';
const KEEPER = 'จ่าภูมิ · เจ้าหน้าที่คลัง';
const ROOM = 'headquarters-inside';

const fixture = (footprint: Rect): MapBuilding => ({ ...footprint, style: 'warehouse-fixture', label: '' });

/** Adds the command centre with the warehouse, the diamond merchant and the doors. */
export function installHeadquarters(
  maps: Record<string, MapRecord>,
  objects: WorldObject[],
  interiors: Record<string, InteriorRecord>,
): void {
  const town = maps.shelter!;
  interiors.headquarters = { label: LABEL, npc: KEEPER, door: [4.5, 5.8], returnAt: [7.5, 6.5] };
  maps[ROOM] = {
    ...maps['shop-inside']!,
    id: ROOM,
    label: LABEL,
    width: 12,
    height: 12,
    description: 'คลังส่วนตัวของผู้รอดชีวิต · พูดคุยกับจ่าภูมิเพื่อฝาก ถอน และขยายคลัง',
    headquarters: true,
    parent: town.id,
    indoor: true,
    zone: 'safe',
    props: [],
    roads: [],
    palette: { road: '#84725700', ground: '#534b3600', ambient: '#59431d00' },
    buildings: [...WALL_FIXTURES.map(rect), ...HQ_FURNITURE.map(({ footprint }) => footprint)].map(fixture),
  };
  town.buildings[0]!.service = 'headquarters-entry';
  objects.push(
    {
      id: 'headquarters-entry',
      mapId: town.id,
      x: 4.5,
      y: 5.8,
      kind: 'portal',
      interior: true,
      label: LABEL,
      action: 'เข้าสู่ศูนย์บัญชาการ',
      destination: { mapId: ROOM, x: 6, y: 9, name: LABEL, zone: 'safe' },
    },
    {
      id: 'headquarters-exit',
      mapId: ROOM,
      x: 6,
      y: 10.7,
      kind: 'portal',
      interior: true,
      label: 'ออกสู่เมืองประเวศ',
      action: 'กลับเมือง',
      destination: { mapId: town.id, x: 7.5, y: 6.5, name: town.label, zone: 'safe' },
    },
    {
      id: 'warehouse',
      mapId: ROOM,
      x: 4,
      y: 3.35,
      kind: 'service',
      service: 'warehouse',
      npc: true,
      warehouseKeeper: true,
      label: KEEPER,
      action: 'ฝาก / ถอน / ขยายคลัง',
    },
    {
      id: 'duke-merchant',
      mapId: ROOM,
      x: 9.3,
      y: 4.35,
      kind: 'service',
      service: 'cashShop',
      npc: true,
      skinId: 'duke-merchant-v1',
      facing: 0,
      label: 'พ่อค้าเดอะดูก',
      action: 'ร้านเพชร / แลกทอง',
    },
  );
}
