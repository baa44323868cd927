/*
 * Makes a table of floor marks, first by sheet and then by mark name, in which an entry is a
 * function that draws only when called. Carpets give decal a colour for a point of the floor;
 * stencils, tarps and papers come from the neighbouring modules. The paper marks are made once and
 * shared by three of the sheets.
 */
import { mix, type Ramp } from '../kit/color.ts';
import { field } from '../places/ground.ts';
import { rubbish, several } from './litter.ts';
import { stencil, tarp } from './lying.ts';
import { decal, type GroundMark, type Marks } from './mark.ts';
import { of } from '../kit/palette.ts';

/** Ground marks for the large floors of the shelter tower. */

/** A carpet with a border and a row of diamonds, thin where people walk. */
const carpet =
  (across: number, down: number, [, dark, mid]: Ramp, border: Ramp) =>
  (): GroundMark => {
    const worn = field(Math.max(across, down), 9, `carpet${across}`);
    return decal(across, down, (u, v) => {
      const rim = Math.min(u, v, across - u, down - v);
      if (rim < 2) return [border[1], Math.floor(u + v) % 3 ? 230 : 120];
      if (rim > 6 && rim < 9) return [mix(border[2], dark, 0.3), 230];
      // Folds a 36-unit cell around its centre, so that a + b is a diamond-shaped distance.
      // Between 7 and 12 it gives a hollow diamond: u = 27, v = 18 makes 9 + 0 and lies on the
      // line.
      const [a, b] = [Math.abs((u % 36) - 18), Math.abs((v % 36) - 18)];
      const figure = rim > 12 && a + b < 12 && a + b > 7;
      const tone = figure ? mix(mid, border[2], 0.4) : mix(dark, mid, 0.45);
      return [worn(u, v) > 0.62 ? mix(tone, 0x6d675e, 0.25) : tone, 225];
    });
  };

const papers = several('paper', 3, rubbish([0xb9b7aa, 0xa3a8a6, 0x9b8463], 8, 60));

export const INDOOR_SHEETS: Readonly<Record<string, Marks>> = {
  'bangphlat-B1-inside': {
    ...Object.fromEntries(['1', '2', '3', '4'].map((bay) => [`bay-${bay}`, stencil(`P${bay}`, 50, 0xd2ad52, 130)])),
  },
  'bangphlat-G-inside': {
    long: carpet(468, 76, of.brick, of.ochre),
    round: carpet(150, 150, of.teal, of.sand),
    ...papers,
  },
  'bangphlat-2-inside': {
    'mat-red': () => tarp(of.brick, of.ochre, [], 110, 66)('hall'),
    'mat-blue': () => tarp(of.denim, of.bone, [], 110, 66)('hall'),
    ...papers,
  },
  'bangphlat-3-inside': { work: stencil('เขตช่าง', 48, 0xd2ad52, 130), ...papers },
  'bangphlat-4-inside': { rest: carpet(180, 120, of.jade, of.sand), quiet: carpet(120, 180, of.denim, of.sand) },
};
