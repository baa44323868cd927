/*
 * Wraps a wardrobe so that pictures of dyed items come out recoloured, while catalogues and other
 * pictures pass through unchanged. The paths of the dyed items are collected first, over all their
 * views; afterwards a sheet's path alone decides whether it is dyed.
 */
import { entriesOf } from '../../../shared/kit/entries.ts';
import { own } from '../../../shared/kit/own.ts';
import type { EquipmentKind } from '../../../shared/types/item.ts';
import { RIG_WEAPONS, type RigWeaponCatalog } from '../held/generated-weapon.ts';
import type { KitRequest } from '../kit/part-kit-build.ts';
import { inDye } from '../../pixels/tones.ts';
import { viewsOf, type WardrobeAssets, type WardrobeSlot } from './wardrobe.ts';

/** Returns the art with worn items in the colours in which their wearer has dyed them. */
export async function dyedArt(
  { choices, dyes = {} }: Pick<KitRequest, 'choices' | 'dyes'>,
  assets: WardrobeAssets,
): Promise<WardrobeAssets> {
  // Items that share a picture also share its dye, and the slot handled last wins.
  const dyeOfPicture = new Map<string, string>();
  for (const [slot, dye] of entriesOf(dyes))
    for (const path of await picturesOf(slot, choices[slot]!, assets)) dyeOfPicture.set(path, dye);
  // With nothing to dye, the caller gets its own wardrobe back.
  if (!dyeOfPicture.size) return assets;
  return {
    json: (path) => assets.json(path),
    sheet: async (path) => {
      const sheet = await assets.sheet(path);
      const dye = dyeOfPicture.get(path);
      return dye ? inDye(sheet, dye) : sheet;
    },
  };
}

/** The wardrobe's name of each slot. */
const SHELVES: Readonly<Record<string, WardrobeSlot>> = {
  pants: 'pants',
  armor: 'armor',
  head: 'head',
  feet: 'feet',
  bag: 'bags',
};

async function picturesOf(slot: EquipmentKind, id: string, assets: WardrobeAssets): Promise<string[]> {
  // Weapons have a catalogue of their own. A slot that is on no shelf, such as a belt, yields no
  // pictures, so its dye has no effect.
  const shelf = own(SHELVES, slot);
  const views =
    slot === 'weapon'
      ? own((await assets.json<RigWeaponCatalog>(RIG_WEAPONS)).items, id)
      : shelf && (await viewsOf(assets, shelf, id));
  return Object.values(views ?? {}).map(({ path }) => path);
}
