/*
 * Draws a freight terminal and a truck garage from corrugated walls with shutters set into dark
 * openings. The openings are painted first and the shutters over them, before the panels go to
 * wings or site.box. Loose items such as containers, crates, drums and barrels come last, at fixed
 * spots around the buildings.
 */
import { light, of } from '../../kit/palette.ts';
import { corrugated, overgrow, shutter, tin } from '../facade.ts';
import { barrel, crate, sign } from '../fittings.ts';
import { dead, ruined, SOOT, windows } from '../derelict.ts';
import { container } from '../props.ts';

import { type Quarter, tips, wings } from './quarter.ts';

/** Warehouses and garages of the freight yard. */
export const FREIGHT: Record<string, Quarter> = {
  'latkrabang-freight-terminal': {
    plot: [7, 6],
    height: 207,
    looks: 2,
    build(site, look) {
      const tone = look ? of.iron : of.steel;
      const [deep, thick, h] = [48, 44, 75];
      const left = corrugated(186, h, tone, 0.7, 41 + look);
      for (const [i, u] of [54, 98, 142].entries()) {
        // The opening starts 3 before the shutter and is 40 wide against 34, so a dark edge of 3
        // shows on both sides.
        left.rect(u - 3, 0, 40, 56, of.coal, -1).rect(u - 3, 0, 40, 7, of.amber);
        // Coal blocks 5 wide every 10 cells leave amber between them, which makes the striped
        // sill.
        for (let k = 0; k < 40; k += 10) left.rect(u - 3 + k, 0, 5, 7, of.coal);
        // Look 1 shifts the ramps by one, to teal, ochre and orange. The modulo keeps the index
        // within the three entries, which the assertion relies on.
        shutter(left, u, 7, 34, 48, [of.orange, of.teal, of.ochre][(i + look) % 3]!, i === 1 ? 0.6 : 0, SOOT);
      }
      const right = corrugated(140, h, tone, 0.8, 43 + look);
      windows(right, { floors: 1, floor: 60, sill: 30, w: 20, h: 14, step: 32, how: dead(of.iron, 5 + look) });
      overgrow(right, 0.27, 9);
      wings(site, {
        depth: [deep, thick],
        reach: [186, 188],
        height: [h, h],
        walls: [left, right],
        ends: [tone, tone],
        roof: of.iron,
      });
      site.gable(-2, -2, h, 190, deep + 4, 24, ruined(tin(look ? of.rust : of.teal, true)), tone);
      // This roof starts at y = 50, exactly where the first one ends (-2 + 52), so the two meet
      // without overlapping.
      site.gable(-2, deep + 2, h, thick + 4, 140, 20, ruined(tin(look ? of.rust : of.teal, true)), tone, false);
      sign(site, look ? 'โกดัง 4' : 'คลังขนส่ง', 'left', 62, deep, h - 14, 92, 20, of.navy, light.paper);
      tips(site, 186, 188, 14, of.concrete);
      crate(site, 192, 8, 0, 20);
      // Starts at 20, the size of the crate below, so it stands on top of it.
      crate(site, 196, 8, 20, 15);
      barrel(site, 12, 200, 0, of.rust);
    },
  },

  'latkrabang-truck-garage': {
    plot: [7, 6],
    height: 148,
    looks: 2,
    build(site, look) {
      const paint = look ? of.brick : of.denim;
      // The workshop stands forward, so that lorries fit under its roof.
      const left = corrugated(128, 54, paint, 0.8, 46);
      for (const u of [6, 46, 88]) {
        left.rect(u, 0, 34, 46, of.coal, -1);
        // The middle bay gets no shutter because the lorry front painted next stands in it, within
        // columns 46 to 79.
        if (u !== 46) shutter(left, u, 0, 34, 46, of.iron, u === 88 ? 0.3 : 0, SOOT);
      }
      left
        .rect(50, 0, 26, 12, of.coal, -1)
        .rect(50, 10, 26, 18, of.ochre)
        .rect(53, 17, 20, 8, of.navy)
        .rect(50, 6, 6, 4, of.paper);
      site.box(36, 30, 0, 128, 44, 54, { left, right: corrugated(44, 54, paint, 0.9, 47), top: of.iron });
      // The slab lies on the walls at 54 and overhangs them by 4 at both ends and at the front,
      // but by 2 at the back.
      site.box(32, 28, 54, 136, 50, 4, {
        left: of.orange,
        right: of.orange,
        top: corrugated(136, 50, of.steel, 0.8, 3),
      });
      sign(site, 'อู่รถบรรทุก', 'left', 54, 77, 42, 88, 17, of.orange, light.night);
      // Walls of tin close the plot behind it.
      site.box(0, 0, 0, 226, 2, 24, { left: corrugated(226, 24, of.iron, 1, 12), right: of.iron, top: of.iron });
      site.box(0, 2, 0, 2, 224, 24, { right: corrugated(224, 24, of.iron, 1, 13), left: of.iron, top: of.iron });
      // The step of 5 equals the height of a drum, so the stack has no gaps.
      for (const z of [0, 5, 10, 15]) site.drum(180, 30, z, 9, 5, of.coal, of.slate);
      for (const z of [0, 5]) site.drum(200, 14, z, 9, 5, of.coal, of.slate);
      // Smaller than the default container: it takes x from 6 to 36 and y from 86 to 190, beside
      // the workshop.
      container(site, 6, 86, 0, look ? of.olive : of.rust, 104, 30, 34);
      barrel(site, 22, 204, 0, of.teal);
    },
  },
};
