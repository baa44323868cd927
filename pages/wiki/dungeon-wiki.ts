/*
 * Builds the wiki's dungeon pages: the list, one guide, or a notice for an unknown id. A guide is
 * plain markup whose buttons carry data attributes, and `mountDungeonWiki` later gives them their
 * behaviour, so the names in both places must agree. The diagrams take their limits and times from
 * the shared rules of the game, so these figures follow a change there.
 */
import { itemIcon } from '../../client/icons/item-icons.ts';
import { openDialog } from '../../client/kit/dialog.ts';
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import { press } from '../../client/kit/pressing/press.ts';
import { SAKURA_RUN } from '../../shared/dungeon/sakura-run.ts';
import { SAKURA_HEART, SAMURAI } from '../../shared/dungeon/samurai-dungeon.ts';
import {
  DUNGEON_WIKI,
  dungeonWikiById,
  type DungeonWikiEntry,
  type GuideIllustration,
} from '../../shared/encyclopedia/dungeon-wiki.ts';
import { ITEMS } from '../../shared/items/rules.ts';
import { minutesAndSeconds } from '../../shared/kit/numbers.ts';
import { own } from '../../shared/kit/own.ts';
import { guideBody } from './guide-body.ts';
import { heading, type Page, url } from './page.ts';

/** Dungeons: a card for each, which leads to an illustrated guide. */

export function dungeonWikiPage(id: string): Page {
  // An empty id means the list. Only a guide gets a `start`, as the other two pages consist of
  // links and text.
  if (!id) return { content: hub() };
  const entry = dungeonWikiById(id);
  return entry ? { content: guide(entry), start: mountDungeonWiki } : { content: unknownDungeon };
}

/**
 * `as const` makes this a tuple of two, which TypeScript needs to accept it spread into the
 * arguments of `heading`.
 */
const PARENT = ['dungeon', 'ดันเจี้ยน'] as const;

const unknownDungeon = markup`
  ${heading('ไม่พบดันเจี้ยน', '', ...PARENT)}<p>คู่มือนี้ไม่มีอยู่ในรายการ</p>
  <a class="button-quiet" href="${url('dungeon')}">กลับรายการดันเจี้ยน</a>`;

/**
 * A function, since it uses `status` and `facts`, which are declared below and don't exist yet
 * while the module loads.
 */
const hub = (): Markup => markup`
  ${heading('ดันเจี้ยน', 'เลือกดันเจี้ยนเพื่ออ่านเงื่อนไข ห้องภารกิจ บอส และรางวัลของแต่ละแห่ง')}
  <p class="muted">${`คู่มือแยกตามดันเจี้ยน · ${DUNGEON_WIKI.length} แห่ง`}</p>
  ${DUNGEON_WIKI.map((entry) => {
    const { id, name, cover, description } = entry;
    const address = url('dungeon', id);
    return markup`
      <article class="card dw-card">
        <a href="${address}" aria-label="อ่านคู่มือ ${name}"><img src="${cover}" width="1536" height="1024" alt="" /></a>
        <div>${status(entry)}<h2><a href="${address}">${name}</a></h2><p>${description}</p>${facts(entry)}
          <a class="button" href="${address}">เปิดคู่มือพร้อมภาพประกอบ →</a></div></article>`;
  })}`;

const status = ({ releaseReady }: DungeonWikiEntry): Markup =>
  markup`<span class="tag ${releaseReady ? 'green' : 'gold'}">${releaseReady ? 'เปิดให้ลง' : 'อยู่ระหว่างพัฒนา'}</span>`;

/**
 * The ends of the party's range are joined by a dash: `[1, 4]` would read 1–4.
 */
const facts = ({ region, minLevel, party, duration }: DungeonWikiEntry): Markup => markup`
  <p class="dw-facts"><span>พื้นที่ <b>${region}</b></span><span>ระดับ <b>${minLevel}+</b></span>
    <span>ทีม <b>${`${party.join('–')} คน`}</b></span><span>เวลารวม <b>${`${duration} นาที`}</b></span></p>`;

/**
 * Contents, sections and illustrations are matched by index: button `i` leads to `dw-section-i`,
 * which shows `illustrations[i]` if there are any, so a section inserted in the middle needs its
 * place in the illustrations too. The contents are an ordered list with its own numbers, so a
 * title such as "2. Rooms" loses its "2. " there. `tabindex="-1"` lets a script focus the section
 * without making it a stop for the Tab key.
 */
const guide = (entry: DungeonWikiEntry): Markup => markup`
  <article class="dw-guide">${heading(entry.name, entry.guide.intro, ...PARENT)}
    <p>${status(entry)}</p>${facts(entry)}
    <p class="note">${
      entry.releaseReady ? 'ตรวจความพร้อมของทีมและกุญแจก่อนเริ่ม' : 'ยังไม่เปิดให้เริ่มรอบตามปกติ · คู่มือนี้แสดงกติกาปัจจุบันระหว่างพัฒนา'
    }</p>
    <details class="dw-contents" open><summary>สารบัญ · เลือกหัวข้อที่ต้องการอ่าน</summary>
      <ol>${entry.guide.sections.map(
        ({ title }, i) =>
          markup`<li><button type="button" data-chapter="dw-section-${i}">${title.replace(/^\d+\. /, '')}</button></li>`,
      )}</ol></details>
    ${entry.guide.sections.map(
      (section, i) => markup`
        <section id="dw-section-${i}" tabindex="-1"><h2>${section.title}</h2>
          ${entry.illustrations[i]?.map(illustration)}${guideBody(section)}
          <button type="button" class="dw-back" data-contents>↑ กลับสารบัญ</button></section>`,
    )}
    <a class="button-quiet" href="${url('dungeon')}">← ดันเจี้ยนทั้งหมด</a></article>`;

const captioned = (caption: string | undefined): Markup | undefined =>
  caption ? markup`<figcaption>${caption}</figcaption>` : undefined;

/**
 * Pictures, items and people have their own layouts; the remaining kinds are keys of `DIAGRAMS`
 * and share the last branch, so a new diagram needs tiles there but no new case.
 */
export function illustration(shown: GuideIllustration): Markup {
  switch (shown.kind) {
    case 'image':
      // The lightbox reads the address and caption from the button and the description from the
      // image inside it.
      return markup`
        <figure><button type="button" class="dw-picture" data-picture="${shown.src}" data-caption="${shown.caption}" aria-label="ขยายภาพ: ${shown.alt}">
            <img src="${shown.src}" width="1000" height="720" alt="${shown.alt}" loading="lazy" />
            <span>แตะเพื่อขยายภาพ ↗</span></button>${captioned(shown.caption)}</figure>`;
    case 'items':
      // Notes belong to ids by position. An id that isn't in `ITEMS` is shown as it is instead of
      // a name.
      return markup`
        <figure><div class="dw-tiles">${shown.ids.map(
          (id, i) => markup`
            <a href="${url('item', id)}">${itemArt(id)}<b>${own(ITEMS, id)?.name ?? id}</b>${
              shown.notes?.[i] && markup`<small>${shown.notes[i]}</small>`
            }</a>`,
        )}</div>${captioned(shown.caption)}</figure>`;
    case 'people':
      return markup`
        <figure><div class="dw-tiles">${shown.entries.map(
          ({ src, name, note }) => markup`
            <div><img src="${src}" width="192" height="192" alt="${name}" loading="lazy" /><b>${name}</b><small>${note}</small></div>`,
        )}</div>${captioned(shown.caption)}</figure>`;
    default:
      return markup`
        <ol class="dw-diagram" aria-label="${shown.kind === 'timeline' ? 'ลำดับเวลารอบดันเจี้ยน' : 'ขั้นตอนและเงื่อนไข'}">
          ${DIAGRAMS[shown.kind].map(
            ([mark, title, caption]) =>
              markup`<li><b>${mark}</b><strong>${title}</strong><small>${caption}</small></li>`,
          )}</ol>`;
  }
}

/**
 * The heart has a drawing made for the guide; other ids get their usual icon.
 */
const itemArt = (id: string): Markup =>
  id === SAKURA_HEART
    ? markup`<img src="/assets/dungeon-wiki-v1/heart.svg" width="64" height="64" loading="lazy" alt="สัญลักษณ์หัวใจสำหรับคู่มือ" />`
    : itemIcon(id);

const { minPlayers, maxPlayers, minLevel, maxMs } = SAMURAI;
const { roomMinMs, successAfterMs, disconnectMs } = SAKURA_RUN;
/**
 * Multiplies the least time of a room to get the earliest meeting with the boss: with 60,000 ms a
 * room it would be 180,000 ms. The first tile of the timeline says "three rooms" in words and has
 * to change along with this.
 */
const ROOMS = 3;

/**
 * The rules are in milliseconds, but `minutesAndSeconds` is given seconds: 90,000 becomes 90.
 */
const clock = (ms: number): string => minutesAndSeconds(ms / 1000);

type Tile = readonly [mark: string, title: string, caption: string];

/**
 * Read only when a guide is drawn, so `illustration` can stand above it. The key type names the
 * four kinds, and leaving one out is a type error. Minutes are plain divisions without rounding:
 * 600,000 ms gives 10, but 90,000 would give 1.5.
 */
const DIAGRAMS: Readonly<Record<'party' | 'timeline' | 'outcomes' | 'checklist', readonly Tile[]>> = {
  party: [
    ['1', 'สร้างปาร์ตี้', 'ลงคนเดียวหรือเชิญเพื่อนในสำนัก'],
    ['2', 'ตรวจความพร้อม', `${minPlayers}–${maxPlayers} คน · Lv.${minLevel}+ ทุกคน`],
    ['3', 'หัวหน้าใช้กุญแจ', '1 ดอกสำหรับทั้งทีม'],
    ['4', 'เข้าห้องส่วนตัว', `นับเวลา ${maxMs / 60_000} นาทีทันที`],
  ],
  timeline: [
    [clock(0), 'เริ่มรอบ', 'สามห้องสุ่มลำดับ'],
    [`${clock(ROOMS * roomMinMs)}+`, 'พบอาคุมะ', `แต่ละห้องอย่างน้อย ${roomMinMs / 1000} วินาที`],
    [`${clock(successAfterMs)}+`, 'จบสำเร็จได้', 'ฆ่าบอสแล้วและยังรอด'],
    [clock(maxMs), 'หมดเวลา', 'ต้องสำเร็จก่อนจุดนี้'],
  ],
  outcomes: [
    ['✓', 'ทีมชนะ', 'ผู้รอดชีวิตรับส่วนแบ่ง · ไม่มีคูลดาวน์'],
    ['×', 'ตายหรือออก', 'ไม่มีส่วนแบ่ง · ไม่มีคูลดาวน์'],
    [clock(disconnectMs), `หลุดครบ ${disconnectMs / 60_000} นาที`, 'ถูกนำออก ถ้าเพื่อนยังเล่นอยู่'],
  ],
  checklist: [
    ['✓', 'ทีมพร้อม', `ทุกคนอยู่ในสำนัก Lv.${minLevel}+`],
    ['✓', 'กุญแจพร้อม', 'หัวหน้าถือ 1 ดอกที่ไม่ล็อก'],
    ['✓', 'ของพร้อม', 'ยา อาวุธ และที่ว่างรับรางวัล'],
  ],
};

function mountDungeonWiki(root: HTMLElement, left: AbortSignal): void {
  const article = root.querySelector<HTMLElement>('.dw-guide')!;
  const contents = article.querySelector<HTMLDetailsElement>('.dw-contents')!;
  const still = matchMedia('(prefers-reduced-motion: reduce)').matches;

  // Focus follows the scrolling for readers with a keyboard or screen reader. `preventScroll` is
  // needed because focusing would otherwise scroll by itself and disturb the smooth movement.
  // `focused` is for places that can't take the focus themselves.
  function goTo(place: HTMLElement, focused = place): void {
    place.scrollIntoView({ behavior: still ? 'auto' : 'smooth', block: 'start' });
    focused.focus({ preventScroll: true });
  }

  press(article, '[data-chapter]', ({ dataset }) => goTo(document.getElementById(dataset.chapter!)!));
  press(article, '[data-contents]', () => {
    // The reader may have folded the contents, so they are opened before the page scrolls to them.
    // The focus goes to the summary, as a `details` element isn't focusable.
    contents.open = true;
    goTo(contents, contents.querySelector('summary')!);
  });
  press(article, '[data-picture]', (button) => {
    const { picture, caption } = button.dataset;
    // The image's description serves as the dialog's label, its heading and the large picture's
    // own text.
    const { alt } = button.querySelector('img')!;
    const { close } = openDialog(
      'dw-lightbox',
      alt,
      markup`
        <header><h2>${alt}</h2><button type="button" class="button-quiet" data-close aria-label="ปิดภาพ">ปิด ×</button></header>
        <img src="${picture}" alt="${alt}" /><p>${caption}</p>`,
    );
    // A picture still open when `left` aborts is closed with the page it came from.
    left.addEventListener('abort', close);
  });
}
