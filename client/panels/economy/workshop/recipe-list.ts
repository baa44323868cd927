/*
 * Runs the recipe list of a crafting counter: filters, cards, crafting and buying. drawRecipes
 * writes the frame, connects the controls and returns a function that takes each new player state.
 * There are two ways to update: draw rebuilds the cards after a filter or paging change, while
 * refresh only rewrites counts, button states and messages in the cards already there. The
 * closures share the current player, the number of cards to show and the matched recipes. The
 * filters live in workshop-filters, so they outlast a single drawing.
 */
import { BATTERIES } from '../../../../shared/companions/vehicles.ts';
import { WORKBOOK_SET_IDS } from '../../../../shared/crafting/workbook/sets.ts';
import { amount } from '../../../language/numbers.ts';
import { ENERGY_DRINKS } from '../../../../shared/body/energy-drinks.ts';
import { TOWN } from '../../../../shared/body/town.ts';
import type { CounterProfile } from '../../../../shared/crafting/counter-profile.ts';
import {
  craftPreviewBatch,
  type CraftPreview,
  craftSuccessChance,
  isRefusal,
} from '../../../../shared/crafting/craft-check.ts';
import { EXPANSION_ALL_EQUIPMENT, EXPANSION_SETS } from '../../../../shared/districts/expansion-11-20.ts';
import { spendableGold } from '../../../../shared/economy/activity-gold.ts';
import { COSMIC_CRAFT_GRADES } from '../../../../shared/items/cosmic-progression.ts';
import { gradeChance } from '../../../../shared/items/item-progression.ts';
import { ITEMS } from '../../../../shared/items/rules.ts';
import { assign } from '../../../../shared/kit/assign.ts';
import { twoDigits } from '../../../../shared/kit/numbers.ts';
import { write } from '../../../kit/drawing/write.ts';
import { flag, type Markup, markup } from '../../../kit/drawing/markup.ts';
import { busy, hold, press } from '../../../kit/pressing/press.ts';
import { purchase, type Customer, type Perform } from '../../common/counter.ts';
import { updateCraftStatus } from './craft-status.ts';
import { loadIconsInView } from './lazy-icons.ts';
import { materialSources, recipeCard } from './recipe-card.ts';
import {
  choicesAmong,
  type Choices,
  dropStale,
  filters,
  isWanted,
  levelOf,
  offeredRecipes,
  type Offer,
} from './workshop-filters.ts';

export interface Bench {
  perform: Perform;
  /** Starts or stops automatic crafting. */
  autoCraft(recipe: string): void;
  /**
   * Left out for the workshop; other counters pass theirs, which also selects the recipes and the
   * wording.
   */
  profile?: CounterProfile;
}

/**
 * Both the first page and the step of the button that shows more.
 */
const AT_ONCE = 8;

/** Draws a counter's recipes and filters. The returned function updates them for a new state. */
export function drawRecipes(
  root: HTMLElement,
  customer: Customer,
  { perform, autoCraft, profile }: Bench,
): (customer: Customer) => void {
  const offers = offeredRecipes(profile);
  const byId = new Map(offers.map((offer) => [offer.id, offer]));
  const choices = choicesAmong(offers);
  // Has to run before frame, which reads the filters to mark the selected options and fill in the
  // search field.
  dropStale(filters, choices);
  root.innerHTML = frame(offers, customer, choices, profile).text;
  const part = (selector: string): HTMLElement => root.querySelector<HTMLElement>(selector)!;
  const cards = part('.recipes');
  // Handlers read this variable and not the customer parameter, so after an update they work with
  // the newest state.
  let player = customer;
  let shown = AT_ONCE;
  let matched: Offer[] = [];

  // A batch describes the player at the moment it is made, so each new state needs a new one.
  const previewBatch = (): CraftPreview => craftPreviewBatch(player, player);

  // The preview is asked only when the ready filter is on and the recipe has passed the other
  // filters. Filtering gives a new array, so sorting leaves offers alone, and recipes of equal
  // level keep their order from there.
  function wanted(preview: CraftPreview): Offer[] {
    const found = offers.filter((offer) => isWanted(offer, filters) && !(filters.ready && isRefusal(preview(offer))));
    return found.sort((a, b) => levelOf(a) - levelOf(b));
  }

  // The defaults serve calls after a filter change. The updater passes the preview and recipes
  // that it has already worked out, which saves doing it twice.
  function draw(preview = previewBatch(), recipes = wanted(preview)): void {
    matched = recipes;
    for (const button of root.querySelectorAll<HTMLElement>('[data-level]'))
      button.setAttribute('aria-pressed', String(button.dataset.level === filters.level));
    // Recipes past the limit aren't in the page at all, so refresh has nothing to do for them. The
    // new cards come without pictures or counts, which is why loadIconsInView and refresh must
    // follow.
    cards.innerHTML =
      markup`${matched.slice(0, shown).map((recipe) => recipeCard(recipe, player.level, profile))}`.text;
    const more = part('[data-more]');
    more.hidden = shown >= matched.length;
    // With 20 matches the text goes 8/20, 16/20 and 20/20: the limit has then reached 24, the
    // minimum caps it, and the button is hidden.
    write(more, `ดูสูตรเพิ่ม (${Math.min(shown, matched.length)}/${matched.length})`);
    loadIconsInView(cards);
    refresh(preview);
  }

  /** Writes only what a snapshot can change, so that folds, focus and scroll position stay. */
  function refresh(preview: CraftPreview): void {
    const counts = preview.counts();
    for (const card of cards.querySelectorAll<HTMLElement>('[data-recipe]')) {
      const recipe = byId.get(card.dataset.recipe!)!;
      const result = preview(recipe);
      for (const row of card.querySelectorAll<HTMLElement>('[data-material]')) {
        // The row's data-material was written from the keys of the same recipe, so needed is found
        // for each row. A material that the player has none of counts as 0.
        const [held, needed] = [counts.get(row.dataset.material!) ?? 0, recipe.materials[row.dataset.material!]!];
        row.className = held >= needed ? 'enough' : 'missing';
        write(row.querySelector('b')!, `${held}/${needed}`);
      }
      // Only marks whether the recipe could be crafted now; the button's text and status are left
      // to updateCraftStatus.
      for (const button of card.querySelectorAll('[data-craft], [data-auto-craft]'))
        button.toggleAttribute('data-eligible', !isRefusal(result));
      // One line serves both outcomes: the refusal's error, or else the success chance and how the
      // fee is split.
      write(card.querySelector('.reason')!, isRefusal(result) ? result.error : offerLine(recipe, result));
    }
    lockPurchases();
    write(part('.recipe-count'), `${matched.length} สูตร · แสดง ${cards.childElementCount} สูตร`);
    part('.no-recipes').hidden = matched.length > 0;
    tellStatus();
  }

  const tellStatus = (): void => updateCraftStatus(cards, player, player.serverTime ?? 0);

  // Also called after the sources fold is filled, since its buy buttons appear after the last
  // refresh and would otherwise ignore the player's gold.
  function lockPurchases(): void {
    for (const button of cards.querySelectorAll<HTMLButtonElement>('[data-buy]'))
      hold(button, spendableGold(player) < (ITEMS[button.dataset.buy!]?.price ?? 0));
  }

  function choose(change: Partial<typeof filters>): void {
    assign(filters, change);
    // A new filter starts again from the first page, however many cards were shown before.
    shown = AT_ONCE;
    draw();
  }

  press(root, '[data-level]', ({ dataset }) => choose({ level: dataset.level }));
  press(root, '[data-more]', () => {
    shown += AT_ONCE;
    // All cards are drawn again, not just the added ones, so open folds close.
    draw();
  });
  press(root, '[data-craft]', async (button) => {
    // The status is written again once the craft request has settled, without waiting for the next
    // player state.
    await busy(button, () => perform('craft', { recipe: button.dataset.craft }));
    tellStatus();
  });
  // autoCraft both starts and stops, so the status is rewritten at once to follow the switch.
  press(root, '[data-auto-craft]', ({ dataset }) => {
    autoCraft(dataset.autoCraft!);
    tellStatus();
  });
  press(root, '[data-buy]', async (button) => {
    const item = button.dataset.buy!;
    await purchase(button, ITEMS[item]!.price ?? 0, () => perform('buy', { item }));
    lockPurchases();
  });
  // The type joins input and select so that one helper serves all four controls. Each name must
  // exist in frame, as a missing one would throw on assignment.
  const field = (name: string) => root.querySelector<HTMLInputElement & HTMLSelectElement>(`[name="${name}"]`)!;
  field('recipe-search').oninput = ({ target }) => choose({ search: (target as HTMLInputElement).value });
  field('recipe-category').onchange = ({ target }) => choose({ category: (target as HTMLSelectElement).value });
  field('recipe-group').onchange = ({ target }) => choose({ group: (target as HTMLSelectElement).value });
  field('recipe-ready').onchange = ({ target }) => {
    // Set directly and not through choose, so ticking the box keeps the number of cards shown.
    filters.ready = (target as HTMLInputElement).checked;
    draw();
  };
  // "toggle" events don't bubble, so listen in the capture phase.
  cards.addEventListener(
    'toggle',
    ({ target }) => {
      const fold = target as HTMLDetailsElement;
      // Gives false for a closing fold and for folds other than the sources one, and the next line
      // then leaves.
      const list = fold.open && fold.matches('[data-sources]') && fold.querySelector('.sources');
      // Rows are worked out when a fold is first opened and kept when it is opened again. They
      // hold the seeker's place and level from that moment until draw replaces the card.
      if (!list || list.childElementCount) return;
      list.innerHTML = materialSources(
        byId.get(fold.closest<HTMLElement>('[data-recipe]')!.dataset.recipe!)!,
        player,
        profile,
      ).text;
      lockPurchases();
      // Runs over all cards, not just this fold, because the call disconnects the previous watcher
      // and must pick up the pictures still waiting elsewhere.
      loadIconsInView(cards);
    },
    true,
  );
  draw();

  return (now) => {
    player = now;
    const preview = previewBatch();
    // isWanted doesn't look at the player, so a new state can change the set of matches only while
    // the ready filter is on.
    if (filters.ready) {
      const recipes = wanted(preview);
      const before = new Set(matched);
      // Equal length and every recipe already present mean the same set, and the order is fixed by
      // level. Only a real change is worth a redraw, because that loses open folds and focus.
      if (recipes.length !== matched.length || !recipes.every((recipe) => before.has(recipe)))
        return draw(preview, recipes);
    }
    refresh(preview);
  };
}

function offerLine(
  recipe: Offer,
  { carriedGold, warehouseGold }: { carriedGold: number; warehouseGold: number },
): string {
  // The chance is a fraction: 0.876 becomes 88%.
  const chance = Math.round(craftSuccessChance(recipe) * 100);
  return `โอกาสสำเร็จ ${chance}% · จ่ายทองจากกระเป๋า ${amount(carriedGold)} / จากคลัง ${amount(warehouseGold)}`;
}

const FUNDING = [
  'ใช้ทองและวัสดุจากกระเป๋าและคลัง · ไม่ทำให้อุปกรณ์ผูกมัด',
  'วัสดุใช้จากกระเป๋าก่อน ส่วนที่ขาดใช้จากคลังของเมืองที่ยืนอยู่ · ตัวเลขวัสดุรวมกระเป๋าและคลังแล้ว',
  'ค่าคราฟใช้ทองติดตัวก่อน ส่วนที่เหลือหักจากคลังเมืองนี้ · คราฟต่อเนื่องหยุดเมื่อวัสดุหรือเงินหมด หรือกระเป๋าเต็ม',
];

function frame(offers: readonly Offer[], { level }: Customer, choices: Choices, profile?: CounterProfile): Markup {
  // Counts recipes at or below the player's level: at level 5, recipes of level 3, 5 and 8 give 2
  // of 3. This and the level badge are written once by drawRecipes, and refresh doesn't touch
  // them.
  const unlocked = offers.filter((offer) => levelOf(offer) <= level).length;
  const { title, summary, note } = wordsOf(profile);
  const options = (list: Choices['groups'], chosen: string): Markup[] =>
    list.map(
      ([value, label]) => markup`<option value="${value}"${flag('selected', value === chosen)}>${label}</option>`,
    );
  // The cards, the count and the button for more start empty or hidden, for draw to fill. The
  // classes, names and data attributes here are the ones that drawRecipes looks up.
  return markup`
    <div class="recipe-filters">
      <div class="level-buttons" role="group" aria-label="เลเวลสูตร">${choices.levels.map(
        (value) => markup`<button type="button" data-level="${value}">${value === 'all' ? 'ทุก Lv.' : value}</button>`,
      )}</div>
      <div class="filter-row">
        <label class="search"><span class="visually-hidden">ค้นหาสูตร</span>
          <input type="search" name="recipe-search" placeholder="ชื่อของ / วัตถุดิบ" value="${filters.search}" /></label>
        <label><span class="visually-hidden">หมวดหมู่ไอเท็ม</span>
          <select name="recipe-category">${options(choices.categories, filters.category)}</select></label>
        <label><span class="visually-hidden">ชุด / กลุ่มสูตร</span>
          <select name="recipe-group">${options(choices.groups, filters.group)}</select></label>
        <label class="check"><input type="checkbox" name="recipe-ready"${flag('checked', filters.ready)} /> เฉพาะสูตรที่วัสดุและเงินพร้อม</label>
      </div>
    </div>
    <p class="recipe-count muted" role="status"></p>
    <div class="recipes"></div>
    <p class="no-recipes" hidden>ไม่พบสูตรตามตัวกรอง ลองเลือกทุกเลเวลหรือเปลี่ยนคำค้น</p>
    <button type="button" class="button-quiet" data-more hidden></button>
    <section class="bench-head card">
      <div><small class="eyebrow">${title}</small>
        <h3>เตรียมของ แล้วออกไปต่อ</h3>
        <p class="muted">${summary}</p>
        <p class="muted">ปลดล็อก ${unlocked}/${offers.length} สูตร · Lv.${level}/${TOWN.maxLevel}</p>
        <p class="muted">${note}</p></div>
      <b class="level-badge" translate="no">${twoDigits(level)}<small>LEVEL</small></b>
    </section>
    <details class="funding"><summary>วัสดุและค่าคราฟหักจากไหน</summary>${FUNDING.map((line) => markup`<p class="muted">${line}</p>`)}</details>`;
}

/**
 * The grade must be listed in COSMIC_CRAFT_GRADES; the lookup has no fallback.
 */
const oddsOf = (grade: string): string =>
  `${gradeChance(COSMIC_CRAFT_GRADES.find(({ rarity }) => rarity === grade)!)}%`;

/**
 * Worked out once when the module loads, and used only for the number of pieces in the workshop's
 * summary. Items without a set are left out before the ids are compared.
 */
const setGear = Object.values(ITEMS).filter(({ setId }) => setId !== undefined && WORKBOOK_SET_IDS.includes(setId));

/**
 * There are three wordings: a medical profile, another profile, and the workshop without one. The
 * medical case returns first, because the shared part below would describe it as a crafting hall
 * where recipes can fail.
 */
function wordsOf(profile?: CounterProfile): { title: string; summary: string; note: string } {
  if (profile?.medical)
    return {
      title: 'โต๊ะปรุงยาเภสัชก้อง',
      summary: `ยาและชูกำลัง ${profile.recipeIds.length} สูตร · สำเร็จแน่นอน · ซื้อและคราฟชูกำลังเดินไกล/เดินอึดรวมกันไม่เกิน ${ENERGY_DRINKS.enduranceSmall!.dailyLimit} ขวดต่อชนิดต่อวัน`,
      note: 'ทุกสูตรสำเร็จ 100% · มูลค่าวัสดุอ้างอิงราคาซื้อ NPC · หาได้จากซอมบี้ โดยเฉพาะโรงพยาบาล',
    };
  return {
    title: `โรงคราฟ${profile?.keeperName ?? 'ช่างเอก'}`,
    summary: profile
      ? `${EXPANSION_SETS.length} เซ็ต · อุปกรณ์ใหม่ ${EXPANSION_ALL_EQUIPMENT.length} ชิ้น · Cosmic ${oddsOf('Cosmic')} · พระเจ้า ${oddsOf('Divine')} · ไม่ออกธรรมดา`
      : `${WORKBOOK_SET_IDS.length} เซ็ต · ${setGear.length} ชิ้น + อาวุธ อุปกรณ์เสริม และแบตเตอรี่ ${Object.keys(BATTERIES).length} เกรด`,
    note: 'สูตรกุญแจผนึกคุ้งซากุระ สูตรแลกหินและแบตเตอรี่สำเร็จแน่นอน · สูตรอื่นมีโอกาสล้มเหลว',
  };
}
