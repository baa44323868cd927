import { INK } from '../kit/color.ts';
import { outline, put, raster, type Raster } from '../kit/raster.ts';
import type { Panel } from './panel.ts';

type Spot = readonly [x: number, y: number];

/**
 * A wall as one panel that the game stretches between two points. Its foot runs from `left` to `right` in the picture,
 * and a little beyond both, so that neighbours overlap. Walls that fall to the right face the lamps, and are lighter.
 */
export function slanted(panel: Panel, left: Spot, right: Spot, size = 256, rim = 5): Raster {
  const picture = raster(size, size);
  const slope = (right[1] - left[1]) / (right[0] - left[0]);
  const tone = slope > 0 ? 2 : 1;
  const reach = panel.width - (right[0] - left[0]);
  const start = left[0] - Math.floor(reach / 2);
  for (let u = 0; u < panel.width; u++) {
    const x = start + u;
    const foot = Math.round(left[1] + (x - left[0]) * slope);
    for (let v = 0; v < panel.height; v++) {
      const cell = panel.at(u, v);
      if (cell) put(picture, x, foot - 1 - v, cell[0][Math.max(0, Math.min(3, tone + cell[1]))]!);
    }
    const top = panel.at(u, panel.height - 1);
    if (top) for (let k = 0; k < rim; k++) put(picture, x, foot - 1 - panel.height - k, top[0][3]);
  }
  return outline(picture, INK);
}
