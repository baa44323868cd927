/*
 * Packs cropped frames in rows on one shared sheet. `add` hands out a record with blank values and
 * keeps a reference to it, and `file` later fills in that same object, so records can be passed on
 * early but must not be read or copied before `file` has run.
 */
import { blit, bounds, crop, raster, type Raster } from '../../kit/raster.ts';
import type { Output } from '../../kit/output.ts';
import type { FrameRecord } from '../../../client/renderer/art-formats.ts';

/** A frame as the painters read it. `Reel.file` fills in its sheet and position. */
export interface Shot extends FrameRecord {
  path: string;
  sha256: string;
  bounds: [left: number, top: number, right: number, bottom: number];
  pivot: [x: number, y: number];
}

/** Collects all frames of a figure on one sheet, so that they need only one request. */
export class Reel {
  private readonly cuts: { picture: Raster; shot: Shot; foot: [number, number] }[] = [];

  add(picture: Raster, footX: number, footY: number): Shot {
    const box = bounds(picture);
    const shot: Shot = { path: '', sha256: '', bounds: [0, 0, 0, 0], pivot: [0, 0] };
    // The foot moves with the crop: at 66, with 40 empty columns cut off, it becomes 26.
    this.cuts.push({ picture: crop(picture, box), shot, foot: [footX - box.left, footY - box.top] });
    return shot;
  }

  file(out: Output, path: string, width = 1024): void {
    let [x, y, row, right] = [0, 0, 0, 0];
    for (const { picture, shot, foot } of this.cuts) {
      // A row ends before the sheet gets too wide: at x 1000, a picture of 30 would reach 1030,
      // beyond 1024, and starts a new row one pixel below the tallest.
      if (x + picture.width > width) [x, y, row] = [0, y + row + 1, 0];
      shot.bounds = [x, y, x + picture.width, y + picture.height];
      shot.pivot = [x + foot[0], y + foot[1]];
      x += picture.width + 1;
      row = Math.max(row, picture.height);
      right = Math.max(right, x);
    }
    const sheet = raster(right, y + row);
    for (const { picture, shot } of this.cuts) blit(sheet, picture, shot.bounds[0], shot.bounds[1]);
    const filed = out.picture(path, sheet);
    for (const { shot } of this.cuts) Object.assign(shot, filed);
  }
}
