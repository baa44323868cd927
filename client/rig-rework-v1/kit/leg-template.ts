import { clamp } from '../../pixels/curve.ts';
import type { Side } from '../../renderer/facing.ts';
import { alphaOf, blank, FRAME, type Layer } from '../../pixels/layer.ts';

const HIP = 136;
const KNEE = 153;
const ANKLE = 175;
const REACH = 3;

/** The columns in which a leg can be, and its middle if the body doesn't show it. */
const SPANS: Readonly<Record<Side | 'both', readonly [left: number, right: number, axis: number]>> = {
  l: [65, 95, 87],
  r: [96, 124, 106],
  both: [65, 124, 96],
};

/** One leg of a dressed figure, straightened on the frame's middle; `both` for profiles, where one hides the other. */
export function profileLegTemplate(source: Layer, hint: Layer, side: Side | 'both'): Layer {
  const [left, right, fallback] = SPANS[side];
  const middle = (top: number, otherwise: number): number => {
    let [sum, count] = [0, 0];
    for (let y = top; y < top + 4; y++)
      for (let x = left; x <= right; x++)
        if (alphaOf(hint.pixels[y * FRAME + x]!)) {
          sum += x;
          count++;
        }
    return count ? sum / count : otherwise;
  };
  const ankle = middle(173, fallback);
  const hip = middle(136, ankle);

  const leg = blank();
  for (let y = HIP; y < ANKLE; y++) {
    const centre = ankle + ((hip - ankle) * (ANKLE - y)) / 39;
    const half = y < KNEE ? 7 : 5;
    for (let x = Math.ceil(centre - half); x <= Math.floor(centre + half); x++) {
      const column = Math.round(96 + x - centre);
      leg.pixels[y * FRAME + column] = nearest(source, x, y);
    }
  }
  return leg;
}

/** The colour of the nearest visible pixel of the leg. */
function nearest({ pixels }: Layer, x: number, y: number): number {
  let [best, color] = [Infinity, 0];
  for (let row = Math.max(HIP, y - REACH); row <= Math.min(ANKLE - 1, y + REACH); row++)
    for (let column = clamp(x - REACH, 0, FRAME); column <= Math.min(FRAME - 1, x + REACH); column++) {
      const found = pixels[row * FRAME + column]!;
      const far = (row - y) ** 2 + (column - x) ** 2;
      if (far < best && alphaOf(found)) [best, color] = [far, found];
    }
  return color;
}
