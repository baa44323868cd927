/*
 * Checks distance to a target's edge and the damage factor of its armour. In both, odd values are
 * brought into bounds and not refused.
 */
import { expect, test } from 'vitest';
import { attackDistance, damageAgainstArmor } from './combat-reach.ts';
import type { AttackTarget } from './combat-reach.ts';

// Values in `combat` win over the target's own. A radius of 1 counts as 0.6, and the distance
// stops at 0.
test.each<[AttackTarget, number, number]>([
  [{}, 2, 2],
  [{ combat: { hitRadius: 0.45 } }, 2, 1.55],
  [{ combat: {}, hitRadius: 0.3 }, 2, 1.7],
  [{ hitRadius: 1 }, 2, 1.4],
  [{ hitRadius: -1 }, 2, 2],
  [{ hitRadius: 0.5 }, 0.2, 0],
])('%j with its centre %d tiles away is %d away', (target, centre, distance) => {
  expect(attackDistance({ x: 0, y: 0 }, { x: 0, y: centre, ...target })).toBeCloseTo(distance);
});

// Ammo selects the ranged multiplier; a missing one means 1.
test.each<[AttackTarget, string | undefined, number]>([
  [{ combat: { meleeDamageMultiplier: 0.7, rangedDamageMultiplier: 1.1 } }, undefined, 0.7],
  [{ combat: { meleeDamageMultiplier: 0.7, rangedDamageMultiplier: 1.1 } }, '9mm', 1.1],
  [{ meleeDamageMultiplier: 3 }, undefined, 2],
  [{ meleeDamageMultiplier: 0.1 }, undefined, 0.25],
  [{ meleeDamageMultiplier: 3 }, '9mm', 1],
])('%j against %s takes × %d', (target, ammo, factor) => {
  expect(damageAgainstArmor(target, ammo)).toBe(factor);
});
