import { mayDrop } from '../items/parting.ts';
import type { ItemUnit } from '../types/item.ts';
import type { SelfState } from '../types/self.ts';

/** Units of a kind that somebody may give for the crane: nothing that they wear, locked or are bound to. */
export const craneGifts = (self: Pick<SelfState, 'inventory' | 'equipment' | 'vehicle'>, type: unknown): ItemUnit[] =>
  self.inventory.filter((unit) => unit.type === type && mayDrop(self, unit));
