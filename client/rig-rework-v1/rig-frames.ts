import { trimOldest } from '../kit/oldest.ts';
import { PixelCache } from '../renderer/images/pixel-cache.ts';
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
/** No frame takes so long: the game's time stands still, as it does when the server is silent. */
const STILL_MS = 250;
const MOST_ACTORS = 512;

/** A crowd that arrives comes by hundreds of new poses at once: each frame of the page draws some, so that none is long. */
export class RigFrames extends PixelCache<RigFrame> {
  /** The moment in which each was seen last: people who look alike share their moments, but not what they are doing. */
  private readonly seen = new Map<string, string>();
  private now = 0;
  private since = 0;
  private spent = 0;

  /** The moment of that name. When the frame at `now` has drawn enough, `who` is seen as before once more. */
  take(name: string, now: number, who: string, draw: () => RigFrame): RigFrame {
    let frame = this.get(name);
    if (!frame) {
      const began = performance.now();
      if (now !== this.now || began - this.since > STILL_MS) [this.now, this.since, this.spent] = [now, began, 0];
      const before = now && this.spent >= DRAWING_MS ? this.get(this.seen.get(who) ?? '') : undefined;
      if (before) return before;
      frame = draw();
      this.spent += performance.now() - began;
      this.set(name, frame);
    }
    this.seen.set(who, name);
    trimOldest(this.seen, MOST_ACTORS);
    return frame;
  }
}
