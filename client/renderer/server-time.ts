import type { MotionBuffer } from './motion/motion-buffer.ts';
import type { Stage } from './surface.ts';

const AHEAD_MS = 250;

/** The server's time at a moment of the page's clock, of this frame by default. It waits for a snapshot that is late. */
export const serverTime = (
  { state, receivedAt, frameTime = receivedAt }: Pick<Stage, 'state' | 'receivedAt' | 'frameTime'>,
  time = frameTime,
): number => (state?.time ?? Date.now()) + Math.min(AHEAD_MS, Math.max(0, time - receivedAt));

/** The server's time at which the players of this frame are drawn: while the server fights, the picture trails it. */
export const shownTime = (
  stage: Pick<Stage, 'state' | 'receivedAt' | 'frameTime'> & { motion: MotionBuffer },
): number => (stage.state?.autoAttack?.enabled ? stage.motion.cursor : undefined) ?? serverTime(stage);
