/*
 * Draws two airfield buildings into the site that build receives, with look choosing ramps, sign
 * text and a few details. Walls are painted as Panels first and then handed to site.box or wings,
 * while roofs, signs and towers take their positions from the same few dimensions. Changing a
 * dimension therefore moves most of the building, but the literal offsets stay where they are.
 */
import { chance } from '../../kit/chance.ts';
import { light, of } from '../../kit/palette.ts';
import { corrugated, overgrow, plaster } from '../facade.ts';
import { antenna, barrel, rubble, sign } from '../fittings.ts';
import { dead, SOOT, windows } from '../derelict.ts';
import { Panel } from '../panel.ts';

import { type Quarter, rim, tips, wings } from './quarter.ts';

/** Hangars and terminals of the airfield. */
export const AIRFIELD: Record<string, Quarter> = {
  'donmueang-hangar': {
    plot: [7, 6],
    height: 185,
    looks: 2,
    build(site, look) {
      // A round roof over the whole far side, its gates open on a dark hall.
      const [w, deep] = [184, 50];
      site.box(0, 0, 0, w, deep, 40, { left: corrugated(w, 40, of.silver, 0.4, 53), right: of.silver, top: of.steel });
      // Lays 27 limbs side by side along half a circle of angle. With w = 184, x runs from 2 to
      // 182, and z rises from 38 to 86 at i = 13 and falls back.
      for (let i = 0; i <= 26; i++) {
        const turn = (i / 26) * Math.PI;
        const [x, z] = [w / 2 - Math.cos(turn) * (w / 2 - 2), 38 + Math.sin(turn) * 48];
        // Steel is tested first, so limbs 2, 7, 12, 17 and 22 are steel. The rust test matches 7
        // and 18, which leaves rust on 18 alone.
        site.stage.limb([x, 5, z], [x, deep - 6, z], 7, 7, {
          ramp: i % 5 === 2 ? of.steel : i % 11 === 7 ? of.rust : of.silver,
          part: 300,
        });
      }
      const gate = new Panel(w - 12, 84, of.iron);
      for (let u = 0; u < w - 12; u++) {
        const top = 32 + Math.sin((u / (w - 12)) * Math.PI) * 50;
        // Undefined cuts away the cells above the arch, so the gate follows the curve of the roof.
        // The edge is 32 high at u = 0 and 82 at the middle, u = 86.
        gate.rect(u, top, 1, 84 - top, undefined);
        if (u % 20 === 0) gate.rect(u, 0, 1, top, of.slate);
      }
      // Painted after the ribs, so that none of them cross the dark opening. The lintel ends at
      // row 60, still below the arch at both corners.
      gate.rect(40, 0, 96, 58, SOOT).rect(40, 58, 96, 3, of.slate);
      for (const u of [20, 142]) gate.rect(u, 8, 3, 30, of.rust, -1);
      site.box(6, deep - 4, 0, w - 12, 4, 84, { left: gate, right: of.iron });
      if (!look) {
        site.stage.limb([92, deep - 4, 24], [92, deep + 26, 20], 13, 6, { ramp: of.paper, part: 301 });
        site.stage.limb([92, deep + 25, 20], [92, deep + 30, 20], 6, 3, { ramp: of.coral, part: 302 });
      } else rubble(site, 60, deep, 70, 14, 14, 61);
      sign(site, look ? 'โรงซ่อม' : 'โรงเก็บเครื่องบิน', 'left', 34, deep, 62, 116, 18, of.navy, light.paper);
      const shed = corrugated(136, 40, of.amber, 0.8, 54);
      windows(shed, { floors: 1, floor: 40, sill: 14, w: 18, h: 14, step: 30, how: dead(of.iron, 8) });
      // The shed starts where the hall ends, at y = 50, and its 136 cells bring it to 186, the
      // same reach that tips gets.
      site.box(0, deep, 0, 38, 136, 40, { right: shed, left: of.amber, top: corrugated(38, 136, of.iron, 0.7, 4) });
      tips(site, w, 186, 12, of.concrete);
      barrel(site, 196, 12, 0, of.coral);
      barrel(site, 210, 10, 0, of.teal);
      barrel(site, 16, 198, 0, of.coral);
    },
  },

  'donmueang-terminal': {
    plot: [7, 6],
    height: 276,
    looks: 2,
    build(site, look) {
      const stripe = look ? of.teal : of.coral;
      const [deep, thick, h] = [52, 46, 116];
      const glazed = (long: number, seed: number): Panel => {
        const panel = new Panel(long, h, of.silver);
        const random = chance(`glass${seed}`);
        for (let u = 4; u < long - 10; u += 15)
          for (const [v, tall] of [
            [6, 44],
            [66, 42],
          ] as const) {
            // One draw per pane decides its state, so an extra draw in this loop would change the
            // panes that follow.
            const gone = random() < 0.28;
            panel.rect(u, v, 12, tall, gone ? SOOT : of.denim, gone ? 0 : -1);
            // The glint stays inside the pane: it starts 12 rows below the top and climbs 9.
            if (!gone) for (let k = 0; k < 9; k++) panel.dot(u + 2 + k, v + tall - 12 + k, of.sky);
          }
        panel.rect(0, 54, long, 7, stripe);
        overgrow(panel, 0.19, seed);
        return panel;
      };
      const left = glazed(182, 1 + look);
      left.rect(84, 0, 44, 48, SOOT).frame(84, 0, 44, 48, of.steel);
      wings(site, {
        depth: [deep, thick],
        reach: [182, 186],
        height: [h, h - 30],
        walls: [left, glazed(134, 3 + look)],
        ends: [of.silver, of.silver],
        roof: of.iron,
      });
      rim(site, 0, 0, h, 182, deep, of.paper);
      rim(site, 0, deep, h - 30, thick, 134, of.paper);
      // The canopy starts at 49, just above the 48-high entrance, and 2 inside the wall so that no
      // gap shows.
      site.box(78, deep - 2, 49, 60, 18, 3, stripe);
      sign(site, look ? 'ผู้โดยสารขาเข้า' : 'อาคารผู้โดยสาร', 'left', 40, deep, h + 2, 120, 21, of.navy, light.paper);
      // The control tower.
      const cab = new Panel(40, 18, of.navy)
        .rect(0, 4, 40, 10, of.sky, -1)
        .rect(10, 4, 2, 10, of.navy)
        .rect(26, 4, 9, 10, SOOT);
      site.box(10, 12, h, 26, 26, 28, {
        left: plaster(26, 28, of.paper, 54),
        right: plaster(26, 28, of.paper, 55),
        top: of.paper,
      });
      // The shaft is 28 high, so the cab starts at h + 28. It is 38 wide against 26 and overhangs
      // by 6 on all sides.
      site.box(4, 6, h + 28, 38, 38, 17, { left: cab, right: cab, top: stripe });
      antenna(site, 24, 24, h + 45, 14);
      tips(site, 182, 186, 12, of.steel);
      barrel(site, 198, 12, 0, of.coral);
    },
  },
};
