/*
 * Pins down how units are stacked, weighed and picked up. The bags are made by a helper that
 * numbers its units across the whole file, so units of one type differ only by id unless a case
 * adds fields. The expected numbers rest on the weights and stack limits of the item tables, so a
 * change there can alter them.
 */
import { describe, expect, test } from 'vitest';
import { assign } from '../kit/assign.ts';
import type { ItemUnit } from '../types/item.ts';
import { pouchReduction } from './gold-pouches.ts';
import {
  canReceive,
  carriedWeight,
  consolidateInventory,
  formatWeight,
  goldRoom,
  goldWeight,
  inventorySlots,
  inventoryStacks,
  itemWeight,
  planPickup,
} from './inventory.ts';

let made = 0;
/**
 * Records inside the extra fields are shared by the units of one call, not copied.
 */
const units = (type: string, count = 1, more: Partial<ItemUnit> = {}): ItemUnit[] =>
  Array.from({ length: count }, () => ({ id: `u${made++}`, type, ...more }));

describe('stacks', () => {
  test.each<[string, ItemUnit[], number[]]>([
    ['a full stack opens another', units('bandage', 26), [25, 1]],
    ['fish stack higher', units('pondKoi', 101), [100, 1]],
    [
      'gear, batteries and quest things stand alone',
      [...units('crowbar', 2), ...units('scooterBatteryRare', 2)],
      [1, 1, 1, 1],
    ],
    ['any difference parts units', [...units('cloth', 2), ...units('cloth', 1, { boundTo: 'me' })], [2, 1]],
    ['types in between part nothing', [...units('bandage'), ...units('crowbar'), ...units('bandage')], [2, 1]],
    [
      'the order of the fields does not matter',
      [
        { id: 'a', type: 'rope', locked: true },
        { locked: true, type: 'rope', id: 'b' },
      ],
      [2],
    ],
    [
      'records inside are compared',
      [
        ...units('rope', 2, { note: { a: 1, b: [2] } } as object),
        ...units('rope', 1, { note: { b: [3], a: 1 } } as object),
      ],
      [2, 1],
    ],
  ])('%s', (_, bag, quantities) => {
    expect(inventoryStacks(bag).map(({ quantity }) => quantity)).toEqual(quantities);
  });

  // The same array must come back while nothing changes. Locking one scrap in place leaves the
  // list and its length as they were, yet has to part it from the other two, giving 2 slots; the
  // rope makes 3.
  test('a list is stacked once, and again when a unit in it changes', () => {
    const bag = units('scrap', 3);
    const stacks = inventoryStacks(bag);
    expect(inventoryStacks(bag)).toBe(stacks);
    assign(bag[1]!, { locked: true });
    expect(inventorySlots(bag)).toBe(2);
    bag.push(...units('rope'));
    expect(inventorySlots(bag)).toBe(3);
  });

  test('consolidating moves units and replaces none', () => {
    const [a, b, c] = [...units('rope'), ...units('crowbar'), ...units('rope')];
    expect(consolidateInventory([a!, b!, c!])).toEqual([a, c, b]);
  });
});

describe('weights', () => {
  const pouch = units('goldPouch5')[0]!;

  // A share of 0.3 still leaves 800, as if it were 0.2, and the pouch's own 450 counts whether it
  // is worn or not.
  test('gold weighs a gram a coin, less in a worn pouch', () => {
    expect(goldWeight(1000)).toBe(1000);
    expect(goldWeight(1000, 0.3)).toBe(800);
    expect(goldWeight(1001, 0.05)).toBeCloseTo(950.95, 6);
    expect(carriedWeight([pouch], 1000, { bag: pouch.id })).toBe(450 + 950);
    expect(carriedWeight([pouch], 1000, {})).toBe(450 + 1000);
  });

  test.each([
    [{ type: 'goldPouch5', rarity: 'Divine' as const, enhancement: 10 }, 0.15],
    [{ type: 'goldPouch10', enhancement: 5 }, 0.13],
    [{ type: 'goldPouch10', rarity: 'Cosmic' as const, enhancement: 11 }, 0.1],
    [{ type: 'goldPouch10', broken: true }, 0],
    [{ type: 'backpack' }, 0],
    [undefined, 0],
  ])('%j takes %d off the weight of gold', (pouch, reduction) => {
    expect(pouchReduction(pouch)).toBe(reduction);
  });

  // The bag weighs 5000, so 20,000 − 5000 − 1000 leaves 14,000. With the pouch, 15,000 is left for
  // gold at 0.9 a coin: 16,666 whole coins, less the 1000 held. A bag over the limit gives 0, not
  // a negative number.
  test('room for gold', () => {
    const bag = [...units('crowbar', 2), ...units('backpack')];
    expect(goldRoom(bag, 20_000, 1000)).toBe(14_000);
    const tenth = { id: 'p', type: 'goldPouch10' };
    expect(goldRoom([...bag, tenth], 20_800, 1000, { bag: 'p' })).toBe(15_666);
    expect(goldRoom(bag, 1000, 5)).toBe(0);
  });

  // "constructor" is a name that plain objects inherit, so it must not pass for a catalog entry.
  test('unknown types weigh a kilo, whatever they are called', () => {
    expect(['nothing', 'constructor', 'cash'].map((type) => itemWeight({ type }))).toEqual([1000, 1000, 0]);
    expect([0, 1500, 1_234_567].map(formatWeight)).toEqual(['0 กก.', '1.5 กก.', '1,234.57 กก.']);
  });
});

describe('pickup', () => {
  // The slot limit equals the slots in use, so a bandage fits only into a stack that has room: 3
  // has, 25 is full, and 0 offers no stack.
  test.each([
    [3, true],
    [25, false],
    [0, false],
  ])('a bag without a free slot that holds %i bandages takes another: %s', (held, taken) => {
    const bag = [...units('bandage', held), ...units('crowbar')];
    expect(canReceive(bag, units('bandage'), inventorySlots(bag))).toBe(taken);
  });

  // The second crowbar is too heavy, but the bandage after it still fits, so a refusal must not
  // end the pickup. Fish weigh nothing and are accepted even by a bag already over its limit.
  test('every unit is judged on its own, and fish are never too heavy', () => {
    const incoming = [...units('crowbar'), ...units('bandage'), ...units('pondKoi')];
    const { taken, remaining } = planPickup(units('crowbar'), incoming, 10, 2050);
    expect(taken.map(({ type }) => type)).toEqual(['bandage', 'pondKoi']);
    expect(remaining.map(({ type }) => type)).toEqual(['crowbar']);
    expect(canReceive(units('crowbar', 2), units('pondKoi'), 10, 1000)).toBe(true);
  });
});
