/*
 * Checks which item the scooter's cargo list preselects as the carried items are stored one by
 * one. It draws the real panel and reads the selected option out of the markup text.
 */
import { expect, test } from 'vitest';
import type { ItemUnit } from '../../../shared/types/item.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import { cargoPanel } from './own-vehicle.ts';
import { ownerOf } from './vehicle-state.ts';

const units: Record<string, ItemUnit> = {
  food: { id: 'food', type: 'food' },
  scrap: { id: 'scrap', type: 'scrap' },
  moreScrap: { id: 'moreScrap', type: 'scrap' },
};

test.each<[string, string[], string]>([
  ['what was picked is what goes under the seat', ['food', 'scrap', 'moreScrap'], 'moreScrap'],
  ['after it comes the next of its kind', ['food', 'scrap'], 'scrap'],
  ['and then nothing, until something else is picked', ['food'], ''],
])('%s', (_, carried, chosen) => {
  const self = { mapId: 'shelter', inventory: carried.map((id) => units[id]!), vehicle: { owned: true } };
  // The pick stays the same in all three cases. Only the inventory shrinks, as it would after
  // storing.
  const { text } = cargoPanel(ownerOf(self as unknown as SelfState), units.moreScrap);
  expect(/value="(\w*)" selected/.exec(text)?.[1]).toBe(chosen);
});
