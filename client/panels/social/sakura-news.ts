/*
 * Builds the news article about the samurai dungeon as markup. The story is fixed text, while the
 * facts below it are put together from the shared dungeon, recipe and item data, so most numbers
 * follow the rules of the game. `sakuraNewsArticle` frames both with the poster and the buttons;
 * it attaches no handlers itself.
 */
import { SAKURA_LOOT_TEXT, SAKURA_SET, SAMURAI } from '../../../shared/dungeon/samurai-dungeon.ts';
import { RECIPES } from '../../../shared/items/customization.ts';
import { ITEMS } from '../../../shared/items/rules.ts';
import type { LATEST_TOWN_NEWS } from '../../../shared/town/town-news.ts';
import { type Markup, markup } from '../../kit/markup.ts';
import { getLocale } from '../../language/i18n.ts';

/** The reporter's story of the sword school, and what a party should know before it goes down. */

type Chapter = readonly [heading: string, ...paragraphs: string[]];

/**
 * Each chapter begins with its heading, and every further string becomes a paragraph of its own,
 * so text can be added without touching the drawing code.
 */
const STORY: readonly Chapter[] = [
  [
    'ข่าวที่พี่ต้นเกือบไม่ได้กลับมาเขียน',
    'ผมไปคุ้งคลองเตยเพราะได้ยินว่ามีคนฟันดาบหลังเที่ยงคืน คิดว่าคงเป็นวัยรุ่นซ้อมกัน เอาข้าวกล่องไปฝากด้วยสองกล่อง',
    'ประตูสำนักเปิดอยู่ ข้างในไม่มีใคร มีแต่รองเท้าแตะเรียงกันเป็นระเบียบสิบสองคู่ กับเสียงฝีเท้าจากใต้พื้น ก้าวแล้วหยุด ก้าวแล้วหยุด เหมือนคนสอนนักเรียนที่ไม่เหลืออยู่แล้ว',
    'ผมวางข้าวกล่องไว้หน้าประตู แล้วเดินกลับแบบที่นักข่าวเรียกว่าเดิน แต่คนอื่นเรียกว่าวิ่ง',
  ],
  [
    'คำสาบานที่ไม่ยอมตาย',
    'คนแถวนั้นเล่าว่าครูใหญ่ชื่ออาคุมะ คืนที่เมืองแตกเขายืนขวางประตูคนเดียวให้เด็ก ๆ หนีลงเรือ เขารักษาสัตย์ครบทั้งเจ็ดข้อ ยกเว้นข้อที่ว่าจะกลับบ้าน',
    'ตอนศิษย์ย้อนมาหา ครูจำใครไม่ได้แล้ว แต่ยังจำท่าดาบได้ทุกท่า พวกเขาจึงผนึกครูไว้ใต้สำนัก และไม่มีใครกล้าเก็บรองเท้าคู่ที่สิบสอง',
  ],
  [
    'สามห้อง ก่อนถึงดาบสุดท้าย',
    'ทางลงมีสามห้อง ลำดับไม่เคยเหมือนเดิม ศิษย์ตั้งไว้กันคนเข้า หรือกันครูออก เรื่องนี้ยังเถียงกันอยู่',
    'ห้องหนึ่งต้องยืนรวมกันกลางวงผนึกก่อน แล้วค่อยรับแขกที่มาทีละเวฟ ใครเดินเล่นคนเดียว วงจะไม่ติด',
    'ห้องหนึ่งให้หัวหน้าเลือกซ้ายหรือขวา ไม่มีทางไหนง่ายกว่า มีแต่ทางที่ได้โทษกันทีหลัง',
    'อีกห้องมีวงผนึกสามจุด ต้องช่วยกันยืนให้ครบ แล้วประตูสุดท้ายจะเปิดไปหาคนที่รอคู่ซ้อมมานานเกินไป',
  ],
];

const chapter = ([heading, ...paragraphs]: Chapter): Markup =>
  markup`<h3>${heading}</h3>${paragraphs.map((paragraph) => markup`<p>${paragraph}</p>`)}`;

/**
 * The caller has to handle the presses: `data-news-map` and `data-news-close` mark the two buttons
 * at the foot, and the poster is itself a button for enlarging the picture.
 */
export function sakuraNewsArticle({ date, title, image, imageAlt, promoBackground }: typeof LATEST_TOWN_NEWS): Markup {
  return markup`
    <header><span class="town-news-eyebrow">ข่าวจากคุ้งคลองเตย / แฟ้มเงาซากุระ</span><time>${date}</time>
      <h2>${title}</h2><p>มีคนยังซ้อมดาบอยู่ใต้สำนัก ทั้งที่ไม่มีใครเรียนแล้ว</p></header>
    <button type="button" class="town-news-poster sakura-news-poster" style="--dojo-promo: url(${promoBackground})" aria-label="ขยายภาพสำนักดาบคุ้งซากุระ">
      <img src="${image}" alt="${imageAlt}" width="192" height="192" />
      <span class="town-news-headline"><small>ดันเจี้ยนซามูไรซอมบี้</small><strong>เงาซากุระ<br />คุ้งคลองเตย</strong></span>
      <span class="town-news-zoom">แตะเพื่อขยายภาพ</span></button>
    <div class="town-news-copy">${STORY.map(chapter)}<h3>เตรียมตัวก่อนลงสำนัก</h3>${facts()}</div>
    <div class="town-news-actions"><button type="button" class="button" data-news-map>เปิดแผนที่ · เลือกดันเจี้ยน</button>
      <button type="button" class="button-quiet" data-news-close>เก็บข้าวกล่องไว้ก่อน</button></div>`;
}

function facts(): Markup {
  const { minLevel, minPlayers, maxPlayers, maxMs, releaseReady, key } = SAMURAI;
  // The dungeon's key must have an entry in `RECIPES`, and each material one in `ITEMS`; without
  // them building the article throws.
  const { materials, fee } = RECIPES[key]!;
  // Lists the cost of crafting one key, materials first and the fee last. Three of one material
  // and a fee of 5000 would read as its name with 3, a dot, then 5,000 with the word for gold,
  // grouped as the locale does.
  const bill = [
    ...Object.entries(materials).map(([type, count]) => `${ITEMS[type]!.name} ${count}`),
    `${fee.toLocaleString(getLocale())} ทอง`,
  ].join(' · ');
  const { name, bonuses } = SAKURA_SET;
  // Bonuses at two and four pieces would read "2 / 4". Further down only the label of the last
  // bonus is shown, so the order of `bonuses` decides which one readers see.
  const pieces = bonuses.map((bonus) => bonus.pieces).join(' / ');
  // The upper level 10 and the single key per party are written into the text and don't follow
  // `SAMURAI`. The time limit does: 900,000 ms would show as 15 minutes. `releaseReady` changes
  // only the announcement in the last paragraph.
  return markup`
    <p>แนะนำ Lv.${minLevel}–10 · ทีม ${minPlayers}–${maxPlayers} คน · รอบละไม่เกิน ${maxMs / 60_000} นาที</p>
    <p>ชวนกันได้เมื่ออยู่ในห้องสำนักเดียวกัน หัวหน้าใช้กุญแจ 1 ดอกต่อทั้งทีม คราฟกุญแจได้ที่ช่าง</p>
    <p>${bill}</p>
    <p>${SAKURA_LOOT_TEXT}</p>
    <p>ชุด Lv.10 “${name}” มีโบนัสเมื่อสวม ${pieces} ชิ้น</p>
    <p>${bonuses.at(-1)!.label}</p>
    <p>ตายระหว่างทางไม่ได้รางวัล แพ้หรือชนะก็ลงใหม่ได้ทันที</p>
    <p class="town-news-route"><strong>${releaseReady ? 'เปิดให้ลงดันเจี้ยน' : 'เผยโฉมดันเจี้ยนใหม่ · ยังอยู่ระหว่างพัฒนา'}</strong><br />ทางเข้าสำนักอยู่ด้านล่างของแผนที่คลองเตย เปิดแผนที่แล้วเลือกแท็บดันเจี้ยน ดูรายละเอียดและให้ตัวละครเดินไปเองได้เลย</p>`;
}
