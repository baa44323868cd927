import type { Edge, MapRecord, Point } from '../types/world.ts';
import { EXPANSION_AREAS } from './catalogue/areas.ts';
import { BANGKOKNOI_AREA } from './expansion-bangkoknoi.ts';

/** Names of the maps beyond the port, in the order of the road. */
export const EXPANSION_MAP_NAMES: Readonly<Record<string, string>> = Object.freeze(
  Object.fromEntries([...EXPANSION_AREAS, BANGKOKNOI_AREA].map(({ id, name }) => [id, name])),
);

export const EXPANSION_CITY_NAME = 'เมืองบางพลัด';

export interface ExpansionRouteLink {
  from: string;
  to: string;
  /** The edge of `from` that is crossed; the gate back is at the same place on the opposite edge. */
  edge: Edge;
  along: number;
}

export const EXPANSION_ROUTE_LINKS = Object.freeze<readonly ExpansionRouteLink[]>([
  { from: 'port', to: 'latkrabang', edge: 'west', along: 30 },
  { from: 'latkrabang', to: 'bangkhen', edge: 'north', along: 13.5 },
  { from: 'bangkhen', to: 'donmueang', edge: 'north', along: 13.5 },
  { from: 'donmueang', to: 'rangsit', edge: 'north', along: 13.5 },
  { from: 'rangsit', to: 'pathumthani', edge: 'north', along: 13.5 },
  { from: 'pathumthani', to: 'nonthaburi', edge: 'west', along: 13.5 },
]);

/** Each map's cell on the world grid, relative to the port. */
export const EXPANSION_ROUTE_CELLS: Readonly<Record<string, readonly [dx: number, dy: number]>> = Object.freeze({
  latkrabang: [-1, 0],
  bangkhen: [-1, -1],
  donmueang: [-1, -2],
  rangsit: [-1, -3],
  pathumthani: [-1, -4],
  nonthaburi: [-2, -4],
  bangkoknoi: [-2, -5],
});

export const oppositeExpansionEdge = Object.freeze<Record<Edge, Edge>>({
  north: 'south',
  south: 'north',
  east: 'west',
  west: 'east',
});

/** The point `inset` tiles inside an edge: 0.8 for the gate, 2.5 for players who arrive. */
export function expansionEdgePoint(
  { width, height }: Pick<MapRecord, 'width' | 'height'>,
  edge: Edge,
  along: number,
  inset = 0.8,
): Point {
  if (edge === 'west') return { x: inset, y: along };
  if (edge === 'east') return { x: width - inset, y: along };
  if (edge === 'north') return { x: along, y: inset };
  return { x: along, y: height - inset };
}
