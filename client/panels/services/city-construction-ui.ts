/*
 * Draws the town-building panel and sends the player's deliveries and reward claims. Each render
 * reads the event from the game state, draws the whole page as markup, and only then animates the
 * bar and binds the form and the level cards, because those steps look up elements the drawing has
 * just made. Two weak maps keyed by the panel's root element carry the bar's last value and the
 * typed amount from one render to the next. Requests go through the game's `send`, and their
 * outcome is written straight into the page without a redraw here.
 */
import { DAY_MS } from '../../../shared/economy/thai-day.ts';
import { amount } from '../../language/numbers.ts';
import { itemName } from '../../../shared/items/item-name.ts';
import { ITEMS } from '../../../shared/items/rules.ts';
import { own } from '../../../shared/kit/own.ts';
import { CITY_EVENT_DURATION, CITY_LEVELS, type CityLevel } from '../../../shared/progress/city-construction.ts';
import type { CityConstruction } from '../../../shared/types/snapshot.ts';
import type { Game } from '../../core/game.ts';
import type { Panel } from '../../core/panels.ts';
import { itemIcon } from '../../icons/item-icons.ts';
import { flag, type Markup, markup } from '../../kit/drawing/markup.ts';
import { hold, press } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';

/** Building up the town: all players contribute materials and are rewarded for each level. */

const MOST_AT_ONCE = 1000;

export const CITY_CONSTRUCTION: Panel = {
  talk: { with: ['city-builder'] },
  casual: true,
  render: renderCityConstruction,
};

/** The bar's last value, from which it grows to the new one. */
const bars = new WeakMap<HTMLElement, { level: number; percent: number }>();
/** The last typed amount, restored when the panel opens again. */
const drafts = new WeakMap<HTMLElement, string>();

function renderCityConstruction(root: HTMLElement, game: Game): void {
  // The state must already be loaded when this runs. A missing event means the activity is closed,
  // and nothing further is bound.
  const event = game.state!.cityConstruction;
  if (!event) return void redraw(root, markup`<p>กิจกรรมอัปเมืองปิดแล้ว</p>`);
  // The number of finished levels serves as the index of the next one: with 3 built, index 3 holds
  // the fourth entry. Once the last level is built the index runs past the end, `building` is
  // undefined, and the page shows the finished town at 100%.
  const building = CITY_LEVELS[event.level];
  // For example, 250 of 1000 pieces gives 25. The value stays unrounded for the bar's width, and
  // the label rounds it down, so 99.9 still reads 99%.
  const percent = building ? (event.progress / building.required) * 100 : 100;
  redraw(root, site(event, building, percent, drafts.get(root)));
  grow(root, event.level, percent);
  bindDelivery(root, game, event);
  press(root, '[data-claim]', (card) => void claim(card, game, event));
}

/**
 * Sets the bar to its old width first and to the new one in the next animation frame, so that the
 * browser sees a change of width. Both widths set at once would leave only the last. The markup
 * gives the span no width, so this must follow every redraw.
 */
function grow(root: HTMLElement, level: number, percent: number): void {
  const bar = root.querySelector<HTMLElement>('.city-progress .bar > span')!;
  const before = bars.get(root);
  // A remembered value counts only within the same level. Going from level 3 at 90% to level 4 at
  // 5%, the bar starts from 0 instead of shrinking from 90.
  bar.style.width = `${before?.level === level ? before.percent : 0}%`;
  bars.set(root, { level, percent });
  requestAnimationFrame(() => (bar.style.width = `${percent}%`));
}

/**
 * Shared by the drawing of the submit button and by its release after a request, so both follow
 * one rule.
 */
const canDeliver = ({ available, carried, expired }: CityConstruction): boolean =>
  !!available && carried > 0 && !expired;

function bindDelivery(root: HTMLElement, { send }: Game, event: CityConstruction): void {
  const form = root.querySelector('form');
  // There is no form once the last level is built.
  if (!form) return;
  const field = form.querySelector('input')!;
  // The limit is read back from the field, where `delivery` wrote it, so it is worked out in one
  // place only.
  const most = Number(field.max);
  const set = (amount: number): void => {
    // Keeps button steps between 1 and the limit: a step of -1 from 1 gives 0 and ends at 1 again.
    // Setting `value` from code fires no input event, so the draft must be stored here as well.
    field.value = String(Math.min(most, Math.max(1, amount)));
    drafts.set(root, field.value);
  };
  field.oninput = () => drafts.set(root, field.value);
  press(root, '[data-step]', (button) => {
    const { step } = button.dataset;
    // An empty or zero field counts as 1, so pressing plus on an empty field gives 2. The step is
    // a string from the markup and needs converting, or it would be appended instead of added.
    set(step === 'all' ? most : (Number(field.value) || 1) + Number(step));
  });
  form.onsubmit = async (submission) => {
    // Without this the browser would submit the form itself and load a new page.
    submission.preventDefault();
    const submit = form.querySelector<HTMLButtonElement>('[type=submit]')!;
    // Look the element up again, as the form may have been redrawn meanwhile.
    const say = (text: string): void => {
      const feedback = root.querySelector('[data-feedback]');
      if (feedback) feedback.textContent = text;
    };
    // Held before the request starts, so that a second press cannot send the same delivery again
    // while the first is under way.
    hold(submit, true);
    form.classList.add('sending');
    say('กำลังส่งวัสดุ…');
    // The revision belongs to the event this form was drawn from, not to whatever the state holds
    // by the time of the press.
    const { revision } = event;
    const result = await send('cityConstruction', {
      action: 'donate',
      revision,
      amount: Number(field.value),
    });
    // A missing result counts as a failure and gets the general message; an error text from the
    // result takes precedence over it.
    say(result?.ok ? 'ส่งวัสดุสำเร็จ ขอบคุณที่ช่วยเมือง!' : (result?.error ?? 'ส่งไม่สำเร็จ กรุณาลองใหม่'));
    form.classList.remove('sending');
    hold(submit, !canDeliver(event));
  };
}

/**
 * Claims one level's reward and updates the card in place. After a success `aria-disabled` stays
 * true, so further clicks on this card do nothing; after a failure it is set back so the player
 * can try again.
 */
async function claim(card: HTMLElement, { send }: Game, { available }: CityConstruction): Promise<void> {
  // `aria-disabled` only describes the state and does not stop clicks, so it has to be checked
  // here. It also serves as the lock while a request is running.
  if (!available || card.getAttribute('aria-disabled') === 'true') return;
  const status = card.querySelector('[data-status]')!;
  card.setAttribute('aria-disabled', 'true');
  status.textContent = 'กำลังรับรางวัล…';
  const result = await send('cityConstruction', {
    action: 'claim',
    level: Number(card.dataset.claim),
  });
  if (!result?.ok) {
    status.textContent = result?.error ?? 'ยังไม่ยืนยันการรับรางวัล คลิกเพื่อลองใหม่';
    card.setAttribute('aria-disabled', 'false');
    return;
  }
  card.querySelector('.city-step')!.textContent = '✓';
  status.textContent = CLAIMED;
}

const CLAIMED = '✓ รับรางวัลแล้ว';
const nameOf = (type: string): string => itemName(type);
/**
 * Levels 1 to 3 get the easiest label, 4 to 6 the middle one, and 7 and above the hardest.
 */
const difficulty = ({ level }: CityLevel): string => (level >= 7 ? 'ยากมาก' : level >= 4 ? 'ยาก' : 'เริ่มต้น');

function clockOf({ expired, remainingMinutes: left }: CityConstruction): string {
  // Expiry is tested first, so it wins over any minutes still given. Undefined minutes mean the
  // countdown has not begun, and the full length is shown instead.
  if (expired) return 'หมดเวลาส่งวัสดุ · ยังรับรางวัลย้อนหลังได้';
  if (left === undefined) return `กิจกรรม ${CITY_EVENT_DURATION / DAY_MS} วัน · เริ่มนับเมื่อส่งวัสดุครั้งแรก`;
  // Splits minutes into days, hours and minutes: 1565 gives 1 day, then 125 left over gives 2
  // hours, and 1565 % 60 gives 5 minutes. The last step can skip the days because 1440 is a
  // multiple of 60.
  return `เหลือ ${Math.floor(left / 1440)} วัน ${Math.floor((left % 1440) / 60)} ชม. ${left % 60} นาที`;
}

const site = (
  event: CityConstruction,
  building: CityLevel | undefined,
  percent: number,
  draft?: string,
): Markup => markup`
  <div class="counter"><div class="counter-keeper">
  <header class="keeper city-head">
    <figure><img src="/assets/city-construction-v1/source.png" width="192" height="192" alt="ช่างชัย คนก่อสร้าง" />
      <figcaption>ช่างชัย</figcaption></figure>
    <div><small class="eyebrow" translate="no">REDIRA / BUILD TOGETHER</small>
      <h2>สร้างเมืองไปด้วยกัน</h2>
      <p>ทุกวัสดุที่ส่ง คืออีกก้าวของประเวศ</p>
      <p class="bubble">${building ? 'ช่วยกันคนละนิด เดี๋ยวเมืองของเราก็เสร็จ!' : 'ขอบคุณทุกคน ประเวศพร้อมแล้ว!'}</p>
      <p class="city-level"><b>${event.level}</b> <span>ระดับเมือง / ${CITY_LEVELS.length}</span></p></div>
  </header>
  <p class="muted">✦ <span>${clockOf(event)}</span></p></div>
  <div class="counter-side">
  <section class="card city-progress">
    <header class="offers-head"><h3>${building ? `กำลังสร้างระดับ ${building.level}` : 'พัฒนาครบทุกระดับ'}</h3>
      <b>${Math.floor(percent)}%</b></header>
    <div class="bar" role="progressbar" aria-valuemin="0" aria-valuemax="100" aria-valuenow="${Math.floor(percent)}"><span></span></div>
    <p>${building?.title ?? `เมืองระดับ ${CITY_LEVELS.length}`}</p>
    <p class="muted">${building ? `${amount(event.progress)} / ${amount(building.required)} ชิ้น` : 'ร่วมแรงสำเร็จ'}</p>
  </section>
  ${building ? delivery(event, building, draft) : markup`<p class="card city-done"><strong>✓ ประเวศระดับ ${CITY_LEVELS.length}</strong><br />เมืองนี้สำเร็จได้เพราะทุกคน</p>`}
  <h3>เส้นทางเมือง · ${CITY_LEVELS.length} ระดับ</h3>
  <p class="muted">ทุกคนรับย้อนหลังได้ครั้งเดียวต่อระดับ<br />คลิกช่องระดับที่ปลดล็อกเพื่อรับรางวัล</p>
  <ol class="city-levels">${CITY_LEVELS.map((level) => markup`<li>${levelCard(level, event)}</li>`)}</ol>
  <p class="muted">ทองและวัสดุไม่ผูกมัด · ผูกมัดเฉพาะอาวุธและอุปกรณ์ที่แอดมินแจก</p></div></div>`;

/**
 * The default draft applies only when nothing was stored; a field the player emptied comes back
 * empty.
 */
function delivery(event: CityConstruction, building: CityLevel, draft = '1'): Markup {
  const { material, required } = building;
  // The smallest of what the player carries, what the level still needs and the cap per delivery:
  // 5000 carried with 300 needed gives 300. The floor of 1 keeps `max` from dropping below `min`
  // when nothing is carried; `canDeliver` disables the button in that case.
  const most = Math.max(1, Math.min(event.carried, required - event.progress, MOST_AT_ONCE));
  const step = (value: string, sign: string, label = sign): Markup =>
    markup`<button type="button" class="button-quiet" data-step="${value}" aria-label="${label}">${sign}</button>`;
  return markup`
    <form class="card city-delivery">${itemIcon(material)}
      <small class="badge">${difficulty(building)}</small>
      <h4>${nameOf(material)}</h4>
      <p>ส่งได้จากกระเป๋า ${amount(event.carried)} ชิ้น</p>
      <p class="muted">${own(ITEMS, material)?.description ?? 'หาได้จากซอมบี้นอกเมือง'}</p>
      <div class="city-amount">${step('-1', '−', 'ลดจำนวน')}
        <label class="field">จำนวนที่ส่ง<input type="number" name="amount" inputmode="numeric" required min="1" max="${most}" step="1" value="${draft}" /></label>
        ${step('1', '+', 'เพิ่มจำนวน')}${step('all', 'ทั้งหมด')}</div>
      <button type="submit" class="button"${flag('disabled', !canDeliver(event))}>ส่งวัสดุช่วยเมือง</button>
      <p data-feedback role="status"></p>
    </form>`;
}

function levelCard(
  level: CityLevel,
  { level: built, available, claimedLevels, pendingLevels }: CityConstruction,
): Markup {
  const claimed = claimedLevels.includes(level.level);
  // Claimed wins if a level stands in both lists, so a reward already taken is not offered again.
  const pending = !claimed && pendingLevels.includes(level.level);
  const status = claimed ? CLAIMED : pending ? 'คลิกช่องนี้เพื่อรับรางวัล' : 'รอเมืองอัปถึงระดับนี้';
  const inside = markup`
    <b class="city-step">${claimed ? '✓' : level.level}</b>
    <span><strong>${level.title}</strong> <small class="badge">${difficulty(level)}</small>
      <small><span>${nameOf(level.material)}</span> × ${amount(level.required)}</small>
      <span class="city-rewards">${level.rewards.map(
        ([type, count]) =>
          markup`<span>${itemIcon(type)} <span>${nameOf(type)}</span>${type === 'reinforcedCrowbar' && ' Epic +0'} × ${count}</span>`,
      )}</span>
      <small data-status>${status}</small></span>`;
  // Marks the level now being built, the one right after the last finished.
  const current = level.level === built + 1 && ' current';
  // Only a level with a waiting reward becomes a button with `data-claim`; the others are plain
  // boxes that the click binding does not match.
  if (!pending) return markup`<div class="card city-card${current}">${inside}</div>`;
  return markup`
    <button type="button" class="card city-card${current}" data-claim="${level.level}" aria-disabled="${String(!available)}"
      title="รับรางวัลเมืองระดับ ${level.level}">${inside}</button>`;
}
