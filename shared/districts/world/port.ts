/*
 * Rebuilds the port inside its existing map record, so that its id stays valid, and adds the two
 * people who belong to its new entrance. reworkPort expects the port, both of its gates and its
 * enemy slots to be in the tables already.
 */
import { EXPANSION_PORT_REWORK } from '../expansion-port-rework.ts';
import { EXPANSION_ENTRY } from '../expansion-route-gate.ts';
import { expansionEdgePoint } from '../expansion-route-layout.ts';
import { artBuilding, openPoint } from './ground.ts';
import type { WorldTables } from './tables.ts';
import { assign } from '../../kit/assign.ts';

/** Gives the port its new layout under its old id, and moves its gates and slots accordingly. */
export function reworkPort({ maps, objects, spawns }: WorldTables): void {
  const port = maps.port!;
  const { name, size, mood, buildings, roads, props, palette, water, entrance } = EXPANSION_PORT_REWORK;
  const [width, height] = size;
  // Roads, props and water are copied, so changes to the map don't reach the layout table. The
  // ambient colour gets two more digits, so the table must give it without an alpha part.
  assign(port, {
    label: name,
    width,
    height,
    description: mood,
    buildings: buildings.map(artBuilding),
    roads: roads.map((road) => ({ ...road })),
    props: props.map((prop) => ({ ...prop })),
    palette: { ...palette, ambient: `${palette.ambient}08` },
    water: { ...water },
    expansion: true,
  });

  const wayBack = objects.find(({ id }) => id === 'gate-port-return')!;
  // This gate stands on the port and moves to the new entrance.
  assign(wayBack, entrance.at, { edge: entrance.edge });
  const wayIn = objects.find(({ id }) => id === 'gate-port')!;
  // Comes after the new size is set, since the edge point is taken from the map. Arrivals land 2.5
  // tiles inside the edge, away from the gate back.
  assign(wayIn.destination!, expansionEdgePoint(port, entrance.edge, entrance.at.y, 2.5));

  // Slots are moved in place and keep their index. A point that is still free on the new layout
  // stays unchanged.
  for (const slot of spawns) if (slot.mapId === port.id) assign(slot, openPoint(port, slot.x, slot.y));
}

/** Adds the guard at the blockade and the mechanic at the crane. */
export function postPortNpcs({ objects }: WorldTables): void {
  const { guardId, guardAt, engineerId, engineerAt } = EXPANSION_ENTRY;
  const post = { mapId: 'port', kind: 'service', npc: true, portDefender: true };
  objects.push(
    {
      ...post,
      ...guardAt,
      id: guardId,
      service: 'expansion-guard',
      label: 'ยามเดช',
      action: 'คุยเรื่องผู้รอดชีวิต',
    },
    {
      ...post,
      ...engineerAt,
      id: engineerId,
      service: 'expansion-crane',
      label: 'ช่างพราว',
      action: 'ซ่อมเครนเปิดทาง',
    },
  );
}
