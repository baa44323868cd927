import { chance } from '../kit/chance.ts';
import { glow, type Ramp } from '../kit/color.ts';
import { of } from '../kit/palette.ts';
import { type Opening, window } from './facade.ts';
import type { Panel } from './panel.ts';

/** Walls of houses that nobody has lived in since the city fell. */

/** Power has been gone for long: panes are dark, broken or boarded up. */
export const dead =
  (frame: Ramp, seed: number) =>
  (column: number, floor: number): Opening => {
    const roll = chance(`${seed}.${column}.${floor}`)();
    return { frame, boarded: roll < 0.16, broken: roll > 0.6 };
  };

export interface Rows {
  from?: number;
  floors: number;
  floor: number;
  sill: number;
  w: number;
  h: number;
  step: number;
  start?: number;
  end?: number;
  how: (column: number, floor: number) => Opening;
}

export function windows(
  panel: Panel,
  { from = 0, floors, floor, sill, w, h, step, start = 8, end = 4, how }: Rows,
): Panel {
  for (let f = from; f < floors; f++)
    for (let c = 0, u = start; u + w < panel.width - end; c++, u += step)
      window(panel, u, f * floor + sill, w, h, how(c, f));
  return panel;
}

export const SOOT = glow(0x14151d);

/** Black above a window from which it burned. */
export function burnt(panel: Panel, u: number, v: number, w: number): void {
  panel.rect(u, v, w, 22, SOOT);
  for (let i = 0; i < w; i++)
    panel.rect(u + i, v + 22, 1, 10 + ((i * 7) % 13) - Math.abs(i - w / 2) * 0.5, of.coal, -1);
}
