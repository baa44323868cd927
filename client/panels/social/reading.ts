/** Where somebody reads in a log of messages: whoever is at its end stays there while it is resized. */

export interface Reading {
  /** Whether the reader has seen all, and means to see what comes. */
  isAtEnd(): boolean;
  /** Goes there with the next frame. */
  toEnd(): void;
}

const AT_END = 30;

/** `onEnd` is called when the reader has come to the end without being taken there. */
export function followReading(log: HTMLElement, onEnd = (): void => {}): Reading {
  // Measured only when the reader scrolls or the log is resized: whoever asks has just changed the page, and it would be
  // laid out for that.
  let atEnd = true;
  let going = false;
  let size = '';
  const sizeNow = (): string => `${log.clientWidth} ${log.clientHeight}`;

  function measure(): void {
    atEnd = log.scrollHeight - log.scrollTop - log.clientHeight <= AT_END;
    if (atEnd) onEnd();
  }

  // While the log is being resized it scrolls without its reader.
  log.addEventListener('scroll', () => !going && size === sizeNow() && measure());
  new ResizeObserver(() => {
    size = sizeNow();
    if (!log.clientHeight) return;
    // A turned phone or its keyboard doesn't cover what was just read.
    if (atEnd) log.scrollTop = log.scrollHeight;
    else measure();
  }).observe(log);

  return {
    isAtEnd: () => atEnd,
    toEnd() {
      atEnd = true;
      if (going) return;
      going = true;
      requestAnimationFrame(() => {
        going = false;
        log.scrollTop = log.scrollHeight;
      });
    },
  };
}
