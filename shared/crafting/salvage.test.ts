/*
 * Covers the salvage rules from three sides: the table derived for an item type, the draw from
 * that table, and the check of a player's request. The draws are fed with scripted random numbers,
 * so exact results can be expected. The request cases share one inventory, which the check only
 * reads.
 */
import { expect, test } from 'vitest';
import type { ItemUnit } from '../types/item.ts';
import { planSalvage, rollSalvage, salvageTable } from './salvage.ts';

/**
 * Hands out the given rolls in order, then 1 for ever. The draw clamps 1 to just below 1, so a
 * used-up script means the last entry of a pool and no bonus.
 */
const numbers =
  (...rolls: number[]) =>
  () =>
    rolls.shift() ?? 1;

test('a piece gives back what it was made of', () => {
  const table = salvageTable({ type: 'trapRemote' })!;
  expect(table.epic).not.toEqual([]);
  expect([table.rareChance, table.epicChance]).toEqual([table.rare.length ? 12 : 0, 2.5]);
  expect(salvageTable({ type: 'scrap' })).toBeUndefined();
  // An inherited property name must not pass as an item type.
  expect(salvageTable({ type: 'constructor' })).toBeUndefined();
});

test('the Epic bonus comes first, then the Rare one keeps its own chance', () => {
  const { base, rare, epic, rareChance, epicChance } = salvageTable({ type: 'weldingMask' })!;
  const total = (bonus: number): number =>
    Object.values(rollSalvage({ type: 'weldingMask' }, numbers(0, bonus / 100, 0))!).reduce((a, b) => a + b, 0);
  expect(rollSalvage({ type: 'weldingMask' }, numbers(1, 1))).toEqual({ [base.at(-1)![0]]: 1 });
  expect([rare.length > 0, epic.length]).toEqual([true, 0]);
  // This piece has no Epic pool, so its Epic chance is 0 and the Rare range starts at 0. The upper
  // limit is exclusive: just below it there are two units, exactly on it only one.
  expect([total(rareChance + epicChance - 0.01), total(rareChance + epicChance)]).toEqual([2, 1]);
});

test('a piece without a recipe leaves scrap, by its slot', () => {
  // The pool is 2 scrap and 1 cloth: 0.7 × 3 = 2.1 lies past the scrap. The bonus roll of 0 still
  // wins nothing, because 0 < 0 is false.
  expect(rollSalvage({ type: 'vest' }, numbers(0.7, 0))).toEqual({ cloth: 1 });
  expect(rollSalvage({ type: 'crowbar' }, numbers(0, 0))).toEqual({ scrap: 1 });
});

const bag: ItemUnit[] = [
  { id: 'a', type: 'crowbar' },
  { id: 'b', type: 'vest', locked: true },
  { id: 'worn', type: 'vest' },
  { id: 'soul', type: 'vest', soulbound: true },
  { id: 'scrap', type: 'scrap' },
];

// The 41 ids are all the string "undefined", so that case also shows that the size limit is
// reported before duplicates.
test.each<[unknown, string]>([
  [[], 'เลือกอุปกรณ์ 1–40 ชิ้นก่อน'],
  [[''], 'เลือกอุปกรณ์ 1–40 ชิ้นก่อน'],
  [['x'.repeat(101)], 'เลือกอุปกรณ์ 1–40 ชิ้นก่อน'],
  [Array.from({ length: 41 }, String), 'เลือกอุปกรณ์ 1–40 ชิ้นก่อน'],
  ['a', 'เลือกอุปกรณ์ 1–40 ชิ้นก่อน'],
  [['a', 'a'], 'รายการซ้ำ กรุณาเลือกใหม่'],
  [['a', 'gone'], 'สัมภาระเปลี่ยนไป กรุณาเลือกใหม่'],
  [['worn'], 'ถอดอุปกรณ์ที่สวมอยู่ก่อนย่อย'],
  [['scrap'], 'ย่อยได้เฉพาะอุปกรณ์ที่ไม่ได้สวมอยู่'],
  [['soul'], 'ไอเท็มผูกมัดหรือรางวัลกิจกรรมย่อยไม่ได้'],
])('salvaging %o is refused', (ids, error) => {
  expect(planSalvage({ inventory: bag, equipment: { armor: 'worn' } }, ids)).toEqual({ error });
});

// The locked vest is accepted here: a lock alone doesn't prevent salvaging.
test('the units come in the order in which they were chosen', () => {
  expect(planSalvage({ inventory: bag }, ['b', 'a'])).toEqual({ items: [bag[1], bag[0]] });
});
