import { chance } from '../../kit/chance.ts';
import { glow, ramp, type Ramp } from '../../kit/color.ts';

/** Wounds and torn clothes of an infected person, which differ from one to the next. */
export interface Decay {
  /** How much of each sleeve and trouser leg is torn off, as a share of the limb. */
  sleeves: readonly [right: number, left: number];
  trousers: readonly [right: number, left: number];
  /** A bite wound: the limb (of four), and the position along it. */
  bite: readonly [limb: number, along: number];
  /** The centre of a rip in the shirt: height on the trunk, and how far to the side. */
  ribs: readonly [height: number, side: number];
}

const FLESH: Ramp = ramp(0x8a2b35);
const BONE = glow(0xd9cfa8);

/** Random, but always the same for the same seed. */
export function decay(seed: string): Decay {
  const roll = chance(seed);
  const tear = (most: number): number => roll() * most;
  const first = roll() < 0.5;
  const pair = (much: number, little: number): [number, number] => (first ? [much, little] : [little, much]);
  return {
    sleeves: pair(0.12 + tear(0.3), tear(0.06)),
    trousers: pair(tear(0.08), 0.16 + tear(0.3)),
    bite: [Math.floor(roll() * 4), 0.3 + roll() * 0.45],
    ribs: [0.3 + roll() * 0.22, (roll() < 0.5 ? -1 : 1) * (0.3 + roll() * 0.25)],
  };
}

/** How much shorter cloth is at a point around the limb, so that it ends in a zigzag. */
export const frayed = (round: number): number => 0.07 * Math.abs(((round * 2.2 + 40) % 2) - 1);

/** The flesh of a bite wound with an uneven rim, or undefined outside of it. */
export function bitten({ bite: [limb, place] }: Decay, which: number, along: number, round: number): Ramp | undefined {
  return limb === which && Math.abs(along - place) < 0.05 + 0.05 * Math.sin(round * 3) ? FLESH : undefined;
}

/** The material in the rip of the shirt: skin at its rim, flesh inside, and two ribs. */
export function ripped(
  { ribs: [high, out] }: Decay,
  skin: Ramp,
  height: number,
  side: number,
  front: number,
): Ramp | undefined {
  const [up, across] = [(height - high) * 3.2, (side * Math.sign(front || 1) - out) * 1.7];
  const far = Math.hypot(up, across);
  if (far > 0.62 + 0.08 * Math.sin(across * 12)) return undefined;
  if (far > 0.42) return skin;
  return Math.abs(Math.abs(up + across * 0.3) - 0.17) < 0.07 ? BONE : FLESH;
}
