/*
 * Draws one shelter tower in two settings: the street side and the rear. Both entries call the
 * same haven function, which paints the walls, places the tower and then adds either shops, signs
 * and balconies or a fire escape; afterwards each entry adds its own annex and plants. A change in
 * haven therefore shows in both. Neither build takes a look.
 */
import { chance } from '../../kit/chance.ts';
import { light, of } from '../../kit/palette.ts';
import { band, corrugated, plaster, shutter, window } from '../facade.ts';
import { balcony, bush, dish, laundry, neon, palm, railing, sign, tank } from '../fittings.ts';
import { dead, windows } from '../derelict.ts';
import { Panel } from '../panel.ts';
import { Site } from '../site.ts';

import { type Quarter, rim } from './quarter.ts';

/** The tower that shelters the west bank, from the street and from behind. */
export const HAVEN: Record<string, Quarter> = {
  'bangphlat-haven-exterior': {
    plot: [10, 8],
    height: 498,
    build(site) {
      haven(site, 0, 34, 214, 74, 328, false);
      const annex = plaster(74, 76, of.slate, 94);
      windows(annex, {
        floors: 1,
        floor: 70,
        sill: 24,
        w: 18,
        h: 27,
        step: 30,
        how: () => ({ frame: of.iron, lit: light.warm }),
      });
      // Starts at x = 216, leaving 2 between the annex and the tower, which ends at 214.
      site.box(216, 0, 0, 74, 33, 76, { left: annex, right: of.slate, top: of.iron });
      rim(site, 216, 0, 76, 74, 33, of.amber, 5);
      palm(site, 304, 8, 64);
    },
  },

  'bangkoknoi-haven-rear': {
    plot: [8, 6],
    height: 498,
    build(site) {
      // The tower is 100 deep from y = 0, so the low wall added below starts at y = 100.
      haven(site, 0, 0, 150, 100, 350, true);
      const annex = plaster(70, 60, of.slate, 95);
      windows(annex, { floors: 1, floor: 60, sill: 18, w: 18, h: 27, step: 32, how: dead(of.iron, 96) });
      site.box(152, 0, 0, 70, 29, 60, { left: annex, right: of.slate, top: of.iron });
      site.box(0, 100, 0, 3, 44, 24, { right: corrugated(44, 24, of.iron, 0.8, 7), left: of.iron, top: of.iron });
      bush(site, 236, 6, 8, of.moss);
    },
  },
};

/** The shelter tower with lit windows, from the street or from behind. */
function haven(site: Site, x: number, y: number, w: number, d: number, h: number, rear: boolean): void {
  const floor = 46;
  const wall = (long: number, seed: number): Panel => {
    const panel = plaster(long, h, of.slate, seed);
    const random = chance(`haven${seed}`);
    // A window ends 36 above its floor line, so this test keeps the top row within the wall. With
    // h = 328, floor 6 passes (312) and floor 7 does not (358). Starting at 1 keeps the ground
    // floor free for doors and shutters.
    for (let f = 1; f * floor + 36 < h; f++) {
      band(panel, f * floor - 2, 4, of.amber);
      // Stopping before long - 20 leaves at least 3 cells to the right of the last window, which
      // is 18 wide.
      for (let u = 9; u < long - 20; u += 27) {
        const roll = random();
        window(panel, u, f * floor + 9, 18, 27, {
          frame: of.iron,
          lit: roll < 0.34 ? light.warm : roll < 0.5 ? light.lamp : undefined,
          curtain: roll < 0.16 ? of.coral : undefined,
        });
      }
    }
    return panel;
  };
  // The front seed differs between street and rear, while the side wall uses 92 in both.
  const left = wall(w, rear ? 91 : 90);
  if (rear) shutter(left, 8, 0, 30, 40, of.iron);
  else {
    left.rect(4, 0, 36, 44, light.warm).frame(4, 0, 36, 44, of.iron).rect(21, 0, 2, 44, of.iron);
    for (const [u, tone, open] of [
      [54, of.teal, 0.9],
      [106, of.coral, 0.9],
      [158, of.amber, 0.4],
    ] as const)
      shutter(left, u, 0, 40, 40, tone, open);
  }
  site.box(x, y, 0, w, d, h, { left, right: wall(d, 92), top: of.slate });
  rim(site, x, y, h, w, d, of.amber, 7);
  const front = y + d;
  if (rear) {
    // The fire escape.
    for (let f = 1; f * floor < h; f++) {
      // The platform is 3 thick from f * 46 + 2, so the railing starts at + 5, on its upper face.
      site.box(x + 48, front, f * floor + 2, 84, 14, 3, of.rust);
      railing(site, 'left', x + 48, front + 13, f * floor + 5, 84, 12, of.rust);
      // Flights alternate so that they join: flight 1 has its upper end at 56, and flight 2 has
      // its lower end there. The same order on each floor would break the zigzag.
      const [a, b] = f % 2 ? [56, 120] : [120, 56];
      site.pole([x + a, front + 8, f * floor + 4], [x + b, front + 8, (f - 1) * floor + 4], 2, of.coral);
    }
  } else {
    sign(site, 'ศูนย์พักพิงบางพลัด', 'left', x + 50, front, 50, 158, 28, of.navy, light.lamp);
    neon(site, 'ปลอดภัย', x + 10, front, 104, 130, light.jade);
    for (const [u, f, seed] of [
      [62, 3, 1],
      [116, 4, 2],
      [142, 6, 3],
    ] as const) {
      // Floors 3, 4 and 6 are within the six window floors of the 328-high tower; a lower tower
      // would need other values here.
      balcony(site, 'left', x + u, front - 1, f * floor + 4, 50, of.concrete, of.teal);
      laundry(site, 'left', x + u + 2, front + 8, f * floor + 36, 44, seed + 90);
    }
  }
  tank(site, x + 24, y + 26, h, of.sky);
  tank(site, x + 50, y + 26, h, of.sky);
  dish(site, x + w - 30, y + d - 24, h);
}
