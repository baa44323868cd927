import type { Point } from '../../../shared/types/world.ts';
import type { DrawRecord } from '../surface.ts';

/** First pictures take at most as long as this in a frame, or as all the rest of it where frames are slow. */
const ROOM_MS = 8;
/** However slow the device, somebody comes with every frame. */
const LEAST = 2;
/** Whoever takes less time than this was not seen after all. */
const SEEN_MS = 0.2;
/** What the next ones take is guessed from those before. */
const WEIGHT = 0.2;

/**
 * Somebody's first picture is put together when it is drawn. Whoever walks into a full square would stand still until all
 * are there, so they come frame by frame, the nearest first.
 */
export class Newcomers {
  private each = 2;

  /** Those of the arriving whom this frame has time for; `frameMs` is what the last one took. */
  admit(arriving: DrawRecord[], from: Point, frameMs: number): readonly DrawRecord[] {
    const room = Math.max(LEAST, Math.floor(Math.max(ROOM_MS, frameMs / 2) / this.each));
    if (arriving.length <= room) return arriving;
    const away = ({ position: at }: DrawRecord): number => (at ? Math.hypot(at.x - from.x, at.y - from.y) : 0);
    return arriving.sort((a, b) => away(a) - away(b)).slice(0, room);
  }

  show(draw: () => void): void {
    const began = performance.now();
    draw();
    const took = performance.now() - began;
    if (took > SEEN_MS) this.each += (took - this.each) * WEIGHT;
  }
}
