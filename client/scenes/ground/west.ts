/*
 * Builds the tables that tell how the ground of eight districts looks: what lies scattered about,
 * which lines are painted on it, what fills the plots and which pictures have a fixed place. All
 * of it is data computed once when the module loads; nothing is drawn here. Small helpers turn a
 * count, a box or a spacing into picture names or line coordinates, shared lists hold what several
 * districts have in common, and WEST spreads both into one table per district. Markings and the
 * pictures placed on them use the same coordinates, so they have to be moved together.
 */
import type { Box } from '../../../shared/districts/footprint.ts';
import type { GroundTable, Lines, Plot, Scatter } from './table.ts';

/** The ground of the port and of the districts beyond it. */

const numbered = (name: string, count: number): string[] => Array.from({ length: count }, (_, i) => `${name}-${i + 1}`);

/**
 * Holds crack-1 to crack-4, as numbered counts from 1. All eight districts use this list, with
 * every ranging from 16 in the port to 26 on the roads of donmueang.
 */
const CRACKS = numbered('crack', 4);
/**
 * Laid on kerbs in five districts; rangsit alone also puts it on roads, with every at 30 instead
 * of 8.
 */
const LITTER = numbered('litter', 4);
/**
 * Has to be declared before FALLEN, which reads it while the module loads. Through FALLEN the
 * tufts reach the roads of all eight districts, so a district adds its own entry for other ground,
 * such as the kerbs in latkrabang.
 */
const TUFTS = numbered('tufts', 4);
const PUDDLES = numbered('puddle', 4);
const BLOOD = numbered('blood', 2);

/** Litter and plants of all abandoned districts. */
const FALLEN: readonly Scatter[] = [
  { strewn: numbered('scorch', 3), on: 'road', every: 140 },
  { strewn: TUFTS, on: 'road', every: 16 },
  { strewn: numbered('belongings', 3), on: 'road', every: 36 },
  { strewn: numbered('belongings', 3), on: 'kerb', every: 26 },
  { strewn: numbered('tape', 2), on: 'kerb', every: 40 },
];

/**
 * The house of the general plot in all eight districts, so a change here affects them all at once.
 * Single buildings get other values under plots, such as 2.2 and 2.6 for port-radio-relay. The
 * object is shared, not copied; as const makes the compiler refuse writes to it.
 */
const WINGS = { wings: [1.45, 1.45] } as const;
/** Detached buildings in the far half of their plot. */
const BLOCK = { house: { block: [3.7, 3.2] } } as const;

/**
 * The last two hex digits are the opacity: 70 is 112 of 255, about 44 percent, so the ground shows
 * through the paint. Without them the lines would be opaque.
 */
const YELLOW = '#d2ad5270';
/**
 * With 60, which is 96 of 255 or about 38 percent, a little fainter than YELLOW. The dock lines in
 * latkrabang use it.
 */
const WHITE = '#d0d2ca60';

/** The outline of an oval, in short straight pieces. */
function oval([x, y, w, h]: Box, inset: number, pieces = 72): Lines['lines'] {
  // Gives point i of the outline, starting at the right-hand end and reaching it again at i =
  // pieces. For the box [16, 17, 26, 13] with inset 0.1 the centre is 29, 23.5 and the radii are
  // 12.9 and 6.4, so point 0 is 41.9, 23.5.
  const at = (i: number): readonly [number, number] => {
    const turn = (i / pieces) * Math.PI * 2;
    // The inset is taken off both radii and leaves the centre in place, so calls with the same box
    // give lines inside one another: 0.1, 0.75 and 1.4 make the three of the running track. It has
    // to stay below half the shorter side, or a radius turns negative and the oval grows again.
    return [x + w / 2 + (w / 2 - inset) * Math.cos(turn), y + h / 2 + (h / 2 - inset) * Math.sin(turn)];
  };
  // Each piece ends where the next one starts. The last ends at i = pieces, a full turn, which
  // closes the outline apart from rounding.
  return Array.from({ length: pieces }, (_, i) => [...at(i), ...at(i + 1)]);
}

/**
 * Takes a box as corner and size but returns lines from point to point: the port's [15.5, 17.5,
 * 20, 8] becomes a rectangle from 15.5, 17.5 to 35.5, 25.5. Like rungs, railway and platforms this
 * is a const and not a hoisted function, so it has to stand above WEST, which calls it while
 * loading.
 */
const frame = ([x, y, w, h]: Box): Lines['lines'] => [
  [x, y, x + w, y],
  [x + w, y, x + w, y + h],
  [x + w, y + h, x, y + h],
  [x, y + h, x, y],
];

/** Parallel lines, such as parking bays and sleepers. */
const rungs = (count: number, [x, y, toX, toY]: Lines['lines'][number], dx: number, dy: number): Lines['lines'] =>
  Array.from({ length: count }, (_, i) => [x + i * dx, y + i * dy, toX + i * dx, toY + i * dy]);

/** Railway tracks along x. */
const railway = (y: number, to: number, gauge = 0.62): Lines[] => [
  { lines: [[0, y, to, y]], colour: '#3b352c70', width: gauge + 0.9 },
  { lines: [[0, y, to, y]], colour: '#4a3a30e0', width: gauge + 0.5, dash: 0.2, gap: 0.32 },
  ...[-gauge / 2, gauge / 2].flatMap((side): Lines[] => [
    { lines: [[0, y + side + 0.03, to, y + side + 0.03]], colour: '#15171dc0', width: 0.1 },
    { lines: [[0, y + side, to, y + side]], colour: '#98a0a4d0', width: 0.05 },
  ]),
];

/**
 * Each y becomes a line from x 0 to 56, the length given to the tracks of bangkoknoi too. There
 * the grey band at 28.3 is 1.7 wide and ends at 29.15, while the bed of the track at 30.2 is 0.7 +
 * 0.9 = 1.6 wide and starts at 29.4, so they don't overlap. The yellow line at 28.85 lies inside
 * the band, towards the track. The second platform keeps the same distance of 1.9 from its track
 * at 48.
 */
const platforms = (...ys: number[]): Lines['lines'] => ys.map((y) => [0, y, 56, y]);

/**
 * Used by the port alone; the other districts write their general plot inside their table. A name
 * may be repeated to give it a larger share of a list: three of the four fence entries are whole
 * wire and one is torn, while each of the eight goods appears once. In latkrabang pallets and
 * crates are listed twice.
 */
const PORT_PLOT: Plot = {
  house: WINGS,
  floor: numbered('concrete', 3),
  fence: ['wire', 'wire', 'wire', 'wire-torn'],
  kerb: ['kerb'],
  goods: ['box-rust', 'box-teal', 'box-denim', 'box-ochre', 'drums-teal', 'crates', 'pallets', 'tyres'],
  full: 0.8,
};

/**
 * Five names with two variants each, so ten pictures from mat-blue-1 to awning-teal-2. All four
 * market rows share the list, each limited to a box 26 wide and 1 high: the row at 19 covers x 17
 * to 43 and y 19 to 20.
 */
const MATS = ['mat-blue', 'mat-red', 'mat-green', 'awning-red', 'awning-teal'].flatMap((name) => numbered(name, 2));

/** Rows of market mats. */
const MARKET_ROWS = [19, 23, 27, 30].map((y) => ({
  strewn: MATS,
  on: 'open' as const,
  every: 3.4,
  within: [17, y, 26, 1] as const,
}));

/**
 * Pieces of the deck from high x to low, with distances growing from 3.4 between the first two to
 * 16 before the last. The order matters: latkrabang picks the picture by index, i % 3 + 1, giving
 * deck-1, deck-2, deck-3 and deck-1 again, so an entry inserted in the middle changes the picture
 * of all that follow. as const keeps each entry a pair, which lets x and y be read without the !
 * that the hazard signs of pathumthani need.
 */
const FALLEN_ROAD = [
  [54, 22.4],
  [50.6, 21.9],
  [46.9, 22.6],
  [42.4, 22.1],
  [36.4, 22.7],
  [29.4, 22.2],
  [13.4, 22.5],
] as const;

/** Signs above the market's lanes. */
const BOARDS = [
  [7, 13.4],
  [33, 14.2],
  [52, 13],
  [27.4, 6],
  [41.6, 7.4],
  [6.4, 28.6],
  [21.4, 28],
  [34, 27.6],
  [48, 29],
  [13.6, 38],
  [27.4, 37],
] as const;

/**
 * The keys are plain strings, so the compiler won't notice a misspelt district or plot. Numbers
 * within a table depend on each other. In the port, the frame with its rungs at x 19.5, 23.5, 27.5
 * and 31.5 marks ten bays of 4 by 4, and the bay pictures sit in their middles: A1 at 17.5, 19.5
 * and B1, with i = 5, at 17.5, 23.5. In latkrabang, dock 01 at 33.7 lies halfway between the lines
 * at 32 and 35.4. In donmueang the combs run from y 20.5 to 32.5, with the runway's dashed line
 * midway at 26.5.
 */
export const WEST: Readonly<Record<string, GroundTable>> = {
  port: {
    flat: [
      { strewn: numbered('wet', 4), on: 'open', every: 14, kept: true },
      { strewn: numbered('rust', 3), on: 'open', every: 30, kept: true },
      // Rails of the crane for loading ships.
      ...railway(36.9, 52, 0.5),
      ...railway(31.7, 52, 0.5),
      {
        lines: [...frame([15.5, 17.5, 20, 8]), ...rungs(4, [19.5, 17.5, 19.5, 25.5], 4, 0), [15.5, 21.5, 35.5, 21.5]],
        colour: YELLOW,
        width: 0.12,
      },
      { strewn: CRACKS, on: 'open', every: 16 },
      { strewn: numbered('oil', 3), on: 'road', every: 34 },
      { strewn: PUDDLES, on: 'open', every: 44 },
      { strewn: LITTER, on: 'kerb', every: 12 },
      { strewn: BLOOD, on: 'road', every: 140 },
      ...FALLEN,
    ],
    plot: PORT_PLOT,
    plots: { 'port-radio-relay': { house: { wings: [2.2, 2.6] } } },
    shore: { edge: ['quay', 'quay', 'quay-tyre', 'quay', 'quay-bollard'] },
    placed: [
      { picture: 'ship', x: 12, y: 38.7 },
      ...['A1', 'A2', 'A3', 'A4', 'A5', 'B1', 'B2', 'B3', 'B4', 'B5'].map((bay, i) => ({
        picture: `bay-${bay}`,
        x: 17.5 + (i % 5) * 4,
        y: i < 5 ? 19.5 : 23.5,
      })),
    ],
  },

  latkrabang: {
    flat: [
      { strewn: numbered('dust', 4), on: 'open', every: 14, kept: true },
      { strewn: numbered('dirt', 3), on: 'open', every: 24, kept: true },
      { strewn: ['tracks-x', 'tracks-y'], on: 'open', every: 14 },
      { strewn: ['tracks-x', 'tracks-y'], on: 'road', every: 26 },
      { lines: rungs(6, [32, 17.2, 32, 21], 3.4, 0), colour: WHITE, width: 0.14 },
      { strewn: CRACKS, on: 'road', every: 18 },
      { strewn: numbered('slab', 3), on: 'open', every: 70 },
      { strewn: numbered('pallet', 2), on: 'open', every: 34 },
      { strewn: numbered('stones', 4), on: 'open', every: 16 },
      { strewn: TUFTS, on: 'kerb', every: 14 },
      ...FALLEN,
    ],
    plot: {
      house: WINGS,
      floor: numbered('gravel', 3),
      fence: ['tin', 'tin', 'tin-rust'],
      kerb: ['kerb'],
      goods: ['pallets', 'pallets', 'crates', 'crates', 'tyres', 'box-ochre', 'box-rust', 'drums-teal'],
      full: 0.8,
    },
    plots: { 'latkrabang-cargo-office': BLOCK, 'latkrabang-truck-garage': { house: { wings: [1.3, 2.3] } } },
    placed: [
      { picture: 'place', x: 20.5, y: 12.4 },
      { picture: 'expressway', x: 40.4, y: 34 },
      ...BOARDS.map(([x, y], i) => ({ picture: `gantry-${(i % 2) + 1}`, x, y })),
      ...['01', '02', '03', '04', '05'].map((dock, i) => ({ picture: `dock-${dock}`, x: 33.7 + i * 3.4, y: 19.6 })),
      // The collapsed elevated road.
      ...FALLEN_ROAD.map(([x, y], i) => ({ picture: `deck-${(i % 3) + 1}`, x, y })),
    ],
  },

  bangkhen: {
    flat: [
      { strewn: numbered('meadow', 4), on: 'open', every: 12 },
      { strewn: numbered('bare', 3), on: 'open', every: 34 },
      // A running track around a pitch.
      {
        lines: [...oval([16, 17, 26, 13], 0.1), ...oval([16, 17, 26, 13], 0.75), ...oval([16, 17, 26, 13], 1.4)],
        colour: '#d8d4c468',
        width: 0.08,
      },
      {
        lines: [
          ...frame([21, 20, 16, 7]),
          [29, 20, 29, 27],
          ...oval([27.2, 21.7, 3.6, 3.6], 0, 28),
          ...frame([21, 21.7, 2.4, 3.6]),
          ...frame([34.6, 21.7, 2.4, 3.6]),
        ],
        colour: '#dcdccc60',
        width: 0.09,
      },
      { strewn: numbered('petals', 4), on: 'open', every: 22 },
      { strewn: numbered('petals', 4), on: 'road', every: 26 },
      { strewn: numbered('flowers', 3), on: 'open', every: 20 },
      { strewn: TUFTS, on: 'open', every: 16 },
      { strewn: [...numbered('fallen-tree', 3), ...numbered('fallen-wall', 3)], on: 'open', every: 40, bulky: true },
      { strewn: numbered('books', 2), on: 'kerb', every: 16 },
      { strewn: CRACKS, on: 'road', every: 24 },
      ...FALLEN,
    ],
    plot: {
      house: WINGS,
      floor: numbered('lawn', 3),
      fence: ['hedge', 'hedge-wild', 'hedge-bloom'],
      kerb: ['kerb'],
      goods: ['shrub-moss', 'shrub-olive', 'bench', 'tree-flame', 'tree-moss', 'rubble-1'],
      full: 0.8,
    },
    plots: { 'bangkhen-canteen': BLOCK },
  },

  donmueang: {
    flat: [
      { strewn: numbered('pale', 4), on: 'open', every: 14, kept: true },
      { strewn: numbered('tar', 3), on: 'open', every: 34, kept: true },
      // The runway ends at both sides in a comb.
      { lines: [[18.5, 26.5, 42, 26.5]], colour: '#d6d8d09a', width: 0.3, dash: 1.6, gap: 1.2 },
      {
        lines: [...rungs(7, [14, 20.5, 16.4, 20.5], 0, 2), ...rungs(7, [44, 20.5, 46.4, 20.5], 0, 2)],
        colour: '#d6d8d09a',
        width: 0.8,
      },
      {
        lines: [
          [13.4, 18.6, 46.6, 18.6],
          [13.4, 34.4, 46.6, 34.4],
        ],
        colour: '#d6d8d080',
        width: 0.2,
      },
      {
        lines: [
          [13.5, 0, 13.5, 48],
          [14, 14.5, 60, 14.5],
          [43.9, 35, 43.9, 48],
        ],
        colour: YELLOW,
        width: 0.14,
      },
      { strewn: numbered('skid', 3), on: 'road', every: 40 },
      { strewn: CRACKS, on: 'road', every: 26 },
      { strewn: CRACKS, on: 'open', every: 22 },
      { strewn: TUFTS, on: 'open', every: 11 },
      { strewn: numbered('case', 4), on: 'open', every: 50 },
      { strewn: numbered('case', 4), on: 'road', every: 70 },
      { strewn: LITTER, on: 'kerb', every: 14 },
      ...FALLEN,
    ],
    plot: {
      house: WINGS,
      floor: numbered('apron', 3),
      fence: ['mesh', 'mesh', 'mesh', 'mesh-torn'],
      kerb: ['kerb'],
      goods: ['drums-coral', 'cones', 'crates', 'tyres', 'box-denim', 'rubble-2'],
      full: 0.8,
    },
    plots: { 'donmueang-ground-ops': BLOCK, 'donmueang-hangar': { house: { wings: [1.45, 2.2] } } },
    placed: [
      { picture: 'runway-21', x: 20.4, y: 30.4 },
      { picture: 'runway-03', x: 39.6, y: 22.6 },
      { picture: 'gate-A4', x: 28, y: 9.8 },
      { picture: 'gate-B7', x: 44, y: 6 },
      { picture: 'gate-B7', x: 8, y: 31 },
      { picture: 'gate-A4', x: 56, y: 32 },
    ],
  },

  rangsit: {
    flat: [
      { strewn: numbered('trodden', 4), on: 'open', every: 14, kept: true },
      { strewn: numbered('washed', 3), on: 'open', every: 24, kept: true },
      {
        lines: [...rungs(7, [18, 18.6, 18, 30.6], 3.6, 0), ...rungs(3, [18, 18.6, 39.6, 18.6], 0, 6)],
        colour: '#e2d8b848',
        width: 0.1,
      },
      { strewn: PUDDLES, on: 'open', every: 60 },
      ...MARKET_ROWS,
      { strewn: ['canopy-red-1', 'canopy-red-2', 'canopy-teal-1', 'canopy-teal-2'], on: 'open', every: 80 },
      { strewn: numbered('trolley', 2), on: 'open', every: 130 },
      { strewn: numbered('fruit', 4), on: 'open', every: 9 },
      { strewn: LITTER, on: 'kerb', every: 8 },
      { strewn: LITTER, on: 'road', every: 30 },
      { strewn: CRACKS, on: 'road', every: 24 },
      { paved: numbered('span', 3), within: [57, 11, 5, 6] },
      { lines: [[57, 14.5, 62, 14.5]], colour: YELLOW, width: 0.08, dash: 0.6, gap: 0.4 },
      { paved: numbered('plank', 3), within: [57, 32, 5, 3] },
      { strewn: numbered('hyacinth', 4), on: 'water', every: 9, kept: true },
      ...FALLEN,
    ],
    plot: {
      house: WINGS,
      floor: numbered('market-floor', 3),
      fence: ['table-red', 'table-teal', 'table-bare', 'table-bare'],
      kerb: ['kerb'],
      goods: ['stall-red', 'stall-blue', 'stall-green', 'basket-orange', 'basket-leaf', 'crates'],
      full: 0.8,
    },
    plots: { 'rangsit-canal-shophouse': BLOCK, 'rangsit-bus-station': { house: { wings: [1.9, 2] } } },
    shore: { edge: ['canal-wall'], parapet: 'bridge' },
    placed: [
      { picture: 'place', x: 24, y: 13.2 },
      { picture: 'sign-sale', x: 29, y: 25 },
      { picture: 'boat-wood-y', x: 57.5, y: 4 },
      { picture: 'boat-teal-y', x: 57.5, y: 20 },
      { picture: 'boat-wood-y', x: 57.6, y: 23.5 },
      { picture: 'boat-wood', x: 58.4, y: 28 },
      { picture: 'boat-sunk-y', x: 59, y: 40 },
      { picture: 'boat-teal-y', x: 57.5, y: 44 },
    ],
  },

  pathumthani: {
    flat: [
      { strewn: numbered('sludge', 4), on: 'open', every: 13, kept: true },
      { strewn: numbered('ash', 3), on: 'open', every: 26, kept: true },
      { strewn: numbered('leak', 4), on: 'open', every: 60, bulky: true },
      { strewn: numbered('fallen-wall', 3), on: 'open', every: 80, bulky: true },
      {
        lines: [
          [0, 17.15, 54, 17.15],
          [0, 11.85, 57, 11.85],
        ],
        colour: '#d0a03c90',
        width: 0.24,
        dash: 0.5,
        gap: 0.5,
      },
      { strewn: ['tracks-x', 'tracks-y'], on: 'road', every: 30 },
      { strewn: CRACKS, on: 'road', every: 18 },
      { strewn: numbered('stones', 4), on: 'open', every: 18 },
      { strewn: TUFTS, on: 'open', every: 30 },
      { strewn: LITTER, on: 'kerb', every: 16 },
      { strewn: numbered('slick', 3), on: 'water', every: 20, kept: true },
      ...FALLEN,
    ],
    plot: {
      house: WINGS,
      floor: numbered('plate', 3),
      fence: ['hazard', 'hazard', 'pipe'],
      kerb: ['kerb'],
      goods: ['drums-leaf', 'drums-leaf', 'drums-rust', 'tyres', 'crates', 'rubble-1', 'box-teal'],
      full: 0.8,
    },
    plots: { 'pathumthani-industrial-office': BLOCK, 'pathumthani-river-warehouse': { house: { wings: [1.4, 2.1] } } },
    shore: { edge: ['levee'], parapet: 'girder' },
    placed: [
      { picture: 'place', x: 30, y: 13.4 },
      { picture: 'danger', x: 55.6, y: 36 },
      ...[
        [7, 14.5],
        [41, 14.5],
        [51, 14.5],
        [14.5, 5],
        [14.5, 25],
        [14.5, 43],
        [30, 32.5],
        [43.5, 25],
        [55.5, 25],
      ].map(([x, y]) => ({ picture: 'hazard', x: x!, y: y! })),
      { picture: 'barge', x: 58, y: 21 },
      { picture: 'barge', x: 59.4, y: 42 },
      { picture: 'boat-sunk-y', x: 58, y: 5 },
    ],
  },

  nonthaburi: {
    flat: [
      { strewn: numbered('shade', 4), on: 'open', every: 14, kept: true },
      { strewn: numbered('marble', 3), on: 'open', every: 26, kept: true },
      {
        lines: [
          ...oval([17, 18, 24, 13], 2.6),
          ...oval([17, 18, 24, 13], 3.1),
          ...oval([25, 20.5, 8, 8], 0),
          ...oval([25, 20.5, 8, 8], 0.5),
        ],
        colour: '#c9b98a58',
        width: 0.16,
      },
      // Tactile paving for blind people.
      {
        lines: [
          [0, 11.6, 42, 11.6],
          [46, 11.6, 66, 11.6],
          [0, 17.4, 12, 17.4],
          [46, 17.4, 66, 17.4],
          [16.4, 17, 16.4, 54],
          [46.4, 17, 46.4, 54],
        ],
        colour: '#d2ad5278',
        width: 0.26,
        dash: 0.4,
        gap: 0.08,
      },
      { strewn: CRACKS, on: 'open', every: 20 },
      { strewn: numbered('paper', 4), on: 'open', every: 13 },
      { strewn: numbered('paper', 4), on: 'road', every: 24 },
      { strewn: numbered('glass', 4), on: 'open', every: 16 },
      { strewn: BLOOD, on: 'open', every: 150 },
      { strewn: TUFTS, on: 'kerb', every: 18 },
      { throughout: numbered('facade', 3) },
      ...FALLEN,
    ],
    placed: [
      { picture: 'station', x: 24, y: 13.2 },
      { picture: 'gate', x: 43, y: 36 },
    ],
    plot: {
      house: WINGS,
      floor: numbered('granite', 3),
      fence: ['barrier', 'barrier-blue'],
      kerb: ['kerb'],
      goods: ['planter-rose', 'planter-amber', 'wreck-rose', 'wreck-teal', 'bags', 'rubble-2', 'cones'],
      full: 0.8,
    },
  },

  bangkoknoi: {
    flat: [
      { strewn: numbered('silt', 4), on: 'open', every: 14, kept: true },
      { strewn: numbered('weedy', 4), on: 'open', every: 12, kept: true },
      { strewn: PUDDLES, on: 'road', every: 60 },
      { throughout: ['net-1', 'dry-boat-x', 'net-2', 'dry-boat-y'] },
      ...railway(30.2, 56, 0.7),
      ...railway(48, 56, 0.7),
      // Trains stopped at both platforms.
      { lines: platforms(28.3, 46.1), colour: '#8f8b7fb0', width: 1.7 },
      { lines: platforms(28.85, 46.65), colour: '#d2ad52a0', width: 0.16 },
      { strewn: numbered('palm-leaf', 3), on: 'open', every: 14 },
      { strewn: numbered('palm-leaf', 3), on: 'road', every: 24 },
      { strewn: TUFTS, on: 'open', every: 7 },
      { strewn: numbered('mattress', 3), on: 'open', every: 60, bulky: true },
      { strewn: numbered('stones', 4), on: 'road', every: 26 },
      { strewn: CRACKS, on: 'road', every: 16 },
      { strewn: LITTER, on: 'kerb', every: 18 },
      { strewn: numbered('hyacinth', 4), on: 'water', every: 14, kept: true },
      ...FALLEN,
    ],
    plot: {
      house: WINGS,
      floor: numbered('lane', 3),
      fence: ['picket', 'picket', 'picket-pale'],
      kerb: ['kerb'],
      goods: ['jars', 'jars', 'banana', 'shrub-moss', 'crates', 'basket-leaf', 'bench'],
      full: 0.8,
    },
    plots: {
      'bangkoknoi-hospital': {
        house: { wings: [1.7, 1.8] },
        goods: ['stretcher', 'stretcher', 'tent', 'bench', 'shrub-moss', 'rubble-1'],
        full: 0.7,
      },
    },
    shore: { edge: ['piles'] },
    placed: [
      { picture: 'sign-station', x: 33, y: 28.2 },
      { picture: 'boat-wood-y', x: 56.6, y: 8 },
      { picture: 'jetty', x: 56.3, y: 22 },
      { picture: 'boat-teal-y', x: 56.6, y: 25 },
      { picture: 'boat-sunk-y', x: 58, y: 33 },
      { picture: 'jetty', x: 56.3, y: 40 },
      { picture: 'boat-wood-y', x: 56.6, y: 43 },
      { picture: 'barge', x: 59.6, y: 12 },
    ],
  },
};
