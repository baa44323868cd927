import type { Vec2 } from '../../pixels/curve.ts';
import { alphaOf, type Layer } from '../../pixels/layer.ts';

/** The part of a crowbar that glows: the pixel farthest behind the grip, seen from the tip. */
export function crowbarAuraHead({ width, pixels }: Layer, grip: Vec2, tip: Vec2): Vec2 {
  const [dx, dy] = [tip[0] - grip[0], tip[1] - grip[1]];
  let head = grip;
  let lowest = 0;
  pixels.forEach((color, i) => {
    if (!alphaOf(color)) return;
    const [x, y] = [i % width, Math.floor(i / width)];
    const score = (x - grip[0]) * dx + (y - grip[1]) * dy;
    if (score >= lowest) return;
    lowest = score;
    head = [x, y];
  });
  return head;
}
