import { ART_PROVIDER, type FrameRecord } from '../../../client/renderer/art-formats.ts';
import { family } from '../../kit/output.ts';
import { bounds, crop } from '../../kit/raster.ts';
import { SOURCE, filed } from '../../kit/record.ts';
import { FURNISHINGS } from '../../places/furnishings.ts';
import { paving } from '../../places/ground.ts';

/** Furniture for the back walls of large rooms, and the cooperative's tiles. The pivot is a piece's northern corner. */
const FOLDER = 'furnishings-v1';
const TILES = 'tiles';
/** Pieces that stand side by side, and so have no outline at their left and right end. */
const SEAMLESS = /^(skyline|parapet)-/;

export default family<FrameRecord>({
  parts: [...Object.keys(FURNISHINGS), TILES],
  draw(part, out) {
    const path = `${FOLDER}/${part}.png`;
    if (part === TILES) {
      const floor = paving(128, 'cooperative', [0x9c7a5c, 0xb08c69, 0xc29d77], 0x7d6049, 16, 16, false);
      return filed(out, path, floor, { projection: 'square' });
    }
    const { picture, at } = FURNISHINGS[part]!().finish();
    const [x, y] = at([0, 0, 0]);
    if (!SEAMLESS.test(part)) return filed(out, path, picture, { pivot: [x, y] });
    const { left, right } = bounds(picture);
    const inner = { left: left + 1, top: 0, right: right - 1, bottom: picture.height };
    return filed(out, path, crop(picture, inner), { pivot: [x - inner.left, y] });
  },
  bind(images, out) {
    out.json(`${FOLDER}/catalog.json`, { reviewed: true, provider: ART_PROVIDER, source: SOURCE, images });
  },
});
