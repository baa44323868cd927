/*
 * Builds the two searchable lists, items and recipes, from one shared template. Both lists become
 * rows once, when the module loads; a row carries the values the filters test and a function that
 * draws its card. The page content holds an empty result element, which start fills and then
 * refills on each input event from the filter block. No filter state is kept in variables: the
 * form controls hold it and are read afresh on every update.
 */
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import { translate } from '../../client/language/i18n.ts';
import { EXPANSION_RUNTIME_ENABLED } from '../../shared/districts/expansion-release.ts';
import { counts, items, KIND_NAMES, recipeList, type WikiItem } from '../../shared/encyclopedia/wiki.ts';
import { itemText } from '../../shared/items/item-text.ts';
import { getItem, itemCard } from './items.ts';
import { heading, joined, type Page } from './page.ts';
import { recipeCard } from './recipes.ts';

/** The two long lists of the encyclopedia, with their filters. */

interface Row {
  /** The item of the row, or for recipes the result. */
  item: WikiItem;
  /**
   * Compared with the chosen highest level. Items without a level get 1, so they pass every choice
   * in that filter.
   */
  minLevel: number;
  names: readonly string[];
  /**
   * Called only for rows that pass the filters, so the cards of hidden rows are not built.
   */
  card(): Markup;
}

interface List {
  title: string;
  description: string;
  note?: Markup;
  /** The search text. */
  sought: string;
  total: number;
  rows: readonly Row[];
}

/**
 * Doubles as the value of the "all levels" option, so it must not be lower than the highest
 * minLevel in the data: a row of level 21 would stay hidden even there. The other options run from
 * 1 to 19.
 */
const TOP_LEVEL = 20;

const ITEMS_LIST: List = {
  title: 'ไอเทมทั้งหมด',
  description: `${counts.items} รายการ · ผลใช้งาน แหล่งที่มา และสูตรที่เกี่ยวข้อง`,
  sought: 'ค้นหาไอเทม',
  total: counts.items,
  rows: items.map((item) => ({
    item,
    minLevel: item.minLevel ?? 1,
    names: [item.name, item.id],
    card: () => itemCard(item),
  })),
};

const CRAFTERS = [
  markup`<span>Lv.1–10: ช่างเอก · เมืองประเวศ</span>`,
  markup`<span>ยาและชูกำลัง: เภสัชก้อง · เมืองประเวศ</span>`,
  ...(EXPANSION_RUNTIME_ENABLED ? [markup`<span>อุปกรณ์ Lv.11–20 และวัสดุตีบวกขั้นสูง: ช่างภัทร · เมืองบางพลัด</span>`] : []),
];

const RECIPES_LIST: List = {
  title: 'สูตรคราฟทั้งหมด',
  description: `${counts.recipes} สูตร · ดูวัตถุดิบ โอกาสสำเร็จ และช่างที่รับคราฟในแต่ละสูตร`,
  note: markup`<p class="note">${joined(CRAFTERS, ' · ')}</p>`,
  sought: 'ค้นหาสูตร / วัตถุดิบ',
  total: counts.recipes,
  rows: recipeList.map((recipe) => {
    const item = getItem(recipe.output)!;
    // Material names go into the search text, so searching for an ingredient also finds the
    // recipes that use it. An id without an item would throw here while the module loads, not when
    // a page opens.
    const materials = Object.keys(recipe.materials).map((id) => getItem(id)!.name);
    return {
      item,
      minLevel: recipe.minLevel,
      names: [item.name, recipe.name, recipe.id, ...materials],
      card: () => recipeCard(recipe),
    };
  }),
};

export const itemsPage = (): Page => listing(ITEMS_LIST);
export const recipesPage = (): Page => listing(RECIPES_LIST);

const listing = (list: List): Page => ({
  content: markup`
    ${heading(list.title, list.description)}${list.note}
    <div class="filters">
      <label class="field">${list.sought}
        <input type="search" id="filter-text" placeholder="พิมพ์ชื่อที่ต้องการ…" autocomplete="off" /></label>
      <label class="field">หมวดหมู่
        <select id="filter-kind"><option value="">ทั้งหมด</option>${Object.entries(KIND_NAMES)
          .filter(([kind]) => list.rows.some(({ item }) => item.kind === kind))
          .map(([kind, name]) => markup`<option value="${kind}">${name}</option>`)}</select></label>
      <label class="field">เลเวลสูงสุด
        <select id="filter-level"><option value="${TOP_LEVEL}">ทุกเลเวล</option>${Array.from(
          { length: TOP_LEVEL - 1 },
          (_, i) => markup`<option value="${i + 1}">Lv.${i + 1}</option>`,
        )}</select></label>
    </div>
    <p id="results-count" class="muted" role="status"></p>
    <div id="listing" class="grid filtered"></div>`,
  start(root) {
    const update = (): void => updateListing(root, list);
    root.querySelector('.filters')!.addEventListener('input', update);
    // The content starts with an empty list and count, so one update has to run before any input
    // event.
    update();
  },
});

const lowered = (text: string): string => text.toLocaleLowerCase('th');

/** Rows are found by their Thai and their displayed text. */
const searchText = ({ item, names }: Row): string => {
  const texts = [...names, itemText(item.id)];
  // Each text is added a second time in translated form, so a word can match in either language.
  // Lowering happens here and on the typed words alike; both must use the same function to stay
  // comparable.
  return lowered([...texts, ...texts.map((text) => translate(text))].join(' '));
};

function updateListing(root: HTMLElement, { rows, total }: List): void {
  const valueOf = (id: string): string => root.querySelector<HTMLInputElement>(`#${id}`)!.value;
  // Outer and repeated spaces leave empty parts, which the filter removes: "  a  b " gives two
  // words. Every word must occur, but in any order and possibly in different names of the row.
  const words = lowered(valueOf('filter-text')).split(/\s+/).filter(Boolean);
  const kind = valueOf('filter-kind');
  const level = Number(valueOf('filter-level'));
  const passing = rows.filter((row) => {
    // The level limit is inclusive: with 5 chosen, a row of level 5 stays and one of level 6 goes.
    // An empty kind means no restriction.
    if ((kind && row.item.kind !== kind) || row.minLevel > level) return false;
    // Building the text translates several strings per row, so it is skipped when nothing is
    // typed. The empty text does no harm then, because every() is true for an empty word list.
    const text = words.length ? searchText(row) : '';
    return words.every((word) => text.includes(word));
  });
  root.querySelector('#results-count')!.textContent = `พบ ${passing.length} / ${total} รายการ`;
  root.querySelector('#listing')!.innerHTML = passing.length
    ? markup`${passing.map(({ card }) => card())}`.text
    : markup`<p class="empty">ไม่พบรายการ ลองเปลี่ยนคำค้นหรือเลือกหมวดทั้งหมด</p>`.text;
}
