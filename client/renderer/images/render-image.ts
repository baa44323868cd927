/** Marks for surfaces that keep copies of pictures: which are final, and which have changed. */

const finished = new WeakSet<object>();
const revisions = new WeakMap<object, number>();
const captures = new WeakMap<object, () => unknown>();

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null;
const isCanvas = (value: object): boolean => 'getContext' in value;

export function immutableRenderImage<T>(image: T): T {
  if (isObject(image)) finished.add(image);
  return image;
}

/** Marks all canvases in nested objects and arrays as final. */
export function immutableRenderTree(value: unknown, seen = new Set<object>()): void {
  if (!isObject(value) || seen.has(value)) return;
  seen.add(value);
  if (isCanvas(value)) finished.add(value);
  else if (Array.isArray(value) || Object.getPrototypeOf(value) === Object.prototype)
    for (const part of Object.values(value)) immutableRenderTree(part, seen);
}

export const isImmutableRenderImage = (image: unknown): boolean =>
  isObject(image) && (finished.has(image) || (typeof ImageBitmap !== 'undefined' && image instanceof ImageBitmap));

export function touchRenderImage<T>(image: T): T {
  if (isObject(image)) {
    finished.delete(image);
    revisions.set(image, (revisions.get(image) ?? 0) + 1);
  }
  return image;
}

export const renderImageRevision = (image: unknown): number | undefined =>
  isObject(image) ? revisions.get(image) : undefined;

/** Sets the function that returns the current state of a changing picture. */
export function setRenderCapture(image: unknown, capture?: () => unknown): void {
  if (!isObject(image)) return;
  if (capture) captures.set(image, capture);
  else captures.delete(image);
}

export const renderCaptureSource = (image: unknown): unknown =>
  (isObject(image) ? captures.get(image)?.() : undefined) ?? image;
