// Only for the rig editor, and while the generated body is switched off.
import { type Drawn, type Easel, GRID, PART, type PartId } from '../native/easel.ts';
import { pieceOf, type Piece } from '../native/piece.ts';
import { type Affine, blank, type Box, type Layer, stretch } from '../../pixels/layer.ts';

export { PART };

/** The surface for posed parts. All positions are those of the frame. */
export interface PosedCanvas<Picture = Layer> {
  /** Draws a picture, or a box of it, transformed by `map`. */
  draw(part: PartId, picture: Picture, map: Affine, box?: Box): void;
  /** A dark oval on the ground. */
  shadow(x: number, y: number, radiusX: number, radiusY: number, alpha: number): void;
}

const WHOLE = '';
const pieces = new WeakMap<Layer, Map<string, Piece>>();

/** Pictures are cropped once and then drawn in every pose. */
function pieceFrom(picture: Layer, box: Box | undefined): Piece {
  let cut = pieces.get(picture);
  if (!cut) pieces.set(picture, (cut = new Map()));
  const name = box?.join() ?? WHOLE;
  let piece = cut.get(name);
  if (!piece) {
    piece = pieceOf(box ? stretch(blank(picture.width, picture.height), picture, box, box) : picture);
    cut.set(name, piece);
  }
  return piece;
}

export interface Shadow {
  x: number;
  y: number;
  radiusX: number;
  radiusY: number;
  alpha: number;
}

/** Draws parts on the easel and collects their shadows, which are added to the finished figure. */
export function onEasel(easel: Easel, shadows: Shadow[]): PosedCanvas {
  return {
    draw: (part, picture, map, box) => easel.draw(pieceFrom(picture, box), map, { part }),
    shadow: (x, y, radiusX, radiusY, alpha) => void shadows.push({ x, y, radiusX, radiusY, alpha }),
  };
}

/** Lays shadows under a finished figure. */
export function grounded(drawn: Drawn, shadows: readonly Shadow[]): Drawn {
  if (!shadows.length) return drawn;
  const reach = (edge: (shadow: Shadow) => number, pick: (...values: number[]) => number, own: number): number =>
    pick(own, ...shadows.map((shadow) => Math.round(edge(shadow) / GRID)));
  const left = reach(({ x, radiusX }) => x - radiusX - 96, Math.min, -drawn.footX);
  const right = reach(({ x, radiusX }) => x + radiusX - 96, Math.max, drawn.width - drawn.footX);
  const bottom = reach(({ y, radiusY }) => y + radiusY - 184, Math.max, drawn.height - drawn.footY);
  const [width, height] = [right - left, drawn.footY + bottom];
  const [footX, footY] = [-left, drawn.footY];
  const pixels = new Uint32Array(width * height);
  for (let i = 0; i < pixels.length; i++) {
    const [x, y] = [((i % width) + 0.5 - footX) * GRID + 96, (Math.floor(i / width) + 0.5 - footY) * GRID + 184];
    let light = 1;
    for (const shadow of shadows)
      if (((x - shadow.x) / shadow.radiusX) ** 2 + ((y - shadow.y) / shadow.radiusY) ** 2 <= 1)
        light *= 1 - shadow.alpha;
    pixels[i] = (Math.round(255 * (1 - light)) << 24) >>> 0;
  }
  const shift = footX - drawn.footX;
  drawn.pixels.forEach((color, i) => {
    if (color) pixels[Math.floor(i / drawn.width) * width + (i % drawn.width) + shift] = color;
  });
  return { width, height, footX, footY, pixels };
}
