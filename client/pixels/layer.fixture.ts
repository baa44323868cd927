import { blank, type Box, FRAME, type Layer } from './layer.ts';

/** A frame with filled boxes, the later ones on top. */
export function boxes(...filled: readonly (readonly [color: number, ...Box])[]): Layer {
  const layer = blank();
  for (const [color, x, y, width, height] of filled)
    for (let row = y; row < y + height; row++) layer.pixels.fill(color, row * FRAME + x, row * FRAME + x + width);
  return layer;
}
