/*
 * Checks which units of a bag are offered for bulk selling or destroying, and that a confirmed
 * choice is accepted or refused as a whole.
 */
import { expect, test } from 'vitest';
import type { ItemUnit } from '../types/item.ts';
import { bulkItems, confirmedBulkItems } from './bulk-inventory.ts';

/**
 * Apart from the plain knife, each unit has one trait that limits what may be done with it. The
 * worn one gets its trait from the equipment below, which refers to units by id.
 */
const inventory: ItemUnit[] = [
  { id: 'knife', type: 'crowbar' },
  { id: 'worn', type: 'crowbar' },
  { id: 'locked', type: 'crowbar', locked: true },
  { id: 'bound', type: 'crowbar', boundTo: 'me' },
  { id: 'quest', type: 'supplies' },
  { id: 'worthless', type: 'khomFaek' },
  { id: 'kept', type: 'vest', tradable: false },
];
const player = { inventory, equipment: { weapon: 'worn' } };

test('what is locked, worn, bound or part of a quest stays', () => {
  const ids = (sell?: boolean): string[] => bulkItems(player, sell).map(({ id }) => id);
  expect(ids()).toEqual(['knife', 'worthless', 'kept']);
  expect(ids(true)).toEqual(['knife']);
});

test('a bag that changed since the choice is refused whole', () => {
  const chosen = (...ids: unknown[]): string[] | undefined => confirmedBulkItems(player, ids)?.map(({ id }) => id);
  expect(chosen('kept', 'knife')).toEqual(['kept', 'knife']);
  // Refused in turn: an empty choice, a repeated id, a unit not on offer, an unknown id, a value
  // that is no id, and more ids than the bag has units.
  for (const ids of [[], ['knife', 'knife'], ['knife', 'locked'], ['gone'], [null], Array(8).fill('knife')])
    expect(chosen(...ids)).toBeUndefined();
  expect(confirmedBulkItems(player, 'knife')).toBeUndefined();
});
