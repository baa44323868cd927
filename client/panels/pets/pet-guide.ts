/*
 * Builds the encyclopedia's chapter on pets as one piece of markup. petWiki lays out the sections
 * and passes rows to table; the row helpers take prices, traces and conditions from the catalogue,
 * while the ability texts come from the functions for pet facts. petLevelGuide adds a table per
 * pet, with rows made by levels and unlocked. Nothing is stored, so a changed catalogue value
 * shows up at the next call, but rules written out as prose have to be kept in step by hand.
 */
import { amount } from '../../language/numbers.ts';
import { ONIU_PRODUCT } from '../../../shared/companions/oniu-offer.ts';
import type { PetDefinition } from '../../../shared/companions/pet-definition.ts';
import { PET_CATALOG, PET_CREDIT, PET_FILTER_LEVEL, PET_ROLES, PET_XP } from '../../../shared/companions/pets.ts';
import { WHITE_MEDIC_PET_ID } from '../../../shared/companions/white-medic-pet.ts';
import { type Markup, markup, type MarkupValue } from '../../kit/drawing/markup.ts';
import {
  bossNames,
  cadenceOf,
  dualCost,
  listed,
  petAbility,
  petAbilityAt,
  petPicture,
  PETS,
  singleCost,
  traceIcon,
  tracedKinds,
  TRACES,
  treatments,
} from './pet-facts.ts';

/** The encyclopedia's chapter on pets, without any data of players. */

type Row = readonly MarkupValue[];

/**
 * Cells belong to headings by position alone and nothing compares their number, so each row must
 * follow the order of head.
 */
const table = (head: readonly string[], rows: readonly Row[], className = ''): Markup => markup`
  <div class="table-scroll"><table class="${className}">
    <thead><tr>${head.map((title) => markup`<th>${title}</th>`)}</tr></thead>
    <tbody>${rows.map((row) => markup`<tr>${row.map((cell) => markup`<td>${cell}</td>`)}</tr>`)}</tbody>
  </table></div>`;

const TOP_LEVEL = PET_XP.length;

const picture = (id: string): Markup => petPicture(id, 48);

/**
 * Pets in others share the row of the first one. Their names are listed but their pace is not
 * looked up, so they must have the same pace and count as id.
 */
const cadenceRow = (id: string, price: string, ...others: string[]): Row => {
  const { every, most } = cadenceOf(id);
  const names = [id, ...others].map((each) => PET_CATALOG[each]!.name);
  return [listed(names), price, `${every} วินาที`, `${most} ชิ้น`];
};

/**
 * For pets sold for diamonds; a pet without that price would show an undefined amount.
 */
const diamonds = (id: string): string => `${PET_CATALOG[id]!.diamonds} เพชร`;

/**
 * singleCost knows diamonds and gold only, so the other ways of getting a pet have to be ruled out
 * before it is reached.
 */
function priceOf(pet: PetDefinition): string {
  if (pet.adoptionOptions) return dualCost();
  if (pet.premiumOnly) return 'สิทธิ์ Premium';
  // The product's amount is in hundredths of a baht: 9900 would read 99. It is the price of one
  // product, shown for whichever pet is marked paymentOnly.
  return pet.paymentOnly ? `แพ็กเติมเงิน ${ONIU_PRODUCT.amount / 100} บาท · ซื้อครั้งเดียวต่อ ID` : singleCost(pet);
}

function tracesOf(id: string, { adoptionOptions, traces, name }: PetDefinition): MarkupValue {
  // This case comes first because such a pet has traces too, but they count for the gold price
  // alone; the general text below would present them as required.
  if (adoptionOptions) return `${traces} แต้มเฉพาะแบบทอง · แบบเพชรไม่ใช้ร่องรอย`;
  // Zero and missing traces both mean that none are needed.
  return traces ? markup`${traceIcon(id)}<br />${`${traces} แต้มของ${name}`}` : 'ไม่ต้องใช้ร่องรอย';
}

function conditionOf(id: string, pet: PetDefinition): MarkupValue {
  // Looked up for each pet, including those that collect nothing, for which it gives zeros. Only
  // the Premium text uses the values.
  const { every, most } = cadenceOf(id);
  // The first true part wins: a Premium pet gets its own text even if it had traces, then come the
  // enemies to hunt for traces, and a pet with neither is simply paid for.
  const first =
    (pet.premiumOnly &&
      `เรียกได้ขณะ Premium ใช้งาน ใช้หนึ่งในสองช่องสัตว์เลี้ยง · Lv.1 เท่านั้น · เก็บของระยะ ${pet.collectRange![0]} ช่อง ทุก ${every} วินาที สูงสุด ${most} ชิ้น/ครั้ง · ไม่มี EXP · ตั้งตัวกรองประเภท/เกรดและการเก็บทองได้ · หมดอายุจะพักอัตโนมัติ`) ||
    (pet.traces && markup`ปราบ: ${tracedKinds(pet)}`) ||
    'จ่ายราคาที่ระบุแล้วรับเลี้ยงได้เลย';
  // The bosses are a further condition, so they are added to the first text instead of replacing
  // it.
  return pet.bosses ? markup`${first}<br />และต้องเคยปราบบอสครบทุกตัว: ${bossNames(pet)}` : first;
}

/**
 * Sections appear in the order in which they are written here. The EXP example is calculated, not
 * fixed: with an xpShare of 0.1, damage of 200 would give 20 EXP.
 */
export function petWiki(): Markup {
  // Serves as the worked example for traces, so this entry must stay in the catalogue and keep its
  // traces, kinds and gold price.
  const bangkaew = PET_CATALOG.bangkaew!;
  const medic = PET_CATALOG[WHITE_MEDIC_PET_ID]!;
  // The pauses at level 1 and at the medic's own maxLevel, which may differ from the general top
  // level.
  const [first, last] = treatments(medic);
  return markup`
    <h2>สัตว์เลี้ยงและร้านพี่แก้ว</h2>
    <p>รับเลี้ยงเพื่อนร่วมทางได้ที่ร้านพี่แก้วในเมืองประเวศ จ่ายด้วยทองหรือเพชรตามตาราง บางตัวต้องสะสมร่องรอยให้ครบก่อน ส่วนซอมบี้สูทเก่าเป็นคู่หูของผู้เล่น Premium โดยไม่ต้องซื้อ</p>

    <h2>ความเร็วเก็บของของสัตว์แต่ละราคา</h2>
    ${table(
      ['สัตว์เก็บของ', 'ราคา / สิทธิ์', 'เก็บได้ทุก', 'สูงสุดต่อครั้ง'],
      [
        cadenceRow('rat', `${amount(PET_CATALOG.rat!.gold)} ทอง`),
        cadenceRow('premiumZombie', 'Premium ที่ยังใช้งาน'),
        cadenceRow('corgi', diamonds('corgi'), 'packCat'),
        cadenceRow('robotDog', diamonds('robotDog')),
      ],
    )}
    <p>แต่ละครั้งสัตว์หยิบของได้ไม่เกินจำนวนของตัวเองจากกองที่เดินไปถึง กองทองนับเป็น 1 รายการ ความถี่เท่ากันทุกเลเวล การเพิ่มเลเวลช่วยขยายระยะเก็บตามตารางความสามารถ ครั้งที่ของอยู่ไกลเกินไป ไม่ใช่สิทธิ์ของเจ้าของ หรือกระเป๋าเต็ม จะไม่ได้ของ</p>

    <h2>ร่องรอยคืออะไร?</h2>
    <p>ร่องรอยคือแต้มที่สะสมแยกตามชนิดสัตว์เพื่อใช้รับเลี้ยงตัวนั้น แสดงด้วยภาพเศษผลึก ไม่ใช่ไอเทมในกระเป๋า และบันทึกให้เองเมื่อปราบซอมบี้ตามเงื่อนไข</p>
    ${table(
      ['เรื่อง', 'คำอธิบาย'],
      [
        [
          'ตัวอย่าง',
          markup`${bangkaew.name}ต้องใช้ ${bangkaew.traces} ร่องรอยจาก ${tracedKinds(bangkaew)} แล้วจ่ายอีก ${amount(bangkaew.gold)} ทองที่ร้าน ร่องรอยทั้ง ${bangkaew.traces} แต้มจะถูกใช้ไปเมื่อรับเลี้ยง`,
        ],
        ['ซอมบี้ธรรมดา', `ชนิดที่ระบุไว้ของสัตว์ตัวนั้นมีโอกาส ${TRACES.chance} ให้ร่องรอย 1 แต้ม ไม่มีการการันตีเมื่อปราบครบ 100 ตัว`],
        ['บอสประจำพื้นที่', `บอสที่เป็นซอมบี้ชนิดเดียวกับแหล่งร่องรอยให้ ${TRACES.ofBosses} แต้มของสัตว์ตัวนั้น`],
        [
          'ใครได้ร่องรอย',
          `ทุกคนที่ทำดาเมจถึงเกณฑ์นับภารกิจ อยู่แผนที่เดียวกันและห่างจากศัตรูไม่เกิน ${PET_CREDIT.near} ช่อง แต่ละคนได้ของตัวเอง`,
        ],
        ['แยกตามชนิด', 'ใช้ได้กับสัตว์ตัวนั้นเท่านั้น แลกหรือเทรดไม่ได้ และไม่กินช่องกระเป๋า'],
        ['เมื่อครบแล้ว', 'สะสมครบหรือรับเลี้ยงแล้วจะไม่ได้ร่องรอยชนิดนั้นอีก'],
        ['เมื่อเจ้าของตาย', 'ร่องรอยและสัตว์ที่รับเลี้ยงแล้วไม่หาย'],
      ],
    )}

    <h2>ราคาและเงื่อนไขรับเลี้ยง</h2>
    <p>ซอมบี้ในช่องสุดท้ายคือศัตรูที่ต้องปราบเพื่อเก็บร่องรอย ไม่ใช่สัตว์ที่ต้องนำมาส่ง</p>
    ${table(
      ['สัตว์ / บทบาท', 'ราคาที่ต้องจ่าย', 'ร่องรอยที่ต้องสะสม', 'ปราบอะไร / เงื่อนไขเพิ่มเติม'],
      PETS.map(([id, pet]) => [
        markup`${picture(id)}<br /><b>${pet.name}</b><br />${PET_ROLES[pet.role]}`,
        priceOf(pet),
        tracesOf(id, pet),
        conditionOf(id, pet),
      ]),
    )}

    <h2>สัตว์แต่ละตัวช่วยอะไร?</h2>
    <p>สัตว์ทั่วไปเติบโตจาก Lv.1 ถึง Lv.${TOP_LEVEL} ส่วนซอมบี้ Premium มี Lv.1 เท่านั้น</p>
    ${table(
      ['สัตว์', 'ความสามารถ'],
      PETS.map(([, pet]) => [pet.name, petAbility(pet)]),
    )}
    <p>${`R-Era พัฒนาได้ถึง Lv.${medic.maxLevel} ลดเชื้อเฉพาะเจ้าของที่เรียกใช้ครั้งละ ${medic.infectionReduction}% ทุก ${first} วินาทีที่ Lv.1 เหลือ ${last} วินาทีที่ Lv.${medic.maxLevel} · ซื้อด้วย ${medic.diamonds} เพชรได้โดยไม่ใช้ร่องรอย หรือใช้ ${amount(medic.gold)} ทองพร้อมร่องรอยกีกี้ ${medic.traces} แต้ม`}</p>

    ${petLevelGuide()}

    <h2>การออกเดินทางและเพิ่มเลเวล</h2>
    ${table(
      ['เรื่อง', 'วิธีใช้งาน'],
      [
        [
          'เรียกพร้อมกัน',
          'ออกเดินทางได้ 2 ตัว บทบาทใดก็ได้ ตัวแรกอยู่ช่อง 1 ตัวที่สองอยู่ช่อง 2 ตัวที่สามแทนช่อง 1 และตัวเดิมพัก เปลี่ยนทีมได้ในเขตปลอดภัยเท่านั้น สัตว์ Premium ใช้หนึ่งในสองช่องนี้',
        ],
        ['เลเวล', `สัตว์ทั่วไปเริ่ม Lv.1 สูงสุด Lv.${TOP_LEVEL} และไม่เกินเลเวลต่อสู้ของเจ้าของ ซอมบี้ Premium มี Lv.1 เท่านั้น`],
        [
          'EXP ของสัตว์',
          `ซอมบี้ Premium ไม่มี EXP สัตว์ทั่วไปที่ออกเดินทางและร่วมต่อสู้ในแผนที่เดียวกับศัตรูภายใน ${PET_CREDIT.near} ช่อง ได้ EXP ${PET_CREDIT.xpShare * 100}% ของดาเมจเจ้าของ เมื่อดาเมจถึงเกณฑ์นับภารกิจ เช่น ดาเมจ 200 ให้ตัวละ ${200 * PET_CREDIT.xpShare} EXP โดยไม่หักจากเจ้าของและไม่ได้โบนัส Premium`,
        ],
        ['ตัวที่พัก', 'ไม่ได้ EXP ส่วนตัวที่เลเวลเท่าเจ้าของสะสม EXP ได้จนเต็มขั้นถัดไป แล้วรอเจ้าของเลเวลขึ้น'],
        [
          'สัตว์เก็บของ',
          'เดินไปที่กองเองและเก็บเฉพาะรางวัลจากศัตรูที่เป็นของเจ้าของ ไม่เก็บศพผู้เล่นหรือของที่ผู้เล่นทิ้ง หยุดเมื่อกระเป๋าหรือน้ำหนักเต็ม',
        ],
        [
          'เลือกของที่จะเก็บ',
          `สัตว์เก็บของทั่วไปปลดล็อกตัวกรองประเภทและเกรดขั้นต่ำที่ Lv.${PET_FILTER_LEVEL} ตั้งแยกแต่ละตัวและใช้ได้ทุกพื้นที่ การเก็บทองเปิดปิดได้ทุกเลเวลโดยไม่เกี่ยวกับเกรดขั้นต่ำ ซอมบี้ Premium ใช้ตัวกรองได้ตั้งแต่ Lv.1 และเลือกเก็บทองเองได้`,
        ],
      ],
    )}`;
}

/**
 * Defined after petWiki, which is fine because petWiki calls it only when it runs, after the
 * module has loaded. It is exported too, so the level tables can be used without the rest of the
 * chapter. The introduction reads the range of premiumZombie, which must therefore exist and have
 * a collectRange.
 */
export const petLevelGuide = (): Markup => markup`
  <h2>ความสามารถสัตว์เลี้ยงทุกเลเวล</h2>
  <p>แต่ละตารางแสดงค่าที่ได้ในเลเวลนั้น สัตว์ทั่วไปพัฒนาได้ถึง Lv.${TOP_LEVEL} และสัตว์เก็บของปลดล็อกตัวกรองที่ Lv.${PET_FILTER_LEVEL} ส่วนซอมบี้สูทเก่าของ Premium มี Lv.1 เท่านั้น เก็บของในระยะ ${PET_CATALOG.premiumZombie!.collectRange![0]} ช่อง และตั้งประเภท เกรด และการเก็บทองได้</p>
  ${PETS.map(
    ([id, pet]) => markup`
      <section class="pet-levels"><h3>${picture(id)} ${pet.name}</h3>
        ${table(['เลเวล', 'ทำอะไรได้', 'สิ่งที่เพิ่ม / ปลดล็อก'], levels(pet), 'ends-at-the-top')}</section>`,
  )}`;

function levels(pet: PetDefinition): Row[] {
  // A pet without its own maxLevel goes up to the general top level.
  const { oneLevel, role, maxLevel = TOP_LEVEL } = pet;
  // Such a pet gets a single row. The remark about filters is left out for carryBuff, which does
  // not collect.
  if (oneLevel) {
    const only = 'เลเวลเดียว · ไม่มี EXP';
    return [
      ['Lv.1', petAbilityAt(pet, 1), role === 'carryBuff' ? only : `${only} · ตั้งตัวกรองประเภท/เกรดและการเก็บทองได้`],
    ];
  }
  // The index starts at 0 and levels at 1, hence the added 1: a maxLevel of 3 gives rows for
  // levels 1, 2 and 3.
  return Array.from({ length: maxLevel }, (_, i) => [
    `Lv.${i + 1}`,
    petAbilityAt(pet, i + 1),
    unlocked(pet, i + 1, maxLevel),
  ]);
}

/**
 * Takes top as a parameter because pets can end at different levels; the highest-ability text has
 * to stand in each pet's own last row.
 */
function unlocked({ role }: PetDefinition, level: number, top: number): string {
  const collector = role === 'collector';
  // The first match wins, so level 1 is described as the start whatever else applies, and for a
  // collector the unlocking of filters goes before the text for the top level.
  const text =
    (level === 1 && 'เริ่มใช้ความสามารถหลัก') ||
    (collector && level === PET_FILTER_LEVEL && 'ปลดล็อกตัวกรองประเภทของและเกรดขั้นต่ำ') ||
    (level === top && 'ความสามารถสูงสุด · หยุดรับ EXP') ||
    'ค่าความสามารถเพิ่มตามตาราง';
  // Strictly above the unlocking level, because that row already announces the filters. With
  // filters from level 3 and a top of 10, a collector's level 3 shows the unlocking, level 5 the
  // general text with this addition, and level 10 the top text with it.
  return collector && level > PET_FILTER_LEVEL ? `${text} · ใช้ตัวกรองได้` : text;
}
