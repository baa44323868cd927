/*
 * Redraws a canvas with at most one pending frame request at a time. Each frame clears that
 * request, draws if the clock says it is due, and asks for the next one; a hidden page or canvas
 * breaks this chain, and becoming visible again restarts it. The `dirty` flag carries a wanted
 * redraw across such pauses, so it isn't lost while nothing is drawn.
 */
import { frameDue } from '../motion/frame-clock.ts';
import type { FrameClock } from '../motion/frame-clock.ts';

export interface PreviewOptions {
  fps?: number;
  /** Still previews are drawn only after `invalidate`. */
  animated?: boolean;
  document?: Pick<Document, 'hidden' | 'addEventListener' | 'removeEventListener'>;
  request?: (frame: (timestamp: number) => void) => number;
  cancel?: (request: number) => void;
  /** Observes whether the element is visible; the returned function stops it. */
  observe?: (element: Element, seen: (visible: boolean) => void) => () => void;
  now?: () => number;
}

export interface Preview {
  stop(): void;
  /** Draws again after a change. */
  invalidate(): void;
}

function observeOnScreen(element: Element, seen: (visible: boolean) => void): () => void {
  // Without an observer `seen` isn't called, so the canvas keeps counting as visible.
  if (typeof IntersectionObserver === 'undefined') return () => {};
  // Several changes can arrive at once; the last one is current.
  const observer = new IntersectionObserver((entries) => seen(entries.at(-1)?.isIntersecting ?? true));
  observer.observe(element);
  return () => observer.disconnect();
}

/** The drawing loop of a panel's canvas. It pauses while the canvas isn't visible and ends when it is removed. */
export function startPreviewFrames(
  element: Element,
  draw: (timestamp: number) => void,
  {
    fps = 30,
    animated = true,
    document: page = document,
    request = (frame) => requestAnimationFrame(frame),
    cancel = (pending) => cancelAnimationFrame(pending),
    observe = observeOnScreen,
    now = () => performance.now(),
  }: PreviewOptions = {},
): Preview {
  const clock: FrameClock = {};
  let stopped = false;
  let pending: number | undefined;
  let visible = true;
  let dirty = true;

  const next = (): void => {
    if (!stopped && !page.hidden && visible && pending === undefined && (animated || dirty)) pending = request(frame);
  };
  const drop = (): void => {
    if (pending !== undefined) cancel(pending);
    pending = undefined;
  };
  const frame = (timestamp?: number): void => {
    pending = undefined;
    if (!element.isConnected) return stop();
    if (page.hidden || !visible) return;
    const at = Number.isFinite(timestamp) ? timestamp! : now();
    if (dirty) clock.nextFrame = undefined;
    // If the frame isn't due, `dirty` stays set, so even a still preview keeps asking until it has
    // been drawn.
    if (frameDue(clock, at, 1000 / fps)) {
      // Cleared before drawing, so that an `invalidate` from inside `draw` still leads to another
      // frame.
      dirty = false;
      draw(at);
    }
    next();
  };
  const invalidate = (): void => {
    dirty = true;
    clock.nextFrame = undefined;
    next();
  };
  /** Called when the page or the element becomes visible or hidden. */
  const onView = (shown: boolean): void => {
    // The old request is dropped first, as `next` does nothing while one is pending. `next` also
    // checks page and element together, so a page that is shown again doesn't start a canvas that
    // is off screen.
    drop();
    if (!element.isConnected) stop();
    else if (shown) invalidate();
  };
  const onVisibility = (): void => onView(!page.hidden);
  const stop = (): void => {
    if (stopped) return;
    stopped = true;
    drop();
    unobserve();
    page.removeEventListener('visibilitychange', onVisibility);
  };

  page.addEventListener('visibilitychange', onVisibility);
  const unobserve = observe(element, (seen) => {
    visible = seen;
    onView(seen);
  });
  next();
  return { stop, invalidate };
}
