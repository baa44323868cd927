import type { ActorAction } from '../../shared/types/actors.ts';
import { directionAngle } from './directions.ts';

/** The pose of an attacking enemy. Lengths are world pixels at the standard height. */
export interface AttackPose {
  /** Before the blow falls. */
  preparing: boolean;
  /** Progress of the wind-up, then of the time after the blow, from 0 to 1. */
  progress: number;
  recovery: number;
  x: number;
  y: number;
  tilt: number;
  angle: number;
}

const LEAN_BACK = 6;
const LUNGE = 18;
const STRIKE_SHARE = 0.45;
const ARC = 0.62;
const AMBER = '#edb35c';

const share = (part: number, whole: number): number => Math.min(1, Math.max(0, part / Math.max(1, whole)));

export function enemyAttackPose(
  action: ActorAction | null | undefined,
  now: number,
  direction: string,
): AttackPose | undefined {
  const { type, at = NaN, until = NaN, strikeAt } = action ?? {};
  if (type !== 'attack' || !(now >= at && now < until)) return undefined;
  const strike = Number.isFinite(strikeAt) ? strikeAt! : at + STRIKE_SHARE * (until - at);
  const preparing = now < strike;
  const progress = share(now - at, strike - at);
  const recovery = share(now - strike, until - strike);
  const angle = directionAngle(direction);
  const thrust = preparing
    ? -LEAN_BACK * Math.sin((progress * Math.PI) / 2)
    : LUNGE * Math.sin((Math.min(1, recovery / 0.3) * Math.PI) / 2) * (1 - recovery);
  return {
    preparing,
    progress,
    recovery,
    x: Math.cos(angle) * thrust,
    y: 0.75 * Math.sin(angle) * thrust,
    tilt: Math.cos(angle) * (preparing ? -0.055 * progress : 0.09 * (1 - recovery)),
    angle,
  };
}

/** Draws the arc on the ground that fills until the attack hits. */
export function drawEnemyAttackCue(
  ctx: CanvasRenderingContext2D,
  x: number,
  y: number,
  scale: number,
  pose: AttackPose | undefined,
): void {
  if (!pose?.preparing) return;
  const { angle, progress } = pose;
  const arc = (to: number, width: number, alpha: number): void => {
    ctx.globalAlpha = alpha;
    ctx.lineWidth = width * scale;
    ctx.beginPath();
    ctx.arc(0, 0, 24 * scale, angle - ARC, to);
    ctx.stroke();
  };
  ctx.save();
  ctx.translate(x, y + 3 * scale);
  ctx.scale(1, 0.5);
  ctx.strokeStyle = AMBER;
  arc(angle + ARC, 2, 0.32 + 0.45 * progress);
  arc(angle - ARC + 2 * ARC * progress, 3, 0.85);
  ctx.restore();
}
