import { markup } from '../../kit/drawing/markup.ts';
import { press } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import { getLocale, translate } from '../../language/i18n.ts';
import { medicVoice } from '../common/talk/medic-dialogue.ts';
import { prefersStillness, speak } from '../common/talk/speech.ts';
import { animatePortrait } from '../common/talk/talking-portrait.ts';
import { conversationMemory, type Counter, type Desk, EXIT, OFFERS } from '../common/counter.ts';
import { renderSalvage, salvageServiceSignature } from './salvage-ui.ts';

/** The mechanic explains the salvage machine while it can be used already. */

export const SALVAGE_LINES: readonly string[] = [
  'ช่างพิมเองค่ะ ส่วนตัวที่เสียงดังกว่าชื่อเจ้ากรุบ ป้อนอุปกรณ์เก่าเข้าไป มันคายวัสดุดี ๆ ออกมาให้',
  'ติ๊กเลือกชิ้นที่จะย่อยได้เลย ของที่สวมอยู่กับของผูกมัดเจ้ากรุบไม่กินนะ แล้วพอยืนยันแล้วเอาคืนไม่ได้ คิดดี ๆ ก่อน',
];

const STILL = '/assets/salvage-mechanic-v1/source.png';
const TALKING = Array.from({ length: 40 }, (_, i) => `/assets/salvage-mechanic-v1/motion/${i}.png`);
const FRAME_MS = 125;
const PACE = { first: 42, stop: 42, space: 42, letter: 42 };
const BREATH = 450;

const TALK = markup`
  <section class="salvage-talk" aria-label="สนทนากับช่างพิม">
    <header><strong>โรงคราฟช่างเอก · ประเวศ</strong> <small class="muted">ช่างย่อยอุปกรณ์</small></header>
    <div class="keeper">
      <figure><img src="${STILL}" width="192" height="192" alt="ภาพครึ่งตัวช่างพิมกับเครื่องย่อยอุปกรณ์" />
        <figcaption>ช่างพิม</figcaption></figure>
      <div class="bubble" role="group" aria-label="Bubble Chat ช่างพิม">
        <strong>ช่างพิม</strong> <small>ช่างแยกวัสดุ</small>
        <p data-line aria-hidden="true" data-i18n-skip></p>
        <p class="visually-hidden" aria-live="polite" data-whole></p>
        <footer class="muted"><span data-page></span> <span data-voice></span></footer>
      </div>
    </div>
    <button type="button" class="button" data-menu-of-pim>ดูรายการย่อย →</button>
  </section>`;

const MENU = markup`
  <small class="eyebrow">SAFE ZONE / เครื่องย่อยอุปกรณ์</small>
  <h2>ช่างพิม · ย่อยอุปกรณ์</h2>
  ${OFFERS}${EXIT}`;

const visitOf = conversationMemory(() => ({ atMenu: false }));
const talks = new WeakMap<HTMLElement, AbortController>();

const hush = (root: HTMLElement): void => talks.get(root)?.abort();

export const SALVAGE_MECHANIC: Counter = {
  signature: salvageServiceSignature,
  leave: hush,
  render: function renderSalvageService(desk) {
    const { root, customer, again, leave } = desk;
    const visit = visitOf(root, customer);
    if (visit.atMenu) {
      redraw(root, MENU);
      press(root, '#leave-counter', leave);
      return renderSalvage(root.querySelector<HTMLElement>('#service-offers')!, desk);
    }
    const talkNow = `${customer.interaction?.revision} ${getLocale()}`;
    if (!redraw(root, TALK) && root.dataset.talk === talkNow) return;
    root.dataset.talk = talkNow;
    press(root, '[data-menu-of-pim]', () => {
      visit.atMenu = true;
      hush(root);
      again();
    });
    void talk(desk);
  },
};

async function talk({ root, game }: Desk): Promise<void> {
  hush(root);
  const life = new AbortController();
  const { signal } = life;
  talks.set(root, life);
  const mixer = game.widgets.audio?.mixer;
  const find = <T extends Element>(selector: string): T => root.querySelector<T>(selector)!;
  const portrait = find<HTMLImageElement>('img');
  await Promise.resolve(medicVoice(mixer, 'unlock')).catch(() => {});
  for (const [i, line] of SALVAGE_LINES.entries()) {
    if (i) await pause(BREATH, signal);
    if (signal.aborted) return;
    find('[data-page]').textContent = `${i + 1} / ${SALVAGE_LINES.length}`;
    find('[data-voice]').textContent = 'กำลังพูด…';
    find('[data-whole]').textContent = line;
    const rest = animatePortrait(portrait, TALKING, FRAME_MS);
    await say(find('[data-line]'), translate(line), signal, (letter) => medicVoice(mixer, letter));
    rest();
    portrait.src = STILL;
    medicVoice(mixer);
  }
  if (!signal.aborted) find('[data-voice]').textContent = 'คุยจบแล้ว · เลือกของที่จะย่อยได้เลย';
}

/** Types a text; resolves when it is complete or cancelled. */
const say = (place: Element, words: string, signal: AbortSignal, sound: (letter: number) => void): Promise<void> =>
  new Promise((resolve) => {
    if (signal.aborted) return resolve();
    const show = (text: string): void => void (place.textContent = text);
    if (prefersStillness()) {
      show(words);
      return resolve();
    }
    show('');
    const stop = speak({ words, pace: PACE, heard: () => place.isConnected, show, sound, end: () => resolve() });
    signal.addEventListener('abort', () => {
      stop();
      resolve();
    });
  });

const pause = (ms: number, signal: AbortSignal): Promise<void> =>
  new Promise((resolve) => {
    const timer = setTimeout(resolve, ms);
    signal.addEventListener('abort', () => {
      clearTimeout(timer);
      resolve();
    });
  });
