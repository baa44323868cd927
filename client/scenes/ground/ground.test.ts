import { expect, test } from 'vitest';
import { blocked, MAPS } from '../../../shared/world/world.ts';
import { inOneGo } from '../../renderer/pacing/slices.ts';
import { EAST } from './east.ts';
import { planOf } from './plan.ts';
import { isFlat, sheetOf } from './sheet.ts';
import { WEST } from './west.ts';

test.each([
  ['west', WEST],
  ['east', EAST],
])('every mark of the %s has its picture, and nothing stands where people walk', (family, tables) => {
  const sheet = sheetOf(family)!;
  const faults = Object.entries(tables).flatMap(([id, table]) =>
    inOneGo(planOf(MAPS[id]!, table, sheet)).marks.flatMap((mark) => {
      if ('lines' in mark) return [];
      const frame = sheet.marks[mark.picture];
      if (!frame) return [`${id}: no picture ${mark.picture}`];
      const [, , , , , , across, down] = frame;
      const free = !isFlat(frame) && !blocked(mark.x + across / 2, mark.y + down / 2, id);
      return free ? [`${id}: ${mark.picture} in the way at ${mark.x}, ${mark.y}`] : [];
    }),
  );
  expect(faults).toEqual([]);
});
