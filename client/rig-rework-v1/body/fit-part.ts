import { blank, type Box, bounds, largestGroup, type Layer, stretch, turnAbout } from '../../pixels/layer.ts';

/** One part out of an atlas, and the box that it fills. */
export interface Part {
  image: Layer;
  box: Box;
}

/** Parts may reach slightly into the neighbouring cells of an atlas. */
const MARGIN = 6;
const EMPTY: Box = [0, 0, 0, 0];

/** Cuts a cell out of an atlas with two rows. Only its largest group of pixels is kept, without stray ones. */
export function isolate(image: Layer, column: number, row: number, columns = 8): Part {
  const left = Math.round((image.width * column) / columns) + MARGIN;
  const right = Math.round((image.width * (column + 1)) / columns) - MARGIN;
  const top = Math.round((image.height * row) / 2) + MARGIN;
  const [width, height] = [right - left, Math.round(image.height / 2) - 2 * MARGIN];
  const cell = stretch(blank(width, height), image, [left, top, width, height], [0, 0, width, height]);
  const alone = largestGroup(cell, undefined, 99);
  return { image: alone, box: bounds(alone) ?? EMPTY };
}

export interface Fit {
  /** To the right, in pixels. */
  shift?: number;
  /** Mirrored within its own box. */
  flip?: boolean;
  /** Mirrors the whole frame, as figures that look west are drawn like those that look east. */
  west?: boolean;
}

/** Stretches a part into a box of the frame. */
export function fitPart({ image, box }: Part, [x, y, w, h]: Box, { shift = 0, flip, west }: Fit = {}): Layer {
  const fitted = stretch(blank(), image, box, [x + shift, y, w, h], { flip });
  return west ? turnAbout(fitted) : fitted;
}
