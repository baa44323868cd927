import { trimOldest } from '../kit/oldest.ts';
import { PixelCache } from '../renderer/images/pixel-cache.ts';
import { othersTurn } from '../renderer/pacing/slices.ts';
import type { Picture } from '../renderer/surface.ts';
import type { RigPaintMeta } from './native/meta.ts';

/** A drawn moment, kept for everybody who comes by the same pose again. */
export interface RigFrame {
  image: Picture;
  footX: number;
  footY: number;
  meta: RigPaintMeta;
}

/** For new moments there is so much time in each frame of the page. */
const DRAWING_MS = 6;
/** The very first take many times as long, which says nothing about those that follow. */
const MOST_MS = 2 * DRAWING_MS;
/** Weight of a new measurement in the estimate of how long one takes. */
const WEIGHT = 0.4;
/** How much of it is left whenever a moment is there already: a page gets quicker, and would never find out. */
const FADING = 0.999;
/** No frame takes so long: the game's time stands still, as it does when the server is silent. */
const STILL_MS = 250;
const MOST_ACTORS = 512;

/** Moments are named after the kit that they show. */
const kitOf = (name: string): string => name.split(':')[0]!;

/**
 * A crowd that arrives comes by hundreds of new poses at once: each frame of the page draws some, so that none is long.
 * Where a single one would take too long, they are drawn between the frames.
 */
export class RigFrames extends PixelCache<RigFrame> {
  /** The moment in which each was seen last: people who look alike share their moments, but not what they are doing. */
  private readonly seen = new Map<string, string>();
  private now = 0;
  private since = 0;
  private spent = 0;
  /** How long a moment takes; a page that has just opened is slow. */
  private each = MOST_MS;
  /** What people will do when there is time to draw it. */
  private readonly wanted = new Map<string, { name: string; draw: () => RigFrame }>();
  private isDrawing = false;

  /** Whether drawing a single moment would make a frame of the page long. */
  get isSlow(): boolean {
    return this.each > DRAWING_MS;
  }

  /** A moment that was drawn elsewhere, in which `who` can be seen when they have never been drawn. */
  keep(name: string, frame: RigFrame, who: string): void {
    this.set(name, frame);
    if (!this.seen.has(who)) this.seen.set(who, name);
  }

  /**
   * The moment of that name. When the frame at `now` has drawn enough, `who` is seen as before once more; whoever has
   * turned since, or put on something else, `atRest`.
   */
  take(name: string, now: number, who: string, draw: () => RigFrame, atRest = ''): RigFrame {
    let frame = this.get(name);
    if (frame) this.each *= FADING;
    else {
      const began = performance.now();
      if (now !== this.now || began - this.since > STILL_MS) [this.now, this.since, this.spent] = [now, began, 0];
      const { isSlow } = this;
      const before = now && (isSlow || this.spent >= DRAWING_MS) ? this.before(who, name, atRest) : undefined;
      if (before) {
        if (isSlow) this.drawLater(who, name, draw);
        return before;
      }
      frame = this.draw(name, draw);
      this.spent += performance.now() - began;
    }
    // What they were about to do before is over: they would jump back to it.
    this.wanted.delete(who);
    this.show(who, name);
    return frame;
  }

  private before(who: string, name: string, atRest: string): RigFrame | undefined {
    const last = this.seen.get(who) ?? '';
    return (kitOf(last) === kitOf(name) ? undefined : this.get(atRest)) ?? this.get(last);
  }

  private draw(name: string, draw: () => RigFrame): RigFrame {
    const began = performance.now();
    const frame = draw();
    this.set(name, frame);
    this.each += (Math.min(performance.now() - began, MOST_MS) - this.each) * WEIGHT;
    return frame;
  }

  private show(who: string, name: string): void {
    this.seen.set(who, name);
    trimOldest(this.seen, MOST_ACTORS);
  }

  private drawLater(who: string, name: string, draw: () => RigFrame): void {
    this.wanted.set(who, { name, draw });
    if (!this.isDrawing) void this.drawWanted();
  }

  private async drawWanted(): Promise<void> {
    this.isDrawing = true;
    try {
      while (this.wanted.size) {
        // A page that is still starting has no idle moments, and people would glide about meanwhile.
        await othersTurn('user-blocking');
        const until = performance.now() + DRAWING_MS;
        for (const [who, { name, draw }] of this.wanted) {
          this.wanted.delete(who);
          if (!this.has(name)) this.draw(name, draw);
          this.show(who, name);
          if (performance.now() >= until) break;
        }
      }
    } finally {
      this.isDrawing = false;
    }
  }
}
