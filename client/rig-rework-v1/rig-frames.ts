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

/** A crowd that arrives comes by hundreds of new poses at once: each frame of the page draws some, so that none is long. */
export class RigFrames extends PixelCache<RigFrame> {
  private now = 0;
  private since = 0;
  private spent = 0;

  /** The moment of that name. When the frame at `now` has drawn enough, the one `before` is shown once more. */
  take(name: string, now: number, before: string, draw: () => RigFrame): RigFrame {
    const known = this.get(name);
    if (known) return known;
    const began = performance.now();
    if (now !== this.now || began - this.since > STILL_MS) [this.now, this.since, this.spent] = [now, began, 0];
    const shown = now && this.spent >= DRAWING_MS ? this.get(before) : undefined;
    if (shown) return shown;
    const frame = draw();
    this.spent += performance.now() - began;
    this.set(name, frame);
    return frame;
  }
}
