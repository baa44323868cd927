/** Estimates the memory of pictures as four bytes per pixel. */

interface Sized {
  width?: number;
  height?: number;
  naturalWidth?: number;
  naturalHeight?: number;
}

export function imageBytes(image: unknown): number {
  const { width, height, naturalWidth, naturalHeight } = image as Sized;
  return 4 * Math.max(1, (width || naturalWidth || 16) * (height || naturalHeight || 16));
}

export const isPicture = (value: object): boolean =>
  'getContext' in value ||
  (typeof ImageBitmap !== 'undefined' && value instanceof ImageBitmap) ||
  (typeof HTMLImageElement !== 'undefined' && value instanceof HTMLImageElement);

/** Sums up all pictures reachable from a value, counting each once. */
export function pixelStorageBytes(value: unknown, seen = new Set<object>()): number {
  if (typeof value !== 'object' || value === null || seen.has(value)) return 0;
  seen.add(value);
  if (ArrayBuffer.isView(value)) return value.byteLength;
  if (isPicture(value)) return imageBytes(value);
  return Object.values(value).reduce<number>((sum, part) => sum + pixelStorageBytes(part, seen), 0);
}
