import type { Bounds } from '../../../shared/world/collision.ts';
import type { Stage } from '../surface.ts';

/** Where a house is drawn, in screen pixels. */
interface DrawnHouse {
  x: number;
  foot: number;
  width: number;
  height: number;
  /** How tall the picture is from its left to its right, as shares of its height. */
  skyline?: readonly number[];
}

/**
 * Whether a house covers the player where they are drawn. Who stands beyond a front edge is painted over it, and as
 * pictures are not equally tall everywhere, who stands beside the house is not behind it.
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
