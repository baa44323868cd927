/*
 * Straightens the legs of a kit in place and joins each shin with its foot. The shin must be
 * centred before the joining, because the joined piece is a copy that later changes to the shin
 * wouldn't reach.
 */
import { SIDES, type Side } from '../../renderer/facing.ts';
import { legAxis, type RigPartKit } from '../kit/part-kit.ts';
import { alphaOf, blank, copyOf, FRAME, lay, type Layer } from '../../pixels/layer.ts';

const FAINT = 80;

/** Moves the middle of each row to the leg's axis. */
function centred({ pixels }: Layer, axis: number, width: number): Layer {
  const to = blank();
  for (let y = 0; y < FRAME; y++) {
    const row = pixels.subarray(y * FRAME, (y + 1) * FRAME);
    // Fainter pixels beyond the outermost solid ones are dropped, and a row without solid pixels
    // stays empty.
    const left = row.findIndex((color) => alphaOf(color) > FAINT);
    if (left < 0) continue;
    const right = row.findLastIndex((color) => alphaOf(color) > FAINT);
    const middle = (left + right) / 2;
    for (let x = left; x <= right; x++) {
      // At width 1 the whole row shifts by one offset, so no columns merge. At 0.92 with axis 87,
      // columns 80 to 100 land on 78 to 96.
      const column = width === 1 ? x + Math.round(axis - middle) : Math.round(axis + width * (x - middle));
      if (column >= 0 && column < FRAME) to.pixels[y * FRAME + column] = row[x]!;
    }
  }
  return to;
}

export const joinLowerLeg = (kit: RigPartKit, side: Side): Layer => lay(copyOf(kit[`${side}s`]), kit[`${side}p`]);

/** Women's legs are closer together: they are straightened, and shin and foot become one piece. */
export function prepareFemaleLowerLeg(kit: RigPartKit): RigPartKit {
  for (const side of SIDES) {
    if (kit.sourceDirection?.startsWith('north')) kit[`${side}t`] = centred(kit[`${side}t`], legAxis(side), 0.92);
    kit[`${side}s`] = centred(kit[`${side}s`], legAxis(side), 1);
    kit[`${side}lower`] = joinLowerLeg(kit, side);
  }
  kit.rigidLowerLegs = true;
  return kit;
}
