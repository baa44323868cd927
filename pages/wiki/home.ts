/*
 * Renders the wiki's first page from fixed Thai text and live counts: topic links, totals, three
 * common questions, a table of Epic materials, the world chart, the workshop and first steps. The
 * link lists are plain tuples, so adding an entry needs no new markup. The chart is drawn in two
 * stages, since worldChart is part of the content and startChart is handed over as the page's
 * start hook.
 */
import { MAPS } from '../../shared/world/world.ts';
import { DROP_CHANCE_MULTIPLIER } from '../../shared/enemies/loot.ts';
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import { MATERIAL_ITEMS } from '../../shared/crafting/crafting.ts';
import { BOSS_MATERIALS } from '../../shared/enemies/bosses.ts';
import { counts, encounterById, OBJECTS, sourcesByItem, WORKSHOP } from '../../shared/encyclopedia/wiki.ts';
import { startChart, worldChart } from './atlas.ts';
import { cards, itemName, link, mapLink, type Page, pct, spot, stats, table, url } from './page.ts';
import { bestDrop, workshopText } from './sources.ts';

/** The first page: links to all topics, and where to find the best materials. */

const ROADS = [
  ['maps', 'สำรวจแผนที่ →'],
  ['recipes', 'หาอุปกรณ์ที่จะคราฟ →'],
  ['enhancement', 'สแต็กตีบวกและโอกาสสำเร็จ →'],
  ['salvage', 'วิธีย่อยอุปกรณ์และเรทวัสดุ →'],
  ['mastery', 'ระบบความชำนาญและจัดอันดับ →'],
  ['market', 'ตลาดผู้เล่นและภาษี →'],
  ['groups', 'ระบบกลุ่มและ Passive →'],
  ['dungeon', 'ดันเจี้ยน →'],
  ['fishing', 'ระบบตกปลา →'],
] as const;

/**
 * Order within a tuple matters: the label above the title, the topic to link to, the question, the
 * answer. The topic has to be one that link understands.
 */
const QUESTIONS = [
  ['01 / FIND', 'items', 'ไอเทมนี้หาได้ที่ไหน?', 'ค้นไอเทม ดูผลใช้งาน ร้านที่ขาย มอนสเตอร์ที่ดรอป และสูตรที่ใช้วัสดุชิ้นนั้น'],
  ['02 / EXPLORE', 'maps', 'แผนที่นี้มีอะไรบ้าง?', 'เส้นทางจากเมืองประเวศ รายชื่อมอนสเตอร์ทุกเลเวล บอส จุดเกิด และของที่หาได้'],
  ['03 / CRAFT', 'recipes', 'คราฟอะไร ต้องใช้อะไร?', 'วัตถุดิบครบทุกชิ้น รวมชิ้นส่วนบอส ค่าคราฟ เลเวล และจำนวนผลลัพธ์'],
] as const;

/**
 * Built while the module loads, so the map street must exist with a levelRange by then, or
 * importing this module fails. A range of 1 and 3 is shown as Lv.1–3.
 */
const FIRST_STEPS = [
  ['guide', '', 'เตรียมอาหาร ยา และเข้าใจกติกาสัมภาระ'],
  ['map', 'street', `เริ่มสำรวจถนนร้าง Lv.${MAPS.street!.levelRange!.join('–')}`],
  ['recipes', '', 'เก็บวัสดุแล้วกลับมาเลือกสูตรคราฟ'],
] as const;

/**
 * Calls its two helper functions on each render, while worldChart is a value that was prepared on
 * import. Keep start together with the chart: they belong to the same pair from the atlas module.
 */
export const home = (): Page => ({
  content: markup`
    <section class="wiki-hero">
      <p class="eyebrow" translate="no">THE SURVIVOR'S HANDBOOK</p>
      <h1>ทุกเส้นทาง ทุกชิ้นส่วน<br />ก่อนก้าวออกจากเมือง</h1>
      <p class="lead">รู้ว่าจะไปที่ไหน ล่าตัวอะไร และเก็บของชิ้นไหนกลับมาคราฟ คู่มือโลก Vesperun ในที่เดียว</p>
      <p class="roads">${ROADS.map(([type, label]) => markup`<a class="button-quiet" href="${url(type)}">${label}</a>`)}</p></section>
    ${stats([
      [counts.items, 'ไอเทมทั้งหมด'],
      [counts.maps, `แผนที่ · ภายนอก ${counts.outdoors} / อาคาร ${counts.interiors}`],
      [`${counts.monsters} + ${counts.bosses}`, 'มอนสเตอร์ทั่วไป + บอส'],
      [counts.recipes, 'สูตรคราฟ'],
    ])}
    <h2>เริ่มจากสิ่งที่อยากรู้</h2>
    ${cards(
      QUESTIONS.map(
        ([eyebrow, type, question, answer]) => markup`
          <article class="card"><p class="eyebrow" translate="no">${eyebrow}</p>
            <h2>${link(type, '', question)}</h2><p>${answer}</p></article>`,
      ),
    )}
    ${epicMaterialGuide()}
    <h2>โลกที่เชื่อมถึงกัน</h2>${worldChart}
    <h2>คราฟที่ไหน</h2>${workshopCard()}
    <h2>ก่อนออกเดินทางครั้งแรก</h2>
    <ol class="steps">${FIRST_STEPS.map(([type, id, label]) => markup`<li>${link(type, id, label)}</li>`)}</ol>`,
  start: startChart,
});

/**
 * Names and floor plan are fixed prose; only the workshop text and the door's coordinates come
 * from data, so moving the door needs no change here.
 */
function workshopCard(): Markup {
  // Takes the first object that leads to the workshop's map. At least one must exist, and if there
  // were several, the others would go unmentioned.
  const door = OBJECTS.find(({ destination }) => destination?.mapId === WORKSHOP.mapId)!;
  return markup`
    <article class="card"><h3>โรงคราฟช่างเอก · เมืองประเวศ</h3>
      <p>${workshopText}</p>
      <p>${`เข้าประตูโรงคราฟที่พิกัด ${spot(door)} แล้วคุยกับช่างเอก คราฟกับช่างเอก · ตีบวกและซ่อมกับช่างมุกในอาคารเดียวกัน`}</p>
      <p>ยาและชูกำลังให้เภสัชก้องปรุงที่ร้านยาในเมืองเดียวกัน</p>
      ${link('recipes', '', 'เปิดสูตรทั้งหมด →')}</article>`;
}

/** All Epic materials, each with the enemy that drops it most often. */
function epicMaterialGuide(): Markup {
  // Merges both material tables before filtering. An id found in both keeps the boss version,
  // because that table is spread last. Every Epic id also needs a list in sourcesByItem; if
  // bestDrop finds no drop in it, the material stays in the table with a note instead of a place.
  const epics = Object.entries({ ...MATERIAL_ITEMS, ...BOSS_MATERIALS }).filter(([, { rarity }]) => rarity === 'Epic');
  return markup`
    <h2>ฟาร์มวัสดุคราฟ Rare และ Epic</h2>
    <p class="muted">ใช้สูตรดรอปวัสดุแบบถ่วงน้ำหนักดั้งเดิมแล้วเพิ่มโอกาสสุ่ม ${DROP_CHANCE_MULTIPLIER} เท่า Rare และ Epic ส่วนใหญ่ยังมีโอกาสต่ำกว่า 2% ต่อชิ้น แต่สายรัดหนังและชิ้นส่วนเฉพาะบอสสูงกว่าตามสูตรเดิม กดชื่อวัสดุเพื่อดูอัตราจริงตามมอนสเตอร์และแผนที่ วัสดุทุกระดับใช้สองรอบสุ่มและอาจได้ชิ้นเดียวกัน 2 ชิ้น</p>
    ${table(
      ['วัสดุ Epic', 'จุดฟาร์มตัวอย่าง', 'โอกาส / ตัว'],
      epics.map(([id]) => {
        const drop = bestDrop(sourcesByItem[id]!);
        if (!drop) return [itemName(id), 'ยังไม่มีจุดดรอป', '—'];
        const place = markup`${link('encounter', drop.encounter, encounterById[drop.encounter]!.name)} · ${mapLink(drop.mapId)}`;
        return [itemName(id), place, pct(drop.chance)];
      }),
    )}`;
}
