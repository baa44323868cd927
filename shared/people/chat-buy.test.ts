/*
 * Feeds chatBuyItem complete and malformed requests, where undefined means refusal, then checks
 * which types chatBuyTypes offers.
 */
import { expect, test } from 'vitest';
import { chatBuyItem, chatBuyTypes } from './chat-buy.ts';

// A crowbar stops at 10, so 11 is refused, while the mace shows that city equipment reaches 20. As
// a rarity or a type, 'constructor' must not match a name inherited from Object.prototype.
test.each([
  [
    { itemType: 'crowbar', rarity: 'Rare', enhancement: 10 },
    { type: 'crowbar', rarity: 'Rare', enhancement: 10 },
  ],
  [{ itemType: 'crowbar', rarity: 'Rare', enhancement: 11 }, undefined],
  [{ itemType: 'gear-freightMace', rarity: 'Rare', enhancement: 20 }, expect.anything()],
  [{ itemType: 'crowbar', rarity: 'Rare', enhancement: 1.5 }, undefined],
  [{ itemType: 'crowbar', rarity: 'constructor', enhancement: 1 }, undefined],
  [{ itemType: 'crowbar', enhancement: 1 }, undefined],
  [{ itemType: 'scrap' }, { type: 'scrap' }],
  [{ itemType: 'scrap', enhancement: 0 }, undefined],
  [{ itemType: 'cash' }, undefined],
  [{ itemType: 'constructor' }, undefined],
  [null, undefined],
])('%j asks for %j', (request, item) => {
  expect(chatBuyItem(request)).toEqual(item);
});

test('money is not for sale', () => {
  expect(chatBuyTypes()).toContain('crowbar');
  expect(chatBuyTypes()).not.toContain('cash');
});
