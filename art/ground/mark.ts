import { put, raster, type Raster } from '../kit/raster.ts';
import { field } from '../places/ground.ts';
import { Site, TILE } from '../places/site.ts';

/** A picture that is painted into the ground of a district. */
export interface GroundMark {
  picture: Raster;
  /** The pixel that lies on the mark's point of the map. */
  pivot: readonly [x: number, y: number];
  /** Tiles that it covers; flat marks cover none, since people walk over them. */
  size: readonly [across: number, down: number];
  /** Whether it is part of the ground itself, and gets the same light. */
  lies?: boolean;
}

export type Marks = Readonly<Record<string, () => GroundMark>>;

/** A colour and how much of the ground it hides, 0 to 255. */
export type Ink = readonly [color: number, alpha: number] | undefined;

/** A flat mark with its pivot in the middle. `u` runs along x and `v` along y, 36 units to a tile. */
export function decal(across: number, down: number, ink: (u: number, v: number) => Ink): GroundMark {
  const picture = raster(across + down, (across + down) / 2);
  for (let y = 0; y < picture.height; y++)
    for (let x = 0; x < picture.width; x++) {
      const [right, below] = [x + 0.5 - down, y + 0.5];
      const [u, v] = [below + right / 2, below - right / 2];
      const at = u >= 0 && v >= 0 && u < across && v < down ? ink(u, v) : undefined;
      if (at) put(picture, x, y, at[0], at[1]);
    }
  return { picture, pivot: [Math.round(picture.width / 2), Math.round(picture.height / 2)], size: [0, 0], lies: true };
}

/** A thing that stands on the ground, with its pivot at the northern corner. */
export function standing(site: Site): GroundMark {
  const { picture, at } = site.finish();
  const [w, d] = site.footprint;
  return { picture, pivot: at([0, 0, 0]), size: [w / TILE, d / TILE] };
}

interface Course {
  /** Position of the plot's edge in the drawing: distance from the outer side, and height, as quays begin lower. */
  inset?: number;
  up?: number;
}

/** One tile of a fence, wall or the like, for edges along x and along y. */
export function bothWays(
  name: string,
  thick: number,
  height: number,
  build: (site: Site, way: Way) => void,
  { inset = 0, up = 0 }: Course = {},
): Marks {
  const draw = (way: Way) => (): GroundMark => {
    const site = way === 'x' ? new Site(TILE, thick, height, 16) : new Site(thick, TILE, height, 16);
    build(site, way);
    const { picture, at } = site.finish();
    return { picture, pivot: at(way === 'x' ? [0, inset, up] : [inset, 0, up]), size: [0, 0] };
  };
  return { [`${name}-x`]: draw('x'), [`${name}-y`]: draw('y') };
}
export type Way = 'x' | 'y';

/** A ragged spot: `level` falls from 1 in its middle to 0 at its edge. */
export function blot(size: number, seed: string, ink: (level: number, u: number, v: number) => Ink): GroundMark {
  const rough = field(size, 5, seed);
  const fine = field(size, 17, `${seed}fine`);
  return decal(size, size, (u, v) => {
    const away = Math.hypot(u - size / 2, v - size / 2) / (size / 2);
    const level = 1 - away - (rough(u, v) - 0.5) * 0.9 - (fine(u, v) - 0.5) * 0.35;
    return away < 0.98 && level > 0 ? ink(Math.min(1, level), u, v) : undefined;
  });
}
