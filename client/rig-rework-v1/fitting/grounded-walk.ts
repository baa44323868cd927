import { smooth, type Vec2 } from '../../pixels/curve.ts';
import type { Side } from '../../renderer/facing.ts';
import type { PosedCanvas } from '../kit/posed.ts';

/** The position of a foot during a step: `travel` ahead of the hip, `lift` above the ground. */
export interface GroundStep {
  travel: number;
  lift: number;
  planted: boolean;
}

const STANDING: GroundStep = { travel: 0, lift: 0, planted: true };
/** The fraction of a step in which the foot is on the ground. */
const STANCE = 0.65;

export function groundStep(phase: number, side: Side, walking: boolean, amplitude = 1): GroundStep {
  if (!walking) return STANDING;
  const turns = phase / (2 * Math.PI) + (side === 'r' ? 0.5 : 0);
  const t = turns - Math.floor(turns);
  if (t < STANCE) return { travel: (8 - (16 * t) / STANCE) * amplitude, lift: 0, planted: true };
  const swing = (t - STANCE) / (1 - STANCE);
  return {
    travel: (-8 + 16 * smooth(swing)) * amplitude,
    lift: 5.5 * Math.sin(Math.PI * swing) ** 2 * amplitude,
    planted: false,
  };
}

export function footContactShadow(
  canvas: PosedCanvas,
  [x]: Vec2,
  groundY: number,
  planted: boolean,
  lift: number,
): void {
  canvas.shadow(x, groundY + 12, planted ? 8 : 6, 1.6, planted ? 0.3 : Math.max(0.07, 0.2 - 0.02 * lift));
}
