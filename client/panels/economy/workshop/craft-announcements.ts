/*
 * Picks the announcements worth showing out of each state snapshot and displays them one at a time
 * in a status element. `update` filters them into a queue and `showNext` takes the first; a timer
 * then clears the line and calls `showNext` again until the queue is empty. The ids in `taken`
 * keep an announcement that recurs in later snapshots from being queued twice.
 */
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { Widget } from '../../../core/widgets.ts';

/** Announces rare items that other players have crafted, one after the other. */

type Announcement = NonNullable<StateSnapshot['craftAnnouncements']>[number];

const GRADES: Readonly<Record<string, string>> = { Legendary: 'ตำนาน', Divine: 'พระเจ้า', Cosmic: 'Cosmic' };
const LINE_MS = 8000;
const OLD_MS = 20_000;
const REMEMBERED = 100;

export function mountCraftAnnouncements(host: HTMLElement = document.body): Required<Pick<Widget, 'update'>> {
  const rail = document.createElement('div');
  rail.setAttribute('role', 'status');
  rail.className = 'craft-rail';
  host.append(rail);
  /** Ids of shown announcements, oldest first. */
  const taken = new Set<string>();
  const waiting: Announcement[] = [];
  let showing = false;

  // Does nothing while a line is showing, so `update` can call it with every snapshot without
  // cutting that line short.
  function showNext(): void {
    const next = showing ? undefined : waiting.shift();
    if (!next) return;
    showing = true;
    rail.replaceChildren(lineOf(next));
    setTimeout(() => {
      rail.replaceChildren();
      showing = false;
      showNext();
    }, LINE_MS);
  }

  return {
    update({ craftAnnouncements = [], time }) {
      for (const announcement of craftAnnouncements) {
        const { id, rarity, at } = announcement;
        // A rarity without an entry in `GRADES` is skipped, which `lineOf` relies on when it looks
        // up the name.
        if (!own(GRADES, rarity) || !id || taken.has(id) || time - at >= OLD_MS) continue;
        taken.add(id);
        waiting.push(announcement);
      }
      // A Set is iterated in the order of adding, so the oldest ids go first: with 103 taken,
      // three are dropped.
      for (const id of taken) {
        if (taken.size <= REMEMBERED) break;
        taken.delete(id);
      }
      showNext();
    },
  };
}

function lineOf({ playerName, itemName, rarity }: Announcement): HTMLElement {
  const deed = document.createElement('span');
  // Player names must not be translated.
  deed.dataset.i18nName = playerName;
  deed.textContent = `${playerName} คราฟ ${itemName} ได้เกรด `;
  const grade = document.createElement('strong');
  grade.dataset.grade = rarity;
  grade.textContent = GRADES[rarity]!;
  const line = document.createElement('p');
  line.append(deed, grade, '!');
  return line;
}
