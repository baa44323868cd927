/*
 * Keeps values by key and tracks their total weight in bytes. The map's insertion order serves as
 * the order of use: get and set put a key last, and set drops keys from the front until both
 * limits hold.
 */
import { pixelStorageBytes } from './bytes.ts';

/** A cache of generated pictures, limited by number and memory. The least recently used are dropped first. */
export class PixelCache<Value = unknown> {
  readonly maxEntries: number;
  readonly maxBytes: number;
  private readonly values = new Map<string, { value: Value; weight: number }>();
  private weight = 0;

  constructor({ maxEntries = 80, maxBytes = 32 * 1024 * 1024 }: { maxEntries?: number; maxBytes?: number } = {}) {
    this.maxEntries = maxEntries;
    this.maxBytes = maxBytes;
  }

  get size(): number {
    return this.values.size;
  }

  has(key: string): boolean {
    return this.values.has(key);
  }

  get(key: string): Value | undefined {
    const entry = this.values.get(key);
    if (!entry) return undefined;
    this.values.delete(key);
    this.values.set(key, entry);
    return entry.value;
  }

  set(key: string, value: Value): this {
    this.delete(key);
    const weight = pixelStorageBytes(value);
    // A value too heavy on its own isn't stored, and the old one under this key is already gone.
    if (weight > this.maxBytes) return this;
    this.values.set(key, { value, weight });
    this.weight += weight;
    while (this.values.size > this.maxEntries || this.weight > this.maxBytes)
      this.delete(this.values.keys().next().value!);
    return this;
  }

  delete(key: string): boolean {
    // Comes before the removal, as the weight is read from the entry. A missing key subtracts 0.
    this.weight -= this.values.get(key)?.weight ?? 0;
    return this.values.delete(key);
  }

  keys(): MapIterator<string> {
    return this.values.keys();
  }
}
