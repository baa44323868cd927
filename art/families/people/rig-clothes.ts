/*
 * Draws wearable things from all sides for the rig and writes two catalogues that point to the
 * pictures. Apart from the vests, each part is one kind of garment: `wornIn` picks its ids, `draw`
 * chooses the painter, and `fromAllSides` stores one picture per view and returns the paths. Vests
 * have their own folder and catalogue. `bind` passes the results on by part name, which is why
 * those names have to equal the catalogue's keys.
 */
import type { WardrobeArt, WardrobeCatalog, WardrobeViews } from '../../../client/rig-rework-v1/body/wardrobe.ts';
import { expansionItem } from '../../../client/rig-rework-v1/expansion-items.ts';
import { cutOf } from '../../../shared/items/worn-things.ts';
import { GARMENTS } from '../../tables.ts';
import { family, type Output } from '../../kit/output.ts';
import type { Raster } from '../../kit/raster.ts';
import { VIEWS, type RigView } from '../../people/rig/rig-cells.ts';
import { banner, carriedBag } from '../../people/rig/rig-bags.ts';
import { armour, fieldVest, headgear, shoe, trousers } from '../../people/rig/rig-clothes.ts';
import { WARDROBE } from '../../people/rig/rig-wardrobe.ts';

const ROOT = 'rig-wardrobe-v24';
/**
 * Maps a garment's kind to its catalogue key; the two differ for bags alone. A kind that isn't
 * listed gives undefined, so `wornIn` picks it for no part.
 */
const SLOTS: Readonly<Record<string, keyof WardrobeCatalog>> = {
  pants: 'pants',
  armor: 'armor',
  head: 'head',
  feet: 'feet',
  bag: 'bags',
};

/** Things to wear of one kind, except vests and the equipment of the outer districts, which are drawn elsewhere. */
const wornIn = (kind: string): string[] =>
  Object.keys(WARDROBE).filter(
    (id) => SLOTS[GARMENTS[id]!] === kind && !expansionItem(id) && cutOf(id) !== 'fieldVest',
  );

/** Vests have openings for the arms, and larger pictures. */
const VESTS = Object.keys(WARDROBE).filter((id) => cutOf(id) === 'fieldVest');

const draw = (kind: string, id: string, view: RigView): Raster => {
  const wear = WARDROBE[id]!;
  if (kind === 'pants') return trousers(view, wear);
  if (kind === 'armor') return armour(view, wear);
  if (kind === 'head') return headgear(id, view);
  if (kind === 'bags') return carriedBag(id, view, wear);
  // What remains is footwear. The third value of the second leg entry is used if there is one;
  // otherwise the foot's own value is passed twice.
  return shoe(view, wear.foot!, wear.leg?.[1]?.[2] ?? wear.foot!, cutOf(id) === 'sneakers' ? 2 : 9);
};

const fromAllSides = (out: Output, name: string, picture: (view: RigView) => Raster): WardrobeViews =>
  Object.fromEntries(
    VIEWS.map((view): [RigView, WardrobeArt] => [
      view,
      { path: out.picture(`${name}/${view}.png`, picture(view)).path },
    ]),
  ) as WardrobeViews;

/** Clothes for the live character rig. */
export default family({
  parts: [...Object.values(SLOTS), 'vests'],
  draw(part, out): Record<string, WardrobeViews> {
    if (part === 'vests')
      return Object.fromEntries(
        VESTS.map((id) => [id, fromAllSides(out, `rig-vest-v28/${id}`, (view) => fieldVest(view, WARDROBE[id]!))]),
      );
    // The file path swaps the first colon for a hyphen, so `fashion:x` becomes `fashion-x`, while
    // the catalogue keeps the id unchanged.
    const pieces = Object.fromEntries(
      wornIn(part).map((id) => [
        id,
        fromAllSides(out, `${ROOT}/${part}/${id.replace(':', '-')}`, (view) => draw(part, id, view)),
      ]),
    );
    return part === 'bags' ? { ...pieces, sakuraBanner: fromAllSides(out, `${ROOT}/bags/banner`, banner) } : pieces;
  },
  bind({ vests, ...wardrobe }, out) {
    out.json(`${ROOT}/catalog.json`, wardrobe);
    out.json('rig-vest-v28/catalog.json', { armor: vests! });
  },
});
