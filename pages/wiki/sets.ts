/*
 * Builds the page about equipment sets, item grades and enhancement costs from the shared game
 * rules. Most texts put live numbers into fixed sentences, so a rule change alters the numbers but
 * not the wording around them. spans shortens lists of steps into ranges, and stoneOf and countOf
 * read the material of a step for it. The city guide makes its own steps from the city rates,
 * while the other sections use BASE_STEPS. Nothing here keeps state, and the page has no start
 * function.
 */
import { itemIcon } from '../../client/icons/item-icons.ts';
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import { craftSuccessChance } from '../../shared/crafting/craft-check.ts';
import { SETS } from '../../shared/crafting/crafting.ts';
import { WORKSHOP_WARD } from '../../shared/crafting/workshop-supplier.ts';
import { EXPANSION_RUNTIME_ENABLED } from '../../shared/districts/expansion-release.ts';
import { CASH_WARD } from '../../shared/economy/cash-shop.ts';
import { CITY_ENHANCE_RATES, cityEnhancementWard, COSMIC_CRAFT_GRADES } from '../../shared/items/cosmic-progression.ts';
import { RECIPES } from '../../shared/items/customization.ts';
import {
  ENHANCE_RATES,
  enhancementDropTable,
  enhancementRecipe,
  type EnhancementStep,
  GRADE_ROLLS,
  gradeChance,
  RARITIES,
  stoneRange,
} from '../../shared/items/item-progression.ts';
import { ITEMS } from '../../shared/items/rules.ts';
import type { Grade, GradeRoll, ItemDefinition } from '../../shared/types/item.ts';
import { BASE_STEPS, baseTable, enhancementStatsGuide, stackGuide, stones } from './enhancement.ts';
import { equipmentGradeGuide } from './equipment-grade-guide.ts';
import { cards, heading, itemLink, joined, link, number, type Page, pct, table } from './page.ts';
import { workshopText } from './sources.ts';

/** Sets, grades and the costs of enhancement. */

export const setsPage = (): Page => ({
  content: markup`
    ${heading('เซ็ตอุปกรณ์และการตีบวก', 'คราฟหินกับช่างเอก แล้วตีบวกกับช่างมุก')}
    <h2>${`เซ็ตอุปกรณ์ ${Object.keys(SETS).length} ชุด`}</h2>${cards(Object.keys(SETS).map(setCard))}
    ${EXPANSION_RUNTIME_ENABLED && cityGuide()}${equipmentGradeGuide()}${gradeTables()}
    <h2>ตีบวก +1 ถึง +${ENHANCE_RATES.length}</h2><p>${link('enhancement', '', 'ดูวิธีคำนวณสแต็กตีบวกและโอกาสครั้งถัดไป →')}</p>
    ${cards([basicStoneCard(), middleStoneCard(), wardCard()])}
    <p>${workshopText}</p>
    <p>คุยกับช่างมุกในโรงคราฟ เลือกอุปกรณ์ ดูเงิน หิน และโอกาสให้ครบ เลือกว่าจะใช้เครื่องรางไหม แล้วค่อยยืนยัน</p>
    ${enhancementStatsGuide}${stackGuide}
    <p class="note">ตารางด้านล่างเป็นโอกาสพื้นฐานก่อนโบนัสสแต็ก</p>
    ${baseTable('เป้าหมาย', 'โอกาสพื้นฐาน', 'วัสดุ', 'ค่าบริการฐาน')}${feeNote()}`,
});

/**
 * The members of a set are found by scanning all items for its id, so a new item joins the card
 * through its setId alone.
 */
function setCard(id: string): Markup {
  const { name, bonuses } = SETS[id]!;
  const members = Object.keys(ITEMS).filter((type) => ITEMS[type]!.setId === id);
  return markup`
    <article class="card"><h3>${name}</h3>
      <ul>${bonuses.map(({ pieces, label }) => markup`<li>${`${pieces} ชิ้น: ${label}`}</li>`)}</ul>
      <p>${joined(members.map(itemLink), ' / ')}</p></article>`;
}

const gradeName = (rarity: Grade): string => RARITIES[rarity].name;
/**
 * gradeChance gives a percentage already, so only the sign is added. Chances of enhancement steps
 * go through pct instead.
 */
const share = (roll: GradeRoll): string => `${gradeChance(roll)}%`;
/**
 * The grade must have a row in COSMIC_CRAFT_GRADES, as the result of find is not checked. It is
 * used for Divine and Cosmic.
 */
const chanceOf = (rarity: Grade): string => share(COSMIC_CRAFT_GRADES.find((row) => row.rarity === rarity)!);

/** Combines levels with the same value, as in "+1–5". */
function spans<Answer>(
  steps: readonly EnhancementStep[],
  answer: (step: EnhancementStep) => Answer,
): [string, Answer][] {
  // Steps must come in rising order of target, since only neighbours are merged. Counts 1, 1, 2,
  // 2, 1 for targets 1 to 5 give "+1–2", "+3–4" and "+5", so a value that returns later starts a
  // new range.
  const runs: { from: number; to: number; found: Answer }[] = [];
  for (const step of steps) {
    const [found, last] = [answer(step), runs.at(-1)];
    // Compares with ===, so an answer should be a string or number. Objects built anew for each
    // step would never merge.
    if (last?.found === found) last.to = step.target;
    else runs.push({ from: step.target, to: step.target, found });
  }
  return runs.map(({ from, to, found }) => [from === to ? `+${from}` : `+${from}–${to}`, found]);
}

/**
 * Stone and count both read the first entry of materials, so they describe the same material. A
 * recipe that lists something else before the stone would give wrong labels, and extraStones would
 * compare the wrong counts.
 */
const stoneOf = ({ materials }: EnhancementStep): string => Object.keys(materials)[0]!;
const countOf = ({ materials }: EnhancementStep): number => Object.values(materials)[0]!;

/** Extra stones for a grade compared with Common. */
const extraStones = (rarity: Grade): number => countOf(enhancementRecipe({ rarity })!) - countOf(BASE_STEPS[0]!);

/**
 * A sample item that makes the shared rules answer for city equipment. It is only passed to them
 * and is not drawn.
 */
const CITY_GEAR: ItemDefinition = { name: '', kind: 'armor', minLevel: 11, craftOnly: true };

/**
 * Explains crafting and enhancing in the second city. The steps are worked out first, then grouped
 * by stone, by stone count and by ward for the sentences, and listed singly in the last table.
 */
function cityGuide(): Markup {
  // The index stands for the current enhancement, so index 0 gives the step to +1 and the number
  // of rates sets the highest target. No rarity is passed here, and the table labels its stones as
  // those of the common grade.
  const steps = CITY_ENHANCE_RATES.map((_, enhancement) => enhancementRecipe({ enhancement }, CITY_GEAR)!);
  // Only steps paid with the advanced stone count for the sentence that gives one amount for all
  // grades.
  const advanced = steps.filter((step) => stoneOf(step) === 'advancedEnhanceStone');
  // target - 1 turns a target back into the current enhancement, which is what the ward rule
  // takes: the ward for +5 is looked up with 4.
  const wards = spans(steps, ({ target }) => cityEnhancementWard({ enhancement: target - 1 }, CITY_GEAR));
  // Cosmic's multipliers for base stats and for the enhancement fee, both quoted in the closing
  // paragraph.
  const { quality, cost } = RARITIES.Cosmic;
  return markup`
    <section class="enhancement-guide"><h2>คราฟและตีบวกเมืองบางพลัด Lv.11–20</h2>
      <p>${`ช่างภัทรที่ชั้น 3 ของเมืองใหม่ทำอุปกรณ์ให้เป็นเกรด${gradeName('Uncommon')}ขึ้นไปเสมอ ไม่มีเกรด${gradeName('Common')}เลย พระเจ้า ${chanceOf('Divine')} และ Cosmic ${chanceOf('Cosmic')} คือโอกาสของเกรดเมื่อคราฟสำเร็จแล้ว ไม่ใช่อัตราดรอปจากซอมบี้`}</p>
      ${table(
        ['เกรด', 'โอกาสคราฟ'],
        COSMIC_CRAFT_GRADES.map((row) => [gradeName(row.rarity), share(row)]),
      )}
      <p>${`ศิลาที่ชั้นเดียวกันตีบวกเฉพาะอุปกรณ์ Lv.11–20 ได้ถึง +${steps.length} ของใหม่คราฟและตีบวกได้ในเมืองนี้เท่านั้น คลังของเมืองนี้ก็แยกของ ทอง เพชร ความจุ และประวัติออกจากเมืองแรก`}</p>
      <p><span>หินตามเป้าหมาย:</span> ${joined(
        spans(steps, stoneOf).map(([targets, stone]) => markup`${targets} ${itemLink(stone)}`),
        ' · ',
      )}</p>
      <p>${`หินขั้นสูงใช้เท่ากันทุกเกรด: ${spans(advanced, countOf)
        .map(([targets, count]) => `${targets} ×${count}`)
        .join(', ')}`}</p>
      <p><span>ถ้าเลือกกันแตก:</span> ${joined(
        wards.map(([targets, ward]) => markup`${targets} ${itemLink(ward)}`),
        ' · ',
      )} <span>ใช้ครั้งละ 1 ใบทั้งสำเร็จและพลาด</span></p>
      ${table(
        ['เป้าหมาย', 'โอกาสพื้นฐาน', 'หินที่ใช้ (เกรดธรรมดา)'],
        steps.map(({ target, chance, materials }) => [`+${target}`, pct(chance), stones(materials)]),
      )}
      <p>${`Cosmic คูณค่าสถานะฐานที่รองรับ ${quality} เท่า และค่าตีบวก ${cost} เท่า หินขั้นต้นและขั้นกลางใช้เพิ่ม ${extraStones('Cosmic')} ก้อนสำหรับเป้าหมาย +1–${ENHANCE_RATES.length} ส่วนหินขั้นสูงของ ${stoneRange('advancedEnhanceStone')} ไม่เพิ่มตามเกรด หินและเครื่องรางขั้นสูงคราฟกับช่างภัทร และไม่ใช้วัสดุที่เลิกดรอปแล้ว`}</p>
    </section>`;
}

/**
 * Shows the grade odds of new equipment and then the fee of each target for each grade.
 */
function gradeTables(): Markup {
  // One list gives both the column headings and the cells of the fee table, which keeps them
  // aligned. A cell asks for the recipe at target - 1, as recipes are looked up by current
  // enhancement.
  const grades = GRADE_ROLLS.map(({ rarity }) => rarity);
  // The note quotes this roll as the share of the Common grade, so that grade has to stay first in
  // GRADE_ROLLS.
  const common = GRADE_ROLLS[0]!;
  return markup`
    <section><h2>เกรดอุปกรณ์รายชิ้น</h2>
      <p>อุปกรณ์ใหม่ทุกชิ้นสุ่มเกรดครั้งเดียวตอนคราฟสำเร็จ ซื้อ หรือได้มาใหม่ แล้วเกรดอยู่กับชิ้นนั้นตลอดไป ไม่สุ่มอีกเมื่อตีบวก ซ่อม เทรด ฝากคลัง ตาย หรือเข้าเกมใหม่ ยา อาหาร วัตถุดิบ และหินไม่สุ่มเกรด อุปกรณ์ที่มีอยู่ก่อนระบบเกรดเป็นเกรดธรรมดาครั้งเดียว โดยเก็บขั้นตีบวก สี สภาพพัง และเจ้าของไว้ครบ ตารางสุ่มใหม่ไม่มีเกรดหายาก</p>
      ${table(
        ['เกรด', 'โอกาสต่อชิ้นที่ได้', 'ค่าสถานะฐานที่รองรับ', 'ตัวคูณค่าตีบวก'],
        GRADE_ROLLS.map((row) => {
          const { name, quality, cost } = RARITIES[row.rarity];
          return [name, share(row), `×${quality}`, `×${cost}`];
        }),
      )}
      <p class="note">${`อัตราที่ขอไว้รวมกันได้ 100.01% เกรดธรรมดาจึงเป็น ${share(common)} เพื่อให้เกรดอื่นคงตามที่ขอและทั้งหมดรวมเป็น 100% การสุ่มเกรดเกิดหลังคราฟสำเร็จเท่านั้น ซึ่งเป็นการสุ่มอีกครั้งหนึ่ง เศษของค่าสถานะเป็นไปตามกติกาของเกม ส่วนช่องกระเป๋า น้ำหนัก และความเร็วเดินที่ลดลงไม่เปลี่ยนตามเกรด`}</p>
      <h3>เงินตีบวกตามเกรดรายชิ้น</h3>
      ${table(
        ['เป้าหมาย', ...grades.map(gradeName)],
        BASE_STEPS.map(({ target }) => [
          `+${target}`,
          ...grades.map((rarity) => number(enhancementRecipe({ enhancement: target - 1, rarity })!.fee)),
        ]),
      )}</section>`;
}

/** Where a fragment drops, how often, and what it is used for. */
function fragmentText(fragment: string, recipeId: string): string {
  // Tests levels 1 to 20 and keeps those whose drop table has the fragment. The text names just
  // the first and last, and takes the chance from the first, so it assumes an unbroken range with
  // one chance. If 1 to 8 match, it reads "Lv.1–8".
  const levels = Array.from({ length: 20 }, (_, i) => i + 1).filter((level) => dropOf(fragment, level));
  const recipe = RECIPES[recipeId]!;
  return `ซอมบี้ทั่วไป Lv.${levels[0]}–${levels.at(-1)} ทุกชนิดดรอป${ITEMS[fragment]!.name} ${pct(dropOf(fragment, levels[0]!)!.chance)} · ${recipe.materials[fragment]} ชิ้นคราฟหินได้ 1 ก้อนกับช่างเอก (${terms(recipeId)})`;
}

/**
 * Undefined when enemies of that level do not drop the fragment, which is what the level filter
 * above relies on.
 */
const dropOf = (fragment: string, level: number) => enhancementDropTable(level).find(({ type }) => type === fragment);

/**
 * Level, price and success chance of a recipe in one phrase, used for both fragment recipes and
 * the stone exchange. A fee of 0 reads as free instead of "0".
 */
function terms(recipeId: string): string {
  const recipe = RECIPES[recipeId]!;
  const price = recipe.fee ? `${number(recipe.fee)} ทอง` : 'ฟรี';
  return `Lv.${recipe.minLevel} · ${price} · สำเร็จ ${pct(craftSuccessChance(recipe))}`;
}

/**
 * Each extra text becomes a paragraph of its own, in the order given.
 */
const stoneCard = (fragment: string, stone: string, title: string, ...texts: string[]): Markup => markup`
  <article class="card"><p class="icons">${itemIcon(fragment)}${itemIcon(stone)}</p>
    <h3>${title}</h3>${texts.map((text) => markup`<p>${text}</p>`)}</article>`;

/**
 * 'enhanceStone' serves twice here: as the item for the icon and as the id of the recipe in
 * RECIPES that makes it.
 */
const basicStoneCard = (): Markup =>
  stoneCard(
    'enhanceFragment',
    'enhanceStone',
    `${stoneRange('enhanceStone')} · หินขั้นต้น`,
    fragmentText('enhanceFragment', 'enhanceStone'),
    'ตีบวกแต่ละครั้งใช้หินตามขั้นเป้าหมายพร้อมเงิน',
  );

/**
 * Besides crafting from fragments, this stone has a second recipe that trades basic stones for it;
 * amount and terms are read from that recipe.
 */
const middleStoneCard = (): Markup =>
  stoneCard(
    'rareEnhanceFragment',
    'rareEnhanceStone',
    `${stoneRange('rareEnhanceStone')} · หินขั้นกลาง`,
    fragmentText('rareEnhanceFragment', 'rareEnhanceStone'),
    `หรือแลกหินขั้นต้น ${RECIPES.exchangeEnhanceStone!.materials.enhanceStone} ก้อนเป็นหินขั้นกลาง 1 ก้อน (${terms('exchangeEnhanceStone')})`,
  );

/**
 * Prices and daily limits come from two separate shops, each with its own constants, so a change
 * to one leaves the other's text alone.
 */
const wardCard = (): Markup => markup`
  <article class="card"><p class="icons">${itemIcon('enhanceWard')}</p><h3>เครื่องรางคุ้มครอง</h3>
    <p>เลือกก่อนตีบวก ใช้ครั้งละ 1 ใบทั้งสำเร็จและพลาด เมื่อพลาดของไม่พัง ขั้นไม่ลด และไม่หลุดจากตัว แต่โอกาสไม่เพิ่ม และหินกับเงินยังหมดไปตามปกติ</p>
    <p>${`พ่อค้าเดอะดูกที่ศูนย์บัญชาการขายใบละ ${CASH_WARD.diamonds} เพชร วันละไม่เกิน ${CASH_WARD.dailyLimit} ใบ · ช่างนนท์ในโรงคราฟขายใบละ ${number(WORKSHOP_WARD.gold)} ทอง คนละไม่เกิน ${WORKSHOP_WARD.dailyLimit} ใบต่อวัน · สองโควตาแยกกันและเริ่มใหม่ตอนเที่ยงคืนเวลาไทย`}</p></article>`;

function feeNote(): Markup {
  // Works the factor of the fee formula back from the last step, whose target must equal the
  // number of steps. If the last of 10 steps cost 5,000, the factor would be 5,000 / 10² = 50, and
  // +3 would cost 50 × 9 = 450.
  const factor = BASE_STEPS.at(-1)!.fee / BASE_STEPS.length ** 2;
  // Lists every entry of RARITIES, whereas the tables in gradeTables have only the grades of
  // GRADE_ROLLS.
  const grades = Object.values(RARITIES).map(({ name, cost }) => markup`<span>${name}</span> ×${cost}`);
  const counts = spans(BASE_STEPS, countOf).map(([targets, count]) => `${targets}: ${count}`);
  return markup`
    <div class="note"><p>${`ค่าบริการ = ${factor} × เป้าหมาย² × ตัวคูณเกรด ปัดขึ้นเป็นทองเต็ม ตารางแสดงราคาเกรดธรรมดา`}</p>
      <p>${joined(grades, ' / ')}</p>
      <p>${`หินที่ใช้ ${counts.join(', ')} · เกรดพระเจ้าใช้เพิ่มขั้นละ ${extraStones('Divine')} ก้อน · โอกาสสำเร็จและกติกาเครื่องรางเหมือนกันทุกเกรด`}</p></div>`;
}
