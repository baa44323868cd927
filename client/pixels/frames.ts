/**
 * A figure takes some hundred and seventy pictures of the whole frame, 25 MB, and fresh memory is the dearest thing about
 * it. Whoever makes one figure after the other gets the memory of the last one back.
 */

/** Both sides of the frame that all parts of a figure share. */
export const FRAME = 192;

const SIZE = FRAME * FRAME;
const spare: Uint32Array[] = [];
/** What the work that runs has taken; nothing while everybody keeps what they make. */
let taken: Set<Uint32Array> | undefined;

/** Stands for the work that runs: what is drawn now is drawn over once another one runs. */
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

/** Of work that has failed, parts may still be drawing: for so long everybody gets fresh memory. */
const AFTERMATH_MS = 60_000;
let safeFrom = 0;

/** Does a piece of work whose pictures nobody needs afterwards, but for those that `lasting` names. One at a time. */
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

/** A step of that work which leaves nothing behind but its result: what it drew on the way there is taken back at once. */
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

/** What is kept for others: a picture, or a record of pictures. */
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
