import { itemIcon } from '../../client/icons/item-icons.ts';
import { type Markup, markup, type MarkupValue } from '../../client/kit/drawing/markup.ts';
import { ITEMS } from '../../shared/items/rules.ts';
import { own } from '../../shared/kit/own.ts';
import type { Point } from '../../shared/types/world.ts';
import { MAPS } from '../../shared/world/world.ts';

export { grouped as number } from '../../shared/kit/numbers.ts';

/** Functions and types shared by all pages of the encyclopedia. */

export interface Page {
  content: Markup;
  /** Starts animations and binds controls; the signal is aborted when the reader leaves the page. */
  start?(root: HTMLElement, left: AbortSignal): void;
}

/** Returns the page with that id, if there is one. */
export type DrawPage = (id: string) => Page | undefined;

/** A fraction as percentage, as precise as drop chances are. */
export const pct = (share: number): string => `${Number((share * 100).toFixed(5))}%`;

export const url = (type: string, id = ''): string => `#${type}${id && `/${encodeURIComponent(id)}`}`;

export const link = (type: string, id: string, label: string): Markup =>
  markup`<a href="${url(type, id)}">${label}</a>`;

export const itemLink = (id: string): Markup => link('item', id, own(ITEMS, id)?.name ?? id);

export const mapLink = (id: string): Markup => link('map', id, own(MAPS, id)?.label ?? id);

export const itemName = (id: string): Markup => markup`${itemIcon(id, 'item-image-small')} ${itemLink(id)}`;

export const tag = (text: string, accent = ''): Markup => markup`<span class="tag ${accent}">${text}</span>`;

export const tags = (...chips: MarkupValue[]): Markup => markup`<p class="tags">${chips}</p>`;

const tile = (value: number): number => Number(value.toFixed(2));

/** A position in the format of the game's map. */
export const spot = ({ x, y }: Point): string => `(${tile(x)}, ${tile(y)})`;

/** Joins parts as separate elements, so that each is translated on its own. */
export const joined = (parts: readonly Markup[], between: string): Markup =>
  markup`${parts.map((part, i) => markup`${i > 0 && between}${part}`)}`;

export const cards = (list: readonly Markup[]): Markup => markup`<div class="grid">${list}</div>`;

export const stats = (figures: readonly (readonly [value: MarkupValue, label: string])[]): Markup => markup`
  <div class="stats">${figures.map(
    ([value, label]) => markup`<p><strong>${value}</strong> <span>${label}</span></p>`,
  )}</div>`;

const FIGURE = /^[+×-]?\d[\d.,%–/ ]*( ?\S{1,10})?$/;

/** A table in a scrollable region, which needs a name and the keyboard focus. */
export function table(heads: readonly string[], rows: readonly (readonly MarkupValue[])[]): Markup {
  if (!rows.length) return markup`<p class="empty">ไม่มีรายการในหมวดนี้</p>`;
  // Columns of numbers are aligned right, including their headings.
  const align = heads.map((_, i) => (i > 0 && rows.every((cells) => FIGURE.test(String(cells[i]))) ? 'num' : ''));
  return markup`
    <div class="table-wrap" role="region" tabindex="0" aria-label="${heads.join(' · ')}">
      <table><thead><tr>${heads.map((head, i) => markup`<th scope="col" class="${align[i]}">${head}</th>`)}</tr></thead>
        <tbody>${rows.map((cells) => markup`<tr>${cells.map((cell, i) => markup`<td class="${align[i]}">${cell}</td>`)}</tr>`)}</tbody></table></div>`;
}

export const heading = (title: string, description = '', parent = 'home', parentLabel = 'ภาพรวม'): Markup => markup`
  <p class="crumb">${link('home', '', 'Wiki')} / ${link(parent, '', parentLabel)}</p>
  <p class="eyebrow" translate="no">VESPERUN / SURVIVOR FIELD GUIDE</p>
  <h1>${title}</h1>
  ${description && markup`<p class="lead">${description}</p>`}`;
