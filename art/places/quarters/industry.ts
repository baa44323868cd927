/*
 * Draws a factory and a river warehouse, with look choosing ramps and sign text. Wall panels are
 * painted with shutters, stripes and windows before they are placed, and the roofs then start at
 * the wall height. Some roofs and the chimneys take a callback that picks a swatch from the
 * position, instead of a painted panel. Barrels, crates and sacks are set at fixed spots around
 * the buildings.
 */
import { light, of } from '../../kit/palette.ts';
import { corrugated, overgrow, planks, shutter, tin } from '../facade.ts';
import { barrel, crate, sign } from '../fittings.ts';
import { dead, ruined, SOOT, windows } from '../derelict.ts';

import { type Quarter, tips, wings } from './quarter.ts';

/** Factories, and warehouses on the river. */
export const INDUSTRY: Record<string, Quarter> = {
  'pathumthani-factory': {
    plot: [7, 6],
    height: 207,
    looks: 2,
    build(site, look) {
      const [deep, thick, h] = [50, 46, 56];
      const tone = look ? of.olive : of.iron;
      const left = corrugated(184, h, tone, 1, 66 + look);
      // Only the shutter at 126 gets 0.5; the one at 56 gets 0.
      for (const u of [56, 126]) shutter(left, u, 0, 44, 44, look ? of.ochre : of.orange, u === 126 ? 0.5 : 0, SOOT);
      left.rect(48, 46, 130, 5, of.amber);
      // Coal blocks 6 wide every 12 cells break the amber strip into stripes. The last starts at
      // 168 and ends at 173, inside the strip, which runs to 177.
      for (let u = 48; u < 176; u += 12) left.rect(u, 46, 6, 5, of.coal);
      const right = corrugated(138, h, tone, 0.9, 68);
      windows(right, { floors: 1, floor: 50, sill: 22, w: 24, h: 16, step: 36, how: dead(of.slate, 69) });
      overgrow(right, 0.31, 4);
      wings(site, {
        depth: [deep, thick],
        reach: [184, 188],
        height: [h, h - 8],
        walls: [left, right],
        ends: [tone, tone],
      });
      // Saw-tooth roof.
      for (let i = 0; i < 4; i++)
        site.gable(
          i * 46,
          0,
          h,
          45,
          deep,
          17,
          (u, v) => (v > 16 ? [of.navy, 0] : [of.iron, Math.floor(u) % 4 ? 0 : -1]),
          of.steel,
          false,
        );
      // The third number sets both the height, up + 10, and the pale ring. For up = 34 the ring
      // lies between z 28 and 35, and a darker line repeats every 8.
      for (const [x, r, up] of [
        [18, 9, 34],
        [42, 7, 26],
      ] as const)
        site.drum(x, 16, h, r, up + 10, of.brick, of.coal, (_, z) => [
          z > up - 6 && z < up + 1 ? of.paper : of.brick,
          Math.floor(z) % 8 === 0 ? -1 : 0,
        ]);
      site.box(6, 62, h - 8, 26, 26, 14, of.steel);
      site.stage.limb([40, 66, 20], [72, 66, 20], 5, 5, { ramp: of.jade, part: 310 });
      // Shares the end point (72, 66, 20) and the part number with the limb before it, so the pipe
      // bends down without a break.
      site.stage.limb([72, 66, 20], [72, 66, 4], 5, 5, { ramp: of.jade, part: 310 });
      sign(
        site,
        look ? 'ห้ามเข้า' : 'โรงงานบางพลัด',
        'left',
        64,
        deep,
        h - 2,
        104,
        19,
        look ? of.amber : of.coral,
        look ? light.night : light.paper,
      );
      tips(site, 184, 188, 16, of.concrete);
      barrel(site, 196, 12, 0, of.leaf);
      barrel(site, 212, 10, 0, of.leaf);
      barrel(site, 14, 200, 0, of.leaf);
    },
  },

  'pathumthani-river-warehouse': {
    plot: [7, 6],
    height: 157,
    looks: 2,
    build(site, look) {
      const wood = look ? of.ochre : of.teal;
      const left = planks(132, 50, wood, true);
      for (const u of [12, 76]) shutter(left, u, 0, 44, 42, of.wood, u === 76 ? 0.4 : 0, SOOT);
      left.rect(64, 8, 4, 40, wood, -1);
      site.box(26, 12, 0, 136, 54, 50, { left, right: planks(54, 50, wood, true), top: wood });
      // Starts at 50, the wall height. The roof is 8 longer and deeper than the house and placed 4
      // back, so it overhangs by 4 all around.
      site.gable(22, 8, 50, 144, 62, 20, ruined(tin(of.rust, true)), wood);
      // At y = 68 the sign hangs between the wall, which ends at 66, and the edge of the roof at
      // 70.
      sign(site, look ? 'ข้าวสาร' : 'คลังริมแม่น้ำ', 'left', 54, 68, 40, 84, 17, of.umber, light.paper);
      site.box(0, 0, 0, 228, 2, 20, { left: planks(228, 20, of.umber, true), right: of.umber, top: of.wood });
      // Begins at y = 2, behind the thickness of the other fence, so the two meet at the corner
      // without overlapping.
      site.box(0, 2, 0, 2, 226, 20, { right: planks(226, 20, of.umber, true), left: of.umber, top: of.wood });
      // Sacks and nets under a lean-to.
      for (let i = 0; i < 8; i++) site.ball([176 + (i % 4) * 11, 12 + Math.floor(i / 4) * 12, 5], 8, of.sand, 5);
      for (const [x, y, tone] of [
        [10, 84, of.wood],
        [10, 110, of.ochre],
        [14, 136, of.wood],
      ] as const)
        crate(site, x, y, 0, 22, tone);
      // Lies on the crates at y 84 and 110, whose size of 22 gives its z. It spans y from 98 to
      // 116 and so bridges the gap between them.
      crate(site, 12, 98, 22, 18);
      barrel(site, 16, 176, 0, of.teal);
      barrel(site, 14, 196, 0, of.leaf);
    },
  },
};
