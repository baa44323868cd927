/*
 * Computes the lift cabin pixel by pixel and takes the dishes from ready emblems, one part for
 * each room. The kitchen part only writes its files, while the lift part also returns the record
 * of its picture, which bind hands to a generated client module.
 */
import { EFFECTS } from '../../icons/emblems.ts';
import { draw } from '../../icons/draw.ts';
import type { Ramp } from '../../kit/color.ts';
import { family, type Output } from '../../kit/output.ts';
import { light, of } from '../../kit/palette.ts';
import { enlarge, fill, put, raster, type Raster } from '../../kit/raster.ts';

/** Pictures in panels of the shelter in Bang Phlat: the dishes of its kitchen, and the inside of its lift. */

const DISHES = { friedRice: 'food-fried-rice', basilRice: 'food-basil-egg', chickenSoup: 'food-chicken-soup' } as const;

const [WIDTH, HEIGHT] = [160, 112];

/** The inside of the lift: three steel walls, a handrail and a lamp. */
function cabin(): Raster {
  const picture = raster(WIDTH, HEIGHT);
  // Steps outside the ramp are held at its ends, so a short ramp does not yield an undefined
  // colour.
  const tone = (ramp: Ramp, step: number): number => ramp[Math.max(0, Math.min(ramp.length - 1, step))]!;
  const [steel, floor, glow] = [of.slate, of.umber, light.warm];
  const [left, right, top, bottom] = [34, WIDTH - 34, 16, HEIGHT - 24];

  for (let y = 0; y < HEIGHT; y++)
    for (let x = 0; x < WIDTH; x++) {
      // inX is 0 at the outer edges and 1 across the back wall, and it slants the ceiling and
      // floor lines. At x = 17 it is 0.5, so the ceiling ends at row 8 and the floor begins below
      // row 99.5.
      const inX = x < left ? x / left : x >= right ? (WIDTH - 1 - x) / (WIDTH - 1 - right) : 1;
      const [ceiling, ground] = [top * inX, HEIGHT - 1 - (HEIGHT - 1 - bottom) * inX];
      if (y < ceiling) put(picture, x, y, tone(steel, 0));
      else if (y > ground)
        put(
          picture,
          x,
          y,
          tone(
            floor,
            (Math.floor((x - WIDTH / 2) / (6 + (y - bottom) / 3)) + Math.floor((y - bottom) / 5)) % 2 ? 1 : 2,
          ),
        );
      else put(picture, x, y, tone(steel, x < left ? 1 : x >= right ? 3 : 2));
    }
  // Seams, rail and lamp are painted over the finished walls, so they must follow the loop.
  for (const x of [left + 30, left + 61]) fill(picture, x, top, 1, bottom - top, tone(steel, 1));
  for (const x of [left, right - 1]) fill(picture, x, top, 1, bottom - top, tone(steel, 0));
  fill(picture, left, 62, right - left, 3, tone(of.silver, 2));
  fill(picture, left, 62, right - left, 1, tone(of.silver, 3));
  fill(picture, left, 65, right - left, 1, tone(steel, 0));
  fill(picture, left, bottom - 5, right - left, 5, tone(steel, 1));
  fill(picture, WIDTH / 2 - 18, 4, 36, 4, tone(glow, 3));
  fill(picture, WIDTH / 2 - 18, 8, 36, 1, tone(glow, 1));
  fill(picture, WIDTH / 2 - 12, top + 6, 24, 13, tone(of.coal, 0));
  fill(picture, WIDTH / 2 - 11, top + 7, 22, 11, tone(of.coal, 1));
  return enlarge(picture, 2);
}

const PARTS: Record<string, (out: Output) => object | void> = {
  kitchen(out) {
    for (const [dish, sign] of Object.entries(DISHES))
      out.picture(`bangphlat-services-v1/${dish}.png`, draw(EFFECTS[sign]!));
  },
  lift: (out) => out.picture('expansion-bangphlat-draft/elevator/cabin.png', cabin()),
};

export default family<object | void>({
  parts: Object.keys(PARTS),
  draw: (part, out) => PARTS[part]!(out),
  bind: ({ lift }, out) =>
    out.module(
      'client/panels/services/lift-cabin.gen.ts',
      'LIFT_CABIN',
      lift as object,
      '{ path: string; sha256: string }',
    ),
});
