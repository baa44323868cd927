import { effectText } from '../crafting/crafting.ts';
import { own } from '../kit/own.ts';
import { COSMIC_CRAFT_GRADES, isCityEquipment } from './cosmic-progression.ts';
import { itemDefinition } from './item-progression.ts';
import { ITEMS } from './rules.ts';

/** The full text about an item type: the effects for its wearer, then its description. */
export function itemText(type: string): string {
  const item = own(ITEMS, type);
  if (!item) return '';
  const rarity = isCityEquipment(item) ? COSMIC_CRAFT_GRADES[0]!.rarity : undefined;
  // Gear that is never Common shows the values of its lowest rarity.
  const held = rarity ? itemDefinition({ type, rarity }, ITEMS)! : item;
  return [effectText(held), item.description].filter(Boolean).join(' · ');
}
