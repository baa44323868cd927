/*
 * Finds pictures through two maps: entries has a handle for each key, and strong holds the recent
 * pictures themselves with their bytes. A get looks in strong first and then asks the handle, and
 * a hit is made strong again if it fits. Both maps run from the least to the most recently used,
 * as keys are removed and inserted anew.
 */
import type { Picture } from '../surface.ts';
import { imageBytes } from './bytes.ts';

interface Handle<T> {
  deref(): T | undefined;
}

export interface SharedImageCacheOptions<Image = Picture> {
  maxEntries?: number;
  maxStrongEntries?: number;
  maxBytes?: number;
  weakRef?: (image: Image) => Handle<Image>;
}

/** A weak reference, or a normal one in browsers without them. */
export const weakly = <T extends object>(thing: T): Handle<T> =>
  typeof WeakRef === 'undefined' ? { deref: () => thing } : new WeakRef(thing);

/**
 * A cache of shared pictures. It holds the most recent ones, and others only while they are used elsewhere. Pictures
 * are never closed, as they may still be on screen.
 */
export class SharedImageCache<Image extends object = Picture> {
  readonly maxEntries: number;
  readonly maxStrongEntries: number;
  readonly maxBytes: number;
  readonly entries = new Map<string, Handle<Image>>();
  readonly strong = new Map<string, { image: Image; bytes: number }>();
  bytes = 0;
  private readonly weakRef: (image: Image) => Handle<Image>;

  constructor({
    maxEntries = 256,
    maxStrongEntries = 64,
    maxBytes = 16 * 1024 * 1024,
    weakRef = weakly,
  }: SharedImageCacheOptions<Image> = {}) {
    this.maxEntries = maxEntries;
    this.maxStrongEntries = maxStrongEntries;
    this.maxBytes = maxBytes;
    this.weakRef = weakRef;
  }

  get(key: string): Image | undefined {
    const handle = this.entries.get(key);
    const image = this.strong.get(key)?.image ?? handle?.deref();
    // Removed in any case: a hit is inserted again as the newest, and a collected picture stays
    // out.
    this.entries.delete(key);
    if (!handle || !image) {
      this.drop(key);
      return undefined;
    }
    this.entries.set(key, handle);
    this.keep(key, image);
    return image;
  }

  set(key: string, image: Image): Image {
    this.entries.delete(key);
    this.entries.set(key, this.weakRef(image));
    this.keep(key, image);
    // An evicted key leaves both maps, or a strong picture without a handle would use up bytes
    // though get can't return it.
    while (this.entries.size > this.maxEntries) {
      const oldest = this.entries.keys().next().value!;
      this.entries.delete(oldest);
      this.drop(oldest);
    }
    return image;
  }

  keep(key: string, image: Image): void {
    // Takes off the old bytes first, so that a picture kept again under its key isn't counted
    // twice.
    this.drop(key);
    const bytes = imageBytes(image);
    // Too big to hold, but its handle can still find it.
    if (bytes > this.maxBytes) return;
    this.strong.set(key, { image, bytes });
    this.bytes += bytes;
    while (this.strong.size > this.maxStrongEntries || this.bytes > this.maxBytes)
      this.drop(this.strong.keys().next().value!);
  }

  drop(key: string): void {
    this.bytes -= this.strong.get(key)?.bytes ?? 0;
    this.strong.delete(key);
  }
}
