/** Long work is written as a generator that pauses where it may be interrupted. */
export type SlicedWork<Result> = Generator<void, Result>;

const SLICE_MS = 8;

/** Timers that follow each other are held back by some milliseconds each; tasks are not, where there are any. */
const othersTurn = (): Promise<unknown> =>
  typeof scheduler === 'undefined' ? new Promise((resolve) => setTimeout(resolve)) : scheduler.postTask(() => {});

export function inOneGo<Result>(work: SlicedWork<Result>): Result {
  for (;;) {
    const step = work.next();
    if (step.done) return step.value;
  }
}

/** Leaves the page's thread to others between short slices. */
export async function inSlices<Result>(work: SlicedWork<Result>): Promise<Result> {
  for (;;) {
    const until = performance.now() + SLICE_MS;
    do {
      const step = work.next();
      if (step.done) return step.value;
    } while (performance.now() < until);
    await othersTurn();
  }
}

let sliceEnds = 0;

/** For long work that waits for other things anyway: called between its steps, it pauses once a slice is used up. */
export async function breathe(): Promise<void> {
  if (performance.now() < sliceEnds) return;
  await othersTurn();
  sliceEnds = performance.now() + SLICE_MS;
}
