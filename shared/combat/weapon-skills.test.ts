/*
 * Checks that profile and technique follow from the item held, and that the tactic suits the kind
 * of weapon.
 */
import { expect, test } from 'vitest';
import { ITEMS } from '../items/rules.ts';
import { WEAPON_BALANCE } from './weapon-balance.ts';
import { weaponProfile, weaponTechnique } from './weapon-skills.ts';
import { weaponTactics } from './weapon-tactics.ts';

test('what is held decides the profile', () => {
  expect(weaponProfile(undefined, ITEMS)?.id).toBe('fists');
  expect(weaponProfile({ type: 'gear-cargoHook' }, ITEMS)?.id).toBe('hook');
  // Broken isn't the same as empty-handed here: it gives no profile at all, not that of the fists.
  expect(weaponProfile({ type: 'crowbar', broken: true }, ITEMS)).toBeUndefined();
  for (const type of ['vest', 'constructor']) expect(weaponProfile({ type }, ITEMS)).toBeUndefined();
});

test('every weapon has a technique, and other things have none', () => {
  // Walks the whole balance table, so a new weapon whose archetype has no technique fails here.
  for (const { type, archetype } of Object.values(WEAPON_BALANCE))
    expect(weaponTechnique(type)?.profile).toBe(archetype);
  expect(weaponTechnique('')?.id).toBe('fistsShove');
  for (const type of ['scrap', 'constructor']) expect(weaponTechnique(type)).toBeUndefined();
});

test.each([
  ['restoredPistol', 'ranged'],
  ['gear-canalCrossbow', 'ranged'],
  ['gear-mallHammer', 'heavy'],
  ['weapon-cargoPike', 'reach'],
  ['weapon-campusKnuckle', 'light'],
  ['gear-cargoHook', 'basic'],
  ['constructor', 'basic'],
])('the tactic of %s is %s', (type, family) => {
  // A hook and an unknown type both end in the basic family.
  expect(weaponTactics(ITEMS[type], type).family).toBe(family);
});
