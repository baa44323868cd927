/*
 * Keeps a drawing callback running frame by frame and lets it rest while the page is hidden.
 * `frame` draws and then requests itself again, with `pending` holding the single open request and
 * `stopped` ending the chain. The first draw happens during the call itself, without a timestamp.
 */
import { sparingly } from './sparingly.ts';

export interface FrameLoopOptions {
  document?: Pick<Document, 'hidden' | 'addEventListener' | 'removeEventListener'>;
  request?: (frame: (timestamp: number) => void) => number;
  cancelFrame?: (request: number) => void;
  onError?: (error: unknown) => void;
  now?: () => number;
}

const REPORT_EVERY_MS = 5000;

/**
 * Calls `draw` for every display frame while the page is visible. Errors are reported at intervals and don't stop it.
 */
export function startBackgroundFrames(
  draw: (timestamp?: number) => void,
  {
    document: page = document,
    request = (frame) => requestAnimationFrame(frame),
    cancelFrame = (pending) => cancelAnimationFrame(pending),
    onError = (error) => console.error('Game frame failed', error),
    now = () => Date.now(),
  }: FrameLoopOptions = {},
): () => void {
  let stopped = false;
  let pending: number | undefined;
  const seldom = sparingly(REPORT_EVERY_MS, now);

  const report = (error: unknown): void => {
    try {
      seldom(() => onError(error));
    } catch {
      // Errors of reporting must not stop the loop either.
    }
  };
  const frame = (timestamp?: number): void => {
    // This request has fired, so nothing is left to cancel.
    pending = undefined;
    if (stopped || page.hidden) return;
    try {
      draw(Number.isFinite(timestamp) ? timestamp : undefined);
    } catch (error) {
      report(error);
    }
    // Asked again because `draw` itself may have stopped the loop.
    if (!stopped && !page.hidden) pending = request(frame);
  };
  const drop = (): void => {
    if (pending !== undefined) cancelFrame(pending);
    pending = undefined;
  };
  const onVisibility = (): void => {
    // Without dropping the open request first, the direct call below would start a second chain
    // beside it.
    drop();
    frame();
  };

  page.addEventListener('visibilitychange', onVisibility);
  frame();
  return () => {
    stopped = true;
    drop();
    page.removeEventListener('visibilitychange', onVisibility);
  };
}
