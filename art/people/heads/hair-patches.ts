/*
 * Renders a clip with the look's own hair and again with each other style the rig lists for that
 * player, then keeps only the pixels that differ. The patches are cropped to one common box and
 * laid out in a grid, one sheet per style. As box and grid are shared, one cell position fits the
 * same frame in every sheet.
 */
import { BARE, type HairSheets } from '../../../client/characters/hair-patches.ts';
import { RIG_HAIR_STYLES } from '../../../shared/town/rig-appearance.ts';
import type { Output } from '../../kit/output.ts';
import { alphaAt, blit, colorAt, commonBounds, crop, put, raster, type Raster } from '../../kit/raster.ts';
import { filed } from '../../kit/record.ts';
import type { HairStyle, Look } from '../look.ts';

const FREE = BARE & 0xffffff;

/** The pixels of a frame that differ from another one. */
function changes(from: Raster, to: Raster): Raster {
  const patch = raster(from.width, from.height);
  for (let y = 0; y < from.height; y++)
    for (let x = 0; x < from.width; x++) {
      // An empty patch pixel means no change, so a pixel that only the own style fills needs the
      // marker colour `FREE`.
      if (!alphaAt(to, x, y)) {
        if (alphaAt(from, x, y)) put(patch, x, y, FREE);
      } else if (!alphaAt(from, x, y) || colorAt(from, x, y) !== colorAt(to, x, y)) put(patch, x, y, colorAt(to, x, y));
    }
  return patch;
}

/** Patches that change the frames of a clip to the body's other hair styles. `folder` is where they are stored. */
export function hairPatches(
  look: Look,
  frames: (look: Look) => readonly Raster[],
  columns: number,
  folder: string,
  out: Output,
): HairSheets {
  const own = frames(look);
  const styles = RIG_HAIR_STYLES[look.player!].map(([id]) => id).filter((id) => id !== look.hair.style);
  const patches = styles.map((style) =>
    frames({ ...look, hair: { ...look.hair, style: style as HairStyle } }).map((frame, i) => changes(own[i]!, frame)),
  );
  const box = commonBounds(patches.flat())!;
  const [width, height] = [box.right - box.left, box.bottom - box.top];
  const sheet = (cells: readonly Raster[]): Raster => {
    const whole = raster(width * columns, height * Math.ceil(cells.length / columns));
    // Frames run row by row: with 4 columns, frame 5 lands in column 1 of row 1.
    cells.forEach((cell, i) => blit(whole, crop(cell, box), (i % columns) * width, Math.floor(i / columns) * height));
    return whole;
  };
  return {
    box: [box.left, box.top, width, height],
    columns,
    styles: Object.fromEntries(
      styles.map((style, i) => [style, filed(out, `${folder}/${style}.png`, sheet(patches[i]!))]),
    ),
  };
}
