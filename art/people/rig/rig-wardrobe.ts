/*
 * Turns the rows of items and gear sets into `Wear` descriptions, which say what covers the trunk,
 * limbs and hips. Trunk layers are functions that get a point of the body and return a colour, or
 * `undefined` where they leave it uncovered; limbs have bands between two positions from 0 to 1.
 * Small helpers build these, `CUTS` combines them for each cut, and `tailored` calls a cut with an
 * item's colours. `WARDROBE` is filled once, when the module loads, so the helpers and tables it
 * uses must be defined above it.
 */
import { WORN_THINGS } from '../../../shared/items/worn-things.ts';
import type { Cut, WornThing } from '../../../shared/items/worn-things.ts';
import type { EquipmentKind } from '../../../shared/types/item.ts';
import type { Tone } from '../../kit/palette.ts';
import { of } from '../../kit/palette.ts';
import type { Layer } from '../look.ts';
import type { Band, Wear } from './rig-pieces.ts';
import { badge, belt, buttons, collar, plate, pouches, strap, vest } from '../worn/wardrobe.ts';

/** How everything that can be worn looks on a body. Materials have the same names as for the items' icons. */

const cloth =
  (tone: Tone): Layer =>
  (height) =>
    height > 0.04 ? of[tone] : undefined;

/** A jacket that is open from the neck down to the height `to`. */
const zipped =
  (tone: Tone, line: Tone, to = 0.62): Layer =>
  (height, side, front) => {
    if (height < 0) return undefined;
    // The opening is a V that widens upwards: with `to` at 0.62, its half width at height 0.82 is
    // 0.2 * 0.7 = 0.14. `undefined` leaves the clothes beneath in sight. This test has to come
    // before the next one, or the zip would run on through the opening.
    if (front > 0.2 && height > to && Math.abs(side) < (height - to) * 0.7) return undefined;
    return front > 0.3 && Math.abs(side) < 0.05 ? of[line] : of[tone];
  };

/**
 * Reaches up to 0.09, while `cloth` begins at 0.04 and `zipped` at 0, so trousers and top overlap
 * and no skin shows between them.
 */
const trousers =
  (tone: Tone): Layer =>
  (height) =>
    height < 0.09 ? of[tone] : undefined;

/**
 * The inner `Math.abs` mirrors one strip to both sides: each is centred 0.55 from the middle, so
 * 0.5 and -0.6 are covered and 0.7 is not.
 */
const straps =
  (tone: Tone): Layer =>
  (height, side, front) =>
    front > 0 && height > 0.22 && Math.abs(Math.abs(side) - 0.55) < 0.1 ? of[tone] : undefined;

const pendant =
  (tone: Tone, cord: Tone): Layer =>
  (height, side, front) => {
    if (front < 0.2) return undefined;
    if (Math.abs(height - 0.58) < 0.07 && Math.abs(side) < 0.15) return of[tone];
    // Two cords that spread towards the neck: at height 0.8 each is centred 0.2 * 1.1 = 0.22 from
    // the middle. They start at 0.62, inside the tag, which ends at 0.65 and is tested first, so
    // no gap opens between them.
    return height > 0.62 && Math.abs(Math.abs(side) - (height - 0.6) * 1.1) < 0.06 ? of[cord] : undefined;
  };

/**
 * The cuff is the last tenth before `to`, by default 0.87 to 0.97. It follows the sleeve in the
 * list because it lies on the same stretch of arm. Without a colour of its own it blends into the
 * sleeve.
 */
const sleeves = (tone: Tone, cuff: Tone = tone, to = 0.97): Band[] => [
  [0, to, tone],
  [to - 0.1, to, cuff],
];
/** Sleeves down to the elbow, as bracers cover the forearm. */
const shortSleeves = (tone: Tone): Band[] => [[0, 0.5, tone]];
/**
 * The base colour comes first and `more` after it, as those bands are details on top of it.
 */
const legs = (tone: Tone, ...more: Band[]): Band[] => [[0, 0.95, tone], ...more];
/**
 * The trim is a ring at the upper edge of the shaft: with `from` at 0.76 it runs from 0.76 to
 * 0.81. `trim` falls back to the boot's own tone, which makes the ring invisible.
 */
const boots = (tone: Tone, from = 0.74, trim: Tone = tone): Wear => ({
  foot: tone,
  leg: [
    [from, 1, tone],
    [from, from + 0.05, trim],
  ],
  bulk: 0.7,
});
/**
 * One thing that hangs at the hip, with no belt and no `bulk`. `low` is passed on as `undefined`
 * where a cut doesn't give it. Pairs in the tables use turns that add up to 1, such as 0.22 and
 * 0.78.
 */
const hip = (turn: number, tone: Tone, wide: number, high: number, low?: number): Wear => ({
  hip: [[turn, tone, wide, high, low]],
});

/** Limits a layer to the front of the trunk. */
const ahead =
  (layer: Layer): Layer =>
  (height, side, front) =>
    front > 0.2 ? layer(height, side, front) : undefined;

/**
 * A stripe all round the trunk, as neither side nor front is tested. The lower edge belongs to it
 * and the upper one doesn't, so stripes that share a limit neither overlap nor leave a gap.
 */
const across =
  (tone: Tone, from: number, to: number): Layer =>
  (height) =>
    height >= from && height < to ? of[tone] : undefined;

/** A patch on the chest: where its middle is, and half its size. */
const patch = (tone: Tone, middle: readonly [height: number, side: number], high: number, wide: number): Layer =>
  ahead((height, side) =>
    Math.abs(height - middle[0]) < high && Math.abs(side - middle[1]) < wide ? of[tone] : undefined,
  );

/** The gear sets of the outer districts. Helmet and pack have the colours `main` and `trim`. */
export const GEAR_SETS: Record<string, readonly [main: Tone, trim: Tone, dark: Tone]> = {
  freight: ['orange', 'slate', 'slate'],
  campus: ['jade', 'bone', 'bone'],
  airport: ['sky', 'amber', 'navy'],
  civic: ['violet', 'silver', 'coal'],
};

/**
 * Slot names become part of the keys in `WARDROBE`, and `piecesOf` in `rig-sets.ts` asks for all
 * eight of them, so a set needs every slot. The hats repeat `main` and `trim` of `GEAR_SETS`,
 * which the set sheets use instead; a new colour has to go into both tables.
 */
const SET_PIECES: Record<string, Record<string, Wear>> = {
  /** A docker: a padded vest with one broad stripe, and steel on the shoulders. */
  freight: {
    head: { hat: ['docker', 'orange', 'slate'] },
    armor: {
      trunk: [cloth('orange'), across('bone', 0.36, 0.5), patch('slate', [0.7, 0], 0.4, 0.08)],
      arm: shortSleeves('slate'),
      shoulder: ['slab', 'steel', 'iron'],
      bulk: 1.4,
    },
    hands: { hand: 'ochre', arm: [[0.88, 1, 'ochre']], bulk: 0.7 },
    arms: { arm: [[0.56, 0.9, 'orange']], bulk: 0.9 },
    belt: {
      trunk: [belt(of.umber, of.steel)],
      hip: [
        [0.22, 'umber', 2, 2.2],
        [0.78, 'umber', 2, 2.2],
      ],
      bulk: 0.9,
    },
    pants: { trunk: [trousers('slate')], leg: legs('slate', [0.42, 0.6, 'orange', 'front']), bulk: 0.9 },
    feet: boots('umber', 0.74, 'ochre'),
    bag: { back: ['case', 'orange', 'slate'], trunk: [straps('slate')] },
  },
  /** A player of the college's team: pale sleeves, and a letter on the chest. */
  campus: {
    head: { hat: ['player', 'jade', 'bone'] },
    armor: {
      trunk: [cloth('jade'), across('bone', 0.08, 0.16), patch('bone', [0.62, 0.42], 0.13, 0.24)],
      arm: shortSleeves('bone'),
      bulk: 0.9,
    },
    hands: { hand: 'jade', arm: [[0.92, 1, 'bone']], bulk: 0.4 },
    arms: { arm: [[0.5, 0.78, 'jade']], bulk: 0.9 },
    belt: { trunk: [belt(of.coal, of.bone)], hip: [[0.22, 'jade', 2, 2.2]], bulk: 0.9 },
    pants: { trunk: [trousers('bone')], leg: legs('bone', [0.68, 0.95, 'jade']), bulk: 0.5 },
    feet: boots('coal', 0.86, 'bone'),
    bag: { back: ['pack', 'jade', 'bone'], trunk: [straps('bone')] },
  },
  /** A pilot in a long coat with a scarf. */
  airport: {
    head: { hat: ['pilot', 'sky', 'amber'] },
    armor: {
      trunk: [
        cloth('sky'),
        ahead((height, side) => (height > 0.5 && Math.abs(side) < (height - 0.5) * 0.9 ? of.amber : undefined)),
        patch('navy', [0.3, 0.3], 0.05, 0.09),
        patch('navy', [0.3, -0.3], 0.05, 0.09),
      ],
      arm: shortSleeves('sky'),
      shoulder: ['board', 'amber', 'navy'],
      bulk: 0.8,
    },
    hands: { hand: 'coal', arm: [[0.92, 1, 'amber']], bulk: 0.4 },
    arms: { arm: [[0.58, 0.92, 'navy']], bulk: 0.7 },
    belt: { trunk: [belt(of.navy, of.amber)], bulk: 0.9 },
    pants: {
      trunk: [trousers('sky')],
      hem: [0.62, 1, 'sky'],
      leg: legs('navy', [0, 0.48, 'sky'], [0.44, 0.5, 'amber']),
      bulk: 1.1,
    },
    feet: boots('umber', 0.7, 'umber'),
    bag: { back: ['frame', 'sky', 'amber'], trunk: [straps('navy')] },
  },
  /** A guard of the ministries: a bright breastplate, and round plates on the shoulders. */
  civic: {
    head: { hat: ['guard', 'violet', 'silver'] },
    armor: {
      trunk: [
        cloth('violet'),
        (height, side) => (height > 0.34 && Math.abs(side) < 0.78 ? of.silver : undefined),
        patch('violet', [0.66, 0], 0.14, 0.2),
      ],
      arm: shortSleeves('coal'),
      shoulder: ['dome', 'violet', 'silver'],
      bulk: 1.2,
    },
    hands: { hand: 'coal', arm: [[0.92, 1, 'silver']], bulk: 0.5 },
    arms: { arm: [[0.56, 0.92, 'violet']], bulk: 0.9 },
    belt: {
      trunk: [belt(of.coal, of.silver)],
      hip: [
        [0.22, 'coal', 2, 2.2],
        [0.78, 'coal', 2, 2.2],
      ],
      bulk: 0.9,
    },
    pants: { trunk: [trousers('coal')], leg: legs('coal', [0.12, 0.4, 'violet', 'front']), bulk: 0.5 },
    feet: boots('violet', 0.62, 'silver'),
    bag: { back: ['pack', 'violet', 'silver'], trunk: [straps('silver')] },
  },
};

/**
 * Flattens set and slot into one key: `freight` and `armor` become `gear-freight-armor`.
 */
const OUTER_GEAR = Object.fromEntries(
  Object.entries(SET_PIECES).flatMap(([set, pieces]) =>
    Object.entries(pieces).map(([slot, wear]) => [`gear-${set}-${slot}`, wear]),
  ),
);

/** The order in which slots are drawn over each other: coats over trousers, gloves over sleeves. */
export const SLOTS: readonly EquipmentKind[] = [
  'pants',
  'feet',
  'armor',
  'arms',
  'hands',
  'belt',
  'accessory',
  'charm',
  'tool',
  'book',
  'bag',
  'head',
  'weapon',
];

/**
 * Called in two steps: `CUTS` fixes the kind, and an item's colours come later. A third colour is
 * optional, and the belts take the trim without it.
 */
const pack =
  (kind: NonNullable<Wear['back']>[0]) =>
  (main: Tone, trim: Tone, belts: Tone = trim): Wear => ({ back: [kind, main, trim], trunk: [straps(belts)] });

/** Gloves with cuffs, which begin at the position `from` of the arm. */
const gloves =
  (from: number, bulk = 0.4) =>
  (main: Tone, cuff: Tone = main): Wear => ({ hand: main, arm: [[from, 1, cuff]], bulk });

/** How items of each cut are drawn. The items' own rows name the colours. */
const CUTS: Readonly<Record<Cut, (...colours: Tone[]) => Wear>> = {
  // Torso
  jacket: (main: Tone, trim: Tone, zip: Tone) => ({
    trunk: [zipped(main, zip, 0.78), collar(of[trim])],
    arm: sleeves(main, trim),
    bulk: 0.7,
  }),
  fieldVest: (main: Tone, fastening: Tone, pockets: Tone) => ({
    trunk: [vest(of[main], 0), buttons(of[fastening]), pouches(of[pockets])],
    bulk: 1.2,
  }),
  // The leather above 0.84 has no test for the front, so it also closes the top of the opening,
  // which stays open from 0.7 to 0.84. On the arms, leather lies on the shoulder and behind the
  // elbow.
  huntingJacket: (main: Tone, leather: Tone, pockets: Tone) => ({
    trunk: [zipped(main, leather, 0.7), (height) => (height > 0.84 ? of[leather] : undefined), pouches(of[pockets])],
    arm: [...sleeves(main, leather), [0, 0.14, leather], [0.45, 0.58, leather, 'back']],
    bulk: 0.8,
  }),
  /** The hood hangs down the back, its cords down the chest. */
  hood: (main: Tone, lining: Tone, cords: Tone) => ({
    trunk: [
      cloth(main),
      patch(lining, [0.26, 0], 0.1, 0.5),
      (height, side, front) =>
        height > (front > 0.2 ? 0.86 : 0.5 + Math.abs(side) ** 2 * 0.5)
          ? front < 0 && height < 0.62
            ? of[main]
            : of[lining]
          : undefined,
      ahead((height, side) =>
        height > 0.5 && height < 0.86 && Math.abs(Math.abs(side) - 0.26) < 0.07 ? of[cords] : undefined,
      ),
    ],
    arm: sleeves(main, lining),
    bulk: 0.9,
  }),
  raincoat: (main: Tone, trim: Tone, tape: Tone, fastening: Tone) => ({
    trunk: [cloth(main), buttons(of[fastening]), collar(of[trim]), strap(of[tape])],
    hem: [0.42, 0.8, main],
    arm: [...sleeves(main, trim), [0.3, 0.36, tape]],
    bulk: 0.9,
  }),
  // The metal on the arm ends where its rim begins, at 0.13. Below 0.16 this cut leaves the arm
  // uncovered.
  chestPlate: (carrier: Tone, metal: Tone, rim: Tone) => ({
    trunk: [vest(of[carrier], 0), plate(of[metal], of[rim])],
    arm: [
      [0, 0.13, metal],
      [0.13, 0.16, rim],
    ],
    bulk: 1.4,
  }),
  // The crest is an ellipse around height 0.58: 0.34 / 1.7 = 0.2 up and down, so from 0.38 to
  // 0.78, and 0.34 / 1.1, about 0.31, to each side.
  lacquered: (main: Tone, lacing: Tone, crest: Tone, sleeve: Tone) => ({
    trunk: [
      cloth(main),
      across(lacing, 0.08, 0.2),
      ahead((height, side) => (Math.hypot(side * 1.1, (height - 0.58) * 1.7) < 0.34 ? of[crest] : undefined)),
    ],
    hem: [0.3, 1.2, main],
    arm: [
      [0, 0.56, sleeve],
      [0.56, 0.94, lacing],
    ],
    shoulder: ['slab', lacing, main],
    bulk: 1.5,
  }),
  bomber: (main: Tone, trim: Tone, zip: Tone) => ({
    trunk: [zipped(main, zip, 0.74), across(trim, 0.08, 0.18), collar(of[trim])],
    arm: sleeves(main, trim),
    bulk: 1,
  }),

  // Legs
  patchedTrousers: (main: Tone, knee: Tone, side: Tone) => ({
    trunk: [trousers(main)],
    leg: legs(main, [0.42, 0.56, knee, 'front'], [0.2, 0.3, side, 'out']),
  }),
  workTrousers: (main: Tone, rubber: Tone) => ({
    trunk: [trousers(main)],
    leg: legs(main, [0.42, 0.9, rubber, 'front']),
    bulk: 0.5,
  }),
  // The bands leave strips of the main colour between them: the thigh plate ends at 0.34, the band
  // runs from 0.36 to 0.39, and the knee begins at 0.42.
  platedTrousers: (main: Tone, thigh: Tone, knee: Tone, band: Tone) => ({
    trunk: [trousers(main)],
    leg: legs(main, [0.12, 0.34, thigh, 'front'], [0.42, 0.58, knee, 'front'], [0.36, 0.39, band]),
    bulk: 0.6,
  }),
  cargoTrousers: (main: Tone, tie: Tone, pockets: Tone) => ({
    trunk: [trousers(main), belt(of[tie])],
    leg: legs(main, [0.2, 0.4, pockets, 'out']),
    bulk: 0.9,
  }),
  // The ring at the ankle stays in sight with `sneakers`, which begin at 0.95. The cuts of boots
  // begin at 0.76 or 0.8 and cover it, since `SLOTS` puts feet after trousers.
  ridingTrousers: (main: Tone, leather: Tone) => ({
    trunk: [trousers(main)],
    leg: legs(main, [0, 0.42, leather, 'back'], [0.86, 0.95, leather]),
  }),
  clinicTrousers: (main: Tone, seam: Tone) => ({ trunk: [trousers(main)], leg: legs(main, [0, 0.95, seam, 'out']) }),
  mechanicTrousers: (main: Tone, patches: Tone) => ({
    trunk: [trousers(main)],
    leg: legs(main, [0.16, 0.36, patches, 'out'], [0.44, 0.56, patches, 'front']),
  }),
  runningTrousers: (main: Tone, stripe: Tone) => ({
    trunk: [trousers(main)],
    leg: legs(main, [0.72, 0.78, stripe]),
    bulk: 0.4,
  }),
  sealedTrousers: (main: Tone, knee: Tone, tape: Tone) => ({
    trunk: [trousers(main)],
    leg: legs(main, [0.42, 0.58, knee, 'front'], [0.87, 0.95, tape]),
    bulk: 0.8,
  }),
  wideTrousers: (main: Tone) => ({ trunk: [trousers(main)], leg: legs(main), bulk: 1.5 }),

  // Head
  cap: (main: Tone, brim: Tone) => ({ hat: ['cap', main, brim] }),
  goggles: () => ({ face: ['goggles'] }),
  surgicalMask: () => ({ face: ['mask', 'stain'] }),
  weldingHood: (main: Tone, pane: Tone) => ({ hat: ['weldingHood', main, pane] }),
  respirator: () => ({ face: ['respirator'] }),
  filterMask: () => ({ face: ['mask', 'filter'] }),
  kabuto: (main: Tone, crest: Tone) => ({ hat: ['kabuto', main, crest] }),

  // Feet
  boots: (main: Tone, trim: Tone) => boots(main, 0.76, trim),
  sneakers: (main: Tone, rim: Tone) => ({ foot: main, leg: [[0.95, 1, rim]] }),
  sabatons: (main: Tone, trim: Tone) => boots(main, 0.8, trim),
  cityBoots: (main: Tone, trim: Tone) => boots(main, 0.8, trim),

  // Back
  pack: pack('pack'),
  case: pack('case'),
  tank: pack('tank'),
  sack: pack('sack'),
  banner: pack('banner'),
  quiver: (main: Tone, sling: Tone) => ({ back: ['quiver', main, sling], trunk: [strap(of[sling])] }),
  shield: (main: Tone, rim: Tone) => ({ back: ['shield', main, rim] }),

  // Hands and forearms
  workGloves: gloves(0.92),
  thinGloves: gloves(0.9),
  plateGloves: gloves(0.9, 0.5),
  gauntlets: (main: Tone, edge: Tone) => ({
    hand: main,
    arm: [
      [0.76, 1, main],
      [0.76, 0.81, edge],
    ],
    bulk: 0.2,
  }),
  bracers: (leather: Tone, nails: Tone) => ({
    arm: [
      [0.6, 0.92, leather],
      [0.73, 0.78, nails],
    ],
    bulk: 0.7,
  }),
  // The three rings of herbs are 0.03 wide and 0.1 apart, all inside the wrap.
  wrap: (main: Tone, herbs: Tone) => ({
    arm: [
      [0.58, 0.94, main],
      [0.66, 0.69, herbs],
      [0.76, 0.79, herbs],
      [0.86, 0.89, herbs],
    ],
    bulk: 0.5,
  }),
  splints: (main: Tone) => ({ arm: [[0.54, 0.94, main]], bulk: 0.6 }),

  // Belt and what hangs from it
  toolBelt: (leather: Tone, buckle: Tone) => ({
    trunk: [belt(of[leather], of[buckle])],
    hip: [
      [0.1, leather, 2, 2.4],
      [0.9, leather, 2, 2.4],
    ],
    bulk: 0.8,
  }),
  sash: (main: Tone, clasp: Tone) => ({ trunk: [belt(of[main], of[clasp])], bulk: 1.3 }),
  bar: (main: Tone) => hip(0.74, main, 0.8, 7, 5),
  instrumentCase: (main: Tone) => hip(0.78, main, 2.6, 3),
  vials: (main: Tone) => hip(0.78, main, 2.6, 3),
  careKit: (main: Tone) => hip(0.76, main, 2, 3.4),
  sling: (main: Tone) => ({ trunk: [strap(of[main])], bulk: 0.6 }),
  remote: (main: Tone) => hip(0.24, main, 1.4, 2.4),
  rattle: (main: Tone) => hip(0.76, main, 1.8, 2),
  flask: (main: Tone) => hip(0.26, main, 1.6, 3),
  badge: (main: Tone) => ({ trunk: [badge(of[main])], bulk: 0.8 }),
  keys: (main: Tone) => hip(0.2, main, 1, 2, 3.4),
  cord: (main: Tone) => ({ arm: [[0.9, 0.98, main]], bulk: 0.5 }),
  // `_stone` isn't drawn, but it has to keep its place: colours are passed by position, and the
  // cord is the third.
  amulet: (metal: Tone, _stone: Tone, cord: Tone) => ({ trunk: [pendant(metal, cord)], bulk: 0.6 }),
  tassel: (main: Tone) => hip(0.1, main, 1, 2.4, 3),
  manual: (main: Tone) => hip(0.3, main, 2, 2.6),
  map: (main: Tone) => hip(0.7, main, 2, 2.4),
  scroll: (main: Tone) => hip(0.3, main, 2, 2.4),
};

function tailored(id: string, { cut, colours }: WornThing): Wear {
  const make = CUTS[cut];
  // `length` counts parameters up to the first one with a default value. A pack therefore needs
  // two colours and may have three, and gloves need one. A `kabuto` with one colour fails here,
  // where it would otherwise get `undefined` as its crest. Surplus colours pass the check. As the
  // wardrobe is built on loading, one bad row stops the import.
  if (colours.length < make.length)
    throw new Error(`${id} has ${colours.length} colours: a ${cut} takes ${make.length}`);
  return make(...colours);
}

/**
 * Gear sets are spread last, so they win if an item has the same id. The index type hides missing
 * ids: an unknown one gives `undefined`.
 */
export const WARDROBE: Readonly<Record<string, Wear>> = {
  ...Object.fromEntries(Object.entries(WORN_THINGS).map(([id, thing]) => [id, tailored(id, thing)])),
  ...OUTER_GEAR,
};
