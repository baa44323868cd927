/*
 * Models small signs from a few primitive shapes on a Bench. Each entry of the table takes the
 * bench and two tones, `a` and `b`, and places its parts by [x, y, z] points laid out around zero.
 * Details that keep their colour whatever tones come in, such as skin, eyes or steam, take it from
 * the palette or from a constant here. The keys of the table also form the exported type of names,
 * so a new entry extends that type by itself.
 */
import { glow } from '../kit/color.ts';
import { light, of } from '../kit/palette.ts';
import type { Bench } from './bench.ts';
import type { Shape } from './shapes.ts';

/**
 * `glow` repeats one colour for the dark, middle and light tone, so eyes and mouths stay equally
 * dark on all sides.
 */
const NIGHT = glow(0x10131f);
const SKIN = of.tan;

/**
 * Both balls scale with `r` and hang on the same `z`, so a figure can be resized by one number.
 * With z = 1 and r = 3 the head is centred at z 6.7 and the body at z -1.7. `y` moves the whole
 * figure, and the type of `tone` follows the second parameter of Shape.
 */
const person = (on: Bench, x: number, z: number, r: number, tone: Parameters<Shape>[1], y = 0): Bench =>
  on.ball([x, y, z + r * 1.9], r, SKIN).ball([x, y - 1, z - r * 0.9], r * 1.7, tone, r * 1.7, r);

/** Signs for actions and feelings that no item stands for. */
export const SIGNS = {
  fist: (on, a, b) => {
    // Four parallel fingers, 3.6 apart and symmetrical about x = 0.
    for (const x of [-5.4, -1.8, 1.8, 5.4]) on.tube([x, 2, 4], [x, 3, -1], 2.4, a);
    on.tube([-6, 3, -4], [2, 5, -3.4], 2.3, a).ball([0, 0, -2], 7.4, a, 5, 3).drum(-11, -6, 4.8, b);
  },
  aim: (on, a, b) => {
    on.ring([0, 0, 0], 8.4, 1.3, a);
    // Each pair is a direction that is multiplied by 5 for the inner end and by 12 for the outer
    // one, so the four marks cross the ring at 8.4. [1, 0] gives a tube from x 5 to x 12.
    for (const [x, z] of [
      [0, 1],
      [0, -1],
      [1, 0],
      [-1, 0],
    ] as const)
      on.tube([x * 5, 1, z * 5], [x * 12, 1, z * 12], 1, a);
    on.ball([0, 2, 0], 1.9, b);
  },
  slash: (on, a, b) => {
    // `k` shifts the same stroke sideways, and as 0 is falsy the middle stroke gets `a` and the
    // outer two `b`. Both tubes of a stroke use the point [k + 1, 0, 1] and the size 1.9 there;
    // change them together, or the stroke breaks at its bend.
    for (const k of [-5, 0, 5])
      on.tube([-8 + k, 0, 9], [k + 1, 0, 1], 0.7, k ? b : a, 1.9)
        .join()
        .tube([k + 1, 0, 1], [7 + k, 0, -9], 1.9, k ? b : a, 0.5);
  },
  // The three tubes form one zigzag, each starting at the point where the one before it ends, so a
  // bend has to be moved in two places.
  cracked: (on, a, b) =>
    on
      .slab([-5, 0, 0], 4.4, 10, a, 1.4, 0.2)
      .slab([6, -1, -1.4], 4.2, 9, a, 1.4, 0.2)
      .tube([1, 3, 11], [-1, 4, 4], 1, b)
      .tube([-1, 4, 4], [2.4, 4, -1], 1, b)
      .tube([2.4, 4, -1], [0, 4, -9], 1, b),
  // The second bar is the first with its x and z sizes swapped. Its centre lies 0.1 higher in y,
  // so the two faces don't coincide where the bars overlap.
  cross: (on, a) => on.box([0, 0, 0], 3.4, 2, 9.4, a, 0).join().box([0, 0.1, 0], 9.4, 2, 3.4, a, 0),
  haven: (on, a, b) =>
    on.ring([0, 0, 0], 10.4, 1.2, b, 0.95).box([0, 0, 0], 2, 1.6, 6, a, 0).join().box([0, 0.1, 0], 6, 1.6, 2, a, 0),
  drop: (on, a, b) => on.tube([0, 0, -4], [0, 0, 9], 6.8, a, 0.8).ball([-2, 5, -3], 2, b, 3, 1),
  pulse: (on, a, b) =>
    on
      .tube([-11, 0, 0], [-5, 0, 0], 1.2, a)
      .tube([-5, 0, 0], [-2, 0, 8], 1.2, a)
      .tube([-2, 0, 8], [2.4, 0, -8], 1.2, b)
      .tube([2.4, 0, -8], [5, 0, 0], 1.2, a)
      .tube([5, 0, 0], [11, 0, 0], 1.2, a),
  waves: (on, a, b) => on.ball([0, 0, 0], 3, b).ring([0, 0, 0], 7, 1.1, a).ring([0, 0, 0], 11, 0.9, a),
  cloud: (on, a, b) =>
    on.ball([-6, 0, -3], 5, b).ball([6, 0, -4], 4.6, b).ball([0, 1, 1], 7.4, a, 6.4).ball([5, 2, 2], 4, a),
  // Eyes and mouth are placed relative to the `x` and `y` of their mask, so they follow when a
  // mask is moved. The second mask sits 6 further along y than the first; its eyes come to [-7,
  // 11, 2] and [-1, 11, 2].
  twinmask: (on, a, b) => {
    for (const [x, y, tone] of [
      [4, 0, b],
      [-4, 6, a],
    ] as const)
      on.ball([x, y, 0], 7, tone, 9, 3)
        .dot([x - 3, y + 5, 2], NIGHT, 2, 2)
        .dot([x + 3, y + 5, 2], NIGHT, 2, 2)
        .tube([x - 2, y + 3, -4], [x + 2, y + 3, -4], 0.7, NIGHT);
  },
  speed: (on, a, b) => {
    // The outer lines start 2 later, as 5 * 0.4 = 2: they run from x -9 to -3, the middle one from
    // -11 to -3.
    for (const z of [5, 0, -5]) on.tube([-11 + Math.abs(z) * 0.4, -2, z], [-3, -2, z], 1, b);
    on.tube([0, 0, 8], [7, 0, 0], 2, a)
      .join()
      .tube([7, 0, 0], [0, 0, -8], 2, a)
      .tube([6, 0, 5], [11, 0, 0], 1.4, a)
      .join()
      .tube([11, 0, 0], [6, 0, -5], 1.4, a);
  },
  retreat: (on, a, b) =>
    on
      .ring([1, 0, -2], 7, 1.7, a, 1, -2.4, 1.6)
      .tube([1, 0, 5], [-3, 0, 5], 1.7, a)
      .tube([-4, 1, 10], [-9, 1, 5], 1.5, a)
      .join()
      .tube([-9, 1, 5], [-4, 1, 0], 1.5, a)
      .ball([1, 0, -2], 2.6, b),
  people: (on, a, b) => {
    person(on, -7, 1, 3, b);
    person(on, 7, 1, 3, b);
    // The middle figure is larger but starts lower, so the heads end up almost level: 0 + 3.6 *
    // 1.9 = 6.84 against 1 + 3 * 1.9 = 6.7. Its y of 7 sets it apart from the other two.
    person(on, 0, 0, 3.6, a, 7);
  },
  hands: (on, a, b) =>
    on
      .tube([-11, 0, -3], [-2, 1, 1], 3, a)
      .tube([11, 0, -3], [2, 0, 1], 3, b)
      .ball([0, 2, 2], 4.6, SKIN, 3.4, 3)
      .tube([-2, 5, 3.4], [3, 5, 1.4], 1.2, SKIN)
      .tube([-2, 5, 0.4], [2.4, 5, -1], 1.2, SKIN),
  weights: (on, a, b) => {
    on.tube([-11, 0, 0], [11, 0, 0], 1.2, of.silver);
    // The factor -1 or 1 mirrors both plates of one end, at 6 and 9.6, to the other end of the
    // bar.
    for (const x of [-1, 1]) on.box([x * 6, 0, 0], 1.5, 4, 7.4, a, 0.25).box([x * 9.6, 0, 0], 1.2, 3, 5, b, 0.25);
  },
  // The first two drums are the same vessel as in `eggRice`, `soup` and `empty`. A change of its
  // form has to be made in all four, or the dishes no longer match.
  bowl: (on, a, b) =>
    on
      .drum(-8, 0, 4, b, 9.4)
      .drum(0, 1, 10, b)
      .ball([0, 0, 1], 8.6, a, 5, 8)
      .dot([-4, 8, 3], of.leaf, 2, 2)
      .dot([3, 9, 3], of.coral, 2, 2)
      .dot([0, 8, 5], of.leaf, 2, 2),
  eggRice: (on, a, b) =>
    on
      .drum(-8, 0, 4, b, 9.4)
      .drum(0, 1, 10, b)
      .ball([0, 0, 1], 8.6, a, 4, 8)
      .ball([0, 3, 4], 5, light.paper, 1.6, 3)
      .ball([0, 5, 5.4], 2.2, light.warm, 1.6, 2),
  soup: (on, a, b) => {
    on.drum(-8, 0, 4, b, 9.4).drum(0, 1, 10, b).drum(1, 1.3, 8.4, a);
    // Three wisps of steam, each leaning 1.4 towards negative x at its upper end.
    for (const x of [-4, 1, 6]) on.tube([x, 0, 6], [x - 1.4, 0, 10], 0.7, light.paper);
  },
  empty: (on, a, b) =>
    on
      .drum(-8, 0, 4, b, 9.4)
      .drum(0, 1, 10, b)
      .drum(1, 1.2, 8.4, of.coal)
      .tube([2, 2, 2], [9, 0, 11], 0.9, a)
      .tube([-1, 3, 1], [4, 1, 11], 0.9, a),
  weary: (on, a, b) =>
    on
      .ball([0, 0, 0], 9.4, a)
      .tube([-6.4, 8, 1], [-2, 9, 0], 0.8, NIGHT)
      .tube([6.4, 8, 1], [2, 9, 0], 0.8, NIGHT)
      .tube([-2, 9, -4.4], [2, 9, -4.4], 0.8, NIGHT)
      .ball([8, 6, 7], 2, b, 3, 2),
  moon: (on, a, b) => on.ring([0, 0, 0], 6.4, 3, a, 1, 0.9, 5).ball([7, 0, 6], 1.7, b).ball([9, 0, -2], 1.2, b),
  house: (on, a, b) =>
    on
      .box([0, 0, -5], 7.4, 7, 5, a, 0.6)
      .roof(0, 9.4, 8.6, 8, b, 0.6)
      .dot([4, 8, -5], of.wood, 4, 6)
      .dot([-7, 6, -4], light.lamp, 2, 4),
  paw: (on, a, b) => {
    on.ball([0, 0, -3.4], 6, a, 5, 3);
    for (const [x, z] of [
      [-7.4, 2],
      [-2.8, 6.4],
      [2.8, 6.4],
      [7.4, 2],
    ] as const)
      on.ball([x, 0, z], 2.5, b, 3, 2);
  },
  letter: (on, a, b) =>
    on
      .slab([0, 0, 0], 11, 7.4, a, 1, 0.3)
      .tube([-10, 3, 6.4], [0, 4, -1], 0.8, b)
      .tube([10, 3, 6.4], [0, 4, -1], 0.8, b)
      .ball([0, 5, -1], 2.2, of.coral, 2.2, 1),
  cup: (on, a, b) =>
    on
      .ring([-7, 0, 5], 3.4, 1, a)
      .ring([7, 0, 5], 3.4, 1, a)
      .drum(-1, 9, 4, a, 7.4)
      .drum(9, 9.4, 6.4, of.umber)
      .drum(-6, -1, 1.6, a)
      .drum(-10, -6, 6, b, 5),
  bubble: (on, a, b) =>
    on
      .ball([0, 0, 2], 11, a, 7.4, 4)
      .tube([-5, 0, -3], [-8, 0, -9], 2.4, a, 0.6)
      .dot([-5, 6, 2], b, 2, 2)
      .dot([0, 6, 2], b, 2, 2)
      .dot([5, 6, 2], b, 2, 2),
  dots: (on, a, b) => {
    for (const [x, tone] of [
      [-8, a],
      [0, b],
      [8, a],
    ] as const)
      on.ball([x, 0, 0], 3, tone);
  },
  scooter: (on, a, b) =>
    on
      .ring([-7.4, 0, -6], 3.4, 1.7, of.coal)
      .ring([7.4, 0, -6], 3.4, 1.7, of.coal)
      .tube([-8, 0, 0], [0, 0, -4], 2.6, a)
      .tube([0, 0, -4], [5, 0, -3], 1.7, a)
      .tube([5, 0, -3], [7, 0, 6], 1.9, a)
      .tube([6.4, 0, 7], [3, 0, 9], 1, b)
      .tube([-9, 0, 3.4], [-2, 0, 3], 1.9, b)
      .ball([8.4, 1, 4.4], 1.7, light.lamp),
  keypad: (on, a, b) => {
    // Equal tones lie on a diagonal, so that neighbouring keys always differ.
    for (const [x, z, tone] of [
      [-5.4, 5.4, a],
      [5.4, 5.4, b],
      [-5.4, -5.4, b],
      [5.4, -5.4, a],
    ] as const)
      on.slab([x, 0, z], 4.4, 4.4, tone, 1.4, 0.3);
  },
  query: (on, a, b) =>
    on.ring([0, 0, 4.4], 4.6, 1.9, a, 1, -1, 3).tube([2.6, 0, 0.6], [0, 0, -3], 1.9, a).ball([0, 0, -8.4], 2.2, b),
  pin: (on, a, b) => on.tube([0, 0, 4], [0, 0, -10], 6.4, a, 0.7).ball([0, 5, 4.6], 2.8, b, 2.8, 2),
  gift: (on, a, b) =>
    on
      .box([0, 0, -4], 8, 8, 5, a, 0.78)
      .box([0, 0, 2.4], 8.8, 8.8, 1.4, b, 0.78)
      .ring([-3.4, 4, 6.4], 2.6, 1, b)
      .ring([3.4, 4, 6.4], 2.6, 1, b),
  crown: (on, a, b) => {
    on.drum(-7, -1, 9, a, 9.4);
    // The y of a point falls with its distance from the middle, to follow the round band: 2.8 at x
    // = 3 and 0.8 at x = 8. The factor 1.1 spreads the tips outwards, from 8 to 8.8.
    for (const x of [-8, -3, 3, 8])
      on.tube([x, 4 - Math.abs(x) * 0.4, -1], [x * 1.1, 4 - Math.abs(x) * 0.4, 6], 1.8, a, 0.9).ball(
        [x * 1.1, 4, 7.4],
        1.5,
        b,
      );
  },
  lantern: (on, a, b) => {
    on.ring([0, 0, 11], 2.4, 0.9, of.wood)
      .drum(8, 10, 4, b)
      .drum(-7, 8, 5.4, a, 5.4)
      .ball([0, 0, 0.5], 9, glow(a[2]), 7.4, 9)
      .drum(-10, -7, 4, b);
    // The ribs follow the curve of the body: the middle one lies at y 9, the outer ones at 9 - 4.4
    // * 0.5 = 6.8.
    for (const x of [-4.4, 0, 4.4]) on.tube([x, 9 - Math.abs(x) * 0.5, 5], [x, 9 - Math.abs(x) * 0.5, -4], 0.7, b);
    on.tube([0, 0, -10], [0, 0, -14], 1, b);
  },
  feather: (on, a, b) =>
    on
      .tube([-9, 0, -9], [2, 0, 3], 0.7, b)
      .tube([-5, 0, -5], [3, 0, 4], 2.6, a, 4)
      .join()
      .tube([3, 0, 4], [9, 0, 10], 4, a, 0.8)
      .tube([-4, 4, -4], [7, 4, 8], 0.5, b),
} satisfies Record<string, Shape>;

/**
 * `satisfies` checks the entries against Shape but keeps their literal keys, so this is a union of
 * the names above and not just `string`.
 */
export type SignName = keyof typeof SIGNS;
