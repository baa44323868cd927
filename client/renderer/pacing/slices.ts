/** Long work is written as a generator that pauses where it may be interrupted. */
export type SlicedWork<Result> = Generator<void, Result>;

const SLICE_MS = 8;

/** Timers that follow each other are held back by some milliseconds each; tasks are not, where there are any. */
const othersTurn = (priority?: 'user-blocking'): Promise<unknown> =>
  typeof scheduler === 'undefined'
    ? new Promise((resolve) => setTimeout(resolve))
    : scheduler.postTask(() => {}, { priority });

export function inOneGo<Result>(work: SlicedWork<Result>): Result {
  for (;;) {
    const step = work.next();
    if (step.done) return step.value;
  }
}

/** Where the others are slow, short slices now and then would get nowhere: the work takes a part of their time. */
const SHARE = 1 / 4;
const LONGEST_SLICE_MS = 24;

/** Leaves the page's thread to others between short slices. */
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
/** How long the others had the thread when it was last left to them, and how much was worked since. */
let othersTook = 0;
let worked = 0;

let entries = 0;
const ASIDE_MS = 24;

/** Somebody waits for a map: work that nobody hurries takes a small part of the thread until it is open. */
export async function standAside(entry: Promise<unknown>): Promise<void> {
  entries++;
  await entry;
  entries--;
}

/** For long work that waits for other things anyway: called between its steps, it pauses once a slice is used up. */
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

/** Somebody looks at what is missing: the work gets half of the thread, however long a frame takes. */
export async function inHurry<Result>(work: () => Promise<Result>): Promise<Result> {
  hurries++;
  try {
    return await work();
  } finally {
    hurries--;
  }
}
