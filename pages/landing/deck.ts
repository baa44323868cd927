/** Decides when a gesture turns to another slide; independent of the page. */

export const WHEEL_STEP = 48;
export const WHEEL_PAUSE = 180;
export const WHEEL_LOCK = 700;

export const wrap = (index: number, count: number): number => ((index % count) + count) % count;

/** A wheel gesture turns one slide at most, in spite of its momentum. */
export class WheelGesture {
  private total = 0;
  private last = -Infinity;
  private lockedUntil = 0;
  private used = false;

  /** Registers an event of a gesture; returns whether the gesture has turned a slide already. */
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

  /** Adds a movement in pixels; returns whether it is enough to turn. */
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
