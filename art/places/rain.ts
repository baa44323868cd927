import { chance } from '../kit/chance.ts';
import { green, mix, red } from '../kit/color.ts';
import { colorAt, put, type Raster } from '../kit/raster.ts';
import type { Mood } from './vista.ts';

/** A rainy night without a moon, whose clouds are lit by the city. */
export const RAIN: Mood = {
  sky: [0x0a1022, 0x111a33, 0x1b2443, 0x2c2c52, 0x463556],
  air: 0x16213f,
  depth: 0.42,
  stars: 1,
};

/** Height in pixels from which a thing counts as a wall and is reflected; lower ones are lamps in the air. */
const WALL = 12;

/** Reflects lights in the wet ground below them. `ground` is the same picture without anything on it. */
export function wet(picture: Raster, ground: Raster, horizon: number): Raster {
  for (let x = 0; x < picture.width; x++) {
    let glow = 0;
    let strength = 0;
    let thing = 0;
    for (let y = horizon; y < picture.height; y++) {
      const color = colorAt(picture, x, y);
      if (color !== colorAt(ground, x, y)) {
        thing += 1;
        if (red(color) > 215 && green(color) > 120) [glow, strength] = [color, 1];
        else strength *= 0.988;
        continue;
      }
      if (thing && thing < WALL) strength = 0;
      thing = 0;
      strength *= 0.977;
      const ripple = Math.sin(y * 1.7 + Math.sin(x / 5) * 2) > -0.2 ? 0.5 : 0.18;
      if (strength > 0.04) put(picture, x, y, mix(color, glow, strength * ripple));
    }
  }
  return picture;
}

/** Drops near and far, and the rings that they leave on the ground. */
export function rain(picture: Raster, horizon: number): Raster {
  const next = chance('rain');
  const { width, height } = picture;
  for (let drop = 0; drop < (width * height) / 900; drop++) {
    const [x, y, near] = [Math.floor(next() * width), Math.floor(next() * height), next()];
    for (let at = 0; at < 6 + near * 16; at++) put(picture, x - Math.floor(at / 4), y + at, 0xb9cfe6, 26 + near * 40);
  }
  for (let ring = 0; ring < width / 4; ring++) {
    const [x, y] = [Math.floor(next() * width), horizon + Math.floor(next() * (height - horizon))];
    for (const [a, b] of [
      [-2, 0],
      [-1, -1],
      [0, -1],
      [1, -1],
      [2, 0],
      [0, 1],
    ] as const)
      put(picture, x + a, y + b, 0xb9cfe6, 54);
  }
  return picture;
}
