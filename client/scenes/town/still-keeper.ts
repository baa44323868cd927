import type { WorldObject } from '../../../shared/types/world.ts';
import type { Picture, Stage } from '../../renderer/surface.ts';

/** A keeper who is drawn as a single picture with their surroundings. */
export interface StillKeeper {
  /** World pixels per pixel of the picture, and the pixel at the keeper's position. */
  scale: number;
  foot: readonly [x: number, y: number];
  /** The clickable area: upwards from the feet and to each side, in world pixels. */
  reach: readonly [up: number, aside: number];
  label: string;
  colour: string;
}

export function drawStillKeeper(
  stage: Stage,
  object: WorldObject,
  image: Picture,
  { scale, foot, reach, label, colour }: StillKeeper,
): void {
  const { ctx, zoom, hitAreas } = stage;
  const { x, y } = stage.project(object.x, object.y);
  const size = scale * zoom;
  ctx.drawImage(image, x - foot[0] * size, y - foot[1] * size, image.width * size, image.height * size);
  const [up, aside] = reach;
  const area = { x, top: y - up * zoom, bottom: y + 4 * zoom, halfWidth: aside * zoom };
  hitAreas.push({ type: 'object', id: object.id, shape: 'body', ...area });
  stage.queuePlaceLabel(object, () => stage.text(label, x, y + 21 * zoom, colour, 12));
}
