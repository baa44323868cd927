/*
 * Builds small models of wearable equipment out of simple solids, coloured by a main and a second
 * ramp. The headgear entries reuse the drawing code of HELMETS through an adapter that turns and
 * lowers its coordinates, while the others chain calls on the bench directly. Small helpers draw
 * the mirrored sleeves, legs and hand pieces, so both sides stay alike. The finished table is
 * spread into SHAPES in shapes.ts, and nothing is kept between calls except what the bench holds.
 */
import type { Ramp } from '../kit/color.ts';
import { of } from '../kit/palette.ts';
import { sub } from '../kit/solid.ts';
import type { Ball, Frame } from '../people/heads/head.ts';
import { HELMETS } from '../people/worn/helmets.ts';
import type { HelmetKind } from '../people/look.ts';
import type { Bench } from './bench.ts';

/** Equipment of the outer districts, in pieces. */

type Piece = (on: Bench, a: Ramp, b: Ramp) => unknown;

/**
 * Radians, since it goes straight into Math.cos and Math.sin; 0.5 is about 29 degrees.
 */
const TURN = 0.5;

/** The helmet of the live character rig, slightly turned. */
const helmet =
  (kind: HelmetKind): Piece =>
  ({ stage }, main, trim) => {
    const [c, s] = [Math.cos(TURN), Math.sin(TURN)];
    // Rotates side and front about the upright axis, then lowers the point by 13 to bring the
    // helmet down to the middle of the icon. For example (10, 0, 13) becomes about (8.8, -4.8, 0).
    const at: Frame = (side, front, up) => [side * c + front * s, front * c - side * s, up - 13];
    // A direction must turn but not move, so the image of the origin, (0, 0, -13), is taken off
    // again. Without that, a height of 5 would come out as -8.
    const axis: Frame = (side, front, up) => sub(at(side, front, up), at(0, 0, 0));
    // The three sizes become turned vectors, so a ball that is wider than deep turns with the
    // helmet instead of staying square to the icon.
    const ball: Ball = (centre, wide, deep, high, skin) =>
      stage.ball(at(...centre), axis(wide, 0, 0), axis(0, deep, 0), axis(0, 0, high), skin);
    HELMETS[kind]({ stage, at, ball, main, trim, size: 1 });
  };

/**
 * Mirrored in x, running from 8 out at the shoulder to 11 out at the cuff. It returns the bench,
 * so a garment can go on chaining from it.
 */
const sleeves = (on: Bench, tone: Ramp, thick = 2.8): Bench =>
  on.tube([-8, 0, 6], [-11, 1, -5], thick, tone).tube([8, 0, 6], [11, 1, -5], thick, tone);

/**
 * Calls draw for the left and then the right piece. The sign in out points away from the middle,
 * so subtracting it moves inward: x - out * 4 gives -1.8 and 1.8, which is where the thumbs start.
 */
const pair = (draw: (x: number, out: 1 | -1) => unknown): void => {
  draw(-5.8, -1);
  draw(5.8, 1);
};

/**
 * Only the upper end can be moved; the feet stay at -9. coatTail starts at 0 because its drum
 * already spans the heights from -5 to 9.
 */
const legs = (on: Bench, tone: Ramp, from = 5): Bench =>
  on.tube([-3.8, 0, from], [-4.8, 0, -9], 3.8, tone, 3).tube([3.8, 0, from], [4.8, 0, -9], 3.8, tone, 3);

/**
 * Checked with satisfies instead of a type annotation, so the exact keys survive and become part
 * of ShapeName in shapes.ts.
 */
export const OUTFITS = {
  dockerHat: helmet('docker'),
  playerHelmet: helmet('player'),
  goggleCap: helmet('pilot'),
  visorHelmet: helmet('guard'),

  dockerVest: (on, a, b) =>
    sleeves(on, b)
      .box([0, 0, -2], 7.4, 3.6, 9, a, 0)
      .box([0, 0.4, -3], 7.6, 3.6, 1.6, of.bone, 0)
      .box([0, 4, 3], 0.8, 0.6, 4, b, 0)
      .box([-9, 0, 7], 3.8, 4, 2.4, of.steel, 0)
      .box([9, 0, 7], 3.8, 4, 2.4, of.steel, 0),
  teamJacket: (on, a, b) =>
    sleeves(on, b, 3.2)
      .box([0, 0, -2], 7, 3.4, 9, a, 0)
      .box([0, 0.3, -9.6], 7.2, 3.5, 1.4, b, 0)
      .box([2.6, 3.8, 2], 2.4, 0.6, 3, b, 0)
      .ball([0, 2, 8], 3, b, 1.6),
  // The skirt ends at height 0 and the chest box starts at -0.4, so they overlap, and the navy
  // belt from -1.9 to 0.7 covers the seam.
  longCoat: (on, a, b) =>
    sleeves(on, a, 2.6)
      .drum(-13, 0, 9.6, a, 6.4)
      .box([0, 0, 4.6], 6.6, 3.4, 5, a, 0)
      .box([0, 0.6, -0.6], 6.8, 3.8, 1.3, of.navy, 0)
      .ball([0, 3, 6.4], 3.4, b, 4, 1.6),
  breastplate: (on, a, b) =>
    on
      .box([0, 0, -5], 7, 3.4, 6, a, 0)
      .ball([0, 1, 1], 8, b, 9, 4.4)
      .ball([0, 5, 2], 2.2, a, 3, 1.2)
      .ball([-9.4, 0, 5.4], 4.6, a, 4.4, 4.6)
      .ball([9.4, 0, 5.4], 4.6, a, 4.4, 4.6),

  lacquerArmour: (on, a, b) =>
    on
      .drum(-12, -5, 9, a, 6.6)
      .box([0, 0, 1], 6.8, 3.6, 7, a, 0)
      .box([0, 0.4, -4.6], 7.2, 3.8, 1.6, b, 0)
      .ball([0, 4, 2], 3, of.amber, 3.6, 1.2)
      .box([-9.6, 0, 3.6], 3.6, 4, 5, b, 0)
      .box([9.6, 0, 3.6], 3.6, 4, 5, b, 0),

  forearmGuards: (on, a, b) =>
    pair((x) => on.tube([x, 0, -8], [x * 1.06, 0, 8], 3.8, a, 4.6).tube([x, 0.6, -1], [x, 0.6, 1], 4.8, b)),
  elbowPads: (on, a, b) =>
    pair((x) =>
      on.tube([x, -1, -7], [x, -1, 7], 3.2, b).ball([x, 2, 0], 4.8, a, 6, 3).ball([x, 4.4, 0], 2.2, b, 2.6, 1.4),
    ),
  cuffs: (on, a, b) => pair((x) => on.drum(-8, 6, 3, a, 5, x).drum(6, 8, 5.2, b, 5.4, x)),
  vambraces: (on, a, b) =>
    pair((x) => on.tube([x, 0, -8], [x, 0, 7], 3.4, a, 4.8).tube([x, 3.6, -8], [x, 4.4, 8], 1, b)),

  workGloves: (on, a, b) =>
    pair((x, out) =>
      on
        .ball([x, 0, 2], 4.8, a, 6.6, 3)
        .tube([x - out * 4, 1, -1], [x - out * 5.6, 1, 3.6], 1.7, a)
        .drum(-10, -4, 4.8, b, 3.6, x),
    ),
  battingGloves: (on, a, b) =>
    pair((x) => {
      on.ball([x, 0, -1], 4.4, b, 5.4, 2.8);
      // Fingers fan out because the offset grows towards the tips: 2.8 at the knuckle becomes
      // 3.36.
      for (const k of [-2.8, 0, 2.8]) on.tube([x + k, 0, 2], [x + k * 1.2, 0, 7], 1.5, a);
      on.tube([x, 0, -6], [x, 0, -8], 3.2, a);
    }),
  leatherGloves: (on, a, b) =>
    pair((x, out) => {
      on.drum(-11, -2, 5.2, b, 3, x).ball([x, 0, 1], 3.8, a, 4.4, 2.6);
      for (const k of [-2.2, 0, 2.2]) on.tube([x + k, 0, 3], [x + k * 1.3, 0, 9], 1.2, a);
      on.tube([x - out * 3, 1, 0], [x - out * 5.4, 1, 3], 1.3, a);
    }),
  ironGloves: (on, a, b) =>
    pair((x) => {
      on.ball([x, 0, -1], 4.4, a, 5.4, 2.8).box([x, 2.8, 2.6], 4.2, 1, 1.6, b, 0);
      for (const k of [-2.8, 0, 2.8]) on.tube([x + k, 0, 4], [x + k * 1.1, 0, 8], 1.4, a);
      on.tube([x, 0, -6], [x, 0, -9], 3.8, b);
    }),

  dutyBelt: (on, a, b) =>
    on
      .ring([0, 0, 2], 10.4, 2, a, 0.5)
      .box([-7, 3, -2.6], 2.2, 1.8, 4, a, 0)
      .tube([7, 3, 3], [7.6, 3, -9], 1.5, of.iron)
      .box([0, 4.4, -3.4], 2.8, 1.4, 2.4, b, 0),
  hipBag: (on, a, b) =>
    on.ring([0, 0, 3], 10.4, 1.5, of.coal, 0.5).ball([0, 4, -4], 8, a, 5.4, 3.4).box([0, 7, -2], 5.4, 0.8, 0.9, b, 0),

  kneeTrousers: (on, a, b) =>
    legs(on, a)
      .box([0, 0, 7], 7, 3.2, 3, a, 0)
      .box([-4.4, 3.4, -3.4], 3, 1.4, 2.8, b, 0)
      .box([4.4, 3.4, -3.4], 3, 1.4, 2.8, b, 0),
  teamTrousers: (on, a, b) =>
    legs(on, a)
      .box([0, 0, 7], 7, 3.2, 3, a, 0)
      .tube([-4.8, 0.3, -6], [-4.8, 0.3, -10], 3.4, b)
      .tube([4.8, 0.3, -6], [4.8, 0.3, -10], 3.4, b),
  coatTail: (on, a, b) => legs(on, of.navy, 0).drum(-5, 9, 9.4, a, 6.4).drum(9, 11, 6.6, b),
  platedTrousers: (on, a, b) =>
    legs(on, a)
      .box([0, 0, 7], 7, 3.2, 3, a, 0)
      .ball([-4.8, 2.6, 1], 3.4, b, 4.6, 2)
      .ball([4.8, 2.6, 1], 3.4, b, 4.6, 2),

  tallBoots: (on, a, b) => {
    // The two boots differ in y as well as x, so one stands further forward than the other, and
    // both toes point towards positive x.
    for (const [x, y] of [
      [-5, -3],
      [5, 2],
    ] as const)
      on.tube([x, y, 11], [x, y, -5], 4.2, a, 3.2)
        .tube([x, y, -7], [x + 4.6, y + 2, -8], 3.2, a, 2.8)
        .tube([x, y, 10], [x, y, 11], 4.7, b);
  },
  greaves: (on, a, b) => {
    for (const [x, y] of [
      [-5, -3],
      [5, 2],
    ] as const)
      on.tube([x, y, 9], [x, y, -5], 3.8, a)
        .tube([x, y, -6], [x + 4.8, y + 2, -7], 3.6, a, 3.2)
        .ball([x + 0.6, y + 3, 4], 2.8, b, 5.4, 1.6);
  },

  crate: (on, a, b) =>
    on
      .box([0, 0, -1], 9, 5, 10, a, 0.2)
      .box([0, 0, 8.6], 9.6, 5.6, 2, b, 0.2)
      .box([-4.6, 4.6, -2], 0.9, 1, 8, b, 0.2)
      .box([5, 3.4, -2], 0.9, 1, 8, b, 0.2),
  roundPack: (on, a, b) =>
    on
      .ring([0, -3, 10], 3, 1, b)
      .ball([0, 0, 0], 10, a, 11.6, 6)
      .ball([0, 5.4, -4], 6, a, 5, 3)
      .tube([-5, 7.6, -1], [5, 7.6, -1], 0.9, b),
  packFrame: (on, a, b) =>
    on
      .tube([-7.6, -1, -12], [-7.6, -1, 12], 1.2, a)
      .tube([7.6, -1, -12], [7.6, -1, 12], 1.2, a)
      .tube([-7.6, -1, -9], [7.6, -1, -9], 1.1, a)
      .tube([-7, 2, 8], [7, 2, 8], 3.6, b)
      .tube([-7, 2, 0], [7, 2, 0], 4, of.navy),
  bannerPack: (on, a, b) =>
    on
      .tube([-4, -3, -6], [-4, -3, 14], 0.9, of.umber)
      .box([2.4, -3, 8.6], 6, 0.8, 5, b, 0)
      .ball([2.4, -1.4, 8.8], 2.2, of.bone, 2.2, 0.8)
      .box([0, 0, -6], 8.6, 4.6, 6.6, a, 0)
      .box([0, 0.4, -1], 9, 5, 1.8, b, 0),
  shellPack: (on, a, b) =>
    on
      .tube([6, -2, 6], [8, -2, 14], 0.8, of.iron)
      .ball([0, 0, -1], 9.4, a, 11, 5)
      .box([0, 4.6, 1], 1.4, 1, 8, b, 0)
      .box([0, 4.4, 1], 6, 0.9, 1.3, b, 0),
} satisfies Record<string, Piece>;
