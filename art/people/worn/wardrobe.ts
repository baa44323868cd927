/*
 * Each function takes its colours and returns a layer, which is asked point by point for a ramp
 * and answers undefined where it paints nothing. Height grows upwards, `side` is signed around the
 * middle, and a positive `front` is the front half. The layers keep no state, so one can be shared
 * between people.
 */
import { glow, type Ramp } from '../../kit/color.ts';
import type { Layer } from '../look.ts';

/** Clothes worn over the shirt, as layers that are painted on the trunk. */

export const vest =
  (tone: Ramp, open = 0.3): Layer =>
  (height, side, front) =>
    height > 0.08 && !(front > 0 && Math.abs(side) < open) ? tone : undefined;

export const hiVis =
  (tone: Ramp, stripe: Ramp = glow(0xe9e6c4)): Layer =>
  (height, side, front) => {
    if (height < 0.08 || (front > 0 && Math.abs(side) < 0.1)) return undefined;
    // Two bands around the trunk, at heights 0.255 to 0.345 and 0.475 to 0.565.
    const band = Math.abs(height - 0.3) < 0.045 || Math.abs(height - 0.52) < 0.045;
    return band || (height > 0.52 && Math.abs(Math.abs(side) - 0.55) < 0.1) ? stripe : tone;
  };

export const apron =
  (tone: Ramp): Layer =>
  (height, side, front) => {
    // The bib above 0.5 is narrower than the skirt below it.
    if (front > 0.05 && height < 0.82 && Math.abs(side) < (height > 0.5 ? 0.52 : 0.9)) return tone;
    // Ignores `front`, so the string also runs around the back.
    return height > 0.36 && height < 0.44 ? tone : undefined;
  };

export const belt =
  (tone: Ramp, buckle: Ramp = tone): Layer =>
  (height, side, front) =>
    height > 0.09 && height < 0.18 ? (front > 0.5 && Math.abs(side) < 0.2 ? buckle : tone) : undefined;

/**
 * Widens downwards: half the width is 0.05 at height 0.95 and about 0.14 at 0.3.
 */
export const tie =
  (tone: Ramp): Layer =>
  (height, side, front) =>
    front > 0.3 && height > 0.3 && height < 0.95 && Math.abs(side) < 0.05 + (0.95 - height) * 0.14 ? tone : undefined;

export const collar =
  (tone: Ramp): Layer =>
  (height, side, front) =>
    height > 0.88 && !(front > 0.4 && Math.abs(side) < 0.2) ? tone : undefined;

/**
 * Cuts the height into twelfths and paints the even ones: 0.5 gives 6, a button, and 0.6 gives 7,
 * a gap.
 */
export const buttons =
  (tone: Ramp): Layer =>
  (height, side, front) =>
    front > 0.5 && Math.abs(side) < 0.07 && Math.floor(height * 12) % 2 === 0 ? tone : undefined;

export const lapels =
  (shirt: Ramp, necktie?: Ramp): Layer =>
  (height, side, front) => {
    // A V with its point at 0.42. At height 0.9 it reaches 0.48 * 0.62, about 0.3, to either side.
    if (front < 0.2 || height < 0.42 || Math.abs(side) > (height - 0.42) * 0.62) return undefined;
    return necktie && Math.abs(side) < 0.13 ? necktie : shirt;
  };

/** An open jacket with a bow tie, and with lapels that are wide enough to be visible on small figures. */
export const dinnerJacket =
  (lapel: Ramp, shirt: Ramp, bow: Ramp): Layer =>
  (height, side, front) => {
    // Positive inside the V, negative outside. At height 0.8 the shirt reaches 0.55 to either side
    // and the lapel 0.75.
    const open = (height - 0.3) * 1.1 - Math.abs(side);
    // Without the limit of 0.26, the lapels would meet below the V and run down to about 0.12.
    if (front < 0 || open < -0.2 || height < 0.26) return undefined;
    if (open < 0) return lapel;
    return height > 0.8 && Math.abs(side) < 0.34 ? bow : shirt;
  };

export const strap =
  (tone: Ramp, other = false): Layer =>
  (height, side, front) => {
    const across = (other ? side : -side) * (front >= 0 ? 1 : 1);
    return Math.abs(height - 0.52 - across * 0.42) < 0.055 ? tone : undefined;
  };

export const braces =
  (tone: Ramp): Layer =>
  (height, side, front) =>
    height > 0.5
      ? Math.abs(Math.abs(side) - 0.5) < 0.14
        ? tone
        : undefined
      : front > -2 && height < 0.52
        ? tone
        : undefined;

/**
 * With 7, height 0.1 gives 7 and stays bare, while 0.2 gives 8 and is painted.
 */
export const stripes =
  (tone: Ramp, count = 7): Layer =>
  (height) =>
    Math.floor((height + 1) * count) % 2 === 0 ? tone : undefined;

/**
 * The slanting edge lies at side -0.1 at height 0.7, and at 0.45 at height 0.2.
 */
export const sash =
  (tone: Ramp): Layer =>
  (height, side) =>
    side > -0.1 + (0.7 - height) * 1.1 ? undefined : tone;

export const badge =
  (tone: Ramp): Layer =>
  (height, side, front) =>
    front > 0.3 && Math.abs(height - 0.72) < 0.06 && Math.abs(side + 0.42) < 0.14 ? tone : undefined;

export const plate =
  (tone: Ramp, trim: Ramp): Layer =>
  (height, side, front) => {
    if (height < 0.2 || Math.abs(side) > 0.94) return undefined;
    return height < 0.27 || Math.abs(Math.abs(side) - 0.72) < 0.07 || (Math.abs(height - 0.55) < 0.03 && front > 0)
      ? trim
      : tone;
  };

export const pouches =
  (tone: Ramp): Layer =>
  (height, side, front) =>
    front > 0.2 && height > 0.24 && height < 0.42 && Math.abs(Math.abs(side) - 0.45) < 0.2 ? tone : undefined;

/** Stains of old blood and dirt: a few patches in fixed places. */
export const stained =
  (tone: Ramp, seed = 1): Layer =>
  (height, side, front) => {
    // The factor 1.6 flattens the patch: a radius of 0.24 reaches only 0.15 up and down.
    const spot = (x: number, y: number, r: number): boolean => Math.hypot(side - x, (height - y) * 1.6) < r;
    // Whole seeds that differ by 5 give the same stains; seed 1 puts the lower one at -0.2.
    const turn = (seed % 5) * 0.2 - 0.4;
    return front > 0 && (spot(turn, 0.34, 0.24) || spot(-turn * 0.8, 0.74, 0.17)) ? tone : undefined;
  };
