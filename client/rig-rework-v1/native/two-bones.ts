import type { Vec2 } from '../../pixels/curve.ts';

/**
 * The joint between two bones whose outer ends are `length` apart in the direction (ux, uy). The sign of `bend` is the
 * side to which the joint bends, and its amount is how much of that is visible.
 */
export function middleJoint(
  [x, y]: Vec2,
  [ux, uy]: Vec2,
  length: number,
  [upper, lower]: readonly [number, number],
  bend: number,
): Vec2 {
  const along = (upper ** 2 - lower ** 2 + length ** 2) / (2 * length);
  const out = Math.sqrt(Math.max(0, upper ** 2 - along ** 2)) * bend;
  return [x + along * ux - out * uy, y + along * uy + out * ux];
}
