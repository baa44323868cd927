import type { FrameRecord } from '../renderer/art-formats.ts';
import { makeDrawing } from '../renderer/images/canvas.ts';
import type { CharacterView, Picture } from '../renderer/surface.ts';
import { drawWhole } from './draw-frame.ts';

/** A sheet with the frames of a gesture, all of the same size. */

export interface GestureRecord extends FrameRecord {
  columns: number;
  rows: number;
  frameSize: [width: number, height: number];
}

/** Height of a standing figure in such a cell, in pixels. */
const HEIGHT = 171;

export class GestureCells {
  private readonly record: GestureRecord;
  private readonly image: Picture;
  private readonly cells = new Map<number, HTMLCanvasElement>();

  constructor(record: GestureRecord, image: Picture) {
    this.record = record;
    this.image = image;
  }

  at(column: number, row: number): HTMLCanvasElement {
    const { columns, frameSize } = this.record;
    const [width, height] = frameSize;
    let cell = this.cells.get(row * columns + column);
    if (!cell) {
      const { canvas, ctx } = makeDrawing(width, height);
      ctx.drawImage(this.image, -column * width, -row * height);
      this.cells.set(row * columns + column, (cell = canvas));
    }
    return cell;
  }
}

export const drawGesture = (
  ctx: CanvasRenderingContext2D,
  cell: Picture,
  pivot: readonly [number, number],
  x: number,
  y: number,
  height: number,
): void => drawWhole(ctx, cell, pivot, x, y, height / HEIGHT);

/** The frame of a gesture that plays once during an action; -1 before and after it. */
export function gestureFrame(
  action: CharacterView['action'],
  type: 'heal' | 'eat',
  now: number,
  frames: number,
): number {
  if (action?.type !== type || now < action.at || now >= (action.until ?? 0)) return -1;
  return Math.min(frames - 1, Math.floor(((now - action.at) / Math.max(1, action.until! - action.at)) * frames));
}
