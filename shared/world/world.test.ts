import { expect, test, vi } from 'vitest';
import type { StateSnapshot } from '../types/snapshot.ts';
import {
  blocked,
  findPortalRoute,
  getMap,
  isSafePosition,
  legacyPosition,
  MAPS,
  OBJECTS,
  objectsInSnapshot,
  SPAWNS,
  WORLD_LINKS,
} from './world.ts';

test('the world is the same whenever and in whatever order its modules load', async () => {
  const once = { MAPS, OBJECTS, SPAWNS, WORLD_LINKS };
  // Empties the module cache, so that the imports below run their modules again, this time
  // starting from other entry points.
  vi.resetModules();
  await import('../story/factory-story-npcs.ts');
  await import('../districts/expansion-world.ts');
  await import('./collision.ts');
  await import('../town/town-news.ts');
  const again = await import('./world.ts');
  // Makes sure that a second world was built; otherwise the loop would compare each table with
  // itself. The JSON texts also differ if only the order of keys does.
  expect(again.MAPS).not.toBe(MAPS);
  for (const [name, table] of Object.entries(once))
    expect(JSON.stringify(again[name as keyof typeof once]), name).toBe(JSON.stringify(table));
});

// Many rows sit where one list ends and the next begins. 13 slots of the town come first, so 13
// opens the districts; 24 is the second slot of the second district, whose kind is (1 + 1) % 5 =
// 2, 'police'. 137 ends `authoredSpawns`, and 138 is the first slot behind it.
test.each([
  [0, 'street', 'walker'],
  [13, 'suanluang', 'worker'],
  [24, 'onnut', 'police'],
  [53, 'port', 'brute'],
  [62, 'port', 'hazmat'],
  [72, 'street', 'driver'],
  [109, 'port', 'slime'],
  [127, 'port', 'runner'],
  [137, 'port', 'worker'],
  [138, 'latkrabang', 'zombie-freightDriver'],
  [330, 'bangkoknoi', 'zombie-civicOfficer'],
  [374, 'canal77', 'walker'],
  [388, 'flowerGarden', 'worker'],
])('saved enemy z%i still lives on %s as %s', (index, mapId, kind) => {
  expect(SPAWNS[index]).toMatchObject({ mapId, kind });
});

test('everything that one walks to stands on open ground, and every portal comes out on it', () => {
  // Returns a list for `flatMap`: empty for open ground, else a text, so that a failure names
  // every blocked place at once.
  const closed = (id: string, x: number, y: number, mapId: string) =>
    blocked(x, y, mapId) ? [`${id} on ${mapId}`] : [];
  const ids = OBJECTS.map(({ id }) => id);
  expect(ids).toHaveLength(new Set(ids).size);
  expect([
    ...OBJECTS.flatMap(({ id, x, y, mapId }) => closed(id, x, y, mapId)),
    ...SPAWNS.flatMap(({ x, y, mapId }, index) => closed(`z${index}`, x, y, mapId)),
    ...OBJECTS.flatMap(({ id, destination: to }) => (to ? closed(`${id} →`, to.x, to.y, to.mapId) : [])),
  ]).toEqual([]);
  const ways = OBJECTS.flatMap(({ destination }) => destination?.mapId ?? []);
  expect(ways.filter((mapId) => !Object.hasOwn(MAPS, mapId))).toEqual([]);
  const gates = WORLD_LINKS.flatMap((link) => link.ids);
  expect(gates.filter((id) => !ids.includes(id))).toEqual([]);
});

test('any id is answered', () => {
  // The first two names exist on the prototype of every plain object, so a bare `maps[id]` would
  // find something that is no map.
  expect(['constructor', '__proto__', '', 'nowhere'].map((id) => getMap(id).id)).toEqual(Array(4).fill('shelter'));
  expect(getMap('sakura-run-7')).toMatchObject({ id: 'sakura-run-7', width: 18, zone: 'pve' });
  expect(MAPS).not.toHaveProperty('sakura-run-7');
  expect(blocked(9, 9, 'sakura-run-7')).toBe(false);
  expect(blocked(25, 24, 'constructor')).toBe(false);
});

test.each([
  ['shelter', 'hospital', ['gate-street', 'gate-hospital']],
  ['shelter', 'inn-inside', ['inn-entry']],
  ['shelter', 'restaurant-inside', []],
  ['shelter', 'shelter', []],
  ['constructor', 'shelter', []],
])('the way from %s to %s', (from, to, portals) => {
  expect(findPortalRoute(from, to).map(({ id }) => id)).toEqual(portals);
});

// The first row has x >= 20 and y < 12, so it becomes (25 - 15, 5 + 5) = (10, 10) in the hospital.
// The expected points are the plain shifts, so `nearestOpen` must leave them where they are.
test.each([
  [
    { x: 25, y: 5 },
    { mapId: 'hospital', x: 10, y: 10 },
  ],
  [
    { x: 5, y: 8 },
    { mapId: 'shelter', x: 5, y: 8 },
  ],
  [
    { x: 25, y: 20 },
    { mapId: 'quarantine', x: 9, y: 6 },
  ],
])('an old save at %o wakes up at %o', (old, now) => expect(legacyPosition(old)).toEqual(now));

test.each([
  ['shelter', 5, 5, true],
  ['street', 5, 5, false],
  ['khlongtoei', 44, 19, true],
  ['khlongtoei', 43.99, 25, false],
  ['khlongtoei', 51.5, 25, false],
  ['fight77', 10, 10, false],
  ['fight77', 5, 10, true],
])('%s (%d, %d) is safe: %s', (mapId, x, y, safe) => expect(isSafePosition({ mapId, x, y })).toBe(safe));

test('a snapshot moves guards and citizens', () => {
  const live = { id: 'khlongtoei-guard-north', x: 42, y: 23, hp: 5 };
  const stroller = { id: 'citizen-43', x: 9, y: 9 };
  const seen = (mapId: string) =>
    objectsInSnapshot({ self: { mapId }, guards: [live], citizens: [stroller] } as unknown as StateSnapshot);
  expect(seen('khlongtoei').find(({ id }) => id === live.id)).toMatchObject({ ...live, kind: 'camp-guard' });
  // Only the live citizen may remain: those in the table are skipped, even when the snapshot has
  // no list of citizens, as the next check shows.
  expect(seen('shelter').filter(({ id }) => id.startsWith('citizen'))).toEqual([stroller]);
  expect(objectsInSnapshot({ self: { mapId: 'shelter' } }).some(({ kind }) => kind === 'citizen')).toBe(false);
});
