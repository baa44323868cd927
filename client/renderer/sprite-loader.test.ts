import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { SpriteSheetPage } from './art-formats.ts';
import { createSpriteAtlas } from './sprite-atlas.ts';
import type { SpriteAtlas } from './sprite-atlas.ts';
import { createSpriteLoader } from './sprite-loader.ts';

const DIGEST = 'a'.repeat(64);
const frame = (name: string, sha256 = DIGEST) => ({ path: `/assets/${name}.png`, sha256 });
const bitmap = (width = 8, height = 8) => ({ width, height, close: vi.fn() }) as unknown as ImageBitmap;
const answer = (status = 200): Response =>
  ({ ok: status < 300, status, blob: async () => new Blob() }) as unknown as Response;
/**
 * Knows no frame, so the loader goes straight to the picture's own file.
 */
const noAtlas: Pick<SpriteAtlas, 'load'> = { load: () => undefined };

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * `options` are spread last and so override the defaults. `urls` puts the cache mode before each
 * address, so that one comparison covers both.
 */
function loaderFor(fetchImage: (url: string, cache: RequestCache) => Promise<Response>, options = {}) {
  const asked = vi.fn(fetchImage);
  const load = createSpriteLoader({
    fetchImage: asked,
    decodeBitmap: async () => bitmap(),
    bitmapAvailable: true,
    atlas: noAtlas,
    ...options,
  });
  return { load, asked, urls: () => asked.mock.calls.map(([url, cache]) => `${cache} ${url}`) };
}

/**
 * Turns a rejection into its message. The handler is attached before the timers run, so a failure
 * on the way is not reported as unhandled.
 */
const settled = async <T>(task: Promise<T>): Promise<T | string> => {
  const result = task.catch((error: Error) => error.message);
  await vi.runAllTimersAsync();
  return result;
};

test('one image is fetched once, however many ask for it', async () => {
  const { load, asked } = loaderFor(async () => answer());
  // The second call comes while the first is running and shares its task; the one after that is
  // answered by the cache.
  const [first, second] = [load(frame('a')), load(frame('a'))];
  expect(await first).toBe(await second);
  expect(await load(frame('a'))).toBe(await first);
  expect(asked).toHaveBeenCalledTimes(1);
});

test('six load at once, the next when one of them ends', async () => {
  const open: ((response: Response) => void)[] = [];
  const { load, asked } = loaderFor(() => new Promise((resolve) => open.push(resolve)));
  const tasks = 'abcdefg'.split('').map((name) => load(frame(name)));
  // Advancing the clock by a millisecond also lets pending promise callbacks run, so every load
  // that may begin has made its request.
  await vi.advanceTimersByTimeAsync(1);
  expect(asked).toHaveBeenCalledTimes(6);
  open[0]!(answer());
  await tasks[0];
  await vi.advanceTimersByTimeAsync(1);
  expect(asked).toHaveBeenCalledTimes(7);
});

test('a refusal is final, an overload is tried three times past every stored copy', async () => {
  const missing = loaderFor(async () => answer(404));
  expect(await settled(missing.load(frame('a')))).toBe('โหลดภาพไม่สำเร็จ: 404');
  expect(missing.asked).toHaveBeenCalledTimes(1);

  const busy = loaderFor(async () => answer(503));
  const url = `/assets/a.png?sha256=${DIGEST}`;
  expect(await settled(busy.load(frame('a')))).toBe(`โหลดภาพไม่สำเร็จ: ${url}`);
  // Only the first attempt accepts a stored copy; both retries ask for a fresh one.
  expect(busy.urls()).toEqual([`force-cache ${url}`, `reload ${url}`, `reload ${url}`]);
  // A failure isn't remembered, so the same loader makes another three attempts, six in all.
  await settled(busy.load(frame('a')));
  expect(busy.asked).toHaveBeenCalledTimes(6);
});

test('what cannot be decoded, or has no digest, is left to an image element', async () => {
  const sources: string[] = [];
  const makeImage = () =>
    ({
      set src(source: string) {
        sources.push(source);
      },
      decode: async () => {
        // Fails for sources 1 and 2 and passes at 3, then the same for 4 to 6, so each picture
        // succeeds at its last attempt.
        if (sources.length % 3) throw new Error('broken');
      },
      removeAttribute() {},
    }) as unknown as HTMLImageElement;
  const decodeBitmap = async () => Promise.reject(new Error('broken'));
  const { load, asked } = loaderFor(async () => answer(), { makeImage, decodeBitmap });
  const url = `/assets/a.png?sha256=${DIGEST}`;
  expect(await settled(load(frame('a')))).not.toBeTypeOf('string');
  expect(asked).toHaveBeenCalledTimes(3);
  // A digest of 63 characters doesn't count as one. The address stays plain and no request is
  // made, which keeps the count at three.
  await settled(load(frame('b', 'a'.repeat(63))));
  expect(asked).toHaveBeenCalledTimes(3);
  const [plain] = [`/assets/b.png`];
  expect(sources).toEqual([url, `${url}&retry=1`, `${url}&retry=2`, plain, `${plain}?retry=1`, `${plain}?retry=2`]);
});

test('a step that takes too long fails, and what it brings late is closed', async () => {
  const late = bitmap();
  const decodeBitmap = () => new Promise<ImageBitmap>((resolve) => setTimeout(() => resolve(late), 300));
  const makeImage = () => ({ decode: () => Promise.reject(new Error()), removeAttribute() {} }) as never;
  const { load } = loaderFor(async () => answer(), { timeoutMs: 100, decodeBitmap, makeImage });
  expect(await settled(load(frame('a')))).toBe('โหลดภาพไม่สำเร็จ: /assets/a.png');
  // Each of the three decodings takes 300 ms against a limit of 100, so each bitmap arrives after
  // its step has failed and must be closed.
  expect(late.close).toHaveBeenCalledTimes(3);
});

const page = (frames: SpriteSheetPage['frames'], width = 64): SpriteSheetPage => ({
  sheet: { path: '/assets/sheet.png', sha256: 'b'.repeat(64), width, height: 64 },
  frames,
});
const cut = (x: number): SpriteSheetPage['frames'][string] => ({ rect: [x, 0, 8, 8], sha256: DIGEST });

test('a sheet is read once for all its frames and then let go', async () => {
  // Has to match the size that `page` lists, or the atlas would reject the sheet.
  const sheet = bitmap(64, 64);
  const open = vi.fn(async () => sheet);
  const slice = vi.fn(async () => bitmap());
  const atlas = createSpriteAtlas({ open, slice });
  atlas.install([page({ '/assets/a.png': cut(0), '/assets/b.png': cut(8) })]);
  // The path is known, but under another digest, so the atlas declines at once and opens nothing.
  expect(atlas.load(frame('a', 'c'.repeat(64)))).toBeUndefined();
  const { load, asked } = loaderFor(async () => answer(), { atlas });
  await Promise.all([load(frame('a')), load('/assets/b.png')]);
  // In order: one opening, two slices, no request for a single file and one closing of the sheet.
  expect([open, slice, asked, sheet.close].map((called) => vi.mocked(called).mock.calls.length)).toEqual([1, 2, 0, 1]);
});

test('a sheet that fails leaves its frames to their own files', async () => {
  const atlas = createSpriteAtlas({ open: async () => Promise.reject(new Error('lost')) });
  atlas.install([page({ '/assets/a.png': cut(0) })]);
  const { load, asked } = loaderFor(async () => answer(), { atlas });
  await settled(load(frame('a')));
  // The atlas rejects, and the loader then fetches the frame's own file.
  expect(asked).toHaveBeenCalledTimes(1);
});

// The first sheet is one pixel wider than the 2048 allowed, the second has a frame ending at 60 +
// 8 = 68 on a width of 64, and the third has a path outside `/assets/`.
test.each([
  ['Invalid sprite sheet', page({}, 2049)],
  ['Invalid sprite frame', page({ '/assets/b.png': cut(60) })],
  ['Invalid sprite frame', page({ 'b.png': cut(0) })],
])('%s: what came before stays', (message, broken) => {
  const atlas = createSpriteAtlas();
  expect(() => atlas.install([page({ '/assets/a.png': cut(0) }), broken])).toThrow(message);
  const task = atlas.load('/assets/a.png');
  expect(task).toBeDefined();
  // Only the existence of the task matters here; a later rejection must not count as unhandled.
  task!.catch(() => {});
});
