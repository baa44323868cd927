/*
 * Turns the progress of loading into snapshots and draws them on the loading screens. `begin`
 * opens a run and `finish` or `fail` closes it; outside a run, the sizes of measured files are
 * still noted, but nothing is counted or drawn. Within a run, `queue` and `complete` count jobs
 * while `resource` adds the browser's figures, and all of them draw through `update`, which merges
 * bursts. `watchDownloads` connects the browser's measurements to the tracker.
 */
import { grouped } from '../../shared/kit/numbers.ts';
import { write } from '../kit/drawing/write.ts';

export interface LoadingSnapshot {
  total: number;
  completed: number;
  percent: number;
  bytes: number;
  network: number;
  cached: number;
  speed: number;
  done: boolean;
  message: string;
  detail: string;
  error: string | undefined;
}

export interface LoadingOptions {
  now?: () => number;
  render?: (snapshot: LoadingSnapshot) => void;
  minRenderInterval?: number;
  schedule?: (run: () => void, ms: number) => unknown;
  cancel?: (timer: unknown) => void;
}

/** The browser's measurements of a loaded file. */
export type ResourceRecord = Pick<
  PerformanceResourceTiming,
  'name' | 'startTime' | 'transferSize' | 'encodedBodySize' | 'decodedBodySize'
>;

const ERROR_LENGTH = 400;

/** Tracks the loading of the game's art: files, sizes and the text for the player. */
export class LoadingProgress {
  readonly now: () => number;
  readonly render: (snapshot: LoadingSnapshot) => void;
  readonly minRenderInterval: number;
  readonly schedule: (run: () => void, ms: number) => unknown;
  readonly cancel: (timer: unknown) => void;
  /**
   * Set by `watchDownloads`; it fetches measurements that the observer hasn't delivered yet.
   */
  flush: (() => void) | undefined;

  active = false;
  started = 0;
  /**
   * Each job's key, with whether it is complete.
   */
  readonly jobs = new Map<string, boolean>();
  /** Sizes of all files seen so far, so that cached ones count at once. */
  readonly known = new Map<string, number>();
  /**
   * Addresses whose size this run has already added, so that `resource` doesn't add it again.
   */
  readonly counted = new Set<string>();
  bytes = 0;
  network = 0;
  cached = 0;
  done = false;
  message = '';
  detail = '';
  error: string | undefined;
  pendingRender: unknown;
  lastRender = -Infinity;

  constructor({
    now = () => performance.now(),
    render = () => {},
    minRenderInterval = 100,
    schedule = (run, ms) => setTimeout(run, ms),
    cancel = (timer) => clearTimeout(timer as ReturnType<typeof setTimeout>),
  }: LoadingOptions = {}) {
    this.now = now;
    this.render = render;
    this.minRenderInterval = minRenderInterval;
    this.schedule = schedule;
    this.cancel = cancel;
  }

  /**
   * Resets the figures of the last run but keeps `known`, as files loaded earlier may come from
   * the cache now. `started` is compared with the browser's start times, so `now` must use the
   * same clock as they do.
   */
  begin(): void {
    this.active = true;
    this.started = this.now();
    this.jobs.clear();
    this.counted.clear();
    this.bytes = this.network = this.cached = 0;
    this.done = false;
    this.error = undefined;
    this.message = 'กำลังเตรียมไฟล์เกม…';
    this.detail = '';
    this.update(true);
  }

  stage(message: string, detail = ''): void {
    if (!this.active) return;
    this.message = message;
    this.detail = detail;
    this.update(true);
  }

  queue(key: string): void {
    if (!this.active || this.jobs.has(key)) return;
    this.jobs.set(key, false);
    // Keys may be relative, while the browser reports full addresses, by which `known` is keyed.
    const url = addressOf(key);
    const size = this.known.get(url);
    if (size !== undefined) {
      this.bytes += size;
      this.counted.add(url);
      this.cached += 1;
    }
    this.update();
  }

  complete(key: string): void {
    // Ignoring keys that were never queued keeps `completed` from exceeding `total`.
    if (!this.active || !this.jobs.has(key)) return;
    this.jobs.set(key, true);
    this.update();
  }

  resource({ name, startTime, transferSize, encodedBodySize = 0, decodedBodySize }: ResourceRecord): void {
    if (!new URL(name, BASE).pathname.startsWith('/assets/')) return;
    // Noted even outside a run, so that a file fetched before `begin` counts as soon as it is
    // queued.
    this.known.set(name, encodedBodySize);
    // The observer can deliver records late, so those of files requested before this run are left
    // out.
    if (!this.active || startTime < this.started) return;
    if (!this.counted.has(name)) {
      this.counted.add(name);
      this.bytes += encodedBodySize;
    }
    this.network += transferSize;
    // Nothing transferred but a body present means that the cache served it. The second condition
    // matters because browsers also report zeros for files whose sizes they withhold.
    if (transferSize === 0 && decodedBodySize > 0) this.cached += 1;
    this.update();
  }

  snapshot(): LoadingSnapshot {
    const total = this.jobs.size;
    const completed = [...this.jobs.values()].filter(Boolean).length;
    // The lower limit avoids a division by zero and absurd speeds right after the start.
    const seconds = Math.max(0.25, (this.now() - this.started) / 1000);
    const { bytes, network, cached, done, message, detail, error } = this;
    // 2 of 3 jobs give 66. Only `finish` brings 100, as more jobs may still be queued after all
    // known ones are complete. Without jobs it is 0.
    const percent = done ? 100 : total ? Math.min(99, Math.floor((completed / total) * 100)) : 0;
    return {
      total,
      completed,
      percent,
      bytes,
      network,
      cached,
      speed: network / seconds,
      done,
      message,
      detail,
      error,
    };
  }

  /** Draws at most once per interval, unless forced. */
  update(force = false): void {
    if (!this.active) return;
    // With the last draw at 1000, an interval of 100 and the time at 1030, 70 ms remain.
    const wait = this.lastRender + this.minRenderInterval - this.now();
    if (force || wait <= 0) {
      // This draw shows the newest state already, so the planned one is dropped.
      if (this.pendingRender !== undefined) this.cancel(this.pendingRender);
      this.pendingRender = undefined;
      this.lastRender = this.now();
      this.render(this.snapshot());
    } else if (this.pendingRender === undefined) {
      // One planned draw is enough for a burst, since the snapshot is taken when it runs. It is
      // forced, as a timer that fires slightly early would otherwise plan yet another.
      this.pendingRender = this.schedule(() => {
        this.pendingRender = undefined;
        this.update(true);
      }, wait);
    }
  }

  finish(): void {
    if (!this.active) return;
    // Must come while the run is still active, or `resource` would leave the last measurements out
    // of the totals.
    this.flush?.();
    this.done = true;
    this.message = 'พร้อมแล้ว';
    this.detail = '';
    this.update(true);
    // Comes after the draw, because `update` does nothing once the run is closed.
    this.active = false;
  }

  /**
   * Closes the run with an error. A later `finish` is then ignored, so it can't cover the message.
   */
  fail(error?: unknown, message = 'โหลดไม่สำเร็จ'): void {
    if (!this.active) return;
    // An error's own message comes first, then the value as text, then a fixed text for an unknown
    // cause.
    const text = (error instanceof Error && error.message) || (error ? String(error) : '') || 'ไม่ทราบสาเหตุ';
    this.error = text.slice(0, ERROR_LENGTH);
    this.message = message;
    this.detail = this.error;
    this.done = false;
    this.update(true);
    this.active = false;
  }
}

/**
 * Outside a page there is no address to resolve against, so a fixed one stands in.
 */
const BASE = typeof document === 'undefined' ? 'http://localhost/' : document.baseURI;
const addressOf = (key: string): string => new URL(key, BASE).href;

const MEGABYTE = 1_048_576;

/**
 * 1536 bytes become `1.5 KB`, and 1,572,864 become `1.50 MB`.
 */
const sizeText = (size: number): string =>
  size >= MEGABYTE ? `${(size / MEGABYTE).toFixed(2)} MB` : `${(size / 1024).toFixed(1)} KB`;

/** Fills the loading screen and every map that is being travelled to. */
export function drawLoading(state: LoadingSnapshot): void {
  if (typeof document === 'undefined') return;
  const texts = { percent: `${state.percent}%`, stage: state.message, detail: state.detail };
  // These stand out of sight, so they are written once, with the final figures.
  const figures = {
    files: [`ภาพพร้อม ${grouped(state.completed)} / ${grouped(state.total)} ไฟล์`],
    bytes: state.done
      ? [`ขนาดแพ็กเกจ ${sizeText(state.bytes)}`]
      : [`ขนาดแพ็กเกจที่พบ ${sizeText(state.bytes)}`, ' · กำลังอ่านรายการ'],
    speed: [`ดาวน์โหลดเฉลี่ย ${sizeText(state.speed)}/s`, state.cached ? ' · มีไฟล์จากแคช' : ''],
  };
  // A failure ends the run too, so the figures are written then as well.
  const isOver = state.done || state.error !== undefined;
  for (const screen of document.querySelectorAll<HTMLElement>('#loading, [data-map-loading]')) {
    const place = (part: string): Element | null => screen.querySelector(`.loading-${part}`);
    for (const [part, text] of Object.entries(texts)) {
      const element = place(part);
      if (element) write(element, text);
    }
    if (isOver) for (const [part, pieces] of Object.entries(figures)) place(part)?.replaceChildren(...pieces);
    const track = screen.querySelector<HTMLElement>('.loading-track');
    track?.setAttribute('aria-valuenow', String(state.percent));
    const bar = track?.firstElementChild as HTMLElement | null | undefined;
    if (bar) bar.style.width = `${state.percent}%`;
    if (state.error !== undefined) screen.dataset.error = '';
  }
}

/** The page's one tracker of loads. */
export const loadingProgress = new LoadingProgress({ render: drawLoading });

const SPEED_MS = 500;

/** Passes the browser's measurements of downloads to the tracker, including earlier ones. */
export function watchDownloads(progress: LoadingProgress): void {
  if (typeof PerformanceObserver === 'undefined') return;
  const take = (records: PerformanceEntryList): void => {
    for (const record of records) progress.resource(record as PerformanceResourceTiming);
  };
  const observer = new PerformanceObserver((list) => take(list.getEntries()));
  // `buffered` also delivers files that were loaded before the observer existed.
  observer.observe({ type: 'resource', buffered: true });
  progress.flush = () => take(observer.takeRecords());
  // The average speed falls while nothing arrives, so it is redrawn without any event. Outside a
  // run this does nothing.
  setInterval(() => progress.update(), SPEED_MS);
}
