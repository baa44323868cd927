/*
 * Keeps the quest journal and the pinned card in step with the player's state. update() rebuilds
 * the quest book when a relevant field has changed, adjusts the pins, then redraws the card and,
 * if it is on the page, the journal. Both views read the same book and pins held in mountQuests(),
 * so a press changes that state first and draws afterwards. Pins and folding are saved for each
 * character, while the chosen page, filter and expanded rows last only as long as the page.
 */
import type { QuestEntry } from '../../../shared/types/quests.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import { compactScreen } from '../../hud/hud-folds.ts';
import { type Markup, markup } from '../../kit/drawing/markup.ts';
import { hold, press } from '../../kit/pressing/press.ts';
import { getLocale } from '../../language/i18n.ts';
import {
  backToMenu,
  chapterMenuHTML,
  chapterPageHTML,
  chapterRow,
  factoryChapterCard,
  factoryChapterPage,
} from './chapter-menus.ts';
import { redrawSteadily, toTop } from '../../kit/drawing/focus.ts';
import { questWorkSignature } from './quest-indicators.ts';
import { type QuestBook, questBook } from './quest-lists.ts';
import { rewards, steps } from './quest-markup.ts';
import { PINS_AT_ONCE, pinsFrom, readPins, savePins } from './quest-pins.ts';
import { mountTracker } from './quest-tracker.ts';
import { prefersStillness } from '../common/talk/speech.ts';
import { dojoNames } from './story-phases.ts';

/** The quest journal and the card of pinned quests. Both only display the server's data. */

type View = 'menu' | 'chapter' | 'factory' | 'legacy';
type Filter = 'active' | 'completed';

export interface QuestJournal {
  update(player: SelfState): void;
  /** Shows the table of contents, for a newly opened journal. */
  open(): void;
  /** Draws the journal into this element from now on. */
  show(container: HTMLElement): void;
}

const STORY = /^(dojo|factory)-story-/;
/**
 * Whatever belongs to neither chapter: of 'redira-light', 'courage-before-gate' and
 * 'dojo-story-01', the first two count as other quests.
 */
const isOther = ({ id }: QuestEntry): boolean => !STORY.test(id);
/** Ids of the quests that guide new players. */
const ERRAND = /^(courage|dojo-story|factory-story)-/;
/**
 * Unlike STORY this includes the 'courage-' quests, but not 'redira-light'.
 */
const isErrand = ({ id }: QuestEntry): boolean => ERRAND.test(id);
/** District journeys begin by themselves, so they give way to a quest that waits to be accepted. */
const isJourney = ({ id }: QuestEntry): boolean => id.startsWith('expansion-journey-');

/** The quest to pin automatically: the newcomer's next one, otherwise one that is in progress. */
const nextErrand = ({ active, completed, offered }: QuestBook): QuestEntry | undefined =>
  active.find(isErrand) ??
  (completed.some(isErrand) ? active.find((quest) => !offered || !isJourney(quest)) : undefined);

export function mountQuests(card: HTMLElement, { openJournal }: { openJournal: () => void }): QuestJournal {
  const narrow = compactScreen();
  const names = dojoNames();
  // An empty book lets the journal be drawn before the first update.
  let book: QuestBook = { active: [], completed: [], chapters: [[], []] };
  let playerId = '';
  let pins = pinsFrom(null);
  // Two stages of comparison: the first covers the player's fields and spares building the book,
  // the second covers the resulting lists and spares adjusting the pins and the card.
  let workSignature = '';
  let bookSignature = '';

  let view: View = 'menu';
  let filter: Filter = 'active';
  // Ids of the expanded rows. They live here rather than in the page because redrawing may replace
  // the elements.
  const open = new Set<string>();
  let container: HTMLElement | undefined;

  const tracker = mountTracker(card, {
    openJournal,
    fold() {
      const layout = narrow.matches ? 'narrow' : 'wide';
      // Only the layout in use is flipped, so folding the card on a narrow screen leaves the wide
      // one as it was.
      pins.folded[layout] = !pins.folded[layout];
      savePins(playerId, pins);
      drawTracker();
    },
    unpinAll() {
      // Counts as a choice by hand, so the card stays hidden instead of filling itself with the
      // next quest again.
      keepPins([]);
    },
  });
  // Before the first update there is no character and the card has to stay hidden.
  narrow.addEventListener('change', () => playerId && drawTracker());

  function drawTracker(): void {
    // The order follows the book, not the order of pinning.
    const pinned = book.active.filter(({ id }) => pins.pinned.includes(id));
    // The offered quest steps in only while pins are automatic. For a newcomer with just
    // 'redira-light' active nothing is pinned, so the card shows 'courage-before-gate'.
    const shown = pinned.length || pins.byHand || !book.offered ? pinned : [book.offered];
    tracker.draw(shown.slice(0, PINS_AT_ONCE), narrow.matches ? pins.folded.narrow : pins.folded.wide);
  }

  // Every change of pins by the player passes through here. It saves before drawing, and redraws
  // the journal too because its pin buttons show the same state.
  function keepPins(pinned: string[]): void {
    pins = { ...pins, pinned, byHand: true };
    savePins(playerId, pins);
    drawTracker();
    drawJournal();
  }

  function update(player: SelfState): void {
    const work = questWorkSignature(player);
    if (work === workSignature) return;
    // Must run before `before` is read, or the previous character's quests would be compared with
    // the new one's.
    if (player.id !== playerId) meet(player.id);
    const before = book;
    book = questBook(player, names);
    // The chapters are left out, since reading them builds all episodes.
    const signature = JSON.stringify([book.active, book.completed, book.offered]);
    if (signature !== bookSignature) {
      const finished = new Set(book.completed.map(({ id }) => id));
      // Once a quest that was active is finished, all rows are closed.
      if (before.active.some(({ id }) => finished.has(id))) open.clear();
      bookSignature = signature;
      // Finished pins drop out here. With 'a' and 'b' pinned and 'a' completed, 'b' remains and
      // the pins stay chosen by hand.
      const left = book.active.filter(({ id }) => pins.pinned.includes(id));
      // Whoever has finished all that they pinned is guided to the next quest like a newcomer.
      if (pins.byHand && pins.pinned.length && !left.length) {
        // Saved without a list of pins, so the next visit starts with automatic pins as well.
        pins = { ...pins, byHand: false };
        savePins(playerId, pins);
      }
      // Without a next errand the list becomes empty rather than holding an undefined id.
      pins.pinned = (pins.byHand ? left : [nextErrand(book)]).flatMap((quest) => quest?.id ?? []);
      for (const badge of document.querySelectorAll('[data-quest-count]'))
        badge.textContent = book.active.length ? String(book.active.length) : '';
      drawTracker();
    }
    // Runs even if the lists are unchanged, because the chapter pages show data that the signature
    // doesn't cover.
    drawJournal();
    workSignature = work;
  }

  // Resets whatever belongs to one character. The empty signature differs from any JSON text, so
  // the update that follows is certain to draw the card.
  function meet(id: string): void {
    playerId = id;
    view = 'menu';
    filter = 'active';
    open.clear();
    bookSignature = '';
    book = { active: [], completed: [], chapters: [[], []] };
    pins = readPins(id);
  }

  const journal = (): HTMLElement | null | undefined =>
    container?.isConnected ? container.querySelector<HTMLElement>('.quest-journal') : undefined;

  /** Quests in progress, shown before the table of contents. */
  const underWay = (): Markup | false =>
    book.active.length > 0 &&
    markup`<div class="quest-rows" role="group" aria-label="${FILTERS.active.list}">
      ${book.active
        .slice(0, PINS_AT_ONCE)
        .map((quest) => (isOther(quest) ? row(quest, open) : chapterRow(quest, open, pins.tracking)))}
    </div>`;

  // Reads `book.chapters` once, as each access builds both chapters anew. It is called only with a
  // journal on the page, so a closed journal costs nothing here.
  function pageOf(): Markup {
    const [dojo, factory] = book.chapters;
    const others = { active: book.active.filter(isOther), completed: book.completed.filter(isOther) };
    switch (view) {
      case 'menu':
        return chapterMenuHTML(dojo, others.active.length, factoryChapterCard(factory), underWay());
      case 'chapter':
        return chapterPageHTML(dojo, open, pins.tracking);
      case 'factory':
        return factoryChapterPage(factory, open, pins.tracking);
      case 'legacy':
        return otherQuests(others, filter, open);
    }
  }

  function drawJournal(): void {
    const page = journal();
    if (!page) return;
    // Read before redrawing, while the focused element is still part of the old page.
    const quest = document.activeElement?.closest<HTMLElement>('[data-quest-id]')?.dataset.questId ?? '';
    redrawSteadily(page, pageOf(), `[data-fold="${CSS.escape(quest)}"]`, '[data-quest-filter][aria-pressed="true"]');
    // The set decides which rows are expanded, whatever state the redraw left in the elements.
    for (const row of page.querySelectorAll<HTMLDetailsElement>('details[data-quest-id]'))
      row.open = open.has(row.dataset.questId!);
    // Pin buttons in row() are drawn empty and get their text and state here.
    for (const button of page.querySelectorAll<HTMLButtonElement>('[data-quest-track]')) showPin(button);
  }

  function showPin(button: HTMLButtonElement): void {
    const id = button.dataset.questTrack!;
    const pinned = pins.pinned.includes(id);
    const active = book.active.some((quest) => quest.id === id);
    button.setAttribute('aria-pressed', String(pinned));
    // With three quests pinned, a fourth is held, but the pinned ones stay usable so that one can
    // be removed. A quest that isn't active can't be pinned at all.
    hold(button, !active || (!pinned && pins.pinned.length >= PINS_AT_ONCE));
    button.textContent = pinned ? 'ถอนหมุด' : active ? `ปักหมุดบนหน้าจอ (สูงสุด ${PINS_AT_ONCE} เควส)` : 'รับเควสก่อนปักหมุด';
  }

  // Called once for each new article. The handlers sit on the article and look for selectors, so
  // they outlast redraws of its content.
  function bind(page: HTMLElement): void {
    press(page, '[data-quest-view]', (button) => {
      view = button.dataset.questView as View;
      drawJournal();
      toTop(page);
      // The pressed button may be gone with the old page, so focus moves to the way into chapter
      // one or back to the menu. It must not scroll, as the page has just been moved to the top.
      const first = view === 'menu' ? '[data-quest-view="chapter"]' : '[data-quest-view="menu"]';
      page.querySelector<HTMLElement>(first)?.focus({ preventScroll: true });
    });
    press(page, '[data-chapter-current]', (button) => {
      const id = button.dataset.chapterCurrent!;
      const row = page.querySelector<HTMLDetailsElement>(`details[data-quest-id="${CSS.escape(id)}"]`);
      if (!row) return;
      // Remembered first, so that the next redraw keeps the row expanded.
      open.add(id);
      row.open = true;
      row.scrollIntoView({ block: 'start', behavior: prefersStillness() ? 'auto' : 'smooth' });
      row.querySelector('summary')!.focus({ preventScroll: true });
    });
    press(page, '[data-quest-filter]', (button) => {
      filter = button.dataset.questFilter as Filter;
      drawJournal();
    });
    press(page, '[data-quest-track]', (button) => {
      const id = button.dataset.questTrack!;
      const { pinned } = pins;
      // Removing works at any count; adding beyond three does nothing.
      if (pinned.includes(id)) keepPins(pinned.filter((other) => other !== id));
      else if (pinned.length < PINS_AT_ONCE) keepPins([...pinned, id]);
    });
    // "toggle" events don't bubble, so listen in the capture phase.
    page.addEventListener(
      'toggle',
      ({ target }) => {
        const row = target as HTMLDetailsElement;
        // The event arrives some time after the change, when a redraw may already have removed the
        // row. Such a late event must not alter the set.
        if (!row.isConnected || !row.dataset.questId) return;
        if (row.open) open.add(row.dataset.questId);
        else open.delete(row.dataset.questId);
      },
      true,
    );
  }

  return {
    update,
    open() {
      // These are set even if no journal is on the page, and then take effect when it is next
      // drawn.
      view = 'menu';
      filter = 'active';
      drawJournal();
      if (journal()) toTop(container!);
    },
    show(element) {
      // Has to come before the check, since journal() searches the current container.
      container = element;
      // An existing journal is left alone, so showing it again keeps its page, filter and
      // handlers.
      if (journal()) return;
      filter = 'active';
      const page = document.createElement('article');
      page.className = 'quest-journal';
      element.replaceChildren(page);
      bind(page);
      drawJournal();
    },
  };
}

type Others = Record<Filter, readonly QuestEntry[]>;

/**
 * The order of the keys is the order of the tabs. underWay() borrows the label of the active list.
 */
const FILTERS: Readonly<Record<Filter, { label: string; list: string; empty: Markup }>> = {
  active: {
    label: 'กำลังทำ',
    list: 'ภารกิจที่กำลังทำ',
    empty: markup`<i aria-hidden="true">✓</i><strong>ไม่มีเควสอื่นๆ ที่กำลังทำ</strong><p>ภารกิจที่ส่งแล้วเก็บไว้ในแท็บสำเร็จแล้ว</p>`,
  },
  completed: {
    label: 'สำเร็จแล้ว',
    list: 'ประวัติภารกิจ',
    empty: markup`<i aria-hidden="true">◇</i><strong>ยังไม่มีเควสอื่นๆ ที่สำเร็จ</strong><p>ทำเป้าหมายแล้วกลับไปส่งเควสกับผู้มอบภารกิจ</p>`,
  },
};

/**
 * The counts on the tabs come from the same lists as the rows, so chapter episodes aren't included
 * in them.
 */
const otherQuests = (others: Others, filter: Filter, open: ReadonlySet<string>): Markup => markup`
  ${backToMenu}
  <header class="journal-head">
    <span class="eyebrow" translate="no">QUEST JOURNAL</span>
    <h2>เควสอื่นๆ</h2>
    <p class="muted">รวมเควสที่ไม่ใช่บท 1–2 · แตะรายการเพื่อดูเป้าหมายและรางวัล</p>
  </header>
  <div class="tabs" role="group" aria-label="เลือกสถานะภารกิจ">
    ${(Object.keys(FILTERS) as Filter[]).map(
      (name) => markup`<button type="button" data-quest-filter="${name}" aria-pressed="${String(name === filter)}"
        ><span>${FILTERS[name].label}</span> <b class="count">${others[name].length}</b></button>`,
    )}
  </div>
  ${
    others[filter].length
      ? markup`<div class="quest-rows" role="group" aria-label="${FILTERS[filter].list}">${others[filter].map((quest) => row(quest, open))}</div>`
      : markup`<div class="quest-empty">${FILTERS[filter].empty}</div>`
  }
  ${filter === 'active' && others.active.length > 0 && markup`<p class="muted">เควสจะย้ายไปประวัติเมื่อส่งภารกิจและรับรางวัลแล้ว</p>`}`;

/**
 * Any status other than completed or ready reads as in progress.
 */
const standing = ({ status }: QuestEntry): string =>
  status === 'completed' ? 'สำเร็จแล้ว' : status === 'ready' ? 'พร้อมส่ง' : 'กำลังทำ';

function nextLine({ completed, completedAt, next }: QuestEntry): string {
  if (!completed) return next?.label ?? 'เป้าหมายครบแล้ว';
  // A missing time becomes an invalid date, which leaves the line without a day. The time zone is
  // fixed, so everyone sees the same day: 18:00 UTC is already 01:00 of the next day in Bangkok.
  const day = new Date(completedAt ?? NaN);
  if (Number.isNaN(day.getTime())) return 'รับรางวัลแล้ว';
  return `รับรางวัลแล้ว · ${day.toLocaleDateString(getLocale(), { timeZone: 'Asia/Bangkok' })}`;
}

/**
 * The id appears three times: for the expanded state, for finding the focused row again, and for
 * the pin button, which finished quests don't have.
 */
function row(quest: QuestEntry, open: ReadonlySet<string>): Markup {
  const { id, name, giver, description, completed, objectives, stepsDone, status } = quest;
  return markup`
    <details class="quest-row quest-${status}" data-quest-id="${id}"${open.has(id) && markup` open`}>
      <summary data-fold="${id}">
        <i aria-hidden="true">${completed ? '✓' : '◇'}</i>
        <span><strong>${name}</strong><small>${nextLine(quest)}</small></span>
        <span class="quest-standing"><b>${standing(quest)}</b><small>${stepsDone}/${objectives.length} ขั้นตอน</small></span>
        <i aria-hidden="true">⌄</i>
      </summary>
      <div class="quest-row-body">
        <p class="muted">ผู้มอบภารกิจ: ${giver}</p>
        <p>${description}</p>
        ${completed ? markup`<p class="quest-done">✓ ส่งภารกิจและรับรางวัลเรียบร้อยแล้ว</p>` : markup`<h4>สิ่งที่ต้องทำ</h4>${steps(objectives)}`}
        ${rewards(completed ? 'รางวัลที่ได้รับ' : 'รางวัล', quest.rewards)}
        ${!completed && markup`<button type="button" class="button-quiet" data-quest-track="${id}"></button>`}
      </div>
    </details>`;
}
