/*
 * Paints flat signs by handing `decal` a function that names the ink for each point of the ground.
 * Each sign measures the point from its own centre or edges and then tests its shapes in order:
 * the first test that returns decides, and undefined leaves the ground bare. Apart from the
 * garland, the signs share one wear test, whose spots depend on the seed.
 */
import { mix, type Ramp } from '../kit/color.ts';
import { letters } from '../kit/font.ts';
import { chance } from '../kit/chance.ts';
import { field } from '../places/ground.ts';
import { decal, type GroundMark } from './mark.ts';

/** Simple signs painted on the ground, in worn colours. */

const wornBy = (seed: string, size: number): ((u: number, v: number) => boolean) => {
  const rough = field(size, 29, seed);
  return (u, v) => rough(u, v) > 0.8;
};

/** A cross on a round field, as on the roof of a field hospital. */
export const crossed = (size: number, cross: number, ground: number) => (): GroundMark => {
  const worn = wornBy('cross', size);
  return decal(size, size, (u, v) => {
    const [a, b] = [Math.abs(u - size / 2) / size, Math.abs(v - size / 2) / size];
    if (Math.hypot(a, b) > 0.49 || worn(u, v)) return undefined;
    // With a size of 100 the arms are 22 wide and 68 long, within a disc of radius 49.
    const inside = (a < 0.11 && b < 0.34) || (b < 0.11 && a < 0.34);
    return [inside ? cross : ground, inside ? 190 : 95];
  });
};

/** A warning sign of three rings that open outwards. */
const warning = (size: number, color: number, seed: string): GroundMark => {
  const worn = wornBy(seed, size);
  return decal(size, size, (u, v) => {
    const [x, y] = [(u - size / 2) / (size / 2), (v - size / 2) / (size / 2)];
    const away = Math.hypot(x, y);
    if (away > 0.98 || worn(u, v)) return undefined;
    if (away > 0.9) return [color, 150];
    const horn = [0, 1, 2].some((i) => {
      // The first ring lies at -135°, where u and v are both negative: the top of the picture. The
      // others follow in steps of 120°.
      const turn = (i / 3) * Math.PI * 2 - Math.PI * 0.75;
      const [cx, cy] = [Math.cos(turn), Math.sin(turn)];
      const ring = Math.hypot(x - cx * 0.42, y - cy * 0.42);
      // The hole sits 0.1 further out than its disc. Along the axis the wall is 0.21 thick on the
      // inner side but 0.01 on the outer (0.80 against 0.79), so the ring looks open there.
      const gap = Math.hypot(x - cx * 0.52, y - cy * 0.52);
      return ring < 0.38 && gap > 0.27;
    });
    return away > 0.1 && horn ? [color, 165] : undefined;
  });
};
export const trefoil = Object.assign((size: number, color: number) => () => warning(size, color, 'trefoil'), {
  small: (size: number, color: number) => (seed: string) => warning(size, color, seed),
});

/** A garland of blossoms. */
export const garland =
  (tones: readonly number[], white: number) =>
  (seed: string): GroundMark => {
    const random = chance(seed);
    const [wide, lean] = [8 + random() * 4, random() * 0.6 + 0.75];
    return decal(36, 36, (u, v) => {
      const [x, y] = [(u - 18) * lean, v - 18 + Math.sin(u / 4) * 1.5];
      const away = Math.hypot(x, y) - wide;
      if (Math.abs(away) > 2.6) return undefined;
      // An angle of exactly π gives bead 18; the remainders below fold it back into range. `tones`
      // needs at least one colour.
      const bead = Math.floor(((Math.atan2(y, x) + Math.PI) / (Math.PI * 2)) * 18);
      if (away > 1.7) return [0x1a1f1c, 110];
      return [bead % 6 === 0 ? white : mix(tones[bead % tones.length]!, 0x3a2d2c, 0.2), 235];
    });
  };

/** A shop's board that fell from its wall. */
export const lyingSign =
  (text: string, [line, dark, mid]: Ramp, ink: Ramp) =>
  (): GroundMark => {
    const { width, height, cover } = letters(text, 34);
    const [w, h] = [Math.ceil(width) + 14, 38];
    const worn = wornBy(text, w);
    const top = Math.round((h - height) / 2);
    return decal(w, h, (u, v) => {
      // The broken corner has to come before the border, or the frame would be drawn across the
      // gap.
      if (u > w - 12 && v > h - 4 - (w - u) / 2) return undefined;
      if (u < 1.5 || v < 1.5 || u > w - 2.5 || v > h - 2.5) return [line, 255];
      if (u < 3 || v < 3) return [ink[1], 255];
      const [x, y] = [Math.floor(u - 7), Math.floor(v - top)];
      const written = x >= 0 && y >= 0 && x < width && y < height && cover[y * width + x]! > 0.45;
      if (written && !worn(u, v)) return [ink[1], 255];
      // Swapping u and v puts the board's worn patches elsewhere than those of the letters.
      return [worn(v, u) ? mix(dark, 0x3a3232, 0.5) : mix(dark, mid, 0.4), 255];
    });
  };
