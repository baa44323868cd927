import { GRID } from './easel.ts';
import type { Piece } from './piece.ts';

/** A picture made of single dots, each as large as a pixel of the drawn figure. Positions are in frame pixels. */
export function plotted(dots: readonly (readonly [x: number, y: number, color: number])[]): Piece {
  const cells = dots.map(([x, y, color]) => [Math.floor(x / GRID), Math.floor(y / GRID), color] as const);
  const [left, top] = [0, 1].map((axis) => Math.min(...cells.map((cell) => cell[axis]!))) as [number, number];
  const [right, bottom] = [0, 1].map((axis) => Math.max(...cells.map((cell) => cell[axis]!))) as [number, number];
  const [width, height] = [(right - left + 1) * GRID, (bottom - top + 1) * GRID];
  const pixels = new Uint32Array(width * height);
  for (const [x, y, color] of cells)
    for (let row = 0; row < GRID; row++) {
      const from = ((y - top) * GRID + row) * width + (x - left) * GRID;
      pixels.fill(color, from, from + GRID);
    }
  return { box: [left * GRID, top * GRID, width, height], pixels };
}
