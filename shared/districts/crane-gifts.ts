import { mayDrop } from '../items/bulk-inventory.ts';
import type { ItemUnit } from '../types/item.ts';
import type { SelfState } from '../types/self.ts';

/** Units of a kind that somebody may give for the crane: nothing that they wear, locked or are bound to. */
export function craneGifts(
  { inventory, equipment }: Pick<SelfState, 'inventory' | 'equipment'>,
  type: unknown,
): ItemUnit[] {
  const worn = new Set(Object.values(equipment));
  return inventory.filter((unit) => unit.type === type && mayDrop(unit) && !worn.has(unit.id));
}
