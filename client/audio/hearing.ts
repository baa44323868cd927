import type { Point } from '../../shared/types/world.ts';

/** Distance in tiles up to which sounds are heard. */
export const EARSHOT = 13;

/** Volume and stereo position of a point for the listener; positive is right. */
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

/** Removes the oldest entries above the limit. */
export function forgetOldest(memory: Set<unknown>, limit: number): void {
  for (const entry of memory) {
    if (memory.size <= limit) return;
    memory.delete(entry);
  }
}
