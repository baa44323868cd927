import { SLOT_NAMES } from '../../../shared/items/customization.ts';
import { ITEMS } from '../../../shared/items/rules.ts';
import { keysOf } from '../../../shared/kit/entries.ts';
import type { Equipment, ItemUnit } from '../../../shared/types/item.ts';

const SHELVES = keysOf(SLOT_NAMES).map((slot) => ({
  slot,
  types: Object.keys(ITEMS).filter((type) => ITEMS[type]!.kind === slot),
}));

/** The equipment of the nth player: four of five slots are filled, and no two players look the same. */
export function gearOf(n: number): { inventory: ItemUnit[]; equipment: Equipment } {
  const inventory: ItemUnit[] = [];
  const equipment: Equipment = {};
  SHELVES.forEach(({ slot, types }, i) => {
    if (!types.length || (n + i) % 5 === 0) return;
    const unit = { id: `${n}/${slot}`, type: types[(n * 7 + i) % types.length]! };
    inventory.push(unit);
    equipment[slot] = unit.id;
  });
  return { inventory, equipment };
}
