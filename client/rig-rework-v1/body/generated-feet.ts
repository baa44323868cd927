import type { Direction } from '../../renderer/directions.ts';
import { EXPANSION_CATALOG } from '../equipment-registry.ts';
import type { ExpansionCatalog } from '../equipment-art.ts';
import { FACINGS } from '../facing.ts';
import { ANKLE_ROW } from '../native/leg-model.ts';
import { alphaOf, clearBox, copyOf, FRAME, type Layer, stretch } from '../pixels/layer.ts';
import type { LegKey, RegisteredBody } from './anatomy.ts';
import { legSegmentsOf } from './generated-look-colours.ts';
import { meanColumn } from './rows.ts';
import {
  viewOf,
  WARDROBE,
  type WardrobeArt,
  type WardrobeAssets,
  wardrobeArt,
  type WardrobeCatalog,
  withFarLegShaded,
} from './wardrobe.ts';

const SOLE_ROW = 185;

/** The row in which a shoe begins, and how much of its picture lies above the ankle. */
export function shoeOf(id: string): { top: number; split: number } {
  if (id === 'rubberSneakers') return { top: 172, split: 0.32 };
  return { top: id === 'fashion:cityBoots' ? 164 : 158, split: 0.69 };
}

const SET_FEET = /^gear-(freight|campus|airport|civic)-feet$/;

async function artOf(
  assets: WardrobeAssets,
  id: string,
  skinId: string,
  direction: Direction,
): Promise<WardrobeArt | undefined> {
  const views = (await assets.json<WardrobeCatalog>(WARDROBE)).feet[id];
  if (views) return views[viewOf(direction)];
  const set = SET_FEET.exec(id)?.[1];
  if (!set) return undefined;
  const { sets } = await assets.json<ExpansionCatalog>(EXPANSION_CATALOG);
  return sets[set]![skinId]![viewOf(direction)]!.lp;
}

/** Puts a body into shoes: the shaft on the ankle, the toe to where it looks, the sole on the ground. */
export async function generatedFeet(
  base: RegisteredBody,
  assets: WardrobeAssets,
  id: string,
  skinId: string,
  direction: Direction,
): Promise<RegisteredBody> {
  const art = await artOf(assets, id, skinId, direction);
  if (!art) return base;
  const image = await wardrobeArt(assets, art);
  const { profile, diagonal, forward } = FACINGS[direction];
  const solid = (color: number): boolean => alphaOf(color) >= 128;
  const shaft = meanColumn(image, 0, Math.ceil(0.15 * image.height), solid) ?? image.width / 2;
  const toe = (meanColumn(image, Math.ceil(0.83 * image.height), image.height, solid) ?? shaft) - shaft;
  const flip = toe * forward < 0;
  const width = profile ? 23 : diagonal ? 19 : 15;
  const { top, split } = shoeOf(id);
  const ankleRow = split * image.height;

  const leg = (key: LegKey): Layer => {
    const ankle = base.legBindings[key].H[0];
    const shod = clearBox(copyOf(base.legParts[key]), [0, top, FRAME, FRAME - top]);
    const left = ankle - ((flip ? image.width - shaft : shaft) * width) / image.width;
    stretch(shod, image, [0, 0, image.width, ankleRow], [left, top, width, ANKLE_ROW - top], { flip });
    stretch(
      shod,
      image,
      [0, ankleRow, image.width, image.height - ankleRow],
      [left, ANKLE_ROW, width, SOLE_ROW - ANKLE_ROW],
      { flip },
    );
    return withFarLegShaded(shod, key, direction, top, SOLE_ROW + 1);
  };
  const legParts = { ll: leg('ll'), rl: leg('rl') };
  return {
    ...base,
    legParts,
    legSegments: {
      ll: legSegmentsOf(legParts.ll, base.legBindings.ll.H[0]),
      rl: legSegmentsOf(legParts.rl, base.legBindings.rl.H[0]),
    },
    footwearSelection: { id, newArt: true },
  };
}
