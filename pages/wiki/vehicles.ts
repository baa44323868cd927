/*
 * Draws the wiki page on taxis, vehicles and batteries. The names, prices, ranges and times that
 * come from the shared rule tables follow those rules, while figures and conditions written out in
 * the Thai prose have to be changed by hand. `vehiclesPage` calls one function for each chapter,
 * in reading order, and each hands its strings, tables and markup to `chapter`, which makes a
 * section of them. The functions share a few constants reckoned at import and keep no state, so
 * any of them can be changed or moved alone.
 */
import { entriesOf } from '../../shared/kit/entries.ts';
import { type Markup, markup, type MarkupValue } from '../../client/kit/drawing/markup.ts';
import {
  BATTERIES,
  BATTERY_EARLY_COLLECT_MS,
  BATTERY_FULL_CHARGE_MS,
  BATTERY_GRADES,
  batteryCycles,
  batteryRange,
  DIVINE_BATTERY_CYCLES,
  GARAGE_BATTERY_OFFERS,
  GARAGE_CHARGE_SLOTS,
  MINI_SCOOTER,
  MINI_SCOOTER_PARTS,
  PREMIUM_CAR,
  SCOOTER,
  SCOOTER_CARGO,
  SCOOTER_PARTS,
  SCOOTER_LEVEL,
} from '../../shared/companions/vehicles.ts';
import { CRANE_CAMPAIGN } from '../../shared/districts/expansion-community.ts';
import { RECIPES } from '../../shared/items/customization.ts';
import { ITEMS } from '../../shared/items/rules.ts';
import { availableTaxiDestinations, MOTORBIKE_TAXIS, taxiFare } from '../../shared/town/motorbike-taxi.ts';
import { MAPS } from '../../shared/world/world.ts';
import { heading, itemLink, joined, number, type Page, pct, table } from './page.ts';

/** Taxis, vehicles and batteries. */

const ULTIMATE = 'scooterBatteryDivine';

/**
 * Nothing is rounded: 1500 ms reads as 1.5 in the text.
 */
const seconds = (ms: number): number => ms / 1000;
/**
 * A wait for a part of the charge is derived from this too: `charging` halves it for its example
 * of a battery at 50%.
 */
const CHARGE_MINUTES = BATTERY_FULL_CHARGE_MS / 60_000;
/**
 * Taken from the Scooter alone, yet `miniScooter` and `riding` quote it for other vehicles as
 * well. That holds as long as the speeds are equal; the table in `vehicles` reads the other two
 * speeds from their own entries.
 */
const PACE = `${SCOOTER.speed} ช่อง/วินาที`;
/**
 * Thousands are grouped, so 3024 becomes “3,024 ช่อง”.
 */
const tiles = (range: number): string => `${number(range)} ช่อง`;

/**
 * A string becomes a paragraph of its own, while a part that is already markup goes in untouched.
 * A paragraph with elements inside must therefore come as markup with its own `<p>`, as in
 * `batteries` and `buying`. The `h2` is also one of the marks by which wiki.ts finds the place to
 * scroll back to.
 */
const chapter = (title: string, ...parts: MarkupValue[]): Markup =>
  markup`<section><h2>${title}</h2>${parts.map((part) => (typeof part === 'string' ? markup`<p>${part}</p>` : part))}</section>`;

/**
 * Rows keep the order of the record's keys. The wiki test follows the links of each page it draws,
 * so a part whose link leads nowhere fails there.
 */
const partsTable = (head: string, parts: Readonly<Record<string, number>>): Markup =>
  table(
    [head, 'จำนวน'],
    Object.entries(parts).map(([id, count]) => [itemLink(id), count]),
  );

/**
 * Most chapters are `const` functions declared further down, so this can run only after the whole
 * module has been evaluated. The page has no `start`, since nothing on it needs a listener.
 */
export const vehiclesPage = (): Page => ({
  content: markup`
    ${heading('ยานพาหนะ', 'คู่มือเลือกรถ ใส่แบต และฝากชาร์จที่อู่ช่างบอย')}
    ${taxis()}${miniScooter()}${firstSteps()}${vehicles()}${assembly()}${menu()}${batteries()}${charging()}${installing()}
    ${riding()}${storage()}${buying()}${questions()}`,
});

/**
 * Drivers on a map that `MAPS` doesn't have are dropped first, which is what makes the later
 * `MAPS[driver.mapId]!` hold. Each pair of driver and destination then gives one row, so a driver
 * with two destinations fills two rows and one with none leaves no trace. The times of getting on
 * and off are those of the Scooter.
 */
const taxis = (): Markup =>
  chapter(
    'วินมอเตอร์ไซค์ · เดินทางระหว่างเมือง',
    table(
      ['คนขับ / จุดรับ', 'ปลายทาง', 'ค่าโดยสาร'],
      MOTORBIKE_TAXIS.filter(({ mapId }) => Object.hasOwn(MAPS, mapId)).flatMap((driver) =>
        availableTaxiDestinations(driver, MAPS).map((destination) => [
          `${driver.name ?? 'ลุงวิน'} · ${MAPS[driver.mapId]!.label}`,
          destination.label,
          `${taxiFare(driver, destination)} ทอง`,
        ]),
      ),
    ),
    `จ่ายทองครั้งเดียวตอนขึ้นรถ วินวิ่งตามถนนและผ่านประตูเดียวกับที่คุณเดิน ขึ้นรถใช้ ${seconds(SCOOTER.mountMs)} วินาที ลงรถ ${seconds(SCOOTER.dismountMs)} วินาที สายที่เข้าตึกเมืองใหม่ต้องมี Lv.${CRANE_CAMPAIGN.minimumEntryLevel} และเส้นทางเครนต้องเปิดอยู่`,
    'คนขับตบเฉพาะซอมบี้ที่เข้ามาประชิดและเล็งเขา ไม่ตีบอส ถ้าคนขับหรือยามทำดาเมจรวมกันมากที่สุดกับศัตรูตัวไหน ตัวนั้นจะไม่ให้ของดรอปและไม่นับแต้มกำจัด',
  );

/**
 * `gold` and `chargeMs` are asserted, so this vehicle must have both: without `chargeMs` the
 * division would print NaN. The charging time is its own and not `CHARGE_MINUTES`, because the
 * battery is built in. Each part must exist in `ITEMS`, or reading its name throws.
 */
const miniScooter = (): Markup =>
  chapter(
    `${MINI_SCOOTER.name} · รถเล็กคราฟง่าย`,
    `รถยืนสองล้อสีดำส้ม ไม่มีเบาะ คุยกับช่างบอยในเมืองประเวศเมื่อถึง Lv.${MINI_SCOOTER.minLevel} ค่าคราฟ ${number(MINI_SCOOTER.gold!)} ทอง ใช้วัสดุจากพื้นที่ Lv.1–10 ทั้งในกระเป๋าและในคลัง คราฟเสร็จได้แบตในตัวเต็ม ${tiles(MINI_SCOOTER.range)} ไม่ต้องซื้อแบต`,
    table(
      ['วัสดุ', 'จำนวน'],
      Object.entries(MINI_SCOOTER_PARTS).map(([id, count]) => [ITEMS[id]!.name, `${count} ชิ้น`]),
    ),
    `วิ่ง ${PACE} ได้ทั้ง 8 ทิศ เห็นตัวละครและชุดจริงของคุณยืนอยู่บนรถ ไม่มีที่เก็บของ ของที่เก็บได้จึงเข้ากระเป๋า ชาร์จฟรีที่อู่ ${MINI_SCOOTER.chargeMs! / 60_000} นาทีเต็ม ${tiles(MINI_SCOOTER.range)} ระยะที่เหลือและเวลาชาร์จยังอยู่แม้ออกจากเกม`,
  );

/**
 * The order of the steps matters: a new battery is empty, so charging comes before fitting and
 * riding. The list is passed as markup because a string would end up as text inside one paragraph.
 * Button labels are quoted by hand and don't follow a change of the menu.
 */
const firstSteps = (): Markup =>
  chapter(
    'เริ่มจากตรงไหน',
    markup`
      <ol><li>ไปที่อู่ตรงข้ามร้านป้ามาลีในเมืองประเวศ บนแผนที่พื้นที่ชื่อ “ช่างบอย · อู่รถและชาร์จแบตเตอรี่”</li>
        <li>ประกอบ Scooter หรือใช้ Premium เพื่อมีรถ แล้วซื้อหรือคราฟแบตเตอรี่</li>
        <li>แบตใหม่ไม่มีประจุ คุยกับช่างบอย เปิด “ฝากชาร์จแบตเตอรี่” ฝากไว้จนเต็มแล้วกลับมารับ</li>
        <li>เปิดเมนูยานพาหนะ กด “ดูรถทั้งหมด · เลือกใช้” เลือกคันที่ปลดล็อกแล้ว จากนั้นกด “ดูรถคันนี้” เพื่อใส่แบต</li>
        <li>ออกไปกลางแจ้งแล้วขึ้นรถจากหน้าของรถคันนั้น หรือปุ่มลัดข้าง Emote</li></ol>`,
  );

/**
 * The ranges here are those of the vehicle before any factor of a battery's type or grade. For the
 * small scooter this is already the full range, as its battery can't be exchanged for a better
 * one.
 */
const vehicles = (): Markup =>
  chapter(
    'รถในเกมและการปลดล็อก',
    table(
      ['รถ', 'เงื่อนไข', 'ความเร็ว', 'ระยะฐานรถ'],
      [
        [
          MINI_SCOOTER.name,
          `คราฟ Lv.${MINI_SCOOTER.minLevel} + วัสดุ + ${number(MINI_SCOOTER.gold!)} ทอง · แบตในตัว`,
          `${MINI_SCOOTER.speed} ช่อง/วินาที`,
          tiles(MINI_SCOOTER.range),
        ],
        [
          SCOOTER.name,
          `ประกอบ Lv.${SCOOTER_LEVEL} + วัสดุ + ${number(SCOOTER.gold!)} ทอง หรือ ${SCOOTER.diamonds} เพชร`,
          PACE,
          tiles(SCOOTER.range),
        ],
        [PREMIUM_CAR.name, 'มี Premium ที่ยังไม่หมดอายุ', `${PREMIUM_CAR.speed} ช่อง/วินาที`, tiles(PREMIUM_CAR.range)],
      ],
    ),
    'ความเร็วของรถทั้งสามคงที่ บัฟเดินหรือวิ่งไม่มีผล Scooter กับรถ Premium ใช้แบตชนิดเดียวกัน แต่ต้องมีแบตของแต่ละคัน ก้อนเดียวใส่สองคันพร้อมกันไม่ได้',
  );

/**
 * Level, gold and diamonds come from the same constants as the Scooter's row in `vehicles`, so the
 * two chapters can't disagree. The table stands last because both ways, with parts and with
 * diamonds, are explained before it.
 */
const assembly = (): Markup =>
  chapter(
    'ประกอบ Scooter ทีละชิ้น',
    `คุยกับช่างบอยแล้วเปิดโต๊ะประกอบ กดช่องวัสดุเพื่อใส่ครั้งละ 1 ชิ้น ของในกระเป๋าถูกใช้ก่อนของในคลัง ความคืบหน้ายังอยู่แม้ออกจากเกม และรับของที่ใส่ไว้คืนได้ก่อนคราฟ ครบทุกช่องและถึง Lv.${SCOOTER_LEVEL} เมื่อไร จ่าย ${number(SCOOTER.gold!)} ทองแล้วสำเร็จแน่นอน`,
    `ทางลัดคือ ${SCOOTER.diamonds} เพชรโดยไม่ใช้วัสดุ แต่ต้องรับวัสดุที่ใส่ไว้คืนให้หมดก่อน`,
    partsTable('วัสดุประกอบรถ', SCOOTER_PARTS),
  );

/**
 * The number of storage slots is the only figure read from the rules, the same one that `storage`
 * quotes. Labels and conditions are prose.
 */
const menu = (): Markup =>
  chapter(
    'เมนูยานพาหนะของเรา',
    'หน้าแรกแสดงรถที่เลือกไว้กับปุ่มลัด ถ้ายังไม่มีรถจะชวนไปที่ “ดูรถทั้งหมด · เลือกใช้” ซึ่งมีรถทุกคัน คันที่ปลดล็อกแล้วกด “เลือกใช้คันนี้” ได้ คันที่ยังล็อกบอกเงื่อนไขไว้และเลือกไม่ได้',
    `หน้าแรกยังแสดงแบตทุกก้อนในกระเป๋า แตะเพื่อดูประจุ ระยะ และรอบชาร์จ แล้วใส่ให้รถที่เลือกได้ทันที แบตหนึ่งก้อนใช้กระเป๋าหนึ่งช่อง ส่วน “ดูรถคันนี้ · แบตเตอรี่และช่องเก็บของ” เปิดหน้าของรถคันนั้น หน้า Scooter มีแบตที่ใส่อยู่ เปอร์เซ็นต์ ระยะที่เหลือ รอบชาร์จ และที่เก็บใต้เบาะ ${SCOOTER_CARGO.slots} ช่อง หน้ารถ Premium มีแบตและปุ่มเปลี่ยนแบต แต่ไม่มีที่เก็บของ`,
  );

/**
 * Ranges are given twice: as a formula with the factor of each type, and worked out in a table for
 * each type and grade. Both go back to `BATTERIES`, so a new type appears in both without a change
 * here.
 */
function batteries(): Markup {
  // The best type is left out of the formula because its range is the same in every grade, so
  // multiplying by a grade's factor would mislead. Its ranges are told in a sentence of their own.
  const tiers = Object.entries(BATTERIES).filter(([type]) => type !== ULTIMATE);
  // A factor of 1.25 would read as 125%.
  const factors = tiers.map(([, { name, rangeFactor }]) => markup`<span>${name}</span> ${pct(rangeFactor)}`);
  // The type alone is enough here, as the grade doesn't change this range. The two results come in
  // the order of the array, so the names on the left must keep that order. They carry no unit,
  // since the sentence adds it once for both.
  const [scooter, car] = [SCOOTER, PREMIUM_CAR].map(({ id }) => number(batteryRange(ULTIMATE, id)));
  // The table has a row for each grade of each type. One of them, which the wiki test checks,
  // reads 3,024 tiles with the Scooter, 3,360 with the Premium car, 10 minutes and 6 charges. The
  // time is the same in every row, whatever the range.
  return chapter(
    'ขั้นแบตเตอรี่และเกรด',
    markup`<p><span>ระยะเต็ม = ระยะฐานรถ × ตัวคูณขั้น × ตัวคูณเกรด</span> · ${joined(factors, ' · ')}</p>`,
    `แบตที่คราฟสุ่มเกรดตามความชำนาญคราฟ แบตจากร้านและแบตเก่าไม่มีเกรดและนับเป็นธรรมดา เกรดหายากเดิมไม่ให้โบนัส ขั้นสุดยอดวิ่งได้ ${scooter} / ${car} ช่องเท่ากันทุกเกรด ประจุลดตามระยะที่รถวิ่งจริงเท่านั้น จอดไว้ไม่ลด`,
    table(
      ['แบตเตอรี่', 'Scooter เมื่อเต็ม', 'Premium เมื่อเต็ม', 'เวลาชาร์จจาก 0%', 'ชาร์จได้'],
      Object.entries(BATTERIES).flatMap(([type, { name }]) =>
        entriesOf(BATTERY_GRADES).map(([rarity, grade]) => [
          `${name} · ${grade.name}`,
          tiles(batteryRange({ type, rarity }, SCOOTER.id)),
          tiles(batteryRange({ type, rarity }, PREMIUM_CAR.id)),
          `${CHARGE_MINUTES} นาที`,
          `${batteryCycles({ type, rarity })} ครั้ง`,
        ]),
      ),
    ),
    'หน้าแบตบอกประจุละเอียดถึงทศนิยมหนึ่งตำแหน่ง และคิดระยะที่เหลือจากประจุของก้อนนั้น ข้อมูลโหลดเมื่อเปิดหน้าหรือทำรายการ ไม่ใช่ทุกวินาที แบตหมดระหว่างขี่ ตัวละครจะลงจากรถเอง',
  );
}

/**
 * A partly charged battery waits only for what it lacks but still spends a whole cycle. With 10
 * minutes for a full charge, one at 50% waits 5.
 */
function charging(): Markup {
  // `max` counts the free first slot too. The title says “three” in words, so it must be changed
  // along with this figure.
  const { secondGold, secondDiamonds, thirdDiamonds, secondMaterials, max } = GARAGE_CHARGE_SLOTS;
  // Only the second slot has a table of materials, because the third is opened with diamonds
  // alone.
  return chapter(
    'ฝากชาร์จที่ช่างบอย: สามช่อง',
    `คุยกับช่างบอยแล้วกด “ฝากชาร์จแบตเตอรี่” ช่องแรกใช้ฟรีตั้งแต่ต้น ช่องที่ 2 สร้างด้วย ${number(secondGold)} ทองกับวัสดุด้านล่าง หรือเปิดด้วย ${secondDiamonds} เพชร ช่องที่ 3 ใช้ ${thirdDiamonds} เพชร มีได้รวม ${max} ช่อง และเปิดแล้วเป็นของคุณถาวร`,
    partsTable('วัสดุสร้างช่องที่ 2', secondMaterials),
    `ช่องละ 1 ก้อน เลือกแบตในกระเป๋าที่ยังไม่เต็มและยังเหลือรอบชาร์จ ระบบหาช่องว่างให้ ไม่มีค่าบริการ ก้อนที่เหลือประจุอยู่ก็ฝากได้ รอเท่าส่วนที่ขาด เช่น ขั้นต้นที่เหลือ 50% รอ ${CHARGE_MINUTES / 2} นาที แต่นับเป็นหนึ่งรอบเหมือนกัน`,
    `ระหว่างชาร์จ แบตออกจากกระเป๋าและช่องไม่ว่างจนกว่าจะรับคืน หลัง ${seconds(BATTERY_EARLY_COLLECT_MS)} วินาทีถอนคืนได้ทุกเมื่อพร้อมประจุที่ได้แล้ว จาก 0% เต็มใน ${CHARGE_MINUTES} นาที ตอนรับคืนต้องมีช่องและน้ำหนักพอ ครบรอบชาร์จแล้วยังใช้ประจุที่เหลือได้ แต่ชาร์จอีกไม่ได้`,
  );
}

/**
 * No figure here comes from the rules, so a change in how batteries move between vehicles must be
 * carried over by hand.
 */
const installing = (): Markup =>
  chapter(
    'ใส่และถอดแบตแยกคัน',
    'ในหน้าของรถ เลือกแบตแล้วกด “ใส่แบตเตอรี่คันนี้” ก้อนที่อยู่ในอีกคันจะย้ายมาทันทีถ้าไม่ได้ขี่อยู่ กด “ถอดแบตเตอรี่” เพื่อเอาออก เปลี่ยนแบตได้หลังท่าลงรถจบแล้วเท่านั้น และแบตที่ใส่อยู่ยังนับเป็นของในกระเป๋า',
    'รถ Premium ต้องมีทั้ง Premium ที่ยังใช้ได้และแบตที่มีประจุ ถ้า Premium หมดระหว่างขี่ รถจะหยุดและคุณลงจากรถ ถ้าปุ่มลัดตั้งไว้ที่รถ Premium ปุ่มจะกลับไปเรียก Scooter ที่คุณมี',
  );

/**
 * The Scooter's times of getting on and off stand for all three vehicles, which needs them to be
 * equal.
 */
const riding = (): Markup =>
  chapter(
    'ขึ้นรถและความเร็ว',
    `รถทั้งสามขึ้นใน ${seconds(SCOOTER.mountMs)} วินาที ลงใน ${seconds(SCOOTER.dismountMs)} วินาที ขี่ในอาคารไม่ได้และโจมตีระหว่างขี่ไม่ได้ ความเร็ว ${PACE} ไม่เพิ่มตามบัฟ ตัวละครและชุดที่สวมยังเห็นอยู่บนรถ แต่ละคันมีเสียงเครื่องของตัวเอง ปรับได้ในการตั้งค่าเสียง`,
  );

/**
 * Slots and units are given apart and not multiplied, because a slot takes a single kind: mixed
 * goods fill the slots sooner than their total suggests.
 */
const storage = (): Markup =>
  chapter(
    'ที่เก็บของ Scooter และรถ Premium',
    `ใต้เบาะ Scooter มี ${SCOOTER_CARGO.slots} ช่อง ช่องละไม่เกิน ${SCOOTER_CARGO.unitsPerSlot} ชิ้นชนิดเดียวกัน ระหว่างขี่ ของที่เก็บจากพื้นเข้ารถก่อน ถ้าเต็มก็ทิ้งไว้ที่เดิม ย้ายของเข้าออกได้ในหน้าของ Scooter ส่วนรถ Premium ไม่มีที่เก็บของ และเก็บของจากพื้นระหว่างขี่ไม่ได้`,
  );

/**
 * The first paragraph lists only what the garage sells, the cards every type that can be crafted.
 * Each offer must therefore have its entry in `BATTERIES`, and each battery its recipe in
 * `RECIPES`, or drawing the page throws.
 */
const buying = (): Markup =>
  chapter(
    'ซื้อและคราฟแบตเตอรี่',
    markup`<p><span>ช่างบอยขาย</span> ${joined(
      Object.entries(GARAGE_BATTERY_OFFERS).map(
        ([type, { price, dailyLimit }]) =>
          markup`<span>${BATTERIES[type]!.name}</span> <span>${`${number(price)} ทอง วันละ ${dailyLimit} ก้อน`}</span>`,
      ),
      ' · ',
    )}</p>`,
    'โควตาเริ่มใหม่ตอนเที่ยงคืนเวลาไทย แบตที่ซื้อไม่มีประจุ ทุกขั้นคราฟได้กับช่างเอกเมื่อเลเวลและวัสดุพร้อม',
    markup`<div class="grid">${Object.entries(BATTERIES).map(
      ([type, { name, level, materials }]) => markup`
        <article class="card"><h3>${name}</h3>
          <p>${`Lv.${level} · ค่าคราฟ ${number(RECIPES[type]!.fee)} ทอง · ชาร์จได้ ${cyclesOf(type)} ครั้ง`}</p>
          ${partsTable('วัสดุ', materials)}</article>`,
    )}</div>`,
  );

/** Charging cycles of a battery, which depend on the grade only for the best type. */
function cyclesOf(type: string): string {
  // The type alone settles the number here, so no grade is passed.
  if (type !== ULTIMATE) return String(batteryCycles(type));
  // There must be at least one grade: the smallest of none is Infinity, which would be printed.
  const cycles = Object.values(DIVINE_BATTERY_CYCLES);
  // Grades worth 4, 6 and 5 cycles would read “4–6”, whatever their order in the record.
  return `${Math.min(...cycles)}–${Math.max(...cycles)}`;
}

/**
 * The answers repeat conditions from `charging`, `installing` and `riding` in other words, so a
 * change there has to be made here as well.
 */
const questions = (): Markup =>
  chapter(
    'คำถามที่พบบ่อย',
    markup`
      <h3>ทำไมกดขึ้นรถไม่ได้?</h3>
      <p>ดูว่ารถปลดล็อกแล้ว ใส่แบตที่มีประจุ คุณอยู่กลางแจ้ง และลงจากรถครั้งก่อนเสร็จแล้ว รถ Premium ต้องมี Premium ด้วย</p>
      <h3>แบตเหลือ 0 รอบแล้วเป็นอย่างไร?</h3>
      <p>ใช้ประจุที่เหลือจนหมดได้ แต่ชาร์จอีกไม่ได้</p>
      <h3>ทำไมชาร์จเต็มแล้วยังรับไม่ได้?</h3>
      <p>ดูช่องและน้ำหนักกระเป๋า แบตรออยู่ที่อู่และไม่หาย แต่ช่องนั้นจะไม่ว่างจนกว่าคุณจะรับคืน</p>`,
  );
