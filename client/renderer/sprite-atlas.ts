/*
 * Registers sprite sheets from a list and hands out single frames cut from them. `install` checks
 * the pages and indexes their frames by path; `load` answers from the cache or a running task, and
 * otherwise queues a cut. Cuts wait in one array per sheet, which a single reader empties: it
 * opens the sheet, slices whatever is waiting and closes it. A failure or timeout rejects the
 * frames that were taken or waiting, and a later `load` starts afresh.
 */
import type { Box, FrameRecord, SpriteSheetPage } from './art-formats.ts';
import { lanes, within } from './images/lanes.ts';
import { SharedImageCache } from './images/shared-image-cache.ts';
import { noteFrame } from './images/first-sheets.ts';
import { cutterBeside, type SheetCutter } from './images/sheet-cutter.ts';
import type { Picture } from './surface.ts';

export type Request = (url: string, cache: RequestCache, signal: AbortSignal) => Promise<Response>;

export interface SpriteAtlas {
  install(pages: readonly SpriteSheetPage[]): void;
  /** Returns nothing if no sheet contains the frame. */
  load(frame: FrameRecord | string): Promise<Picture> | undefined;
}

export interface SpriteAtlasOptions extends Partial<SheetCutter> {
  timeoutMs?: number;
  /** Number of sheets loaded at the same time. */
  limit?: number;
}

interface Entry {
  page: SpriteSheetPage;
  path: string;
  rect: Box;
  sha256: string;
}

interface Cut {
  entry: Entry;
  resolve(image: ImageBitmap): void;
  reject(error: unknown): void;
}

const SHEET_PATH = /^\/assets\/[A-Za-z0-9_/.-]+\.png$/;
const DIGEST = /^[0-9a-f]{64}$/;
const LARGEST_EDGE = 2048;

export const getImage: Request = (url, cache, signal) => fetch(url, { cache, signal });

const isEdge = (value: unknown): boolean =>
  Number.isInteger(value) && Number(value) >= 1 && Number(value) <= LARGEST_EDGE;

const addressOf = ({ path, sha256 }: SpriteSheetPage['sheet']): string => `${path}?sha256=${sha256}`;

/**
 * A page without a sheet already fails the path test, because `undefined` doesn't match, so the
 * later fields are not read from nothing.
 */
const isSheet = ({ sheet }: SpriteSheetPage): boolean =>
  SHEET_PATH.test(sheet?.path) && DIGEST.test(sheet.sha256) && isEdge(sheet.width) && isEdge(sheet.height);

function isFrame({ sheet }: SpriteSheetPage, path: string, frame: { rect: Box; sha256: string }): boolean {
  if (!path.startsWith('/assets/') || !DIGEST.test(frame?.sha256) || !Array.isArray(frame.rect)) return false;
  const [x, y, w, h] = frame.rect;
  // The rectangle must lie wholly on the sheet: [60, 0, 8, 8] on a sheet 64 wide would end at 68
  // and is refused, while x = 56 just fits.
  return (
    frame.rect.length === 4 &&
    frame.rect.every(Number.isInteger) &&
    x >= 0 &&
    y >= 0 &&
    w >= 1 &&
    h >= 1 &&
    x + w <= sheet.width &&
    y + h <= sheet.height
  );
}

const beside = cutterBeside();

/** Cuts frames out of sprite sheets. Each sheet is loaded once for all waiting frames and then dropped. */
export function createSpriteAtlas({
  expect = beside.expect,
  open = beside.open,
  slice = beside.slice,
  timeoutMs = 15_000,
  limit = 2,
}: SpriteAtlasOptions = {}): SpriteAtlas {
  const entries = new Map<string, Entry>();
  // Waiting cuts by the digest of their sheet. An array is only emptied in place and never
  // replaced, because `cut` and a running `read` must hold the same one.
  const cuts = new Map<string, Cut[]>();
  const reading = new Set<string>();
  const running = new Map<string, Promise<Picture>>();
  const cache = new SharedImageCache({ maxEntries: 2048, maxStrongEntries: 128 });
  const lane = lanes(limit);

  function install(pages: readonly SpriteSheetPage[]): void {
    if (pages.length) expect();
    for (const page of pages) {
      if (!isSheet(page)) throw new Error('Invalid sprite sheet');
      for (const [path, frame] of Object.entries(page.frames)) {
        if (!isFrame(page, path, frame)) throw new Error('Invalid sprite frame');
        // Frames are registered as they are checked, so an error further on leaves these in place.
        // A path that is installed again takes the newer entry.
        entries.set(path, { page, path, rect: frame.rect, sha256: frame.sha256 });
      }
    }
  }

  function load(frame: FrameRecord | string): Promise<Picture> | undefined {
    const { path, sha256 }: FrameRecord = typeof frame === 'string' ? { path: frame } : frame;
    const entry = entries.get(path);
    // A caller that names a digest gets only that very picture; without one, whatever is installed
    // under the path will do.
    if (!entry || (sha256 && sha256 !== entry.sha256)) return undefined;
    const key = `${entry.page.sheet.sha256}:${path}:${entry.sha256}`;
    const known = cache.get(key);
    if (known) return Promise.resolve(known);
    let task = running.get(key);
    if (!task) {
      task = cut(entry)
        .then((image) => cache.set(key, image))
        .finally(() => running.delete(key));
      running.set(key, task);
    }
    return task;
  }

  function cut(entry: Entry): Promise<ImageBitmap> {
    const { sheet } = entry.page;
    noteFrame(addressOf(sheet), entry.rect);
    return new Promise((resolve, reject) => {
      const waiting = cuts.get(sheet.sha256) ?? [];
      cuts.set(sheet.sha256, waiting);
      waiting.push({ entry, resolve, reject });
      // The cut must be queued before this call, as `read` looks at the array at once and would
      // leave if it were empty.
      void read(entry.page, waiting);
    });
  }

  async function read(page: SpriteSheetPage, waiting: Cut[]): Promise<void> {
    const { sha256 } = page.sheet;
    if (reading.has(sha256)) return;
    reading.add(sha256);
    try {
      // Frames that arrive after the last round of slicing get another pass. Nothing is awaited
      // between the final check and the release below, so no cut is left without a reader.
      while (waiting.length) await lane(() => readOnce(page, waiting));
    } finally {
      reading.delete(sha256);
    }
  }

  async function readOnce({ sheet }: SpriteSheetPage, waiting: Cut[]): Promise<void> {
    const abort = new AbortController();
    const { signal } = abort;
    const taken: Cut[] = [];
    const pass = async (): Promise<void> => {
      const bitmap = await open(
        addressOf(sheet),
        waiting.map(({ entry }) => entry.rect),
        signal,
      );
      try {
        // The rectangles were checked against the listed size, so they can't be relied on for a
        // sheet of another size.
        if (bitmap.width !== sheet.width || bitmap.height !== sheet.height) throw new Error('ขนาดแผ่นภาพไม่ตรงรายการ');
        /** Cut all frames at once, since waiting for each one takes a turn of the event loop. */
        while (waiting.length && !signal.aborted) {
          // Emptying the array lets frames that arrive during slicing form the next round, while
          // `taken` keeps these within reach of the error handler.
          const cuts = waiting.splice(0);
          taken.push(...cuts);
          await Promise.all(
            cuts.map(async ({ entry, resolve }) => {
              const image = await slice(bitmap, ...entry.rect);
              // After an abort the promise of this frame is already rejected, so nobody would take
              // over the bitmap.
              if (signal.aborted) image.close();
              else resolve(image);
            }),
          );
        }
      } finally {
        bitmap.close();
      }
    };
    try {
      await within(timeoutMs, 'โหลดแผ่นภาพหมดเวลา', pass());
    } catch (error) {
      abort.abort();
      // Emptying `waiting` also ends the loop in `read`, which would otherwise open a failing
      // sheet again and again. Rejecting a cut that was already resolved has no effect.
      for (const { reject } of [...taken, ...waiting.splice(0)]) reject(error);
    }
  }

  return { install, load };
}

/** Load all sheets of a map in parallel, as it needs all of them. */
const SHEETS_OF_A_MAP = 8;

/** The page's atlas: scene packages register sheets, and the sprite loader takes frames from it. */
export const spriteAtlas = createSpriteAtlas({ limit: SHEETS_OF_A_MAP });
