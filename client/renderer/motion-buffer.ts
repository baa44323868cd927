/** Everything that decides where somebody is drawn. */
export { frameDue } from './motion/frame-clock.ts';
export type { FrameClock } from './motion/frame-clock.ts';
export { LocalMotion, resetAutoPresentation, vehicleMotionPhase } from './motion/local-motion.ts';
export { MotionBuffer } from './motion/motion-buffer.ts';
