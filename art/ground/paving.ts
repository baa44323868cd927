import { chance } from '../kit/chance.ts';
import { mix } from '../kit/color.ts';
import { field, type Tones } from '../places/ground.ts';
import { decal, type GroundMark } from './mark.ts';

/** Floors of the districts, one tile each. They are slightly larger, so that neighbours have no gap between them. */

type Floor = (seed: string) => GroundMark;

const SIZE = 36;
/** Light and dark areas, the same in all tiles of a floor. */
const clouds = field(SIZE, 3, 'one floor');

/** Pairs of bricks in alternating directions. */
export const pavers =
  ([dark, mid, light]: Tones, joint: number): Floor =>
  (seed) => {
    const random = chance(seed);
    const tones = Array.from({ length: 18 }, () => [dark, mid, mid, light][Math.floor(random() * 4)]!);
    return decal(SIZE + 1, SIZE + 1, (u, v) => {
      const [a, b] = [Math.floor(u / 12) % 3, Math.floor(v / 12) % 3];
      const turned = (a + b) % 2 === 1;
      const [along, across] = turned ? [v % 12, u % 12] : [u % 12, v % 12];
      if (along < 1 || across % 6 < 1) return [joint, 255];
      return [tones[(a * 3 + b) * 2 + (across < 6 ? 0 : 1)]!, 255];
    });
  };

/** Old cement tiles with a star in each, worn where people stood. */
export const patterned =
  (ground: Tones, figure: number): Floor =>
  (seed) => {
    const worn = field(SIZE, 5, seed);
    return decal(SIZE + 1, SIZE + 1, (u, v) => {
      const [a, b] = [Math.abs((u % 18) - 9), Math.abs((v % 18) - 9)];
      if (a > 8.2 || b > 8.2) return [ground[0], 255];
      const star = a + b < 4 || (a + b > 9.5 && a + b < 12);
      const tone = clouds(u, v) > 0.55 ? ground[2] : ground[1];
      return [star && worn(u, v) < 0.66 ? mix(tone, figure, 0.75) : tone, 255];
    });
  };

/** Large slabs with grass in the joints, and over some slabs. */
export const grown =
  ([dark, mid, light]: Tones, grass: Tones, share = 0.2): Floor =>
  (seed) => {
    const random = chance(seed);
    const fine = field(SIZE, 9, seed);
    const slabs = Array.from({ length: 4 }, () => random());
    return decal(SIZE + 1, SIZE + 1, (u, v) => {
      const [a, b] = [u % 18, v % 18];
      const slab = slabs[Math.min(1, Math.floor(v / 18)) * 2 + Math.min(1, Math.floor(u / 18))]!;
      const rim = Math.min(a, b, 18 - a, 18 - b);
      if (rim < 0.8 + fine(u, v) * 1.8 || (slab < share && fine(v, u) > 0.5))
        return [grass[Math.floor(fine(u + 7, v) * 3)]!, 255];
      return [slab > 0.8 ? light : slab > 0.4 ? mid : mix(mid, dark, 0.6), 255];
    });
  };

/** Shallow water over mud, for canals that are almost dry. */
export const shallows =
  ([bed, water, sky]: Tones): Floor =>
  (seed) => {
    const fine = field(SIZE, 6, seed);
    const random = chance(seed);
    const glints = Array.from(
      { length: 3 },
      () => [14 + random() * 44, (random() - 0.5) * 26, 3 + random() * 5] as const,
    );
    return decal(SIZE + 1, SIZE + 1, (u, v) => {
      const deep = clouds(u, v) * 0.6 + fine(u, v) * 0.4;
      if (glints.some(([row, at, long]) => Math.abs(u + v - row) < 1 && Math.abs((u - v) / 2 - at) < long))
        return [mix(water, sky, 0.55), 255];
      return [deep < 0.36 ? mix(water, bed, 0.7) : deep > 0.64 ? mix(water, sky, 0.1) : water, 255];
    });
  };
