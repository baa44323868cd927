import { INK, type Ramp } from '../kit/color.ts';
import { blit, bounds, crop, enlarge, raster, type Raster } from '../kit/raster.ts';
import { Stage, add, scale, unit, type Paint, type Vec, type View } from '../kit/solid.ts';
import { block } from '../people/doings/carried.ts';

const TILT = 0.42;
const VIEW: View = {
  right: [1, 0, 0],
  down: [0, Math.sin(TILT), -Math.cos(TILT)],
  near: [0, Math.cos(TILT), Math.sin(TILT)],
  light: unit([-0.5, 0.55, 0.75]),
};

const SIZE = 32;

/**
 * Builds the picture of an item from solids: x runs to the right, y towards the viewer, z up, and the origin is the
 * middle of the picture. It is only about 30 pixels wide, so shapes should be few and bold.
 */
export class Bench {
  readonly stage: Stage;
  private parts = 0;

  /** `turn` is the angle in radians by which the item is seen from another side. */
  constructor(turn = 0) {
    const [c, s] = [Math.cos(turn), Math.sin(turn)];
    const round = ([x, y, z]: Vec): Vec => [x * c - y * s, x * s + y * c, z];
    const { right, down, near, light } = VIEW;
    this.stage = new Stage(
      SIZE * 3,
      SIZE * 3,
      { right: round(right), down: round(down), near: round(near), light: round(light) },
      SIZE * 1.5,
      SIZE * 1.5,
    );
  }

  private skin(ramp: Ramp, paint?: Paint) {
    return { ramp, part: ++this.parts, ...(paint ? { paint } : {}) };
  }

  /** Merges the next solid with the previous one, without a line between them. */
  join(): this {
    this.parts--;
    return this;
  }

  tube(from: Vec, to: Vec, r: number, ramp: Ramp, end = r, paint?: Paint): this {
    this.stage.limb(from, to, r, end, this.skin(ramp, paint));
    return this;
  }

  ball(at: Vec, r: number, ramp: Ramp, high = r, deep = r, paint?: Paint): this {
    this.stage.ball(at, [r, 0, 0], [0, deep, 0], [0, 0, high], this.skin(ramp, paint));
    return this;
  }

  /** An upright drum from one height to another, wider or narrower at its top. */
  drum(low: number, high: number, r: number, ramp: Ramp, top = r, x = 0, y = 0): this {
    const slope = (r - top) / (high - low);
    const ways = Array.from({ length: 16 }, (_, i): [number, number] => [
      Math.cos((i * Math.PI) / 8),
      Math.sin((i * Math.PI) / 8),
    ]);
    const planes: [Vec, number][] = ways.map(([c, s]) => [[c, s, slope], c * x + s * y + r + slope * low]);
    const corners = ways.flatMap(([c, s]): Vec[] => [
      [x + c * r * 1.03, y + s * r * 1.03, low],
      [x + c * top * 1.03, y + s * top * 1.03, high],
    ]);
    this.stage.hull([...planes, [[0, 0, 1], high], [[0, 0, -1], -low]], corners, this.skin(ramp));
    return this;
  }

  /** A box by its middle and half sizes, turned about the upright axis. */
  box(at: Vec, w: number, d: number, h: number, ramp: Ramp, turn = 0.5, paint?: Paint): this {
    const [c, s] = [Math.cos(turn), Math.sin(turn)];
    block(this.stage, at, [c * w, -s * w, 0], [s * d, c * d, 0], [0, 0, h], this.skin(ramp, paint));
    return this;
  }

  /** A gabled roof over half sizes w and d, turned like a box; its ridge runs along d. */
  roof(z: number, w: number, d: number, h: number, ramp: Ramp, turn = 0.5): this {
    const [c, s] = [Math.cos(turn), Math.sin(turn)];
    const spot = (a: number, b: number, up: number): Vec => [c * a + s * b, -s * a + c * b, up];
    const planes: [Vec, number][] = [
      [spot(h, 0, w), w * (z + h)],
      [spot(-h, 0, w), w * (z + h)],
      [spot(0, 1, 0), d],
      [spot(0, -1, 0), d],
      [[0, 0, -1], -z],
    ];
    const corners = [-d, d].flatMap((b) => [spot(-w, b, z), spot(w, b, z), spot(0, b, z + h)]);
    this.stage.hull(planes, corners, this.skin(ramp));
    return this;
  }

  /** A flat thing that leans towards the viewer. */
  slab(at: Vec, w: number, h: number, ramp: Ramp, thick = 1, lean = 0.35, paint?: Paint): this {
    const up: Vec = [0, -Math.sin(lean) * h, Math.cos(lean) * h];
    block(
      this.stage,
      at,
      [w, 0, 0],
      scale(unit([0, Math.cos(lean), Math.sin(lean)]), thick),
      up,
      this.skin(ramp, paint),
    );
    return this;
  }

  /** A ring that faces the viewer. */
  ring(at: Vec, r: number, thick: number, ramp: Ramp, squash = 1, from = 0, to = Math.PI * 2): this {
    const steps = 18;
    const part = this.skin(ramp);
    const spot = (turn: number): Vec => add(at, [Math.cos(turn) * r, 0, Math.sin(turn) * r * squash]);
    for (let i = 0; i < steps; i++)
      this.stage.limb(
        spot(from + ((to - from) * i) / steps),
        spot(from + ((to - from) * (i + 1)) / steps),
        thick,
        thick,
        part,
      );
    return this;
  }

  dot(at: Vec, ramp: Ramp, w = 1, h = 1): this {
    this.stage.dab(at, ramp, w, h, 40);
    return this;
  }

  /** The cropped picture, reduced to at most `most` pixels in width and height. */
  small(most = SIZE): Raster {
    const whole = this.stage.develop(INK, 1.2);
    const cut = crop(whole, bounds(whole));
    const scale = Math.min(1, most / Math.max(cut.width, cut.height));
    if (scale === 1) return cut;
    const to = raster(Math.round(cut.width * scale), Math.round(cut.height * scale));
    for (let y = 0; y < to.height; y++)
      for (let x = 0; x < to.width; x++) {
        const from = (Math.floor((y + 0.5) / scale) * cut.width + Math.floor((x + 0.5) / scale)) * 4;
        to.data.set(cut.data.subarray(from, from + 4), (y * to.width + x) * 4);
      }
    return to;
  }

  /** The item in the middle of a square of `size` pixels, enlarged. */
  picture(size: number, times: number): Raster {
    const cut = this.small(size);
    const icon = raster(size, size);
    blit(icon, cut, Math.round((size - cut.width) / 2), Math.round((size - cut.height) / 2));
    return enlarge(icon, times);
  }

  /** The icon: doubled to 64 pixels. */
  finish(): Raster {
    return this.picture(SIZE, 2);
  }
}
