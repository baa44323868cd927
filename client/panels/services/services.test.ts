/*
 * Checks the rules for grouping items for sale, the names of rest houses, and the picture sheets
 * of the fortune cards. The latter two run over the shared game data, so an added map or card is
 * covered without a new test.
 */
import { expect, test } from 'vitest';
import type { SelfState } from '../../../shared/types/self.ts';
import { FORTUNE_CARDS } from '../../../shared/town/fortune.ts';
import { MAPS } from '../../../shared/world/world.ts';
import type { Customer } from '../common/counter.ts';
import { FORTUNE_SHEETS, fortuneCardArt } from './fortune-art.ts';
import { restHouse } from './rest-ui.ts';
import { shopSaleRows } from './shops/shop-sales.ts';

test('a counter buys what is alike in one row, and nothing that is worn, locked or bound', () => {
  const inventory = [
    { id: 'a', type: 'bandage' },
    { id: 'b', type: 'bandage', locked: true },
    { id: 'c', type: 'crowbar' },
    { id: 'd', type: 'crowbar', bound: true },
    { id: 'e', type: 'bandage' },
    { id: 'f', type: 'crowbar' },
    { id: 'g', type: 'crowbar' },
  ];
  const warehouse = { merchantAvailable: false, items: [{ id: 'h', type: 'bandage' }] };
  const customer = { inventory, equipment: { weapon: 'c' }, warehouse } as unknown as SelfState & Customer;
  // "a" and "e" share a row, while "b" is locked, "c" is worn and "d" is bound. "f" and "g" stay
  // apart although both are crowbars.
  expect(shopSaleRows(customer).map(({ memberIds }) => memberIds)).toEqual([['a', 'e'], ['f'], ['g']]);
  expect(shopSaleRows(customer, 'warehouse')).toEqual([]);
  // The customer holds this same object, so the change reaches the next call.
  warehouse.merchantAvailable = true;
  expect(shopSaleRows(customer, 'warehouse')).toMatchObject([{ type: 'bandage', quantity: 1, memberIds: ['h'] }]);
});

test('a bed is called by the house that it stands in', () => {
  const beds = Object.values(MAPS).filter(({ restBeds }) => restBeds);
  // Only the part before the first " · " has to agree.
  expect(beds.map(({ id }) => restHouse(id).split(' · ')[0])).toEqual(beds.map(({ label }) => label.split(' · ')[0]));
  expect(restHouse('inn-inside')).toContain('บ้านพักแสงอรุณ');
});

test('every card of fate lies on one of the sheets', () => {
  expect(FORTUNE_CARDS.filter(({ id }) => !fortuneCardArt(id).text)).toEqual([]);
  for (const { size, cards } of Object.values(FORTUNE_SHEETS))
    for (const [id, [left, top, width, height]] of Object.entries(cards))
      expect(left + width <= size[0] && top + height <= size[1], id).toBe(true);
  // A name that plain objects inherit must not pass for a card.
  expect(fortuneCardArt('constructor').text).toBe('');
});
