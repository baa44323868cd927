/*
 * Drives the picture caches and their limits with plain objects in place of real canvases, as a
 * width and height are enough for the byte estimate. Within a test the steps build on each other:
 * a read changes which picture is oldest, and so what a later call drops.
 */
import { expect, test, vi } from 'vitest';
import type { Picture } from '../surface.ts';
import { imageBytes } from './bytes.ts';
import { ImmutableSurface } from './immutable-surface.ts';
import { PixelCache } from './pixel-cache.ts';
import { resourceBudget } from './resource-budget.ts';
import { SceneImageRetention } from './scene-image-retention.ts';
import { SharedImageCache } from './shared-image-cache.ts';

const MIB = 1024 * 1024;
const image = (width: number, height = width): Picture => ({ width, height }) as Picture;

test('images are remembered while somebody holds them, the last used in any case', () => {
  const alive = new Set<Picture>();
  const cache = new SharedImageCache({
    maxEntries: 3,
    maxStrongEntries: 2,
    maxBytes: MIB,
    // Imitates garbage collection: a picture counts as collected until the test adds it to alive.
    weakRef: (held) => ({ deref: () => (alive.has(held) ? held : undefined) }),
  });
  const [a, b, c, big] = [image(10), image(10), image(10), image(1000)];
  cache.set('a', a).valueOf();
  cache.set('b', b);
  // This read makes 'b' the oldest, so adding 'c' pushes 'b' out of the two strong places.
  expect(cache.get('a')).toBe(a);
  cache.set('c', c);
  expect([cache.get('b'), cache.get('a'), cache.get('c')]).toEqual([undefined, a, c]);

  // 1000 × 1000 × 4 is 4,000,000 bytes, above the limit of 1,048,576, so 'big' gets only its
  // handle.
  cache.set('big', big);
  expect(cache.get('big')).toBeUndefined();
  alive.add(big);
  cache.set('big', big);
  expect([cache.get('big'), cache.strong.has('big')]).toEqual([big, false]);
  // The fourth entry pushes out 'a'. Only 'c' and 'd' are then held strongly, at 400 bytes each.
  cache.set('d', image(10));
  expect([...cache.entries.keys()]).toEqual(['c', 'big', 'd']);
  expect(cache.bytes).toBe(2 * 400);
});

test('pixels are weighed with everything they hold', () => {
  const cache = new PixelCache({ maxEntries: 2, maxBytes: 100 });
  const shared = new Uint8Array(30);
  // The shared array counts once, so 'a' weighs 30, while 101 bytes don't fit even into an empty
  // cache.
  cache.set('a', { layers: [shared, { again: shared }] }).set('heavy', new Uint8Array(101));
  expect([cache.has('a'), cache.has('heavy')]).toEqual([true, false]);
  cache.set('b', new Uint8Array(60));
  cache.get('a');
  // 30 + 60 + 60 is 150, and dropping 'b', now the oldest, brings it to 90.
  cache.set('c', new Uint8Array(60));
  expect([...cache.keys()]).toEqual(['a', 'c']);
  expect(imageBytes({})).toBe(1024);
});

test.each([
  [2, 'small'],
  [4, 'medium'],
  [8, 'large'],
  [0, 'medium'],
  [undefined, 'medium'],
])('a device that reports %s GB has a %s budget', (deviceMemory, tier) => {
  expect(resourceBudget({ deviceMemory }).tier).toBe(tier);
});

test('trimming lets go of the oldest that neither the scene nor a running preparation needs', () => {
  const retention = new SceneImageRetention<string>({ imageBytes: MIB, imageEntries: 1 });
  const skins: Record<string, object> = Object.fromEntries(
    ['a', 'b', 'c', 'd', 'e'].map((name) => [name, { idle: { south: { path: name } } }]),
  );
  const images = new Map(Object.keys(skins).map((path) => [path, image(10)]));
  const sources = vi.fn((name: string) => [skins[name], undefined]);
  const release = retention.begin(['c']);
  // The scene uses 'a' and the preparation 'c'. Of the unused 'b', 'd' and 'e', two must go to
  // leave the one allowed.
  expect(retention.trim(images, ['a'], sources)).toBe(2);
  expect([...images.keys()]).toEqual(['a', 'c', 'e']);
  expect(retention.trim(images, ['a'], sources)).toBe(0);
  release();
  release();
  expect(retention.trim(images, ['a'], sources)).toBe(1);
  expect([...images.keys()]).toEqual(['a', 'e']);
});

test('a finished canvas gives way to its bitmap, unless it is too large or no longer shown', async () => {
  const bitmaps: { close: ReturnType<typeof vi.fn> }[] = [];
  const surface = new ImmutableSurface({
    maxBytes: 1000,
    snapshot: async () => {
      bitmaps.push({ close: vi.fn() });
      return bitmaps.at(-1) as unknown as ImageBitmap;
    },
  });
  const canvas = (edge: number): HTMLCanvasElement => ({ width: edge, height: edge }) as HTMLCanvasElement;
  const install = vi.fn();
  const small = canvas(10);
  expect(await surface.prepare(small, () => true, install)).toBe(true);
  expect([small.width, install.mock.calls.length]).toEqual([0, 1]);
  // 40,000 bytes are over the limit, so no snapshot is taken. The close checked next comes from
  // prepare releasing the first bitmap.
  expect(await surface.prepare(canvas(100), () => true, install)).toBe(false);
  expect(bitmaps[0]!.close).toHaveBeenCalled();

  // The call has already reached its await when release raises the generation, so its bitmap
  // arrives stale.
  const late = surface.prepare(canvas(10), () => true, install);
  surface.release();
  expect(await late).toBe(false);
  expect(bitmaps[1]!.close).toHaveBeenCalled();
  expect(surface.stats).toEqual({ prepared: 1, stale: 1, fallback: 1, bytes: 0 });
});
