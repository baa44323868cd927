/*
 * Loads the server's report and turns it into current figures, a history table, charts and player
 * activity, but only while the section can be seen. A refresh measures the ping, fetches the
 * report, keeps it in a module variable and draws everything from it. The range and search
 * controls redraw from that stored report without asking the server again. A second, faster timer
 * drives the observation part, which shares the visibility test and the request function.
 */
import { messageOf } from '../../client/core/api.ts';
import { press } from '../../client/kit/pressing/press.ts';
import { type Markup, markup, NOTHING } from '../../client/kit/drawing/markup.ts';
import { redraw } from '../../client/kit/drawing/redraw.ts';
import { ready } from '../../client/language/i18n.ts';
import { measureAdminStatusPing } from './admin-status-ping.ts';
import { charts, type MonitorSample } from './charts.ts';
import { cards, emptyRow, measure, timeOf } from './figures.ts';
import { mountObservation } from './observation.ts';
import { onClick, part, say } from './page.ts';
import { dailyDetail, noteOf, type PlayActivity, playerRows, summarise, summaryCards } from './play-activity.ts';

/** Statistics of server and players, loaded only while they are visible. */

interface StatisticsReport {
  time: number;
  samples: MonitorSample[];
  activity?: PlayActivity;
}

const HOUR = 3_600_000;
const PATIENCE_MS = 12_000;
const OLD_MS = 90_000;
const STATISTICS_EVERY = 60_000;
const OBSERVATION_EVERY = 5_000;

const section = part('statistics');
/**
 * An element inside a container with display none has no client rectangles, so both a closed
 * section and a hidden tab count as not observing.
 */
const isObserving = (): boolean => !document.hidden && section.getClientRects().length > 0;
const chosen = (id: string): number => Number(part<HTMLSelectElement>(id).value);

/**
 * The last report that arrived while visible; a failed refresh leaves it in place.
 */
let report: StatisticsReport | undefined;
let asking = false;
/** The player whose days are listed. */
let detailed: string | undefined;

/**
 * The body is parsed before the status is checked, so that the server's own error text can be
 * shown. A reply that isn't JSON therefore rejects with the parser's error, whatever its status.
 */
async function request<T>(path: string): Promise<T> {
  const reply = await fetch(path, { cache: 'no-store', signal: AbortSignal.timeout(PATIENCE_MS) });
  const body = await reply.json();
  if (reply.ok) return body;
  if (reply.status === 401 || reply.status === 403) throw new Error('กรุณาเข้าสู่บัญชีผู้ดูแล');
  throw new Error(body?.error || 'อ่านสถิติไม่ได้');
}

const observe = mountObservation(isObserving, request);

async function refresh(): Promise<void> {
  // A call during a running refresh is dropped, not queued.
  if (asking || !isObserving()) return;
  asking = true;
  try {
    void observe();
    // Measured first, as the large request would slow it down.
    const ping = await measureAdminStatusPing();
    const start = performance.now();
    const read = await request<StatisticsReport>('/api/admin/statistics');
    // Covers the whole download and the parsing, as request waits for the body.
    const took = performance.now() - start;
    // The section may have been closed during the waits; the new report is then dropped.
    if (!isObserving()) return;
    report = read;
    drawHistory();
    drawCurrent(read, ping, took);
  } catch (error) {
    if (isObserving()) say('statistics-status', `อัปเดตไม่สำเร็จ · ${messageOf(error)}`);
  } finally {
    asking = false;
  }
}

function drawCurrent({ time, samples }: StatisticsReport, ping: number | undefined, took: number): void {
  const now = samples.at(-1);
  const figures = cards([
    ['ออนไลน์ / นาที', now ? `${now.online} คน` : '—'],
    ['ปิงหน้าเว็บ', `${measure(ping)} ms`],
    ['ปิงเซิร์ฟเวอร์', `${measure(now?.ping)} ms`],
    ['CPU', `${measure(now?.cpu)}%`],
    ['RAM', `${measure(now?.ram)}%`],
    ['Load 1m', measure(now?.load1)],
  ]);
  redraw(part('statistics-current'), figures);
  // Both times come from the report, so the browser's clock doesn't matter. A sample 100 seconds
  // older than the report is above the 90 allowed and is labelled as old.
  const age = now && time - now.at > OLD_MS ? 'ข้อมูลเก่า' : 'ข้อมูลล่าสุด';
  say('statistics-status', now ? `${age} · ${timeOf(now.at)} · โหลดสถิติ ${measure(took)} ms` : 'รอเก็บตัวอย่างแรก');
}

function drawHistory(): void {
  if (!report) return;
  // Counted back from the report's time: a choice of 24 gives 86,400,000 ms.
  const since = report.time - chosen('statistics-range') * HOUR;
  const rows = report.samples.filter(({ at }) => at >= since);
  // Samples run from oldest to newest; the table reverses a copy, while the charts get the
  // original order. The 6 matches the columns of historyRow.
  const table = rows.length ? markup`${rows.toReversed().map(historyRow)}` : emptyRow(6, 'ยังไม่มีข้อมูลในช่วงนี้');
  redraw(part('statistics-history'), table);
  redraw(part('monitor-charts'), charts(rows));
  drawActivity();
}

const historyRow = ({ at, online, ping, cpu, ram, load1 }: MonitorSample): Markup => markup`
  <tr><td>${timeOf(at)}</td><td>${online}</td>${[ping, cpu, ram, load1].map((value) => markup`<td>${measure(value)}</td>`)}</tr>`;

function drawActivity(): void {
  if (!report?.activity) return;
  const range = chosen('activity-range');
  const summary = summarise(report.activity, range);
  // The choice survives a change of range. If the player is missing from the new summary, the
  // detail is emptied until a range includes them again.
  const player = summary.players.find(({ id }) => id === detailed);
  redraw(part('activity-summary'), summaryCards(summary));
  say('activity-note', noteOf(report.activity, summary));
  say('activity-count', `${summary.players.length} คน · ${range} วัน · กดเพื่อเปิด / พับ`);
  redraw(part('activity-players'), playerRows(summary, part<HTMLInputElement>('activity-search').value));
  redraw(part('activity-detail'), player ? dailyDetail(player, summary) : NOTHING);
}

function detail(id: string | undefined): void {
  detailed = id;
  drawActivity();
}

part('statistics-range').addEventListener('change', drawHistory);
part('activity-range').addEventListener('change', drawActivity);
part('activity-search').addEventListener('input', drawActivity);
press(section, '[data-player]', ({ dataset }) => detail(dataset.player));
press(section, '[data-close-detail]', () => detail(undefined));
onClick('statistics-refresh', () => Promise.all([refresh(), observe()]));
// Firing on hiding is harmless, as refresh tests the visibility itself.
for (const event of ['admin-statistics-visibility', 'admin-data-refreshed', 'visibilitychange'])
  document.addEventListener(event, () => void refresh());
setInterval(() => void refresh(), STATISTICS_EVERY);
setInterval(() => void observe(), OBSERVATION_EVERY);
void ready.then(refresh);
