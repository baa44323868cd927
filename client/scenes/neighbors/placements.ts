import { oppositeExpansionEdge } from '../../../shared/districts/expansion-route-layout.ts';
import { own } from '../../../shared/kit/own.ts';
import type { Destination, Edge, MapRecord, Point, WorldObject } from '../../../shared/types/world.ts';
import { MAPS, objectsOn } from '../../../shared/world/world.ts';

/** A neighbouring map behind a portal, and where it is shown. */
export interface Placement {
  gate: WorldObject;
  neighbor: MapRecord;
  /** Edges show a strip of the neighbour, doorways ("window") only the ground behind them. */
  mode: 'edge' | 'window';
  edge: Edge;
  /** The neighbour's edge that faces this map. */
  neighborEdge: Edge;
  /** Position of the neighbour's corner, in tiles of this map. */
  dx: number;
  dy: number;
  /** The portal's destination. */
  anchor: Destination;
  /** The range covered by both edges, in tiles of the neighbour. */
  coverage?: { axis: 'x' | 'y'; min: number; max: number };
}

/** Distance of a point from an edge of its map. */
export function edgeDistance(
  { width, height }: Pick<MapRecord, 'width' | 'height'>,
  edge: Edge,
  x: number,
  y: number,
): number {
  if (edge === 'north') return y;
  if (edge === 'south') return height - y;
  return edge === 'west' ? x : width - x;
}

const known = new Map<string, readonly Placement[]>();

/** Computed once per map, as the world doesn't change. */
export function neighborPlacements(mapId: string): readonly Placement[] {
  let placements = known.get(mapId);
  if (!placements) known.set(mapId, (placements = findPlacements(mapId)));
  return placements;
}

function findPlacements(mapId: string): Placement[] {
  const map = own(MAPS, mapId);
  if (!map) return [];
  return objectsOn(mapId).flatMap((gate) => {
    const neighbor = gate.kind === 'portal' ? own(MAPS, gate.destination?.mapId) : undefined;
    return neighbor ? [place(map, gate, neighbor)] : [];
  });
}

function place(map: MapRecord, gate: WorldObject, neighbor: MapRecord): Placement {
  const anchor = gate.destination!;
  const edge = gate.edge ?? 'south';
  const common = { gate, neighbor, edge, anchor, neighborEdge: oppositeExpansionEdge[edge] };
  if (!gate.edge || map.indoor || neighbor.indoor)
    return { ...common, mode: 'window', dx: gate.x - anchor.x, dy: gate.y - anchor.y };
  const axis = edge === 'east' || edge === 'west' ? 'y' : 'x';
  const extent = axis === 'x' ? 'width' : 'height';
  const offset = gate[axis] - (returnGate(gate, neighbor, map.id) ?? anchor)[axis];
  const coverage = {
    axis,
    min: Math.min(0, -offset),
    max: Math.max(neighbor[extent], map[extent] - offset),
  } as const;
  const beyond = { east: map.width, west: -neighbor.width, south: map.height, north: -neighbor.height }[edge];
  const [dx, dy] = axis === 'y' ? [beyond, offset] : [offset, beyond];
  return { ...common, mode: 'edge', dx, dy, coverage };
}

/** The matching portal on the other side, whose position is laid over this one. */
function returnGate(
  { returnGate: id, destination }: WorldObject,
  { id: mapId }: MapRecord,
  home: string,
): Point | undefined {
  const objects = objectsOn(mapId);
  const distance = ({ x, y }: Point): number => Math.hypot(x - destination!.x, y - destination!.y);
  return (
    objects.find((object) => object.id === id) ??
    objects
      .filter(({ kind, destination: back }) => kind === 'portal' && back?.mapId === home)
      .sort((a, b) => distance(a) - distance(b))[0]
  );
}
