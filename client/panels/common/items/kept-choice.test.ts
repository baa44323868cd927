/*
 * Checks what `keptChoice` returns for a plain crowbar with the id `a`: the same id even if
 * enhanced since, then a unit of the same variant, otherwise nothing. An epic crowbar is a
 * different variant.
 */
import { expect, test } from 'vitest';
import type { ItemUnit } from '../../../../shared/types/item.ts';
import { keptChoice } from './kept-choice.ts';

const unit = (id: string, type: string, marks: Partial<ItemUnit> = {}): ItemUnit => ({ id, type, ...marks });

// In the second row `c` and `d` both match, and the first in the list wins.
test.each([
  ['the same unit, also once it is better', [unit('a', 'crowbar', { enhancement: 4 }), unit('b', 'crowbar')], 'a'],
  ['the next just like it', [unit('b', 'bandage'), unit('c', 'crowbar'), unit('d', 'crowbar')], 'c'],
  ['nothing finer', [unit('b', 'crowbar', { rarity: 'Epic' })], undefined],
  ['nothing else', [unit('b', 'bandage')], undefined],
])('what is left of a choice: %s', (_, units, id) => {
  expect(keptChoice(units, unit('a', 'crowbar'))?.id).toBe(id);
});
