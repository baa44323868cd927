/*
 * Runs the terrain drawing against a fake canvas that records fill colours, then compares them
 * with a table of map tiles. A row with a colour needs it among those set, while a row without one
 * demands that no fill colour is set.
 */
import { expect, test } from 'vitest';
import { MAPS } from '../../../shared/world/world.ts';
import { drawCanalTerrain } from './canal77-scene.ts';

/** The colours that a tile gets, in their order. */
function coloursOf(mapId: string, x: number, y: number): string[] {
  const colours: string[] = [];
  const notes = {
    // Returning true matters: in strict code a set trap with a falsy result throws a TypeError at
    // the assignment.
    set: (_: object, name: string, value: string) => (name === 'fillStyle' && colours.push(value), true),
  };
  const ctx = new Proxy({}, { ...notes, get: () => () => {} }) as CanvasRenderingContext2D;
  drawCanalTerrain({ world: MAPS[mapId]! }, ctx, x, y, 0, 0);
  return colours;
}

test.each([
  ['flowerGarden', 0, 8, '#2b4330'],
  ['flowerGarden', 3, 8, '#cc8e9f'],
  ['flowerGarden', 11, 0, undefined],
  ['market', 19, 6, '#d8b76f'],
  ['canal77', 3, 18, '#285653'],
  ['canal77', 11, 19, '#8b7855'],
  ['canal77', 3, 17, undefined],
  ['rangsit', 57, 0, undefined],
  ['fight77', 5, 5, '#c3a060'],
  ['fight77', 6, 6, '#746a52'],
  ['fight77', 14, 13, '#c3a060'],
  ['fight77', 15, 5, '#484d44'],
  ['fight77', 0, 0, '#505349'],
])('the ground of %s at %i, %i', (mapId, x, y, colour) => {
  const colours = coloursOf(mapId, x, y);
  if (colour) expect(colours).toContain(colour);
  else expect(colours).toEqual([]);
});
