/*
 * Lays out the ground of whole maps and gathers each breach of a rule into a list, so a failing
 * run names the places together instead of stopping at the first. The tests take their marks from
 * the same plan that is built for painting, and compare them with `blocked`, the survey or the
 * distance on a phone's screen.
 */
import { expect, test } from 'vitest';
import { CONTAINERS, EXPANSION_ENTRY } from '../../../shared/districts/expansion-route-gate.ts';
import { holds } from '../../../shared/districts/footprint.ts';
import { blocked, MAPS } from '../../../shared/world/world.ts';
import { inOneGo } from '../../renderer/pacing/slices.ts';
import { EAST } from './east.ts';
import { INDOORS } from './indoors.ts';
import { planOf } from './plan.ts';
import { groundLook } from './look.ts';
import { isFlat } from './sheet.ts';
import { tilesOf } from './survey.ts';
import { WEST } from './west.ts';

const laidOut = (id: string) => {
  const { table, sheet } = groundLook(id)!;
  return { table, sheet, ...inOneGo(planOf(MAPS[id]!, table, sheet)) };
};

test('every mark has its picture, and nothing stands where people walk', () => {
  const faults = Object.keys({ ...WEST, ...EAST, ...INDOORS }).flatMap((id) => {
    const { table, sheet, marks } = laidOut(id);
    // Goods are checked by name because `furnish` skips a name without a frame, so a misspelt one
    // would never turn up among the marks.
    const goods = [table.plot, ...Object.values(table.plots ?? {})].flatMap((plot) => plot?.goods ?? []);
    const missing = goods.filter((name) => !sheet.marks[name]).map((name) => `${id}: no picture ${name}`);
    const faulty = marks.flatMap((mark) => {
      if ('lines' in mark) return [];
      const frame = sheet.marks[mark.picture];
      if (!frame) return [`${id}: no picture ${mark.picture}`];
      const [, , , , , , across, down] = frame;
      // Only the centre of the footprint is tested: a thing 2 by 1 tiles at (4, 7) is looked up at
      // (5, 7.5).
      const free = !isFlat(frame) && !blocked(mark.x + across / 2, mark.y + down / 2, id);
      return free ? [`${id}: ${mark.picture} in the way at ${mark.x}, ${mark.y}`] : [];
    });
    return [...missing, ...faulty];
  });
  expect(faults).toEqual([]);
});

test('whoever is stopped in the west stands before a yard, a river or containers', () => {
  const faults = Object.keys(WEST).flatMap((id) => {
    const map = MAPS[id]!;
    const { table, survey, marks } = laidOut(id);
    const floors = new Set(table.plot!.floor);
    // Floor pictures lie at tile centres, so half a tile is taken off to get the tile's corner: a
    // mark at (4.5, 7.5) paves "4,7".
    const paved = new Set(
      marks.flatMap((mark) => ('picture' in mark && floors.has(mark.picture) ? `${mark.x - 0.5},${mark.y - 0.5}` : [])),
    );
    const isContainer = (x: number, y: number): boolean =>
      id === EXPANSION_ENTRY.from && holds(CONTAINERS, x + 0.5, y + 0.5);
    return tilesOf({ x: 0, y: 0, w: map.width, h: map.height })
      .filter(({ x, y }) => blocked(x + 0.5, y + 0.5, id) && !isContainer(x, y))
      .filter(({ x, y }) => !survey.is('water', x, y) && !paved.has(`${x},${y}`))
      .map(({ x, y }) => [id, x, y]);
  });
  expect(faults).toEqual([]);
});

test('wherever one stands, a phone shows something that only this place has', () => {
  const marked = Object.entries({ ...EAST, ...WEST }).flatMap(([id, { flat, placed = [] }]) => {
    const names = new Set(flat.flatMap((layer) => ('throughout' in layer ? layer.throughout : [])));
    // Without a repeated layer a map is left out, even if it has placed pictures.
    if (!names.size) return [];
    for (const { picture } of placed) names.add(picture);
    return [{ id, names }];
  });
  // Half of a phone each way, and a mark of which the larger part is seen.
  const unmarked = marked.flatMap(({ id, names }) => {
    const { width, height } = MAPS[id]!;
    const signs = laidOut(id).marks.flatMap((mark) => ('picture' in mark && names.has(mark.picture) ? [mark] : []));
    // Six tiles along x alone shift a mark by 216 pixels sideways, which is still in view; seven
    // make 252, which is not.
    const shown = (x: number, y: number): boolean =>
      signs.some((at) => Math.abs(at.x - at.y - x + y) * 36 < 220 && Math.abs(at.x + at.y - x - y) * 18 < 400);
    return tilesOf({ x: 6, y: 6, w: width - 12, h: height - 12 })
      .filter(({ x, y }) => !blocked(x, y, id) && !shown(x, y))
      .map(({ x, y }) => [id, x, y]);
  });
  expect(unmarked).toEqual([]);
});
