/*
 * Builds the cards and detail pages for items. itemPage looks an item up by id and stacks optional
 * blocks: sale prices, the gold pouch guide, stats, ways to get it and recipes that use it. A
 * block that doesn't apply returns false, so itemPage needs no conditions for most item kinds.
 * Prices, grades and drop chances come from the shared rules, and the wording for sources comes
 * from the sources module.
 */
import { entriesOf, keysOf } from '../../shared/kit/entries.ts';
import { itemIcon } from '../../client/icons/item-icons.ts';
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import { cityEquipmentStats } from '../../client/panels/economy/workshop/equipment-sheets.ts';
import { effectText } from '../../shared/crafting/crafting.ts';
import { npcSalePrice } from '../../shared/economy/npc-sale-price.ts';
import { encounterById, ITEMS, items, SETS, type WikiItem } from '../../shared/encyclopedia/wiki.ts';
import { isCityEquipment } from '../../shared/items/cosmic-progression.ts';
import {
  GOLD_POUCHES,
  inPercent,
  POUCH_GRADE_BONUS,
  POUCH_STEP,
  pouchReduction,
} from '../../shared/items/gold-pouches.ts';
import { ENHANCE_RATES, isGradedEquipment, RARITIES, rarityOf } from '../../shared/items/item-progression.ts';
import { itemText } from '../../shared/items/item-text.ts';
import { EQUIPMENT_SALE_GRADE_BPS } from '../../shared/items/item-sale-grades.ts';
import { own } from '../../shared/kit/own.ts';
import { heading, itemLink, joined, link, mapLink, number, type Page, pct, table, tag, tags } from './page.ts';
import { dropChance, dropNote, isDrop, normalSources, placeOf, quantity, recipeLink, sourceText } from './sources.ts';
import type { Grade } from '../../shared/types/item.ts';

/**
 * Index built once at load, so looking up an item doesn't scan the whole list.
 */
const byId = new Map(items.map((item) => [item.id, item]));

export const getItem = (id: string): WikiItem | undefined => byId.get(id);

const gradeName = (grade: Grade): string => RARITIES[grade].name;

/**
 * Graded equipment has no fixed grade, since each piece rolls its own, so the tag says that
 * instead of naming one.
 */
const gradeOf = (item: WikiItem): string => (isGradedEquipment(item) ? 'สุ่มเกรดรายชิ้น' : gradeName(rarityOf(item)));

/** The way to get an item that readers should try first. */
function usualWay({ sources }: WikiItem): string {
  // Order sets the priority: an item that can be both crafted and dropped is presented as
  // craftable.
  if (sources.some(({ kind }) => kind === 'craft')) return 'คราฟได้';
  return sources.some(isDrop) ? 'พบจากการดรอป' : 'ร้านค้า / แหล่งอื่น';
}

/**
 * Unlike the detail page, which falls back to level 1, the card leaves the level tag out if the
 * item has none.
 */
export const itemCard = (item: WikiItem): Markup => markup`
  <article class="card">
    <div class="item-title">${itemIcon(item.id)}<h3>${itemLink(item.id)}</h3></div>
    ${tags(tag(item.category), tag(gradeOf(item)), !!item.minLevel && tag(`Lv.${item.minLevel}`))}
    <p>${itemText(item.id) || 'ดูรายละเอียดและแหล่งที่มา'}</p>
    <small class="muted">${`${usualWay(item)} · ใช้ใน ${item.usedIn.length} สูตร`}</small></article>`;

/**
 * Items whose page gets an extra link to the enhancement table. The list is kept by hand, so a new
 * stone or ward must be added here.
 */
const ENHANCEMENT_MATERIALS = [
  'enhanceFragment',
  'rareEnhanceFragment',
  'enhanceStone',
  'rareEnhanceStone',
  'enhanceWard',
];

/**
 * Returns undefined for an unknown id. City equipment gets its own stats block in place of the
 * general effects.
 */
export function itemPage(id: string): Page | undefined {
  const item = getItem(id);
  if (!item) return undefined;
  // Weight is in grams and shown in kilograms: 250 becomes 0.25.
  const { name, category, description, minLevel = 1, weight, setId } = item;
  return {
    content: markup`
      ${heading(name, '', 'items', 'ไอเทมทั้งหมด')}
      <section class="item-hero">${itemIcon(id)}
        <div>${tags(tag(category), tag(gradeOf(item), 'gold'), tag(`Lv.${minLevel}`))}
          <p>${description}</p>
          <small class="muted">${`รหัส ${id} · น้ำหนัก ${number(weight / 1000)} กก. / ชิ้น`}</small></div></section>
      ${salePrices(item)}${pouchGuide(id)}${isCityEquipment(item) ? cityEquipmentStats(id) : effects(item)}
      ${setId && markup`<p>เป็นส่วนหนึ่งของเซ็ต ${link('sets', '', SETS[setId]!.name)}</p>`}
      <h2>แหล่งที่ได้รับ</h2>${waysToGet(item)}
      <h2>ใช้คราฟอะไรได้บ้าง</h2>${uses(item)}
      ${
        ENHANCEMENT_MATERIALS.includes(id) &&
        markup`<p class="note">เป็นวัตถุดิบตีบวกอุปกรณ์ด้วย ${link('sets', '', `ดูตารางตีบวก +1 ถึง +${ENHANCE_RATES.length}`)}</p>`
      }`,
  };
}

/**
 * Materials are handled first, with a single reference price, because the table by grade makes
 * sense only for equipment that rolls grades. Items of neither sort, and equipment without a
 * positive price, get no block. Multipliers are in basis points, so 15,000 reads as 1.5 times.
 */
function salePrices(item: WikiItem): Markup | false {
  const price = npcSalePrice(item);
  if (item.kind === 'material')
    return markup`<p>${`ราคาอ้างอิงวัสดุดรอปใหม่ ${number(price)} ทอง / ชิ้นก่อนภาษี · วัสดุสะสมเดิมคงราคาขายเดิม · วัสดุจากการแปรรูปหรือย่อยอุปกรณ์รับซื้อไม่เกินมูลค่าต้นทาง · ดูราคาจริงและโบนัสของแต่ละชุดที่ร้าน · ซอมบี้ไม่ดรอปทอง`}</p>`;
  if (!isGradedEquipment(item) || price <= 0) return false;
  return markup`
    <section><h2>ราคาขาย NPC ตามเกรด</h2>
      ${table(
        ['เกรด', 'ตัวคูณ', 'ราคาอ้างอิงก่อนภาษี'],
        entriesOf(EQUIPMENT_SALE_GRADE_BPS).map(([rarity, bps]) => [
          gradeName(rarity),
          `${bps / 10_000} เท่า`,
          `${number(npcSalePrice(item, { rarity }))} ทอง`,
        ]),
      )}
      <p>อุปกรณ์ชนิดเดียวกัน เกรดสูงรับซื้อแพงขึ้น ราคาจริงแสดงที่ร้านก่อนยืนยันขาย อุปกรณ์ที่คราฟจากวัสดุมูลค่าต่ำอาจมีฐานรับซื้อต่ำกว่าตาราง เพื่อรักษามูลค่าการแปรรูป โดยยังแยกราคาตามเกรด</p></section>`;
}

/**
 * Without effect text the whole note is dropped, including range, cooldown and ammunition, so a
 * weapon needs that text for its handling to appear.
 */
function effects(item: WikiItem): Markup | false {
  const { attackRange, attackCooldown, ammoType } = item;
  const text = effectText({ ...item });
  // Each fact is undefined or 0 when it doesn't apply, and flatMap removes those, which avoids
  // stray separators in the joined line.
  const handling = [
    attackRange && `ระยะโจมตี ${attackRange}`,
    attackCooldown && `พักโจมตี ${attackCooldown} มิลลิวินาที`,
    ammoType && `ใช้กระสุน ${ITEMS[ammoType]!.name} ×1 ต่อครั้ง`,
  ].flatMap((fact) => (fact ? [markup`<span>${fact}</span>`] : []));
  return (
    !!text && markup`<p class="note">${text}${handling.length > 0 && markup`<br />${joined(handling, ' · ')}`}</p>`
  );
}

/**
 * Splits the sources into two tables, because drops need an enemy, a level and a chance, while the
 * others need just a way and a place. Each drop must name an encounter known to encounterById.
 */
function waysToGet({ sources }: WikiItem): Markup {
  if (!sources.length) return markup`<p class="note">มีในรายการไอเทม แต่ยังไม่พบแหล่งรับโดยตรงจากระบบปัจจุบัน</p>`;
  const others = sources.filter(normalSources);
  // Best chance first. The sort works in place, but on the new array made by filter, so the item's
  // own sources keep their order.
  const drops = sources.filter(isDrop).sort((a, b) => b.chance - a.chance);
  return markup`
    ${
      others.length > 0 &&
      table(
        ['วิธีได้รับ', 'สถานที่'],
        others.map((source) => [sourceText(source), placeOf(source) ?? '—']),
      )
    }
    ${
      drops.length > 0 &&
      markup`${dropNote}${table(
        ['มอนสเตอร์ / บอส', 'แผนที่', 'เลเวล', 'โอกาส / จำนวน'],
        drops.map((drop) => {
          const { id, name, mapId, level } = encounterById[drop.encounter]!;
          const chance = markup`<span>${dropChance(drop)}</span> · <span>${quantity(drop.type, drop.count)}</span>`;
          return [link('encounter', id, name), mapLink(mapId), level, chance];
        }),
      )}`
    }`;
}

/**
 * The second column is the amount of this very item that one craft takes, looked up by its id in
 * the recipe's materials.
 */
const uses = ({ id, usedIn }: WikiItem): Markup =>
  usedIn.length
    ? table(
        ['ผลลัพธ์', 'ใช้ชิ้นนี้ / ครั้ง', 'ค่าคราฟ', 'เลเวล'],
        usedIn.map((recipe) => [recipeLink(recipe), `×${recipe.materials[id]}`, number(recipe.fee), recipe.minLevel]),
      )
    : markup`<p class="muted">ไม่มีสูตรคราฟที่ใช้ไอเทมนี้เป็นวัตถุดิบ</p>`;

/**
 * Levels 0 to 10, giving 11 columns. Header and cells are both made from this list and therefore
 * stay aligned.
 */
const POUCH_LEVELS = Array.from({ length: 11 }, (_, level) => level);
/**
 * These names are also the file names of the pictures, so changing one here means renaming the
 * image for every pouch.
 */
const DIRECTIONS = ['south', 'south-east', 'east', 'north-east', 'north', 'north-west', 'west', 'south-west'];

/**
 * Upper end of the grade bonus quoted in the text, taken from the table so that a new grade is
 * included.
 */
const BEST_GRADE = Math.max(...Object.values(POUCH_GRADE_BONUS));

/**
 * Runs for every item page and returns false for anything not listed in GOLD_POUCHES. The table
 * asks pouchReduction for each pair of grade and level instead of adding bonuses here, so any
 * limit in that rule shows up in the cells.
 */
function pouchGuide(type: string): Markup | false {
  const pouch = own(GOLD_POUCHES, type);
  if (!pouch) return false;
  return markup`
    <section><h2>กระเป๋าเงิน · ลดน้ำหนักทอง</h2>
      <p>ใช้ช่องกระเป๋าสะพายหลังแทนเป้เดิม ไม่เพิ่มช่องหรือรับน้ำหนัก ลดเฉพาะทองติดตัว: น้ำหนักทอง = จำนวนทอง × (1 − โบนัสลดน้ำหนัก) กรัม ทองในคลังไม่มีน้ำหนักอยู่แล้ว ต้องสวมจึงมีผล ถอดไม่ได้หากทำให้สัมภาระเกินน้ำหนัก</p>
      <p>${`พื้นฐาน ${pct(pouch.base)} · สูงสุด ${pct(pouch.max)} · เกรดเพิ่ม 0–${inPercent(BEST_GRADE)} จุดเปอร์เซ็นต์ · ตีบวก +1–${ENHANCE_RATES.length} เพิ่มขั้นละ ${inPercent(POUCH_STEP)} จุดเปอร์เซ็นต์ รุ่นนี้คราฟ${pouch.difficulty} วัสดุทั้งหมดหาได้ในช่วงเลเวล 1–10`}</p>
      <h3>โบนัสตามเกรดและตีบวก</h3>
      ${table(
        ['เกรด', ...POUCH_LEVELS.map((level) => `+${level}`)],
        keysOf(POUCH_GRADE_BONUS).map((rarity) => [
          gradeName(rarity),
          ...POUCH_LEVELS.map((enhancement) => pct(pouchReduction({ type, rarity, enhancement }))),
        ]),
      )}
      <h3>ภาพ PixelLab ครบ 8 ทิศ</h3>
      <div class="pictures">${DIRECTIONS.map(
        (direction) => markup`
          <figure><img src="/assets/gold-pouches-v1/${type}/${direction}.png" width="68" height="68" alt="${direction}" loading="lazy" />
            <figcaption>${direction}</figcaption></figure>`,
      )}</div></section>`;
}
