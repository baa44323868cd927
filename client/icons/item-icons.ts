import { own } from '../../shared/kit/own.ts';
import { RARITIES } from '../../shared/items/item-progression.ts';
import { ITEMS } from '../../shared/items/rules.ts';
import type { ItemUnit } from '../../shared/types/item.ts';
import { type Markup, markup } from '../kit/markup.ts';

/** The picture of an item type, if there is one. */
export const itemIconPath = (_type: string): string | undefined => undefined;

export function itemIcon(value: string | Partial<ItemUnit> | undefined, classes = ''): Markup {
  const { type, rarity } = typeof value === 'string' ? { type: value, rarity: undefined } : (value ?? {});
  const grade = rarity ?? own(ITEMS, type)?.rarity ?? 'Common';
  const { name, color } = own(RARITIES as Record<string, { name: string; color: string }>, grade) ?? RARITIES.Common!;
  return markup`<span class="item-image item-image-pending ${classes}" data-item-grade="${grade}" title="${name}"
    style="--item-grade: ${color}" aria-hidden="true">◇</span>`;
}
