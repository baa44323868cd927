import { trimOldest } from '../kit/loading/oldest.ts';
import { PixelCache } from '../renderer/images/pixel-cache.ts';
import { othersTurn } from '../renderer/pacing/slices.ts';
import type { Picture } from '../renderer/surface.ts';
import type { RigPaintMeta } from './native/meta.ts';

/** A drawn pose, cached for everybody with the same look. */
export interface RigFrame {
  image: Picture;
  footX: number;
  footY: number;
  meta: RigPaintMeta;
}

/** Time for drawing new poses per frame of the page. */
const DRAWING_MS = 6;
/** Limits a single measurement, as the first poses take much longer than later ones. */
const MOST_MS = 2 * DRAWING_MS;
/** Weight of a new measurement in the estimated time per pose. */
const WEIGHT = 0.4;
/** Lowers the estimate with every cached pose, as a page that has become faster wouldn't notice otherwise. */
const FADING = 0.999;
/** If `now` stays the same for longer, the game's time stands still, as it does when the server is silent. */
const STILL_MS = 250;
const MOST_ACTORS = 512;

/** The kit of a pose: names begin with its number. */
const kitOf = (name: string): string => name.split(':')[0]!;

/**
 * Caches drawn poses. An arriving crowd needs hundreds of new ones at once, so each frame of the page draws only some
 * of them. If even a single one takes too long, they are drawn between frames.
 */
export class RigFrames extends PixelCache<RigFrame> {
  /** The last pose shown of each character. People who look alike share poses, but don't do the same thing. */
  private readonly seen = new Map<string, string>();
  private now = 0;
  private since = 0;
  private spent = 0;
  /** Estimated time for drawing a pose, high at first, as new pages are slow. */
  private each = MOST_MS;
  /** Poses to be drawn between frames, by character. */
  private readonly wanted = new Map<string, { name: string; draw: () => RigFrame }>();
  private isDrawing = false;

  /** Whether drawing a single pose would make a frame of the page too long. */
  get isSlow(): boolean {
    return this.each > DRAWING_MS;
  }

  /** Adds a pose that was drawn elsewhere. It also serves as the previous pose of `who` if there is none yet. */
  keep(name: string, frame: RigFrame, who: string): void {
    this.set(name, frame);
    if (!this.seen.has(who)) this.seen.set(who, name);
  }

  /**
   * The pose with that name, drawn if necessary. If no time is left in the frame at `now`, it's the previous pose of
   * `who`, or `atRest` if they have turned or changed clothes since.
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
    // Forget an older pose that waits to be drawn, or the character would jump back to it.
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
        // Don't wait for idle time: a starting page has none, and people would glide around in one pose.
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
