import { isGradedEquipment, itemRarity, RARITIES } from '../../shared/items/item-progression.ts';
import { ITEMS } from '../../shared/items/rules.ts';
import { own } from '../../shared/kit/own.ts';
import type { ItemUnit } from '../../shared/types/item.ts';
import { type Markup, markup } from '../kit/markup.ts';
import { ITEM_ICON_PATHS } from './item-icon-catalog.gen.ts';

/** The picture of an item type, if there is one. */
export const itemIconPath = (type: unknown): string | undefined => own(ITEM_ICON_PATHS, type);

/** A type that nobody holds yet, or something that somebody does. */
export type Shown = string | Partial<ItemUnit> | undefined;

/** What is held shows its own grade; gear that is only shown has not rolled one yet. */
function gradeOf(value: Shown): string {
  const item = typeof value === 'string' ? { type: value } : value;
  const definition = own(ITEMS, item?.type);
  return typeof value === 'string' && isGradedEquipment(definition) ? 'Common' : itemRarity(item, definition);
}

/** Lists that fold and scroll: their small pictures are there before somebody unfolds them. */
const AT_ONCE = /(^|\s)(equipment|bag)-item-image(\s|$)/;

/** The picture of an item in the frame of its grade. The name stands beside it, so the picture itself says nothing. */
export function itemIcon(value: Shown, classes = ''): Markup {
  const path = itemIconPath(typeof value === 'string' ? value : value?.type);
  const grade = gradeOf(value);
  const { name, color } = RARITIES[grade]!;
  const frame = markup`data-item-grade="${grade}" title="${name}" style="--item-grade: ${color}"`;
  if (!path) return markup`<span class="item-image item-image-pending ${classes}" ${frame} aria-hidden="true">◇</span>`;
  const loading = AT_ONCE.test(classes) ? 'eager' : 'lazy';
  return markup`<img class="item-image ${classes}" ${frame} src="${path}" width="64" height="64" alt="" loading="${loading}" decoding="async" />`;
}
