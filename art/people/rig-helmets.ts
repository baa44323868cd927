/*
 * Draws a helmet without its wearer, by filling the place of skull, face and neck with HOLE,
 * letting the kind's own drawer add its shapes on the same axes, and cropping to HELMET_BOX.
 */
import { of, type Tone } from '../kit/palette.ts';
import { crop, type Raster } from '../kit/raster.ts';
import { sub } from '../kit/solid.ts';
import type { Ball, Frame } from './head.ts';
import { HELMETS } from './helmets.ts';
import type { HelmetKind } from './look.ts';
import { SKULL, skullAxes } from './rig-body.ts';
import { HALF, HOLE, type RigView, scene } from './rig-cells.ts';

/** Helmets on the skull of the live character. */

/** What the page cuts out around a head, in its own pixels from the neck. */
export const HELMET_BOX = { left: -16, top: -30, width: 32, height: 34 } as const;

export function helmet(kind: HelmetKind, view: RigView, main: Tone, trim: Tone): Raster {
  const picture = scene(view, (stage, axes) => {
    const at = skullAxes(axes);
    // The skull's axes shift as well as tilt, so at(0, 0, 0) is not zero; taking it away leaves a
    // pure direction for a ball's radius.
    const axis: Frame = (side, front, up) => sub(at(side, front, up), at(0, 0, 0));
    const ball: Ball = (centre, wide, deep, high, skin) =>
      stage.ball(at(...centre), axis(wide, 0, 0), axis(0, deep, 0), axis(0, 0, high), skin);
    ball([0, 0.8, 11.4], 8.8, 8.8, 9, { ramp: HOLE });
    ball([0, 2.2, 6.8], 6.5, 6.6, 5, { ramp: HOLE });
    // These radii are plain numbers that the axes never scale, so SKULL is applied by hand.
    stage.limb(at(0, -0.6, -4), at(0, 0.4, 4), 3.9 * SKULL, 3.7 * SKULL, { ramp: HOLE });
    HELMETS[kind]({ stage, at, ball, main: of[main], trim: of[trim], size: SKULL });
  });
  const { left, top, width, height } = HELMET_BOX;
  return crop(picture, { left: HALF + left, right: HALF + left + width, top: HALF + top, bottom: HALF + top + height });
}
