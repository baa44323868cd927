/**
 * Pure helpers for limiting, easing and interpolating numbers and points.
 */
export type Vec2 = readonly [x: number, y: number];

export const clamp = (value: number, least = 0, most = 1): number => Math.max(least, Math.min(most, value));

/** An ease in and out over 0 to 1. */
export function smooth(value: number): number {
  // Values outside the range stay at its ends; 0.25 gives 0.0625 × 2.5 = 0.15625.
  const t = clamp(value);
  return t * t * (3 - 2 * t);
}

/**
 * Shares beyond 0 to 1 extrapolate.
 */
export const mix = (a: number, b: number, share: number): number => a + (b - a) * share;

export const mixPoint = (a: Vec2, b: Vec2, share: number): Vec2 => [mix(a[0], b[0], share), mix(a[1], b[1], share)];

export const distance = (a: Vec2, b: Vec2): number => Math.hypot(b[0] - a[0], b[1] - a[1]);
