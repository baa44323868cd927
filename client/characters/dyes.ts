import { ITEM_VISUALS } from '../../shared/combat/equipment-visuals.ts';
import { COLORS, FASHIONS, isColor } from '../../shared/items/customization.ts';
import { ITEMS } from '../../shared/items/rules.ts';
import { own } from '../../shared/kit/own.ts';
import type { EquipmentVisual } from '../../shared/types/appearance.ts';

/** The colour in which an item was dyed; undefined for its original colour and for the default of an unmade choice. */
export function dyeOf({ type, cosmetic, color }: EquipmentVisual): string | undefined {
  if (!isColor(color)) return undefined;
  const id = cosmetic ? own(FASHIONS, type)?.sprite : type;
  const made = own(ITEMS, id)?.color;
  const unchosen = cosmetic || !made ? [made, own(ITEM_VISUALS, id)?.color, COLORS.olive] : [made];
  const dye = color.toLowerCase();
  return unchosen.includes(dye) ? undefined : dye;
}
