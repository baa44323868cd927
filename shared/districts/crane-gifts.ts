import { mayDrop } from '../items/parting.ts';
import type { ItemUnit } from '../types/item.ts';
import type { SelfState } from '../types/self.ts';

/** Units that one gift may have. */
export const MOST_AT_ONCE = 10;

/** Units of a type that a player may give for the crane: not worn, not locked and not bound to them. */
export const craneGifts = (self: Pick<SelfState, 'inventory' | 'equipment' | 'vehicle'>, type: unknown): ItemUnit[] =>
  self.inventory.filter((unit) => unit.type === type && mayDrop(self, unit));
