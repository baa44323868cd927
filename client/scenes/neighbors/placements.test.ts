/*
 * Checks the placements on the real maps instead of invented ones, so a gate moved in the world
 * data can make these tests fail. Each failure names the gate concerned.
 */
import { expect, test } from 'vitest';
import { MAPS, objectsOn } from '../../../shared/world/world.ts';
import { edgeDistance, neighborPlacements } from './placements.ts';

const behind = (mapId: string, gate: string) => neighborPlacements(mapId).find(({ gate: { id } }) => id === gate)!;

test('maps that share an edge lie beside each other, gate to gate', () => {
  for (const mapId of Object.keys(MAPS))
    for (const { mode, gate, neighbor, dx, dy, coverage, neighborEdge } of neighborPlacements(mapId)) {
      if (mode !== 'edge') continue;
      const back = objectsOn(neighbor.id).find(({ id }) => id === gate.returnGate)!;
      const along = coverage!.axis;
      // Laying one gate over the other fixes the shift along the shared edge: gates at x 12 and x
      // 4 need a `dx` of 8.
      expect(gate[along] - back[along], gate.id).toBeCloseTo(along === 'x' ? dx : dy);
      expect(edgeDistance(neighbor, neighborEdge, back.x, back.y), gate.id).toBeLessThan(1);
      expect(coverage!.max - coverage!.min).toBeGreaterThanOrEqual(neighbor[along === 'x' ? 'width' : 'height']);
    }
});

test('a doorway shows the ground behind it', () => {
  const door = neighborPlacements('inn-inside')[0]!;
  const { gate, anchor } = door;
  expect(door).toMatchObject({
    mode: 'window',
    neighbor: { id: 'shelter' },
    dx: gate.x - anchor.x,
    dy: gate.y - anchor.y,
  });
  expect(behind('shelter', 'gate-town-canal77')).toMatchObject({ mode: 'edge', dy: 28, neighborEdge: 'north' });
  // The second name exists on every plain object, so it shows that inherited properties aren't
  // taken for maps.
  expect([neighborPlacements('sakura-run-1'), neighborPlacements('constructor')]).toEqual([[], []]);
});
