/*
 * Draws the known items as a gallery, as bag cards or as the crafting panel, depending on the
 * chosen view. A timer rereads the picture catalogue and the reviews, stores the result in a
 * module variable and draws again. Filters and view buttons only redraw from what is already
 * loaded.
 */
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import { press } from '../../client/kit/pressing/press.ts';
import { matchesLocalizedText } from '../../client/language/i18n.ts';
import { mountLanguageUI } from '../../client/language/language-ui.ts';
import { renderWorkshop } from '../../client/panels/economy/workshop/crafting-ui.ts';
import { inventoryCard } from '../../client/panels/common/items/item-ui.ts';
import type { Customer } from '../../client/panels/common/counter.ts';
import { RECIPES } from '../../shared/items/customization.ts';
import { RARITIES, rarityOf } from '../../shared/items/item-progression.ts';
import { ITEMS } from '../../shared/items/rules.ts';
import { own } from '../../shared/kit/own.ts';

/**
 * A page with all items and their pictures, also as shown in two panels. It updates itself while pictures are being
 * drawn.
 */

interface Picture {
  path: string;
  /**
   * Compared with the hash in the review file, which ties a review to one exact version of the
   * picture.
   */
  sha256?: string;
  /** Whether this version of the file was reviewed. */
  reviewed?: boolean;
}

const EVERY = 30_000;
const FOLDER = '/assets/item-icons-v1';

/**
 * A set, so an item made by several recipes is counted once in the status line.
 */
const craftable = new Set(Object.values(RECIPES).map(({ output }) => output));
/**
 * A made-up player for the panels, which expect a customer whose level, coins and inventory they
 * can read.
 */
const reviewer: Customer = {
  id: 'icon-review',
  name: '',
  mapId: '',
  channel: 1,
  x: 0,
  y: 0,
  movement: {},
  hp: 100,
  maxHp: 100,
  level: 10,
  coins: 2000,
  skills: { crafting: 0, combat: 999_999 },
  equipment: {},
  inventory: [],
  sets: [],
  appearance: { gender: 'male' },
  capacity: 200,
  maxWeight: 999_999,
};

const part = <T extends HTMLElement = HTMLElement>(id: string): T => document.getElementById(id) as T;
const search = part<HTMLInputElement>('search');
const category = part<HTMLSelectElement>('category');

let pictures: Readonly<Record<string, Picture>> = {};
let view = 'catalog';

/**
 * Any category other than "all" and "craft" selects the items that can't be crafted, because both
 * sides of the comparison are then false.
 */
const selection = (): string[] =>
  Object.keys(ITEMS).filter(
    (id) =>
      matchesLocalizedText(search.value, ITEMS[id]!.name, id) &&
      (category.value === 'all' || craftable.has(id) === (category.value === 'craft')),
  );

function card(id: string): Markup {
  const picture = own(pictures, id);
  const state = picture ? (picture.reviewed ? 'ตรวจภาพแล้ว' : 'รอตรวจภาพ') : 'รอ PixelLab';
  return markup`
    <article style="--rarity: ${RARITIES[rarityOf(ITEMS[id])].color}">
      ${
        picture
          ? markup`<img src="${picture.path}" width="64" height="64" alt="" loading="lazy" />`
          : markup`<div class="icon-loading">รอภาพ</div>`
      }
      <h2>${ITEMS[id]!.name}</h2><small>${craftable.has(id) ? 'คราฟได้' : 'คราฟไม่ได้'}</small>
      <small class="${!picture?.reviewed && 'pending'}">${state}</small><code>${id}</code></article>`;
}

function draw(): void {
  const content = part('content');
  // The crafting panel doesn't use selection, so the filters would have no effect there.
  part('filters').hidden = view === 'craft';
  content.className = { craft: 'preview-workshop', bag: 'preview-bag' }[view] ?? 'icon-gallery';
  if (view === 'craft') {
    const bench = document.createElement('div');
    // The panel gets a new container on each draw, including those of the timer. Its two callbacks
    // do nothing.
    content.replaceChildren(bench);
    renderWorkshop(
      bench,
      reviewer,
      async () => undefined,
      () => {},
    );
    return;
  }
  const show = (id: string): Markup =>
    view === 'bag' ? inventoryCard({ id: `review-${id}`, type: id, quantity: 1 }, reviewer) : card(id);
  content.innerHTML = markup`${selection().map(show)}`.text;
}

/**
 * Gives undefined for an error status, but rejects if the network fails or the body isn't JSON.
 */
async function read(file: string): Promise<any> {
  const reply = await fetch(`${FOLDER}/${file}`, { cache: 'no-store' });
  return reply.ok ? reply.json() : undefined;
}

async function refresh(): Promise<void> {
  try {
    const catalogue = await read('catalog.json');
    // Only leads to the catch below, which shows a fixed text instead of this message.
    if (!catalogue) throw new Error('There is no catalogue');
    pictures = catalogue.images;
    // A picture counts as reviewed only if it has a hash and the review under the same id holds an
    // equal one. Without a review file the marks stay as the catalogue gives them.
    const reviews = await read('reviews.json');
    // Pictures that have changed since need a new review.
    if (reviews)
      for (const [id, picture] of Object.entries(pictures))
        picture.reviewed = !!picture.sha256 && own<Picture>(reviews, id)?.sha256 === picture.sha256;
    // Catalogue entries that match no item are left out of both counts.
    const known = Object.keys(pictures).filter((id) => own(ITEMS, id));
    const reviewed = known.filter((id) => pictures[id]!.reviewed);
    part('status').textContent =
      `${Object.keys(ITEMS).length} ไอเทม · ${craftable.size} รายการคราฟได้ · ดาวน์โหลด ${known.length} · ตรวจภาพแล้ว ${reviewed.length}`;
  } catch {
    part('status').textContent = 'กำลังเตรียมภาพไอเทม';
  }
  // Also runs after a failure, so the items appear with whatever pictures are known so far.
  draw();
}

press(document.body, '[data-view]', (button) => {
  view = button.dataset.view!;
  for (const other of document.querySelectorAll('[data-view]'))
    other.setAttribute('aria-pressed', String(other === button));
  draw();
});
search.addEventListener('input', draw);
category.addEventListener('change', draw);
mountLanguageUI();
void refresh();
setInterval(() => void refresh(), EVERY);
