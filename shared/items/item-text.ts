import { effectText } from '../crafting/crafting.ts';
import { own } from '../kit/own.ts';
import { COSMIC_CRAFT_GRADES, isCityEquipment } from './cosmic-progression.ts';
import { itemDefinition } from './item-progression.ts';
import { ITEMS } from './rules.ts';

/** All that there is to say of a type of thing: what it does for its wearer, then what those figures can't tell. */
export function itemText(type: string): string {
  const item = own(ITEMS, type);
  if (!item) return '';
  const rarity = isCityEquipment(item) ? COSMIC_CRAFT_GRADES[0]!.rarity : undefined;
  // Gear that nobody ever holds in the plainest grade shows the figures of the first one that exists.
  const held = rarity ? itemDefinition({ type, rarity }, ITEMS)! : item;
  return [effectText(held), item.description].filter(Boolean).join(' · ');
}
