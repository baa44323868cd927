/*
 * Describes, district by district, what lies on the ground: layers of lines and pictures, pictures
 * at fixed points, fences and the kinds of wrecks. The helpers turn short descriptions such as
 * road spans or building boxes into line layers, and the tables spread their results between the
 * plain entries. Everything is computed once when the module loads, so MAPS must already hold the
 * districts whose foundations are requested. Coordinates and widths are in tiles; the projection
 * to the screen happens when the ground is painted.
 */
import type { Box } from '../../../shared/districts/footprint.ts';
import { MAPS } from '../../../shared/world/world.ts';
import { canals } from './canals.ts';
import type { GroundTable, Lines } from './table.ts';

/** The ground of the eight districts around the town. */

const numbered = (name: string, count: number): string[] => Array.from({ length: count }, (_, i) => `${name}-${i + 1}`);

/**
 * Expands to crack-1 up to crack-4. The count must agree with the picture sheet, because the
 * painter passes over a name its sheet lacks without an error. Shared by the tables of all
 * districts but the market, so a new name here has to exist for each of them.
 */
const CRACKS = numbered('crack', 4);
const LITTER = numbered('litter', 4);
/**
 * Used by suanluang on its roads and by khlongtoei on its open ground, so both need these three
 * pictures.
 */
const PUDDLES = numbered('pool', 3);
const WEEDS = numbered('weeds', 4);
const BLOOD = numbered('blood', 2);

/**
 * The last two hex digits are the opacity: 88 is 136 of 255, about 53%. The ground's texture
 * therefore shows through the paint, and where two such layers overlap their colours mix.
 */
const YELLOW = '#d2ad5288';
const WHITE = '#d0d2ca78';
/**
 * In the street this is the second kerb colour: dashes 0.7 long with gaps of 0.7 over a continuous
 * white line. At about 66% opacity a little of the white below remains visible in the red.
 */
const RED = '#a8483ca8';

/**
 * The start must be smaller than the end. The same pair type also serves as an x and y position in
 * the lists of placed pictures, where this order has no meaning.
 */
type Span = readonly [from: number, to: number];

/** The gaps between spans. */
const gaps = (spans: readonly Span[], length: number): Span[] =>
  [0, ...spans.map(([, to]) => to)]
    .map((from, i): Span => [from, spans[i]?.[0] ?? length])
    .filter(([from, to]) => to > from);

/** Plain foundations below buildings, visible when a building is transparent. */
const foundations = (id: string, colour: string): Lines[] =>
  MAPS[id]!.buildings.map(({ x, y, w, h }) => ({ lines: [[x, y + h / 2, x + w, y + h / 2]], colour, width: h }));

/**
 * Input for the kerbs. In the hospital, one road across from 9 to 14 and one down from 10 to 16
 * give eight lines: each road has two sides, and each side is cut in two at the crossing. The
 * offset moves a line away from the road, so at 0.08 the upper kerb lies at 8.92 and, being 0.17
 * wide, covers 8.835 to 9.005, almost entirely beside the road.
 */
interface Streets {
  /**
   * Ends the last gap on each axis, so it has to match the district's map; a smaller size would
   * stop the kerbs short of the edge.
   */
  size: readonly [width: number, height: number];
  /** Roads along x by their y, and roads along y by their x. */
  across: readonly Span[];
  /**
   * Both lists must be sorted and free of overlaps, because a gap runs from the end of one span to
   * the start of the next in the list. With a width of 44, the spans 11 to 15, 25 to 29 and 40 to
   * 43 leave 0 to 11, 15 to 25, 29 to 40 and 43 to 44. A road that starts at 0 or ends at the edge
   * leaves an empty gap there, which is filtered out.
   */
  down: readonly Span[];
}

/** Kerbs along all roads, open where roads meet. */
const kerbs = ({ size: [width, height], across, down }: Streets, off = 0): Lines['lines'] => [
  ...across.flatMap(([top, bottom]) =>
    gaps(down, width).flatMap(([from, to]): Lines['lines'] => [
      [from, top - off, to, top - off],
      [from, bottom + off, to, bottom + off],
    ]),
  ),
  ...down.flatMap(([left, right]) =>
    gaps(across, height).flatMap(([from, to]): Lines['lines'] => [
      [left - off, from, left - off, to],
      [right + off, from, right + off, to],
    ]),
  ),
];

/** Two-coloured kerbs that mark no-parking zones. */
const paintedKerbs = (streets: Streets, a: string, b: string): Lines[] => [
  { lines: kerbs(streets, 0.08), colour: a, width: 0.17 },
  { lines: kerbs(streets, 0.08), colour: b, width: 0.17, dash: 0.7, gap: 0.7 },
];

/** The shared street plan of the four districts beyond the canal. */
const GRID: Streets = {
  size: [44, 36],
  across: [
    [10, 15],
    [24, 27],
  ],
  down: [
    [11, 15],
    [25, 29],
    [40, 43],
  ],
};

/**
 * Repeats one picture at several points and returns a list even for a single point, which is why
 * the tables spread the result.
 */
const at = (picture: string, ...points: Span[]) => points.map(([x, y]) => ({ picture, x, y }));

/** Around the blocks of the canal community. */
const CANALS = [
  [0, 8, 11, 2],
  [15, 8, 10, 2],
  [29, 8, 11, 2],
  [0, 22, 11, 2],
  [15, 22, 10, 2],
  [29, 22, 11, 2],
  [22, 0, 3, 8],
  [22, 15, 3, 7],
  [22, 27, 3, 9],
  [38, 0, 2, 8],
  [38, 15, 2, 7],
  [38, 27, 2, 9],
  [0, 33, 11, 3],
  [15, 33, 7, 3],
  [29, 33, 9, 3],
] as const;

/** Planks over the water to doors. */
const gangways = (lines: Lines['lines']): Lines[] => [
  { lines, colour: '#14262690', width: 1.3 },
  { lines, colour: '#8a6b4c', width: 1.1, dash: 0.24, gap: 0.05 },
];

/** The area inside the camp's fence. */
const CAMP_GROUND: Box = [44, 19, 8, 15];

/** Tram rails in the road. */
const tramway = (lines: Lines['lines']): Lines[] => {
  // Moves a track sideways, in y if it runs along x and otherwise in x. With -0.35 the track at y
  // 12.5 gets a rail at 12.15, and the one at x 27 a rail at 26.65. A diagonal track would not
  // keep its distance, so tracks must run along an axis.
  const rail = (side: number): Lines['lines'] =>
    lines.map(([x, y, toX, toY]) => (y === toY ? [x, y + side, toX, toY + side] : [x + side, y, toX + side, toY]));
  // Listed from the bottom up: bed, sleepers, dark rails, bright rails. Sleepers repeat every 0.58
  // tiles. The dark rails are shifted by 0.03 and wider, so beside the bright rail from 0.32 to
  // 0.38 a dark edge stays visible up to 0.435. In another order the bed would cover the rails.
  return [
    { lines, colour: '#3a302c90', width: 1.5 },
    { lines, colour: '#4e3d33c0', width: 1.2, dash: 0.22, gap: 0.36 },
    { lines: [...rail(-0.32), ...rail(0.38)], colour: '#15171dc0', width: 0.11 },
    { lines: [...rail(-0.35), ...rail(0.35)], colour: '#98a0a4d0', width: 0.06 },
  ];
};

/**
 * Each table starts with its foundations, so the later layers come on top of them. A foundation is
 * a single thick line: a building at y 3 with height 6 gets a line at y 6 that is 6 wide and so
 * covers 3 to 9. Repeating a name in a list makes it more likely: quarantine names border-1 twice
 * among three, so about two thirds of its far fence use it. The nine bays of phrakhanong pair by
 * index with nine x values; the first seven lie at y 11, and bay-8 lies at 5.4, 14.
 */
export const EAST: Readonly<Record<string, GroundTable>> = {
  street: {
    flat: [
      ...foundations('street', '#8b8c80'),
      { paved: numbered('slabs', 4), on: 'open' },
      { strewn: numbered('verge', 4), on: 'open', every: 14, kept: true },
      ...paintedKerbs(
        {
          size: [32, 28],
          across: [
            [6, 10],
            [17, 20],
          ],
          down: [[12, 18]],
        },
        WHITE,
        RED,
      ),
      { strewn: numbered('skid', 3), on: 'road', every: 44 },
      { strewn: numbered('scorch', 3), on: 'road', every: 40 },
      { strewn: CRACKS, on: 'road', every: 10 },
      { strewn: numbered('glass', 3), on: 'road', every: 16 },
      { strewn: WEEDS, on: 'open', every: 5 },
      { strewn: WEEDS, on: 'road', every: 16 },
      { strewn: LITTER, on: 'kerb', every: 7 },
      { strewn: BLOOD, on: 'road', every: 90 },
      { throughout: numbered('roadblock', 2) },
    ],
    // All arrows lead out of the city.
    placed: [
      ...at('exit-x', [4, 9], [22, 9], [29, 7], [6, 18.6], [21, 18.6]),
      ...at('exit-y', [13.6, 3], [16.4, 12.5], [13.6, 15], [16.4, 24]),
      ...at('slow', [8.6, 7.2]),
      ...at('prawet', [14, 23.5]),
    ],
    wrecks: ['taxi', 'burnt', 'tuktuk'],
  },

  hospital: {
    flat: [
      ...foundations('hospital', '#8a9a98'),
      { paved: numbered('ward', 3), on: 'open' },
      { strewn: numbered('damp', 4), on: 'open', every: 12, kept: true },
      ...paintedKerbs({ size: [26, 24], across: [[9, 14]], down: [[10, 16]] }, WHITE, '#2f7d6ea0'),
      { strewn: CRACKS, on: 'open', every: 14 },
      { strewn: CRACKS, on: 'road', every: 16 },
      { strewn: numbered('bandage', 4), on: 'open', every: 8 },
      { strewn: numbered('bandage', 4), on: 'road', every: 14 },
      { strewn: numbered('trail', 3), on: 'road', every: 30 },
      { strewn: numbered('trail', 3), on: 'open', every: 34 },
      { strewn: WEEDS, on: 'kerb', every: 12 },
    ],
    placed: [
      ...at('cross', [13, 11.5], [24, 11.5], [2, 11.5], [13, 3], [13, 20], [11, 15.5]),
      ...at('emergency', [21.5, 13]),
      ...at('hospital', [6.4, 13]),
    ],
    wrecks: ['ambulance'],
  },

  market: {
    flat: [
      ...foundations('market', '#6f6a50'),
      { strewn: numbered('stalks', 4), on: 'road', every: 7 },
      { strewn: ['mat-green-1', 'mat-green-2', 'mat-blue-1', 'mat-blue-2'], on: 'road', every: 22 },
      { strewn: numbered('marigold', 4), on: 'road', every: 3.5 },
      { strewn: numbered('rose', 4), on: 'road', every: 9 },
      { strewn: numbered('marigold', 4), on: 'open', every: 14 },
      { strewn: numbered('garland', 4), on: 'road', every: 9 },
      { strewn: LITTER, on: 'kerb', every: 12 },
    ],
    wrecks: ['cart', 'pickup'],
  },

  quarantine: {
    flat: [
      ...foundations('quarantine', '#7c6558'),
      { paved: numbered('scorched', 4), on: 'open' },
      { strewn: numbered('ash', 4), on: 'open', every: 12, kept: true },
      { strewn: numbered('lime', 4), on: 'open', every: 26 },
      { strewn: numbered('lime', 4), on: 'road', every: 50 },
      ...paintedKerbs(
        {
          size: [30, 26],
          across: [[8, 12]],
          down: [
            [8, 12],
            [19, 22],
          ],
        },
        '#1d1b1ed0',
        '#cf9a35c0',
      ),
      { strewn: CRACKS, on: 'road', every: 14 },
      { strewn: numbered('warned', 2), on: 'open', every: 40 },
      { strewn: LITTER, on: 'kerb', every: 14 },
      { strewn: BLOOD, on: 'open', every: 40 },
    ],
    placed: [
      ...at('biohazard', [10, 10], [20.5, 10], [10, 20.5], [20.5, 22]),
      ...at('keepout', [4, 10]),
      ...at('zone', [25.6, 10]),
    ],
    border: { far: ['border-1', 'border-1', 'border-2'], near: ['bags'] },
    wrecks: ['ambulance', 'burnt'],
  },

  suanluang: {
    flat: [
      ...foundations('suanluang', '#75806a'),
      { paved: numbered('mossy', 4), on: 'open' },
      { strewn: numbered('silt', 4), on: 'open', every: 16, kept: true },
      ...canals(CANALS, numbered('shallow', 4), numbered('hyacinth', 4)),
      { strewn: numbered('silt', 4), on: 'road', every: 22, kept: true },
      { strewn: PUDDLES, on: 'road', every: 34 },
      { strewn: CRACKS, on: 'road', every: 20 },
      { strewn: numbered('palm-leaf', 3), on: 'road', every: 16 },
      { strewn: WEEDS, on: 'kerb', every: 4 },
      { strewn: WEEDS, on: 'road', every: 14 },
      ...gangways([
        [5.4, 7.8, 5.4, 10.1],
        [19, 7.8, 19, 10.1],
        [33.4, 7.8, 33.4, 10.1],
        [35.4, 7.8, 35.4, 10.1],
        [17, 21.8, 17, 24.1],
        [33.9, 21.8, 33.9, 24.1],
        [5, 32.8, 5, 36],
        [34, 32.8, 34, 36],
        [21.8, 19.4, 25.1, 19.4],
      ]),
    ],
    placed: [
      ...at('aground-x', [8.8, 9], [22, 9], [37, 23], [20.4, 23], [8.6, 34.6], [36.6, 34.6]),
      ...at('aground-y', [39, 5], [39, 18.5], [23.4, 16.7], [23.4, 4], [23.4, 31]),
    ],
    wrecks: ['pickup', 'tuktuk', 'cart'],
  },

  onnut: {
    flat: [
      ...foundations('onnut', '#978a62'),
      { paved: numbered('cement', 4), on: 'open' },
      { strewn: numbered('trodden', 4), on: 'open', every: 14, kept: true },
      { strewn: numbered('trodden', 4), on: 'road', every: 16, kept: true },
      { strewn: ['mat-red-1', 'mat-red-2', 'mat-blue-1', 'mat-blue-2'], on: 'kerb', every: 9 },
      { strewn: numbered('parasol', 2), on: 'kerb', every: 16 },
      { strewn: numbered('cabbage', 4), on: 'open', every: 7 },
      { strewn: numbered('cabbage', 4), on: 'road', every: 12 },
      { strewn: CRACKS, on: 'road', every: 22 },
      { strewn: LITTER, on: 'road', every: 18 },
      {
        throughout: ['stall-red-1', 'stall-green-2', 'stall-blue-1', 'stall-red-2', 'stall-green-1', 'stall-blue-2'],
      },
    ],
    placed: [
      ...at('place', [6, 11.4]),
      ...at('old-market', [28, 20]),
      ...at('sign-gold', [7, 16], [35, 28.4]),
      ...at('sign-rice', [23, 16.4]),
      ...at('sign-cloth', [34.8, 9]),
      ...at('sign-tea', [17, 28.4]),
    ],
    wrecks: ['cart', 'tuktuk', 'taxi'],
  },

  phrakhanong: {
    flat: [
      ...foundations('phrakhanong', '#7f8894'),
      { paved: numbered('apron', 4), on: 'open' },
      { strewn: numbered('tar', 4), on: 'open', every: 16, kept: true },
      ...paintedKerbs(GRID, WHITE, YELLOW),
      // Bays for the buses along both sides of the main road.
      {
        lines: [0, 3, 6, 9, 17, 20, 23, 31, 34, 37].flatMap((x): Lines['lines'] => [
          [x, 10.2, x + 1.2, 12],
          [x, 14.8, x + 1.2, 13],
        ]),
        colour: YELLOW,
        width: 0.14,
      },
      { strewn: numbered('oil', 3), on: 'road', every: 70 },
      { strewn: ['tracks-x', 'tracks-y'], on: 'road', every: 26 },
      { strewn: CRACKS, on: 'road', every: 20 },
      { strewn: CRACKS, on: 'open', every: 16 },
      { strewn: numbered('ticket', 4), on: 'open', every: 7 },
      { strewn: numbered('ticket', 4), on: 'road', every: 20 },
      { strewn: ['case-1', 'case-2'], on: 'open', every: 22 },
      { strewn: WEEDS, on: 'kerb', every: 16 },
    ],
    placed: [
      ...at('busway', [20, 25.5]),
      ...at('lane-x', [5.5, 26.2], [37.4, 25.4]),
      ...at('lane-y', [12, 5], [26, 5], [12, 20], [28, 20], [42.2, 6], [42.2, 20], [28, 32], [13.8, 33]),
      ...numbered('bay', 9).map((picture, i) => ({
        picture,
        x: [2.4, 5.4, 8.4, 19.4, 22.4, 33.4, 36.4, 5.4, 22.4][i]!,
        y: i < 7 ? 11 : 14,
      })),
    ],
    wrecks: ['bus', 'taxi', 'pickup'],
  },

  khlongtoei: {
    flat: [
      ...foundations('khlongtoei', '#7d6358'),
      { paved: numbered('brick', 4), on: 'open' },
      { strewn: numbered('wet', 4), on: 'open', every: 12, kept: true },
      { strewn: numbered('wet', 4), on: 'road', every: 20, kept: true },
      ...tramway([
        [0, 12.5, 52, 12.5],
        [0, 25.5, 32, 25.5],
        [27, 0, 27, 36],
      ]),
      // The roads inside the camp are paved.
      { paved: numbered('brick', 4), on: 'road', within: CAMP_GROUND },
      { strewn: CRACKS, on: 'road', every: 18 },
      { strewn: PUDDLES, on: 'open', every: 40 },
      { strewn: numbered('bedding', 3), on: 'open', every: 80 },
      { strewn: numbered('rice', 4), on: 'open', every: 14 },
      { strewn: numbered('rice', 4), on: 'road', every: 26 },
      { strewn: numbered('sack', 2), on: 'kerb', every: 16 },
      { strewn: numbered('pallet', 2), on: 'open', every: 16 },
      { strewn: LITTER, on: 'kerb', every: 10 },
      { throughout: ['tin-1', 'baskets-1', 'tin-2', 'baskets-2', 'tin-3'] },
    ],
    placed: [
      ...at('place', [8, 14]),
      // Towards the camp.
      ...at('refuge', [37.3, 25.4]),
    ],
    wrecks: ['pickup', 'burnt', 'tuktuk'],
  },
};
