/*
 * Builds the community district and the roof of one of its buildings, connects both to each other
 * and the district to the hub's roof, and later fills the district with enemies. buildCommunity
 * needs the hub's floors in the tables, so it runs after buildCity. spawnCommunity needs the
 * finished map and its gates, because enemies keep their distance from objects.
 */
import type { MapRecord } from '../../types/world.ts';
import { EXPANSION_ZOMBIES } from '../expansion-11-20.ts';
import { BANGKOKNOI_AREA, BANGKOKNOI_BUILDINGS } from '../expansion-bangkoknoi.ts';
import { rect } from '../footprint.ts';
import { portal } from '../portal.ts';
import { bangphlatFloorId } from './city.ts';
import { placeOnGrid } from './districts.ts';
import { artBuilding, roomWalls, spawnPoints } from './ground.ts';
import { EXPANSION_TILES, INDOOR_PALETTE } from './tables.ts';
import type { WorldTables } from './tables.ts';

const { id: ID, name, levels, size, population, theme } = BANGKOKNOI_AREA;
const ROOF = 'bangkoknoi-roof';

/**
 * The water begins at x 56, where the eastern road ends, and has no bridge, so walkers can't enter
 * it.
 */
const communityMap = (): MapRecord => ({
  id: ID,
  label: name,
  levelRange: [...levels],
  zone: 'pve',
  width: size[0],
  height: size[1],
  description: `Lv.20 · ${theme}`,
  buildings: BANGKOKNOI_BUILDINGS.map(artBuilding),
  roads: [rect([0, 15, 56, 4]), rect([0, 32, 56, 4]), rect([17, 0, 4, 52]), rect([36, 0, 4, 52]), rect([51, 0, 5, 52])],
  water: { x: 56, y: 0, w: 8, h: 52 },
  props: [{ artKey: 'bangkoknoi-quay', x: 55, y: 38 }],
  palette: { ground: '#68614d', road: '#53514a', ambient: '#17211c10' },
  ...EXPANSION_TILES,
});

/** This roof isn't a safe zone, unlike that of the hub. */
const roofMap = (): MapRecord => ({
  id: ROOF,
  label: 'ดาดฟ้าอาคารชุมชนบางพลัด',
  zone: 'pve',
  width: 18,
  height: 16,
  description: 'ดาดฟ้าโรงพยาบาลเก่า · แยกจากตึกจุดเซฟ',
  interior: true,
  indoor: true,
  parent: ID,
  floor: 'roof',
  buildings: roomWalls(18, 16),
  roads: [],
  props: [],
  palette: { ...INDOOR_PALETTE },
  ...EXPANSION_TILES,
});

export function buildCommunity(tables: WorldTables): void {
  const { maps, objects, links } = tables;
  const community = (maps[ID] = communityMap());
  // Only the district gets a cell on the world grid; its roof is an interior.
  placeOnGrid(tables, ID, '20');

  const cityRoof = maps[bangphlatFloorId('roof')]!;
  const { width, height } = cityRoof;
  // Shared by both ends of the fire escape. Each end adds a label, which replaces the target map's
  // name that portal would use.
  const escape = { interior: true, exteriorStairs: true, worldLink: 'bangphlat-roof-bangkoknoi' };
  // On a hub roof of 20 by 18 the gate is at 13, 11 and people coming up arrive at 12, 11, one
  // tile to its left.
  objects.push(
    portal(
      'bangphlat-roof-bangkoknoi',
      cityRoof,
      { x: width - 7, y: height - 7 },
      community,
      { x: 12, y: 13 },
      {
        ...escape,
        stairs: true,
        stairDirection: 'down',
        returnGate: 'bangkoknoi-bangphlat-roof',
        label: 'ลงบันไดหนีไฟสู่ชุมชนบางพลัด',
      },
    ),
    portal(
      'bangkoknoi-bangphlat-roof',
      community,
      { x: 12, y: 11.8 },
      cityRoof,
      { x: width - 8, y: height - 7 },
      {
        ...escape,
        returnGate: 'bangphlat-roof-bangkoknoi',
        label: 'ขึ้นบันไดหนีไฟสู่เมืองบางพลัด',
      },
    ),
  );

  const roof = (maps[ROOF] = roofMap());
  objects.push(
    portal(
      'bangkoknoi-community-roof-entry',
      community,
      { x: 27, y: 14.5 },
      roof,
      { x: 5, y: 6 },
      {
        interior: true,
        exteriorStairs: true,
        returnGate: 'bangkoknoi-community-roof-exit',
        label: 'ขึ้นดาดฟ้าอาคารชุมชนบางพลัด',
      },
    ),
    portal(
      'bangkoknoi-community-roof-exit',
      roof,
      { x: 2.4, y: 5 },
      community,
      { x: 27, y: 15.5 },
      {
        interior: true,
        stairs: true,
        stairDirection: 'down',
        returnGate: 'bangkoknoi-community-roof-entry',
        label: 'ลงสู่ชุมชนบางพลัด',
      },
    ),
  );

  // The order of ids matters: the first gate stands on map a, the second on map b. These links use
  // 'door' instead of a map edge and so have no position along one.
  links.push(
    {
      a: ROOF,
      b: ID,
      edge: 'door',
      ids: ['bangkoknoi-community-roof-exit', 'bangkoknoi-community-roof-entry'],
      expansion: true,
    },
    {
      a: cityRoof.id,
      b: ID,
      edge: 'door',
      ids: ['bangphlat-roof-bangkoknoi', 'bangkoknoi-bangphlat-roof'],
      expansion: true,
    },
  );
}

/** Adds the community's enemies, all at the level of the strongest. */
export function spawnCommunity({ maps, objects, spawns }: WorldTables): void {
  // The community has no kinds of its own here and borrows those of nonthaburi.
  const kinds = EXPANSION_ZOMBIES.filter(({ mapId }) => mapId === 'nonthaburi');
  // The limits keep points left of the water: x runs from 7 to 51 and y from 7 to 47 in steps of
  // four, at most 132 points before blocked ones drop out.
  const points = spawnPoints(maps[ID]!, objects, 55, 48);
  const slots = 2 * population;
  if (points.length < slots) throw new Error('Insufficient Bangkok Noi spawn clearance');
  // Slots are spread evenly over the points: with 20 slots and 50 points, slot 7 takes point 17.
  // As there are at least as many points as slots, no two share one. Points come row by row, so
  // the enabled first half stands in the upper part of the map.
  for (let n = 0; n < slots; n++)
    spawns.push({
      mapId: ID,
      ...points[Math.floor((n * points.length) / slots)]!,
      kind: kinds[n % kinds.length]!.id,
      level: 20,
      expansion: true,
      disabled: n >= population,
    });
}
