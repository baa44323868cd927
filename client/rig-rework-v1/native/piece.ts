import { type Box, bounds, type Layer } from '../../pixels/layer.ts';

/** A finished picture, cropped to its visible part. Whole frames would take fifty times as much memory. */
export interface Piece {
  readonly box: Box;
  readonly pixels: Uint32Array;
}

export function pieceOf(layer: Layer): Piece {
  const box = bounds(layer) ?? [0, 0, 0, 0];
  const [left, top, width, height] = box;
  const pixels = new Uint32Array(width * height);
  for (let y = 0; y < height; y++) {
    const from = (top + y) * layer.width + left;
    pixels.set(layer.pixels.subarray(from, from + width), y * width);
  }
  return { box, pixels };
}

/** The same type with `Piece` instead of `Layer`. */
export type Finished<T> = T extends Layer
  ? Piece
  : T extends (...input: never[]) => unknown
    ? T
    : T extends object
      ? { [Key in keyof T]: Finished<T[Key]> }
      : T;

const isLayer = (value: object): value is Layer => 'pixels' in value && 'width' in value;

/** Crops all pictures of a record. A picture that is used twice is cropped once. */
export function finished<T>(value: T, known = new Map<object, unknown>()): Finished<T> {
  if (typeof value !== 'object' || value === null) return value as Finished<T>;
  let done = known.get(value);
  if (!done) {
    done = isLayer(value)
      ? pieceOf(value)
      : Array.isArray(value)
        ? value.map((part) => finished(part, known))
        : Object.fromEntries(Object.entries(value).map(([name, part]) => [name, finished(part, known)]));
    known.set(value, done);
  }
  return done as Finished<T>;
}

/** The colour of a piece at a point of the frame. */
export const pieceAt = ({ box: [left, top, width, height], pixels }: Piece, x: number, y: number): number =>
  x < left || y < top || x >= left + width || y >= top + height ? 0 : pixels[(y - top) * width + x - left]!;

/** The second piece over the first. */
export function joinedPieces(under: Piece, over: Piece): Piece {
  const boxes = [under, over].map(({ box }) => box).filter(([, , width]) => width);
  if (!boxes.length) return under;
  const [left, top] = [Math.min(...boxes.map(([x]) => x)), Math.min(...boxes.map(([, y]) => y))];
  const width = Math.max(...boxes.map(([x, , w]) => x + w)) - left;
  const height = Math.max(...boxes.map(([, y, , h]) => y + h)) - top;
  const pixels = new Uint32Array(width * height);
  for (let i = 0; i < pixels.length; i++) {
    const x = left + (i % width);
    const y = top + Math.floor(i / width);
    pixels[i] = pieceAt(over, x, y) || pieceAt(under, x, y);
  }
  return { box: [left, top, width, height], pixels };
}

/** The rows of a piece from `from` up to `end`, without copying them. */
export function rowsOfPiece({ box: [left, top, width, height], pixels }: Piece, from: number, end: number): Piece {
  const first = Math.min(height, Math.max(0, from - top));
  const last = Math.max(first, Math.min(height, end - top));
  return { box: [left, top + first, width, last - first], pixels: pixels.subarray(first * width, last * width) };
}
