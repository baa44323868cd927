/*
 * Provides the pixel operations on which the other drawing code builds. Pixels lie row by row from
 * the top left, four bytes each. `put` is the one place that clips and blends, and `fill`, `blit`,
 * `crop` and `outline` draw through it; `mirror` and `enlarge` copy bytes directly, as they fill a
 * new picture of matching size. `put`, `fill`, `blit` and `outline` change the picture they are
 * given, while the others leave it alone.
 */
import { INK, blue, green, red } from './color.ts';

/** A picture as plain RGBA bytes, so that all drawing runs in Node and in a test alike. */
export interface Raster {
  readonly width: number;
  readonly height: number;
  readonly data: Uint8ClampedArray;
}

/**
 * `right` and `bottom` lie one past the last pixel, so width is right - left.
 */
export interface Box {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

/**
 * Sizes are rounded up and are at least 1, so that even an empty sheet is a valid picture.
 */
export const raster = (width: number, height: number): Raster => ({
  width: Math.max(1, Math.ceil(width)),
  height: Math.max(1, Math.ceil(height)),
  data: new Uint8ClampedArray(Math.max(1, Math.ceil(width)) * Math.max(1, Math.ceil(height)) * 4),
});

/**
 * Coordinates must be whole numbers, as they become an index into the bytes. Points outside are
 * ignored.
 */
export function put(to: Raster, x: number, y: number, color: number, alpha = 255): void {
  if (x < 0 || y < 0 || x >= to.width || y >= to.height) return;
  const i = (y * to.width + x) * 4;
  const { data } = to;
  // An empty pixel takes the colour unmixed; blending would darken it with the black stored there.
  if (alpha >= 255 || data[i + 3] === 0) {
    data[i] = red(color);
    data[i + 1] = green(color);
    data[i + 2] = blue(color);
    data[i + 3] = alpha;
    return;
  }
  // Moves each channel by the share of alpha: from 0 towards 200 with alpha 128 gives 100.
  const share = alpha / 255;
  data[i] = data[i]! + (red(color) - data[i]!) * share;
  data[i + 1] = data[i + 1]! + (green(color) - data[i + 1]!) * share;
  data[i + 2] = data[i + 2]! + (blue(color) - data[i + 2]!) * share;
  // The larger alpha stays, so drawing something faint on an opaque pixel keeps it opaque.
  data[i + 3] = Math.max(alpha, data[i + 3]!);
}

/**
 * Outside counts as transparent, so callers can ask for neighbours beyond the edge.
 */
export const alphaAt = (from: Raster, x: number, y: number): number =>
  x < 0 || y < 0 || x >= from.width || y >= from.height ? 0 : from.data[(y * from.width + x) * 4 + 3]!;

/**
 * Unlike `alphaAt` this doesn't check the range, so the point must lie inside.
 */
export function colorAt(from: Raster, x: number, y: number): number {
  const i = (y * from.width + x) * 4;
  return (from.data[i]! << 16) | (from.data[i + 1]! << 8) | from.data[i + 2]!;
}

export function fill(to: Raster, x: number, y: number, w: number, h: number, color: number, alpha = 255): void {
  for (let row = y; row < y + h; row++) for (let col = x; col < x + w; col++) put(to, col, row, color, alpha);
}

export function blit(to: Raster, from: Raster, x: number, y: number): void {
  for (let row = 0; row < from.height; row++)
    for (let col = 0; col < from.width; col++) {
      const alpha = alphaAt(from, col, row);
      // Transparent pixels are skipped and leave what is already there.
      if (alpha) put(to, x + col, y + row, colorAt(from, col, row), alpha);
    }
}

export function crop(from: Raster, box: Box): Raster {
  const to = raster(box.right - box.left, box.bottom - box.top);
  // The negative offset brings the corner of the box to 0, 0; `put` drops the rest.
  blit(to, from, -box.left, -box.top);
  return to;
}

export function mirror(from: Raster): Raster {
  const to = raster(from.width, from.height);
  for (let row = 0; row < from.height; row++)
    for (let col = 0; col < from.width; col++) {
      const i = (row * from.width + col) * 4;
      // In a picture 4 wide, column 1 goes to column 4 - 1 - 1 = 2.
      to.data.set(from.data.subarray(i, i + 4), (row * from.width + from.width - 1 - col) * 4);
    }
  return to;
}

/** Enlarges a picture by a whole number, without smoothing. */
export function enlarge(from: Raster, times: number): Raster {
  const to = raster(from.width * times, from.height * times);
  for (let row = 0; row < to.height; row++)
    for (let col = 0; col < to.width; col++) {
      // Enlarged 3 times, columns 0 to 2 all read column 0.
      const i = (Math.floor(row / times) * from.width + Math.floor(col / times)) * 4;
      to.data.set(from.data.subarray(i, i + 4), (row * to.width + col) * 4);
    }
  return to;
}

/** The smallest box that holds every visible pixel; an empty picture gives one pixel. */
export function bounds(from: Raster): Box {
  // Starts inside out, so the first visible pixel sets all four sides. `right` is then at least 1,
  // and 0 at the end means that nothing was found.
  const box = { left: from.width, top: from.height, right: 0, bottom: 0 };
  for (let row = 0; row < from.height; row++)
    for (let col = 0; col < from.width; col++)
      if (alphaAt(from, col, row)) {
        box.left = Math.min(box.left, col);
        box.top = Math.min(box.top, row);
        box.right = Math.max(box.right, col + 1);
        box.bottom = Math.max(box.bottom, row + 1);
      }
  return box.right ? box : { left: 0, top: 0, right: 1, bottom: 1 };
}

/** The smallest box that holds the visible pixels of all pictures; undefined if all are empty. */
export function commonBounds(pictures: readonly Raster[]): Box | undefined {
  // `bounds` gives an empty picture a box of one pixel at the corner, which would otherwise pull
  // the common box to 0, 0.
  const boxes = pictures.map(bounds).filter(({ right, bottom }) => right > 1 && bottom > 1);
  if (!boxes.length) return undefined;
  return {
    left: Math.min(...boxes.map(({ left }) => left)),
    top: Math.min(...boxes.map(({ top }) => top)),
    right: Math.max(...boxes.map(({ right }) => right)),
    bottom: Math.max(...boxes.map(({ bottom }) => bottom)),
  };
}

/** Draws a line one pixel wide around the silhouette. */
export function outline(picture: Raster, color = INK): Raster {
  // The edge is collected before anything is drawn. Drawn at once, its pixels would count as
  // silhouette and the line would spread.
  const edge: number[] = [];
  for (let row = 0; row < picture.height; row++)
    for (let col = 0; col < picture.width; col++)
      if (
        !alphaAt(picture, col, row) &&
        (alphaAt(picture, col - 1, row) ||
          alphaAt(picture, col + 1, row) ||
          alphaAt(picture, col, row - 1) ||
          alphaAt(picture, col, row + 1))
      )
        edge.push(col, row);
  // The list holds column and row in turn, hence steps of 2. The line needs free pixels within the
  // picture, so a silhouette that touches the border gets none there.
  for (let i = 0; i < edge.length; i += 2) put(picture, edge[i]!, edge[i + 1]!, color);
  return picture;
}
