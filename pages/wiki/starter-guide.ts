/*
 * Draws the beginner's guide: first steps, places in town, the crafting loop, loot rights, death
 * and the medic's quests. guidePage puts the sections together and calls drops, deaths and medic,
 * which read their numbers from the shared rules and quests. Durations there are in milliseconds
 * and are converted by the small helpers at the top. The sentences are fixed, so a change in how a
 * rule works needs new wording here, while a changed number does not. The page has nothing to
 * start.
 */
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import { HUNGER_DETAILS, HUNGER_STARVATION } from '../../shared/body/hunger-guide.ts';
import { RULES } from '../../shared/items/rules.ts';
import { MEDIC_FOLLOWUPS, MEDIC_REWARD, questLists } from '../../shared/story/quests.ts';
import { MAPS, OBJECTS } from '../../shared/world/world.ts';
import { heading, itemLink, joined, link, mapLink, type Page, pct, spot } from './page.ts';
import { dropNote, workshopText } from './sources.ts';

/** A guide to the first evening. */

const seconds = (ms: number): number => ms / 1000;
/**
 * Fractions are kept, not rounded: 90,000 ms reads as 1.5 minutes.
 */
const minutes = (ms: number): number => ms / 60_000;
const hours = (ms: number): number => ms / 3_600_000;

/**
 * The set drops a repeated bound, so a range of 5 to 5 reads "Lv.5" and one of 1 to 5 reads
 * "Lv.1–5". The map id must exist in MAPS.
 */
const levelsOf = (mapId: string): string => `Lv.${[...new Set(MAPS[mapId]!.levelRange)].join('–')}`;

/** Places in town, with the person who serves there if there are several. */
const TOWN_PLACES: readonly (readonly [mapId: string, use: string, who?: string])[] = [
  ['shop-inside', ': อุปกรณ์พื้นฐานและวัสดุ'],
  ['pharmacy-inside', ': ยา เซรุ่ม และชุดรักษา'],
  ['shelter', ': กินอาหาร / แลกอาหารใส่กระเป๋าที่หน้าร้าน', 'ข้าวกะเพราป้ามาลี'],
  ['workshop-inside', ': คราฟ ตีบวก และซื้อวัสดุบางชนิด'],
  ['headquarters-inside', ': ฝาก / ถอนของ'],
  ['inn-inside', ': พักฟื้น · ตั้งจุดเซฟที่ลานออกกำลังกาย'],
];

/**
 * In the list of town places, the person comes before the map link and the use after it, which is
 * why each use text begins with a colon. The line break is put before every place but the first,
 * so none is left at the end.
 */
export const guidePage = (): Page => ({
  content: markup`
    ${heading('คู่มือเริ่มต้น', 'เตรียมตัวในเมือง ออกสำรวจ และกลับมาพร้อมของที่ต้องการ')}
    <p class="note">อยากขายของที่หาได้หรือซื้อจากผู้เล่นคนอื่น? ${link('market', '', 'อ่านคู่มือตลาดพ่อค้าเร่ ตั้งขาย ซื้อ ถอนของ และภาษี →')}</p>
    <div class="grid">
      <article class="card"><h2>เริ่มออกสำรวจ</h2>
        <p>เดินด้วย WASD หรือคลิกหรือแตะที่พื้น เลือกมอนสเตอร์แล้วสั่งโจมตี คลิกหรือแตะคนและประตูเพื่อคุยหรือเข้าไป</p>
        <p><span>เริ่มที่</span> ${mapLink('street')} ${levelsOf('street')} <span>แล้วค่อยไปต่อที่</span> ${joined(
          ['market', 'hospital', 'quarantine'].map(mapLink),
          ' / ',
        )}</p>
        <p><span>ฝั่งตะวันตกของเมืองเริ่มที่</span> ${mapLink('suanluang')} ${levelsOf('suanluang')}</p></article>
      <article class="card"><h2>แหล่งของในเมือง</h2>
        <p>${TOWN_PLACES.map(
          ([mapId, use, who], i) =>
            markup`${i > 0 && markup`<br />`}${who && markup`<span>${who}</span> · `}${mapLink(mapId)}<span>${use}</span>`,
        )}</p></article></div>

    <h2>วงจรการคราฟ</h2>
    <ol><li><span>เลือก</span> ${link('recipes', '', 'สูตรคราฟ')} <span>ตรวจเลเวล เงิน และจำนวนวัตถุดิบ</span></li>
      <li>กดชื่อวัสดุเพื่อดูร้านและมอนสเตอร์ที่ดรอป</li>
      <li>กดแผนที่เพื่อดูเส้นทางจากเมืองประเวศ</li>
      <li>นำวัสดุทั้งหมดกลับมาที่ ${workshopText}</li>
      <li>เว้นพื้นที่สัมภาระ คุยกับช่างเอกแล้วคราฟ ยาและชูกำลังให้เภสัชก้องในร้านยาปรุง</li></ol>
    ${drops()}${deaths()}${medic()}
    <h2>ขอบเขตของ Wiki</h2>
    <p class="muted">รายชื่อและตัวเลขอ่านจากข้อมูลเกมชุดเดียวกับที่เว็บนี้ใช้ ครบทุกไอเทมในกระเป๋า แผนที่ มอนสเตอร์ บอส สูตรคราฟ และเซ็ตอุปกรณ์ ส่วนชุดแฟชั่น สกิน และสัตว์เลี้ยงเป็นระบบแยกจากรายการไอเทม จุดเกิดคือพิกัดเริ่มต้น ไม่ใช่ตำแหน่งสดของมอนสเตอร์</p>`,
});

function drops(): Markup {
  // lootLife covers the whole time a pile exists, including the lock. The free period is therefore
  // the difference: a lock of 30 s and a life of 120 s would leave 90 s for everyone. questShare
  // is a fraction and goes through pct.
  const { lootLock, lootLife, questShare } = RULES;
  return markup`
    <h2>สิทธิ์ของดรอป</h2>
    <p>${`คนที่ทำดาเมจสะสมกับศัตรูตัวนั้นมากที่สุดเก็บได้ก่อน ${seconds(lootLock)} วินาที จากนั้นทุกคนเก็บได้อีก ${seconds(lootLife - lootLock)} วินาที กองของอยู่ได้รวม ${seconds(lootLife)} วินาที กล่องของเจ้าของเดียวกันที่อยู่ใกล้กันจะรวมเป็นกองเดียวและเริ่มนับใหม่จากครั้งล่าสุด นับเฉพาะดาเมจที่ลด HP จริง ถ้าเท่ากันคนที่เริ่มตีก่อนได้สิทธิ์ ผู้ช่วยที่ทำดาเมจอย่างน้อย ${pct(questShare)} ของ HP ศัตรูได้นับภารกิจด้วย`}</p>
    ${dropNote}`;
}

/**
 * Covers both ways to die, turning into a boss at full infection and a normal death, with what is
 * lost in each.
 */
function deaths(): Markup {
  // These are durations, and corpseLock has one for PvE and one for PvP zones. manyWorn and poor
  // are numbers of items and are printed without conversion: with manyWorn at 4, wearing 4 pieces
  // drops one and wearing 5 drops two.
  const { bossLife, corpseLife, corpseLock } = RULES;
  return markup`
    <h2>ความอิ่ม เชื้อ และการตาย</h2>
    <p>${HUNGER_DETAILS}</p><p>${HUNGER_STARVATION}</p>
    <p>${`เชื้อไม่เพิ่มเองตามเวลา และเซรุ่มช่วยลดได้ ครบ 100% เมื่อไร บอสจะมาแทนที่ศพพร้อมเงินและอุปกรณ์ที่สวมอยู่ซึ่งสุ่มไป ของที่ไม่ได้สวมยังอยู่ในกระเป๋า ล้มบอสแล้วเก็บของที่ตกเพื่อเอาคืน บอสอยู่ ${hours(bossLife)} ชั่วโมง`}</p>
    <p>${`ตายตามปกติ ของที่ไม่ได้สวมยังอยู่ในกระเป๋า เงินที่ถือกับอุปกรณ์ที่สวมซึ่งสุ่มไปจะตกอยู่กับศพ สวมไม่เกิน ${RULES.manyWorn} ชิ้นตก 1 ชิ้น มากกว่า ${RULES.manyWorn} ชิ้นตก 2 ชิ้น ไม่ได้สวมอะไรก็ไม่ตก ถ้ามีของทั่วไปติดตัวไม่เกิน ${RULES.poor} ชิ้น อุปกรณ์จะไม่ตก อุปกรณ์กิจกรรมที่ผูกกับตัวละครไม่ตกเลย และความชำนาญไม่หาย`}</p>
    <p>${`ศพอยู่ ${hours(corpseLife)} ชั่วโมง ล็อกไว้ให้เจ้าของ ${minutes(corpseLock.pve)} นาทีในเขต PvE และเขตปลอดภัย หรือ ${minutes(corpseLock.pvp)} นาทีใน PvPvE แผนที่ปัจจุบันเป็นเขตปลอดภัยและ PvE`}</p>`;
}

/**
 * Describes the medic's first quest and the ones that follow it. Targets and rewards are read from
 * the quest data, so they match the game.
 */
function medic(): Markup {
  // Relies on the first active quest of questLists, called without arguments, being the medic's
  // quest with an objective called 'kills'. Putting another quest first would show its number or
  // fail here.
  const kills = questLists().active[0]!.objectives.find(({ id }) => id === 'kills')!.total;
  // The crate's map and coordinates come from the world object 'supply', so moving the crate
  // updates the guide.
  const crate = OBJECTS.find(({ id }) => id === 'supply')!;
  const rewards = MEDIC_REWARD.items.map(([type, count]) => markup`${itemLink(type)} ×${count}`);
  // The follow-up quests are numbered in the order of MEDIC_FOLLOWUPS. The text says they are
  // taken in sequence, so the order of that list matters.
  return markup`
    <h2>ภารกิจแสงสุดท้ายของประเวศ</h2>
    <p>${`คุยกับหมอนิดในเมืองประเวศ กำจัดผู้ติดเชื้อ ${kills} ตัว แล้วไปเก็บ`} ${itemLink('supplies')} <span>จากลังที่</span> ${mapLink(crate.mapId)} ${spot(crate)} <span>นำกลับมาให้หมอ รางวัลคือ</span> ${joined(rewards, ' / ')} <span>${`และความชำนาญต่อสู้ +${MEDIC_REWARD.xp} XP`}</span></p>
    <h2>ภารกิจต่อเนื่องของหมอนิด</h2>
    <p>เปิดหลังจบภารกิจแรก รับและส่งตามลำดับ เริ่มนับหลังกดรับ กำจัดผู้ติดเชื้อในพื้นที่ที่ระบุแล้วกลับมารายงานหมอที่ ${mapLink('shelter')}</p>
    <ol>${MEDIC_FOLLOWUPS.map(
      ({ name, mapId, kills: count, xp }) =>
        markup`<li><span>${name}</span> · ${mapLink(mapId)} ${`· ${count} ตัว · ความชำนาญต่อสู้ +${xp} XP`}</li>`,
    )}</ol>
    <p>${link('medical', '', 'อ่านระบบความชำนาญการรักษาและพลังฮีล →')}</p>`;
}
