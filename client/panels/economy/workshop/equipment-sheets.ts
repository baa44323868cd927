/*
 * Builds the stat sheets that show what a crafted piece can become at each grade. `dojoCraftStats`
 * picks the sheet for a recipe: city equipment gets a table of all levels for every grade,
 * 'sakura' pieces get one line per grade at +0, and other items get nothing. Both kinds of sheet
 * take their numbers from `graded`, which asks the shared item rules for the stats of an imagined
 * piece. City sheets are kept by type after the first drawing.
 */
import { itemName } from '../../../../shared/items/item-name.ts';
import { effectText, SETS } from '../../../../shared/crafting/crafting.ts';
import type { SetBonus } from '../../../../shared/crafting/crafting.ts';
import {
  CITY_ENHANCE_RATES,
  COSMIC_CRAFT_GRADES,
  isCityEquipment,
} from '../../../../shared/items/cosmic-progression.ts';
import { gradeChance, itemDefinition, RARITIES } from '../../../../shared/items/item-progression.ts';
import { ITEMS } from '../../../../shared/items/rules.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { CraftRecipe, Grade, GradeRoll, ItemDefinition } from '../../../../shared/types/item.ts';
import { type Markup, markup, NOTHING } from '../../../kit/drawing/markup.ts';

/** Tables of an item's stats for each grade that crafting can give. */

const TOP_LEVEL = CITY_ENHANCE_RATES.length;

/**
 * Takes a share and keeps at most two decimals: 0.125 becomes 12.5.
 */
const percent = (share: number): number => Math.round(share * 10_000) / 100;

/**
 * Damage gets its own part in front, so the copy given to `effectText` has it set to 0. Parts that
 * are zero or empty are dropped before joining, which avoids stray dots. `craftingXpPercent` is a
 * share despite its name: 0.05 reads as +5%.
 */
export function cityStatText(definition: ItemDefinition): string {
  const { damage, craftingXpPercent } = definition;
  return [
    damage && `โจมตี +${damage}`,
    effectText({ ...definition, damage: 0 }),
    craftingXpPercent && `EXP คราฟ +${percent(craftingXpPercent)}%`,
  ]
    .filter(Boolean)
    .join(' · ');
}

/**
 * The type must exist in `ITEMS`; both sheets are reached only after their definition was found
 * there.
 */
const graded = (type: string, rarity: Grade, enhancement = 0): ItemDefinition =>
  itemDefinition({ type, rarity, enhancement }, ITEMS)!;

const gradeName = (rarity: Grade): Markup =>
  markup`<strong style="color: ${RARITIES[rarity].color}">${RARITIES[rarity].name}</strong>`;

/** Range and speed of a weapon without the player's bonuses. */
const rhythm = ({ attackRange, attackCooldown = 0 }: ItemDefinition): string =>
  `ระยะ ${attackRange} ช่อง · รอบโจมตี ${attackCooldown / 1000} วินาที ก่อนโบนัสลดคูลดาวน์`;

/**
 * Gives an empty text for a weapon with neither ammunition nor magazine, so it can simply follow
 * the rhythm. A reload of 1500 ms reads as 1.5 seconds.
 */
function loading({ ammoType, magazine, reloadMs = 0 }: ItemDefinition): string {
  const ammunition = ammoType ? ` · กระสุน ${itemName(ammoType)}` : '';
  return ammunition + (magazine ? ` · แมกกาซีน ${magazine} นัด · รีโหลด ${reloadMs / 1000} วินาที` : '');
}

const bonusLine = ({ pieces, label }: SetBonus): Markup => markup`<li>${pieces} ชิ้น · ${label}</li>`;

/**
 * Keyed by type alone. That works because a sheet depends on nothing but the type and fixed
 * tables; anything about the player would be frozen at its first drawing.
 */
const sheets = new Map<string, Markup>();

/** The stats of equipment from the outer districts: about a hundred lines, so the result is cached. */
export function cityEquipmentStats(type: string): Markup {
  const definition = own(ITEMS, type);
  // Unknown types and other equipment leave here, before anything is stored.
  if (!definition || !isCityEquipment(definition)) return NOTHING;
  let sheet = sheets.get(type);
  if (!sheet) sheets.set(type, (sheet = citySheet(type, definition)));
  return sheet;
}

/**
 * A piece whose set isn't in `SETS` gets a sheet without the section on set bonuses.
 */
function citySheet(type: string, definition: ItemDefinition): Markup {
  const set = own(SETS, definition.setId);
  const odds = COSMIC_CRAFT_GRADES.map((roll) => `${RARITIES[roll.rarity].name} ${gradeChance(roll)}%`);
  return markup`
    <section class="stat-sheet" aria-label="สเตตัสอุปกรณ์ใหม่">
      <p><strong>สเตตัสเมื่อสวมใส่ · ไม่ธรรมดา +0</strong><br />${cityStatText(graded(type, 'Uncommon'))}</p>
      ${definition.kind === 'weapon' && markup`<p>${rhythm(definition)}${loading(definition)}</p>`}
      <details><summary>ดูสเตตัสทุกเกรดและตีบวก +0–${TOP_LEVEL}</summary>
        <p class="muted">ค่ารายชิ้นจากสูตรเกม ไม่รวมบัฟ ตัวละคร หรือโบนัสเซ็ต · เมื่อเปลี่ยนของจะหักค่าของเดิมก่อน</p>
        <p>${odds.join(' · ')} ต่อชิ้นที่คราฟสำเร็จ</p>
        ${COSMIC_CRAFT_GRADES.map(({ rarity }) => levelTable(type, rarity))}
      </details>
      ${
        set &&
        markup`<details><summary>โบนัสเซ็ต ${set.name}</summary>
          <ul>${set.bonuses.map(bonusLine)}</ul>
          <p class="muted">โบนัสสะสมตามจำนวนที่สวม แยกจากค่ารายชิ้น และไม่เพิ่มตามเกรดหรือตีบวก</p></details>`
      }
    </section>`;
}

/**
 * One row more than the highest level, because +0 is a row too: a top level of 10 would give 11
 * rows.
 */
const levelTable = (type: string, rarity: Grade): Markup => markup`
  <details><summary>${gradeName(rarity)} · +0–${TOP_LEVEL}</summary>
    <table><thead><tr><th>ตีบวก</th><th>ค่าสเตตัสรายชิ้น</th></tr></thead>
      <tbody>${Array.from(
        { length: TOP_LEVEL + 1 },
        (_, level) => markup`<tr><th>+${level}</th><td>${cityStatText(graded(type, rarity, level))}</td></tr>`,
      )}</tbody></table>
  </details>`;

/** The stats on a recipe's card; only equipment of the outer districts and the dungeon has them. */
export function dojoCraftStats({ output, gradeRolls }: CraftRecipe): Markup {
  // City equipment is tested first and needs no grade rolls from the recipe. The dungeon's sheet
  // does need them, since they decide which grades it lists.
  const definition = own(ITEMS, output);
  if (isCityEquipment(definition)) return cityEquipmentStats(output);
  return definition?.setId === 'sakura' && gradeRolls ? dojoSheet(output, definition, gradeRolls) : NOTHING;
}

function dojoSheet(type: string, definition: ItemDefinition, rolls: readonly GradeRoll[]): Markup {
  // The stats are worked out once per grade, as the first row appears both in the heading and in
  // the list. `rolls` needs at least one entry, because the heading reads that row without a
  // check.
  const rows = rolls.map(({ rarity }) => ({ rarity, stats: effectText(graded(type, rarity)) }));
  const [first] = rows;
  return markup`
    <section class="stat-sheet" aria-label="สเตตัสของคราฟโดโจ">
      <p><strong>สเตตัสเมื่อสวมใส่ · ${RARITIES[first!.rarity].name} +0</strong><br />${first!.stats}</p>
      ${definition.kind === 'weapon' && markup`<p>${rhythm(definition)}</p>`}
      <details><summary>ดูสเตตัสทุกเกรดและโบนัสเซ็ต</summary>
        <p class="muted">ค่าของชิ้นนี้ที่ +0 · ผลสุ่มเกรดกำหนดค่าสเตตัสจริง · เปลี่ยนของที่สวมอยู่จะหักค่าของเดิมก่อน</p>
        ${rows.map(({ rarity, stats }) => markup`<p>${gradeName(rarity)}<br />${stats}</p>`)}
        <strong>โบนัสเมื่อสวมเซ็ตครบจำนวน</strong>
        <ul>${SETS.sakura!.bonuses.map(bonusLine)}</ul>
        <p class="muted">โบนัสเซ็ตแยกจากค่าสเตตัสรายชิ้น · รวมค่าสะสมถึงแต่ละขั้น · โบนัสเซ็ตไม่เพิ่มตามเกรดหรือตีบวก</p>
      </details>
    </section>`;
}
