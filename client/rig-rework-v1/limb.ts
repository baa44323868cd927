import type { Vec2 } from '../pixels/curve.ts';

/** The three joints of a limb: shoulder or hip, elbow or knee, wrist or ankle, in the 192 × 192 frame. */
export interface LimbPose {
  S: Vec2;
  E: Vec2;
  H: Vec2;
}
