/*
 * Draws recipe cards and the recipe page with its craft calculator. recipePage returns markup with
 * an empty totals box, and its start function, which needs that markup to be in root already,
 * fills the box and refills it on every input event. The typed text passes through craftCount to
 * craftTotals, which multiplies the recipe and asks whereToFind for one source per material. The
 * number field holds the only changing state.
 */
import { itemIcon } from '../../client/icons/item-icons.ts';
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import { cityEquipmentStats } from '../../client/panels/economy/workshop/equipment-sheets.ts';
import { craftSuccessChance } from '../../shared/crafting/craft-check.ts';
import { encounterById, recipeList, type WikiRecipe } from '../../shared/encyclopedia/wiki.ts';
import { isCityEquipment } from '../../shared/items/cosmic-progression.ts';
import { itemText } from '../../shared/items/item-text.ts';
import { getItem } from './items.ts';
import {
  heading,
  itemLink,
  itemName,
  joined,
  link,
  mapLink,
  number,
  type Page,
  pct,
  stats,
  table,
  tag,
  tags,
} from './page.ts';
import { bestDrop, craftLocation, normalSources, placeOf, recipeLink, sourceText } from './sources.ts';

/**
 * Upper limit shared by the label, the field's max and the clamp in craftCount. Typing 2.7 gives
 * 2, 5000 gives 999 and -3 gives 1. Text that is not a number, or 0, falls back to 1.
 */
const MOST = 999;

export const recipeCard = (recipe: WikiRecipe): Markup => markup`
  <article class="card">
    <div class="item-title">${itemIcon(recipe.output)}<h3>${recipeLink(recipe)}</h3></div>
    ${tags(tag(`Lv.${recipe.minLevel}`), tag(`${recipe.fee} เงินเกม`, 'gold'), tag(`ได้ ${recipe.outputCount} ชิ้น`))}
    <p>${joined(
      Object.entries(recipe.materials).map(([id, count]) => markup`${itemLink(id)} ×${count}`),
      ' + ',
    )}</p>
    ${link('recipe', recipe.id, 'ดูสูตรและคำนวณจำนวน →')}</article>`;

/**
 * Returns undefined for an unknown id, so the caller has to handle a missing page. The fee and
 * output tags are for one craft, the chance is rounded to a whole percent, and duration is in
 * milliseconds.
 */
export function recipePage(id: string): Page | undefined {
  const recipe = recipeList.find((row) => row.id === id);
  if (!recipe) return undefined;
  const { name, output, outputCount, fee, minLevel, duration } = recipe;
  return {
    content: markup`
      ${heading(name, '', 'recipes', 'สูตรคราฟ')}
      <section class="item-hero">${itemIcon(output)}
        <div>${tags(
          tag(`Lv.${minLevel}`),
          tag(`ได้ ${outputCount} ชิ้น / ครั้ง`),
          tag(`${number(fee)} เงินเกม / ครั้ง`, 'gold'),
          tag(`สำเร็จ\u00a0${Math.round(craftSuccessChance(recipe) * 100)}%`),
        )}
          ${!isCityEquipment(getItem(output)) && markup`<p>${itemText(output)}</p>`}${itemLink(output)}</div></section>
      <p class="note"><b>คราฟที่ไหน</b><br />${craftLocation(recipe)}<br />${`เวลารอพื้นฐาน ${duration / 1000} วินาที / ครั้ง`}</p>
      ${cityEquipmentStats(output)}
      <label class="field craft-count">${`จำนวนครั้งที่ต้องการคราฟ (1–${MOST})`}
        <input type="number" id="craft-count" min="1" max="${MOST}" step="1" value="1" inputmode="numeric" /></label>
      <div id="craft-totals"></div>
      <p class="muted">จำนวนคูณตามสูตร ไม่รวมวัตถุดิบที่คุณมีอยู่ ช่างใช้วัสดุและทองจากสัมภาระก่อน แล้วจึงใช้จากคลังของเมืองที่เขาอยู่ ถอดของที่สวมอยู่ก่อนนำมาใช้ และมีช่อง / น้ำหนักว่างพอรับผลลัพธ์</p>
      <p class="muted">เลเวลที่ระบุคือเลเวลต่อสู้ของตัวละคร สูตรที่โอกาสสำเร็จไม่ถึง 100% พลาดได้ และพลาดแล้วเสียวัตถุดิบ บัฟอุปกรณ์อาจลดเวลารอหรือให้เศษวัสดุคืน</p>`,
    start(root) {
      const field = root.querySelector<HTMLInputElement>('#craft-count')!;
      const update = (): void => {
        // The totals are replaced as a whole, while the field keeps what was typed: with 5000 in
        // it, the totals are those for 999. Only the number from craftCount goes into the HTML,
        // not the typed text.
        root.querySelector('#craft-totals')!.innerHTML = craftTotals(recipe, craftCount(field.value)).text;
      };
      field.addEventListener('input', update);
      // Fills the box for the initial value 1, as no input event fires when the page opens.
      update();
    },
  };
}

/** A valid number of items to craft, from the typed text. */
export const craftCount = (typed: string): number => Math.min(MOST, Math.max(1, Math.floor(Number(typed) || 1)));

/**
 * Everything but the level scales with the number of crafts. For 3 crafts of a recipe with output
 * 2, fee 50 and 4 of a material, it shows 6 pieces, 150 money and ×12.
 */
export const craftTotals = ({ outputCount, fee, minLevel, materials }: WikiRecipe, times: number): Markup => markup`
  ${stats([
    [times, 'ครั้ง'],
    [times * outputCount, 'ผลลัพธ์ทั้งหมด (ชิ้น)'],
    [number(times * fee), 'เงินเกมรวม'],
    [minLevel, 'เลเวลที่ต้องมี'],
  ])}
  <h2>วัตถุดิบที่ต้องใช้</h2>
  ${table(
    ['วัตถุดิบ', 'จำนวนรวม', 'หาได้จาก'],
    Object.entries(materials).map(([id, count]) => [itemName(id), `×${number(count * times)}`, whereToFind(id)]),
  )}`;

/** The best source of a material: workbenches and shops before enemies, gifts last. */
function whereToFind(id: string): Markup {
  // Each material of a recipe must be a known item, since the lookup is not checked here.
  const { sources } = getItem(id)!;
  const others = sources.filter(normalSources);
  const drop = bestDrop(sources);
  // A craft or shop source wins even if there is a drop. Any other kind is used only when nothing
  // drops the item: a gift and a drop lead to the drop, a gift alone to the gift.
  const other = others.find(({ kind }) => kind === 'craft' || kind === 'shop') ?? (drop ? undefined : others[0]);
  if (other) return markup`${sourceText(other)}<br />${placeOf(other)}`;
  // Reached when the item has no source at all; the plain link keeps the table cell from being
  // empty.
  if (!drop) return itemLink(id);
  const { name, level } = encounterById[drop.encounter]!;
  return markup`${link('encounter', drop.encounter, name)} Lv.${level}<br />${mapLink(drop.mapId)} · ${pct(drop.chance)}`;
}
