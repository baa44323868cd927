/*
 * Tests the installation of the expansion on a tiny registry and its outcome in the real world
 * tables. The small registry can be changed freely, while `MAPS`, `OBJECTS` and `SPAWNS` are only
 * read. The numbers of slots, maps and gates are fixed on purpose, since saved games refer to
 * slots by their index. The remaining tests cover open ground, return gates and the new places of
 * the port's enemies.
 */
import { expect, test } from 'vitest';
import type { MapRecord, SpawnSlot, WorldObject } from '../types/world.ts';
import { MAPS, OBJECTS, SPAWNS } from '../world/world.ts';
import { expansionPositionBlocked, installExpansionWorld } from './expansion-world.ts';
import type { WorldTables } from './expansion-world.ts';
import { PORT_SPAWN_LAYOUT, redistributePortSpawns } from './port-spawns.ts';
import { openPoint } from './world/ground.ts';

const map = (id: string, more: Partial<MapRecord> = {}): MapRecord => ({
  id,
  label: id,
  zone: 'pve',
  width: 44,
  height: 36,
  description: '',
  buildings: [],
  roads: [],
  props: [],
  palette: { road: '', ground: '', ambient: '' },
  tileWidth: 72,
  tileHeight: 36,
  ...more,
});

const gate = (id: string, mapId: string, to: string): WorldObject => ({
  id,
  mapId,
  x: 1,
  y: 27,
  label: '',
  action: '',
  kind: 'portal',
  destination: { mapId: to, x: 0, y: 0, name: to },
});

/**
 * A new registry for each call, because the installer changes the tables it is given. In the
 * rebuilt port's layout the spawn at (18.5, 5) lies inside the depot that covers x 17 to 24 and y
 * 3 to 9, so it has to end up elsewhere.
 */
const registry = (): WorldTables => ({
  maps: { port: map('port') },
  objects: [gate('gate-port', 'khlongtoei', 'port'), gate('gate-port-return', 'port', 'khlongtoei')],
  spawns: [{ mapId: 'port', x: 18.5, y: 5, kind: 'walker', level: 9 }],
  links: [],
});

test('the installer works once, and only while the expansion is released', () => {
  const tables = registry();
  // A deep copy is needed: a second reference would change along with the tables and prove
  // nothing.
  const before = structuredClone(tables);
  expect(installExpansionWorld(tables, false)).toBe(false);
  expect(tables).toEqual(before);

  expect(installExpansionWorld(tables, true)).toBe(true);
  expect(Object.keys(tables.maps)).toHaveLength(1 + 14);
  expect(tables.objects).toHaveLength(2 + 52);
  expect(tables.links).toHaveLength(8);
  // The 236 new slots match the indices 138 to 373 in the table of the next test.
  expect(tables.spawns).toHaveLength(1 + 236);
  expect(expansionPositionBlocked(tables.maps.port!, tables.spawns[0]!.x, tables.spawns[0]!.y)).toBe(false);
  expect(() => installExpansionWorld(tables, true)).toThrow('Expansion world already installed');
});

test('saved enemies keep their slots', () => {
  const slots = (mapId: string) => SPAWNS.flatMap((slot, index) => (slot.mapId === mapId ? [index] : []));
  const alive = (mapId: string) => SPAWNS.filter((slot) => slot.mapId === mapId && !slot.disabled).length;
  // Map, first slot, last slot and number of living enemies. latkrabang has 22 slots from 138 to
  // 159 but only 13 living; the other nine are disabled and still hold their index.
  const table = [
    ['latkrabang', 138, 159, 13],
    ['bangkhen', 160, 185, 13],
    ['donmueang', 186, 215, 15],
    ['rangsit', 216, 249, 17],
    ['pathumthani', 250, 287, 19],
    ['nonthaburi', 288, 329, 21],
    ['bangkoknoi', 330, 373, 22],
  ] as const;
  for (const [id, first, last, living] of table)
    expect([id, slots(id)[0], slots(id).at(-1), alive(id)]).toEqual([id, first, last, living]);
});

test('every way through the Lv.11–20 world leads back, onto open ground', () => {
  const ways = OBJECTS.filter(
    ({ kind, mapId, returnGate }) => kind === 'portal' && returnGate && MAPS[mapId]?.expansion,
  );
  // Keeps the loop from passing on an empty or nearly empty list.
  expect(ways.length).toBeGreaterThan(25);
  for (const { id, mapId, destination, returnGate } of ways) {
    const back = OBJECTS.find((object) => object.id === returnGate);
    expect([id, back?.mapId, back?.destination?.mapId]).toEqual([id, destination!.mapId, mapId]);
    // Arrival points are checked on expansion maps only; a way may also lead out to an older map.
    const target = MAPS[destination!.mapId]!;
    if (target.expansion)
      expect([id, expansionPositionBlocked(target, destination!.x, destination!.y)]).toEqual([id, false]);
  }
});

test('a closed point gives way to the nearest open tile, the upper left one of equals', () => {
  const world = map('room', {
    width: 12,
    height: 12,
    buildings: [{ x: 4, y: 4, w: 2, h: 2, style: 'ruin', label: '' }],
    water: { x: 0, y: 8, w: 12, h: 2 },
    bridges: [{ x: 2, y: 8, w: 1, h: 2 }],
  });
  expect(openPoint(world, 2.5, 2.5)).toEqual({ x: 2.5, y: 2.5 });
  // The tiles above, below, left and right of the building are all two away from (5, 5); the upper
  // one wins.
  expect(openPoint(world, 5, 5)).toEqual({ x: 5, y: 3 });
  // The map's border closes 0.3 tiles and a building 0.12 tiles around it. Water is closed at x
  // 1.9, but the bridge from x 2 to 3 opens it at 2.5. A coordinate that is not a number counts as
  // closed.
  const closed = [
    [0.29, 5, true],
    [0.3, 5, false],
    [11.7, 5, true],
    [3.87, 5, false],
    [3.88, 5, true],
    [6.12, 5, false],
    [1.9, 9, true],
    [2.5, 9, false],
    [NaN, 5, true],
  ] as const;
  for (const [x, y, blocked] of closed) expect([x, y, expansionPositionBlocked(world, x, y)]).toEqual([x, y, blocked]);
});

test('the port places its enemies anew without renumbering them', () => {
  // The layout is keyed by slot index, and object keys are strings, hence the conversion.
  const closed = Object.keys(PORT_SPAWN_LAYOUT).filter((index) => {
    const { x, y } = SPAWNS[Number(index)]!;
    return expansionPositionBlocked(MAPS.port!, x, y);
  });
  expect(closed).toEqual([]);
  expect([SPAWNS[71], SPAWNS[88]]).toMatchObject([
    { x: 14, y: 23 },
    { x: 17, y: 27 },
  ]);
  // As many slots as come before the expansion's first one, but none in the port. The function has
  // to refuse them rather than move enemies of another map.
  const strangers: SpawnSlot[] = Array.from({ length: 138 }, () => ({
    mapId: 'street',
    x: 1,
    y: 1,
    kind: 'walker',
    level: 1,
  }));
  expect(() => redistributePortSpawns(strangers)).toThrow('Port spawn identity changed: 53');
});
