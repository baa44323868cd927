import type { Point } from '../../../shared/types/world.ts';
import type { DrawRecord } from '../surface.ts';

/** Milliseconds per frame for drawing new people, or what remains of slower frames. */
const ROOM_MS = 8;
/** Minimum number of new people per frame. */
const LEAST = 2;
/** People drawn faster than this weren't visible. */
const SEEN_MS = 0.2;
/** Weight of a new measurement in the estimated duration. */
const WEIGHT = 0.2;

/**
 * Drawing somebody for the first time is slow. To avoid a long pause when the player enters a crowd, new people appear
 * over several frames, the nearest first.
 */
export class Newcomers {
  private each = 2;
  private lastMs = 0;
  /** What is left of the time for this frame. */
  private left = 0;

  /** The new people to draw in this frame; `frameMs` is the duration of the last one. */
  admit(arriving: DrawRecord[], from: Point, frameMs: number): readonly DrawRecord[] {
    // The page's first frame has enough to do: the city is seen, and everybody comes with the next one.
    if (!frameMs) return [];
    // A single frame may be long for any reason.
    this.left = Math.max(ROOM_MS, Math.min(frameMs, this.lastMs) / 2);
    this.lastMs = frameMs;
    const room = Math.max(LEAST, Math.floor(this.left / this.each));
    if (arriving.length <= room) return arriving;
    const away = ({ position: at }: DrawRecord): number => (at ? Math.hypot(at.x - from.x, at.y - from.y) : 0);
    return arriving.sort((a, b) => away(a) - away(b)).slice(0, room);
  }

  /** Draws somebody new; returns false if those before took all of the time, and the next frame must do it. */
  show(draw: () => void): boolean {
    if (this.left <= 0) return false;
    const began = performance.now();
    draw();
    const took = performance.now() - began;
    this.left -= took;
    if (took > SEEN_MS) this.each += (took - this.each) * WEIGHT;
    return true;
  }
}
