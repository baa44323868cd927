/*
 * Draws the supply truck with its two tabs, the calendar of daily logins and the rewards for time
 * played today. The selected tab and date are remembered per root element; choosing another
 * changes that selection and draws everything again. Claims are sent to the server with the day
 * they were drawn for, while the functions below only turn the state into markup. Whether a reward
 * can be claimed is read from the lists of claimed ones, the date or time played, and the payment
 * hold.
 */
import { amount } from '../../language/numbers.ts';
import { ITEMS } from '../../../shared/items/rules.ts';
import { assign } from '../../../shared/kit/assign.ts';
import { twoDigits } from '../../../shared/kit/numbers.ts';
import { type DailyLoginView, dailyLoginReward } from '../../../shared/progress/daily-login.ts';
import {
  LOGIN_REWARDS,
  type LoginReward,
  type LoginRewardView,
  MOST_DAILY_GOLD,
  type RewardItems,
} from '../../../shared/progress/login-rewards.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import type { Game } from '../../core/game.ts';
import { itemIcon } from '../../icons/item-icons.ts';
import { flag, type Markup, markup } from '../../kit/drawing/markup.ts';
import { busy, press } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import { getLanguage } from '../../language/i18n.ts';

/** Rewards for logging in daily and for time spent online. */

// prettier-ignore
const MONTHS = ['มกราคม', 'กุมภาพันธ์', 'มีนาคม', 'เมษายน', 'พฤษภาคม', 'มิถุนายน', 'กรกฎาคม', 'สิงหาคม', 'กันยายน', 'ตุลาคม', 'พฤศจิกายน', 'ธันวาคม'];
/**
 * Added to the year for readers of Thai: 2025 becomes 2568.
 */
const BUDDHIST_ERA = 543;
/**
 * Takes the last reward as the longest, so `LOGIN_REWARDS` must be in ascending order of minutes.
 * The progress bar is full at this value.
 */
const LONGEST = LOGIN_REWARDS.at(-1)!.minutes;
/**
 * Dates from 1 to 31 whose reward is special, for the legend under the calendar.
 * `dailyLoginReward` has to know each of them, as its result is used unchecked.
 */
const SPECIAL_DATES = Array.from({ length: 31 }, (_, i) => i + 1).filter((date) => dailyLoginReward(date)!.special);

/** The selected day, kept until the page is closed. On a new day that day is selected. */
interface Selection {
  tab: 'daily' | 'online';
  day?: number;
  date: number;
}

/**
 * Held weakly, so a selection doesn't keep its root element alive.
 */
const selections = new WeakMap<HTMLElement, Selection>();

export function renderLoginRewards(root: HTMLElement, game: Game): void {
  const { self } = game.state!;
  const calendar = self.dailyLoginRewards;
  const played = self.loginRewards;
  // Until both parts of the state have arrived there is just a loading text, with no selection
  // stored and nothing bound.
  if (!calendar || !played) return void redraw(root, markup`<p>กำลังโหลดกิจกรรม</p>`);
  const selection = selections.get(root) ?? { tab: 'daily', date: calendar.date };
  selections.set(root, selection);
  // A fresh selection has no `day` yet, so this also completes it. Later it takes effect when the
  // calendar moves to another day, and brings a page left open overnight from the old date to the
  // new one; the tab stays.
  if (selection.day !== calendar.day) assign(selection, { day: calendar.day, date: calendar.date });

  redraw(root, truck(selection, calendar, played, self));
  // Changes the stored object itself, so the render that follows finds the choice under the same
  // root.
  const choose = (choice: Partial<Selection>): void => {
    assign(selection, choice);
    renderLoginRewards(root, game);
  };
  press(root, '[data-rewards]', ({ dataset }) => choose({ tab: dataset.rewards as Selection['tab'] }));
  press(root, '[data-date]', ({ dataset }) => choose({ date: Number(dataset.date) }));
  // Taken from the calendar as drawn. A claim pressed after midnight thus names the day the player
  // saw, not the day it has become.
  const { day, month, date } = calendar;
  press(root, '[data-claim-day]', (button) => busy(button, () => game.send('dailyLoginReward', { day, month, date })));
  // The button carries the minutes that identify its reward, and the day comes from the play
  // time's own record rather than from the calendar.
  press(root, '[data-claim-time]', (button) =>
    busy(button, () => game.send('loginReward', { minutes: Number(button.dataset.claimTime), day: played.day })),
  );
}

/**
 * Rounded down, so a minute counts when it is complete: 119,999 ms is 1 minute.
 */
const minutesOf = ({ milliseconds }: LoginRewardView): number => Math.floor(milliseconds / 60_000);

/**
 * Frames the selected tab with header, tabs and rules. Both tab buttons show their standing, so
 * the player sees an open reward without switching.
 */
function truck({ tab, date }: Selection, calendar: DailyLoginView, played: LoginRewardView, self: SelfState): Markup {
  // `aria-pressed` needs the word "false" on the tab that isn't selected, hence the conversion to
  // a string.
  const choice = (name: Selection['tab'], title: string, standing: string): Markup => markup`
    <button type="button" data-rewards="${name}" aria-pressed="${String(tab === name)}">${title} <small>${standing}</small></button>`;
  const today = calendar.claimedDates.includes(calendar.date) ? 'รับวันนี้แล้ว' : 'ของวันนี้พร้อมรับ';
  return markup`
    <header class="supply-head">
      <div><small class="eyebrow">รถเสบียง · พี่ภพ</small>
        <h2>เสบียงของผู้รอดชีวิต</h2>
        <p class="muted">กลับมาให้เห็นหน้า แล้วรับของไว้เดินทางต่อ</p></div>
      <p class="supply-stamp" translate="no" aria-hidden="true">DAILY<b>SUPPLIES</b></p>
    </header>
    <div class="tabs" role="group" aria-label="ประเภทกิจกรรม">
      ${choice('daily', 'ล็อกอินประจำวัน', today)}
      ${choice('online', 'เวลาเล่นวันนี้', `${minutesOf(played)} / ${LONGEST} นาที`)}</div>
    ${tab === 'daily' ? daily(date, calendar, self) : online(played, self)}
    <footer class="muted"><p>รีเซ็ตทุกวัน 00:00 น. ไทย · ล็อกอินและเวลาเล่นรับแยกกัน</p>
      <p>แต่ละชุดรับได้วันละครั้ง · เว้นช่องและน้ำหนักก่อนรับของ</p></footer>`;
}

/**
 * `monthNumber` counts from 1, so January is found at index 0. The year is Gregorian in English
 * and Buddhist in other languages.
 */
function daily(selected: number, calendar: DailyLoginView, self: SelfState): Markup {
  const { year, monthNumber, days, claimedDates } = calendar;
  return markup`
    <div class="supply-daily">
      <section class="card">
        <header class="offers-head"><h3>${MONTHS[monthNumber - 1]} ${getLanguage() === 'en' ? year : year + BUDDHIST_ERA}</h3>
          <small class="badge">รับแล้ว ${claimedDates.length} วัน</small></header>
        <p class="muted">กลับมาเจอกันทุกวัน เลือกดูของแต่ละวันได้เลย</p>
        <div class="supply-calendar">${Array.from({ length: days }, (_, i) => dayButton(i + 1, selected, calendar))}</div>
        <p class="muted supply-legend"><span>◉ วันนี้</span> <span>✓ รับแล้ว</span> <span>✦ ทุกวันที่ ${SPECIAL_DATES.join(' / ')}</span></p>
      </section>
      ${spotlight(selected, calendar, self)}
    </div>`;
}

/**
 * One day of the calendar. Any day can be selected to look at its gift, also past and coming ones;
 * claiming is left to `spotlight`.
 */
function dayButton(date: number, selected: number, { date: today, claimedDates }: DailyLoginView): Markup {
  const { items, special } = dailyLoginReward(date)!;
  // Just the first item stands for the day, so each reward needs at least one.
  const [type, count] = items[0]!;
  const claimed = claimedDates.includes(date);
  const when = date === today ? 'วันนี้' : date < today ? 'ผ่านแล้ว' : 'ยังไม่ถึง';
  // Claimed wins over special, and special over the count, so a claimed special day shows the
  // tick.
  const gift = claimed ? '✓' : special ? 'พิเศษ' : `×${count}`;
  const classes = [claimed && 'claimed', special && 'special', date === today && 'today', date < today && 'past'];
  // The small text is kept to what matters: with today the 10th, an unclaimed 8th says it has
  // passed, while a claimed 8th and the 12th stay blank.
  return markup`
    <button type="button" data-date="${date}" class="${classes.filter(Boolean).join(' ')}" aria-pressed="${String(date === selected)}"
      aria-label="วันที่ ${twoDigits(date)} · ${gift} · ${when}${claimed && ' · รับแล้ว'}">
      <span>${twoDigits(date)}</span>${itemIcon(type)}<b>${gift}</b>
      <small>${(date === today || (date < today && !claimed)) && when}</small></button>`;
}

function spotlight(date: number, { date: today, claimedDates }: DailyLoginView, { paymentHold }: SelfState): Markup {
  const { items, coins, special } = dailyLoginReward(date)!;
  const claimed = claimedDates.includes(date);
  const isToday = date === today;
  // The first match wins, so a claimed past day reads as claimed and not as missed.
  const label = claimed ? '✓ รับแล้ว' : isToday ? 'รับเสบียงวันนี้' : date < today ? 'รับย้อนหลังไม่ได้' : 'ยังไม่ถึงวันนี้';
  // The claim button needs no date of its own: it is enabled just when the selected date is today,
  // and the request takes its date from the calendar. A payment hold disables it without changing
  // the label.
  return markup`
    <section class="card supply-spotlight">
      <small class="eyebrow">${special ? 'เสบียงชุดพิเศษ' : 'เสบียงล็อกอิน'}</small>
      <h3>วันที่ ${date}</h3>
      <p class="supply-gifts" aria-hidden="true">${items.map(([type]) => itemIcon(type))}</p>
      ${contents(items, coins)}
      <button type="button" class="button" data-claim-day${flag('disabled', !isToday || claimed || paymentHold)}>${label}</button>
      <p class="muted">${isToday && !claimed ? 'ล็อกอินวันนี้ รับได้เลย ไม่ต้องรอเวลาเล่น' : 'วันใหม่เริ่มเวลา 00:00 น. ประเทศไทย'}</p>
      <img class="supply-truck" src="/assets/supply-delivery-v1/truck.png" alt="รถส่งเสบียง" />
    </section>`;
}

/**
 * The double negation matters for rewards without gold: 0 becomes `false` and the row is left out,
 * whereas a bare 0 could end up as text in the list.
 */
const contents = (items: RewardItems, coins: number): Markup => markup`
  <ul class="supply-contents">
    ${items.map(([type, count]) => markup`<li>${itemIcon(type)}<span>${ITEMS[type]!.name}</span><b>×${count}</b></li>`)}
    ${!!coins && markup`<li><i aria-hidden="true">฿</i><span>ทอง</span><b>${amount(coins)}</b></li>`}
  </ul>`;

function online(played: LoginRewardView, self: SelfState): Markup {
  const minutes = minutesOf(played);
  // Claimed is checked first, since a claimed reward has also been reached.
  const mark = ({ minutes: needed }: LoginReward): string =>
    played.claimed.includes(needed) ? '✓' : minutes >= needed ? '◆' : '◇';
  return markup`
    <section class="card supply-time">
      <header class="offers-head"><h3>เวลาเล่นวันนี้</h3><b>${minutes} <small>/ ${LONGEST} นาที</small></b></header>
      <div class="bar" role="progressbar" aria-label="เวลาเล่นวันนี้" aria-valuemin="0" aria-valuemax="${LONGEST}" aria-valuenow="${minutes}"><span style="width: ${(minutes / LONGEST) * 100}%"></span></div>
      <ol class="supply-milestones">${LOGIN_REWARDS.map(
        (reward) => markup`<li>${mark(reward)} <small>${spanOf(reward.minutes, 'ชม.')}</small></li>`,
      )}</ol>
    </section>
    <header class="offers-head"><h3>อยู่ด้วยกัน รับเสบียงเพิ่ม</h3><small class="muted">ทองสูงสุด ${MOST_DAILY_GOLD} / วัน</small></header>
    <div class="offer-cards">${LOGIN_REWARDS.map((reward, i) => timeCard(reward, i, played, self))}</div>`;
}

/**
 * Hours aren't rounded: 45 gives minutes, 60 gives 1 hour and 90 gives 1.5.
 */
const spanOf = (minutes: number, hours: string): string =>
  minutes >= 60 ? `${minutes / 60} ${hours}` : `${minutes} นาที`;

/**
 * The label tells claimed, ready or not yet, in that order. A payment hold also disables the
 * button, though the text goes on saying ready.
 */
function timeCard({ minutes, items, coins }: LoginReward, i: number, played: LoginRewardView, self: SelfState): Markup {
  const claimed = played.claimed.includes(minutes);
  // Rounded up from the exact time, so the last started minute still counts as missing: after 29.5
  // of 30 minutes it is 1, and it reaches 0 at exactly 30. This agrees with the marks above, which
  // compare full minutes.
  const missing = Math.ceil(minutes - played.milliseconds / 60_000);
  const reached = missing <= 0;
  return markup`
    <article class="card offer">
      <small class="eyebrow">เสบียงชุด ${twoDigits(i + 1)}</small>
      <h4>${spanOf(minutes, 'ชั่วโมง')}</h4>
      <p class="muted">${claimed ? 'รับเรียบร้อย' : reached ? 'พร้อมรับแล้ว' : `อีก ${missing} นาที`}</p>
      ${contents(items, coins)}
      <button type="button" class="button" data-claim-time="${minutes}"${flag('disabled', !reached || claimed || self.paymentHold)}>${
        claimed ? '✓ รับแล้ว' : reached ? 'รับเสบียง' : 'ยังไม่ครบเวลา'
      }</button>
    </article>`;
}
