/*
 * Stores a flat drawing as one array of swatches, row by row from the ground up. Drawing calls
 * change the panel in place and return it, so they chain; frame works through rect, and rect
 * through dot, which drops cells outside the edges. Reading clamps to the edge instead.
 */
import type { Ramp } from '../kit/color.ts';

export type Swatch = readonly [Ramp, number];

/** A wall or floor as a flat drawing: `u` runs to the right as it is seen, `v` up from the ground. */
export class Panel {
  readonly width: number;
  readonly height: number;
  private readonly ground: Ramp;
  /**
   * Cell (x, y) sits at y * width + x. Undefined marks a hole, which shade leaves alone.
   */
  private readonly cells: (Swatch | undefined)[];

  constructor(width: number, height: number, ground: Ramp) {
    this.width = Math.round(width);
    this.height = Math.round(height);
    this.ground = ground;
    this.cells = Array.from({ length: this.width * this.height }, () => [ground, 0] as const);
  }

  at(u: number, v: number): Swatch | undefined {
    const x = Math.max(0, Math.min(this.width - 1, Math.floor(u)));
    const y = Math.max(0, Math.min(this.height - 1, Math.floor(v)));
    return this.cells[y * this.width + x];
  }

  dot(u: number, v: number, ramp: Ramp | undefined, shift = 0): this {
    const [x, y] = [Math.round(u), Math.round(v)];
    // Without the range check, x = width would land in the next row up. An undefined ramp cuts a
    // hole.
    if (x >= 0 && y >= 0 && x < this.width && y < this.height) this.cells[y * this.width + x] = ramp && [ramp, shift];
    return this;
  }

  rect(u: number, v: number, w: number, h: number, ramp: Ramp | undefined, shift = 0): this {
    for (let y = 0; y < Math.round(h); y++)
      for (let x = 0; x < Math.round(w); x++) this.dot(Math.round(u) + x, Math.round(v) + y, ramp, shift);
    return this;
  }

  /** The same drawing with left and right exchanged. */
  mirrored(): Panel {
    const { width, height } = this;
    const other = new Panel(width, height, this.ground);
    for (let y = 0; y < height; y++)
      for (let x = 0; x < width; x++) other.cells[y * width + x] = this.cells[y * width + width - 1 - x];
    return other;
  }

  /** Lightens or darkens what is there. */
  shade(u: number, v: number, w: number, h: number, by: number): this {
    // The end is rounded as a sum, unlike in rect: u = 0.4 with w = 1.4 shades two columns, while
    // rect would paint one.
    for (let y = Math.round(v); y < Math.round(v + h); y++)
      for (let x = Math.round(u); x < Math.round(u + w); x++) {
        if (x < 0 || y < 0 || x >= this.width || y >= this.height) continue;
        const cell = this.cells[y * this.width + x];
        if (cell) this.cells[y * this.width + x] = [cell[0], cell[1] + by];
      }
    return this;
  }

  frame(u: number, v: number, w: number, h: number, ramp: Ramp, shift = 0): this {
    return this.rect(u, v, w, 1, ramp, shift)
      .rect(u, v + h - 1, w, 1, ramp, shift)
      .rect(u, v, 1, h, ramp, shift)
      .rect(u + w - 1, v, 1, h, ramp, shift);
  }
}
