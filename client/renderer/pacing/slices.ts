/** Long work is written as a generator that pauses where it may be interrupted. */
export type SlicedWork<Result> = Generator<void, Result>;

const SLICE_MS = 8;

/** Lets other tasks run. `scheduler` is preferred, as browsers delay nested timers by some milliseconds. */
export const othersTurn = (priority?: 'user-blocking'): Promise<unknown> =>
  typeof scheduler === 'undefined'
    ? new Promise((resolve) => setTimeout(resolve))
    : scheduler.postTask(() => {}, { priority });

export function inOneGo<Result>(work: SlicedWork<Result>): Result {
  for (;;) {
    const step = work.next();
    if (step.done) return step.value;
  }
}

/** If other tasks take long, the work still gets at least this fraction of the time. */
const SHARE = 1 / 4;
const LONGEST_SLICE_MS = 24;

/** Runs long work in short slices, so that the page stays responsive. */
export async function inSlices<Result>(work: SlicedWork<Result>): Promise<Result> {
  let slice = SLICE_MS;
  for (;;) {
    const until = performance.now() + slice;
    do {
      const step = work.next();
      if (step.done) return step.value;
    } while (performance.now() < until);
    const paused = performance.now();
    await othersTurn();
    slice = Math.max(SLICE_MS, Math.min(LONGEST_SLICE_MS, (performance.now() - paused) * SHARE));
  }
}

let sliceEnds = 0;
let hurries = 0;
/** How long other tasks ran during the last pause, and how long the work has run since. */
let othersTook = 0;
let worked = 0;

let entries = 0;
const ASIDE_MS = 24;

/** While the player waits for a map, less urgent work gets only a small part of the time. */
export async function standAside(entry: Promise<unknown>): Promise<void> {
  entries++;
  await entry;
  entries--;
}

/** Call it between the steps of asynchronous work: it pauses when a slice is used up. */
export async function breathe(): Promise<void> {
  const paused = performance.now();
  if (paused < sliceEnds) return;
  if (entries && !hurries) await new Promise((resolve) => setTimeout(resolve, ASIDE_MS));
  worked += SLICE_MS;
  const goesOn = hurries > 0 && worked < othersTook;
  await othersTurn(goesOn ? 'user-blocking' : undefined);
  const resumed = performance.now();
  if (!goesOn) [othersTook, worked] = [resumed - paused, 0];
  sliceEnds = resumed + SLICE_MS;
}

/** Runs work whose result is already missing on screen, with half of the time. */
export async function inHurry<Result>(work: () => Promise<Result>): Promise<Result> {
  hurries++;
  try {
    return await work();
  } finally {
    hurries--;
  }
}
