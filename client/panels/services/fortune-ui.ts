/*
 * Draws the fortune teller's table and takes the player through the stages idle, shuffle, choose
 * and reading. A drawing that changed the page binds its buttons anew and starts at idle, with the
 * stage kept in a closure and mirrored on the table element. Picking a card sends a request that
 * doesn't say which card it was, so the choice has no influence on the result. The reading arrives
 * as changed customer data, and the next drawing shows it.
 */
import { spendableGold } from '../../../shared/economy/activity-gold.ts';
import { FORTUNE_CARDS, FORTUNE_RULES, type FortuneCard, type FortuneView } from '../../../shared/town/fortune.ts';
import { signatureOf } from '../../kit/drawing/json.ts';
import { flag, type Markup, markup } from '../../kit/drawing/markup.ts';
import { hold, press } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import { getLocale } from '../../language/i18n.ts';
import { isAtHand } from '../../kit/drawing/focus.ts';
import type { Counter, Customer, Desk } from '../common/counter.ts';
import { fortuneCardArt } from './fortune-art.ts';

/** The fortune teller: cards are shuffled, the player picks one, and it is read. */

const SHUFFLE_MS = 2000;
/**
 * Pause between marking the picked card and sending the request, in which the card can be seen as
 * chosen.
 */
const TURN_MS = 500;
/** Time to wait for the server's reading before the table is usable again. */
const PATIENCE_MS = 3000;

export const FORTUNE: Counter = {
  // Coins and activity gold belong to the signature because the read button depends on the gold
  // that can be spent.
  signature: ({ self }) => signatureOf([self.fortune, self.coins, self.activityGold, self.interaction?.revision]),
  render: function renderFortune(desk) {
    const { root } = desk;
    // Has to be looked up before `redraw`, since the new table starts with the stage `idle` and
    // the trace of a running reading would be gone.
    const awaited = root.querySelector('[data-stage="reading"]');
    // If nothing was redrawn, the old elements keep their handlers and timers, and a shuffle in
    // progress goes on undisturbed.
    if (!redraw(root, table(desk.customer))) return;
    // Wait until the drawer has restored its scroll position.
    if (awaited) requestAnimationFrame(() => root.querySelector('.fortune-card')?.scrollIntoView({ block: 'center' }));
    press(root, '[data-leave]', desk.leave);
    awaitReading(desk);
  },
};

type Stage = 'idle' | 'shuffle' | 'choose' | 'reading';

/** Binds the steps of a reading. Each drawing starts again; timers of earlier ones have no effect. */
function awaitReading({ root, perform }: Desk): void {
  // The selectors used here must match the markup of `table`; a missing element shows up as an
  // error at its first use.
  const find = <T extends HTMLElement>(selector: string): T => root.querySelector<T>(selector)!;
  const room = find('[data-table]');
  const read = find<HTMLButtonElement>('[data-read]');
  const cards = [...root.querySelectorAll<HTMLButtonElement>('[data-card]')];
  let stage: Stage = 'idle';

  // The one place where the stage changes. It keeps the variable, the `data-stage` attribute, the
  // cards and the status text in step; cards can be pressed in the stage `choose` and are held in
  // the others.
  function enter(next: Stage, status: string): void {
    stage = room.dataset.stage = next;
    for (const card of cards) hold(card, next !== 'choose');
    find('[data-status]').textContent = status;
  }

  // Runs `then` just if this table is still in the document. Once a new drawing has replaced it, a
  // late timer would otherwise work on detached elements or send a request for a table no longer
  // shown.
  const after = (ms: number, then: () => void): void => void setTimeout(() => room.isConnected && then(), ms);

  press(root, '[data-read]', () => {
    if (stage !== 'idle') return;
    // Held from here until a new drawing or the end of the wait, so a second shuffle can't start
    // meanwhile.
    hold(read, true);
    enter('shuffle', 'กำลังสับไพ่…');
    after(SHUFFLE_MS, () => {
      enter('choose', `เลือกไพ่ที่เรียกหาคุณ · 1 จาก ${cards.length} ใบ`);
      // Focus moves to the first card if the panel is at hand, so a keyboard can go straight on,
      // and without making the page jump.
      if (isAtHand(root)) cards[0]!.focus({ preventScroll: true });
    });
  });

  press(root, '[data-card]', (card) => {
    // The first pick sets the stage to `reading`, so a quick second press on any card ends here
    // and a single request is sent.
    if (stage !== 'choose') return;
    card.classList.add('chosen');
    enter('reading', 'กำลังเปิดคำทำนาย…');
    after(TURN_MS, () => {
      // The result isn't awaited: success shows itself by a new drawing. If this table is still
      // there 3000 ms later, 3500 ms after the pick, the card is released and the player may try
      // again.
      void perform('read');
      after(PATIENCE_MS, () => {
        card.classList.remove('chosen');
        hold(read, false);
        enter('idle', 'ตรวจข้อความแจ้งเตือน หากยังไม่สำเร็จสามารถลองใหม่ได้');
      });
    });
  });
}

const KINDS = { buff: 'บัพโชคชะตา', warning: 'คำเตือนโชคชะตา' } as const;
const SHORT_KINDS = { buff: 'บัพ', warning: 'คำเตือน' } as const;

/**
 * Draws the whole counter from the customer alone. If there is no fortune data, `available` is
 * false and the read button is disabled.
 */
function table(customer: Customer): Markup {
  const { available = false, reading, activeCard } = customer.fortune ?? ({} as Partial<FortuneView>);
  const { priceGold } = FORTUNE_RULES;
  const card = FORTUNE_CARDS.find(({ id }) => id === reading?.cardId);
  // The last reading may have run out while its card is still shown, so the card counts as active
  // just when its id is also the active one. Without a reading both ids can be undefined and
  // equal, which still gives undefined.
  const active = card?.id === activeCard ? card : undefined;
  // The cards start disabled and the stage as `idle`, which is the state `awaitReading` assumes.
  // Probabilities are stored as fractions, so 0.25 would be shown as 25%.
  return markup`
    <header class="fortune-head">
      <img src="/assets/full-skins-v4/npc-42/source.png" width="192" height="192" alt="ป้าจันทร์ หมอดูประจำเมือง" />
      <div><h2>ไพ่ชะตา<br /> <span data-i18n-sense="ไพ่">ผู้รอดชีวิต</span></h2>
        <p class="muted">✦ ป้าจันทร์ · หมอดูประจำเมือง ✦</p>
        <b class="badge">▦ <span>${available ? 'ยังไม่ได้ดูดวงวันนี้' : 'ดูดวงวันนี้แล้ว'}</span></b></div>
    </header>
    <section class="fortune-table" data-table data-stage="idle">
      <p>✦ เลือกไพ่ 1 ใบ แล้วเปิดคำทำนายของคุณ ✦</p>
      <div class="fortune-deck" role="group" aria-label="ไพ่คว่ำห้าใบ">${[1, 2, 3, 4, 5].map(
        (i) => markup`<button type="button" data-card="${i}" data-enter aria-label="เลือกไพ่ใบที่ ${i}" disabled></button>`,
      )}</div>
      <p data-status role="status">${available ? 'เริ่มดูดวงเพื่อสับไพ่ ก่อนเลือกหนึ่งใบ' : 'อ่านคำทำนายเดิมได้ฟรี'}</p>
      <p>🪙 ค่าดูดวง ${priceGold} Gold</p>
      <p class="muted">บัพ ${100 * FORTUNE_RULES.buffProbability}% · คำทำนายไม่มีบัพ ${100 * FORTUNE_RULES.warningProbability}%<br />วันละ ${FORTUNE_RULES.readingsPerCalendarDay} ครั้ง · รีเซ็ตสิทธิ์เที่ยงคืนเวลาไทย<br />ผลอยู่ ${FORTUNE_RULES.durationHours} ชั่วโมง · ดูใหม่แทนผลเดิม</p>
      <div class="fortune-buttons">
        <button type="button" class="button" data-read${flag('disabled', !available || spendableGold(customer) < priceGold)}>✦ <span>${
          available ? 'เริ่มดูดวง' : 'วันนี้ดูดวงแล้ว'
        }</span> ✦</button>
        <button type="button" class="button-quiet" data-leave>กลับ</button></div>
    </section>
    <dl class="fortune-outcomes">
      <div><dt>✦ บัพโชคชะตา</dt><dd>${active?.type === 'buff' ? `${active.name} · ${active.effect}` : '—'}</dd></div>
      <div><dt>☾ คำเตือนโชคชะตา</dt><dd>${active?.type === 'warning' ? active.name : 'ไม่มีผลต่อค่าสถานะ'}</dd></div>
    </dl>
    ${card && drawn(card, active && reading!.until)}
    <details class="fortune-library">
      <summary>รู้จักไพ่ทั้ง ${FORTUNE_CARDS.length} ใบและผลที่ได้รับ</summary>
      ${FORTUNE_CARDS.map(
        ({ number, name, type, meaning, prediction, effect }) => markup`
          <details><summary>${number} · ${name} · ${SHORT_KINDS[type]}</summary>
            <p>${meaning}</p><p>${prediction}</p><p class="muted">${effect}</p></details>`,
      )}
    </details>`;
}

/**
 * A missing `until` means that the effect is over: `table` passes it just for an active card, and
 * the last line then tells either the end time or that it has expired.
 */
const drawn = (
  { id, number, english, name, meaning, prediction, type, effect }: FortuneCard,
  until?: number,
): Markup => markup`
  <article class="card fortune-card">
    ${fortuneCardArt(id)}
    <div><small class="eyebrow">ไพ่ ${number} · ${english}</small>
      <h3>${name}</h3>
      <p>${meaning}</p>
      <blockquote>“<span>${prediction}</span>”</blockquote>
      <p><b><span>${KINDS[type]}</span>:</b> ${effect}</p>
      <p class="muted">${until === undefined ? 'ผลหมดเวลาแล้ว' : `มีผลถึง ${bangkokTime(until)}`}</p></div>
  </article>`;

/**
 * The zone is fixed to Bangkok whatever the device is set to, matching the daily reset at midnight
 * there; the language follows the player's. Time 0 is shown as 7:00 on 1 January 1970.
 */
const bangkokTime = (at: number): string =>
  new Intl.DateTimeFormat(getLocale(), { dateStyle: 'medium', timeStyle: 'short', timeZone: 'Asia/Bangkok' }).format(
    at,
  );
