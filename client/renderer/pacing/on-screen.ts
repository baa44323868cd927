/** A hidden page shows nothing, however long one waits. */
const LONGEST_MS = 1000;

/** Resolves once what is drawn now is on the screen, so that what comes next doesn't hold it back. */
export const onScreen = (): Promise<void> =>
  new Promise((resolve) => {
    setTimeout(resolve, LONGEST_MS);
    requestAnimationFrame(() => setTimeout(resolve));
  });
