import { GAITS, STAND, along, limb, walk, type Pose } from '../pose.ts';

/** Special attacks of the bosses in the outer districts: ten frames, with the hit in the sixth. */

const LAST = 9.5;
const BLOW = 5;

/** Goes from the resting pose through a wind-up to the hit, holds it, and returns. `deed` moves the growths along. */
const attack =
  (rest: Pose, raised: Pose, struck: Pose, held = struck) =>
  (i: number): Pose =>
    along(
      [
        [0, { ...rest, deed: 0 }],
        [4, { ...raised, deed: 0.4 }],
        [BLOW, { ...struck, deed: 0.75 }],
        [7.5, { ...held, deed: 1 }],
        [LAST, { ...rest, deed: 0 }],
      ],
      i,
    );

const { brute, crawl, crook, spar } = GAITS;
const WIDE = [limb(0.3, 0.4, 0.26), limb(-0.2, 0.3, 0.26)] as const;
const CROUCH = [limb(1, 1.7, 0.3), limb(0.8, 1.6, 0.3)] as const;

export const SIGNATURES = {
  /** Turns the whole trunk, and the chain follows. */
  sweep: attack(
    brute.rest,
    { ...brute.rest, twist: -1.1, lean: 0.2, legs: WIDE, arms: [limb(-0.5, 0.2, 0.9), limb(0.5, 1, 0.2)] },
    { ...brute.rest, twist: 0.5, lean: 0.4, legs: WIDE, arms: [limb(0.9, 0.1, 0.9), limb(-0.5, 0.6, 0.5)] },
    { ...brute.rest, twist: 1.1, lean: 0.3, legs: WIDE, arms: [limb(1.2, 0.1, 0.3), limb(-0.6, 0.6, 0.5)] },
  ),
  /** Jumps up with spread limbs and lands on hands and feet at once. */
  drop: attack(
    { ...crawl.rest, legs: CROUCH },
    {
      ...STAND,
      lift: 34,
      lean: 0.5,
      nod: -0.5,
      arms: [limb(2.2, 0.5, 0.8), limb(2.2, 0.5, 0.8)],
      legs: [limb(0.9, 1.8, 0.5), limb(0.6, 1.7, 0.5)],
    },
    { ...crawl.rest, lean: 1.36, arms: [limb(1.7, 0, 0.7), limb(1.7, 0, 0.7)] },
  ),
  /** Three strides, then a blow of the huge fist. */
  maul: (i: number): Pose =>
    i < BLOW
      ? {
          ...walk(i / 4, 0.8, 0.4),
          lean: 0.3 + i * 0.07,
          nod: -0.3,
          twist: -0.12 * i,
          arms: [limb(0.6 - i * 0.34, 0.6, 0.4), limb(1.2, 0.8, 0.2)],
        }
      : attack(spar.rest, STAND, {
          ...STAND,
          lean: 0.75,
          nod: -0.5,
          twist: 0.8,
          legs: [limb(-0.5, 0.2, 0.06), limb(0.8, 0.7, 0.06)],
          arms: [limb(1.5, 0.05, 0), limb(1.3, 0.6, 0.1)],
        })(i),
  /** Rears up with raised wings and throws itself down with them. */
  wings: attack(
    brute.rest,
    { ...STAND, lean: -0.3, lift: 5, nod: -0.3, arms: [limb(0.4, 0.4, 1.5), limb(0.4, 0.4, 1.5)], legs: WIDE },
    { ...STAND, lean: 0.95, nod: -0.4, arms: [limb(1.1, 0.1, 0.7), limb(1.1, 0.1, 0.7)], legs: CROUCH },
  ),
  /** Breathes in bent forward, then screams with the head back. */
  howl: attack(
    crook.rest,
    { ...STAND, lean: 0.5, nod: 0.3, arms: [limb(0.4, 1.4, 0.2), limb(0.4, 1.4, 0.2)] },
    { ...STAND, lean: -0.2, nod: -0.16, lift: 2, arms: [limb(-0.4, 0.3, 0.7), limb(-0.4, 0.3, 0.7)], legs: WIDE },
  ),
  /** Raises the escalator arm over the head and brings it down. */
  crush: attack(
    brute.rest,
    { ...STAND, lean: -0.2, roll: 0.26, twist: 0.5, legs: WIDE, arms: [limb(0.2, 0.8, 0.4), limb(2.8, 0.1, 0.2)] },
    { ...STAND, lean: 0.8, roll: -0.1, twist: -0.4, legs: CROUCH, arms: [limb(-0.4, 0.6, 0.4), limb(1.2, 0, 0.05)] },
  ),
  /** Scoops up mud with both arms and flings it forward. */
  fling: attack(
    brute.rest,
    { ...STAND, lean: 0.85, nod: -0.3, arms: [limb(-0.3, 0.1, 0.3), limb(-0.3, 0.1, 0.3)], legs: WIDE },
    { ...STAND, lean: -0.05, nod: -0.2, arms: [limb(1.9, 0.1, 0.2), limb(1.9, 0.1, 0.2)], legs: WIDE },
  ),
  /** Pulls at the valve on the back until the hose arm bursts open. */
  burst: attack(
    brute.rest,
    { ...STAND, lean: -0.24, twist: -0.6, nod: -0.2, arms: [limb(0.3, 1.5, 0.2), limb(2.9, 1.3, 0.2)], legs: WIDE },
    { ...STAND, lean: 0.3, twist: 0.3, arms: [limb(1.5, 0, 0), limb(2.4, 1.6, 0.3)], legs: WIDE },
  ),
  /** Raises both shields, steps forward and rams them into the ground. */
  plant: attack(
    brute.rest,
    { ...STAND, lean: -0.16, lift: 6, arms: [limb(1.9, 0.5, 0.2), limb(1.9, 0.5, 0.2)], legs: WIDE },
    { ...STAND, lean: 0.5, nod: -0.4, arms: [limb(1.1, 0.1, 0.06), limb(1.1, 0.1, 0.06)], legs: CROUCH },
  ),
  /** Rams the arm with the rails into the ground, the other hand behind the back. */
  rails: attack(
    crook.rest,
    { ...STAND, lean: -0.1, twist: -0.3, arms: [limb(2.7, 0.3, 0.1), limb(-0.7, 1.2, 0)], legs: WIDE },
    {
      ...STAND,
      lean: 0.9,
      nod: -0.6,
      twist: 0.3,
      arms: [limb(0.7, 0, 0), limb(-0.8, 1.2, 0)],
      legs: [limb(1.3, 1.7, 0.1), limb(-0.2, 1.2, 0.1)],
    },
  ),
} as const;

export type SignatureName = keyof typeof SIGNATURES;
