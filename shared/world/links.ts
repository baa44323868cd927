import { expansionEdgePoint, oppositeExpansionEdge } from '../districts/expansion-route-layout.ts';
import type { Edge, MapRecord, Point, WorldBlock, WorldLink, WorldObject } from '../types/world.ts';
import { ZONES } from './tables.ts';

type Link = readonly [a: string, b: string, edge: Edge, aAt: number, bAt: number, gate: string, returnGate: string];

/** A connection over the common edge of two neighbouring maps. */
interface EdgeLink extends WorldLink {
  edge: Edge;
  aAt: number;
  bAt: number;
}

const link = ([a, b, edge, aAt, bAt, ...ids]: Link): EdgeLink => ({ a, b, edge, aAt, bAt, ids: [...ids] });

export const authoredLinks = (): EdgeLink[] =>
  (
    [
      ['shelter', 'street', 'east', 7.5, 8, 'gate-street', 'gate-shelter'],
      ['street', 'hospital', 'north', 14.5, 12.5, 'gate-hospital', 'gate-hospital-exit'],
      ['street', 'market', 'south', 25.5, 14.5, 'gate-market', 'gate-market-exit'],
      ['street', 'quarantine', 'east', 8, 9.5, 'gate-quarantine', 'gate-quarantine-exit'],
      ['shelter', 'suanluang', 'west', 7.5, 12, 'gate-suanluang', 'gate-suanluang-city'],
      ['suanluang', 'onnut', 'south', 13, 13, 'gate-onnut', 'gate-onnut-return'],
      ['onnut', 'phrakhanong', 'west', 12, 12, 'gate-phrakhanong', 'gate-phrakhanong-return'],
      ['phrakhanong', 'khlongtoei', 'south', 12, 12, 'gate-khlongtoei', 'gate-khlongtoei-return'],
      ['khlongtoei', 'port', 'west', 27, 27, 'gate-port', 'gate-port-return'],
    ] satisfies Link[]
  ).map(link);

/** Connections whose gates the canal district adds itself. */
export const canalLinks = (): WorldLink[] =>
  (
    [
      ['canal77', 'flowerGarden', 'south', 13, 13, 'canal77-garden', 'garden-canal77'],
      ['shelter', 'canal77', 'south', 12, 12, 'gate-town-canal77', 'gate-canal77-town'],
      ['market', 'canal77', 'west', 22, 22, 'canal77-enter', 'canal77-return'],
    ] satisfies Link[]
  ).map(link);

const cell = (x: number, y: number, code: string): WorldBlock => ({ x, y, code });

export const authoredGrid = (): Record<string, WorldBlock> => ({
  shelter: cell(0, 1, '01'),
  street: cell(1, 1, '02'),
  hospital: cell(1, 0, '04'),
  market: cell(1, 2, '03'),
  quarantine: cell(2, 1, '05'),
  suanluang: cell(-1, 1, '06'),
  onnut: cell(-1, 2, '07'),
  phrakhanong: cell(-2, 2, '08'),
  khlongtoei: cell(-2, 3, '09'),
  port: cell(-3, 3, '10'),
});

export const canalGrid = (): Record<string, WorldBlock> => ({
  canal77: cell(0, 2, 'C77'),
  flowerGarden: cell(0, 3, 'FG'),
});

/** Makes a portal, named after its target. The name is copied: renaming the target later doesn't change it. */
export const warp = (
  id: string,
  from: MapRecord,
  at: Point,
  to: MapRecord,
  arrival: Point,
  more: Partial<WorldObject>,
): WorldObject => ({
  id,
  mapId: from.id,
  x: at.x,
  y: at.y,
  label: to.label,
  action: `วาร์ปไป${to.label} · ${ZONES[to.zone].tag}`,
  kind: 'portal',
  destination: { mapId: to.id, x: arrival.x, y: arrival.y, name: to.label, zone: to.zone },
  ...more,
});

/** Distance from the edge at which players arrive: further inside than the gate back, or they would return at once. */
const ARRIVAL_INSET = 2.5;

/** Makes both gates of a connection between neighbouring outdoor maps. */
export function outdoorGates(maps: Record<string, MapRecord>, { a, b, edge, aAt, bAt, ids }: EdgeLink): WorldObject[] {
  const [from, to, opposite] = [maps[a]!, maps[b]!, oppositeExpansionEdge[edge]];
  const here = (inset?: number): Point => expansionEdgePoint(from, edge, aAt, inset);
  const there = (inset?: number): Point => expansionEdgePoint(to, opposite, bAt, inset);
  const [gate, back] = ids;
  return [
    warp(gate, from, here(), to, there(ARRIVAL_INSET), { edge, returnGate: back, worldLink: gate }),
    warp(back, to, there(), from, here(ARRIVAL_INSET), { edge: opposite, returnGate: gate, worldLink: gate }),
  ];
}
