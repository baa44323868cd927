import { FISH_STACK_LIMIT } from '../fishing.ts';
import { own } from '../../kit/own.ts';
import type { InventoryStack, ItemUnit } from '../../types/item.ts';
import { ITEMS } from '../rules.ts';
import { unitKey } from './unit-key.ts';

export { FISH_STACK_LIMIT };

/** Most units in one bag slot, except for fish. */
export const STACK_LIMIT = 25;

type Typed = Pick<ItemUnit, 'type'>;

export const stackLimit = ({ type }: Typed): number => (own(ITEMS, type)?.fishTier ? FISH_STACK_LIMIT : STACK_LIMIT);

export function isStackable({ type }: Typed): boolean {
  const definition = own(ITEMS, type);
  return !definition?.batteryTier && (definition?.kind === 'consume' || definition?.kind === 'material');
}

/** Key that all units of a stack share; undefined for a unit that takes its own slot. */
export const stackKey = (unit: ItemUnit): string | undefined => (isStackable(unit) ? unitKey(unit) : undefined);

/** Groups units into stacks, by type in the order of first appearance. */
function stackUnits(units: readonly ItemUnit[]): ItemUnit[][] {
  const open = new Map<string, ItemUnit[]>();
  const byType = new Map<string, ItemUnit[][]>();
  for (const unit of units) {
    const key = stackKey(unit);
    let stack = key === undefined ? undefined : open.get(key);
    if (!stack || stack.length >= stackLimit(unit)) {
      stack = [];
      const stacks = byType.get(unit.type);
      if (stacks) stacks.push(stack);
      else byType.set(unit.type, [stack]);
      if (key !== undefined) open.set(key, stack);
    }
    stack.push(unit);
  }
  return [...byType.values()].flat();
}

const showStack = (units: ItemUnit[]): InventoryStack => ({
  ...units[0]!,
  quantity: units.length,
  memberIds: units.map(({ id }) => id),
});

interface Shown {
  /** Every unit, followed by its fields and values. */
  read: unknown[];
  stacks: readonly InventoryStack[];
}

const shown = new WeakMap<readonly ItemUnit[], Shown>();

/** The stacks of a list of units; the same objects as before while nothing has changed. */
export function inventoryStacks(units: readonly ItemUnit[]): readonly InventoryStack[] {
  const known = shown.get(units);
  if (known && readsAs(units, known.read)) return known.stacks;
  const stacks = stackUnits(units).map(showStack);
  const read = readOut(units);
  if (read) shown.set(units, { read, stacks });
  return stacks;
}

/** A server changes bags in place, so a known list has to be read again; that costs a fraction of stacking it. */
function readsAs(units: readonly ItemUnit[], read: unknown[]): boolean {
  let at = 0;
  for (const unit of units) {
    if (read[at++] !== unit) return false;
    for (const field in unit) if (read[at++] !== field || read[at++] !== unit[field as keyof ItemUnit]) return false;
  }
  return at === read.length;
}

/** Copies the units' fields for comparison; undefined if one contains a record, which could change unnoticed. */
function readOut(units: readonly ItemUnit[]): unknown[] | undefined {
  const read: unknown[] = [];
  for (const unit of units) {
    read.push(unit);
    for (const field in unit) {
      const value: unknown = unit[field as keyof ItemUnit];
      if (typeof value === 'object' && value !== null) return undefined;
      read.push(field, value);
    }
  }
  return read;
}

/** Number of bag slots that the units take. */
export const inventorySlots = (units: readonly ItemUnit[]): number => inventoryStacks(units).length;

/** The same units, with those of each stack next to each other. */
export const consolidateInventory = (units: readonly ItemUnit[]): ItemUnit[] => stackUnits(units).flat();
