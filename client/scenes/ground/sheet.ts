import type { FrameRecord } from '../../renderer/art-formats.ts';
import type { Picture } from '../../renderer/surface.ts';

/** A mark's place on its sheet, its anchor pixel, and how many tiles it covers (none if it is flat). */
export type MarkFrame = readonly [
  left: number,
  top: number,
  width: number,
  height: number,
  pivotX: number,
  pivotY: number,
  across: number,
  down: number,
];

/** The marks of one or more districts on one picture. */
export interface GroundSheet {
  sheet: FrameRecord;
  marks: Readonly<Record<string, MarkFrame>>;
}

export const isFlat = ([, , , , , , across]: MarkFrame): boolean => across === 0;

/** Where a mark lies whose anchor is at (x, y), in isometric pixels. */
export const placeOf = (
  [, , width, height, pivotX, pivotY]: MarkFrame,
  x: number,
  y: number,
): [x: number, y: number, width: number, height: number] => [
  Math.round(x) - pivotX,
  Math.round(y) - pivotY,
  width,
  height,
];

/** Draws a mark with its anchor at (x, y), in isometric pixels. */
export function drawMark(ctx: CanvasRenderingContext2D, image: Picture, frame: MarkFrame, x: number, y: number): void {
  const [left, top, width, height] = frame;
  ctx.drawImage(image, left, top, width, height, ...placeOf(frame, x, y));
}
