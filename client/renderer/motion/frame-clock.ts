/** Whoever draws on a clock keeps its next deadline; clearing it makes the next frame due at once. */
export interface FrameClock {
  nextFrame?: number;
}

/** Early timers are forgiven by that much, so that every second frame of a 60 Hz screen makes an even 30. */
const TOLERANCE_MS = 0.5;

export function frameDue(clock: FrameClock, now: number, interval = 1000 / 30): boolean {
  if (clock.nextFrame === undefined || now - clock.nextFrame > 2 * interval) clock.nextFrame = now;
  if (now + TOLERANCE_MS < clock.nextFrame) return false;
  clock.nextFrame += interval;
  return true;
}
