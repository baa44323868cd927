import { FACINGS } from '../../renderer/facing.ts';
import { ANKLE_ROW } from '../native/leg-model.ts';
import { alphaOf, blank, FRAME, type Layer, stretch } from '../../pixels/layer.ts';
import { meanColumn } from '../../pixels/rows.ts';
import type { LegKey } from './anatomy.ts';
import { withLegs } from './legs.ts';
import { type Dress, shoeOrBag } from './wardrobe.ts';

const SOLE_ROW = 185;

/** The row in which a shoe begins. */
export const shoeTop = (id: string): number => (id === 'rubberSneakers' ? 172 : id === 'fashion:cityBoots' ? 164 : 158);

/** How much of a shoe's picture lies above the ankle. */
const shaftOf = (id: string): number => (id === 'rubberSneakers' ? 0.32 : 0.69);

const isThere = (color: number): boolean => alphaOf(color) >= 128;

/** Puts a body into shoes: the shaft on the ankle, the toe to where it looks, the sole on the ground. */
export const generatedFeet: Dress = async (base, assets, id, skinId, direction) => {
  const image = await shoeOrBag(assets, 'feet', id, direction, skinId);
  if (!image) return base;
  const { profile, diagonal, forward } = FACINGS[direction];
  const { width: wide, height: high } = image;
  const shaft = meanColumn(image, 0, Math.ceil(0.15 * high), isThere) ?? wide / 2;
  const toe = (meanColumn(image, Math.ceil(0.83 * high), high, isThere) ?? shaft) - shaft;
  const flip = toe * forward < 0;
  const width = profile ? 23 : diagonal ? 19 : 15;
  const [top, ankleRow] = [shoeTop(id), shaftOf(id) * high];

  const shoe = (key: LegKey): Layer => {
    const left = base.legBindings[key].H[0] - ((flip ? wide - shaft : shaft) * width) / wide;
    const drawn = stretch(blank(), image, [0, 0, wide, ankleRow], [left, top, width, ANKLE_ROW - top], { flip });
    const foot = [left, ANKLE_ROW, width, SOLE_ROW - ANKLE_ROW] as const;
    return stretch(drawn, image, [0, ankleRow, wide, high - ankleRow], foot, { flip });
  };
  return {
    ...base,
    ...withLegs(base, direction, [top, FRAME], shoe),
    footwearSelection: { id, newArt: true },
  };
};
