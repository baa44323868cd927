/*
 * Turns a leaderboard reply and the current selection into markup, without keeping state or
 * binding events. leaderboardMarkup writes the tabs and then a section for each category, of which
 * only the selected one is visible. The reply, board and period travel together as a Look through
 * the helpers, which choose rows, titles, values and empty texts from them. The groups board is
 * the special case throughout: its rows are groups, it has no privacy button and its details can
 * be hidden. Buttons carry their meaning in data attributes, for the code that shows this markup
 * to bind.
 */
import { figure } from '../../../language/numbers.ts';
import { own } from '../../../../shared/kit/own.ts';
import { flagColor } from '../../../../shared/people/group-appearance.ts';
import {
  RANKING_CATEGORIES,
  type RankingCategory,
  type RankingGroup,
  weeklyRankKey,
  RANKING_PLACES,
} from '../../../../shared/progress/ranking-categories.ts';
import type { LeaderboardReply, LeaderboardRow } from '../../../../shared/types/rankings.ts';
import { flag, type Markup, markup } from '../../../kit/drawing/markup.ts';
import { safePicture } from '../../../kit/safe-address.ts';
import { getLocale } from '../../../language/i18n.ts';
import { boardIcon, privacyMark } from './leaderboard-icons.ts';

/** Markup of the leaderboards. */

export type Period = 'all' | 'weekly';

export const BOARD_GROUPS: Readonly<Record<RankingGroup, string>> = {
  overview: 'ภาพรวม',
  skills: 'ความชำนาญ',
  careers: 'อาชีพ',
  activities: 'กิจกรรม',
  economy: 'เศรษฐกิจ',
};

/**
 * An unknown board falls back to the overview, so there is a group to show for any key.
 */
export const groupOfBoard = (board: string): RankingGroup =>
  RANKING_CATEGORIES.find(({ key }) => key === board)?.group ?? 'overview';

const GROUPS = 'groups';
const PERIODS: Readonly<Record<Period, string>> = { all: 'สะสมทั้งหมด', weekly: 'สัปดาห์นี้' };
/**
 * The weeks are counted in Thai time, so dates are written in that zone whatever the device's own
 * zone is.
 */
const BANGKOK = { timeZone: 'Asia/Bangkok' } as const;

/**
 * Missing, unreadable and negative values become 0, so the table never shows NaN or a minus sign.
 */
const written = (value: unknown): string => figure(Math.max(0, Number(value) || 0), 4);

/** A duration in its largest units. */
function duration(milliseconds: unknown): string {
  // 3,725,000 ms are 3,725 seconds: 1 hour, and the remaining 125 seconds give 2 minutes, with the
  // last 5 seconds dropped. Seconds only appear below one minute, so 59,999 ms reads as 59
  // seconds.
  const seconds = Math.floor(Math.max(0, Number(milliseconds) || 0) / 1000);
  const hours = Math.floor(seconds / 3600);
  const minutes = Math.floor((seconds % 3600) / 60);
  if (hours) return `${written(hours)} ชม. ${minutes} นาที`;
  return minutes ? `${minutes} นาที` : `${seconds} วินาที`;
}

const dateOf = (at: unknown): string =>
  typeof at === 'number'
    ? new Date(at).toLocaleDateString(getLocale(), { day: 'numeric', month: 'short', ...BANGKOK })
    : '';

/**
 * A board absent from the reply, or a reply without weekly data, gives an empty list, so callers
 * needn't check. The cast is needed because the reply also has fields that aren't lists of rows.
 */
export const rowsOf = (reply: LeaderboardReply, board: string, period: Period): readonly LeaderboardRow[] =>
  ((period === 'weekly' ? reply.weekly?.[board] : reply[board]) as LeaderboardRow[] | undefined) ?? [];

/**
 * What the helpers of one section need to know; the same for each row of it.
 */
interface Look {
  reply: LeaderboardReply;
  board: RankingCategory;
  period: Period;
}

/**
 * The defaults allow a call before any reply has come, which draws empty tables. The group is
 * separate from the board, so a caller can show another group's buttons while the selected board
 * stays in view.
 */
export function leaderboardMarkup(
  reply: LeaderboardReply = {},
  selected = GROUPS,
  period: Period = 'all',
  selectedGroup: string = groupOfBoard(selected),
): Markup {
  // An unknown selection falls back to the groups board; otherwise no section would be visible.
  const shown = RANKING_CATEGORIES.some(({ key }) => key === selected) ? selected : GROUPS;
  return markup`
    <div class="ranking-time"><div class="tabs" role="group" aria-label="ช่วงเวลาจัดอันดับ">${Object.entries(PERIODS).map(
      ([id, label]) =>
        markup`<button type="button" data-period="${id}" aria-pressed="${String(id === period)}">${label}</button>`,
    )}</div>${timeNote(reply, period)}</div>
    <div class="tabs" role="group" aria-label="กลุ่มหมวดจัดอันดับ">${Object.entries(BOARD_GROUPS).map(
      ([id, label]) =>
        markup`<button type="button" data-board-group="${id}" aria-pressed="${String(id === selectedGroup)}">${label}</button>`,
    )}</div>
    <div class="ranking-boards" role="group" aria-label="เลือกหมวดจัดอันดับ">${RANKING_CATEGORIES.map(
      ({
        key,
        group,
        title,
      }) => markup`<button type="button" data-board="${key}" data-group="${group}" aria-controls="board-${key}"
        aria-pressed="${String(key === shown)}"${flag('hidden', group !== selectedGroup)}>${boardIcon(key)}<span>${title}</span>${
          key === shown && markup`<i class="board-dot" aria-hidden="true"></i>`
        }</button>`,
    )}</div>
    ${RANKING_CATEGORIES.map((board) => section({ reply, board, period }, board.key === shown))}`;
}

function timeNote({ weekly }: LeaderboardReply, period: Period): Markup {
  if (period === 'all')
    return markup`<p><b>ความก้าวหน้าตลอดการเล่น</b> <small class="muted">ทุกหมวดสลับดูผลงานประจำสัปดาห์ได้</small></p>`;
  const { start, end } = weekly ?? {};
  // Both limits are needed for a range. Without them the text names the current week in general.
  const known = typeof start === 'number' && typeof end === 'number';
  // The end is exclusive, the first moment of the next week. One millisecond less falls on the
  // last day, so a week ending on Monday at 00:00 is shown up to Sunday.
  return markup`<p><b>${known ? `${dateOf(start)} – ${dateOf(end - 1)}` : 'รอบสัปดาห์ปัจจุบัน'}</b>
    <small class="muted">เริ่มรอบใหม่วันจันทร์ 00:00 · เวลาไทย</small></p>`;
}

/**
 * Drawn even when not visible, so the id that each board button names in aria-controls exists in
 * the page. The privacy state counts as hidden only if the reply says exactly true.
 */
function section(look: Look, visible: boolean): Markup {
  const { reply, board, period } = look;
  const { key, title, unit } = board;
  const span = PERIODS[period];
  const rows = rowsOf(reply, key, period);
  return markup`
    <section id="board-${key}" class="ranking-board" data-board-section="${key}" aria-label="${title} · ${span}"${flag('hidden', !visible)}>
      <header>${boardIcon(key)}<div><h3>${title}</h3><small class="muted">TOP ${RANKING_PLACES[period]} · ${span}</small></div>
        ${key !== GROUPS && privacyToggle(title, key, own(reply.privacy ?? {}, key) === true)}</header>
      <details class="ranking-rules"><summary>วิธีนับ${unit === 'XP' ? ' XP' : 'คะแนน'}</summary>${scoring(look)}</details>
      <div class="ranking-list" tabindex="0" role="region" aria-label="รายชื่อ${title} · ${span}">
        <table><caption class="visually-hidden">${title} ${RANKING_PLACES[period]} อันดับแรก · ${span}</caption>
          <thead><tr><th scope="col" data-i18n-sense="ตาราง">อันดับ</th><th scope="col">${key === GROUPS ? 'กลุ่ม' : 'ผู้รอดชีวิต'}</th><th scope="col">${valueTitle(board, period)}</th></tr></thead>
          <tbody>${rows.length ? rows.map((row) => tableRow(row, look)) : nobody(look)}</tbody></table></div>
      ${ownRank(look)}
    </section>`;
}

function privacyToggle(title: string, board: string, hidden: boolean): Markup {
  // The label names what a press will do, while aria-pressed tells the present state: with the
  // name hidden, the button is pressed and offers to show it.
  const label = hidden ? 'แสดงชื่อ' : 'ปกปิดชื่อ';
  return markup`<button type="button" class="button-quiet" data-privacy="${board}" aria-pressed="${String(hidden)}"
    aria-label="${label}ในหมวด${title} ทั้งสองช่วงเวลา" title="ปกปิดชื่อเฉพาะหมวดนี้ ทั้งสะสมทั้งหมดและสัปดาห์นี้">${privacyMark(hidden)}<span>${label}</span></button>`;
}

function scoring({ reply, board: { key, hint, weeklyHint }, period }: Look): Markup {
  const weekly = period === 'weekly';
  // The online board has its own starting time in the reply; the others look theirs up by key. The
  // result is only written for the weekly period, and left out if it isn't a number.
  const since = key === 'online' ? reply.onlineStartedAt : own(reply.weekly?.startedAtByKey ?? {}, key);
  const began = typeof since === 'number' ? `เริ่มบันทึก ${new Date(since).toLocaleString(getLocale(), BANGKOK)} · ` : '';
  // A category may explain its weekly count separately; without such a text the general hint
  // serves both periods.
  return markup`<p>${(weekly && weeklyHint) || hint}</p>
    ${weekly && markup`<p>${began}นับเฉพาะผลงานที่ระบบบันทึกจริง ไม่มีการเติมผลงานย้อนหลัง</p>`}
    <p>ผลงานเท่ากันใช้ลำดับผู้เล่นคงที่ · รวมผู้เล่นที่ออฟไลน์</p>`;
}

/**
 * The order of the checks matters: the online and gold boards are known by their key, and gold
 * must come before the fallback, which would name its weekly column by the unit alone. A category
 * without a unit is headed as a number.
 */
function valueTitle({ key, unit }: RankingCategory, period: Period): string {
  const weekly = period === 'weekly';
  if (key === 'online') return weekly ? 'เวลาสัปดาห์นี้' : 'เวลารวม';
  if (unit === 'XP') return weekly ? 'XP สัปดาห์นี้' : 'ระดับ / XP';
  if (key === 'gold') return weekly ? 'ทองจากการเล่น' : unit;
  if (unit === 'คะแนน') return weekly ? 'คะแนนสัปดาห์นี้' : 'คะแนนรวม';
  const counted = unit || 'จำนวน';
  return weekly ? `${counted}สัปดาห์นี้` : counted;
}

const valueOf = ({ value }: LeaderboardRow, { board }: Look): string =>
  board.key === 'online' ? duration(value) : written(value);

function tableRow(row: LeaderboardRow, look: Look): Markup {
  const { rank, self, level, detailsHidden } = row;
  const grouped = look.board.key === GROUPS;
  const value = valueOf(row, look);
  // Three cases: a group that hides its details shows no value, an all-time player row with a
  // level shows the level above the XP, and the rest show the value alone. Weekly rows take the
  // last case even if they have a level, as the week's gain is what they are ranked by.
  const shown =
    grouped && detailsHidden
      ? ''
      : !grouped && look.period === 'all' && level
        ? markup`<b>Lv. ${level}</b><small>${value} XP</small>`
        : value;
  // The first three ranks get a shared class and one of their own, so rank 2 has podium and
  // podium-2.
  return markup`<tr class="${rank <= 3 && `podium podium-${rank}`}${self && ' mine'}"><td>${written(rank)}</td>
    <td>${grouped ? groupName(row) : playerName(row, look.board.key)}</td><td>${shown}</td></tr>`;
}

/**
 * Only a named player with a profile id becomes a button. The button also records the board, since
 * one player can appear on several. An anonymous row shows the crossed eye and whatever name the
 * reply gives.
 */
const playerName = ({ name, anonymous, profileId, self }: LeaderboardRow, board: string): Markup => markup`
  ${anonymous && markup`<span role="img" aria-label="ปกปิดตัวตน">${privacyMark(true)}</span>`}
  ${
    profileId && !anonymous
      ? markup`<button type="button" class="player-name" data-profile="${profileId}" data-of="${board}">${name}</button>`
      : markup`<span class="player-name">${name}</span>`
  }${self && markup` <small class="badge">คุณ</small>`}`;

function groupName({ rank, name, banner, detailsHidden, memberCount, self }: LeaderboardRow): Markup {
  // The picture is preferred, then the banner's emblem, then a star, so each group has a crest.
  const picture = safePicture(banner?.image);
  const crest = markup`<span class="ranking-crest" style="--flag: ${flagColor(banner?.color)}" translate="no">${
    picture ? markup`<img src="${picture}" width="24" height="18" alt="" loading="lazy" />` : banner?.emblem || '★'
  }</span>`;
  // A group with hidden details has neither a button nor a member count.
  if (detailsHidden) return markup`${crest}<span class="group-name">${name}</span>`;
  // The button identifies the group by its rank, so it must be looked up in the same rows that
  // were drawn.
  return markup`${crest}<button type="button" class="group-name" data-group-rank="${rank}">${name}</button>
    <small class="muted">${self ? `${written(memberCount)} คน · กลุ่มคุณ` : `${written(memberCount)} คน`}</small>`;
}

function nobody({ board: { key }, period }: Look): Markup {
  const [what, then] =
    period === 'weekly'
      ? ['สัปดาห์นี้ยังไม่มีผลงาน', 'เริ่มทำกิจกรรมในหมวดนี้ แล้วกลับมาดูอันดับของคุณ']
      : [key === GROUPS ? 'ยังไม่มีกลุ่มในอันดับนี้' : 'ยังไม่มีผู้เล่นในอันดับนี้', 'ดูวิธีนับคะแนนเพื่อเริ่มสะสมผลงาน'];
  return markup`<tr><td colspan="3" class="ranking-empty">${boardIcon(key)}<b>${what}</b><small class="muted">${then}</small></td></tr>`;
}

/** The player's own row. The server's rank has priority, even if it says that there is none. */
function ownRow({ reply: { selfRanks = {}, ...reply }, board: { key }, period }: Look): LeaderboardRow | undefined {
  // selfRanks holds both periods in one object, with the weekly ones under keys made by
  // weeklyRankKey.
  const name = period === 'weekly' ? weeklyRankKey(key) : key;
  // A null here means that the player has no rank, and ends the search. Only a missing key leads
  // on to the listed rows, which can't show a player placed below them.
  if (Object.hasOwn(selfRanks, name)) return selfRanks[name] ?? undefined;
  return rowsOf(reply, key, period).find(({ self }) => self);
}

function ownRank(look: Look): Markup {
  const { board, period } = look;
  const grouped = board.key === GROUPS;
  const mine = ownRow(look);
  const rank = mine ? markup`<span>อันดับของคุณ: ${written(mine.rank)}</span>` : markup`<span>อันดับของคุณ: ยังไม่มีอันดับ</span>`;
  // Hidden details leave the rank in place and drop only the value. Without a row, the value's
  // place is taken by a hint on how to get a rank.
  return markup`<p class="ranking-own card" role="status">${boardIcon('exp')}
    <span class="muted">${grouped ? 'กลุ่มของคุณ' : 'ผู้รอดชีวิตของคุณ'}</span> <b>${rank}</b>
    ${mine ? !mine.detailsHidden && markup`<span>${ownValue(mine, look)}</span>` : markup`<span>${withoutRank(grouped, period)}</span>`}</p>`;
}

function ownValue(mine: LeaderboardRow, look: Look): string {
  const { key, unit } = look.board;
  // Here the value stands outside the table and has no column title, so the unit is written with
  // it, or XP if the category names none.
  const value = key === 'online' ? duration(mine.value) : `${written(mine.value)} ${unit || 'XP'}`;
  // A level is only added for the all-time period, as in the table: level 12 with 3,400 XP becomes
  // "Lv. 12" and the XP after a dot.
  return look.period === 'all' && mine.level ? `Lv. ${mine.level} · ${value}` : value;
}

function withoutRank(grouped: boolean, period: Period): string {
  // The weekly text comes first because it serves players and groups alike; only the all-time hint
  // differs between them.
  if (period === 'weekly') return 'ยังไม่มีผลงานในสัปดาห์นี้';
  return grouped ? 'เข้าร่วมกลุ่มเพื่อมีอันดับ' : 'เริ่มเล่นเพื่อมีอันดับในหมวดนี้';
}
