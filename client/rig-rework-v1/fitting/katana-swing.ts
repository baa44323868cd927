/*
 * Finds where a katana's grip is at a given moment of a cut, and at what angle it is held. Outside
 * 0 to 620 ms the sword rests in its guard; within, the pose eases between two neighbouring keys.
 */
import { mix, mixPoint, smooth, type Vec2 } from '../../pixels/curve.ts';

export interface KatanaCut {
  center: Vec2;
  angle: number;
  /** The direction in which the blade points. */
  forward: Vec2;
  stage: string;
}

const HOLD: Vec2 = [96, 87];
const CUT_MS = 620;

/** A katana's cut: from the guard position over the shoulder, down, and back. */
export function katanaSwing(elapsed: number, guard: Vec2): KatanaCut {
  const turned = Math.atan2(guard[1], guard[0]) - Math.PI;
  // Keeps the angle above -π and at most π, so that the blade takes no extra turn. A guard of [0,
  // -1] gives -3π/2, which becomes π/2.
  const hold = turned <= -Math.PI ? turned + 2 * Math.PI : turned;
  if (elapsed < 0 || elapsed >= CUT_MS) return { center: HOLD, angle: hold, forward: guard, stage: 'ถือคาตานะ' };
  const keys: readonly (readonly [at: number, center: Vec2, angle: number, stage: string])[] = [
    [0, HOLD, hold, 'ง้างดาบ'],
    [200, [106, 68], 1.8, 'เหวี่ยงฟัน'],
    [345, [86, 103], -0.65, 'ส่งแรงต่อ'],
    [410, [84, 105], -0.78, 'คืนท่าดาบ'],
    [CUT_MS, HOLD, hold, ''],
  ];
  // The comparison is strict, so at exactly 200 ms the cut already starts from the second key.
  const next = keys.findIndex(([at]) => at > elapsed);
  const [from, center, angle, stage] = keys[next - 1]!;
  const [to, nextCenter, nextAngle] = keys[next]!;
  const share = smooth((elapsed - from) / (to - from));
  const posed = mix(angle, nextAngle, share);
  return {
    center: mixPoint(center, nextCenter, share),
    angle: posed,
    forward: [-Math.cos(posed), -Math.sin(posed)],
    stage,
  };
}
