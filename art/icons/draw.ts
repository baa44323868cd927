import { INK } from '../kit/color.ts';
import { of, type Tone } from '../kit/palette.ts';
import { alphaAt, blit, enlarge, fill, put, raster, type Raster } from '../kit/raster.ts';
import { Bench } from './bench.ts';
import type { Make } from './items.ts';
import { SHAPES, type ShapeName } from './shapes.ts';
import { SIGNS, type SignName } from './signs.ts';

const ALL = { ...SHAPES, ...SIGNS };

/** A thing or a sign with its two tones. */
export type Sign = readonly [shape: ShapeName | SignName, main: Tone, second: Tone];

const built = ([shape, main, second]: Sign, turn = 0): Bench => {
  const bench = new Bench(turn);
  ALL[shape](bench, of[main], of[second]);
  return bench;
};

/** The cropped picture, at most `most` pixels wide and high. */
export const small = (sign: Sign, most: number): Raster => built(sign).small(most);

export const draw = (make: Make | Sign, turn = 0): Raster => built(make, turn).finish();

/** A sign on a small enamel plate in the tone of its trade. */
export function badge(tone: Tone, sign: Sign): Raster {
  const plate = raster(32, 32);
  const [edge, dark, main, high] = of[tone];
  const square = (inset: number, color: number): void => {
    fill(plate, inset + 1, inset, 30 - inset * 2, 32 - inset * 2, color);
    fill(plate, inset, inset + 1, 32 - inset * 2, 30 - inset * 2, color);
  };
  square(0, INK);
  square(1, main);
  fill(plate, 2, 1, 28, 1, high);
  fill(plate, 1, 2, 1, 28, high);
  square(2, edge);
  for (let y = 3; y < 29; y++)
    for (let x = 3; x < 29; x++) if ((x - 16) ** 2 + (y - 13) ** 2 < 150) put(plate, x, y, dark);
  const thing = built(sign).small(26);
  blit(plate, thing, 16 - Math.ceil(thing.width / 2), 16 - Math.ceil(thing.height / 2));
  return enlarge(plate, 2);
}

/** Reduces a picture to `size` pixels without smoothing, for places that show it small. */
export function shrink(from: Raster, size: number): Raster {
  const to = raster(size, size);
  const step = from.width / size;
  for (let y = 0; y < size; y++)
    for (let x = 0; x < size; x++) {
      const [u, v] = [Math.floor((x + 0.5) * step), Math.floor((y + 0.5) * step)];
      const i = (v * from.width + u) * 4;
      if (alphaAt(from, u, v)) to.data.set(from.data.subarray(i, i + 4), (y * size + x) * 4);
    }
  return to;
}
