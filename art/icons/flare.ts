import type { Ramp } from '../kit/color.ts';
import { enlarge, put, raster, type Raster } from '../kit/raster.ts';

/** The brightness of a point, from 0 (nothing) to 1 (white core). Coordinates run from −1 to 1 around the middle. */
export type Glow = (x: number, y: number) => number;

const TONES = [
  { from: 0.16, tone: 1, alpha: 90 },
  { from: 0.34, tone: 2, alpha: 170 },
  { from: 0.58, tone: 3, alpha: 235 },
] as const;

/** Draws light in four steps of brightness, without gradients. */
export function flare(size: number, ramp: Ramp, core: number, glow: Glow, times = 2): Raster {
  const to = raster(size, size);
  for (let row = 0; row < size; row++)
    for (let col = 0; col < size; col++) {
      const bright = glow(((col + 0.5) / size) * 2 - 1, ((row + 0.5) / size) * 2 - 1);
      if (bright >= 0.84) put(to, col, row, core, 255);
      else {
        const step = TONES.findLast(({ from }) => bright >= from);
        if (step) put(to, col, row, ramp[step.tone], step.alpha);
      }
    }
  return enlarge(to, times);
}

export const max =
  (...glows: Glow[]): Glow =>
  (x, y) =>
    Math.max(...glows.map((glow) => glow(x, y)));

export const dim =
  (glow: Glow, by: number): Glow =>
  (x, y) =>
    glow(x, y) * by;

const fall = (distance: number, width: number): number => Math.max(0, 1 - distance / width);

export const dot =
  (atX: number, atY: number, r: number): Glow =>
  (x, y) =>
    fall(Math.hypot(x - atX, y - atY), r);

/** A line that is thick in the middle and thin at both ends. */
export const streak =
  (ax: number, ay: number, bx: number, by: number, r: number): Glow =>
  (x, y) => {
    const [dx, dy] = [bx - ax, by - ay];
    const share = Math.max(0, Math.min(1, ((x - ax) * dx + (y - ay) * dy) / (dx * dx + dy * dy || 1)));
    return fall(
      Math.hypot(x - ax - dx * share, y - ay - dy * share),
      r * (0.35 + 1.3 * Math.sin(share * Math.PI) * 0.65),
    );
  };

/** An arc around a point; `squash` below 1 makes it lie on the ground. */
export const arc =
  (atX: number, atY: number, r: number, width: number, from = 0, span = Math.PI * 2, squash = 1): Glow =>
  (x, y) => {
    const [dx, dy] = [x - atX, (y - atY) / squash];
    const turn = (((Math.atan2(dy, dx) - from) % (Math.PI * 2)) + Math.PI * 2) % (Math.PI * 2);
    if (turn > span) return 0;
    const taper = span < 6 ? 0.3 + 0.7 * Math.sin((turn / span) * Math.PI) : 1;
    return fall(Math.abs(Math.hypot(dx, dy) - r), width * taper);
  };

export const plus = (atX: number, atY: number, r: number): Glow =>
  max(streak(atX - r, atY, atX + r, atY, r * 0.42), streak(atX, atY - r, atX, atY + r, r * 0.42));
