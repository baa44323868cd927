/*
 * Turns the progress of one repetition into a pose of the whole body. The table's functions keep
 * no state, so a phase gives the same pose whenever it is asked for. Movements in which both sides
 * work together follow `there`, which peaks at phase 0.5, and those that change sides follow
 * `sides`, so that one limb rests while the other works. `pose` then fills whatever an exercise
 * leaves out from the standing pose. Phases 0 and 1 meet in the same pose, which lets a repetition
 * loop without a jump.
 */
import { STAND, limb, wave, type Limb, type Pose } from '../pose.ts';

/**
 * The right limb comes first, in the same order as the two shares from `sides`.
 */
type Pair = readonly [right: Limb, left: Limb];

/**
 * The merge is shallow: a given `arms` or `legs` replaces the whole pair of `STAND`, so both limbs
 * must be given even if only one moves.
 */
const pose = (more: Partial<Pose>): Pose => ({ ...STAND, ...more });
/**
 * Both places hold the same object, so a limb made this way must not be changed for one side
 * alone.
 */
const both = (one: Limb): Pair => [one, one];
/** Rises from 0 to 1 and falls back to 0 during one round. */
const there = (phase: number): number => 0.5 - 0.5 * Math.cos(phase * Math.PI * 2);
/** How far the right side moves, in the first half of a round, and the left one, in the second. */
const sides = (phase: number): readonly [number, number] => [Math.max(0, wave(phase)), Math.max(0, -wave(phase))];

/**
 * A quarter turn backwards, which puts the body on its back. Exercises that face the ground have a
 * positive pitch instead.
 */
const LYING = -Math.PI / 2;
/**
 * Constants, because sit-ups move the trunk and leave the limbs as they are.
 */
const BENT_KNEES = both(limb(1, 1.9, 0.06));
const FOLDED = both(limb(2.6, 1.9, 0.3));

/** The training yard's exercises by id. Each gives the pose at a phase (0 to 1) of one repetition. */
export const EXERCISES: Record<string, (phase: number) => Pose> = {
  // Arms and pitch share one curve, so the arms bend as the body sinks. At phase 0 the arms are
  // straight at 1.5 with a pitch of 1.22; at phase 0.5 they are at 0.4 with a bend of 1.3, and the
  // pitch is 1.46.
  pushup: (p) =>
    pose({
      pitch: 1.22 + there(p) * 0.24,
      nod: -0.4,
      arms: both(limb(1.5 - there(p) * 1.1, there(p) * 1.3, 0.16)),
      legs: both(limb(0, 0, 0.04)),
    }),
  // The pitch stays at lying, and `lean` alone raises the trunk, from 0.1 to 1.3 at phase 0.5.
  situp: (p) => pose({ pitch: LYING, lean: 0.1 + there(p) * 1.2, arms: FOLDED, legs: BENT_KNEES }),
  // Jump, arms and legs peak together at phase 0.5: the arms spread from 0.2 to 2.7 and the legs
  // from 0.04 to 0.46.
  jumpingJack: (p) =>
    pose({
      lift: there(p) * 3,
      arms: both(limb(0, 0.1, 0.2 + there(p) * 2.5)),
      legs: both(limb(0, 0.05, 0.04 + there(p) * 0.42)),
    }),
  // Thighs, knees and lean share one curve. At the lowest point they are at 1.25, 1.9 and 0.4, and
  // the arms have come forward to 1.5 as a counterweight.
  squat: (p) =>
    pose({
      lean: there(p) * 0.4,
      arms: both(limb(0.2 + there(p) * 1.3, 0.1, 0.06)),
      legs: both(limb(there(p) * 1.25, there(p) * 1.9, 0.12)),
    }),
  'forward-lunge': (p) =>
    pose({
      arms: both(limb(0.3, 1.5, 0.4)),
      legs: [limb(there(p) * 1.05, there(p) * 1.2, 0.04), limb(-there(p) * 0.5, there(p) * 0.9, 0.04)],
    }),
  'reverse-lunge': (p) =>
    pose({
      arms: both(limb(0.3, 1.5, 0.4)),
      legs: [limb(there(p) * 0.9, there(p) * 1.1, 0.04), limb(-there(p) * 0.8, there(p) * 0.8, 0.04)],
    }),
  'side-lunge': (p) =>
    pose({
      lean: there(p) * 0.25,
      sway: there(p) * 5,
      arms: both(limb(there(p), 0.6, 0.1)),
      legs: [limb(there(p) * 0.9, there(p) * 1.5, 0.3), limb(0, 0, 0.1 + there(p) * 0.6)],
    }),
  'calf-raise': (p) => pose({ lift: there(p) * 5, arms: both(limb(0.1, 0.1, 0.1)) }),
  'high-knees': (p) =>
    pose({
      lift: there(p * 2),
      arms: [limb(-wave(p) * 0.8, 1.5, 0.1), limb(wave(p) * 0.8, 1.5, 0.1)],
      legs: [limb(sides(p)[0] * 1.6, sides(p)[0] * 1.8, 0.04), limb(sides(p)[1] * 1.6, sides(p)[1] * 1.8, 0.04)],
    }),
  'butt-kicks': (p) =>
    pose({
      lift: there(p * 2),
      arms: [limb(-wave(p) * 0.6, 1.4, 0.1), limb(wave(p) * 0.6, 1.4, 0.1)],
      legs: [limb(0, sides(p)[0] * 2.3, 0.04), limb(0, sides(p)[1] * 2.3, 0.04)],
    }),
  'front-kicks': (p) =>
    pose({
      lean: -0.1,
      arms: both(limb(0.6, 1.7, 0.16)),
      legs: [limb(sides(p)[0] * 1.5, 0, 0.04), limb(sides(p)[1] * 1.5, 0, 0.04)],
    }),
  'side-kicks': (p) =>
    pose({
      roll: (sides(p)[1] - sides(p)[0]) * 0.3,
      arms: both(limb(0.6, 1.7, 0.16)),
      legs: [limb(0, 0, 0.04 + sides(p)[0] * 1.2), limb(0, 0, 0.04 + sides(p)[1] * 1.2)],
    }),
  'arm-circles': (p) => pose({ arms: both(limb(wave(p) * 0.5, 0, 1.5 + Math.cos(p * Math.PI * 2) * 0.35)) }),
  'shoulder-rolls': (p) =>
    pose({ lift: there(p) * 0.6, lean: wave(p) * 0.08, arms: both(limb(wave(p) * 0.3, 0.4, 0.2 + there(p) * 0.2)) }),
  'side-bends': (p) =>
    pose({
      roll: wave(p) * 0.5,
      tilt: wave(p) * 0.3,
      arms: [limb(0, 0.1, 0.2 + sides(p)[1] * 2.6), limb(0, 0.1, 0.2 + sides(p)[0] * 2.6)],
      legs: both(limb(0, 0.04, 0.2)),
    }),
  'torso-twists': (p) =>
    pose({ twist: wave(p) * 0.8, arms: both(limb(1.4, 1.3, 0.3)), legs: both(limb(0, 0.06, 0.18)) }),
  'knee-to-elbow': (p) =>
    pose({
      lean: 0.2 * there(p * 2),
      twist: wave(p) * 0.5,
      arms: both(limb(2.2, 1.9, 0.4)),
      legs: [limb(sides(p)[1] * 1.7, sides(p)[1] * 1.8, -0.1), limb(sides(p)[0] * 1.7, sides(p)[0] * 1.8, -0.1)],
    }),
  // A held position: nothing but a slight rise and fall of at most 0.4 shows that time passes.
  plank: (p) =>
    pose({
      pitch: 1.42,
      nod: -0.3,
      lift: wave(p) * 0.4,
      arms: both(limb(1.45, 1.5, 0.04)),
      legs: both(limb(0, 0, 0.04)),
    }),
  'mountain-climbers': (p) =>
    pose({
      pitch: 1.22,
      nod: -0.4,
      arms: both(limb(1.5, 0, 0.1)),
      legs: [limb(sides(p)[0] * 1.5, sides(p)[0] * 1.7, 0.04), limb(sides(p)[1] * 1.5, sides(p)[1] * 1.7, 0.04)],
    }),
  'glute-bridge': (p) =>
    pose({
      pitch: LYING - there(p) * 0.4,
      arms: both(limb(0.1, 0, 0.3)),
      legs: both(limb(0.9 + there(p) * 0.1, 1.9 - there(p) * 0.5, 0.08)),
    }),
  'bird-dog': (p) =>
    pose({
      pitch: 1.45,
      nod: -0.4,
      arms: [limb(1.55 + sides(p)[0] * 1.5, 0, 0.04), limb(1.55 + sides(p)[1] * 1.5, 0, 0.04)],
      legs: [
        limb(1.5 - sides(p)[1] * 1.5, 1.5 - sides(p)[1] * 1.5, 0.04),
        limb(1.5 - sides(p)[0] * 1.5, 1.5 - sides(p)[0] * 1.5, 0.04),
      ],
    }),
  'dead-bug': (p) =>
    pose({
      pitch: LYING,
      arms: [limb(1.57 + sides(p)[0] * 1.4, 0, 0.06), limb(1.57 + sides(p)[1] * 1.4, 0, 0.06)],
      legs: [
        limb(1.57 - sides(p)[1] * 1.3, 1.5 - sides(p)[1] * 1.4, 0.05),
        limb(1.57 - sides(p)[0] * 1.3, 1.5 - sides(p)[0] * 1.4, 0.05),
      ],
    }),
  'leg-raises': (p) =>
    pose({ pitch: LYING, arms: both(limb(0.1, 0, 0.2)), legs: both(limb(0.06 + there(p) * 1.45, 0.05, 0.03)) }),
};
