import { GAITS, STAND, along, limb, walk, type Pose } from '../pose.ts';

/** The great attacks of the bosses beyond the port: ten moments, the blow at the sixth. */

const LAST = 9.5;
const BLOW = 5;

/** A body goes from rest through its wind-up to the blow, holds it, and finds back. What has grown on it keeps time. */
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
  /** The whole trunk turns, and the chain follows it over the yard. */
  sweep: attack(
    brute.rest,
    { ...brute.rest, twist: -1.1, lean: 0.2, legs: WIDE, arms: [limb(-0.5, 0.2, 0.9), limb(0.5, 1, 0.2)] },
    { ...brute.rest, twist: 0.5, lean: 0.4, legs: WIDE, arms: [limb(0.9, 0.1, 0.9), limb(-0.5, 0.6, 0.5)] },
    { ...brute.rest, twist: 1.1, lean: 0.3, legs: WIDE, arms: [limb(1.2, 0.1, 0.3), limb(-0.6, 0.6, 0.5)] },
  ),
  /** Up to where the beam was, spread out, and down with hands and feet at once. */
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
  /** Three strides, then the great fist and the teeth. */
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
  /** She rears up under both wings and throws herself down with them. */
  wings: attack(
    brute.rest,
    { ...STAND, lean: -0.3, lift: 5, nod: -0.3, arms: [limb(0.4, 0.4, 1.5), limb(0.4, 0.4, 1.5)], legs: WIDE },
    { ...STAND, lean: 0.95, nod: -0.4, arms: [limb(1.1, 0.1, 0.7), limb(1.1, 0.1, 0.7)], legs: CROUCH },
  ),
  /** He fills his throat, then the head goes back and it all comes out. */
  howl: attack(
    crook.rest,
    { ...STAND, lean: 0.5, nod: 0.3, arms: [limb(0.4, 1.4, 0.2), limb(0.4, 1.4, 0.2)] },
    { ...STAND, lean: -0.2, nod: -0.16, lift: 2, arms: [limb(-0.4, 0.3, 0.7), limb(-0.4, 0.3, 0.7)], legs: WIDE },
  ),
  /** The iron arm goes up over the head and comes down like a flight of stairs. */
  crush: attack(
    brute.rest,
    { ...STAND, lean: -0.2, roll: 0.26, twist: 0.5, legs: WIDE, arms: [limb(0.2, 0.8, 0.4), limb(2.8, 0.1, 0.2)] },
    { ...STAND, lean: 0.8, roll: -0.1, twist: -0.4, legs: CROUCH, arms: [limb(-0.4, 0.6, 0.4), limb(1.2, 0, 0.05)] },
  ),
  /** She scoops with both arms, and the canal comes along. */
  fling: attack(
    brute.rest,
    { ...STAND, lean: 0.85, nod: -0.3, arms: [limb(-0.3, 0.1, 0.3), limb(-0.3, 0.1, 0.3)], legs: WIDE },
    { ...STAND, lean: -0.05, nod: -0.2, arms: [limb(1.9, 0.1, 0.2), limb(1.9, 0.1, 0.2)], legs: WIDE },
  ),
  /** He tears at the valve on his back until the arm bursts open. */
  burst: attack(
    brute.rest,
    { ...STAND, lean: -0.24, twist: -0.6, nod: -0.2, arms: [limb(0.3, 1.5, 0.2), limb(2.9, 1.3, 0.2)], legs: WIDE },
    { ...STAND, lean: 0.3, twist: 0.3, arms: [limb(1.5, 0, 0), limb(2.4, 1.6, 0.3)], legs: WIDE },
  ),
  /** Both shields up to the chin, a step, and into the ground. */
  plant: attack(
    brute.rest,
    { ...STAND, lean: -0.16, lift: 6, arms: [limb(1.9, 0.5, 0.2), limb(1.9, 0.5, 0.2)], legs: WIDE },
    { ...STAND, lean: 0.5, nod: -0.4, arms: [limb(1.1, 0.1, 0.06), limb(1.1, 0.1, 0.06)], legs: CROUCH },
  ),
  /** The fist with the rails goes into the floor, the other hand stays behind the back. */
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
