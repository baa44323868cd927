import type { Vec2 } from '../../pixels/curve.ts';
import type { Affine } from '../../pixels/layer.ts';
import { type Piece, pieceOf } from './piece.ts';

/**
 * Composes posed pieces into a picture with half the resolution of the frame in which bodies are built and poses are
 * calculated. Pieces have no outline. Lines around the figure, and where one part covers another, are added last, so
 * that they are complete however a limb is rotated.
 */

export interface Drawn {
  width: number;
  height: number;
  /** The point on the ground between the feet, from the picture's corner. */
  footX: number;
  footY: number;
  /** In the format of a canvas, with alpha in the highest byte. */
  pixels: Uint32Array;
}

/** Parts of a figure. There is no line within a part; where two parts meet, the one behind gets a line. */
export const PART = {
  farLeg: 1,
  nearLeg: 2,
  body: 3,
  farArm: 4,
  nearArm: 5,
  held: 6,
  bag: 7,
  worn: 8,
  shield: 9,
  /** The top of an arm, which merges with the trunk. */
  shoulder: 10,
} as const;
export type PartId = (typeof PART)[keyof typeof PART];

const WIDTH = 176;
const HEIGHT = 168;
const FOOT: Vec2 = [88, 136];
/** Size of a drawn pixel in pixels of the frame. */
export const GRID = 2;
const LEFT = 96 - FOOT[0] * GRID;
const TOP = 184 - FOOT[1] * GRID;

const OPAQUE = 0xff000000;
const LINE = (OPAQUE | 0x120b09) >>> 0;
const LINE_SHADE = 150;
/** Far limbs are mostly hidden, so a line as dark as elsewhere would look like a stripe on them. */
const FAR_SHADE = 70;

/** Mixes a colour with that of the line; `share` is out of 256. */
function dim(color: number, share: number): number {
  const keep = 256 - share;
  const r = ((color & 255) * keep + 0x09 * share) >> 8;
  const g = (((color >> 8) & 255) * keep + 0x0b * share) >> 8;
  const b = (((color >> 16) & 255) * keep + 0x12 * share) >> 8;
  return (OPAQUE | (b << 16) | (g << 8) | r) >>> 0;
}

/** Whether there is no line between two parts: where the trunk meets legs and shoulders, and below belts. */
const seamless = (behind: number, front: number): boolean =>
  behind === front ||
  (front === PART.body && (behind === PART.nearLeg || behind === PART.farLeg || behind === PART.shoulder)) ||
  (front === PART.shoulder && behind === PART.body) ||
  (front === PART.worn && behind === PART.body);

const covers = (other: number, own: number): boolean => other >> 4 > own >> 4 && !seamless(own & 15, other & 15);

/** A bit mask of parts that hide a piece although they were drawn before it. */
export const hiddenBy = (...parts: readonly PartId[]): number => parts.reduce((bits, part) => bits | (1 << part), 0);

export interface Brush {
  part: PartId;
  /** The parts that hide it, from `hiddenBy`. */
  behind?: number;
}

export class Easel {
  private readonly pixels = new Uint32Array(WIDTH * HEIGHT);
  /** The part in the lower four bits, and the drawing order above them. */
  private readonly parts = new Uint32Array(WIDTH * HEIGHT);
  /** Bits of all parts drawn at a pixel, including covered ones. */
  private readonly laid = new Uint16Array(WIDTH * HEIGHT);
  /** Reused for each picture, as allocating memory for a dozen poses per frame takes longer than drawing them. */
  private readonly drawn = new Uint32Array(WIDTH * HEIGHT);
  private order = 0;
  private left = WIDTH;
  private top = HEIGHT;
  private right = -1;
  private bottom = -1;

  /** Draws a piece; `map` transforms its resting position into the pose. */
  draw(piece: Piece | undefined, map: Affine, brush: Brush): void {
    if (!piece) return;
    this.order += 16;
    this.box(piece, map, 0, piece.box[3], brush);
  }

  /** Draws a single row of a piece, `height` pixels tall with its top edge at `above`, both before `map` is applied. */
  row(piece: Piece, y: number, map: Affine, above: number, height: number, brush: Brush): void {
    const row = y - piece.box[1];
    if (row >= 0 && row < piece.box[3]) this.box(piece, map, row, 1, brush, above, height);
  }

  /** Whatever is drawn from here on covers earlier pieces. */
  nextPiece(): void {
    this.order += 16;
  }

  private box(
    { box: [left, top, width], pixels }: Piece,
    [a, b, c, d, e, f]: Affine,
    firstRow: number,
    rows: number,
    { part, behind = 0 }: Brush,
    above = top + firstRow,
    height = rows,
  ): void {
    const size = a * d - b * c;
    if (Math.abs(size) < 0.02) return;
    const [x0, x1, y0, y1] = [left, left + width, above, above + height];
    const [ax0, ax1, cy0, cy1] = [a * x0, a * x1, c * y0, c * y1];
    const [bx0, bx1, dy0, dy1] = [b * x0, b * x1, d * y0, d * y1];
    const onGrid = (at: number, corner: number): number => (at - corner) / GRID - 0.5;
    const west = Math.max(1, Math.ceil(onGrid(Math.min(ax0, ax1) + Math.min(cy0, cy1) + e, LEFT)));
    const east = Math.min(WIDTH - 2, Math.floor(onGrid(Math.max(ax0, ax1) + Math.max(cy0, cy1) + e, LEFT)));
    const north = Math.max(1, Math.ceil(onGrid(Math.min(bx0, bx1) + Math.min(dy0, dy1) + f, TOP)));
    const south = Math.min(HEIGHT - 2, Math.floor(onGrid(Math.max(bx0, bx1) + Math.max(dy0, dy1) + f, TOP)));
    for (let row = north; row <= south; row++)
      for (let col = west; col <= east; col++) {
        const px = (col + 0.5) * GRID + LEFT - e;
        const py = (row + 0.5) * GRID + TOP - f;
        const u = Math.floor((d * px - c * py) / size) - left;
        const v = Math.floor((((a * py - b * px) / size - above) * rows) / height);
        if (u < 0 || v < 0 || u >= width || v >= rows) continue;
        const color = pixels[(firstRow + v) * width + u]!;
        if (color >>> 24 < 128) continue;
        const i = row * WIDTH + col;
        if (this.laid[i]! & behind) continue;
        this.pixels[i] = (color | OPAQUE) >>> 0;
        this.parts[i] = this.order | part;
        this.laid[i]! |= 1 << part;
        if (col < this.left) this.left = col;
        if (col > this.right) this.right = col;
        if (row < this.top) this.top = row;
        if (row > this.bottom) this.bottom = row;
      }
  }

  /** The visible pixels of one part, in pixels of the drawn picture from the ground point. */
  seen(part: PartId): Piece {
    const { pixels, parts, drawn } = this;
    for (let i = 0; i < drawn.length; i++) drawn[i] = (parts[i]! & 15) === part ? pixels[i]! : 0;
    const { box, pixels: shown } = pieceOf({ width: WIDTH, height: HEIGHT, pixels: drawn });
    return { box: [box[0] - FOOT[0], box[1] - FOOT[1], box[2], box[3]], pixels: shown };
  }

  /** Adds the lines, returns the picture and clears the easel. The pixels are valid until the easel is used again. */
  finish(): Drawn {
    const { pixels, parts } = this;
    const [left, top] = [this.left - 1, this.top - 1];
    const width = Math.max(1, this.right - left + 2);
    const height = Math.max(1, this.bottom - top + 2);
    const drawn = this.drawn.subarray(0, width * height).fill(0);
    for (let y = 0; y < height && this.right >= 0; y++)
      for (let x = 0; x < width; x++) {
        const i = (top + y) * WIDTH + left + x;
        const own = parts[i]!;
        const west = parts[i - 1]!;
        const east = parts[i + 1]!;
        const north = parts[i - WIDTH]!;
        const south = parts[i + WIDTH]!;
        if (!own) {
          if (west || east || north || south) drawn[y * width + x] = LINE;
        } else {
          const covered = covers(west, own) || covers(east, own) || covers(north, own) || covers(south, own);
          const far = (own & 15) === PART.farLeg || (own & 15) === PART.farArm;
          drawn[y * width + x] = covered ? dim(pixels[i]!, far ? FAR_SHADE : LINE_SHADE) : pixels[i]!;
        }
      }
    pixels.fill(0);
    parts.fill(0);
    this.laid.fill(0);
    this.order = 0;
    this.left = WIDTH;
    this.top = HEIGHT;
    this.right = this.bottom = -1;
    return { width, height, footX: FOOT[0] - left, footY: FOOT[1] - top, pixels: drawn };
  }
}
