/**
 * Making a figure needs about 170 pictures (25 MB), and allocating memory is the slowest part. So the memory is reused
 * for the next figure.
 */

/** Width and height of the frame that all parts of a figure share. */
export const FRAME = 192;

const SIZE = FRAME * FRAME;
const spare: Uint32Array[] = [];
/** Pictures of the current task; undefined if nothing is reused. */
let taken: Set<Uint32Array> | undefined;

/** Identifies the current task. Its pictures are overwritten by the next one. */
export const currentWork = (): unknown => taken;

/** Pixels for a new picture: empty ones, or a copy. */
export function newPixels(count: number, copied?: Uint32Array): Uint32Array {
  if (count !== SIZE || !taken) return copied ? copied.slice() : new Uint32Array(count);
  const pixels = spare.pop() ?? new Uint32Array(SIZE);
  taken.add(pixels);
  if (copied) pixels.set(copied);
  else pixels.fill(0);
  return pixels;
}

/** After a failure, parts of the task may still be drawing, so memory isn't reused for this long. */
const AFTERMATH_MS = 60_000;
let safeFrom = 0;

/**
 * Runs a task and reuses the memory of its pictures afterwards, except for those marked by `lasting`. Only one task may
 * run at a time.
 */
export async function reusingFrames<T>(work: () => Promise<T>): Promise<T> {
  if (Date.now() < safeFrom) return work();
  taken = new Set();
  try {
    const result = await work();
    spare.push(...taken);
    taken.clear();
    return result;
  } catch (error) {
    safeFrom = Date.now() + AFTERMATH_MS;
    throw error;
  } finally {
    taken = undefined;
  }
}

/** Runs a step of the task and reuses the memory of all its pictures but the result. */
export function tidily<T>(step: () => T): T {
  const all = taken;
  if (!all) return step();
  const own = (taken = new Set());
  try {
    const result = step();
    eachPixels(result, (pixels) => own.delete(pixels) && all.add(pixels));
    spare.push(...own);
    own.clear();
    return result;
  } finally {
    taken = all;
  }
}

/** Marks pictures that are kept after the task. */
export function lasting<T>(value: T): T {
  if (taken) eachPixels(value, (pixels) => taken!.delete(pixels));
  return value;
}

function eachPixels(value: unknown, tell: (pixels: Uint32Array) => void, seen = new Set<object>()): void {
  if (typeof value !== 'object' || value === null || seen.has(value)) return;
  seen.add(value);
  if (ArrayBuffer.isView(value)) tell(value as Uint32Array);
  else for (const part of Object.values(value)) eachPixels(part, tell, seen);
}
