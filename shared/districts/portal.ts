import type { Edge, MapRecord, Point, WorldObject } from '../types/world.ts';
import { expansionEdgePoint, oppositeExpansionEdge } from './expansion-route-layout.ts';

/** Makes a portal named after its target map. The name is copied: renaming the map later doesn't change it. */
export const portal = (
  id: string,
  from: MapRecord,
  { x, y }: Point,
  target: MapRecord,
  arrival: Point,
  extra: Partial<WorldObject> = {},
): WorldObject => ({
  id,
  mapId: from.id,
  x,
  y,
  kind: 'portal',
  label: target.label,
  action: 'เดินทาง',
  destination: { mapId: target.id, x: arrival.x, y: arrival.y, name: target.label, zone: target.zone },
  ...extra,
});

/** Two gates across an edge, at the same height on both maps. The first one's map names the link. */
export function edgeGates(
  [id, returnId]: readonly [string, string],
  from: MapRecord,
  edge: Edge,
  along: number,
  to: MapRecord,
): [WorldObject, WorldObject] {
  const opposite = oppositeExpansionEdge[edge];
  const gate = (map: MapRecord, side: Edge) => expansionEdgePoint(map, side, along);
  const arrival = (map: MapRecord, side: Edge) => expansionEdgePoint(map, side, along, 2.5);
  return [
    portal(id, from, gate(from, edge), to, arrival(to, opposite), { edge, returnGate: returnId, worldLink: id }),
    portal(returnId, to, gate(to, opposite), from, arrival(from, edge), {
      edge: opposite,
      returnGate: id,
      worldLink: id,
    }),
  ];
}
