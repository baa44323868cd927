/*
 * Stretches one cell of the chest atlas onto a layer. The direction chooses the cell's column and
 * the skin its row. All calls share one `LateArt`, and a missing atlas is an error rather than an
 * empty chest.
 */
import { loadSprite } from '../../renderer/sprite-loader.ts';
import { type Layer, stretch } from '../../pixels/layer.ts';
import { LateArt } from '../late-art.ts';
import { layerOf } from '../picture-layers.ts';
import { nearest } from '../wearables/pixels.ts';
import { WORN_DIRECTIONS } from '../worn-cells.ts';
import { CHEST_ATLAS, CHEST_CELL } from '../sakura/native-catalog.ts';

/** Complete chest plates for all directions. */

const panels = new LateArt(async () => {
  const picture = await loadSprite(CHEST_ATLAS);
  return layerOf(picture, picture.width, picture.height);
});

/** Draws the plates between shoulder and waist; `head` and `hip` are the middle columns of these parts. */
export async function cleanChest(
  to: Layer,
  skin: string,
  direction: string,
  head: number,
  hip: number,
  shoulder: number,
  waist: number,
): Promise<void> {
  const atlas = await panels.ask();
  if (!atlas) throw new Error('The chest plates have no picture');
  const { width, height } = CHEST_CELL;
  const column = (WORN_DIRECTIONS as readonly string[]).indexOf(direction);
  // The height stays between 38 and 56, so extreme poses can't squash or overstretch the plates.
  // Shoulder 60 and waist 104 give 47, drawn 59 rows high from row 55.
  const tall = Math.min(56, Math.max(38, waist - shoulder + 3));
  stretch(
    to,
    atlas,
    [column * width, skin === 'female-01' ? height : 0, width, height],
    [nearest((head + hip) / 2) - width / 2, shoulder - 5, width, tall + 12],
  );
}
