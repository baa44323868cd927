/*
 * Builds the fixed feature article on the samurai dungeon as one piece of markup. The story is a
 * list of sections, each a heading followed by its paragraphs, and is mapped to h3 and p elements.
 * The advice below it takes its numbers from the shared dungeon, set and item rules, so a change
 * of those rules reaches the text without an edit here. The function binds no events: it only
 * writes the classes and data attributes by which renderTownNews finds the buttons.
 */
import { ITEMS } from '../../../../shared/items/rules.ts';
import { SAKURA_LOOT_TEXT, SAKURA_SET, SAMURAI } from '../../../../shared/dungeon/samurai-dungeon.ts';
import type { LATEST_TOWN_NEWS } from '../../../../shared/town/town-news.ts';
import { type Markup, markup } from '../../../kit/drawing/markup.ts';
import { keyPrice } from '../../../map/dungeon-atlas.ts';

/** The article about the dungeon under the sword school, with advice for parties. */

const STORY: [heading: string, ...paragraphs: string[]][] = [
  [
    'ข่าวที่พี่ต้นเกือบไม่ได้กลับมาเขียน',
    'คืนนั้นพี่ต้นตั้งใจแค่เอาข้าวกล่องไปส่งยามคลองเตย ทางลัดที่ใกล้ที่สุดเลียบคุ้งน้ำหลังโกดัง ผ่านประตูไม้เก่าที่แกะกลีบซากุระไว้ครึ่งดอก อีกครึ่งหายไปพร้อมประตูบานข้างๆ',
    'หลังเที่ยงคืนสิบสองนาที มีเสียงดาบออกจากฝักดังมาจากโรงฝึกที่มืดสนิท ช้า เรียบร้อย และสุภาพเกินกว่าจะเป็นซอมบี้ พี่ต้นก้มหัวขอโทษประตูตามมารยาท แล้ววิ่ง',
    'รุ่งเช้าพี่ต้นกลับไปเก็บกล้อง ข้าวกล่องยังวางอยู่หน้าประตู ปิดฝาสนิท ข้างกันมีตะเกียบคู่หนึ่งวางขนานอย่างตั้งใจ จนวันนี้ยังไม่มีใครยอมรับว่าเป็นคนวาง',
  ],
  [
    'คำสาบานที่ไม่ยอมตาย',
    'คนเก่าแก่ริมคุ้งจำขุนดาบอาคุมะได้ดี เขาสอนเด็กทั้งซอยให้ถือไม้ไผ่ก่อนถือความโกรธ คืนที่เมืองแตก เขายืนขวางประตูจนคนสุดท้ายลงเรือ แล้วจึงก้มมองรอยกัดบนแขนตัวเอง',
    'ศิษย์ที่รอดผนึกครูไว้ใต้สำนักทั้งน้ำตา ร่างนั้นติดเชื้อไปนานแล้ว แต่คำสัตย์ยังไม่ปล่อยมือจากด้ามดาบ ทุกคืนเขาจึงลุกขึ้นมาเฝ้าประตูที่ไม่มีใครต้องหนีผ่านอีก',
  ],
  [
    'สามห้อง ก่อนถึงดาบสุดท้าย',
    'ทางลงมีห้องผนึกขวางอยู่สามห้อง สลับลำดับทุกครั้งที่มีคนเปิดประตู ราวกับสำนักไม่อยากให้ใครท่องจำทางไปหาครู',
    'ห้องหนึ่งให้ยืนรวมกันในวงผนึกแล้วรับซอมบี้เป็นระลอก ห้องหนึ่งให้หัวหน้าเลือกตรอกซ้ายหรือขวา ซึ่งไม่มีทางไหนง่ายกว่ากันเลย อีกห้องมีผนึกสามจุดที่ต้องมีคนยืนเฝ้า ทั้งที่ไม่มีใครอยากยืน',
    'พ้นสามห้องนั้นคือขุนดาบอาคุมะ เขาโค้งคำนับก่อนเสมอ พี่ต้นแนะนำให้โค้งตอบ แล้วรีบเงยหน้า',
    'คนคลองเตยพูดตรงกันว่าไม่มีใครลงไปเพื่อฆ่าครู ลงไปเพื่อบอกว่าทุกคนหนีพ้นแล้ว วางดาบได้แล้ว',
  ],
];

/** Numbers of pieces, listed like "3, 5 and 7". */
const PIECES = SAKURA_SET.bonuses.map(({ pieces }) => pieces);
/**
 * Taking the last number out of PIECES leaves the ones to be joined by commas, while this one
 * follows the word for "and". Bonuses at 3, 5 and 7 pieces give PIECES 3 and 5 and LAST 7. As pop
 * shortens the array, it has to run once at module level; inside the function each call would lose
 * another number.
 */
const LAST = PIECES.pop();

/** The article's markup; the panel that shows it must bind its buttons. */
export function sakuraNewsArticle(news: typeof LATEST_TOWN_NEWS): Markup {
  // maxMs is in milliseconds and is divided by 60,000 for the text, so 900,000 reads as 15
  // minutes. releaseReady only picks the bold line about the opening; the rest of the advice is
  // shown in both cases.
  const { minLevel, minPlayers, maxPlayers, maxMs, releaseReady } = SAMURAI;
  // The hooks that must survive a redesign are .town-news-poster, data-news-map and
  // data-news-close. The katana's entry in ITEMS and at least one set bonus must exist, since both
  // are read without a check and a missing one throws while the article is built.
  return markup`
    <header><span class="town-news-eyebrow">ข่าวจากคุ้งคลองเตย / แฟ้มเงาซากุระ</span><time>${news.date}</time>
      <h2>${news.title}</h2>
      <p>พี่ต้นออกไปส่งข้าวกล่อง แต่กลับมาพร้อมเสียงดาบจากโรงฝึกที่ร้างมาตั้งแต่คืนเมืองแตก</p></header>
    <button type="button" class="town-news-poster sakura-news-poster"
      style="--dojo-promo: url('${news.promoBackground}')">
      <img src="${news.image}" alt="${news.imageAlt}" width="192" height="192" />
      <span class="town-news-headline"><small>ดันเจี้ยนซามูไรซอมบี้</small><strong>เงาซากุระ<br />คุ้งคลองเตย</strong></span>
      <span class="town-news-zoom">แตะเพื่อขยายภาพ</span></button>
    <div class="town-news-copy">
      ${STORY.map(
        ([heading, ...paragraphs]) => markup`<h3>${heading}</h3>${paragraphs.map((text) => markup`<p>${text}</p>`)}`,
      )}
      <h3>เตรียมตัวก่อนลงสำนัก</h3>
      <p>แนะนำ Lv.${minLevel}–10 · ปาร์ตี้ ${minPlayers}–${maxPlayers} คน · รอบละไม่เกิน ${maxMs / 60_000} นาที · ชวนกันได้เมื่ออยู่ในห้องสำนักเดียวกัน · หัวหน้าใช้กุญแจ 1 ดอกสำหรับทั้งปาร์ตี้ · คราฟกุญแจที่ช่างเอก: ${keyPrice()}</p>
      <p>${SAKURA_LOOT_TEXT}</p>
      <p>เซ็ต Lv.${ITEMS.sakuraKatana!.minLevel} “${SAKURA_SET.name}” · โบนัสที่ ${PIECES.join(', ')} และ ${LAST} ชิ้น · ${SAKURA_SET.bonuses.at(-1)!.label} · ตายไม่ได้รางวัล · ไม่มีเวลารอหลังชนะหรือแพ้</p>
      <p class="town-news-route"><strong>${releaseReady ? 'เปิดให้ลงดันเจี้ยน' : 'เผยโฉมดันเจี้ยนใหม่ · ยังอยู่ระหว่างพัฒนา'}</strong><br />ทางเข้าสำนักอยู่ด้านล่างของแผนที่คลองเตย เปิดแผนที่แล้วเลือกแท็บ “ดันเจี้ยน” เพื่ออ่านรายละเอียดและเดินไปที่นั่น</p>
    </div>
    <div class="town-news-actions">
      <button type="button" class="button" data-news-map>เปิดแผนที่ · เลือกดันเจี้ยน</button>
      <button type="button" class="button-quiet" data-news-close>เก็บข้าวกล่องไว้ก่อน</button></div>`;
}
