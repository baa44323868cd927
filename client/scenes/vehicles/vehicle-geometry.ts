import type { Picture } from '../../renderer/surface.ts';

/** A vehicle's frame, cut to its visible pixels, with its anchor point. */
export interface VehicleFrame {
  pivot: readonly [x: number, y: number];
  bounds: readonly [left: number, top: number, right: number, bottom: number];
}

export interface VehicleLayout {
  scale: number;
  left: number;
  top: number;
}

const SCALE = 0.62;

/** The position of a frame whose anchor is at the point. */
export function vehicleFrameLayout(
  { pivot, bounds }: VehicleFrame,
  x: number,
  y: number,
  zoom: number,
  wobble = 0,
): VehicleLayout {
  const scale = SCALE * zoom;
  return { scale, left: x - (pivot[0] - bounds[0]) * scale, top: y + wobble - (pivot[1] - bounds[1]) * scale };
}

export function drawVehicleFrame(
  ctx: CanvasRenderingContext2D,
  image: Picture,
  { bounds: [left, top, right, bottom] }: Pick<VehicleFrame, 'bounds'>,
  x: number,
  y: number,
  scale: number,
): void {
  const [width, height] = [right - left, bottom - top];
  ctx.drawImage(image, left, top, width, height, x, y, width * scale, height * scale);
}
