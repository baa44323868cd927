import type { Vec2 } from './curve.ts';
import type { Affine } from './layer.ts';

/** Affine transformations. */

export const STILL: Affine = [1, 0, 0, 1, 0, 0];

export const moved = (dx: number, dy: number): Affine => [1, 0, 0, 1, dx, dy];

export const linear = (a: number, b: number, c: number, d: number): Affine => [a, b, c, d, 0, 0];

export const rotated = (angle: number): Affine =>
  linear(Math.cos(angle), Math.sin(angle), -Math.sin(angle), Math.cos(angle));

/** Combines transformations; the last one is applied first, as on a canvas. */
export function chain(...maps: readonly Affine[]): Affine {
  let [a, b, c, d, e, f] = maps[0] ?? STILL;
  for (const [a2, b2, c2, d2, e2, f2] of maps.slice(1))
    [a, b, c, d, e, f] = [
      a * a2 + c * b2,
      b * a2 + d * b2,
      a * c2 + c * d2,
      b * c2 + d * d2,
      a * e2 + c * f2 + e,
      b * e2 + d * f2 + f,
    ];
  return [a, b, c, d, e, f];
}

export const mapped = ([a, b, c, d, e, f]: Affine, [x, y]: Vec2): Vec2 => [a * x + c * y + e, b * x + d * y + f];

/** Moves the point `from` to `to` and transforms everything around it by `around`. */
export const pinned = (from: Vec2, to: Vec2, around: Affine): Affine =>
  chain(moved(to[0], to[1]), around, moved(-from[0], -from[1]));

/** Maps a bone of a picture onto a posed one: rotated, stretched along its length, and `width` times as thick. */
export function ontoBone(from: Vec2, to: Vec2, posedFrom: Vec2, posedTo: Vec2, width = 1): Affine {
  const [x, y] = [to[0] - from[0], to[1] - from[1]];
  const [px, py] = [posedTo[0] - posedFrom[0], posedTo[1] - posedFrom[1]];
  const stretched = linear(Math.hypot(px, py) / Math.hypot(x, y), 0, 0, width);
  return pinned(from, posedFrom, chain(rotated(Math.atan2(py, px)), stretched, rotated(-Math.atan2(y, x))));
}
