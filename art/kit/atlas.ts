/*
 * Collects pictures with `add`, which fixes and returns each one's place at once, and copies them
 * onto a sheet in `draw`, whose height is that of the rows so far.
 */
import { blit, raster, type Raster } from './raster.ts';

/** Packs pictures in rows onto one sheet, from the upper left. */
export class Atlas {
  private readonly width: number;
  private readonly places: { picture: Raster; x: number; y: number }[] = [];
  private x = 0;
  private y = 0;
  private row = 0;

  constructor(width: number) {
    this.width = width;
  }

  add(picture: Raster): [x: number, y: number, width: number, height: number] {
    const { width, height } = picture;
    // With a width of 64, a 30 wide picture after one of 40 by 10 goes to [0, 10].
    if (this.x + width > this.width) [this.x, this.y, this.row] = [0, this.y + this.row, 0];
    const { x, y } = this;
    this.places.push({ picture, x, y });
    this.x += width;
    this.row = Math.max(this.row, height);
    return [x, y, width, height];
  }

  draw(): Raster {
    const sheet = raster(this.width, this.y + this.row);
    for (const { picture, x, y } of this.places) blit(sheet, picture, x, y);
    return sheet;
  }
}
