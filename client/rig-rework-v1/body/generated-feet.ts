/*
 * Draws a pair of shoes onto the legs of a finished body. The cut of the shoe decides at which row
 * it starts and how its picture is divided at the ankle. `generatedFeet` finds shaft and toe in
 * the picture, then stretches both halves so that they meet at the ankle, and `withLegs` puts the
 * result on each leg.
 */
import { cutOf } from '../../../shared/items/worn-things.ts';
import type { CutOf } from '../../../shared/items/worn-things.ts';
import { own } from '../../../shared/kit/own.ts';
import { FACINGS } from '../../renderer/facing.ts';
import { ANKLE_ROW } from '../native/leg-model.ts';
import { alphaOf, blank, FRAME, type Layer, stretch } from '../../pixels/layer.ts';
import { meanColumn } from '../../pixels/rows.ts';
import type { LegKey } from './anatomy.ts';
import { withLegs } from './legs.ts';
import { type Dress, shoeOrBag } from './wardrobe.ts';

const SOLE_ROW = 185;

interface Shaft {
  /** The first row of the shoe. */
  top: number;
  /** The fraction of its picture that is above the ankle. */
  share: number;
}

const BOOTS: Shaft = { top: 158, share: 0.69 };
const SHAFTS: Readonly<Record<CutOf<'feet'>, Shaft>> = {
  boots: BOOTS,
  sabatons: BOOTS,
  cityBoots: { top: 164, share: 0.69 },
  sneakers: { top: 172, share: 0.32 },
};

/**
 * Shoes of an unlisted cut are treated as boots.
 */
const shaftOf = (id: string): Shaft => own(SHAFTS, cutOf(id)) ?? BOOTS;

export const shoeTop = (id: string): number => shaftOf(id).top;

const isThere = (color: number): boolean => alphaOf(color) >= 128;

/** Puts shoes on a body: the shaft on the ankle, the toe in the direction of view, the sole on the ground. */
export const generatedFeet: Dress = async (base, assets, id, skinId, direction) => {
  const image = await shoeOrBag(assets, 'feet', id, direction, skinId);
  if (!image) return base;
  const { profile, diagonal, forward } = FACINGS[direction];
  const { width: wide, height: high } = image;
  const shaft = meanColumn(image, 0, Math.ceil(0.15 * high), isThere) ?? wide / 2;
  // The sign tells to which side the toe points. An empty sole gives 0, which never flips the
  // picture.
  const toe = (meanColumn(image, Math.ceil(0.83 * high), high, isThere) ?? shaft) - shaft;
  const flip = toe * forward < 0;
  const width = profile ? 23 : diagonal ? 19 : 15;
  const { top, share } = shaftOf(id);
  const ankleRow = share * high;

  const shoe = (key: LegKey): Layer => {
    // Puts the shaft's column on the ankle. With a picture 100 wide, the shaft at 30 and a width
    // of 23, the shoe starts 6.9 pixels left of it, or 16.1 when flipped.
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
