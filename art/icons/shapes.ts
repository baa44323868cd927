/*
 * Maps each shape name to a function that models an item on a bench from solids such as tubes,
 * balls, boxes, drums, rings and slabs. Coordinates run x across, y towards the front and z up,
 * with the origin near the middle of the item. Long items place their parts by share of a common
 * diagonal, and several fish share fin and tail helpers. Builders keep no state of their own: they
 * add to the bench they are given, and many return it from the chain. The outfits are merged into
 * the same table, whose keys then form the type of valid names.
 */
import { glow, type Ramp } from '../kit/color.ts';
import { light, of } from '../kit/palette.ts';
import type { Paint, Vec } from '../kit/solid.ts';
import type { Bench } from './bench.ts';
import { OUTFITS } from './outfits.ts';

/** How an item is built: from its main material and a second one. */
export type Shape = (on: Bench, a: Ramp, b: Ramp) => unknown;

const WOOD = of.wood;
/**
 * This is the silver ramp, not of.steel, which keys and rod2 use directly. Changing one does not
 * touch the other.
 */
const STEEL = of.silver;
/** Long things lie from the lower left to the upper right. */
const P: Vec = [-9, 0, -10];
/**
 * From P to Q is 19 across and 21 up, about 28.3 units, so a share of 0.1 is roughly 2.8 units.
 * That helps when weighing a share against a thickness.
 */
const Q: Vec = [10, 0, 11];
/**
 * Gives a point on the diagonal. A share below 0 or above 1 is not clamped and simply runs past
 * the ends, as the spear does. Positive out moves to the upper left and negative to the lower
 * right, about one unit per step, and near becomes y, so the y of P and Q is ignored. For example
 * at(0.5, 4) is (-2.3, 0, 3.3).
 */
const at = (share: number, out = 0, near = 0): Vec => [
  P[0] + (Q[0] - P[0]) * share - out * 0.7,
  near,
  P[2] + (Q[2] - P[2]) * share + out * 0.7,
];

/**
 * Builds a new ramp out of the third tone of the given one; vials uses it to set its middle tube
 * apart.
 */
const pill = (ramp: Ramp): Ramp => glow(ramp[2]);
/**
 * Shared by the fish only. Other dark holes, as in pistol and lock, make the same ramp themselves
 * and do not follow a change here.
 */
const EYE = glow(0x10131f);
/** A fish is lighter below. */
const belly =
  (a: Ramp, b: Ramp): Paint =>
  (_x, _y, z) =>
    z < -0.3 ? b : a;
/**
 * Only the back fin follows high; the lower one stays put. bigfish passes 6.4 because its body is
 * 7.4 high, which puts the fin from 5.4 up to 8.8 instead of from 4 to 7.4.
 */
const fins = (on: Bench, tone: Ramp, high = 5): Bench =>
  on.tube([-3, 0, high - 1], [2, 0, high + 2.4], 1.8, tone, 0.7).tube([-3, 4, -1], [0, 4, -3.4], 1.2, tone, 0.7);
/**
 * Two lobes leave one root and end 4 further right, spread above and below. The root should lie
 * inside the body: fish reaches x 8.4 and roots its tail at 8.
 */
const tail = (on: Bench, tone: Ramp, x: number, spread: number): Bench =>
  on.tube([x, 0, 0], [x + 4, 0, spread], 1.6, tone, 2).tube([x, 0, 0], [x + 4, 0, -spread], 1.6, tone, 2);

/** Half the width of a shield at a height: it is flat above and pointed below. */
const heater = (z: number): number =>
  z > 9 ? 8.6 - (z - 9) * 0.8 : z > -2 ? 9.4 : 9.4 * Math.sqrt(Math.max(0, 1 - ((z + 2) / 11) ** 2));

/**
 * The outfits are spread first, so an entry below with the same key would silently replace one of
 * them. Keys are also used as plain strings elsewhere, for instance purse and safePack in
 * pouches.ts, so renaming one means changing those too.
 */
export const SHAPES = {
  ...OUTFITS,

  // Weapons
  crowbar: (on, a, b) =>
    on
      .tube(at(0), at(0.86), 1.7, a)
      .tube(at(0.86), at(1, 4), 1.7, a, 1)
      .tube(at(0), at(-0.04, -3), 1.6, a, 0.9)
      .tube(at(0.08), at(0.36), 2.2, b),
  // The cross pieces must be longer than the barrel is thick to show as spikes. At share 0.7 the
  // barrel has a radius of about 2.7, and the spike reaches about 4.5 to each side.
  bat: (on, a, b) =>
    on
      .tube(at(0), at(0.4), 1.5, a)
      .tube(at(0.4), at(1), 2, a, 3.4)
      .tube(at(0.7, -4.5), at(0.7, 4.5), 0.6, b)
      .tube(at(0.88, -5), at(0.88, 5), 0.6, b)
      .tube(at(0.04), at(0.22), 1.9, of.slate),
  baton: (on, a, b) => on.tube(at(0), at(1), 2, a).tube(at(0.04), at(0.3), 2.4, b),
  // The spikes along and across come out nearly equal: 0.26 of the diagonal is about 7.4 units,
  // against 7 across. Both stand out from the head, whose radius is 5.
  mace: (on, a, b) =>
    on
      .tube(at(0), at(0.7), 1.5, b)
      .ball(at(0.86), 5, a)
      .tube(at(0.86, -7), at(0.86, 7), 0.9, a)
      .tube(at(0.6), at(1.12), 0.9, a),
  // The guard reaches 1 to one side and 3 to the other, so it is lopsided on purpose of its
  // offsets, and the blade starts just beyond it and tapers from 2.3 to 0.7.
  knife: (on, a, b) =>
    on.tube(at(0.05), at(0.36), 1.9, b).tube(at(0.4, -1), at(0.4, 3), 1, of.slate).tube(at(0.44), at(1), 2.3, a, 0.7),
  scalpel: (on, a, b) => on.tube(at(0), at(0.66), 1.3, b).tube(at(0.68, 0.4), at(0.96, 0.4), 1.7, a, 0.5),
  sword: (on, a, b) =>
    on.tube(at(-0.02), at(0.24), 1.6, b).ball(at(0.28), 2.8, of.amber, 2.8, 2).tube(at(0.32), at(1.08), 1.6, a, 0.7),
  spear: (on, a, b) => on.tube(at(-0.06), at(0.74), 1.1, b).tube(at(0.74), at(1.1), 2.8, a, 0.5),
  glaive: (on, a, b) => on.tube(at(-0.06), at(0.66), 1.2, b).tube(at(0.66, 1), at(1.04, 3.4), 2.8, a, 0.8),
  // Blade and hook sit on opposite sides of the shaft because their out values have opposite
  // signs, 3 and -5.
  halberd: (on, a, b) =>
    on
      .tube(at(-0.06), at(0.9), 1.2, b)
      .tube(at(0.9), at(1.16), 1.7, a, 0.5)
      .ball(at(0.78, 3), 4, a, 4, 1)
      .tube(at(0.76), at(0.7, -5), 1.4, a, 0.6),
  pole: (on, a, b) => on.tube(at(-0.06), at(1.08), 1.5, a).tube(at(0.4), at(0.6), 1.9, b),
  axe: (on, a, b) => on.tube(at(0), at(1), 1.4, b).ball(at(0.82, 3.4), 5.4, a, 5.4, 1.2),
  /** A blade that widens to its edge, and a pick behind it. */
  fireAxe: (on, a, b) => {
    on.tube(at(0), at(1.04), 1.6, b);
    // Nine strips side by side make the blade, each longer than the last: at out 0 both ends
    // coincide, at out 8 the strip runs from share 0.744 to 1, about 7 units. Strips lie one unit
    // apart with a thickness of 1.5, so they overlap without gaps, and the last two are pale to
    // form the edge.
    for (let out = 0; out <= 8; out += 1)
      on.join().tube(at(0.84 - 0.012 * out, -out), at(0.84 + 0.02 * out, -out), 1.5, out > 6 ? of.paper : a);
    // Positive out puts the pick on the side away from the blade, narrowing from 1.9 to 0.6.
    on.tube(at(0.84, 1), at(0.78, 7), 1.9, a, 0.6);
  },
  club: (on, a, b) =>
    on
      .tube(at(0), at(0.3), 1.7, b)
      .tube(at(0.3), at(1.04), 2, a, 4)
      .ball(at(0), 2.4, of.amber)
      .tube(at(0.3), at(0.34), 2.5, of.amber),
  cutter: (on, a, b) => {
    on.tube(at(-0.02), at(0.28), 1.7, b).tube(at(0.3, -4), at(0.3, 4), 1.3, b);
    // Three strips 2 apart overlap to make a broad blade. The one at 2 stops at share 1 while the
    // others go on to 1.08, which slants the tip, and the one at -2 is pale as the cutting edge.
    for (const out of [-2, 0, 2])
      on.join().tube(at(0.34, out), at(out > 0 ? 1 : 1.08, out), 1.7, out < 0 ? of.paper : a);
  },
  // The handle ends at 0.84, just inside the head at 0.86, so no gap shows between them.
  hammer: (on, a, b) => on.tube(at(0), at(0.84), 1.5, b).tube(at(0.86, -6), at(0.86, 6), 3.4, a),
  hook: (on, a, b) =>
    on
      .tube(at(0), at(0.3), 2, b)
      .tube(at(0.3), at(0.72), 1.4, a)
      .tube(at(0.72), at(0.98, 3), 1.4, a)
      .tube(at(0.98, 3), at(0.84, 8), 1.4, a, 0.7),
  // The curve swings out to -3 and then back over to 8. Each tube of the blade begins at the point
  // where the one before ended, so a bend has to be changed in both places.
  sickle: (on, a, b) =>
    on
      .tube(at(0), at(0.4), 1.9, b)
      .tube(at(0.42), at(0.74, -3), 1.8, a)
      .tube(at(0.74, -3), at(1, 2), 1.7, a)
      .tube(at(1, 2), at(0.94, 8), 1.5, a, 0.5),
  knuckle: (on, a, b) => {
    for (const x of [-7.5, -2.5, 2.5, 7.5]) on.ring([x, 0, 3], 2.7, 1, a);
    on.tube([-8, 0, -3], [8, 0, -3], 2.2, b);
  },
  pistol: (on, a, b) =>
    on
      .box([1, 0, 4], 10, 1.9, 2.9, a, 0)
      .box([-5, 0.4, -4], 2.7, 1.7, 5.6, b, 0)
      .ring([1, 0, -1], 2.6, 0.8, a)
      .dot([10, 2, 4.4], glow(0x10131f), 2, 2),
  rifle: (on, a, b) =>
    on
      .tube(at(0.5), at(1.1), 1.1, a)
      .tube(at(0.26), at(0.7), 2.2, a)
      .tube(at(-0.04), at(0.28), 2.6, b, 1.9)
      .tube(at(0.44), at(0.38, -6), 1.6, of.coal)
      .tube(at(0.56, 2.6), at(0.68, 2.6), 1, of.coal),
  // Both limbs and both halves of the string share the tips at (0.74, ±9), so move them together.
  // The string runs back to 0.42, about 9 units behind the tips, which shows the bow drawn, and
  // the bolt starts right there.
  crossbow: (on, a, b) =>
    on
      .tube(at(0), at(0.84), 1.8, b)
      .tube(at(0.74, 9), at(0.86), 1.2, a)
      .tube(at(0.86), at(0.74, -9), 1.2, a)
      .tube(at(0.74, 9), at(0.42), 0.5, of.paper)
      .tube(at(0.42), at(0.74, -9), 0.5, of.paper)
      .tube(at(0.44), at(1.08), 0.7, of.coral),
  // The second blade lies 2 further back, so the crossing has a clear front and rear. Each grip
  // lies 1 in front of its own blade.
  twin: (on, a, b) =>
    on
      .tube([-9, 0, -9], [8, 0, 9], 1.6, a, 0.8)
      .tube([9, -2, -9], [-8, -2, 9], 1.6, a, 0.8)
      .tube([-10, 1, -10], [-6, 1, -6], 2.1, b)
      .tube([10, -1, -10], [6, -1, -6], 2.1, b),

  // Worn
  helmet: (on, a, b) =>
    on
      .ball([0, 0, 0], 11, a, 11, 11, (_x, _y, z) => (z < -0.25 ? undefined : z < 0 ? b : a))
      .ball([0, 7, -1.6], 9, b, 1.3, 7),
  // Where the paint returns undefined the ball has no surface, so only the part above -0.1 remains
  // as a dome. Paints on balls compare with fractions like this one, while those on slabs compare
  // with sizes in units.
  cap: (on, a, b) =>
    on.ball([0, 0, 0], 10, a, 8, 10, (_x, _y, z) => (z < -0.1 ? undefined : a)).ball([2, 9, -0.6], 8, b, 1.2, 7),
  // The lenses are smaller than their frames but stand further forward, 2 + 1.6 = 3.6 against 2.4,
  // so a rim of the frame stays visible around each.
  goggles: (on, a, b) =>
    on
      .ring([0, -5, 0], 10, 1.5, of.umber, 0.6)
      .ball([-5.4, 0, 0], 5.2, a, 5.2, 2.4)
      .ball([5.4, 0, 0], 5.2, a, 5.2, 2.4)
      .ball([-5.4, 2, 0], 3.4, b, 3.4, 1.6)
      .ball([5.4, 2, 0], 3.4, b, 3.4, 1.6),
  mask: (on, a, b) =>
    on
      .ring([0, -4, 1], 10, 0.9, of.slate, 0.8)
      .tube([-4, 0, 4], [4, 0, 4], 3.6, a)
      .tube([-5.4, 0, -1], [5.4, 0, -1], 5, a)
      .tube([0, 2, 4], [0, 3, -3], 3.8, a)
      .ball([-8, 4, -4], 4, b, 4, 3)
      .ball([8, 4, -4], 4, b, 4, 3)
      .ball([0, 6, -4], 2.4, of.coal, 2.4, 2),
  // The window reaches y 6.4 while the ball ends at 6, so it shows in front of the curved face.
  welding: (on, a, b) => on.ball([0, 0, 0], 9.6, a, 11, 6).box([0, 5, 2], 5.6, 1.4, 2.6, b, 0),
  // The pockets run from y 3 to 5 and the front of the body is at 3.6. They are sunk in slightly,
  // so no gap opens behind them.
  vest: (on, a, b) =>
    on
      .box([0, 0, -2], 9, 3.6, 8, a, 0)
      .box([-5.6, 0, 8], 2.2, 3.2, 3, a, 0)
      .box([5.6, 0, 8], 2.2, 3.2, 3, a, 0)
      .box([-4.4, 4, -4], 3, 1, 2.4, b, 0)
      .box([4.4, 4, -4], 3, 1, 2.4, b, 0),
  // The first two tubes repeat the numbers of sleeves in outfits.ts without calling it, so a
  // change there does not arrive here.
  coat: (on, a, b) =>
    on
      .box([0, 0, -2], 7, 3.4, 9, a, 0)
      .tube([-8, 0, 6], [-11, 1, -5], 2.8, a)
      .tube([8, 0, 6], [11, 1, -5], 2.8, a)
      .tube([-6, 0, 7], [6, 0, 7], 2.9, a)
      .box([0, 4, -2], 0.9, 0.6, 8.6, b, 0)
      .ball([0, 2, 8], 3.4, b, 2),
  hood: (on, a, b) =>
    on
      .box([0, 0, -4], 7.4, 3.4, 8, a, 0)
      .tube([-8, 0, 2], [-11, 1, -8], 2.8, a)
      .tube([8, 0, 2], [11, 1, -8], 2.8, a)
      .ball([0, 1, 6], 6.4, a, 6)
      .ball([0, 4, 5.6], 4.2, b, 4, 3),
  gloves: (on, a, b) => {
    for (const x of [-5.6, 5.6]) {
      on.ball([x, 0, -1], 4.2, a, 5, 2.6);
      // Fingers start 2.6 apart with a radius of 1.25, which leaves a gap of just 0.1, and the
      // factor 1.2 opens it to about 0.6 at the tips. Thicker fingers would merge at the knuckles.
      for (const k of [-2.6, 0, 2.6]) on.tube([x + k, 0, 2], [x + k * 1.2, 0, 7.4], 1.25, a);
      // Math.sign(x) points outward, so subtracting it puts the thumbs on the inner sides, from
      // 1.6 to 0.2 on the right and mirrored on the left.
      on.tube([x - Math.sign(x) * 4, 0.6, -1], [x - Math.sign(x) * 5.4, 0.6, 2.4], 1.2, a);
      on.tube([x, 0, -6], [x, 0, -8.6], 3.4, b);
    }
  },
  bracers: (on, a, b) => {
    for (const x of [-5.8, 5.8])
      on.tube([x, 0, -8], [x * 1.06, 0, 8], 3.6, a, 4.4)
        .tube([x, 0.4, -3], [x, 0.4, -2], 4.2, b)
        .tube([x, 0.4, 3], [x, 0.4, 4], 4.5, b);
  },
  // The ring is flattened to 0.52 of its height, so its lowest point is at -10.4 * 0.52, about
  // -5.4. The buckle sits at -5.6 for that reason and has to follow if radius or flattening
  // change.
  belt: (on, a, b) =>
    on.ring([0, 0, 0], 10.4, 2, a, 0.52).box([0, 3, -5.6], 3.4, 1.6, 3, b, 0).box([0, 4.4, -5.6], 1.6, 0.9, 1.3, a, 0),
  pouchBelt: (on, a, b) =>
    on
      .ring([0, 0, 2], 10.4, 1.8, a, 0.5)
      .box([-6.4, 3, -3.4], 2.8, 1.8, 3.4, b, 0)
      .box([6.4, 3, -3.4], 2.8, 1.8, 3.4, b, 0)
      .box([0, 4, -4], 2.4, 1.4, 2.4, of.amber, 0),
  // A patch on one knee only, so this shape is not mirrored. The legs have the same numbers as the
  // default of legs in outfits.ts.
  trousers: (on, a, b) =>
    on
      .box([0, 0, 7], 7, 3.2, 3, a, 0)
      .tube([-3.8, 0, 5], [-4.8, 0, -9], 3.8, a, 3)
      .tube([3.8, 0, 5], [4.8, 0, -9], 3.8, a, 3)
      .box([0, 3, 9], 7.2, 0.9, 1.1, b, 0)
      .box([4.6, 3.4, -2], 2, 0.9, 2, b, 0),
  boots: (on, a, b) => {
    // Each pair is x and y of one boot. The nearer one stands at y 2 and the other at -3, and
    // everything else is placed relative to that.
    for (const [x, y] of [
      [-5, -3],
      [5, 2],
    ] as const)
      on.tube([x, y, 8], [x, y, -4], 3.8, a)
        .tube([x, y, -6], [x + 4.6, y + 2, -7], 3.5, a, 3)
        .tube([x - 2, y + 1, -9], [x + 5.4, y + 3, -9.6], 2, b);
  },
  shoes: (on, a, b) => {
    // The shoes lie in the same x range and are told apart by y and z: the one further back is 8
    // higher, so the front one does not hide it.
    for (const [y, z] of [
      [-4, 4],
      [4, -4],
    ] as const)
      on.tube([-6, y, z + 1], [5, y, z - 1], 3.8, a, 2.8)
        .tube([-8, y + 1, z - 3], [8, y + 1, z - 3.4], 1.5, b)
        .ball([-6, y, z + 3], 3, of.coal, 1.6);
  },
  // Parts are layered towards the front: the body ends at y 4.4, the flap at 5.8, the pocket at 7
  // and its strap at 7.6. A deeper body would swallow the thinner layers first.
  pack: (on, a, b) =>
    on
      .ring([0, -3, 9], 3, 1, b)
      .box([0, 0, -1], 8, 4.4, 9, a, 0)
      .tube([-6, 0, 8], [6, 0, 8], 3.8, a)
      .box([0, 4.8, 4], 8.4, 1, 3.4, b, 0)
      .box([0, 5.4, -5.4], 5.6, 1.6, 3.4, a, 0)
      .box([0, 7, -3], 5.8, 0.6, 1.1, b, 0)
      .dot([0, 8, 2], of.amber, 2, 2),
  // The last two numbers are the start and end angle in radians. From 0 to Math.PI leaves only the
  // upper half of the ring, which makes the strap; toolbox, lock and bucket do the same.
  satchel: (on, a, b) =>
    on
      .ring([0, -2, 4], 9, 1, b, 0.9, 0, Math.PI)
      .box([0, 0, -3], 10, 3.6, 6.4, a, 0)
      .box([0, 3.8, -0.4], 10, 0.8, 3.8, b, 0)
      .box([0, 4.8, -3.4], 1.5, 0.8, 1.8, of.amber, 0),
  // Each drum starts at the height where the one below ends, so heights must be moved together.
  // The band has radius 4.4 between necks of 3.8 and 3.6, which lets it stand out.
  pouch: (on, a, b) =>
    on
      .ball([0, 0, -3], 9.4, a, 8, 7.4)
      .drum(3, 5, 5.4, a, 3.8)
      .drum(5, 6.4, 4.4, b)
      .drum(6.4, 10, 3.6, a, 6.4)
      .ball([0, 7, -3], 3, light.warm, 3, 1),
  /** Soft, gathered by a cord, with a coin on it. */
  purse: (on, a, b) =>
    on
      .ball([0, 0, -3.4], 9.6, a, 8.2, 7.2)
      .drum(3.4, 8.4, 3.4, a, 6.6)
      .ring([0, 0, 3.6], 4.4, 1.1, of.bone, 0.4)
      .ball([0, 6.6, -3.4], 4.6, b, 4.6, 1.6)
      .ball([0, 7.8, -3.4], 2.2, of.lemon, 2.2, 1),
  /** Hard, with a lock as large as a plate. */
  safePack: (on, a, b) =>
    on
      .ring([0, -3, 10], 3.2, 1.2, of.coal)
      .box([0, 0, -1], 8.6, 4.6, 10, a, 0)
      .box([0, 0.4, 9.6], 9, 5, 1.4, b, 0)
      .box([0, 0.4, -10], 9, 5, 1.2, b, 0)
      .ball([0, 5, 0], 5, b, 5, 1.6)
      .ball([0, 6.4, 0], 2.4, of.coal, 2.4, 1),
  sling: (on, a, b) => on.ring([0, 0, 0], 10, 1.7, a, 1.05, 0.3, 5.9).box([7, 2, -6], 2.6, 1.2, 3, b, 0),
  shield: (on, a, b) =>
    on
      .slab([0, 0, -0.6], 11, 13, a, 1.4, 0, (x, _y, z) => {
        // How far the point lies inside the outline at its height. At z 3 the half width is 9.4,
        // so x 8 leaves 1.4 and x 9.5 gives a negative value.
        const room = heater(z) - Math.abs(x);
        // Outside the outline nothing is drawn. Within 1.8 of the side, or above 10.4, the rim
        // colour is used, so x 8 at z 3 is rim and x 5 is field. The outline test has to come
        // first, as a negative value would also pass for rim.
        return room < 0 ? undefined : room < 1.8 || z > 10.4 ? b : a;
      })
      .ball([0, 2, 2], 3.6, b, 4, 1.4),
  /** A tall plate with a window, bent at the sides. */
  riotShield: (on, a, b) =>
    on
      .slab([0, 0, 0], 8.6, 12.6, a, 1.4, 0, (x, _y, z) => {
        // Cuts the corners at 45 degrees: up to a height of 9 the full 8.6 is allowed, and at 12
        // only 8.6 - 3 = 5.6.
        if (Math.abs(x) + Math.max(0, Math.abs(z) - 9) > 8.6) return undefined;
        // The window, with a slanted gleam where x + z lies between 5.4 and 8. At z 5 that is from
        // x 0.4 to 3.
        if (z > 3 && z < 8.4 && Math.abs(x) < 5.6) return x + z > 5.4 && x + z < 8 ? light.paper : of.sky;
        // The bent sides are only a change of colour beyond 7; the slab itself stays flat.
        return Math.abs(x) > 7 ? b : a;
      })
      .box([0, 1.8, -3.4], 5, 0.8, 1.4, b, 0),
  /** For a blade: a flask of oil, a powder ball on its stick, and a cloth. */
  careKit: (on, a, b) =>
    on
      .box([0, 0, -7], 12, 5, 2.6, a, 0)
      .drum(-4, 3, 3, of.bone, 3, -7, 1)
      .drum(3, 6, 1.4, b, 1.4, -7, 1)
      .tube([2, 1, -4], [4, 1, 5], 0.9, of.wood)
      .ball([4.4, 1, 7.4], 4, of.paper)
      .box([7.6, 2, -3.4], 3.6, 2.4, 1.4, b, 0.2),
  // The bib ends at -0.4 and the skirt begins at 1.6, so the two overlap by 2. The strings leave
  // at height 1, near the top of the skirt.
  apron: (on, a, b) =>
    on
      .ring([0, -1, 9], 4, 1, b, 1)
      .box([0, 0, 4], 5, 1.2, 4.4, a, 0)
      .box([0, 0, -5.4], 9.4, 1.4, 7, a, 0)
      .tube([-9, 0, 1], [-13, 0, -1], 0.9, b)
      .tube([9, 0, 1], [13, 0, -1], 0.9, b)
      .box([0, 1.8, -5], 4.4, 0.7, 2.8, b, 0),
  /** Rolled up at both ends. */
  chart: (on, a, b) =>
    on
      .box([0, 0, 0], 10, 0.8, 7.4, a, 0)
      .tube([-10.6, 1, -8.4], [-10.6, 1, 8.4], 2.2, a)
      .tube([10.6, 1, -8.4], [10.6, 1, 8.4], 2.2, a)
      .tube([-6, 1.6, -4], [-1, 1.6, 3], 0.8, b)
      .tube([-1, 1.6, 3], [5, 1.6, -1], 0.8, b)
      .dot([6, 2.4, 3], light.coral, 3, 3),

  // Tools and papers
  wrench: (on, a) =>
    on
      .tube(at(0.1), at(0.82), 1.8, a)
      .tube(at(0.84), at(1.04, 3.6), 2, a, 1.3)
      .tube(at(0.84), at(1.08, -2.6), 2, a, 1.3)
      .ring(at(0.06), 2.6, 1.1, a),
  // All boxes share the turn of 0.35 and must keep it together. The clasp is at x 2 and not 0
  // because the turn carries the middle of the front sideways, by 5.6 * sin 0.35, about 1.9.
  toolbox: (on, a, b) =>
    on
      .box([0, 0, -3], 11, 5, 5.4, a, 0.35)
      .box([0, 0, 3.4], 11, 5, 1.1, b, 0.35)
      .ring([0, 0, 4], 4, 1, of.coal, 0.9, 0, Math.PI)
      .box([2, 5.6, -1], 1.7, 0.8, 1.8, of.amber, 0.35),
  case: (on, a, b) =>
    on
      .box([0, 0, -1], 11, 4.4, 7, a, 0.3)
      .ring([0, 0, 6], 3, 1, of.slate, 0.8, 0, Math.PI)
      .box([1.6, 4.8, -1], 1.4, 0.7, 4, b, 0.3)
      .box([1.6, 4.8, -1], 4, 0.7, 1.4, b, 0.3),
  remote: (on, a, b) =>
    on
      .slab([0, 0, -2], 5.4, 8.4, a, 1.8, 0.3)
      .tube([3, 0, 6], [5, -1, 13], 0.6, STEEL)
      .slab([0, 2.4, 1.6], 3.4, 2.4, b, 0.7, 0.3)
      .dot([-2, 5, -5], light.coral, 2, 2)
      .dot([2, 5, -5], light.jade, 2, 2),
  radio: (on, a, b) =>
    on
      .box([0, 0, -2], 8, 3.4, 8, a, 0.25)
      .tube([6, 0, 6], [8, 0, 14], 0.7, STEEL)
      .ball([-1, 4, -4.6], 4, of.coal, 4, 1)
      .box([0.6, 4, 3], 5.4, 0.7, 1.8, b, 0.25),
  horn: (on, a, b) =>
    on
      .tube([-9, 0, -4], [-3, 1, -1], 2.2, b)
      .tube([-3, 1, -1], [7, 3, 4], 2.6, a, 7)
      .ball([8, 5, 4.4], 5.4, of.coal, 5.4, 3)
      .tube([-3, 0, -3], [-4, 0, -9], 1.3, of.coal),
  // The pages are slightly smaller than the cover but pushed forward by 0.4, so they come out past
  // its front face and show as a pale strip.
  book: (on, a, b) =>
    on
      .box([0, 0, -2], 8, 10, 2.8, a, 0.5)
      .box([0.4, 0.4, -2], 7.6, 9.8, 2, of.paper, 0.5)
      .box([0, 0, 0.9], 8, 10, 0.9, a, 0.5)
      .box([0, 0, 2], 4, 2.4, 0.4, b, 0.5),
  map: (on, a, b) =>
    on
      .slab([-6, 0, 0], 4, 9, a, 0.6, 0.24)
      .slab([0, 1, 0.6], 3.4, 9, a, 0.6, 0.5)
      .slab([6, 0, 0], 4, 9, a, 0.6, 0.24)
      .tube([-8, 3, -4], [0, 4, 2], 0.7, b)
      .tube([0, 4, 2], [7, 3, -1], 0.7, b)
      .dot([7, 5, 2], light.coral, 3, 3),
  paper: (on, a, b) => {
    on.slab([0, 0, 0], 7.4, 10, a, 0.7, 0.3);
    // Four lines of writing; the lower ones lie nearer to the front, from y 1.1 at z 5 to y 2 at z
    // -4.
    for (const z of [5, 2, -1, -4]) on.slab([0, 1.6 - z * 0.1, z], 4.8, 0.5, b, 0.5, 0.3);
  },
  ticket: (on, a, b) =>
    on.slab([0, 0, 0], 11, 6, a, 0.9, 0.3).slab([-5, 1.8, 0], 0.5, 6, b, 0.5, 0.3).ball([3.4, 3, 0.6], 2.7, b, 2.7, 1),
  card: (on, a, b) =>
    on
      .slab([0, 0, -1], 7, 8.6, a, 0.8, 0.25)
      .slab([-1.6, 1.8, 1], 2.8, 3, b, 0.5, 0.25)
      .slab([0, 1.6, -5.4], 4.8, 0.7, of.slate, 0.5, 0.25)
      .ring([0, 0, 9.6], 2, 0.7, of.coral),
  charm: (on, a, b) =>
    on.ring([0, 0, 5], 6.6, 0.9, b, 1.1).ball([0, 2, -4.6], 5, a, 5.8, 3).dot([0, 6, -4], light.warm, 3, 4),
  tag: (on, a, b) =>
    on
      .ring([0, 0, 9], 2.4, 0.8, b)
      .slab([0, 1, -1], 6.4, 8, a, 1.1, 0.25)
      .slab([0, 2.6, -1], 3.8, 4.8, b, 0.6, 0.25)
      .dot([0, 5, -1], light.lamp, 3, 5),
  key: (on, a) =>
    on
      .ring([-5, 0, 4.6], 4, 1.6, a)
      .tube([-2.4, 0, 1.8], [8, 0, -8], 1.5, a)
      .tube([5, 0, -5], [8, 0, -2.4], 1.3, a)
      .tube([7.6, 0, -7.6], [10.4, 0, -5], 1.3, a),
  keys: (on, a, b) =>
    on
      .ring([0, 0, 6], 4.4, 1, b)
      .tube([-2, 1, 2], [-7, 1, -8], 1.4, a)
      .tube([1, 2, 2], [1, 2, -9], 1.4, of.steel)
      .tube([3, 1, 3], [8, 1, -6], 1.4, a)
      .ball([-5, 1, -6], 2.2, a)
      .ball([2.4, 2, -7], 2.2, of.steel),
  whistle: (on, a, b) =>
    on
      .ball([-2, 0, -1], 6, a, 6, 3.6)
      .box([5, 0, 2], 6.4, 2.6, 2.4, a, 0)
      .dot([-2, 5, -1], glow(0x10131f), 4, 4)
      .ring([-7, 0, 6], 2.6, 0.8, b),
  flask: (on, a, b) => on.drum(-10, 5, 5.8, a).drum(5, 7, 5.8, a, 3).drum(7, 10, 3.2, b).drum(-4, -1, 6.2, b),
  // The label comes last but shows through its size: radius 5.5 against 5.2 for the glass. At the
  // same radius the two surfaces would coincide.
  bottle: (on, a, b) =>
    on.drum(-10, 2, 5.2, a).drum(2, 5, 5.2, a, 2).drum(5, 8, 2, a).drum(8, 10.4, 2.6, b).drum(-7, -1, 5.5, of.paper),
  vial: (on, a, b) =>
    on
      .drum(-11, -7, 3, a, 4.4)
      .drum(-7, 6, 4.4, a)
      .drum(6, 10, 3.6, b)
      .drum(-4, 1, 4.7, of.paper)
      .dot([-2, 5, 4], light.paper, 1, 2),
  vials: (on, a, b) => {
    // Each pair is the position and fill height of a tube. Zero is falsy, so the middle tube at x
    // 0 takes the glowing ramp and the outer two take a; moving it off 0 would change its colour.
    // Corks start 1.4 above the tube end.
    for (const [x, h] of [
      [-6, 4],
      [0, 7],
      [6, 3],
    ] as const)
      on.tube([x, 0, -7], [x, 0, h], 2.3, x ? a : pill(b)).tube([x, 0, h + 1.4], [x, 0, h + 2.6], 2, of.coral);
    // The rack spans heights from -8.6 to -4.2 and reaches y 4, in front of the tubes with radius
    // 2.3, so it hides their lower ends.
    on.box([0, 1.4, -6.4], 9.6, 2.6, 2.2, WOOD, 0);
  },
  syringe: (on, a, b) =>
    on
      .tube(at(0.2), at(0.68), 2.6, a)
      .tube(at(0.68), at(1.02), 0.7, STEEL, 0.4)
      .tube(at(0.02), at(0.2), 1, STEEL)
      .tube(at(0.01, -3), at(0.01, 3), 1, b)
      .tube(at(0.2, -3.4), at(0.2, 3.4), 0.9, b),
  medkit: (on, a, b) =>
    on
      .box([0, 0, -2], 10.4, 5, 6.4, a, 0.3)
      .ring([0, 0, 4.4], 3.4, 1, of.slate, 0.8, 0, Math.PI)
      .box([1.6, 5.4, -2], 1.5, 0.7, 4, b, 0.3)
      .box([1.6, 5.4, -2], 4, 0.7, 1.5, b, 0.3),
  // Two very thin discs on the top, radius 5.4 and then 3, draw the rings of the wound roll. Each
  // lies 0.3 above the last, so the smaller one stays visible.
  bandage: (on, a, b) =>
    on
      .drum(-6, 5, 8.4, a)
      .drum(5, 5.3, 5.4, of.sand)
      .drum(5.3, 5.6, 3, a)
      .slab([8, 6, -4.4], 5, 4.4, a, 0.7, 0.2)
      .box([-2, 8.4, -1], 1.2, 0.6, 3.6, b, 0.2)
      .box([-2, 8.4, -1], 3.4, 0.6, 1.2, b, 0.2),
  // The halves meet at the origin, and the second is 0.1 thicker, which leaves a fine step at the
  // seam.
  capsule: (on, a, b) => on.tube([-5, 0, -5], [0, 0, 0], 4.6, a).tube([0, 0, 0], [5, 0, 5], 4.7, b),
  pot: (on, a, b) =>
    on
      .drum(-9, -6, 6.6, a, 8.4)
      .drum(-6, 2, 8.4, a)
      .drum(2, 5, 8.4, a, 6)
      .drum(5, 7.4, 6.4, b)
      .dot([-4, 9, -2], light.paper, 2, 4),

  // Food
  can: (on, a, b) => on.drum(-9, 7, 7, STEEL).drum(-8, 6, 7.4, a).drum(-5, 2, 7.7, b).drum(7, 7.6, 5.6, STEEL),
  drink: (on, a, b) =>
    on.drum(-10, 3, 5, a).drum(3, 6, 5, a, 2.6).drum(6, 8, 2.6, a).drum(8, 10.4, 3, of.amber).drum(-7, 0, 5.3, b),
  // Radii match where the cloth drums meet, 8.6 at height 3, so the side has no step. Above the
  // tie it widens again from 3.8 to 6 as the gathered top.
  sack: (on, a, b) =>
    on
      .drum(-10, 3, 8, a, 8.6)
      .drum(3, 6, 8.6, a, 4)
      .drum(6, 7.4, 4.2, b)
      .drum(7.4, 10, 3.8, a, 6)
      .box([0, 8, -3.4], 4.6, 1, 3.4, of.paper, 0)
      .dot([0, 9.4, -3.4], b, 4, 2),

  // Materials
  plate: (on, a, b) =>
    on
      .slab([0, 0, 0], 9, 9, a, 1.3, 0.5)
      .dot([-6, 6, 6], b, 2, 2)
      .dot([6, 6, 6], b, 2, 2)
      .dot([-6, 8, -5], b, 2, 2)
      .dot([6, 8, -5], b, 2, 2),
  scraps: (on, a, b) =>
    on
      .box([-4, 0, -3], 5, 4, 3, a, 0.9)
      .box([5, 2, -4], 4, 5, 2.2, b, 0.2)
      .box([0, 0, 3], 5, 3.4, 2, of.rust, 0.5)
      .tube([-8, 3, -6], [3, 5, -7], 1.2, of.iron),
  /** What lies about everywhere: a broken board, a cog, a bent pipe. */
  oddments: (on, a, b) =>
    on
      .box([-2, 0, -6], 10, 3.4, 1.8, WOOD, 0.5)
      .ring([4.6, 3, 1.6], 4.8, 2, a)
      .tube([-8, 3, -2], [-4, 3, 5], 1.7, b)
      .tube([-4, 3, 5], [0, 3, 8], 1.7, b),
  rod: (on, a, b) => on.tube(at(0), at(1), 2.2, a).tube(at(-0.02), at(0.06), 2.6, b).tube(at(0.94), at(1.02), 2.6, b),
  /** Two flanges and a web between them, seen from the end. */
  beam: (on, a, b) =>
    on
      .box([0, 0, -6.4], 5.6, 10, 1.3, a, 0.9)
      .box([0, 0, 0], 1.5, 10, 6, b, 0.9)
      .box([0, 0, 6.4], 5.6, 10, 1.3, a, 0.9),
  plank: (on, a, b) =>
    on
      .box([0, 0, -2], 12, 3.6, 1.7, a, 0.5)
      .box([1, 1, 1.8], 11, 3, 1.5, b, 0.2)
      .dot([-8, 6, 0], of.coal, 1, 1)
      .dot([8, 4, 3], of.coal, 1, 1),
  tape: (on, a, b) =>
    on.ring([0, 0, 0], 7.4, 3.2, a, 1).ring([0, 2, 0], 5, 0.9, b, 1).slab([8, 2, -8], 3, 1.6, a, 0.8, 0.5),
  // Three folds stacked with small gaps: the lowest ends at -2.3 and the next begins at -2.1. Each
  // is a little smaller than the one beneath, so all edges can be seen.
  cloth: (on, a, b) =>
    on
      .box([0, 0, -4], 10, 7, 1.7, a, 0.4)
      .box([0, 0, -0.6], 9.4, 6.6, 1.5, b, 0.4)
      .box([0, 0, 2.4], 9, 6.2, 1.4, a, 0.4),
  canvas: (on, a, b) =>
    on
      .tube([-8, 0, -2], [8, 0, 2], 5, a)
      .ring([-4, 0, -1], 5.2, 1, b, 1)
      .ring([4, 0, 1], 5.2, 1, b, 1)
      .ball([9, 1, 2.2], 3, of.bone, 3, 3),
  rope: (on, a, b) =>
    on
      .ring([0, 0, 2], 7.4, 2.1, a, 0.7)
      .ring([0, 1, -1], 8, 2.1, a, 0.7)
      .ring([0, 2, -4], 8.4, 2.1, b, 0.7)
      .tube([7, 3, -5], [11, 4, -9], 1.6, a),
  wire: (on, a, b) =>
    on
      .ring([0, 0, 1], 7.6, 1.2, a, 0.9)
      .ring([0, 1, -1], 6.4, 1.2, a, 0.9)
      .tube([6, 2, -4], [11, 2, -9], 1.2, a)
      .tube([-6, 2, 4], [-11, 2, 8], 1.2, a)
      .ball([11.4, 2, -9.6], 1.5, b)
      .ball([-11.4, 2, 8.4], 1.5, b),
  needle: (on, a, b) =>
    on.tube(at(0.08), at(1), 0.9, a, 0.4).ring(at(0.02), 1.5, 0.7, a).ring([3, 0, -5], 4.4, 0.7, b, 0.8),
  nails: (on, a) => {
    // The second number is a lean: the tip moves sideways by nine times that, so the tips land at
    // -7.7, 0.9 and 8.6 while the heads stay at x.
    for (const [x, turn] of [
      [-5, -0.3],
      [0, 0.1],
      [5, 0.4],
    ] as const)
      on.tube([x, 0, 6], [x + turn * 9, 0, -8], 1.1, a, 0.4).ball([x, 0, 7], 2.6, a, 0.9);
  },
  bolts: (on, a, b) =>
    on
      .tube([-5, 0, -6], [-5, 0, 4], 1.6, a)
      .ball([-5, 0, 5.6], 3.6, a, 1.8)
      .ring([5, 0, -3], 3.4, 1.7, b)
      .tube([4, 0, 9], [7, 0, 2.6], 1.2, a),
  bearing: (on, a, b) => {
    on.ring([0, 0, 0], 9, 1.8, a).ring([0, 0, 0], 4, 1.4, a);
    // The balls run on a radius of 6.5, halfway between the rings at 4 and 9, and one unit nearer
    // the front. The loop stops before 8, since a ninth ball would fall almost on the first; 6.28
    // stands for a full turn.
    for (let i = 0; i < 8; i++) on.ball([Math.cos((i / 8) * 6.28) * 6.5, 1, Math.sin((i / 8) * 6.28) * 6.5], 1.7, b);
  },
  gear: (on, a, b) => {
    // Eight teeth at equal angles, each running outward from radius 6 to 10. For i = 2 the angle
    // is 1.57, so that tooth points straight up.
    for (let i = 0; i < 8; i++)
      on.tube(
        [Math.cos((i / 8) * 6.28) * 6, 0, Math.sin((i / 8) * 6.28) * 6],
        [Math.cos((i / 8) * 6.28) * 10, 0, Math.sin((i / 8) * 6.28) * 10],
        2,
        a,
      );
    // The ring reaches out to 5.6 + 2.6 = 8.2, which covers the inner ends of the teeth and leaves
    // the tips free.
    on.ring([0, 0, 0], 5.6, 2.6, a).ring([0, 1, 0], 3, 0.8, b);
  },
  tire: (on, a, b) => on.ring([0, 0, 0], 8, 3.4, a).ring([0, 2, 0], 4.8, 0.9, b),
  sole: (on, a, b) =>
    on.box([-2, 0, 0], 8, 4.4, 1.7, a, 0.5).ball([6, -3, 0], 5, a, 1.7, 5).box([-2, 1, 2], 7, 3.4, 0.7, b, 0.5),
  glasses: (on, a, b) =>
    on
      .ring([-5.4, 0, 0], 4.2, 1, a)
      .ring([5.4, 0, 0], 4.2, 1, a)
      .tube([-1.4, 0, 1], [1.4, 0, 1], 0.8, a)
      .ball([-5.4, -1, 0], 3.6, b, 3.6, 0.7)
      .ball([5.4, -1, 0], 3.6, b, 3.6, 0.7)
      .tube([9.6, 0, 1], [12, -6, 3], 0.8, a),
  lens: (on, a, b) =>
    on.ring([0, 0, 0], 8, 1.6, b).ball([0, 0, 0], 7, a, 7, 1.6).tube([-4, 3, 2], [0, 3, 5], 0.7, light.paper),
  sheet: (on, a, b) =>
    on.slab([0, 0, 0], 9, 9, a, 0.6, 0.6).tube([-6, 4, 0], [2, 3, 7], 0.7, b).tube([-1, 5, -3], [6, 4, 3], 0.7, b),
  band: (on, a, b) => on.ring([0, 0, 0], 8.4, 1.5, a, 0.8).ring([1, 1, -1], 6.4, 1.3, b, 0.9),
  strap: (on, a, b) =>
    on
      .tube([-9, 0, 7], [-2, 0, 0], 2.4, a)
      .tube([-2, 0, 0], [8, 0, -4], 2.4, a)
      .ring([8, 1, -4], 3, 1.1, b, 1)
      .tube([8, 0, -6], [10, 0, -10], 2, a),
  buckle: (on, a, b) =>
    on.ring([0, 0, 0], 7.4, 1.9, a, 0.86).tube([0, 1, 6], [0, 1, -6], 1.2, b).tube([0, 2, 0], [8, 2, 0], 1.1, b),
  // The shackle is stretched to 1.3 of its height, so it rises to about 9.5. Its ends are at
  // height 3 and, being 1.6 thick, dip into the body, whose top is at 2.4.
  lock: (on, a, b) =>
    on
      .ring([0, 0, 3], 5, 1.6, b, 1.3, 0, Math.PI)
      .box([0, 0, -3], 7.4, 3.4, 5.4, a, 0.2)
      .dot([0, 5, -3], glow(0x10131f), 2, 4),
  hose: (on, a, b) =>
    on
      .ring([0, 0, 2], 8, 2.4, a, 0.75)
      .ring([0, 1, -3], 8, 2.4, a, 0.75)
      .tube([8, 2, -3], [11, 2, -9], 2.4, a)
      .tube([10.6, 2, -8], [11.8, 2, -10.6], 2.8, b),
  // The turn of 0.78 is close to an eighth of a circle, so a corner faces the front. The tape is
  // 8.6 deep against 8.4, just enough to lie on top of the card.
  box: (on, a, b) =>
    on.box([0, 0, -1], 8.4, 8.4, 7, a, 0.78).box([0, 0, 5.6], 2, 8.6, 0.9, b, 0.78).box([0, 0, -1], 2, 8.6, 7, b, 0.78),
  // The dark box is smaller than the drawer and ends at height 2.4, slightly above the rim at 2,
  // so it reads as an open inside.
  drawer: (on, a, b) =>
    on
      .box([0, 0, -2], 10, 6.4, 4, a, 0.35)
      .box([0, 0, 1.2], 8.6, 5, 1.2, of.coal, 0.35)
      .dot([2, 8, -3], b, 4, 1)
      .ball([-3, 0, 3], 1.9, light.warm, 0.7),
  herb: (on, a, b) => {
    // All stems start at one point at the bottom, so only the positions of the leaves are listed.
    for (const [x, z] of [
      [-7, 4],
      [-3, 8],
      [3, 8],
      [7, 4],
    ] as const)
      on.tube([0, 0, -9], [x, 0, z], 0.9, b).ball([x, 1, z], 3.4, a, 4);
    on.ball([0, 2, 3], 3.4, a, 4.4).tube([-2, 2, -6], [2, 2, -6], 1.3, of.sand);
  },
  pile: (on, a, b) =>
    on
      .ball([0, 0, -6], 10.4, a, 6.4, 8)
      .ball([-3, 3, -2], 5, a, 4.4)
      .dot([-4, 8, -3], b, 2, 1)
      .dot([3, 9, -4], b, 2, 1)
      .dot([0, 7, 0], b, 2, 1),
  circuit: (on, a, b) => {
    on.slab([0, 0, 0], 10, 8, a, 0.9, 0.5).slab([-1, 2, 1], 3.4, 3, of.coal, 1, 0.5);
    for (const [x, z] of [
      [-7, 5],
      [6, 5],
      [7, -1],
      [-7, -4],
      [3, -5],
    ] as const)
      on.dot([x, 5, z], b, 2, 2);
  },
  chip: (on, a, b) => {
    on.slab([0, 0, 0], 6.4, 6.4, a, 1.3, 0.5);
    // Each tube runs right through the body from -9 to 9 and so gives a pin on both sides: three
    // tubes make six pins.
    for (const k of [-4, 0, 4]) on.tube([-9, 0, k], [9, 0, k], 0.8, b);
    on.slab([0, 2, 0], 5.6, 5.6, a, 1, 0.5).slab([0, 3.4, 0], 2.4, 2.4, b, 0.5, 0.5);
  },
  battery: (on, a, b) =>
    on
      .box([0, 0, -2], 8.4, 5, 6.4, a, 0.35)
      .tube([-4, -1, 5], [-4, -1, 6.6], 1.4, of.coral)
      .tube([4, 1, 5], [4, 1, 6.6], 1.4, of.coal)
      .box([2, 5.4, -2], 3, 0.7, 3.4, b, 0.35),
  cell: (on, a, b) => on.drum(-10, 8, 6, a).drum(-5, 3, 6.3, b).drum(8, 10, 2.6, STEEL),
  plug: (on, a, b) =>
    on
      .tube([0, 0, -9], [0, 0, -2], 2.4, of.coal)
      .tube([0, 0, -2], [0, 0, 3], 5, a)
      .tube([-2.4, 0, 4], [-2.4, 0, 9], 1, b)
      .tube([2.4, 0, 4], [2.4, 0, 9], 1, b),
  foam: (on, a, b) => {
    on.box([0, 0, -1], 9, 7, 5, a, 0.5);
    for (const [x, z] of [
      [-5, 1],
      [-1, -3],
      [4, 0],
      [6, -4],
      [-6, -5],
    ] as const)
      on.dot([x, 8, z], b, 2, 2);
  },
  pen: (on, a, b) =>
    on.tube(at(0.16), at(0.94), 1.8, a).tube(at(0), at(0.16), 0.6, b, 1.6).tube(at(0.84, 1.6), at(0.98, 1.6), 0.7, b),
  filter: (on, a, b) => on.drum(-5, 5, 9.6, a).drum(5, 6, 6.6, b).drum(-2, 0, 10, b),
  candle: (on, a, b) =>
    on
      .drum(-10, -8.4, 7, b)
      .drum(-8.4, 4, 3.6, a)
      .ball([0, 0, 7.6], 2.2, light.warm, 3.8)
      .dot([0, 3, 6.6], light.paper, 1, 2),
  ash: (on, a, b) =>
    on
      .drum(-9, -2, 5, b, 8.4)
      .drum(-2, -0.6, 8.8, b)
      .ball([0, 0, -0.6], 7.4, a, 4, 7)
      .ball([0, 1, 5], 1.6, light.violet, 2.4),
  blade: (on, a, b) => on.tube(at(0.1), at(0.96), 3.2, a, 0.8).tube(at(0), at(0.14), 2, b),
  fuse: (on, a, b) =>
    on
      .tube([-5, 0, -5], [5, 0, 5], 3.2, a)
      .tube([-9, 0, -9], [-6, 0, -6], 3.4, b)
      .tube([6, 0, 6], [9, 0, 9], 3.4, b)
      .tube([-4, 3, -4], [4, 3, 4], 0.6, light.coral),
  shells: (on, a, b) => {
    // The second number is the height of the case. The tip is placed relative to it, so the middle
    // shell is raised as a whole by 3.
    for (const [x, z] of [
      [-6, 0],
      [0, 3],
      [6, 0],
    ] as const)
      on.tube([x, 0, -8], [x, 0, z], 2.5, a).tube([x, 0, z + 1], [x, 0, z + 4], 2.2, b, 0.8);
  },
  slime: (on, a, b) =>
    on
      .ball([0, 0, -4], 9.4, a, 6.4, 8)
      .ball([-4, 2, 0], 5, a, 5)
      .ball([4, 1, 2], 3.4, a, 3.6)
      .dot([-4, 8, 1], b, 2, 2)
      .dot([3, 9, -3], b, 2, 2),
  scales: (on, a, b) => {
    // The third number does two jobs: it is the y position and also picks the colour, so scales
    // with 1 lie further forward and use a, and those with 0 use b.
    for (const [x, z, k] of [
      [-5, 4, 0],
      [5, 4, 1],
      [0, -1, 1],
      [-6, -6, 1],
      [6, -6, 0],
    ] as const)
      on.ball([x, k, z], 5, k ? a : b, 4.6, 2);
  },
  motor: (on, a, b) =>
    on
      .tube([-6, 0, 0], [5, 0, 0], 6.8, a)
      .tube([-8, 0, 0], [-7, 0, 0], 5, b)
      .tube([7, 0, 0], [12, 0, 0], 1.6, STEEL)
      .box([0, 0, -7.6], 7, 4, 1.3, of.slate, 0)
      .ring([-1, 0, 0], 7.2, 0.8, b),
  // The drawn frame is made of two slabs: one of 6 by 4 in b, and in front of it one of 5.2 by 3.2
  // in a, leaving a border 0.8 wide.
  blueprint: (on, a, b) =>
    on
      .slab([0, 0, 0], 10, 8, a, 0.7, 0.5)
      .slab([0, 2, 0], 6, 4, b, 0.4, 0.5)
      .slab([0, 3, 0], 5.2, 3.2, a, 0.4, 0.5)
      .tube([-8, 4, 4], [8, 4, 4], 0.5, b),
  flag: (on, a, b) =>
    on
      .tube([-7, 0, -10], [-7, 0, 10], 1, b)
      .slab([1, 0, 5], 7.6, 4.6, a, 0.8, 0.2)
      .dot([8, 2, 3], glow(0x10131f), 2, 2),
  sign: (on, a, b) =>
    on
      .tube([0, -1, -10], [0, -1, 2], 1.2, of.slate)
      .slab([0, 0, 3], 10, 5.4, a, 1, 0.2)
      .slab([0, 1.8, 4], 7, 1, b, 0.5, 0.2)
      .slab([0, 1.8, 1], 5, 0.9, b, 0.5, 0.2),
  coin: (on, a, b) => on.ball([0, 0, 0], 9.4, a, 9.4, 2.2).ring([0, 2, 0], 7, 0.8, b).ball([0, 2.4, 0], 2.8, b, 2.8, 1),
  coins: (on, a, b) => {
    // Position and number of coins for each stack. A coin is 2.4 high and starts where the last
    // one ended, so four reach 0.6 and six reach 5.4. Colours alternate, beginning with b at the
    // bottom.
    for (const [x, y, n] of [
      [-5, 0, 4],
      [5, 1, 6],
    ] as const)
      for (let i = 0; i < n; i++) on.drum(-9 + i * 2.4, -6.6 + i * 2.4, 5.2, i % 2 ? a : b, 5.2, x, y);
  },
  medal: (on, a, b) =>
    on
      .slab([-3, -1, 7], 2, 5, b, 0.7, 0.2)
      .slab([3, -1, 7], 2, 5, of.paper, 0.7, 0.2)
      .ball([0, 1, -3], 7, a, 7, 2.2)
      .dot([0, 5, -3], b, 4, 4),
  crystal: (on, a, b) =>
    on
      .tube([0, 0, -8], [0, 0, 2], 3.4, a, 3.8)
      .tube([0, 0, 2], [0, 0, 10], 3.8, a, 0.5)
      .tube([-5, 1, -8], [-7, 1, 2], 2.6, b, 0.4)
      .tube([5, 1, -8], [7, 1, 0], 2.6, b, 0.4),
  shard: (on, a, b) =>
    on
      .tube([-5, 0, -7], [-1, 0, 7], 3.2, a, 0.5)
      .tube([4, 1, -8], [6, 1, 1], 2.6, b, 0.5)
      .tube([-8, 2, -8], [-8, 2, -3], 1.8, a, 0.5),
  stone: (on, a, b) =>
    on.ball([0, 0, -1], 9, a, 8, 7).ring([0, 6, -1], 4.4, 0.9, b, 1).dot([0, 8, -1], light.paper, 2, 2),
  core: (on, a, b) => {
    on.ball([0, 0, 0], 7.6, a).ball([0, 4, 0], 4, b, 4, 4).dot([-1, 9, 1], light.paper, 2, 2);
    // Angles in radians, only roughly a quarter turn apart. The prongs begin at radius 7, inside
    // the ball of 7.6, so they join it without a gap.
    for (const t of [0.4, 1.9, 3.5, 5])
      on.tube([Math.cos(t) * 7, 0, Math.sin(t) * 7], [Math.cos(t) * 11, 0, Math.sin(t) * 11], 1.8, of.slate, 0.8);
  },
  heart: (on, a, b) =>
    on
      .ball([-4, 0, 2], 5.6, a, 6)
      .ball([4, 0, 2], 5.6, a, 6)
      .tube([0, 0, 0], [0, 0, -9], 6.6, a, 1)
      .tube([3, 0, 7], [6, 0, 11], 1.9, b)
      .tube([-2, 0, 7], [-3, 0, 11], 1.6, b)
      .dot([-4, 6, 4], light.paper, 2, 2),
  // The shaft follows the line x = z, and the knobs at each end mirror each other across it, such
  // as (-9, -6) and (-6, -9).
  bone: (on, a) =>
    on
      .tube([-7, 0, -7], [7, 0, 7], 2.4, a)
      .ball([-9, 0, -6], 2.9, a)
      .ball([-6, 0, -9], 2.9, a)
      .ball([9, 0, 6], 2.9, a)
      .ball([6, 0, 9], 2.9, a),
  propeller: (on, a, b) => {
    // The angles are 2.1 apart, close to a third of a turn, and the blades widen from 1.8 to 4
    // towards the tips.
    for (const t of [0.5, 2.6, 4.7]) on.tube([0, 0, 0], [Math.cos(t) * 9, 0, Math.sin(t) * 9], 1.8, a, 4);
    on.ball([0, 2, 0], 3, b);
  },
  brush: (on, a, b) => {
    on.box([0, 0, 3], 11, 3.4, 2.2, a, 0.3);
    // The y of each tuft falls as x grows, from 3.4 at x -8 to -1.4 at x 8, so the row follows the
    // turned handle above it.
    for (const x of [-8, -4, 0, 4, 8]) on.tube([x, 1 - x * 0.3, 0], [x, 2 - x * 0.3, -7], 1.7, b);
  },
  bucket: (on, a, b) =>
    on.drum(-9, 4, 6, a, 8.6).drum(4, 5, 9, b).drum(5, 5.2, 7.4, of.teal).ring([0, 0, 5], 8.4, 0.8, b, 0.9, 0, Math.PI),
  lever: (on, a, b) =>
    on.box([0, 0, -7], 9, 5, 2.6, b, 0.3).tube([0, 0, -5], [5, 0, 7], 1.5, STEEL).ball([5.6, 0, 8.6], 3.4, a),
  valve: (on, a, b) => {
    on.tube([0, 0, -9], [0, 0, 0], 3, b).ring([0, 1, 3], 7.4, 1.6, a, 0.6);
    // Each tube crosses the whole wheel, so two angles give four spokes. The 4.2 is 7 * 0.6, the
    // same flattening as the ring, and has to change with it.
    for (const t of [0, 1.57])
      on.tube([Math.cos(t) * 7, 1, 3 + Math.sin(t) * 4.2], [-Math.cos(t) * 7, 1, 3 - Math.sin(t) * 4.2], 1, a);
  },
  knob: (on, a, b) =>
    on.slab([0, -2, 0], 4.4, 10, b, 1, 0.1).ball([0, 3, 2], 5, a).dot([0, 4, -6], glow(0x10131f), 2, 3),
  grate: (on, a, b) => {
    on.slab([0, 0, 0], 10, 9, b, 0.8, 0.6).slab([0, 0.8, 0], 8.6, 7.6, glow(0x1a2030), 0.8, 0.6);
    for (const x of [-6, -2, 2, 6]) on.tube([x, 5, -6], [x, -3, 8], 0.8, a);
  },
  handle: (on, a, b) =>
    on
      .ring([0, 0, -2], 7.4, 2.4, a, 1, 0, Math.PI)
      .tube([-7.4, 0, -2], [-7.4, 0, -8], 1.8, b)
      .tube([7.4, 0, -2], [7.4, 0, -8], 1.8, b),
  torch: (on, a, b) =>
    on.tube(at(0.04), at(0.66), 2.4, a).tube(at(0.68), at(0.9), 3.6, b, 4.2).ball(at(0.98), 3.6, light.lamp, 3.6, 3),
  // The joints at (-4, 0, 3) and (6, 0, 5) are used by several parts, so a new pose means changing
  // each of them.
  arm: (on, a, b) =>
    on
      .tube([-8, 0, -9], [-4, 0, 2], 2.8, a)
      .ball([-4, 0, 3], 3.6, b)
      .tube([-4, 0, 3], [6, 0, 5], 2.4, a)
      .tube([6, 0, 5], [10, 0, 9], 1.5, STEEL)
      .tube([6, 0, 5], [11, 0, 2], 1.5, STEEL),
  // The ring leaves a gap around angle 0, on the right: it starts at 0.5 and stops at 5.7, short
  // of a full turn of about 6.28. The two jaws start beside that opening.
  clamp: (on, a, b) =>
    on
      .ring([0, 0, 0], 7.4, 2.2, a, 1, 0.5, 5.7)
      .tube([5, 0, 5], [11, 0, 7], 1.4, b)
      .tube([5, 0, -5], [11, 0, -4], 1.4, b),
  panel: (on, a, b) => {
    on.slab([0, 0, 0], 10, 8.4, a, 1.6, 0.4).slab([-3, 2.4, 3], 5, 2.6, light.jade, 0.5, 0.4);
    for (const [x, t] of [
      [-6, b],
      [-1, light.coral],
      [4, light.warm],
      [7, b],
    ] as const)
      on.ball([x, 5, -3], 1.7, t, 1.7, 1.2);
  },
  latch: (on, a, b) =>
    on.slab([-2, 0, 0], 7, 5, a, 1, 0.2).tube([-8, 2, 0], [11, 2, 0], 1.9, b).ball([3, 4, 0], 2.2, b),
  mic: (on, a, b) =>
    on.tube([-6, 0, -9], [2, 0, 2], 1.9, a).ball([4.4, 0, 5.4], 5, b).ring([2.6, 1, 3], 3.6, 0.8, STEEL, 1),
  film: (on, a, b) => {
    on.slab([0, 0, 0], 8, 9.6, a, 0.9, 0.2);
    on.slab([0, 1, 8], 8.4, 1.6, b, 1.2, 0.2).tube([-5, 2, -4], [3, 2, 4], 0.7, light.paper);
  },
  vest2: (on, a, b) =>
    on.box([0, 0, -1], 9, 3.4, 9, a, 0).box([0, 3.8, 2], 8.8, 0.7, 1.5, b, 0).box([0, 3.8, -4], 8.8, 0.7, 1.5, b, 0),

  // Oddities
  crossbolt: (on, a, b) => {
    // Draws two bolts side by side, with k as their distance from the diagonal. The feathers start
    // 2.4 to either side of k and meet on the shaft at share 0.16.
    for (const k of [-5, 3])
      on.tube(at(0.08, k), at(0.84, k), 0.9, a)
        .tube(at(0.86, k), at(1.02, k), 2, STEEL, 0.4)
        .tube(at(0, k - 2.4), at(0.16, k), 1.1, b, 0.7)
        .tube(at(0, k + 2.4), at(0.16, k), 1.1, b, 0.7);
  },
  amulet: (on, a, b) =>
    on
      .ring([0, 0, 9], 2.6, 0.8, b)
      .slab([0, 0, -3], 6.4, 7.4, a, 2, 0.15)
      .tube([-4, 1, 5], [4, 1, 5], 2.2, a)
      .slab([0, 2.6, -3.6], 2.6, 4.8, of.paper, 0.6, 0.15)
      .tube([-2, 3, 4], [2, 3, 4], 1.1, b),
  // The neck guard flares to 10.6 at the bottom, and the band around it is about half a unit wider
  // than the guard at its height, so it shows. Both horns start at one point, which the small ball
  // covers.
  kabuto: (on, a, b) =>
    on
      .ball([0, 0, 1], 9, a, 9.4, 9, (_x, _y, z) => (z < -0.2 ? undefined : a))
      .drum(-8, -1, 10.6, a, 9)
      .drum(-5, -4, 10.4, b, 10)
      .ball([0, 7, -1], 7, b, 1.2, 5)
      .tube([0, 8, 3], [-7, 6, 13], 1.6, b, 0.7)
      .tube([0, 8, 3], [7, 6, 13], 1.6, b, 0.7)
      .ball([0, 9, 2.6], 2, b),
  // The line hangs from the tip of the rod, about (12.3, 0, 13.5), down to height -3, where the
  // float with its centre at -5 and radius 1.9 takes over.
  rod2: (on, a, b) =>
    on
      .tube(at(-0.04), at(0.3), 1.7, b)
      .tube(at(0.3), at(1.12), 1, a, 0.5)
      .ring(at(0.2, -3), 2.2, 1.1, of.steel)
      .tube(at(1.12), [13, 0, -3], 0.35, of.paper)
      .ball([13, 0, -5], 1.9, of.coral),
  worms: (on, a, b) => {
    on.drum(-9, 0, 7, b, 8.4).drum(0, 0.4, 7, of.umber);
    // The second number is the direction of the curl, 1 to the right and -1 to the left. The worm
    // at -5 passes x -3 and 0 and ends at 2, rising to 7 and then drooping to 4.
    for (const [x, k] of [
      [-5, 1],
      [0, -1],
      [4, 1],
    ] as const)
      on.tube([x, 3, 1], [x + k * 2, 3, 5], 1.4, a)
        .tube([x + k * 2, 3, 5], [x + k * 5, 3, 7], 1.4, a, 1)
        .tube([x + k * 5, 3, 7], [x + k * 7, 3, 4], 1, a, 0.8);
  },

  // Fish, all with the head to the left
  fish: (on, a, b) =>
    tail(fins(on.ball([-1, 0, 0], 9.4, a, 5.4, 3.4, belly(a, b)), b), b, 8, 5).dot([-7, 4, 1.4], EYE, 2, 2),
  smallfish: (on, a, b) => {
    for (const [x, z] of [
      [-3, 5],
      [3, -4],
    ] as const)
      on.ball([x, 0, z], 6.4, a, 2.9, 2.4, belly(a, b))
        .tube([x + 6, 0, z], [x + 9, 0, z + 2.6], 0.8, b, 1.2)
        .tube([x + 6, 0, z], [x + 9, 0, z - 2.6], 0.8, b, 1.2)
        .dot([x - 4, 3, z + 0.8], EYE, 1, 1);
  },
  // tail returns the bench, so the eye and the side line can still be added after it.
  longfish: (on, a, b) =>
    tail(
      on
        .tube([-9, 0, 0], [-2, 0, 0], 3.2, a, 4)
        .tube([-2, 0, 0], [7, 0, 0], 4, a, 2)
        .tube([-4, 1, 3.6], [6, 1, 2.6], 1.2, b)
        .tube([-1, 1, -3.4], [6, 1, -2.4], 1.1, b),
      b,
      8,
      3.4,
    )
      .dot([-9, 3, 1.4], EYE, 2, 2)
      .tube([-5, 4, 0], [5, 3, 0], 0.6, b),
  // Besides the light belly, the sine makes upright stripes: it exceeds 0.82 for a stretch of
  // about 0.12 in x and repeats about every 0.63.
  bigfish: (on, a, b) =>
    tail(
      fins(
        on.ball([-1, 0, 0], 10.4, a, 7.4, 4, (x, _y, z) => (z < -0.45 || Math.sin(x * 10) > 0.82 ? b : a)),
        b,
        6.4,
      ),
      b,
      9,
      6,
    ).dot([-8, 5, 2], EYE, 2, 2),
  // Patches of b lie on the upper part only and leave a strip of a in the middle, where x is
  // within 0.26. At z 0 a patch begins near x 0.39, so the strip widens downwards.
  koi: (on, a, b) =>
    tail(
      fins(
        on.ball([-1, 0, 0], 10.4, a, 5.4, 4, (x, _y, z) =>
          x * x * 9 + z * 2 > 1.4 && z > -0.1 && Math.abs(x) > 0.26 ? b : a,
        ),
        a,
      ),
      b,
      9,
      5.4,
    )
      .dot([-8, 4, 1.4], EYE, 2, 2)
      .tube([-10, 3, -2], [-12, 4, -4], 0.5, b),
  fanfish: (on, a, b) => {
    // The rays of the tail: the middle one reaches x 10 and the outer ones 7.6, which rounds the
    // fan. Their roots at x 0 lie within the body, which extends to 2.6.
    for (const z of [-8, -4, 0, 4, 8]) on.tube([0, 0, z * 0.2], [10 - Math.abs(z) * 0.3, 0, z], 1.4, b, 2.4);
    on.ball([-4, 1, 0], 6.6, a, 3.8, 3)
      .tube([-4, 0, 3], [0, 0, 8], 1.6, b, 2.6)
      .tube([-4, 0, -3], [0, 0, -8], 1.4, b, 2.2)
      .dot([-8, 4, 1], EYE, 2, 2);
  },
  catfish: (on, a, b) => {
    tail(
      on
        .ball([-6, 0, 0], 5.6, a, 4.6, 4, belly(a, b))
        .tube([-5, 0, 0], [8, 0, 1], 4.4, a, 1.6)
        .tube([-2, 0, 4], [0, 0, 8], 1.6, a, 0.6),
      a,
      9,
      5,
    ).dot([-8, 5, 2], EYE, 2, 2);
    // Two whiskers from one point at the mouth; the values set where they end, at heights -7 and
    // -0.2.
    for (const z of [-3, 0.4]) on.tube([-11, 3, -1], [-13.4, 4, -1 + z * 2], 0.5, b);
  },
  knifefish: (on, a, b) =>
    on
      .tube([-10, 0, 3], [-3, 0, 1], 2.4, a, 5.2)
      .tube([-3, 0, 1], [11, 0, 3], 5.2, a, 0.9)
      .tube([-3, 1, -4.6], [10, 1, 0], 1.4, b, 0.8)
      .dot([-9, 3, 3.6], EYE, 2, 2)
      .dot([0, 6, -1], b, 2, 2)
      .dot([4, 5, 0], b, 2, 2)
      .dot([-4, 6, -1], b, 2, 2),
  // The body is a chain of tubes in which each starts at the end of the one before, with similar
  // thickness, so the bends look smooth. Moving one bend means editing two tubes.
  eel: (on, a, b) =>
    on
      .tube([-10, 0, 5], [-5, 0, 7], 2.2, a)
      .tube([-5, 0, 7], [2, 0, 2], 2.4, a)
      .tube([2, 0, 2], [-3, 0, -4], 2.4, a)
      .tube([-3, 0, -4], [4, 0, -8], 2.2, a)
      .tube([4, 0, -8], [11, 0, -5], 2, a, 0.7)
      .dot([-10, 3, 5.6], EYE, 2, 1)
      .tube([-9, 2, 4], [-5, 2, 5.8], 0.7, b),
} satisfies Record<string, Shape>;

/**
 * Works as a union of exact names because SHAPES is checked with satisfies; a Record<string,
 * Shape> annotation would reduce it to string. It includes the keys of OUTFITS.
 */
export type ShapeName = keyof typeof SHAPES;
