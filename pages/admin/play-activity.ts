/*
 * Adds up playing time by player and by day, and renders it as cards, table rows and a daily list.
 * summarise turns the day records into one Summary, which the rendering functions share, so their
 * figures cover the same range. Dates stay strings of year, month and day: these sort in order of
 * time, and Date.parse reads them as midnight UTC, which keeps the browser's time zone out of the
 * sums. The counts rely on there being at most one record per player and day.
 */
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import { BANGKOK_OFFSET_MS, DAY_MS } from '../../shared/economy/thai-day.ts';
import { asWritten } from '../../shared/kit/as-written.ts';
import { cards, emptyRow, hours, timeOf } from './figures.ts';

export interface ActivityDay {
  /** A date in Bangkok, as `2026-10-07`. */
  day: string;
  id: string;
  name: string;
  ms: number;
}

export interface PlayActivity {
  today: string;
  /** When counting started. */
  startedAt: number;
  days: readonly ActivityDay[];
}

export interface PlayerTime {
  id: string;
  name: string;
  total: number;
  today: number;
  /** Playing time by date, only for days with any. */
  days: ReadonlyMap<string, number>;
}

export interface Summary {
  players: readonly PlayerTime[];
  /** Dates of the range with any data, newest first. */
  observed: readonly string[];
  total: number;
  /** Number of visits on a day. */
  visits: number;
  /**
   * A number of players, unlike the field of the same name in PlayerTime, which is in
   * milliseconds.
   */
  today: number;
}

const dateOf = (ms: number): string => new Date(ms).toISOString().slice(0, 10);

/** Summarises the last days in Bangkok's time zone, including today. */
export function summarise({ today, startedAt, days }: PlayActivity, range: number): Summary {
  const end = Date.parse(today);
  // Today is one of the days, so a range of 7 ending on 2026-10-07 begins on 2026-10-01.
  const first = dateOf(end - (range - 1) * DAY_MS);
  const rows = days.filter(({ day }) => day >= first && day <= today);
  const players = new Map<string, ActivityDay[]>();
  for (const row of rows) players.set(row.id, [...(players.get(row.id) ?? []), row]);
  // Shifted before the time is cut off, because 18:00 UTC on the 4th is already the 5th in
  // Bangkok.
  const since = Date.parse(dateOf(startedAt + BANGKOK_OFFSET_MS));
  // Counting from the 5th to the 7th gives 2 + 1 = 3 days, even in a range of 7. The minimum of 1
  // keeps the average in playerRows from dividing by zero.
  const counted = Math.min(range, Math.max(1, (end - since) / DAY_MS + 1));
  return {
    players: [...players].map(([id, visits]) => playerTime(id, visits, today)).sort((a, b) => b.total - a.total),
    observed: Array.from({ length: counted }, (_, i) => dateOf(end - i * DAY_MS)),
    total: rows.reduce((sum, { ms }) => sum + ms, 0),
    visits: rows.length,
    today: rows.filter(({ day }) => day === today).length,
  };
}

/**
 * A name can differ between records, so today's is preferred, then that of the first record. There
 * is at least one, as a group is created together with its first record.
 */
function playerTime(id: string, visits: readonly ActivityDay[], today: string): PlayerTime {
  const now = visits.find(({ day }) => day === today);
  const total = visits.reduce((sum, { ms }) => sum + ms, 0);
  return {
    id,
    name: (now ?? visits[0]!).name,
    total,
    today: now?.ms ?? 0,
    days: new Map(visits.map(({ day, ms }) => [day, ms])),
  };
}

/**
 * Without visits, the average is 0 instead of 0 / 0.
 */
export const summaryCards = ({ players, total, visits, today }: Summary): Markup =>
  cards([
    ['ID ไม่ซ้ำวันนี้', `${today} คน`],
    ['ID ไม่ซ้ำในช่วง', `${players.length} คน`],
    ['เวลาเล่นรวม', `${hours(total)} ชม.`],
    ['เฉลี่ย / คน / วันที่เข้า', `${hours(visits && total / visits)} ชม.`],
  ]);

export const noteOf = ({ startedAt }: PlayActivity, { observed }: Summary): string =>
  `เริ่มเก็บ ${timeOf(startedAt)} · เวลาไทย · ออนไลน์รวม Auto/AFK · ความละเอียดประมาณ 5 วินาที · เฉลี่ยรายวันรวมวันที่ไม่เข้าใน ${observed.length} วันที่มีระบบเก็บข้อมูล`;

/**
 * An empty query matches everyone. The two averages differ in their divisor: 3 hours on 2 of 3
 * observed days give 1.50 per day played and 1.00 per observed day.
 */
export function playerRows({ players, observed }: Summary, query: string): Markup {
  const needle = query.trim().toLowerCase();
  const found = players.filter(({ id, name }) => `${name} ${id}`.toLowerCase().includes(needle));
  if (!found.length) return emptyRow(7, 'ไม่พบผู้เล่นในช่วงนี้');
  return markup`${found.map(
    ({ id, name, total, today, days }) => markup`
      <tr>
        <td translate="no">${name} · ${id}</td>
        <td>${hours(today)}</td>
        <td>${hours(total)}</td>
        <td>${days.size}</td>
        <td>${hours(total / days.size)}</td>
        <td>${hours(total / observed.length)}</td>
        <td><button type="button" class="button-quiet" data-player="${id}">ดูรายวัน</button></td>
      </tr>`,
  )}`;
}

/**
 * A day without a record is marked as not played, while a record of 0 ms just shows 0.00.
 */
export const dailyDetail = ({ name, days }: PlayerTime, { observed }: Summary): Markup => markup`
  <h3>รายวัน · ${asWritten(name)}</h3>
  <button type="button" class="button-quiet" data-close-detail>ปิดรายวัน</button>
  <ul>${observed.map((day) => {
    const ms = days.get(day);
    const time = `${day} · ${hours(ms ?? 0)} ชม.`;
    return markup`<li>${ms === undefined ? `${time} · ไม่เข้าเล่น` : time}</li>`;
  })}</ul>`;
