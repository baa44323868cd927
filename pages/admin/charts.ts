/*
 * Draws the monitor's samples as SVG line charts, one for each entry of SERIES. The function
 * charts gives the same rows to card, which gets the positions from chartOf and turns them into
 * markup, so the geometry works without a page. Rows have to come oldest first, because the first
 * and last give the time range and gaps are measured forwards.
 */
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import { translate } from '../../client/language/i18n.ts';
import { isMeasured, measure, timeOf } from './figures.ts';

export interface MonitorSample {
  at: number;
  online: number;
  ping?: number;
  cpu?: number;
  ram?: number;
  load1?: number;
}

interface Series {
  key: 'online' | 'cpu' | 'ram' | 'ping';
  title: string;
  unit: string;
  color: string;
}

const SERIES: readonly Series[] = [
  { key: 'online', title: 'ผู้เล่นออนไลน์', unit: 'คน', color: '#bddd8e' },
  { key: 'cpu', title: 'CPU', unit: '%', color: '#7fcec4' },
  { key: 'ram', title: 'RAM', unit: '%', color: '#c4adff' },
  { key: 'ping', title: 'ปิงเซิร์ฟเวอร์', unit: 'ms', color: '#e6ba7d' },
];

/** Longer gaps between two samples interrupt the line. */
const GAP_MS = 120_000;
const LEFT = 40;
const WIDTH = 550;
/**
 * The plot reaches from y = 149 up to 149 − 129 = 20. The lines of gridLine at 20, 63, 106 and 149
 * use the same edges with their own numbers, so both have to change together.
 */
const FLOOR = 149;
const HEIGHT = 129;
/** From this number of samples on, dots are small. */
const MANY = 80;

interface Dot {
  at: number;
  value: number;
  x: number;
  y: number;
}

export interface Chart {
  /** Value at the upper edge. */
  top: number;
  dots: readonly Dot[];
  /** Groups of dots that are connected by a line. */
  strokes: readonly (readonly Dot[])[];
  radius: number;
}

export function chartOf(rows: readonly MonitorSample[], key: Series['key']): Chart {
  // Starting at 1 keeps the division by top below valid when a series is all zero or has no
  // measurements.
  const top = rows.reduce((most, { [key]: value }) => (isMeasured(value) ? Math.max(most, value) : most), 1);
  const start = rows[0]?.at ?? 0;
  // At least 1 ms, so that a single sample lands at x = 40 instead of dividing 0 by 0.
  const span = Math.max(1, (rows.at(-1)?.at ?? 0) - start);
  const strokes: Dot[][] = [];
  let stroke: Dot[] | undefined;
  for (const { at, [key]: value } of rows) {
    if (!isMeasured(value)) {
      // Without a current stroke, the next measured value opens a new one, so no line crosses the
      // missing sample.
      stroke = undefined;
      continue;
    }
    const before = stroke?.at(-1);
    // Samples exactly 120,000 ms apart stay connected. The new stroke is pushed while still empty
    // and filled through the same reference.
    if (!before || at - before.at > GAP_MS) strokes.push((stroke = []));
    // SVG counts y downwards, so a value of half the top gives 149 − 64.5 = 84.5.
    stroke!.push({ at, value, x: LEFT + ((at - start) / span) * WIDTH, y: FLOOR - (value / top) * HEIGHT });
  }
  return { top, dots: strokes.flat(), strokes, radius: rows.length >= MANY ? 1 : 3 };
}

const place = (value: number): string => value.toFixed(1);

/**
 * Labels fall from the top value to zero: a top of 90 gives 90, 60, 30 and 0.
 */
function gridLine(top: number, i: number): Markup {
  const y = 20 + 43 * i;
  return markup`
    <line x1="40" x2="590" y1="${y}" y2="${y}" stroke="#344c40" />
    <text x="0" y="${y + 4}" fill="#a3b8ac" font-size="11">${measure((top * (3 - i)) / 3)}</text>`;
}

function card(rows: readonly MonitorSample[], { key, title, unit, color }: Series): Markup {
  const { top, dots, strokes, radius } = chartOf(rows, key);
  // Translate here, as the automatic translation would be slow for thousands of dots.
  const count = translate(unit);
  // Without dots this is NaN, and the maximum below is -Infinity; the caption checks dots.length
  // so that neither is shown.
  const mean = dots.reduce((sum, { value }) => sum + value, 0) / dots.length;
  const most = dots.reduce((highest, { value }) => Math.max(highest, value), -Infinity);
  const caption = dots.length ? `เฉลี่ย ${measure(mean)} ${unit} · สูงสุด ${measure(most)} ${unit}` : 'ยังไม่มีตัวอย่าง';
  return markup`
    <figure>
      <h3>${title}</h3>
      <figcaption class="muted">${caption}</figcaption>
      <svg translate="no" viewBox="0 0 600 180" role="img" aria-label="${translate(`${title} ตามเวลา`)}">
        ${[0, 1, 2, 3].map((i) => gridLine(top, i))}
        ${strokes.map(
          (stroke) =>
            markup`<polyline fill="none" stroke="${color}" stroke-width="2" points="${stroke
              .map(({ x, y }) => `${place(x)},${place(y)}`)
              .join(' ')}" />`,
        )}
        ${dots.map(
          ({ at, value, x, y }) =>
            markup`<circle cx="${place(x)}" cy="${place(y)}" r="${radius}" fill="${color}"><title>${timeOf(at)} · ${measure(value)} ${count}</title></circle>`,
        )}
      </svg>
      <small class="muted" translate="no">${rows.length ? `${timeOf(rows[0]!.at)} → ${timeOf(rows.at(-1)!.at)}` : '—'}</small>
    </figure>`;
}

export const charts = (rows: readonly MonitorSample[]): Markup => markup`${SERIES.map((series) => card(rows, series))}`;
