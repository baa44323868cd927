/** The time of the next frame. Deleting it makes a frame due at once. */
export interface FrameClock {
  nextFrame?: number;
}

/** Frames may be this much early; otherwise 30 frames per second on a 60 Hz screen would be uneven. */
const TOLERANCE_MS = 0.5;

export function frameDue(clock: FrameClock, now: number, interval = 1000 / 30): boolean {
  if (clock.nextFrame === undefined || now - clock.nextFrame > 2 * interval) clock.nextFrame = now;
  if (now + TOLERANCE_MS < clock.nextFrame) return false;
  clock.nextFrame += interval;
  return true;
}
