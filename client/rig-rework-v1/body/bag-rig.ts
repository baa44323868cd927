import type { Vec2 } from '../../pixels/curve.ts';
import { blank, type Box, bounds, FRAME, lay, type Layer, stretch } from '../../pixels/layer.ts';
import { countSeen } from '../../pixels/rows.ts';

/** A bag as worn by a figure that faces the viewer: the pack behind the back, its straps over the chest. */
export interface BagRig {
  rear: Layer;
  front: Layer;
  /** Where it hangs, between the shoulders. */
  anchor: Vec2;
  /** Number of pixels of the bag, and of the straps that were cut from it. */
  opaque: number;
  strapPixels: number;
  rearBounds?: Box;
  strapBounds?: readonly Box[];
}

const ANCHOR: Vec2 = [96, 60];
/** Every pack fills the same area of the back, whatever the size of its picture. */
const PACK: Box = [80, 52, 33, 49];
const STRAPS: readonly Box[] = [
  [82, 55, 3, 44],
  [108, 55, 3, 44],
];

export function makeBagRig(layers: readonly { image: Layer; z: number }[]): BagRig {
  const bag = blank();
  for (const { image } of [...layers].sort((a, b) => a.z - b.z)) lay(bag, image);
  const box = bounds(bag);
  const [rear, front] = [blank(), blank()];
  if (!box) return { rear, front, anchor: ANCHOR, opaque: 0, strapPixels: 0 };
  stretch(rear, bag, box, PACK);
  for (const strap of STRAPS) cutStrap(front, bag, box, strap);
  return {
    rear,
    front,
    anchor: ANCHOR,
    opaque: countSeen(bag),
    strapPixels: countSeen(front),
    rearBounds: PACK,
    strapBounds: STRAPS,
  };
}

/** Makes a strap of the colours near the bag's edge, row by row. */
function cutStrap(front: Layer, bag: Layer, [left, top, width, height]: Box, [x, y, wide, high]: Box): void {
  const [right, bottom] = [left + width - 1, top + height - 1];
  const inside = Math.min(3, right - left);
  const column = x < 96 ? left + inside : right - inside;
  for (let r = 0; r < high; r++) {
    const row = Math.min(bottom, top + Math.round((r / (high - 1)) * (bottom - top)));
    const color = nearestInRow(bag, row, column, left, right);
    if (color) front.pixels.fill(color, (y + r) * FRAME + x, (y + r) * FRAME + x + wide);
  }
}

function nearestInRow({ pixels }: Layer, row: number, column: number, left: number, right: number): number {
  for (let far = 0; far <= right - left; far++)
    for (const x of [column - far, column + far])
      if (x >= left && x <= right && pixels[row * FRAME + x]) return pixels[row * FRAME + x]!;
  return 0;
}
