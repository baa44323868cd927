import { clamp, smooth, type Vec2 } from '../../pixels/curve.ts';

/** A katana's cut as seen from one direction: the grip, and the skew that puts the blade into the cutting plane. */
export interface KatanaView {
  grip: Vec2;
  /** x' = a·x, y' = b·x + y. */
  a: number;
  b: number;
  forward: Vec2;
}

/** The grip's column when seen straight from behind, as the trunk would otherwise hide the sword. */
const BESIDE_BACK = 124;

/** `co` and `si` are the cosine and sine of the angle by which the fighter is turned away from the viewer. */
export function katanaDirection(co: number, si: number, [cx, cy]: Vec2, angle: number): KatanaView {
  const rear = co < -0.1;
  const straightBack = co < -0.95;
  const sign = si < 0 ? -1 : 1;
  const depth = 25 + 0.65 * (96 - cx);
  const lift = smooth(clamp((angle - 1) / 0.8));
  const x = straightBack
    ? BESIDE_BACK
    : 96 + co * (cx - 96) + si * depth + (rear ? 0.65 * co * (cx - 96) + 14 * sign : 0);
  const y = cy + 0.19 * (-si * (cx - 96) + co * depth) - (rear ? 14 * lift : 0) - (straightBack ? 8 + 22 * lift : 0);
  const a = straightBack ? -0.7 : rear ? -sign * (Math.abs(si) + 0.55 * Math.abs(co)) : 0.25 * co - si;
  const b = -0.45 * co;
  const [fx, fy] = [-a * Math.cos(angle), -Math.sin(angle) - b * Math.cos(angle)];
  const length = Math.hypot(fx, fy) || 1;
  return { grip: [x, y], a, b, forward: [fx / length, fy / length] };
}
