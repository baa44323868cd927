import { STAND, along, limb, mixPose, wave, type Pose } from '../pose.ts';

/** Poses of players who neither walk nor fight. */

const both = (one: ReturnType<typeof limb>): Pose['arms'] => [one, one];

/** On the ground, with drawn-up knees and the arms on them. */
const SEATED: Pose = {
  ...STAND,
  lean: 0.2,
  legs: [limb(2.2, 1.95, 0.16), limb(1.95, 1.8, 0.16)],
  arms: [limb(0.72, 0.42, 0.08), limb(0.62, 0.5, 0.08)],
};

export const sit = (phase: number): Pose => ({
  ...SEATED,
  lean: 0.2 + wave(phase) * 0.03,
  nod: 0.04 + wave(phase + 0.1) * 0.03,
});

/** Typing with the legs stretched out. */
export const code = (phase: number): Pose => ({
  ...SEATED,
  lean: 0.22,
  nod: 0.12 + wave(phase) * 0.03,
  legs: [limb(1.56, 0.12, 0.2), limb(1.56, 0.3, 0.14)],
  arms: [
    limb(0.55 + Math.max(0, wave(phase * 2)) * 0.08, 1, -0.06),
    limb(0.55 + Math.max(0, -wave(phase * 2)) * 0.08, 1, -0.06),
  ],
});

/** From standing at the bed to lying on it. */
export const goToBed = (i: number): Pose => {
  const edge: Pose = { ...STAND, lean: 0.1, legs: both(limb(1.5, 1.5, 0.08)), arms: both(limb(0.3, 0.4, 0.2)) };
  const back: Pose = { ...STAND, pitch: -0.9, legs: both(limb(0.7, 0.7, 0.06)), arms: both(limb(0.2, 0.5, 0.2)) };
  const asleep: Pose = {
    ...STAND,
    pitch: -Math.PI / 2,
    nod: 0.1,
    legs: both(limb(0.05, 0.05, 0.05)),
    arms: [limb(0.06, 0.2, 0.1), limb(0.06, 0.12, 0.12)],
  };
  return along(
    [
      [0, STAND],
      [2.4, edge],
      [5, back],
      [7, asleep],
    ],
    i,
  );
};

/** One hand winds a bandage around the other forearm. Head and trunk keep still, and so do the clothes on them. */
export const bandage = (i: number): Pose => {
  const turn = (i / 9) * Math.PI * 4;
  const held: Pose = {
    ...STAND,
    nod: 0.1,
    arms: [limb(0.6 + Math.sin(turn) * 0.16, 1.35 + Math.cos(turn) * 0.18, -0.42), limb(0.62, 1.1, -0.2)],
  };
  return i < 1 || i > 7 ? mixPose(STAND, held, 0.6) : held;
};

/** Moves a spoon between bowl and mouth. */
export const eat = (i: number): Pose => {
  const up = 0.5 - 0.5 * Math.cos((i / 16) * Math.PI * 4);
  return { ...STAND, nod: 0.2 - up * 0.1, arms: [limb(0.5 + up * 0.5, 1.35 + up * 0.75, -0.3), limb(0.5, 1.15, -0.5)] };
};

/** Holds a fishing rod over the water: 30 frames of waiting and 10 of reeling in. */
export const fish = (i: number): Pose => {
  if (i < 30)
    return {
      ...STAND,
      lean: 0.04 + wave(i / 30) * 0.015,
      nod: 0.08 + wave(i / 30) * 0.04,
      arms: [limb(0.75 + wave(i / 30) * 0.03, 0.75, -0.16), limb(0.7, 0.9, -0.2)],
    };
  const pull = (i - 30) / 9;
  return {
    ...STAND,
    lean: -0.06 - pull * 0.16,
    legs: [limb(0.3, 0.24, 0.08), limb(-0.2, 0.2, 0.08)],
    arms: [
      limb(0.8 + pull * 0.35, 0.9 + Math.sin(i * 2) * 0.16, -0.16),
      limb(0.75 + pull * 0.3, 1.1 - Math.sin(i * 2) * 0.2, -0.2),
    ],
  };
};

/** Changes the magazine of a pistol, with both hands at the chest. */
export const reload = (i: number): Pose => {
  const push = [0, 0.4, 1, 0.3][i]!;
  return {
    ...STAND,
    nod: 0.24,
    arms: [limb(0.55, 1.5, -0.3), limb(0.4 + push * 0.2, 1.35 + push * 0.2, -0.42 + push * 0.1)],
  };
};
