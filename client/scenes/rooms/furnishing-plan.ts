import type { Point } from '../../../shared/types/world.ts';

/** Positions of furniture along back walls, and of boats. */

/** A piece of furniture and its position along the wall in tiles. */
type Place = readonly [piece: string, along: number];

interface Walls {
  /** From the far corner of the room to the right, and to the left. */
  north: readonly Place[];
  west: readonly Place[];
}

/** Nobody can walk on the outer tiles of these rooms, so furniture is never in the way. Lifts and stairs stay free. */
/** Length of a piece of the roof's edge in tiles. */
const PANEL = 6;

/** Pieces of the roof's edge, which show the city behind. */
const edge = (length: number): Place[] =>
  Array.from({ length: Math.ceil(length / PANEL) }, (_, i) => Math.min(i * PANEL, length - PANEL)).flatMap(
    (along): Place[] => [
      ['skyline', along],
      ['parapet', along],
    ],
  );

// prettier-ignore
const ROOMS: Readonly<Record<string, Walls>> = {
  'shop-inside': { north: [['cooperative', 8.2]], west: [] },
  'pharmacy-inside': { north: [['poster', 4], ['poster', 6.2]], west: [['bench', 3.4], ['poster', 6.4], ['planter', 6.2]] },
  'bangphlat-B1-inside': {
    north: [['pipes', 1], ['crates', 1.2], ['lockers', 4], ['pipes', 7], ['crates', 8.4], ['pipes', 15.8], ['lockers', 17], ['lamp', 5.6], ['lamp', 11]],
    west: [['pipes', 1.4], ['crates', 2.2], ['lockers', 5], ['pipes', 11], ['crates', 12.4], ['crates', 14.8], ['lamp', 9.4]],
  },
  'bangphlat-G-inside': {
    north: [['window', 1.4], ['planter', 1.5], ['board', 4.6], ['bench', 4.6], ['window', 7.8], ['planter', 8], ['window', 11.4], ['bench', 11.4], ['window', 20], ['planter', 20.2], ['lamp', 3.9], ['lamp', 10.3], ['lamp', 18.9]],
    west: [['window', 1.6], ['bench', 1.6], ['window', 5], ['planter', 5.2], ['window', 11.6], ['bench', 11.6], ['board', 17], ['lamp', 4], ['lamp', 8.4], ['lamp', 14.2]],
  },
  'bangphlat-2-inside': {
    north: [['shelf', 1.4], ['shelf', 3.6], ['fridge', 5.9], ['window', 8.4], ['crates', 8.6], ['board', 11.6], ['lockers', 18.4], ['crates', 20.6], ['lamp', 4.6], ['lamp', 10.9], ['lamp', 18.6]],
    west: [['window', 1.6], ['shelf', 4.6], ['fridge', 6.8], ['window', 11.8], ['bench', 11.8], ['shelf', 17], ['lamp', 4], ['lamp', 9.4], ['lamp', 15]],
  },
  'bangphlat-3-inside': {
    north: [['lockers', 1.4], ['crates', 3.8], ['window', 6.6], ['bench', 6.6], ['pipes', 9.2], ['shelf', 18.4], ['crates', 20.6], ['lamp', 3.6], ['lamp', 9], ['lamp', 18.6]],
    west: [['window', 1.6], ['lockers', 4.6], ['window', 11.8], ['crates', 12], ['lockers', 17], ['lamp', 4], ['lamp', 9.4], ['lamp', 15]],
  },
  'bangphlat-4-inside': {
    north: [['window', 1.4], ['planter', 1.6], ['shelf', 4.8], ['window', 7.8], ['bench', 7.8], ['window', 16.4], ['planter', 16.6], ['lamp', 4.2], ['lamp', 10.6], ['lamp', 18.9]],
    west: [['window', 1.6], ['bench', 1.6], ['lockers', 4.8], ['window', 10.6], ['planter', 10.8], ['board', 15.6], ['lamp', 4], ['lamp', 8.4], ['lamp', 13.6]],
  },
  'bangphlat-roof-inside': {
    north: [...edge(25.2), ['tank', 11], ['planter', 1.4], ['planter', 3.4], ['bench', 6.4], ['planter', 9.6], ['crates', 13], ['planter', 16], ['planter', 18], ['bench', 20.6]],
    west: [...edge(19.5), ['tank', 14.4], ['planter', 1.6], ['planter', 3.6], ['bench', 6.2], ['planter', 12], ['crates', 17]],
  },
  'bangkoknoi-roof': {
    north: [...edge(18), ['tank', 15], ['planter', 1.4], ['bench', 4], ['planter', 6.8], ['crates', 10], ['planter', 13.4]],
    west: [...edge(16), ['planter', 7.6], ['bench', 10], ['crates', 12.8]],
  },
};

/** Positions of boats where nobody can walk; the points are their northern corners. */
const BOATS: Readonly<Record<string, readonly Point[]>> = {
  canal77: [
    { x: 5.2, y: 18.2 },
    { x: 16.4, y: 18.9 },
    { x: 21.6, y: 18.3 },
  ],
};

/** A piece of furniture; the point is its northern corner. */
export interface Furnishing extends Point {
  piece: string;
}

export function furnishingsOf(mapId: string): Furnishing[] {
  const { north = [], west = [] } = ROOMS[mapId] ?? {};
  return [
    ...north.map(([piece, x]) => ({ piece: `${piece}-north`, x, y: 0 })),
    ...west.map(([piece, y]) => ({ piece: `${piece}-west`, x: 0, y })),
    ...(BOATS[mapId] ?? []).map((at) => ({ piece: 'boat-north', ...at })),
  ];
}
