/*
 * Places the school's picture on the screen and decides how opaque it is. The opacity needs the
 * box computed before it, because the player counts as hidden only where body and box overlap.
 */
import type { MapBuilding, Point } from '../../../shared/types/world.ts';
import { buildingBounds } from '../../../shared/world/world.ts';
import type { Box } from '../../renderer/art-formats.ts';
import { characterHeight } from '../../renderer/character-size.ts';
import type { Picture, Stage } from '../../renderer/surface.ts';

/** Position of the school's picture in screen pixels. */
export interface DrawBox {
  crop: Box;
  width: number;
  height: number;
  x: number;
  y: number;
  foot: number;
}

export function sakuraBuildingDrawBox(
  { w, h }: Pick<MapBuilding, 'w' | 'h'>,
  { crop }: { crop?: Box },
  image: Picture,
  middle: Point,
  zoom = 1,
): DrawBox {
  const part = crop ?? [0, 0, image.width, image.height];
  // A footprint of w by h tiles spans (w + h) * 36 pixels: 432 for a sum of 12.
  const width = (w + h) * 36 * zoom;
  const height = (width * part[3]) / part[2];
  const foot = middle.y + (w + h) * 8 * zoom;
  return { crop: part, width, height, x: middle.x - width / 2, y: foot - height, foot };
}

const BEHIND = 0.25;
const HALF_BODY = 14;

type View = Pick<Stage, 'state' | 'world' | 'zoom' | 'project' | 'framePositions' | 'positions'>;

/** The school becomes transparent while it hides the player. */
export function sakuraBuildingOpacity(stage: View, building: MapBuilding, box: DrawBox): number {
  const { state, world, zoom, framePositions, positions } = stage;
  const self = state?.self;
  if (!self || self.mapId !== world.id) return 1;
  // The position in this frame comes first, then the last known one, then the one from the
  // snapshot.
  const at = framePositions?.get(self.id) ?? positions.get(self.id) ?? self;
  const { right, bottom } = buildingBounds(building);
  // Past the right or lower edge the player stands in front of the school, even if the picture
  // overlaps them.
  if (at.x >= right || at.y >= bottom) return 1;
  const p = stage.project(at.x, at.y);
  const half = HALF_BODY * zoom;
  const top = p.y - characterHeight(self, world) * zoom;
  const hidden = p.x + half > box.x && p.x - half < box.x + box.width && p.y > box.y && top < box.foot;
  return hidden ? BEHIND : 1;
}
