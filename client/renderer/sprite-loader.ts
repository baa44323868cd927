/*
 * Loads single pictures, sharing one task and one cache entry among all callers that ask for the
 * same address. `load` looks in the cache, then among the running tasks, and only then calls
 * `start`, which tries the atlas first and falls back to the picture's own file in a limited lane.
 * A file with a digest is fetched and decoded to a bitmap; plain addresses and files that can't be
 * decoded go to an image element. Failures are not cached, so a later call tries again.
 */
import { loadingProgress } from '../start/loading-progress.ts';
import type { FrameRecord } from './art-formats.ts';
import { lanes, within } from './images/lanes.ts';
import { SharedImageCache } from './images/shared-image-cache.ts';
import { getImage, spriteAtlas } from './sprite-atlas.ts';
import type { Request, SpriteAtlas } from './sprite-atlas.ts';
import type { Picture } from './surface.ts';

export type LoadSprite = (frame: FrameRecord | string) => Promise<Picture>;

export interface SpriteLoaderOptions {
  /** Number of simultaneous loads. */
  limit?: number;
  /** Time limit for each step: request, reading, decoding. */
  timeoutMs?: number;
  fetchImage?: Request;
  decodeBitmap?: (body: Blob) => Promise<ImageBitmap>;
  makeImage?: () => HTMLImageElement;
  bitmapAvailable?: boolean;
  /** Awaited by each load before it begins. */
  beforeLoad?: () => Promise<unknown>;
  atlas?: Pick<SpriteAtlas, 'load'>;
  cache?: SharedImageCache;
}

const DIGEST = /^[0-9a-f]{64}$/i;
/**
 * Counted separately for the request and the image element, so an undecodable file can take six
 * attempts in all.
 */
const ATTEMPTS = 3;
const PAUSE_MS = 250;

const pause = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms));

/** The address and cache key of a picture, including its digest if there is one. */
export function assetUrl(frame: FrameRecord | string): string {
  if (typeof frame === 'string') return frame;
  return DIGEST.test(frame.sha256 ?? '') ? `${frame.path}?sha256=${frame.sha256}` : frame.path;
}

/** A final refusal, after which there is no point in trying again. */
class Refused extends Error {}

export function createSpriteLoader({
  limit = 6,
  timeoutMs = 60_000,
  fetchImage = getImage,
  decodeBitmap = (body) => createImageBitmap(body),
  makeImage = () => new Image(),
  bitmapAvailable = typeof createImageBitmap !== 'undefined',
  beforeLoad,
  atlas = spriteAtlas,
  cache = new SharedImageCache(),
}: SpriteLoaderOptions = {}): LoadSprite {
  const running = new Map<string, Promise<Picture>>();
  const lane = lanes(limit);
  const step = <T>(key: string, task: Promise<T>, late?: (value: T) => void): Promise<T> =>
    within(timeoutMs, `โหลดภาพหมดเวลา: ${key}`, task, late);

  function load(frame: FrameRecord | string): Promise<Picture> {
    const key = assetUrl(frame);
    loadingProgress.queue(key);
    const known = cache.get(key);
    const task = known ? Promise.resolve(known) : (running.get(key) ?? start(key, frame));
    // The empty second handler keeps this side branch from becoming an unhandled rejection; the
    // caller still gets the failure from `task`.
    task.then(
      () => loadingProgress.complete(key),
      () => {},
    );
    return task;
  }

  function start(key: string, frame: FrameRecord | string): Promise<Picture> {
    // With `beforeLoad` the atlas must not be asked yet; `fetchAlone` does so after the wait.
    // Otherwise a frame from a sheet takes no place in the lane unless the sheet fails.
    const sheet = beforeLoad ? undefined : fromSheet(frame);
    const alone = (): Promise<Picture> => lane(() => fetchAlone(key, frame));
    const task = (sheet ? sheet.catch(alone) : alone())
      .then((image) => cache.set(key, image))
      .finally(() => running.delete(key));
    running.set(key, task);
    return task;
  }

  const fromSheet = (frame: FrameRecord | string): Promise<Picture> | undefined =>
    bitmapAvailable && !(typeof frame === 'object' && frame.skipAtlas) ? atlas.load(frame) : undefined;

  async function fetchAlone(key: string, frame: FrameRecord | string): Promise<Picture> {
    if (beforeLoad) {
      await beforeLoad();
      const sheet = fromSheet(frame);
      // A failed or slow sheet is no error here, as the picture's own file is tried next.
      const cut = sheet && (await step(key, sheet).catch(() => undefined));
      if (cut) return cut;
    }
    const bitmap = key.includes('?sha256=') && bitmapAvailable ? await fetchBitmap(key) : undefined;
    return bitmap ?? fetchElement(key, typeof frame === 'string' ? frame : frame.path);
  }

  /** Resolves to nothing if the file was loaded but can't be decoded. */
  async function fetchBitmap(key: string): Promise<ImageBitmap | undefined> {
    let undecodable = false;
    let cause: unknown;
    for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
      // Waits 250 ms before the second attempt and 500 ms before the third.
      if (attempt) await pause(PAUSE_MS * attempt);
      try {
        // The digest is part of the address, so a stored copy will do at first. A retry bypasses
        // it, in case that copy is what can't be decoded.
        const body = await fetchBody(key, attempt ? 'reload' : 'force-cache');
        // Set once a body has arrived. It stays set if later requests fail, so the image element
        // still gets its turn.
        undecodable = true;
        // The `await` is needed: without it a decoding error would leave the function instead of
        // reaching the `catch`.
        return await step(key, decodeBitmap(body), (late) => late.close());
      } catch (error) {
        // Leaves the loop and fails the whole load, without trying an image element.
        if (error instanceof Refused) throw error;
        cause = error;
      }
    }
    if (undecodable) return undefined;
    throw new Error(`โหลดภาพไม่สำเร็จ: ${key}`, { cause });
  }

  async function fetchBody(key: string, mode: RequestCache): Promise<Blob> {
    const abort = new AbortController();
    try {
      const response = await step(key, fetchImage(key, mode, abort.signal));
      const { ok, status } = response;
      if (ok) return await step(key, response.blob());
      const message = `โหลดภาพไม่สำเร็จ: ${status}`;
      // A 404 is final, whereas 429 and 503 may pass and are tried again.
      throw status >= 400 && status < 500 && status !== 429 ? new Refused(message) : new Error(message);
    } catch (error) {
      // A step that times out doesn't stop the request by itself, so it is cancelled here.
      abort.abort();
      throw error;
    }
  }

  async function fetchElement(key: string, path: string): Promise<HTMLImageElement> {
    let cause: unknown;
    for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
      if (attempt) await pause(PAUSE_MS * attempt);
      const image = makeImage();
      try {
        // The extra parameter makes a new address, so that the failed result isn't used again:
        // `/assets/b.png` becomes `/assets/b.png?retry=1`. The cache key stays without it.
        image.src = attempt ? `${key}${key.includes('?') ? '&' : '?'}retry=${attempt}` : key;
        await step(key, image.decode());
        return image;
      } catch (error) {
        cause = error;
        // Detaches the abandoned element from its source before the next one is made.
        image.removeAttribute('src');
      }
    }
    throw new Error(`โหลดภาพไม่สำเร็จ: ${path}`, { cause });
  }

  return load;
}

/** Pictures decoded by any sprite loader, since the next map often shares them. */
export const spriteCache = new SharedImageCache({ maxEntries: 2048, maxStrongEntries: 128 });

/** The loader for pictures that are needed at once. */
export const loadSprite: LoadSprite = createSpriteLoader({ cache: spriteCache });
