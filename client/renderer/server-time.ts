import type { MotionBuffer } from './motion/motion-buffer.ts';
import type { Stage } from './surface.ts';

const AHEAD_MS = 250;

/**
 * The server time at a moment of the page's time, by default that of this frame. It doesn't run ahead if a snapshot is
 * late.
 */
export const serverTime = (
  { state, receivedAt, frameTime = receivedAt }: Pick<Stage, 'state' | 'receivedAt' | 'frameTime'>,
  time = frameTime,
): number => (state?.time ?? Date.now()) + Math.min(AHEAD_MS, Math.max(0, time - receivedAt));

/** The server time at which players are drawn in this frame, which is in the past during automatic combat. */
export const shownTime = (
  stage: Pick<Stage, 'state' | 'receivedAt' | 'frameTime'> & { motion: MotionBuffer },
): number => (stage.state?.autoAttack?.enabled ? stage.motion.cursor : undefined) ?? serverTime(stage);
