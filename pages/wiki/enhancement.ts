/*
 * Explains enhancement with figures taken from the game's own tables and functions, so that they
 * follow a change of the rules. Both guides are built once, when the module loads, and
 * `enhancementPage` joins them with the table of base chances and costs. The sentences around the
 * figures are fixed text and have to be checked when the rules change.
 */
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import { CITY_ENHANCE_RATES } from '../../shared/items/cosmic-progression.ts';
import {
  ENHANCE_FAILURE_BONUSES,
  ENHANCE_RATES,
  ENHANCE_STACK_LIMIT,
  ENHANCEMENT_SHARE,
  enhancementRecipe,
  type EnhancementStep,
  itemDefinition,
  stoneRange,
} from '../../shared/items/item-progression.ts';
import { heading, itemLink, link, number, type Page, pct, stats, table } from './page.ts';

/** Enhancement: bonuses, chances and costs. */

type Stat = 'damage' | 'defense';

/** A stat after enhancement, calculated as in the game. */
function enhanced(stat: Stat, value: number, enhancement: number): number {
  // A catalogue of one made-up item that has just this stat, so `itemDefinition` does the
  // calculation and the rounding. The stat is known to be there, hence the `!`.
  const catalogue = { example: { name: '', kind: 'armor', [stat]: value } } as const;
  return itemDefinition({ type: 'example', enhancement }, catalogue)![stat]!;
}

/**
 * The gain of a stat of 1 at +1. A share of 1 is so small that the minimum applies, which makes
 * the gain the minimum itself; this holds while the share of 1 is below it.
 */
const LEAST = enhanced('damage', 1, 1) - 1;

/**
 * With a gain of 1 a level, a value of 10 would give 11, 15 and 20.
 */
const examples = (stat: Stat, value: number): string =>
  [1, 5, 10].map((level) => `+${level} ได้ ${enhanced(stat, value, level)}`).join(', ');

/**
 * Evaluated on loading, so `LEAST` and `examples` must be declared above it. The text says that
 * the share of 10 falls below the minimum while that of 40 is used as it is; other values of
 * `ENHANCEMENT_SHARE` may need other examples.
 */
export const enhancementStatsGuide = markup`
  <section class="enhancement-guide"><p class="eyebrow">01 · เมื่อตีบวกสำเร็จ</p>
    ${stats([
      [pct(ENHANCEMENT_SHARE), 'ของค่าตอน +0 ต่อขั้น'],
      [`+${LEAST}`, 'แต้มขั้นต่ำ · โจมตี / ป้องกัน'],
    ])}
    <h3>ตีบวกแล้วโจมตี / ป้องกันเพิ่มเท่าไร?</h3>
    <p>สำเร็จหนึ่งครั้งขึ้นหนึ่งขั้น เช่น +0 เป็น +1 หรือ +5 เป็น +6 <b>${`โจมตีและป้องกันที่มากกว่า 0 เพิ่มขั้นละ ${pct(ENHANCEMENT_SHARE)} ของค่าตอน +0 หลังคิดเกรดแล้ว และไม่น้อยกว่าขั้นละ ${LEAST} แต้ม`}</b></p>
    <p>ทุกขั้นคิดจากค่าตอน +0 ไม่ทบต้น และแต่ละค่าคิดแยกกัน</p>
    <ul><li><b>โจมตี 10 ตอน +0</b> ${`${pct(ENHANCEMENT_SHARE)} คือ ${10 * ENHANCEMENT_SHARE} จึงใช้ขั้นต่ำ ${LEAST} แต้ม: ${examples('damage', 10)}`}</li>
      <li><b>ป้องกัน 40 ตอน +0</b> ${`${pct(ENHANCEMENT_SHARE)} คือ ${40 * ENHANCEMENT_SHARE} แต้ม: ${examples('defense', 40)}`}</li></ul>
    <p class="note">ขั้นต่ำใช้กับโจมตีและป้องกันที่มากกว่า 0 เท่านั้น ของที่ไม่มีค่านั้นอยู่แล้วจะไม่ได้ค่าใหม่ขึ้นมา สองค่านี้เก็บทศนิยมสองตำแหน่ง ส่วนค่าอื่นที่ตีบวกได้มีกติกาของตัวเอง</p>
  </section>`;

/** The chance of success with the largest bonus from failures. */
function withFullStack(target: number): string {
  // The tables start with +1 at index 0, so +16 is at index 15. A target must be within both
  // tables.
  const chance = CITY_ENHANCE_RATES[target - 1]!;
  // For example, a base of 5% and 10 stacks of 1 point each make 15%.
  const full = chance + ENHANCE_STACK_LIMIT * ENHANCE_FAILURE_BONUSES[target - 1]!;
  return `+${target} พื้นฐาน ${pct(chance)} ครบ ${ENHANCE_STACK_LIMIT} สแต็กเป็น ${pct(full)}`;
}

export const stackGuide = markup`
  <section id="enhancement-stack" class="enhancement-guide"><h2>สแต็กตีบวก +1–${ENHANCE_FAILURE_BONUSES.length}</h2>
    <p>${`พลาดเพิ่ม 1 สแต็กบนอุปกรณ์ชิ้นนั้น สูงสุด ${ENHANCE_STACK_LIMIT} สแต็ก · สำเร็จรีเซ็ตเป็น 0 · โอกาส = พื้นฐาน + สแต็ก × โบนัสตามเป้าหมาย สูงสุด 100% · ฝากคลัง เทรด และซ่อมยังเก็บสแต็กไว้ · สแต็กเดิมเกิน ${ENHANCE_STACK_LIMIT} คิดโบนัสสูงสุดที่ ${ENHANCE_STACK_LIMIT} · เครื่องรางป้องกันของพัง ไม่เพิ่มโอกาสสำเร็จ`}</p>
    ${table(
      ['เป้าหมาย', 'เพิ่มต่อสแต็ก (จุดเปอร์เซ็นต์)'],
      ENHANCE_FAILURE_BONUSES.map((bonus, i) => [`+${i + 1}`, pct(bonus)]),
    )}
    <p>${`${stoneRange('advancedEnhanceStone')} เฉพาะอุปกรณ์ Lv.11–20 · ${withFullStack(16)} · ${withFullStack(20)}`}</p></section>`;

/**
 * A line break goes before each material but the first, so two materials take two lines.
 */
export const stones = (materials: EnhancementStep['materials']): Markup =>
  markup`${Object.entries(materials).map(([id, count], i) => markup`${i > 0 && markup`<br />`}${itemLink(id)} ×${count}`)}`;

/** The ten enhancement levels of ordinary equipment. */
export const BASE_STEPS: readonly EnhancementStep[] = Array.from({ length: 10 }, (_, enhancement) =>
  enhancementRecipe({ enhancement })!,
);

/** A table of the costs for a Common item, with the page's own headings. */
export const baseTable = (...heads: string[]): Markup =>
  table(
    heads,
    BASE_STEPS.map(({ target, chance, materials, fee }) => [`+${target}`, pct(chance), stones(materials), number(fee)]),
  );

/**
 * The heading counts `ENHANCE_RATES`, while the rows come from `BASE_STEPS`, which has ten, so the
 * two lengths must stay equal.
 */
export const enhancementPage = (): Page => ({
  content: markup`
    ${heading('ตีบวก: ค่าสถานะ ของพัง และโอกาสสำเร็จ', 'อ่านทีละเรื่อง: สำเร็จได้อะไร · พลาดเสียอะไร · สแต็กช่วยอย่างไร')}
    ${enhancementStatsGuide}${stackGuide}
    <h2>โอกาสพื้นฐาน +1 ถึง +${ENHANCE_RATES.length}</h2>
    ${baseTable('เป้าหมาย', 'โอกาสพื้นฐาน', 'หินที่ใช้', 'ค่าบริการเกรดธรรมดา')}
    <p>ตีบวกกับช่างมุกในโรงคราฟ ค่าบริการและจำนวนหินขึ้นกับขั้นและเกรดของชิ้นนั้น เครื่องรางกันไม่ให้ของพังตอนพลาด แต่ครั้งนั้นยังเสียเงิน หิน และเครื่องรางเหมือนเดิม ${link('sets', '', 'ดูเซ็ตอุปกรณ์และค่าใช้จ่ายตามเกรด →')}</p>`,
});
