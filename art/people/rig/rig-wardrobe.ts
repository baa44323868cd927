import type { EquipmentKind } from '../../../shared/types/item.ts';
import type { Tone } from '../../kit/palette.ts';
import { of } from '../../kit/palette.ts';
import type { Layer } from '../look.ts';
import type { Band, Wear } from './rig-pieces.ts';
import { badge, belt, buttons, collar, plate, pouches, strap, vest } from '../worn/wardrobe.ts';

/** What everything that can be worn looks like on a body. Materials are named as on the items' icons. */

const cloth =
  (tone: Tone): Layer =>
  (height) =>
    height > 0.04 ? of[tone] : undefined;

/** Open over the shirt as far down as `to`. */
const zipped =
  (tone: Tone, line: Tone, to = 0.62): Layer =>
  (height, side, front) => {
    if (height < 0) return undefined;
    if (front > 0.2 && height > to && Math.abs(side) < (height - to) * 0.7) return undefined;
    return front > 0.3 && Math.abs(side) < 0.05 ? of[line] : of[tone];
  };

const trousers =
  (tone: Tone): Layer =>
  (height) =>
    height < 0.09 ? of[tone] : undefined;

const straps =
  (tone: Tone): Layer =>
  (height, side, front) =>
    front > 0 && height > 0.22 && Math.abs(Math.abs(side) - 0.55) < 0.1 ? of[tone] : undefined;

const pendant =
  (tone: Tone, cord: Tone): Layer =>
  (height, side, front) => {
    if (front < 0.2) return undefined;
    if (Math.abs(height - 0.58) < 0.07 && Math.abs(side) < 0.15) return of[tone];
    return height > 0.62 && Math.abs(Math.abs(side) - (height - 0.6) * 1.1) < 0.06 ? of[cord] : undefined;
  };

const sleeves = (tone: Tone, cuff: Tone = tone, to = 0.97): Band[] => [
  [0, to, tone],
  [to - 0.1, to, cuff],
];
/** Down to the elbow: the forearm is left to bracers. */
const shortSleeves = (tone: Tone): Band[] => [[0, 0.5, tone]];
const legs = (tone: Tone, ...more: Band[]): Band[] => [[0, 0.95, tone], ...more];
const boots = (tone: Tone, from = 0.74, trim: Tone = tone): Wear => ({
  foot: tone,
  leg: [
    [from, 1, tone],
    [from, from + 0.05, trim],
  ],
  bulk: 0.7,
});
const hip = (turn: number, tone: Tone, wide: number, high: number, low?: number): Wear => ({
  hip: [[turn, tone, wide, high, low]],
});

/** What is seen of a trunk from the front alone. */
const ahead =
  (layer: Layer): Layer =>
  (height, side, front) =>
    front > 0.2 ? layer(height, side, front) : undefined;

const across =
  (tone: Tone, from: number, to: number): Layer =>
  (height) =>
    height >= from && height < to ? of[tone] : undefined;

/** A patch on the chest: where its middle is, and half its size. */
const patch = (tone: Tone, middle: readonly [height: number, side: number], high: number, wide: number): Layer =>
  ahead((height, side) =>
    Math.abs(height - middle[0]) < high && Math.abs(side - middle[1]) < wide ? of[tone] : undefined,
  );

/** The gear of the outer districts; main tone and trim are those of its helmet and pack. */
export const GEAR_SETS: Record<string, readonly [main: Tone, trim: Tone, dark: Tone]> = {
  freight: ['orange', 'slate', 'slate'],
  campus: ['jade', 'bone', 'bone'],
  airport: ['sky', 'amber', 'navy'],
  civic: ['violet', 'silver', 'coal'],
};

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

const OUTER_GEAR = Object.fromEntries(
  Object.entries(SET_PIECES).flatMap(([set, pieces]) =>
    Object.entries(pieces).map(([slot, wear]) => [`gear-${set}-${slot}`, wear]),
  ),
);

/** Trousers under coats, gloves over sleeves: the order in which slots lie over each other. */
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

export const WARDROBE: Record<string, Wear> = {
  // Torso
  jacket: { trunk: [zipped('slate', 'silver', 0.78), collar(of.coal)], arm: sleeves('slate', 'coal'), bulk: 0.7 },
  vest: { trunk: [vest(of.olive, 0), buttons(of.khaki), pouches(of.moss)], bulk: 1.2 },
  hunterJacket: {
    trunk: [zipped('olive', 'umber', 0.7), (height) => (height > 0.84 ? of.umber : undefined), pouches(of.khaki)],
    arm: [...sleeves('olive', 'umber'), [0, 0.14, 'umber'], [0.45, 0.58, 'umber', 'back']],
    bulk: 0.8,
  },
  /** The hood hangs down the back, its cords down the chest. */
  darkHood: {
    trunk: [
      cloth('asphalt'),
      patch('coal', [0.26, 0], 0.1, 0.5),
      (height, side, front) =>
        height > (front > 0.2 ? 0.86 : 0.5 + Math.abs(side) ** 2 * 0.5)
          ? front < 0 && height < 0.62
            ? of.asphalt
            : of.coal
          : undefined,
      ahead((height, side) =>
        height > 0.5 && height < 0.86 && Math.abs(Math.abs(side) - 0.26) < 0.07 ? of.bone : undefined,
      ),
    ],
    arm: sleeves('asphalt', 'coal'),
    bulk: 0.9,
  },
  tapedRaincoat: {
    trunk: [cloth('ochre'), buttons(of.umber), collar(of.amber), strap(of.silver)],
    hem: [0.42, 0.8, 'ochre'],
    arm: [...sleeves('ochre', 'amber'), [0.3, 0.36, 'silver']],
    bulk: 0.9,
  },
  restoredArmor: {
    trunk: [vest(of.coal, 0), plate(of.iron, of.steel)],
    arm: [
      [0, 0.13, 'iron'],
      [0.13, 0.16, 'steel'],
    ],
    bulk: 1.4,
  },
  sakuraArmor: {
    trunk: [
      cloth('navy'),
      across('rose', 0.08, 0.2),
      ahead((height, side) => (Math.hypot(side * 1.1, (height - 0.58) * 1.7) < 0.34 ? of.amber : undefined)),
    ],
    hem: [0.3, 1.2, 'navy'],
    arm: [
      [0, 0.56, 'plum'],
      [0.56, 0.94, 'rose'],
    ],
    shoulder: ['slab', 'rose', 'navy'],
    bulk: 1.5,
  },
  'fashion:bomber': {
    trunk: [zipped('denim', 'silver', 0.74), across('steel', 0.08, 0.18), collar(of.steel)],
    arm: sleeves('denim', 'steel'),
    bulk: 1,
  },

  // Legs
  patchedTrousers: {
    trunk: [trousers('asphalt')],
    leg: legs('asphalt', [0.42, 0.56, 'denim', 'front'], [0.2, 0.3, 'khaki', 'out']),
  },
  rubberWorkTrousers: { trunk: [trousers('umber')], leg: legs('umber', [0.42, 0.9, 'wood', 'front']), bulk: 0.5 },
  fieldArmorTrousers: {
    trunk: [trousers('slate')],
    leg: legs('slate', [0.12, 0.34, 'iron', 'front'], [0.42, 0.58, 'steel', 'front'], [0.36, 0.39, 'coal']),
    bulk: 0.6,
  },
  scavengerTrousers: {
    trunk: [trousers('olive'), belt(of.sand)],
    leg: legs('olive', [0.2, 0.4, 'moss', 'out']),
    bulk: 0.9,
  },
  hunterTrousers: { trunk: [trousers('coal')], leg: legs('coal', [0, 0.42, 'umber', 'back'], [0.86, 0.95, 'umber']) },
  medicTrousers: { trunk: [trousers('plaster')], leg: legs('plaster', [0, 0.95, 'paper', 'out']) },
  engineerTrousers: {
    trunk: [trousers('denim')],
    leg: legs('denim', [0.16, 0.36, 'navy', 'out'], [0.44, 0.56, 'navy', 'front']),
  },
  runnerTrousers: {
    trunk: [trousers('coal')],
    leg: [
      [0, 0.95, 'coal'],
      [0.72, 0.78, 'silver'],
    ],
    bulk: 0.4,
  },
  resistantTrousers: {
    trunk: [trousers('moss')],
    leg: legs('moss', [0.42, 0.58, 'khaki', 'front'], [0.87, 0.95, 'silver']),
    bulk: 0.8,
  },
  sakuraPants: { trunk: [trousers('plum')], leg: legs('plum'), bulk: 1.5 },

  // Head
  cap: { hat: ['cap', 'olive', 'moss'] },
  'fashion:fieldCap': { hat: ['cap', 'moss', 'olive'] },
  dustGoggles: { face: ['goggles'] },
  bloodMask: { face: ['mask', 'stain'] },
  weldingMask: { hat: ['weldingHood', 'asphalt', 'moss'] },
  oldRespirator: { face: ['respirator'] },
  filterMask: { face: ['mask', 'filter'] },
  sakuraHead: { hat: ['kabuto', 'navy', 'amber'] },

  // Feet
  boots: boots('wood', 0.76, 'ochre'),
  rubbleBoots: boots('umber', 0.76, 'khaki'),
  rubberSneakers: { foot: 'steel', leg: [[0.95, 1, 'silver']] },
  sakuraFeet: boots('navy', 0.8, 'rose'),
  'fashion:cityBoots': boots('umber', 0.8, 'coal'),

  // Back
  backpack: { back: ['pack', 'sand', 'umber'], trunk: [straps('khaki')] },
  patchedPack: { back: ['pack', 'khaki', 'umber'], trunk: [straps('umber')] },
  medicalBag: { back: ['case', 'bone', 'coral'], trunk: [straps('plaster')] },
  batteryHarness: { back: ['tank', 'moss', 'coal'], trunk: [straps('coal')] },
  silentBag: { back: ['pack', 'asphalt', 'coal'], trunk: [straps('coal')] },
  explorerPack2: { back: ['sack', 'olive', 'umber'], trunk: [straps('umber')] },
  sakuraBag: { back: ['banner', 'navy', 'rose'], trunk: [straps('rose')] },
  goldPouch5: { back: ['quiver', 'amber', 'umber'], trunk: [strap(of.umber)] },
  goldPouch10: { back: ['sack', 'amber', 'umber'], trunk: [straps('umber')] },
  'fashion:canvasBag': { back: ['pack', 'olive', 'khaki'], trunk: [straps('khaki')] },

  // Hands and forearms
  scavengerGloves: { hand: 'khaki', arm: [[0.92, 1, 'umber']], bulk: 0.4 },
  doubleGloves: { hand: 'jade', arm: [[0.9, 1, 'teal']], bulk: 0.4 },
  insulatedGloves: {
    hand: 'rust',
    arm: [
      [0.76, 1, 'rust'],
      [0.76, 0.81, 'orange'],
    ],
    bulk: 0.2,
  },
  sakuraHands: { hand: 'rose', arm: [[0.9, 1, 'rose']], bulk: 0.5 },
  nailBracers: {
    arm: [
      [0.6, 0.92, 'umber'],
      [0.73, 0.78, 'silver'],
    ],
    bulk: 0.7,
  },
  herbalWrap: {
    arm: [
      [0.58, 0.94, 'khaki'],
      [0.66, 0.69, 'leaf'],
      [0.76, 0.79, 'leaf'],
      [0.86, 0.89, 'leaf'],
    ],
    bulk: 0.5,
  },
  sakuraArms: {
    arm: [[0.54, 0.94, 'rose']],
    bulk: 0.6,
  },

  // Belt and what hangs from it
  toolBelt: {
    trunk: [belt(of.wood, of.silver)],
    hip: [
      [0.1, 'wood', 2, 2.4],
      [0.9, 'wood', 2, 2.4],
    ],
    bulk: 0.8,
  },
  sakuraBelt: { trunk: [belt(of.rose, of.amber)], bulk: 1.3 },
  wrappedCrowbar: hip(0.74, 'steel', 0.8, 7, 5),
  sterileCase: hip(0.78, 'silver', 2.6, 3),
  sampleKit: hip(0.78, 'teal', 2.6, 3),
  sakuraTool: hip(0.76, 'rose', 2, 3.4),
  'gear-civicShield': { back: ['shield', 'violet', 'silver'] },
  weaponSling: { trunk: [strap(of.khaki)], bulk: 0.6 },
  trapRemote: hip(0.24, 'iron', 1.4, 2.4),
  noiseLure: hip(0.76, 'orange', 1.8, 2),
  filterFlask: hip(0.26, 'jade', 1.6, 3),
  sakuraAccessory: { trunk: [badge(of.rose)], bulk: 0.8 },
  oldShopKeys: hip(0.2, 'amber', 1, 2, 3.4),
  sacredCord: { arm: [[0.9, 0.98, 'bone']], bulk: 0.5 },
  panicAmulet: { trunk: [pendant('amber', 'coal')], bulk: 0.6 },
  sakuraCharm: hip(0.1, 'rose', 1, 2.4, 3),
  'gear-riverCharm': { trunk: [pendant('teal', 'bone')], bulk: 0.6 },
  medicalManual: hip(0.3, 'moss', 2, 2.6),
  shortcutMap: hip(0.7, 'bone', 2, 2.4),
  'gear-metroManual': hip(0.3, 'violet', 2, 2.6),
  sakuraBook: hip(0.3, 'rose', 2, 2.4),

  ...OUTER_GEAR,
};
