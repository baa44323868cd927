/*
 * Maps the name of each wearable to a Wear, the description from which it is drawn; nothing is
 * drawn here. Small makers build the parts that recur: trunk layers are functions from a place on
 * the trunk to a ramp, or to undefined where they paint nothing, while limbs are lists of bands.
 * The four gear sets come from one template that is filled with tones and a few shapes by name.
 * All of it is built once, when the module loads, so the makers and GEAR_SETS must stand above
 * WARDROBE.
 */
import type { Tone } from '../kit/palette.ts';
import { of } from '../kit/palette.ts';
import type { Layer } from './look.ts';
import type { Band, Wear } from './rig-pieces.ts';
import { badge, belt, buttons, collar, hiVis, plate, pouches, strap, vest } from './wardrobe.ts';

/** What everything that can be worn looks like on a body. Materials are named as on the items' icons. */

const cloth =
  (tone: Tone): Layer =>
  (height) =>
    height > 0.04 ? of[tone] : undefined;

/** Open over the shirt as far down as `to`. */
const zipped =
  (tone: Tone, line: Tone, to = 0.62): Layer =>
  (height, side, front) => {
    // Heights below 0 stay free, so a zipped jacket ends at the foot of the trunk; a coat that
    // goes further down needs a hem as well.
    if (height < 0) return undefined;
    // The opening is a V that widens upwards: with `to` at 0.62, it reaches 0.14 to either side at
    // height 0.82. It has to be tested before the zip, or the line would run on up through the
    // open part.
    if (front > 0.2 && height > to && Math.abs(side) < (height - to) * 0.7) return undefined;
    return front > 0.3 && Math.abs(side) < 0.05 ? of[line] : of[tone];
  };

/**
 * Only the lowest strip of the trunk belongs to trousers; the rest of them is leg bands. There is
 * no lower limit, so heights below 0 are painted too.
 */
const trousers =
  (tone: Tone): Layer =>
  (height) =>
    height < 0.09 ? of[tone] : undefined;

/**
 * Two strips on the front, centred 0.55 to either side and 0.2 wide, so each covers 0.45 to 0.65.
 * The back gets none.
 */
const straps =
  (tone: Tone): Layer =>
  (height, side, front) =>
    front > 0 && height > 0.22 && Math.abs(Math.abs(side) - 0.55) < 0.1 ? of[tone] : undefined;

/**
 * The pendant hangs on the front between heights 0.51 and 0.65, on a cord that spreads towards the
 * shoulders.
 */
const pendant =
  (tone: Tone, cord: Tone): Layer =>
  (height, side, front) => {
    if (front < 0.2) return undefined;
    // Pendant and cord overlap between 0.62 and 0.65; testing the pendant first keeps the cord
    // behind it.
    if (Math.abs(height - 0.58) < 0.07 && Math.abs(side) < 0.15) return of[tone];
    // Each half of the cord moves outwards with height: at 0.9 its middle is 0.33 from the centre,
    // and it covers 0.27 to 0.39.
    return height > 0.62 && Math.abs(Math.abs(side) - (height - 0.6) * 1.1) < 0.06 ? of[cord] : undefined;
  };

/**
 * The cuff shares the last tenth with the sleeve and must come second, because banded takes the
 * last band that matches. By default it runs from 0.87 to 0.97. Bands that a caller appends lie
 * over both.
 */
const sleeves = (tone: Tone, cuff: Tone = tone, to = 0.97): Band[] => [
  [0, to, tone],
  [to - 0.1, to, cuff],
];
/**
 * The base stops at 0.95, just short of the ankle. Extra bands follow it, so they win wherever
 * they overlap it.
 */
const legs = (tone: Tone, ...more: Band[]): Band[] => [[0, 0.95, tone], ...more];
/**
 * The shaft runs from `from` down to the ankle, and the trim covers its top 0.05: from 0.76, that
 * is 0.76 to 0.81. Without a trim tone the second band has the colour of the first and does not
 * show.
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
 * A single thing on the belt. Turns mirror each other around 0.5, so 0.22 and 0.78 are the same
 * place on opposite sides. `low` stays undefined when it is left out.
 */
const hip = (turn: number, tone: Tone, wide: number, high: number, low?: number): Wear => ({
  hip: [[turn, tone, wide, high, low]],
});

/**
 * Tones by role, the same for each piece of a set. A new entry here is not enough: WARDROBE must
 * also spread set() with its name.
 */
export const GEAR_SETS: Record<string, readonly [main: Tone, trim: Tone, dark: Tone]> = {
  freight: ['orange', 'slate', 'coal'],
  campus: ['jade', 'bone', 'coal'],
  airport: ['sky', 'amber', 'navy'],
  civic: ['violet', 'silver', 'coal'],
};

/**
 * Shapes are chosen by comparing the name, and the last branch takes whatever is left: a further
 * set would get a riot helmet, a plate and a pack unless it is named in those choices.
 */
function set(name: string): Record<string, Wear> {
  // A name that GEAR_SETS lacks throws here, and so while the module loads.
  const [main, trim, dark] = GEAR_SETS[name]!;
  const pieces: Record<string, Wear> = {
    head: {
      hat: [
        name === 'freight' ? 'hardhat' : name === 'campus' ? 'helmet' : name === 'airport' ? 'peaked' : 'riot',
        main,
        trim,
      ],
    },
    armor: {
      trunk: [
        cloth(dark),
        name === 'freight' ? hiVis(of[main]) : plate(of[main], of[trim]),
        ...(name === 'civic' ? [badge(of.amber)] : []),
      ],
      arm: [
        [0, 0.46, dark],
        [0, 0.2, main],
        [0.2, 0.25, trim],
      ],
      bulk: 0.9,
    },
    hands: { hand: dark, arm: [[0.9, 1, trim]], bulk: 0.5 },
    arms: {
      arm: [
        [0.56, 0.92, main],
        [0.56, 0.61, trim],
        [0.87, 0.92, trim],
      ],
      bulk: 0.8,
    },
    belt: {
      trunk: [belt(of[dark], of[trim])],
      hip: [
        [0.22, dark, 2, 2.2],
        [0.78, dark, 2, 2.2],
      ],
      bulk: 0.9,
    },
    pants: {
      trunk: [trousers(dark)],
      leg: legs(dark, [0.1, 0.36, main, 'out'], [0.43, 0.58, main, 'front'], [0.43, 0.46, trim, 'front']),
      bulk: 0.5,
    },
    feet: boots(dark, 0.72, main),
    bag: {
      back: [name === 'freight' ? 'case' : name === 'airport' ? 'frame' : 'pack', main, trim],
      trunk: [straps(trim)],
    },
  };
  // Keys join set and slot, as in 'gear-freight-head'. The slots are spelled as in SLOTS; a set
  // has no accessory, charm, tool, book or weapon.
  return Object.fromEntries(Object.entries(pieces).map(([slot, wear]) => [`gear-${name}-${slot}`, wear]));
}

/** Trousers under coats, gloves over sleeves: the order in which slots lie over each other. */
export const SLOTS = [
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
 * In arm and leg the order of bands matters, wide ones first and details after. At 0.71 on the leg
 * of sakuraPants navy, slate and rose all match, and rose shows because it is last; put before
 * slate, it would vanish. The sets are spread in at the end, so they would replace an entry above
 * that had the same key. A name that is not listed gives undefined.
 */
export const WARDROBE: Record<string, Wear> = {
  // Torso
  jacket: { trunk: [zipped('slate', 'silver', 0.78), collar(of.coal)], arm: sleeves('slate', 'coal'), bulk: 0.7 },
  vest: { trunk: [vest(of.olive, 0), buttons(of.khaki), pouches(of.moss)], bulk: 1.2 },
  hunterJacket: {
    trunk: [zipped('olive', 'umber', 0.7), (height) => (height > 0.84 ? of.umber : undefined), pouches(of.khaki)],
    arm: [...sleeves('olive', 'umber'), [0, 0.14, 'umber'], [0.45, 0.58, 'umber', 'back']],
    bulk: 0.8,
  },
  darkHood: {
    trunk: [
      cloth('coal'),
      (height, side, front) => (height > 0.8 && front < 0.2 ? of.asphalt : undefined),
      (height, side, front) =>
        front > 0.4 && height > 0.2 && height < 0.38 && Math.abs(side) < 0.5 ? of.asphalt : undefined,
    ],
    arm: sleeves('coal', 'asphalt'),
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
      (height) => (height > 0.16 && height < 0.8 ? (Math.floor(height * 14) % 2 ? of.navy : of.rose) : undefined),
      (height, side, front) => (front > 0.3 && Math.hypot(side, (height - 0.66) * 2) < 0.26 ? of.amber : undefined),
    ],
    hem: [0.3, 1.2, 'navy'],
    arm: [
      [0, 0.4, 'navy'],
      [0.08, 0.12, 'rose'],
      [0.2, 0.24, 'rose'],
      [0.32, 0.36, 'rose'],
    ],
    bulk: 1.5,
  },
  'fashion:bomber': {
    trunk: [zipped('moss', 'amber', 0.7), collar(of.umber), (height) => (height < 0.14 ? of.umber : undefined)],
    arm: sleeves('moss', 'umber'),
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
      [0, 0.9, 'coal'],
      [0, 0.9, 'steel', 'out'],
    ],
    bulk: 0.15,
  },
  resistantTrousers: {
    trunk: [trousers('moss')],
    leg: legs('moss', [0.42, 0.58, 'khaki', 'front'], [0.87, 0.95, 'silver']),
    bulk: 0.8,
  },
  sakuraPants: {
    trunk: [trousers('navy')],
    leg: legs('navy', [0.46, 0.5, 'rose'], [0.7, 0.9, 'slate'], [0.7, 0.73, 'rose']),
    bulk: 1.1,
  },

  // Head
  cap: { hat: ['cap', 'olive', 'moss'] },
  'fashion:fieldCap': { hat: ['cap', 'brick', 'coal'] },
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
  'fashion:cityBoots': boots('coal', 0.8, 'amber'),

  // Back
  backpack: { back: ['pack', 'sand', 'umber'], trunk: [straps('khaki')] },
  patchedPack: { back: ['pack', 'khaki', 'umber'], trunk: [straps('umber')] },
  medicalBag: { back: ['case', 'bone', 'coral'], trunk: [straps('plaster')] },
  batteryHarness: { back: ['tank', 'moss', 'coal'], trunk: [straps('coal')] },
  silentBag: { back: ['pack', 'asphalt', 'coal'], trunk: [straps('coal')] },
  explorerPack2: { back: ['sack', 'olive', 'umber'], trunk: [straps('umber')] },
  sakuraBag: { back: ['case', 'navy', 'rose'], trunk: [straps('rose')] },
  goldPouch5: { back: ['quiver', 'amber', 'umber'], trunk: [strap(of.umber)] },
  goldPouch10: { back: ['sack', 'amber', 'umber'], trunk: [straps('umber')] },
  'fashion:canvasBag': { back: ['pack', 'teal', 'bone'], trunk: [straps('bone')] },

  // Hands and forearms
  scavengerGloves: { hand: 'khaki', arm: [[0.92, 1, 'umber']], bulk: 0.4 },
  doubleGloves: { hand: 'jade', arm: [[0.9, 1, 'teal']], bulk: 0.4 },
  insulatedGloves: {
    hand: 'rust',
    arm: [
      [0.74, 1, 'rust'],
      [0.74, 0.79, 'orange'],
    ],
    bulk: 0.8,
  },
  sakuraHands: { hand: 'navy', arm: [[0.88, 1, 'rose']], bulk: 0.5 },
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
    arm: [
      [0.54, 0.94, 'navy'],
      [0.62, 0.65, 'rose'],
      [0.74, 0.77, 'rose'],
      [0.86, 0.89, 'rose'],
    ],
    bulk: 0.9,
  },

  // Belt and what hangs from it
  toolBelt: {
    trunk: [belt(of.wood, of.silver)],
    hip: [
      [0.16, 'wood', 2, 2.4],
      [0.84, 'wood', 2, 2.4],
    ],
    bulk: 0.8,
  },
  sakuraBelt: { trunk: [belt(of.rose, of.amber)], bulk: 1.3 },
  wrappedCrowbar: hip(0.74, 'steel', 0.8, 7, 5),
  sterileCase: hip(0.78, 'silver', 2.6, 3),
  sampleKit: hip(0.78, 'teal', 2.6, 3),
  sakuraTool: hip(0.76, 'rose', 2, 3.4),
  'gear-civicShield': { back: ['case', 'denim', 'amber'] },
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

  ...set('freight'),
  ...set('campus'),
  ...set('airport'),
  ...set('civic'),
};
