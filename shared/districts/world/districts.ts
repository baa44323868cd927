/*
 * Creates the districts' maps, joins them by gates across their edges and fills them with enemies,
 * all from the layout tables. The steps depend on each other: linkDistricts looks up both maps of
 * a link, and spawnDistricts keeps clear of the objects placed so far, so gates must come before
 * enemies. buildDistricts also puts the hub's building on its street, which buildCity then relies
 * on.
 */
import type { MapPalette, MapRecord } from '../../types/world.ts';
import { BANGPHLAT_CITY } from '../expansion-bangphlat-layout.ts';
import { EXPANSION_AREAS, EXPANSION_LAYOUTS, EXPANSION_ZOMBIES } from '../expansion-11-20.ts';
import type { DistrictId, ExpansionArea } from '../expansion-11-20.ts';
import { EXPANSION_ENTRY } from '../expansion-route-gate.ts';
import { EXPANSION_ROUTE_CELLS, EXPANSION_ROUTE_LINKS } from '../expansion-route-layout.ts';
import { expansionRegionalRoads } from '../expansion-road-shapes.ts';
import { EXPANSION_PROP_PLACEMENTS } from '../expansion-scene-placements.ts';
import { edgeGates } from '../portal.ts';
import { artBuilding, spawnPoints } from './ground.ts';
import { EXPANSION_TILES } from './tables.ts';
import type { WorldTables } from './tables.ts';
import { assign } from '../../kit/assign.ts';

const PALETTES: Readonly<Record<DistrictId, readonly [ground: string, road: string]>> = {
  latkrabang: ['#555344', '#5b5650'],
  bangkhen: ['#4a5946', '#505750'],
  donmueang: ['#59574e', '#5c6060'],
  rangsit: ['#4e5544', '#58554d'],
  pathumthani: ['#485245', '#555954'],
  nonthaburi: ['#4d5851', '#5a5f5c'],
};

function palette(id: DistrictId): MapPalette {
  const [ground, road] = PALETTES[id];
  return { ground, road, ambient: '#111b1820' };
}

/** The rivers of two districts, each crossed by the main road; the market has a second bridge. */
const RIVERS: Partial<Record<DistrictId, Pick<MapRecord, 'water' | 'bridges'>>> = {
  rangsit: {
    water: { x: 57, y: 0, w: 5, h: 50 },
    bridges: [
      { x: 57, y: 11, w: 5, h: 6 },
      { x: 57, y: 32, w: 5, h: 3 },
    ],
  },
  pathumthani: { water: { x: 57, y: 0, w: 7, h: 52 }, bridges: [{ x: 57, y: 11, w: 7, h: 6 }] },
};

/**
 * The river is spread last and adds nothing for a district without one. Buildings are copied by
 * artBuilding, so a later change to one on the map leaves the layout as it was.
 */
function districtMap(area: ExpansionArea & { id: DistrictId }): MapRecord {
  const { id, name, levels, size, theme } = area;
  const [min, max] = levels;
  const layout = EXPANSION_LAYOUTS[id];
  return {
    id,
    label: name,
    levelRange: [min, max],
    zone: 'pve',
    description: `Lv.${min}–${max} · ${theme}`,
    width: size[0],
    height: size[1],
    buildings: layout.buildings.map(artBuilding),
    roads: expansionRegionalRoads(id, layout.roads),
    props: EXPANSION_PROP_PLACEMENTS[id].map(([artKey, x, y]) => ({ artKey, x, y })),
    palette: palette(id),
    ...EXPANSION_TILES,
    ...RIVERS[id],
  };
}

/** Puts a map on the world grid, by its distance from the port. */
export function placeOnGrid({ grid }: WorldTables, id: string, code: string): void {
  // A registry without a grid is valid; the map then simply has no cell.
  if (!grid) return;
  const port = grid.port ?? { x: -3, y: 3 };
  // The table holds offsets, not cells: with the port at -3, 3 an offset of 2, -1 gives the cell
  // -1, 2.
  const [dx, dy] = EXPANSION_ROUTE_CELLS[id]!;
  grid[id] = { x: port.x + dx, y: port.y + dy, code };
}

export function buildDistricts(tables: WorldTables): void {
  // The code follows from the order of the areas: the first gets '11', the fourth '14'. Reordering
  // them renumbers the maps.
  EXPANSION_AREAS.forEach((area, i) => {
    tables.maps[area.id] = districtMap(area);
    placeOnGrid(tables, area.id, String(11 + i));
  });
  const { exterior, name } = BANGPHLAT_CITY;
  // Must stay the last building of its map until buildCity has run, which finds it by that
  // position. Until then its whole footprint blocks.
  tables.maps[exterior.mapId]!.buildings.push(
    artBuilding({ ...exterior.footprint, artKey: exterior.artKey, label: name }),
  );
}

export function linkDistricts({ maps, objects, links }: WorldTables): void {
  for (const { from, to, edge, along } of EXPANSION_ROUTE_LINKS) {
    // A link from a to b gives gate-a-b, standing on a, and gate-b-a, standing on b.
    const ids: [string, string] = [`gate-${from}-${to}`, `gate-${to}-${from}`];
    links.push({ a: from, b: to, edge, aAt: along, bAt: along, ids, expansion: true });
    const [gate, wayBack] = edgeGates(ids, maps[from]!, edge, along, maps[to]!);
    // The gate out of the entry map is tied to a quest, and its arrival point replaces the one
    // that edgeGates derived from the edge. The way back stays as it is.
    if (from === EXPANSION_ENTRY.from) {
      assign(gate, { expansionEntry: true, questId: EXPANSION_ENTRY.questId });
      assign(gate.destination!, EXPANSION_ENTRY.arrival);
    }
    objects.push(gate, wayBack);
  }
}

/** The most common enemy of its district also fills slots that would otherwise stay disabled. */
const CROWD = 'zombie-freightDriver';
/**
 * Counted in rounds through the district's kinds, not in slots. With 5 kinds and a population of
 * 12, a crowd enemy third in the list has slots 2, 7, 12, 17 and 22. The first four are enabled,
 * two of them beyond the population, so 14 enemies are active in all.
 */
const CROWD_ROUNDS = 4;

/** Spreads twice as many slots as the population over the open ground; the second half is disabled. */
export function spawnDistricts({ maps, objects, spawns }: WorldTables): void {
  for (const { id, population } of EXPANSION_AREAS) {
    const kinds = EXPANSION_ZOMBIES.filter(({ mapId }) => mapId === id);
    const points = spawnPoints(maps[id]!, objects);
    const slots = 2 * population;
    // With fewer points than slots, several enemies would share a point, so this stops the setup
    // instead.
    if (points.length < slots) throw new Error(`Insufficient spawn clearance: ${id}`);
    for (let i = 0; i < slots; i++) {
      const kind = kinds[i % kinds.length]!;
      const round = Math.floor(i / kinds.length);
      // Disabled slots take an index too. Changing a population or the order of areas therefore
      // shifts every later slot, and with it the identity under which enemies are saved.
      spawns.push({
        mapId: id,
        ...points[Math.floor((i * points.length) / slots)]!,
        kind: kind.id,
        level: kind.level,
        expansion: true,
        disabled: kind.id === CROWD ? round >= CROWD_ROUNDS : i >= population,
      });
    }
  }
}
