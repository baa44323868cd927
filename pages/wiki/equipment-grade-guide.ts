/*
 * Builds the section that teaches equipment grades by showing one crowbar in each base grade. The
 * short helpers turn an item type, a grade, a roll or a fee into text, example and sample turn
 * those into markup, and equipmentGradeGuide joins the pieces with fixed Thai prose. Interpolated
 * figures come from the shared item rules and follow their changes, while the prose names +5, +6,
 * the crowbar and the Epic grade by hand, so a new example means editing both.
 */
import { itemIcon } from '../../client/icons/item-icons.ts';
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import { getLocale } from '../../client/language/i18n.ts';
import { CRAFTING_XP } from '../../shared/crafting/crafting-mastery.ts';
import {
  craftingGradeRolls,
  ENHANCE_RATES,
  enhancementRecipe,
  GRADE_ROLLS,
  gradeChance,
  isGradedEquipment,
  itemDefinition,
  RARITIES,
} from '../../shared/items/item-progression.ts';
import { ITEMS } from '../../shared/items/rules.ts';
import type { Grade, GradeRoll } from '../../shared/types/item.ts';

/** Explains grades with the example of a crowbar. */

const MASTER = 10;

/**
 * The type must be a key of ITEMS; an unknown one throws as soon as name is read.
 */
const nameOf = (type: string): string => ITEMS[type]!.name;
const gradeName = (rarity: Grade): string => RARITIES[rarity].name;
const share = (roll: GradeRoll): string => `${gradeChance(roll)}%`;
/**
 * Groups digits for the current locale, which is why it runs during rendering and not at module
 * load. The odds "1 in N" go through it too, not just money.
 */
const gold = (fee: number): string => fee.toLocaleString(getLocale());

/**
 * Asks itemDefinition for the finished damage rather than multiplying here, so the page can't
 * drift from the rule. Leaving out enhancement means +0.
 */
const attack = (rarity: Grade, enhancement = 0): number =>
  itemDefinition({ type: 'crowbar', rarity, enhancement }, ITEMS)!.damage!;

/** Costs from +5 to +6, used in all examples. */
const sixth = (rarity: Grade) => enhancementRecipe({ rarity, enhancement: 5 })!;

/**
 * Compares +0 with +5 for one roll and adds the price of the next step. The stone is read by name,
 * so the recipe for that step must use rareEnhanceStone; with another stone the count would be
 * undefined.
 */
function example(roll: GradeRoll): Markup {
  const { rarity } = roll;
  const { name, color, quality, cost } = RARITIES[rarity];
  const { fee, materials } = sixth(rarity);
  return markup`
    <article class="card" style="border: 2px solid ${color}">${itemIcon({ type: 'crowbar', rarity })}
      <h3 style="color: ${color}">${name}</h3>
      <p>${`${nameOf('crowbar')} · ${name}`}<br />${`โอกาส ${share(roll)} ต่ออุปกรณ์ใหม่ 1 ชิ้น`}</p>
      <p>${`+0: โจมตี ${attack(rarity)}`}<br />${`+5: โจมตี ${attack(rarity, 5)}`}<br />
        ${`ตีจาก +5 → +6: ${gold(fee)} เงิน`}<br />
        <span>${nameOf('rareEnhanceStone')}</span> ×${materials.rareEnhanceStone}</p>
      <small class="muted">${`ค่าสถานะ ×${quality} · ค่าตีบวก ×${cost}`}</small></article>`;
}

/**
 * The +5 in the text is typed out and has to agree with the enhancement given to the icon.
 */
const sample = (type: string): Markup => markup`
  <span>${itemIcon({ type, rarity: 'Epic', enhancement: 5 })}
    <b style="color: ${RARITIES.Epic.color}">${`${nameOf(type)} +5 · ${gradeName('Epic')}`}</b></span>`;

export function equipmentGradeGuide(): Markup {
  const kinds = Object.values(ITEMS).filter(isGradedEquipment).length;
  // Level 1 sits at index 0, so MASTER = 10 reads CRAFTING_XP[9].
  const master = craftingGradeRolls(CRAFTING_XP[MASTER - 1]);
  // The roll must contain Divine, or reading its tickets below throws. Tickets count out of
  // 100,000, so 50 tickets would be told as 1 in 2,000.
  const divine = master.find(({ rarity }) => rarity === 'Divine')!;
  // Recipe for the worked example near the end. The chance is a fraction, and rounding it after
  // the multiplication hides float noise: 0.29 × 100 gives 28.999999999999996 and is shown as 29.
  const { fee, chance, materials } = sixth('Epic');
  return markup`
    <section id="equipment-grades"><h2>เกรดอุปกรณ์</h2>
      <p>${`เกมมีอุปกรณ์ ${kinds} ชนิด ของใหม่ใช้โอกาสเกรดพื้นฐานตามตัวอย่างด้านล่าง ส่วนการคราฟได้เกรดสูงง่ายขึ้นตามความชำนาญคราฟ`}</p>
      <p>${`ที่ความชำนาญคราฟ Lv.${MASTER}: ${master.map((roll) => `${gradeName(roll.rarity)} ${share(roll)}`).join(' · ')}`}</p>
      <p>เกรดบอกคุณภาพของชิ้นนั้น ส่วน +0 ถึง +${ENHANCE_RATES.length} บอกขั้นตีบวก เป็นคนละเรื่องกัน</p>
      <h3>ตัวอย่าง: ชะแลงชนิดเดียวกัน แต่คนละเกรด</h3>
      <p class="muted">ตัวเลขอ่านจากข้อมูลเกมปัจจุบัน ค่าที่ +5 ยังไม่รวมโบนัสตัวละคร บัฟ และเซ็ต ค่าตีบวกเป็นราคาต่อครั้งเมื่อไม่ใช้เครื่องราง</p>
      <div class="grid grades">${GRADE_ROLLS.map(example)}</div>
      <h3>ตัวอย่างอุปกรณ์อื่น</h3>
      <p class="samples">${sample('boots')}${sample('backpack')}</p>
      <p>ค่าที่เพิ่มขึ้นกับคุณสมบัติของชิ้นนั้น ช่องกระเป๋า น้ำหนักของชิ้น และความเร็วเดินที่ลดลงไม่เพิ่มตามเกรดหรือขั้นตีบวก</p>
      <h3>ได้เกรดตอนไหน?</h3>
      <ol>
        <li>${`คราฟ: เกมตัดสินก่อนว่าสำเร็จไหม แล้วจึงสุ่มเกรดให้ของแต่ละชิ้นที่ได้ คราฟพลาดไม่ได้ของและไม่มีการสุ่ม ใช้ความชำนาญก่อนรับ XP ของครั้งนั้น ที่ Lv.${MASTER} โอกาสได้พระเจ้าคือ ${share(divine)} (1 ใน ${gold(100_000 / divine.tickets)}) เกรดอื่นเพิ่มตามตารางความชำนาญคราฟ`}</li>
        <li>ซื้อจากร้านหรือได้จากระบบอื่นที่สร้างของใหม่: สุ่มตอนรับของ หน้าร้านและสูตรแสดงกรอบธรรมดาไว้ก่อน เพื่อไม่ให้เข้าใจว่าจะได้เกรดสูง</li>
        <li>ของดรอป: อุปกรณ์ใหม่สุ่มตอนที่ตก ส่วนยา อาหาร วัตถุดิบ หินตีบวก และเครื่องรางไม่สุ่ม ใช้สีตามชนิดของมัน</li></ol>
      <p class="note">โอกาสเกรดนับต่อชิ้น ไม่ใช่จำนวนครั้งที่การันตี 1% คือ 1 ใน 100 ของแต่ละชิ้น คราฟ 100 ครั้งจึงอาจไม่ได้มหากาพย์สักชิ้น</p>
      <h3>ตาย เทรด ฝากคลัง แล้วเกรดเปลี่ยนไหม?</h3>
      <p><b>ไม่เปลี่ยนและไม่สุ่มใหม่</b> <span>ของที่ตกจากศพผู้เล่นคือชิ้นเดิม ชะแลงพระเจ้า +5 ตกก็เป็นชะแลงพระเจ้า +5 และคนที่เก็บได้ก็ได้ชิ้นนั้นไป ของที่ร่างบอสของผู้เล่นติดเชื้อถือและดรอปก็เช่นกัน เทรด ขายในตลาด ฝากคลัง หรือเข้าเกมใหม่ไม่เปลี่ยนเกรด</span></p>
      <p>อุปกรณ์ที่มีอยู่ก่อนระบบเกรดกลายเป็นเกรดธรรมดาครั้งเดียว โดยเก็บขั้นตีบวกและสภาพพังไว้ จะไม่เกิดซ้ำเมื่อตายหรือกู้ของคืน</p>
      <h3>ตัวอย่างตีบวกพร้อมเครื่องราง</h3>
      <p>${`ชะแลงมหากาพย์ +5 ตีไป +6 ใช้${nameOf('rareEnhanceStone')} ${materials.rareEnhanceStone} ก้อน กับเงิน ${gold(fee)} โอกาสสำเร็จ ${Math.round(chance * 100)}% สำเร็จแล้วเป็น +6 และยังเป็นมหากาพย์`}</p>
      <ul>
        <li>ไม่ใช้เครื่องราง พลาดแล้วของพัง หลุดจากตัว และใช้ไม่ได้จนกว่าจะซ่อม แต่เกรดกับ +5 ยังอยู่</li>
        <li>ใช้เครื่องราง 1 ใบ พลาดแล้วของไม่พัง ขั้นไม่ลด และไม่หลุดจากตัว</li>
        <li>ทุกครั้งเสียหินและเงินแม้พลาด เครื่องรางหมดไปทั้งสำเร็จและพลาด และไม่เพิ่มโอกาส</li>
        <li>ซ่อมกับช่างมุกโดยใช้ของชนิดเดียวกันที่ขั้นต่ำกว่าหนึ่งขั้น 1 ชิ้น (+0 ซ่อมด้วย +0) ชิ้นที่ซ่อมแล้วเก็บเกรดและขั้นเดิมโดยไม่สุ่มใหม่</li></ul>
      <p>เช่น ชะแลงพระเจ้า +5 ที่พัง ซ่อมด้วยชะแลง +4 แล้วกลับมาเป็นชะแลงพระเจ้า +5 ชิ้นเดิม ใช้ต่อได้เลย</p></section>`;
}
