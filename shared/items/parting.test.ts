/*
 * Runs sample units through all the rules on parting with an item, with one owner whose gear and
 * batteries are in use.
 */
import { expect, test } from 'vitest';
import type { ItemUnit } from '../types/item.ts';
import {
  mayDestroy,
  mayDrop,
  mayGive,
  mayHandOver,
  maySell,
  maySellFish,
  maySpend,
  mayStore,
  mayStow,
  mayTrade,
} from './parting.ts';

/**
 * The ids here match those of the units below: one is worn, one installed in the vehicle and one
 * charging.
 */
const owner = {
  equipment: { weapon: 'worn' },
  vehicle: { batteryId: 'installed', charging: [{ item: { id: 'charging' } }] },
};
const battery = { type: 'scooterBatteryCommon' };

const WAYS = { mayStore, mayTrade, mayGive, maySell, mayDrop, mayDestroy, maySpend, mayHandOver, mayStow };

// The words must follow the order of WAYS, because the open ways are joined in that order.
test.each<[unit: ItemUnit, ways: string]>([
  [{ id: 'free', type: 'crowbar' }, 'Store Trade Give Sell Drop Destroy Spend HandOver Stow'],
  [{ id: 'worn', type: 'crowbar' }, ''],
  [{ id: 'locked', type: 'crowbar', locked: true }, 'Trade Stow'],
  [{ id: 'bound', type: 'crowbar', boundTo: 'me' }, 'Store Spend Stow'],
  [{ id: 'spare', ...battery }, 'Store Trade Give Drop Destroy Spend HandOver'],
  [{ id: 'installed', ...battery }, ''],
  [{ id: 'charging', ...battery }, ''],
  [{ id: 'errand', type: 'supplies', questOwner: 'me' }, 'Drop Spend Stow'],
])('$id may go by: %s', (unit, ways) => {
  const open = Object.entries(WAYS).filter(([, may]) => may(owner, unit));
  // Cutting three letters turns "mayStore" into "Store".
  expect(open.map(([name]) => name.slice(3)).join(' ')).toBe(ways);
});

test('the keeper of the pond buys fish of their catcher, unless they are locked', () => {
  // The extra fields come last, so the fifth unit becomes a rope and is refused for its type
  // alone.
  const fish: ItemUnit[] = [{}, { boundTo: 'me' }, { boundTo: 'you' }, { locked: true }, { type: 'rope' }].map(
    (more) => ({
      id: 'unit',
      type: 'pondTilapia',
      ...more,
    }),
  );
  expect(fish.map((unit) => maySellFish({ id: 'me' }, unit))).toEqual([true, true, false, false, false]);
});
