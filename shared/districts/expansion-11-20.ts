/*
 * Gathers the catalogue modules under one import path, and adds the experience steps and the sizes
 * of the catalogue's lists. The imports serve the counts, while the exports pass everything on.
 */
import { EXPANSION_AREAS } from './catalogue/areas.ts';
import { EXPANSION_BOSSES, EXPANSION_ZOMBIES } from './catalogue/enemies.ts';
import {
  EXPANSION_ADDED_WEAPONS,
  EXPANSION_ALL_EQUIPMENT,
  EXPANSION_EQUIPMENT,
  EXPANSION_SETS,
} from './catalogue/gear.ts';
import { EXPANSION_MATERIALS } from './catalogue/materials.ts';

export * from './catalogue/areas.ts';
export * from './catalogue/enemies.ts';
export * from './catalogue/gear.ts';
export * from './catalogue/materials.ts';

/** Experience from level 10 + i to 11 + i. Each list adds up to three times that of the first ten levels. */
export const EXPANSION_XP_STEPS: Readonly<Record<'damage' | 'actions', readonly number[]>> = Object.freeze({
  damage: [65_000, 80_000, 95_000, 115_000, 135_000, 160_000, 185_000, 220_000, 270_000, 329_500],
  actions: [600, 750, 900, 1100, 1300, 1500, 1700, 1950, 2500, 3030],
});

/**
 * Read from the lists when the module loads, so the counts follow the data by themselves. The
 * equipment total is the length of its own list, not a sum of the two counts above it.
 */
export const EXPANSION_COUNTS = Object.freeze({
  areas: EXPANSION_AREAS.length,
  zombies: EXPANSION_ZOMBIES.length,
  bosses: EXPANSION_BOSSES.length,
  sets: EXPANSION_SETS.length,
  originalEquipment: EXPANSION_EQUIPMENT.length,
  addedWeapons: EXPANSION_ADDED_WEAPONS.length,
  totalEquipment: EXPANSION_ALL_EQUIPMENT.length,
  materials: EXPANSION_MATERIALS.length,
});
