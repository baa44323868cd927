import type { SpawnSlot } from '../types/world.ts';
import { WESTERN_DISTRICTS } from './maps.ts';
import { ADDITIONAL_RUNNER_SPAWNS, EXTRA_ZOMBIE_SPAWNS, slot } from './zombie-spawns.ts';

const TOWN_SIDE = (
  [
    ['street', 15, 9, 'walker', 1],
    ['street', 16, 12, 'walker', 2],
    ['hospital', 13, 12, 'nurse', 3],
    ['hospital', 22, 11, 'nurse', 4],
    ['street', 15, 17, 'runner', 2],
    ['street', 11, 17, 'walker', 1],
    ['quarantine', 16, 10, 'brute', 5],
    ['quarantine', 22, 13, 'runner', 4],
    ['quarantine', 20, 22, 'brute', 5],
    ['street', 13, 24, 'walker', 2],
    ['market', 13, 9, 'walker', 2],
    ['market', 23, 9, 'walker', 3],
    ['market', 14, 19, 'runner', 3],
  ] as const
).map(slot);

const DISTRICT_KINDS = ['worker', 'commuter', 'police', 'hazmat', 'brute'] as const;

/** Ten slots for each district, in two columns; each district starts with the next kind. */
const districtSlots = (): SpawnSlot[] =>
  WESTERN_DISTRICTS.flatMap(({ id, levels: [low, high] }, district) =>
    Array.from({ length: 10 }, (_, i) => ({
      mapId: id,
      x: 12 + 14 * (i % 2),
      y: 11 + 4 * Math.floor(i / 2),
      kind: DISTRICT_KINDS[(i + district) % DISTRICT_KINDS.length]!,
      level: Math.min(high, low + (i % 2)),
    })),
  );

const NEWCOMERS = (
  [
    ['market', 7, 17, 'commuter', 3],
    ['hospital', 9, 13, 'hazmat', 4],
    ['quarantine', 10, 17, 'police', 4],
    ['quarantine', 20, 17, 'worker', 5],
    ['suanluang', 13, 29, 'nurse', 6],
    ['onnut', 13, 29, 'runner', 7],
    ['phrakhanong', 13, 29, 'nurse', 8],
    ['khlongtoei', 13, 29, 'runner', 9],
    ['port', 13, 29, 'nurse', 10],
  ] as const
).map(slot);

const WATERFRONT = (
  [
    ['khlongtoei', 13, 27, 'gigi', 9],
    ['khlongtoei', 16, 27, 'gigi', 9],
    ['khlongtoei', 24, 25, 'gigi', 9],
    ['khlongtoei', 29, 23, 'gigi', 9],
    ['khlongtoei', 11, 20, 'gigi', 9],
    ['khlongtoei', 22, 16, 'gigi', 9],
    ['port', 19, 11, 'worker', 9],
    ['port', 33, 11, 'worker', 10],
    ['port', 19, 25, 'worker', 9],
    ['port', 33, 25, 'worker', 10],
  ] as const
).map(slot);

/**
 * The first 138 slots, as new records since installers move them. None comes or goes here: it would renumber all slots
 * behind it, and their indices are saved. A new one is the last of the world (`assembly`).
 */
export const authoredSpawns = (): SpawnSlot[] =>
  [
    ...TOWN_SIDE,
    ...districtSlots(),
    ...NEWCOMERS,
    ...EXTRA_ZOMBIE_SPAWNS,
    ...ADDITIONAL_RUNNER_SPAWNS,
    ...WATERFRONT,
  ].map((spawn) => ({ ...spawn }));

/** Slots of the street without an enemy. Their indices must not be reused. */
export const DISABLED_STREET_SPAWN_INDICES: readonly number[] = Object.freeze([1, 5, 9, 73, 110, 111]);
