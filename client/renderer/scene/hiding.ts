import type { Bounds } from '../../../shared/world/collision.ts';
import type { Stage } from '../surface.ts';

/** A building's position in screen pixels. */
interface DrawnHouse {
  x: number;
  foot: number;
  width: number;
  height: number;
  /** Visible heights from left to right, as fractions of the picture's height. */
  skyline?: readonly number[];
}

/**
 * Whether a building covers the player where both are drawn. People beyond one of its front edges are drawn above it.
 * The picture's skyline excludes those who are only beside it.
 */
export function hidesPlayer(
  stage: Pick<Stage, 'state' | 'project' | 'entityPosition'>,
  { right, bottom }: Bounds,
  { x, foot, width, height, skyline = [1] }: DrawnHouse,
): boolean {
  if (!stage.state) return false;
  const player = stage.entityPosition(stage.state.self);
  if (player.x >= right || player.y >= bottom) return false;
  const self = stage.project(player.x, player.y);
  const aside = (self.x - x) / width;
  const top = skyline[Math.floor((aside + 0.5) * skyline.length)] ?? 0;
  return Math.abs(aside) < 0.48 && self.y > foot - top * height && self.y < foot;
}
