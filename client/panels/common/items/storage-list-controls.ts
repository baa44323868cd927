/*
 * Draws the search and sort fields of an item list and computes the rows that such a list shows.
 * Filtering and sorting work on wrappers that remember each row's original index, while merging
 * works on copies, so neither changes the caller's list. An index refers to exactly the list that
 * was passed in, so commands must be resolved against that same list.
 */
import { itemName } from '../../../../shared/items/item-name.ts';
import { stackKey } from '../../../../shared/items/inventory.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { InventoryStack, ItemUnit } from '../../../../shared/types/item.ts';
import { flag, type Markup, markup } from '../../../kit/drawing/markup.ts';
import { matchesLocalizedText } from '../../../language/i18n.ts';
import { inThaiOrder } from '../../../language/thai-order.ts';
import { compareItemCategories, typeOf } from './item-category-order.ts';

/** Search and sorting for the contents of bags and warehouses. */

/** Several items as one row: the first of them, and the ids of all. */
export interface IdRow {
  item: ItemUnit;
  ids: string[];
}
export type StorageRow = InventoryStack | IdRow;

export interface VisibleRow<Row> {
  entry: Row;
  /** The index in the original list, by which commands refer to the row. */
  index: number;
  name: string;
  quantity: number;
}

type Order = (a: VisibleRow<StorageRow>, b: VisibleRow<StorageRow>) => number;

const byName: Order = (a, b) => inThaiOrder(a.name, b.name);

/**
 * The keys serve both as option values and as the accepted `sort` arguments, and their order here
 * is the order in the menu. Sorting is stable, so an order that returns 0 leaves rows as they
 * were.
 */
const SORTS: Readonly<Record<string, { label: string; order: Order }>> = {
  category: { label: 'หมวดหมู่ไอเทม', order: (a, b) => compareItemCategories(a.entry, b.entry) },
  default: { label: 'ลำดับเดิม', order: () => 0 },
  name: { label: 'ชื่อ ก–ฮ', order: byName },
  'name-desc': { label: 'ชื่อ ฮ–ก', order: (a, b) => byName(b, a) },
  'quantity-desc': { label: 'จำนวนมากก่อน', order: (a, b) => b.quantity - a.quantity || byName(a, b) },
  quantity: { label: 'จำนวนน้อยก่อน', order: (a, b) => a.quantity - b.quantity || byName(a, b) },
};

const storageSortOptions = (sort: string): Markup[] =>
  Object.entries(SORTS).map(
    ([value, { label }]) => markup`<option value="${value}"${flag('selected', value === sort)}>${label}</option>`,
  );

/** Search and sort fields above a list, filled with the current query. */
export const storageListControls = (side: string, query = '', sort = 'category'): Markup => markup`
  <div class="filter-row">
    <label class="search"><span class="visually-hidden">${side === 'bag' ? 'ค้นหาสัมภาระ' : 'ค้นหาของในคลัง'}</span>
      <input type="search" placeholder="ชื่อไอเทม" value="${query}" data-storage-search="${side}" /></label>
    <label><span class="visually-hidden">เรียงลำดับ</span>
      <select data-storage-sort="${side}">${storageSortOptions(sort)}</select></label>
  </div>`;

/**
 * The presence of `ids` alone tells the two kinds apart, so a stack must never carry a property of
 * that name.
 */
const isIdRow = (row: StorageRow): row is IdRow => 'ids' in row;
const quantityOf = (row: StorageRow): number => (isIdRow(row) ? row.ids.length : row.quantity);

export function visibleStorageRows<Row extends StorageRow>(
  rows: readonly Row[],
  query = '',
  sort = 'category',
): VisibleRow<Row>[] {
  // An empty needle is contained in every type name, so a blank search keeps all rows.
  const needle = query.trim().toLowerCase();
  // The index is taken before filtering: if only the third row matches, it still has index 2.
  // `map` creates a new array, so the sort in place doesn't reorder `rows`. If `own` finds no
  // entry for `sort`, the original order is kept.
  return rows
    .map((entry, index) => {
      const type = typeOf(entry);
      return { entry, index, name: itemName(type), quantity: quantityOf(entry) };
    })
    .filter(({ entry, name }) => matchesLocalizedText(needle, name) || typeOf(entry).toLowerCase().includes(needle))
    .sort(own(SORTS, sort)?.order ?? SORTS.default!.order);
}

/** Combines identical items into one row, even if they fill several slots. */
export function compactStorageRows<Row extends StorageRow>(rows: readonly Row[]): Row[] {
  const merged: Row[] = [];
  const known = new Map<string, Row>();
  for (const row of rows) {
    // Rows without a key are never merged; each keeps its own place. Merged rows stand where the
    // first of them stood.
    const key = stackKey(unitOf(row));
    const before = key === undefined ? undefined : known.get(key);
    if (before) {
      add(before, row);
      continue;
    }
    // `add` changes the row it is given, so the id list must be copied too, or merging would alter
    // the caller's data.
    const copy = copyOf(row);
    merged.push(copy);
    if (key !== undefined) known.set(key, copy);
  }
  return merged;
}

function unitOf(row: StorageRow): ItemUnit {
  if (isIdRow(row)) return row.item;
  // Quantity and member ids describe the stack rather than the item, so they are left out of what
  // the key is made from.
  const { quantity: _, memberIds: __, ...unit } = row;
  return unit as ItemUnit;
}

const copyOf = <Row extends StorageRow>(row: Row): Row =>
  isIdRow(row) ? { ...row, ids: [...row.ids] } : { ...row, memberIds: [...row.memberIds] };

/**
 * Both rows must be of the same kind, since only the first is checked. Stacks of 3 and 2 become
 * one of 5 with the member ids joined; id rows need no sum, as their quantity is the number of
 * ids.
 */
function add(row: StorageRow, more: StorageRow): void {
  if (isIdRow(row)) row.ids.push(...(more as IdRow).ids);
  else {
    const stack = more as InventoryStack;
    row.memberIds.push(...stack.memberIds);
    row.quantity += stack.quantity;
  }
}
