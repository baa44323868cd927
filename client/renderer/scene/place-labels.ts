import type { Point, Rect } from '../../../shared/types/world.ts';
import type { Stage } from '../surface.ts';

const READABLE = 3;

/** Stores a label for the end of the frame if the player is near its place. */
export function queuePlaceLabel(
  { state, positions, placeLabels }: Pick<Stage, 'state' | 'positions' | 'placeLabels'>,
  { x, y, w = 0, h = 0 }: Point & Partial<Rect>,
  draw: () => void,
): void {
  const at = state && (positions.get(state.self.id) ?? state.self);
  if (!at) return;
  const dx = Math.max(x - at.x, 0, at.x - x - w);
  const dy = Math.max(y - at.y, 0, at.y - y - h);
  if (Math.hypot(dx, dy) <= READABLE) placeLabels.push(draw);
}
