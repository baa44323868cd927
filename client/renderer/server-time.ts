import type { Stage } from './surface.ts';

const AHEAD_MS = 250;

/** The server's time at a moment of the page's clock, of this frame by default. It waits for a snapshot that is late. */
export const serverTime = (
  { state, receivedAt, frameTime = receivedAt }: Pick<Stage, 'state' | 'receivedAt' | 'frameTime'>,
  time = frameTime,
): number => (state?.time ?? Date.now()) + Math.min(AHEAD_MS, Math.max(0, time - receivedAt));
