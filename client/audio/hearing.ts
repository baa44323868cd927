import type { Point } from '../../shared/types/world.ts';

/** So far, in tiles, something can be heard at all. */
export const EARSHOT = 13;

/** How loud a point is for the listener, and on which side: to the right of the view is positive. */
export function spatial(listener: Point, point: Partial<Point>, radius = EARSHOT): { gain: number; pan: number } {
  const dx = point.x! - listener.x;
  const dy = point.y! - listener.y;
  const distance = Math.hypot(dx, dy);
  if (!Number.isFinite(distance)) return { gain: 1, pan: 0 };
  return {
    gain: distance < radius ? (1 - distance / radius) ** 1.6 : 0,
    pan: Math.min(0.9, Math.max(-0.9, (dx - dy) / 10)),
  };
}

/** Keeps what was added last. */
export function forgetOldest(memory: Set<unknown>, limit: number): void {
  for (const entry of memory) {
    if (memory.size <= limit) return;
    memory.delete(entry);
  }
}
