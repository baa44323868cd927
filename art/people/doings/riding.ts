import { add, type Vec } from '../../kit/solid.ts';
import { STAND, limb, type Pose } from '../pose.ts';

/** Riding: hands on the handlebars, feet on the footboard. */
export const RIDE: Pose = {
  ...STAND,
  lean: 0.12,
  arms: [limb(0.95, 0.35, 0.04), limb(0.95, 0.35, 0.04)],
  legs: [limb(1.15, 1.2, 0.16), limb(1.15, 1.2, 0.16)],
};

/** Sitting behind the rider, with the hands on their shoulders. */
export const PILLION: Pose = {
  ...STAND,
  lean: 0.05,
  arms: [limb(1.1, 0.3, 0), limb(1.1, 0.3, 0)],
  legs: [limb(0.95, 1, 0.26), limb(0.95, 1, 0.26)],
};

export const over = (foot: Vec, by: Vec): Vec => add(foot, by);
