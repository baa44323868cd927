/*
 * Draws the small card of pinned quests and reports presses on it. It holds no quest state: the
 * caller passes the quests to show and whether the card is folded, and calls draw() again after
 * each change. Folding, unpinning and opening the journal go back through the actions.
 */
import type { QuestEntry } from '../../../shared/types/quests.ts';
import { type Markup, markup, type MarkupValue } from '../../kit/drawing/markup.ts';
import { press } from '../../kit/pressing/press.ts';
import { redrawSteadily } from '../../kit/drawing/focus.ts';
import { acceptFrom } from './chapter-menus.ts';
import { progressLine } from './quest-markup.ts';
import { PINS_AT_ONCE } from './quest-pins.ts';

/** The HUD card with up to three pinned quests, or the one to begin next. */

const JOURNAL_ICON = '/assets/minimal-menu-pixellab-v1/journal.png';

export interface TrackerActions {
  openJournal(): void;
  fold(): void;
  unpinAll(): void;
}

export interface Tracker {
  draw(shown: readonly QuestEntry[], folded: boolean): void;
}

export function mountTracker(card: HTMLElement, actions: TrackerActions): Tracker {
  // Bound once to the card by selector, because the buttons themselves are drawn again by each
  // draw().
  press(card, '[data-tracker="quest"]', actions.openJournal);
  press(card, '[data-tracker="fold"]', actions.fold);
  press(card, '[data-tracker="close"]', actions.unpinAll);
  // Empty until the quests are known.
  card.hidden = true;

  return {
    draw(shown, folded) {
      // With nothing to show the whole card disappears, including its close button.
      card.hidden = !shown.length;
      card.classList.toggle('folded', folded);
      const icon = markup`<img src="${JOURNAL_ICON}" alt="" width="24" height="24" />`;
      const button = folded ? fold(icon, 'ขยายเควสที่ปักหมุด', false) : fold('−', 'ย่อเควสที่ปักหมุด', true);
      // Two pinned quests give "(2/3)". A quest still to be accepted isn't pinned, so its heading
      // has no count.
      const heading = shown.some(isOffered) ? 'ภารกิจถัดไป' : `ภารกิจ (${shown.length}/${PINS_AT_ONCE})`;
      redrawSteadily(card, frame(heading, button, shown, folded));
    },
  };
}

const isOffered = ({ status }: QuestEntry): boolean => status === 'available';

/**
 * `open` tells whether the body is visible now, the opposite of `folded`. It is written out as
 * text so that "false" appears in the attribute too.
 */
const fold = (sign: Markup | string, label: string, open: boolean): Markup => markup`
  <button type="button" class="icon-button" data-tracker="fold" aria-controls="quest-tracker-body"
    aria-expanded="${String(open)}" aria-label="${label}">${sign}</button>`;

const frame = (heading: string, foldButton: Markup, shown: readonly QuestEntry[], folded: boolean): Markup => markup`
  <header>
    <strong>${heading}</strong>${foldButton}
    <button type="button" class="icon-button" data-tracker="close" aria-label="ปิดเควสที่ปักหมุด">×</button>
  </header>
  <div id="quest-tracker-body"${folded && markup` hidden`}>${shown.map(block)}</div>`;

const block = (quest: QuestEntry): Markup => markup`
  <div><button type="button" data-tracker="quest" data-id="${quest.id}">${quest.name}</button><p>${whatToDo(quest)}</p></div>`;

/**
 * The offered case must come first, since such a quest may have open objectives that can't be
 * worked on yet. Without a next objective, only handing it in remains.
 */
function whatToDo(quest: QuestEntry): MarkupValue {
  if (isOffered(quest)) return acceptFrom(quest);
  return quest.next ? progressLine(quest.next) : 'พร้อมส่งภารกิจ';
}
