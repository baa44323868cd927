import { mirror, type Raster } from '../../kit/raster.ts';
import { stitched } from '../../kit/stitches.ts';
import type { RigView } from './rig-cells.ts';
import { SKIN_TONES } from '../heads/heads.ts';
import { cell } from '../tables.ts';

/** The rig's closed hands, from the front and from behind: around a grip, and as a fist. */
const HANDS = {
  grip: `
    .1122 .1122
    11223 11223
    33344 12223
    11223 12233
    33344 22334
    .223. .334.`,
  fist: `
    .112. .112.
    11223 11223
    12223 12223
    41414 12233
    .333. .334.`,
};

/** `side` is the person's own left or right. */
export function closedHand(side: 'l' | 'r', view: RigView, kind: keyof typeof HANDS): Raster {
  const hand = stitched(cell(HANDS[kind], view.startsWith('north') ? 1 : 0), SKIN_TONES);
  return side === 'l' ? mirror(hand) : hand;
}
