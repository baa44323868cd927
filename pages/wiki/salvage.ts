/*
 * Builds the salvage guide, with a card of odds for each item type that can be salvaged.
 * salvagePage makes the list of types once, draws one card per type and hands the same list to the
 * filter in start. Cards and types are matched by position alone, so both must keep the same order
 * and length. Rates, limits and pools come from the shared salvage rules, so the tables follow
 * changes there. Typing or choosing a slot only hides or shows cards that already exist.
 */
import { itemIcon } from '../../client/icons/item-icons.ts';
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import { matchesLocalizedText } from '../../client/language/i18n.ts';
import {
  SALVAGE_GRADE_CHANCE,
  SALVAGE_LIMIT,
  salvageEligible,
  type SalvagePool,
  salvageTable,
} from '../../shared/crafting/salvage.ts';
import { recipeList } from '../../shared/encyclopedia/wiki/recipes.ts';
import { SLOT_NAMES } from '../../shared/items/customization.ts';
import { RARITIES, rarityOf } from '../../shared/items/item-progression.ts';
import { ITEMS } from '../../shared/items/rules.ts';
import { own } from '../../shared/kit/own.ts';
import { OBJECTS } from '../../shared/world/world.ts';
import { heading, itemLink, joined, link, mapLink, type Page, spot, table } from './page.ts';

/** What equipment gives when it is salvaged. */

const nobody = { inventory: [], equipment: {} };

/** Item types that can be salvaged. */
const salvageable = (): string[] =>
  Object.keys(ITEMS).filter((type) => salvageEligible(nobody, { id: 'wiki', type, quantity: 1 }));

/**
 * Gathers the data before drawing: the eligible types, tested as single pieces owned by a player
 * with nothing worn, and the mechanic, whose map and position appear in the text. The object
 * 'salvage-mechanic' must exist in OBJECTS. The chances in SALVAGE_GRADE_CHANCE are already
 * percentages, so they only get a % sign and must not go through pct.
 */
export function salvagePage(): Page {
  const types = salvageable();
  const phim = OBJECTS.find(({ id }) => id === 'salvage-mechanic')!;
  return {
    content: markup`
      ${heading('ย่อยอุปกรณ์กับช่างพิม', 'วิธีย่อย ผลลัพธ์ และโอกาสได้วัสดุแต่ละชิ้น')}
      <section class="card salvage-hero">
        <div><p class="eyebrow" translate="no">WORKSHOP / SALVAGE</p><h2>ของเก่า กลับมาเป็นวัสดุ</h2>
          <p><span>คุยกับช่างพิมที่</span> ${mapLink(phim.mapId)} <span>แล้วเลือกอุปกรณ์จากกระเป๋า ของที่ย่อยหายไปถาวร และคืนวัสดุจากสูตรของมันหรือวัสดุพื้นฐานแทน</span></p>
          <small class="muted">${`ช่างพิมอยู่พิกัด ${spot(phim)} ในร้านช่าง · ย่อยได้ครั้งละ 1–${SALVAGE_LIMIT} ชิ้น · ไม่เสียทอง`}</small></div>
        <img src="/assets/salvage-mechanic-v1/source.png" width="192" height="192" alt="ช่างพิมกับเครื่องย่อยอุปกรณ์ในเกม" />
        <img src="/assets/workshop-renovation-v1/salvage-station.png" width="192" height="192" alt="โต๊ะเครื่องย่อยอุปกรณ์ในร้านช่าง" /></section>

      <h2>วิธีย่อย</h2>
      <ol class="steps">
        <li><b>เตรียมอุปกรณ์</b> <span>ใส่ไว้ในกระเป๋าและถอดชิ้นที่สวมอยู่ก่อน ของผูกมัด ของภารกิจ และอุปกรณ์ที่ผู้ดูแลแจกย่อยไม่ได้</span></li>
        <li><b>คุยกับช่างพิม</b> <span>${`เข้าโรงคราฟในเมืองประเวศ เปิดรายการย่อย แล้วติ๊กเลือก 1–${SALVAGE_LIMIT} ชิ้น`}</span></li>
        <li><b>ตรวจและยืนยัน</b> <span>หน้ายืนยันบอกว่าจะเสียอะไรบ้าง ยืนยันแล้วเกมดูช่องและน้ำหนักกระเป๋าก่อนย่อย จากนั้นแจ้งวัสดุที่ได้จริง</span></li></ol>

      <h2>อ่านเรทอย่างไร</h2>
      <div class="grid">
        <article class="card"><b class="mark">1</b><h3>วัสดุพื้นฐาน</h3>
          <p>ของหนึ่งชิ้นคืนวัสดุหนึ่งชิ้นแน่นอน สุ่มจากวัตถุดิบเกรดธรรมดาและไม่ธรรมดาในสูตรของมัน ตัวเลขในรายการคือโอกาสของแต่ละวัสดุ ยิ่งสูตรใช้มากก็ยิ่งออกง่าย</p></article>
        <article class="card"><b class="mark">2</b><h3>โบนัส Rare / Epic</h3>
          <p>ได้เพิ่มอีกไม่เกินหนึ่งชิ้น เฉพาะเมื่อสูตรมีวัสดุเกรดนั้น เกมสุ่ม Epic ก่อนแล้วจึง Rare ตัวเลขของ Rare เป็นโอกาสจริงต่อการย่อยหนึ่งครั้ง ไม่ใช่โอกาสหลังพลาด Epic</p></article></div>
      ${table(
        ['ระดับของชนิดอุปกรณ์ในข้อมูลเกม', 'Rare เมื่อสูตรมีวัสดุ Rare', 'Epic เมื่อสูตรมีวัสดุ Epic'],
        Object.entries(SALVAGE_GRADE_CHANCE).map(([grade, [rare, epic]]) => [
          own(RARITIES, grade)?.name ?? grade,
          `${rare}%`,
          `${epic}%`,
        ]),
      )}
      <p class="note"><span>เรทขึ้นกับระดับของ</span> <b>ชนิดอุปกรณ์</b> <span>ในข้อมูลเกม ไม่ใช่เกรดที่ชิ้นของคุณสุ่มได้ และมีผลเมื่อสูตรมีวัสดุ Rare หรือ Epic เท่านั้น ของที่ไม่มีสูตรหรือสูตรไม่มีวัสดุพื้นฐานจะคืนวัสดุพื้นฐานแทนโดยไม่มีโบนัส การย่อยไม่เคยรับประกันว่าจะได้วัสดุครบทุกอย่างในสูตร</span></p>

      <h2>เรทของอุปกรณ์แต่ละชิ้น</h2>
      <p class="muted">ค้นชื่อหรือกรองตามช่องเพื่อดูวัสดุที่อาจได้ ตัวเลขทุกตัวคือโอกาสต่อการย่อยหนึ่งชิ้น</p>
      <div class="filters">
        <label class="field">ค้นหาอุปกรณ์
          <input type="search" id="salvage-filter-text" placeholder="เช่น เสื้อ เกราะ อาวุธ" autocomplete="off" /></label>
        <label class="field">ช่องอุปกรณ์
          <select id="salvage-filter-slot"><option value="">ทุกช่อง</option>${Object.entries(SLOT_NAMES).map(
            ([slot, name]) => markup`<option value="${slot}">${name}</option>`,
          )}</select></label></div>
      <p id="salvage-results-count" class="muted" role="status"></p>
      <div class="grid filtered">${types.map(salvageCard)}</div>
      <p id="salvage-no-results" class="empty" hidden>ไม่พบอุปกรณ์ ลองเปลี่ยนคำค้นหรือช่องอุปกรณ์</p>`,
    start(root) {
      const update = (): void => updateSalvageFilter(root, types);
      // One listener on the container serves both the search box and the slot list, because input
      // events bubble up from either.
      root.querySelector('.filters')!.addEventListener('input', update);
      // Writes the first count; its paragraph is empty in the markup.
      update();
    },
  };
}

/**
 * Draws one type. The guaranteed piece comes from the base pool, and the two bonus lines from
 * their own pools and chances.
 */
function salvageCard(type: string): Markup {
  const definition = ITEMS[type]!;
  // The table is taken as present because the types passed in have gone through salvageEligible. A
  // type from elsewhere would need a check first.
  const { base, rare, epic, rareChance, epicChance } = salvageTable({ type })!;
  // Takes the first recipe that makes this type; if there are several, the later ones are not
  // linked. Without a recipe, the card says so in place of the link.
  const recipe = recipeList.find(({ output }) => output === type);
  return markup`
    <article class="card salvage-card">
      <div class="item-title">${itemIcon(type)}<h3>${itemLink(type)}</h3></div>
      <small class="muted">${`${own(SLOT_NAMES, definition.kind)} · ${RARITIES[rarityOf(definition)].name} ·`}
        ${recipe ? link('recipe', recipe.id, 'ดูสูตรคราฟ') : 'ไม่มีสูตรคราฟ'}</small>
      <p>ได้แน่ 1 ชิ้นจาก</p><ul class="shares">${salvageMaterials(base)}</ul>
      <p>โบนัส Rare: ${salvageBonus(rare, rareChance)}</p>
      <p>โบนัส Epic: ${salvageBonus(epic, epicChance)}</p></article>`;
}

/** Each material with its probability. */
export function salvageMaterials(pool: SalvagePool): Markup {
  // Weights are relative, so each one is divided by their sum. Multiplying by 10,000, rounding and
  // dividing by 100 keeps two decimals: weights 3 and 1 give 75% and 25%, weights 1 and 2 give
  // 33.33% and 66.67%. An empty pool draws no rows, so nothing is divided by zero.
  const total = pool.reduce((sum, [, weight]) => sum + weight, 0);
  return markup`${pool.map(
    ([type, weight]) =>
      markup`<li>${itemIcon(type, 'item-image-small')} ${itemLink(type)} <b>${Math.round((weight / total) * 10_000) / 100}%</b></li>`,
  )}`;
}

/**
 * The chance is for getting a bonus of this grade, not for each material listed after it. An empty
 * pool shows that the recipe has none, whatever the chance is.
 */
const salvageBonus = (pool: SalvagePool, chance: number): Markup =>
  pool.length
    ? markup`<b>${chance}%</b> · ${joined(
        pool.map(([type]) => itemLink(type)),
        ' / ',
      )}`
    : markup`<span>ไม่มีในสูตร</span>`;

/** Filters by hiding cards instead of drawing them again. */
function updateSalvageFilter(root: HTMLElement, types: readonly string[]): void {
  // Reads the search box and also the slot list; the input type fits both, as only value is used.
  const valueOf = (id: string): string => root.querySelector<HTMLInputElement>(`#${id}`)!.value;
  const query = valueOf('salvage-filter-text');
  const slot = valueOf('salvage-filter-slot');
  let visible = 0;
  // The position of a card picks its type. Sorting, adding or removing cards without doing the
  // same to types would filter the wrong ones.
  root.querySelectorAll<HTMLElement>('.salvage-card').forEach((card, i) => {
    const type = types[i]!;
    const { name, kind } = ITEMS[type]!;
    // A card stays visible when both tests pass. With no slot chosen the slot test passes for
    // every card; otherwise the item's kind must equal the chosen key of SLOT_NAMES. The text is
    // compared with both the name and the type id.
    card.hidden = !((!slot || slot === kind) && matchesLocalizedText(query, name, type));
    if (!card.hidden) visible++;
  });
  // The total is the number of types, so it stays the same while the filter changes.
  root.querySelector('#salvage-results-count')!.textContent = `แสดง ${visible} / ${types.length} ชิ้น`;
  root.querySelector<HTMLElement>('#salvage-no-results')!.hidden = visible > 0;
}
