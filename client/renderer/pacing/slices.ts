/** Long work is written as a generator that pauses where it may be interrupted. */
export type SlicedWork<Result> = Generator<void, Result>;

const SLICE_MS = 8;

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
    await new Promise((resolve) => setTimeout(resolve));
  }
}
