import type { MapRecord, Point } from '../../../shared/types/world.ts';
import type { Camera, DrawRecord } from '../surface.ts';

/** How far a sprite reaches from its foot point, in world pixels. */
export interface Margins {
  left?: number;
  right?: number;
  above?: number;
  below?: number;
}

const PADDING = 96;
const screen: Point = { x: 0, y: 0 };

/** Whether anything of a sprite at that point may reach the screen. */
export function scenePointVisible(
  camera: Camera,
  { x, y }: Point,
  { left = 256, right = 256, above = 512, below = 192 }: Margins = {},
): boolean {
  const { zoom, width, height } = camera;
  const at = camera.project(x, y, screen);
  return (
    at.x + right * zoom + PADDING >= 0 &&
    at.x - left * zoom - PADDING <= width &&
    at.y + below * zoom + PADDING >= 0 &&
    at.y - above * zoom - PADDING <= height
  );
}

/** In the town, with its many houses, what cannot be seen is not even sorted. */
export const visibleTownDraws = (
  { world }: { world: Pick<MapRecord, 'id'> },
  records: readonly DrawRecord[],
): readonly DrawRecord[] =>
  world.id === 'shelter' ? records.filter((record) => !record.visible || record.visible()) : records;
