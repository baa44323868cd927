/*
 * Fills the `PORT` record with four scenes, each made of a plot size, a picture height and a
 * `build` function that sets solids on the `Site` it is given. Walls are flat `Panel`s that get
 * their openings and growth before they go onto a box of matching size. x and y run along the two
 * far sides from the corner at 0, 0, and z runs up. Where a scene has looks, `look` changes
 * colours, signs or stacking on the same ground plan.
 */
import { type Ramp } from '../../kit/color.ts';
import { light, of } from '../../kit/palette.ts';
import { band, bricks, corrugated, door, overgrow, plaster, tiles } from '../facade.ts';
import { antenna, barrel, crate, dish, sign } from '../fittings.ts';
import { dead, ruined, SOOT, windows } from '../derelict.ts';
import { Panel } from '../panel.ts';
import { container } from '../props.ts';

import { type Quarter, tips, wings } from './quarter.ts';

/** Customs, cranes and stacks of the port. */
export const PORT: Record<string, Quarter> = {
  'port-customs-office': {
    plot: [7, 6],
    height: 273,
    looks: 2,
    build(site, look) {
      const [deep, thick, floor] = [52, 46, 62];
      const brick = look ? of.rust : of.brick;
      // Windows, bands and plants go onto the finished brick in this order, and a later call
      // paints over an earlier one. `seed` feeds both the windows and the growth.
      const facade = (long: number, floors: number, seed: number): Panel => {
        const panel = bricks(long, floors * floor + 4, brick);
        windows(panel, { floors, floor, sill: 11, w: 16, h: 36, step: 28, start: 10, how: dead(of.paper, seed) });
        for (let f = 1; f <= floors; f++) band(panel, f * floor - 1, 4, of.paper, -1);
        overgrow(panel, 0.27, seed);
        return panel;
      };
      const left = facade(182, 2, 15 + look);
      door(left, 100, 28, 54, of.teal);
      // Both heights must equal the height of the facades, two floors of 62 plus 4, so they change
      // together with `floor`.
      const [h, g] = [128, 128];
      // The second facade is 134 long because its wing begins where the first one ends: a reach of
      // 186 less the depth of 52.
      wings(site, {
        depth: [deep, thick],
        reach: [182, 186],
        height: [h, g],
        walls: [left, facade(134, 2, 17 + look)],
        ends: [brick, brick],
      });
      site.gable(-3, -3, h, 188, deep + 6, 26, ruined(tiles(of.slate, of.teal)), brick);
      site.gable(-3, deep, g, thick + 6, 138, 24, ruined(tiles(of.slate, of.teal)), brick, false);
      const tower = bricks(36, 56, brick);
      tower.rect(8, 28, 20, 18, of.bone).rect(17, 36, 2, 8, SOOT).rect(12, 36, 6, 2, SOOT);
      site.box(20, 22, h, 36, 36, 34, { left: tower, right: tower, top: of.slate });
      site.hip(16, 18, h + 34, 44, 44, 32, tiles(of.teal, of.amber));
      sign(site, look ? 'สำนักงานท่าเรือ' : 'ด่านศุลกากร', 'left', 58, deep, 59, 112, 21, of.navy, light.paper);
      tips(site, 182, 186, 12, of.concrete);
      crate(site, 192, 8, 0, 18);
      barrel(site, 14, 198, 0, of.teal);
    },
  },

  'port-container-depot': {
    plot: [7, 6],
    height: 202,
    looks: 3,
    build(site, look) {
      const tones = [of.rust, of.teal, of.denim, of.ochre, of.brick, of.olive, of.steel];
      // Shifts the colours by three places for each look. Number 5 in look 2 gives 11 % 7 = 4,
      // which is brick. The remainder stays inside the array, as the `!` assumes.
      const tone = (i: number): Ramp => tones[(i + look * 3) % tones.length]!;
      // Two layers along both sides, and a third where the stacks meet.
      const lying = (x: number, y: number, z: number, i: number): void => {
        const side = corrugated(92, 38, tone(i), 0.6, i + look).frame(0, 0, 92, 38, tone(i), -1);
        site.box(x, y, z, 92, 36, 38, { left: side, right: tone(i), top: corrugated(92, 36, tone(i), 0.3, i) });
      };
      lying(0, 0, 0, 0);
      lying(96, 0, 0, 1);
      container(site, 0, 40, 0, tone(2), 84, 38, 38);
      container(site, 0, 128, 0, tone(3), 62, 38, 38);
      // Rests at z 38, the height of a lying container. In look 1 it spans x 12 to 104 and so
      // bridges the gap from 92 to 96 between the two below.
      lying(look === 1 ? 12 : 0, 0, 38, 4);
      if (look !== 2) container(site, 0, 42, 38, tone(5), 84, 38, 38);
      lying(44, look === 2 ? 40 : 38, 0, 6);
      sign(site, 'ลานตู้', 'left', 100, 36, 12, 50, 18, of.navy, light.paper);
      tips(site, 190, 192, 10, of.concrete);
      barrel(site, 204, 10, 0, of.coral);
      crate(site, 6, 198, 0, 16);
    },
  },

  'port-crane-control': {
    plot: [7, 6],
    height: 225,
    looks: 2,
    build(site, look) {
      const steel = look ? of.coral : of.amber;
      site.box(0, 0, 0, 186, 30, 42, {
        left: corrugated(186, 42, of.iron, 0.9, 70),
        right: of.iron,
        top: corrugated(186, 30, of.steel, 0.5, 2),
      });
      site.box(0, 30, 0, 28, 156, 42, {
        right: corrugated(156, 42, of.iron, 0.9, 71),
        left: of.iron,
        top: corrugated(28, 156, of.steel, 0.5, 3),
      });
      // The legs lean a fifth of the way towards x 74, y 69, the middle of both the four feet and
      // the cabin. The foot at 44, 42 ends at 50, 47.4, under the cabin floor at 112.
      for (const [x, y] of [
        [44, 42],
        [104, 42],
        [44, 96],
        [104, 96],
      ] as const)
        site.pole([x, y, 0], [x + (74 - x) * 0.2, y + (69 - y) * 0.2, 112], 3, steel);
      for (const z of [26, 56, 86]) {
        site.pole([46, 94, z], [100, 94, z + 16], 1.5, steel);
        site.pole([102, 92, z], [102, 46, z + 16], 1.5, steel);
      }
      const cab = new Panel(64, 34, steel)
        .rect(4, 10, 56, 18, of.navy)
        .rect(22, 10, 2, 18, of.coal)
        .rect(42, 10, 15, 18, SOOT);
      site.box(42, 40, 112, 64, 58, 34, { left: cab, right: cab, top: of.coal });
      antenna(site, 74, 68, 146, 22);
      sign(site, look ? 'เครน 5' : 'เครน 3', 'left', 118, 30, 14, 56, 18, of.coal, light.paper);
      tips(site, 186, 186, 12, of.concrete);
      site.drum(204, 14, 0, 12, 10, of.wood, of.umber);
      site.drum(14, 200, 0, 10, 9, of.wood, of.umber);
    },
  },

  'port-radio-relay': {
    plot: [7, 6],
    height: 125,
    build(site) {
      // Low walls behind, and the mast well in front: it is the smallest house of the port.
      const wall = plaster(230, 7, of.concrete, 5);
      overgrow(wall, 0.31, 6);
      site.box(0, 0, 0, 230, 3, 7, { left: wall, right: of.concrete, top: of.concrete });
      site.box(0, 3, 0, 3, 213, 7, { right: wall, left: of.concrete, top: of.concrete });
      const hut = plaster(74, 34, of.olive, 7);
      door(hut, 10, 18, 30, of.coal);
      hut.rect(38, 12, 26, 14, of.navy, -1).frame(38, 12, 26, 14, of.iron);
      site.box(60, 36, 0, 74, 42, 34, { left: hut, right: of.olive, top: of.moss });
      const legs = [
        [150, 26],
        [184, 26],
        [184, 48],
      ] as const;
      // Gives the point of a leg at height `z`, on a straight line from its foot to 172, 38 at
      // height 96. The first leg is at 161, 32 when `z` is 48.
      const leg = ([x, y]: readonly [number, number], z: number): [number, number, number] => [
        x + ((172 - x) * z) / 96,
        y + ((38 - y) * z) / 96,
        z,
      ];
      for (const [i, foot] of legs.entries()) {
        site.pole(leg(foot, 0), leg(foot, 92), 1.7, of.coral);
        // Each brace climbs 24 to the next leg, and the next brace on that side starts at that
        // height. The remainder leads the third leg back to the first.
        for (const z of [4, 28, 52]) site.pole(leg(foot, z), leg(legs[(i + 1) % 3]!, z + 24), 1, of.paper);
      }
      site.ball([172, 38, 94], 2.6, of.coral);
      dish(site, 84, 54, 34);
      dish(site, 116, 56, 34);
      site.box(14, 100, 0, 30, 46, 24, { left: of.iron, right: corrugated(46, 24, of.iron, 0.8, 4), top: of.steel });
      barrel(site, 20, 168, 0, of.teal);
      barrel(site, 18, 188, 0, of.coral);
      crate(site, 204, 8, 0, 16);
    },
  },
};
