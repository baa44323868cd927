/** Estimates server time between snapshots: the last snapshot's time plus the time passed on the page since. */
export class ServerClock {
  private readonly monotonic: () => number;
  private time: number | undefined;
  private arrivedAt = 0;

  constructor(monotonic: () => number = () => performance.now()) {
    this.monotonic = monotonic;
  }

  sync(serverTime: number): void {
    if (!Number.isFinite(serverTime)) return;
    this.time = serverTime;
    this.arrivedAt = this.monotonic();
  }

  get started(): boolean {
    return this.time !== undefined;
  }

  /** 0 before the first snapshot. */
  get now(): number {
    return this.time === undefined ? 0 : this.time + Math.max(0, this.monotonic() - this.arrivedAt);
  }

  /** Whole seconds until a moment of server time, never below 0. */
  secondsUntil(moment: number): number {
    return wholeSeconds(moment - this.now);
  }
}

export const wholeSeconds = (span: number): number => Math.max(0, Math.ceil(span / 1000));
