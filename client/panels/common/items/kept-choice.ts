import { marketVariantKey } from '../../../../shared/economy/player-market.ts';
import type { ItemUnit } from '../../../../shared/types/item.ts';
import { markup } from '../../../kit/markup.ts';

/** What is left of a choice once its unit may have gone: that one, or the next just like it. Nothing else steps in for it. */
export function keptChoice(units: readonly ItemUnit[], chosen: ItemUnit): ItemUnit | undefined {
  const kind = marketVariantKey(chosen);
  return units.find(({ id }) => id === chosen.id) ?? units.find((unit) => marketVariantKey(unit) === kind);
}

/** Stands in the list where nothing is left of the choice. */
export const CHOOSE_AGAIN = markup`<option value="" selected disabled>เลือกอีกครั้ง</option>`;
