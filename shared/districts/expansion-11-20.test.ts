/*
 * Holds the catalogue against written-out totals and checks that ids are unique, that zombies fit
 * their district's levels and that the experience steps add up. A deliberate change to the data
 * has to be repeated in the numbers here.
 */
import { expect, test } from 'vitest';
import {
  EXPANSION_ALL_EQUIPMENT,
  EXPANSION_AREAS,
  EXPANSION_BOSSES,
  EXPANSION_COUNTS,
  EXPANSION_MATERIALS,
  EXPANSION_XP_STEPS,
  EXPANSION_ZOMBIES,
} from './expansion-11-20.ts';

test('the catalogue is whole and names nothing twice', () => {
  expect(EXPANSION_COUNTS).toEqual({
    areas: 6,
    zombies: 40,
    bosses: 10,
    sets: 4,
    originalEquipment: 46,
    addedWeapons: 12,
    totalEquipment: 58,
    materials: 100,
  });
  // A set drops repeated ids, so its size falls below the row count as soon as two rows share one.
  for (const rows of [EXPANSION_ZOMBIES, EXPANSION_BOSSES, EXPANSION_ALL_EQUIPMENT, EXPANSION_MATERIALS])
    expect(new Set(rows.map(({ id }) => id)).size).toBe(rows.length);
});

test('every district is kept by zombies of its own levels', () => {
  for (const { id, levels } of EXPANSION_AREAS) {
    const zombies = EXPANSION_ZOMBIES.filter(({ mapId }) => mapId === id);
    // Both bounds are inclusive. Comparing with an empty list makes a failure print the zombies
    // that don't fit.
    expect(zombies.filter(({ level }) => level < levels[0] || level > levels[1])).toEqual([]);
    expect(zombies.length).toBeGreaterThan(5);
  }
});

test('the later ten levels take three times the first ten', () => {
  const sum = (steps: readonly number[]) => steps.reduce((total, step) => total + step, 0);
  expect(sum(EXPANSION_XP_STEPS.damage)).toBe(3 * 551_500);
  expect(sum(EXPANSION_XP_STEPS.actions)).toBe(3 * 5110);
});
