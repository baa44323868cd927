/*
 * Pins down the drop chances after doubling, the order of the random draws and the rounding of the
 * gold range.
 */
import { expect, test } from 'vitest';
import { cashDropRange, survivalDrops, survivalDropTable } from './loot.ts';

/**
 * Undefined when the table has no such row, as for serum2 below level 6.
 */
const chanceOf = (type: string, ...kill: [string, number, string]): number | undefined =>
  survivalDropTable(...kill).find((row) => row.type === type)?.chance;

test('medical places and medical enemies carry more medicine, and strong serum starts at level 6', () => {
  expect(chanceOf('bandage', 'street', 3, 'nurse')).toBe(0.08);
  expect(chanceOf('bandage', 'hospital', 3, 'walker')).toBe(0.08);
  expect(chanceOf('rope', 'onnut', 3, 'walker')).toBe(0.16);
  expect(chanceOf('serum2', 'street', 5, 'walker')).toBeUndefined();
  expect(chanceOf('serum2', 'street', 6, 'walker')).toBe(0.0004);
});

test('each row draws once, in order', () => {
  // One draw for each of the seven rows at level 6. Cloth drops because 0.1 is below 0.2, scrap
  // doesn't because 0.5 is above 0.36.
  const draws = [0.5, 0.1, 0.9, 0.01, 0.9, 0.001, 0.9];
  expect(survivalDrops('street', 6, 'walker', () => draws.shift()!)).toEqual(['cloth', 'bandage', 'serum1']);
  expect(draws).toEqual([]);
});

test('the gold that materials are measured by', () => {
  expect(cashDropRange(0, 'walker')).toEqual({ min: 10, max: 24 });
  // Level 25 is held at 10, and `constructor` must not find an inherited property.
  expect(cashDropRange(25, 'walker')).toEqual(cashDropRange(10, 'constructor'));
  expect(cashDropRange(7, 'brute', 'marketBoss')).toEqual({ min: 205, max: 478 });
});
