import { marketVariantKey } from '../../../../shared/economy/player-market.ts';
import type { ItemUnit } from '../../../../shared/types/item.ts';
import { markup } from '../../../kit/drawing/markup.ts';

/** The chosen item or, if it is gone, an identical one; never a different one. */
export function keptChoice(units: readonly ItemUnit[], chosen: ItemUnit): ItemUnit | undefined {
  const kind = marketVariantKey(chosen);
  return units.find(({ id }) => id === chosen.id) ?? units.find((unit) => marketVariantKey(unit) === kind);
}

/** The list's first option if the chosen item is gone and there is no identical one. */
export const CHOOSE_AGAIN = markup`<option value="" selected disabled>เลือกอีกครั้ง</option>`;
