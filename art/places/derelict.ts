/*
 * Gives houses their decay: dark windows, soot, holes and moss in roofs, puddles on flat ones. The
 * variation comes from seeds or cell numbers, so the same arguments ask for the same pattern. dead
 * makes the function that windows calls for the state of an opening, and burnt is then painted
 * over the finished windows. ruined wraps another roof function and hands it the cells it leaves
 * alone, while neglected returns a complete panel.
 */
import { chance } from '../kit/chance.ts';
import { glow, type Ramp } from '../kit/color.ts';
import { of } from '../kit/palette.ts';
import { type Opening, window } from './facade.ts';
import { Panel, type Swatch } from './panel.ts';

/** Walls and roofs of abandoned houses. */

/** Dark windows, some of them broken or boarded up. */
export const dead =
  (frame: Ramp, seed: number) =>
  (column: number, floor: number): Opening => {
    // One roll sets both flags, so an opening is never boarded and broken at once: 0.1 boards it,
    // 0.4 leaves whole dark glass, 0.8 breaks it.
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
  // floors is the end of the range, not a count: from 1 and floors 4 give 1, 2 and 3. On a panel
  // 100 wide with w 18, step 27, start 12 and end 4, windows stand at 12, 39 and 66, as one at 93
  // would pass 96.
  for (let f = from; f < floors; f++)
    for (let c = 0, u = start; u + w < panel.width - end; c++, u += step)
      window(panel, u, f * floor + sill, w, h, how(c, f));
  return panel;
}

export const SOOT = glow(0x14151d);

/** Soot above a burnt-out window. */
export function burnt(panel: Panel, u: number, v: number, w: number): void {
  panel.rect(u, v, w, 22, SOOT);
  // Uneven columns, lower towards the sides. With w 18 the first is 5.5 high and the one at i = 9
  // is 21; at w 40 the first would shrink to 0.
  for (let i = 0; i < w; i++)
    panel.rect(u + i, v + 22, 1, 10 + ((i * 7) % 13) - Math.abs(i - w / 2) * 0.5, of.coal, -1);
}

type Roof = (u: number, v: number) => Swatch;

/** The same number from 0 to 1 for the same cell. */
const hash = (a: number, b: number): number => {
  // Without the added 31 and 17, cell 0, 0 would come out as exactly 0.
  let mixed = Math.imul(a + 31, 0x27d4eb2d) ^ Math.imul(b + 17, 0x165667b1);
  mixed = Math.imul(mixed ^ (mixed >>> 15), 0x85ebca6b);
  return ((mixed ^ (mixed >>> 13)) >>> 0) / 4_294_967_296;
};

/** Adds holes and moss to a pitched roof. */
export const ruined =
  (roof: Roof): Roof =>
  (u, v) => {
    const span = Math.floor(u / 62);
    // A strip of 62 has at most one hole, 6 to 15 in radius. No seed goes in, so two roofs get
    // their holes at the same u and v.
    const [x, y, r] = [span * 62 + 16 + hash(span, 1) * 30, 12 + hash(span, 2) * 12, 6 + hash(span, 3) * 9];
    const away = Math.hypot((u - x) / 1.5, v - y) + hash(Math.floor(u / 3), Math.floor(v / 3)) * 5;
    // The hole is tested before the moss, so moss never grows across it.
    if (hash(span, 4) < 0.6 && away < r) return Math.floor(u) % 9 < 2 ? [of.umber, -1] : [SOOT, 0];
    if (hash(Math.floor(u / 17), Math.floor(v / 11)) > 0.78 && hash(Math.floor(u / 2), Math.floor(v / 2)) < 0.5)
      return [of.moss, v % 3 < 1 ? -1 : 0];
    return roof(u, v);
  };

/** A flat roof with puddles and weeds. */
export function neglected(w: number, d: number, tone: Ramp, seed: number): Panel {
  const roof = new Panel(w, d, tone);
  const random = chance(`roof${seed}.${w}`);
  // About one patch for 900 cells. The edge test draws a random number per cell, so a change of
  // radius or bounds also changes the patches that follow.
  for (let i = 0; i < (w * d) / 900; i++) {
    const [x, y, r] = [random() * w, random() * d, 4 + random() * 8];
    const green = random() < 0.6;
    for (let b = -r; b < r; b++)
      for (let a = -r * 1.6; a < r * 1.6; a++)
        if (Math.hypot(a / 1.6, b) < r * (0.7 + random() * 0.4))
          roof.dot(x + a, y + b, green ? of.moss : tone, green ? (random() > 0.7 ? 0 : -1) : -1);
  }
  return roof;
}
