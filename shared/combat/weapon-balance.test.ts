/*
 * Pins down the numbers and the object identity that callers of the balance module can rely on:
 * katana damage by level, swing timing under changed cooldowns, balancing in place, and reuse of
 * attuned catalogues.
 */
import { expect, test } from 'vitest';
import { ITEMS } from '../items/rules.ts';
import { applyWeaponBalance, attunedWeaponCatalog, weaponBaseStats, weaponTiming } from './weapon-balance.ts';

test.each([
  ['sakuraKatana', { combatLevel: 15, pve: true }, { damage: 30, effectiveLevel: 15, attuned: true }],
  ['sakuraKatana', { combatLevel: 25, pve: true }, { damage: 38, effectiveLevel: 20 }],
  ['sakuraKatana', { combatLevel: 7.9, pve: true }, { damage: 21, attuned: false }],
  ['sakuraKatana', { combatLevel: 15 }, { damage: 21, attuned: false }],
  ['crowbar', { combatLevel: 20, pve: true }, { damage: 20, attuned: false }],
])('%s for %j', (type, wielder, stats) => {
  // At level 15 the katana gives (16 + 48) × 1.2 × 450 / 1000 − 5 = 29.56, so 30. Level 25 is
  // capped at 20, and 7.9 falls back to the weapon's own level 10.
  expect(weaponBaseStats(type, wielder)).toMatchObject(stats);
});

test.each([
  ['sakuraKatana', {}, { durationMs: 450, contactMs: 185 }],
  ['sakuraKatana', { attackCooldown: 350 }, { durationMs: 350, contactMs: 144 }],
  ['sakuraKatana', { attackCooldown: 200 }, { durationMs: 300, contactMs: 123 }],
  ['sakuraKatana', { attackCooldown: 1000 }, { durationMs: 450 }],
  ['crowbar', { attackCooldown: 500 }, { durationMs: 450, guardPercent: 0.06 }],
  ['crowbar', { broken: true }, { archetype: 'unarmed', minCooldownMs: 1000, guardPercent: 0 }],
  ['constructor', {}, { archetype: 'unknown', minCooldownMs: 800 }],
  ['', {}, { archetype: 'unarmed', minCooldownMs: 1000 }],
])('the swing of "%s" with %j', (type, options, timing) => {
  // The swing follows a shorter cooldown only down to the minimum: 350 ms is taken, 200 becomes
  // 300. The crowbar's minimum of 1050 lies above its 450 ms swing, which therefore stays whole.
  expect(weaponTiming(type, options)).toMatchObject(timing);
});

test('a catalogue is balanced in place, weapons alone', () => {
  const catalog = {
    crowbar: { name: 'ชะแลง', kind: 'weapon', damage: 1 },
    nailedBat: { name: 'ไม้', kind: 'material' },
  } as const;
  // A shallow copy, since the call replaces entries in the object that it gets.
  const balanced: Parameters<typeof applyWeaponBalance>[0] = { ...catalog };
  expect(applyWeaponBalance(balanced)).toEqual(['crowbar']);
  expect(balanced).toMatchObject({ crowbar: { damage: 20, attackCooldown: 1450 }, nailedBat: catalog.nailedBat });
});

test('a wielder of the same level gets the same catalogue again, until the katana changes', () => {
  const attuned = attunedWeaponCatalog(ITEMS, 15, true);
  expect(attuned.sakuraKatana).toMatchObject({
    damage: 30,
    weaponAttunement: { authoredLevel: 10, effectiveLevel: 15 },
  });
  // Other items are shared with the source, not copied.
  expect(attuned.crowbar).toBe(ITEMS.crowbar);
  expect(attunedWeaponCatalog(ITEMS, 15, true)).toBe(attuned);
  // A catalogue that is already attuned must not be wrapped again.
  expect(attunedWeaponCatalog(attuned, 15, true)).toBe(attuned);
  for (const [level, pve] of [
    [10, true],
    [15, false],
  ] as const)
    expect(attunedWeaponCatalog(ITEMS, level, pve)).toBe(ITEMS);

  const own = { ...ITEMS };
  const before = attunedWeaponCatalog(own, 12, true);
  // A new katana object makes the cached overlays stale, though catalogue and level are the same.
  own.sakuraKatana = { ...ITEMS.sakuraKatana!, color: '#123456' };
  expect(attunedWeaponCatalog(own, 12, true)).not.toBe(before);
});
