/*
 * Makes fences and sandbag rows, each in one version along x and one along y. mesh clears a full
 * panel down to posts, rail, coil and wire, sheet may add a sign, and borderFence puts the result
 * on a thin box: on its left face along x, on its right face along y.
 */
import type { Ramp } from '../kit/color.ts';
import { of } from '../kit/palette.ts';
import { Panel } from '../places/panel.ts';
import { TILE } from '../places/site.ts';
import type { Marks } from './mark.ts';
import { thing } from './yard.ts';

/** Borders of a district: tall wire at its far edges, low sandbags at the near ones, so that they hide nobody. */

const HIGH = 46;

const mesh = (long: number, tone: Ramp, torn: number): Panel => {
  const panel = new Panel(long, HIGH, tone);
  for (let u = 0; u < long; u++)
    for (let v = 0; v < HIGH; v++) {
      const post = u % TILE < 2;
      const rail = v > 35 && v < 37;
      // A zigzag that repeats about every 9 points and rises up to 6 above height 38.
      const coil = v >= 38 && Math.abs(Math.abs(((u * 1.3) % 12) - 6) - (v - 38)) < 1.2;
      const wire = v < 35 && ((u + v) % 5 === 0 || (u - v + 90) % 5 === 0);
      const hole = Math.hypot((u - torn) / 10, (v - 10) / 13) < 1;
      // The hole takes away wire only; posts, rail and coil run on through it.
      if (!post && !rail && !coil && (!wire || hole)) panel.dot(u, v, undefined);
      else if (wire && !post) panel.dot(u, v, tone, -1);
    }
  return panel;
};

const sheet = (panel: Panel, seed: number): Panel =>
  seed
    ? panel
        .rect(8, 13, 24, 15, of.amber)
        .rect(10, 15, 20, 11, of.coal)
        .rect(14, 18, 12, 2, of.amber)
        .rect(14, 22, 12, 2, of.amber)
    : panel;

const LONG = 2 * TILE;

export const borderFence = (tone: Ramp): Marks => ({
  ...Object.fromEntries(
    [0, 1].flatMap((seed) => {
      // A hole centred at -40 reaches only to -30, off the panel, so the second fence is whole and
      // carries the sign, while the first is torn around 50. Each call makes a new panel.
      const panel = (): Panel => sheet(mesh(LONG, tone, seed ? -40 : 50), seed);
      return [
        [
          `border-${seed + 1}-x`,
          thing(2, 0.1, 60, (site) => site.box(0, 0, 0, LONG, 2, HIGH, { left: panel(), right: tone })),
        ],
        [
          `border-${seed + 1}-y`,
          thing(0.1, 2, 60, (site) => site.box(0, 0, 0, 2, LONG, HIGH, { right: panel(), left: tone })),
        ],
      ];
    }),
  ),
  'bags-x': thing(2, 0.25, 24, (site) => {
    for (let i = 0; i < 5; i++) site.ball([7 + i * 14.4, 4, 3], 8, of.khaki, 4);
    // The upper bags start 7 further on, about half of 14.4, so they rest in the dips between the
    // lower ones.
    for (let i = 0; i < 4; i++) site.ball([14 + i * 14.4, 4, 8], 7.4, of.sand, 4);
  }),
  'bags-y': thing(0.25, 2, 24, (site) => {
    for (let i = 0; i < 5; i++) site.ball([4, 7 + i * 14.4, 3], 8, of.khaki, 4);
    for (let i = 0; i < 4; i++) site.ball([4, 14 + i * 14.4, 8], 7.4, of.sand, 4);
  }),
});
