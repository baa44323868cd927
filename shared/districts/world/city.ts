/*
 * Turns the hub's layout into one indoor map per floor and into the objects players use there:
 * stairs, lifts, keepers, counters, beds and the front door. Control enters through buildCity,
 * which writes to the shared tables in place and stores the floor maps first, because stairs, inn
 * and front door look their maps up again. The street's map must already exist, with the hub's
 * building as the last in its list.
 */
import { own } from '../../kit/own.ts';
import type { MapBuilding, MapRecord, RestBed, WorldObject } from '../../types/world.ts';
import {
  BANGPHLAT_CITY,
  BANGPHLAT_NPCS,
  bangphlatStairDirection,
  bangphlatStairPoint,
} from '../expansion-bangphlat-layout.ts';
import type { HubFloor, HubNpc, HubPlace } from '../expansion-bangphlat-layout.ts';
import { portal } from '../portal.ts';
import { openPoint, roomWalls } from './ground.ts';
import { EXPANSION_TILES, INDOOR_PALETTE } from './tables.ts';
import type { WorldTables } from './tables.ts';

const { floors, name: CITY_NAME, id: CITY_ID, exterior } = BANGPHLAT_CITY;

/**
 * Floor 'G' becomes 'bangphlat-G-inside'. The community's fire escape finds the roof through this
 * function too, so ids stay consistent as long as none is written by hand.
 */
export const bangphlatFloorId = (floor: string): string => `bangphlat-${floor}-inside`;

/**
 * The id must be in the layout: any other gives undefined, and the caller fails when it reads a
 * property.
 */
const floorById = (id: string): HubFloor => floors.find((floor) => floor.id === id)!;

/** Places a counter behind the point where its keeper or customer stands. */
const furniture = ({ x, y, artKey, service }: HubPlace): MapBuilding => ({
  x: x - 1,
  y: y - 1.75,
  w: 2,
  h: 1.25,
  artKey,
  sprite: `building.${artKey}`,
  label: service,
  artAnchor: { x, y },
  style: 'furniture',
  service,
});

/**
 * For an inn at x 10, y 5 the beds start at x 6 and 10.5, both at y 6. The first ends at x 8, and
 * its guest gets up at 8.45, in the gap before the second.
 */
const beds = ({ x, y }: HubPlace): MapBuilding[] =>
  [x - 4, x + 0.5].map((left, bedIndex) => ({
    x: left,
    y: y + 1,
    w: 2,
    h: 2,
    style: 'furniture',
    sprite: 'bed',
    label: '',
    cityRestBed: true,
    bedIndex,
  }));

/** Where a guest gets up: at the right side of the bed. */
const restBed = ({ x, y }: MapBuilding, index: number): RestBed => ({
  index,
  x: x + 2.45,
  y: y + 1,
  cx: x + 1,
  cy: y + 1,
});

function floorMap(floor: HubFloor): MapRecord {
  const [width, height] = floor.size;
  const inn = floor.places.find(({ service }) => service === 'inn');
  // One list serves as furniture and as source of the rest points, so a bed's bedIndex equals its
  // rest point's index.
  const innBeds = inn ? beds(inn) : [];
  // The inn has beds instead of a counter, and routeBangkokNoi gets no furniture, but
  // unstaffedCounters still sees that place.
  const counters = floor.places.filter(({ service }) => service !== 'inn' && service !== 'routeBangkokNoi');
  // Spreading an undefined inn adds nothing, so a floor without one has no restBeds key at all.
  return {
    id: bangphlatFloorId(floor.id),
    label: `${CITY_NAME} · ${floor.name}`,
    zone: 'safe',
    width,
    height,
    description: floor.style,
    interior: true,
    indoor: true,
    parent: CITY_ID,
    warehouseCity: CITY_ID,
    floor: floor.id,
    buildings: [...roomWalls(width, height), ...counters.map(furniture), ...innBeds],
    roads: [],
    props: [],
    palette: { ...INDOOR_PALETTE },
    ...EXPANSION_TILES,
    ...(inn && { restBeds: innBeds.map(restBed) }),
  };
}

/**
 * Makes only the gates that leave this floor; the way back appears when the other floor has its
 * turn. Both floors must therefore list each other, or returnGate names a gate that doesn't exist:
 * stairs-2-3 expects stairs-3-2.
 */
function stairs(maps: WorldTables['maps'], floor: HubFloor): WorldObject[] {
  return floor.stairs.map((to) => {
    const target = maps[bangphlatFloorId(to)]!;
    // The foot is where the target floor's own stairs back stand. Arrivals are set off from it, so
    // they don't land on that gate, and openPoint moves them on if something blocks the place.
    const foot = bangphlatStairPoint(floorById(to), floor.id);
    return portal(
      `stairs-${floor.id}-${to}`,
      maps[bangphlatFloorId(floor.id)]!,
      bangphlatStairPoint(floor, to),
      target,
      openPoint(target, foot.x + 2.4, foot.y + 1.5),
      {
        interior: true,
        stairs: true,
        stairDirection: bangphlatStairDirection(floor.id, to),
        returnGate: `stairs-${to}-${floor.id}`,
      },
    );
  });
}

function lift({ id, elevatorWall }: HubFloor): WorldObject[] {
  if (!elevatorWall) return [];
  // The lift is used from 1.5 tiles below its wall position, while wallAnchor keeps the position
  // on the wall itself.
  const { x, y } = elevatorWall;
  return [
    {
      id: `lift-bangphlat-${id}`,
      mapId: bangphlatFloorId(id),
      x,
      y: y + 1.5,
      wallAnchor: { x, y },
      artAnchor: { x, y: y + 1.5 },
      kind: 'service',
      service: 'bangphlat-elevator',
      label: 'ลิฟต์',
      action: 'เลือกชั้น',
      floor: id,
      npc: false,
    },
  ];
}

function keeper({ id, name, role, floor, service, dialogueOnly = false }: HubNpc): WorldObject {
  // The layout must have this service on the keeper's floor. For a post at 10, 8 the counter
  // covers y 6.25 to 7.5 and the keeper stands in front of it at 10.8, 8.8.
  const post = floorById(floor).places.find((place) => place.service === service)!;
  return {
    id,
    mapId: bangphlatFloorId(floor),
    x: post.x + 0.8,
    y: post.y + 0.8,
    kind: 'service',
    service: `bangphlat-${service}`,
    label: name,
    role,
    action: role,
    floor,
    npc: true,
    dialogueOnly,
    skinId: id,
  };
}

/**
 * A service missing here is shown under its raw id.
 */
const COUNTER_LABELS: Readonly<Record<string, string>> = {
  salvage: 'เครื่องย่อยของศิลา',
  inn: 'ที่พักชั้น 4',
  bank: 'จุดฝากถอนเงิน',
  market: 'ตลาดชุมชน',
  route: 'แผนเส้นทาง',
  generator: 'เครื่องปั่นไฟ',
};

/** Objects for services without a keeper, which players use directly. */
function unstaffedCounters(floor: HubFloor): WorldObject[] {
  // Floor and service must both match: a keeper of the same service on another floor doesn't
  // count.
  const staffed = (service: string) => BANGPHLAT_NPCS.some((npc) => npc.floor === floor.id && npc.service === service);
  // The inn is left out because its own function makes 'bangphlat-inn'. These ids don't contain
  // the floor, so a service may be without a keeper on one floor only, or two objects share an id.
  return floor.places
    .filter(({ service }) => service !== 'inn' && !staffed(service))
    .map(({ service, x, y }) => ({
      id: `bangphlat-${service}`,
      mapId: bangphlatFloorId(floor.id),
      x,
      y,
      artAnchor: { x, y },
      kind: 'service',
      service: `bangphlat-${service}`,
      label: own(COUNTER_LABELS, service) ?? service,
      action: 'เปิดบริการ',
      npc: false,
      floor: floor.id,
      skinId: service === 'salvage' ? 'npc-bangphlat-mook' : 'npc-bangphlat-nida',
    }));
}

/** An object for each bed, and a hidden one with the inn's own id. */
function inn(maps: WorldTables['maps']): WorldObject[] {
  // Floor 4 must be the one with the inn, since only a floor with an inn has restBeds.
  const mapId = bangphlatFloorId('4');
  const restBeds = maps[mapId]!.restBeds!;
  const service = {
    mapId,
    kind: 'service',
    service: 'bangphlat-inn',
    action: 'พักผ่อน',
    npc: false,
    skinId: 'npc-bangphlat-nida',
    floor: '4',
  };
  // The hidden object stands where the guest of the first bed gets up.
  const { x, y } = restBeds[0]!;
  return [
    ...restBeds.map((bed) => ({
      ...service,
      id: `bangphlat-rest-bed-${bed.index}`,
      x: bed.x,
      y: bed.y,
      artAnchor: { x: bed.cx, y: bed.cy },
      label: `เตียงพักผ่อน ${bed.index + 1}`,
      bedIndex: bed.index,
    })),
    { ...service, id: 'bangphlat-inn', x, y, label: 'ที่พักชั้น 4', hiddenMarker: true },
  ];
}

function frontDoor(maps: WorldTables['maps']): WorldObject[] {
  const street = maps[exterior.mapId]!;
  // Guests enter at the ground floor's spawn point. The exit is centred two tiles above the lower
  // edge, the side without a wall: in a hall of 20 by 16 it is at 10, 14.
  const hall = maps[bangphlatFloorId('G')]!;
  const { door } = exterior;
  const link = { interior: true, worldLink: 'bangphlat-entry' };
  return [
    portal('bangphlat-entry', street, door, hall, floorById('G').spawns, { ...link, returnGate: 'bangphlat-exit' }),
    portal(
      'bangphlat-exit',
      hall,
      { x: hall.width / 2, y: hall.height - 2 },
      street,
      { x: door.x, y: door.y + 1.5 },
      { ...link, returnGate: 'bangphlat-entry' },
    ),
  ];
}

/** Adds the hub: its floors and people, and the ways between floors and street. */
export function buildCity({ maps, objects }: WorldTables): void {
  // A separate loop, because stairs may lead to a floor that comes later in the list and need its
  // map.
  for (const floor of floors) maps[bangphlatFloorId(floor.id)] = floorMap(floor);
  for (const floor of floors) objects.push(...stairs(maps, floor), ...lift(floor));
  objects.push(...BANGPHLAT_NPCS.map(keeper), ...floors.flatMap(unstaffedCounters), ...inn(maps), ...frontDoor(maps));

  // The door is inside the building's footprint, in front of the part that blocks.
  const { x, y, w } = exterior.footprint;
  // Relies on buildDistricts having added the hub's building last; another building pushed in
  // between would get this collision instead. Only the top three rows block, so the door below
  // them can be reached.
  maps[exterior.mapId]!.buildings.at(-1)!.collision = { x, y, w, h: 3 };
}
