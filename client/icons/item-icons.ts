import { isGradedEquipment, itemRarity, RARITIES } from '../../shared/items/item-progression.ts';
import { ITEMS } from '../../shared/items/rules.ts';
import { own } from '../../shared/kit/own.ts';
import type { Grade, ItemUnit } from '../../shared/types/item.ts';
import { type Markup, markup } from '../kit/drawing/markup.ts';
import { ITEM_ICON_PATHS } from './item-icon-catalog.gen.ts';

/** The picture of an item type, if there is one. */
export const itemIconPath = (type: unknown): string | undefined => own(ITEM_ICON_PATHS, type);

/** An item type, or a specific item. */
export type Shown = string | Partial<ItemUnit> | undefined;

/** The grade of a specific item; equipment that is only shown as a type has none yet. */
function gradeOf(value: Shown): Grade {
  const item = typeof value === 'string' ? { type: value } : value;
  const definition = own(ITEMS, item?.type);
  return typeof value === 'string' && isGradedEquipment(definition) ? 'Common' : itemRarity(item, definition);
}

/** Classes of pictures that are loaded at once instead of lazily, as their lists open suddenly. */
const AT_ONCE = /(^|\s)(equipment|bag)-item-image(\s|$)/;

/** An item's picture with its grade's frame. It has no text, as the name stands beside it. */
export function itemIcon(value: Shown, classes = ''): Markup {
  const path = itemIconPath(typeof value === 'string' ? value : value?.type);
  const grade = gradeOf(value);
  const { name, color } = RARITIES[grade];
  const frame = markup`data-item-grade="${grade}" title="${name}" style="--item-grade: ${color}"`;
  if (!path) return markup`<span class="item-image item-image-pending ${classes}" ${frame} aria-hidden="true">◇</span>`;
  const loading = AT_ONCE.test(classes) ? 'eager' : 'lazy';
  return markup`<img class="item-image ${classes}" ${frame} src="${path}" width="64" height="64" alt="" loading="${loading}" decoding="async" />`;
}
