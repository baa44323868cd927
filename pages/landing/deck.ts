/** Rules of the slides that need no page: which way a movement turns, and when it does not. */

export const WHEEL_STEP = 48;
export const WHEEL_PAUSE = 180;
export const WHEEL_LOCK = 700;

export const wrap = (index: number, count: number): number => ((index % count) + count) % count;

/** A gesture of the wheel turns one slide at most, however long its momentum lasts. */
export class WheelGesture {
  private total = 0;
  private last = -Infinity;
  private lockedUntil = 0;
  private used = false;

  /** Begins or goes on with a gesture; true when its events are spent. */
  spent(now: number): boolean {
    if (now - this.last > WHEEL_PAUSE) {
      this.total = 0;
      this.used = false;
    }
    this.last = now;
    return this.used || now < this.lockedUntil;
  }

  rest(): void {
    this.total = 0;
  }

  /** Adds a movement in pixels; true when it is enough to turn. */
  add(pixels: number): boolean {
    if (Math.sign(pixels) !== Math.sign(this.total)) this.total = 0;
    this.total += pixels;
    return Math.abs(this.total) >= WHEEL_STEP;
  }

  turned(now: number): void {
    this.lockedUntil = now + WHEEL_LOCK;
    this.used = true;
    this.total = 0;
  }

  locked(now: number): boolean {
    return now < this.lockedUntil;
  }
}
