import { makeDrawing } from '../renderer/images/canvas.ts';
import { PixelCache } from '../renderer/images/pixel-cache.ts';
import { AtRest, isPlain } from './kit/at-rest.ts';

/** Caches intermediate results that several kits start from. Every caller gets a copy that it may change. */

interface Canvas {
  width: number;
  height: number;
  getContext: unknown;
}

const isCanvas = (value: object): value is Canvas & CanvasImageSource =>
  typeof (value as Canvas).getContext === 'function';

/**
 * Copies canvases, arrays and plain objects. Everything else is shared, including the pixels of the rig's layers, which
 * are never changed after they are built.
 */
export function copyRigBuild<T>(value: T): T {
  if (typeof value !== 'object' || value === null) return value;
  if (isCanvas(value)) {
    const { canvas, ctx } = makeDrawing(value.width, value.height);
    ctx.drawImage(value, 0, 0);
    return canvas as T;
  }
  if (Array.isArray(value)) return value.map(copyRigBuild) as T;
  if (!isPlain(value)) return value;
  return Object.fromEntries(Object.entries(value).map(([name, part]) => [name, copyRigBuild(part)])) as T;
}

export interface SharedRigBuild {
  <T>(key: string, build: () => T | Promise<T>): Promise<T>;
  stats: { builds: number; hits: number };
  cache: PixelCache;
}

export function createRigBuildCache({ limit = 16, maxBytes = 32 * 1024 * 1024 } = {}): SharedRigBuild {
  const cache = new PixelCache({ maxEntries: limit, maxBytes });
  const running = new Map<string, Promise<unknown>>();
  const stats = { builds: 0, hits: 0 };

  const shared = async <T>(key: string, build: () => T | Promise<T>): Promise<T> => {
    const known = cache.get(key) as AtRest<{ value: T }> | undefined;
    let task = running.get(key);
    if (known || task) stats.hits++;
    if (known) return copyRigBuild(known.whole.value);
    if (!task) {
      stats.builds++;
      task = Promise.resolve()
        .then(build)
        .then((value) => {
          cache.set(key, new AtRest({ value }));
          return value;
        })
        .finally(() => running.delete(key));
      running.set(key, task);
    }
    return copyRigBuild(await task) as T;
  };
  return Object.assign(shared, { stats, cache });
}
