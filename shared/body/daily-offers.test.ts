/*
 * Checks the daily limits of several shops together with the effects of drinks, pills and potions.
 * The functions under test get the time as an argument, so the cases can stand exactly on a
 * boundary, such as the last millisecond before midnight or the moment when a buff ends.
 */
import { expect, test } from 'vitest';
import { workshopSupplierAllowance } from '../crafting/workshop-supplier.ts';
import { cashShopAllowance } from '../economy/cash-shop.ts';
import type { Buff } from '../types/self.ts';
import { energyAllowance, energyWalkingMultiplier } from './energy-drinks.ts';
import { applyMasteryPotion, masteryPotionBonus } from './mastery-potion.ts';
import { horsePillEffect, pharmacyAllowance } from './pharmacy.ts';
import { quickConsumableSlot } from './quick-consumables.ts';

const HOUR = 3_600_000;
/**
 * Bangkok is seven hours ahead of UTC, so 17:00 UTC is midnight there.
 */
const MIDNIGHT = Date.UTC(2026, 2, 1, 17);
/**
 * Shifted by those seven hours, the time falls on a whole number of days, the number by which
 * counters know their day.
 */
const TODAY = (MIDNIGHT + 7 * HOUR) / (24 * HOUR);

test('every counter starts afresh at midnight in Bangkok', () => {
  // All four counters carry yesterday's number, and two have used 12, more than their limit of 10.
  const player = {
    energyDaily: { day: TODAY - 1, used: { enduranceSmall: 2 } },
    pharmacyDaily: { day: TODAY - 1, used: 4 },
    workshopSupplierDaily: { day: TODAY - 1, used: 12, basicUsed: 5, advancedUsed: 1 },
    cashShopDaily: { day: TODAY - 1, used: 12, wardUsed: 1 },
  };
  const left = (now: number) => [
    energyAllowance(player, 'enduranceSmall', now)?.remaining,
    pharmacyAllowance(player, now).remaining,
    workshopSupplierAllowance(player, now).remaining,
    workshopSupplierAllowance(player, now).stoneRemaining,
    cashShopAllowance(player, now).remaining,
    cashShopAllowance(player, now).wardRemaining,
  ];
  // Until midnight yesterday's use still counts: 3 − 2 drinks and 5 − 4 medicines leave one each,
  // and 12 of 10 leaves 0, not −2.
  expect(left(MIDNIGHT - 1)).toEqual([1, 1, 0, { buyEnhanceStone: 0, buyRareEnhanceStone: 2 }, 0, 3]);
  // The counters themselves haven't changed; their day no longer matches, so the full limits
  // return.
  expect(left(MIDNIGHT)).toEqual([3, 5, 10, { buyEnhanceStone: 5, buyRareEnhanceStone: 3 }, 10, 4]);
  expect(pharmacyAllowance(player, MIDNIGHT - 1).resetAt).toBe(MIDNIGHT);
});

test('damaged counters read as nothing used; drinks without a limit have no allowance', () => {
  // A negative number, a fraction and a numeral held as a string each count as nothing used.
  for (const used of [-2, 2.5, '3' as unknown as number])
    expect(pharmacyAllowance({ pharmacyDaily: { day: TODAY, used } }, MIDNIGHT).used).toBe(0);
  const drinks = { energyDaily: { day: TODAY, used: { enduranceLarge: 7, enduranceSmall: -2 } } };
  // Seven used of three is cut to the limit, so that nothing negative remains.
  expect(energyAllowance(drinks, 'enduranceLarge', MIDNIGHT)).toEqual({ day: TODAY, used: 3, remaining: 0 });
  expect(energyAllowance(drinks, 'enduranceSmall', MIDNIGHT)?.used).toBe(0);
  // One drink has no daily limit, the other name is merely inherited; both give undefined.
  for (const type of ['energySmall', 'constructor']) expect(energyAllowance(drinks, type, MIDNIGHT)).toBeUndefined();
});

test('the strongest drink counts, and the pill shows how it turned out', () => {
  const buff = (source: string, extra: Partial<Buff>): Buff => ({ source, until: 100, ...extra });
  // The strongest of the three ends at 9 and is over by the time of 10, so 0.5 is left as the
  // best.
  const buffs = [
    buff('energy', { amount: 0.25 }),
    buff('energy', { amount: 0.5 }),
    buff('energy', { amount: 0.9, until: 9 }),
  ];
  expect(energyWalkingMultiplier({ buffs }, 10)).toBe(0.5);
  expect(energyWalkingMultiplier({}, 10)).toBe(1);
  expect(horsePillEffect({ buffs: [buff('horsePill', { stat: 'attack' })] }, 10)).toBe('debuff');
  // A buff that lasts until 100 is already over at 100.
  expect(horsePillEffect({ buffs: [buff('horsePill', { stat: 'speed' })] }, 100)).toBeUndefined();
});

test('a second potion adds its hour to the first', () => {
  const player: { buffs: Buff[] } = { buffs: [{ source: 'energy', until: 5 }] };
  expect(applyMasteryPotion(player, 10 * HOUR)).toBe(11 * HOUR);
  // Half an hour is left of the first potion, and the new hour is added to its end: 11 + 1 = 12.
  expect(applyMasteryPotion(player, 10.5 * HOUR)).toBe(12 * HOUR);
  // The potion's buff is prolonged and not doubled, and the drink's buff stays.
  expect(player.buffs).toHaveLength(2);
  // The duration runs from the second potion to the new end: 12 − 10.5 = 1.5 hours.
  expect(player.buffs[1]).toMatchObject({ until: 12 * HOUR, duration: 1.5 * HOUR, amount: 0.1 });
  expect([masteryPotionBonus(player, 11.9 * HOUR), masteryPotionBonus(player, 12 * HOUR)]).toEqual([0.1, 0]);
  // The copy shows that a refused potion leaves the player's buffs as they were.
  const before = structuredClone(player);
  expect(() => applyMasteryPotion(player, Number.MAX_SAFE_INTEGER)).toThrow('mastery potion duration overflow');
  expect(player).toEqual(before);
});

test('quick buttons know their consumables', () => {
  // An item without a quick button gives undefined, and so does an inherited name.
  expect(['enduranceLarge', 'serum2', 'medkit', 'alcohol', 'toString'].map(quickConsumableSlot)).toEqual([
    'energy',
    'serum',
    'medicine',
    undefined,
    undefined,
  ]);
});
