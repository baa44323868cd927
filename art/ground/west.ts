/*
 * Lists the ground marks of the western districts by name and puts them together into one sheet
 * per district. A group holds marks that belong together; `WEST_SHEETS` spreads `EVERYWHERE`
 * first, then shared groups such as `CARGO` and `RIVER`, then the district's own. When a name
 * occurs twice in one sheet, the later entry replaces the earlier without notice. The values are
 * functions that give a mark when called. `several` spreads numbered variants of one mark, and
 * helpers such as `quay` or `barrier` spread a whole record, while single marks stand under their
 * own key.
 */
import { of } from '../kit/palette.ts';
import { aground, barge, boat, hyacinth, jetty, planking, ship } from './afloat.ts';
import {
  belongings,
  scorch,
  tape,
  crack,
  leaves,
  oil,
  patch,
  puddle,
  rubbish,
  several,
  slab,
  soil,
  stain,
  stones,
  tracks,
  tufts,
} from './litter.ts';
import { facade, mattress, trolley } from './left-behind.ts';
import { fallenTree, fallenWall, gantrySign, hazardSign, leak, net } from './landmarks.ts';
import { canopy, fallenRoad, fallenSlab, low, stencil, suitcase, tarp } from './lying.ts';
import type { Marks } from './mark.ts';
import { lyingSign } from './painted.ts';
import { banana, barrier, basket, bench, counters, jars, pipeline, planter, stall, stretcher, tent } from './stalls.ts';
import {
  bags,
  boardFence,
  box20,
  cones,
  crates,
  drums,
  heap,
  hedge,
  kerbstone,
  pallets,
  parapet,
  quay,
  shrub,
  stoneWall,
  tinFence,
  treeOf,
  tyres,
  wire,
  wreckage,
} from './yard.ts';

/** Ground marks of the port and the western districts. */

const YELLOW = 0xd2ad52;
/**
 * A light grey, as pure white would look freshly painted. Names and numbers in several districts
 * share it, so a change here shows in the freight yards, the airfield, the market and the towers.
 */
const WHITE = 0xc9cbc4;

/** Marks of every district. */
export const NEGLECT: Marks = {
  ...several('crack', 4, crack(0x23262f)),
  ...several('litter', 4, rubbish([0xa9a698, 0x838e90, 0x9b8463, 0x7d4d47])),
  ...several('blood', 2, stain(40, 0x4a2328, 110)),
  ...tracks(0x1c1f28, 70),
};

/**
 * Part of each sheet below, so one more entry here makes all eight of them larger. It already
 * contains `NEGLECT`, which therefore need not be spread again.
 */
const EVERYWHERE: Marks = {
  ...NEGLECT,
  ...several('stones', 4, stones()),
  ...several('tufts', 4, tufts([0x4f6b45, 0x6f7a45, 0x5d7a4a])),
  ...several('puddle', 4, puddle(92)),
  ...several('scorch', 3, scorch(84)),
  ...several('tape', 2, tape),
  ...several('belongings', 3, belongings),
  ...kerbstone('kerb', of.concrete),
  'rubble-1': heap(31),
  'rubble-2': heap(47),
  'shrub-moss': shrub(of.moss),
  'shrub-olive': shrub(of.olive),
  // Wrapped so that nothing a caller passes can reach `crates` as an argument. The entries after
  // it are used as they are.
  crates: () => crates(),
  bench,
  tyres,
  cones,
  bags,
};

/**
 * Shared by port, latkrabang, donmueang and pathumthani. Two of these add drums in further colours
 * under the same prefix, so a new `drums-` name must differ from theirs, or theirs takes its
 * place.
 */
const CARGO: Marks = {
  'box-rust': box20(of.rust),
  'box-teal': box20(of.teal),
  'box-denim': box20(of.denim, true),
  'box-ochre': box20(of.ochre, true),
  'drums-teal': drums(of.teal, of.rust),
  pallets,
};

/**
 * Shared by rangsit, pathumthani and bangkoknoi. Boats that lie along y have a name ending in `-y`
 * and pass `way`; since the options are the third argument, `boat-wood-y` has to spell out its
 * second one, 96.
 */
const RIVER: Marks = {
  'boat-wood': boat(of.wood),
  'boat-wood-y': boat(of.wood, 96, { way: 'y' }),
  'boat-teal': boat(of.teal, 84),
  'boat-teal-y': boat(of.teal, 84, { way: 'y' }),
  'boat-sunk': boat(of.umber, 90, { sunk: true }),
  'boat-sunk-y': boat(of.umber, 90, { sunk: true, way: 'y' }),
  jetty: jetty(of.wood),
  barge,
  ...several('hyacinth', 4, hyacinth(80)),
};

/**
 * Used by the port alone. The bay list gives both key and painted text: 'A3' becomes `bay-A3` with
 * A3 on the ground, so a new bay needs just one more string. The decorated quays are the plain
 * quay under another name, with a function that adds to the same site.
 */
const PORT: Marks = {
  ...several('wet', 4, patch(180, [0x2f3a42, 0x36424b, 0x3e4b54], 105)),
  ...several('rust', 3, patch(96, [0x5b3f34, 0x6b4a3a, 0x4d3a36], 80)),
  ...several('oil', 3, oil(64)),
  ...several('concrete', 3, slab([0x3f474e, 0x474f56, 0x50595f], 0x31383f, 1)),
  ...wire('wire', 30, of.steel),
  ...wire('wire-torn', 30, of.steel, true),
  ...quay('quay', of.concrete),
  ...quay('quay-tyre', of.concrete, 15, (site, way) => {
    // A dark ball in the middle of the tile, which is 36 long, makes the tyre.
    site.ball(way === 'x' ? [18, 5, 7] : [5, 18, 7], 5.5, of.coal);
    // The hub is smaller but lies 3 further out. It reaches 8 + 3 = 11 where the tyre ends at
    // 10.5, so it shows through as a lighter spot.
    site.ball(way === 'x' ? [18, 8, 7] : [8, 18, 7], 3, of.slate);
  }),
  ...quay('quay-bollard', of.concrete, 15, (site, way) => {
    const [x, y] = way === 'x' ? [18, 2] : [2, 18];
    // The post starts at 15, the number also given to `quay` above, so change the two together.
    site.drum(x, y, 15, 2.6, 5, of.coal);
    // The wider head sits on the post: 15 + 5 = 20.
    site.drum(x, y, 20, 3.8, 2, of.slate);
  }),
  ...Object.fromEntries(
    ['A1', 'A2', 'A3', 'A4', 'A5', 'B1', 'B2', 'B3', 'B4', 'B5'].map((bay) => [
      `bay-${bay}`,
      stencil(bay, 44, YELLOW, 130),
    ]),
  ),
  ship,
};

/**
 * Makers for `several` get a seed and must return a finished mark, hence the extra call after
 * `fallenSlab`, `fallenRoad` and `low`. The first two take a number, read from the seed's last
 * character, so a seed has to end in a digit; otherwise they would get NaN.
 */
const FREIGHT: Marks = {
  ...several('dust', 4, patch(170, [0x7d6e55, 0x87775c, 0x6f6049], 110)),
  ...several('dirt', 3, patch(120, [0x463d31, 0x504638, 0x3d352b], 100)),
  ...several('gravel', 3, soil([0x4f473b, 0x5a5144, 0x676052], 255, [0x7d7768, 0x3d382f])),
  ...several('slab', 3, (seed) => fallenSlab(Number(seed.at(-1)))()),
  ...several('deck', 3, (seed) => fallenRoad(Number(seed.at(-1)))()),
  ...several('pallet', 2, (seed) =>
    low(34, 28, 8, (site) => {
      // Boards are 5 deep and start every 7, which leaves gaps of 2. The variant whose seed ends
      // in 1 keeps all four; the other lacks the third, so it is open from 13 to 22.
      for (let i = 0; i < 4; i++) if (seed.at(-1) === '1' || i !== 2) site.box(1, 1 + i * 7, 2, 32, 5, 1.5, of.wood);
      // Three bearers, 2 high, carry the boards, which start at a height of 2.
      for (const x of [2, 15, 28]) site.box(x, 1, 0, 4, 26, 2, of.umber);
    })(),
  ),
  place: stencil('คลองสาน', 52, WHITE, 150),
  expressway: stencil('ทางด่วน', 52, WHITE, 150, 'y'),
  ...several('gantry', 2, gantrySign),
  ...tinFence('tin', 30, of.iron, 3),
  ...tinFence('tin-rust', 30, of.rust, 4),
  ...Object.fromEntries(['01', '02', '03', '04', '05'].map((bay) => [`dock-${bay}`, stencil(bay, 52, WHITE, 130)])),
};

/**
 * Used by bangkhen alone. `fallen-wall` also occurs in `INDUSTRY` with other colours; the two
 * never meet in one sheet, so each district gets its own picture under the same name.
 */
const CAMPUS: Marks = {
  ...several('meadow', 4, patch(170, [0x4f6c4a, 0x5a7a50, 0x688a58], 120)),
  ...several('bare', 3, patch(110, [0x55503a, 0x625b43, 0x48452f], 130)),
  ...several('petals', 4, leaves([0xc0563c, 0xd07a3c, 0x9a4636], 34, 84)),
  ...several('fallen-tree', 3, fallenTree(of.rust)),
  ...several('fallen-wall', 3, fallenWall(of.sand, of.denim)),
  ...several('books', 2, rubbish([0xd6d2c2, 0x6f8fa8, 0xb8665a], 7, 54)),
  ...several('flowers', 3, tufts([0x56784a, 0x6b8c55], 6, 56, [0xd9c26b, 0xd9d3bb])),
  ...several('lawn', 3, soil([0x31493a, 0x3a5542, 0x46634b])),
  ...hedge('hedge', 22, of.moss),
  ...hedge('hedge-wild', 27, of.moss),
  ...hedge('hedge-bloom', 24, of.leaf, of.rose),
  'tree-moss': treeOf(46, of.moss),
  'tree-flame': treeOf(46, of.rust),
};

/**
 * Used by donmueang. `tracks` returns a record of marks, so the skid marks pick its `tracks-x`
 * entry and call it to get a single one. Runway numbers are headings in tens of degrees, and the
 * two ends of a strip differ by 18: 21 and 03 belong together, and neither should change alone.
 */
const AIRFIELD: Marks = {
  ...several('pale', 4, patch(180, [0x8a8d8c, 0x959796, 0x7f8283], 110)),
  ...several('tar', 3, patch(90, [0x4b4e55, 0x55585f, 0x44474e], 120)),
  ...several('skid', 3, (seed) => tracks(0x14161c, 130, 190 + seed.length)['tracks-x']!()),
  ...several('apron', 3, slab([0x5c6066, 0x666a70, 0x71757a], 0x484c53, 1)),
  'case-1': suitcase(of.brick, of.sky),
  'case-2': suitcase(of.denim, of.amber, true),
  'case-3': suitcase(of.olive, of.rose),
  'case-4': suitcase(of.violet, of.bone, true),
  ...wire('mesh', 34, of.silver),
  ...wire('mesh-torn', 34, of.silver, true),
  'drums-coral': drums(of.coral, of.amber),
  'runway-21': stencil('21', 128, WHITE, 165),
  'runway-03': stencil('03', 128, WHITE, 165),
  'gate-A4': stencil('A4', 62, YELLOW, 150),
  'gate-B7': stencil('B7', 62, YELLOW, 150),
};

/**
 * Used by rangsit. The order of a stall's wares matters: `stall-red` shows three balls of leaf and
 * two of orange. At the tables each entry is one ball, so orange appears twice on `table-red`, and
 * the empty list leaves `table-bare` without goods. The awnings pass an empty list too, only to
 * reach the two numbers behind it.
 */
const MARKET: Marks = {
  ...several('trodden', 4, patch(160, [0x5d4338, 0x6b4e41, 0x513a31], 110)),
  ...several('washed', 3, patch(120, [0x927460, 0xa0826c, 0x866955], 100)),
  ...several('mat-blue', 2, tarp(of.sky, of.denim, [0xd9644f, 0xe0822f, 0x6ea052])),
  ...several('mat-red', 2, tarp(of.coral, of.brick, [0xe8d069, 0x6ea052])),
  ...several('mat-green', 2, tarp(of.jade, of.teal)),
  ...several('awning-red', 2, tarp(of.coral, of.paper, [], 126, 42)),
  ...several('awning-teal', 2, tarp(of.teal, of.lemon, [], 126, 42)),
  ...several('canopy-red', 2, canopy(of.coral, of.paper)),
  ...several('canopy-teal', 2, canopy(of.teal, of.amber)),
  ...several('fruit', 4, leaves([0xa8683f, 0x9c7f3d, 0x66793f, 0x8b4638], 14, 56)),
  place: stencil('บางกอกน้อย', 46, WHITE, 140),
  'sign-sale': lyingSign('ลด 70%', of.ochre, of.coal),
  ...several('trolley', 2, trolley),
  ...several('market-floor', 3, slab([0x5a4138, 0x654a40, 0x73574b], 0x45322c, 2)),
  ...counters('table-red', of.brick, [of.orange, of.leaf, of.orange]),
  ...counters('table-teal', of.teal, [of.amber, of.coral, of.leaf]),
  ...counters('table-bare', of.wood, []),
  'stall-red': stall(of.coral, of.paper, [of.leaf, of.orange]),
  'stall-blue': stall(of.denim, of.paper, [of.amber, of.coral, of.leaf]),
  'stall-green': stall(of.jade, of.lemon, [of.brick, of.leaf]),
  'basket-orange': basket(of.orange),
  'basket-leaf': basket(of.leaf),
  ...quay('canal-wall', of.khaki, 13),
  ...parapet('bridge', of.concrete, of.teal),
  ...several('span', 3, slab([0x5f5e60, 0x68676a, 0x717073], 0x3d3c42, 1)),
  ...several('plank', 3, planking(of.wood)),
};

/**
 * Used by pathumthani, together with `CARGO` and `RIVER`, so its names must differ from theirs as
 * well. `place` is also a key in `FREIGHT` and `MARKET`, with other words; that works because no
 * sheet combines these groups.
 */
const INDUSTRY: Marks = {
  ...several('sludge', 4, patch(170, [0x2f3428, 0x373c2e, 0x2a2e25], 130)),
  ...several('ash', 3, patch(130, [0x5d5f52, 0x696b5e, 0x53554a], 100)),
  // Chemicals, in colours that no plant has.
  ...several('leak', 4, leak),
  ...several('fallen-wall', 3, fallenWall(of.concrete, of.khaki)),
  ...several('plate', 3, slab([0x45494a, 0x4e5253, 0x585d5d], 0x35393a, 1)),
  ...stoneWall('hazard', 26, of.concrete, of.amber),
  ...pipeline('pipe', of.jade),
  'drums-leaf': drums(of.leaf, of.lemon),
  'drums-rust': drums(of.rust, of.leaf),
  place: stencil('เขตโรงงาน', 50, YELLOW, 150),
  danger: stencil('อันตราย', 50, YELLOW, 150, 'y'),
  hazard: hazardSign(YELLOW),
  ...quay('levee', of.steel, 15),
  ...parapet('girder', of.iron, of.amber),
  ...several('slick', 3, oil(110)),
};

/**
 * Used by nonthaburi, which takes no shared group besides `EVERYWHERE`. For the barriers the first
 * colour is the lower band, from 6 to 13, and the second the upper, from 13 to 18: coral below
 * paper, for example. A planter's colour is that of its single blossom, not of its leaves.
 */
const TOWERS: Marks = {
  ...several('shade', 4, patch(180, [0x414c5e, 0x4a5568, 0x39445a], 105)),
  ...several('marble', 3, patch(110, [0x74808f, 0x808c9a, 0x6a7686], 95)),
  ...several('glass', 4, rubbish([0x8fb8c4, 0xb8d6da, 0x6d97a8], 14, 76)),
  ...several('paper', 4, rubbish([0xcfcdc2, 0xbdbcb4, 0xdedccf], 12, 84)),
  ...several('facade', 3, facade),
  station: stencil('สถานีรถไฟฟ้า', 46, YELLOW, 150),
  gate: stencil('ด่านมหานคร', 46, WHITE, 140, 'y'),
  ...several('granite', 3, slab([0x39435a, 0x414c64, 0x4b5770], 0x2c3548, 2)),
  ...barrier('barrier', of.coral, of.paper),
  ...barrier('barrier-blue', of.denim, of.paper),
  'planter-rose': planter(of.rose),
  'planter-amber': planter(of.amber),
  'wreck-rose': wreckage(of.rose),
  'wreck-teal': wreckage(of.teal),
};

/**
 * Used by bangkoknoi. `basket-leaf` is listed here again because this sheet does not include
 * `MARKET`. The station's board grows with its text, as `lyingSign` takes its width from the
 * letters.
 */
const VILLAGE: Marks = {
  ...several('silt', 4, patch(170, [0x8c8066, 0x978a6e, 0x7f735b], 115)),
  ...several('weedy', 4, patch(140, [0x55603f, 0x616d47, 0x4b5538], 130)),
  ...several('lane', 3, soil([0x4d4636, 0x57503f, 0x635b48])),
  ...boardFence('picket', 26, of.wood, 0.15),
  ...boardFence('picket-pale', 26, of.khaki, 0.2),
  ...several('palm-leaf', 3, leaves([0x7d7a45, 0x8f8550, 0x5f6b3d], 22, 70)),
  ...several('mattress', 3, mattress),
  ...several('net', 2, net),
  'dry-boat-x': aground(of.wood, 'x', 104),
  'dry-boat-y': aground(of.teal, 'y', 104),
  'sign-station': lyingSign('สถานีบางพลัด', of.navy, of.bone),
  jars,
  'basket-leaf': basket(of.leaf),
  banana,
  stretcher,
  tent,
  ...quay('piles', of.wood, 13, (site, way) => {
    // From 24 to the next tile's first pile at 36 + 6 = 42 is again 18, so the row stays even
    // across tiles.
    for (const along of [6, 24])
      site.pole(
        way === 'x' ? [along, 5, 0] : [5, along, 0],
        way === 'x' ? [along, 5, 18] : [5, along, 18],
        2.2,
        of.umber,
      );
  }),
};

/** The marks of each district. Each has a sheet of its own, so that no other marks are loaded. */
export const WEST_SHEETS: Readonly<Record<string, Marks>> = {
  port: { ...EVERYWHERE, ...CARGO, ...PORT },
  latkrabang: { ...EVERYWHERE, ...CARGO, ...FREIGHT },
  bangkhen: { ...EVERYWHERE, ...CAMPUS },
  donmueang: { ...EVERYWHERE, ...CARGO, ...AIRFIELD },
  rangsit: { ...EVERYWHERE, ...RIVER, ...MARKET },
  pathumthani: { ...EVERYWHERE, ...CARGO, ...RIVER, ...INDUSTRY },
  nonthaburi: { ...EVERYWHERE, ...TOWERS },
  bangkoknoi: { ...EVERYWHERE, ...RIVER, ...VILLAGE },
};
