/*
 * Paints the two-corner fight board into a host element. Each call of paintFight77 compares a key
 * with the one kept for that host: a new key rebuilds the markup and its listeners, an equal one
 * just refreshes the cards and the status line. The kept view carries the last countdown number
 * between calls, and a rebuild takes from the view before it the fold state and whether a fight
 * has just begun. Leaving sends a command; the board itself changes with a later paint.
 */
import { asWritten } from '../../../shared/kit/as-written.ts';
import type { Send } from '../../../shared/types/commands.ts';
import { hpLine, percent } from '../../core/vitals.ts';
import { markup } from '../../kit/drawing/markup.ts';
import { confirmed } from '../../kit/pressing/question.ts';
import { translate } from '../../language/i18n.ts';
import type { Fight77, Fighter } from '../../../shared/types/snapshot.ts';
import { fightCountdown } from '../../core/fight77-clock.ts';
import { watchPlayerName } from '../player-card/player-name-fit.ts';
import { write, writeAttribute } from '../../kit/drawing/write.ts';

/** The ring of warehouse 77: who stands in it, how they fare, and the way out for those who fight. */

interface ArenaView {
  /**
   * Fight id, status and participation joined, as in empty|active|true, where the word empty
   * stands in for a missing id.
   */
  key: string;
  phase: string;
  cards: HTMLElement[];
  status: HTMLElement;
  collapsed: boolean;
  /**
   * Seconds last written by the countdown. A new view has none, so its first number is written
   * even if the old view showed the same one.
   */
  number?: number;
}

/** One view for each element that hosts a board. */
const views = new WeakMap<HTMLElement, ArenaView>();

const PHASES = new Map([
  ['active', 'กำลังต่อสู้'],
  ['countdown', 'เตรียมขึ้นสังเวียน'],
  ['finished', 'จบการประลอง'],
]);
const CORNERS = ['มุมแดง', 'มุมน้ำเงิน'];
/**
 * Indexed by corner like CORNERS, so both lists need an entry for each card: with one fighter
 * present, corner 1 shows the second entry.
 */
const EMPTY = [
  { name: 'ยังไม่มีผู้ประลอง', line: 'สมัครกับพี่สิงห์' },
  { name: 'รอผู้ท้าชิง', line: 'เข้าลานเพื่อท้าประลอง' },
];
const FLASH_MS = 950;

/**
 * Asked anew at each use, so a changed system setting counts without a reload.
 */
const reduced = (): boolean => matchMedia('(prefers-reduced-motion: reduce)').matches;

/** `time` is server time. */
export function paintFight77(root: HTMLElement, fight: Fight77, participant: boolean, send: Send, time: number): void {
  const key = [fight.id ?? 'empty', fight.status, participant].join('|');
  let view = views.get(root);
  // The second check catches a host whose content was replaced from elsewhere; without it, an
  // unchanged key would keep filling detached elements.
  if (view?.key !== key || !root.contains(view.status)) {
    view = build(root, fight, participant, send, key, view);
    views.set(root, view);
  }
  view.cards.forEach((card, corner) => fillCard(card, corner, fight.fighters?.[corner]));
  writeStatus(view, fight, time);
}

function build(
  root: HTMLElement,
  { status: phase }: Fight77,
  participant: boolean,
  send: Send,
  key: string,
  before: ArenaView | undefined,
): ArenaView {
  // Fixed for the life of this markup, since another status brings another key and a rebuild. The
  // click handler below can therefore rely on it.
  const active = phase === 'active';
  root.dataset.phase = phase;
  root.setAttribute('aria-label', 'สถานะสังเวียนโกดัง 77');
  root.innerHTML = markup`
    <header><h2>โกดัง 77</h2><span class="arena-phase">${PHASES.get(phase) ?? 'รอผู้ท้าชิง'}</span>
      <button type="button" class="arena-fold"></button></header>
    <div class="arena-pair">${CORNERS.map(
      (corner, i) => markup`${i > 0 && markup`<b class="arena-versus" translate="no">VS</b>`}
      <div class="arena-card corner-${i}"><span class="arena-badge" aria-hidden="true"></span><small>${corner}</small>
        <strong></strong><div class="bar"><span></span></div><span class="arena-hp"></span></div>`,
    )}</div>
    <footer><p role="status" aria-live="polite"></p>${
      participant &&
      markup`<button type="button" class="button-quiet arena-leave">${active ? 'ยอมแพ้' : 'ออกจากลาน'}</button>`
    }</footer>`.text;

  const view: ArenaView = {
    key,
    phase,
    cards: [...root.querySelectorAll<HTMLElement>('.arena-card')],
    status: root.querySelector<HTMLElement>('footer > p')!,
    collapsed: before?.collapsed ?? false,
  };
  const fold = root.querySelector<HTMLElement>('.arena-fold')!;
  // Hides the cards and the footer but not the header, which holds the button that brings them
  // back.
  const showFold = (): void => {
    fold.textContent = view.collapsed ? 'ขยาย' : 'ย่อ';
    fold.setAttribute('aria-label', view.collapsed ? 'ขยายหน้าต่างผู้ท้าชิง' : 'ย่อหน้าต่างผู้ท้าชิง');
    fold.setAttribute('aria-expanded', String(!view.collapsed));
    for (const part of root.querySelectorAll<HTMLElement>('.arena-pair, footer')) part.hidden = view.collapsed;
  };
  fold.addEventListener('click', () => {
    view.collapsed = !view.collapsed;
    showFold();
  });
  // The button is created without text, and a fold state taken over from the earlier view has to
  // reach the new elements.
  showFold();
  root.querySelector('.arena-leave')?.addEventListener('click', async () => {
    const question = active ? 'ยอมแพ้และกลับจุดพัก? เลือดเต็มและของไม่ตก' : 'ออกจากลานและกลับจุดพัก?';
    // One command serves both giving up a running fight and leaving at another time; only the
    // question differs.
    if (await confirmed(translate(question))) void send('fight77', { action: 'surrender' });
  });
  for (const { name } of view.cards.map(partsOf)) watchPlayerName(name);

  if (!reduced())
    root.animate(
      [
        { opacity: 0, translate: '0 -8px' },
        { opacity: 1, translate: '0 0' },
      ],
      {
        duration: 240,
        easing: 'ease-out',
      },
    );
  // A board first painted during a running fight has no earlier view and doesn't flash; the one
  // painted just before must have shown the countdown.
  if (active && before?.phase === 'countdown') flash(root);
  return view;
}

/** Shows "fight" for a moment when it starts. */
function flash(root: HTMLElement): void {
  const word = document.createElement('strong');
  word.className = 'arena-start';
  word.textContent = 'เริ่ม!';
  root.append(word);
  // The word reaches full size after 0.3 of 950 ms, thus at 285 ms, and then fades. With reduced
  // motion it stands still until the timer removes it.
  if (!reduced())
    word.animate(
      [
        { scale: 0.75, opacity: 0 },
        { scale: 1, opacity: 1, offset: 0.3 },
        { scale: 1.12, opacity: 0 },
      ],
      { duration: FLASH_MS, fill: 'forwards' },
    );
  // Needed in both cases, as a finished animation leaves its element in the page. If a rebuild has
  // dropped the word sooner, removing it again does nothing.
  setTimeout(() => word.remove(), FLASH_MS);
}

const partsOf = (card: HTMLElement) => ({
  badge: card.querySelector<HTMLElement>('.arena-badge')!,
  name: card.querySelector<HTMLElement>('strong')!,
  bar: card.querySelector<HTMLElement>('.bar')!,
  hp: card.querySelector<HTMLElement>('.arena-hp')!,
});

function fillCard(card: HTMLElement, corner: number, fighter: Fighter | undefined): void {
  const { badge, name, bar, hp } = partsOf(card);
  card.classList.toggle('empty', !fighter);
  bar.hidden = !fighter;
  if (!fighter) {
    // The same card may have shown a fighter before, and the mark with that name must not stay on
    // the text for an open place.
    name.removeAttribute('data-i18n-name');
    write(badge, '+');
    write(name, EMPTY[corner]!.name);
    writeAttribute(name, 'title', '');
    write(hp, EMPTY[corner]!.line);
    return;
  }
  const shown = `${fighter.name}${fighter.online ? '' : ' · หลุดเกม'}`;
  // The player's name stays as it is in every language, the words behind it do not.
  writeAttribute(name, 'data-i18n-name', fighter.name);
  // Array.from splits by code points, so an emoji at the start isn't cut in half. A name of spaces
  // alone gives the dot.
  write(badge, Array.from(fighter.name.trim())[0] ?? '•');
  write(name, shown);
  // asWritten is passed as the replacer, so it receives just the name found in the text; the words
  // about being offline stay outside it.
  writeAttribute(name, 'title', shown.replace(fighter.name, asWritten));
  bar.querySelector<HTMLElement>('span')!.style.width = percent(fighter.hp, fighter.maxHp);
  write(hp, `HP ${hpLine(fighter)}`);
}

function writeStatus(view: ArenaView, fight: Fight77, time: number): void {
  const seconds = fightCountdown(fight, time);
  if (seconds === undefined) return write(view.status, statusOf(fight));
  // Several paints may fall within one second. For 5, 5, 4 the line is written and animated twice,
  // not three times.
  if (seconds === view.number) return;
  view.number = seconds;
  write(view.status, `เริ่มต่อสู้ใน ${seconds} วินาที`);
  if (!reduced())
    view.status.animate(
      [
        { scale: 1.22, opacity: 0.6 },
        { scale: 1, opacity: 1 },
      ],
      { duration: 330, easing: 'ease-out' },
    );
}

/**
 * Used when there is no countdown to show. A finished fight without a winner gives the reason
 * alone, and a status other than active or finished falls through to the texts for waiting.
 */
function statusOf({ status, fighters = [], winner, reason = '' }: Fight77): string {
  if (status === 'active') return 'สู้ได้แล้ว · จบรอบเลือดเต็ม ของไม่ตก';
  if (status === 'finished') return winner ? `${asWritten(winner)} ชนะ · ${reason}` : reason;
  return fighters.length ? 'พร้อมแล้ว · รออีกหนึ่งคนเข้าลาน' : 'กดเข้าลานแล้ววาร์ปมารอได้ทันที';
}
