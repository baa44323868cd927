/*
 * Holds hand-placed enemies as short rows and turns them into slots; `authoredSpawns` joins both
 * lists, extra enemies first, with those of spawns.ts, which also borrows `slot`. Position in a
 * list is therefore data: the extra rows take the indices 72 to 109 and the runners 110 to 127, so
 * swapping two rows would swap the enemies behind two saved identities. The disabled indices 73,
 * 110 and 111 point at rows here too, which must stay in place though they have no enemy. The boss
 * positions are keyed by name and take no index.
 */
import type { Point, SpawnSlot } from '../types/world.ts';

/**
 * Must be readonly to accept the `as const` tables. x, y and level are all plain numbers, so the
 * compiler won't notice if two of them are swapped in a row.
 */
type Row = readonly [mapId: string, x: number, y: number, kind: string, level: number];

/** Makes a slot from a table row. Its index among all slots is its enemy's saved identity. */
export const slot = ([mapId, x, y, kind, level]: Row): SpawnSlot => ({ mapId, x, y, kind, level });

/**
 * Kind and level are the same for every row, whatever the map: `['port', 40.5, 2.5]` becomes a
 * 'runner' of level 4, like the one on the street.
 */
const runner = ([mapId, x, y]: readonly [string, number, number]): SpawnSlot => slot([mapId, x, y, 'runner', 4]);

/** Additional enemies on the maps up to level ten. None comes or goes, see `authoredSpawns`. */
export const EXTRA_ZOMBIE_SPAWNS: readonly SpawnSlot[] = (
  [
    ['street', 11.5, 21.5, 'driver', 2],
    ['street', 9.5, 19.5, 'courier', 2],
    ['onnut', 23.5, 31.5, 'courier', 6],
    ['market', 25.5, 21.5, 'vendor', 3],
    ['onnut', 17.5, 33.5, 'vendor', 6],
    ['market', 7.5, 21.5, 'porter', 3],
    ['khlongtoei', 41.5, 33.5, 'porter', 8],
    ['street', 13.5, 19.5, 'resident', 2],
    ['suanluang', 23.5, 31.5, 'resident', 6],
    ['market', 21.5, 21.5, 'housekeeper', 3],
    ['suanluang', 17.5, 33.5, 'housekeeper', 6],
    ['market', 11.5, 21.5, 'student', 3],
    ['phrakhanong', 13.5, 7.5, 'student', 7],
    ['street', 17.5, 15.5, 'dog', 2],
    ['suanluang', 29.5, 33.5, 'dog', 6],
    ['market', 17.5, 21.5, 'rat', 3],
    ['port', 9.5, 31.5, 'rat', 9],
    ['hospital', 19.5, 7.5, 'patient', 3],
    ['hospital', 7.5, 7.5, 'surgeon', 4],
    ['quarantine', 27.5, 23.5, 'surgeon', 4],
    ['market', 25.5, 17.5, 'clerk', 3],
    ['onnut', 29.5, 33.5, 'clerk', 6],
    ['quarantine', 27.5, 19.5, 'guard', 4],
    ['phrakhanong', 7.5, 13.5, 'guard', 7],
    ['onnut', 21.5, 27.5, 'guard', 6],
    ['suanluang', 21.5, 27.5, 'teacher', 6],
    ['phrakhanong', 15.5, 9.5, 'teacher', 7],
    ['suanluang', 13.5, 33.5, 'caretaker', 6],
    ['phrakhanong', 17.5, 11.5, 'caretaker', 7],
    ['suanluang', 27.5, 31.5, 'drowned', 6],
    ['port', 7.5, 27.5, 'drowned', 9],
    ['quarantine', 25.5, 21.5, 'prisoner', 5],
    ['phrakhanong', 9.5, 17.5, 'prisoner', 7],
    ['phrakhanong', 15.5, 13.5, 'signaler', 8],
    ['khlongtoei', 37.5, 33.5, 'signaler', 8],
    ['port', 11.5, 33.5, 'signaler', 9],
    ['suanluang', 15.5, 31.5, 'monk', 6],
    ['port', 7.5, 23.5, 'slime', 9],
  ] as const
).map(slot);

/** Two fast enemies for each map with enemies. */
export const ADDITIONAL_RUNNER_SPAWNS: readonly SpawnSlot[] = (
  [
    ['street', 24.5, 2.5],
    ['street', 28.5, 18.5],
    ['hospital', 2.5, 20.5],
    ['hospital', 20.5, 20.5],
    ['market', 2.5, 6.5],
    ['market', 2.5, 12.5],
    ['quarantine', 8.5, 2.5],
    ['quarantine', 22.5, 2.5],
    ['suanluang', 40.5, 2.5],
    ['suanluang', 40.5, 20.5],
    ['onnut', 40.5, 2.5],
    ['onnut', 40.5, 20.5],
    ['phrakhanong', 40.5, 2.5],
    ['phrakhanong', 40.5, 32.5],
    ['khlongtoei', 48.5, 2.5],
    ['khlongtoei', 48.5, 18.5],
    ['port', 40.5, 2.5],
    ['port', 40.5, 32.5],
  ] as const
).map(runner);

/** Where each field boss lives. */
export const FIELD_BOSS_POSITIONS: Readonly<Record<string, Readonly<Point>>> = {
  crashBoss: { x: 7.5, y: 25.5 },
  marketBoss: { x: 23, y: 20 },
  doorBoss: { x: 9.5, y: 23.5 },
  surgeonBoss: { x: 23.5, y: 7.5 },
  mascotBoss: { x: 21.5, y: 33.5 },
  coachBoss: { x: 9.5, y: 7.5 },
  crematorBoss: { x: 21.5, y: 33.5 },
  drainBoss: { x: 25.5, y: 33.5 },
  riotBoss: { x: 13, y: 23 },
  welderBoss: { x: 19, y: 23 },
  nightBoss: { x: 25.5, y: 33.5 },
  sewerBoss: { x: 7.5, y: 33.5 },
  signalBoss: { x: 7.5, y: 9.5 },
  portBoss: { x: 13, y: 23 },
};
