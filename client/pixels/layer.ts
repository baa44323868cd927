import { FRAME, newPixels } from './frames.ts';

/**
 * Pictures of a figure's parts, as plain pixels in a shared frame. Each part is at its place in the whole figure, so no
 * offsets are needed to combine them.
 */

/** Pixels as in a canvas: red in the lowest byte, alpha in the highest. 0 is empty. */
export interface Layer {
  readonly width: number;
  readonly height: number;
  readonly pixels: Uint32Array;
  /** For feet: the ankle's column. */
  rigAnkleX?: number;
  /** For bodies: the head with its hair, without headwear. */
  rigHeadLayer?: Layer;
  /** For heads: the neck's column. */
  rigNeckX?: number;
}

export type Box = readonly [x: number, y: number, width: number, height: number];

/** An affine transformation: x' = a·x + c·y + e, y' = b·x + d·y + f. */
export type Affine = readonly [a: number, b: number, c: number, d: number, e: number, f: number];

/** Feet stand at (96, 184). */
export { FRAME };

export const blank = (width = FRAME, height = FRAME): Layer => ({
  width,
  height,
  pixels: newPixels(width * height),
});

export const copyOf = (layer: Layer): Layer => ({
  ...layer,
  pixels: newPixels(layer.pixels.length, layer.pixels),
});

export const redOf = (color: number): number => color & 255;
export const greenOf = (color: number): number => (color >> 8) & 255;
export const blueOf = (color: number): number => (color >> 16) & 255;
export const alphaOf = (color: number): number => color >>> 24;
export const colorOf = (red: number, green: number, blue: number, alpha = 255): number =>
  ((alpha << 24) | (blue << 16) | (green << 8) | red) >>> 0;

export const withAlpha = (color: number, alpha: number): number => ((color & 0xffffff) | (alpha << 24)) >>> 0;

/** Whether a colour is skin, in light or shadow. */
export function isSkin(color: number): boolean {
  const red = redOf(color);
  const green = greenOf(color);
  const blue = blueOf(color);
  return alphaOf(color) > 0 && red > 85 && red > 1.15 * green && green > 1.05 * blue;
}

/**
 * How drawing combines with the existing picture: `over` covers it, `erase` removes it, `within` draws only on it, and
 * `keep` keeps only what is covered by the drawing.
 */
export type Mode = 'over' | 'erase' | 'within' | 'keep';

function blend(under: number, color: number, mode: Mode): number {
  const alpha = alphaOf(color);
  const there = alphaOf(under);
  if (mode === 'erase') return alpha === 255 ? 0 : withAlpha(under, Math.round((there * (255 - alpha)) / 255));
  if (mode === 'keep') return alpha === 0 ? 0 : withAlpha(under, Math.round((there * alpha) / 255));
  if (alpha === 0 || (mode === 'within' && there === 0)) return under;
  if (alpha === 255) return mode === 'within' ? withAlpha(color, there) : color;
  const share = mode === 'within' ? 255 : alpha + (there * (255 - alpha)) / 255;
  const part = mode === 'within' ? alpha / 255 : alpha / share;
  const mixed = (a: number, b: number): number => Math.round(a + (b - a) * part);
  return colorOf(
    mixed(redOf(under), redOf(color)),
    mixed(greenOf(under), greenOf(color)),
    mixed(blueOf(under), blueOf(color)),
    mode === 'within' ? there : Math.round(share),
  );
}

/** The next non-empty pixel from `i` on, or `end`. Checks eight at once, as frames are mostly empty. */
function nextSeen(pixels: Uint32Array, i: number, end: number): number {
  while (
    i + 8 <= end &&
    !(
      pixels[i]! |
      pixels[i + 1]! |
      pixels[i + 2]! |
      pixels[i + 3]! |
      pixels[i + 4]! |
      pixels[i + 5]! |
      pixels[i + 6]! |
      pixels[i + 7]!
    )
  )
    i += 8;
  while (i < end && !pixels[i]) i++;
  return i;
}

/** Draws a picture unchanged, moved by whole pixels. */
export function lay(to: Layer, from: Layer, dx = 0, dy = 0, mode: Mode = 'over'): Layer {
  if (mode !== 'over')
    return stretch(to, from, [0, 0, from.width, from.height], [dx, dy, from.width, from.height], { mode });
  /** This is the most frequent operation, so the loop uses plain arrays. */
  const [target, source, width, span] = [to.pixels, from.pixels, to.width, from.width];
  const [left, right] = [Math.max(0, dx), Math.min(width, span + dx)];
  const end = Math.min(to.height, from.height + dy);
  for (let y = Math.max(0, dy); y < end; y++) {
    const row = (y - dy) * span - dx;
    const shift = y * width - row;
    for (let j = row + left; (j = nextSeen(source, j, row + right)) < row + right; j++) {
      const color = source[j]!;
      target[j + shift] = color >>> 24 === 255 ? color : blend(target[j + shift]!, color, mode);
    }
  }
  return to;
}

const clip = (from: number, length: number, most: number): [first: number, last: number] => [
  Math.max(0, Math.ceil(from - 0.5)),
  Math.min(most, Math.ceil(from + length - 0.5)) - 1,
];

/** Scales a part of a picture into a box, without smoothing; `flip` mirrors it. */
export function stretch(
  to: Layer,
  from: Layer,
  [sx, sy, sw, sh]: Box,
  [tx, ty, tw, th]: Box,
  { flip = false, mode = 'over' }: { flip?: boolean; mode?: Mode } = {},
): Layer {
  if (!(sw > 0 && sh > 0 && tw > 0 && th > 0)) return to;
  const [left, right] = [...clip(tx, tw, to.width)];
  const [top, bottom] = [...clip(ty, th, to.height)];
  for (let y = top!; y <= bottom!; y++) {
    const v = Math.floor(sy + ((y + 0.5 - ty) / th) * sh);
    if (v < 0 || v >= from.height) continue;
    for (let x = left!; x <= right!; x++) {
      const along = (x + 0.5 - tx) / tw;
      const u = Math.floor(sx + (flip ? 1 - along : along) * sw);
      if (u < 0 || u >= from.width) continue;
      const color = from.pixels[v * from.width + u]!;
      const i = y * to.width + x;
      if (mode === 'over' && alphaOf(color) === 255) to.pixels[i] = color;
      else if (color || mode === 'keep') to.pixels[i] = blend(to.pixels[i]!, color, mode);
    }
  }
  if (mode === 'keep') clearOutside(to, [left!, top!, right! - left! + 1, bottom! - top! + 1]);
  return to;
}

/** Draws a picture or a part of it through a transformation, without smoothing. */
export function drawThrough(
  to: Layer,
  from: Layer,
  [a, b, c, d, e, f]: Affine,
  [sx, sy, sw, sh]: Box = [0, 0, from.width, from.height],
  mode: Exclude<Mode, 'keep'> = 'over',
): Layer {
  const size = a * d - b * c;
  if (Math.abs(size) < 1e-6) return to;
  const xs = [sx, sx + sw].flatMap((x) => [sy, sy + sh].map((y) => a * x + c * y + e));
  const ys = [sx, sx + sw].flatMap((x) => [sy, sy + sh].map((y) => b * x + d * y + f));
  const [left, right] = clip(Math.min(...xs), Math.max(...xs) - Math.min(...xs), to.width);
  const [top, bottom] = clip(Math.min(...ys), Math.max(...ys) - Math.min(...ys), to.height);
  for (let y = top; y <= bottom; y++)
    for (let x = left; x <= right; x++) {
      const px = x + 0.5 - e;
      const py = y + 0.5 - f;
      const u = Math.floor((d * px - c * py) / size);
      const v = Math.floor((a * py - b * px) / size);
      if (u < sx || v < sy || u >= sx + sw || v >= sy + sh) continue;
      if (u < 0 || v < 0 || u >= from.width || v >= from.height) continue;
      const color = from.pixels[v * from.width + u]!;
      const i = y * to.width + x;
      if (color) to.pixels[i] = blend(to.pixels[i]!, color, mode);
    }
  return to;
}

/** Rounds a box to whole pixels and cuts it to the picture. */
function within({ width, height }: Layer, [x, y, w, h]: Box): [left: number, top: number, right: number, end: number] {
  return [Math.max(0, x), Math.max(0, y), Math.min(width, x + w), Math.min(height, y + h)];
}

export function clearBox(layer: Layer, box: Box = [0, 0, layer.width, layer.height]): Layer {
  const [left, top, right, end] = within(layer, box);
  for (let y = top; y < end; y++) layer.pixels.fill(0, y * layer.width + left, y * layer.width + Math.max(left, right));
  return layer;
}

function clearOutside(layer: Layer, [x, y, w, h]: Box): void {
  const { width, height } = layer;
  clearBox(layer, [0, 0, width, y]);
  clearBox(layer, [0, y + h, width, height]);
  clearBox(layer, [0, y, x, h]);
  clearBox(layer, [x + w, y, width, h]);
}

/** A copy of some rows of a picture. */
export const rowsOf = (from: Layer, top: number, end: number): Layer => {
  const rows = blank(from.width, from.height);
  const [first, last] = [Math.max(0, top) * from.width, Math.min(from.height, end) * from.width];
  rows.pixels.set(from.pixels.subarray(first, Math.max(first, last)), first);
  return rows;
};

/** The bounds of all pixels in a box above that alpha; nothing if it is empty. */
export function bounds(layer: Layer, box: Box = [0, 0, layer.width, layer.height], alpha = 0): Box | undefined {
  const { width, pixels } = layer;
  const [left, top, right, end] = within(layer, box);
  let [x0, y0, x1, y1] = [right, -1, -1, -1];
  for (let y = top; y < end; y++) {
    const row = y * width;
    let first = nextSeen(pixels, row + left, row + right) - row;
    while (first < right && pixels[row + first]! >>> 24 <= alpha) first++;
    if (first >= right) continue;
    let last = right - 1;
    while (pixels[row + last]! >>> 24 <= alpha) last--;
    x0 = Math.min(x0, first);
    x1 = Math.max(x1, last);
    if (y0 < 0) y0 = y;
    y1 = y;
  }
  return y0 < 0 ? undefined : [x0, y0, x1 - x0 + 1, y1 - y0 + 1];
}

/** The largest connected group of pixels in a box. */
export function largestGroup(layer: Layer, box: Box = [0, 0, layer.width, layer.height], alpha = 0): Layer {
  const { width, pixels } = layer;
  const [left, top, right, end] = within(layer, box);
  const seen = new Uint8Array(pixels.length);
  let largest: number[] = [];
  for (let y = top; y < end; y++)
    for (let x = left; x < right; x++) {
      const first = y * width + x;
      if (seen[first] || alphaOf(pixels[first]!) <= alpha) continue;
      const group = [first];
      seen[first] = 1;
      for (const i of group) {
        const cx = i % width;
        const cy = Math.floor(i / width);
        for (let ny = Math.max(top, cy - 1); ny <= Math.min(end - 1, cy + 1); ny++)
          for (let nx = Math.max(left, cx - 1); nx <= Math.min(right - 1, cx + 1); nx++) {
            const n = ny * width + nx;
            if (seen[n] || alphaOf(pixels[n]!) <= alpha) continue;
            seen[n] = 1;
            group.push(n);
          }
      }
      if (group.length > largest.length) largest = group;
    }
  const alone = blank(width, layer.height);
  for (const i of largest) alone.pixels[i] = pixels[i]!;
  return alone;
}

/** Replaces the colour of every pixel; 0 clears it. */
export function repaint(layer: Layer, paint: (color: number, x: number, y: number) => number): Layer {
  const { width, pixels } = layer;
  for (let i = 0; (i = nextSeen(pixels, i, pixels.length)) < pixels.length; i++)
    pixels[i] = paint(pixels[i]!, i % width, Math.floor(i / width));
  return layer;
}

/** Mirrors a picture in place. */
export function turnAbout(layer: Layer): Layer {
  const { width, pixels } = layer;
  for (let row = 0; row < pixels.length; row += width) pixels.subarray(row, row + width).reverse();
  return layer;
}

/** A copy mirrored at a vertical line. */
export const mirrored = (layer: Layer, about = layer.width / 2): Layer =>
  stretch(
    blank(layer.width, layer.height),
    layer,
    [0, 0, layer.width, layer.height],
    [2 * about - layer.width, 0, layer.width, layer.height],
    {
      flip: true,
    },
  );

/** Fills a polygon. */
export function fillPolygon(to: Layer, points: readonly (readonly [x: number, y: number])[], color: number): Layer {
  for (let y = 0; y < to.height; y++) {
    const crossings = points
      .flatMap(([x1, y1], i) => {
        const [x2, y2] = points[(i + 1) % points.length]!;
        const at = y + 0.5;
        return y1 <= at === y2 <= at ? [] : [x1 + ((at - y1) / (y2 - y1)) * (x2 - x1)];
      })
      .sort((a, b) => a - b);
    for (let i = 0; i + 1 < crossings.length; i += 2) {
      const [left, right] = clip(crossings[i]!, crossings[i + 1]! - crossings[i]!, to.width);
      for (let x = left; x <= right; x++) to.pixels[y * to.width + x] = color;
    }
  }
  return to;
}
