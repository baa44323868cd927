import type { MapRecord, Point } from '../../../shared/types/world.ts';
import type { Camera, DrawRecord } from '../surface.ts';

/** The extent of a sprite around its foot point, in world pixels. */
export interface Margins {
  left?: number;
  right?: number;
  above?: number;
  below?: number;
}

const PADDING = 96;
const screen: Point = { x: 0, y: 0 };

/** Whether a sprite at that point may be visible. */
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

/** The visible records in town, which has so many buildings that sorting all of them would be slow. */
export const visibleTownDraws = (
  { world }: { world: Pick<MapRecord, 'id'> },
  records: readonly DrawRecord[],
): readonly DrawRecord[] =>
  world.id === 'shelter' ? records.filter((record) => !record.visible || record.visible()) : records;
