import { twoDigits } from '../../../shared/kit/numbers.ts';
import { own } from '../../../shared/kit/own.ts';
import { DOJO_GIVERS, DOJO_QUESTS, DOJO_STORY_NAME } from '../../../shared/story/dojo-quests.ts';
import { dojoStoryNpc } from '../../../shared/story/dojo-story-npcs.ts';
import { FACTORY_QUESTS, FACTORY_STORY_NAME } from '../../../shared/story/factory-story.ts';
import type { QuestEntry, QuestObjective, QuestStatus } from '../../../shared/types/quests.ts';
import { MAPS } from '../../../shared/world/world.ts';
import { flag, type Markup, markup, type MarkupValue } from '../../kit/drawing/markup.ts';
import { progressLine, rewards, sentences, steps } from './quest-markup.ts';
import { storyQuestDescription } from './story-description.ts';

/** The story in the journal: an overview, and one page per chapter. */

/** Number of episodes in chapter one. */
const ONE = DOJO_QUESTS.length;
const TWO = FACTORY_QUESTS.length;

interface Picture {
  path: string;
  width: number;
  height: number;
}

export const CHAPTER_COVER: Picture = {
  path: '/assets/quest-chapter-1-v1/cover-pixel.png',
  width: 1536,
  height: 1024,
};
export const FACTORY_CHAPTER_COVER: Picture = {
  path: '/assets/quest-chapter-2-pixellab-v1/cover.png',
  width: 688,
  height: 384,
};

/** Texts of a chapter. */
interface Chapter {
  number: 1 | 2;
  name: string;
  cover: Picture;
  view: 'chapter' | 'factory';
  card: { alt: string; kicker: string; tagline: string; finished: string; epilogue: string };
  page: {
    alt: string;
    kicker: string;
    blurb: string;
    synopsis: string;
    toCurrent: string;
    finished: string;
    footnote: string;
  };
}

const SYNOPSIS =
  'จดหมายฉบับหนึ่งพาคุณออกจากทีมแพทย์ที่ประเวศไปจนถึงสำนักดาบในคุ้งคลองเตย ตามรอยผู้รอดชีวิต เรียนรู้คำสัตย์ และปลดปล่อยขุนดาบที่ยังเฝ้าประตูอยู่';

const DOJO: Chapter = {
  number: 1,
  name: DOJO_STORY_NAME,
  cover: CHAPTER_COVER,
  view: 'chapter',
  card: {
    alt: 'ผู้รอดชีวิตกับหมอนิดถือจดหมาย ท่ามกลางกรุงเทพยามค่ำและสำนักดาบใต้ต้นซากุระ',
    kicker: 'จากประเวศ · สู่สำนักดาบคุ้งซากุระ',
    tagline: 'จดหมายที่ยังส่งไม่ถึง และคำสัตย์ที่ยังไม่สิ้นสุด',
    finished: 'เรื่องราวบทนี้จบแล้ว',
    epilogue: 'คุณปลดปล่อยอาคุมะ และพาคำสัตย์กลับคืนสู่สำนักแล้ว',
  },
  page: {
    alt: 'สำนักดาบคุ้งซากุระยามค่ำ',
    kicker: `บทที่ 1 · ${ONE} ตอน`,
    blurb: 'จากจดหมายของคนเจ็บ สู่คำสัตย์ใต้สำนักดาบ',
    synopsis: SYNOPSIS,
    toCurrent: 'ไปตอนปัจจุบัน',
    finished: `ครบทั้ง ${ONE} ตอนแล้ว`,
    footnote: 'แตะตอนเพื่ออ่านเรื่องราว เป้าหมาย และรางวัล · รับ–ส่งกับผู้มอบภารกิจตามลำดับ',
  },
};

const FACTORY: Chapter = {
  number: 2,
  name: FACTORY_STORY_NAME,
  cover: FACTORY_CHAPTER_COVER,
  view: 'factory',
  card: {
    alt: 'ผู้รอดชีวิตถือวิทยุกับพยาบาลเตรียมช่วยคนงานหน้าโรงงานบางพลัดยามค่ำ',
    kicker: 'จากสำนักดาบ · สู่โรงงานบางพลัด',
    tagline: 'เสียงวิทยุที่ยังไม่เงียบ และคนงานที่ยังรอความช่วยเหลือ',
    finished: 'เตรียมช่วยคนงานครบแล้ว',
    epilogue: 'ทีมและทางอพยพพร้อมแล้ว · ดันเจี้ยนยังไม่เปิด',
  },
  page: {
    alt: 'โรงงานบางพลัดริมคลองยามค่ำ',
    kicker: `บทที่ 2 · ${TWO} ตอนก่อนดันเจี้ยน`,
    blurb: 'จดหมายถึงมือคนรอแล้ว แต่เสียงวิทยุจากโรงงานบางพลัดยังเรียกหา ให้ไปตามคนงานที่รอความช่วยเหลืออยู่ข้างใน',
    synopsis: `ต้องจบบทที่ 1 ทั้ง ${ONE} ตอนก่อน · ใช้เส้นทางเดินทางเดิม · เตรียมทีมแพทย์ เครื่องมือ และทางอพยพไปถึงโรงงานบางพลัด`,
    toCurrent: 'ไปตอนถัดไป',
    finished: 'เตรียมพร้อมครบแล้ว',
    footnote: `ดันเจี้ยนหัวใจเหล็กบางพลัด · ประตูยังไม่เปิด · บทนี้จบเมื่อเตรียมพร้อมและรายงานตอน ${TWO} ไม่มีภารกิจบังคับลงดันในขณะนี้`,
  },
};

type Entries = readonly QuestEntry[];

const doneIn = (entries: Entries): number => entries.filter(({ completed }) => completed).length;
const currentOf = (entries: Entries): QuestEntry | undefined => entries.find(({ completed }) => !completed);

const picture = ({ path, width, height }: Picture, alt: string, hint: Markup): Markup =>
  markup`<img src="${path}" alt="${alt}" width="${width}" height="${height}" ${hint} />`;

const FIRST = markup`fetchpriority="low"`;
const LATER = markup`loading="lazy"`;

function meter({ number }: Chapter, entries: Entries): Markup {
  const done = doneIn(entries);
  return markup`<div class="bar" role="progressbar" aria-label="เควสที่สำเร็จในบทที่ ${number}"
    aria-valuemin="0" aria-valuemax="${entries.length}" aria-valuenow="${done}"
    ><span style="width:${(100 * done) / entries.length}%"></span></div>`;
}

const count = (entries: Entries): string => `${doneIn(entries)}/${entries.length} ตอน`;

/** A chapter's cover with the player's progress. */
function coverCard(chapter: Chapter, entries: Entries): Markup {
  const { number, name, cover, view, card } = chapter;
  const current = currentOf(entries);
  const episode = current && `ตอนถัดไป · ${twoDigits(current.chapter as number)} ${current.name}`;
  return markup`
    <button type="button" class="chapter-card" data-quest-view="${view}" aria-labelledby="${view}-open ${view}-name">
      ${picture(cover, card.alt, number === 1 ? FIRST : LATER)}
      <span class="chapter-badges"><b class="badge">บทที่ ${number}</b><b class="badge">${doneIn(entries)}/${entries.length} สำเร็จ</b></span>
      <small>${card.kicker}</small>
      <strong id="${view}-name">${name}</strong>
      <span>${card.tagline}</span>
      <em><span id="${view}-open">${current ? `เปิดบทที่ ${number}` : 'ย้อนอ่านเรื่องราว'}</span> <i aria-hidden="true">↗</i></em>
    </button>
    <div class="chapter-progress">
      <p><span>${current ? 'การเดินทางของคุณ' : card.finished}</span><b>${count(entries)}</b></p>
      ${meter(chapter, entries)}
      <p class="muted">${episode ?? card.epilogue}</p>
    </div>`;
}

export const factoryChapterCard = (entries: Entries): Markup => coverCard(FACTORY, entries);

/** `more` is shown between the card of chapter one and its summary. */
export const chapterMenuHTML = (
  entries: Entries,
  legacyCount: number,
  more?: Markup,
  begun?: Markup | false,
): Markup => markup`
  <header class="journal-head">
    <span class="eyebrow">บันทึกการเดินทาง</span>
    <h2>เรื่องราวของผู้รอดชีวิต</h2>
    <p class="muted">ทุกเส้นทางมีเรื่องราวที่รอให้คุณเป็นส่วนหนึ่ง</p>
  </header>
  ${begun}
  ${coverCard(DOJO, entries)}
  ${more}
  <p>${SYNOPSIS}</p>
  <button type="button" class="journal-others" data-quest-view="legacy">
    <span><strong>เควสอื่นๆ</strong><small>เควสนอกบท 1–2 · ภารกิจที่กำลังทำ ${legacyCount}</small></span><i aria-hidden="true">→</i>
  </button>`;

type Expanded = ReadonlySet<string>;

export const chapterPageHTML = (entries: Entries, expanded: Expanded, tracking: boolean): Markup =>
  chapterPage(DOJO, entries, expanded, tracking);

export const factoryChapterPage = (entries: Entries, expanded: Expanded, tracking: boolean): Markup =>
  chapterPage(FACTORY, entries, expanded, tracking);

export const backToMenu = markup`
  <button type="button" class="button-quiet quest-back" data-quest-view="menu">← กลับสารบัญบท</button>`;

function chapterPage(chapter: Chapter, entries: Entries, expanded: Expanded, tracking: boolean): Markup {
  const { number, name, cover, page } = chapter;
  const current = currentOf(entries);
  return markup`
    ${backToMenu}
    <header class="chapter-banner">
      ${picture(cover, page.alt, LATER)}
      <small>${page.kicker}</small>
      <h2>${name}</h2>
      <p>${page.blurb}</p>
    </header>
    <div class="chapter-progress">
      <p><span>สำเร็จแล้ว</span><b>${count(entries)}</b></p>
      ${meter(chapter, entries)}
    </div>
    <p>${page.synopsis}</p>
    <div class="chapter-list-head">
      <h3>เส้นทางของบทนี้</h3>
      ${
        current
          ? markup`<button type="button" class="button-quiet" data-chapter-current="${current.id}">${page.toCurrent} · ${current.chapter as number} ↓</button>`
          : markup`<b class="quest-done">${page.finished}</b>`
      }
    </div>
    <div class="quest-rows" role="group" aria-label="เควสบทที่ ${number} เรียงตามลำดับ">
      ${entries.map((entry) => chapterRow(entry, expanded, tracking))}
    </div>
    <p class="muted">${page.footnote}</p>`;
}

const STATUSES: Readonly<Record<QuestStatus, string>> = {
  locked: 'ยังไม่ปลดล็อก',
  available: 'รับได้',
  active: 'กำลังทำ',
  ready: 'พร้อมส่ง',
  completed: 'สำเร็จแล้ว',
};

export function chapterRow(entry: QuestEntry, expanded: Expanded, tracking: boolean): Markup {
  const { id, status, completed, name, minLevel, chapter, next } = entry;
  const [giver, location] = [giverName(entry), giverLocation(entry.giverId)];
  const hint = hintOf(entry, giver, location, next);
  const pinned = status === 'active' || status === 'ready';
  return markup`
    <details class="quest-row quest-${status}" data-quest-id="${id}" data-chapter-episode="${chapter as number}"${flag('open', expanded.has(id))}>
      <summary data-fold="${id}">
        <i>${completed ? '✓' : twoDigits(chapter as number)}</i>
        <span>
          <strong>${name}</strong>
          <small>${giver} · Lv.${minLevel as number} ขึ้นไป</small>
          <small>${location}</small>
        </span>
        <b>${STATUSES[status]}</b><i aria-hidden="true">⌄</i>
      </summary>
      <div class="quest-row-body">
        ${sentences(storyQuestDescription(entry))}
        <p class="quest-hint">${hint}</p>
        ${entry.giverId === LEADER && theLeader}
        <h4>สิ่งที่ต้องทำ</h4>
        ${steps(entry.objectives)}
        ${rewards(completed ? 'รางวัลที่ได้รับ' : 'รางวัลเมื่อสำเร็จ', entry.rewards)}
        ${pinned && markup`<button type="button" class="button-quiet" data-quest-track="${id}" aria-pressed="${String(tracking)}">${tracking ? 'ซ่อนจากหน้าจอเกม' : 'ติดตามบนหน้าจอเกม'}</button>`}
      </div>
    </details>`;
}

const LEADER = 'dojo-survivor';
const leaderEpisodes = dojoStoryNpc(LEADER)!.chapters!.map(twoDigits).join('–');
const theLeader = markup`
  <p class="quest-hint">เข้าที่พักหลังกำแพงกักกันทางด้านเหนือของเขตกักกัน เพื่อพบพี่ธนา · หัวหน้าผู้รอดชีวิต ผู้มอบเควสบทที่ 1 ตอน ${leaderEpisodes}</p>`;

function hintOf(entry: QuestEntry, giver: string, location: string, next?: QuestObjective): MarkupValue {
  const episode = Number(entry.chapter);
  switch (entry.status) {
    case 'locked':
      return entry.storyChapter === 2 && episode === 1
        ? `จบบทที่ 1 ทั้ง ${ONE} ตอนก่อน และรอเปิดเส้นทางบทที่ 2`
        : `ทำตอนที่ ${episode - 1} ให้สำเร็จก่อน`;
    case 'available':
      return entry.tooEarly ? levelFirst(entry) : `รับภารกิจที่ ${giver} · ${location}`;
    case 'completed':
      return 'ส่งภารกิจและรับรางวัลแล้ว';
    default:
      return next && progressLine(next);
  }
}

const levelFirst = ({ minLevel }: QuestEntry): string => `ต้องมีระดับต่อสู้ ${minLevel as number} ก่อน`;

/** Who offers a quest, and where, or the level that it takes. Those outside the story name the place with the giver. */
export function acceptFrom(quest: QuestEntry): string {
  const { giver, giverId, tooEarly } = quest;
  if (tooEarly) return levelFirst(quest);
  return `รับภารกิจที่ ${giverId ? `${giver} · ${giverLocation(giverId)}` : giver}`;
}

function giverName({ giver, giverId }: QuestEntry): string {
  const npc = dojoStoryNpc(giverId);
  return npc ? `${giver} · ${npc.role}` : giver;
}

/** Where a quest giver is; for rooms, the district around them. */
function giverLocation(giverId: string | undefined): string {
  const giver = own(DOJO_GIVERS, giverId);
  if (!giver) return '';
  const npc = dojoStoryNpc(giverId);
  const here = own(MAPS, giver.mapId)?.label ?? npc?.room ?? 'พื้นที่ส่วนขยายยังไม่เปิด';
  if (!npc || npc.mapId === npc.parentMap) return here;
  return `${here} · ${own(MAPS, npc.parentMap)?.label ?? 'พื้นที่ส่วนขยาย'}`;
}
